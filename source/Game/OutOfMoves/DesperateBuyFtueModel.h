#pragma once

#include "Game/Achievements/BaseAchievementTracking.h"
#include "Game/Achievements/BaseTBAchievementModel.h"

namespace MatchGame {
struct LevelPreWinEvent;
}
namespace Norvex {
struct RewardGrantedEvent;
}

namespace Tarrowby {

struct DesperateBuyMovesPurchased;

// Gives free moves to a player who doesn't buy any, as a trial of the offer. When a level has been won with them, a
// gift follows. After a cooldown all this may happen again.
class DesperateBuyFtueModel final : public BaseTBAchievementModel {
public:
    enum class Step : int32_t { NONE, FREE_MOVES_SHOWN, FREE_MOVES_ACCEPTED, REWARD_AVAILABLE, COMPLETE };

    // Returns the first model of this class, or null.
    static DesperateBuyFtueModel *Find();

    void Initialize(std::string id, Entry config, StateData state) override;

    // --- Settings ---

    bool DisqualifyOnDBPurchase() const { return ConfigData<bool>("disqualifyOnDBPurchase", true); }
    int32_t MinLevel() const { return ConfigData<int32_t>("minLevel", 120); }
    int32_t MaxLevel() const { return ConfigData<int32_t>("maxLevel", 500); }
    // Free moves come only after the offer has been closed this often without buying.
    int32_t MinLifetimeDBIgnores() const { return ConfigData<int32_t>("minLifetimeDBIgnores", 10); }
    // Whether the free moves can be turned down.
    bool CloseButtonEnabled() const { return ConfigData<bool>("closeButtonEnabled", false); }
    bool RewardEnabled() const { return ConfigData<bool>("rewardEnabled", true); }
    // After this number of gifts the player gets the "subsequentReward".
    int32_t MaxMainReward() const { return ConfigData<int32_t>("maxMainReward", 1); }
    // The cooldown ends after this time or this many rounds.
    int32_t CooldownInSec() const { return ConfigData<int32_t>("cooldownInSec", 86400); }
    int32_t CooldownRound() const { return ConfigData<int32_t>("cooldownRound", 25); }
    // Whether free moves may come again after the cooldown.
    bool AllowReset() const { return ConfigData<bool>("allowReset", false); }

    // --- Stored state ---

    // After the cooldown a completed step reads as NONE. Setting it also updates the backend.
    Step CurrentStep() const;
    void SetCurrentStep(Step step) const;
    // In Unix seconds.
    int64_t CooldownStartTimestamp() const { return GetStateData<int64_t>("cooldownStartTimestamp", 0); }
    void SetCooldownStartTimestamp(int64_t time) { SetStateData("cooldownStartTimestamp", time); }
    int32_t RoundsSinceCooldown() const { return GetStateData<int32_t>("roundsSinceCooldown", 0); }
    void SetRoundsSinceCooldown(int32_t rounds) { SetStateData("roundsSinceCooldown", rounds); }
    int32_t FtueRewardedCount() const { return GetStateData<int32_t>("ftueRewardedCount", 0); }
    void SetFtueRewardedCount(int32_t count) { SetStateData("ftueRewardedCount", count); }
    // The number of offers that the player had ignored when the last cooldown ended. Only later ones count towards
    // MinLifetimeDBIgnores.
    int32_t DBIgnoresAtCooldown() const { return GetStateData<int32_t>("dbIgnoresAtCooldown", 0); }
    void SetDBIgnoresAtCooldown(int32_t count) { SetStateData("dbIgnoresAtCooldown", count); }

    // --- What is available ---

    bool FreeMovesAvailable() const;
    bool RewardAvailable() const;
    std::optional<Norvex::RewardModel> Reward() const;
    // Pays the gift and completes the model. Any other reward that is granted with RewardSource() completes it, too.
    void GrantReward(const Norvex::RewardModel &reward);

    // --- For testers ---

    Step DebugGetCurrentStep() const { return CurrentStep(); }
    void DebugUpdateCurrentStep(Step step) const { SetCurrentStep(step); }

    static void Describe(TypeDescription<DesperateBuyFtueModel> type);

protected:
    void AddEventListeners() override;
    void OnAchievementUpdated(AchievementUpdatedEvent &event) override;

private:
    void OnOfferShown();
    void OnMovesPurchased(DesperateBuyMovesPurchased &event);
    void OnLevelLoadComplete();
    void OnLevelPreWin();
    void OnLevelPreLose();
    void OnLevelLose();
    void OnRewardGranted(Norvex::RewardGrantedEvent &event);

    Step StoredStep() const { return Step(GetStateData<int32_t>("desperateBuyFtueStep", 0)); }
    void CountGift();
    void RefreshAchievement();
    bool IsCooldownOver() const;
    void StartCooldown();
    void CountRound();

    // Whether the moves have run out in this level.
    bool hasSeenDB = false;
    // Whether the free moves are used up. If so, more moves cost coins until another level begins.
    bool areUsedUp = false;
};

class DesperateBuyFtueTracking final : public BaseAchievementTracking {
public:
    std::string GetEventId(const IAchievementModel &) const override { return "DesperateBuy_FTUE"; }
    static void Describe(TypeDescription<DesperateBuyFtueTracking> type);
};

}
