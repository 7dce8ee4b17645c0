/*
 * Checks how services are set up, found and disposed of through injector scopes, and how settings
 * turn into addresses, a locale and a context. HostCommonService::Init sets up the common
 * services, InitNotes starts a small library that relies on them, and GetService then finds that
 * library. The order matters: whichever of the two comes first decides the common settings. Some
 * tests replace or reset the default scope on which the lookups depend.
 */
#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Injection/ServiceInjector.h"
#include "CommonSdk/LoggedLines.h"
#include "CommonSdk/Settings/ServiceSettings.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Web/ServerRoot.h"

namespace Kelvane::CommonSdk {

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Notes : IDisposable {
    void Dispose() override { ++disposals; }
    Uri endpoint;
    int disposals = 0;
};

struct NotesInjector : ConfigurableServiceInjector<Notes, ServiceSettings> {
    // Inside this class the plain name ServiceSettings is the accessor used below, so the type
    // needs its namespace.
    NotesInjector() : ConfigurableServiceInjector(std::make_shared<CommonSdk::ServiceSettings>("notes", "v1")) {
        service = [this] {
            const auto notes = std::make_shared<Notes>();
            notes->endpoint = ServiceSettings()->ServiceEndpoint();
            return notes;
        };
    }
};

class Injectors : public StageTest {
protected:
    Injectors() { Folders::SetRoot(testing::TempDir() + ToText(Uuid::Random())); }

    static void InitNotes() {
        ScopedService::InitService<Notes>([](const ScopePtr &scope) {
            scope->GetInjector<IServiceInjector<Notes>>([] { return std::make_shared<NotesInjector>(); });
        });
    }
    static CommonSettingsBuilder Settings(std::string gameId = "game") { return CommonSettingsBuilder::Create(gameId); }
};

}

TEST_F(Injectors, LibrariesShareWhatTheGameHasSetUp) {
    const ServerRoot root("http://127.0.0.1:7");
    EXPECT_THROW(HostCommonService::Service(), InvalidOperationError);
    HostCommonService::Init(Settings().Build());
    // The second Init changes nothing: the game id stays game.
    HostCommonService::Init(Settings("other").Build());
    EXPECT_THROW(ScopedService::GetService<Notes>(), InvalidOperationError);
    InitNotes();

    EXPECT_EQ(HostCommonService::Service().CommonSettings()->gsGameId, "game");
    EXPECT_EQ(ScopedService::GetService<Notes>()->endpoint, Uri("http://127.0.0.1:7/notes/v1"));
    const auto library = InjectorScope::GetInjector<NotesInjector>();
    // The HTTP service is created lazily; once asked for, it is the one the game uses, not a copy.
    EXPECT_FALSE(library->HttpService().IsValueCreated());
    EXPECT_EQ(library->HttpService().Value(), HostCommonService::Service().HttpService());
    EXPECT_EQ(library->GetInjector<CommonInjector>(), CommonInjector::Create());
}

TEST_F(Injectors, ALibraryThatStartsFirstGetsTheDefaultsAndAWarning) {
    LoggedLines logged;
    // Starting a library first sets up the common services with default settings. The Init that
    // follows comes too late, so the game id stays empty and one warning is logged.
    InitNotes();
    HostCommonService::Init(Settings().Build());
    EXPECT_EQ(HostCommonService::Service().CommonSettings()->gsGameId, "");
    EXPECT_THAT(logged.Take(), testing::Contains(HasSubstr("You should initialize the CommonSettings")).Times(1));
}

TEST_F(Injectors, ANewStartDisposesOfTheLibrariesAndKeepsOnlyWhatIsHeld) {
    HostCommonService::Init(Settings().Build());
    InitNotes();
    const std::shared_ptr<Notes> notes = ScopedService::GetService<Notes>();
    std::shared_ptr<IExecutor> executor = HostCommonService::Service().Executor();
    // The scope disposes of its services, but shared pointers held outside live on. The kept
    // executor still runs work, and its scene object is gone one Step after the last pointer is
    // released.
    InjectorScope::ResetDefaultScope();
    EXPECT_EQ(notes->disposals, 1);
    EXPECT_THAT([] { ScopedService::GetService<Notes>(); }, testing::ThrowsMessage<Error>("Scope already disposed!"));

    const FuturePtr<> work = executor->Execute([] {});
    Step();
    EXPECT_TRUE(work->IsDone());
    executor = nullptr;
    Step();
    EXPECT_FALSE(SceneObject::Find("Kelvane.CommonSdk"));

    HostCommonService::Init(Settings("next").Build());
    InitNotes();
    EXPECT_NE(ScopedService::GetService<Notes>(), notes);
    EXPECT_EQ(HostCommonService::Service().CommonSettings()->gsGameId, "next");
}

