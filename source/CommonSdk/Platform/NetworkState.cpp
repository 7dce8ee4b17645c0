/*
 * Judges from reported failures and the machine's interfaces whether requests are worth making.
 * NetworkFailed and Online change the state under the mutex but raise the event after releasing
 * it, since a handler that calls either of them would otherwise lock the mutex twice.
 */
#include "CommonSdk/Platform/NetworkState.h"

#include <ifaddrs.h>
#include <net/if.h>

namespace Kelvane::CommonSdk {

static int64_t WholeMilliseconds(TimeSpan span) { return span.Ticks() / TimeSpan::TicksPerMillisecond; }

NetworkState::NetworkState(int32_t maxFailures, TimeSpan failureWindow, TimeSpan recheckDelay,
                           std::shared_ptr<const ITimeFunctions> timeFunctions, bool (*isReachable)())
    : maxFailures(maxFailures), backoff(WholeMilliseconds(recheckDelay)), timeFunctions(std::move(timeFunctions)),
      failureWindow(WholeMilliseconds(failureWindow)), isReachable(isReachable) {}

int64_t NetworkState::Prune() {
    const int64_t now = timeFunctions->CurrentTimeMillis();
    // The oldest failure is in front. With a window of 10000, at 50000 one from 39999 goes and one
    // from 40000 stays.
    while (!failures.empty() && failures.front() < now - failureWindow)
        failures.pop_front();
    return now;
}

void NetworkState::NetworkFailed() {
    {
        const std::lock_guard lock(mutex);
        const int64_t now = Prune();
        failures.push_back(now);
        // A failure while offline is recorded but leaves offlineAt as it is, so it doesn't put off
        // the recheck.
        if (!online || failures.size() < size_t(maxFailures))
            return;
        online = false;
        offlineAt = now;
    }
    RaiseChange(false);
}

bool NetworkState::Online() {
    if (!isReachable())
        return false;
    {
        const std::lock_guard lock(mutex);
        const int64_t now = Prune();
        if (online || offlineAt + backoff >= now)
            return online;
        online = true;
    }
    RaiseChange(true);
    // The state is read again, since a handler of the event may have reported failures.
    const std::lock_guard lock(mutex);
    return online;
}

bool NetworkState::IsReachable() {
    ifaddrs *first = nullptr;
    // If the state is unknown, requests are worth a try.
    if (getifaddrs(&first) != 0)
        return true;
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> interfaces(first, &freeifaddrs);
    for (const ifaddrs *entry = first; entry; entry = entry->ifa_next) {
        const int family = entry->ifa_addr ? entry->ifa_addr->sa_family : AF_UNSPEC;
        const bool isConnected = (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
        // An interface can be listed without an IP address and is then of no use for requests.
        if (isConnected && (family == AF_INET || family == AF_INET6))
            return true;
    }
    return false;
}

}
