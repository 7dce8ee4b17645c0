#pragma once

#include "LevelEditor/Board/SelectionMenuManager.h"

namespace LevelEditor {

class BoardInspectorController;
class PexlarConfig;
class PexlarConfigBoardInspector;

// A part of the board editor: it stands on the page or panel that it fills, and has the editor make and keep the edits.
class BoardEditorPart : public Component {
public:
    using ESelectMode = SelectionMenuManager::ESelectMode;

    // Before the board is loaded. Begin follows when that stands.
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
