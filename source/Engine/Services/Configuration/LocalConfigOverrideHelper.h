#pragma once

#include "Foundation/Value.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace Norvex {

// Starts the game with a changed configuration, for test scenarios: override files are laid over the base
// configuration, and the result is put where the client of the game services finds the configuration it kept. It works
// on the files of the project.
//
//     LocalConfigOverrideHelper::PurgePersistedConfig();
//     for (const auto &file : scenario)
//         LocalConfigOverrideHelper::PopulateLocalConfig(file, &errors);
//     if (errors.empty())
//         LocalConfigOverrideHelper::SavePersistedConfig();
class LocalConfigOverrideHelper {
public:
    enum class FileFormat : int32_t {
        // The whole value of a key.
        Config,
        // Changes: [["game.timeScale", 1.5], ...], also under "deltas" in a dictionary.
        Delta
    };
    struct ConfigFile {
        // The dotted path in the configuration that the file stands for.
        std::string name;
        std::filesystem::path path;
        bool selected = false;
        bool enabled = false;
        FileFormat format = FileFormat::Config;
        // What counts in place of the whole file.
        std::optional<std::string> text = {};
    };

    // Below content/.
    static constexpr std::string_view BASE_CONFIGS_PATH = "roots";
    static constexpr std::string_view LOCAL_CONFIGS_PATH = "configuration/local";
    // Beside it.
    static constexpr std::string_view CONFIGS_ARCHIVE_PATH = "Archive/configs";

    // The configuration with all overrides so far.
    static Dictionary BaseConfig();

    static std::vector<ConfigFile> LoadLocalConfigFiles(bool includeDeltas);
    // Whatever is wrong with the file, which then changes nothing, is added to the output, if there is one.
    static void PopulateLocalConfig(const ConfigFile &file, std::vector<std::string> *output = nullptr);
    // The backend's first answer would replace it. So the client takes none, unless it is to be updated.
    static void SavePersistedConfig(bool isUpdated = false);
    // Until the overrides are forgotten.
    static bool DisablesUpdates();
    // Forgets all overrides.
    static void PurgePersistedConfig();

    // The changes as JSON that turn the base configuration, or nothing, into what the file says.
    static std::string GenerateDeltaFromConfig(const ConfigFile &file, bool ignoreBase);
    // What the changes make of the one key that they concern, as indented JSON.
    static std::string ConvertDeltaToConfigJsonFormat(const std::string &deltaString);
    // Writes a file for each top-level key of the base configuration.
    static void PopulateArchive();
};

}
