/*
 * Merges the reward tracks named by a list of ids into one RewardTrack, and answers questions
 * about tiers and progress from it. The merge is put off until something first asks for the track;
 * after that, Initialize repeats it at once. A repeated merge refills the same object, so pointers
 * to it stay valid. While there is no track, the questions about tiers and progress are answered
 * with 0.
 */
#include "Game/EventKit/Quests/QuestCombinedRewardTrack.h"

#include "Game/Rewards/Tracks/RewardTrack.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <map>

namespace Tarrowby {

void QuestCombinedRewardTrack::Initialize(std::string newId, const List &newTrackId) {
    id = std::move(newId);
    trackId = newTrackId;
    // Before the first use, the new ids are only stored. Once the track exists, it is merged again
    // even for an empty list, which leaves it without tiers instead of removing it.
    if (rewardTrack)
        CombineRewardTracks();
}

const std::shared_ptr<RewardTrack> &QuestCombinedRewardTrack::CombinedRewardTrack() {
    if (!rewardTrack && trackId && !trackId.IsEmpty())
        CombineRewardTracks();
    return rewardTrack;
}

void QuestCombinedRewardTrack::CombineRewardTracks() {
    if (!rewardTrack)
        rewardTrack = std::make_shared<RewardTrack>();
    rewardTrack->SetId(id);
    RewardTrack::Progressions progressions;
    std::map<int32_t, std::shared_ptr<ITrackTier>> tiers;
    for (const Value &name : trackId ? trackId : List()) {
        const auto source =
            name.IsText() ? Norvex::ServiceRef<IRewardTracksManager>()->GetRewardTrack(name.AsText()) : nullptr;
        if (!source)
            continue;
        source->SetParentTrack(rewardTrack.get());
        // Adds only the progressions at positions that earlier tracks don't have. If the first
        // track has 2 and the second has 3, the result is both of the first and the last of the
        // second.
        for (size_t i = progressions.size(); i < source->RewardTrackProgressions().size(); ++i)
            progressions.push_back(source->RewardTrackProgressions()[i]);
        // try_emplace keeps the tier that came first. With tiers 1 and 2 in the first track and 2
        // and 3 in the second, tier 2 is that of the first. Negative tiers are left out.
        for (const auto &tier : source->Tracks())
            if (tier->tier >= 0)
                tiers.try_emplace(tier->tier, tier);
    }
    rewardTrack->SetRewardTrackProgressions(std::move(progressions));
    // The object may still hold the tiers of an earlier merge, so they are removed before the new
    // ones are added. The map hands these over in rising order of their numbers, and they are
    // cloned because the originals belong to the source tracks.
    rewardTrack->SetTracks({});
    for (const auto &[number, tier] : tiers)
        rewardTrack->AddTrack(tier->Clone());
}

int32_t QuestCombinedRewardTrack::GetTierFromProgress(int32_t progress, int32_t lastTrack,
                                                      bool inclusiveProgressRequirement,
                                                      int32_t progressRequirementType) {
    const auto &track = CombinedRewardTrack();
    return track
               ? track->GetTierFromProgress(progress, lastTrack, inclusiveProgressRequirement, progressRequirementType)
               : 0;
}
int32_t QuestCombinedRewardTrack::GetTrackIndexFromTier(int32_t tier) {
    // The condition also makes the track if needed, so rewardTrack can be used directly after it.
    // The methods below rely on this, too.
    return CombinedRewardTrack() ? rewardTrack->GetTrackIndexFromTier(tier) : 0;
}
int32_t QuestCombinedRewardTrack::HighestTierCollected() {
    return CombinedRewardTrack() ? rewardTrack->HighestTierCollected() : 0;
}
int32_t QuestCombinedRewardTrack::MaxProgress(int32_t progressRequirementType) {
    return CombinedRewardTrack() ? rewardTrack->MaxProgress(progressRequirementType) : 0;
}
int32_t QuestCombinedRewardTrack::MaxTier() { return CombinedRewardTrack() ? rewardTrack->MaxTier() : 0; }

void QuestCombinedRewardTrack::Describe(TypeDescription<QuestCombinedRewardTrack> type) {
    type.Base<DataAsset>().Fields<&QuestCombinedRewardTrack::id, &QuestCombinedRewardTrack::trackId>();
}
DESCRIBED_TYPE(QuestCombinedRewardTrack, "Tarrowby.QuestCombinedRewardTrack")

}
