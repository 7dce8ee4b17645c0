#include "GameServices/system/HostsideSystemServices.h"

#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Lenient.h"
#include "Foundation/Preferences.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/InternalOstrelHelper.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Screen.h"

namespace gs::system {

namespace {

constexpr std::string_view gameLocalePreference = "gameLocalePreference";

OptionalText DescriptorText(const environment::Environment &env, std::string_view key) {
    return Lenient<std::string>(env.StartupInfo(), key);
}

SceneObject *NewLastingObject(std::string_view name) {
    SceneObject *object = SceneObject::New(name);
    object->SurviveSceneLoads();
    return object;
}

}

HostsideDeviceInfo::HostsideDeviceInfo(const environment::Environment &env, SystemAdapter &adapter,
                                       OptionalText timezone, OptionalText gameLocale, OptionalText country,
                                       OptionalText ostrel)
    : env(env), adapter(adapter) {
    OptionalText identifier = DescriptorText(env, "deviceIdentifier");
    if (!identifier)
        identifier = DescriptorText(env, "socialId");
    deviceIdentifier = env.Qualify(identifier ? identifier : Device::UniqueId());
    timeZone = std::move(timezone);
    osVersion = Device::OperatingSystem();
    vendorIdentifier = adapter.GetVendorIdentifier();
    macAddress = env.Qualify(adapter.GetMACAddress());
    locale = DescriptorText(env, "locale");
    store = DescriptorText(env, "store");
    this->gameLocale = std::move(gameLocale);
    this->country = std::move(country);
    this->ostrel = std::move(ostrel);
    deviceModel = Device::Model();
    deviceFamily = adapter.GetDeviceFamily().value_or(*deviceModel);
    platform = adapter.GetPlatform();
    screenWidth = Screen::Width();
    screenHeight = Screen::Height();
    UpdateAdvertisingIdentifier();
}

void HostsideDeviceInfo::UpdateAdvertisingIdentifier() {
    adapter.GetAdvertisingIdentifierAsync(
        env, *this, {this, [this](const OptionalText &identifier) { SetAdvertisingIdentifier(identifier); }});
}

void HostsideSystemServicesComponent::DeeplinkCalled(const std::string &deeplink) {
    if (services)
        services->OnDeeplinkCalled(deeplink);
}

void HostsideSystemServicesComponent::OnApplicationPause(bool isPaused) {
    if (!services)
        return;
    services->logger.Debug(isPaused ? "OnBackground()" : "OnForeground()");
    services->Announce(isPaused ? services->OnBackground : services->OnForeground);
}

void HostsideSystemServicesComponent::OnApplicationQuit() {
    if (!services)
        return;
    services->logger.Debug("OnQuit");
    services->Announce(services->OnQuit);
}

void HostsideSystemServicesComponent::OnUpdate() {
    if (services)
        services->timers.RunDue();
    // A timer may have ended the client, so this checks again.
    if (services)
        services->Announce(services->OnUpdate);
}

void HostsideSystemServicesComponent::Describe(TypeDescription<HostsideSystemServicesComponent> type) {
    type.Base<Component>().Methods<&HostsideSystemServicesComponent::DeeplinkCalled>();
}
DESCRIBED_TYPE(HostsideSystemServicesComponent, "gs.system.HostsideSystemServicesComponent")

void FixedUpdateDispatcher::OnFixedStep() { OnFixedUpdate.Raise({FrameTime::FixedDelta()}); }

HostsideSystemServices::HostsideSystemServices(const environment::Environment &env, SystemAdapter &adapter)
    : AbstractSystemServices(env, adapter) {
    for (const std::string_view key : {"appVersion", "locale", "store"}) {
        if (!env.StartupInfo().Has(key))
            throw APIError("Missing required identifier {0}", key);
    }
    FindFolders();
    const OptionalText gameLocale = Preferences::Current().Has(gameLocalePreference)
                                        ? Preferences::Current().GetText(gameLocalePreference)
                                        : DescriptorText(env, "locale");
    deviceInfo.emplace(env, adapter, CurrentTimeZone(), gameLocale, std::nullopt,
                       InternalOstrelHelper(adapter).OSTREL());
}

void HostsideSystemServices::FindFolders() {
    persistentDataPath = env.QualifyPath(Folders::PersistentData());
    // A client with an identifier has a subfolder of its own in each folder, so that it never takes another client's
    // files. Unlike QualifyPath, `own` doesn't create it, as nothing may be added to the content folder.
    const OptionalText identifier = DescriptorText(env, "identifier");
    const auto own = [&](const std::filesystem::path &folder) { return identifier ? folder / *identifier : folder; };
    streamingAssetsPath = own(absolute(Folders::Content()));
    for (const std::filesystem::path &folder : adapter.AlternativePersistentDataPaths())
        alternativePaths.push_back(own(folder));
}

void HostsideSystemServices::OnConstructed() {
    host = NewLastingObject(*env.Qualify("gsHostsideSystemServices"));
    auto &component = *host->AddComponent<HostsideSystemServicesComponent>();
    component.SetServices(this);
    if (data::Data::Opt<bool>(env.StartupInfo(), "enableDeeplinks", true))
        adapter.InitDeeplinks(component);

    fixedUpdateHost = NewLastingObject("gsFixedUpdateDispatcher");
    fixedUpdateHost->AddComponent<FixedUpdateDispatcher>()->OnFixedUpdate.Add(
        {this, [this](const FixedUpdateEventArgs &args) { RaiseFixedUpdate(args); }});
}

void HostsideSystemServices::OnDispose() {
    initialized = false;
    timers.Stop();
    DestroyImmediate(host);
    DestroyImmediate(fixedUpdateHost);
}

void HostsideSystemServices::Announce(const Signal<SystemServices> &event) const {
    if (initialized)
        Raise(event);
}

Action HostsideSystemServices::DelayedExecution(int64_t delay, Action action) {
    return timers.Start(delay, std::move(action), IsMainThread());
}

int64_t HostsideSystemServices::RuntimeInMilliseconds() const {
    return (Clock::Current().Monotonic() - builtAt).Ticks() / TimeSpan::TicksPerMillisecond;
}

void HostsideSystemServices::SetGameLocale(const std::string &locale) {
    deviceInfo->SetGameLocale(locale);
    Preferences::Current().SetText(gameLocalePreference, locale);
    Announce(OnChangeGameLocale);
}

std::filesystem::path HostsideSystemServices::GetUniqueTempPath() const {
    return Folders::Cache() / ToText(EpochMilliseconds());
}

int64_t HostsideSystemServices::GetFileInfoLength(const std::filesystem::path &fileName) const {
    if (!IsEditor() && !IsMobilePlatform() && adapter.GetPlatform() != Platform::StandaloneWindows)
        return -1;
    std::error_code error;
    const auto length = file_size(fileName, error);
    if (error)
        throw FileError(Format("Cannot tell the length of {0}: {1}", fileName.string(), error.message()));
    return int64_t(length);
}

std::string HostsideSystemServices::DeviceModel() const { return Device::Model(); }

bool HostsideSystemServices::IsEditor() const { return Hostside::Platform::IsEditor; }

void HostsideSystemServices::LogInfo(std::string_view message) const { Console::Log(env.QualifyMessage(message)); }

void HostsideSystemServices::LogWarning(std::string_view message) const {
    Console::Warning(env.QualifyMessage(message));
}

void HostsideSystemServices::LogError(std::string_view message) const { Console::Error(env.QualifyMessage(message)); }

void HostsideSystemServices::LogException(const std::exception_ptr &exception) const { Console::Exception(exception); }

void HostsideSystemServices::Describe(TypeDescription<HostsideSystemServices> type) {
    type.Constructor<const environment::Environment &, SystemAdapter &>();
}
DESCRIBED_TYPE(HostsideSystemServices, "gs.system.HostsideSystemServices")

}
