/*
 * Fades one of two extra icons in when the local player's own icon leaves the view above or below,
 * and both out when it returns. Initialize subscribes to the scroll component's state signal, and
 * Cleanup unsubscribes. The last state is cached, so only a change refreshes the icons and starts
 * fades.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPlayerIconOverlayContainer.h"

#include "Game/Profile/PlayerProfileUtil.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using OverlayContainer = BattleLeaderboardGemPlayerIconOverlayContainer;

void OverlayContainer::Initialize(IBattleLeaderboardGemModel &model) {
    battleLeaderboardGemModel = &model;
    AddOnce(perspectiveScroll->LocalPlayerIconControllerUpdated, {this, &OverlayContainer::OnLocalPlayerIconUpdated});
    for (const auto &icon : {topPlayerIconController, bottomPlayerIconController}) {
        // Sets the id that SetupPlayerIconComponent needs. Rank and score stay 0 until the first
        // update.
        icon->Initialize(model, PlayerProfileUtil::LocalPlayerId(), 0, 0);
        icon->SetupPlayerIconComponent();
    }
    HidePlayerIconsImmediate();
    // Makes the first known state count as a change.
    cachedPlayerIconState = IconState::Unknown;
}

void OverlayContainer::HidePlayerIconsImmediate() const {
    topPlayerIconController->HideImmediate();
    bottomPlayerIconController->HideImmediate();
}

void OverlayContainer::Cleanup() {
    battleLeaderboardGemModel = nullptr;
    perspectiveScroll->LocalPlayerIconControllerUpdated.Remove(
        Delegate(this, &OverlayContainer::OnLocalPlayerIconUpdated));
    HidePlayerIconsImmediate();
}

void OverlayContainer::OnLocalPlayerIconUpdated(IconState state) {
    // The signal comes with every scroll step, and acting on each would restart the fades. Rank
    // and score are thus refreshed only when the state changes.
    if (!battleLeaderboardGemModel || state == cachedPlayerIconState)
        return;
    for (const auto &icon : {topPlayerIconController, bottomPlayerIconController})
        icon->Initialize(*battleLeaderboardGemModel, PlayerProfileUtil::LocalPlayerId(),
                         battleLeaderboardGemModel->LastObservedRank(), battleLeaderboardGemModel->LastObservedScore());
    switch (state) {
    case IconState::VisibleInViewport:
        topPlayerIconController->FadeOut();
        bottomPlayerIconController->FadeOut();
        break;
    case IconState::AboveViewport:
        topPlayerIconController->FadeIn();
        bottomPlayerIconController->FadeOut();
        break;
    case IconState::BelowViewport:
        topPlayerIconController->FadeOut();
        bottomPlayerIconController->FadeIn();
        break;
    // Leaves both icons as they are, but is cached, so a return to the former state starts its
    // fades again.
    case IconState::Unknown:
        break;
    default:
        throw OutOfRangeError("updatedState");
    }
    cachedPlayerIconState = state;
}

void OverlayContainer::Describe(TypeDescription<OverlayContainer> type) {
    type.Base<Component>()
        .Fields<&OverlayContainer::topPlayerIconController, &OverlayContainer::bottomPlayerIconController,
                &OverlayContainer::perspectiveScroll>();
}
DESCRIBED_TYPE(BattleLeaderboardGemPlayerIconOverlayContainer,
               "Tarrowby.BattleLeaderboardGemPlayerIconOverlayContainer")

}
