/*
 * Plays rows of level results and checks what the components of an event make of them. The event
 * model holds the saved state, and the components are recreated on the same event to show what
 * lives in that state rather than in the component. For this reason a test that needs a fresh
 * start has to clear the event's values. The level pool and the start validator are checked with
 * the same fixture, but without playing levels.
 */
#include "Game/EventKit/Coordinators/CoordinatorFixture.h"

#include "Game/EventKit/Components/EventTriggerComponent.h"
#include "Game/EventKit/Components/RandomLevelPoolComponent.h"
#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Gem/FakeGemModel.h"

#include "CommonSdk/LoggedLines.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Foundation/SetField.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace Tarrowby {

namespace {

struct WaitingEvent : FakeEventModel, FakeGemModel, EventState {};

struct EventTriggerTest : ProgressTest {
    WaitingEvent event;
};

TEST_F(EventTriggerTest, ARowOfResultsBringsAnEventOn) {
    // In the first case W, W, L, W, R, W leaves a streak of 2, as the loss resets it and the win
    // in an old level neither adds nor breaks; the last W makes it 3. A quit counts as a loss.
    // With a threshold of 0 the first result that counts is enough, even a loss.
    const struct {
        const char *type;
        int32_t point;
        const char *before, *last;
    } cases[] = {{"WinStreak", 3, "WWLWRW", "W"},
                 {"loseStreak", 2, "LWL", "Q"},
                 {"lossAfterWS", 2, "WLRWW", "L"},
                 {"winstreak", 0, "R", "L"},
                 {"lossafterwinstreak", 1, "L", "WL"}};
    for (const auto &[type, point, before, last] : cases) {
        event.values.Clear();
        const auto trigger = CreateAsset<EventTriggerComponent>();
        trigger->SetEventModel(&event);
        trigger->Initialize(type, point);
        Play(before);
        EXPECT_FALSE(trigger->IsTriggerConditionMet()) << type;
        Play(last);
        // Types are matched without regard to case, but are given back as they were written.
        EXPECT_EQ(trigger->GetTriggeredByType(), type);
    }
}

TEST_F(EventTriggerTest, WhatBroughtItOnIsRemembered) {
    const std::vector<TriggerCondition> conditions{{"full moon", 1}, {"loseStreak", 1}, {"winStreak", 2}};
    Kelvane::CommonSdk::LoggedLines log;
    auto trigger = CreateAsset<EventTriggerComponent>();
    trigger->SetEventModel(&event);
    trigger->Initialize(conditions);
    Play("W");
    EXPECT_THAT(log.Take(), ElementsAre("Error: [EventTriggerComponent] Unknown trigger type: full moon"));
    Play("W");

    // A new trigger on the same event finds the condition that the first one met, without another
    // level.
    trigger = CreateAsset<EventTriggerComponent>();
    trigger->SetEventModel(&event);
    trigger->Initialize(conditions);
    EXPECT_EQ(trigger->GetTriggeredByType(), "winStreak");
    // The loss fulfils "loseStreak", but the condition that was met first stays the recorded one.
    Play("L");
    EXPECT_EQ(trigger->GetTriggeredByType(), "winStreak");
    EXPECT_EQ(trigger->GetCurrentLoseStreak(), 1);
    // The reset clears the condition and leaves the lose streak at 1. Once tracking has stopped,
    // another loss doesn't raise it to 2.
    trigger->ResetTrigger();
    EXPECT_FALSE(trigger->IsTriggerConditionMet());
    trigger->StopTracking();
    Play("L");
    EXPECT_EQ(trigger->GetCurrentLoseStreak(), 1);

    FakeEventModel quest;
    EXPECT_THROW(trigger->SetEventModel(&quest), CastError);
}

TEST_F(EventTriggerTest, LevelsComeOnceBeforeOneComesAgain) {
    std::vector<LevelPoolEntry> tiers;
    Norvex::ConfigReader::Into(
        Json::Parse(R"([{"stageKey": "easy", "levels": ["a", "b", "c"]}, {"stageKey": "hard", "levels": []}])"), tiers);
    const auto begin = [&] {
        auto pool = CreateAsset<RandomLevelPoolComponent>();
        pool->SetEventModel(&event);
        pool->Initialize(tiers);
        return pool;
    };
    auto pool = begin();
    std::vector<std::string> drawn;
    for (int i = 0; i < 3; ++i) {
        // Each draw uses a new pool, so only the event's saved history can keep a level from
        // coming twice.
        pool = begin();
        EXPECT_EQ(pool->GetUnplayedCountInTier("easy"), 3 - i);
        drawn.push_back(pool->GetRandomLevelFromTier("easy"));
        pool->MarkLevelAsPlayed(drawn.back());
    }
    EXPECT_THAT(drawn, UnorderedElementsAre("a", "b", "c"));
    // With all three levels played the tier starts to repeat instead of running dry.
    EXPECT_NE(pool->GetRandomLevelFromTier("easy"), "");
    EXPECT_EQ(pool->GetPlayedLevelCount(), 3);
    pool->ResetHistory();
    EXPECT_EQ(begin()->GetPlayedLevelCount(), 0);

    Kelvane::CommonSdk::LoggedLines log;
    EXPECT_EQ(pool->GetRandomLevelFromTier("hard"), "");
    // Unlike trigger types, tier names are case sensitive. Both failures give an empty name and an
    // error.
    EXPECT_EQ(pool->GetRandomLevelFromTier("Easy"), "");
    EXPECT_THAT(log.Take(), ElementsAre("Error: [RandomLevelPoolComponent] Tier 'hard' has no levels",
                                        "Error: [RandomLevelPoolComponent] Tier 'Easy' not found in level pool"));
}

TEST_F(EventTriggerTest, AnEventStartsByItselfOnlyWhereThatIsWanted) {
    const auto validator = CreateAsset<ScriptableStartGemModelValidator>();
    EXPECT_FALSE(validator->IsValid());
    EXPECT_TRUE(validator->IsDataValid({&event}));
    SetField(validator.get(), "autoStart", false);
    EXPECT_FALSE(validator->IsDataValid({&event}));
}

}

}
