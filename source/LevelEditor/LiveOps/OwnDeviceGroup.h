#pragma once

#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace LevelEditor {

using DeviceGroups = std::vector<std::shared_ptr<TavroDeviceGroup>>;

// The first of the groups that this device is in, or none.
std::shared_ptr<TavroDeviceGroup> FindOwnDeviceGroup(const DeviceGroups &groups);
// Shows its page of the service's console, if that has one. False where this device is in no group.
bool OpenOwnDeviceGroup(const PexlarTavroManager &manager, const DeviceGroups &groups);

}
