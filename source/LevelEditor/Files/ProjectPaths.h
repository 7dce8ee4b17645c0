#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"

#include <optional>

// Where things lie in the project. Its folder is the one that holds the content.
namespace LevelEditor::PexlarUtils {

inline constexpr std::string_view MACRO_DOWNLOADPATH = "%DOWNLOADS%";
inline constexpr std::string_view MACRO_CURRENTPROJECTPATH = "%CURRENT_PROJ%";
inline constexpr std::string_view MACRO_ASSETLOC = "%ASSET_LOC%";
inline constexpr std::string_view MACRO_STAGING = "%STAGING%";
inline constexpr std::string_view MACRO_SANDBOX = "%SANDBOX%";

// The game finds its assets by their names, as the workbench does.
inline constexpr bool IsManifestMode = true;

// For the start. Until then both are empty.
void CacheProjectName();
const std::string &ProjectFolderPath();
// The last part of it, under which settings are kept.
const std::string &projectName();

// Below the user's own folder, or that for what is to be checked. None where there is no such folder.
std::optional<std::string> CombineUserSandboxPath(std::string_view filePath);
std::optional<std::string> CombineStagingPath(std::string_view filePath);

// What follows the base and the given number of characters: "057.json" of "content/levels/057.json" for "levels".
// Letter case doesn't matter, and only whole names count. None where the base isn't there, or nothing is left.
std::optional<std::string> GetRelativePath(std::string_view relativeTo, std::string_view path, int offset = 1);

// The path with the folders that its macros stand for. If one can't be told, the user hears why, and the path stays as
// it was. "%ASSET_LOC%" is the folder of the asset. Absolute ones begin with the project's folder.
std::string ExpandPath(std::string_view inPath, bool &hasMacro, const DataAsset *asset = nullptr,
                       bool suppressNotification = false, bool projectRelative = true);

// Whether the folder holds just one thing.
bool AssetDirectoryEmpty(const std::string &path);

// The place on the disk, for a path of the project or any other.
std::filesystem::path PlaceOf(std::string_view path);
// The same for what a tool writes: into the content or the user's downloads, and nowhere else, not by links either.
// None for other places.
std::optional<std::filesystem::path> PlaceToWrite(std::string_view path);

}
