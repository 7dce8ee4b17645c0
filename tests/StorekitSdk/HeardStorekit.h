/*
 * Records what a store kit tells its listener as lines of text in order of arrival, so that a test
 * can compare a whole sequence at once. The two Hear methods write the lines of events that have a
 * product or a failure.
 */
#pragma once

#include "Foundation/Format.h"
#include "StorekitSdk/IStorekit.h"

namespace Kelvane::StorekitSdk {

// Keeps what a store kit tells, such as "OnPurchaseFail coins NetworkError".
struct HeardStorekit final : IStorekitListener {
    // Hands over the lines and starts a new list, so each call returns only what came since the
    // last one.
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    void OnPurchaseSuccess(const StorekitProductPtr &product) override { Hear("OnPurchaseSuccess", product); }
    void OnPurchaseDeferred(const StorekitProductPtr &product) override { Hear("OnPurchaseDeferred", product); }
    void OnPurchaseFail(const StorekitProductPtr &product, const StorekitFailure &failure) override {
        Hear("OnPurchaseFail", product, failure);
    }
    void OnConsumeSuccess(const StorekitProductPtr &product) override { Hear("OnConsumeSuccess", product); }
    void OnConsumeFail(const StorekitProductPtr &product, const StorekitFailure &failure) override {
        Hear("OnConsumeFail", product, failure);
    }
    void OnPurchasesRestoreSuccess() override { heard.push_back("OnPurchasesRestoreSuccess"); }
    void OnPurchasesRestoreFail(const StorekitFailure &failure) override {
        Hear("OnPurchasesRestoreFail", nullptr, failure);
    }
    void OnInitializeSuccess() override { heard.push_back("OnInitializeSuccess"); }
    void OnInitializeFail(const StorekitFailure &failure) override { Hear("OnInitializeFail", nullptr, failure); }
    void OnPurchaseInitiatedFromStore(const StorekitProductPtr &product) override {
        Hear("OnPurchaseInitiatedFromStore", product);
    }
    void OnSubscriptionChecked(const StorekitProductPtr &product, bool active) override {
        // Unlike the other lines, this one starts with the result of the check, as in "active
        // club".
        Hear(active ? "active" : "inactive", product);
    }
    void OnPendingPurchase(const StorekitProductPtr &product) override { Hear("OnPendingPurchase", product); }

private:
    void Hear(std::string_view what, const StorekitProductPtr &product) {
        // Some failures belong to no product, so null is allowed and shows as "-".
        heard.push_back(Format("{0} {1}", what, product ? product->ProductId : "-"));
    }
    void Hear(std::string_view what, const StorekitProductPtr &product, const StorekitFailure &failure) {
        // The other overload adds the line, and the reason then goes to its end. The two steps
        // have to stay in this order.
        Hear(what, product);
        heard.back() += " " + NameOf(failure.Reason);
    }

    std::vector<std::string> heard;
};

}
