/*
 * Plays the badges' animations on the map's home page, decides when the two badge columns take
 * touches, and starts the next level from the play button. Scrolling to the page triggers the
 * animations, and so does the game controller's entry into its wait-for-input state while the page
 * is shown. Two configuration flags decide whether the badges work outside that state and whether
 * the play button skips ahead to it. Both are read anew at each use, so no copy can go stale.
 */
#include "Game/Map/Screen/IslandCanvasV2HomePage.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Screen/StateRaycasters.h"
#include "Game/Player/User.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void IslandCanvasV2HomePage::ShowView() {
    CanvasView::ShowView();
    ChooseWhenBadgesTakeTouches();
    // HideView removes this handler again, so a hidden page doesn't react when the controller
    // changes state.
    handlers.Add<EnterGameControllerState>(this, &IslandCanvasV2HomePage::DoBadgeAnims);
}

void IslandCanvasV2HomePage::HideView() {
    CanvasView::HideView();
    handlers.Remove();
}

void IslandCanvasV2HomePage::RefreshView() {
    CanvasView::RefreshView();
    ChooseWhenBadgesTakeTouches();
}

// Makes the popups that are about to open by themselves wait until after the next level, except those that ignore the
// limit of UnaskedPopups.
void IslandCanvasV2HomePage::ScrolledOutOfView() {
    if (const ServiceRef<UnaskedPopups> greeting; greeting)
        greeting->Interrupt();
}

void IslandCanvasV2HomePage::ScrolledIntoView(const NavigationContext &) { PlayBadgeAnimations(); }

// Both branches are needed: a refresh may find the flag changed since the last call and must then
// undo the earlier choice.
void IslandCanvasV2HomePage::ChooseWhenBadgesTakeTouches() const {
    const bool badgesSkip = Services::Config()->Get<WendalSmallFeatureConfig>()->badgeShowSkipMapIdleAnimations;
    for (const Ref<GameControllerStateRaycaster> &column : {leftHudGraphicRaycaster, rightHudGraphicRaycaster}) {
        if (badgesSkip)
            column->RemoveRequiredState(GameControllerState::WAIT_FOR_INPUT_STATE);
        else
            column->AddRequiredState(GameControllerState::WAIT_FOR_INPUT_STATE);
    }
}

void IslandCanvasV2HomePage::OnPlayNextLevel() {
    // With the flag on, the level starts indirectly: DispatchPlayLevel is the callback of the skip
    // and sends PlayLevel. With it off, the controller is told directly to play the player's
    // unlocked level.
    if (Services::Config()->Get<WendalSmallFeatureConfig>()->playLevelButtonSkipMapIdleAnimations)
        GameControllerUtils::SkipToWaitForInputState(Delegate(this, &IslandCanvasV2HomePage::DispatchPlayLevel));
    else
        ServiceRef<GameController>()->PlayLevel(ServiceRef<User>()->UnlockedLevel());
}

void IslandCanvasV2HomePage::DispatchPlayLevel() { Services::Event()->Dispatch<PlayLevel>(); }

void IslandCanvasV2HomePage::DoBadgeAnims(EnterGameControllerState &event) {
    if (event.StateName == GameControllerState::WAIT_FOR_INPUT_STATE)
        PlayBadgeAnimations();
}

void IslandCanvasV2HomePage::PlayBadgeAnimations() const {
    if (const auto badges = GetComponent<BadgeManager>())
        badges->PlayMapAnimations();
}

void IslandCanvasV2HomePage::Describe(TypeDescription<IslandCanvasV2HomePage> type) {
    using Self = IslandCanvasV2HomePage;
    type.Base<NavigationPageCanvasView>()
        .Fields<&Self::avatarManagerType, &Self::mapHudPlayButtonObj, &Self::leftHudGraphicRaycaster,
                &Self::rightHudGraphicRaycaster>()
        .Methods<&Self::OnPlayNextLevel, &Self::DispatchPlayLevel, &Self::ToggleMapHudPlayButtonObj>();
}
DESCRIBED_TYPE(IslandCanvasV2HomePage, "Tarrowby.IslandCanvasV2HomePage")

}
