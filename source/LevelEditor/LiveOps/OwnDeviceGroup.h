#pragma once

#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace LevelEditor {

using DeviceGroups = std::vector<std::shared_ptr<TavroDeviceGroup>>;

// The first of the groups that this device is in, or null.
std::shared_ptr<TavroDeviceGroup> FindOwnDeviceGroup(const DeviceGroups &groups);
// Opens the group's page in the service's console, if that has one. False if this device is in no group.
bool OpenOwnDeviceGroup(const PexlarTavroManager &manager, const DeviceGroups &groups);

}
