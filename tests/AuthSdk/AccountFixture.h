#pragma once

#include "Hostside/StageFixture.h"
#include "StandIns/Backend/TestBackend.h"

#include "AuthSdk/AuthService.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Foundation/Files.h"
#include "Hostside/Device/Folders.h"
#include "OstrelSdk/OstrelService.h"
#include "StandIns/Backend/Accounts/Accounts.h"

namespace Kelvane {

// A fixture for clients that send requests as a player. It runs the common library and the account client against a
// backend, with a data folder of their own. Any test that logs a token fails.
//
//     const std::string me = LogIn("ada");
//     WendalShortUrl::Init();
//     EXPECT_EQ(Await(WendalShortUrl::Service()->Shorten(link)), ...);
class AccountTest : public StageTest {
protected:
    explicit AccountTest(const std::filesystem::path &seedFolder = {}) : backend(seedFolder) {
        std::filesystem::remove_all(folder);
        Folders::SetRoot(folder);
    }
    ~AccountTest() override {
        EXPECT_THAT(logged->lines, testing::Each(testing::Not(testing::HasSubstr("eyJ"))));
        EXPECT_THAT(logged->lines, testing::Each(testing::Not(testing::HasSubstr(AdministrationKey::Current()))));
        ResetProcessState();
        std::filesystem::remove_all(folder);
    }

    // Starts the common library and the account client as the game does, with the files of an earlier start. After
    // every start, the test has to initialise its other clients anew.
    void Start(AuthSdk::AuthSettingsBuilder settings) {
        using namespace CommonSdk;
        InjectorScope::ResetDefaultScope();
        HostCommonService::Init(
            CommonSettingsBuilder::Create("tarrowby").ServiceUrlRoot(Uri(backend.Address())).Build());
        LoggerManager::Instance().ClearWriters();
        LoggerManager::Instance().AddWriter(logged);
        LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Trace, logged->Id());
        InjectorScope::GetInjector<OstrelSdk::OstrelInjector>(nullptr, [] {
            const auto injector = std::make_shared<OstrelSdk::OstrelInjector>();
            injector->OstrelImpl = [] { return std::make_shared<ForgetfulPhone>(); };
            return injector;
        });
        InjectorScope::GetInjector<AuthSdk::AuthInjector>(nullptr, [&] {
            const auto injector = std::make_shared<AuthSdk::AuthInjector>(settings.Build(), guest);
            injector->JwtPayloadPersister = [this] {
                return std::make_shared<AuthSdk::JwtPayloadPersister>(folder, std::make_shared<OneKey>());
            };
            return injector;
        });
        AuthSdk::AuthService::Init(nullptr);
        auth = AuthSdk::AuthService::Service();
    }
    void Start() { Start(Settings()); }
    AuthSdk::AuthSettingsBuilder Settings() {
        return AuthSdk::AuthSettingsBuilder::Create(backend.Steer<StandIns::Accounts>()->SharedSecret());
    }

    // Logs in as the guest with this id, who is a new player the first time. Returns the player's id.
    std::string LogIn(std::string guestId = "guest-1") {
        if (!auth)
            Start();
        guest->id = std::move(guestId);
        return Await(auth->Login(std::make_shared<AuthSdk::GuestCredentials>())).PlayerInfo->PlayerId();
    }

    // Runs frames until the future is done, for two minutes at most. If the future has failed, throws its error.
    template <typename Future>
    typename Future::Result Await(const std::shared_ptr<Future> &future) {
        for (int frames = 0; !future->IsDone() && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        return future->Get(0);
    }

    // Warnings and errors since the last call, such as "Warn: Offline".
    std::vector<std::string> TakeComplaints() { return std::exchange(logged->complaints, {}); }

private:
    struct NamedGuest : AuthSdk::IGuestProvider {
        std::shared_ptr<AuthSdk::IGuest> Create() override { return std::make_shared<AuthSdk::GsGuest>(id); }
        std::string id = "guest-1";
    };
    struct ForgetfulPhone : OstrelSdk::AbstractOstrelNative {
        OstrelSdk::Identifier GetOstrel() override { return {}; }
        void PutOstrel(const OstrelSdk::Identifier &) override {}
        void DeleteOstrel() override {}
    };
    struct OneKey : AuthSdk::ISecureKeyStore {
        CipherKey Key(std::string_view alias) override { return Sha256(alias); }
    };
    struct LogKeeper : CommonSdk::ILogWriter {
        std::string_view Id() const override { return "test"; }
        Action Write(const CommonSdk::LogInfo &record) override {
            lines.push_back(NameOf(record.level) + ": " + record.MessageText());
            if (record.level == CommonSdk::LogLevel::Warn || record.level == CommonSdk::LogLevel::Error)
                complaints.push_back(lines.back());
            return {};
        }
        std::vector<std::string> lines, complaints;
    };
    const std::shared_ptr<NamedGuest> guest = std::make_shared<NamedGuest>();
    const std::shared_ptr<LogKeeper> logged = std::make_shared<LogKeeper>();

protected:
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("Account" + ToText(getpid()));
    TestBackend backend;
    std::shared_ptr<AuthSdk::IAuthService> auth;
};

}
