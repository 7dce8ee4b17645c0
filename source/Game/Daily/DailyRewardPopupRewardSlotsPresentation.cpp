#include "Game/Daily/DailyRewardPopupRewardSlotsPresentation.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

// --- Showing the week ---

void DailyRewardPopupRewardSlotsPresentation::DisplayPopupWithStreakOnViewState(bool hasClaimedToday) {
    DisplayDayViewsForClaimedRewards();
    dailyViews[TodaysSlot()]->DisplayToday(service->GetRewardInfo(Today()), HasDailyDoubleToday(),
                                           HasDailyDoubleInFuture(1), hasClaimedToday);
    DisplayDayViewsForFutureRewards(false);
}

void DailyRewardPopupRewardSlotsPresentation::DisplayPopupWithDayMissedViewState() {
    DisplayDayViewsForClaimedRewards();
    dailyViews[TodaysSlot()]->DisplayMissedToday(service->GetRewardInfo(Today()), HasDailyDoubleToday(),
                                                 HasDailyDoubleInFuture(1));
    DisplayDayViewsForFutureRewards(true);
}

void DailyRewardPopupRewardSlotsPresentation::DisplayNextWeekRewards() {
    for (int32_t slot = 0; slot < int32_t(dailyViews.size()); ++slot)
        DisplayFutureWeekReward(slot);
}

void DailyRewardPopupRewardSlotsPresentation::DisplayDayViewsForClaimedRewards() {
    for (int32_t slot = 0; slot < TodaysSlot(); ++slot) {
        const int32_t daysBehind = TodaysSlot() - slot;
        dailyViews[slot]->DisplayPreviousClaimedDay(TodaysNumber() - daysBehind,
                                                    service->GetRewardInfo(Today() - daysBehind),
                                                    HasDailyDoubleInPast(daysBehind));
    }
}

void DailyRewardPopupRewardSlotsPresentation::DisplayDayViewsForFutureRewards(bool missedDay) {
    for (int32_t slot = TodaysSlot() + 1; slot < int32_t(dailyViews.size()); ++slot) {
        const int32_t daysAhead = slot - TodaysSlot();
        dailyViews[slot]->DisplayFutureDay(TodaysNumber() + daysAhead, service->GetRewardInfo(Today() + daysAhead),
                                           HasDailyDoubleInFuture(daysAhead), HasDailyDoubleInFuture(daysAhead + 1),
                                           missedDay);
    }
}

void DailyRewardPopupRewardSlotsPresentation::DisplayFutureWeekReward(int32_t slot) {
    const int32_t daysToNextWeek = int32_t(dailyViews.size()) - TodaysSlot();
    const DailyRewardRewardInfo &reward = service->GetRewardInfo(Today() + daysToNextWeek + slot);
    const bool isDoubled = HasDailyDoubleInFuture(slot + 1);
    const bool isNextDoubled = HasDailyDoubleInFuture(slot + 2);
    if (slot == 0)
        dailyViews[slot]->DisplayTomorrow(reward, isDoubled, isNextDoubled);
    else
        dailyViews[slot]->DisplayFutureDay(TodaysNumber() + daysToNextWeek + slot, reward, isDoubled, isNextDoubled,
                                           false);
}

// --- The daily double ---

int64_t DailyRewardPopupRewardSlotsPresentation::DailyDoubleStart() const {
    const std::shared_ptr<Norvex::ITimeboxEventModel> timebox = service->GetDailyDoubleTimebox();
    return timebox->IsActive() ? Lenient<int64_t>(timebox->Data(), "s").value_or(0) : 0;
}

bool DailyRewardPopupRewardSlotsPresentation::HasDailyDoubleToday() const {
    if (!service->IsDailyDoubleRunning())
        return false;
    const int64_t start = DailyDoubleStart();
    return service->CanClaimReward() || (start >= 1 && start < service->LastRewardTimestamp());
}

bool DailyRewardPopupRewardSlotsPresentation::HasDailyDoubleInFuture(int32_t daysAhead) const {
    return TodaysNumber() - 1 + daysAhead < service->GetDailyDoubleEndDayIndex();
}

bool DailyRewardPopupRewardSlotsPresentation::HasDailyDoubleInPast(int32_t daysBehind) const {
    const int64_t start = DailyDoubleStart();
    return start > 0 && start < service->TimeNowInSeconds() - int64_t(daysBehind) * SECONDS_PER_DAY;
}

// --- The day of the claim ---

DailyRewardDayItemView *DailyRewardPopupRewardSlotsPresentation::GetLastCollectedRewardDayItemView() const {
    if (dailyViews.empty())
        return nullptr;
    return dailyViews[size_t(service->GetLastCollectedRewardSequenceIndex()) % dailyViews.size()].Get();
}

void DailyRewardPopupRewardSlotsPresentation::AddListenerToOnEndAnimationOfTodayView(Action callback) {
    dailyViews[TodaysSlot()]->OnAnimEnd.Add(std::move(callback));
}

void DailyRewardPopupRewardSlotsPresentation::ClearListenersFromOnEndAnimations() {
    for (const Ref<DailyRewardDayItemView> &view : dailyViews)
        view->OnAnimEnd.Clear();
}

void DailyRewardPopupRewardSlotsPresentation::Describe(TypeDescription<DailyRewardPopupRewardSlotsPresentation> type) {
    type.Base<Component>().Fields<&DailyRewardPopupRewardSlotsPresentation::dailyViews>();
}
DESCRIBED_TYPE(DailyRewardPopupRewardSlotsPresentation, "Tarrowby.DailyRewardPopupRewardSlotsPresentation")

}
