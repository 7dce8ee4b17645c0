/*
 * Looks up the social network's plugin once and keeps it for the whole process, and passes data
 * processing options to a separate plugin.
 */
#include "Engine/Social/FacebookSdk.h"

#include "Engine/Native/FindPlugin.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Norvex {

namespace {

struct OpenedFacebookSdk {
    std::shared_ptr<IFacebookSdk> sdk = FindPlugin<IFacebookSdk>();
};
constinit ProcessWide<OpenedFacebookSdk> openedFacebookSdk;

}

// Returns a reference, so assigning to it replaces the SDK for all later callers.
std::shared_ptr<IFacebookSdk> &FB::Sdk() { return openedFacebookSdk.Get().sdk; }

void AdSettings::SetDataProcessingOptions(const std::vector<std::string> &options) {
    try {
        // Looked up at each call and not kept.
        const auto plugin = FindPlugin<IAdSettingsPlugin>();
        Require(plugin, IAdSettingsPlugin::ClassName).setDataProcessingOptions(options);
    } catch (...) {
        // Failures end here in the log; the caller isn't told.
        CaughtExceptionLogger::Error<AdSettings>();
    }
}

void AdSettings::Describe(TypeDescription<AdSettings>) {}
DESCRIBED_TYPE(AdSettings, "Norvex.AdSettings")

}
