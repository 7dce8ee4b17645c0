/*
 * Checks which experiment groups are reported to analytics and when an offline cohort is stored.
 * The fixture binds a TestClient, whose configuration and state the tests set, and collects the
 * group and cohort events in `told`. After a change of the configuration, a ConfigChangeEvent has
 * to be dispatched for the groups to be told again.
 */
#include "Engine/Analytics/ABGroupAnalytics.h"
#include "Engine/Analytics/StandardEvents.h"
#include "Engine/EngineFixture.h"
#include "Engine/TestClient.h"
#include "Game/Analytics/OfflineExperimentsConfig.h"
#include "Game/Events/TrackedEvents.h"
#include "GameServices/persist/NullPersistence.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

struct ExperimentReportsTest : EngineTest {
    ExperimentReportsTest() {
        services.BindInstance<gs::Client>(client);
        Services::Event()->AddEventHandler<ABGroupEvent>(
            [this](const ABGroupEvent &event) { told.push_back(event.TestID + " " + event.GroupID); });
        Services::Event()->AddEventHandler<ExperimentCohortSendTrackingEvent>([this] { told.push_back("cohorts"); });
    }

    // Must stay above the client, which is constructed with it: members are initialized in the
    // order of their declaration.
    gs::persist::NullPersistence persistence;
    const std::shared_ptr<TestClient> client = std::make_shared<TestClient>(persistence);
    std::vector<std::string> told;
};

TEST_F(ExperimentReportsTest, GroupsOfTheLiveConfigurationAreToldAtTheStartAndWithEachChange) {
    client->ChangeConfig(R"({"experiments": {
        "chests": [["test_id", "chests"], ["group_id", 3]],
        "half": [["test_id", "half"]],
        "odd": [["test_id"], "group_id", ["group_id", "b"]],
        "no list": 5,
        "hearts": [["note", "x"], ["group_id", "a"], ["test_id", "hearts"], ["group_id", "b"]]}})",
                         {"experiments"});
    const Owned<ConfigBootableObject> game(Type::Find("Tarrowby.GameABGroupAnalytics")->New<ConfigBootableObject>());
    game->Initialize();
    // "half" has no group and "odd" no test, so both are left out. Of the two groups of "hearts"
    // the later one, "b", counts.
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("chests 3", "hearts b", "cohorts"));

    client->ChangeConfig("{}", {"experiments"});
    Services::Event()->Dispatch<ConfigChangeEvent>();
    // Even without any experiments the cohorts event is sent again.
    EXPECT_THAT(told, ElementsAre("cohorts"));
}

TEST_F(ExperimentReportsTest, SimpleGroupsGoByTheirNames) {
    const Owned<ABGroupAnalytics> groups = CreateAsset<ABGroupAnalytics>();
    groups->Initialize();
    client->ChangeConfig(R"({"abGroups": {"t1": "g2", "t2": 5}})", {"abGroups"});
    Services::Event()->Dispatch<ConfigChangeEvent>();
    // A group that isn't text is still told, with an empty GroupID.
    EXPECT_THAT(told, ElementsAre("t1 g2", "t2 "));
}

// Cohorts are only given in the first session. Without a player's model, as here, "sessionCount" leaves out the current
// session: 0 is the first one, 1 the second.
TEST_F(ExperimentReportsTest, TheFirstStartGivesACohortAndTheSecondLeavesIt) {
    OfflineExperimentsConfig().FromObject(Dictionary{{"chests", 1}});
    client->state.Set("sessions", Dictionary{{"sessionCount", 1}});
    // A new object on purpose: the cohort has to come from the client's state. As sessionCount is
    // 1 by now, this reading must not replace the stored 1.
    OfflineExperimentsConfig().FromObject(Dictionary{{"chests", 2}});
    EXPECT_EQ(Json::Stringify(client->state["localExperiments"]), R"({"chests":1})");
}

}
}
