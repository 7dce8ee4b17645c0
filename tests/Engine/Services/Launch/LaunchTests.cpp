/*
 * Launches the app from JSON content in a test folder: ClientLaunchCoordinator installs the
 * backend and config services, then a RootProjectContext runs its direct installers, and the late
 * ones follow on request. Installers, bootables and the context's signals write to one global
 * trace, so a single list shows the order of everything. The AppInitialized blockade stays up
 * until the late part is done. Other tests look at the choice of platform and environment, the
 * backend's start values, and saved files from earlier runs.
 */
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/BootstrapInstaller.h"
#include "Engine/Services/Launch/ClientLaunchCoordinator.h"
#include "Engine/Services/Launch/GSBackendInstaller.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/State/FileStoreV3.h"
#include "Engine/TestClient.h"
#include "Engine/UI/Binding/ConnectionUpdater.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/util/PlatformUtils.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Web/ServerRoot.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Norvex {

namespace {

// All events so far, in order.
std::vector<std::string> trace;

struct Lamp : Component {
    static void Describe(TypeDescription<Lamp> type) { type.Base<Component>(); }
    // Shows when the template is instantiated. Launch also uses a Lamp merely to run a routine.
    void OnCreated() override { trace.push_back("lamp"); }
};
DESCRIBED_TYPE(Lamp, "Tests.Lamp")

struct LampInstaller : AssetTemplateInstaller<Lamp> {
    static void Describe(TypeDescription<LampInstaller> type) { type.Base<AssetTemplateInstaller<Lamp>>(); }
};
DESCRIBED_TYPE(LampInstaller, "Tests.LampInstaller")

struct TraceInstaller : AssetInstaller {
    static void Describe(TypeDescription<TraceInstaller> type) { type.Base<AssetInstaller>(); }
    void InstallBindings() override {
        // The asset's name decides: "broken" fails, any other name is traced.
        if (Name() == "broken")
            throw InvalidOperationError("no flour");
        trace.push_back(Name());
    }
};
DESCRIBED_TYPE(TraceInstaller, "Tests.TraceInstaller")

struct TraceBootable : AbstractBootableObject {
    static void Describe(TypeDescription<TraceBootable> type) { type.Base<AbstractBootableObject>(); }
    void Initialize() override { trace.push_back(Name()); }
};
DESCRIBED_TYPE(TraceBootable, "Tests.TraceBootable")

class LaunchTest : public ContentTest {
protected:
    LaunchTest() {
        // Sends saved files to the test's own folder. The trace is global, so it is cleared here
        // lest entries of an earlier test remain.
        Folders::SetRoot(data);
        trace.clear();
        // A name with "#" refers to an object in the same file. The address {server} is replaced
        // by that of the test server, and the "di" entries name the class to use for each
        // interface.
        Write("coordinator", R"({"type": "ClientLaunchCoordinator", "backendInstaller": "#backend",
            "configServiceInstaller": "#config",
            "#backend": {"type": "GSBackendInstaller", "platforms": ["#android"],
                         "baseConfigJson": "config0.json", "baseState": "state0.json", "currencies": ["jam", "tea"],
                         "buildEnvironments": {"production": ["#production"]}},
            "#android": {"type": "PlatformData", "store": "android", "platform": "android"},
            "#production": {"type": "EnvironmentData", "relevantPlatforms": ["android"], "version": 2,
                "gameId": "game", "http": {"url": "{server}/gs/"},
                "storeDomains": {"former": "old.example", "current": "127.0.0.1"}, "di": [
                    {"gsInterface": "gs.store.Store", "gsClass": "Norvex.State.FileStoreV3"},
                    {"gsInterface": "gs.persist.Persistence", "gsClass": "Norvex.State.StorePersistenceV3"},
                    {"gsInterface": "gs.currency.Wallet", "gsClass": "gs.currency.StateWallet"},
                    {"gsInterface": "gs.crm.CustomerRelationshipManager",
                     "gsClass": "gs.crm.NullCustomerRelationshipManager"},
                    {"gsInterface": "gs.log.LogManager", "gsClass": "gs.log.NullLogManager"},
                    {"gsInterface": "gs.log.LogManager", "gsClass": "gs.log.TraceLogManager"}]},
            "#config": {"type": "ConfigServiceInstaller", "bindServiceNonLazy": true,
                        "config": {"BaseConfig": "base.json"}}})");
        Write("base", "{}");
        Write("config0", "{}");
        Write("state0", R"({"wallet": {"jam": {"soft": 3}}})");
        for (const std::string name : {"start", "one", "two", "broken"})
            Write(name, R"({"type": "TraceInstaller"})");
        // With instantiateWhenServiceRequested off, the lamp is created while its installer runs,
        // so "lamp" appears in the trace without anyone resolving it.
        Write("lamp", R"({"type": "LampInstaller", "weakTemplate": "lamp-model",
            "instantiateWhenServiceRequested": false, "parentToRootProjectContext": true})");
        Write("lamp-model", R"({"type": "Template", "object": {"components": {"Lamp": {}}}})");
        // The null between the two bootables must be logged and passed over, not end the start.
        Write("boot", R"({"type": "BootstrapInstaller", "bootables": ["#first", null, "#second"],
            "#first": {"type": "TraceBootable", "name": "first"},
            "#second": {"type": "TraceBootable", "name": "second"}})");
    }
    ~LaunchTest() override {
        // The backend is shut down first, while the folder with its files still exists.
        gs::GS::Reset();
        RemoveTestFolder(data);
    }

    // Launches the app in the same way as the splash screen.
    void Launch(const std::string &context) {
        SceneObject *host = SceneObject::New("Splash");
        // These handlers are added at each launch. A test that launches again calls
        // RootProjectContext::Reset in between, which drops the old ones; otherwise each signal
        // would be traced twice.
        RootProjectContext::OnBuiltInServicesResolved().Add([] { trace.push_back("built in"); });
        RootProjectContext::OnAssetInstallerLoadProgress().Add(
            [](float progress) { trace.push_back(ToText(progress)); });
        RootProjectContext::OnAppInitialized().Add([] { trace.push_back("initialised"); });
        RootProjectContext::OnLaunchFailed().Add([] { trace.push_back("failed"); });
        const Routine install = ContentLoader::Current().Load<ClientLaunchCoordinator>("coordinator")->Install();
        // Install is a routine and needs a component to run on; the Lamp serves for that.
        host->AddComponent<Lamp>()->StartRoutine(install);
        // Adding the Lamp has just traced "lamp", which isn't part of the launch.
        trace.clear();
        EXPECT_FALSE(install.IsOver());
        Step(2);
        ASSERT_TRUE(install.IsOver());
        // The context is written and loaded only after the coordinator is done, so its installers
        // find the backend already bound.
        Write("context", R"({"type": "Template", "object": {"components": {"RootProjectContext": )" + context + "}}}");
        Instantiate(ContentLoader::Current().Load<RootProjectContext>("context"));
    }
    void LoadLateInstallers() {
        RootProjectContext &context = *RootProjectContext::Instance();
        context.StartRoutine(context.InitializeWeakReferencedServices());
    }
    bool IsHeldBack() { return Services::Blockade()->IsBlocked(BlockadeType::AppInitialized); }

