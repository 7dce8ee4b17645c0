#pragma once

#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalVfxViews.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Hostside/Animation/ClipPlayer.h"

#include <set>

namespace Tarrowby {

// A progress bar with a segment for each win that is needed to open the portal.
class NewMechanicsRevealProgressBarView final : public RectComponent {
public:
    // Makes a segment for each win that the portal needs. Does nothing if called again for the same event.
    void Initialize(const NewMechanicsRevealQuestModel &portal);
    void UpdateProgress(int32_t step);
    void UpdateProgressWithAnimation(int32_t startStep, int32_t targetStep, float seconds);

    static void Describe(TypeDescription<NewMechanicsRevealProgressBarView> type);

private:
    void InstantiateTickMark(int32_t step);
    Routine Fill(int32_t startStep, int32_t targetStep, float seconds);
    float PartOf(int32_t steps) const { return float(steps) / float(numberOfSteps); }

    Ref<SceneObject> tickMarkTemplate;
    Ref<RectTransform> progressBarTransform;
    Ref<Norvex::SlicedFilledImage> progressSlicedFilledImage;
    Ref<Image> progressBarSmallRewardIcon;
    Ref<NewMechanicsRevealCompletePortalVfxView> newMechanicsRevealCompletePortalVfxView;

    int32_t numberOfSteps = 1;
    std::string eventIdBeingPresented;
    std::vector<Ref<SceneObject>> instantiatedBarTicks;
    Routine animRoutine;
};

// The bowl, which fills with the wins until it swirls open. The first win of a stage plays a clip that calls
// AnimTrigger1 to move the bar, and AnimFirstTimeOver at its end. At all other times, the stage's idle clip plays.
class NewMechanicsRevealPopupBowlAnimations final : public Component {
public:
    enum class BowlStage : int32_t { Zero, One, Two, Three, Four, Five, Six };
    struct AnimationData {
        // Whether the bowl is shown filling up, starting from LastWinCount.
        bool DisplayProgress = false;
        int32_t LastWinCount = 0;
        int32_t CurrentWinCount = 0;
        int32_t WinRequireLevels = 1;
        // The number of pictures that show rewards.
        int32_t RewardAmount = 0;
    };

    void Initialize(const NewMechanicsRevealQuestModel &portal);
    void Play(const AnimationData &data);
    void AnimTrigger1() const;
    void AnimFirstTimeOver() const { PlayClip(StageClip(idleClips)); }

    static BowlStage GetCurrentBowlStage(int32_t currentWinCount, int32_t targetWinCount);
    // The numbers of wins at which the bowl reaches one of its stages for the first time.
    static std::set<int32_t> BuildProgressStepThatHaveFirstTimeAnimation(int32_t winRequireLevels);
    // For designers: logs the bowl's stage for each number of wins from 0 to max.
    static void DebugPrint(int32_t max);
    static void DebugSequence();

    static void Describe(TypeDescription<NewMechanicsRevealPopupBowlAnimations> type);

private:
    using Clips = std::vector<Ref<AnimationClip>>;

    void ResetBowlAnimations();
    void AnimateBar() const;
    const AnimationClip *FirstTimeClip() const;
    const AnimationClip *StageClip(const Clips &clips) const;
    void PlayClip(const AnimationClip *clip) const;

    Ref<ClipPlayer> popupAnimation;
    Clips firstTimeClips, sixthFirstTimeClipsPerRewardAmount, idleClips;
    Ref<AnimationClip> fallbackSixthFirstTimeClip;
    // Objects that the clips activate.
    std::vector<Ref<SceneObject>> openPortalElements, batterElements;
    Ref<NewMechanicsRevealPortalAnimationElementsVfxView> animationElementsVfxView;
    Ref<NewMechanicsRevealProgressBarView> progressBarView;

    BowlStage currentStage = BowlStage::Zero;
    AnimationData animationData;
    std::set<int32_t> progressWinCountThatPlayFirstTimeAnimation;
    bool mustAnimateProgressBarOnTrigger1 = false;
};

}
