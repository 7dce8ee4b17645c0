#pragma once

#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

// The general interface for buying: the caller passes a context, and the first handler that supports this class of
// context makes the purchase.
namespace Norvex {

// What to buy, with a callback for the result. Often this is a row of a list or a popup, which may be destroyed before
// the store answers: code that waits for the answer must keep a KeptContext.
class IPurchaseContext {
public:
    virtual ~IPurchaseContext() = default;
    virtual std::string ProductId() const = 0;
    // Called once, with whether the purchase succeeded.
    virtual void OnComplete(bool) {}

private:
    template <std::derived_from<IPurchaseContext> Context>
    friend Ref<Context> KeptContext(Context *context);

    Target contextLife;
};

// A reference that becomes null when the context is destroyed.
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

// Makes the purchases of one or several classes of contexts. For a single class, derive from
// TypedScriptablePurchaseHandler.
class IPurchaseHandler {
public:
    virtual ~IPurchaseHandler() = default;

    // Whether the handler's store sells this reward. DisplayStore shows that store.
    virtual bool CanProvide(const RewardModel &reward) = 0;
    virtual void DisplayStore(const RewardModel &reward, const Action &onPurchaseSuccess) = 0;

    virtual void Purchase(IPurchaseContext &context) = 0;
    virtual bool IsAvailable(IPurchaseContext &context) = 0;
    // Whether the player can pay. If not, sets the deficit to what he lacks.
    virtual bool CanAfford(IPurchaseContext &context, RewardModels &deficit) = 0;
};
using PurchaseHandlers = std::vector<std::shared_ptr<IPurchaseHandler>>;

class IPurchaseFallbackStrategy {
public:
    virtual ~IPurchaseFallbackStrategy() = default;
    // Offers the player the currency that he lacks. Calls back when the purchase can continue, which may never happen.
    virtual void HandleInsufficientCurrency(const PurchaseHandlers &handlers, const RewardModels &deficit,
                                            const Action &onComplete) = 0;
};

class IPurchaseService {
public:
    virtual ~IPurchaseService() = default;
    virtual void Purchase(const std::string &productId, Delegate<void(bool success)> onComplete) = 0;
    // The context may be destroyed after the call. Then there is no callback.
    virtual void Purchase(IPurchaseContext &context) = 0;
};

// --- Base classes for designers' assets ---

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
