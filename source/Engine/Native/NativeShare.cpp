/*
 * Opens the native share dialog and reports its end through the executor, also when there is no
 * plug-in.
 */
#include "Engine/Native/NativeShare.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/Native/FindPlugin.h"

namespace Norvex {

void NativeShare::Share(const std::string &text, const std::string &url, Delegate<void(bool)> callback) {
    const auto executor = Kelvane::CommonSdk::CommonInjector::Create()->Executor().Value();
    // Captures the executor and callback by value, because completion may come after Share has
    // returned.
    const Action onComplete = [executor, callback] { executor->Execute([callback] { callback(false); }); };
    if (const auto plugin = FindPlugin<INativeSharePlugin>())
        plugin->share(text, url, onComplete);
    else
        onComplete();
}

}
