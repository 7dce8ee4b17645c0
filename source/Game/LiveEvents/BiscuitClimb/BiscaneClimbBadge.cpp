/*
 * Draws the badge of the climb: a banner with a countdown or a call to act, a progress ring, a
 * padlock, and notices that slide out. UpdateProgress fetches the player's current tier, and each
 * timer tick goes through UpdateViewHelper, which asks FaceOf for the banner that suits the tier's
 * state. Once the time of that state is over, MoveOn fetches the tier anew, and TellIfChanged has
 * quests and badges checked if something is different. The notices read the same tier pointer, so
 * they need a tier to have been found first.
 */
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbTierParts.h"
#include "Game/Map/Badges/StandardBadgeSliderController.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Game/EventKit/Tasks/EventTaskSequencer.h"
#include "Game/Events/MapEvents.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;
using enum EventTaskState;

// The notice that slides out of the climb's badge, and can show a reward.
class BiscaneClimbBadgeSliderController final : public StandardBadgeSliderController {
public:
    // Starts the slide and then fills in the reward. Without an icon the notice still slides out,
    // with its text alone.
    void SlideOutWithReward(const std::string &text, int32_t skin, bool slideLeft, const RewardModel &reward,
                            OnOut onComplete) {
        SlideOut(text, skin, slideLeft, std::move(onComplete));
        sliderAnimator->SetBool(SIZE_ANIMATOR_NAME, true);
        // Hidden until the new icon is known, so that the reward of an earlier notice is not seen
        // with this text.
        ShowReward(false);
        const IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
        // A key without a strategy gives an empty reference, and so ends in the same early return
        // as a reward without an icon.
        const WeakReference icon =
            strategy ? strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON) : WeakReference();
        if (icon.IsEmpty())
            return;
        if (rewardImage)
            sprite.Load(rewardImage.Get(), icon);
        // A quantity of 5 reads "x5".
        rewardQuantityText->SetText(std::string(REWARD_PREFIX) + ToText(reward.Quantity));
        ShowReward(true);
    }
    // Resets the size flag and hides the reward, as an earlier SlideOutWithReward may have left
    // both on.
    void SlideOutDefaultSize(const std::string &text, int32_t skin, bool slideLeft, OnOut onComplete) {
        SlideOut(text, skin, slideLeft, std::move(onComplete));
        sliderAnimator->SetBool(SIZE_ANIMATOR_NAME, false);
        ShowReward(false);
    }

    static void Describe(TypeDescription<BiscaneClimbBadgeSliderController> type) {
        using Self = BiscaneClimbBadgeSliderController;
        type.Base<StandardBadgeSliderController>().Fields<&Self::rewardImage, &Self::rewardQuantityText>();
    }

protected:
    // Does nothing, as the two SlideOut methods above choose the size through the animator's flag.
    void SetBadgeHintSize(const std::string &) override {}

private:
    static constexpr std::string_view REWARD_PREFIX = "x";

    // Switches the host object of the image; the quantity label has no switch of its own here.
    void ShowReward(bool isShown) const {
        if (rewardImage)
            rewardImage->Host()->SetActive(isShown);
    }

    Ref<Image> rewardImage;
    Ref<Label> rewardQuantityText;
    LatestSprite sprite;
};
DESCRIBED_TYPE(BiscaneClimbBadgeSliderController, "Tarrowby.BiscaneClimbBadgeSliderController")

// The badge of the climb. It counts down the current phase of the player's tier, and shows a padlock while the tier is
// locked.
class BiscaneClimbBadge final : public StandardEventModelBadge<IBiscaneClimbQuestModel>, public IBadgeWithSlider {
public:
    std::vector<std::string> SliderIds() const override {
        return {std::string(rewardAndPlayersLeftId), std::string(levelsToGoId)};
    }
    bool IsSliderPlayable(std::string_view sliderId) const override;
    void PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) override;
    void PlaySlideIn(Action onComplete) override { biscaneClimbBadgeSliderController->SlideIn(std::move(onComplete)); }
    void CleanupSlider() override { biscaneClimbBadgeSliderController->Cleanup(); }
    std::string DebugInfoString() const override { return ""; }

    static void Describe(TypeDescription<BiscaneClimbBadge> type);

protected:
    void UpdateProgress() override;
    // The time passed in is ignored: FaceOf works out what is left from the tier's own windows.
    void UpdateTimer(int64_t) override { UpdateViewHelper(); }
    float GetAnimationTimeInternal() const override { return 0; }
    // The handlers point at this badge, so they must not stay on the bus after it is gone.
    void OnDestroyed() override {
        StandardEventModelBadge::OnDestroyed();
        handlers.Remove();
    }

