#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Plugins/ValidationResult.h"

namespace LevelEditor {

class PexlarConfigInjector;

// What the game does for the workbench. The main configuration names these functions.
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
    // It needs no other template.
    static void FixupRootProjectContextPrefab(const Value &rpcPrefab, const Value &clientLaunchCoordinator) {}
    // Where the game restarts: after its objects have ended, before its services do.
    static void ProjectSpecificReset(Ref<PexlarConfigInjector> injector);
    // First thing after each start of the game, and at that of the workbench when the game isn't started.
    static void PreInitializeProject(Ref<PexlarConfigInjector> injector);
    // Once the game is there: takes it past its title, with all pets and without what would only be in a tester's way.
    static Routine InitializeProject(Ref<PexlarConfigInjector> configInjector);
    // "v1.2"
    static std::string GetGameVersion();

    // --- Assets ---
    // The text for whoever saves it, or null. A level gets its pets and the editor's version.
    static Value OnAssetPreSave(Ref<DataAsset> asset);
    // Makes the result the current one as long as it lasts. A kind without checks leaves "unsupported" there. Without a
    // result it is a part of the check that runs.
    static void ValidateAsset(Ref<DataAsset> asset, std::shared_ptr<PexlarError> validateResult,
                              std::optional<std::string> parentAssetName);
    // True for a condition that fails: the current result has a line more.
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

    // A level is being saved that was changed.
    static Signal<PexlarProjectHelpers> &LevelModified();
    static std::vector<std::string> AllBoardBoosters();

    static void Describe(TypeDescription<PexlarProjectHelpers> type);
};

}
