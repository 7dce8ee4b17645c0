#include "CommonSdk/Settings/Prefs.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Kelvane::CommonSdk::Detail {

static std::string FileOf(std::string_view key) { return "kv-settings/" + std::string(key) + ".json"; }

std::optional<std::string> FindPrefs(std::string_view key) { return ContentLoader::Current().LoadText(FileOf(key)); }

void ReportBrokenPrefs(std::string_view key) {
    const std::exception_ptr error = std::current_exception();
    LoggerManager::GetLogger("Kelvane.CommonSdk.Editor.KelvanePrefs")
        .Error(error, "The defaults hold in place of " + FileOf(key) + ": " + MessageOf(error));
}

}
