#pragma once

#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"

#include "Hostside/Canvas/Image.h"

namespace Hostside {
class Button;
class ClipPlayer;
class Label;
}
namespace Norvex {
class FilledSlicedImage;
class RewardTweenOrganizer;
}

namespace Tarrowby {

class CTRL_animatorAnimEvents;
class HarvestFestivalPopup;
class RequestPlayLevelPopupComponent;

// Controls the texts, buttons, bar and countdowns of the harvest's popup. It shows one step of the event at a time,
// then asks the model for the next.
class HarvestFestivalUIController final : public Component {
public:
    using PopupData = HarvestSeasonMainQuestModel::HarvestFestivalPopupData;

    void Bind(HarvestFestivalPopup &harvestPopup, PopupData data);
    // Also stops all animations.
    void UnBind();
    void OnShowComplete();

    // --- Called by buttons ---

    // Closes the popup, but first picks ripe fruit.
    void OnXButtonPressed();
    void OnHarvestButton();
    void OnTreeTapped();
    void OnRewardPreviewTapped();
    void HideFtue();
    void OnHideEventEndScreenTapped();

    // --- Called at the end of the popup's clips ---

    void OnHideEventEndScreen();
    void ShowPreviewCallback();
    void HidePreviewCallback();
    void TreeTapShowComplete();
    void ScaleUIParticles();

    // --- Called by the tree ---

    void EnablePlay();
    void EnableHarvest();
    void StartRewardFlow();
    void StartBonusRewardFlow();

    static void Describe(TypeDescription<HarvestFestivalUIController> type);

private:
    using TaskState = HarvestSeasonMainQuestModel::TaskState;

    static constexpr std::string_view TIME_LOW_TITLE = "harvest_festival_low_time_title";
    static constexpr std::string_view TIME_LOW_DESCRIPTION = "harvest_festival_low_time_description";
    static constexpr std::string_view CONGRATULATIONS_TEXT = "congratulations";
    static constexpr std::string_view FTUE_DESCRIPTION = "harvest_festival_ftue_description";
    static constexpr std::string_view HARVEST_DESC = "harvest_festival_harvest_FTUE";
    static constexpr std::string_view INFO_1 = "harvest_festival_info_one";
    static constexpr std::string_view INFO_2 = "harvest_festival_info_two";
    static constexpr std::string_view INFO_3 = "harvest_festival_info_three";
    static constexpr std::string_view TREE_TAP_PLAY_LEVEL = "harvest_festival_play_level";
    static constexpr std::string_view TREE_TAP_NOT_RIPE = "harvest_festival_not_ripe";
    static constexpr std::string_view EVENT_END = "harvest_festival_event_ended";
    static constexpr std::string_view GOLD_FRUIT_DESC_RIPENING = "harvest_festival_golden_reward_action";
    static constexpr std::string_view GOLD_FRUIT_DESC_HARVEST = "harvest_festival_harvest_GAFTUE";
    static constexpr std::string_view PLAY_LEVEL_ACTION = "harvest_festival_play_level_action";
    static constexpr std::string_view EVENT_COMPLETE = "harvest_festival_event_complete";
    static constexpr std::string_view EVENT_END_DESC = "harvest_festival_event_ended_description";
    static constexpr std::string_view RIPENING_DESC = "harvest_festival_ripen_action";
    static constexpr std::string_view GOLDEN_EARNED = "harvest_festival_golden_reward_earned";
    static constexpr std::string_view YOU_MADE = "harvest_festival_reward_made";
    static constexpr std::string_view PLAY = "harvest_festival_play_level_button";
    static constexpr std::string_view CONTINUE = "havrest_featival_continueButton_caps";
    static constexpr std::string_view CACHED_REWARDS = "harvest_festival_last_harvest_saved";

    void LoadRewards();
    void LoadIcon(const Norvex::RewardModel &reward, std::function<void(Sprite *icon)> onLoaded);
    void SetText();
    std::string HarvestInfo() const;
    void SetTreeBaseState();
    // Returns the index of the current task's entry in finishedPastries or finishedPastriesTextKeys, or 0 after the
    // last task. `count` is the size of that list.
    size_t GoalIndex(size_t count) const;
    void SetProgressBar();
    void SetEndScreenImage();
    void FinalizeSetup();
    void FinalizeShow();
    void ShowLowTime();
    void ToggleLastBarObjects(bool on);
    void FinishSettingHarvestState();
    Routine TweenProgressBar(float from, float to, float duration);
    void ProgressBarTweenComplete();
    void OnSproutComplete();
    void OnRewardFlowComplete();
    void GoOn();
    void HidePreview();
    void OnSecond();

    Ref<Label> harvestProgressText, harvestInfoText, playButtonText, continueButtonText, timeRemainingText;
    Ref<Label> eventEndTitleText, eventEndDescriptionText, ftueDescription;
    Ref<Label> infoDescription_1, infoDescription_2, infoDescription_3;
    Ref<Label> tapTreeText, goldenFruitEarnedText, goalText;
    Ref<Norvex::FilledSlicedImage> harvestProgressBar;
    Ref<ClipPlayer> harvestTimerAnimation;
    // The clips for no countdown, for one that appears, and for one that is shown.
    std::vector<std::string> harvestTimerAnims;
    Ref<SceneObject> harvestButton, playButton, continueButton, endRewardObject;
    Ref<SceneObject> lastBarHighlightText, lastBarHighlightParticles;
    Ref<Button> xButton, treeButton, previewButton;
    Ref<Image> lastBarHighlightObject, endGameImage;
    Ref<CTRL_animatorAnimEvents> treeAnimObject;
    Ref<Norvex::RewardTweenOrganizer> rewardFlowTweenOrganizer, rewardPreviewOrganizer;
    // The pastry of each task, and one more entry for the time after the last task.
    std::vector<Ref<Sprite>> finishedPastries;
    std::vector<std::string> finishedPastriesTextKeys;
    Ref<Sprite> endSpriteCompletion, endSpriteNonCompletion, lowTimeSprite;
    float progressBarAnimTime = 1;
    float scaleFactor = 1, defaultParticleScale = 1;
    Ref<Hostside::Transform> TreeLightRays;
    Ref<RequestPlayLevelPopupComponent> requestPlayLevelComponent;

    Ref<HarvestFestivalPopup> popup;
    std::optional<PopupData> popupData;
    // Counts the bindings, so that icons that arrive too late are ignored.
    int32_t bindings = 0;
    Routine progressTween;
    bool hasRewards = false;
    bool harvestClicked = false;
    // True if the popup has got new data while it is open.
    bool refreshed = false;
    bool autoClosePopup = false;
    bool previewShowing = false;
    bool pullQuestStateAfterPreviewHide = false;
    Ref<Sprite> bonusRewardSprite;
    std::string bonusRewardText;
};

}
