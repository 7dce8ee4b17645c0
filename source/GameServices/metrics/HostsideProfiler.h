#pragma once

#include "GameServices/metrics/Profiler.h"

namespace gs::metrics {

// Tells the memory of the whole program, or that of a texture's pixels. For any other object it returns 0.
class HostsideProfiler : public Profiler {
public:
    int64_t GetManagedUsedSize() const override;
    int64_t GetRuntimeMemorySize(const Foundation::Object &object) const override;
};

}
