/*
 * Runs PexlarTavroManager against a test backend, in some tests together with a running game, and
 * checks both the results and the requests that were sent. The manager's operations return futures
 * that are completed while frames are stepped, so the tests read them through Await. To reach the
 * game, a modification is created with its action, moved through its states and pushed, or it is
 * allowed for a device group by a marking. Failures come back as PexlarError values, and most
 * tests provoke them with faults added to the backend.
 */
#include "CommonSdk/LoggedLines.h"
#include "GameServices/ClientFixture.h"

#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/data/Data.h"
#include "Hostside/Web/SharedSecret.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"

namespace LevelEditor {
namespace {

using EnvironmentType = PexlarTavroManager::EnvironmentType;
using ErrorType = PexlarError::ErrorType;
using StandIns::Fault;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

// The workbench's manager, the administration service, and a running game.
class ManagerTest : public GSClientTest {
protected:
    ManagerTest() {
        // Short times keep the tests that wait for polls within the frames that Await allows.
        const TavroTimings impatient{.timeBetweenConfigPollRequests = 2, .waitTimeForFingerprintAfterConfigUpdate = 1};
        // The order matters: the polling test changes the timings of entry 0 and means Production.
        for (const EnvironmentType environment : {EnvironmentType::Production, EnvironmentType::Staging})
            main->tavroEnvironments.push_back(
                {.environmentType = environment, .baseTavroResourceURL = "{server}/console", .timings = impatient});
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
        manager = PexlarTavroManager::For(EnvironmentType::Production);
    }

