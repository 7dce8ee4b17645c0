#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/configuration/HardcodedConfiguration.h"
#include "GameServices/configurationv2/HardcodedConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/quest/DefaultQuestManager.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/state/NullStateManager.h"
#include "GameServices/system/NullSystemServices.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/TestBackend.h"

#include <benchmark/benchmark.h>

namespace gs::quest {

namespace {

struct StateInMemory : state::NullStateManager {
    // The benchmark writes the wins straight into the tree, so the manager finds the current
    // counts here without any load or save.
    Dictionary UserState() const override { return tree; }
    void Update() override {}
    Dictionary tree{{"unlockedLevel", 105}, {"stats", Dictionary{{"beatenLevels", 0}, {"firstAttemptWins", 0}}}};
};
struct NoOperations : async::AsyncOpManager {
    // Starts nothing and never calls back, so no quest may depend on the end of an operation here.
    std::shared_ptr<async::AsyncOpHandler> AsyncOp(std::string_view, const Dictionary &, AsyncOpCallback) override {
        return nullptr;
    }
};

// Returns the live configuration with all quests of the game's calendar running at once.
Dictionary EveryQuest() {
    TestBackend backend("content/backend");
    std::vector<std::string> names;
    for (const StandIns::Calendar::Entry &entry : backend.Steer<StandIns::Calendar>()->AllEntries())
        if (entry.kind == StandIns::Calendar::Kind::Quest)
            names.push_back(entry.name);
    backend.Steer<StandIns::Calendar>()->Choose(names);
    // The backend ends with this function, so the caller gets a copy of the tree.
    return data::Data::Clone(backend.Steer<StandIns::LiveConfiguration>()->Tree());
}

// Checks the quests like the game's QuestStateController, but without its models.
void CheckAll(DefaultQuestManager &quests) {
    // An activated, rewarded or reset quest can change what the next RunChecks finds, so the loop
    // ends only after a pass without any of these.
    for (bool again = true; again;) {
        again = false;
        quests.RunChecks();
        // A refused activation returns false and asks for no further pass, so a quest that stays
        // available can't keep the loop running.
        for (const auto &[id, record] : quests.GetQuestStates(QuestState::Available))
            again |= quests.ActivateQuest(std::string(id));
        // Asks for another pass whatever GetReward does, so the loop relies on it to take the
        // quest out of Completed.
        for (const auto &[id, record] : quests.GetQuestStates(QuestState::Completed)) {
            quests.GetReward(std::string(id));
            again = true;
        }
        for (const auto &[id, record] : quests.GetQuestStates(QuestState::RewardsGranted))
            if (quests.GetTimeToExpiration(std::string(id)) < 0) {
                quests.ResetQuest(std::string(id));
                again = true;
            }
    }
}

void CheckingTheQuestsAfterAWin(benchmark::State &state) {
    ServersTime::Hear(DateTime::UtcNow());
    system::NullSystemServices system;
    configuration::HardcodedConfiguration config(EveryQuest());
    configurationv2::NullConfigurationV2 roots;
    StateInMemory player;
    expr::EngineParser parser;
    NoOperations operations;
    environment::DefaultEnvironment environment;
    environment.Init({{"version", 2}});
    // Declared after the services that it's made from, so it is destroyed before them.
    const auto quests =
        di::MakeService<DefaultQuestManager>(system, config, roots, player, parser, operations, environment);
    quests->OnStartup();
    // Activates what is available from the start, so that the first measured round has only its
    // win to handle.
    CheckAll(*quests);
    int32_t wins = 0;
    for (auto _ : state) {
        // The counts rise in each round (1, 2, 3 and so on), so no round checks an unchanged
        // player.
        data::Data::Set(player.tree, "stats.firstAttemptWins", ++wins);
        data::Data::Set(player.tree, "stats.beatenLevels", wins);
        CheckAll(*quests);
    }
    state.counters["quests"] = double(quests->GetQuestStates(QuestState::InProgress).Count());
}
BENCHMARK(CheckingTheQuestsAfterAWin)->Unit(benchmark::kMillisecond);

}

}
