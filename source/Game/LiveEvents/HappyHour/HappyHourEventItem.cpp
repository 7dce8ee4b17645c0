#include "Game/Events/StoreEvents.h"
#include "Game/Welcome/WelcomeEventItem.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The tile of the happy hour on the welcome screen. It leads to the sale in the store, once the open popup has closed.
class HappyHourEventItem final : public WelcomeEventItem {
public:
    void OnPointerClick(PointerEvent &) override {
        if (!Services::Popup()->CurrentPopup())
            return OpenStore();
        Services::Event()->OnNextDispatch<PopupClosedEvent>([] { OpenStore(); });
        CloseCurrentPopUpOnPointerClick();
    }

    static void Describe(TypeDescription<HappyHourEventItem> type) { type.Base<WelcomeEventItem>(); }

private:
    static void OpenStore() {
        RequestStoreOpen request;
        request.Type = "main_store";
        request.EntryPoint = "PREGAMEBOOSTER";
        request.TargetSectionId = "storeBannerHappyHour";
        Services::Event()->Dispatch(request);
    }
};
DESCRIBED_TYPE(HappyHourEventItem, "Tarrowby.HappyHourEventItem")

}
