#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

class AbstractInspectorController;

// Inspectors add these keys to themselves: Control+S saves, Control+Z undoes, and Control+Y or Control+Shift+Z redoes.
// While a text is being edited, undo and redo apply to it, and saving includes it.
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
