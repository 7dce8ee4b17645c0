/*
 * Sets the listed scene objects active or inactive once, when the component is created, by what
 * the device supports.
 */
#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

// Shows the switches for vibration only on devices that can vibrate.
class VibrationSupportedCheck final : public Component {
public:
    static void Describe(TypeDescription<VibrationSupportedCheck> type) {
        type.Base<Component>().Fields<&VibrationSupportedCheck::vibrationSceneObjects>();
    }

protected:
    void OnCreated() override {
        const ServiceRef<VibrationService> service;
        // Without the service the objects keep the state they have.
        if (!service)
            return;
        // Asks about the device and not VibrationOn, which is also false when the player has
        // switched vibration off; the switch to turn it on again would then be hidden.
        for (const Ref<SceneObject> &object : vibrationSceneObjects)
            object->SetActive(service->VibrationSupported());
    }

private:
    std::vector<Ref<SceneObject>> vibrationSceneObjects;
};
DESCRIBED_TYPE(VibrationSupportedCheck, "Norvex.VibrationSupportedCheck")

}
