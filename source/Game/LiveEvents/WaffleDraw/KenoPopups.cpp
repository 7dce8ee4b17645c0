/*
 * Drives the start, info and jackpot popups. Each fills its views from the event's model when it
 * initializes, and on leaving names the popup that follows. That has to happen before the base
 * class closes the popup, because the next popup opens on closing.
 */
#include "Game/LiveEvents/WaffleDraw/KenoPopups.h"

#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Motion/SpriteRendererFader.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void ShowKenoJackpotReward(const KenoGemModel &model, RewardHolderView &view) {
    const std::optional<RewardModel> reward = model.TryGetJackpotReward();
    // No configured jackpot is a normal case: the view is dismissed and the popup goes on without
    // it.
    if (!reward)
        return view.Dismiss();
    view.Display();
    view.UpdateViewData(&*reward, true);
}

// --- Start popup ---

void KenoStartPopup::Initialize() {
    // Starts from fully faded out, so the fade-in begins at the same point on each opening.
    redRuloFader->SetFadedOut();
    redRuloFader->FadeIn(0.1f);
    redRuloAnimator->SetTrigger("ftue");
    Keno()->StartPopupShown();
    ShowKenoJackpotReward(*Keno(), *jackpotReward);
}

// Once the draw is ready, the main popup is skipped and the drawing comes next. Without a model
// nothing is queued and the popup just closes.
void KenoStartPopup::OnContinueButton() {
    if (Keno() && Keno()->ReadyForDrawing())
        GoOnTo<KenoDrawingPopupConfig>();
    else if (Keno())
        Services::Popup()->SetNextPopup(mainPopupConfig->InstanceFor(Keno()->Id()));
    Close();
}

void KenoStartPopup::Close() {
    redRuloFader->SetFadedOut();
    KenoPopup::Close();
}

// --- The info popup ---

void KenoInfoPopup::Initialize() {
    // Without a coordinator the multiplier bar is left as it is.
    if (auto *coordinator = Keno()->ProgressCoordinator())
        multiplierBar->InitializeAndAnimateInfo(*coordinator);
    infoText2->SetText(Services::Translation()->Translate("voridizevur_info_3", Keno()->NumChoices()));
}

// --- The jackpot ---

void KenoJackpotPopup::Initialize() {
    ShowKenoJackpotReward(*Keno(), *jackpotReward);
    // The wording follows the number of icons filled, the local player's included, not the length
    // of the winners list.
    const bool areSeveral = SetupJackpotWinnerIcons() > 1;
    const auto texts = Services::Translation();
    congratsText->SetText(texts->Translate(areSeveral ? CONGRATS_KEY_X : CONGRATS_KEY_1));
    winnersText->SetText(texts->Translate(areSeveral ? WINNER_KEY_X : WINNER_KEY_1));
    bottomText->SetText(
        texts->Translate(Keno()->HasSubmittedCard() ? RESULTS_KEY : KenoGemModel::NO_CARDS_SUBMITTED_TEXT_KEY));
}

// Fills icons from the left, with the local player first if they won. With three icons, a local
// win and the winners A, local, B, C, the icons show local, A and B; C finds no place, so
// andMoreUI appears and 3 is returned.
size_t KenoJackpotPopup::SetupJackpotWinnerIcons() {
    size_t filled = 0;
    if (!playerIcons.empty() && Config().WonJackpot) {
        playerIcons.front()->Host()->SetActive(true);
        playerIcons[filled++]->SetupWithLocalPlayer();
    }
    bool areMore = false;
    const std::string localId = PlayerProfileUtil::LocalPlayerId();
    for (const Kelvane::LeaderboardsSdk::LeaderboardEntry &winner : Config().JackpotWinners) {
        // Tested before the check for a full row, so the player's own entry can't make andMoreUI
        // appear.
        if (winner.Id == localId)
            continue;
        if (filled == playerIcons.size()) {
            areMore = true;
            break;
        }
        playerIcons[filled]->Host()->SetActive(true);
        playerIcons[filled++]->SetupWithPlayerId(winner.Id);
    }
    andMoreUI->SetActive(areMore);
    // Hides the places from the first unused one on; with a full row there is nothing to hide.
    CleanupPlayerIcons(filled);
    return filled;
}

void KenoJackpotPopup::CleanupPlayerIcons(size_t startingIndex) const {
    for (size_t i = startingIndex; i < playerIcons.size(); ++i)
        playerIcons[i]->Host()->SetActive(false);
}

// A player with a submitted card goes on to the results and claims there. Without one there are no
// results to show, so the event is completed here.
void KenoJackpotPopup::Close() {
    if (Keno() && Keno()->HasSubmittedCard())
        GoOnTo<KenoEventResultsPopupConfig>();
    else if (Keno())
        Keno()->CompleteEvent();
    KenoPopup::Close();
}

void KenoStartPopup::Describe(TypeDescription<KenoStartPopup> type) {
    using Self = KenoStartPopup;
    type.Base<KenoPopup>()
        .Fields<&Self::mainPopupConfig, &Self::jackpotReward, &Self::redRuloAnimator, &Self::redRuloFader>()
        .Methods<&Self::OnContinueButton>();
}
void KenoInfoPopup::Describe(TypeDescription<KenoInfoPopup> type) {
    type.Base<KenoPopup>().Fields<&KenoInfoPopup::multiplierBar, &KenoInfoPopup::infoText2>();
}
void KenoJackpotPopup::Describe(TypeDescription<KenoJackpotPopup> type) {
    using Self = KenoJackpotPopup;
    type.Base<KenoPopup>()
        .Fields<&Self::jackpotReward, &Self::playerIcons, &Self::congratsText, &Self::winnersText, &Self::bottomText,
                &Self::andMoreUI>();
}
DESCRIBED_TYPE(KenoStartPopup, "Tarrowby.KenoStartPopup")
DESCRIBED_TYPE(KenoInfoPopup, "Tarrowby.KenoInfoPopup")
DESCRIBED_TYPE(KenoJackpotPopup, "Tarrowby.KenoJackpotPopup")

}
