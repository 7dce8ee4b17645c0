#pragma once

#include <cstdint>

namespace Foundation {
class Object;
}

namespace gs::metrics {

// Tells how much memory is in use.
class Profiler {
public:
    virtual ~Profiler() = default;

    // In whole megabytes of 1,000,000 bytes.
    virtual int64_t GetManagedUsedSize() const = 0;
    // In bytes.
    virtual int64_t GetRuntimeMemorySize(const Foundation::Object &object) const = 0;
};

class NullProfiler : public Profiler {
public:
    int64_t GetManagedUsedSize() const override { return 0; }
    int64_t GetRuntimeMemorySize(const Foundation::Object &) const override { return 0; }
};

}
