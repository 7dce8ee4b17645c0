#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "CommonSdk/Collections/StorageDictionary.h"
#include "CommonSdk/Utils/APIError.h"

// Keeps a copy of the player's club user on the device, if the setting UserCache is on.
namespace Kelvane::ClubsSdk {

class SettingNotEnabledError final : public CommonSdk::APIError {
public:
    explicit SettingNotEnabledError(std::string name)
        : APIError("The setting " + name + " is off"), name(std::move(name)) {}
    const std::string &Name() const { return name; }

private:
    std::string name;
};

class IUserCache {
public:
    virtual ~IUserCache() = default;
    virtual void Cache(const ClubUser &user) = 0;
    virtual void Delete() = 0;
    virtual ClubUser Get() = 0;
};

class DisabledUserCache final : public IUserCache {
public:
    void Cache(const ClubUser &) override {}
    void Delete() override {}
    ClubUser Get() override { throw SettingNotEnabledError("UserCache"); }
};

class StorageDictionaryUserCache final : public IUserCache {
public:
    static constexpr const char *STORAGE_KEY = "data";

    explicit StorageDictionaryUserCache(std::shared_ptr<CommonSdk::IStorageDictionary> storage)
        : storage(std::move(storage)) {}

    void Cache(const ClubUser &user) override;
    void Delete() override { storage->Remove(STORAGE_KEY); }
    // Returns an empty user if the copy is missing or damaged.
    ClubUser Get() override;

private:
    const std::shared_ptr<CommonSdk::IStorageDictionary> storage;
};

}
