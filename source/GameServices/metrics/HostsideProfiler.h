#pragma once

#include "GameServices/metrics/Profiler.h"

namespace gs::metrics {

// The memory of the whole program. Of single objects, only the pixels of textures count; anything else is 0.
class HostsideProfiler : public Profiler {
public:
    int64_t GetManagedUsedSize() const override;
    int64_t GetRuntimeMemorySize(const Foundation::Object &object) const override;
};

}
