#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Value.h"

namespace Tarrowby {

class RewardTrack;

// A component that makes one reward track out of several of the configuration: of each number it has the tier of the
// first track that has one.
class QuestCombinedRewardTrack final : public DataAsset {
public:
    // The ids of the tracks, the most important first. What is no text is left out. Again after each change of the
    // configuration, which has other tracks then.
    void Initialize(std::string newId, const List &newTrackId);

    // Made when it is first asked for; none as long as there is nothing to combine. From then on it stays the same,
    // since somebody may show its tiers.
    const std::shared_ptr<RewardTrack> &CombinedRewardTrack();

    // Those of the combined track, or 0 without one.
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
