/*
 * Declares the older wheel's manager, which is both the service that screens talk to and the
 * reward source under which its prizes are booked. A turn runs from CanSpin over ConsumeSpin and
 * GrantReward to ShowRewardPopup. Between these calls the object itself keeps only isFree; counts
 * and timer live with the player's data and the timebox service.
 */
#pragma once

#include "Game/DailySpinner/DailySpinnerConfigs.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

class DailySpinnerData;

// Turns the older daily wheel, and is the source of its prizes.
class DailySpinnerManager final : public IDailySpinnerManager, public Norvex::IRewardSource, public Target {
public:
    static constexpr std::string_view DISPLAY_NAME = "daily_spinner_popup_title";
    static constexpr std::string_view DAILY_SPINNER = "dailySpinner";
    // Has the same text as DAILY_SPINNER but names the tutorial: the introduction popup marks it
    // completed, and SpinnerEnabled requires it.
    static constexpr std::string_view DAILY_SPINNER_TUTORIALNAME = "dailySpinner";

    DailySpinnerManager();

    // May be null, so callers must test it.
    Norvex::WeightedPayoutTable *PayoutTable() const override;
    std::optional<Norvex::RewardModel> GrantReward(const FallbackMap &fallbackMap) override;
    std::shared_ptr<SoftStoreItem> StoreItem() const override;
    void ConsumeSpin() override;
    void ShowRewardPopup() override { ShowRewardPopup({}); }
    // Doesn't call back if there is nothing to show.
    void ShowRewardPopup(const Action &onComplete);
    // Concerns only the clock and the connection, not whether a spin is left.
    bool IsValid() const override;
    bool SpinnerEnabled() const override;
    bool CanSpin() const override;
    void OpenOddsDisclosure() override;
    bool CanBuyExtraSpin() const override;
    // 1 if a free spin is available, else 0.
    int32_t FreeSpin() const;
    // Owned spins plus the free one.
    int32_t DailySpins() const override;
    int32_t ExtraSpinsPurchased() const override;
    void SetExtraSpinsPurchased(int32_t count) override;

    std::optional<std::string> Id() const override { return std::string(DAILY_SPINNER); }
    std::optional<std::string> DisplayName() const override { return std::string(DISPLAY_NAME); }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    static void Describe(TypeDescription<DailySpinnerManager> type);

private:
    void OnTimeboxStarted(Norvex::TimeboxEventStartedEvent &event);
    void OnTimeboxFinished(Norvex::TimeboxEventFinishedEvent &event);
    void TellOfChange();
    void StartTimer();
    // Used only by ConsumeSpin, directly before StartTimer.
    void StopTimer();
    bool IsCoolingDown() const;
    int32_t OwnedSpins() const;

    const DailySpinnerConfig &Config() const;
    DailySpinnerData &State() const;

    // Whether the current spin is the day's free one.
    bool isFree = false;
};

// Binds the manager to its interface; the base class does all the work.
class DailySpinnerManagerInstaller final
    : public Norvex::AbstractServiceInstaller<IDailySpinnerManager, DailySpinnerManager> {
public:
    static void Describe(TypeDescription<DailySpinnerManagerInstaller> type);
};

}
