#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/IPurchaseService.h"

namespace Norvex {

// Buys through the first handler that is available. A player who is short goes through the fallback strategy first.
class PurchaseCoordinator : public IPurchaseService {
public:
    // Each walk over the handlers makes them anew, so that nothing that one stores survives.
    using HandlerSource = std::function<PurchaseHandlers()>;

    PurchaseCoordinator(HandlerSource handlers, TypedLogger &logger,
                        std::shared_ptr<IPurchaseFallbackStrategy> fallbackStrategy)
        : handlers(std::move(handlers)), logger(logger), fallbackStrategy(std::move(fallbackStrategy)) {}

    void Purchase(const std::string &productId, Delegate<void(bool success)> onComplete) override;
    void Purchase(IPurchaseContext &context) override;

protected:
    virtual void HandleInsufficientCurrency(const RewardModels &deficit, const Action &onComplete);
    virtual bool TryGetTypedHandler(IPurchaseContext &context, std::shared_ptr<IPurchaseHandler> &handler);

    const HandlerSource handlers;
    TypedLogger &logger;
    const std::shared_ptr<IPurchaseFallbackStrategy> fallbackStrategy;
};

}