private:
    const std::filesystem::path data = TestFolder();
};

}

TEST_F(LaunchTest, InstallsInOrderAndHoldsBackTheAppUntilAllIsThere) {
    Launch(R"({"assetInstallers": ["start"], "weakAssetInstallers": ["one", "two", "boot"],
               "weakTemplateInstallers": ["lamp"]})");
    EXPECT_THAT(trace, ElementsAre("start", "built in"));
    LoadLateInstallers();
    // A second request while the first is running must not install anything twice.
    LoadLateInstallers();
    EXPECT_TRUE(IsHeldBack());
    Step(20);
    // Four late installers make steps of 0.25, each reported once its installer is done. The one
    // for "boot" traces nothing of its own: its bootables are initialised at the end, after
    // "initialised". The template installer comes after the asset installers.
    EXPECT_THAT(trace, ElementsAre("start", "built in", "one", "0.25", "two", "0.5", "0.75", "lamp", "1", "initialised",
                                   "first", "second"));
    EXPECT_FALSE(IsHeldBack());
    EXPECT_EQ(Services::Container().Resolve<Lamp>()->GetTransform()->Parent(),
              RootProjectContext::Instance()->GetTransform());

    LoadLateInstallers();
    RootProjectContext::OnAppInitialized().Add([] { trace.push_back("later"); });
    Step(5);
    // The 12 entries from above plus "later". Asking for the late installers again adds nothing,
    // and a handler added after the start is still called.
    EXPECT_EQ(trace.size(), 13u);
    EXPECT_EQ(trace.back(), "later");
    EXPECT_THAT(TakeErrors(), ElementsAre("BootstrapInstaller has a null bootable."));
}

