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
    // What was kept before each project had its own.
    void TryMigration();

    // False where nothing has changed.
    bool AddFavorites(const std::vector<std::string> &guids);
    bool RemoveFavorites(const std::vector<std::string> &guids);
    // To where files and folders have been moved.
    bool Follow(const PexlarAssetPostprocessor::Paths &changes);
    // Drops what isn't in the project any more.
    bool ValidateFavorites();

    bool IsFavorite(const std::string &guid) const { return guidsSet.contains(guid); }
    int FavoritesCount() const { return int(guidsSet.size()); }
    // By the name of the entry among the asset types, in the order in which they were added.
    std::vector<std::string> GetGuidsByType(const std::string &assetType) const;
    void SaveSettings() const;

private:
    static std::string STORAGE_KEY();
    // Empty for what isn't there, or has no entry.
    static std::string GetTypeString(const std::string &guid);

    std::set<std::string> guidsSet;
    std::map<std::string, std::vector<std::string>> guidsByType;
};

}
