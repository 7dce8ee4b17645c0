#include "WendalPlayerProfileSdk/PlayerProfilePersister.h"

#include "CommonSdk/Logging/LoggerManager.h"

namespace Kelvane::WendalPlayerProfileSdk {

PlayerProfilePersister::PlayerProfilePersister(const std::filesystem::path &storagePath)
    : log(CommonSdk::LoggerManager::GetLogger("Kelvane.WendalPlayerProfileSdk.PlayerProfilePersister")),
      playerProfileFile(storagePath / "playerprofile", "player profile", log), dirtyFile(storagePath / "dirty") {
    std::error_code ignored;
    isDirty = std::filesystem::exists(dirtyFile, ignored);
    // If the profile was changed but its file is missing, the changes are lost. A blank profile must not be sent in its
    // place.
    if (isDirty && !playerProfileFile.WasFound())
        ClearDirty();
}

void PlayerProfilePersister::SetDirty() {
    isDirty = true;
    try {
        WriteFile(dirtyFile, std::string_view());
    } catch (const FileError &error) {
        log.Warn("Could not save player profile dirty file {0}: {1}", dirtyFile.string(), error.Message());
    }
}

void PlayerProfilePersister::ClearDirty() {
    isDirty = false;
    std::error_code error;
    std::filesystem::remove(dirtyFile, error);
    if (error)
        log.Warn("Could not delete player profile dirty file {0}: {1}", dirtyFile.string(), error.message());
}

}