    // Steps frames until the future is done. The limit of 1200 frames of 100 ms each, or 120
    // seconds of stepped time, ends the loop for a future that never completes.
    template <typename T>
    T Await(const FuturePtr<T> &future) {
        for (int frames = 0; !future->IsDone() && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        return future->Get(0);
    }
    // Waits for the callback, which may come at once or some frames later. The optional tells "no
    // answer yet" from the answer false, and value() throws if no answer came at all.
    bool Initialize(const std::vector<EnvironmentType> &environments) {
        std::optional<bool> outcome;
        PexlarTavroManager::InitializeService(environments, [&](bool isReady) { outcome = isReady; });
        for (int frames = 0; !outcome && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        return outcome.value();
    }
    // Results carry a text or an object in their data. The fixed answer for an object makes a
    // failed comparison readable.
    static std::string TextOf(const PexlarError &result) {
        return result.data.IsText() ? std::string(result.data.AsText()) : "(no text)";
    }
    // Returns the resource as it was written, which has the id that the service gave it. It is
    // const, so a test that wants to change it makes a copy first.
    template <typename Resource>
    std::shared_ptr<const Resource> Create(const std::shared_ptr<Resource> &resource) {
        const PexlarError result = Await(manager->DoResourceOp(ResourceOp::Create, resource));
        EXPECT_TRUE(result.NoError()) << result.ErrorMessage();
        return std::dynamic_pointer_cast<const Resource>(result.data.Unbox<WrittenResource>()->resource);
    }
    // Creates a modification that sets the number of islands, and moves it through these states.
    void Release(std::string_view name, int32_t islands, int64_t priority, std::initializer_list<const char *> states) {
        const Dictionary inputs{{"deltas", List{List{"game.maxEpisodes", islands}}}};
        const auto action = Create(TavroAction::Create("tarrowby", name, "configChange",
                                                       Tavro::Template::Create("raw-config-change", inputs), {}));
        const auto draft = TavroModification::Create("tarrowby", name, "Setup");
        // The modification refers to its action by id, so the action has to be created before it.
        draft->Actions = std::vector<std::string>{*action->Id};
        draft->Priority = priority;
        // A copy that can be changed, with the id that the state updates need.
        const auto made = std::make_shared<TavroModification>(*Create(draft));
        // The states are passed in order, one awaited update after the other. An empty list leaves
        // the modification in Setup.
        for (const char *state : states)
            EXPECT_TRUE(Await(manager->UpdateResourceState(made, state)).NoError());
    }
    // Reads the setting from the running game, not from the manager, so it shows what has really
    // arrived. It is 0 if the setting is missing.
    int32_t Islands() {
        return gs::data::Data::Opt<int32_t>(Service<gs::configuration::Configuration>().Data(), "game.maxEpisodes", 0);
    }

    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    std::shared_ptr<PexlarTavroManager> manager;
};

TEST_F(ManagerTest, AMarkingReachesTheRunningGame) {
    // The game starts with 8, a number that none of the modifications sets, so a change can be
    // told from the start value.
    backend.Steer<StandIns::LiveConfiguration>()->Change("game.maxEpisodes", 8);
    ASSERT_TRUE(Start());
    // A and B become live with the push. C stays in QA and D in Setup, so these two can reach a
    // device only by way of a marking.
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
    // C may be allowed for the group, but D is still in Setup and is left out with a message.
    marking.activateMods = {TavroItemInfo("C"), TavroItemInfo("D")};
    std::vector<std::string> progress;
    const auto update = [&] {
        const PexlarError result = Await(manager->UpdateDeviceGroupMarkings(
            marking, "it's mine", false, [&](const std::string &line) { progress.push_back(line); }));
        EXPECT_TRUE(result.NoError()) << result.ErrorMessage();
        return Islands();
    };
    // A sets 9 with priority 10, B sets 10 with priority 20 and C sets 7 with priority 5. All
    // three apply to the device, and B wins.
    EXPECT_EQ(update(), 10);
    EXPECT_THAT(progress, Contains("Mod (D) in invalid state (Setup); Skipping"));
    EXPECT_THAT(progress, Contains("Config fingerprint updated"));
    EXPECT_THAT(manager->deviceGroupUpdateArtifacts().modsAllowed, testing::ElementsAre("C"));

    // A modification that the device doesn't get leaves the device's configuration fingerprint unchanged.
    const auto draft = TavroModification::Create("tarrowby", "E", "Setup");
    draft->Cohorts = std::vector<std::string>{"nobody"};
    EXPECT_TRUE(
        Await(manager->UpdateResourceState(std::make_shared<TavroModification>(*Create(draft)), "QA")).NoError());
    marking.activateMods.emplace_back("E");
    // With the cohort check, E isn't forced on the device, which isn't in the cohort "nobody". So
    // E is listed as missing from the fingerprint and not as allowed.
    marking.activateMods.back().doCohortCheck = true;
    EXPECT_EQ(update(), 10);
    EXPECT_EQ(progress.back(), "Config fingerprint is the same as before");
    EXPECT_THAT(manager->deviceGroupUpdateArtifacts().modsAllowed, testing::ElementsAre("C"));
    EXPECT_THAT(manager->deviceGroupUpdateArtifacts().modsNotInFingerprint, testing::ElementsAre("E"));
    // Blocking the others takes A and B away from the device. C is the only one left, so the game
    // gets its 7.
    marking.modsBlockAll = true;
    EXPECT_EQ(update(), 7);
    // The same update may be sent again, since it was incomplete: D was left out.
    EXPECT_EQ(update(), 7);
}

TEST_F(ManagerTest, ALookupThatFailsInPartIsAFailure) {
    Release("A", 9, 10, {});
    // Release made an action and a modification of the same name, and the lookup finds both.
    EXPECT_EQ(Await(manager->FindAllResources({"A"})).data.Unbox<ResourcesByKind>()->size(), 2u);
    // Only the request for tests fails. What the other requests found must not be passed off as
    // the complete answer.
    backend.AddFault("GET /administration/production/abtests", StandIns::Fault::Status(500));
    EXPECT_FALSE(Await(manager->FindAllResources({"A"})).NoError());
    // A service that doesn't answer is a failure too, but this one also logs an error, which the
    // test takes below.
    backend.AddFault("GET /administration/production/abtests", StandIns::Fault::Silent());
    EXPECT_FALSE(Await(manager->FindAllResources({"A"})).NoError());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("The operation timed out")));
    const auto staging = PexlarTavroManager::For(EnvironmentType::Staging);
    // Staging has its own resources, so nothing made in Production is found there, and an empty
    // result is no failure.
    EXPECT_TRUE(Await(staging->FindAllResources({"A"})).data.Unbox<ResourcesByKind>()->empty());
}

TEST_F(ManagerTest, EachToolWorksInItsOwnEnvironment) {
    Kelvane::CommonSdk::LoggedLines logged;
    // The most detailed level, so that the check of the logged lines at the end covers as much as
    // possible.
    Kelvane::CommonSdk::LoggerManager::Instance().SetDefaultLogLevel(Kelvane::CommonSdk::LogLevel::Trace, "test");
    EXPECT_TRUE(Initialize({EnvironmentType::Production, EnvironmentType::Staging}));
    EXPECT_TRUE(Initialize({EnvironmentType::Staging}));
    // Staging was asked to initialize twice but sent its request once: an environment that is
    // ready isn't asked again.
    EXPECT_THAT(backend.Requests("apiKeys/me"), SizeIs(2));

    const auto mod = TavroModification::Create("tarrowby", "Only here", "Setup");
    EXPECT_TRUE(
        Await(PexlarTavroManager::For(EnvironmentType::Staging)->DoResourceOp(ResourceOp::Create, mod)).NoError());
    // Fetches the current manager anew in each call, so the lookup follows a change of the
    // environment.
    const auto found = [&] {
        const auto &current = PexlarTavroManager::Instance();
        return Await(current->GetResources<TavroModification>("name = 'Only here'")).data.Unbox<ResourceMap>()->size();
    };
    EXPECT_EQ(found(), 0u);
    PexlarTavroManager::SetCurrentEnvironment(EnvironmentType::Staging);
    EXPECT_EQ(found(), 1u);

    mod->Id = "m1";
    // The URL is built from the id without asking the service, so an id set by hand will do. The
    // {server} part of the configured address is replaced by the backend's address.
    EXPECT_EQ(manager->GetResourceURL(mod.get()), backend.Address() + "/console/adjustments/mods/m1");
    // A trigger has no page in the console, which gives an empty text and no error.
    EXPECT_EQ(manager->GetResourceURL(std::make_shared<TavroTrigger>().get()), "");
    // The administration key must not appear in a log line, not even at the trace level.
    EXPECT_THAT(logged.Take(), testing::Each(testing::Not(HasSubstr(AdministrationKey::Current()))));
}

TEST_F(ManagerTest, WithoutAKeyThatWorksNothingIsWritten) {
    // Copied before the settings are replaced, since the entries below reuse its valid parts.
    const auto good = *PexlarTavroManager::GetEndpointInfo(EnvironmentType::Production);
    // An empty list makes nothing ready, so the answer is false.
    EXPECT_FALSE(Initialize({}));
    // Production gets a user that the service doesn't know, and Staging gets an address that can't
    // be used. Each environment fails in its own way.
    PexlarTavroManager::SetEndpointInfo(EnvironmentType::Production, {{good.gameId, good.environmentURL, "guessed"}});
    PexlarTavroManager::SetEndpointInfo(EnvironmentType::Staging, {{good.gameId, "no address", good.tavroUserId}});
    EXPECT_FALSE(Initialize({EnvironmentType::Production, EnvironmentType::Staging}));

    const auto mod = TavroModification::Create("tarrowby", "a", "Setup");
    // The current manager and those of both environments refuse in the same way, before any
    // request to write is sent.
    for (const auto &each :
         {PexlarTavroManager::Instance(), manager, PexlarTavroManager::For(EnvironmentType::Staging)}) {
        const PexlarError result = Await(each->DoResourceOp(ResourceOp::Create, mod));
        EXPECT_EQ(result.errorType, ErrorType::Uninitialized);
        EXPECT_EQ(TextOf(result), "Tavro Service not initialized");
    }
    EXPECT_THAT(backend.Requests("POST /administration"), IsEmpty());
    // Drops the errors logged by the attempts above, which are expected here.
    TakeErrors();

    // With the right server again, the manager prepares the environment without a call of Initialize.
    PexlarTavroManager::SetEndpointInfo(EnvironmentType::Production, std::nullopt);
    EXPECT_TRUE(Await(manager->DoResourceOp(ResourceOp::Create, mod)).NoError());
}

TEST_F(ManagerTest, WhoeverDoesNotAnswerIsAskedOnlyOnce) {
    // The fault stays for all further requests, so a second attempt would be counted below.
    backend.AddFault("/administration/production", Fault::Silent(), StandIns::Backend::Always);
    EXPECT_EQ(Await(manager->GetDeviceGroup("Mine")).errorType, ErrorType::TransportException);
    EXPECT_THAT(backend.Requests("/administration/production"), SizeIs(1));
    EXPECT_THAT(TakeErrors(), SizeIs(1));
}

TEST_F(ManagerTest, ResourcesWithTheSameNameHideNoOthers) {
    // Four resources match two names. A lookup that stopped after as many results as names could
    // return "a" twice and miss "b". In the map, those with the same name share one entry.
    for (const char *name : {"a", "a", "a", "b"})
        Create(TavroModification::Create("tarrowby", name, "Setup"));
    const PexlarError found = Await(manager->FindResources<TavroModification>({"a", "b"}));
    EXPECT_EQ(found.data.Unbox<ResourceMap>()->size(), 2u);
}

TEST_F(ManagerTest, ResourcesAreFoundChangedAndDeleted) {
    const auto a = std::make_shared<TavroModification>(*Create(TavroModification::Create("tarrowby", "a", "Setup")));
    const auto b = std::make_shared<TavroModification>(*Create(TavroModification::Create("tarrowby", "b", "Setup")));
    Create(TavroABTest::Create("tarrowby", "b", "Setup"));
    // 151 names are too many for one request, so they are sent in two. The wanted name comes last
    // and is found only if the second request is made and its results are added.
    std::vector<std::string> names(151, "x");
    names.back() = "b";
    const PexlarError found = Await(manager->FindResources<TavroModification>(names));
    EXPECT_TRUE(found.data.Unbox<ResourceMap>()->Find("b"));
    EXPECT_THAT(backend.Requests("GET /administration/production/modifications"), SizeIs(2));
    // Leaving out "a" leaves a modification and a test that are both named "b". With names as keys
    // one would replace the other, so the ids are used.
    const LookupOptions options{.blacklist = {*a->Id}, .useIdAsKey = true};
    const PexlarError some = Await(manager->GetAllResources("name <> ''", TavroResourceTypeFlags::Containers, options));
    EXPECT_EQ(some.data.Unbox<ResourceMap>()->size(), 2u);
    EXPECT_TRUE(some.data.Unbox<ResourceMap>()->Find<TavroModification>(*b->Id));

    b->Description = "changed";
    const PexlarError patched = Await(manager->DoResourceOp(ResourceOp::Patch, b));
    EXPECT_EQ(patched.data.Unbox<WrittenResource>()->resource->Description, "changed");
    EXPECT_TRUE(Await(manager->DeleteResource(a)).NoError());
    // The resource is already gone. The failure text starts with its name, so that the user can
    // tell which one it was.
    EXPECT_THAT(TextOf(Await(manager->DeleteResource(a))), StartsWith("a: "));
    // The connection is lost, which counts as a transport error and is logged once, unlike a
    // refusal by the service.
    backend.AddFault("POST /administration", Fault::Lost());
    const PexlarError lost = Await(manager->DoResourceOp(ResourceOp::Create, a));
    EXPECT_EQ(lost.errorType, ErrorType::TransportException);
    EXPECT_THAT(TextOf(lost), StartsWith("a: "));
    EXPECT_THAT(TakeErrors(), SizeIs(1));

    const auto nameless = std::make_shared<TavroAction>();
    // The calls are made while this table is built, and the loop below only waits for their
    // results. These range from an operation outside the enumeration and resources of the wrong
    // type to a state that can't be entered and queries that are empty or malformed.
    const std::pair<ResultFuture, const char *> refusals[]{
        {manager->DoResourceOp(ResourceOp(3), b), "Invalid resource operation"},
        {manager->DoResourceOp(ResourceOp::Create, nameless), "_DoResourceOp: Invalid resource"},
        {manager->DoResourceOp(ResourceOp::Create, std::make_shared<TavroCohort>()),
         "CreateResource: Invalid resource type"},
        {manager->DeleteResource(std::make_shared<TavroCohort>()), "Deletion failed: Invalid resource type"},
        {manager->UpdateResourceState(nameless, "QA"),
         "UpdateResourceState: Invalid resource type; must be TavroModification or TavroABTest"},
        {manager->UpdateResourceState(b, "Released"), "UpdateResourceState: Failed to update Mod "},
        {manager->GetAllResources("", TavroResourceTypeFlags::All),
         "GetAnyResource: Invalid query or resource type flags"},
        {manager->GetResources<TavroAction>("nonsense"),
         "GetResources: _GetResources: Invalid request or server error"},
    };
    for (const auto &[future, message] : refusals)
        EXPECT_THAT(TextOf(Await(future)), StartsWith(message));
}

TEST_F(ManagerTest, ADeviceGroupIsMadeOnceAndOnlyThenChanged) {
    // The quote in the identifier and the one in the group's name have to survive being put into
    // queries.
    const PexlarTavroManager::DeviceIdentifier phone{"o'1"}, tablet{"p2", TavroDeviceGroup::IdentifierType::PlayerId};
    const auto group = [](const PexlarError &result) {
        EXPECT_TRUE(result.NoError()) << TextOf(result);
        return result.data.UnboxShared<TavroDeviceGroup>();
    };
    // A group that doesn't exist is a success with a null pointer, which differs from a lookup
    // that failed.
    EXPECT_FALSE(group(Await(manager->GetDeviceGroup("Mo's"))));
    EXPECT_THAT(TextOf(Await(manager->GetAPIDeviceGroups())), StartsWith("(GetAPIDeviceGroups) "));
    // No group is made if the service can't say whether there is one.
    backend.AddFault("GET /administration/production/deviceGroups", Fault::Status(500));
    EXPECT_FALSE(Await(manager->CreateDeviceGroup("Mo's", phone)).NoError());
    EXPECT_THAT(backend.Requests("POST /administration/production/deviceGroups"), IsEmpty());

    EXPECT_EQ(group(Await(manager->CreateDeviceGroup("Mo's", phone)))->Description, "Pexlar created");
    // The group exists now, so the second device is added to it by a change instead of a new
    // group.
    EXPECT_EQ(group(Await(manager->CreateDeviceGroup("Mo's", tablet)))->GetTotalIdentifierCount(), 2);
    // The phone is already in the group. Nothing is written, which is why there is just one PATCH
    // for the three calls.
    EXPECT_EQ(group(Await(manager->CreateDeviceGroup("Mo's", phone)))->GetTotalIdentifierCount(), 2);
    EXPECT_THAT(backend.Requests("PATCH"), SizeIs(1));
    EXPECT_EQ(group(Await(manager->GetDeviceGroup(phone)))->Name, "Mo's");
    // An identifier can belong to one group only, so the service refuses the second group.
    EXPECT_EQ(TextOf(Await(manager->CreateDeviceGroup("Other", phone))),
              "(CreateDeviceGroup) Device group create failed; ensure identifier not used in another device group");
    using Groups = std::vector<std::shared_ptr<TavroDeviceGroup>>;
    EXPECT_THAT(*Await(manager->GetAPIDeviceGroups()).data.Unbox<Groups>(), SizeIs(1));

    EXPECT_EQ(group(Await(manager->RemoveIdentifierFromDeviceGroup("Mo's", phone)))->GetTotalIdentifierCount(), 1);
    // Removing an identifier that isn't there is reported, not ignored.
    EXPECT_EQ(TextOf(Await(manager->RemoveIdentifierFromDeviceGroup("Mo's", phone))),
              "(RemoveIdentifier) Ostrel: o'1 not found in device group Mo's");
    EXPECT_EQ(Await(manager->CreateDeviceGroup("", phone)).errorType, ErrorType::InvalidFilename);
    EXPECT_EQ(TextOf(Await(manager->CreateDeviceGroup("a", PexlarTavroManager::DeviceIdentifier()))),
              "Invalid OSTREL; Create using Tools/Tavro Settings/OSTREL");
}

TEST_F(ManagerTest, AfterAFailureTheGroupIsAsItWas) {
    Release("A", 9, 10, {"QA", "QAApproved", "PendingRelease"});
    Release("C", 7, 5, {"QA"});
    EXPECT_TRUE(Await(manager->PushPendingChanges(nullptr)).NoError());
    EXPECT_TRUE(Await(manager->CreateDeviceGroup("Mine", {{"o1"}})).NoError());
    PexlarDeviceGroupMarking marking;
    // Takes the marking by reference, so each call sends it as the lines before have changed it.
    const auto apply = [&] { return TextOf(Await(manager->UpdateDeviceGroupMarkings(marking, "Mine", true))); };
    EXPECT_EQ(apply(), "Device group marking is not enabled");
    marking.enabled = marking.modsBlockAll = true;
    marking.activateMods = {PexlarDeviceGroupMarking::TavroItemInfo("C")};
    EXPECT_EQ(apply(), "Device markings Mine update completed");
    // The marking equals the one just applied in full, so nothing is sent.
    EXPECT_EQ(apply(), "Device group marking has no changes; skipping update");

    // The test S is still being set up, so an update leaves it out. After such an incomplete update, the next one is
    // never skipped as unchanged.
    const auto setup = TavroABTest::Create("tarrowby", "S", "Setup");
    // The entry for S names no variant, so the test needs a group with an empty name to match it.
    setup->Groups = Kelvane::CommonSdk::OrderedMap<TavroABTest::ABTestGroup>{{"", TavroABTest::ABTestGroup()}};
    Create(setup);
    const PexlarDeviceGroupMarking complete = marking;
    marking.activateAbTests = {PexlarDeviceGroupMarking::ABTestInfo("S")};
    // The incomplete marking is applied twice, then the complete one. The last equals the marking
    // applied at first, but it has to be sent, since other updates came between.
    for (const PexlarDeviceGroupMarking &next : {marking, marking, complete}) {
        marking = next;
        EXPECT_EQ(apply(), "Device markings Mine update completed");
    }

    marking.activateAbTests = {PexlarDeviceGroupMarking::ABTestInfo("T")};
    // The two spaces surround the empty name of the variant.
    EXPECT_EQ(apply(), "AB Test T not found or variant  not found");
    marking.activateAbTests.clear();
    marking.abTestsBlockAll = true;
    // The number of requests that pass before the fault. So the first lookup of modifications
    // fails in one round and the second lookup in the other.
    for (const int passing : {0, 1}) {
        backend.AddFault("GET /administration/production/modifications", Fault::Status(500), 1, passing);
        EXPECT_THAT(apply(), StartsWith("Tavro update failed; "));
    }
    backend.AddFault("PUT /administration/production/deviceGroups", Fault::Status(500));
    EXPECT_EQ(apply(), "Device markings Mine update failed");
    // After the failed write, the manager must not go on showing a group that was never stored.
    EXPECT_FALSE(manager->deviceGroupUpdateArtifacts().deviceGroup);
    // The backend still has the markings of the last update that succeeded.
    EXPECT_EQ(Await(manager->GetDeviceGroup("Mine")).data.UnboxShared<TavroDeviceGroup>()->NumMarked(), 2);
}

TEST_F(ManagerTest, PollingEndsWhenNothingChanges) {
    // With three attempts, the messages count down from 2 to 1, and then the failure is told.
    main->tavroEnvironments[0].timings.maxConfigPollRequests = 3;
    ASSERT_TRUE(Start());
    // Added after the start, which needs answers from these addresses.
    backend.AddFault("/gs/", Fault::Silent(), StandIns::Backend::Always);
    std::vector<std::string> lines;
    Await(manager->TriggerConfigFingerprintUpdate(
        gs::GS::GetAPI(), [&](const std::string &line) { lines.push_back(line); }, nullptr));
    EXPECT_THAT(lines, testing::ElementsAre("Validating...", "Polling fingerprint change; 2 attempts left",
                                            "Polling fingerprint change; 1 attempts left",
                                            "Config fingerprint update failed; Please verify fingerprint"));
}

TEST_F(ManagerTest, WhatIsUnderWayEndsWithTheProgram) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Initialize({EnvironmentType::Production}));
    backend.AddFault("/", Fault::Silent(), StandIns::Backend::Always);
    // Each callback holds one of these pointers. Through the weak ones, the test sees whether the
    // callbacks still exist.
    auto polling = std::make_shared<bool>(), marking = std::make_shared<bool>();
    const std::weak_ptr<bool> keptByPolling = polling, keptByMarking = marking;
    manager->TriggerConfigFingerprintUpdate(gs::GS::GetAPI(), [polling](const std::string &) {}, nullptr);
    PexlarDeviceGroupMarking marked;
    marked.enabled = true;
    manager->UpdateDeviceGroupMarkings(marked, "Mine", false, [marking](const std::string &) {});
    // Gives up the test's own references, so that from here on only the callbacks keep the objects
    // alive.
    polling = marking = nullptr;
    Step(2);
    // The backend is silent, so both operations must still be waiting. Otherwise, the checks at
    // the end would prove nothing.
    EXPECT_FALSE(keptByPolling.expired() || keptByMarking.expired());
    // The fixture's reference has to go first, or it would keep the manager alive beyond the
    // reset.
    manager = nullptr;
    ResetProcessState();
    EXPECT_TRUE(keptByPolling.expired());
    EXPECT_TRUE(keptByMarking.expired());
}

