/*
 * Fetches the bundle from the cache within one update, unless a download has already handed it
 * over, then passes it to every waiting callback.
 */
#include "Engine/Assets/Bundles/LoadAssetBundleOperation.h"

#include "Engine/Assets/Bundles/AssetBundleDirectory.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

bool LoadAssetBundleOperation::UpdateOperation() {
    if (!bundle)
        bundle = AssetBundleDirectory::LoadFromCache(bundleManifest);
    return false;
}

void LoadAssetBundleOperation::CompleteOperation() {
    for (const BundleCallback &callback : std::exchange(callbacks, {}))
        Guarded([&] { callback(bundle.Get()); });
}

}
