/*
 * Sets the overlays of a medal's celebration once, when the component is created, from the type of
 * the player's current world. A later change of world doesn't alter them.
 */
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Adds rainbowRunOverlay to a medal's celebration while the player is in the rainbow run. Always hides defaultOverlay.
class GoldMedalCelebrationOverlayPicker final : public Component {
public:
    static void Describe(TypeDescription<GoldMedalCelebrationOverlayPicker> type) {
        type.Base<Component>()
            .Fields<&GoldMedalCelebrationOverlayPicker::defaultOverlay,
                    &GoldMedalCelebrationOverlayPicker::rainbowRunOverlay>();
    }

private:
    void OnCreated() override {
        // The user service has to be available before this component is created.
        const auto &worlds = *Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
        // Either overlay may be left unset.
        if (defaultOverlay)
            defaultOverlay->SetActive(false);
        // Also switches the overlay off in other worlds, so it doesn't matter how it was saved in
        // the scene.
        if (rainbowRunOverlay)
            rainbowRunOverlay->SetActive(worlds.Type() == WorldType::RAINBOW_RUN);
    }

    Ref<SceneObject> defaultOverlay;
    Ref<SceneObject> rainbowRunOverlay;
};
DESCRIBED_TYPE(GoldMedalCelebrationOverlayPicker, "Tarrowby.GoldMedalCelebrationOverlayPicker")

}
