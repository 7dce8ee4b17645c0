/*
 * Delays the display of bought rewards while the RIRA_SALE popup is on the stack. ProcessDisplay
 * keeps the context until the purchase animation ends or the popup closes, whichever comes first,
 * and ShowKept then hands it to the base class. If the popup isn't there, the base class displays
 * the rewards at once.
 */
#include "Game/Events/StorePopupEvents.h"
#include "Game/LiveEvents/Lemonade/RiraPurchaseContext.h"
#include "Game/Store/Purchases/FeaturePurchaseHandlers.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using namespace Norvex;

// Holds the rewards back until the popup has shown the purchase, or has been closed early.
class RiraPurchaseHandler final : public FeatureStorePurchaseHandler<RiraPurchaseContext> {
public:
    static void Describe(TypeDescription<RiraPurchaseHandler> type) { type.Base<ScriptablePurchaseHandler>(); }

protected:
    void ProcessDisplay(IPurchaseContextWithItem &context) override {
        // Only one context can be kept, so one that is still waiting is displayed before it would
        // be replaced.
        ShowKept();
        if (!Services::Popup()->HasPopupConfigTypeOnStack(CanvasViewType::RIRA_SALE))
            return FeatureStorePurchaseHandler::ProcessDisplay(context);
        currentPurchaseContext = KeptContext(&context);
        handlers.Add<RiraAnimationCompleteEvent>(this, &RiraPurchaseHandler::ShowKept);
        handlers.Add<PopupClosedEvent>(this, &RiraPurchaseHandler::OnPopupClosed);
    }

private:
    void OnPopupClosed(PopupClosedEvent &event) {
        if (event.PopupConfig && event.PopupConfig->type == CanvasViewType::RIRA_SALE)
            ShowKept();
    }
    void ShowKept() {
        // Handlers and context are cleared before the display, so that a further event can't show
        // the same rewards twice.
        handlers.Remove();
        const Ref<IPurchaseContextWithItem> context = std::exchange(currentPurchaseContext, nullptr);
        if (context)
            FeatureStorePurchaseHandler::ProcessDisplay(*context);
    }

    Ref<IPurchaseContextWithItem> currentPurchaseContext;
    BusHandlers handlers;
};
DESCRIBED_TYPE(RiraPurchaseHandler, "Tarrowby.RiraPurchaseHandler")

}
