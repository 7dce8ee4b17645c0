/*
 * Holds the rules and the saved progress of the quiz, one board per task. A win takes the board
 * from WaitForWin to ChooseQuestion, choosing takes it to AnswerQuestion, and answering or opting
 * out takes it back to WaitForWin. An answer also adds points, pays the reward bars that the
 * points have reached and, if it was the last one, completes the board and pays its prizes. Board
 * progress is saved with the task, while points and the guide's day are saved in the main quest,
 * so that they carry over from board to board.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/EventKit/Utilities/AlwaysIncreasingIntStateHelper.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/Tracks/IRewardTrack.h"
#include "Game/Rewards/Tracks/RewardTrack.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/quest/QuestManager.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

using namespace Norvex;
using Numbers = AlwaysIncreasingIntStateHelper;

// Rewards with this key are counted as tickets and kept out of the prize lists.
static constexpr const char *TICKET = "VudaveroTicket";
static constexpr std::string_view BOARD_STATE = "state", SELECTED_CATEGORY = "selectedCategory",
                                  REWARD_POINTS = "rewardPoints", FTUE_DAY = "ftue_day_num";

static TypedLogger &QuizLogger() { return Services::GetLogger<VudaveroTaskQuestModel>(); }

// --- Lifecycle ---

void VudaveroTaskQuestModel::AddEventListeners() {
    RecurringTaskQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &VudaveroTaskQuestModel::OnLevelPreWin);
}

void VudaveroTaskQuestModel::ResetData() {
    RecurringTaskQuestModel::ResetData();
    // The first question can be chosen without a win.
    if (!IsMainFTUEComplete()) {
        SetBoardState(BoardStateEnum::ChooseQuestion);
        // Stores today's number, so that ShouldShowNewDayScreen finds no new day once the guide is
        // finished. After that this line is skipped and a later day differs from the stored one.
        SetFTUEDay(DayNumber());
    }
    // Points belong to a whole group of boards, so they go back to 0 only at its first task.
    if (IsFirstTaskOfGroup()) {
        SetRewardPoints(0);
        if (rewardBarTracking)
            rewardBarTracking->Activate(*this);
    }
    if (boardProgressTracking)
        boardProgressTracking->Activate(*this);
}

// Without a usable reward track there are no reward bars, and the quiz then counts as inactive
// whatever the base class says.
bool VudaveroTaskQuestModel::IsActive() const { return RecurringTaskQuestModel::IsActive() && NumRewardBars() > 0; }

// True while a question waits to be chosen or answered, unless the main guide is snoozed and
// unfinished. The comparison relies on WaitForWin having a lower value than the other two states.
bool VudaveroTaskQuestModel::HasProgressed() const {
    return IsActive() && (IsMainFTUEComplete() || !IsMainFTUESnoozed()) && BoardState() > BoardStateEnum::WaitForWin;
}
bool VudaveroTaskQuestModel::CanShowProgress() {
    // Besides real progress, an unfinished guide that isn't snoozed or a due expiry warning is
    // enough. False is passed so that asking here doesn't count as showing the warning.
    return IsActive() && (HasProgressed() || (!IsMainFTUEComplete() && !IsMainFTUESnoozed()) ||
                          ShouldShowEventExpirationWarning(false));
}

// Any win counts, unless the player still has a question to choose or to answer.
bool VudaveroTaskQuestModel::CanMakeProgress(int32_t) const {
    // The caller's number is ignored; the base class gets the largest int instead, so that the
    // size of the number doesn't matter.
    return BoardState() == BoardStateEnum::WaitForWin &&
           RecurringTaskQuestModel::CanMakeProgress(std::numeric_limits<int32_t>::max());
}

void VudaveroTaskQuestModel::OnLevelPreWin() {
    if (CanMakeProgressOnLevelWin())
        SetBoardState(BoardStateEnum::ChooseQuestion);
}

// --- Settings ---

List VudaveroTaskQuestModel::CorrectAnswerPointData() const {
    // Without a list in the settings these six values apply, enough for two boards with three
    // questions per category.
    return ConfigData<List>("correctAnswerPoints", List{200, 400, 600, 400, 600, 800});
}
List VudaveroTaskQuestModel::DefaultBoardCompletionRewardData() const {
    // Has one entry per board of a day. RewardInfo picks the entry by BoardIndex.
    return ConfigData<List>("defaultBoardCompletionRewards", List());
}

// --- The board ---

int32_t VudaveroTaskQuestModel::TaskIndex() const { return MainQuest() ? MainQuest()->currentTaskIndex() : -1; }

// Boards are numbered from 0 and days from 1. With three boards per day, task 4 is board 4 % 3 = 1
// on day 4 / 3 + 1 = 2. Without a main quest, or with no boards per day, both methods return 0,
// which also keeps them from dividing by zero.
int32_t VudaveroTaskQuestModel::BoardIndex() const {
    return MainQuest() && BoardsPerDay() > 0 ? TaskIndex() % BoardsPerDay() : 0;
}
int32_t VudaveroTaskQuestModel::DayNumber() const {
    return MainQuest() && BoardsPerDay() > 0 ? TaskIndex() / BoardsPerDay() + 1 : 0;
}
int32_t VudaveroTaskQuestModel::DayTotal() const {
    // The null list covers a missing main quest and leads to 0. The integer division leaves out a
    // day that isn't full: 7 tasks with 3 boards per day count as 2 days.
    const List schedule = MainQuest() ? MainQuest()->tasks() : List(nullptr);
    return schedule && BoardsPerDay() > 0 ? int32_t(schedule.Count()) / BoardsPerDay() : 0;
}
bool VudaveroTaskQuestModel::IsFinalDay() const {
    // One day in milliseconds. EventTimeLeft is 0 without a main quest, so that case counts as the
    // final day too, and ShouldShowEventExpirationWarning checks for the quest itself.
    constexpr int64_t day = 86'400'000;
    return EventTimeLeft() <= day;
}

VudaveroTaskQuestModel::BoardStateEnum VudaveroTaskQuestModel::BoardState() const {
    return BoardStateEnum(Numbers::Get(this, BOARD_STATE));
}
void VudaveroTaskQuestModel::SetBoardState(BoardStateEnum state) { Numbers::Set(this, BOARD_STATE, int64_t(state)); }

// Joins the task number and the end value of the board state into one number that is higher for a
// later task. Task 2 with an end value of 5 gives 2005, and task 3 starts at 3000. This holds
// while the end value stays below 1000.
int64_t VudaveroTaskQuestModel::LatestAttempt() const {
    constexpr int64_t mostChangesOfABoard = 1000;
    return TaskIndex() * mostChangesOfABoard + Numbers::GetEnd(*this, BOARD_STATE, 0);
}

// A result of -1 means that no category is selected.
int32_t VudaveroTaskQuestModel::SelectedCategory() const {
    return int32_t(Numbers::Get(this, SELECTED_CATEGORY, 0, -1));
}
void VudaveroTaskQuestModel::SetSelectedCategory(int32_t category) {
    // The closing 0 and -1 match those that SelectedCategory reads with, so change them together.
    Numbers::SetFixedRange(this, SELECTED_CATEGORY, category, -1, 3, 0, -1);
}

int32_t VudaveroTaskQuestModel::GetCategoryProgress(int32_t category) const {
    // The value is the index of the last answered question: -1, the default, means that none has
    // been answered, and 2 means that questions 0 to 2 have been.
    return GetStateData<int32_t>(Format("c_{0}", category), -1);
}
void VudaveroTaskQuestModel::SetCategoryProgress(int32_t category, int32_t lastAnsweredQuestion) {
    SetStateData(Format("c_{0}", category), lastAnsweredQuestion);
}
// Only wrong answers are saved, so false can also mean that the question hasn't been answered.
// GetQuestionState looks at the category's progress first to tell the two apart.
bool VudaveroTaskQuestModel::WasQuestionAnsweredIncorrectly(int32_t category, int32_t question) const {
    return GetStateData<int32_t>(Format("q_{0}_{1}", category, question), 0) == 1;
}
void VudaveroTaskQuestModel::SetQuestionAnsweredIncorrectly(int32_t category, int32_t question) {
    SetStateData(Format("q_{0}_{1}", category, question), 1);
}

// Both ranges start at 0 and exclude the count, so with 3 categories an index of 3 is refused. The
// caller's name is only used in the log.
bool VudaveroTaskQuestModel::IsValidCategoryAndQuestion(int32_t category, int32_t question,
                                                        std::string_view caller) const {
    if (category < 0 || category >= NumCategories()) {
        QuizLogger().Error(
            "{0} is attempting to access an invalid category for this board (got {1}, expecting >= 0 && < {2})", caller,
            category, NumCategories());
        return false;
    }
    if (question < 0 || question >= NumQuestionsPerCategory()) {
        QuizLogger().Error("{0} is attempting to access an invalid question index (got {1}, expecting >= 0 && < {2})",
                           caller, question, NumQuestionsPerCategory());
        return false;
    }
    return true;
}

VudaveroTaskQuestModel::QuestionState VudaveroTaskQuestModel::GetQuestionState(int32_t category,
                                                                               int32_t question) const {
    if (!IsValidCategoryAndQuestion(category, question, "GetQuestionState"))
        return QuestionState::Locked;
    // Questions of a category open in order. With progress 0, question 0 has been answered, 1 is
    // Unlocked and 2 is Locked. With progress -1, question 0 is the open one.
    const int32_t progress = GetCategoryProgress(category);
    if (question > progress)
        return question == progress + 1 || question == 0 ? QuestionState::Unlocked : QuestionState::Locked;
    return WasQuestionAnsweredIncorrectly(category, question) ? QuestionState::AnsweredIncorrectly
                                                              : QuestionState::AnsweredCorrectly;
}

// Only the category is saved; the question follows from its progress, so progress 0 gives question
// 1. Both outputs are written even if the result is false, so use them only after true: without a
// selection both are -1, and in a finished category the question is one past the end.
bool VudaveroTaskQuestModel::GetSelectedQuestion(int32_t &selectedQuestion, int32_t &selectedCategory) const {
    selectedCategory = SelectedCategory();
    selectedQuestion = selectedCategory < 0 ? -1 : GetCategoryProgress(selectedCategory) + 1;
    return selectedCategory >= 0 &&
           IsValidCategoryAndQuestion(selectedCategory, selectedQuestion, "GetSelectedQuestion");
}

int32_t VudaveroTaskQuestModel::TotalBoardProgress() const {
    int32_t answered = 0;
    // Progress starts at -1, so adding 1 gives the number of answers: categories with progress 2,
    // 0 and -1 make 3 + 1 + 0 = 4.
    for (int32_t category = 0; category < NumCategories(); ++category)
        answered += GetCategoryProgress(category) + 1;
    return answered;
}

void VudaveroTaskQuestModel::ChooseQuestion(int32_t category, int32_t question) {
    // A wrong state is logged but doesn't stop the choice; only a bad index does.
    if (BoardState() != BoardStateEnum::ChooseQuestion)
        QuizLogger().Error("Improper state for choosing a question! Got {0}, expected {1}", int32_t(BoardState()),
                           int32_t(BoardStateEnum::ChooseQuestion));
    if (!IsValidCategoryAndQuestion(category, question, "ChooseQuestion"))
        return;
    SetBoardState(BoardStateEnum::AnswerQuestion);
    // The question itself isn't saved. GetSelectedQuestion works it out again from the progress,
    // so callers must pass the category's next open question.
    SetSelectedCategory(category);
}

VudaveroTaskQuestModel::AnswerResultData VudaveroTaskQuestModel::AnswerQuestion(int32_t category, int32_t question,
                                                                                bool correct) {
    // As in ChooseQuestion, a wrong state is only logged. A bad index returns the default result
    // before anything is saved.
    if (BoardState() != BoardStateEnum::AnswerQuestion)
        QuizLogger().Error("Improper state for answering a question! Got {0}, expected {1}", int32_t(BoardState()),
                           int32_t(BoardStateEnum::AnswerQuestion));
    AnswerResultData result;
    if (!IsValidCategoryAndQuestion(category, question, "AnswerQuestion"))
        return result;
    // Drops the previous answer's callbacks. If the player hasn't seen its prizes by now, the map will show them.
    whenPrizesShown.clear();
    SetBoardState(BoardStateEnum::WaitForWin);
    SetSelectedCategory(-1);
    // Must come before TryCompleteBoard, which reads the saved progress and wrong answers to find
    // out whether the board is finished.
    SetCategoryProgress(category, question);
    if (!correct)
        SetQuestionAnsweredIncorrectly(category, question);
    // The old total is kept because TryGrantPointRewards pays the tiers between it and the new
    // one. A correct daily double worth 400 takes 1000 points to 1800.
    const int32_t previous = RewardPoints();
    SetRewardPoints(previous + GetEarnedPoints(question, correct, IsDailyDouble(category, question)));
    if (boardProgressTracking)
        boardProgressTracking->Progress(*this);

    result.category = category;
    result.question = question;
    result.correct = correct;
    result.rewardBarCompleted =
        TryGrantPointRewards(previous, RewardPoints(), result.rewardsEarned, result.ticketsEarned);
    // Must come before TryCompleteBoard, with which the next board may begin.
    result.newTierStateData = GetTierStateData(result.newTierIndex);
    result.boardComplete = TryCompleteBoard(result.rewardsEarned, result.ticketsEarned, result.perfectBoardComplete);
    return result;
}

void VudaveroTaskQuestModel::OptOut() {
    if (!CanOptOut())
        return;
    // Leaves the category progress alone, so the question isn't lost; another win brings the
    // choice back.
    SetBoardState(BoardStateEnum::WaitForWin);
    if (optOutCountTracker && MainQuest())
        optOutCountTracker->IncrementShown(*MainQuest());
}
bool VudaveroTaskQuestModel::ShouldShowOptOutPopup() const {
    // Only asks. The counting is left to OptOut, which calls IncrementShown when the player has
    // really opted out.
    return MainQuest() && optOutCountTracker && optOutCountTracker->ShouldShow(MainQuest(), false);
}

// --- Points ---

int32_t VudaveroTaskQuestModel::GetQuestionPoints(int32_t question) const {
    // The fallback for an index or a setting that can't be used, so that the caller still gets a
    // number after the error is logged.
    constexpr int32_t usual = 200;
    if (question < 0 || question >= NumQuestionsPerCategory()) {
        QuizLogger().Error("Invalid question index for this board (got {0}, expecting >= 0 && < {1}). Returning {2}",
                           question, NumQuestionsPerCategory(), usual);
        return usual;
    }
    // The final board pays the same for each of its questions, so the list isn't read.
    if (IsFinalVudavero())
        return FinalAnswerPoints();
    const List points = CorrectAnswerPointData();
    // Points are listed board after board. On board 1 with three questions per category, question
    // 2 has index 1 * 3 + 2 = 5, which is 800 in the default list.
    const int32_t index = BoardIndex() * NumQuestionsPerCategory() + question;
    if (index >= int32_t(points.Count())) {
        QuizLogger().Error("Invalid answer points index (got {0}, expecting >= 0 && < {1}). If the expected value is "
                           "impossible, Correct answer points have likely been improperly configured. Returning {2}",
                           index, int32_t(points.Count()), usual);
        return usual;
    }
    const std::optional<int32_t> found = TryConvert<int32_t>(points[size_t(index)]);
    if (!found)
        QuizLogger().Error("Invalid answer points config. Unable to convert value at index {0} to an int. Expected an "
                           "int, got {1}. Returning {2}",
                           index, TryConvert<std::string>(points[size_t(index)]).value_or(""), usual);
    return found.value_or(usual);
}

int32_t VudaveroTaskQuestModel::GetEarnedPoints(int32_t question, bool correct, bool isDailyDouble) const {
    // A daily double also doubles the points for a wrong answer: a setting of 50 would give 100.
    return (correct ? GetQuestionPoints(question) : WrongAnswerPoints()) * (isDailyDouble ? 2 : 1);
}

bool VudaveroTaskQuestModel::IsDailyDouble(int32_t category, int32_t question) const {
    const Dictionary task = CurrentTask();
    // The indices are checked first, so the -1 used for a missing setting can't match a question.
    // A task without dailyDoubleCategory thus has no daily double, while one without
    // dailyDoubleQuestion takes the default question from the settings.
    return IsValidCategoryAndQuestion(category, question, "IsDailyDouble") && task &&
           category == Lenient<int32_t>(task, "dailyDoubleCategory").value_or(-1) &&
           question == Lenient<int32_t>(task, "dailyDoubleQuestion")
                           .value_or(ConfigData<int32_t>("defaultDailyDoubleQuestion", -1));
}

int32_t VudaveroTaskQuestModel::RewardPoints() const { return int32_t(Numbers::Get(MainQuest(), REWARD_POINTS)); }
void VudaveroTaskQuestModel::SetRewardPoints(int32_t points) { Numbers::Set(MainQuest(), REWARD_POINTS, points); }

// --- Reward bars ---

std::shared_ptr<IRewardTrack> VudaveroTaskQuestModel::CurrentDailyRewards() const {
    const ServiceRef<IRewardTracksManager> tracks;
    // The task's own track comes before the default one. Callers must expect null, which is
    // returned without a tracks manager or for a blank ID.
    const std::string id =
        Lenient<std::string>(CurrentTask(), "dailyRewardTrack").value_or(DefaultDailyRewardTrackId());
    return tracks && !Trim(id).empty() ? tracks->GetRewardTrack(id) : nullptr;
}
int32_t VudaveroTaskQuestModel::NumRewardBars() const {
    const std::shared_ptr<IRewardTrack> track = CurrentDailyRewards();
    // Tiers count from 0, so a highest tier of 2 means 3 bars.
    return track && !track->Tracks().empty() ? track->MaxTier() + 1 : 0;
}

// Adds up quantities, not entries: two ticket rewards of 5 and 10 give 15.
static int32_t CountTickets(const RewardModels &rewards) {
    int32_t tickets = 0;
    for (const RewardModel &reward : rewards)
        tickets += reward.Key == TICKET ? reward.Quantity : 0;
    return tickets;
}
int32_t VudaveroTaskQuestModel::MaxSweepsEntriesPerDay() const {
    // Covers the whole track, whether reached or not. Tickets for completing a board aren't
    // included.
    int32_t tickets = 0;
    if (const std::shared_ptr<IRewardTrack> track = CurrentDailyRewards())
        for (const auto &tier : track->Tracks())
            tickets += CountTickets(tier->rewards);
    return tickets;
}
int32_t VudaveroTaskQuestModel::TicketsEarned() const {
    return MainQuest() ? MainQuest()->MilestoneRewardCurrency() : 0;
}

// Returns the points that a tier needs. `tier` is its position in the reward track.
std::optional<int32_t> VudaveroTaskQuestModel::PointRequirement(size_t tier) const {
    // Neither the track nor the position is checked here. Callers must have a track and pass a
    // position below Tracks().size(), as both loops below do.
    const std::shared_ptr<IRewardTrack> track = CurrentDailyRewards();
    const std::optional<int32_t> needed = track->Tracks()[tier]->Requirement(0);
    if (!needed)
        QuizLogger().Error("Reward track tier ({0}) for task {1} has no progress requirements. Expected 1 progress "
                           "requirement. This tier will be skipped",
                           track->Tracks()[tier]->tier, TaskIndex());
    return needed;
}

// Turns the requirements, which are running totals, into bars with widths of their own. With
// requirements of 500, 1200 and 2000 and a total of 700 points, the first bar is Completed at 500
// of 500, the second is Current at 200 of 700 and the third is Locked at 0 of 800.
std::vector<VudaveroTaskQuestModel::TierStateData>
VudaveroTaskQuestModel::GetTierStateData(int32_t atPointValue, int32_t &currentIndex) const {
    std::vector<TierStateData> bars;
    const std::shared_ptr<IRewardTrack> track = CurrentDailyRewards();
    // This value remains if no bar turns out to be Current, as when the last one is full.
    currentIndex = track ? track->LastTrack() : 0;
    int32_t before = 0;
    for (size_t i = 0; track && i < track->Tracks().size(); ++i) {
        const std::optional<int32_t> needed = PointRequirement(i);
        if (!needed)
            continue;
        const int32_t width = *needed - before;
        // A skipped tier doesn't move the starting point, so the next bar begins at the last
        // usable requirement. Requirements of 500, 500 and 900 give two bars, 500 and 400 wide.
        if (width < 1) {
            QuizLogger().Error("Improper Vudavero reward bar config detected at index {0}. Max relative progress was "
                               "{1}, expected > 0",
                               i, width);
            continue;
        }
        TierStateData &bar = bars.emplace_back();
        bar.MaxProgress = width;
        bar.CurrentProgress = std::clamp(atPointValue - before, 0, width);
        // Completed is tested first, so a full bar is never Current. A bar whose starting point
        // has just been reached is Current although it is empty: with requirements of 500 and
        // 1200, a total of 500 puts the second bar at 0 of 700.
        bar.tierState = bar.CurrentProgress == width                        ? TierState::Completed
                        : bar.CurrentProgress > 0 || atPointValue == before ? TierState::Current
                                                                            : TierState::Locked;
        if (bar.tierState == TierState::Current)
            currentIndex = int32_t(i);
        const RewardModels &rewards = track->Tracks()[i]->rewards;
        bar.TicketCount = CountTickets(rewards);
        std::ranges::copy_if(rewards, std::back_inserter(bar.RewardModels),
                             [](const RewardModel &reward) { return reward.Key != TICKET; });
        before = *needed;
    }
    return bars;
}

// Adds to rewardsEarned and ticketsErned without clearing them, since one answer can pay several
// bars and a whole board. Tickets are counted from the given list and not from the reward flow.
void VudaveroTaskQuestModel::Grant(const std::string &sourceId, const RewardModels &rewards,
                                   RewardModels &rewardsEarned, int32_t &ticketsEarned) {
    EventPrizeSource source(sourceId, {}, DisplayName());
    Pay(sourceId, rewards, -1, &source);
    ticketsEarned += CountTickets(rewards);
    const auto isPrize = [](const RewardModel &reward) { return reward.Key != TICKET; };
    const ServiceRef<IRewardFlowManager> flow;
    // Without a reward flow the given rewards are reported as they are, and there is no callback
    // to keep.
    if (!flow) {
        std::ranges::copy_if(rewards, std::back_inserter(rewardsEarned), isPrize);
        return;
    }
    // Takes the prizes from the reward flow, since the quiz shows them itself. They include what was in a chest.
    IRewardFlowManager::RewardList prizes;
    for (const auto &granted : flow->GetRewards({&source})) {
        if (!isPrize(*granted->Reward)) {
            // Tickets leave the flow without being listed as prizes, since ticketsEarned already
            // reports them.
            flow->RemoveReward(*granted);
            continue;
        }
        rewardsEarned.push_back(*granted->Reward);
        prizes.push_back(granted);
    }
    // Each grant adds one callback, which waits here until PrizesShown runs it or the next answer
    // drops it.
    whenPrizesShown.push_back(RewardFlowDataUtil::WhenSeen(prizes, source));
}

void VudaveroTaskQuestModel::PrizesShown() {
    // The list is emptied before the first callback runs, so a callback that leads back here can't
    // run the others twice.
    for (const Action &shown : std::exchange(whenPrizesShown, {}))
        shown();
}

// Pays the tiers whose requirement is above the old total and not above the new one. Going from
// 400 to 1300 points with requirements of 500, 1200 and 2000 pays the first two. A tier that is
// reached exactly is paid now and passed over by the next answer.
bool VudaveroTaskQuestModel::TryGrantPointRewards(int32_t previousPoints, int32_t currentPoints,
                                                  RewardModels &rewardsEarned, int32_t &ticketsEarned) {
    const std::shared_ptr<IRewardTrack> track = CurrentDailyRewards();
    if (!track) {
        QuizLogger().Error("Task {0} has no daily reward track ID, or the one that is present is improperly "
                           "configured. No reward-point-based rewards will be granted for this question",
                           TaskIndex());
        return false;
    }
    bool hasGranted = false;
    for (size_t i = 0; i < track->Tracks().size(); ++i) {
        const std::optional<int32_t> needed = PointRequirement(i);
        if (!needed || *needed <= previousPoints)
            continue;
        // Stopping here relies on requirements that rise from tier to tier, so that the later ones
        // are out of reach too.
        if (*needed > currentPoints)
            break;
        // Counted from 1, both for the source ID and for the comparison with NumRewardBars. Tier 0
        // on day 2 gives vudavero_reward_bar_day2_bar1.
        lastRewardBarCompleted = track->Tracks()[i]->tier + 1;
        Grant(Format("vudavero_reward_bar_day{0}_bar{1}", DayNumber(), lastRewardBarCompleted),
              track->Tracks()[i]->rewards, rewardsEarned, ticketsEarned);
        // Only the last bar completes the tracked activity; the earlier ones report progress.
        if (rewardBarTracking && lastRewardBarCompleted == NumRewardBars())
            rewardBarTracking->Complete(*this);
        else if (rewardBarTracking)
            rewardBarTracking->Progress(*this);
        hasGranted = true;
    }
    return hasGranted;
}

// --- The end of a board ---

bool VudaveroTaskQuestModel::IsBoardComplete(bool &isPerfect) const {
    isPerfect = true;
    for (int32_t category = 0; category < NumCategories(); ++category) {
        // The last index must have been reached in each category, which is progress 2 with three
        // questions. An unfinished category ends the check early, so isPerfect means something
        // only if the result is true.
        if (GetCategoryProgress(category) < NumQuestionsPerCategory() - 1)
            return false;
        for (int32_t question = 0; question < NumQuestionsPerCategory(); ++question)
            isPerfect = isPerfect && !WasQuestionAnsweredIncorrectly(category, question);
    }
    return true;
}

bool VudaveroTaskQuestModel::TryCompleteBoard(RewardModels &rewardsEarned, int32_t &ticketsEarned,
                                              bool &perfectComplete) {
    if (!IsBoardComplete(perfectComplete)) {
        // Replaces the value that IsBoardComplete left half worked out, so that an unfinished
        // board isn't reported as perfect.
        perfectComplete = false;
        return false;
    }
    questManager().ForceComplete(Id());
    // Takes its source ID and default prizes from the current task, so it too must run before the
    // check below.
    TryGrantBoardRewards(rewardsEarned, ticketsEarned);
    // Must come before the check that may begin the next board.
    if (boardProgressTracking)
        boardProgressTracking->Complete(*this);
    ServiceRef<QuestStateController>()->Check();
    return true;
}

RewardInfo VudaveroTaskQuestModel::RewardInfo() const {
    const Dictionary task = CurrentTask();
    if (!task)
        return {};
    // The task's own rewards win over the defaults. TryGrantBoardRewards treats an empty result as
    // no prize and logs it.
    if (task.Has("rewards"))
        return RecurringTaskQuestModel::RewardInfo();
    const List defaults = DefaultBoardCompletionRewardData();
    const int32_t board = BoardIndex();
    // Boards count from 0, so board 1 needs a list with at least two entries.
    if (board >= int32_t(defaults.Count())) {
        QuizLogger().Error("Inappropriate default board completion rewards config. expected at least {0} reward sets, "
                           "got {1}. No rewards will be granted for completing this board",
                           board + 1, int32_t(defaults.Count()));
        return {};
    }
    // The namespace is needed because inside this class the plain name RewardInfo means the
    // method.
    Norvex::RewardInfo info;
    info.FromObject(defaults[size_t(board)]);
    return info;
}

void VudaveroTaskQuestModel::TryGrantBoardRewards(RewardModels &rewardsEarned, int32_t &ticketsEarned) {
    const Norvex::RewardInfo info = RewardInfo();
    if (info.Rewards().empty())
        return QuizLogger().Error("Task {0} has no board completion rewards, or the ones that are present are "
                                  "improperly configured. No rewards will be granted for this board",
                                  TaskIndex());
    // The board is counted from 1 in the ID: board index 1 on day 2 gives
    // vudavero_board_complete_day2_board2.
    Grant(Format("vudavero_board_complete_day{0}_board{1}", DayNumber(), BoardIndex() + 1),
          RewardModels(info.Rewards().begin(), info.Rewards().end()), rewardsEarned, ticketsEarned);
}

// --- Guides and screens ---

bool VudaveroTaskQuestModel::IsGuideDue(const Ref<QuestFtue> &guide) const {
    // A guide that isn't set is never due, and neither is one without a main quest.
    return MainQuest() && guide && guide->ShouldShow(MainQuest(), true);
}
bool VudaveroTaskQuestModel::IsMainFTUEComplete() const {
    return MainQuest() && mainFtue && mainFtue->IsCompleted(MainQuest());
}
bool VudaveroTaskQuestModel::IsMainFTUESnoozed() const { return mainFtue && mainFtue->IsSnoozed(MainQuest()); }
bool VudaveroTaskQuestModel::CanSnoozeMainFTUE() const { return mainFtue && mainFtue->CanSnooze(MainQuest()); }
void VudaveroTaskQuestModel::SnoozeMainFTUE() const {
    if (mainFtue)
        mainFtue->Snooze(MainQuest());
}
void VudaveroTaskQuestModel::MarkMainFTUEComplete() const {
    if (MainQuest() && mainFtue)
        mainFtue->IncrementShown(*MainQuest());
}
bool VudaveroTaskQuestModel::ShouldShowEndFTUE() const { return IsGuideDue(endFtue); }
// The main guide is tested first, so the rewards guide isn't even asked while the main one is
// unfinished.
bool VudaveroTaskQuestModel::ShouldShowRewardsFTUE() const { return IsMainFTUEComplete() && IsGuideDue(rewardsFtue); }
bool VudaveroTaskQuestModel::ShouldShowDailyDoubleFTUE() const { return IsGuideDue(dailyDoubleFtue); }
bool VudaveroTaskQuestModel::ShouldShowNewDayScreen() {
    // The base class is asked only if the day has changed since the stored one, for example on day
    // 2 with 1 stored.
    return IsMainFTUEComplete() && DayNumber() != FTUEDay() && RecurringTaskQuestModel::ShouldShowFtue(true);
}
bool VudaveroTaskQuestModel::ShouldShowEventExpirationWarning(bool incrementIfTrue) const {
    return IsFinalDay() && MainQuest() && eventExpirationWarning &&
           eventExpirationWarning->ShouldShow(MainQuest(), incrementIfTrue);
}
bool VudaveroTaskQuestModel::ShouldShowEventEndScreen() const {
    return MainQuest() && MainQuest()->ShouldShowEndScreen(true);
}

int32_t VudaveroTaskQuestModel::FTUEDay() const {
    // With nothing stored, day 1 is assumed, so the first day doesn't count as a new one.
    return MainQuest() ? MainQuest()->GetStateData<int32_t>(FTUE_DAY, 1) : 1;
}
void VudaveroTaskQuestModel::SetFTUEDay(int32_t day) {
    if (MainQuest())
        MainQuest()->SetStateData(FTUE_DAY, day);
}

// --- Texts ---

static std::string Translated(const std::string &key) { return Services::Translation()->Translate(key); }

// Uses the task's number and not the board's place in its day, so two days don't share texts. Task
// 4, category 1 and question 2 give vudavero_board4_c1_q2, to which the answers add _correct or
// _wrong.
std::string VudaveroTaskQuestModel::BoardTranslationKey() const { return Format("vudavero_board{0}", TaskIndex()); }
std::string VudaveroTaskQuestModel::CategoryTranslationKey(int32_t category) const {
    return Format("{0}_c{1}", BoardTranslationKey(), category);
}
std::string VudaveroTaskQuestModel::QuestionTranslationKey(int32_t category, int32_t question) const {
    return Format("{0}_q{1}", CategoryTranslationKey(category), question);
}
std::string VudaveroTaskQuestModel::CategoryText(int32_t category) const {
    return Translated(CategoryTranslationKey(category));
}
std::string VudaveroTaskQuestModel::CorrectAnswerText(int32_t category, int32_t question) const {
    return Translated(QuestionTranslationKey(category, question) + "_correct");
}
std::string VudaveroTaskQuestModel::WrongAnswerText(int32_t category, int32_t question) const {
    return Translated(QuestionTranslationKey(category, question) + "_wrong");
}

// Splits a translated text at its bars into prefix, clue and an optional rest. From "It is|Served
// at four|more" the clue is "Served at four", and the prefix "It is" is put after the text of
// vudavero_prefix. Without a bar the whole text is the clue.
std::string VudaveroTaskQuestModel::ClueText(int32_t category, int32_t question, std::string &answerPrefixText) const {
    answerPrefixText.clear();
    const std::string text = Translated(QuestionTranslationKey(category, question));
    const size_t separator = text.find('|');
    if (separator == text.npos) {
        QuizLogger().Error("No question prefix index found for task {0}, c{1}_q{2}. Returning empty string for answer "
                           "prefix",
                           TaskIndex(), category, question);
        return text;
    }
    // Only in English do the answers have a prefix, such as "I'd say it is".
    if (const ServiceRef<TranslationService> texts; texts && texts->CurrentLocale() == "en_us")
        answerPrefixText = Translated("vudavero_prefix") + text.substr(0, separator);
    const std::string clue = text.substr(separator + 1);
    // Without a second bar find returns npos, and substr then keeps the text to its end.
    return clue.substr(0, clue.find('|'));
}

std::string VudaveroTaskQuestModel::BoardTitleText(int32_t boardIndex) {
    // An index other than 0 or 1 gets the third title.
    return Translated(boardIndex == 0 ? "vudavero_title" : boardIndex == 1 ? "vudavero_titleR2" : "vudavero_titleR3");
}

// Milliseconds left for the main quest. NewDaysInText and MainBoardText use TimeLeft instead,
// which belongs to the task.
int64_t VudaveroTaskQuestModel::EventTimeLeft() const { return MainQuest() ? MainQuest()->TimeLeft() : 0; }
std::string VudaveroTaskQuestModel::EventTimeLeftText() const {
    return TimeFormat::MillisecondsToHumanReadable(EventTimeLeft());
}
std::string VudaveroTaskQuestModel::NewDaysInText() const {
    // Without a known server time a fixed text takes the place of the countdown.
    if (!ServersTime::IsKnown())
        return Translated("vudavero_dayOnline");
    return Services::Translation()->Translate("vudavero_dayTimer", TimeFormat::MillisecondsToHumanReadable(TimeLeft()));
}
std::string VudaveroTaskQuestModel::MainBoardText() const {
    // Zero already counts as expired, so the countdown never shows an empty or negative time.
    return TimeLeft() <= 0 ? Translated("multiple_events_expired")
                           : Services::Translation()->Translate("vudavero_Boardtext",
                                                                TimeFormat::MillisecondsToHumanReadable(TimeLeft()));
}

void VudaveroTaskQuestModel::GoToTermsAndConditions() const {
    if (!MainQuest())
        return QuizLogger().Error(
            "Terms and Conditions Error: Main Quest is null. Terms button will not actually go to terms URL");
    const std::string url = MainQuest()->TermsDisclosureURL();
    // A blank address is logged and never passed to the device.
    if (Trim(url).empty())
        return QuizLogger().Error("Terms and Conditions Error: URL is null or whitespace ({0}). Terms button will not "
                                  "actually go to terms URL",
                                  url);
    Device::OpenAddress(url);
}

// --- Descriptions ---

void VudaveroEventQuestModel::Describe(TypeDescription<VudaveroEventQuestModel> type) {
    // Names the settings of a single entry in tasks. CurrentDailyRewards and IsDailyDouble read
    // them by the same spelling, so rename them in both places.
    type.Base<RecurringTaskEventQuestModel>().Mark(
        EventSettings().Has<List>("tasks", EventSettings()
                                               .Has<std::string>("dailyRewardTrack")
                                               .Has<int32_t>("dailyDoubleCategory", "dailyDoubleQuestion")));
}
void VudaveroTaskQuestModel::Describe(TypeDescription<VudaveroTaskQuestModel> type) {
    using Self = VudaveroTaskQuestModel;
    // The guides and trackers among the fields may be unset, which is why the methods above test
    // them before use. Settings are looked up by name, so correctAnswerPoints, for one, must be
    // spelled as in CorrectAnswerPointData.
    type.Base<RecurringTaskQuestModel>()
        .Fields<&Self::mainFtue, &Self::endFtue, &Self::rewardsFtue, &Self::dailyDoubleFtue,
                &Self::eventExpirationWarning, &Self::optOutCountTracker, &Self::boardProgressTracking,
                &Self::rewardBarTracking>()
        .Mark(EventSettings()
                  .Has<List>("correctAnswerPoints")
                  .Has<List>("defaultBoardCompletionRewards", EventSettings().Has<Value>("rewards"))
                  .Has<int32_t>("defaultDailyDoubleQuestion", "categoriesPerBoard", "questionsPerCategory",
                                "boardsPerDay", "wrongAnswerPoints", "finalCorrectAnswerPoints")
                  .Has<bool>("sweepstakesActive")
                  .Has<std::string>("defaultDailyRewardTrack"));
}
DESCRIBED_TYPE(VudaveroEventQuestModel, "Tarrowby.VudaveroEventQuestModel")
DESCRIBED_TYPE(VudaveroTaskQuestModel, "Tarrowby.VudaveroTaskQuestModel")

}
