/*
 * Keeps a status for each configured feature, gets its bundle onto the device and creates its
 * service. Requests go through Load, which holds them until the start event, answers settled ones
 * at once, and otherwise queues the callback for Settle. When a download ends, Settle creates the
 * service, sets the status and runs the queue. Changes made through ChangeStatus are dispatched as
 * events. Callbacks keep references to FeatureState, so an entry must not move or vanish once it
 * is added.
 */
#include "Engine/Assets/FeatureService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/Reachability.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

void FeatureService::FeatureState::InstantiateService() {
    // Bundle-only features have no type, so they get no service.
    if (FeatureType)
        FeatureService = Services::Container().CreateInstance(*FeatureType).As<IFeature>();
}

FeatureService::FeatureService(const Config &given) : config(given) {
    Services::Client()->OnConnectionStatusChange.Add(
        {this, [this](const auto &status) { connectionAvailable = status.ConnectionAvailable; }});
    for (const Config::FeatureData &data : config.Features)
        if (data.FeatureType)
            AddFeature(data);
    for (const Config::BundleOnlyFeature &data : config.BundleOnlyFeatures)
        AddBundleOnlyFeature(data);
    // Loads that the loops above have asked for stay in heldRequests until this event.
    Services::Event()->OnNextDispatch(Require(config.OnStartEvent, "OnStartEvent"), this,
                                      &FeatureService::ReleaseHeldRequests);
}

void FeatureService::AddFeature(const Config::FeatureData &data) {
    FeatureState &state = features[data.FeatureType] = {data.AssetBundle, data.FeatureType};
    if (Services::Asset()->IsBundleAvailable(data.AssetBundle)) {
        state.InstantiateService();
        // The service is created now, but Ready and its event wait for the end of the frame. If
        // the status is Ready by then, no second event is sent.
        Services::Async()->AtEndOfFrame({this, [this, &state] { ChangeStatus(state, FeatureStatus::Ready, true); }});
    } else if (data.AutoLoadBundle || (data.validator && data.validator->IsValid())) {
        Load(state, {});
    }
}

void FeatureService::AddBundleOnlyFeature(const Config::BundleOnlyFeature &data) {
    FeatureState &state = bundleOnlyFeatures[data.FeatureName] = {data.AssetBundle};
    Services::Async()->AtEndOfFrame({this, [this, &state] {
                                         if (Services::Asset()->IsBundleAvailable(state.AssetBundle))
                                             ChangeStatus(state, FeatureStatus::Ready, true);
                                     }});
    if (data.AutoLoadBundle)
        Load(state, {});
}

void FeatureService::ReleaseHeldRequests() {
    // Must come first: the held requests call Load again, which would otherwise put them back into
    // the list.
    onStartEventFired = true;
    for (const Action &request : std::exchange(heldRequests, {}))
        Guarded(request);
}

FeatureService::FeatureState &FeatureService::StateOf(const Type &type) {
    const auto found = features.find(&type);
    if (found == features.end())
        throw MissingKeyError(type.FullName() + " is not listed as a feature");
    return found->second;
}

bool FeatureService::IsFeatureReady(const Type &type, bool startDownloadIfNotLoaded) {
    // Read before the load starts, so the answer is false even if LoadFeature makes the feature
    // ready at once.
    const bool isReady = StateOf(type).Status == FeatureStatus::Ready;
    if (!isReady && startDownloadIfNotLoaded)
        LoadFeature(type);
    return isReady;
}

void FeatureService::LoadFeature(const Type &type, Delegate<void(IFeature *)> onLoad) {
    FeatureState &state = StateOf(type);
    // The service is read when the load settles, not now, and is null if none was created.
    Load(state, [&state, onLoad] { onLoad(state.FeatureService.get()); });
}

void FeatureService::CheckFeaturesToLoad() {
    for (const Config::FeatureData &data : config.Features) {
        if (!data.FeatureType)
            continue;
        FeatureState &state = StateOf(*data.FeatureType);
        if (state.Status == FeatureStatus::Ready || state.Status == FeatureStatus::Loading)
            continue;
        // Reached by features that failed or never started. A bundle that has come onto the device
        // in another way settles them without a download.
        if (Services::Asset()->IsBundleAvailable(data.AssetBundle))
            Settle(state, true);
        else if (data.validator && data.validator->IsValid())
            Load(state, {});
    }
}

void FeatureService::LoadBundleOnlyFeature(const std::string &featureName, Delegate<void(bool)> onLoad) {
    if (const auto found = bundleOnlyFeatures.find(featureName); found != bundleOnlyFeatures.end())
        return Load(found->second, [&state = found->second, onLoad] { onLoad(state.Status == FeatureStatus::Ready); });
    Services::GetLogger<FeatureService>().Error("FeatureService got request for [{0}] which does not exist",
                                                featureName);
    onLoad(false);
}

