/*
 * Collects facts about the app and the device, along with identifiers set by the game, and reports
 * them to the backend. The local service keeps and saves the identifiers and can list everything
 * as one flat map. The derived service adds an out-of-band request, which it builds anew whenever
 * SetDirty runs. A change of an identifier therefore goes through three steps: it is stored,
 * marked for saving, and put into the next request.
 */
#include "GameServices/services/ClientInformationService.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/SystemAdapter.h"
#include "GameServices/system/SystemServices.h"
#include "GameServices/util/PlatformUtils.h"
#include "GameServices/util/Utils.h"

namespace gs::services {

namespace {

// Whether the stored value equals the new one. Numbers compare across their types, and null equals 0 and false.
bool ReadsAs(const Value &stored, const Value &value) {
    // A missing number is compared as 0, so setting an absent identifier to 0 counts as no change.
    if (value.IsNumber() && (stored.IsNumber() || stored.IsNull()))
        return util::Utils::CompareObjects(stored.IsNull() ? Value(0) : stored, value) == 0;
    return stored == value || (stored.IsNull() && value == Value(false));
}

// Fills a new dictionary, so the argument, which may be the live identifiers, keeps its nulls.
Dictionary WithoutNulls(const Dictionary &members) {
    const Dictionary present;
    for (const auto &[name, value] : members) {
        if (!value.IsNull())
            present.Set(name, value);
    }
    return present;
}

void SetUnlessEmpty(const Dictionary &target, std::string_view name, const OptionalText &text) {
    if (text && !text->empty())
        target.Set(name, *text);
}

}

void LocalClientInformationService::OnConstructed() {
    // The handle must exist before identifiers are set, because SetIdentifier saves through it.
    handle = persistence.Register(*this);
    SetDirty();
    adapter.InitIdentifiers(*this, env);
    if (const OptionalText userId = adapter.GetUserId())
        SetIdentifier("userId", *userId);
    // The locale is part of the request, so a change of it has to mark the information as dirty.
    sys.OnChangeGameLocale.Add({this, &LocalClientInformationService::SetDirty});
}

void LocalClientInformationService::Recover(const std::string &, uint32_t, const Dictionary &stored) {
    // Saved data without "i" leaves the current identifiers in place.
    if (const Dictionary recovered = DictionaryAt(stored, "i"))
        identifiers = recovered;
    // Drops a token found in saved data. Otherwise it would go out with the other identifiers,
    // although SetIdentifier refuses it.
    identifiers.Remove(FacebookAccesssTokenIdentifier);
}

void LocalClientInformationService::SetIdentifier(std::string_view name, const Value &value) {
    if (name == FacebookAccesssTokenIdentifier)
        return LoggerFactory::GetLogger(Type::OfObject(*this))
            .Warn("The identifier fbAccessToken should not be passed to gs to avoid Meta policy violations.");
    // An equal value stops here, which avoids a needless save and a needless request.
    if (name.empty() || !IsAlive() || ReadsAs(GetIdentifier(name), value))
        return;
    // Stores a copy, so later changes by the caller to a list or dictionary don't slip in without
    // a save. SetDirty must come after this, since the derived class builds its request from
    // `identifiers`.
    identifiers.Set(name, value.Clone());
    handle->Persist();
    SetDirty();
}

Value LocalClientInformationService::GetIdentifier(std::string_view name) const { return ValueAt(identifiers, name); }

OptionalText LocalClientInformationService::OsVersion() const {
    // A version in the startup information takes precedence over the one that the device reports.
    const OptionalText given = Lenient<std::string>(env.StartupInfo(), "osVersion");
    return given ? given : sys.DeviceInfo().OsVersion();
}

Dictionary LocalClientInformationService::GetMap() const {
    const system::DeviceInfo &device = sys.DeviceInfo();
    const Dictionary map{
        {"appVersion", ToValue(sys.AppVersion())},
        {"osVersion", ToValue(OsVersion())},
        {"deviceModel", ToValue(device.DeviceModel())},
        {"deviceId", ToValue(device.DeviceIdentifier())},
        {"store", ToValue(device.Store())},
        {"macAddress", ToValue(device.MacAddress())},
        {"locale", ToValue(device.GameLocale())},
        {"timezone", ToValue(device.TimeZone())},
        {"country", ToValue(device.Country())},
    };
    // Left out if it is missing or empty, unlike the entries above, whose keys are set in any
    // case.
    SetUnlessEmpty(map, "ostrel", device.Ostrel());
    map.Set("platform", util::PlatformUtils::GetPlatform());
    map.Set("socialId", ToValue(SocialId()));
    // Copied last, so an identifier named "locale", for example, replaces the device's value in
    // the map.
    for (const auto &[name, value] : identifiers)
        map.Set(name, value);
    return map;
}

void LocalClientInformationService::Describe(TypeDescription<LocalClientInformationService> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &, persist::Persistence &,
                     system::SystemAdapter &>();
}
DESCRIBED_TYPE(LocalClientInformationService, "gs.services.LocalClientInformationService")

void ClientInformationService::OnConstructed() {
    // The base class calls SetDirty, which is overridden here, so a first request is ready before
    // the service registers with the manager.
    LocalClientInformationService::OnConstructed();
    oob.Register("h", *this);
}

OptionalText ClientInformationService::SocialId() const { return state.SocialId(); }

void ClientInformationService::SetDirty() {
    // The request is a snapshot: later changes to the device's facts show up only after another
    // SetDirty. Clearing `oobDone` makes OobBuildRequest offer it again.
    oobRequest = BuildRequest();
    oobDone = false;
    LocalClientInformationService::SetDirty();
}

Dictionary ClientInformationService::BuildRequest() const {
    using Names = ClientInformationNames;
    const system::DeviceInfo &facts = sys.DeviceInfo();
    const Dictionary version{{Names::ApiVersion, APIVersion},
                             {Names::StateVersion, Lenient<int32_t>(env.StartupInfo(), "version").value_or(0)},
                             {Names::AppVersion, ToValue(sys.AppVersion())},
                             {Names::OsVersion, ToValue(OsVersion())},
                             {Names::StoreVersion, ToValue(facts.Store())}};
    const Dictionary device{{Names::DeviceModel, ToValue(facts.DeviceModel())},
                            {Names::DeviceIdentifier, ToValue(facts.DeviceIdentifier())},
                            {Names::DeviceMacAddress, ToValue(facts.MacAddress())}};
    SetUnlessEmpty(device, Names::DeviceOstrel, facts.Ostrel());
    SetUnlessEmpty(device, Names::DevicePlatform, util::PlatformUtils::GetPlatform());
    const Dictionary locale{{Names::GameLocale, ToValue(facts.GameLocale())},
                            {Names::TimeZone, ToValue(facts.TimeZone())},
                            {Names::Country, ToValue(facts.Country())}};
    // Nulls are removed from the version, the locale and the identifiers, but the device part
    // keeps its keys even if their values are null.
    return {{Names::Version, WithoutNulls(version)},
            {Names::Device, device},
            {Names::Locale, WithoutNulls(locale)},
            {Names::Arbitrary, WithoutNulls(identifiers)}};
}

Value ClientInformationService::OobBuildRequest() {
    if (oobDone)
        return nullptr;
    // Remembers which request was handed out. SetDirty assigns a new dictionary instead of
    // changing this one, so a change made in the meantime leaves `oobSent` and `oobRequest`
    // different. `oobDone` isn't set here, so the request is offered on each call until it is.
    oobSent = oobRequest;
    return oobRequest;
}

void ClientInformationService::Describe(TypeDescription<ClientInformationService> type) {
    type.Constructor<const environment::Environment &, oob::OOBManager &, system::SystemServices &,
                     persist::Persistence &, system::SystemAdapter &, state::StateManager &>();
}
DESCRIBED_TYPE(ClientInformationService, "gs.services.ClientInformationService")

}
