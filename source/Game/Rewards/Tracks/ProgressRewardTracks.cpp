/*
 * Builds the reward tracks of a battle pass from configuration and finds the tier that belongs to
 * a progress. Initialize reads the progress scale and creates one ProgressRewardTracks for each
 * track, whose constructor turns the configured entries into tiers. The rewards come from the
 * track's own entries, but the goals come from the scale that the tracks share. Building also
 * tells the model which airships the tracks offer, and asks it which ones to replace by their
 * fallbacks.
 */
#include "Game/Rewards/Tracks/ProgressRewardTracks.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// An index out of range, or an element that is no dictionary, gives default tier data.
ProgressTrack::ProgressTierData ProgressTrack::GetTierData(int32_t index) const {
    const bool has = index >= 0 && index < Count() && stateObj[index].IsDictionary();
    return has ? ProgressTierData(stateObj[index].AsDictionary()) : ProgressTierData();
}

// --- Tiers ---

int32_t ProgressRewardTrack::TrackTier::GetProgress(const std::string &requirementToken) const {
    if (model && requirementToken == progressRequirementToken)
        return model->ProgressToken();
    return model && requirementToken == premiumRequirementToken ? model->PremiumProgressToken() : 0;
}

int32_t ProgressRewardTrack::TrackTier::GetRequirement(const std::string &requirementToken) const {
    if (std::ranges::count(requirementTokens, requirementToken) == 0)
        return -1;
    // Looks the tier up by its number, whereas SetupProgressRequirements goes by its index. The
    // result -1 means that there is no requirement.
    const int32_t position = progressIndex();
    const bool isOnScale = position >= 0 && position < progressTrack.Count();
    return isOnScale ? RequirementAt(position, requirementToken).value_or(-1) : -1;
}

std::optional<int32_t> ProgressRewardTrack::TrackTier::RequirementAt(int32_t position,
                                                                     const std::string &requirementToken) const {
    if (requirementToken == progressRequirementToken)
        return progressTrack[position].progressRequirement();
    if (requirementToken == premiumRequirementToken)
        return progressTrack[position].premiumProgressRequirement();
    // Empty, not 0, so that a caller can tell an unknown token from a requirement of 0.
    return std::nullopt;
}

int32_t ProgressRewardTrack::TrackTier::progressIndex() const {
    // The loop runs only while no index is known, which both reuses an earlier result and stops at
    // the first match. A number that isn't on the scale is searched for again on each call.
    for (int32_t index = 0; _progressIndex == -1 && index < progressTrack.Count(); ++index) {
        if (progressTrack[index].tier() == tier)
            _progressIndex = index;
    }
    return _progressIndex;
}

// --- Tracks ---

static bool ShouldDisplayAirshipReward(const IBattlePassModel &model, const std::string &airshipId) {
    // An airship won in this event stays on display. Without the second test it would turn into
    // its fallbacks as soon as the player owned it.
    return !model.DoesPlayerOwnAirship(airshipId) || model.IsAirshipRewardedInThisEvent(airshipId);
}

// Where an entry has both names, key wins over type and quantity over amount.
static RewardModel CreateRewardModel(const ConfigReader &entry) {
    RewardModel reward({}, 0, Dictionary());
    // Each value may have either of two names, as in a RewardModel.
    entry.ReadDefaulted(entry.Find("key") ? "key" : "type", reward.Key)
        .ReadDefaulted(entry.Find("quantity") ? "quantity" : "amount", reward.Quantity)
        .Read("data", reward.Data);
    return reward;
}

static void TryAddFallbackRewards(const Dictionary &data, RewardModels &rewards) {
    RewardModels fallbacks;
    ConfigReader(data).Read("fallbackRewards", fallbacks);
    rewards.insert(rewards.end(), fallbacks.begin(), fallbacks.end());
}

static RewardModels BuildRewardModels(IBattlePassModel &model, const ConfigReader &tierObj, int32_t tierIndex,
                                      int32_t trackId) {
    List entries;
    tierObj.Read("rewards", entries);
    RewardModels rewards;
    for (const Value &entry : entries) {
        if (!entry.IsDictionary())
            continue;
        const RewardModel reward = CreateRewardModel(ConfigReader(entry));
        // Any reward whose data has an id is treated as an airship.
        const Value *id = reward.FindData("id");
        const std::string airshipId = id ? ConfigReader::To<std::string>(*id, As::ConvertedText) : "";
        if (id && !ShouldDisplayAirshipReward(model, airshipId)) {
            TryAddFallbackRewards(reward.Data, rewards);
            continue;
        }
        rewards.push_back(reward);
        if (id)
            model.AddAirShipReward(trackId, tierIndex, airshipId);
    }
    return rewards;
}

