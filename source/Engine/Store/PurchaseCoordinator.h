#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/IPurchaseService.h"

namespace Norvex {

// The designers' purchase handlers. Each use works on new copies, so that nothing that a handler stores is kept.
class PurchaseHandlerSequence {
public:
    using Assets = std::vector<Ref<ScriptablePurchaseHandler>>;

    explicit PurchaseHandlerSequence(Assets assets = {}) : assets(std::move(assets)) {}

    PurchaseHandlers Copies() const;
    // Returns a copy of the first handler that `isWanted` accepts, or null. `isWanted` is called with copies, too.
    std::shared_ptr<IPurchaseHandler> Find(const std::function<bool(IPurchaseHandler &handler)> &isWanted) const;

    static std::shared_ptr<IPurchaseHandler> CopyOfHandler(const ScriptablePurchaseHandler &asset);
    static void Describe(TypeDescription<PurchaseHandlerSequence> type);

private:
    Assets assets;
};

// Buys through the first handler that is available. If the player can't pay, the fallback strategy first offers him the
// currency that he lacks.
class PurchaseCoordinator : public virtual IPurchaseService {
public:
    PurchaseCoordinator(const PurchaseHandlerSequence &handlers, TypedLogger &logger,
                        IPurchaseFallbackStrategy &fallbackStrategy)
        : handlers(handlers), logger(logger), fallbackStrategy(fallbackStrategy) {}
    static void Describe(TypeDescription<PurchaseCoordinator> type);

    void Purchase(const std::string &productId, Delegate<void(bool success)> onComplete) override;
    // If there is no handler, the context's OnComplete gets false.
    void Purchase(IPurchaseContext &context) override;

protected:
    virtual void HandleInsufficientCurrency(const RewardModels &deficit, const Action &onComplete);
    virtual bool TryGetTypedHandler(IPurchaseContext &context, std::shared_ptr<IPurchaseHandler> &handler);
    void ReportMissingHandler(std::string_view message, IPurchaseContext &context);

    const PurchaseHandlerSequence handlers;
    TypedLogger &logger;
    IPurchaseFallbackStrategy &fallbackStrategy;

private:
    class OwnContext;

    // The contexts of purchases that were requested by their product id, until they have ended.
    std::vector<std::shared_ptr<OwnContext>> ownContexts;
};

class PurchaseCoordinatorInstaller : public AbstractServiceInstaller<IPurchaseService, PurchaseCoordinator> {
public:
    static void Describe(TypeDescription<PurchaseCoordinatorInstaller> type);

protected:
    void BindDependencies() override;
    const Type *GetImplementationType() const override { return implementationType; }
    void BindFallbackStrategy() const;

    // The class of the purchase service.
    const Type *implementationType = nullptr;
    Ref<ScriptableFallbackStrategy> fallbackStrategy;
    PurchaseHandlerSequence::Assets handlers;
};

}
