#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Value.h"

namespace Tarrowby {

class RewardTrack;

// A component that makes one reward track out of several of the configuration: each tier comes from the first track
// that has a tier of this number.
class QuestCombinedRewardTrack final : public DataAsset {
public:
    // Sets the tracks to combine by their ids, the most important first. Ids that are no texts are left out. To be
    // called again after each change of the configuration, which makes new tracks.
    void Initialize(std::string newId, const List &newTrackId);

    // The combined track, which is made at the first call; null as long as there is nothing to combine. From then on it
    // stays the same object, since its tiers may be on the screen.
    const std::shared_ptr<RewardTrack> &CombinedRewardTrack();

    // Returns the tier of the combined track for this progress; 0 if there is no track.
    int32_t GetTierFromProgress(int32_t progress, int32_t lastTrack, bool inclusiveProgressRequirement,
                                int32_t progressRequirementType);
    int32_t GetTrackIndexFromTier(int32_t tier);
    int32_t HighestTierCollected();
    int32_t MaxProgress(int32_t progressRequirementType);
    int32_t MaxTier();

    static void Describe(TypeDescription<QuestCombinedRewardTrack> type);

private:
    void CombineRewardTracks();

    std::string id;
    List trackId;
    std::shared_ptr<RewardTrack> rewardTrack;
};

}
