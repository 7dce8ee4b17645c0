#pragma once

#include "Game/Rewards/Tracks/IRewardTrack.h"

#include "Foundation/Asset.h"

namespace Tarrowby {

struct TrackTierDefinition;

// A track from the designers or the configuration. The player's state stores under the track's id what has been
// collected.
class RewardTrack final : public IRewardTrack, public Norvex::IFromObject, public Target {
public:
    using Progressions = std::vector<std::shared_ptr<IRewardTrackProgression>>;
    // A progress index that stands for the sum of all progressions.
    static constexpr int32_t ALL_PROGRESSIONS = -1;

    RewardTrack() = default;
    RewardTrack(std::string id, Progressions progressions)
        : id(std::move(id)), rewardTrackProgressions(std::move(progressions)) {}
    RewardTrack(const std::vector<TrackTierDefinition> &trackDefs, std::string id,
                const std::vector<std::string> &trackProgressions,
                const std::vector<std::string> &progressionInitializationData);
    // Returns a copy with tiers of its own.
    std::shared_ptr<RewardTrack> Clone() const;

    const std::string &Id() const override { return id; }
    void SetId(std::string value) { id = std::move(value); }
    const Progressions &RewardTrackProgressions() const { return rewardTrackProgressions; }
    void SetRewardTrackProgressions(Progressions progressions) { rewardTrackProgressions = std::move(progressions); }

    // --- The tiers, in the order of their numbers ---

    const Tiers &Tracks() const override { return trackTiers; }
    int32_t MaxTier() const override { return trackTiers.empty() ? 0 : trackTiers.back()->tier; }
    int32_t GetIndexForTier(int32_t tier) const { return GetTrackIndexFromTier(tier); }
    void SetTracks(Tiers tiers) { trackTiers = std::move(tiers); }
    // AddTrack and FindAndReplaceTier don't sort the tiers.
    void AddTrack(std::shared_ptr<ITrackTier> tier) { trackTiers.push_back(std::move(tier)); }
    void FindAndReplaceTier(std::shared_ptr<ITrackTier> newTier);
    void SetParentTrack(IRewardTrack *track);

    // --- Progress ---

    // The goal of a tier: 0 if the tier is negative, -1 if it doesn't exist or has no such requirement.
    int32_t GetGoalFromTier(int32_t tier, int32_t progressRequirementIndex) const override;
    int32_t MaxProgress(int32_t progressRequirementType) const;
    // The tier's goal for one of the track's progressions (sources of progress), and the player's progress there. Both
    // are 0 if the tier doesn't have exactly one goal for each progression.
    int32_t GetGoalForTierIndex(int32_t tierIndex, int32_t progressIndex) const;
    int32_t GetEarnedForTierIndex(int32_t tierIndex, int32_t progressIndex) const;
    // The progress in the first unearned or uncollected tier, as a share of its goal. Once all tiers are collected, the
    // progress in the first one.
    float GetCurrentProgress(int32_t progressIndex) const;
    // Returns the first tier whose goal is above the progress or, with inclusiveProgressRequirement, equals it. If
    // there is none before the index lastTrack, returns the tier there. A lastTrack of -1 means the last tier.
    int32_t GetTierFromProgress(int32_t progress, int32_t lastTrack, bool inclusiveProgressRequirement,
                                int32_t progressRequirementType) const override;
    // Whether the progress has reached the goals of all tiers before this one. So the first tier passes from the start.
    bool CheckTierRequirements(int32_t tier, int32_t rewardTrackProgressionIndex) const;
    bool IsAvailable(const std::vector<int32_t> &progressRequirements) const;

    // --- The player's state; -1 is no tier ---

    // Creates the track's entry in the state.
    void SetTrackData() const;
    // The last tier before the first one that isn't earned. This call also stores it in the state.
    int32_t HighestTierEarned() const;
    int32_t HighestTierCollected() const;
    // Whether the previous tier has been collected. The tier itself need not be earned.
    bool IsClaimable(const ITrackTier &trackTier) const;
    void CollectTier(int32_t tier) const;

    // Adds tiers, or replaces those with the same number.
    void FromObject(const Value &value) override;

private:
    void ReadTiers(const Value &tiers);
    void SortTiers();
    int32_t ProgressAt(int32_t index) const;
    int32_t SumForTier(int32_t tierIndex, int32_t progressIndex, const std::function<int32_t(int32_t)> &at) const;

    std::string id;
    Tiers trackTiers;
    Progressions rewardTrackProgressions;
};

// A tier that asks its track for the player's progress. Without a track, that throws a MissingReferenceError.
class TrackTier final : public ITrackTier, public Norvex::IFromObject {
public:
    explicit TrackTier(RewardTrack &track) : parentTrack(&track) { originalParentTrackId = track.Id(); }
    TrackTier(int32_t number, Norvex::RewardModels given, std::vector<int32_t> requirement, RewardTrack &track);

    int32_t HighestTierEarned() const { return parentTrack->HighestTierEarned(); }
    bool IsEarned() const override { return parentTrack->CheckTierRequirements(tier, 0); }
    bool IsAvailable() const override { return parentTrack->IsAvailable(progressRequirement); }
    bool IsCollected() const override { return parentTrack->HighestTierCollected() >= tier; }
    bool IsClaimable() const { return parentTrack->IsClaimable(*this); }
    void Collect() override { parentTrack->CollectTier(tier); }
    void SetParentTrack(IRewardTrack *track) override { parentTrack = dynamic_cast<RewardTrack *>(track); }
    std::shared_ptr<ITrackTier> Clone() const override { return CloneAs(*this); }

    void FromObject(const Value &value) override;

private:
    Ref<RewardTrack> parentTrack;
};

struct TrackTierDefinition {
    int32_t tier = 0;
    Norvex::RewardModels reward;
    std::vector<int32_t> progressRequirement;

    std::shared_ptr<TrackTier> CreateInstance(RewardTrack &track) const;
    static void Describe(TypeDescription<TrackTierDefinition> type);
};

class RewardTrackDefinition final : public DataAsset {
public:
    std::string id;
    std::vector<TrackTierDefinition> tracks;
    // Names of progression classes, and the initialisation data for each. Unknown classes are skipped.
    std::vector<std::string> trackProgressions;
    std::vector<std::string> progressionInitializationData;

    std::shared_ptr<RewardTrack> CreateInstance() const;
    static void Describe(TypeDescription<RewardTrackDefinition> type);
};

// Reads a number from the player's state, by its path.
class UserStateTrackProgression final : public IRewardTrackProgression {
public:
    void Initialize(const std::string &initializationData) override { userDataPath = initializationData; }
    int32_t CurrentProgress() const override;

    static void Describe(TypeDescription<UserStateTrackProgression> type);

private:
    std::string userDataPath;
};

}