private:
    static constexpr std::string_view rewardAndPlayersLeftId = "biscaneClimbRewardAndPlayersLeft";
    static constexpr std::string_view levelsToGoId = "biscaneClimbLevelsToGo";

    // The banner of a state, and whether the state's time is over.
    struct Face {
        std::string text;
        Color color;
        // When true, UpdateViewHelper calls MoveOn after it has drawn the banner.
        bool isOver = false;
    };
    Face FaceOf(const IBiscaneClimbSubQuestModel &tier, EventTaskState state) const;
    // A phase with exactly 0 left is already over.
    Face CountDown(int64_t remaining, bool isLow) const {
        return {TimeLeftInClimb(remaining),
                isLow ? progressBottomContainerColorOnLowTime : progressBottomContainerColorNormalTime, remaining <= 0};
    }

    void UpdateViewHelper();
    void ShowEnd();
    void MoveOn();
    // Starts a new check of quests and badges if the tier or its state has changed since the last call.
    void TellIfChanged();
    void PlayPadlock(const Ref<AnimationClip> &clip, ClipWrap wrap) const;
    // Handles just the start of a lock. The clip for unlocking is played by MoveOn, which knows
    // the state before and after.
    void OnTaskStateChanged(const EventTaskSequencerStateChangeEvent &event) {
        if (event.NewTaskState == Locked && currentBiscaneClimbSubQuestModel)
            PlayPadlock(lockedTierAnimationClip, ClipWrap::Loop);
    }

    Ref<StandardBadgeView> view;
    Ref<BiscaneClimbBadgeSliderController> biscaneClimbBadgeSliderController;
    // The colours of the banner at the badge's bottom.
    Color startBottomContainerColor;
    Color progressBottomContainerColorNormalTime;
    Color progressBottomContainerColorOnLowTime;
    Color progressBottomContainerColorClaim;
    Ref<BiscaneClimbVfxTierSelect> biscaneClimbVfxTierSelect;
    // The number of wins between two notices about the levels to go.
    int32_t tooltipLevelDelta = 1;
    Ref<ClipPlayer> lockStatusAnimation;
    Ref<AnimationClip> lockedTierAnimationClip;
    Ref<AnimationClip> unlockedTierAnimationClip;

    // The win streak at the last notice about the levels to go. MoveOn sets it back to 0 when a
    // phase is over.
    int32_t lastWinStreakCountTracked = 0;
    // Null while the climb has no current tier; the badge then shows the end text.
    Ref<IBiscaneClimbSubQuestModel> currentBiscaneClimbSubQuestModel;
    // The tier, its state, and whether the climb is over, as TellIfChanged saw them last.
    std::optional<std::tuple<std::string, EventTaskState, bool>> told;
    BusHandlers handlers;
};

// --- Display ---

void BiscaneClimbBadge::UpdateProgress() {
    StandardEventModelBadge::UpdateProgress();
    const IBiscaneClimbQuestModel *climb = EventModel();
    currentBiscaneClimbSubQuestModel = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
    if (!currentBiscaneClimbSubQuestModel) {
        ShowEnd();
        return TellIfChanged();
    }
    // The sequencer must be up to date before the task state is read below.
    currentBiscaneClimbSubQuestModel->UpdateEventTaskSequencer();
    lockStatusAnimation->Host()->SetActive(false);
    if (currentBiscaneClimbSubQuestModel->CurrentModelTaskState() == Locked)
        PlayPadlock(lockedTierAnimationClip, ClipWrap::Loop);
    UpdateViewHelper();
    // UpdateViewHelper may have replaced the tier by now through MoveOn, even with null, so from
    // here on just the climb is used.
    biscaneClimbVfxTierSelect->Initialize(*climb);
    handlers.Add<EventTaskSequencerStateChangeEvent>(this, &BiscaneClimbBadge::OnTaskStateChanged);
}

// Shows that the climb has ended, as no tier is left.
void BiscaneClimbBadge::ShowEnd() {
    lockStatusAnimation->Host()->SetActive(false);
    view->SetBottomContainerText(Services::Translation()->Translate(END_KEY));
    view->SetBottomContainerImageTint(progressBottomContainerColorNormalTime);
}

