/*
 * Leads the player through a sequence of adverts, showing the rewards and the state of each step.
 * Setup takes the number of steps from the current placement handler, and UpdateSteps picks the
 * layout for that number. A click passes through WatchAd to the config's OnPlayNextAd, which gets
 * two callbacks: one reports that no advert is available, the other moves on to the next step or
 * closes the popup. The flags adWatchInProgress and closeInProgress make further clicks do nothing
 * in the meantime.
 */
#include "Game/Adverts/SequentialAdsPopup.h"

#include "Game/Adverts/BasePlacementHandler.h"
#include "Game/Boosters/DesperateBuyUIGamePiece.h"
#include "Game/Player/Boosters.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Controls/ScreenOverlays.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

SequentialAdsPopupConfig::SequentialAdsPopupConfig() {
    type = CanvasViewType::SEQUENTIAL_VIDEO_AD;
    overlayColorOverride = Color(0, 0, 0, 1);
}

// --- A reward ---

bool SequentialAdsPopupReward::IsMoveBooster(const RewardModel &reward) {
    // SetupRewards uses this test to choose the main reward and SetupWithReward to choose the
    // view, so the two agree.
    return Boosters::IsKeepPlayingBooster(reward);
}

// Hides everything first, because the object is used again for other rewards and must show just
// one of its two views. A null reward leaves it hidden.
void SequentialAdsPopupReward::SetupWithReward(const RewardModel *reward) {
    Hide();
    if (!reward)
        return;
    Host()->SetActive(true);
    if (IsMoveBooster(*reward)) {
        gamePiece->Host()->SetActive(true);
        gamePiece->Initialize(*reward);
    } else {
        rewardHolder->UpdateViewData(reward, true);
        rewardHolder->Display();
    }
}

void SequentialAdsPopupReward::Hide() {
    rewardHolder->Dismiss();
    gamePiece->Host()->SetActive(false);
    Host()->SetActive(false);
}

// --- A step ---

void SequentialAdsPopupStep::SetupRewards(const RewardModels &rewards) {
    // The main place goes to the last move booster in the list or, if there is none, to the first
    // reward. Of a coin, a move booster and a bomb, the move booster is the main one, and the coin
    // and the bomb fill the side slots in that order.
    primaryRewardContainer->SetActive(!rewards.empty());
    secondaryRewardsContainer->SetActive(rewards.size() >= 2);
    const RewardModel *primary = rewards.empty() ? nullptr : &rewards.front();
    for (const RewardModel &reward : rewards) {
        if (SequentialAdsPopupReward::IsMoveBooster(reward))
            primary = &reward;
    }
    primaryReward->SetupWithReward(primary);
    auto slot = secondaryRewards.begin();
    for (const RewardModel &reward : rewards) {
        // Compares addresses, not values, so a second reward equal to the main one still gets a
        // slot. Rewards beyond the last slot are not shown.
        if (&reward != primary && slot != secondaryRewards.end())
            (*slot++)->SetupWithReward(&reward);
    }
    // Slots left over may still show rewards from an earlier call.
    for (; slot != secondaryRewards.end(); ++slot)
        (*slot)->Hide();
}

// With sampleOnly, the step takes on the clip's pose without playing it. Without a clip, the step
// stays as it is.
void SequentialAdsPopupStep::PlayAnimation(AnimationClip *clip, bool sampleOnly) {
    if (!clip)
        return;
    stepAnimation->Stop();
    stepAnimation->AddClip(clip);
    stepAnimation->Play(clip->Name());
    if (sampleOnly) {
        stepAnimation->Sample();
        stepAnimation->Stop();
    }
}

// --- The popup ---

const BasePlacementHandler *SequentialAdsPopup::CurrentHandler() {
    // Asked for anew each time and may be null; the two methods below then answer with 0 steps and
    // no rewards.
    return ServiceRef<IVideoAdService>()->GetHandler<BasePlacementHandler>();
}
int32_t SequentialAdsPopup::GetSequenceStepCount() {
    const BasePlacementHandler *handler = CurrentHandler();
    return handler ? handler->GetSequenceStepCount() : 0;
}
RewardModels SequentialAdsPopup::GetRewardsForSequenceIndex(int32_t index) {
    const BasePlacementHandler *handler = CurrentHandler();
    return handler ? handler->GetSequenceStepRewards(index) : RewardModels();
}

bool SequentialAdsPopup::Setup() {
    descriptionText->SetText(Services::Translation()->Translate(DESCRIPTION_KEY, COLOR_KEY));
    // Steps count from 0, and this is the index of the next one to watch. Starting at 1 means that
    // step 0 counts as done when the popup opens.
    adIndex = 1;
    adWatchInProgress = closeInProgress = false;
    sequenceStepCount = GetSequenceStepCount();
    // UpdateSteps subtracts 2 from the count, so it must not run with fewer than two steps.
    if (sequenceStepCount <= 1) {
        Services::GetLogger<SequentialAdsPopup>().Error("Sequential Ads Popup was triggered with {0} total ads",
                                                        sequenceStepCount);
        return false;
    }
    // Only sets the poses, so the steps look right while the popup appears; OnShowComplete then
    // plays the clips.
    UpdateSteps(false);
    return true;
}

void SequentialAdsPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    UpdateSteps(true);
}

