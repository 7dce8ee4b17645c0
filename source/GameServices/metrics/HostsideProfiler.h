#pragma once

#include "GameServices/metrics/Profiler.h"

namespace gs::metrics {

// The memory of the whole program, and of single objects what weighs: the pixels of textures. All else counts as 0.
class HostsideProfiler : public Profiler {
public:
    int64_t GetManagedUsedSize() const override;
    int64_t GetRuntimeMemorySize(const Foundation::Object &object) const override;
};

}
