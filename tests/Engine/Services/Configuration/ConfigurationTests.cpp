/*
 * Starts ConfigService on a base file and a TestClient, then changes the client's configuration
 * and checks which roots are read again, which events go out and which errors are logged. Start
 * writes the base file and creates the service with the given root handlers, but the roots are
 * filled only once the test sets the shared ClientFuture. Later changes come through
 * TestClient::ChangeConfig. Further tests cover config sections on their own, local override
 * files, environment data and the copying of roots.
 */
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/EffectorSpeedFloatGetter.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/Services/Configuration/LocalConfigOverrideHelper.h"
#include "Engine/Services/Configuration/LoggingConfig.h"
#include "Engine/Services/Configuration/MatchConfig.h"

#include "Engine/EngineFixture.h"
#include "Engine/TestClient.h"
#include "Foundation/Files.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace Norvex {

namespace {

class GameConfig : public AbstractConfigRoot {
public:
    int32_t a = 0;
    int32_t b = 0;
    int32_t c = 7;

    // The tests rely on this order: a bad b leaves a already updated and c untouched.
    void FromObject(const Value &value) override { ConfigReader(value).Read("a", a).Read("b", b).Read("c", c); }
    static void Describe(TypeDescription<GameConfig> type) {
        type.Mark(ConfigRootAttribute{"game"}).Fields<&GameConfig::c>();
    }
};

DESCRIBED_TYPE(GameConfig, "Test.GameConfig")

// Provides an EffectConfig. Its BlockConfig is always null.
class TuningConfig : public AbstractConfigRoot, public IEffectConfigProvider, public IBlockConfigProvider {
public:
    void FromObject(const Value &value) override {
        // Each reading makes a new object, so a pointer handed out earlier keeps the old values.
        // Until the first reading GetEffectConfig returns null.
        effects = std::make_shared<EffectConfig>();
        effects->FromObject(Require(ConfigReader(value).Find("effect")));
    }
    std::shared_ptr<const EffectConfig> GetEffectConfig() const override { return effects; }
    std::shared_ptr<const BlockConfig> GetBlockConfig() const override { return nullptr; }
    static void Describe(TypeDescription<TuningConfig> type) {
        type.Interface<IEffectConfigProvider>().Interface<IBlockConfigProvider>().Mark(ConfigRootAttribute{"tuning"});
    }

private:
    std::shared_ptr<EffectConfig> effects;
};
DESCRIBED_TYPE(TuningConfig, "Test.TuningConfig")
class TuningConfigHandler : public ConfigRootHandler<TuningConfig>, public IConfigRootHandler<IEffectConfigProvider> {
public:
    // One override answers for both bases. The handler offers IEffectConfigProvider but not
    // IBlockConfigProvider, which TuningConfig implements too, so a request for the latter finds
    // no root.
    TuningConfig *Data() const override { return ConfigRootHandler::Data(); }
};

// A root without a ConfigRootAttribute, so its key is unknown.
class NamelessConfig : public AbstractConfigRoot {
public:
    void FromObject(const Value &) override {}
};

class ConfigurationTest : public EngineTest {
protected:
    // The future is bound while still empty, so a test can look at the service before the client
    // arrives.
    ConfigurationTest() {
        Folders::SetRoot(root);
        ContentLoader::SetFolder(content);
        services.BindInstance(future);
        services.Bind<ConfigRootCache>();
        services.Bind<ConfigService>();
    }
    ~ConfigurationTest() override { RemoveTestFolder(root); }

    void Start(std::string_view baseConfig, std::vector<Ref<ConfigRootHandlerBase>> roots) {
        WriteFile(content / "base.json", baseConfig);
        // The settings must be in place before Resolve, which creates the service that reads them.
        auto &config = *services.GetServiceConfigurationObject<ConfigService, ConfigService::Config>();
        config.BaseConfig = "base.json";
        config.Roots = std::move(roots);
        service = services.Resolve<ConfigService>();
    }

