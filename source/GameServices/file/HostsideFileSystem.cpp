/*
 * Roots the file system in the persistent data folder as soon as it is constructed, and describes
 * the constructor with its one dependency.
 */
#include "GameServices/file/HostsideFileSystem.h"

#include "Foundation/Describe.h"
#include "Hostside/Device/Folders.h"

namespace gs::file {

HostsideFileSystem::HostsideFileSystem(system::SystemAdapter &adapter) : adapter(adapter) {
    SetRootDir(Folders::PersistentData().string());
}

void HostsideFileSystem::Describe(TypeDescription<HostsideFileSystem> type) {
    type.Constructor<system::SystemAdapter &>();
}
DESCRIBED_TYPE(HostsideFileSystem, "gs.file.HostsideFileSystem")

}