bool FeatureService::IsBundleOnlyFeatureReady(const std::string &featureName, bool startDownloadIfNotLoaded) {
    const auto found = bundleOnlyFeatures.find(featureName);
    const bool isReady = found != bundleOnlyFeatures.end() && found->second.Status == FeatureStatus::Ready;
    if (!isReady && startDownloadIfNotLoaded)
        LoadBundleOnlyFeature(featureName);
    return isReady;
}

bool FeatureService::AreBundlesReady(const std::vector<std::string> &bundleNames, bool startDownloadIfNotLoaded) {
    bool areReady = true;
    // Uses &= and not &&, so that one missing bundle doesn't keep the downloads of the others from
    // starting. The names are those of bundle-only features; an empty list counts as ready.
    for (const std::string &name : bundleNames)
        areReady &= IsBundleOnlyFeatureReady(name, startDownloadIfNotLoaded);
    return areReady;
}

void FeatureService::Load(FeatureState &state, const Action &onSettled) {
    if (!onStartEventFired)
        return heldRequests.push_back([this, &state, onSettled] { Load(state, onSettled); });
    // A failed feature starts over only if MayRetry allows it; otherwise the caller is told of the
    // old failure.
    if (state.Status == FeatureStatus::FailedDownload && MayRetry(state))
        state.Status = FeatureStatus::None;
    if (state.Status == FeatureStatus::Ready || state.Status == FeatureStatus::FailedDownload)
        return onSettled();

    // Queued before the steps below, because Settle may run at once and answers just what is in
    // the queue. While a download runs, further callers only join it.
    waitingForDownloads[&state].push_back(onSettled);
    if (state.Status == FeatureStatus::Loading)
        return;
    const bool hasBundle = !state.HasAssetBundle() || Services::Asset()->IsBundleAvailable(state.AssetBundle);
    // Without a connection, a missing bundle fails right away, and the time before a retry starts
    // anew.
    if (hasBundle || !connectionAvailable)
        return Settle(state, hasBundle);
    // Set before the download starts, so that a result that comes at once isn't overwritten by
    // Loading.
    ChangeStatus(state, FeatureStatus::Loading);
    Services::Asset()->DownloadBundleImmediately(state.AssetBundle,
                                                 {this, [this, &state](bool succeeded) { Settle(state, succeeded); }});
}

bool FeatureService::MayRetry(const FeatureState &state) const {
    return FrameTime::SinceStart() - state.LastDownloadAttempt > SECONDS_BEFORE_RETRY && connectionAvailable &&
           IsInternetReachable();
}

void FeatureService::Settle(FeatureState &state, bool hasBundle) {
    // The constructor may have created the service already. It must not be replaced, since callers
    // may hold pointers to it.
    if (hasBundle && !state.FeatureService)
        Guarded([&] { state.InstantiateService(); });
    if (!hasBundle)
        state.LastDownloadAttempt = FrameTime::SinceStart();
    // Must precede the callbacks, which read the status or the service.
    ChangeStatus(state, hasBundle ? FeatureStatus::Ready : FeatureStatus::FailedDownload);
    // The list is taken out first, so a callback that calls Load can queue again without changing
    // the list being walked.
    for (const Action &onSettled : std::exchange(waitingForDownloads[&state], {}))
        Guarded(onSettled);
}

void FeatureService::ChangeStatus(FeatureState &state, FeatureStatus status, bool isFromConstruction) {
    if (state.Status == status)
        return;
    FeatureStateChangeEvent event;
    event.CurrentState = &state;
    // The new status is stored before the dispatch, so handlers see it in CurrentState.
    event.previousStatus = std::exchange(state.Status, status);
    event.IsFromConstruction = isFromConstruction;
    Services::Event()->Dispatch(event);
}

void FeatureService::Config::FeatureData::Describe(TypeDescription<FeatureData> type) {
    using Self = FeatureData;
    // A new field of FeatureData has to be named here too, to be part of the description.
    type.Fields<&Self::FeatureType, &Self::AssetBundle, &Self::AutoLoadBundle, &Self::validator>();
}

void FeatureService::Config::BundleOnlyFeature::Describe(TypeDescription<BundleOnlyFeature> type) {
    type.Fields<&BundleOnlyFeature::FeatureName, &BundleOnlyFeature::AssetBundle, &BundleOnlyFeature::AutoLoadBundle>();
}

void FeatureService::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::OnStartEvent, &Config::Features, &Config::BundleOnlyFeatures>();
}

void FeatureService::Describe(TypeDescription<FeatureService> type) {
    type.Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(FeatureService, "Norvex.FeatureService")

class FeatureServiceInstaller final : public AssetInstaller {
public:
    void InstallBindings() override {
        Services().Bind<FeatureService>().NonLazy();
        // The service gets a copy, so it doesn't share the installer's own config.
        Services().SetServiceConfigurationObject<FeatureService>(std::make_shared<FeatureService::Config>(config));
    }
    static void Describe(TypeDescription<FeatureServiceInstaller> type) {
        type.Base<AssetInstaller>().Fields<&FeatureServiceInstaller::config>();
    }

private:
    FeatureService::Config config;
};
DESCRIBED_TYPE(FeatureServiceInstaller, "Norvex.FeatureServiceInstaller")

}
