#include "GameServices/system/TimeService.h"

#include "Foundation/Describe.h"
#include "GameServices/system/TimeZoneUtils.h"

namespace gs::system {

int64_t DefaultTimeService::EpochMilliseconds() const { return Clock::Current().UnixMilliseconds(); }

int64_t DefaultTimeService::TimeZoneOffsetMs() const { return TimeZoneUtils::GetTimeZoneOffsetMs(); }

void DefaultTimeService::Describe(TypeDescription<DefaultTimeService>) {}
DESCRIBED_TYPE(DefaultTimeService, "gs.system.DefaultTimeService")

}
