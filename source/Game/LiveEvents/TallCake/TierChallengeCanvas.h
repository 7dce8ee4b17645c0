#pragma once

#include "Engine/UI/Screens/CanvasViews.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

struct WorldTypeChanged;

// The screen of the baking challenge. An overlay covers it from the moment the player enters the challenge's world
// until the challenge's flow begins.
class TierChallengeCanvas final : public Norvex::AutoRotatableCanvasView {
public:
    void ShowView() override;
    void OnShowComplete() override;
    static void Describe(TypeDescription<TierChallengeCanvas> type);

protected:
    void OnCreated() override;

private:
    void OnWorldTypeChanged(WorldTypeChanged &event);
    void AddHidingOverlay() { hidingOverlay->SetActive(true); }
    // Removes the overlay at the end of the frame, when the flow has put up its first screen.
    void AsyncRemoveHidingOverlay();

    Ref<SceneObject> hidingOverlay;
};

}
