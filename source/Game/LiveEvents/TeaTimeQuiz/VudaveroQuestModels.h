#pragma once

#include "Game/EventKit/RecurringTasks/RecurringTaskEventQuestModel.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"
#include "Game/LiveEvents/TeaTimeQuiz/IVudaveroTaskQuestModel.h"

namespace Tarrowby {

class IRewardTrack;
class QuestFtue;
class SnoozableQuestFtue;

// The Tea-Time Quiz: some days with a few boards each. A board has questions in categories, and each won level lets the
// player answer one. The last board of a day has a single question.
class VudaveroEventQuestModel final : public RecurringTaskEventQuestModel {
public:
    static constexpr std::string_view TicketKey = "VudaveroTicket";

    int32_t MilestoneRewardCurrency() const override { return GetStateData<int32_t>(TicketKey, 0); }

    static void Describe(TypeDescription<VudaveroEventQuestModel> type);

protected:
    bool UseStateTasks() const override { return false; }
};

// One board. Answers bring points, which fill the day's reward bars; the last answer completes the board. The keys of a
// question's texts begin with its board, category and number, all counted from 0: "vudavero_board4_c1_q0".
class VudaveroTaskQuestModel final : public RecurringTaskQuestModel, public IVudaveroTaskQuestModel {
public:
    // The state of a question. Only popups use Selected, for the question on the screen.
    enum class QuestionState : int32_t { Locked, Unlocked, Selected, AnsweredIncorrectly, AnsweredCorrectly };
    enum class BoardStateEnum : int32_t { WaitForWin, ChooseQuestion, AnswerQuestion };
    // The state of a reward bar. Popups use the last two while the bar moves.
    enum class TierState : int32_t { Locked, Completed, Current, Unlock, Finish };

    struct TierStateData {
        TierState tierState = TierState::Locked;
        int32_t TicketCount = 0;
        // The bar's rewards, without the tickets.
        Norvex::RewardModels RewardModels;
        // Points of this reward bar alone: how many fill it, and how many it has.
        int32_t MaxProgress = 0;
        int32_t CurrentProgress = 0;
    };
    struct AnswerResultData {
        bool boardComplete = false;
        bool perfectBoardComplete = false;
        bool rewardBarCompleted = false;
        std::vector<TierStateData> newTierStateData;
        int32_t newTierIndex = 0;
        // The rewards that the answer has earned, without the tickets.
        Norvex::RewardModels rewardsEarned;
        int32_t ticketsEarned = 0;
        int32_t category = 0;
        int32_t question = 0;
        bool correct = false;

        bool PerfectComplete() const { return boardComplete && perfectBoardComplete; }
    };

    bool IsActive() const override;
    Norvex::RewardInfo RewardInfo() const override;
    bool HasProgressed() const override;
    bool CanShowProgress() override;
    bool CanMakeProgress(int32_t lossThreshold) const override;
    bool HasPendingAttempts() const override { return BoardState() > BoardStateEnum::WaitForWin; }
    int64_t LatestAttempt() const override;

    // --- Settings ---

    int32_t CategoriesPerNormalBoard() const { return ConfigData<int32_t>("categoriesPerBoard", 3); }
    int32_t QuestionsPerNormalCategory() const { return ConfigData<int32_t>("questionsPerCategory", 3); }
    int32_t BoardsPerDay() const { return ConfigData<int32_t>("boardsPerDay", 3); }
    int32_t WrongAnswerPoints() const { return ConfigData<int32_t>("wrongAnswerPoints", 100); }
    List CorrectAnswerPointData() const;
    int32_t FinalAnswerPoints() const { return ConfigData<int32_t>("finalCorrectAnswerPoints", 1200); }
    bool SweepstakesActive() const { return ConfigData<bool>("sweepstakesActive", false); }
    std::string DefaultDailyRewardTrackId() const { return ConfigData<std::string>("defaultDailyRewardTrack", ""); }
    List DefaultBoardCompletionRewardData() const;

    // --- The board ---

    // The index of the board within its day, from 0; days count from 1.
    int32_t BoardIndex() const;
    int32_t DayNumber() const;
    int32_t DayTotal() const;
    bool IsFirstTaskOfGroup() const override { return BoardIndex() < 1; }
    bool IsFinalVudavero() const { return !IsFirstTaskOfGroup() && BoardIndex() >= BoardsPerDay() - 1; }
    int32_t NumCategories() const { return IsFinalVudavero() ? 1 : CategoriesPerNormalBoard(); }
    int32_t NumQuestionsPerCategory() const { return IsFinalVudavero() ? 1 : QuestionsPerNormalCategory(); }
    bool IsFinalDay() const;

    BoardStateEnum BoardState() const;
    BoardStateEnum BoardStateExternal() const { return BoardState(); }
    // The index of the category from which the player has chosen a question; -1 if there is none.
    int32_t SelectedCategory() const;
    void SetSelectedCategory(int32_t category);
    // The index of the question that was answered last; -1 before the first answer.
    int32_t GetCategoryProgress(int32_t category) const;
    void SetCategoryProgress(int32_t category, int32_t lastAnsweredQuestion);
    bool WasQuestionAnsweredIncorrectly(int32_t category, int32_t question) const;
    void SetQuestionAnsweredIncorrectly(int32_t category, int32_t question);
    QuestionState GetQuestionState(int32_t category, int32_t question) const;
    bool GetSelectedQuestion(int32_t &selectedQuestion, int32_t &selectedCategory) const;
    // How many questions were answered.
    int32_t TotalBoardProgress() const;
    // Logs an error for the caller if the question isn't valid.
    bool IsValidCategoryAndQuestion(int32_t category, int32_t question, std::string_view caller) const;

