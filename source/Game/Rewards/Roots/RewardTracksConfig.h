#pragma once

#include "Game/Rewards/Tracks/RewardTrack.h"

namespace Tarrowby {

// The reward tracks. Each new configuration starts again from the designers' tracks, and changes them or adds others:
//
//     {"any name": {"id": "season", "trackTiers": [{"tier": 4, "progress": [40], "rewards": [...]}]}}
class RewardTracksConfig final : public Norvex::AbstractConfigRoot {
public:
    using TracksById = Norvex::ConfigMap<std::shared_ptr<RewardTrack>>;

    const TracksById &Tracks() const { return rewardTracks; }
    // Null for an unknown id.
    std::shared_ptr<RewardTrack> GetRewardTrack(std::string_view id) const;
    void PopulateRewardTracks(const std::vector<Ref<RewardTrackDefinition>> &definitions);

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<RewardTracksConfig> type);

private:
    TracksById baseTracks;
    TracksById rewardTracks;
};

}
