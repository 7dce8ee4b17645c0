/*
 * Shows one airship model in a popup and, on closing, can send that airship to the map. Display
 * loads the model under the attachment point, and Close destroys it before the swap.
 */
#include "Game/Airships/AirshipClaimPopupConfig.h"
#include "Game/Airships/IAirshipService.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// Shows an airship that the player has just got. It flies over the map once the popup is closed.
class AirshipClaimPopup final : public BasePopup<AirshipClaimPopupConfig> {
    using Self = AirshipClaimPopup;

public:
    void Display() override {
        // Without a key there is nothing to load, so the popup closes before the base class
        // displays it.
        if (Config().AirshipKey.empty()) {
            Services::GetLogger<Self>().Error("AirshipClaimPopup.AirshipKey is null!");
            return ForceClose();
        }
        BasePopup::Display();
        LoadAirship();
    }
    void Close() override {
        // The key and the flag are copied first, so that the swap needs nothing from the config
        // after the base class has closed the popup.
        const std::string key = Config().AirshipKey;
        const bool swaps = Config().AutoSwapAfterClosing && !key.empty();
        BasePopup::Close();
        Destroy(airshipInstance.Get());
        if (swaps)
            ServiceRef<IAirshipService>()->SwapShip(key);
    }
    Hostside::Transform *AirshipAttachmentPoint() const { return m_AirshipAttachmentPoint.Get(); }

    static void Describe(TypeDescription<Self> type) {
        type.Base<BasePopup>().Fields<&Self::m_AirshipAttachmentPoint>();
    }

private:
    void LoadAirship() {
        ServiceRef<IAirshipService>()->InstantiateAirship(
            Config().AirshipKey,
            {this, [this](const std::string &, SceneObject &instance) { airshipInstance = &instance; }},
            *m_AirshipAttachmentPoint);
    }

    Ref<Hostside::Transform> m_AirshipAttachmentPoint;
    Ref<SceneObject> airshipInstance;
};
DESCRIBED_TYPE(AirshipClaimPopup, "Tarrowby.AirshipClaimPopup")

}
