/*
 * Asks the item provider for its items and, while that fails, schedules itself again through the
 * async service, without a limit on the tries.
 */
#include "Engine/Store/CatalogueWait.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/StoreItem.h"

namespace Norvex {

void WhenCatalogueIsLoaded(const Action &callback) {
    if (std::vector<std::shared_ptr<StoreItem>> items; ServiceRef<IStoreItemProvider>()->TryGetItems(items))
        return callback();
    Services::Async()->AfterDelay(1, [callback] { WhenCatalogueIsLoaded(callback); });
}

}
