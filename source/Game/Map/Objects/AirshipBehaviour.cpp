/*
 * Gives airship models their details and their look. WendalAirshipBehaviour reads its values from
 * the definition set on the model, while AirshipABTester turns on one of two sets of art when it
 * is created. The effects of the model are switched separately, by a call from outside.
 */
#include "Game/Map/Objects/AirshipBehaviour.h"

#include "Game/Map/IslandCanvasLayoutConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

const WendalAirshipDefinition *WendalAirshipBehaviour::Definition() const {
    // Gives null if no definition is set or if it is of another kind. ChallengeIndex then returns
    // -1, and FlavorTextKey an empty text.
    return dynamic_cast<const WendalAirshipDefinition *>(AirshipDefinition.Get());
}

void AirshipABTester::OnCreated() {
    const auto choose = [](const Ref<SceneObject> &art, const Ref<Norvex::SpriteAnimator> &animator, bool isChosen) {
        if (art)
            art->SetActive(isChosen);
        if (animator)
            animator->SetEnabled(isChosen);
    };
    // Read once at creation, so a later change of the setting does not reach a model that already
    // exists.
    const bool isVariant = Norvex::Services::Config()->Get<IslandCanvasLayoutConfig>()->airshipArtABTest;
    choose(toggleAirshipA, airshipASpriteAnimator, !isVariant);
    choose(toggleAirshipB, airshipBSpriteAnimator, isVariant);
}

// Depends on the caller's choice, not on airshipArtABTest. IslandAirship passes airshipVfxABTest
// here and gives its own toggleVfxA the opposite state.
void AirshipABTester::ToggleIslandVfx(bool isOn) {
    if (toggleVfxB)
        toggleVfxB->SetActive(isOn);
}

void AirshipBehaviour::Describe(TypeDescription<AirshipBehaviour> type) { type.Base<Component>(); }
DESCRIBED_TYPE(AirshipBehaviour, "Tarrowby.AirshipBehaviour")

void WendalAirshipBehaviour::Describe(TypeDescription<WendalAirshipBehaviour> type) { type.Base<AirshipBehaviour>(); }
DESCRIBED_TYPE(WendalAirshipBehaviour, "Tarrowby.WendalAirshipBehaviour")

void AirshipABTester::Describe(TypeDescription<AirshipABTester> type) {
    type.Base<Component>()
        .Fields<&AirshipABTester::toggleVfxB, &AirshipABTester::toggleAirshipA, &AirshipABTester::toggleAirshipB,
                &AirshipABTester::airshipASpriteAnimator, &AirshipABTester::airshipBSpriteAnimator>();
}
DESCRIBED_TYPE(AirshipABTester, "Tarrowby.AirshipABTester")

}