static std::vector<std::string> SetupRequirementTokens(const List &configured) {
    std::vector<std::string> tokens;
    for (const Value &token : configured) {
        if (token.IsText())
            tokens.emplace_back(token.AsText());
    }
    return tokens;
}

// Returns how many of each token the tier requires. The track and progressTrack must list the tiers in the same order,
// since the tier is found by its index, not by its number.
static std::vector<int32_t> SetupProgressRequirements(const ProgressRewardTrack::TrackTier &tier) {
    // A token without a requirement leaves no gap. If the first of two tokens is unknown, the
    // second one's goal gets index 0, and that is the index by which Requirement finds it.
    std::vector<int32_t> requirements;
    for (const std::string &token : tier.requirementTokens) {
        if (const std::optional<int32_t> requirement = tier.RequirementAt(tier.trackIndex, token))
            requirements.push_back(*requirement);
    }
    return requirements;
}

ProgressRewardTracks::ProgressRewardTracks(IBattlePassModel &model, const ProgressTrack &progressTrack,
                                           const Dictionary &rewardsStateObj, std::string rewardTrackId,
                                           int32_t trackId, const std::string &progressRequirementToken,
                                           const std::string &premiumRequirementToken)
    : id(std::move(rewardTrackId)), progressTrack(progressTrack) {
    const RewardTracks::RewardTrackData trackData = RewardTracks(rewardsStateObj)[id];
    ProgressRewardTrack::TrackTier common;
    // Null if the model doesn't implement ITrackTierModel, and then GetProgress returns 0.
    common.model = dynamic_cast<const ITrackTierModel *>(&model);
    common.progressTrack = progressTrack;
    common.progressRequirementToken = progressRequirementToken;
    common.premiumRequirementToken = premiumRequirementToken;
    common.requirementTokens = SetupRequirementTokens(trackData.ProgressRequirements());
    common.originalParentTrackId = id;
    common.trackId = trackId;

    const List entries = trackData.Tiers();
    for (int32_t index = 0; index < int32_t(entries.Count()); ++index) {
        const ConfigReader entry(entries[index]);
        if (!entry)
            continue;
        const auto tier = std::make_shared<ProgressRewardTrack::TrackTier>(common);
        // The index in the configuration, not in tracks, which leaves out invalid entries. If only
        // the second of three is invalid, the third has trackIndex 2 but is tracks[1]. It must be
        // set before SetupProgressRequirements, which reads it.
        tier->trackIndex = index;
        entry.ReadDefaulted("tier", tier->tier);
        tier->rewards = BuildRewardModels(model, entry, index, trackId);
        tier->progressRequirement = SetupProgressRequirements(*tier);
        tracks.push_back(tier);
    }
}

int32_t ProgressRewardTracks::GetTierFromProgress(int32_t progress, int32_t, bool inclusiveProgressRequirement,
                                                  int32_t progressRequirementType) const {
    // Searches from the end for the last goal reached, which relies on ascending goals. With goals
    // 0, 10 and 20, a progress of 10 gives the second tier if inclusive, otherwise the first. The
    // first tier is returned even if its goal isn't reached, and other tiers without this kind of
    // goal are passed over.
    for (int32_t index = LastTrack(); index >= 0; --index) {
        const std::optional<int32_t> goal = tracks[index]->Requirement(progressRequirementType);
        if (index == 0 || (goal && (*goal < progress || (inclusiveProgressRequirement && *goal == progress))))
            return tracks[index]->tier;
    }
    return -1;
}

// --- All tracks ---

void ProgressRewardTracksController::Initialize(IBattlePassModel &model, const List &progressTrackConfig,
                                                const Dictionary &rewardTracksConfig, const std::string &progressItemId,
                                                const std::string &seasonalPremiumItemId) {
    // The scale must be set first, since each track created below gets its goals from it.
    progressTrack = ProgressTrack(progressTrackConfig);
    progressRewardTracks.clear();
    // Counted first because the loop adds an entry for each missing id.
    const int32_t count = int32_t(rewardTracksConfig.Count());
    for (int32_t index = 0; index < count; ++index)
        progressRewardTracks.push_back(std::make_shared<ProgressRewardTracks>(model, progressTrack, rewardTracksConfig,
                                                                              model.GetRewardTrackId(index), index,
                                                                              progressItemId, seasonalPremiumItemId));
}

void ProgressRewardTracksController::Describe(TypeDescription<ProgressRewardTracksController> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(ProgressRewardTracksController, "Tarrowby.ProgressRewardTracksController")

}
