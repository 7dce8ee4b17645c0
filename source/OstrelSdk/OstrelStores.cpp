/*
 * Keeps the device's identifier in a file, in the preferences or behind the phone's plug-in. Text
 * read from the file or the preferences passes through IfWhole, so whatever is not a UUID reads as
 * nullopt, while the plug-in's answer is handed on as it comes. The persister with an older store
 * builds on the file one and fills the file from its Get.
 */
#include "OstrelSdk/OstrelStores.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"
#include "Foundation/Preferences.h"
#include "Foundation/Text.h"
#include "Foundation/Types.h"

namespace Kelvane::OstrelSdk {

// Drops a damaged identifier, which would make the player somebody else. The phone still knows the right one.
static Identifier IfWhole(std::string text) {
    return Uuid::TryParse(text) ? Identifier(std::move(text)) : Identifier();
}

// If the file can't be read, the phone's identifier is used, since most services could not start without one.
Identifier FileSystemOstrelPersister::Get() {
    try {
        // A missing file is no failure, so it gives nullopt without a warning in the log.
        return std::filesystem::exists(ostrelPath) ? IfWhole(ReadFile(ostrelPath)) : Identifier();
    } catch (const std::exception &error) {
        CommonSdk::LoggerManager::GetLogger("Kelvane.OstrelSdk.FileSystemOstrelPersister").Warn(error.what());
        return {};
    }
}

// For nullopt an empty text is written. The file itself is only removed by Delete.
void FileSystemOstrelPersister::Put(const Identifier &identifier) { WriteFile(ostrelPath, identifier.value_or("")); }

Identifier LegacyLocalOstrelPersister::Get() {
    // The qualified call reads just the file and doesn't come back to this override. Once the file
    // holds a valid identifier, the older store is no longer asked.
    if (const Identifier own = FileSystemOstrelPersister::Get())
        return own;
    const Identifier older = wrapped->Get();
    // Without this test, finding nothing would still write an empty text to the file.
    if (older)
        Put(older);
    return older;
}

Identifier StoredPrefsOstrelPersister::Get() {
    const Identifier stored = IfWhole(Preferences::Current().GetText(Key));
    if (stored)
        CommonSdk::LoggerManager::GetLogger("Kelvane.OstrelSdk.StoredPrefsOstrelPersister")
            .Debug("Using the OSTREL of the stored preferences");
    return stored;
}

void StoredPrefsOstrelPersister::Put(const Identifier &identifier) {
    Preferences::Current().SetText(Key, identifier.value_or(""));
    Preferences::Current().Flush();
}

void StoredPrefsOstrelPersister::Delete() {
    Preferences::Current().Delete(Key);
    Preferences::Current().Flush();
}

Identifier AbstractOstrelNative::GenerateOstrel() { return ToText(Uuid::Random()); }

// The dereference relies on the base class returning a value every time. Only the letters change:
// "3f2a" becomes "3F2A".
Identifier OstrelAndroid::GenerateOstrel() { return ToUpper(*AbstractOstrelNative::GenerateOstrel()); }

IOstrelPlugin &OstrelAndroid::Plugin() {
    // Creates the plug-in at the first use and keeps it. A failed search stores nothing, so the
    // next call searches again.
    if (!ostrelObj) {
        const Type *plugin = Type::Find(IOstrelPlugin::ClassName);
        if (!plugin)
            throw InvalidOperationError("The phone lacks the plug-in " + std::string(IOstrelPlugin::ClassName));
        ostrelObj = plugin->Create<IOstrelPlugin>();
    }
    return *ostrelObj;
}

}