TEST_F(ManagerTest, AFingerprintTellsWhatADeviceHas) {
    Release("A", 9, 10, {"QA", "QAApproved", "PendingRelease"});
    EXPECT_TRUE(Await(manager->PushPendingChanges(nullptr)).NoError());
    ASSERT_TRUE(Start());
    // Only a poll after the start brings the configuration's fingerprint: the backend must know the device first.
    Await(PexlarTavroManager::DoConfigPoll(gs::GS::GetAPI()));
    Wait(1);
    const std::string fingerprint = gs::GS::GetAPI()->ConfigFingerprint().value_or("none");
    using Mode = PexlarTavroManager::GetFingerprintMode;
    // By default only the fingerprint is fetched. The next mode adds modification A, and the last
    // one also adds A's action, which makes two.
    for (const auto &[mode, count] :
         {std::pair(Mode::Default, 0u), {Mode::IncludeModsAndTests, 1u}, {Mode::IncludeAll, 2u}}) {
        const PexlarError result = Await(manager->GetFingerprint(fingerprint, mode));
        ASSERT_TRUE(result.data.Unbox<FingerprintContent>()->fingerprint) << fingerprint;
        EXPECT_EQ(result.data.Unbox<FingerprintContent>()->resources.size(), count);
    }
    const PexlarError unknown = Await(manager->GetFingerprint("unknown"));
    EXPECT_FALSE(unknown.NoError());
    // Even the failed result carries a content object, whose fingerprint is empty, so a caller can
    // unbox the data before looking at the error.
    EXPECT_FALSE(unknown.data.Unbox<FingerprintContent>()->fingerprint);
}

}
}
