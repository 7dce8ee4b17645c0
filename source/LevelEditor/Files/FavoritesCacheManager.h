#pragma once

#include "LevelEditor/Files/PexlarAssetPostprocessor.h"

#include <map>

namespace LevelEditor {

// The user's favourite assets and folders, by their GUIDs. This machine remembers them for each project.
class FavoritesCacheManager {
public:
    static constexpr int32_t CURRENT_VERSION = 1;
    static constexpr std::string_view LEGACY_KEY = "pexlar.favorites.v1";
    static constexpr std::string_view BASE_KEY = "{0}.pexlar.favorites.v{1}";

    static FavoritesCacheManager &Instance();

    void Initialize();
    // Takes over the favourites of an older version, which had one list for all projects.
    void TryMigration();

    // Both return false if nothing has changed.
    bool AddFavorites(const std::vector<std::string> &guids);
    bool RemoveFavorites(const std::vector<std::string> &guids);
    // Follows files and folders that were moved.
    bool Follow(const PexlarAssetPostprocessor::Paths &changes);
    // Drops what isn't in the project any more.
    bool ValidateFavorites();

    bool IsFavorite(const std::string &guid) const { return guidsSet.contains(guid); }
    int FavoritesCount() const { return int(guidsSet.size()); }
    // The favourites of this asset type, in the order in which they were added.
    std::vector<std::string> GetGuidsByType(const std::string &assetType) const;
    void SaveSettings() const;

private:
    static std::string STORAGE_KEY();
    // The name of the asset's type; empty if there is no such asset, or if its type isn't listed.
    static std::string GetTypeString(const std::string &guid);

    std::set<std::string> guidsSet;
    std::map<std::string, std::vector<std::string>> guidsByType;
};

}
