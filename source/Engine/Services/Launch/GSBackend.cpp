/*
 * Builds the descriptor of the game services' client, starts the client and makes it available to
 * the rest of the game. The constructor blocks the app with a token and collects the settings that
 * are already known. Start adds those that depend on the device and calls GS::Init, either at once
 * or after an event. OnClientReady then binds the client, fulfils the ClientFuture and removes the
 * token. These steps share the descriptor, so their order decides which value of a key is used.
 */
#include "Engine/Services/Launch/GSBackend.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/ClientFuture.h"
#include "Engine/Services/Configuration/LocalConfigOverrideHelper.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/ICommonSDKInitializationStrategy.h"
#include "Engine/Services/Launch/IOstrelService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/GS.h"
#include "GameServices/crm/SupportedOrientationsHelper.h"
#include "GameServices/currency/StateWallet.h"
#include "GameServices/util/PlatformUtils.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Web/ServerRoot.h"

namespace Norvex {

using gs::crm::SupportedOrientationsHelper;
using gs::util::PlatformUtils;

static Dictionary DescriptorOf(const EnvironmentData &environment) {
    // Only the url of a service is used here, after ServerRoot has filled it in.
    const auto address = [](const EnvironmentData::UrlObject &service) {
        return Dictionary{{"url", ServerRoot::Fill(service.url)}};
    };
    // The const applies to the handle only. Elements can still be added to the list, and the same
    // holds for the dictionaries below.
    const List platforms;
    for (const Config::Platform platform : environment.relevantPlatforms)
        platforms.Add(int32_t(platform));
    const Dictionary classes;
    // An interface without a class stays in the dictionary with an empty name, so that the entry
    // itself isn't lost.
    for (const auto &[gsInterface, gsClass] : environment.di)
        classes.Set(gsInterface, gsClass ? gsClass->FullName() : "");
    const auto &[former, current] = environment.storeDomains;
    return {{"relevantPlatforms", platforms},
            {"version", environment.version},
            {"gameId", environment.gameId},
            {"package", environment.package},
            {"cdnURL", ServerRoot::Fill(environment.cdnURL)},
            {"reset", environment.reset},
            {"analytics", Dictionary{{"server", ServerRoot::Fill(environment.analytics.server)}}},
            {"crm", address(environment.crm)},
            {"http", address(environment.http)},
            {"chat", address(environment.chat)},
            {"openGraph", address(environment.openGraph)},
            {"di", classes},
            {"serverTime", Dictionary{{"tolerance", environment.serverTime.tolerance}}},
            {"storeDomains", Dictionary{{"former", former}, {"current", current}}}};
}

static std::string KnownDeviceLocale() {
    // Takes the part before the first hyphen as the language. A name without a hyphen is its own
    // language, because find then returns npos and substr takes the whole text.
    const std::string name = Replace(Device::Locale(), "_", "-"), language = name.substr(0, name.find('-'));
    // Tries the full name, then the language, then English. For example, "de_XX" becomes "de-XX";
    // if that culture is unknown, the result is "de", provided that this one is known.
    return IsKnownCulture(name) ? name : IsKnownCulture(language) ? language : "en";
}

static SupportedOrientationsHelper::SupportedOrientations CampaignOrientations() {
    using enum SupportedOrientationsHelper::SupportedOrientations;
    // The web is decided first, whatever the device is. Of the rest, only an iPad gets both
    // orientations, and everything else gets portrait.
    if (PlatformUtils::GetPlatform() == PlatformUtils::PLATFORM_WEB)
        return LANDSCAPE;
    return PlatformUtils::GetPlatform() == PlatformUtils::PLATFORM_IOS && Hostside::Platform::IsIpad ? BOTH : PORTRAIT;
}

GSBackend::GSBackend(const Config &config) : config(config), platformData(&*ServiceRef<PlatformData>()) {
    // The token must be there before Start can run, because OnClientReady removes it again.
    Services::Blockade()->Add(*config.token);
    // Must come before Start, which only adds to the descriptor and overwrites single keys.
    BuildDescriptor();
    // On a phone, starts at once. On a web page, the player is only known when the library of the social network is
    // ready, so the start waits for that.
    if (PlatformUtils::IsMobile())
        Start();
    else if (!Hostside::Platform::IsEditor)
        Services::Event()->OnNextDispatch<InitializedEvent>(this, &GSBackend::Start);
}

GSBackend::~GSBackend() {
    // A client that was never started isn't reset, for example when the awaited event didn't come.
    if (isStarted)
        gs::GS::Reset(Identifier());
}

// Init, GetAPI and Reset all use this result, so that they mean the same client.
gs::OptionalText GSBackend::Identifier() const {
    return config.identifier.empty() ? std::nullopt : gs::OptionalText(config.identifier);
}

void GSBackend::BuildDescriptor() {
    const List assemblyPaths;
    for (const std::string &path : config.assemblyPaths)
        assemblyPaths.Add(path);
    // The keys are the currencies and each value is an empty dictionary. A currency that is listed
    // twice still gives one key.
    const Dictionary emptyCurrencies;
    for (const std::string &currency : config.currencies)
        emptyCurrencies.Set(currency, Dictionary());
    // Adds the currencies that are missing from a new player's first state, and leaves the others unchanged.
    gs::currency::StateWallet::AddMissingCurrencies(config.baseState, emptyCurrencies);

    // Assigns a whole new dictionary, so it has to come before the single settings below, which
    // would be lost otherwise.
    descriptor = DescriptorOf(*config.environmentData);
    descriptor.Set("config0", config.baseConfig);
    descriptor.Set("state0", config.baseState);
    descriptor.Set("assemblyPaths", assemblyPaths);
    descriptor.Set("appId", platformData->appId);
    descriptor.Set("store", NameOf(platformData->store));
    descriptor.Set("osVersion", Device::OperatingSystem());
    descriptor.Set("platform", NameOf(platformData->platform));
    descriptor.Set("appSecret", config.appSecret);
    // Makes the store write changes of the state at once, not only at the next pause.
    descriptor.Set("sm", Dictionary{{"commitOnFlush", true}});
}

// Runs at most once for each object: either from the constructor or from the next
// InitializedEvent.
void GSBackend::Start() {
    const std::string locale = KnownDeviceLocale();
    descriptor.Set("appVersion", AppVersion::Current());
    descriptor.Set("locale", locale);
    if (config.disableConfigUpdates || LocalConfigOverrideHelper::DisablesUpdates())
        descriptor.Set("disableConfigUpdates", true);
    // Overrides replace what has been set up to here, including the locale and the version. The
    // device identifier and the orientations are set further down, so they win over an override
    // with the same key.
    for (const auto &[key, value] : config.descriptorOverrides)
        descriptor.Set(key, value);

    Services &services = Services::Container();
    // The strategy is optional. It runs before the device identifier is read and before the client
    // starts. It gets the locale of the device, even if an override has put another one into the
    // descriptor.
    if (const auto strategy = services.ResolveOpt<ICommonSDKInitializationStrategy>())
        strategy->Initialize(
            {{"appID", platformData->appId}, {"gameID", config.environmentData->gameId}, {"locale", locale}});
    if (const auto ostrel = services.ResolveOpt<IOstrelService>(); ostrel && Hostside::Platform::IsMobile)
        descriptor.Set("deviceIdentifier", ostrel->GetOstrel());
    SupportedOrientationsHelper::SetSupportedOrientations(descriptor, CampaignOrientations());

    // The descriptor must be complete here. The rest of the start happens in OnClientReady.
    gs::GS::Init(descriptor, Delegate(this, &GSBackend::OnClientReady), Identifier());
    // Tells the destructor that there is a client to reset.
    isStarted = true;
}

void GSBackend::OnClientReady() {
    const std::shared_ptr<gs::Client> client = gs::GS::GetAPI(Identifier());
    // The client has failed to start, and has logged the reason. The app stays blocked.
    if (!client)
        return;
    // Reads both values from the descriptor and not from their sources, so that overrides apply
    // here too.
    client->SetIdentifier("store", descriptor["store"]);
    client->SetIdentifier("locale", descriptor["locale"]);
    // Fetches the configuration and the time, which the game never polls for.
    client->Update();
    // The order matters: the client is bound before the future gets its value, so code that waits
    // for the future can also resolve the client. The token goes last, when both ways to the
    // client work.
    Services::Container().BindInstance<gs::Client>(client);
    ServiceRef<ClientFuture>()->SetValue(client.get());
    Services::Blockade()->Remove(*config.token);
}

void GSBackend::Describe(TypeDescription<GSBackend> type) {
    // Marks the constructor's parameter as the configuration object that GSBackendInstaller fills
    // in.
    type.Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(GSBackend, "Norvex.GSBackend")

}
