#pragma once

#include "Hostside/Frames/Routine.h"
#include "StorekitSdk/IStorekit.h"

namespace Kelvane::StorekitSdk {

// Decides when a store kit asks its store for the products.
class IStorekitInitialization {
public:
    using InitMethod = Delegate<void(const StorekitProductList &products)>;

    virtual ~IStorekitInitialization() = default;
    virtual void Initialize(const StorekitProductList &products) = 0;

    static std::unique_ptr<IStorekitInitialization> Create(IStorekit &storekit, InitMethod initMethod,
                                                           bool disableRetry);
};

class DefaultInitialization final : public IStorekitInitialization {
public:
    explicit DefaultInitialization(InitMethod initMethod) : initMethod(std::move(initMethod)) {}
    void Initialize(const StorekitProductList &products) override { initMethod(products); }

private:
    const InitMethod initMethod;
};

// Tries again after unknown, network and login errors, with a pause between two attempts. As the first listener, it
// hears of failures before all others.
class RetryLogicInitialization final : public IStorekitInitialization, public IStorekitListener, public Target {
public:
    static constexpr float INIT_BUFFER_SECONDS = 3;
    static constexpr float RETRY_DELAY_SECONDS = 5;
    // The number of attempts for each call of Initialize.
    static constexpr int32_t MAX_INIT_FAILED = 5;

    RetryLogicInitialization(IStorekit &storekit, InitMethod initMethod);
    // If an attempt or the pause after it is still under way, the new attempt follows afterwards, with the newest
    // products.
    void Initialize(const StorekitProductList &products) override;

private:
    void OnInitializeSuccess() override { failedInitializations = 0; }
    void OnInitializeFail(const StorekitFailure &failure) override;
    void OnPurchaseSuccess(const StorekitProductPtr &) override {}
    void OnPurchaseDeferred(const StorekitProductPtr &) override {}
    void OnPurchaseFail(const StorekitProductPtr &, const StorekitFailure &) override {}
    void OnConsumeSuccess(const StorekitProductPtr &) override {}
    void OnConsumeFail(const StorekitProductPtr &, const StorekitFailure &) override {}
    void OnPurchasesRestoreSuccess() override {}
    void OnPurchasesRestoreFail(const StorekitFailure &) override {}
    void OnPurchaseInitiatedFromStore(const StorekitProductPtr &) override {}
    void OnSubscriptionChecked(const StorekitProductPtr &, bool) override {}
    void OnPendingPurchase(const StorekitProductPtr &) override {}

    Routine InitRoutine();
    Routine RetryRoutine();
    void DoRetry();

    const InitMethod initMethod;
    StorekitProductList products;
    Routine initRoutine;
    Routine retryRoutine;
    bool shouldReinit = false;
    int32_t failedInitializations = 0;
};

}
