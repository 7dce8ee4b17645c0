#pragma once

#include <cstdint>

namespace gs::file {

// The client's access to the device's storage.
class FileSystem {
public:
    virtual ~FileSystem() = default;
    // In bytes. Any thread may ask.
    virtual int64_t SpaceAvailable() const = 0;
};

}
