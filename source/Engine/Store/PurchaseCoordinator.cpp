/*
 * Buys a product through the first purchase handler that says it is available, and turns to a
 * fallback strategy when the player can't afford it. A purchase by product id is wrapped in a
 * context that the coordinator keeps in a list until its end is reported; from there both Purchase
 * overloads take the same path. The handler copy that accepted the context is also the one asked
 * for the price check and the purchase, so what it noted on the way is still there. The installer
 * binds the handler list and the strategy that the coordinator's constructor takes.
 */
#include "Engine/Store/PurchaseCoordinator.h"

#include "Foundation/Describe.h"

namespace Norvex {

// --- Purchase handlers ---

void ScriptablePurchaseHandler::Describe(TypeDescription<ScriptablePurchaseHandler> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ScriptablePurchaseHandler, "Norvex.ScriptablePurchaseHandler")

void ScriptableFallbackStrategy::Describe(TypeDescription<ScriptableFallbackStrategy> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ScriptableFallbackStrategy, "Norvex.ScriptableFallbackStrategy")

std::shared_ptr<IPurchaseHandler> PurchaseHandlerSequence::CopyOfHandler(const ScriptablePurchaseHandler &asset) {
    return std::shared_ptr<ScriptablePurchaseHandler>(CopyOf(asset));
}

PurchaseHandlers PurchaseHandlerSequence::Copies() const {
    PurchaseHandlers copies;
    for (const Ref<ScriptablePurchaseHandler> &asset : assets)
        copies.push_back(CopyOfHandler(*asset));
    return copies;
}

std::shared_ptr<IPurchaseHandler>
PurchaseHandlerSequence::Find(const std::function<bool(IPurchaseHandler &handler)> &isWanted) const {
    for (const Ref<ScriptablePurchaseHandler> &asset : assets) {
        if (std::shared_ptr<IPurchaseHandler> handler = CopyOfHandler(*asset); isWanted(*handler))
            return handler;
    }
    return nullptr;
}

void PurchaseHandlerSequence::Describe(TypeDescription<PurchaseHandlerSequence> type) { type.Constructor<>(); }
DESCRIBED_TYPE(PurchaseHandlerSequence, "Norvex.PurchaseHandlerSequence")

// --- Buying ---

class PurchaseCoordinator::OwnContext final : public PurchaseContext {
public:
    OwnContext(PurchaseCoordinator &owner, const std::string &productId, Delegate<void(bool success)> onComplete)
        : PurchaseContext(productId, std::move(onComplete)), owner(owner) {}

    void OnComplete(bool success) override {
        // Looks the context up by its address. If it is gone, its end was reported before, so a
        // second call does nothing and the caller's delegate runs at most once.
        const auto place =
            std::ranges::find_if(owner.ownContexts, [this](const auto &each) { return each.get() == this; });
        if (place == owner.ownContexts.end())
            return;
        // The list may hold the last reference to this object, so it is moved here to survive the
        // erase. Erasing before the base call lets the delegate start another purchase, which
        // appends to the same list.
        const std::shared_ptr<OwnContext> self = std::move(*place);
        owner.ownContexts.erase(place);
        PurchaseContext::OnComplete(success);
    }

private:
    PurchaseCoordinator &owner;
};

void PurchaseCoordinator::Purchase(const std::string &productId, Delegate<void(bool success)> onComplete) {
    const auto context = std::make_shared<OwnContext>(*this, productId, std::move(onComplete));
    ownContexts.push_back(context);
    Purchase(*context);
}

void PurchaseCoordinator::Purchase(IPurchaseContext &context) {
    std::shared_ptr<IPurchaseHandler> handler;
    if (!TryGetTypedHandler(context, handler))
        return ReportMissingHandler("No purchase handler found for sku '", context);
    RewardModels deficit;
    if (handler->CanAfford(context, deficit))
        return handler->Purchase(context);
    // The strategy may call back after this method has returned, so the callback owns the handler
    // copy. It buys with the very copy that worked out the deficit, without asking CanAfford
    // again, and does nothing if the kept context is gone by then.
    HandleInsufficientCurrency(deficit, [handler, kept = KeptContext(&context)] {
        if (kept)
            handler->Purchase(*kept);
    });
}

void PurchaseCoordinator::HandleInsufficientCurrency(const RewardModels &deficit, const Action &onComplete) {
    // The strategy gets new copies of all handlers, not the one chosen for this purchase, so it
    // can't change that one's state.
    fallbackStrategy.HandleInsufficientCurrency(handlers.Copies(), deficit, onComplete);
}

bool PurchaseCoordinator::TryGetTypedHandler(IPurchaseContext &context, std::shared_ptr<IPurchaseHandler> &handler) {
    handler = handlers.Find([&](IPurchaseHandler &each) { return each.IsAvailable(context); });
    return handler != nullptr;
}

void PurchaseCoordinator::ReportMissingHandler(std::string_view message, IPurchaseContext &context) {
    logger.Error("{0}{1}'!", message, context.ProductId());
    context.OnComplete(false);
}

void PurchaseCoordinator::Describe(TypeDescription<PurchaseCoordinator> type) {
    type.Interface<IPurchaseService>()
        .Constructor<const PurchaseHandlerSequence &, TypedLogger &, IPurchaseFallbackStrategy &>();
}
DESCRIBED_TYPE(PurchaseCoordinator, "Norvex.PurchaseCoordinator")

// --- The installer ---

void PurchaseCoordinatorInstaller::BindDependencies() {
    BindFallbackStrategy();
    Services().BindInstance(std::make_shared<PurchaseHandlerSequence>(handlers));
}

void PurchaseCoordinatorInstaller::BindFallbackStrategy() const {
    // The asset reference is captured by value, since the function runs whenever the service is
    // requested. Each run makes a new copy of the strategy, or yields null if no asset is set.
    Services().BindFromMethod<IPurchaseFallbackStrategy>([strategy = fallbackStrategy](const Type &) -> ServiceObject {
        return strategy ? std::shared_ptr<ScriptableFallbackStrategy>(CopyOf(*strategy)) : nullptr;
    });
}

void PurchaseCoordinatorInstaller::Describe(TypeDescription<PurchaseCoordinatorInstaller> type) {
    type.Base<AbstractServiceInstaller<IPurchaseService, PurchaseCoordinator>>()
        .Fields<&PurchaseCoordinatorInstaller::implementationType, &PurchaseCoordinatorInstaller::fallbackStrategy,
                &PurchaseCoordinatorInstaller::handlers>();
}
DESCRIBED_TYPE(PurchaseCoordinatorInstaller, "Norvex.PurchaseCoordinatorInstaller")

}
