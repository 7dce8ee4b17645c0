#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

class BoardInspectorController;

// A part of the board editor: it stands on the page or panel that it fills, and has the editor make and keep the edits.
class BoardEditorPart : public Component {
public:
    // Before the board is loaded. Begin follows when that stands.
    void BelongTo(BoardInspectorController &editor) { inspector = &editor; }
    virtual void Begin() {}

protected:
    BoardInspectorController *inspector = nullptr;
};

}
