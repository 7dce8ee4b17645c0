#include "LevelEditor/LiveOps/OwnDeviceGroup.h"

#include "Hostside/Device/Device.h"
#include "Hostside/Web/ServerRoot.h"

namespace LevelEditor {

std::shared_ptr<TavroDeviceGroup> FindOwnDeviceGroup(const DeviceGroups &groups) {
    const PexlarTavroManager::DeviceIdentifier device = PexlarTavroManager::GetDeviceIdentifier();
    const auto own = std::ranges::find_if(groups, [&device](const std::shared_ptr<TavroDeviceGroup> &group) {
        return device.IsValid() && group->ContainsIdentifier(device.type, device.identifier);
    });
    return own == groups.end() ? nullptr : *own;
}

bool OpenOwnDeviceGroup(const PexlarTavroManager &manager, const DeviceGroups &groups) {
    const PexlarConfigMain::TavroEnvironmentInfo *const environment = manager.EnvironmentInfo();
    if (!environment || environment->baseDeviceGroupURL.empty())
        return true;
    const std::shared_ptr<TavroDeviceGroup> own = FindOwnDeviceGroup(groups);
    if (own)
        Device::OpenAddress(ServerRoot::Fill(environment->baseDeviceGroupURL) + "/" + own->Id.value_or(""));
    return own != nullptr;
}

}
