#pragma once

#include "LevelEditor/Board/SelectionMenuManager.h"

namespace LevelEditor {

class BoardInspectorController;
class PexlarConfig;
class PexlarConfigBoardInspector;

// A part of the board editor: a component on its page or panel. It changes the board through the
// BoardInspectorController, which keeps the history.
class BoardEditorPart : public Component {
public:
    using ESelectMode = SelectionMenuManager::ESelectMode;

    // Connects the part with its editor, before the board is loaded. Begin is called after the loading.
    void BelongTo(BoardInspectorController &editor, const Ref<PexlarConfig> &config,
                  const Ref<PexlarConfigBoardInspector> &boardConfig) {
        inspector = &editor;
        editorConfig = config;
        boardInspectorConfig = boardConfig;
    }
    virtual void Begin() {}

protected:
    BoardInspectorController *inspector = nullptr;
    Ref<PexlarConfig> editorConfig;
    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
};

}
