/*
 * Turns the advert settings from configuration values into typed fields, and lays a variation over
 * a base configuration. Reading goes from the root down through placements, ad configs and
 * sequences, each type taking its own part. An optional field that stays null means that nothing
 * was said, and ApplyVariation relies on this to tell an inherited setting from one that was
 * given. The lookups at the end return pointers into the maps that FromObject fills.
 */
#include "Game/Adverts/VideoAdsConfigV2.h"

#include "Engine/Services/Configuration/OfferingRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

// Clones the values as well, so that a change to the copy doesn't reach the configuration it came
// from.
static Dictionary CopyOfData(const Dictionary &data) { return Value(data).Clone().AsDictionary(); }

// Wraps a reader so that a value of another type is skipped, and the fields it would have filled
// keep what they had.
template <typename Read>
static auto IfDictionary(Read read) {
    return [read](const Value &value) {
        if (value.IsDictionary())
            read(value);
    };
}

void VideoAdsConfigV2::SequenceStepData::FromObject(const Value &value) {
    // An unreadable value changes nothing. A readable one replaces the rewards, so those of an
    // earlier read are dropped first.
    if (const ConfigReader reader(value); reader) {
        Rewards.clear();
        reader.Read("rewards", Rewards);
    }
}

void VideoAdsConfigV2::Sequence::FromObject(const Value &value) {
    if (const ConfigReader reader(value); reader) {
        // Only the steps are reset. Enabled stays null if it is never given, which lets a
        // variation inherit it.
        Steps.clear();
        reader.Read("enabled", Enabled).Read("steps", Steps);
    }
}

void VideoAdsConfigV2::Properties::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    Active = true;
    reader.Read("active", Active)
        .Read("timeInterval", TimeInterval)
        .Read("viewsPerInterval", ViewsPerInterval)
        .Read("allowOnFirstSessionOfTheDay", AllowOnFirstSessionOfTheDay)
        .Read("probability", Probability)
        .ReadWith("data", IfDictionary([this](const Value &data) {
                      // Keeps all settings, since the placement's handler reads those that aren't read here.
                      Data = CopyOfData(data.AsDictionary());
                      // The sequence is kept twice: raw within Data, and typed in SequenceData. A
                      // merge has to treat both.
                      if (const Value *sequence = Data.Find("sequence"))
                          SequenceData.FromObject(*sequence);
                  }));
}

void VideoAdsConfigV2::Target::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("afterLevel", AfterLevel)
        .Read("beforeLevel", BeforeLevel)
        .Read("minAge", MinAge)
        .Read("maxAge", MaxAge)
        .Read("minLevelAttempts", MinLevelAttempt)
        .Read("maxLevelAttempts", MaxLevelAttempt);
}

// The member-wise copy alone isn't enough for Data, which ApplyVariation goes on to change in the
// clone.
VideoAdsConfigV2::AdConfig VideoAdsConfigV2::AdConfig::Clone() const {
    AdConfig clone = *this;
    clone.Properties.Data = CopyOfData(Properties.Data);
    return clone;
}

void VideoAdsConfigV2::AdConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("order", Order)
        .ReadWith("targeting", IfDictionary([this](const Value &target) { ConfigReader::Into(target, Targeting); }))
        .ReadWith("properties", IfDictionary([this](const Value &given) { ConfigReader::Into(given, Properties); }));
}

// Works on a clone, so base and variation stay as they are. With a base of TimeInterval 60 and
// ViewsPerInterval 3, and a variation that sets only TimeInterval to 30, the result has 30 and 3.
// Order and Active aren't laid over: the result has those of the base.
VideoAdsConfigV2::AdConfig VideoAdsConfigV2::Placement::ApplyVariation(const AdConfig &base,
                                                                       const AdConfig &variation) {
    AdConfig result = base.Clone();
    // The condition asks whether the optional holds a value, not what the value is. So a
    // variation's 0 or false wins over the base: AllowOnFirstSessionOfTheDay of 0 replaces a 1,
    // while null leaves the 1.
    const auto lay = [](auto &target, const auto &over, auto... fields) {
        ((target.*fields = over.*fields ? over.*fields : target.*fields), ...);
    };
    lay(result.Targeting, variation.Targeting, &Target::AfterLevel, &Target::BeforeLevel, &Target::MinAge,
        &Target::MaxAge, &Target::MinLevelAttempt, &Target::MaxLevelAttempt);
    lay(result.Properties, variation.Properties, &Properties::TimeInterval, &Properties::ViewsPerInterval,
        &Properties::AllowOnFirstSessionOfTheDay, &Properties::Probability);
    // Data is merged by its top-level keys: an entry of the variation replaces the base's entry
    // whole, and the base's other keys stay.
    for (const auto &[key, entry] : CopyOfData(variation.Properties.Data))
        result.Properties.Data.Set(key, entry);
    const Sequence &sequence = variation.Properties.SequenceData;
    lay(result.Properties.SequenceData, sequence, &Sequence::Enabled);
    // An empty list counts as not given. A variation can therefore replace the steps or turn the
    // sequence off, but can't empty the list.
    if (!sequence.Steps.empty())
        result.Properties.SequenceData.Steps = sequence.Steps;
    return result;
}

