/*
 * Starts the libraries in two stages. Initialize sets up the common library, adds the player's
 * data to its context and binds the device's identifier. It then registers StartLibraries with
 * ClientFuture, which walks through libraryStarts once the client is delivered. Failures of the
 * identifier and of the libraries in the second stage are caught and logged where they occur,
 * while those of the common library pass on to the caller.
 */
#include "Game/Clients/CommonSDKInitializationStrategy.h"

#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "Game/EventKit/Gem/GemInitializer.h"
#include "Game/Friends/SocialHelper.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerProfileUpdater.h"
#include "Game/Teams/ClubsServiceWrapper.h"

#include "AttributionConsentSdk/AppleAdNetworkService.h"
#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Native/CrashReporter.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/Launch/IOstrelService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Web/LongestAnswer.h"
#include "Hostside/Web/ServerRoot.h"
#include "InboxSdk/InboxService.h"
#include "LeaderboardsSdk/LeaderboardsService.h"
#include "LeaguesSdk/LeaguesService.h"
#include "OstrelSdk/OstrelService.h"
#include "ProfanityFilterSdk/ProfanityFilterService.h"
#include "WendalShortUrlSdk/WendalShortUrl.h"

namespace Tarrowby {

namespace {

// Uses the client without a null check. This relies on being called from StartLibraries, after the
// client has arrived.
void SetCrashReporterKeys() {
    using Norvex::FirebaseCrashlytics;
    FirebaseCrashlytics::SetCustomKey("appVersion", AppVersion::Current());
    // A client that has no id yet is reported with an empty one.
    FirebaseCrashlytics::SetCustomKey("clientId", Norvex::Services::Client()->ClientId().value_or(""));
    FirebaseCrashlytics::SendInternalHostsideMetadata();
}

void StartAttributionConsent() {
    using namespace Kelvane::AttributionConsentSdk;
    AppleAdNetworkService::Init(
        AppleAdNetworkSettingsBuilder::Create("tarrowby").DisableConversionValuePolling().DisableAgeGate().Build());
}

// Started in this order: each may depend on those before it.
constexpr void (*libraryStarts[])() = {
    AuthInitializer::Initialize,

    [] { Kelvane::ComplianceSdk::ComplianceService::Init(); },
    StartAttributionConsent,

    [] { Kelvane::WendalShortUrlSdk::WendalShortUrl::Init(); },

    [] { Kelvane::ProfanityFilterSdk::ProfanityFilterService::Init(); },

    // Live events.
    GemInitializer::Initialize,

    ClubsServiceWrapper::Initialize,

    // Profiles and the social graph.
    PlayerProfileUpdater::StartClient,
    SocialHelper::StartClient,

    [] { Kelvane::InboxSdk::InboxService::Init(); },

    [] { Kelvane::LeaguesSdk::LeaguesService::Init(); },

    [] { Kelvane::LeaderboardsSdk::LeaderboardsService::Init(); },

    SetCrashReporterKeys,
};

// A library that fails to start disables only its own feature.
void StartLibraries() {
    // The entries are plain function pointers, so a lambda added to the list can't capture
    // anything.
    for (const auto start : libraryStarts) {
        // The try is inside the loop, so that a failure ends just one start: if the third throws,
        // it is logged and the fourth still runs.
        try {
            start();
        } catch (...) {
            Norvex::CaughtExceptionLogger::Error<CommonSDKInitializationStrategy>();
        }
    }
}

// Answers with the identifier it was constructed with, so that asking for it later doesn't go back
// to the library and can't fail there.
class DeviceIdentifier final : public Norvex::IOstrelService {
public:
    explicit DeviceIdentifier(std::string ostrel) : ostrel(std::move(ostrel)) {}
    std::string GetOstrel() override { return ostrel; }

private:
    const std::string ostrel;
};

// Adds the player's level and the client's id to each request. Both may be null, as logs may be sent before there is a
// player or a client.
void DescribePlayer(Kelvane::CommonSdk::ICommonContext &context) {
    // Both providers look up their service when they are called instead of capturing it here. They
    // can thus be added before there is a player or a client, and give the level as it is at that
    // moment.
    context.AddProvider(Kelvane::CommonSdk::CommonContextKey::CurrentLevel, [] {
        const Norvex::ServiceRef<User> user;
        // Both conditions must hold before the level is read; otherwise the value is null.
        return User::Initialized() && user ? Value(user->UnlockedLevel()) : Value();
    });
    context.AddProvider("clientId", [] {
        const Norvex::ServiceRef<gs::Client> client;
        return client ? gs::ToValue(client->ClientId()) : Value();
    });
}

// If the phone can't keep an identifier, the client uses one of its own.
void StartDeviceIdentifier() {
    using Kelvane::OstrelSdk::OstrelService;
    // Covers both the start and the question for the identifier. If either throws, nothing is
    // bound, and Initialize goes on to the other libraries.
    try {
        OstrelService::Init();
        // An answer without an identifier isn't an error: nothing is bound and nothing is logged.
        if (const std::optional<std::string> ostrel = OstrelService::Service()->GetOstrel())
            Norvex::Services::Container().BindInstance<Norvex::IOstrelService>(
                std::make_shared<DeviceIdentifier>(*ostrel));
    } catch (const std::exception &) {
        Norvex::CaughtExceptionLogger::Warning<CommonSDKInitializationStrategy>();
    }
}

}

// The parameters must contain "gameID" and "locale". If one is missing, at() throws
// std::out_of_range before any library has started, and nothing here catches it.
void CommonSDKInitializationStrategy::Initialize(const std::map<std::string, std::string> &parameters) {
    namespace Sdk = Kelvane::CommonSdk;
    Sdk::HostCommonService::Init(Sdk::CommonSettingsBuilder::Create(parameters.at("gameID"))
                                     .ApplicationLocale(parameters.at("locale"))
                                     .ServiceUrlRoot(Uri(ServerRoot::Address()))
                                     .LogServiceEnable(true)
                                     .HttpServiceTimeout(LongestAnswer)
                                     // Players who are back online shouldn't wait for their events and teams.
                                     .NetworkStateRecheckDelay(TimeSpan::FromSeconds(10))
                                     .Build());
    // Has to follow Init, as it takes the context from the service set up there. It precedes the
    // other starts, so that the context has both providers by the time they run.
    DescribePlayer(*Sdk::HostCommonService::Service().CommonContext());
    StartDeviceIdentifier();
    // The client passed in is ignored: its arrival is just the signal to start, and a start that
    // needs it gets it from Services.
    Norvex::ServiceRef<Norvex::ClientFuture>()->WithValue({this, [](gs::Client *) { StartLibraries(); }});
}

void CommonSDKInitializationStrategy::Describe(TypeDescription<CommonSDKInitializationStrategy> type) {
    type.Interface<Norvex::ICommonSDKInitializationStrategy>();
}
DESCRIBED_TYPE(CommonSDKInitializationStrategy, "Tarrowby.CommonSDKInitializationStrategy")

}
