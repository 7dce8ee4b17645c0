#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

namespace LevelEditor {

// Makes the board larger and smaller.
class BoardSize final : public BoardEditorPart {
public:
    void Begin() override;
    // Resizes the board as the button's name says: "+Right", "-Top" and so on.
    void ResizeBoard(const std::string &button);
    void OnResizerStateChanged();
    static void Describe(TypeDescription<BoardSize> type);
};

}
