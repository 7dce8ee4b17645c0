/*
 * Keeps the user's favorite assets, grouped by asset type, and stores them in the preferences.
 * guidsSet refuses duplicates and is what gets saved; guidsByType holds the same guids in lists
 * for display by type. Both have to change together, and each change that has an effect is saved
 * at once. Types aren't stored but found again when Initialize loads the guids.
 */
#include "LevelEditor/Files/FavoritesCacheManager.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/ProjectPaths.h"

#include <algorithm>

namespace LevelEditor {

static constinit ProcessWide<FavoritesCacheManager> instance;
FavoritesCacheManager &FavoritesCacheManager::Instance() { return instance.Get(); }

std::string FavoritesCacheManager::STORAGE_KEY() {
    return Format(BASE_KEY, PexlarUtils::projectName(), CURRENT_VERSION);
}

// A missing key gives an empty list. An entry that can't be converted ends the loop: the guids
// before it are kept, those after it are not.
static std::vector<std::string> Stored(std::string_view key) {
    std::vector<std::string> guids;
    try {
        for (const Value &guid : Json::Parse(Preferences::Current().GetText(key, "[]")).AsList())
            guids.push_back(Convert<std::string>(guid));
    } catch (const Error &) {
        // What can't be read of the list is left out.
    }
    return guids;
}

// Right after a migration, the second step reads the same guids again, and guidsSet refuses them
// as duplicates.
void FavoritesCacheManager::Initialize() {
    TryMigration();
    AddFavorites(Stored(STORAGE_KEY()));
}

void FavoritesCacheManager::TryMigration() {
    Preferences &preferences = Preferences::Current();
    if (preferences.Has(STORAGE_KEY()) || !preferences.Has(LEGACY_KEY))
        return;
    // Saves the guids it accepts under the new key before the old one is deleted.
    AddFavorites(Stored(LEGACY_KEY));
    preferences.Delete(LEGACY_KEY);
}

// Returns an empty text if the asset is unknown or no type has an entry. Without a main config,
// only folders get a type.
std::string FavoritesCacheManager::GetTypeString(const std::string &guid) {
    const Type *type = PexlarAssetDatabase::GetMainAssetTypeFromGUID(guid);
    if (type == &PexlarAssetDatabase::FolderType())
        return std::string(AssetTypeInfo::FOLDER_ASSET_NAME);
    const PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const settings = config ? config->MainConfig() : nullptr;
    // Goes from the asset's own type up through its base types, so the closest entry wins and a
    // derived type without one is listed under its base.
    for (; type && settings; type = type->BaseType()) {
        if (const AssetTypeInfo *const entry = settings->GetAssetTypeInfo(type->FullName()))
            return entry->assetType;
    }
    return "";
}

bool FavoritesCacheManager::AddFavorites(const std::vector<std::string> &guids) {
    bool isAdded = false;
    for (const std::string &guid : guids) {
        const std::string type = GetTypeString(guid);
        // The type is tested first, so a guid without one never enters guidsSet, where it would be
        // saved but missing from the lists.
        if (type.empty() || !guidsSet.insert(guid).second)
            continue;
        guidsByType[type].push_back(guid);
        isAdded = true;
    }
    if (isAdded)
        SaveSettings();
    return isAdded;
}

bool FavoritesCacheManager::RemoveFavorites(const std::vector<std::string> &guids) {
    bool isRemoved = false;
    for (const std::string &guid : guids) {
        if (!guidsSet.erase(guid))
            continue;
        // The asset may be gone, so its type isn't known, and all lists are searched.
        for (auto &[type, list] : guidsByType)
            std::erase(list, guid);
        isRemoved = true;
    }
    if (isRemoved)
        SaveSettings();
    return isRemoved;
}

bool FavoritesCacheManager::Follow(const PexlarAssetPostprocessor::Paths &changes) {
    bool hasMoved = false;
    for (auto &[type, guids] : guidsByType) {
        for (std::string &guid : guids) {
            // A guid can change when its asset moves, so each one is replaced in place and keeps
            // its position in the list.
            const std::string former = std::exchange(guid, PexlarAssetPostprocessor::GuidAfter(guid, changes));
            hasMoved = hasMoved || guid != former;
        }
    }
    if (!hasMoved)
        return false;
    // Elements of a set can't be changed in place, so it is filled again from the updated lists.
    guidsSet.clear();
    for (const auto &[type, guids] : guidsByType)
        guidsSet.insert(guids.begin(), guids.end());
    SaveSettings();
    return true;
}

bool FavoritesCacheManager::ValidateFavorites() {
    // Collected first, because RemoveFavorites erases from guidsSet, which must not happen while
    // it is being iterated.
    std::vector<std::string> gone;
    std::ranges::copy_if(guidsSet, std::back_inserter(gone),
                         [](const std::string &guid) { return !PexlarAssetDatabase::GetMainAssetTypeFromGUID(guid); });
    return RemoveFavorites(gone);
}

std::vector<std::string> FavoritesCacheManager::GetGuidsByType(const std::string &assetType) const {
    const auto found = guidsByType.find(assetType);
    return found == guidsByType.end() ? std::vector<std::string>() : found->second;
}

// Writes the guids in the order of guidsSet, so the order within the lists may differ after the
// next start.
void FavoritesCacheManager::SaveSettings() const {
    List guids;
    for (const std::string &guid : guidsSet)
        guids.Add(guid);
    Preferences::Current().SetText(STORAGE_KEY(), Json::Stringify(guids));
    Preferences::Current().Flush();
}

}
