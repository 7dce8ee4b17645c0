#pragma once

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroPopup.h"

namespace Hostside {
class Button;
}

namespace Tarrowby {

class GenericRewardMultiRowLayoutBinder;
class VudaveroChoiceUI;
class VudaveroClueSetUI;
class VudaveroRewardBubbleUI;
class VudaveroTicketsEarnedUI;
class VudaveroTierProgressUI;
class VudaveroTierRewardListUI;

// Controls one layout of the quiz's popup, from the choice of a question to the rewards for the answer.
class VudaveroMainUIController final : public Component {
public:
    static constexpr std::string_view SHOW_CLUE = "show_clue";
    static constexpr std::string_view SHOW_RESULTS_CORRECT = "show_correct";
    static constexpr std::string_view SHOW_RESULTS_INCORRECT = "show_incorrect";
    static constexpr std::string_view SHOW_CLUE_DAILY_DOUBLE = "show_clue_dailydouble";
    static constexpr std::string_view SHOW_CLUE_DAILY_DOUBLE_FOUND = "show_dailydouble_found";
    static constexpr std::string_view SHOW_DAILY_DOUBLE_FTUE = "show_dailydouble_info";
    static constexpr std::string_view SHOW_BOARD_CLEAR = "show_boardclear";
    static constexpr std::string_view SHOW_BOARD_CLEAR_PERFECT = "show_boardclear_perfect";
    static constexpr std::string_view SHOW_REWARD_BARS = "show_rewardbars";
    static constexpr std::string_view HIDE_REWARD_BARS = "hide_rewardbars";
    static constexpr std::string_view SHOW_REWARD_BAR_FILLED = "show_rewardbar_filled";
    static constexpr std::string_view SHOW_REWARDS_EARNED = "show_rewardsearned";
    static constexpr std::string_view SHOW_SWEEPSTAKES_TICKETS_EARNED = "show_reward";
    static constexpr std::string_view SHOW_FTUE_END = "show_ftue_end";
    static constexpr std::string_view SHOW_END_SCREEN = "show_info_end";

    void Bind(VudaveroTaskQuestModel &task, bool showRewardFTUE);
    void BindChoiceData(int32_t category, int32_t question);
    void BindAnswerData(const VudaveroTaskQuestModel::AnswerResultData &data);
    // Animates the last answer on the board once the next question can be chosen.
    void PlayBoardUpdateAnimations();
    void OnSecond() const;
    VudaveroTitleUI *MainTitle() const { return mainTitle.Get(); }

    void ChooseQuestion(int32_t category, int32_t question);
    void AnswerQuestion(int32_t category, int32_t question, bool correct);

    // --- Called by clips ---

    void UpdateChoicePointToDailyDouble();
    // Called when the result of the answer has been shown.
    void PostResultsAnimation() { StartRoutine(AnimateMainProgressBar()); }
    void AnimateTierProgress();
    // Called when all bars that the answer has filled have been shown.
    void PostTierRewardAnimation();
    void PrizesShown();
    void PostRewardEarnedAnimation();

    // --- Called by buttons ---

    void GoToRewardBarScreen();
    void CloseRewardBarScreen() { SetTrigger(HIDE_REWARD_BARS); }
    void GoToEndOfRewardSequence();
    void ClosePopup() { outerController->Close(); }
    void OnTitleXButton() { outerController->OnXButton(); }

    static void Describe(TypeDescription<VudaveroMainUIController> type);

private:
    Routine AnimateMainProgressBar();
    void SetTrigger(std::string_view trigger) { outerController->SetTopLevelAnimatorTrigger(trigger); }
    void ShowBoardClear();
    void RefreshProgressButton();

    Ref<VudaveroClueSetUI> clueSetUI;
    Ref<VudaveroChoiceUI> choiceUI;
    Ref<VudaveroPopup> outerController;
    Ref<VudaveroTierRewardListUI> tierRewardList;
    Ref<VudaveroTierProgressUI> mainProgressBar;
    Ref<Button> mainProgressButton;
    Ref<GenericRewardMultiRowLayoutBinder> rewardsEarnedDisplay;
    Ref<VudaveroTicketsEarnedUI> ticketsEarnedUI;
    Ref<VudaveroTitleUI> mainTitle;
    float autoOpenProgressBoxDelay = 1;
    // May be missing.
    Ref<VudaveroRewardBubbleUI> rewardBubbleUI;

    Ref<VudaveroTaskQuestModel> model;
    // The result of the last answer. Kept after the popup has closed.
    std::optional<VudaveroTaskQuestModel::AnswerResultData> answerData;
    int32_t initialTierIndex = 0;
};

}