TEST_F(Injectors, AServiceStaysInTheScopeThatWasCurrentAtItsStart) {
    const ScopePtr usual = InjectorScope::GetCurrentScope(), other = InjectorScope::Create();
    // other is current just inside the callback, and the throw must not leave it so. Notes stays
    // reachable from outside, while the common injector made along with it is not found until
    // other becomes the default scope.
    EXPECT_THROW(InjectorScope::WithScope(other,
                                          [] {
                                              InitNotes();
                                              throw Error("afterwards");
                                          }),
                 Error);
    EXPECT_EQ(InjectorScope::GetCurrentScope(), usual);
    EXPECT_TRUE(ScopedService::GetService<Notes>());
    EXPECT_THROW(InjectorScope::GetInjector<ICommonInjector>(), InvalidOperationError);

    InjectorScope::SetDefaultScope(other);
    EXPECT_TRUE(InjectorScope::GetInjector<ICommonInjector>());
}

TEST_F(Injectors, WithoutARootEachServiceHasItsHost) {
    const auto address = [](CommonSettingsBuilder builder, const char *id, const char *path) {
        ServiceSettings settings(id, path);
        // An empty root makes the settings build the host from service, game and environment.
        settings.SetCommonSettings(builder.ServiceUrlRoot({}).Build());
        return settings.ServiceEndpoint().AbsoluteUri();
    };
    // Order and domain vary: the environment comes last for auth but first for gem and config, and
    // config is under content instead of services.
    EXPECT_EQ(address(Settings(), "auth", "v1"), "https://auth-game-prd.services.kelvane.example/v1");
    EXPECT_EQ(address(Settings().RuntimeEnvironment(RuntimeEnvironment::Qa1), "gem", ""),
              "https://stg-gem-game.services.kelvane.example/");
    EXPECT_EQ(address(Settings().ServiceUrlEnvironment("qa"), "config", ""),
              "https://qa-config-game.content.kelvane.example/");
    EXPECT_EQ(ServiceSettings::GenerateServiceUrl("auth", "", RuntimeEnvironment(9), "main", {}).Host(),
              "auth-main-.services.kelvane.example");
    EXPECT_THROW(ServiceSettings().ServiceEndpoint(), ArgumentError);
    EXPECT_THAT(ServiceSettings("auth", "v1").ToString(), HasSubstr("\"auth\""));
}

TEST_F(Injectors, ThePlayersLocaleCountsIfItIsOne) {
    // A stored text that is no locale is passed over, while one given in code throws.
    Preferences::Current().SetText(CommonSettings::GameLocalePref, "de-AT");
    EXPECT_EQ(Settings().Build()->ApplicationLocale(), "de-AT");
    Preferences::Current().SetText(CommonSettings::GameLocalePref, "no such");
    EXPECT_NE(Settings().Build()->ApplicationLocale(), "no such");
    EXPECT_THROW(Settings().ApplicationLocale("no such"), ArgumentError);
    EXPECT_THROW(Settings(""), ArgumentError);
}

TEST_F(Injectors, TheContextIsCheckedOnceDictionariesAreMergedIntoIt) {
    HostCommonService::Init(Settings()
                                .AnalyticsMarket(AnalyticsMarket::Facebook)
                                .FacebookInstantId("7")
                                .TimezoneOffset(TimeSpan::FromMinutes(345))
                                .Build());
    ICommonContext &context = *HostCommonService::Service().CommonContext();
    LoggedLines logged;
    int32_t calls = 0;
    context.AddProvider("clientId", [&] { return ++calls; });

    // live is a view, not a snapshot: clientId disappears from it when its provider is replaced by
    // an empty value.
    const ReadOnlyDictionary<> live = context.GetContextFuture()->Get(0);
    // 345 minutes are 20700 seconds, and the Facebook id 7 gets the prefix fi. Further keys in the
    // context are allowed.
    const Dictionary expected{{"clientId", 1},
                              {"socialId", "fi7"},
                              {"timezone", 20700},
                              {"store", "facebook"},
                              {"platform", "facebook-cloud-vm"}};
    for (const auto &[key, value] : expected)
        EXPECT_TRUE(live.Contains(key, value)) << key << " in " << live.ToString();
    context.AddProvider("clientId", Value());
    EXPECT_FALSE(live.ContainsKey("clientId"));

    AddCurrentLevelProvider(HostCommonService::Service(), [] { return std::optional<std::string>("12"); });
    // The text 12 arrives as a number. The provider function ran once, and the absent required key
    // is reported once although the context was asked for twice.
    EXPECT_EQ(context.GetContextFuture()->Get(0)["currentLevel"], Value(12));
    EXPECT_EQ(calls, 1);
    EXPECT_THAT(logged.Take(),
                ElementsAre("Error: CommonContext:Validation error for key 'ostrel': Missing required context key"));
}

}
