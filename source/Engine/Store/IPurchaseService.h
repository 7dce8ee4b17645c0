#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

// The generic front door for buying: who asks hands over a context, and the first handler that serves such contexts
// buys.
namespace Norvex {

// What to buy, and whom to tell when it is over. It is often a row of a list or a popup, which may have gone when the
// store answers: whoever waits for that keeps a KeptContext.
class IPurchaseContext {
public:
    virtual ~IPurchaseContext() = default;
    virtual std::string ProductId() const = 0;
    // Whether it went through. Called once.
    virtual void OnComplete(bool) {}

private:
    template <std::derived_from<IPurchaseContext> Context>
    friend Ref<Context> KeptContext(Context *context);

    Target contextLife;
};

// Reads as none once the context has ended.
template <std::derived_from<IPurchaseContext> Context>
Ref<Context> KeptContext(Context *context) {
    return context ? Ref<Context>(context, context->contextLife) : nullptr;
}

class PurchaseContext : public IPurchaseContext {
public:
    PurchaseContext(std::string productId, Delegate<void(bool success)> onComplete)
        : productId(std::move(productId)), onComplete(std::move(onComplete)) {}

    std::string ProductId() const override { return productId; }
    void OnComplete(bool success) override { onComplete(success); }

private:
    std::string productId;
    Delegate<void(bool success)> onComplete;
};

// A handler that serves only some class of contexts is not available for others: derive from
// TypedScriptablePurchaseHandler.
class IPurchaseHandler {
public:
    virtual ~IPurchaseHandler() = default;

    // Whether its store sells this, and that store.
    virtual bool CanProvide(const RewardModel &reward) = 0;
    virtual void DisplayStore(const RewardModel &reward, const Action &onPurchaseSuccess) = 0;

    virtual void Purchase(IPurchaseContext &context) = 0;
    virtual bool IsAvailable(IPurchaseContext &context) = 0;
    // The deficit is what the player lacks.
    virtual bool CanAfford(IPurchaseContext &context, RewardModels &deficit) = 0;
};
using PurchaseHandlers = std::vector<std::shared_ptr<IPurchaseHandler>>;

class IPurchaseFallbackStrategy {
public:
    virtual ~IPurchaseFallbackStrategy() = default;
    // Calls back when the purchase may go on, if ever.
    virtual void HandleInsufficientCurrency(const PurchaseHandlers &handlers, const RewardModels &deficit,
                                            const Action &onComplete) = 0;
};

class IPurchaseService {
public:
    virtual ~IPurchaseService() = default;
    virtual void Purchase(const std::string &productId, Delegate<void(bool success)> onComplete) = 0;
    // The context need not outlive the call: once it has ended, nobody is told.
    virtual void Purchase(IPurchaseContext &context) = 0;
};

// --- What designers' files of handlers derive from ---

class ScriptablePurchaseHandler : public DataAsset, public IPurchaseHandler {
public:
    static void Describe(TypeDescription<ScriptablePurchaseHandler> type);
};

template <typename Context>
class TypedScriptablePurchaseHandler : public ScriptablePurchaseHandler {
public:
    virtual void Purchase(Context &context) = 0;
    virtual bool IsAvailable(Context &context) = 0;
    virtual bool CanAfford(Context &context, RewardModels &deficit) = 0;

    void Purchase(IPurchaseContext &context) final {
        if (auto *typed = dynamic_cast<Context *>(&context))
            Purchase(*typed);
    }
    bool IsAvailable(IPurchaseContext &context) final {
        auto *typed = dynamic_cast<Context *>(&context);
        return typed && IsAvailable(*typed);
    }
    bool CanAfford(IPurchaseContext &context, RewardModels &deficit) final {
        auto *typed = dynamic_cast<Context *>(&context);
        return typed && CanAfford(*typed, deficit);
    }

    static void Describe(TypeDescription<TypedScriptablePurchaseHandler> type) {
        type.template Base<ScriptablePurchaseHandler>();
    }
};

class ScriptableFallbackStrategy : public DataAsset, public IPurchaseFallbackStrategy {
public:
    static void Describe(TypeDescription<ScriptableFallbackStrategy> type);
};

}
