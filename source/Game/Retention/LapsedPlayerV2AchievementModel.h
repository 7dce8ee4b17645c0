#pragma once

#include "Game/Retention/ReturningPlayerGiftsModel.h"
#include "Game/Rewards/RewardSets.h"

namespace Tarrowby {

class RewardContainerProvider;

// Gifts for a player who comes back, the newer kind. The configuration may have several sequences of them, each for an
// absence of its own and with a pause before it comes again; or itself be the only one. What somebody has paid before
// the event chooses among a sequence's tracks.
class LapsedPlayerV2AchievementModel final : public ReturningPlayerGiftsModel, public ILapsedPlayerV2AchievementModel {
public:
    // Where the configuration is the only sequence.
    static constexpr std::string_view PRE_MULTI_CONFIG = "preMultiConfig";

    // The source of one gift.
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
    // The gift box, on the screen that shows what is in it.
    bool AutoOpen() const { return ConfigData<bool>("autoOpen", true); }
    int32_t AutoOpenDelayMs() const { return ConfigData<int32_t>("autoOpenDelayMs", 500); }
    // Without it an event lasts until all gifts are claimed or the player stays away again.
    bool UseEventTimer() const { return ConfigData<bool>("useEventTimer", true); }
    int64_t EventLengthSeconds() const;
    int32_t MaxDaysBetweenGiftClaims() const;

    // --- The event; times are in seconds ---

    bool IsActive() const override;
    std::string SequenceId() const { return GetStateData<std::string>("sequenceId", std::string(PRE_MULTI_CONFIG)); }
    void SetSequenceId(const std::string &id) { SetStateData("sequenceId", id); }
    // The player stayed away again.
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
    // Or the event ends before the next one.
    bool LastGiftGranted() const;
    // As many as the player can still get.
    int32_t MaxGiftsLeft() const;
    // None where today's is claimed. Whoever calls has asked whether there is an event.
    std::optional<Grant> TryGrantReward(RewardContainerProvider *containerProvider) override;
    // How each of them looks.
    using ContainerData = IContainerTrackerRewardSetData::ContainerData;
    std::vector<ContainerData> GetContainerSprites(RewardContainerProvider *containerProvider) const;

    std::optional<int32_t> TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const override;

    // What stands below the title of the screen that shows a gift.
    static void SetSubtitleData(Norvex::RewardSetData &rewardSetData, int32_t rewardIndex, int32_t numRewards,
                                int32_t maxGiftsLeft);

    // --- For testers ---

    // Also for a player who meets no other condition. Whether there is a sequence for that many days.
    bool DebugForceStart(int32_t lapsedDays);
    void DebugForceEnd();
    void DebugTryExpire(int32_t daysLapsed) { TryExpire(daysLapsed); }
    void DebugSetNextGiftTo1MinFromNow() { SetLastRewardTimestampSeconds(Now() - secondsPerDay + 61); }
    void DebugSetLtv(int32_t value) { SetLifetimeDollarsSpentAtEventStart(value); }
    void DebugClearCooldowns() { SetStateData("cooldowns", Dictionary()); }
    // By sequence, when each ends.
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

    // None where no sequence fits.
    std::optional<std::string> TryGetActivatableSequence(int32_t daysLapsed) const;
    std::vector<Dictionary> Sequences() const;
    // None where there is no such sequence.
    Dictionary FindSequence(std::string_view id) const;

    Dictionary Cooldowns() const { return GetStateData<Dictionary>("cooldowns", Dictionary()); }
    int64_t CooldownEnd(std::string_view sequence) const;
    bool IsOnCooldown(std::string_view sequence) const { return Now() < CooldownEnd(sequence); }
    void StartCooldown(std::string_view sequence) const;

    // None where no track fits.
    List Gifts() const;
    static ContainerData GiftBox(const Dictionary &gift, RewardContainerProvider *containerProvider);

    // Of the last claim.
    std::unique_ptr<RewardContext> rewardContext;
};

}
