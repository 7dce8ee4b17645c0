/*
 * Fills a row of gift slots from the model and keeps it current while the page is open. Setup
 * draws the whole row and joins the second ticker; each tick then updates the event's time and the
 * one slot that is counting down. A slot that is ready raises OnClaim, which grants the gift
 * through the model and opens the reward popup, and when that popup is done the page closes or
 * draws the row again. The model is looked up at each of these steps and not kept, so each step
 * handles its absence. A small second component shows the same remaining time inside other popups.
 */
#include "Game/Retention/LapsedPlayerV2DailyPagePopup.h"

#include "Game/Achievements/AchievementValidators.h"
#include "Game/Retention/LapsedPlayerV2AchievementModel.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

LapsedPlayerV2AchievementModel *LapsedPlayerV2DailyPagePopup::TryGetModel() {
    return FindFirstAchievement<LapsedPlayerV2AchievementModel>();
}

bool LapsedPlayerV2DailyPagePopup::Setup() {
    const Model *model = TryGetModel();
    // The base setup runs even if there is no model. Both failures return before the page joins
    // the ticker, so no tick has to be undone.
    if (!BasePopup::Setup() || !model)
        return false;
    tooltip->HideInstant();
    SecondTicker::Follow({this, &LapsedPlayerV2DailyPagePopup::OnSecond});
    RefreshUI(*model, true);
    // RefreshUI doesn't write the event's time, so without this call the label would keep its old
    // text until the first tick. It has to come after RefreshUI, which chooses timerGift.
    OnSecond();
    return true;
}

void LapsedPlayerV2DailyPagePopup::RefreshUI(const Model &model, bool refreshGiftSprites) {
    const auto translations = Services::Translation();
    timerObject->SetActive(model.UseEventTimer());
    bubbleText->SetText(model.LastGiftGranted() ? "" : translations->Translate(bubbleKey));
    const int32_t giftsLeft = model.MaxGiftsLeft();
    // The text is for several gifts: with 3 left it is given the 3, with 1 or 0 it stays blank.
    descriptionText->SetText(giftsLeft < 2 ? "" : translations->Translate(descriptionKey, giftsLeft));

    // The slot that counted down before may be claimed by now. If no slot is waiting, this stays
    // null and OnSecond updates only the event's time.
    timerGift = nullptr;
    std::vector<LapsedPlayerV2DailyPopupGift::ContainerData> looks;
    // On a later refresh the list stays empty and each slot gets a null look, which it ignores
    // because it is also told not to touch its pictures.
    if (refreshGiftSprites)
        looks = model.GetContainerSprites(containerProvider.Get());
    const Delegate showTooltip(this, &LapsedPlayerV2DailyPagePopup::ShowTooltip);
    for (int32_t index = 0; index < std::ssize(gifts); ++index) {
        LapsedPlayerV2DailyPopupGift &gift = *gifts[index];
        // The row may have more slots than the sequence has gifts: with 7 slots and 5 gifts, those
        // at index 5 and 6 are hidden.
        gift.Host()->SetActive(index < model.NumRewards());
        if (index >= model.NumRewards())
            continue;
        AddOnce(gift.OnClaim, {this, &LapsedPlayerV2DailyPagePopup::Claim});
        // The same slots are set up again after a claim, so the handler is first taken off each
        // one. Only the waiting slot gets it back, and at most one slot is waiting, since its
        // index must equal the number of gifts earned.
        gift.OnTapped.Remove(showTooltip);
        const auto *look = index < std::ssize(looks) ? &looks[index] : nullptr;
        if (!gift.Setup(index, model.RewardsEarned(), look, model, refreshGiftSprites))
            continue;
        timerGift = &gift;
        gift.OnTapped.Add(showTooltip);
    }
}

// The grant is empty if today's gift is claimed already, so a repeated tap opens no second popup.
void LapsedPlayerV2DailyPagePopup::Claim() {
    Model *model = TryGetModel();
    const auto grant = model ? model->TryGrantReward(containerProvider.Get()) : std::nullopt;
    if (grant)
        ServiceRef<IRewardFlowManager>()->ShowPopup(
            {grant->source}, {.configOverride = CopyOf(*scriptablePopupConfig)->Data(),
                              .rewardSetData = grant->rewardSetData,
                              .onComplete = Action(this, &LapsedPlayerV2DailyPagePopup::OnRewardFlowComplete)});
}

