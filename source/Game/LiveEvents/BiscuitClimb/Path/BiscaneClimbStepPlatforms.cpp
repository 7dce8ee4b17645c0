/*
 * Switches the looks of the two kinds of platform. A stone shows one of two images, depending on
 * the kind of climb. The start shows one of two shapes, depending on the screen's orientation:
 * Initialize picks it, and a handler that is attached while the component is enabled changes it
 * when the screen turns. The area for tokens follows the orientation in the same way.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbStepPlatforms.h"

#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;

// --- Stones on the path ---

void BiscaneClimbStepPlatform::SetChampionStatus(bool isChampion) {
    // Exactly one of the two images is left on.
    originalImage->SetEnabled(!isChampion);
    championClimbImage->SetEnabled(isChampion);
}

// Sets both images alike, whichever one SetChampionStatus had chosen. BuildPath makes that choice
// anew for each path.
void BiscaneClimbStepPlatform::ToggleImages(bool isShown) {
    originalImage->SetEnabled(isShown);
    championClimbImage->SetEnabled(isShown);
}

void BiscaneClimbStepPlatform::OnPlatformTap() {
    // The tooltip is shared, so it is given this stone as its target.
    simpleTooltip->ShowSharedToolTipAtTarget(*GetTransform(), true, true, 1.7f);
}

void BiscaneClimbStepPlatform::Describe(TypeDescription<BiscaneClimbStepPlatform> type) {
    using Self = BiscaneClimbStepPlatform;
    type.Base<Component>()
        .Fields<&Self::mainRect, &Self::crumbleParent, &Self::spawnPlayersRect, &Self::simpleTooltip,
                &Self::originalImage, &Self::championClimbImage>()
        .Methods<&Self::OnPlatformTap>();
}
DESCRIBED_TYPE(BiscaneClimbStepPlatform, "Tarrowby.BiscaneClimbStepPlatform")

// --- Start of the path ---

static bool IsClimbUpright() { return ServiceRef<IScreenManager>()->IsPortrait(); }

void BiscaneClimbMainStepPlatform::OnEnabled() {
    // OnDisabled removes the handler, so a turn in between goes unnoticed until Initialize asks
    // for the orientation.
    handlers.Add<ScreenOrientationChangeEvent>(this, &BiscaneClimbMainStepPlatform::OnTurned);
}
void BiscaneClimbMainStepPlatform::OnTurned(const ScreenOrientationChangeEvent &event) {
    HandleOrientationChange(event.NewScreenOrientation);
}

void BiscaneClimbMainStepPlatform::ShowShape(bool isPortrait) {
    verticalBiscane->SetActive(isPortrait);
    horizontalBiscane->SetActive(!isPortrait);
}

// Brings the start back after it has sunk: the host is switched on, initClip is played and one
// shape is shown, even if DisableMainStepObjects had hidden both.
void BiscaneClimbMainStepPlatform::Initialize(bool isChamp) {
    ToggleSceneObject(true);
    PlayClimbClip(startBiscaneAnimation, initClip);
    ShowShape(IsClimbUpright());
    // The decorations stay hidden until a theme provides a sprite.
    for (const Ref<Image> &decoration : {verticalBiscaneDecorImage, horizontalBiscaneDecorImage})
        if (decoration)
            decoration->SetEnabled(false);
    // A champions' climb has no decoration, and neither has a start that lacks one of the two
    // images.
    if (isChamp || !verticalBiscaneDecorImage || !horizontalBiscaneDecorImage)
        return;
    DressClimb(*this, [this](const BiscaneClimbThemeData &theme) {
        if (!theme.mainBiscaneDecorSprite)
            return;
        // Both images get the sprite, so that a later turn needs only to switch them. The
        // orientation is asked for again here, when the theme is at hand.
        verticalBiscaneDecorImage->SetSprite(theme.mainBiscaneDecorSprite.Get());
        horizontalBiscaneDecorImage->SetSprite(theme.mainBiscaneDecorSprite.Get());
        (IsClimbUpright() ? verticalBiscaneDecorImage : horizontalBiscaneDecorImage)->SetEnabled(true);
    });
}

RectTransform *BiscaneClimbMainStepPlatform::GetSpawnAreaRectTransform() {
    // Chosen afresh in each call, so an area fetched before a turn belongs to the other shape.
    spawnAreaRectTransform = IsClimbUpright() ? spawnAreaVerticalRectTransform : spawnAreaHorizontalRectTransform;
    return spawnAreaRectTransform.Get();
}

void BiscaneClimbMainStepPlatform::AnimateMainStepFalling() { PlayClimbClip(startBiscaneAnimation, startSinkClip); }

void BiscaneClimbMainStepPlatform::DisableMainStepObjects() {
    verticalBiscane->SetActive(false);
    horizontalBiscane->SetActive(false);
}

void BiscaneClimbMainStepPlatform::HandleOrientationChange(ScreenOrientation orientation) {
    // Uses the orientation from the event instead of asking the screen manager. Any value but
    // Portrait counts as wide.
    const bool isPortrait = orientation == ScreenOrientation::Portrait;
    ShowShape(isPortrait);
    const auto wear = [](const Ref<Image> &decoration, bool isSeen) {
        // An image without a sprite stays off even if its shape is shown.
        if (decoration)
            decoration->SetEnabled(isSeen && decoration->Sprite());
    };
    wear(verticalBiscaneDecorImage, isPortrait);
    wear(horizontalBiscaneDecorImage, !isPortrait);
}

void BiscaneClimbMainStepPlatform::Describe(TypeDescription<BiscaneClimbMainStepPlatform> type) {
    using Self = BiscaneClimbMainStepPlatform;
    // The chosen spawn area and the handlers are left out, since they are set while running.
    type.Base<Component>()
        .Fields<&Self::mainRectTransform, &Self::spawnAreaVerticalRectTransform,
                &Self::spawnAreaHorizontalRectTransform, &Self::startBiscaneAnimation, &Self::initClip,
                &Self::startSinkClip, &Self::verticalBiscane, &Self::horizontalBiscane,
                &Self::verticalBiscaneDecorImage, &Self::horizontalBiscaneDecorImage>()
        .Methods<&Self::DisableMainStepObjects>();
}
DESCRIBED_TYPE(BiscaneClimbMainStepPlatform, "Tarrowby.BiscaneClimbMainStepPlatform")

}
