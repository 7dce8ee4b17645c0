#pragma once

#include "Game/Store/Purchases/PurchaseHandlers.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A feature that sells something of its own brings a context of its own class, a T, by which its handler knows it. Such
// a handler stands before the general ones in the designers' list.

// --- For money ---

template <typename T>
class FeatureStorePurchaseHandler : public StorePurchaseHandler {
public:
    using StorePurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        return dynamic_cast<T *>(&context) && StorePurchaseHandler::IsAvailable(context, setItem);
    }
};

// A pass is bought in the same frame, and is no supply of coins.
template <typename T>
class PassPurchaseHandler final : public FeatureStorePurchaseHandler<T> {
public:
    bool CanProvide(const Norvex::RewardModel &) override { return false; }
    void Purchase(IPurchaseContextWithItem &context) override {
        if (!dynamic_cast<T *>(&context))
            return;
        this->AnnounceStart(context);
        this->BuyInStore(context);
    }
    static void Describe(TypeDescription<PassPurchaseHandler> type) {
        type.template Base<Norvex::ScriptablePurchaseHandler>();
    }
};

// --- For coins ---

template <typename T>
class FeatureCoinPurchaseHandler final : public InAppPurchaseHandler {
public:
    using InAppPurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        return dynamic_cast<T *>(&context) && InAppPurchaseHandler::IsAvailable(context, setItem);
    }
    void Purchase(IPurchaseContextWithItem &context) override {
        if (dynamic_cast<T *>(&context))
            InAppPurchaseHandler::Purchase(context);
    }
    static void Describe(TypeDescription<FeatureCoinPurchaseHandler> type) {
        type.template Base<Norvex::ScriptablePurchaseHandler>();
    }
};

}
