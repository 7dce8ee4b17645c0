/*
 * Asks the store service to refresh its purchases whenever an animator state performs this action.
 * The service is looked up at the first action and then kept; while none is found, the action does
 * nothing and the next one looks again.
 */
#include "Engine/Services/Services.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

namespace Norvex {

// Asks the store for purchases that are paid for, but not consumed yet.
class RefreshPurchaseStateAction final : public AbstractStateAction {
public:
    static void Describe(TypeDescription<RefreshPurchaseStateAction> type) { type.Base<AbstractStateAction>(); }

private:
    void PerformAction(Animator &) override {
        if (!storeService)
            storeService = Services::Container().ResolveOpt<IStoreService>();
        if (storeService)
            storeService->RefreshPurchases();
    }

    IStoreService *storeService = nullptr;
};
DESCRIBED_TYPE(RefreshPurchaseStateAction, "Norvex.RefreshPurchaseStateAction")

}
