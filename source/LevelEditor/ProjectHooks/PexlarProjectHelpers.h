#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Plugins/ValidationResult.h"

namespace LevelEditor {

class PexlarConfigInjector;

// The game's hooks for the workbench. The main configuration names these functions.
class PexlarProjectHelpers {
public:
    static constexpr std::string_view EDIT_MODE_CONFIG_PATH =
        "Assets/Data/PexlarCustomizer/Configs/PexlarConfiguration.asset";
    static constexpr std::string_view BLOCK_GOAL_PRETZEL = "Pretzel0";

    using LevelContainerInfo = LevelEditor::LevelContainerInfo;
    struct LevelEpisodeInfo {
        int32_t episodeId = 0;
        int32_t episodeType = 0;
        auto operator<=>(const LevelEpisodeInfo &) const = default;
    };

    // --- The running game ---
    // A hook for changing the template of the root context. Does nothing, since this game needs no change there.
    static void FixupRootProjectContextPrefab(const Value &rpcPrefab, const Value &clientLaunchCoordinator) {}
    // Called when the game restarts: after its objects have ended, before its services do.
    static void ProjectSpecificReset(Ref<PexlarConfigInjector> injector);
    // Called first after each start of the game, and at the start of the workbench if the game isn't started.
    static void PreInitializeProject(Ref<PexlarConfigInjector> injector);
    // Called when the game has started. Skips the title, unlocks all pets, and switches off what would disturb testers,
    // such as tutorials.
    static Routine InitializeProject(Ref<PexlarConfigInjector> configInjector);
    // Returns a text such as "v1.2".
    static std::string GetGameVersion();

    // --- Assets ---
    // Updates a level's pets and editor version before it is saved. Returns a text for the user, or null.
    static Value OnAssetPreSave(Ref<DataAsset> asset);
    // Checks the asset, and writes the findings into validateResult. If that is null, they go into the result of the
    // check that is already running. If there are no checks for the asset's type, the result is "unsupported".
    static void ValidateAsset(Ref<DataAsset> asset, std::shared_ptr<PexlarError> validateResult,
                              std::optional<std::string> parentAssetName);
    // Returns whether the condition is false. If so, adds the message to the current result.
    static bool AssertValidator(bool condition, const std::string &message, Norvex::InfoType infoType) {
        return PexlarUtils::AssertValidator(condition, message, infoType);
    }
    static std::shared_ptr<PexlarError> &VALIDATOR_RESULTS() { return PexlarUtils::CurrentCheck(); }
    static void SetAssetSearchLabels(Ref<DataAsset> asset);

    // --- Names of levels: see LevelNames ---
    static std::string OtherLevelName(std::string_view name) { return LevelNames::OtherLevelName(name); }
    static LevelContainerInfo GetLevelContainer(const Tarrowby::LevelDefinition *level, bool ignoreCase) {
        return LevelNames::GetLevelContainer(level, ignoreCase);
    }
    static auto &PatternMatcherMasterBW() { return LevelNames::PatternMatcherMasterBW(); }
    static auto &PatternMatcherDistributedBW() { return LevelNames::PatternMatcherDistributedBW(); }
    static auto &PatternMatcherMasterMain() { return LevelNames::PatternMatcherMasterMain(); }
    static auto &PatternMatcherDistributedMain() { return LevelNames::PatternMatcherDistributedMain(); }

    // Raised when a changed level is being saved.
    static Signal<PexlarProjectHelpers> &LevelModified();
    static std::vector<std::string> AllBoardBoosters();

    static void Describe(TypeDescription<PexlarProjectHelpers> type);
};

}
