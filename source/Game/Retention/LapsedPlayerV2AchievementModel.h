#pragma once

#include "Game/Retention/ReturningPlayerGiftsModel.h"
#include "Game/Rewards/RewardSets.h"

namespace Tarrowby {

class RewardContainerProvider;

// The newer kind of gifts for a player who comes back. The configuration lists sequences of gifts for different lengths
// of absence, each with its own cooldown, or is itself the only sequence. What the player spent before the event
// decides which of the sequence's tracks he gets.
class LapsedPlayerV2AchievementModel final : public ReturningPlayerGiftsModel, public ILapsedPlayerV2AchievementModel {
public:
    // The id of the sequence if the configuration has no list of sequences, but is itself a single one.
    static constexpr std::string_view PRE_MULTI_CONFIG = "preMultiConfig";

    class RewardContext final : public Norvex::IRewardSource {
    public:
        RewardContext(std::string displayName, std::string_view sequenceId, int32_t giftNumber);

        std::optional<std::string> Id() const override { return id; }
        std::optional<std::string> DisplayName() const override { return displayName; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    private:
        std::string id;
        std::string displayName;
    };

    // --- Settings ---

    bool IsMultiConfig() const;
    List DifficultyAdjustments() const { return ConfigData<List>("difficultyAdjustments", List()); }
    // Whether the gift box on the reward screen opens by itself.
    bool AutoOpen() const { return ConfigData<bool>("autoOpen", true); }
    int32_t AutoOpenDelayMs() const { return ConfigData<int32_t>("autoOpenDelayMs", 500); }
    // Whether an event ends after a certain time. Otherwise it lasts until all gifts are claimed or the player stays
    // away again.
    bool UseEventTimer() const { return ConfigData<bool>("useEventTimer", true); }
    int64_t EventLengthSeconds() const;
    int32_t MaxDaysBetweenGiftClaims() const;

    // --- The event; times are in seconds ---

    bool IsActive() const override;
    std::string SequenceId() const { return GetStateData<std::string>("sequenceId", std::string(PRE_MULTI_CONFIG)); }
    void SetSequenceId(const std::string &id) { SetStateData("sequenceId", id); }
    // Whether the event has ended because the player stayed away again.
    bool EventExpired() const { return GetStateData<bool>("eventLapsed", false); }
    void SetEventExpired(bool value) { SetStateData("eventLapsed", value); }
    int64_t EventTimeLeftSeconds() const;
    int64_t EventTimeElapsedSeconds() const { return Now() - StartTimestampSeconds(); }
    // -1 while there is no event.
    int32_t DaysSinceEventStart() const;
    int64_t TimeUntilNextSequenceEligibleSeconds() const override;

    // --- The gifts ---

    int32_t NumRewards() const;
    bool ReadyForReward() const override { return IsActive() && !RewardEarnedToday(); }
    int64_t TimeUntilNextGiftSeconds() const override;
    // Whether no further gift comes. True also if the event ends before the next gift.
    bool LastGiftGranted() const;
    // The number of gifts that the player can still get, at one a day, before the event ends.
    int32_t MaxGiftsLeft() const;
    // Grants today's gift; empty if that is claimed already. The caller has to check that there is an event.
    std::optional<Grant> TryGrantReward(RewardContainerProvider *containerProvider) override;
    // The pictures of each gift's box.
    using ContainerData = IContainerTrackerRewardSetData::ContainerData;
    std::vector<ContainerData> GetContainerSprites(RewardContainerProvider *containerProvider) const;

    std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const override;

    // Sets the text below the title of the screen that shows a gift.
    static void SetSubtitleData(Norvex::RewardSetData &rewardSetData, int32_t rewardIndex, int32_t numRewards,
                                int32_t maxGiftsLeft);

    // --- For testers ---

    // Starts an event whether or not the other conditions are met. Returns whether there is a sequence for this many
    // days.
    bool DebugForceStart(int32_t lapsedDays);
    void DebugForceEnd();
    void DebugTryExpire(int32_t daysLapsed) { TryExpire(daysLapsed); }
    void DebugSetNextGiftTo1MinFromNow() { SetLastRewardTimestampSeconds(Now() - secondsPerDay + 61); }
    void DebugSetLtv(int32_t value) { SetLifetimeDollarsSpentAtEventStart(value); }
    void DebugClearCooldowns() { SetStateData("cooldowns", Dictionary()); }
    // The end of each sequence's cooldown.
    Dictionary DebugGetCooldowns() const { return Cooldowns(); }

    static void Describe(TypeDescription<LapsedPlayerV2AchievementModel> type);

protected:
    void InitializeServices() override;
    void OnAchievementUpdated(AchievementUpdatedEvent &event) override;

private:
    void ReportSkippedItems() const;

    void OnAbsenceKnown() override;
    bool TryExpire(int32_t daysLapsed);
    void TryStart();
    void StartEvent(const std::string &sequence);

    // Empty if no sequence fits.
    std::optional<std::string> TryGetActivatableSequence(int32_t daysLapsed) const;
    std::vector<Dictionary> Sequences() const;
    // Null if there is no such sequence.
    Dictionary FindSequence(std::string_view id) const;

    Dictionary Cooldowns() const { return GetStateData<Dictionary>("cooldowns", Dictionary()); }
    int64_t CooldownEnd(std::string_view sequence) const;
    bool IsOnCooldown(std::string_view sequence) const { return Now() < CooldownEnd(sequence); }
    void StartCooldown(std::string_view sequence) const;

    // Null if the player has spent more money than any reward track allows.
    List Gifts() const;
    static ContainerData GiftBox(const Dictionary &gift, RewardContainerProvider *containerProvider);

    // The reward source of the last claim.
    std::unique_ptr<RewardContext> rewardContext;
};

}
