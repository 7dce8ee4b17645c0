/*
 * Hands each backend call to a helper made for that call alone, and registers the class with the
 * types its constructor takes.
 */
#include "GameServices/mvcc/AsyncOpSocialStateResolutionManager.h"

#include "Foundation/Describe.h"
#include "GameServices/system/SystemServices.h"

namespace gs::mvcc {

void AsyncOpSocialStateResolutionManager::Call(std::string_view name, const Dictionary &params, const Success &success,
                                               const Failure &failure) {
    // The shared pointer is a temporary that ends with this statement, so this class keeps no hold
    // on the helper.
    std::make_shared<async::AsyncOpHelper>(ops, success, failure)->CallAsyncOp(name, params);
}

void AsyncOpSocialStateResolutionManager::Describe(TypeDescription<AsyncOpSocialStateResolutionManager> type) {
    type.Constructor<async::AsyncOpManager &, system::SystemServices &>();
}
DESCRIBED_TYPE(AsyncOpSocialStateResolutionManager, "gs.mvcc.AsyncOpSocialStateResolutionManager")

}
