#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

class AbstractInspectorController;

// Beside an inspector, which adds it: Control+S saves, Control+Z undoes, and Control+Y or Control+Shift+Z does it
// again. While somebody types into a field, the last two are that field's own, and a save takes over what was typed.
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