    // Members are built in this order and use the ones above them: the folders, the device, the
    // store on it, the persistence on that, then the client.
    const std::filesystem::path root = TestFolder();
    const std::filesystem::path content = root / "content";
    TestDevice device{root / "data"};
    FileStoreV3 store{device, device, nullptr, device};
    StorePersistenceV3 persistence{store};
    TestClient client{persistence};
    std::shared_ptr<ClientFuture> future = std::make_shared<ClientFuture>();
    ConfigService *service = nullptr;
};

std::array<int32_t, 3> Numbers(const GameConfig &config) { return {config.a, config.b, config.c}; }

}

TEST_F(ConfigurationTest, ARootIsReadAgainIntoTheSameObject) {
    const auto handler = CreateAsset<ConfigRootHandler<GameConfig>>();
    Start(R"({"game":{"a":1,"b":2}})", {handler.get()});
    EXPECT_FALSE(service->Get<GameConfig>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("GameConfig) before initialization is complete!")));

    // The client's values lie over the base file: a stays 1 from the base, b becomes 5 from the
    // text "5", and c keeps its own default of 7.
    client.config = Json::Parse(R"({"game":{"b":"5"}})").AsDictionary();
    future->SetValue(&client);
    const GameConfig *game = service->Get<GameConfig>();
    ASSERT_TRUE(game);
    EXPECT_THAT(Numbers(*game), ElementsAre(1, 5, 7));

    // a is read, b fails on "x" and c isn't reached, so the new 3 stands beside the old 5 and 7.
    // The exception is logged with the root's key and value and doesn't reach the caller.
    client.ChangeConfig(R"({"game":{"a":3,"b":"x","c":9}})", {"game.b"});
    EXPECT_THAT(Numbers(*game), ElementsAre(3, 5, 7));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Caught exception: "),
                                          HasSubstr(R"(Affected config key: game, value: {"a":3,"b":"x","c":9})")));

    // The root is refilled in place, so a pointer from Get still holds after a change, even after
    // a failed one.
    EXPECT_EQ(service->Get<GameConfig>(), game);
    EXPECT_FALSE(service->Get<LoggingConfig>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("LoggingConfig), but it doesn't exist!")));
}

TEST_F(ConfigurationTest, OnlyWhatAChangeTouchesIsReadAgainAndAnnounced) {
    const auto handler = CreateAsset<ConfigRootHandler<GameConfig>>();
    Start("{}", {handler.get()});
    std::vector<std::string> events;
    Services::Event()->AddEventHandler<ConfigChangeEvent>([&](const ConfigChangeEvent &event) {
        // The event for the first loading carries no ConfigChangedArgs.
        events.push_back(event.ConfigChangedArgs ? Join(",", event.ConfigChangedArgs->KeysModified) : "first");
    });
    future->SetValue(&client);
    GameConfig &game = *service->Get<GameConfig>();

    struct Case {
        std::vector<std::string> keys;
        bool isRead;
    };
    // Changed paths are cut to their first part and repeats are dropped, which turns the first
    // list into "gameplay,store". The root "game" is read again because "gameplay" begins with its
    // key; "gam" is too short for that. An empty list makes the root be read as well.
    const Case cases[] = {
        {{"gameplay.speed", "store", "gameplay.x"}, true},
        {{"store.items", "gam"}, false},
        {{}, true},
    };
    for (const Case &test : cases) {
        // Cleared first, so that a reading shows as 1 and a skipped one as 0, the two values that
        // isRead converts to.
        game.a = 0;
        client.ChangeConfig(R"({"game":{"a":1}})", test.keys);
        EXPECT_EQ(game.a, test.isRead);
    }
    EXPECT_THAT(events, ElementsAre("first", "gameplay,store", "store,gam", ""));
}

