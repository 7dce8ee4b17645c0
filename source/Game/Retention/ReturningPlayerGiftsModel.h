#pragma once

#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/Retention/IRetentionModels.h"

namespace gs::servertime {
struct ServerTimeEventArgs;
}

namespace Tarrowby {

class Sessions;

// The base of both kinds of gifts for players who come back. An event begins for a player who was away long enough, and
// has a gift for each day. All times are Unix seconds of the device's clock.
class ReturningPlayerGiftsModel : public BaseAchievementModel, public virtual IReturningPlayerGifts {
public:
    static constexpr int64_t secondsPerDay = 86400;

    // The whole days between the previous start of the game and now.
    static int32_t GetLapsedDays(const Sessions &sessions);

    void Initialize(std::string id, Entry config, StateData state) override;

    int32_t UnlockLevel() const { return ConfigData<int32_t>("unlockLevel", 50); }
    // When the gifts are switched off for good; below 1 they never are.
    int64_t TurnoffTimestampSeconds() const { return ConfigData<int64_t>("turnoffTimestampSeconds", -1); }

    int64_t StartTimestampSeconds() const { return StoredTime("startTimestampSeconds"); }
    void SetStartTimestampSeconds(int64_t time) { SetStateData("startTimestampSeconds", time); }
    int64_t LastRewardTimestampSeconds() const { return StoredTime("lastRewardTimestampSeconds"); }
    void SetLastRewardTimestampSeconds(int64_t time) { SetStateData("lastRewardTimestampSeconds", time); }
    // This amount decides on the gifts for the whole event.
    int32_t LifetimeDollarsSpentAtEventStart() const {
        return GetStateData<int32_t>("lifetimeDollarsSpentAtEventStart", 0);
    }
    void SetLifetimeDollarsSpentAtEventStart(int32_t dollars) {
        SetStateData("lifetimeDollarsSpentAtEventStart", dollars);
    }
    int32_t RewardsEarned() const { return GetStateData<int32_t>("numRewardsEarned", 0); }
    void SetRewardsEarned(int32_t count) { SetStateData("numRewardsEarned", count); }

    bool IsTimeValid() const override;
    bool RewardEarnedToday() const override;

    // Whether the event began within this second. Its first gift can be claimed from the next second on.
    bool IsFirstGiftComing() const;

    // Moves the time of the last gift back, so that the player can claim the next one after one second.
    void SetLastRewardEarnedToYesterday();

    static void Describe(TypeDescription<ReturningPlayerGiftsModel> type);

protected:
    static int64_t Now();
    static void SaveState();
    static int32_t BonusMoves(float fraction, int32_t baseMoves);

    void RemoveEventListeners() override;

    // Called once the backend has told its time and what the player has done on other devices, and again when he
    // returns to the open game.
    virtual void OnAbsenceKnown() = 0;

    // Whether an event may begin by the conditions that both kinds share. Each kind checks further ones itself, such as
    // how long the player was away.
    bool MayStart() const;
    // Begins an event without any claimed gift. The caller has to set its start.
    void ResetEvent();
    // Counts a gift before it is granted, and returns its number, from 1.
    int32_t CountClaim();
    // Grants the rewards, and saves them together with what CountClaim has counted.
    static void Pay(const Norvex::RewardModels &rewards, Norvex::IRewardSource &source);

private:
    int64_t StoredTime(std::string_view key) const;
    void OnPlayerReturned();
    void OnServerTimeKnown();
    void OnServerTimeUpdate(const gs::servertime::ServerTimeEventArgs &time);
};

}
