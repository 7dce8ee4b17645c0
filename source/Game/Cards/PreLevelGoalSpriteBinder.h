#pragma once

#include "Engine/UI/Binding/BindableComponents.h"

namespace Tarrowby {

// Shows the goals of the chosen level, in the layout that has exactly as many slots. A slot is an image for the goal's
// icon. The slot's first child marks an open goal, and may be a label for the amount; its second child marks a goal
// that is met.
class PreLevelGoalSpriteBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PreLevelGoalSpriteBinder> type);

private:
    // Null if no layout fits.
    SceneObject *UpdateActiveContainerRoot(size_t numGoals);

    std::vector<Ref<SceneObject>> _containerRoots;
    // Whether to show how much of each goal is left, and not how much the level begins with.
    bool displayIncompleteGoals = false;
};

}
