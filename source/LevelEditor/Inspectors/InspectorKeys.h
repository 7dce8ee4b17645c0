#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

class AbstractInspectorController;

// The keys of an inspector, which adds this component to its object: Control+S saves, Control+Z undoes, and Control+Y
// or Control+Shift+Z redoes. While the user types into a text field, undo and redo apply to the text, and saving
// includes the text.
class InspectorKeys final : public Component {
public:
    static void Describe(TypeDescription<InspectorKeys> type);

private:
    void OnUpdate() override;
    bool MayListen() const;
    std::vector<AbstractInspectorController *> InOrder(const SceneObject *selected) const;
    void Undo(const SceneObject *selected) const;
    void Redo(const SceneObject *selected) const;
};

}
