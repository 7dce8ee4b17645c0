#pragma once

#include "Game/Retention/ReturningPlayerGiftsModel.h"

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

class RewardTrack;

// The older kind of gifts for a player who comes back: one row, whose gifts are the tiers of a reward track. What the
// player has spent before the event decides on the track. Opening the popup grants the gift.
class LapsedUserAchievementModel final : public ReturningPlayerGiftsModel, public ILapsedUserAchievementModel {
public:
    static constexpr int32_t avgDaysPerMonth = 30;
    static constexpr int32_t minRewards = 3;
    static constexpr int32_t maxRewards = 6;
    static constexpr std::string_view defaultRewardTrack = "LapsedUserRewardTrack1";
    static constexpr int64_t disabled = -1;

    // A reward track for players who have spent at most MaxLifeTimeDollarsSpent. If its entry in the configuration
    // isn't an object, the track is disabled.
    struct Track : Norvex::IFromObject {
        void FromObject(const Value &value) override;

        int32_t MaxLifeTimeDollarsSpent = disabled;
        std::string RewardTrackId;
    };
    struct DifficultyAdjustment : Norvex::IFromObject {
        void FromObject(const Value &value) override;
        // By difficulty, the share of a level's moves that the player gets as a bonus.
        const std::map<int32_t, float> &Adjustments() const { return adjustments; }

        int64_t MaxEventTimeSeconds = disabled;

    private:
        std::map<int32_t, float> adjustments;
    };

    // The reward source of a gift, with the gift's number in its id. The number is 0 if RewardSource() is called before
    // GrantReward().
    class LapsedUserRewardContext final : public Norvex::IRewardSource {
    public:
        LapsedUserRewardContext(std::string displayName, int32_t giftNumber);

        std::optional<std::string> Id() const override { return id; }
        std::optional<std::string> DisplayName() const override { return displayName; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    private:
        std::string id;
        std::string displayName;
    };

    // --- Settings ---

    int64_t EventLengthSeconds() const { return ConfigData<int64_t>("eventLengthHours", 24 * 7) * 3600; }
    int64_t EventCooldownSeconds() const {
        return ConfigData<int64_t>("eventCooldownMonths", 3) * avgDaysPerMonth * secondsPerDay;
    }
    int32_t LapsedDaysRequired() const { return ConfigData<int32_t>("lapsedDaysRequired", 14); }
    int32_t NumRewards() const { return ConfigData<int32_t>("numGifts", minRewards); }
    List RewardTracks() const { return ConfigData<List>("rewardTracks", List()); }
    List DifficultyAdjustments() const { return ConfigData<List>("difficultyAdjustments", List()); }
    bool DoNotSuppressCalendar() const { return ConfigData<bool>("doNotSuppressCalendar", true); }
    bool SuppressCalendar() const { return !DoNotSuppressCalendar() && IsActive(); }
    bool SuppressPopup() const override { return ConfigData<bool>("suppressPopup", false); }
    bool SuppressBadge() const override { return ConfigData<bool>("suppressBadge", false); }

    // --- The event; times are in seconds ---

    bool IsActive() const override;
    int64_t EventEnd() const { return StartTimestampSeconds() + EventLengthSeconds(); }
    int64_t EventTimeLeft() const override { return std::max<int64_t>(0, EventEnd() - Now()); }
    int64_t EventTimeElapsed() const { return Now() - StartTimestampSeconds(); }
    bool ShouldShowTimeInvalidPopup() override { return std::exchange(showTimeInvalidPopup, false); }

    // --- The gifts ---

    // Negative once the gift is due.
    int64_t TimeUntilNextGift() const;
    // Whether no further gift comes. True also if the event ends before the next gift.
    bool LastGiftGranted() const;
    // Returns how many more gifts the player has time for before the event ends, at one a day, besides one that is due
    // now. There may be fewer gifts left.
    int64_t MaxClaimsLeft() const;
    // Grants the next gift. The caller has to check that it is due.
    void GrantReward();
    // The reward source of the last claim.
    Norvex::IRewardSource *RewardSource() override;

    std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const override;

    // --- For testers ---

    void ForceStart();
    void SetNextGiftTo1MinFromNow() { SetLastRewardTimestampSeconds(Now() - secondsPerDay + 61); }

    static void Describe(TypeDescription<LapsedUserAchievementModel> type);

protected:
    void InitializeServices() override;
    void OnAchievementUpdated(AchievementUpdatedEvent &event) override;

private:
    void OnAbsenceKnown() override;
    void StartEvent();

    void InitializeConfigData();
    void InitializeRewardTrack();
    void InitializeDifficultyAdjustments();

    std::shared_ptr<RewardTrack> rewardTrack;
    // Sorted by MaxEventTimeSeconds.
    std::vector<DifficultyAdjustment> difficultyAdjustments;
    std::unique_ptr<LapsedUserRewardContext> rewardContext;
    bool showTimeInvalidPopup = true;
};

}