TEST_F(ConfigurationTest, RootsAreServedUnderTheInterfacesThatTheirHandlerOffers) {
    const auto broken = CreateAsset<ConfigRootHandler<NamelessConfig>>();
    const auto handler = CreateAsset<TuningConfigHandler>();
    const auto speeds = CreateAsset<EffectorSpeedFloatGetter>();
    using Speed = EffectorSpeedFloatGetter::EffectorSpeedType;
    // Just the line breaker has a speed here; the other types asked for below fall back to 1.
    Start(R"({"tuning":{"effect":{"rainbowMatch":5,"effectorSpeed":{"lineBreakerEffectorSpeed":1.5}}}})",
          {broken.get(), handler.get()});
    future->SetValue(&client);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ConfigRootAttribute"))) << "and the others go on";

    EXPECT_EQ(speeds->GetSpeed(Speed::LINE_BREAKER), 1.5f);
    EXPECT_EQ(speeds->GetSpeed(Speed::SEEKER_BREAKER), 1);
    EXPECT_EQ(speeds->GetSpeed(Speed::NONE), 1);
    EXPECT_EQ(speeds->GetSpeed(Speed(11)), 1);
    EXPECT_FALSE(service->Get<IBlockConfigProvider>());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(ConfigurationTest, LogLevelsFollowTheConfiguration) {
    const auto handler = CreateAsset<LoggingConfigHandler>();
    Start("{}", {handler.get()});
    future->SetValue(&client);
    TypedLogger &logger = LoggingService::GetLogger("Norvex.Service.ConfigService");
    EXPECT_FALSE(logger.Debug());
    // Level 1 switches debug output on. The empty section that follows names no logger and so
    // leaves the level as it is.
    client.ChangeConfig(R"({"logging":{"Norvex.Service.ConfigService":1}})", {"logging"});
    EXPECT_TRUE(logger.Debug());
    client.ChangeConfig(R"({"logging":{}})", {"logging"});
    EXPECT_TRUE(logger.Debug()) << "until the next start";
}

TEST(MatchConfig, SectionsKeepWhatTheyReadBeforeAFault) {
    BlockConfig blocks;
    blocks.FromObject(Json::Parse(R"({"breakBlockAnimSpeed":2})"));
    EXPECT_EQ(blocks.modifierVariantOptionIndex, -1);

    GameplayConfig gameplay;
    gameplay.FromObject(Json::Parse(R"({"dropGravityMultiplier":2,"triggerBlockerNameEffectorOption":{"ice":3}})"));
    EXPECT_TRUE(gameplay.customShapeForShapeEffector->customShapes.empty());
    EXPECT_EQ(gameplay.triggerBlockerNameEffectorOption["ice"], 3);
    // The -1 doesn't fit populateDropDelay. tBombEnable is read before it and takes the text
    // "True", while populateV2 comes later and keeps its false.
    EXPECT_THROW(gameplay.FromObject(Json::Parse(R"({"tBombEnable":"True","populateDropDelay":-1,"populateV2":true})")),
                 OverflowError);
    EXPECT_TRUE(gameplay.tBombEnable);
    EXPECT_FALSE(gameplay.populateV2);

    GameplayConfig::CustomShapeForShapeEffector shapes;
    // A missing yDistance counts as 0, and "odd" is skipped since its value isn't an object.
    shapes.FromObject(Json::Parse(R"({"bar":{"xDistance":3},"odd":1})"));
    EXPECT_EQ(shapes.customShapes.size(), 1u);
    EXPECT_EQ(shapes.customShapes["bar"], Vector2Int(3, 0));
}

TEST_F(ConfigurationTest, OverridesStartTheClientWithAnotherConfiguration) {
    using Helper = LocalConfigOverrideHelper;
    const auto write = [&](std::string_view path, std::string_view text) { WriteFile(content / path, text); };
    // The game root lies in both folders with different values, and the one under feature wins, as
    // BaseConfig shows further down. Dots in a local file's name become nesting, so
    // store.items.json ends up as {"store":{"items":{"coins":5}}}. The empty later.json is listed
    // but not enabled.
    write("configuration/roots/game.json", R"({"timeScale":3})");
    write("feature/roots/game.json", R"({"timeScale":1})");
    write("feature/roots/empty.json", "{}");
    write("configuration/local/store.items.json", R"({"coins":5})");
    write("configuration/local/game.json", "{broken");
    write("configuration/local/later.json", "");
    write("configuration/local/tavroDeltas/fast.json", R"({"deltas":[["game.timeScale",1.5],["game.timeScale.x",2]]})");
    write("configuration/local/tavroDeltas/odd.json", R"({"game":1})");

    std::vector<std::string> errors;
    Helper::PurgePersistedConfig();
    for (const Helper::ConfigFile &file : Helper::LoadLocalConfigFiles(true)) {
        EXPECT_EQ(file.enabled, file.name != "later") << file.name;
        if (file.enabled)
            Helper::PopulateLocalConfig(file, &errors);
    }
    // The messages come from the broken JSON, from the delta path that goes below the number
    // timeScale, and from the file without deltas. The first delta of fast.json is still applied,
    // so 1.5 is what gets saved.
    EXPECT_THAT(errors, ElementsAre(HasSubstr("line 1"), HasSubstr("game.timeScale.x"), "Invalid delta content"));
    EXPECT_THAT(TakeErrors(), ElementsAre("Invalid delta content"));
    Helper::SavePersistedConfig();
    constexpr std::string_view key = "gs.configuration.DefaultConfiguration";
    EXPECT_EQ(
        Json::Stringify(store.GetValue(key)),
        R"({"version":0,"config":{"game":{"timeScale":1.5},"empty":{},"store":{"items":{"coins":5}}},"oob":0,"labels":[],"!v!":1})");
    Helper::PurgePersistedConfig();
    EXPECT_FALSE(store.HasValue(key));
    EXPECT_EQ(Json::Stringify(Helper::BaseConfig()), R"({"game":{"timeScale":1},"empty":{}})");

    write("game.json", R"({"timeScale":3,"mode":"x"})");
    const std::string delta = Helper::GenerateDeltaFromConfig({"game", content / "game.json"}, false);
    // The delta holds what differs from the base: timeScale goes from 1 to 3 and mode is new.
    // Converting it back drops the leading root name.
    EXPECT_EQ(delta, R"([["game.timeScale",3],["game.mode","x"]])");
    EXPECT_EQ(Json::Parse(Helper::ConvertDeltaToConfigJsonFormat(delta)), Json::Parse(R"({"timeScale":3,"mode":"x"})"));
    Helper::PopulateArchive();
    // The archive takes the base value 1, not the 3 from the file written above, and leaves out
    // the root without entries.
    EXPECT_EQ(ReadFile(root / "Archive/configs/game/default.json"), "{\n  \"timeScale\": 1\n}");
    EXPECT_FALSE(std::filesystem::exists(root / "Archive/configs/empty"));
}

TEST_F(ConfigurationTest, AnEnvironmentNamesItsPlatformsAndToleratesAMinute) {
    // The tolerance of 1000 comes out as 60'000, which is a minute in milliseconds.
    WriteFile(content / "test.json", R"({"type":"Norvex.EnvironmentData","relevantPlatforms":["android","web"],
        "http":{"url":"http://a"},"serverTime":{"tolerance":1000}})");
    const Ref<EnvironmentData> environment = ContentLoader::Current().Load<EnvironmentData>("test");
    EXPECT_THAT(environment->relevantPlatforms, ElementsAre(Config::Platform::android, Config::Platform::web));
    EXPECT_EQ(environment->http.url, "http://a");
    EXPECT_EQ(environment->serverTime.tolerance, 60'000);
}

TEST(ConfigRoot, ACopyStaysAsItWasAndIsNeverCutShort) {
    struct LargerConfig : GameConfig {};
    GameConfig root;
    root.a = 1;
    const auto copy = ShallowCopy(root);
    root.FromObject(Dictionary{{"a", 2}});
    EXPECT_EQ(copy->a, 1);
    // The argument is really a LargerConfig. Copying it as a GameConfig would keep just the base
    // part, so the call throws instead.
    EXPECT_THROW(ShallowCopy<GameConfig>(LargerConfig()), CastError);
}

}
