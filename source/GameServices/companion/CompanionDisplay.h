#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace gs::companion {

// A small box in the top right corner, by which a developer tells the attached devices apart.
class CompanionDisplay : public Component {
public:
    const std::string &DeviceId() const { return deviceId; }
    // Must be called before the box is first shown.
    void SetDeviceId(std::string id) { deviceId = std::move(id); }
    bool Visible() const { return canvas && canvas->IsActiveSelf(); }
    void SetVisible(bool visible);

private:
    void Build();

    std::string deviceId;
    Ref<SceneObject> canvas;
};

}
