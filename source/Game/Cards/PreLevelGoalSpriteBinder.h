#pragma once

#include "Engine/UI/Binding/BindableComponents.h"

namespace Tarrowby {

// Shows the goals of the chosen level, in the layout that has exactly as many slots. A slot has an image for the icon.
// Its first child marks an open goal, and may be a label for the amount; a second one marks a goal that is met.
class PreLevelGoalSpriteBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PreLevelGoalSpriteBinder> type);

private:
    // Null if no layout fits.
    SceneObject *UpdateActiveContainerRoot(size_t numGoals);

    std::vector<Ref<SceneObject>> _containerRoots;
    // Whether to show the goals as they stand on the board, and not as the level begins.
    bool displayIncompleteGoals = false;
};

}
