/*
 * Answers from the servers' clock once it is known, and until then from the one moment that
 * Restore has put into savedTime.
 */
#include "Foundation/LastHeardTime.h"

#include "Foundation/ProcessState.h"
#include "Foundation/TimeLeft.h"

namespace Foundation {

static constinit ProcessWide<std::optional<int64_t>> savedTime;

std::optional<int64_t> LastHeardTime::Get() {
    return ServersTime::IsKnown() ? ServersTime::Now().UnixMilliseconds() : savedTime.Get();
}

int64_t LastHeardTime::Now() { return Get().value_or(ServersTime::Now().UnixMilliseconds()); }

int64_t LastHeardTime::MillisecondsLeft(int64_t end) {
    // Without the qualifier, the name would find this method and call it again.
    return Get() ? end - *Get() : Foundation::MillisecondsLeft(end);
}

void LastHeardTime::Restore(std::optional<int64_t> saved) { savedTime.Get() = saved; }

}
