#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"

#include <optional>

// Paths in the project. The project's folder is the one that holds the content folder.
namespace LevelEditor::PexlarUtils {

inline constexpr std::string_view MACRO_DOWNLOADPATH = "%DOWNLOADS%";
inline constexpr std::string_view MACRO_CURRENTPROJECTPATH = "%CURRENT_PROJ%";
inline constexpr std::string_view MACRO_ASSETLOC = "%ASSET_LOC%";
inline constexpr std::string_view MACRO_STAGING = "%STAGING%";
inline constexpr std::string_view MACRO_SANDBOX = "%SANDBOX%";

// Whether assets are found by their names, in the game and in the workbench. Reports call this "Manifest".
inline constexpr bool IsManifestMode = true;

// Finds the project's folder. Called at the start; until then, ProjectFolderPath() and projectName() are empty.
void CacheProjectName();
const std::string &ProjectFolderPath();
// The name of the project's folder, under which settings are kept.
const std::string &projectName();

// A path in the user's own folder, or in the staging folder. Null if there is no such folder.
std::optional<std::string> CombineUserSandboxPath(std::string_view filePath);
std::optional<std::string> CombineStagingPath(std::string_view filePath);

// Returns the path below the folder relativeTo: "057.json" for "levels" and "content/levels/057.json". Null if it
// doesn't lead below that folder; letter case doesn't matter. With offset 0, the slash before the result stays, and the
// folder itself gives "".
std::optional<std::string> GetRelativePath(std::string_view relativeTo, std::string_view path, int offset = 1);

// Replaces the macros in the path by their folders. If a folder isn't known, the user is told, and the path stays as it
// was. "%ASSET_LOC%" is the folder of the asset. With projectRelative, folders inside the project are relative to it.
std::string ExpandPath(std::string_view inPath, bool &hasMacro, const DataAsset *asset = nullptr,
                       bool suppressNotification = false, bool projectRelative = true);

// Despite its name, returns whether the folder holds exactly one entry. False for an empty folder.
bool AssetDirectoryEmpty(const std::string &path);

// The path on the disk, for a path of the project or any other path.
std::filesystem::path PlaceOf(std::string_view path);
// The path on the disk for what a tool writes. Null unless it lies in the content or the user's downloads, also after
// links have been followed.
std::optional<std::filesystem::path> PlaceToWrite(std::string_view path);

}
