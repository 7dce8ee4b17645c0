#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

// The keyboard shortcuts that depend on the selected tool and the open tab.
class BoardKeys final : public BoardEditorPart {
public:
    void Begin() override;
    void ChooseLook(const std::string &digit);
    static void Describe(TypeDescription<BoardKeys> type);

private:
    void OnLateUpdate() override;

    // The tool and the tab whose shortcuts are active.
    std::pair<int32_t, int32_t> belongTo{-1, -1};
};

}
