#include "GameServices/ClientFixture.h"

#include "GameServices/Client.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/data/Data.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace LevelEditor {
namespace {

using EnvironmentType = PexlarTavroManager::EnvironmentType;
using testing::Contains;

// The workbench's manager, the administration service, and a running game.
class ManagerTest : public GSClientTest {
protected:
    ManagerTest() {
        const TavroTimings impatient{.timeBetweenConfigPollRequests = 2, .waitTimeForFingerprintAfterConfigUpdate = 1};
        for (const EnvironmentType environment : {EnvironmentType::Production, EnvironmentType::Staging})
            main->tavroEnvironments.push_back({.environmentType = environment, .timings = impatient});
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
        manager = PexlarTavroManager::For(EnvironmentType::Production);
    }

    PexlarError Await(const ResultFuture &future) {
        for (int frames = 0; !future->IsDone() && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        return future->Get(0);
    }
    template <typename Resource>
    std::shared_ptr<const Resource> Create(const std::shared_ptr<Resource> &resource) {
        const PexlarError result = Await(manager->DoResourceOp(ResourceOp::Create, resource));
        EXPECT_TRUE(result.NoError()) << result.ErrorMessage();
        return std::dynamic_pointer_cast<const Resource>(result.data.Unbox<WrittenResource>()->resource);
    }
    // A modification that sets the number of islands.
    void Release(std::string_view name, int32_t islands, int64_t priority, std::initializer_list<const char *> states) {
        const Dictionary inputs{{"deltas", List{List{"game.maxEpisodes", islands}}}};
        const auto action = Create(TavroAction::Create("tarrowby", name, "configChange",
                                                       Tavro::Template::Create("raw-config-change", inputs), {}));
        const auto draft = TavroModification::Create("tarrowby", name, "Setup");
        draft->Actions = std::vector<std::string>{*action->Id};
        draft->Priority = priority;
        const auto made = std::make_shared<TavroModification>(*Create(draft));
        for (const char *state : states)
            EXPECT_TRUE(Await(manager->UpdateResourceState(made, state)).NoError());
    }
    int32_t Islands() {
        return gs::data::Data::Opt<int32_t>(Service<gs::configuration::Configuration>().Data(), "game.maxEpisodes", 0);
    }

    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    std::shared_ptr<PexlarTavroManager> manager;
};

TEST_F(ManagerTest, AMarkingReachesTheRunningGame) {
    backend.Steer<StandIns::LiveConfiguration>()->Change("game.maxEpisodes", 8);
    ASSERT_TRUE(Start());
    Release("A", 9, 10, {"QA", "QAApproved", "PendingRelease"});
    Release("B", 10, 20, {"QA", "QAApproved", "PendingRelease"});
    Release("C", 7, 5, {"QA"});
    Release("D", 3, 0, {});
    EXPECT_TRUE(Await(manager->PushPendingChanges(Tavro::TavroPendingChanges::Roots())).NoError());

    const PexlarTavroManager::DeviceIdentifier device{"device-1", TavroDeviceGroup::IdentifierType::Device};
    EXPECT_TRUE(Await(manager->CreateDeviceGroup("it's mine", device)).NoError());
    PexlarDeviceGroupMarking marking;
    marking.enabled = true;
    using TavroItemInfo = PexlarDeviceGroupMarking::TavroItemInfo;
    marking.activateMods = {TavroItemInfo("C"), TavroItemInfo("D")};
    std::vector<std::string> progress;
    const auto update = [&] {
        const PexlarError result = Await(manager->UpdateDeviceGroupMarkings(
            marking, "it's mine", false, [&](const std::string &line) { progress.push_back(line); }));
        EXPECT_TRUE(result.NoError()) << result.ErrorMessage();
        return Islands();
    };
    EXPECT_EQ(update(), 10);
    EXPECT_THAT(progress, Contains("Mod (D) in invalid state (Setup); Skipping"));
    EXPECT_THAT(progress, Contains("Config fingerprint updated"));
    EXPECT_THAT(manager->deviceGroupUpdateArtifacts().modsAllowed, testing::ElementsAre("C"));
    marking.modsBlockAll = true;
    EXPECT_EQ(update(), 7);
    // What was skipped may be ready by now.
    EXPECT_EQ(update(), 7);
}

TEST_F(ManagerTest, ALookupThatFailsInPartIsAFailure) {
    Release("A", 9, 10, {});
    EXPECT_EQ(Await(manager->FindAllResources({"A"})).data.Unbox<ResourcesByKind>()->size(), 2u);
    backend.AddFault("GET /administration/production/abtests", StandIns::Fault::Status(500));
    EXPECT_FALSE(Await(manager->FindAllResources({"A"})).NoError());
    backend.AddFault("GET /administration/production/abtests", StandIns::Fault::Silent());
    EXPECT_FALSE(Await(manager->FindAllResources({"A"})).NoError());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("The operation timed out")));
    const auto staging = PexlarTavroManager::For(EnvironmentType::Staging);
    EXPECT_TRUE(Await(staging->FindAllResources({"A"})).data.Unbox<ResourcesByKind>()->empty());
}

}
}