// Redraws the badge on each tick. Without a tier it looks for one every time, so a tier that opens
// later is picked up without another UpdateProgress.
void BiscaneClimbBadge::UpdateViewHelper() {
    if (!currentBiscaneClimbSubQuestModel) {
        const IBiscaneClimbQuestModel *climb = EventModel();
        currentBiscaneClimbSubQuestModel = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
        if (currentBiscaneClimbSubQuestModel)
            currentBiscaneClimbSubQuestModel->UpdateEventTaskSequencer();
        TellIfChanged();
        if (!currentBiscaneClimbSubQuestModel)
            return ShowEnd();
    }
    const IBiscaneClimbSubQuestModel &tier = *currentBiscaneClimbSubQuestModel;
    const EventTaskState state = tier.CurrentModelTaskState();
    view->SetInnerRadialProgressBarProgress(tier.Progress());
    // The plain pip invites the player to start, the reward pip to claim.
    view->SetLayout({.HasPip = state == NotStarted, .HasRewardPip = state == Won, .HasRadialProgressBar = true});
    lockStatusAnimation->Host()->SetActive(state == Locked);
    const Face face = FaceOf(tier, state);
    view->SetBottomContainerText(face.text);
    view->SetBottomContainerImageTint(face.color);
    // Must stay last: MoveOn replaces the tier pointer, so 'tier' is not to be used after it.
    if (face.isOver)
        MoveOn();
}

// Chooses text and colour by the state, and tells whether the time of that state has run out.
BiscaneClimbBadge::Face BiscaneClimbBadge::FaceOf(const IBiscaneClimbSubQuestModel &tier, EventTaskState state) const {
    const auto say = [](std::string_view key) { return Services::Translation()->Translate(key); };
    const Color &usual = progressBottomContainerColorNormalTime;
    const Color &low = IsOnLowTime() ? progressBottomContainerColorOnLowTime : usual;
    const int64_t climbLeft = Event()->TimeLeft();
    switch (state) {
    case Invalid: {
        // Counts down to OptInEndWonVal, a Unix time in milliseconds. Once that has passed, the
        // banner shows what is left of the climb instead, and the face counts as over, so that
        // each tick fetches the tier anew.
        const int64_t untilNext = tier.OptInEndWonVal() - DateTimeUtil::GetUnixTimeInMilliseconds();
        return {TimeLeftInClimb(untilNext > 0 ? untilNext : climbLeft), usual, untilNext <= 0};
    }
    case Locked:
        return CountDown(RemainingInClimb(tier.CurrentLockedStartedVal(), tier.LockedVal()), IsOnLowTime());
    // No countdown here, but the state still ends with the window for joining. The start colour
    // gives way to the low one when time is short.
    case NotStarted:
        return {say(START_KEY), IsOnLowTime() ? low : startBottomContainerColor,
                RemainingInClimb(tier.CurrentOptInStartedVal(), tier.OptInVal()) <= 0};
    case InProgress: {
        const int64_t remaining = RemainingInClimb(tier.CurrentTaskStartedVal(), tier.TaskVal());
        // Low time is judged by the tier's own window here, not by IsOnLowTime(): it begins in the
        // last quarter. With a window of 3600000 ms, the colour changes once less than 900000 ms
        // remain.
        return CountDown(remaining, float(tier.TaskVal()) * 0.25f > float(remaining));
    }
    case Won:
        // A won or lost tier has no window of its own, so its banner stays until the climb itself
        // has no time left.
        return {say(CLAIM_KEY), progressBottomContainerColorClaim, climbLeft < 1};
    case Lost:
        return {say(END_KEY), low, climbLeft < 1};
    default:
        // The flag keeps its default of false, so an unlisted state does not lead to MoveOn.
        return {"", usual};
    }
}

// Leaves a phase whose time is over. It can run on many ticks in a row while the face stays over;
// TellIfChanged keeps that from starting a new check each time.
void BiscaneClimbBadge::MoveOn() {
    lastWinStreakCountTracked = 0;
    // Read before the sequencer is updated, as afterwards the old state is lost and the unlocking
    // could not be recognised.
    const EventTaskState before = currentBiscaneClimbSubQuestModel->CurrentModelTaskState();
    const IBiscaneClimbQuestModel *climb = EventModel();
    currentBiscaneClimbSubQuestModel = climb ? climb->TryGetCurrentSubQuestModel() : nullptr;
    if (currentBiscaneClimbSubQuestModel)
        currentBiscaneClimbSubQuestModel->UpdateEventTaskSequencer();
    TellIfChanged();
    if (before == Locked && currentBiscaneClimbSubQuestModel &&
        currentBiscaneClimbSubQuestModel->CurrentModelTaskState() == NotStarted)
        PlayPadlock(unlockedTierAnimationClip, ClipWrap::Once);
}

