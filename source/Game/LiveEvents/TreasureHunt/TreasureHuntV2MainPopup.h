#pragma once

#include "Game/EventKit/Popups/GenericOverlayScreen.h"
#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2PopupConfigs.h"

#include "Engine/Rewards/RewardSetData.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class FadeSound;
class GenericRewardTooltip;
class PanToMapViewComponent;
class PlayRandomSound;
class RequestPlayLevelPopupComponent;
class SmallGameStandingView;
class TreasureHuntV2PurchaseContext;
class TreasureHuntV2ScrollerChest;
class TreasureHuntV2SharedAssets;

// Offers a new window of time for a chest that would be lost.
class TreasureHuntV2StreakRepairScreen final : public GenericOverlayScreen {
public:
    void Refresh(const TreasureHuntV2GemModel &model);
    int32_t ShownCost() const { return shownCost; }

    static void Describe(TypeDescription<TreasureHuntV2StreakRepairScreen> type);

private:
    Ref<TreasureHuntV2SharedAssets> sharedAsset;
    Ref<Image> chest;
    Ref<Label> coinCostText;
    Ref<Label> chestTimerText;
    int32_t shownCost = 0;
};

// The main popup of the treasure hunt: a ship and the row of chests. Its button sets out for a chest, leads to the next
// level, or opens a chest that was found. If the player was too late, the ship sinks, unless he pays for more time.
//
// stageAnimator moves the ship and its surroundings. Its clips call back when the popup should go on. If such a call
// never comes, the popup goes on by itself.
class TreasureHuntV2MainPopup final : public PopupOfModel<TreasureHuntV2GemModel, TreasureHuntV2MainPopupConfig> {
    using Self = TreasureHuntV2MainPopup;

public:
    void Display() override;
    void OnHideComplete() override;

    // --- Buttons ---

    void OnPlayButton();
    void OnXButton();
    void OnMaybeLaterButton() { Close(); }
    void OnInfoClicked();
    void OnStreakRepairClick();
    void OnDeclineStreakRepairClick();
    void OnShowInfiniteToolTip();
    void OnTapToSkip() { stageAnimator->SetSpeed(4); }

    // --- Called by animations ---

    void OnRepairOrNot();
    void ShowStreakRepair();
    void EvaluateSinkComplete();
    void OnSinkComplete();
    void OnCloudsResetComplete();
    void OnRefreshIsland();
    void OnMinimizeComplete();
    void SharksEnter() { TriggerStageAnimState(sharksRepairHash); }
    void SharksLeave() { TriggerStageAnimState(sharksSinkHash); }
    void TranstitionTapToSkip(bool show);
    void CloseWithPlayLevel();

    static void Describe(TypeDescription<TreasureHuntV2MainPopup> type);

protected:
    void Initialize() override;
    void OnAndroidBackButton() override;

private:
    static constexpr NameHash minimizeHash = "Minimize";
    static constexpr NameHash state0Hash = "state0";
    static constexpr NameHash state1Hash = "state1";
    static constexpr NameHash winHash = "state2";
    static constexpr NameHash loseHash = "repair";
    static constexpr NameHash sinkHash = "sink";
    static constexpr NameHash continueResetHash = "continue_reset";
    static constexpr NameHash showStreakRepairHash = "repair_confirm";
    static constexpr NameHash sharksRepairHash = "sharks_repair";
    static constexpr NameHash sharksSinkHash = "sharks_sink";

    static constexpr std::string_view playKey = "all_Play";
    static constexpr std::string_view continueKey = "all_Continue";
    static constexpr std::string_view claimKey = "all_Claim";
    static constexpr std::string_view yesKey = "local_notifs_yes";
    static constexpr std::string_view huntNewChestKey = "treasure_hunt_v2_chest_new";
    static constexpr std::string_view huntNewChestRepeatKey = "treasure_hunt_v2_chest_new_repeat";
    static constexpr std::string_view progressPrefixKey = "treasure_hunt_v2_progress";
    static constexpr std::string_view streakRepairKey = "_savestreak";
    static constexpr std::string_view pluralKey = "_plural";
    static constexpr std::string_view singularKey = "_singular";
    static constexpr std::string_view moreKey = "_more";
    static constexpr std::string_view loseKey = "treasure_hunt_v2_lose";
    static constexpr std::string_view underAgeKey = "_child";
    static constexpr std::string_view eventOverKey = "treasure_hunt_v2_event_over_failure";
    static constexpr std::string_view eventOverEndEventKey = "treasure_hunt_v2_event_over_failure_instantend";
    static constexpr std::string_view eventOverAfterClaimKey = "treasure_hunt_v2_event_over_time";
    static constexpr std::string_view claimStandardKey = "treasure_hunt_v2_findchest_standard";
    static constexpr std::string_view claimFinalKey = "treasure_hunt_v2_findchest_final";
    static constexpr std::string_view infiniteToolTipKey = "treasure_hunt_v2_infinite_tooltip";

    using Step = void (Self::*)();

