/*
 * Works out where paths lead: it expands macros between percent signs, joins names to configured
 * folders, cuts off leading folders and maps content paths to places on the disk. Folders come
 * from PexlarConfig, the user settings and the content root. ProjectFolderPath and projectName
 * return what CacheProjectName last stored, so that has to run first, and again if the content
 * root changes. PlaceToWrite builds on PlaceOf and limits where files may be written.
 */
#include "LevelEditor/Files/ProjectPaths.h"

#include "Foundation/Files.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/AssetStore.h"

#include <set>

namespace LevelEditor::PexlarUtils {

namespace {

struct Project {
    std::string folder, name;
};
constinit ProcessWide<Project> project;

std::filesystem::path ProjectFolder() { return ToCanonicalPath(ContentLoader::Current().Root()).parent_path(); }

std::string DirectoryOf(const RootDirectoryInfo *PexlarConfig::*folder) {
    const PexlarConfig *const config = PexlarConfig::Instance();
    const RootDirectoryInfo *const info = config ? config->*folder : nullptr;
    return info ? info->directoryName : "";
}

// An absolute filePath would replace the directory, as std::filesystem joins paths, so it should
// be relative.
std::optional<std::string> Combine(const RootDirectoryInfo *PexlarConfig::*folder, std::string_view filePath) {
    const std::string directory = DirectoryOf(folder);
    return directory.empty() ? std::nullopt : std::optional((std::filesystem::path(directory) / filePath).string());
}

// What a macro stands for, and what to tell the user if `value` is empty.
struct Meaning {
    std::string value;
    // Left empty where an empty value is acceptable, as for the staging folder; the macro is then
    // replaced by nothing.
    std::string_view problem;
    bool isMacro = true;
};

Meaning MeaningOf(std::string_view macro, const DataAsset *asset, bool projectRelative) {
    // An empty folder stays empty, because joining it to the project folder would hide from
    // ExpandPath that the setting is missing.
    const auto inProject = [&](const std::string &folder) {
        return projectRelative || folder.empty() ? folder : (ProjectFolder() / folder).string();
    };
    if (macro == MACRO_DOWNLOADPATH)
        return {UserSettingsDefinition::Instance().downloadsPath, "Please set %DOWNLOADS% in user settings"};
    if (macro == MACRO_CURRENTPROJECTPATH)
        return {ProjectFolder().string()};
    if (macro == MACRO_STAGING)
        return {inProject(DirectoryOf(&PexlarConfig::stagingFolder))};
    if (macro == MACRO_SANDBOX)
        return {inProject(DirectoryOf(&PexlarConfig::userSandboxFolder)), "Please set %SANDBOX% in user settings"};
    if (macro == MACRO_ASSETLOC) {
        const std::string path = PexlarAssetDatabase::GetAssetPath(asset);
        return {inProject(std::filesystem::path(path).parent_path().string()), "Can't expand %CURRENT_ASSET%"};
    }
    return {.isMacro = false};
}

}

void CacheProjectName() {
    const std::filesystem::path folder = ProjectFolder();
    project.Get() = {folder.string(), folder.filename().string()};
}
const std::string &ProjectFolderPath() { return project.Get().folder; }
const std::string &projectName() { return project.Get().name; }

std::optional<std::string> CombineUserSandboxPath(std::string_view filePath) {
    return Combine(&PexlarConfig::userSandboxFolder, filePath);
}
std::optional<std::string> CombineStagingPath(std::string_view filePath) {
    return Combine(&PexlarConfig::stagingFolder, filePath);
}

// Finds relativeTo in the path, in any letter case but only as whole names, and returns what
// follows, less `offset` characters. For "content" in "/game/Content/levels/057.json" with offset
// 1, the match is at 6 and the rest from 14 is "levels/057.json". "/game/contents" doesn't match.
std::optional<std::string> GetRelativePath(std::string_view relativeTo, std::string_view path, int offset) {
    const std::string whole = ToLower(path), base = ToLower(relativeTo);
    const auto isWholeName = [&](size_t begin) {
        const size_t end = begin + base.size();
        return (begin == 0 || base.starts_with('/') || whole[begin - 1] == '/') &&
               (end == whole.size() || base.ends_with('/') || whole[end] == '/');
    };
    size_t found = whole.find(base);
    while (found != std::string::npos && !isWholeName(found))
        found = whole.find(base, found + 1);
    // A start exactly at the end gives an empty text, and one beyond it nullopt: "content" in
    // "content" gives these for offsets 0 and 1.
    const size_t begin = found + base.size() + size_t(offset);
    return found == std::string::npos || begin > path.size() ? std::nullopt
                                                             : std::optional(std::string(path.substr(begin)));
}

// Replaces the leftmost macro in each pass until no pair of percent signs is left. A pass either
// returns or adds a new name to `replaced`, and MeaningOf knows only five, so the loop ends. An
// unknown name, such as "%-60%" in "50%-60%", gives back inPath, even if earlier macros were
// already replaced.
std::string ExpandPath(std::string_view inPath, bool &hasMacro, const DataAsset *asset, bool suppressNotification,
                       bool projectRelative) {
    hasMacro = false;
    std::string path(inPath);
    std::set<std::string> replaced;
    while (true) {
        const size_t begin = path.find('%');
        const size_t end = begin == std::string::npos ? begin : path.find('%', begin + 1);
        if (end == std::string::npos)
            return path;
        const std::string macro = path.substr(begin, end + 1 - begin);
        const Meaning meaning = MeaningOf(macro, asset, projectRelative);
        // This stays set even if the macro's value turns out to be missing. MACRO_ASSETLOC alone
        // doesn't set it.
        hasMacro |= meaning.isMacro && macro != MACRO_ASSETLOC;
        const bool isMissing = meaning.value.empty() && !meaning.problem.empty();
        if (isMissing && !suppressNotification && PexlarConfig::Instance())
            PexlarConfig::Instance()->ShowNotifyAutohide(meaning.problem);
        // A macro's folder can contain other macros. If one leads back to itself, or can't be replaced, the path stays
        // as it was.
        if (!meaning.isMacro || isMissing || !replaced.insert(macro).second)
            return std::string(inPath);
        path = Replace(path, macro, meaning.value);
    }
}

std::filesystem::path PlaceOf(std::string_view path) {
    const std::optional<std::string> below = AssetStore::Below(path);
    return below ? ContentLoader::Current().Root() / *below : std::filesystem::path(path);
}

std::optional<std::filesystem::path> PlaceToWrite(std::string_view path) {
    std::error_code error;
    // Links and ".." are resolved before the check, so that it sees where the path really leads.
    // The file itself needn't exist yet.
    const std::filesystem::path place = weakly_canonical(PlaceOf(path), error);
    const auto isIn = [&](const std::filesystem::path &folder) {
        // Seen from /p/content, /p/content/a is "a" and counts as inside, while /p/contents is
        // "../contents" and doesn't. An empty folder setting admits nothing.
        const std::filesystem::path way = place.lexically_relative(weakly_canonical(folder, error));
        return !folder.empty() && !way.empty() && *way.begin() != "..";
    };
    const bool mayWrite =
        isIn(ContentLoader::Current().Root()) || isIn(UserSettingsDefinition::Instance().downloadsPath);
    return mayWrite && !error ? std::optional(place) : std::nullopt;
}

bool AssetDirectoryEmpty(const std::string &path) {
    // If the folder can't be opened, for example because it doesn't exist, the result is false
    // rather than an exception.
    std::error_code error;
    const std::filesystem::directory_iterator entries(PlaceOf(path), error);
    return !error && std::distance(begin(entries), end(entries)) == 1;
}

}
