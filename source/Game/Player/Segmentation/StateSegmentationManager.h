#pragma once

#include "Game/Player/Segmentation/SegmentedVar.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

class User;

// The numbers by which the backend and the live events sort players into segments. The client's requests carry them as
// identifiers. All are pushed at the start. Code that changes one pushes it again:
//
//     StateSegmentationManager::Push(&StateSegmentationManager::RoundsToday);
class StateSegmentationManager final : public Target {
public:
    StateSegmentationManager();
    static void Describe(TypeDescription<StateSegmentationManager> type);

    static Tarrowby::User &User();
    // Calls the action at once, or at the end of the frame in which the player is built.
    static void WhenUserStateReady(Action action);
    // Adds the variables' values to all later requests to the backend. Can be called before the manager exists: the
    // values are then added once the player is ready.
    template <typename... Types>
    static void Push(SegmentedVar<Types> StateSegmentationManager::*...variables) {
        WhenUserStateReady([=] {
            // Null if the game has ended before the player's state was ready.
            if (const auto manager = Norvex::ServiceRef<StateSegmentationManager>())
                ((*manager.*variables).PushValue(), ...);
        });
    }
    // Sends the values of all variables to the backend soon. All later requests contain these values, too.
    void PushAllVariables();
    // Returns the values of all variables as numbers, to be sent to the live-event service.
    Dictionary GemContext() const;

    // --- Overrides by a developer; see ISegmentedVar ---

    void InitDebugValues();
    void EnableAllDebug();
    void ResetDebugValues();
    void TryPullVariableDebugValuesFromState();
    void TryPushVariableDebugValuesToState();
    // Whether overrides are kept in the player's state. Switching this off removes them there, but they hold until the
    // next start.
    bool StickyDebugValuesEnabled() const;
    void SetStickyDebugValuesEnabled(bool isEnabled);

    // --- The variables; the constructor says where each comes from ---

    SegmentedVar<int64_t> InstallDate;
    SegmentedVar<float> AverageD7WinCount;
    SegmentedVar<float> AverageSRCWinStreak;
    SegmentedVar<int32_t> RoundsToday;
    SegmentedVar<int64_t> LastPurchaseAt;
    SegmentedVar<int32_t> AverageCentSpent;
    SegmentedVar<float> AverageCentSpentNoPiggy;
    SegmentedVar<int32_t> TotalCentsSpentD30;
    SegmentedVar<int32_t> TotalCentsSpentLastD30;
    SegmentedVar<int32_t> PayerType;
    SegmentedVar<double> LTV;
    SegmentedVar<int32_t> LTVCents;
    SegmentedVar<int32_t> LTVCoins;
    SegmentedVar<int32_t> TotalCoinsSpentD7;
    SegmentedVar<float> AverageCoinBalanceD7;
    SegmentedVar<int32_t> CoinBalanceToday;
    SegmentedVar<int32_t> InterstitialAdsViewsToday;
    SegmentedVar<int32_t> RewardedAdsViewsToday;
    SegmentedVar<int32_t> TotalAdsViewsToday;
    SegmentedVar<float> AverageD7AdsViews;
    SegmentedVar<float> AverageD7InterstitialAdsViews;
    SegmentedVar<float> AverageD7RewardedAdsViews;
    SegmentedVar<float> AverageD7TotalAdsViews;
    SegmentedVar<int32_t> ActiveDaysD7;
    SegmentedVar<int32_t> ActiveDaysD7Delta;
    SegmentedVar<int32_t> ReactivatedUser;
    SegmentedVar<int32_t> DaysSinceReactivation;
    SegmentedVar<int32_t> LapsedDaysAtReactivation;

private:
    void Initialize();

    const std::vector<ISegmentedVar *> segmentedVars{&InstallDate,
                                                     &AverageD7WinCount,
                                                     &AverageSRCWinStreak,
                                                     &RoundsToday,
                                                     &LastPurchaseAt,
                                                     &AverageCentSpent,
                                                     &AverageCentSpentNoPiggy,
                                                     &TotalCentsSpentD30,
                                                     &TotalCentsSpentLastD30,
                                                     &PayerType,
                                                     &LTV,
                                                     &LTVCents,
                                                     &LTVCoins,
                                                     &TotalCoinsSpentD7,
                                                     &AverageCoinBalanceD7,
                                                     &CoinBalanceToday,
                                                     &InterstitialAdsViewsToday,
                                                     &RewardedAdsViewsToday,
                                                     &TotalAdsViewsToday,
                                                     &AverageD7AdsViews,
                                                     &AverageD7InterstitialAdsViews,
                                                     &AverageD7RewardedAdsViews,
                                                     &AverageD7TotalAdsViews,
                                                     &ActiveDaysD7,
                                                     &ActiveDaysD7Delta,
                                                     &ReactivatedUser,
                                                     &DaysSinceReactivation,
                                                     &LapsedDaysAtReactivation};
};

}
