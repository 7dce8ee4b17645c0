/*
 * Keeps the last access token and a random guest id on the device, each in a file of its own. Save
 * encrypts the token with a key from the phone's key store, writes it and then caches it in
 * memory. Load reads the file only while nothing is cached, and Clear removes both copies.
 */
#include "AuthSdk/Persistence.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"
#include "Foundation/Types.h"

namespace Kelvane::AuthSdk {

namespace {

// No unencrypted token begins with this.
constexpr std::string_view ENCRYPTED_MARK = "#1";

CommonSdk::Logger &PersisterLog() { return CommonSdk::LoggerManager::GetLogger("Kelvane.AuthSdk.JwtPayloadPersister"); }

}

std::shared_ptr<ISecureKeyStore> ISecureKeyStore::Find() {
    const Type *store = Type::Find(ClassName);
    return store ? store->Create<ISecureKeyStore>() : nullptr;
}

CipherKey JwtPayloadPersister::Key() const { return Require(keyStore, "key store").Key("Kelvane.AuthSdk.token"); }

void JwtPayloadPersister::Save(const JwtPayloadPtr &payload) {
    try {
        // The write comes first, so that after a failure the cache still holds what it held
        // before.
        WriteFile(tokenFile, std::string(ENCRYPTED_MARK).append(ByteView(Encrypt(payload->Token(), Key())).Text()));
        cachedPayload = payload;
    } catch (const std::exception &error) {
        PersisterLog().Warn("Could not write token file {0}: {1}", tokenFile.string(), error.what());
    }
}

JwtPayloadPtr JwtPayloadPersister::Load() {
    std::error_code ignored;
    if (cachedPayload || !std::filesystem::exists(tokenFile, ignored))
        return cachedPayload;
    try {
        std::string text = ReadFile(tokenFile);
        // Text without the mark is taken as the token itself. Otherwise the mark is cut off and
        // the rest is decrypted with the key that Save used.
        if (text.starts_with(ENCRYPTED_MARK))
            text = ByteView(Decrypt(text.substr(ENCRYPTED_MARK.size()), Key())).Text();
        cachedPayload = std::make_shared<JwtPayload>(std::move(text));
    } catch (const std::exception &error) {
        PersisterLog().Warn("Error occurred decoding the JWT payload: {0}", error.what());
        std::filesystem::remove(tokenFile, ignored);
    }
    return cachedPayload;
}

void JwtPayloadPersister::Clear() {
    std::error_code error;
    // Removing a file that doesn't exist is no error, so the cache is emptied in that case too.
    std::filesystem::remove(tokenFile, error);
    if (error)
        return PersisterLog().Warn("Could not delete token file {0}: {1}", tokenFile.string(), error.message());
    cachedPayload = nullptr;
}

Guest::Guest(const std::filesystem::path &folder) {
    const std::filesystem::path file = folder / "guest-id";
    // If the file exists but can't be read, the handler doesn't overwrite it, so a later run can
    // still find the old id.
    try {
        if (std::filesystem::exists(file))
            id = ReadFile(file);
        // An empty file counts as a missing one and gets a new id.
        if (id.empty())
            WriteFile(file, id = ToText(Uuid::Random()));
    } catch (const std::exception &) {
        CommonSdk::LoggerManager::GetLogger("Kelvane.AuthSdk.Guest")
            .Error(std::current_exception(), "Failed to read/write the guest id file '{0}', using random id",
                   file.string());
        id = ToText(Uuid::Random());
    }
}

}
