/*
 * Declares the component that animates won prizes and the two popups shown around a won tier. The
 * claim popup owns the order of events: it resets the component in Setup, starts the reward
 * flights on a tap, starts the key's flight from their callback, and cleans up in Close. The end
 * popup does not use the component and only chooses between its endings.
 */
#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensBuilder.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbBackgroundSet.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"

#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

// Lets the won rewards fly to their counters, and then the golden key to its gate.
class BiscaneClimbRewardTween final : public Component {
public:
    using Items = std::vector<Ref<RewardItem>>;

    // Call this before the flights, once the items have been filled, as it restores sizes, opacity
    // and the layout.
    void ResetReward(const Items &items);
    // Lets the active items fly, one after the other. Without any it calls back at once.
    void StartRewardsTween(const Items &items, const Action &onComplete);
    // Meant to follow the reward flights, since it moves the key through the centre to its goal
    // and then calls back.
    void StartGoldenKeyTween(const Action &onComplete);
    // Stops flights that have not started yet and ends the key's tweens. The caller must end those
    // of the items.
    void Cleanup();

    static void Describe(TypeDescription<BiscaneClimbRewardTween> type);

protected:
    void OnCreated() override;

private:
    using Objects = std::vector<Ref<CanvasGroup>>;

    Routine RewardsFly(Items items, Action onComplete);
    // Chooses by the reward's key and falls back to genericRewardTarget.
    const Ref<Transform> &TargetOf(const RewardItem &item) const;
    static void Fade(const Objects &objects, float alpha);

    // Switched off during flights, as it would compete with the tweens for the items' positions.
    Ref<LayoutGroup> horizontalLayout;
    // A target gives the position at which a flight ends and also the scale the item has there.
    Ref<Transform> genericRewardTarget;
    Ref<Transform> coinRewardTarget;
    Ref<Transform> heartRewardTarget;
    Ref<Transform> centerRewardTarget;
    Ref<Transform> keyGoalTarget;
    Objects objectsToHide;
    Ref<Transform> keyTransform;
    Objects keyObjectsToHide;
    Objects keyObjectsToShow;
    std::vector<Ref<ParticleSystem>> particlesToPlay;
    // Times are in seconds. These are defaults, and the described fields can be given other
    // values.
    float rewardTweenDuration = 1;
    // The gap between the starts of two flights, not between the end of one and the start of the
    // next.
    float rewardTweenDelay = 0.3f;
    float keyTweenDuration = 1;
    float keyGoalTweenDelay = 1;

    // The key's local pose from OnCreated, to which ResetReward returns it.
    Vector3 keyPosition;
    Vector3 keyScale;
    Routine flying;
};

// Shows the player's share of a won tier's prize, and the rivals who share it with him.
class BiscaneClimbClaimRewardsPopup final : public BiscaneClimbPopup<BiscaneClimbClaimRewardsPopupConfig> {
public:
    void OnShowComplete() override;
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<BiscaneClimbClaimRewardsPopup> type);

protected:
    bool Setup() override;
    // The prize must be claimed, so the back key does that.
    void OnAndroidBackButton() override { OnTapToClaim(); }

private:
    void OnTapToClaim();
    void OnRewardsHaveFlown();

    std::vector<Ref<RewardItem>> rewardItems;
    Ref<SceneObject> goldenKeyRewardObj;
    Ref<Label> shareTextLabel;
    Ref<BiscaneClimbPlayerTokensBuilder> biscaneClimbPlayerTokensBuilder;
    Ref<BiscaneClimbPlayerToken> mainBiscaneClimbPlayerToken;
    Ref<BiscaneClimbRewardTween> biscaneClimbRewardTween;
    Ref<Button> tapToClaimButton;

    // Read from the climb in Setup and used again after the flights.
    bool cachedGoldenKeysEnabled = false;
};

// Tells whether and how the climb goes on after a won tier.
class BiscaneClimbEndPopup final : public BiscaneClimbPopup<BiscaneClimbEndPopupConfig> {
public:
    void Close() override;

    static void Describe(TypeDescription<BiscaneClimbEndPopup> type);

protected:
    bool Setup() override;

private:
    void ShowChampionsDone();
    void ShowNextTier(const IBiscaneClimbSubQuestModel &wonTier);
    void ShowChampionsUnlocked();
    void ShowChampionsLocked();
    void ShowTexts(std::string_view titleKey, std::string_view messageKey);
    void ContinueClimbing(bool withChampions);
    // Called by the ticker while the popup waits for the champions' climb, from
    // ShowChampionsUnlocked until Close.
    void OnChampIsNextSecond();

    Ref<Label> titleLabel;
    Ref<Label> timerLabel;
    Ref<Label> mainMessageLabel;
    Ref<SceneObject> seasonEndNotEnoughKeysObj;
    Ref<BiscaneClimbBackgroundSet> notEnoughKeysBackgroundSet;
    Ref<ClipPlayer> lockRulo;
    Ref<AnimationClip> lockRuloClip;
    Ref<SceneObject> continueClimbingObj;
    Ref<BiscaneClimbBackgroundSet> continueClimbingBackgroundSet;
    Ref<Animator> continueClimbingAnimator;
    Ref<SceneObject> continueClimbingGateObj;
    Ref<SceneObject> championClimbWonObj;
    Ref<BiscaneClimbBackgroundSet> champWonBackgroundSet;
    Ref<SceneObject> championStickerObj;
    Ref<SceneObject> tiersParentObj;
    Ref<ClipPlayer> tier3Animation;
    Ref<AnimationClip> biscanesBouncing3;
    Ref<SceneObject> championParentObj;
    Ref<ClipPlayer> tier4Animation;
    Ref<AnimationClip> biscanesBouncing4;

    // Set only by ShowChampionsUnlocked, and read on each tick for the start time.
    Ref<IBiscaneClimbSubQuestModel> championSubQuestModel;
};

}
