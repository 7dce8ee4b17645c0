#pragma once

#include <source_location>
#include <string>
#include <string_view>

namespace Norvex {

// Traces of the start and of loading, for developers. Each kind exists only in builds that define its switch; elsewhere
// its calls vanish.
class ConditionalLogger {
    using Here = std::source_location;

public:
    // DEBUG_BOOTSTRAP
    static void LogBootstrap(std::string_view message = {}, Here here = Here::current()) {
        if constexpr (logsBootstrap)
            LogWithTime(message, here);
    }
    // DEBUG_DLC
    static void LogDlc(std::string_view message = {}, Here here = Here::current()) {
        if constexpr (logsDlc)
            LogWithTime(message, here);
    }
    // DEBUG_ASSETLOADER_BUNDLES. The line at the end tells how long it took.
    static void LogBundleLoad(const std::string &bundle, bool isComplete, bool didSucceed = true,
                              Here here = Here::current()) {
        if constexpr (logsBundles)
            LogLoad(isComplete ? didSucceed ? "End load bundle. didSucceed: True" : "End load bundle. didSucceed: False"
                               : "Start load bundle",
                    bundle, isComplete, here);
    }
    // DEBUG_ASSETLOADER_ASSETS
    static void LogAssetLoad(const std::string &guid, const std::string &bundleName, bool isComplete,
                             Here here = Here::current()) {
        if constexpr (logsAssets)
            LogLoad((isComplete ? "End load asset " : "Start load asset ") +
                        (bundleName.empty() ? "" : " [Bundle: " + bundleName + "]"),
                    guid, isComplete, here);
    }

private:
#ifdef DEBUG_BOOTSTRAP
    static constexpr bool logsBootstrap = true;
#else
    static constexpr bool logsBootstrap = false;
#endif
#ifdef DEBUG_DLC
    static constexpr bool logsDlc = true;
#else
    static constexpr bool logsDlc = false;
#endif
#ifdef DEBUG_ASSETLOADER_BUNDLES
    static constexpr bool logsBundles = true;
#else
    static constexpr bool logsBundles = false;
#endif
#ifdef DEBUG_ASSETLOADER_ASSETS
    static constexpr bool logsAssets = true;
#else
    static constexpr bool logsAssets = false;
#endif

    static void LogWithTime(std::string_view message, const Here &here);
    static void LogLoad(const std::string &message, const std::string &key, bool isComplete, const Here &here);
};

}