void VideoAdsConfigV2::Placement::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("active", Active)
        .ReadWith("default", IfDictionary([this](const Value &config) {
                      // Starts from a fresh AdConfig, so nothing of a default read earlier
                      // remains.
                      ConfigReader::Into(config, Default.emplace(AdConfig()));
                      // Tests for null, not for false. In the default, silence means that there is
                      // no sequence; in a variation the null is kept, and means that the default
                      // decides.
                      if (auto &isSequence = Default->Properties.SequenceData.Enabled; !isSequence)
                          isSequence = false;
                  }))
        .Read("variations", Variations);
}

void VideoAdsConfigV2::GlobalLimit::FromObject(const Value &value) {
    ConfigReader(value).Read("timeInterval", TimeInterval).Read("viewsPerInterval", ViewsPerInterval);
}

void VideoAdsConfigV2::PlatformAdUnits::FromObject(const Value &value) {
    ConfigReader(value).Read("ios", Ios).Read("android", Android);
}

void VideoAdsConfigV2::FromObject(const Value &value) {
    // The list is a dictionary: its keys are the names of the devices, and its values are ignored.
    const auto readBlacklist = [this](const Value &entries) {
        // The old entries go only once a dictionary has been given, here and in the two readers
        // below.
        blacklist.clear();
        for (const auto &[entry, ignored] : entries.AsDictionary())
            blacklist.insert(std::string(entry));
    };
    const auto readPlacements = [this](const Value &entries) {
        Placements.clear();
        for (const auto &[name, placement] : entries.AsDictionary()) {
            // The entry is created only for a dictionary, so a malformed placement is missing from
            // the map and TryGetPlacement returns null for it.
            if (placement.IsDictionary())
                ConfigReader::Into(placement, Placements[std::string(name)]);
        }
    };
    const auto readLimits = [this](const Value &entries) {
        GlobalLimits.clear();
        // Looks up just the two known kinds; limits under other keys are ignored.
        for (const std::string_view type : {VideoAdsType::INTERSTITIAL, VideoAdsType::REWARD}) {
            ConfigReader(entries).ReadWith(type, IfDictionary([&](const Value &limit) {
                                               ConfigReader::Into(limit, GlobalLimits[std::string(type)]);
                                           }));
        }
    };
    // Reads a switch. A value that isn't a bool changes nothing.
    const auto readSwitch = [](bool &field) {
        return [&field](const Value &given) {
            if (given.Is<bool>())
                field = Convert<bool>(given);
        };
    };
    ConfigReader(value)
        .Read("enabled", enabled)
        .Read("lapsedPayerDays", lapsedPayerDays)
        .ReadWith("blacklist", IfDictionary(readBlacklist))
        .ReadWith("placements", IfDictionary(readPlacements))
        .Read("zones", Zones)
        .Read("apps", Apps)
        .ReadWith("adsInterstitialsEnabled", readSwitch(adsInterstitialsEnabled))
        .ReadWith("ignoreMaxInternalAdLoadFailed", readSwitch(ignoreMaxInternalAdLoadFailed))
        .ReadWith("adUnits",
                  [this](const Value &units) {
                      ConfigReader(units)
                          .ReadInPlace("rewardedVideo", RewardedVideoAdUnit)
                          .ReadInPlace("interstitial", InterstitialAdUnit);
                  })
        .ReadWith("globalLimits", IfDictionary(readLimits));
}

// An empty name gives null, even if the configuration has an entry for it. The pointer leads into
// Placements, so it must not be kept across another FromObject, which may clear the map.
const VideoAdsConfigV2::Placement *VideoAdsConfigV2::TryGetPlacement(std::string_view placement) const {
    const auto found = Placements.find(placement);
    return placement.empty() || found == Placements.end() ? nullptr : &found->second;
}

const VideoAdsConfigV2::GlobalLimit *VideoAdsConfigV2::TryGetGlobalLimit(std::string_view adsType) const {
    const auto found = GlobalLimits.find(adsType);
    return found == GlobalLimits.end() ? nullptr : &found->second;
}

void VideoAdsConfigV2::Describe(TypeDescription<VideoAdsConfigV2> type) {
    type.Interface<IVideoAdsSettings>().Mark(ConfigRootAttribute{"videoAdsV2"});
}
using VideoAdsConfigV2Handler = OfferingRootHandler<VideoAdsConfigV2, IVideoAdsSettings>;
DESCRIBED_TYPE(VideoAdsConfigV2, "Tarrowby.VideoAdsConfigV2")
DESCRIBED_TYPE(VideoAdsConfigV2Handler, "Tarrowby.VideoAdsConfigV2Handler")

}
