/*
 * Takes a baking class through its recipes, its rewards and its return, hour by hour on a calendar
 * fixture. A win at the first try gives an attempt, answering the attempt's question moves the
 * recipe on, and a finished recipe adds to the currency that the milestone rewards ask for.
 * Recipes change by the clock, 24 hours each. The level has to be set and the event begun before
 * any of this, and Check lets the quests see what has changed.
 */
#include "Game/EventKit/Quests/CalendarFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskTracking.h"
#include "Game/LiveEvents/BakingClass/PastryClassPanels.h"

#include "Foundation/SetField.h"

namespace Tarrowby {
namespace {

using Norvex::QuestModelState;

struct BakingClassTest : CalendarEventTest {
    BakingClassTest() {
        Add<PastryClassEventQuestModel>("BakingClass");
        Add<PastryClassRecipeQuestModel>("BakingClassRecipe");
        Add<RecurringTaskRewardQuestModel>("BakingClassMilestone");
        Add<RecurringTaskCurrencyQuestModel>();
        Add<RecurringTaskAttemptQuestModel>();
        // Attempts, progress and tickets are paid out as rewards as well, so these names have to
        // be known before the event begins.
        for (const char *counter : {"PastryClassTicket", "PastryClassBonusTicket", "TaskAttempt", "TaskProgress"})
            rewards.AddNamed("Tarrowby.GenericQuestReward", counter);
    }
    PastryClassEventQuestModel &Event() { return Quest<PastryClassEventQuestModel>("bakingClass"); }
    PastryClassRecipeQuestModel &Recipe() { return Quest<PastryClassRecipeQuestModel>("bakingClassRecipe"); }

    void WinAtFirstTry() {
        // The statistic is a running total, so the counter lives in the fixture and keeps rising
        // through all recipes and repetitions.
        SetStats("firstAttemptWins", ++wins);
        Check();
    }
    void Answer(bool isRight) {
        ASSERT_TRUE(Recipe().HasPendingAttempts());
        Recipe().CountAnswer(isRight);
        Check();
    }
    // Wins before each answer, as an answer uses up one waiting attempt.
    void Bake(std::initializer_list<bool> answers) {
        for (const bool isRight : answers) {
            WinAtFirstTry();
            Answer(isRight);
        }
    }

