#pragma once

#include "Game/Rewards/Tracks/IRewardTrack.h"

#include "Engine/State/UntypedDictionaryWrapper.h"
#include "Foundation/Asset.h"

// The tracks of a pass, such as a free and a premium one, which share one scale of progress. They come from the event's
// configuration, and ask the event for progress and claims.
namespace Tarrowby {

class ITrackTierModel {
public:
    virtual ~ITrackTierModel() = default;

    virtual int32_t ProgressToken() const = 0;
    virtual int32_t PremiumProgressToken() const = 0;
    // Whether the player has claimed the reward of a tier, given by the index of the track and that of the tier in it.
    virtual bool HasClaimedReward(int32_t trackId, int32_t trackIndex) const = 0;
};

class IBattlePassModel {
public:
    virtual ~IBattlePassModel() = default;

    virtual std::string GetRewardTrackId(int32_t index) const = 0;
    virtual bool DoesPlayerOwnAirship(const std::string &airshipId) const = 0;
    virtual bool IsAirshipRewardedInThisEvent(const std::string &airshipId) const = 0;
    virtual void AddAirShipReward(int32_t trackId, int32_t tier, const std::string &airshipId) = 0;
};

// The total progress that each tier requires: [{"tier": 0, "progress": 0, "premiumProgress": 1}, ...]. Copies share the
// same list.
class ProgressTrack {
public:
    class ProgressTierData : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        int32_t tier() const { return GetOrSetDefault<int32_t>("tier", 0); }
        int32_t progressRequirement() const { return GetOrSetDefault<int32_t>("progress", 0); }
        int32_t premiumProgressRequirement() const { return GetOrSetDefault<int32_t>("premiumProgress", 0); }
    };

    ProgressTrack() = default;
    explicit ProgressTrack(const List &tiers) : stateObj(tiers ? tiers : List()) {}

    int32_t Count() const { return int32_t(stateObj.Count()); }
    // All values are 0 for an index out of range.
    ProgressTierData GetTierData(int32_t index) const;
    ProgressTierData operator[](int32_t index) const { return GetTierData(index); }
    int32_t MaxProgress() const { return GetTierData(Count() - 1).progressRequirement(); }
    int32_t MaxTier() const { return GetTierData(Count() - 1).tier(); }

private:
    List stateObj;
};

// The tracks by id: {"free": {"tiers": [{"tier": 0, "rewards": [...]}], "ProgressRequirements": ["stars"]}}. Reading a
// missing entry adds it.
class RewardTracks : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    class RewardTrackData : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        List Tiers() const { return GetList("tiers", true); }
        List ProgressRequirements() const { return GetList("ProgressRequirements", true); }
    };

    using AbstractUntypedDictionaryWrapper::AbstractUntypedDictionaryWrapper;

    RewardTrackData GetRewardTrackData(const std::optional<std::string> &id) const { return RewardTrackData(dict, id); }
    RewardTrackData operator[](const std::optional<std::string> &id) const { return GetRewardTrackData(id); }
};

namespace ProgressRewardTrack {

// A tier of the track. The progress that it requires is listed in progressTrack, by tier number. A tier that isn't
// listed there requires none.
class TrackTier final : public ITrackTier {
public:
    // May be null. Must outlive the tier.
    const ITrackTierModel *model = nullptr;
    ProgressTrack progressTrack;
    std::string progressRequirementToken;
    std::string premiumRequirementToken;
    // The tokens that the player needs for this track, such as "SeasonPassToken". Listed in its "ProgressRequirements".
    std::vector<std::string> requirementTokens;
    // The index of the track, and the index of this tier in it.
    int32_t trackId = 0;
    int32_t trackIndex = 0;

    bool IsEarned() const override { return CheckProgressRequirement(progressRequirementToken); }
    bool IsAvailable() const override { return CheckProgressRequirement(premiumRequirementToken); }
    bool IsCollected() const override { return model && model->HasClaimedReward(trackId, trackIndex); }
    // Does nothing, because the event does the claiming.
    void Collect() override {}
    void SetParentTrack(IRewardTrack *) override {}
    std::shared_ptr<ITrackTier> Clone() const override { return CloneAs(*this); }

    bool CheckProgressRequirement(const std::string &token) const {
        return GetProgress(token) >= GetRequirement(token);
    }
    int32_t GetProgress(const std::string &requirementToken) const;
    // The progress that the tier requires, or -1 if it requires none.
    int32_t GetRequirement(const std::string &requirementToken) const;
    // The requirement at this position in progressTrack. Empty for an unknown token.
    std::optional<int32_t> RequirementAt(int32_t position, const std::string &requirementToken) const;
    // The index of this tier's entry in progressTrack, or -1 if it has none.
    int32_t progressIndex() const;
    void SetProgressIndex(int32_t index) { _progressIndex = index; }

private:
    mutable int32_t _progressIndex = -1;
};

}

// One track of a pass. An airship reward that the player already has from elsewhere is replaced by the
// "fallbackRewards" in its data.
class ProgressRewardTracks final : public IRewardTrack {
public:
    ProgressRewardTracks(IBattlePassModel &model, const ProgressTrack &progressTrack, const Dictionary &rewardsStateObj,
                         std::string rewardTrackId, int32_t trackId, const std::string &progressRequirementToken,
                         const std::string &premiumRequirementToken);

    const std::string &Id() const override { return id; }
    const Tiers &Tracks() const override { return tracks; }
    int32_t MaxTier() const override { return progressTrack.MaxTier(); }
    // The progress that a tier requires. `tier` is an index into progressTrack, not the tier's number.
    int32_t GetGoalFromTier(int32_t tier, int32_t) const override { return progressTrack[tier].progressRequirement(); }
    // The highest tier whose requirement is passed, or the first tier.
    int32_t GetTierFromProgress(int32_t progress, int32_t lastTrack, bool inclusiveProgressRequirement,
                                int32_t progressRequirementType) const override;

private:
    std::string id;
    ProgressTrack progressTrack;
    Tiers tracks;
};

class ProgressRewardTracksController final : public DataAsset {
public:
    // Builds all tracks anew from the configuration.
    void Initialize(IBattlePassModel &model, const List &progressTrackConfig, const Dictionary &rewardTracksConfig,
                    const std::string &progressItemId, const std::string &seasonalPremiumItemId);

    const std::vector<std::shared_ptr<IRewardTrack>> &RewardTracks() const { return progressRewardTracks; }
    int32_t MaxTier() const { return progressTrack.MaxTier(); }
    int32_t MaxProgress() const { return progressTrack.MaxProgress(); }

    static void Describe(TypeDescription<ProgressRewardTracksController> type);

private:
    ProgressTrack progressTrack;
    std::vector<std::shared_ptr<IRewardTrack>> progressRewardTracks;
};

}
