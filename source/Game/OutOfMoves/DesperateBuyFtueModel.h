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

// Wins over a player who never buys moves: once in a level they are free, and a gift follows when they have won it.
// After a pause it may begin again.
class DesperateBuyFtueModel final : public BaseTBAchievementModel {
public:
    enum class Step : int32_t { NONE, FREE_MOVES_SHOWN, FREE_MOVES_ACCEPTED, REWARD_AVAILABLE, COMPLETE };

    // None where the game has no such model.
    static DesperateBuyFtueModel *Find();

    void Initialize(std::string id, Entry config, StateData state) override;

    // --- Settings ---

    bool DisqualifyOnDBPurchase() const { return ConfigData<bool>("disqualifyOnDBPurchase", true); }
    int32_t MinLevel() const { return ConfigData<int32_t>("minLevel", 120); }
    int32_t MaxLevel() const { return ConfigData<int32_t>("maxLevel", 500); }
    // How often the offer has to be closed without buying.
    int32_t MinLifetimeDBIgnores() const { return ConfigData<int32_t>("minLifetimeDBIgnores", 10); }
    // Whether the free moves can be turned down.
    bool CloseButtonEnabled() const { return ConfigData<bool>("closeButtonEnabled", false); }
    bool RewardEnabled() const { return ConfigData<bool>("rewardEnabled", true); }
    // After so many gifts come the subsequent ones.
    int32_t MaxMainReward() const { return ConfigData<int32_t>("maxMainReward", 1); }
    // The pause ends by the first of these.
    int32_t CooldownInSec() const { return ConfigData<int32_t>("cooldownInSec", 86400); }
    int32_t CooldownRound() const { return ConfigData<int32_t>("cooldownRound", 25); }
    // Without it the end is for good.
    bool AllowReset() const { return ConfigData<bool>("allowReset", false); }

    // --- What is stored ---

    // When the pause is over, asking begins anew. The backend is told of every change.
    Step CurrentStep() const;
    void SetCurrentStep(Step step) const;
    // In Unix seconds.
    int64_t CooldownStartTimestamp() const { return GetStateData<int64_t>("cooldownStartTimestamp", 0); }
    void SetCooldownStartTimestamp(int64_t time) { SetStateData("cooldownStartTimestamp", time); }
    int32_t RoundsSinceCooldown() const { return GetStateData<int32_t>("roundsSinceCooldown", 0); }
    void SetRoundsSinceCooldown(int32_t rounds) { SetStateData("roundsSinceCooldown", rounds); }
    int32_t FtueRewardedCount() const { return GetStateData<int32_t>("ftueRewardedCount", 0); }
    void SetFtueRewardedCount(int32_t count) { SetStateData("ftueRewardedCount", count); }
    // From there they are counted again.
    int32_t DBIgnoresAtCooldown() const { return GetStateData<int32_t>("dbIgnoresAtCooldown", 0); }
    void SetDBIgnoresAtCooldown(int32_t count) { SetStateData("dbIgnoresAtCooldown", count); }

    // --- What others ask ---

    bool FreeMovesAvailable() const;
    bool RewardAvailable() const;
    std::optional<Norvex::RewardModel> Reward() const;
    // It has been given then, as has a gift that others grant under the model's source.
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

    // The moves have run out in this level.
    bool hasSeenDB = false;
    // Those that were free, too. More have their price, until another level begins.
    bool areUsedUp = false;
};

class DesperateBuyFtueTracking final : public BaseAchievementTracking {
public:
    std::string GetEventId(const IAchievementModel &) const override { return "DesperateBuy_FTUE"; }
    static void Describe(TypeDescription<DesperateBuyFtueTracking> type);
};

}
