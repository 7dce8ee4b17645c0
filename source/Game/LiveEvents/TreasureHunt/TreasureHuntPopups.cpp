/*
 * Runs the invitation to the hunt and its main popup. The invitation starts the first window and,
 * once hidden, lines up the main popup. That one lets the model update its state, then draws the
 * trail, chests, pips and timer from a copy of the user data. For a won window, Refresh starts a
 * reward sequence, which waits for the popup to be shown, reports the reward as seen to the model
 * and then refreshes again. OnHideComplete takes back the listeners and the timer that were set
 * up.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntPopups.h"

#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// Sizes of a chest that is still ahead and of one that has been reached. The reward sequence lets
// a chest grow from the first to the second.
static constexpr float WAITING_SCALE = 0.5f;
static constexpr float REACHED_SCALE = 0.8f;

static void SetScale(const Component &component, float scale) {
    component.GetTransform()->SetLocalScale({scale, scale, scale});
}

// Returns the last sprite for any tier beyond the last one.
static Sprite *SpriteOfTier(const std::vector<Ref<Sprite>> &sprites, int32_t tier) {
    // An empty list must be caught first, since std::clamp is undefined for an upper bound of -1
    // with a lower bound of 0.
    return sprites.empty() ? nullptr : sprites[size_t(std::clamp(tier, 0, int32_t(sprites.size()) - 1))].Get();
}

// --- A chest ---

void TreasureHuntChestIcon::SetPips(int32_t totalPips, int32_t currentTier, int32_t levelsWon, int32_t levelsPerPip) {
    int32_t pip = 0;
    for (const ChestPip &each : chestPips) {
        each.pipObject->SetActive(pip < totalPips);
        ++pip;
        // Here pip is already raised and counts from 1, while it counted from 0 above. With 5
        // levels per pip and 12 levels won, pips 1 and 2 are filled (5 and 10), and pip 3 would
        // need 15. Chests before the current one are full, later ones empty.
        each.pipFill->SetActive(chestIndex == currentTier ? pip * levelsPerPip <= levelsWon : chestIndex < currentTier);
    }
}

// --- The invitation ---

void TreasureHuntOptInPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    // Forgets a choice from an earlier showing, so that only a tap in this one leads to the main
    // popup.
    displayMainPopup = false;
}

void TreasureHuntOptInPopup::OnOptInButtonClicked() {
    if (const auto hunt = dynamic_cast<TreasureHuntGEMModel *>(Model())) {
        hunt->StartEvent();
        // Only a note for OnHideComplete. The main popup can follow once this one has gone.
        displayMainPopup = true;
    }
    Close();
}

void TreasureHuntOptInPopup::OnHideComplete() {
    // Must come before the base class's function, which may already open the next popup.
    if (std::exchange(displayMainPopup, false)) {
        const auto config = std::make_shared<TreasureHuntPopupConfig>();
        // Ties the new popup to the same event as this one.
        config->ID = EventId();
        Services::Popup()->SetNextPopup(config);
    }
    BasePopup::OnHideComplete();
}

// --- Main popup ---

bool TreasureHuntPopup::Setup() {
    if (!BasePopup::Setup())
        return false;
    treasureModel = dynamic_cast<TreasureHuntGEMModel *>(Model());
    if (!treasureModel)
        throw CastError("The popup of the treasure hunt needs its event");
    // Lets ShowRewardFlow find the event's rewards even when the model is gone.
    wonRewards.id = EventId();
    // The window may have run out or been filled since the last update, and Refresh draws the
    // state that it finds.
    treasureModel->SetState();
    Refresh();
    SetOrientation();
    // Setup may run more than once on the same popup. Removing the handlers first, here and for
    // the chests below, keeps them from being called twice.
    handlers.Remove();
    handlers.Add<ScreenOrientationChangeEvent>(this, &TreasureHuntPopup::OnOrientationChanged);
    ListenToChests(false);
    ListenToChests(true);
    return true;
}

void TreasureHuntPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    // Starts the sequence that UnlockChest had put off. The field is emptied before the call,
    // because UnlockChest may fill it again.
    std::exchange(unlockWhenShown, {})();
}

void TreasureHuntPopup::OnHideComplete() {
    // If the sequence hasn't reported the reward yet, the model stays in the state Win, and the
    // next Setup starts it again.
    rewardSequence.Stop();
    unlockWhenShown = {};
    SecondTicker::Leave({this, &TreasureHuntPopup::UpdateChestTimer});
    ListenToChests(false);
    handlers.Remove();
    BasePopup::OnHideComplete();
}

void TreasureHuntPopup::ListenToChests(bool listen) {
    // Built from the same object and method each time, so that Remove finds what Add has
    // registered.
    const Delegate handler(this, &TreasureHuntPopup::OnChestIconClicked);
    for (const Ref<TreasureHuntChestIcon> &icon : orderedChestIcons) {
        if (listen)
            icon->OnClickEvent.Add(handler);
        else
            icon->OnClickEvent.Remove(handler);
    }
}

void TreasureHuntPopup::OnOrientationChanged(ScreenOrientationChangeEvent &) { SetOrientation(); }
void TreasureHuntPopup::SetOrientation() {
    const bool isPortrait = ServiceRef<IScreenManager>()->CurrentScreenOrientation() == ScreenOrientation::Portrait;
    // Only one layout at a time may arrange the chests.
    if (isPortrait)
        horizontalFitter->SetEnabled(false);
    // In landscape, this switches the vertical layout off before the next line switches the other
    // one on, so the two lines must keep their order.
    verticalFitter->SetEnabled(isPortrait);
    horizontalFitter->SetEnabled(!isPortrait);
}

void TreasureHuntPopup::OnInfoButtonClicked(bool open) {
    GetComponent<Animator>()->SetTrigger(open ? "InfoShow" : "InfoHide");
}

void TreasureHuntPopup::OnStartWindowButtonClicked() {
    if (!treasureModel)
        return;
    TreasureHuntUserData data = treasureModel->GetMostRecentDataOrDefault();
    // Changes the copy as well as the stored data, so the copy can be drawn without being read
    // again.
    treasureModel->StartGoalWindow(data);
    Refresh(data);
}

// --- What the popup shows ---

void TreasureHuntPopup::Refresh() {
    if (!treasureModel)
        return;
    TreasureHuntUserData data = treasureModel->GetMostRecentDataOrDefault();
    Refresh(data);
}

void TreasureHuntPopup::Refresh(TreasureHuntUserData &data) {
    const int32_t tier = data.currentChestTierIndex;
    // The chest that opens is the one that was won, though the hunt has moved on.
    const int32_t wonTier = treasureModel->WonChestIndex();
    const bool isWon = data.state == TreasureHuntState::Win;
    if (isWon) {
        if (data.hasWonChestReward) {
            FillTrail(tier);
            // After a won chest, the tier is already the next one. If chest 0 was won, the tier is
            // 1: chest 0 looks reached, and chest 1 stays small and pale until the sequence lets
            // it grow.
            SetChestLooks(tier - 1);
        }
        // If only a pip was won, the sequence leaves out the trail and the growing chest and goes
        // straight to the reward.
        UnlockChest(tier, data.hasWonChestReward && tier != treasureModel->NumberOfChests());
        rewardChestWinAnimationImage->SetSprite(SpriteOfTier(rewardChestSprites, wonTier));
    } else {
        FillTrail(tier);
        SetChestLooks(tier);
        if (data.state == TreasureHuntState::Lose && !data.hasSeenLossAnimation) {
            treasureModel->OnLossAnimationWatched(data);
            data.isOptedIn = false;
        }
    }
    // The bottom shows the chest that the player is working on now, while the open chest in the
    // next line is the one just won.
    rewardChestBottomImage->SetSprite(SpriteOfTier(rewardChestSprites, tier));
    rewardChestOpenImage->SetSprite(SpriteOfTier(rewardOpenChestSprites, isWon ? wonTier : tier));
    SetPips(data);
    SetBottomContainer(data.state);
}

void TreasureHuntPopup::FillTrail(int32_t tier) {
    // Includes the piece that leads to the tier itself: tier 1 fills pieces 0 and 1. Later pieces
    // are left as they are.
    const int32_t last = std::min(tier, treasureModel->NumberOfChests() - 1);
    for (int32_t i = 0; i <= last && i < std::ssize(pathElements); ++i)
        pathElements[size_t(i)]->SetFillAmount(1);
}

void TreasureHuntPopup::SetChestLooks(int32_t tier) {
    const int32_t chests = std::min(treasureModel->NumberOfChests(), int32_t(orderedChestIcons.size()));
    for (int32_t i = 0; i < chests; ++i) {
        TreasureHuntChestIcon &icon = *orderedChestIcons[size_t(i)];
        // Chests up to and including the tier are opaque and large. A tier of -1 leaves them all
        // waiting.
        icon.SetAlpha(i > tier ? 0.5f : 1);
        SetScale(icon, i > tier ? WAITING_SCALE : REACHED_SCALE);
    }
}

void TreasureHuntPopup::SetPips(const TreasureHuntUserData &data) {
    // One value is enough for the whole row, because only the current chest compares its pips with
    // the won levels; the others are simply full or empty.
    const int32_t levelsPerPip = treasureModel->NumOfLevelsPerPipAtTier(treasureModel->CurrentTierIndex());
    for (const Ref<TreasureHuntChestIcon> &icon : orderedChestIcons)
        icon->SetPips(treasureModel->NumOfPipsAtTier(icon->ChestIndex()), data.currentChestTierIndex,
                      data.currentChestLevelsCleared, levelsPerPip);
}

void TreasureHuntPopup::SetBottomContainer(TreasureHuntState state) {
    ITranslationService &texts = *Services::Translation();
    // Between windows, the button takes the place of the chest and its timer.
    const bool canStart = state == TreasureHuntState::ActionState || state == TreasureHuntState::Lose;
    buttonContainer->SetActive(canStart);
    bottomChestContainer->SetActive(!canStart);
    if (canStart) {
        bottomTextDescription->SetText(texts.Translate(
            state == TreasureHuntState::Lose ? startNewHuntAfterLossKey : startNewHuntKey,
            treasureModel->NumOfLevelsPerPipAtTier(treasureModel->CurrentTierIndex()) -
                treasureModel->CurrentPipLevelsCleared(),
            TimeFormat::SecondsToHoursAndMinutesHumanReadable(int32_t(treasureModel->GoalWindowSeconds()))));
    } else {
        SecondTicker::Follow({this, &TreasureHuntPopup::UpdateChestTimer});
        // Must be called before IsRewardInEOC, which reports on the level that this call works
        // out.
        const int32_t level = treasureModel->GetRewardLevel();
        const bool isBeyondTheMap = treasureModel->IsRewardInEOC();
        bottomChestText->SetText(isBeyondTheMap ? "" : texts.Translate(levelTextKey, level));
        bottomTextDescription->SetText(
            texts.Translate(isBeyondTheMap ? inProgressDescriptionKeyRR : inProgressDescriptionKey, level));
    }
    // Shows the time right away instead of at the next tick.
    UpdateChestTimer();
}

void TreasureHuntPopup::UpdateChestTimer() {
    // Without a model, or once the hunt is over, the time counts as 0 and the text says so.
    const int64_t timeLeft =
        treasureModel && treasureModel->IsActiveWithTimeLeft() ? treasureModel->GetTimeLeftInGoalWindow() : 0;
    bottomChestTimer->SetText(timeLeft > 0 ? TimeFormat::SecondsToHumanReadable(timeLeft, TimePrecision::Days)
                                           : Services::Translation()->Translate("finished"));
}

// --- What was won ---

void TreasureHuntPopup::UnlockChest(int32_t tier, bool chestUnlocked) {
    // Only one sequence may run, since each would change the same trail, chest and animation.
    rewardSequence.Stop();
    if (!IsActiveAndEnabled()) {
        // While the popup is inactive, the sequence is put off; OnShowComplete calls this again
        // with the same values.
        unlockWhenShown = Action(this, [=, this] { UnlockChest(tier, chestUnlocked); });
        return;
    }
    rewardSequence = StartRoutine(PlayRewardSequence(tier, TRAIL_TIME, chestUnlocked, GROW_TIME));
}

Routine TreasureHuntPopup::PlayRewardSequence(int32_t tier, float trailTime, bool chestUnlocked, float growTime) {
    // The model may go away while the sequence runs, so it is checked again after each use that
    // follows a wait.
    const int32_t chests = treasureModel ? treasureModel->NumberOfChests() : int32_t(orderedChestIcons.size());
    const int32_t index = std::min(tier, chests - 1);
    // There may be fewer icons or pieces of the trail than chests. The sequence then skips this
    // part but still shows the reward.
    if (chestUnlocked && index >= 0 && index < std::ssize(orderedChestIcons) && index < std::ssize(pathElements)) {
        Image &path = *pathElements[size_t(index)];
        for (float time = 0; time < trailTime; time += FrameTime::Delta()) {
            // Starts again from empty, although Refresh has already filled this piece, so that the
            // player sees the trail reach the next chest.
            path.SetFillAmount(time / trailTime);
            co_await WaitForEndOfFrame();
        }
        // The loop ends without drawing the full piece, as its last step is still below trailTime.
        path.SetFillAmount(1);
        TreasureHuntChestIcon &chest = *orderedChestIcons[size_t(index)];
        for (float time = 0; time < growTime; time += FrameTime::Delta()) {
            const float part = std::clamp(time / growTime, 0.0f, 1.0f);
            chest.SetAlpha(0.5f + 0.5f * part);
            const float scale = chest.GetTransform()->LocalScale().x;
            // Goes part of the way that is left, not of the whole way, so the chest grows faster
            // at first. From 0.5, a part of 0.5 leads to 0.65, and a following part of 0.75 to
            // 0.7625. The final Refresh sets the exact size.
            SetScale(chest, scale + (REACHED_SCALE - scale) * part);
            co_await WaitForEndOfFrame();
        }
        co_await WaitForSeconds(0.5f);
    }
    rewardAnimation->Play("TreasureHunt_Ani_RewardScreen_Claim");
    co_await WaitForSeconds(2);
    // The reward counts as shown only from here on. If the popup is closed earlier, the chest opens again the next
    // time.
    if (treasureModel)
        treasureModel->OnRewardsReceived();
    // Comes after OnRewardsReceived, as does the Refresh below. In the state Win, that Refresh
    // would start the whole sequence anew.
    ShowRewardFlow();
    rewardAnimation->Play("TreasureHunt_Ani_RewardScreenReset");
    Refresh();
}

// Works without the model, since the last reward ends the hunt before it is shown.
void TreasureHuntPopup::ShowRewardFlow() {
    const ServiceRef<IRewardFlowManager> rewards;
    // With rewards, closing is left to the callback after their popup. Without rewards, the popup
    // closes only if the model is gone; otherwise it stays, so that the player can start the next
    // window.
    if (rewards->HasRewards({&wonRewards}))
        rewards->ShowPopup({&wonRewards}, {.onComplete = Delegate(this, &TreasureHuntPopup::CloseIfRewarded),
                                           .title = "treasure_hunt"});
    else if (!treasureModel)
        Close();
}

void TreasureHuntPopup::CloseIfRewarded() {
    // Stays open while the hunt goes on.
    if (!treasureModel || treasureModel->GemUserEvent()->State == GemUserEventState::Rewarded)
        Close();
}

// --- What is in a chest ---

void TreasureHuntPopup::OnChestIconClicked(TreasureHuntChestIcon &chest) {
    // The position in the row serves as the tier. The chest is found because ListenToChests
    // registers the handler only with icons from this list.
    const auto found = std::ranges::find(orderedChestIcons, &chest, &Ref<TreasureHuntChestIcon>::Get);
    OnTreasureChestClicked(chest, int32_t(found - orderedChestIcons.begin()));
}

void TreasureHuntPopup::OnTreasureChestClicked(const TreasureHuntChestIcon &chest, int32_t tier) {
    if (!treasureModel)
        return;
    // A copy, so the preview doesn't depend on the model while it loads.
    const Kelvane::GemSdk::ItemMap rewards = treasureModel->GetRewardsForTier(tier);
    if (rewards.empty())
        Services::GetLogger<TreasureHuntPopup>().Error(
            {"Treasure hunt model has no current rewards; no preview to display",
             CallSite("OnTreasureChestClicked", std::source_location::current())});
    // The views may be ready only later, so the chest is held by a Ref and checked before the
    // tooltip is placed on it.
    preview.Load(rewards, {this, [this, icon = Ref(&chest)](const RewardPreview::Views &views) {
                               if (!icon)
                                   return;
                               rewardTooltip->GetTransform()->SetPosition(icon->GetTransform()->Position());
                               rewardTooltip->UpdateViewData({views, icon->GetComponent<RectTransform>()}).Show(true);
                           }});
}

// Describes the elements of chestPips, which the chest's own description lists as a field.
void TreasureHuntChestIcon::ChestPip::Describe(TypeDescription<ChestPip> type) {
    type.Fields<&ChestPip::pipObject, &ChestPip::pipFill>();
}
void TreasureHuntChestIcon::Describe(TypeDescription<TreasureHuntChestIcon> type) {
    type.Base<Component>()
        .Fields<&TreasureHuntChestIcon::chestPips, &TreasureHuntChestIcon::chestIndex,
                &TreasureHuntChestIcon::canvasGroup>()
        .Methods<&TreasureHuntChestIcon::OnClick>();
}
void TreasureHuntOptInPopup::Describe(TypeDescription<TreasureHuntOptInPopup> type) {
    type.Base<BasePopup>().Methods<&TreasureHuntOptInPopup::OnOptInButtonClicked>();
}
// OnChestIconClicked is not among the methods, since ListenToChests connects it in code.
void TreasureHuntPopup::Describe(TypeDescription<TreasureHuntPopup> type) {
    using Self = TreasureHuntPopup;
    type.Base<BasePopup>()
        .Fields<&Self::horizontalFitter, &Self::verticalFitter, &Self::orderedChestIcons, &Self::pathElements,
                &Self::buttonContainer, &Self::bottomChestContainer, &Self::bottomChestText, &Self::bottomChestTimer,
                &Self::bottomTextDescription, &Self::rewardAnimation, &Self::levelTextKey,
                &Self::inProgressDescriptionKey, &Self::inProgressDescriptionKeyRR, &Self::startNewHuntKey,
                &Self::startNewHuntAfterLossKey, &Self::rewardChestSprites, &Self::rewardOpenChestSprites,
                &Self::rewardChestWinAnimationImage, &Self::rewardChestOpenImage, &Self::rewardChestBottomImage,
                &Self::rewardTooltip>()
        .Methods<&Self::OnStartWindowButtonClicked, &Self::OnInfoButtonClicked>();
}
DESCRIBED_TYPE(TreasureHuntChestIcon, "Tarrowby.TreasureHuntChestIcon")
DESCRIBED_TYPE(TreasureHuntOptInPopup, "Tarrowby.TreasureHuntOptInPopup")
DESCRIBED_TYPE(TreasureHuntPopup, "Tarrowby.TreasureHuntPopup")

}
