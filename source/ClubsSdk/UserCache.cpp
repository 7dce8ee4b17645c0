/*
 * Stores one club user as JSON under a single key, so each call of Cache() replaces the user
 * before. A missing entry is read as "{}".
 */
#include "ClubsSdk/UserCache.h"

#include "CommonSdk/Utils/JsonExtensions.h"

namespace Kelvane::ClubsSdk {

void StorageDictionaryUserCache::Cache(const ClubUser &user) { storage->Set(STORAGE_KEY, CommonSdk::ToJson(user)); }

ClubUser StorageDictionaryUserCache::Get() {
    try {
        return CommonSdk::FromJson<ClubUser>(storage->TryGetValue(STORAGE_KEY).value_or("{}"));
    } catch (const Error &) {
        return {};
    }
}

}
