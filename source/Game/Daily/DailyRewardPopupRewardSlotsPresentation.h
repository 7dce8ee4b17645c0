#pragma once

#include "Game/Daily/DailyRewardDayItemView.h"
#include "Game/Daily/IDailyRewardService.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

// Lays a week of the daily reward out over seven views.
class DailyRewardPopupRewardSlotsPresentation final : public Component {
public:
    static constexpr int32_t MINUTES_PER_DAY = 1440;
    static constexpr int32_t SECONDS_PER_MINUTE = 60;
    static constexpr int32_t SECONDS_PER_DAY = 86400;

    void DisplayPopupWithStreakOnViewState(bool hasClaimedToday);
    void DisplayPopupWithDayMissedViewState();
    // Called once the last day of a week has been claimed.
    void DisplayNextWeekRewards();

    void DisplayDayViewsForClaimedRewards();
    void DisplayDayViewsForFutureRewards(bool missedDay);
    // Shows a day of the next week, which begins tomorrow. The slot is the day's index in that week.
    void DisplayFutureWeekReward(int32_t slot);

    // Null without views.
    DailyRewardDayItemView *GetLastCollectedRewardDayItemView() const;
    void AddListenerToOnEndAnimationOfTodayView(Action callback);
    void ClearListenersFromOnEndAnimations();

    // Whether what a day brings is doubled.
    bool HasDailyDoubleToday() const;
    bool HasDailyDoubleInFuture(int32_t daysAhead) const;
    bool HasDailyDoubleInPast(int32_t daysBehind) const;

    static void Describe(TypeDescription<DailyRewardPopupRewardSlotsPresentation> type);

private:
    int32_t Today() const { return service->GetCurrentRewardSequenceIndex(); }
    int32_t TodaysSlot() const { return Today() % int32_t(dailyViews.size()); }
    // The day in the streak, from 1.
    int64_t TodaysNumber() const { return service->CurrentStreak() + (service->DidRewardForCurrentPeriod() ? 0 : 1); }
    // When the time of doubled rewards began, in Unix seconds; 0 if it isn't running.
    int64_t DailyDoubleStart() const;

    std::vector<Ref<DailyRewardDayItemView>> dailyViews;

    Norvex::ServiceRef<IDailyRewardService> service;
};

}
