#pragma once

#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2SharedAssets.h"
#include "Game/Profile/PlayerIconComponent.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

// The track of the sugar sprint: a car for each of the racers.
namespace Tarrowby {

class SimpleRewardTooltip;

// The mark of a rank at the finish.
class VazedUreradV2RankPip final : public Component {
public:
    void Show(bool hasRewards) const;
    void Hide() const { Host()->SetActive(false); }

    static void Describe(TypeDescription<VazedUreradV2RankPip> type);

private:
    Ref<Sprite> rewardsSprite, noRewardsSprite;
    Ref<SceneObject> vfx;
    Ref<Image> pipImage;
};

// One lane with its car, the car's rank, and the rewards for that rank.
class VazedUreradV2PlayerProgression final : public Component {
public:
    static constexpr std::string_view carMoveTrigger = "Move";
    static constexpr std::string_view carScoreChangeTrigger = "IncreaseScore";

    PlayerIconComponent &Icon() const { return *PlayerIcon; }
    bool HasRewards() const { return hasRewards; }

    // Puts the car where the player has last seen it. With 'hidden' the lane doesn't show its rank yet. With
    // showEnterAnimation the car waits outside. A car that has finished stands behind the line; with canPlayWinTween it
    // still has to drive there.
    void Setup(int32_t previousScore, int32_t score, int32_t maxScore, int32_t rank,
               const Norvex::RewardModels &rewards, bool hidden, bool showEnterAnimation, bool canPlayWinTween);
    // Moves the car to its new progress. Returns true if this plays the animation of a win.
    bool PlayProgressTween();
    void PlayEnterTween();
    bool EnterTweenInProgress() const;

    // Shows the rewards for a while. Taps don't close the tooltip.
    void AutoShowTooltip(bool blockInput) { ShowRewards(false, blockInput); }
    // Called by a tap on the lane.
    void ShowTooltip() { ShowRewards(true, true); }

    void ShowRank() const;
    void HidePips() const;
    void SetIdlePfxEnabled(bool state) const;
    void SetProgressUIActive(bool active) const;
    void SetScoreImmediate(int32_t score, int32_t maxScore) const;

    static void Describe(TypeDescription<VazedUreradV2PlayerProgression> type);

private:
    enum Motions : int32_t { Progress, Win, Enter };

    // Called by the car's motions: PlayMoveAnimation when one begins, PlayUpdateScoreAnimation when one ends.
    void PlayMoveAnimation() const { carAnimator->SetTrigger(carMoveTrigger); }
    void PlayUpdateScoreAnimation() const { carAnimator->SetTrigger(carScoreChangeTrigger); }
    void UpdateScoreText() const { scoreText->SetText(ToText(targetScore)); }

    void SetupRank(int32_t rank, const Norvex::RewardModels &rewards, bool hidden);
    void PlaceOnLane(Transform &target, int32_t score, int32_t maxScore) const;
    void PutCarAt(const Transform &place) const { playerCarTransform->SetPosition(place.Position()); }
    void ShowRewards(bool closesOnClick, bool blockInput);
    void BlockInput(bool does) const;

    Ref<PlayerIconComponent> PlayerIcon;
    Ref<Transform> playerCarTransform;
    Ref<Label> scoreText;
    // The start and the finish.
    Ref<Transform> minPosition, maxPosition;
    Ref<Norvex::MotionController> tweener;
    Ref<Transform> tweenDestination, winTweenDestination, enterTweenStart;
    Ref<Image> finishLineImage;
    Ref<VazedUreradV2SharedAssets> sharedAssets;
    // In the order of the ranks. Only the pip of the car's own rank is shown.
    std::vector<Ref<VazedUreradV2RankPip>> rankPips;
    Ref<Button> tooltipButton;
    Ref<Animator> carAnimator;
    Ref<SceneObject> progressUI;
    Ref<ParticleSystem> idlePfx;
    Ref<SimpleRewardTooltip> rewardTooltip;
    Ref<CanvasGroup> overlayCanvas;

    bool hasRewards = false;
    bool ProgressTweenReady = false;
    bool playWinTween = false;
    bool playEnterTween = false;
    int32_t targetScore = 0;
    int32_t zeroIndexedRank = -1;
};

// All lanes of the track. Remembers the positions in which the player has seen the cars, until the next race.
class VazedUreradV2PlayerManager final : public Component {
public:
    static constexpr float enterStaggerTime = 0.1f;
    static constexpr int32_t maxPlayers = 5;

    void Setup(const VazedUreradV2QuestModel &model, bool hidden, bool showEnterAnimation);
    // Moves all cars to their new progress. Blocks taps until the animation of a win is over.
    void PlayProgressAnimations();
    void BlockInput(bool does) const { overlayCanvas->SetBlocksRaycasts(does); }
    // Lets the cars come in one after the other.
    void PlayEnterAnimations(Action onComplete);
    void AutoShowTooltips() const;
    void SetIdlePfxEnabled(bool state) const;
    void HidePlayerRankPip() const { playerView->HidePips(); }
    // Hide or show the progress and the ranks of all lanes.
    void Hide() const;
    void Show() const;

    static void Describe(TypeDescription<VazedUreradV2PlayerManager> type);

private:
    int32_t GetPreviousScore(size_t slot, int32_t score);
    std::vector<VazedUreradV2PlayerProgression *> Lanes() const;
    Routine EnterCR(Action onComplete);

    Ref<VazedUreradV2PlayerProgression> playerView;
    std::vector<Ref<VazedUreradV2PlayerProgression>> botViews;
    // The picture of a rival who has none of his own.
    Ref<Sprite> defaultProfileSprite;
    Ref<CanvasGroup> overlayCanvas;

    // The player's score comes first.
    std::vector<int32_t> previousScores;
    int32_t resetIndex = 0;
    Routine entering;
};

}
