#include "GameServices/metrics/HostsideProfiler.h"

#include "Hostside/Device/Device.h"
#include "Hostside/Drawing/Texture.h"

namespace gs::metrics {

// Rounds to the nearest 10,000 bytes first, and then down to whole megabytes.
int64_t HostsideProfiler::GetManagedUsedSize() const { return (Device::MemoryUsage() + 5'000) / 1'000'000; }

int64_t HostsideProfiler::GetRuntimeMemorySize(const Foundation::Object &object) const {
    const auto *texture = dynamic_cast<const Texture *>(&object);
    return texture ? int64_t(sizeof(Color32)) * texture->Width() * texture->Height() : 0;
}

}
