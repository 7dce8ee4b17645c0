#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Validators.h"

#include <map>

namespace Norvex {

enum class FeatureStatus : int32_t { None, Ready, Loading, FailedDownload };

// A part of the game that is created only once its bundle is on the device.
class IFeature {
public:
    virtual ~IFeature() = default;
};

// Provides optional parts of the game, and downloads their bundles on request. A feature is a class with a bundle, or
// only a named bundle.
//
//     if (features->IsFeatureReady<SeasonFeature>(true))
//         features->GetFeature<SeasonFeature>()->ShowBadge();
//
// Loads wait for the OnStartEvent. After a failure, no download is tried for half a minute. A class that is not listed
// causes a MissingKeyError.
class FeatureService : public Target {
public:
    static constexpr float SECONDS_BEFORE_RETRY = 30;

    struct Config {
        struct FeatureData {
            const Type *FeatureType = nullptr;
            // The bundle that the feature needs; may be empty.
            std::string AssetBundle;
            // The feature is loaded without being requested if this is true, or if the validator is valid.
            bool AutoLoadBundle = false;
            Ref<AssetValidator> validator;
            static void Describe(TypeDescription<FeatureData> type);
        };
        struct BundleOnlyFeature {
            std::string FeatureName;
            std::string AssetBundle;
            bool AutoLoadBundle = false;
            static void Describe(TypeDescription<BundleOnlyFeature> type);
        };

        const Type *OnStartEvent = nullptr;
        std::vector<FeatureData> Features;
        std::vector<BundleOnlyFeature> BundleOnlyFeatures;
        static void Describe(TypeDescription<Config> type);
    };

    struct FeatureState {
        std::string AssetBundle;
        // Null for a feature that is only a bundle.
        const Type *FeatureType = nullptr;
        FeatureStatus Status = FeatureStatus::None;
        std::shared_ptr<IFeature> FeatureService = nullptr;
        // The time of the last failure, in seconds of game time.
        float LastDownloadAttempt = 0;

        bool HasAssetBundle() const { return !AssetBundle.empty(); }
        void InstantiateService();
    };

    struct FeatureStateChangeEvent : GameEvent<FeatureStateChangeEvent> {
        const FeatureState *CurrentState = nullptr;
        FeatureStatus previousStatus = FeatureStatus::None;
        // Whether the bundle was already on the device when the feature was listed.
        bool IsFromConstruction = false;
    };

    explicit FeatureService(const Config &config);
    static void Describe(TypeDescription<FeatureService> type);

    // --- Features with a class ---

    bool IsFeatureReady(const Type &type, bool startDownloadIfNotLoaded);
    template <typename T>
    bool IsFeatureReady(bool startDownloadIfNotLoaded) {
        return IsFeatureReady(Type::Of<T>(), startDownloadIfNotLoaded);
    }
    template <typename T>
    FeatureStatus GetFeatureStatus() {
        return StateOf(Type::Of<T>()).Status;
    }
    // Returns null unless the feature is ready.
    template <typename T>
    T *GetFeature() {
        const FeatureState &state = StateOf(Type::Of<T>());
        return state.Status == FeatureStatus::Ready ? dynamic_cast<T *>(state.FeatureService.get()) : nullptr;
    }
    // onLoad gets null if the feature fails to load.
    void LoadFeature(const Type &type, Delegate<void(IFeature *feature)> onLoad = {});
    template <typename T>
    void LoadFeature(Delegate<void(T *feature)> onLoad = {}) {
        LoadFeature(Type::Of<T>(), [onLoad](IFeature *feature) { onLoad(dynamic_cast<T *>(feature)); });
    }
    // Checks all features: those whose bundles are on the device become ready, and those whose validators hold are
    // loaded.
    void CheckFeaturesToLoad();

    // --- Features that are only a bundle ---

    void LoadBundleOnlyFeature(const std::string &featureName, Delegate<void(bool isReady)> onLoad = {});
    bool IsBundleOnlyFeatureReady(const std::string &featureName, bool startDownloadIfNotLoaded);
    bool AreBundlesReady(const std::vector<std::string> &bundleNames, bool startDownloadIfNotLoaded);

private:
    void AddFeature(const Config::FeatureData &data);
    void AddBundleOnlyFeature(const Config::BundleOnlyFeature &data);
    void ReleaseHeldRequests();
    FeatureState &StateOf(const Type &type);

    // Calls back when the feature is ready, or its download has failed.
    void Load(FeatureState &state, const Action &onSettled);
    bool MayRetry(const FeatureState &state) const;
    void Settle(FeatureState &state, bool hasBundle);
    void ChangeStatus(FeatureState &state, FeatureStatus status, bool isFromConstruction = false);

    const Config config;
    std::map<const Type *, FeatureState> features;
    std::map<std::string, FeatureState> bundleOnlyFeatures;
    std::vector<Action> heldRequests;
    std::map<const FeatureState *, std::vector<Action>> waitingForDownloads;
    bool onStartEventFired = false;
    bool connectionAvailable = true;
};

}
