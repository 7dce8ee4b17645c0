/*
 * Keeps a store kit's listeners and passes its events on to them. A derived store kit calls the
 * protected methods, each of which hands its own callback of IStorekitListener to Dispatch. The
 * listeners are called directly, one after another, so a method returns only when the last of them
 * has finished.
 */
#pragma once

#include "Foundation/Target.h"
#include "StorekitSdk/IStorekit.h"

namespace Kelvane::StorekitSdk {

// Calls a store kit's listeners in the order in which they were added. If one throws, the later ones are not called.
class StorekitEventDispatcher : public IStorekit, public Target {
public:
    // Ignores null, and listeners that were added already.
    void AddListener(IStorekitListener *listener) override;
    void RemoveListener(IStorekitListener *listener) override { std::erase(listeners, listener); }

protected:
    void DispatchOnPurchaseSuccess(const StorekitProductPtr &product) const {
        Dispatch(&IStorekitListener::OnPurchaseSuccess, product);
    }
    void DispatchOnPurchaseDeferred(const StorekitProductPtr &product) const {
        Dispatch(&IStorekitListener::OnPurchaseDeferred, product);
    }
    void DispatchOnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) const {
        Dispatch(&IStorekitListener::OnPurchaseFail, product, failure);
    }
    void DispatchOnConsumeSuccess(const StorekitProductPtr &product) const {
        Dispatch(&IStorekitListener::OnConsumeSuccess, product);
    }
    void DispatchOnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) const {
        Dispatch(&IStorekitListener::OnConsumeFail, product, failure);
    }
    void DispatchOnPurchasesRestoreSuccess() const { Dispatch(&IStorekitListener::OnPurchasesRestoreSuccess); }
    void DispatchOnPurchasesRestoreFail(const StorekitFailure &failure) const {
        Dispatch(&IStorekitListener::OnPurchasesRestoreFail, failure);
    }
    void DispatchOnInitializeSuccess() const { Dispatch(&IStorekitListener::OnInitializeSuccess); }
    void DispatchOnInitializeFail(const StorekitFailure &failure) const {
        Dispatch(&IStorekitListener::OnInitializeFail, failure);
    }
    void DispatchOnPurchaseInitiatedFromStore(const StorekitProductPtr &product) const {
        Dispatch(&IStorekitListener::OnPurchaseInitiatedFromStore, product);
    }
    void DispatchOnSubscriptionChecked(const StorekitProductPtr &product, bool active) const {
        Dispatch(&IStorekitListener::OnSubscriptionChecked, product, active);
    }
    void DispatchOnPendingPurchase(const StorekitProductPtr &product) const {
        Dispatch(&IStorekitListener::OnPendingPurchase, product);
    }

private:
    // The callback's parameters and the arguments need separate packs: for OnPurchaseSuccess the
    // first holds a const reference to StorekitProductPtr, the second plain StorekitProductPtr,
    // and one pack could not be deduced as both.
    template <typename... Parameters, typename... Arguments>
    void Dispatch(void (IStorekitListener::*callback)(Parameters...), const Arguments &...arguments) const {
        // Walks the list itself and not a copy, so a callback must not add or remove listeners.
        for (IStorekitListener *listener : listeners)
            (listener->*callback)(arguments...);
    }

    // Borrowed pointers, which are not deleted here. A listener has to stay alive until it has
    // been removed or the dispatcher is gone.
    std::vector<IStorekitListener *> listeners;
};

}
