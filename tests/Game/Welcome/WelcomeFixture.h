/*
 * Builds the surroundings for tests of the welcome screen: fake events, fake sprites and a fixture
 * that starts the welcome service from JSON. The constructor binds the fakes and sets up the
 * configuration root, so these are in place before Start installs and resolves the service. Events
 * get their tiles through ShownEvent, and Configure changes the settings and announces it. Derived
 * fixtures can bind further services in their own constructors, which run later.
 */
#pragma once

#include "Game/Achievements/FakeAchievements.h"
#include "Game/KeysAsTexts.h"
#include "Game/ShownParts.h"
#include "Game/UI/PopupsFixture.h"

#include "Game/Events/LaunchEvents.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/Welcome/WelcomeConfig.h"
#include "Game/Welcome/WelcomeManager.h"
#include "Game/Welcome/WelcomeScreenEventConfig.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/SecondTicker.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

// An event with components of its own.
struct ShownEvent : FakeEventModel, Target {
    template <typename T>
    T &Add() {
        // The event owns the new component. The reference stays good when more are added, as the
        // list moves just the owning pointers.
        components.push_back(CreateAsset<T>());
        return static_cast<T &>(*components.back());
    }
    // Returns the event itself, so that calls can be chained. A further call adds another tile and
    // leaves the earlier one as it is.
    ShownEvent &WithTile(std::string type, std::string title = "") {
        auto &tile = Add<WelcomeScreenEventConfig>();
        tile.tileType = std::move(type);
        tile.tileTitleKey = std::move(title);
        return *this;
    }
};
template <typename Interface>
struct ShownEventOf : ShownEvent, Interface {};

struct FakeSprites final : ISpriteService {
    bool ContainsKey(const std::string &key) const override { return key.starts_with("known"); }
    WeakReference GetSpriteReference(const std::string &) const override { return {}; }
    SpriteLoad TryLoadSprite(const WeakReference &, bool) override { return nullptr; }
    SpriteLoad TryLoadSprite(const std::string &key, bool) override {
        if (!ContainsKey(key))
            return nullptr;
        // The future is already fulfilled, so a picture can be shown within the same call. The map
        // makes the sprite when its key is first asked for and keeps its address from then on,
        // which lets tests compare pointers.
        const auto load = std::make_shared<Norvex::Future<Ref<Sprite>>>();
        load->SetValue(&sprites[key]);
        return load;
    }
    bool TryRemoveSpriteFromCache(const WeakReference &, bool) override { return false; }
    bool TryRemoveSpriteFromCache(const std::string &, bool) override { return false; }
    void ClearAssetCache() override {}
    void LoadAndRegisterSpriteAtlas(const WeakReference &, Delegate<void(SpriteAtlas *)>) override {}
    void RegisterSpriteAtlas(SpriteAtlas &) override {}

    std::map<std::string, Sprite> sprites;
};

// The welcome service with a configuration and events of the test's own.
class WelcomeTest : public PopupsTest {
protected:
    WelcomeTest() {
        // The initialisers of events and sprites run before this body, so the fakes already exist
        // when they are bound.
        services.BindInstance<Norvex::IEventModelManager>(events);
        services.BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
        services.BindInstance<ISpriteService>(sprites);
        services.BindInstance(std::make_shared<Norvex::SecondTicker>());
        services.Bind<Norvex::ConfigRootCache>();
        services.Resolve<Norvex::ConfigRootCache>()->Initialize(
            {}, {&Make<Norvex::ConfigRootHandlerBase>(R"({"type": "WelcomeConfigHandler"})")});
    }

    ~WelcomeTest() override {
        // These tests have texts, but no font.
        for (const std::string &error : TakeErrors())
            EXPECT_THAT(error, testing::HasSubstr("There is no Font"));
    }

    // Starts the service. All parameters are JSON: the first two list definitions by name, such as "#tile", and `parts`
    // holds these definitions, with a comma before each.
    void Start(std::string_view eventDefinitions = "", std::string_view featuredDefinitions = "",
               std::string_view parts = "") {
        // With both lists left out, the arrays are empty and the installer is still complete JSON.
        // The comma before each definition in `parts` joins it to the members written here.
        Make<Norvex::AssetInstallerBase>(
            Format(R"({{"type": "WelcomeManagerInstaller", "implementationType": "Tarrowby.WelcomeManager",
                "eventDefinitions": [{0}], "featuredDefinitions": [{1}] {2} }})",
                   eventDefinitions, featuredDefinitions, parts))
            .InstallBindings();
        services.Resolve<IWelcomeService>();
        Step(6);
    }
    void Configure(std::string_view root) {
        // A root of {"a": 1} becomes {"welcome": {"a": 1}}. The update comes before the event, so
        // that listeners already find the new values.
        services.Resolve<Norvex::ConfigRootCache>()->Update(
            Json::Parse(Format(R"({{"welcome": {0}}})", root)).AsDictionary(), {});
        Norvex::Services::Event()->Dispatch<Norvex::ConfigChangeEvent>();
    }

    const std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
    const std::shared_ptr<FakeSprites> sprites = std::make_shared<FakeSprites>();
    Norvex::ServiceRef<IWelcomeService> welcome;
};

}