void BiscaneClimbBadge::TellIfChanged() {
    const IBiscaneClimbSubQuestModel *tier = currentBiscaneClimbSubQuestModel.Get();
    // Having no tier counts as an empty id with the state Invalid, and having no event counts as a
    // climb that is over.
    const std::tuple now(tier ? tier->Id() : "", tier ? tier->CurrentModelTaskState() : Invalid,
                         !Event() || Event()->TimeLeft() < 1);
    // An empty 'told' equals no tuple, so the first call goes on. The new values are stored before
    // the check and the dispatch, so a call that these cause returns here if nothing else has
    // changed.
    if (std::exchange(told, now) == now)
        return;
    if (const ServiceRef<QuestStateController> quests; quests)
        quests->Check();
    Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
}

// Shows the padlock even if there is no clip. A clip that is already playing is left alone, as
// repeated updates would otherwise keep starting it again.
void BiscaneClimbBadge::PlayPadlock(const Ref<AnimationClip> &clip, ClipWrap wrap) const {
    lockStatusAnimation->Host()->SetActive(true);
    if (!clip || lockStatusAnimation->IsPlaying(clip->Name()))
        return;
    lockStatusAnimation->SetWrap(wrap);
    PlayClimbClip(lockStatusAnimation, clip);
}

// --- Notices ---

bool BiscaneClimbBadge::IsSliderPlayable(std::string_view sliderId) const {
    IBiscaneClimbSubQuestModel *tier = currentBiscaneClimbSubQuestModel.Get();
    if (!tier || tier->CurrentModelTaskState() != InProgress)
        return false;
    const int32_t streak = tier->CurrentWinStreakCount();
    // Plays once the share of players still in, the player included, is down to the threshold.
    // With 99 rivals configured and 24 left, the share is 25 / 100 = 0.25.
    if (sliderId == rewardAndPlayersLeftId)
        return tier->GetNumCompetitorsCompetingDecimal(streak, true) <= tier->MapBadgeSliderThreshold();
    // With a last notice at 2 wins and a delta of 3, the next one may play at 5 wins.
    return sliderId == levelsToGoId && streak - lastWinStreakCountTracked >= tooltipLevelDelta;
}

// The callback gets false wherever no notice is shown, so that the caller is not left waiting.
void BiscaneClimbBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    IBiscaneClimbSubQuestModel *tier = currentBiscaneClimbSubQuestModel.Get();
    if (!tier)
        return onComplete(false);
    const auto texts = Services::Translation();
    const bool slideLeft = hudArea == HudArea::RIGHT;
    const int32_t streak = tier->CurrentWinStreakCount();
    if (sliderId == levelsToGoId) {
        const int32_t left = tier->WinStreakGoal() - streak;
        // Remembered as the notice plays, so that IsSliderPlayable holds the next one back until
        // enough further wins.
        lastWinStreakCountTracked = streak;
        // With a goal of 7 and 6 wins, 1 level is left, which has a text of its own.
        return biscaneClimbBadgeSliderController->SlideOutDefaultSize(
            texts->Translate(left == 1 ? "bclimb_mapbadgeslider_1_level" : "bclimb_mapbadgeslider_x_levels", left),
            BadgeSliderSkin::PURPLE, slideLeft, std::move(onComplete));
    }
    // An unknown id gives an empty list, and so ends like a tier without rewards.
    const RewardModels rewards = sliderId == rewardAndPlayersLeftId ? tier->GetRewardSplit(streak) : RewardModels();
    if (rewards.empty())
        return onComplete(false);
    // The notice has room for one reward, so it shows the first of the player's present share.
    biscaneClimbBadgeSliderController->SlideOutWithReward(
        texts->Translate("bclimb_mapbadgeslider_players_left", tier->GetNumCompetitorsCompeting(streak, true)),
        BadgeSliderSkin::PURPLE, slideLeft, rewards.front(), std::move(onComplete));
}

void BiscaneClimbBadge::Describe(TypeDescription<BiscaneClimbBadge> type) {
    using Self = BiscaneClimbBadge;
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::biscaneClimbBadgeSliderController, &Self::startBottomContainerColor,
                &Self::progressBottomContainerColorNormalTime, &Self::progressBottomContainerColorOnLowTime,
                &Self::progressBottomContainerColorClaim, &Self::biscaneClimbVfxTierSelect, &Self::tooltipLevelDelta,
                &Self::lockStatusAnimation, &Self::lockedTierAnimationClip, &Self::unlockedTierAnimationClip>();
}
DESCRIBED_TYPE(BiscaneClimbBadge, "Tarrowby.BiscaneClimbBadge")

}
