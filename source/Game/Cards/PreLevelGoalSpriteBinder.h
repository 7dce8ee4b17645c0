#pragma once

#include "Engine/UI/Binding/BindableComponents.h"

namespace Tarrowby {

// Shows the chosen level's goals as icons, in the layout that has exactly one image for each. If an image's first child
// is a label, it shows the amount. With displayIncompleteGoals, the first child is hidden once the goal is met, and the
// second is shown instead.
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
