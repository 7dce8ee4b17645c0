#pragma once

#include "Foundation/Value.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Norvex {

// Lets the game start with a changed configuration, for test scenarios: merges override files into the base
// configuration, and saves the result where the game-services client keeps its last one. It works on the files of the
// project.
//
//     LocalConfigOverrideHelper::PurgePersistedConfig();
//     for (const auto &file : scenario)
//         LocalConfigOverrideHelper::PopulateLocalConfig(file, &errors);
//     if (errors.empty())
//         LocalConfigOverrideHelper::SavePersistedConfig();
class LocalConfigOverrideHelper {
public:
    enum class FileFormat : int32_t {
        // The file has the whole value of a key.
        Config,
        // The file is a list of changes, such as [["game.timeScale", 1.5], ...], or a dictionary with such a list under
        // "deltas".
        Delta
    };
    struct ConfigFile {
        // The dotted path in the configuration that the file's value belongs to.
        std::string name;
        std::filesystem::path path;
        bool selected = false;
        bool enabled = false;
        FileFormat format = FileFormat::Config;
        // Used instead of the text in the file, if set.
        std::optional<std::string> text = {};
    };

    // Folders below content/.
    static constexpr std::string_view BASE_CONFIGS_PATH = "roots";
    static constexpr std::string_view LOCAL_CONFIGS_PATH = "configuration/local";
    // A folder next to content/.
    static constexpr std::string_view CONFIGS_ARCHIVE_PATH = "Archive/configs";

    // The base configuration with all overrides so far.
    static Dictionary BaseConfig();

    static std::vector<ConfigFile> LoadLocalConfigFiles(bool includeDeltas);
    // Merges the file into the base configuration. An invalid file changes nothing; its error is added to the output,
    // if that isn't null.
    static void PopulateLocalConfig(const ConfigFile &file, std::vector<std::string> *output = nullptr);
    // Saves the configuration for the client. Unless isUpdated is true, the client then takes no updates from the
    // backend, which would replace it.
    static void SavePersistedConfig(bool isUpdated = false);
    // Whether to refuse updates from the backend, which would replace the overrides.
    static bool DisablesUpdates();
    // Removes all overrides.
    static void PurgePersistedConfig();

    // Returns the changes, as JSON, that turn the base configuration into the file's value. With ignoreBase, they start
    // from an empty configuration.
    static std::string GenerateDeltaFromConfig(const ConfigFile &file, bool ignoreBase);
    // Turns a list of changes into the JSON of a Config file: [["game.mode", "x"]] gives {"mode": "x"}. All changes
    // must be below the same top-level key.
    static std::string ConvertDeltaToConfigJsonFormat(const std::string &deltaString);
    // Writes a file for each top-level key of the base configuration.
    static void PopulateArchive();
};

}
