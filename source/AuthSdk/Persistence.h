#pragma once

#include "AuthSdk/PlayerInfo.h"
#include "Foundation/Cipher.h"

#include <filesystem>

// What the account client keeps on the device. Errors with files are logged, and never stop the client.
namespace Kelvane::AuthSdk {

// The phone's store for encryption keys. The platform's class is looked up by its name.
class ISecureKeyStore {
public:
    static constexpr std::string_view ClassName = "phone.SecureKeyStore";
    // Null on a platform without such a store.
    static std::shared_ptr<ISecureKeyStore> Find();

    virtual ~ISecureKeyStore() = default;
    // The key is made at the first request.
    virtual CipherKey Key(std::string_view alias) = 0;
};

// Keeps the last access token, so that the client knows the player even before the next login.
class IJwtPayloadPersister {
public:
    virtual ~IJwtPayloadPersister() = default;
    virtual void Save(const JwtPayloadPtr &payload) = 0;
    // May be null.
    virtual JwtPayloadPtr Load() = 0;
    virtual void Clear() = 0;
};

// Writes the token encrypted, or not at all, but also reads an unencrypted one.
class JwtPayloadPersister final : public IJwtPayloadPersister {
public:
    explicit JwtPayloadPersister(const std::filesystem::path &storagePath,
                                 std::shared_ptr<ISecureKeyStore> keyStore = ISecureKeyStore::Find())
        : tokenFile(storagePath / "token"), keyStore(std::move(keyStore)) {}

    void Save(const JwtPayloadPtr &payload) override;
    // A damaged file is deleted.
    JwtPayloadPtr Load() override;
    void Clear() override;

private:
    CipherKey Key() const;

    const std::filesystem::path tokenFile;
    const std::shared_ptr<ISecureKeyStore> keyStore;
    JwtPayloadPtr cachedPayload;
};

class NullJwtPayloadPersister final : public IJwtPayloadPersister {
public:
    void Save(const JwtPayloadPtr &) override {}
    JwtPayloadPtr Load() override { return nullptr; }
    void Clear() override {}
};

// The identity of a device without any provider's account.
class IGuest {
public:
    virtual ~IGuest() = default;
    virtual std::optional<std::string> Id() const = 0;
};

// Provides the guests of a game that has guest ids of its own.
class IGuestProvider {
public:
    virtual ~IGuestProvider() = default;
    virtual std::shared_ptr<IGuest> Create() = 0;
};

// A random id that is kept in a file. If it can't be kept, it is a new one each time.
class Guest final : public IGuest {
public:
    explicit Guest(const std::filesystem::path &folder);
    std::optional<std::string> Id() const override { return id; }

private:
    std::string id;
};

// A guest whose id is given, such as the id of the game-services client.
class GsGuest final : public IGuest {
public:
    explicit GsGuest(std::optional<std::string> id) : id(std::move(id)) {}
    std::optional<std::string> Id() const override { return id; }

private:
    const std::optional<std::string> id;
};

}
