#pragma once

#include "Engine/Rewards/RewardModel.h"

// A reward track is a row of tiers, each with its rewards and the progress that it needs.
namespace Tarrowby {

class IRewardTrack;

class ITrackTier {
public:
    virtual ~ITrackTier() = default;

    // The tier's number, which may differ from its index.
    int32_t tier = 0;
    Norvex::RewardModels rewards;
    // The tier's goals. The first counts for IsEarned(). A second one, such as the token of a paid pass, counts for
    // IsAvailable().
    std::vector<int32_t> progressRequirement;
    std::string originalParentTrackId;

    virtual bool IsEarned() const = 0;
    virtual bool IsAvailable() const = 0;
    virtual bool IsCollected() const = 0;
    // Only marks the tier as collected. The caller grants the rewards.
    virtual void Collect() = 0;
    virtual void SetParentTrack(IRewardTrack *track) = 0;
    virtual std::shared_ptr<ITrackTier> Clone() const = 0;

    int32_t CompareTo(const ITrackTier &other) const { return tier - other.tier; }
    // Empty if the tier has no progressRequirement at this index.
    std::optional<int32_t> Requirement(int32_t index) const {
        const bool has = index >= 0 && index < std::ssize(progressRequirement);
        return has ? std::optional(progressRequirement[index]) : std::nullopt;
    }

protected:
    template <typename Tier>
    static std::shared_ptr<ITrackTier> CloneAs(const Tier &original) {
        const auto clone = std::make_shared<Tier>(original);
        for (Norvex::RewardModel &reward : clone->rewards)
            reward = *reward.Clone();
        return clone;
    }
};

class IRewardTrack {
public:
    using Tiers = std::vector<std::shared_ptr<ITrackTier>>;

    virtual ~IRewardTrack() = default;

    virtual const std::string &Id() const = 0;
    virtual const Tiers &Tracks() const = 0;
    virtual int32_t MaxTier() const = 0;
    virtual int32_t GetGoalFromTier(int32_t tier, int32_t progressRequirementIndex) const = 0;
    // Returns the number of the tier at this progress, or -1 if the track has no tiers. Depending on the kind of track,
    // that is the last tier reached, or the next one to reach.
    virtual int32_t GetTierFromProgress(int32_t progress, int32_t lastTrack, bool inclusiveProgressRequirement,
                                        int32_t progressRequirementType) const = 0;

    // Both return a tier's index in Tracks(), or -1 if there is none.
    int32_t LastTrack() const { return int32_t(Tracks().size()) - 1; }
    int32_t GetTrackIndexFromTier(int32_t tier) const {
        const auto found = std::ranges::find(Tracks(), tier, &ITrackTier::tier);
        return found != Tracks().end() ? int32_t(found - Tracks().begin()) : -1;
    }
    // The numbers of all tiers that are earned, available and have rewards, collected or not.
    std::vector<int32_t> TrackTierAvailableForReward() const {
        std::vector<int32_t> numbers;
        for (const auto &tier : Tracks()) {
            if (tier->IsEarned() && tier->IsAvailable() && !tier->rewards.empty())
                numbers.push_back(tier->tier);
        }
        return numbers;
    }
};

// Where a track's progress comes from. Track definitions name the subclass by its full class name.
class IRewardTrackProgression {
public:
    virtual ~IRewardTrackProgression() = default;

    virtual void Initialize(const std::string &initializationData) = 0;
    virtual int32_t CurrentProgress() const = 0;
};

}