TEST_F(LaunchTest, WhatCannotBeInstalledEndsTheLaunchWithAnError) {
    // The template named here doesn't exist, so loading the installer itself is what fails.
    Write("dark", R"({"type": "LampInstaller", "weakTemplate": "missing"})");
    struct Case {
        std::string context;
        std::string error;
    };
    // The failures strike at different points: while a direct installer runs, while a late one is
    // loaded, while a late one runs after a good one, and while a template installer is loaded.
    for (const Case &next : {Case{R"({"assetInstallers": ["broken"]})", "no flour"},
                             Case{R"({"weakAssetInstallers": ["missing", "one"]})", "missing could not be loaded"},
                             Case{R"({"weakAssetInstallers": ["one", "broken"]})", "no flour"},
                             Case{R"({"weakTemplateInstallers": ["dark"]})", "dark could not be loaded"}}) {
        SCOPED_TRACE(next.context);
        Launch(next.context);
        LoadLateInstallers();
        Step(20);
        // One failure is announced once, and the blockade stays up, so the app never counts as
        // initialised.
        EXPECT_EQ(std::ranges::count(trace, "failed"), 1);
        EXPECT_EQ(std::ranges::count(trace, "initialised"), 0);
        EXPECT_TRUE(IsHeldBack());
        EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr(next.error)));

        // Makes room for the next round. The next Launch writes a different context under the same
        // name, so the loaded one has to be unloaded or it would be used again.
        DestroyImmediate(RootProjectContext::Instance()->Host());
        ContentLoader::Current().Unload("context");
        RootProjectContext::Reset();
    }
}

TEST_F(LaunchTest, StartsAgainAfterAResetWithTheSavedState) {
    Launch("{}");
    // Without late installers the launch completes by itself, with no call to LoadLateInstallers.
    EXPECT_THAT(trace, ElementsAre("built in", "initialised"));
    EXPECT_FALSE(IsHeldBack());
    Services::Client()->State().Set("coins", 5);
    // Lets the client process the change, so that the state reaches the store before the reset.
    Services::Client()->Update();

    DestroyImmediate(RootProjectContext::Instance()->Host());
    RootProjectContext::Reset();
    EXPECT_EQ(RootProjectContext::Instance(), nullptr);
    // The old client is gone from the container, so the 5 found after the second launch can only
    // come from the saved state.
    EXPECT_FALSE(Services::Container().HasService<gs::Client>());
    Launch("{}");
    EXPECT_THAT(trace, ElementsAre("built in", "initialised"));
    EXPECT_EQ(Convert<int>(*Services::Client()->State().Find("coins")), 5);
}

TEST_F(LaunchTest, TheBackendStartsWithTheEntriesForThisBuild) {
    Write("base", R"({"a": 1, "b": {"x": 1}})");
    Write("overlay", R"({"b": {"y": 2}})");
    const auto installer = Load<GSBackendInstaller>("backend", R"({"type": "GSBackendInstaller",
        "baseConfigJson": "base.json", "configOverlay": "overlay.json", "platforms": ["#ios", "#amazon", "#android"],
        "buildEnvironments": {"production": ["#apple", "#google"]},
        "#ios": {"type": "PlatformData", "store": "ios", "platform": "ios"},
        "#amazon": {"type": "PlatformData", "store": "amazon", "platform": "android"},
        "#android": {"type": "PlatformData", "store": "android", "platform": "android", "appId": "third"},
        "#apple": {"type": "EnvironmentData", "relevantPlatforms": ["ios"]},
        "#google": {"type": "EnvironmentData", "relevantPlatforms": ["web", "android"], "gameId": "second"}})");
    installer->InstallBindings();
    Services &services = Services::Container();
    // The entry must match in both store and platform: "#ios" fits neither and "#amazon" just the
    // platform, so "#android" is taken. The environment is then chosen by platform, which leaves
    // "#google".
    EXPECT_EQ(services.Resolve<PlatformData>()->appId, "third");
    EXPECT_EQ(services.Resolve<EnvironmentData>()->gameId, "second");
    const auto config = services.GetServiceConfigurationObject<GSBackend, GSBackend::Config>();
    // The overlay replaces whole top-level entries: b becomes {"y":2} and loses its x, while a is
    // kept.
    EXPECT_EQ(Json::Stringify(config->baseConfig), R"({"a":1,"b":{"y":2}})");

    // There is a platform but no environment to go with it, so installing must throw.
    const auto unfit = Load<GSBackendInstaller>("unfit", R"({"type": "GSBackendInstaller", "platforms": ["#android"],
        "#android": {"type": "PlatformData", "store": "android", "platform": "android"}})");
    EXPECT_THROW(unfit->InstallBindings(), InvalidOperationError);
}

