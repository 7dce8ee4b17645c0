#pragma once

#include "GameServices/metrics/Profiler.h"
#include "Hostside/Device/Device.h"

namespace gs::metrics {

// The memory of the whole program. The engine layer keeps no count for single objects.
class HostsideProfiler : public NullProfiler {
public:
    int64_t GetManagedUsedSize() const override { return (Device::MemoryUsage() + 5'000) / 1'000'000; }
};

}
