#pragma once

#include "Game/EventKit/Quests/QuestFixture.h"
#include "StandIns/Backend/TestBackend.h"

#include "GameServices/data/Data.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace Tarrowby {

// Plays events from the game's calendar. A test adds their models and strategies, and then calls Begin.
struct CalendarEventTest : QuestsTest {
    // Starts an entry of the calendar now, whatever its dates are.
    void Begin(const std::string &entry) { BeginAll({entry}); }
    void BeginAll(const std::vector<std::string> &entries) {
        {
            TestBackend backend("content/backend");
            backend.Steer<StandIns::Calendar>()->Choose(entries);
            const Dictionary live = backend.Steer<StandIns::LiveConfiguration>()->Tree()["__gs"].AsDictionary();
            quests = live["quests"].Clone();
        }
        for (const Norvex::RewardModel &reward : Norvex::RewardsIn(quests))
            rewards.AddMissing(reward.Key);
        ConfigureAgain();
        StartConfigured();
    }
    // Applies the configuration again, as when the live configuration changes.
    void ConfigureAgain() { ConfigureTree(quests.Clone().AsDictionary()); }
    void Pass(double hours) {
        StepSeconds(hours * 3600);
        Check();
    }
    // All rewards at a path in the calendar's configuration, such as "biscuitBingo-1.data.gifts[2]".
    Norvex::RewardModels RewardsAt(const std::string &path) const {
        const Value part = gs::data::Data::Get<Value>(quests, path);
        EXPECT_FALSE(part.IsNull()) << "The calendar has no " << path;
        return Norvex::RewardsIn(part);
    }
    std::string PromisedAt(const std::string &path) const { return rewards.Promised(RewardsAt(path)); }
    void SetStats(const std::string &name, int32_t value) { gs::data::Data::Set(State(), "stats." + name, value); }

    Norvex::TestRewards rewards;
    // The configurations of the calendar's entries, by their names.
    Value quests;
};

}