void LapsedPlayerV2DailyPagePopup::OnRewardFlowComplete() {
    const Model *model = TryGetModel();
    // This also closes the page if gifts remain but the event ends before the next one is due.
    // Otherwise the row is redrawn with the pictures that Setup loaded.
    if (!model || model->LastGiftGranted())
        Close();
    else
        RefreshUI(*model, false);
}

void LapsedPlayerV2DailyPagePopup::ShowTooltip(const Vector3 &position) {
    tooltip->ShowSharedToolTipAtTarget(position, true, true, 1.7f);
}

void LapsedPlayerV2DailyPagePopup::OnSecond() {
    const Model *model = TryGetModel();
    if (!model)
        return;
    timerText->SetText(TimeFormat::SecondsToStandardizedHumanReadable(model->EventTimeLeftSeconds()));
    // Once the gift can be claimed its slot needs no more ticks. The next countdown is chosen by
    // RefreshUI after the claim.
    if (timerGift && timerGift->UpdateTimer(*model))
        timerGift = nullptr;
}

void LapsedPlayerV2DailyPagePopup::Close() {
    SecondTicker::Leave({this, &LapsedPlayerV2DailyPagePopup::OnSecond});
    BasePopup::Close();
}

// --- Countdown for other popups ---

bool LapsedPlayerEventTimer::ShowTimer(const LapsedPlayerV2AchievementModel &model) {
    // An event with a single gift shows no countdown here, even if it is timed.
    return model.UseEventTimer() && model.NumRewards() > 1;
}

void LapsedPlayerEventTimer::Setup() {
    const auto *model = LapsedPlayerV2DailyPagePopup::TryGetModel();
    const bool shows = model && ShowTimer(*model);
    Host()->SetActive(shows);
    if (!shows)
        return;
    SecondTicker::Follow({this, &LapsedPlayerEventTimer::OnSecond});
    OnSecond();
}

void LapsedPlayerEventTimer::OnSecond() {
    const auto *model = LapsedPlayerV2DailyPagePopup::TryGetModel();
    // The conditions are checked again each second because the event can end while the popup is
    // open. The timer then hides itself and leaves the ticker without waiting for the popup to
    // call Cleanup.
    if (model && ShowTimer(*model))
        return timerText->SetText(TimeFormat::SecondsToStandardizedHumanReadable(model->EventTimeLeftSeconds()));
    Host()->SetActive(false);
    Cleanup();
}

void LapsedPlayerEventTimer::Cleanup() { SecondTicker::Leave({this, &LapsedPlayerEventTimer::OnSecond}); }

void LapsedPlayerV2DailyPagePopup::Describe(TypeDescription<LapsedPlayerV2DailyPagePopup> type) {
    using Self = LapsedPlayerV2DailyPagePopup;
    type.Base<BasePopup>()
        .Fields<&Self::bubbleText, &Self::descriptionText, &Self::timerObject, &Self::timerText, &Self::tooltip,
                &Self::gifts, &Self::scriptablePopupConfig, &Self::containerProvider>();
}
void LapsedPlayerEventTimer::Describe(TypeDescription<LapsedPlayerEventTimer> type) {
    // Setup and Cleanup are listed because events of the popups call them; OnSecond is reached
    // through the ticker's delegate instead.
    type.Base<Component>()
        .Fields<&LapsedPlayerEventTimer::timerText>()
        .Methods<&LapsedPlayerEventTimer::Setup, &LapsedPlayerEventTimer::Cleanup>();
}
DESCRIBED_TYPE(LapsedPlayerV2DailyPagePopup, "Tarrowby.LapsedPlayerV2DailyPagePopup")
DESCRIBED_TYPE(LapsedPlayerEventTimer, "Tarrowby.LapsedPlayerEventTimer")

}