    // --- What the popup shows ---
    void SetupRow(const TreasureHuntV2GemModel &hunt);
    TreasureHuntV2ScrollerChest &ChestView(int32_t taskIndex);
    void SetupLossTexts(const TreasureHuntV2GemModel &hunt) const;
    void RefreshIsland(const TreasureHuntV2GemModel &hunt);
    void SetupUI(TreasureHuntV2GemModel &hunt);
    void ArmStartAnimation(TreasureHuntV2GemModel &hunt);
    void SetupStart(TreasureHuntV2GemModel &hunt, bool willReset);
    void SetupStartUI();
    void SetupProgress(const TreasureHuntV2GemModel &hunt, bool fromStreakRepair);
    void SetupClaim(const TreasureHuntV2GemModel &hunt);
    void SetupEnd(TreasureHuntV2GemModel &hunt);
    void SetupEventCompleteText(const TreasureHuntV2GemModel &hunt) const;
    void ShowPlayButton();
    void Say(std::string_view text, std::string_view button) const;
    void OnSecond();
    void TriggerStageAnimState(NameHash trigger) const;

    // Waits for an animation to call this step. If the call never comes, logs an error and takes the step anyway.
    void Expect(Step step, const char *what);
    void HasCome(Step step);
    Routine GoOnAnyway();
    bool ExpectsNothing() const { return !expected; }

    // --- After a loss ---
    void TryPurchase(TreasureHuntV2GemModel &hunt);
    void Purchase(TreasureHuntV2GemModel &hunt);
    void OnPurchaseComplete(bool success);
    void SinkShip(const TreasureHuntV2GemModel &hunt);
    void Sink();
    Routine SinkThenRevertProgressBar(int32_t previous, int32_t current);

    // --- A prize ---
    void Claim(TreasureHuntV2GemModel &hunt);
    void DisplayPostClaimPopups();
    void ShowFinalCongrats(TreasureHuntV2GemModel &hunt);
    std::shared_ptr<TreasureHuntV2CongratsPopupConfig> Congrats() const;
    void ResetClaimAnimation();
    Routine CheckMarkChest(bool reset);

    // --- Row of chests ---
    float ChestPosition(int32_t taskIndex) const;
    Routine SetProgressToChest(int32_t taskIndex);
    Routine ScrollProgressToChest(int32_t taskIndex, float seconds);
    void OnChestClick(const int32_t &taskIndex);
    void TweenRow(float position, float seconds, Action onComplete = {});

    // --- Closing ---
    void TryClose();
    void Minimize();
    void OnMapPanAnimationComplete();
    void EndOrClose();

    Ref<Label> bannerText, mainText, playButtonText, infoPopupText4, buyPopupText;
    Ref<SceneObject> timerObject;
    Ref<Button> playButton, maybeLaterButton;
    Ref<GenericOverlayScreen> infoScreen;
    Ref<TreasureHuntV2StreakRepairScreen> streakRepairScreen;
    Ref<SmallGameStandingView> standing;

    Ref<RequestPlayLevelPopupComponent> playLevelPopupComponent;
    Ref<PanToMapViewComponent> panner;
    Ref<Image> pannerChest;

    Ref<Animator> stageAnimator, captainAnimator, jrAnimator, shipAnimator;
    Ref<Transform> islandContent;
    Ref<CanvasGroup> tapToSkipCanvasGroup;

    Ref<ScrollView> progressScrollRect;
    // In seconds.
    float scrollToDuration = 1;
    Ref<RectTransform> chestContainer;
    Ref<TreasureHuntV2ScrollerChest> scrollerChestTemplate;
    Ref<SceneObject> endCapObject;
    Ref<Image> endCapImage, infiniteEndCapImage;
    Ref<Button> infiniteEndCapButton;
    Ref<GenericRewardTooltip> infiniteToolTip;
    Ref<RectTransform> infiniteToolTipTarget;

    Ref<FadeSound> fadeOceanWaves;
    Ref<PlayRandomSound> seagullsRandomSounds;
    Ref<Norvex::SoundDefinition> nextChestSFX;

    Ref<TreasureHuntV2SharedAssets> sharedAssets;
    std::shared_ptr<Norvex::RewardSetData> templateRewardSetData;
    std::string titleKey = "treasure_hunt";

    // The chests of the current row, in the order of the tasks. instantiatedScrollerChests also keeps those that only a
    // longer row needs.
    std::vector<Ref<TreasureHuntV2ScrollerChest>> scrollerChests, instantiatedScrollerChests;
    Ref<SceneObject> currentIsland;
    Norvex::PlayerFacingStates lastPresentedState = Norvex::PlayerFacingStates::LOCKED;
    // What follows when the popup closes. With inStartAnimationSequence, the map moves to the level that opens the
    // chest; with showPlayLevelPopup, the next level is offered.
    bool inStartAnimationSequence = false;
    bool showPlayLevelPopup = false;
    // The steps that wait for the call OnCloudsResetComplete.
    std::vector<Step> resetCallback;
    int32_t previousTaskIndex = 0;
    // The values of EventComplete and CanStreakRepair at the time when the end was shown.
    bool cachedEventComplete = false;
    bool cachedCanStreakRepair = false;
    bool isUnderage = false;

    Step expected = nullptr;
    const char *expectedCall = "";
    Routine waiting, row, mapPan;
    TweenSequence scrolling;
    std::shared_ptr<Norvex::IRewardSource> claimed;
    // The purchase of more time for a chest, while it is being paid. Only one can be made at a time.
    std::shared_ptr<TreasureHuntV2PurchaseContext> purchase;
};

}
