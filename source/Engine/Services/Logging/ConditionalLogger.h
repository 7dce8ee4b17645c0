#pragma once

#include <cstdint>
#include <source_location>
#include <string>
#include <string_view>

namespace Norvex {

// Traces of the start and of loading, for developers. Each kind exists only in builds that define its macro; in others,
// its calls compile to nothing.
class ConditionalLogger {
    using Here = std::source_location;

public:
    // Needs the macro DEBUG_BOOTSTRAP.
    static void LogBootstrap(std::string_view message = {}, Here here = Here::current()) {
        if constexpr (logsBootstrap)
            LogWithTime(message, here);
    }
    // Needs the macro DEBUG_DLC.
    static void LogDlc(std::string_view message = {}, Here here = Here::current()) {
        if constexpr (logsDlc)
            LogWithTime(message, here);
    }
    // Needs the macro DEBUG_ASSETLOADER_BUNDLES. The line for the end of a load tells how long it took.
    static void LogBundleLoad(const std::string &bundle, bool isComplete, bool didSucceed = true,
                              int64_t dependencies = 0, Here here = Here::current()) {
        if constexpr (logsBundles)
            DoLog(BundleLine(bundle, isComplete, didSucceed, dependencies, here));
    }
    // Needs the macro DEBUG_ASSETLOADER_ASSETS. Only the first load of an asset is timed.
    static void LogAssetLoad(const std::string &guid, const std::string &bundleName, bool isComplete,
                             Here here = Here::current()) {
        if constexpr (logsAssets)
            DoLog(AssetLine(guid, bundleName, isComplete, here));
    }

    // Appends lines to conditional_log.txt in the data folder, instead of the console. This is the default in builds
    // with the macro CONDITIONAL_LOG_TO_FILE.
    static void SetLogToFile(bool logToFile);
    // Writes one line, in any build.
    static void DoLog(const std::string &message);
    // Begins a new session: forgets the times of all loads of bundles and assets, and writes a new heading before the
    // next line in conditional_log.txt.
    static void OnDomainReload();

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
    static std::string BundleLine(const std::string &bundle, bool isComplete, bool didSucceed, int64_t dependencies,
                                  const Here &here);
    static std::string AssetLine(const std::string &guid, const std::string &bundleName, bool isComplete,
                                 const Here &here);
};

}