TEST_F(LaunchTest, TheDescriptorIsMadeOfTheEnvironmentAndKeepsANewPlayersWallet) {
    Launch("{}");
    const Dictionary descriptor = gs::GS::GetInjector()->GetService<gs::environment::Environment>().StartupInfo();
    const auto textOf = [&](std::string_view key) { return Json::Stringify(descriptor[key]); };
    // Each configured currency gets an entry. The state file gives jam its 3, and tea, which it
    // lacks, is added empty.
    EXPECT_EQ(textOf("state0"), R"({"wallet":{"jam":{"soft":3},"tea":{}}})");
    EXPECT_EQ(textOf("crm"), R"({"url":"","so":0})");
    EXPECT_EQ(descriptor["http"].AsDictionary()["url"], Value(ServerRoot::Address() + "/gs/"));
    EXPECT_EQ(textOf("platform") + textOf("store"), R"("android""android")");
    EXPECT_EQ(Services::Client()->GetIdentifier("store"), descriptor["store"]);
    EXPECT_EQ(Services::Client()->Wallet().GetCurrency("jam").Balance(), 3);
}

TEST_F(LaunchTest, ASaveFromTheFormerDomainStaysAndQuittingWritesAtOnce) {
    const std::filesystem::path folder = FileStoreV3::FolderIn(Folders::PersistentData());
    // The save belongs to a host under old.example, which the environment lists as the former
    // domain of the current one. That is why the different address doesn't make the launch discard
    // it, and the 5 coins survive.
    WriteFile(folder / "__identifiers.json", R"({"http":{"url":"https://play.old.example/gs/"}})");
    WriteFile(folder / "gs.state.LocalState.json", R"({"s":{"coins":5}})");
    Launch("{}");
    Services::Client()->State().Set("stars", 3);
    Services::Client()->Update();
    // No step runs between the update and quitting, so the file can't have been written by a later
    // frame.
    Stage::Current().Quit();
    EXPECT_THAT(ReadFile(folder / "gs.state.LocalState.json"), HasSubstr(R"({"coins":5,"stars":3})"));
}

TEST_F(LaunchTest, InAWebPageTheClientWaitsForTheSocialNetwork) {
    // Makes the platform count as web, where the installation pauses until InitializedEvent
    // arrives. Launch isn't used here because it expects the installation to be over after two
    // steps.
    gs::util::PlatformUtils::GsCapabilities().emplace(Dictionary{{"platform", "web"}});
    SceneObject::New("Splash")->AddComponent<Lamp>()->StartRoutine(
        ContentLoader::Current().Load<ClientLaunchCoordinator>("coordinator")->Install());
    Step(5);
    EXPECT_FALSE(gs::GS::GetAPI());
    Services::Event()->Dispatch<InitializedEvent>();
    Step(5);
    EXPECT_TRUE(Services::Container().HasService<gs::Client>());
}

TEST_F(LaunchTest, AConnectionUpdaterShowsTheStateAtItsStartAndThenEachChange) {
    struct Offline : IConnectionService {
        bool Connected() const override { return false; }
        void Ping(StatusCallback) override {}
    };
    Launch("{}");
    // Bound before the sign is created, since the updater asks for the state at its start.
    Services::Container().BindInstance<IConnectionService>(std::make_shared<Offline>());
    Write("sign", R"({"type": "Template", "object": {"children": [{"name": "Online"}],
        "components": {"ConnectionUpdater": {
        "onEnable": [{"target": "Online", "call": "SetActive", "with": true}],
        "onDisable": [{"target": "Online", "call": "SetActive", "with": false}]}}}})");
    Instantiate(ContentLoader::Current().Load<ConnectionUpdater>("sign"));
    Step(2);
    // The service reports no connection, so the updater ran its onDisable calls and switched the
    // child off. Find passes over inactive objects and returns null.
    EXPECT_EQ(SceneObject::Find("Online"), nullptr);
    ConnectionChanged event;
    // The service still answers false, so the child's return proves that the updater goes by the
    // value in the event.
    event.connected = true;
    Services::Event()->Dispatch(event);
    EXPECT_NE(SceneObject::Find("Online"), nullptr);
}

TEST_F(LaunchTest, OddSavedEntriesAreTakenForNone) {
    const std::filesystem::path folder = FileStoreV3::FolderIn(Folders::PersistentData());
    // Each file is valid JSON with a number or a text where an object belongs. The launch must go
    // on as for a new player, with 3 jam from the state file and the game entry from config0, and
    // just the LocalClient file is reported.
    WriteFile(folder / "LocalClient.json", R"({"state":5,"!v!":1})");
    WriteFile(folder / "gs.configuration.DefaultConfiguration.json", R"({"config":"x"})");
    WriteFile(folder / "gs.state.DeviceStateManager.json", R"({"!v!":1,"s":7,"sds":"x"})");
    Write("config0", R"({"game": 1})");
    Launch("{}");
    EXPECT_EQ(Services::Client()->Wallet().GetCurrency("jam").Balance(), 3);
    EXPECT_EQ(Convert<int>(Services::Client()->Config()["game"]), 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("LocalClient.json lacks what it must hold")));
    Preferences::Current().DeleteAll();
}

}
