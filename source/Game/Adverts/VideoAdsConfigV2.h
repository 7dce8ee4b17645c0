#pragma once

#include "Game/Adverts/IVideoAdsSettings.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/Configuration/ConfigMap.h"

#include <map>
#include <set>

namespace Tarrowby {

// The two kinds of adverts: one that a player asks for, to get a reward, and one that comes between two screens.
struct VideoAdsType {
    static constexpr std::string_view REWARD = "reward";
    static constexpr std::string_view INTERSTITIAL = "interstitial";
};

// Where adverts play, for whom and how often. How designers use it is told in content/adverts/README.md.
class VideoAdsConfigV2 final : public Norvex::AbstractConfigRoot, public IVideoAdsSettings {
public:
    struct SequenceStepData {
        Norvex::RewardModels Rewards;

        void FromObject(const Value &value);
    };
    // Several adverts in a row, each with its own rewards.
    struct Sequence {
        std::optional<bool> Enabled;
        std::vector<SequenceStepData> Steps;

        void FromObject(const Value &value);
    };

    struct Properties {
        // Null until the settings are read; then true, unless they say otherwise.
        std::optional<bool> Active;
        // After ViewsPerInterval adverts, the next one must wait until TimeInterval seconds after the last. Any pause
        // of this length restarts the count.
        std::optional<int32_t> TimeInterval;
        std::optional<int32_t> ViewsPerInterval;
        // Whether the advert may play in the first session of a day: 0 forbids it.
        std::optional<int32_t> AllowOnFirstSessionOfTheDay;
        std::optional<float> Probability;
        // The settings that the placement's handler reads, including the sequence.
        Dictionary Data;
        Sequence SequenceData;

        void FromObject(const Value &value);
    };

    // The players for whom a configuration is meant. Bounds below 1 are ignored.
    struct Target {
        // Exclusive bounds of the unlocked level.
        std::optional<int32_t> AfterLevel;
        std::optional<int32_t> BeforeLevel;
        // Whole days since the game was installed.
        std::optional<int32_t> MinAge;
        std::optional<int32_t> MaxAge;
        // The player's attempts at the current level.
        std::optional<int32_t> MinLevelAttempt;
        std::optional<int32_t> MaxLevelAttempt;

        bool operator==(const Target &) const = default;
        void FromObject(const Value &value);
    };

    struct AdConfig {
        // Where several variations set the same thing, the highest order wins.
        int32_t Order = 0;
        Target Targeting;
        VideoAdsConfigV2::Properties Properties;

        AdConfig Clone() const;
        void FromObject(const Value &value);
    };

    struct Placement {
        bool Active = false;
        std::optional<AdConfig> Default;
        Norvex::ConfigMap<AdConfig> Variations;

        // Returns the base's settings, or the variation's where it has its own.
        static AdConfig ApplyVariation(const AdConfig &base, const AdConfig &variation);
        void FromObject(const Value &value);
    };

    struct GlobalLimit {
        int32_t TimeInterval = 0;
        int32_t ViewsPerInterval = 0;

        void FromObject(const Value &value);
    };
    // The id of an ad unit on each platform. If null, MaxAdService uses a built-in id.
    struct PlatformAdUnits {
        std::optional<std::string> Ios;
        std::optional<std::string> Android;

        void FromObject(const Value &value);
    };
    // The ad network's names of the placements, by the game's names.
    using Zone = std::map<std::string, std::string, std::less<>>;

    bool enabled = false;
    bool adsInterstitialsEnabled = false;
    // Parts of the names of devices that show no adverts.
    std::set<std::string> blacklist;
    int32_t lapsedPayerDays = 0;
    // Ignores failures to load that the mediation reports while nothing is being loaded.
    bool ignoreMaxInternalAdLoadFailed = false;
    std::map<std::string, Placement, std::less<>> Placements;
    // By platform: "ios", "android", "amazon".
    std::map<std::string, Zone, std::less<>> Zones;
    std::map<std::string, std::string> Apps;
    // By VideoAdsType.
    std::map<std::string, GlobalLimit, std::less<>> GlobalLimits;
    PlatformAdUnits RewardedVideoAdUnit;
    PlatformAdUnits InterstitialAdUnit;

    // Null if not configured.
    const Placement *TryGetPlacement(std::string_view placement) const;
    const GlobalLimit *TryGetGlobalLimit(std::string_view adsType) const;
    int32_t LapsedPayerDays() const override { return lapsedPayerDays; }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<VideoAdsConfigV2> type);
};

}
