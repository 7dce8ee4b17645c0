/*
 * Delays the display of a purchase until the sale popup reports that its animation is complete,
 * keeping the purchase's context in the meantime.
 */
#include "Game/Events/StorePopupEvents.h"
#include "Game/LiveEvents/Rira/RiraPurchaseContext.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using namespace Norvex;

// Holds the rewards back until the popup has shown the purchase. It tells so also when it closes before its time.
class RiraPurchaseHandler final : public FeatureStorePurchaseHandler<RiraPurchaseContext> {
public:
    static void Describe(TypeDescription<RiraPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }

protected:
    void ProcessDisplay(IPurchaseContextWithItem &context) override {
        // Without the sale popup on the stack there is no animation to wait for, so the rewards
        // are displayed at once.
        if (!Services::Popup()->HasPopupConfigTypeOnStack(CanvasViewType::RIRA_SALE))
            return FeatureStorePurchaseHandler::ProcessDisplay(context);
        currentPurchaseContext = KeptContext(&context);
        Services::Event()->OnNextDispatch<RiraAnimationCompleteEvent>(Delegate(this, &RiraPurchaseHandler::ShowKept));
    }

private:
    void ShowKept() {
        // Empties the member before displaying, so a further call finds null and doesn't show the
        // same purchase twice.
        const Ref<IPurchaseContextWithItem> context = std::exchange(currentPurchaseContext, nullptr);
        if (context)
            FeatureStorePurchaseHandler::ProcessDisplay(*context);
    }

    // Keeps the context referenced between ProcessDisplay and ShowKept; null when nothing is
    // waiting.
    Ref<IPurchaseContextWithItem> currentPurchaseContext;
};
DESCRIBED_TYPE(RiraPurchaseHandler, "Tarrowby.RiraPurchaseHandler")

}
