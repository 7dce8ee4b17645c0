#pragma once

#include "Game/Store/Purchases/PurchaseHandlers.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Handlers for the purchases of one feature, whose contexts are of the class T. They come before the general handlers
// in the designers' list.

// --- For money ---

template <typename T>
class FeatureStorePurchaseHandler : public StorePurchaseHandler {
public:
    using StorePurchaseHandler::IsAvailable;

    bool IsAvailable(IPurchaseContextWithItem &context, bool setItem) override {
        return dynamic_cast<T *>(&context) && StorePurchaseHandler::IsAvailable(context, setItem);
    }
};

// Sells passes. Begins the payment in the same frame, unlike the base class, and isn't offered to players who lack
// coins.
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
