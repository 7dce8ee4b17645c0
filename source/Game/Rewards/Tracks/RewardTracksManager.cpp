/*
 * Creates the state entry of each configured track when the service is built, and afterwards
 * passes lookups by id on to the configuration.
 */
#include "Game/Rewards/Tracks/RewardTracksManager.h"

#include "Game/Rewards/Roots/RewardTracksConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Only a reference is kept, so the configuration object must outlive the manager. SetTrackData
// reaches the state through BaseUser, which therefore has to be available by now.
RewardTracksManager::RewardTracksManager() : config(Require(Norvex::Services::Config()->Get<RewardTracksConfig>())) {
    for (const auto &[id, track] : config.Tracks())
        track->SetTrackData();
}

std::shared_ptr<RewardTrack> RewardTracksManager::GetRewardTrack(std::string_view id) const {
    return config.GetRewardTrack(id);
}

void RewardTracksManager::Describe(TypeDescription<RewardTracksManager> type) {
    type.Interface<IRewardTracksManager>();
}
DESCRIBED_TYPE(RewardTracksManager, "Tarrowby.RewardTracksManager")

using RewardTracksManagerInstaller = Norvex::AbstractServiceInstaller<IRewardTracksManager, RewardTracksManager>;
DESCRIBED_TYPE(RewardTracksManagerInstaller, "Tarrowby.RewardTracksManagerInstaller")

}
