/*
 * Blocks the threads of requests on one condition variable until they are let go. With a ticket,
 * Hold() enters a due time and waits until LetGo(), LetGoIfDue() or SetOn(false) ends the wait; it
 * doesn't watch the clock itself.
 */
#include "StandIns/Backend/HeldRequests.h"

#include <algorithm>

namespace StandIns {

void HeldRequests::Hold(std::optional<int64_t> ticket, std::optional<TimeSpan> delay) {
    std::unique_lock lock(mutex);
    if (!ticket) {
        // Without a delay, the request waits longer than any client does.
        const TimeSpan time = delay.value_or(TimeSpan::FromMinutes(5));
        // A tick is 100 ns, so five minutes are 3,000,000,000 ticks, or 300,000,000 microseconds.
        changed.wait_for(lock, std::chrono::microseconds(time.Ticks() / 10), [&] { return !isOn; });
        return;
    }
    dueTimes[*ticket] = delay ? std::optional(Clock::Current().Monotonic() + *delay) : std::nullopt;
    changed.wait(lock, [&] { return !isOn || !dueTimes.contains(*ticket); });
    // Needed when SetOn(false) has ended the wait, which leaves the entry in place.
    dueTimes.erase(*ticket);
}

bool HeldRequests::IsHolding(int64_t ticket) const {
    const std::lock_guard lock(mutex);
    return dueTimes.contains(ticket);
}

bool HeldRequests::IsAnyDue() const {
    const std::lock_guard lock(mutex);
    return std::ranges::any_of(dueTimes, [](const auto &held) { return held.second.has_value(); });
}

void HeldRequests::LetGoIfDue(int64_t ticket) {
    const std::lock_guard lock(mutex);
    const auto held = dueTimes.find(ticket);
    if (held == dueTimes.end() || !held->second || Clock::Current().Monotonic() < *held->second)
        return;
    dueTimes.erase(held);
    // Wakes all threads, since they share `changed` and only the right one finds its ticket gone.
    changed.notify_all();
}

void HeldRequests::LetGo(int64_t ticket) {
    const std::lock_guard lock(mutex);
    dueTimes.erase(ticket);
    changed.notify_all();
}

void HeldRequests::SetOn(bool on) {
    const std::lock_guard lock(mutex);
    isOn = on;
    changed.notify_all();
}

}