    void ChooseQuestion(int32_t category, int32_t question);
    AnswerResultData AnswerQuestion(int32_t category, int32_t question, bool correct);
    // Gives up the question that the player may answer for his win.
    void OptOut();
    bool CanOptOut() const { return BoardState() == BoardStateEnum::ChooseQuestion; }
    // Whether a player who opts out is asked if he is sure. After a few times he isn't asked any more.
    bool ShouldShowOptOutPopup() const;

    // --- Points and rewards ---

    int32_t GetQuestionPoints(int32_t question) const;
    int32_t GetEarnedPoints(int32_t question, bool correct, bool isDailyDouble) const;
    bool IsDailyDouble(int32_t category, int32_t question) const;
    // The points earned so far on this day of the event.
    int32_t RewardPoints() const;
    void SetRewardPoints(int32_t points);

    // Null if no rewards are configured. IsActive returns false then.
    std::shared_ptr<IRewardTrack> CurrentDailyRewards() const;
    int32_t NumRewardBars() const;
    int32_t MaxSweepsEntriesPerDay() const;
    int32_t TicketsEarned() const;
    // The last reward bar that this board has paid, from 1.
    int32_t LastRewardBarCompleted() const { return lastRewardBarCompleted; }
    std::vector<TierStateData> GetTierStateData(int32_t atPointValue, int32_t &currentIndex) const;
    std::vector<TierStateData> GetTierStateData(int32_t &currentIndex) const {
        return GetTierStateData(RewardPoints(), currentIndex);
    }
    // These three add what they grant to rewardsEarned and ticketsEarned.
    bool TryGrantPointRewards(int32_t previousPoints, int32_t currentPoints, Norvex::RewardModels &rewardsEarned,
                              int32_t &ticketsEarned);
    bool TryCompleteBoard(Norvex::RewardModels &rewardsEarned, int32_t &ticketsEarned, bool &perfectComplete);
    void TryGrantBoardRewards(Norvex::RewardModels &rewardsEarned, int32_t &ticketsEarned);
    // Must be called when the player sees the list of his prizes. Otherwise the map would show them again.
    void PrizesShown();

    // --- Guides and screens. Asking whether one should show counts as showing it ---

    bool IsMainFTUEComplete() const override;
    bool IsMainFTUESnoozed() const override;
    bool CanSnoozeMainFTUE() const;
    void SnoozeMainFTUE() const;
    void MarkMainFTUEComplete() const;
    bool ShouldShowEndFTUE() const;
    bool ShouldShowRewardsFTUE() const;
    bool ShouldShowDailyDoubleFTUE() const;
    bool ShouldShowNewDayScreen();
    bool ShouldShowEventExpirationWarning(bool incrementIfTrue = true) const;
    bool ShouldShowEventEndScreen() const;
    bool ShouldShowFtue(bool) override { return false; }
    bool ShouldShowExpirationWarning(bool) const override { return false; }
    // The day on which the guide to the board began.
    int32_t FTUEDay() const;
    void SetFTUEDay(int32_t day);

    // --- Texts ---

    std::string BoardTranslationKey() const;
    std::string CategoryTranslationKey(int32_t category) const;
    std::string QuestionTranslationKey(int32_t category, int32_t question) const;
    std::string CategoryText(int32_t category) const;
    // A clue is written "This is|a cake that flies". The first part is repeated before the answers.
    std::string ClueText(int32_t category, int32_t question, std::string &answerPrefixText) const;
    std::string CorrectAnswerText(int32_t category, int32_t question) const;
    std::string WrongAnswerText(int32_t category, int32_t question) const;
    static std::string BoardTitleText(int32_t boardIndex);
    // The time left of the whole event, in milliseconds.
    int64_t EventTimeLeft() const override;
    std::string EventTimeLeftText() const override;
    std::string NewDaysInText() const;
    std::string MainBoardText() const;
    void GoToTermsAndConditions() const;

    // --- For testers ---

    // Lets the player choose a question without a win.
    void DebugFakeWin() {
        if (BoardState() == BoardStateEnum::WaitForWin)
            SetBoardState(BoardStateEnum::ChooseQuestion);
    }

    static void Describe(TypeDescription<VudaveroTaskQuestModel> type);

protected:
    void AddEventListeners() override;
    void ResetData() override;

private:
    bool IsGuideDue(const Ref<QuestFtue> &guide) const;
    int32_t TaskIndex() const;
    void SetBoardState(BoardStateEnum state);
    void OnLevelPreWin();
    bool IsBoardComplete(bool &isPerfect) const;
    std::optional<int32_t> PointRequirement(size_t tier) const;
    // Grants the rewards. Adds them to rewardsEarned or, if they are tickets, to ticketsEarned.
    void Grant(const std::string &sourceId, const Norvex::RewardModels &rewards, Norvex::RewardModels &rewardsEarned,
               int32_t &ticketsEarned);

    int32_t lastRewardBarCompleted = 0;
    std::vector<Action> whenPrizesShown;

    // How often each guide was shown is saved with the event. All but the first guide may be null.
    Ref<SnoozableQuestFtue> mainFtue;
    Ref<QuestFtue> endFtue;
    Ref<QuestFtue> rewardsFtue;
    Ref<QuestFtue> dailyDoubleFtue;
    Ref<QuestFtue> eventExpirationWarning;
    Ref<QuestFtue> optOutCountTracker;
    Ref<AbstractEventTracking> boardProgressTracking;
    Ref<AbstractEventTracking> rewardBarTracking;
};

}
