#pragma once

#include "Game/DailySpinner/DailySpinnerConfigs.h"
#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/Rewards/Tables/SimpleWeightedPayoutTable.h"

#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

class DailyRewardConfig;
class DailySpinnerV2Data;

// Turns the daily wheel. One spin in each period is free. Others cost coins or, right after a spin, an advert. The
// prize waits in the player's state until it is granted, at the latest at the next start. A new spin replaces it.
//
//     int32_t coinsNeeded;
//     if (wheel->CanAffordSpin(coinsNeeded))
//         animator->Spin(wheel->Spin(false, reward), reward, onStopped);
//     ...
//     const auto source = wheel->GrantSavedReward(false);
class DailySpinnerV2Manager final : public IDailySpinnerV2Manager, public Target {
public:
    using Reward = std::shared_ptr<Norvex::RewardModel>;
    // The slot is the index of the wedge.
    using RespinCallback = Delegate<void(bool success, int32_t slot, const Reward &reward)>;

    static constexpr std::string_view DAILY_SPINNER_V2_TUTORIAL_NAME = "dailySpinnerV2";
    static constexpr std::string_view FEATURE_NAME = "DailySpinnerV2";
    static constexpr std::string_view EVENT_ID = "DailySpinnerV2";
    static constexpr std::string_view COOLDOWN_ID = "DailySpinnerV2_Cooldown";
    static constexpr std::string_view BUNDLE_ID = "item_daily_spin_v2";

    struct Config {
        SimpleWeightedPayoutTable basePayoutTable;
    };

    // The source whose prizes the reward popup shows.
    class RewardContext final : public Norvex::IRewardSource {
    public:
        static constexpr std::string_view id = "dailySpinnerV2";
        static constexpr std::string_view fallbackId = "dailySpinnerV2_fallback";

        explicit RewardContext(bool fallback);
        std::optional<std::string> Id() const override { return std::string(isFallback ? fallbackId : id); }
        std::optional<std::string> DisplayName() const override { return "Daily Spinner V2"; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

        static void Describe(TypeDescription<RewardContext> type);

    private:
        bool isFallback;
    };

    explicit DailySpinnerV2Manager(Config &config);

    bool Enabled() const override;
    int32_t UnlockLevel() const override;
    bool ConfigEnabled() const override;
    bool CanShowFTUE() const override;
    bool FTUECompleted() const;
    void SetFTUECompleted(bool completed);
    // Whether clock and connection allow spins. If not, isClockIssue is true if the clock is to blame, and false if
    // it's the connection.
    bool IsValid(bool &isClockIssue) const;

    bool FreeSpinAvailable() const override { return SecondsUntilNextFreeSpin() == 0; }
    int64_t SecondsUntilNextFreeSpin() const override;
    // Whether the map shows the time until the next free spin.
    bool MapHudTimerEnabled() const;

    // The table as it is configured now.
    SimpleWeightedPayoutTable &PayoutTable();
    bool UseOddsDisclosureLink() const;
    void OpenOddsDisclosureURL() const;

    int32_t SpinCostCoins() const;
    bool CanAffordSpin(int32_t &coinsNeeded) const;
    // Before a spin that costs coins, call CanAffordSpin. Returns the index of the wedge, or -1 for a prize that has
    // none.
    int32_t Spin(bool isFreeSpin, Reward &reward);
    bool EligibleForRespin() const;
    bool RespinLimitHit() const override;
    // Returns false if no advert can play. Otherwise, calls back after the advert.
    bool TryRespin(const RespinCallback &onAdWatchComplete);

    bool TryGetSavedReward(Reward &reward) const;
    // Grants the prize that waits in the player's state. Returns the source whose prizes the reward popup has to show,
    // or null if nothing was won.
    std::shared_ptr<RewardContext> GrantSavedReward(bool fallback);

    const DailySpinnerV2Config &SpinnerConfig() const;
    const Tarrowby::DailyRewardConfig &DailyRewardConfig() const;
    DailySpinnerV2Data &State() const;

    // --- For testers ---

    Reward DebugGetSavedReward() const;
    void DebugResetCooldown();
    void DebugSetCooldownToSeconds(int64_t seconds);

    static void Describe(TypeDescription<DailySpinnerV2Manager> type);

private:
    void OnAppInitialized();
    void TellOfChange() const;
    void Pay() const;
    void TrackStart(std::string_view spinType) const;
    int32_t Draw(std::string_view spinType, Reward &reward);
    void TrackDraw(std::string_view spinType, const Norvex::RewardModel *reward) const;

    SimpleWeightedPayoutTable &payoutTable;
};

class DailySpinnerV2ManagerInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override;
    static void Describe(TypeDescription<DailySpinnerV2ManagerInstaller> type);

private:
    SimpleWeightedPayoutTable basePayoutTable;
};

}
