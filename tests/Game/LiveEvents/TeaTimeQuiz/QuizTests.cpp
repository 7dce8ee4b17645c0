/*
 * Plays the quiz from the win that allows a question to the prizes for points and full boards. An
 * answer adds points to the day's reward track, whose marks pay rewards and tickets, and the last
 * answer of a board pays the board's prize and leads to the next board or day. Small quests
 * written here give round numbers for the rules, while the calendar tests use the game's own
 * configuration. Separate tests cover the progress bar, the reported function of the close button
 * and the debug page.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Quests/CalendarFixture.h"

#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroQuestModels.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroRewardBars.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroSharedController.h"
#include "Game/Rewards/Tracks/RewardTrack.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Files.h"
#include "Foundation/SetField.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;
using Quiz = VudaveroTaskQuestModel;

// A reward track with marks at 500, 1000 and 2000 points.
struct OneTrack final : IRewardTracksManager {
    OneTrack() {
        // ToStrict lets the text leave its keys unquoted, which the parser then gets in strict
        // form.
        track->FromObject(Json::Parse(Json::ToStrict(R"({id: "day", trackTiers: [
            {tier: 0, progress: [500], rewards: [{key: "Coins", quantity: 5}, {key: "VudaveroTicket", quantity: 1}]},
            {tier: 1, progress: [1000], rewards: [{key: "Coins", quantity: 6}]},
            {tier: 2, progress: [2000], rewards: [{key: "VudaveroTicket", quantity: 2}]}]})")));
    }
    std::shared_ptr<RewardTrack> GetRewardTrack(std::string_view id) const override {
        return id == "day" ? track : nullptr;
    }
    const std::shared_ptr<RewardTrack> track = std::make_shared<RewardTrack>();
};

// A quiz of two days. The first day has a board of two by two questions, and then a board with a single question.
struct QuizTest : QuestsTest {
    QuizTest() {
        Services::Container().BindInstance<IRewardTracksManager>(std::make_shared<OneTrack>());
        for (const char *key : {"Coins", "VudaveroTicket", "Spoon"})
            rewards.Add(key);
        Add<VudaveroEventQuestModel>();
        FieldOf<Ref<SnoozableQuestFtue>>(&Add<Quiz>(), "mainFtue") = guide.get();
        StartQuests(R"({
            quiz: {className: "VudaveroEventQuestModel", subquests: ["board"], unlock: {eval: "1 == 1"},
                vars: {startAt: {value: "0 + ts"}, expiresAt: {value: "ts + 345600000"}, currTaskStartAt: {value: "0"},
                    currTaskEndAt: {value: "0"}},
                completion: {over: {eval: "quests.quiz.data.currentTaskIndex >= 4"}},
                data: {taskQuestId: "board", tasks: [
                    {startTime: 0, endTime: 86400, dailyDoubleCategory: 1, dailyDoubleQuestion: 0},
                    {startTime: 0, endTime: 86400, rewards: {r: {type: "Spoon", amount: 1}}},
                    {startTime: 86400, endTime: 172800}, {startTime: 86400, endTime: 172800}]}},
            board: {className: "VudaveroTaskQuestModel", mainQuest: "quiz", resettable: true,
                unlock: {eval: "quests.quiz.state == 2 && ts >= 0 + quests.quiz.vars.currTaskStartAt"},
                vars: {expiresAt: {value: "0 + quests.quiz.vars.currTaskEndAt"}}, expiration: {eval: "ts >= expiresAt"},
                completion: {never: {eval: "0", target: 1}},
                data: {categoriesPerBoard: 2, questionsPerCategory: 2, boardsPerDay: 2, defaultDailyRewardTrack: "day",
                    correctAnswerPoints: [200, 400], finalCorrectAnswerPoints: 600,
                    defaultBoardCompletionRewards: [{rewards: [{type: "Coins", amount: 10}]}]}}})");
        Check();
    }
    Quiz &Board() { return Quest<Quiz>("board"); }
    // Supplies the win that a question costs, then chooses and answers it. Without the win the
    // board would still be waiting and the choice refused.
    Quiz::AnswerResultData Answer(int32_t category, int32_t question, bool correct) {
        Board().DebugFakeWin();
        Board().ChooseQuestion(category, question);
        return Board().AnswerQuestion(category, question, correct);
    }

    TestRewards rewards;
    const Owned<SnoozableQuestFtue> guide = CreateAsset<SnoozableQuestFtue>();
};

TEST_F(QuizTest, AWinLetsThePlayerAnswerOneQuestion) {
    EXPECT_TRUE(Board().CanOptOut()) << "the first choice is free";
    Board().OptOut();
    EXPECT_EQ(Board().BoardState(), Quiz::BoardStateEnum::WaitForWin);
    PlayNewLevels("lw");
    EXPECT_EQ(Board().BoardState(), Quiz::BoardStateEnum::ChooseQuestion) << "also after a loss";
    EXPECT_FALSE(Board().CanMakeProgress(0)) << "a second win brings nothing more";

    using enum Quiz::QuestionState;
    // The second question of a category stays locked until the first is answered, rightly or
    // wrongly.
    EXPECT_EQ(Board().GetQuestionState(0, 1), Locked);
    Board().ChooseQuestion(0, 0);
    EXPECT_EQ(Board().SelectedCategory(), 0);
    Board().AnswerQuestion(0, 0, false);
    EXPECT_EQ(Board().GetQuestionState(0, 0), AnsweredIncorrectly);
    EXPECT_EQ(Board().GetQuestionState(0, 1), Unlocked);
    // A wrong answer still brings half the points: 100 of the 200 for a first question.
    EXPECT_EQ(Board().RewardPoints(), 100);
    EXPECT_EQ(Board().SelectedCategory(), -1);
    // Wrong in two ways, and both are logged: the board waits for a win, and its two categories
    // are 0 and 1. The state stays as it was.
    Board().ChooseQuestion(2, 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Improper state"), HasSubstr("invalid category")));
    EXPECT_EQ(Board().BoardState(), Quiz::BoardStateEnum::WaitForWin);
}

TEST_F(QuizTest, AnswersFillTheDaysBarsAndTheLastOneEndsTheBoard) {
    StepSeconds(2);
    // The first question is worth 200, doubled to 400, still below the mark at 500.
    EXPECT_EQ(Answer(1, 0, true).newTierStateData.at(0).CurrentProgress, 400) << "the daily double";
    // 400 more make 800, which passes the first mark and pays its coins and its ticket.
    Quiz::AnswerResultData result = Answer(1, 1, true);
    EXPECT_TRUE(result.rewardBarCompleted);
    EXPECT_EQ(TextOf(result.rewardsEarned) + "+" + ToText(result.ticketsEarned), "Coins: 5+1");
    EXPECT_EQ(result.newTierIndex, 1);
    EXPECT_EQ(Board().TotalBoardProgress(), 2);
    Answer(0, 0, true);
    // The answer before brought the total to 1000 and so the second mark's prize. It's taken away
    // here to leave just the board's own prize for the next check.
    rewards.TakeGranted();
    result = Answer(0, 1, true);
    EXPECT_TRUE(result.PerfectComplete());
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 10");

    EXPECT_TRUE(Board().IsFinalVudavero()) << "the next one is open already";
    EXPECT_EQ(Board().RewardPoints(), 1400) << "the day goes on";
    EXPECT_TRUE(Answer(0, 0, true).boardComplete);
    // The final question's 600 points raise 1400 to exactly 2000. The last mark therefore pays its
    // two tickets, together with the spoon for the board.
    EXPECT_EQ(rewards.TakeGranted(), "VudaveroTicket: 2, Spoon: 1");
    Step(1, TimeSpan::FromDays(1.1));
    Check();
    EXPECT_EQ(Board().DayNumber(), 2);
    EXPECT_EQ(Board().RewardPoints(), 0);
    EXPECT_TRUE(Board().IsFinalDay()) << "though the event has a day for its end";
}

TEST_F(QuizTest, ABarShowsWholePointsAndEndsOnTheExactOne) {
    auto &bar = *SceneObject::New<RectTransform>("Bar")->AddComponent<VudaveroTierProgressUI>();
    auto &fill = *SceneObject::New<RectTransform>("Fill")->AddComponent<FilledSlicedImage>();
    auto &text = *SceneObject::New<RectTransform>("Text")->AddComponent<Label>();
    FieldOf<Ref<FilledSlicedImage>>(&bar, "progressImage") = &fill;
    FieldOf<Ref<Label>>(&bar, "progressText") = &text;
    bar.SetProgress(100, 700);
    Quiz::TierStateData full;
    full.MaxProgress = full.CurrentProgress = 700;
    int32_t ended = 0;
    // Starting the routine changes neither the text nor the count yet. The steps below carry it to
    // its end, where the callback must have run once and the fill must be exactly 1.
    bar.StartRoutine(bar.AnimateProgress(full, {&bar, [&ended] { ++ended; }}));
    EXPECT_EQ(text.Text(), "100/700");
    EXPECT_EQ(ended, 0);
    Step(30);
    EXPECT_EQ(text.Text(), "700/700");
    EXPECT_EQ(fill.FillAmount(), 1);
    EXPECT_EQ(ended, 1);
}

TEST_F(QuizTest, TheCrossIsReportedWithWhatItHasDoneForTwoReadings) {
    using enum VudaveroPopup::XButtonFunction;
    auto &title = *SceneObject::New("Title")->AddComponent<VudaveroTitleUI>();
    auto &cross = *SceneObject::New("Cross")->AddComponent<VudaveroTitleXIDOverrider>();
    FieldOf<Ref<VudaveroTitleUI>>(&cross, "titleUI") = &title;
    title.SetXButtonFunctionForAnalytics(OptOut);
    // This value covers the next two readings of the id, after which the lasting one set above
    // returns. A reading thus changes the state, so an extra one would shift the results.
    title.SetXButtonFunctionForAnalyticsOnlyOnce(HideRewardBarView);
    EXPECT_EQ(cross.IdOverride(), "Vudavero_Main_X_Hide_Reward_Bar_View");
    EXPECT_EQ(cross.IdOverride(), "Vudavero_Main_X_Hide_Reward_Bar_View");
    EXPECT_EQ(cross.IdOverride(), "Vudavero_Main_X_OptOut");
}

// The reward tracks, read from the game's own configuration.
struct GameTracks final : IRewardTracksManager {
    static Dictionary Tree() {
        return Json::Parse(ReadFile("content/events/tea-time-quiz/roots/rewardTracks.json")).AsDictionary();
    }
    std::shared_ptr<RewardTrack> GetRewardTrack(std::string_view id) const override {
        const auto track = std::make_shared<RewardTrack>();
        // The configuration is read and a new track built on each call, so changes made to one
        // track don't reach another.
        track->FromObject(Tree()[std::string(id)]);
        return track;
    }
};

// Records which boards have been reported as complete.
struct CompleteBoards final : AbstractEventTracking {
    void Activate(IEventModel &) override {}
    void Progress(IEventModel &) override {}
    void Complete(IEventModel &model) override {
        const Quiz &board = dynamic_cast<Quiz &>(model);
        boards.emplace_back(board.BoardIndex(), board.TotalBoardProgress());
    }
    std::vector<std::pair<int32_t, int32_t>> boards;
};

// Runs the quiz as the calendar brings it, with its real tracks. Expected prizes are looked up in
// the configuration, so the tests hold rules and point totals but no copies of the prizes.
struct TeaTimeQuizTest : CalendarEventTest {
    TeaTimeQuizTest() {
        Services::Container().BindInstance<IRewardTracksManager>(std::make_shared<GameTracks>());
        Add<VudaveroEventQuestModel>("TeaTimeQuiz");
        Quiz &board = Add<Quiz>("TeaTimeQuizBoard");
        FieldOf<Ref<SnoozableQuestFtue>>(&board, "mainFtue") = guide.get();
        FieldOf<Ref<AbstractEventTracking>>(&board, "boardProgressTracking") = tracking.get();
        rewards.AddNamed("Tarrowby.GenericQuestReward", "VudaveroTicket");
        // Reward keys are gathered from the tracks themselves, so a key added there is registered
        // without a change here.
        for (const RewardModel &reward : RewardsIn(GameTracks::Tree()))
            rewards.AddMissing(reward.Key);
        State().Set("unlockedLevel", 40);
    }
    VudaveroEventQuestModel &Event() { return Quest<VudaveroEventQuestModel>("teaTimeQuiz"); }
    Quiz &Board() { return Quest<Quiz>("teaTimeQuizBoard"); }

    Quiz::AnswerResultData Answer(int32_t category, int32_t question, bool correct) {
        Board().DebugFakeWin();
        Board().ChooseQuestion(category, question);
        return Board().AnswerQuestion(category, question, correct);
    }
    // Answers the current board category by category: with two questions each, place 3 is category
    // 1, question 1. The sizes are read before the loop, because the last answer can bring a board
    // of another size.
    void AnswerAll(bool correct) {
        const int32_t categories = Board().NumCategories(), questions = Board().NumQuestionsPerCategory();
        for (int32_t place = 0; place < categories * questions; ++place)
            Answer(place / questions, place % questions, correct);
        Pass(0.01);
    }
    // The prize for a full tray.
    std::string TrayPrize(int32_t tray) const {
        return PromisedAt(Format("teaTimeQuizBoard.data.defaultBoardCompletionRewards[{0}]", tray));
    }
    // Returns what the mark at this index of the day's track promises. The list is copied, as the
    // tree it comes from is a temporary that ends with the statement.
    std::string MarkPrize(int32_t mark) const {
        const List marks = GameTracks::Tree()["TeaTimeQuizDay"].AsDictionary()["trackTiers"].AsList();
        return rewards.Promised(RewardsIn(marks[size_t(mark)]));
    }

    const Owned<SnoozableQuestFtue> guide = CreateAsset<SnoozableQuestFtue>();
    const Owned<CompleteBoards> tracking = CreateAsset<CompleteBoards>();
};

TEST_F(TeaTimeQuizTest, ADoubleBiscuitCountsTwiceWhateverTheAnswer) {
    Begin("teaTimeQuiz");
    Pass(0.01);
    AnswerAll(false);
    EXPECT_EQ(rewards.TakeGranted(), TrayPrize(0));
    // Four wrong answers have brought 400 points. A failure stops the test here, since the sums
    // below build on this total.
    ASSERT_EQ(std::pair(Board().BoardIndex(), Board().RewardPoints()), std::pair(1, 400));
    // Here a wrong answer adds 100, while the doubled one below would add 200.
    EXPECT_EQ(Answer(1, 0, false).newTierStateData.at(0).CurrentProgress, 500);
    EXPECT_EQ(Board().GetEarnedPoints(1, false, Board().IsDailyDouble(1, 1)), 200);
    ConfigureAgain();
    const Quiz::AnswerResultData result = Answer(1, 1, true);
    // The doubled right answer adds 1200 to the 500 before, which passes two marks at once.
    EXPECT_EQ(Board().RewardPoints(), 1700);
    EXPECT_EQ(result.newTierIndex, 2);
    // Progress is counted within the current stretch: 100 past the mark at 1600, of the 1400 that
    // lead to the next at 3000.
    EXPECT_EQ(std::pair(result.newTierStateData.at(2).CurrentProgress, result.newTierStateData[2].MaxProgress),
              std::pair(100, 1400));
    EXPECT_EQ(rewards.TakeGranted(), MarkPrize(0) + ", " + MarkPrize(1));
    EXPECT_EQ(Board().TicketsEarned(), 2);
    Answer(0, 0, true);
    const Quiz::AnswerResultData last = Answer(0, 1, true);
    EXPECT_TRUE(last.boardComplete);
    EXPECT_FALSE(last.PerfectComplete()) << "one answer was wrong, though not the last of its category";
}

TEST_F(TeaTimeQuizTest, EachDayHasThreeTraysAndTheQuizComesAgain) {
    Begin("teaTimeQuiz");
    Pass(30);
    EXPECT_EQ(std::pair(Board().DayNumber(), Board().BoardIndex()), std::pair(2, 0)) << "who comes late";
    for (int32_t tray = 0; tray < 3; ++tray)
        AnswerAll(true);
    EXPECT_TRUE(Board().IsWaitingOrComplete()) << "the next day begins at hour 48";
    // The first two trays have four questions each and the third has one.
    EXPECT_THAT(tracking->boards, ElementsAre(std::pair(0, 4), std::pair(1, 4), std::pair(2, 1)));
    EXPECT_FALSE(Board().IsFinalDay());
    std::vector<std::string> prizes;
    for (const int32_t each : {0, 1, 2}) {
        prizes.push_back(TrayPrize(each));
        prizes.push_back(MarkPrize(each));
    }
    // Tray and mark prizes come mixed, in an order that depends on when each mark is passed, so
    // it's left open here.
    EXPECT_THAT(Split(rewards.TakeGranted(), ", "), testing::UnorderedElementsAreArray(prizes));
    // Hour 50 lies in the third day, which starts with no points.
    Pass(20);
    EXPECT_EQ(std::pair(Board().DayNumber(), Board().RewardPoints()), std::pair(3, 0));
    EXPECT_TRUE(Board().IsFinalDay());
    EXPECT_TRUE(Answer(0, 0, true).correct);

    Pass(24);
    EXPECT_EQ(Event().State(), QuestModelState::RewardsGranted) << "the last day is for its end";
    EXPECT_EQ(Event().MilestoneRewardCurrency(), 3);
    EXPECT_FALSE(Board().CanShowProgress());
    rewards.TakeGranted();
    // 30 + 20 + 24 + 599 hours make 673, about one hour after the event has returned. Its day,
    // points and tickets must start from zero, and no old prize may be paid.
    Pass(28 * 24 - 73);
    EXPECT_EQ(Event().State(), QuestModelState::InProgress);
    EXPECT_EQ(std::tuple(Event().currentTaskIndex(), Board().RewardPoints(), Board().TicketsEarned()),
              std::tuple(0, 0, 0));
    EXPECT_EQ(rewards.TakeGranted(), "");
}

TEST_F(QuizTest, ATesterAnswersAllQuestionsButOne) {
    const DebugPage page("VudaveroDebugWidget");
    page.Type("Category", "1");
    // The negative entry must not replace the 1 typed before, as the selected category shows.
    page.Type("Category", "-1");
    page.Click("Choose Question");
    EXPECT_EQ(Board().SelectedCategory(), 1);
    page.Click("Answer All But One");
    // Discards what the debug answers have logged, which isn't checked here.
    TakeErrors();
    EXPECT_EQ(Board().TotalBoardProgress(), 3);
    EXPECT_EQ(Board().GetCategoryProgress(1), 0);
}

}
}
