/*
 * Starts a store kit's initialisation and, unless that is switched off, repeats it after certain
 * failures. InitRoutine calls the init method; a failure comes back through OnInitializeFail to
 * DoRetry, which starts RetryRoutine, and that runs InitRoutine again after its pause. The two
 * routine handles show whether an attempt or a pause is under way.
 */
#include "StorekitSdk/StorekitInitialization.h"

#include "StorekitSdk/RoutineUtils.h"

namespace Kelvane::StorekitSdk {

std::unique_ptr<IStorekitInitialization> IStorekitInitialization::Create(IStorekit &storekit, InitMethod initMethod,
                                                                         bool disableRetry) {
    if (disableRetry)
        return std::make_unique<DefaultInitialization>(std::move(initMethod));
    return std::make_unique<RetryLogicInitialization>(storekit, std::move(initMethod));
}

RetryLogicInitialization::RetryLogicInitialization(IStorekit &storekit, InitMethod initMethod)
    : initMethod(std::move(initMethod)) {
    storekit.AddListener(this);
}

void RetryLogicInitialization::Initialize(const StorekitProductList &newProducts) {
    products = newProducts;
    failedInitializations = 0;
    if (!initRoutine.IsOver() || !retryRoutine.IsOver())
        shouldReinit = true;
    else
        initRoutine = RoutineUtils::Run(InitRoutine());
}

Routine RetryLogicInitialization::InitRoutine() {
    do {
        shouldReinit = false;
        initMethod(products);
        // If the attempt has failed at once, the next one is scheduled already.
        if (!retryRoutine.IsOver())
            co_return;
        co_await WaitForSeconds(INIT_BUFFER_SECONDS);
    } while (shouldReinit);
}

void RetryLogicInitialization::OnInitializeFail(const StorekitFailure &failure) {
    using enum StorekitFailureReason;
    if (failure.Reason == Unknown || failure.Reason == NetworkError || failure.Reason == LoginError)
        DoRetry();
}

void RetryLogicInitialization::DoRetry() {
    // Counts first and compares then: failures one to four each start a pause, and the fifth gives
    // up.
    if (++failedInitializations >= MAX_INIT_FAILED)
        return;
    RoutineUtils::Stop(initRoutine);
    RoutineUtils::Stop(retryRoutine);
    retryRoutine = RoutineUtils::Run(RetryRoutine());
}

Routine RetryLogicInitialization::RetryRoutine() {
    co_await WaitForSeconds(RETRY_DELAY_SECONDS);
    // This routine is still running here. If its handle were kept, InitRoutine would take it for a
    // newly scheduled retry and end early.
    retryRoutine = nullptr;
    initRoutine = RoutineUtils::Run(InitRoutine());
}

}
