#pragma once

#include "GameServices/file/AbstractFileSystem.h"
#include "GameServices/system/SystemAdapter.h"

namespace gs::file {

// The app's folder for persistent data, which all its clients share.
class HostsideFileSystem : public AbstractFileSystem {
public:
    explicit HostsideFileSystem(system::SystemAdapter &adapter);
    static void Describe(TypeDescription<HostsideFileSystem> type);

    int64_t Size() const override { return adapter.GetDriveTotalSize(); }
    int64_t SpaceAvailable() const override { return adapter.GetDriveAvailableFreeSpace(); }

private:
    system::SystemAdapter &adapter;
};

}
