/*
 * Combines the designers' reward tracks with those of the configuration, and looks them up by id.
 * PopulateRewardTracks fills two maps: baseTracks keeps the tracks as defined, and rewardTracks
 * holds the clones that callers see. FromObject changes only the clones, so what one configuration
 * sets doesn't carry over into the next.
 */
#include "Game/Rewards/Roots/RewardTracksConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using namespace Norvex;

// FromObject puts new clones into the map, so a caller that keeps the returned pointer goes on
// holding the old track. Look it up again after a new configuration.
std::shared_ptr<RewardTrack> RewardTracksConfig::GetRewardTrack(std::string_view id) const {
    const auto *track = rewardTracks.Find(id);
    return track ? *track : nullptr;
}

void RewardTracksConfig::PopulateRewardTracks(const std::vector<Ref<RewardTrackDefinition>> &definitions) {
    for (const Ref<RewardTrackDefinition> &definition : definitions) {
        const std::shared_ptr<RewardTrack> track = definition->CreateInstance();
        // If two definitions share an id, the later one replaces the earlier in both maps.
        baseTracks[track->Id()] = track;
        rewardTracks[track->Id()] = track->Clone();
    }
}

void RewardTracksConfig::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    rewardTracks.clear();
    for (const auto &[id, track] : baseTracks)
        rewardTracks[id] = track->Clone();
    for (const auto &[name, entry] : value.AsDictionary()) {
        if (const ConfigReader reader(entry); const Value *id = reader.Find("id")) {
            // Only "id" picks the track; the entry's name plays no part. Two entries with the same
            // id are applied to the same track, one after the other. A null pointer here means
            // that the id is new, so the entry starts from an empty track.
            std::shared_ptr<RewardTrack> &track = rewardTracks[ConfigReader::To<std::string>(*id)];
            if (!track)
                track = std::make_shared<RewardTrack>();
            track->FromObject(entry);
        } else if (reader) {
            Services::GetLogger<RewardTracksConfig>().Error("RewardTracksConfig.FromObject {0} does not have an id",
                                                            Json::Stringify(entry));
        }
    }
}

void RewardTracksConfig::Describe(TypeDescription<RewardTracksConfig> type) {
    type.Mark(ConfigRootAttribute{"rewardTracks"});
}
DESCRIBED_TYPE(RewardTracksConfig, "Tarrowby.RewardTracksConfig")

class RewardTracksConfigHandler final : public ConfigRootHandler<RewardTracksConfig> {
public:
    void Initialize(const Dictionary &config) override {
        ConfigRootHandler::Initialize(config);
        Data()->PopulateRewardTracks(rewardTrackDefinitions);
    }

    static void Describe(TypeDescription<RewardTracksConfigHandler> type) {
        type.Base<ConfigRootHandler<RewardTracksConfig>>().Fields<&RewardTracksConfigHandler::rewardTrackDefinitions>();
    }

private:
    std::vector<Ref<RewardTrackDefinition>> rewardTrackDefinitions;
};
DESCRIBED_TYPE(RewardTracksConfigHandler, "Tarrowby.RewardTracksConfigHandler")

}
