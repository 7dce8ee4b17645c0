/*
 * Checks how a player is put into a group of a local experiment and when analytics hear of it. The
 * first question draws the group and stores it under "localExperiments". An ABGroupEvent follows
 * once in each run, however often the group is asked for. Listen collects these events in `told`.
 */
#include "Game/Player/Avatars/AvatarStorages.h"
#include "Game/Player/Experiments/ExperimentCohortStorage.h"
#include "Game/Player/PlayerFixture.h"

#include "Engine/Analytics/StandardEvents.h"
#include "Game/Events/TrackedEvents.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;
using testing::IsEmpty;

struct ExperimentCohortTest : PlayerTest {
    void Listen() {
        Services::Event()->AddEventHandler<Norvex::ABGroupEvent>(
            [this](const Norvex::ABGroupEvent &event) { told.push_back(event.TestID + " " + event.GroupID); });
    }
    ExperimentCohortStorage &Cohort() { return *Player().GetModule<ExperimentCohortStorage>(); }

    std::vector<std::string> told;
};

TEST_F(ExperimentCohortTest, ANewPlayerIsDrawnOnceAndToldOfOnceInEachRun) {
    Listen();
    Services::Event()->Dispatch<ExperimentCohortSendTrackingEvent>();
    EXPECT_THAT(told, IsEmpty()) << "Nobody has asked yet";
    EXPECT_FALSE(Cohort().ExperimentActive());
    EXPECT_FALSE(Cohort().ExperimentActive());
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("om_ftue_test holdout"));

    // Puts the player into the other group by hand, so the next run must go by the stored value
    // and not draw again.
    State()["localExperiments"].AsDictionary().Set("OM_FTUE", int32_t(2));
    Player().ApplyChanges();
    Restart();
    // The restart has dropped the former handler. Otherwise each event would be noted twice.
    Listen();
    for (int trigger = 0; trigger < 2; ++trigger)
        Services::Event()->Dispatch<ExperimentCohortSendTrackingEvent>();
    EXPECT_THAT(told, ElementsAre("om_ftue_test test"));
    EXPECT_TRUE(Cohort().ExperimentActive());
}

TEST_F(ExperimentCohortTest, PlayersPastTheFirstLevelNeverJoin) {
    Listen();
    Player().SetUnlockedLevel(5);
    EXPECT_FALSE(Cohort().ExperimentActive());
    EXPECT_THAT(told, IsEmpty());
    // Not even a group is stored, so asking leaves no trace in the state.
    EXPECT_FALSE(State().Has("localExperiments"));
}

TEST_F(ExperimentCohortTest, OneOfSeveralGroupsIsChosenForGood) {
    Listen();
    const auto storage = std::make_shared<ExperimentMultiCohortStorage>(
        "sizes", "sizes_test", std::vector<CohortDefinition>{{"a", 0, 0.5f}, {"b", 0.5f, 2}},
        Player().GetModule<LocalExperimentsStorage>());
    Player().AttachModule(storage);
    // The draw may go either way, so the first answer sets what the ten later ones must repeat.
    const bool isFirst = storage->IsGroupActive("a");
    for (int question = 0; question < 5; ++question) {
        EXPECT_EQ(storage->IsGroupActive("a"), isFirst);
        EXPECT_EQ(storage->IsGroupActive("b"), !isFirst);
    }
    EXPECT_THAT(told, ElementsAre(isFirst ? "sizes_test a" : "sizes_test b"));
}

}
}