void SequentialAdsPopup::Close() {
    // Set before the base class begins to close, so a click on the way out starts no advert. Setup
    // clears it for the next showing.
    closeInProgress = true;
    BasePopup::Close();
}

void SequentialAdsPopup::OnWatchAdButtonClicked() {
    if (adWatchInProgress || closeInProgress)
        return;
    if (adIndex < sequenceStepCount)
        WatchAd();
    else
        Close();
    if (watchAdButtonAnim && watchAdButtonAnimClip)
        watchAdButtonAnim->Play(watchAdButtonAnimClip->Name());
}

void SequentialAdsPopup::WatchAd() {
    if (!Config().OnPlayNextAd)
        return Close();
    // Has to be set before the call: if a callback ran at once, setting the flag afterwards would
    // leave the button locked.
    adWatchInProgress = true;
    Config().OnPlayNextAd(Delegate(this, &SequentialAdsPopup::OnAdUnavailable),
                          Delegate(this, &SequentialAdsPopup::OnAdWatched));
}

// The index stays, so the player can try the same step again.
void SequentialAdsPopup::OnAdUnavailable() {
    adWatchInProgress = false;
    overlayMessage->ShowMessage(Services::Translation()->Translate(AD_UNAVAILABLE_KEY));
}

// With three steps, the first success raises the index from 1 to 2 and redraws; the second finds 2
// + 1 >= 3 and closes. A failed advert closes the popup at any step.
void SequentialAdsPopup::OnAdWatched(bool success) {
    adWatchInProgress = false;
    if (!success || adIndex + 1 >= sequenceStepCount)
        return Close();
    ++adIndex;
    UpdateSteps(true);
}

void SequentialAdsPopup::UpdateSteps(bool playAnims) {
    // The first layout is for two steps, the second for three, and so on. If there is no layout
    // for the count, all are hidden and nothing more is done.
    const auto active = size_t(sequenceStepCount - 2);
    for (size_t i = 0; i < layouts.size(); ++i)
        layouts[i]->Host()->SetActive(i == active);
    if (active >= layouts.size())
        return;
    int32_t i = 0;
    for (const Ref<SequentialAdsPopupStep> &step : layouts[active]->Steps()) {
        // The list is a temporary that ends with this statement, so SetupRewards must not keep
        // pointers into it.
        step->SetupRewards(GetRewardsForSequenceIndex(i));
        // With an index of 2 and four steps, step 0 is complete, step 1 newly complete, step 2 up
        // next and step 3 incomplete.
        const Ref<AnimationClip> &clip = i < adIndex - 1    ? stepCompleteAnim
                                         : i == adIndex - 1 ? stepNewlyCompleteAnim
                                         : i == adIndex     ? stepUpNextAnim
                                                            : stepIncompleteAnim;
        step->PlayAnimation(clip.Get(), !playAnims);
        ++i;
    }
}

void SequentialAdsPopupConfig::Describe(TypeDescription<SequentialAdsPopupConfig> type) { type.Base<PopupConfig>(); }
void SequentialAdsPopupReward::Describe(TypeDescription<SequentialAdsPopupReward> type) {
    type.Base<Component>().Fields<&SequentialAdsPopupReward::rewardHolder, &SequentialAdsPopupReward::gamePiece>();
}
void SequentialAdsPopupStep::Describe(TypeDescription<SequentialAdsPopupStep> type) {
    using Self = SequentialAdsPopupStep;
    type.Base<Component>()
        .Fields<&Self::stepAnimation, &Self::primaryRewardContainer, &Self::primaryReward,
                &Self::secondaryRewardsContainer, &Self::secondaryRewards>();
}
// The order of the steps matters, since UpdateSteps matches rewards and clips to them by position.
void SequentialAdsPopupLayout::Describe(TypeDescription<SequentialAdsPopupLayout> type) {
    type.Base<Component>().Fields<&SequentialAdsPopupLayout::steps>();
}
// The click handler is registered under a name given as text, which does not change by itself if
// the method is renamed. The order of the layouts matters as well, as UpdateSteps picks one by its
// index.
void SequentialAdsPopup::Describe(TypeDescription<SequentialAdsPopup> type) {
    using Self = SequentialAdsPopup;
    type.Base<BasePopup>()
        .Fields<&Self::descriptionText, &Self::layouts, &Self::stepIncompleteAnim, &Self::stepNewlyCompleteAnim,
                &Self::stepCompleteAnim, &Self::stepUpNextAnim, &Self::watchAdButtonAnim, &Self::watchAdButtonAnimClip,
                &Self::overlayMessage>()
        .Method<&Self::OnWatchAdButtonClicked>("OnWatchAdButtonClicked");
}
DESCRIBED_TYPE(SequentialAdsPopupConfig, "Tarrowby.SequentialAdsPopupConfig")
DESCRIBED_TYPE(SequentialAdsPopupReward, "Tarrowby.SequentialAdsPopupReward")
DESCRIBED_TYPE(SequentialAdsPopupStep, "Tarrowby.SequentialAdsPopupStep")
DESCRIBED_TYPE(SequentialAdsPopupLayout, "Tarrowby.SequentialAdsPopupLayout")
DESCRIBED_TYPE(SequentialAdsPopup, "Tarrowby.SequentialAdsPopup")

}
