#pragma once

#include "Engine/UI/Binding/BindableComponents.h"

namespace Tarrowby {

// The goals of the level that was chosen, in the layout that has exactly so many slots. A slot has an image for the
// icon. Its first child marks an open goal, and may be a label for the amount; a second one marks a goal that is met.
class PreLevelGoalSpriteBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PreLevelGoalSpriteBinder> type);

private:
    // None where no layout fits.
    SceneObject *UpdateActiveContainerRoot(size_t numGoals);

    std::vector<Ref<SceneObject>> _containerRoots;
    // How they stand on the board, and not as the level begins.
    bool displayIncompleteGoals = false;
};

}
