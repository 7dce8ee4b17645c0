#pragma once

#include "Hostside/Window/Input.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

// A slider changes its value all the way, which is one step of undo.
namespace LevelEditor::DraggedChange {

// A change of this place, as a step or as more of the last one. What was changed since the pointer was pressed is kept
// in the text.
inline void Take(AbstractInspectorController &inspector, std::string &dragged, const std::string &place) {
    if (!place.empty() && place == dragged)
        inspector.ExtendLastChange();
    else
        inspector.SetDirty();
    dragged = place;
}
// In each frame.
inline void End(std::string &dragged) {
    if (!dragged.empty() && Hostside::Input::Touches().empty())
        dragged.clear();
}

}