    int32_t wins = 0;
};

TEST_F(BakingClassTest, WhoComesLateBeginsWithTheSecondRecipeAndTheLastOneEndsTheClass) {
    State().Set("unlockedLevel", 28);
    Begin("bakingClass");
    // At hour 30 the first recipe's day is over, so a player who reaches level 29 now begins with
    // index 1.
    Pass(30);
    EXPECT_EQ(Event().State(), QuestModelState::Locked);
    State().Set("unlockedLevel", 29);
    Check();
    EXPECT_EQ(Event().currentTaskIndex(), 1);
    Bake({true, false, true, true});
    // The wrong answer still counts as one of the four steps, but costs 2: three right ones make
    // 16, while the next recipe with four right adds 34 - 16 = 18.
    EXPECT_EQ(Event().MilestoneRewardCurrency(), 16);
    EXPECT_TRUE(Recipe().IsActive() && Recipe().IsWaitingOrComplete()) << "the next one begins at hour 48";
    // This is hour 47, one before the change, and the next pass leads to hour 49, one after it.
    Pass(17);
    EXPECT_EQ(Event().currentTaskIndex(), 1);
    Pass(2);
    EXPECT_EQ(Event().currentTaskIndex(), 2);
    EXPECT_EQ(Recipe().TaskProgress(), 0);
    // The 16 already earned are not paid out yet, as the class is still running.
    EXPECT_EQ(rewards.TakeGranted(), "");
    Bake({true, true, true, true});
    EXPECT_EQ(Event().MilestoneRewardCurrency(), 34);
    // The last recipe ends the class at once, without waiting for its day to pass. Its 34 are
    // enough for both rewards, the medium one asking for 30.
    EXPECT_EQ(Event().State(), QuestModelState::RewardsGranted);
    EXPECT_EQ(rewards.TakeGranted(),
              PromisedAt("bakingClassSmall.rewards") + ", " + PromisedAt("bakingClassMedium.rewards"));

    // Hour 49 has been reached, so this leads exactly to 28 days after the beginning, when the
    // class repeats with nothing carried over.
    Pass(28 * 24 - 49);
    EXPECT_EQ(Event().State(), QuestModelState::InProgress) << "it has come again";
    EXPECT_EQ(std::pair(Event().currentTaskIndex(), Event().MilestoneRewardCurrency()), std::pair(0, 0));
    Bake({true});
    EXPECT_EQ(Recipe().TaskProgress(), 1);
    EXPECT_EQ(rewards.TakeGranted(), "");
}

TEST_F(BakingClassTest, WaitingAttemptsOutliveAChangeOfTheConfigurationAndMidnight) {
    State().Set("unlockedLevel", 29);
    Begin("bakingClass");
    // Two wins without an answer leave two attempts waiting: one is answered after the new
    // configuration, the other on the next day.
    WinAtFirstTry();
    WinAtFirstTry();
    EXPECT_EQ(Recipe().TaskAttempts(), 2);
    ConfigureAgain();
    Step();
    Answer(true);
    EXPECT_EQ(Event().CurrentBonusRewardAmount(), 2);
    // The bonus for the right answer is written into the event's tasks. Were they shared with the
    // configuration, the raised amount would show up there and in the next class.
    EXPECT_EQ(Event().ConfigTasks(),
              quests.AsDictionary()["bakingClass"].AsDictionary()["data"].AsDictionary()["tasks"])
        << "only the event's own copy is raised";
    EXPECT_TRUE(Recipe().HasPendingAttempts());
    // The new day brings a new recipe with no bonus and no progress, yet the attempt won the day
    // before can still be answered and counts for the new one.
    Pass(25);
    EXPECT_EQ(Event().currentTaskIndex(), 1);
    EXPECT_EQ(Event().CurrentBonusRewardAmount(), 0);
    EXPECT_EQ(Recipe().TaskProgress(), 0);
    Answer(true);
    EXPECT_EQ(Recipe().TaskProgress(), 1);
    EXPECT_FALSE(Recipe().HasPendingAttempts());
}

TEST_F(BakingClassTest, WhoReturnsAfterTheEndIsPaidOnce) {
    State().Set("unlockedLevel", 29);
    Begin("bakingClass");
    Bake({true, true, true, true});
    // Ten days later the class is long over. One finished recipe is enough for the small reward
    // but not for the medium one, and it is paid now, as nothing was granted at the time.
    Pass(24 * 10);
    EXPECT_EQ(rewards.TakeGranted(), PromisedAt("bakingClassSmall.rewards"));
    EXPECT_EQ(Event().State(), QuestModelState::Locked);
    Pass(1);
    EXPECT_EQ(rewards.TakeGranted(), "");
}

TEST_F(BakingClassTest, AnalyticsHearWhichQuestionWasAnsweredAndHow) {
    State().Set("unlockedLevel", 29);
    Begin("bakingClass");
    Bake({true, false});
    // Creates a tracker by its class name and sets its id field by name too, since recipes use
    // "eventTaskId" and the others "eventId".
    const auto tracking = [](std::string_view className, std::string_view idField) {
        Owned<BaseQuestTracking> made(Type::Find(className)->New<BaseQuestTracking>());
        Instance::Of(*made).Set(idField, "Class");
        return made;
    };
    // Puts id, current and required quantity into one text. A missing quantity shows as -1, so it
    // cannot be mistaken for 0.
    const auto told = [](const BaseQuestTracking &by, Norvex::IEventModel &model) {
        return Format("{0} {1}/{2}", by.GetEventId(model), by.GetCurrentQuantity(model).value_or(-1),
                      by.GetRequiredQuantity(model));
    };
    const auto ofRecipe = tracking("Tarrowby.PastryClassQuestTrackingSub", "eventTaskId");
    // Two of four questions are answered, the wrong one included, and the details below describe
    // the second and last answer.
    EXPECT_EQ(told(*ofRecipe, Recipe()), "Class_baking_class_tart 2/4");
    EXPECT_EQ(ofRecipe->GetData(Recipe()),
              (BaseQuestTracking::Details{{"answer_id", "2"}, {"select_result", "False"}}));
    // Neither the class nor the reward has moved: none of the three recipes is finished, and
    // without a finished recipe there is nothing towards the 30.
    EXPECT_EQ(told(*tracking("Tarrowby.RecurringTaskEventQuestTracking", "eventId"), Event()), "Class 0/3");
    EXPECT_EQ(told(*tracking("Tarrowby.RecurringTaskRewardQuestTracking", "eventId"),
                   Quest<RecurringTaskRewardQuestModel>("bakingClassMedium")),
              "Class_1 0/30");
}

TEST_F(BakingClassTest, TheEndOfTheClassSaysWhatTheTicketsAreFor) {
    // The translations give back key and arguments, so that "draw(12)" shows both the text chosen
    // and the tickets put into it.
    Norvex::Services::Container().BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
    State().Set("unlockedLevel", 29);
    Begin("bakingClass");
    Event().SetPastryClassTickets(12);
    SceneObject &popup = *SceneObject::New("Popup");
    popup.SetActive(false);
    SceneObject &draw = *SceneObject::New("Draw"), &bundle = *SceneObject::New("Bundle");
    SceneObject &page = *SceneObject::New("End");
    // The page stays inactive until its fields are set, so that it does not wake up without its
    // popup and labels.
    page.SetActive(false);
    auto &end = *page.AddComponent<PastryClassInfoEndText>();
    auto &shown = *popup.AddComponent<PastryClassPopup>();
    FieldOf<Ref<PastryClassPopup>>(&end, "mainPopup") = &shown;
    FieldOf<Ref<SceneObject>>(&end, "sweepsObj") = &draw;
    FieldOf<Ref<SceneObject>>(&end, "bundleObj") = &bundle;
    FieldOf<TranslationPair>(&end, "sweepsText") = {"draw", draw.AddComponent<Label>()};
    FieldOf<TranslationPair>(&end, "bundleText") = {"bundle", bundle.AddComponent<Label>()};
    page.SetActive(true);
    // The same page is set up twice, so the second pass also has to hide what the first one
    // showed.
    for (const bool hasDraw : {true, false}) {
        Event().ConfigTree().Set("sweepstakesActive", hasDraw);
        end.Setup(&Recipe());
        end.Bind();
        EXPECT_EQ(std::pair(draw.IsActiveInHierarchy(), bundle.IsActiveInHierarchy()), std::pair(hasDraw, !hasDraw));
        // The texts are checked after the popup announces its last page. Both are filled in, also
        // that of the object that is hidden.
        shown.OnShowInfoEnd();
        EXPECT_EQ(draw.GetComponent<Label>()->Text(), "draw(12)");
        EXPECT_EQ(bundle.GetComponent<Label>()->Text(), "bundle(12)");
    }
}

}
}
