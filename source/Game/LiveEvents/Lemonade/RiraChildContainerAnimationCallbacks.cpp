#include "Game/Events/StorePopupEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Lets the rewards be shown once the clip of a purchase has ended. Belongs on the object that plays these clips.
class RiraChildContainerAnimationCallbacks final : public Component {
public:
    void OnPurchaseAnimationComplete() { Norvex::Services::Event()->Dispatch<RiraAnimationCompleteEvent>(); }

    static void Describe(TypeDescription<RiraChildContainerAnimationCallbacks> type) {
        type.Base<Component>().Methods<&RiraChildContainerAnimationCallbacks::OnPurchaseAnimationComplete>();
    }
};
DESCRIBED_TYPE(RiraChildContainerAnimationCallbacks, "Tarrowby.RiraChildContainerAnimationCallbacks")

}
