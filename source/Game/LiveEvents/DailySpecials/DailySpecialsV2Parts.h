#pragma once

#include "Game/EventKit/Popups/QuestComponentBinder.h"

#include "Engine/Rewards/RewardModel.h"

namespace Hostside {
class Button;
class ClipPlayer;
}

// The parts of the daily specials' popup on its first tab.
namespace Tarrowby {

class DailySpecialsV2MainPopup;
class DailySpecialsV2MainQuestModel;

// Shows one task: the player's progress, and the button that claims the reward or leads to the next level.
class DailySpecialsV2QuestElement final : public RectComponent {
public:
    enum class UIState : int32_t { Locked, Unlock, Unlocked, Claim, Claimed };
    static constexpr std::string_view GREEN_BUTTON_PLAY = "DailySpecials_PLAY";
    static constexpr std::string_view GREEN_BUTTON_CLAIM = "DailySpecials_Reward_Claim";
    static constexpr std::string_view progressTemplate = "{0}/{1}";
    // The button's names for analytics.
    static constexpr std::string_view CLAIM_KEY = "claim";
    static constexpr std::string_view PLAY_KEY = "play";

    // Shows how many chef's hats the task brings. They fill the season's bar.
    struct DSChefHatPanel {
        static constexpr std::string_view HAT_TEXT_TEMPLATE = "x{0}";

        Ref<Label> HatText;
        Ref<SceneObject> HatSceneObject;
        Ref<SceneObject> BlueBackground;

        void SetSeasonActive(bool isActive) const;
        static void Describe(TypeDescription<DSChefHatPanel> type);
    };

    static int32_t HatsOf(const Dictionary &task);

    void SetupUI(int32_t index, DailySpecialsV2MainQuestModel *mainQuestModel);
    void SetAnimation() const;

    void ClaimButtonTapped();
    void PlayButtonTapped();
    void PreviewRewardButtonTapped();
    void SetPlayButtonSceneObjectName(std::string_view name) const;

    static void Describe(TypeDescription<DailySpecialsV2QuestElement> type);

protected:
    void OnCreated() override;

private:
    using Tapped = void (DailySpecialsV2QuestElement::*)();

    void SetupCurrent(int32_t index, DailySpecialsV2MainQuestModel &specials);
    void SetupOther(int32_t index, DailySpecialsV2MainQuestModel &specials);
    void ShowProgress(int32_t wins, int32_t required) const;
    // Stores that the current task was shown. Only the first call in each showing of the popup counts.
    void RememberTask(DailySpecialsV2MainQuestModel &specials) const;
    void SetPlayButton(std::string_view textKey, std::string_view name, Tapped callback);
    void RemoveButtonTappedListeners(Button &button);

    Ref<Label> mainText, progressText;
    Ref<Norvex::FilledSlicedImage> progressBar;
    Ref<Button> greenButton;
    Ref<Label> greenButtonText;
    Ref<Button> previewRewardButton;
    Ref<ClipPlayer> animationComponent;
    DSChefHatPanel lockedPanel, unlockedPanel;

    Ref<DailySpecialsV2MainPopup> mainPopupQuestPanel;
    UIState uiState = UIState::Locked;
};

// Shows the tasks, below a line that tells what to do.
class DailySpecialsV2QuestPanel final : public QuestComponent {
public:
    static constexpr std::string_view tsComeBackId = "daily_specials_v2_come_back";
    static constexpr std::string_view tsCompleteAllId = "daily_specials_v2_complete_all";
    static constexpr std::string_view tsUnclaimedId = "daily_specials_v2_unclaimed_rewards";

    void Setup(IBaseQuestModel *const &data) override;
    void EnterTab(DailySpecialsV2MainQuestModel *mainQuestModel);
    void Bind() override;
    void Unbind() override;

    std::string TextUiString() const;
    void UpdateTextUi();

    static void Describe(TypeDescription<DailySpecialsV2QuestPanel> type);

private:
    void ShowHeader() const;
    void ShowTime();
    void OnSecond();

    std::vector<Ref<DailySpecialsV2QuestElement>> rewardElements;
    Ref<Label> timerText, descriptionText;
    Ref<SceneObject> claimAvailable;
    Ref<Label> textUi;
    Ref<SceneObject> timerRoot;

    Ref<DailySpecialsV2MainQuestModel> questModel;
};

// Shows the rewards from which the player can choose for a completed task. Without buttons, the panel is a preview of
// them.
class DailySpecialsV2RewardClaimPanel final : public QuestComponent {
public:
    struct RewardView {
        Ref<SceneObject> Root;
        Ref<Hostside::Image> Image;
        Ref<Label> Text;
        static void Describe(TypeDescription<RewardView> type);
    };
    struct RewardContainer {
        Ref<Hostside::Button> Button;
        // At least two.
        std::vector<RewardView> RewardViews;
        static void Describe(TypeDescription<RewardContainer> type);
    };

    void Setup(IBaseQuestModel *const &data) override;

    void MakeSelection(int32_t choice);
    void SelectTaskReward(int32_t choice) const;
    // Leaves the view as it is if the "type" in info is missing or unknown.
    void SetRewardView(const Dictionary &info, Image *image, Label *text);

    static void Describe(TypeDescription<DailySpecialsV2RewardClaimPanel> type);

protected:
    void OnCreated() override;

private:
    void FinishSelection() const;

    std::vector<RewardContainer> rewardContainers;

    Ref<DailySpecialsV2MainQuestModel> questModel;
    Ref<DailySpecialsV2MainPopup> mainPopupQuestPanel;
    Norvex::RewardModel rewardModel;
    std::map<Image *, LatestSprite> icons;
};

}
