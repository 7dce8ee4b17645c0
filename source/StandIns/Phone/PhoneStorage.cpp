/*
 * Keeps one JSON file for each name, and builds the device identifier and the key store on these
 * files. Reading never fails for a missing or damaged file but gives an empty tree, whereas a
 * failed write throws. A write replaces the whole tree, so changing one entry means reading,
 * setting and writing back, as Key does.
 */
#include "StandIns/Phone/PhoneStorage.h"

#include "AuthSdk/Persistence.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Folders.h"
#include "OstrelSdk/OstrelStores.h"

namespace StandIns {

using Kelvane::AuthSdk::ISecureKeyStore;
using Kelvane::AuthSdk::TextIn;
using Kelvane::OstrelSdk::Identifier;
using Kelvane::OstrelSdk::IOstrelPlugin;

std::filesystem::path PhoneStorage::Folder() { return Folders::PersistentData() / "phone"; }

Dictionary PhoneStorage::Read(std::string_view name) {
    try {
        const Value stored = Json::Parse(ReadFile(Folder() / (std::string(name) + ".json")));
        return stored.IsDictionary() ? stored.AsDictionary() : Dictionary();
    } catch (const Error &) {
        return Dictionary();
    }
}

void PhoneStorage::Write(std::string_view name, const Dictionary &tree) {
    std::error_code ignored;
    std::filesystem::create_directories(Folder(), ignored);
    // Set at each write, so that a folder which exists already is restricted too. If the folder
    // couldn't be made, WriteFile is what reports it.
    std::filesystem::permissions(Folder(), std::filesystem::perms::owner_all, ignored);
    WriteFile(Folder() / (std::string(name) + ".json"), Json::Stringify(tree, true));
}

class DeviceIdentifierPlugin final : public IOstrelPlugin {
public:
    Identifier getOstrel() override {
        const std::string identifier = TextIn(PhoneStorage::Read("device"), "ostrel");
        // The counterpart of putOstrel, which stores an empty text for a missing identifier.
        // Putting none thus erases the earlier one.
        return identifier.empty() ? Identifier() : identifier;
    }
    void putOstrel(const Identifier &identifier) override {
        PhoneStorage::Write("device", {{"ostrel", identifier.value_or("")}});
    }

    static void Describe(TypeDescription<DeviceIdentifierPlugin> type) { type.Interface<IOstrelPlugin>(); }
};
DESCRIBED_TYPE(DeviceIdentifierPlugin, IOstrelPlugin::ClassName)

class SecureKeyStore final : public ISecureKeyStore {
public:
    CipherKey Key(std::string_view alias) override {
        const Dictionary keys = PhoneStorage::Read("keys");
        // A key is drawn when its alias is first used, and is written before it is returned. Later
        // calls find the stored text and give the same key.
        if (TextIn(keys, alias).empty()) {
            CipherKey drawn;
            FillRandom(drawn);
            keys.Set(alias, ToHex(drawn));
            PhoneStorage::Write("keys", keys);
        }
        // Hashes the stored hex text, not the drawn bytes, so a new key and a loaded one take the
        // same path. Another spelling of the hex would give another key.
        return Sha256(TextIn(keys, alias));
    }

    static void Describe(TypeDescription<SecureKeyStore> type) { type.Interface<ISecureKeyStore>(); }
};
DESCRIBED_TYPE(SecureKeyStore, ISecureKeyStore::ClassName)

}
