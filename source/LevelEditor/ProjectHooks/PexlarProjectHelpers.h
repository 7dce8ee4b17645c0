#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Game/Player/LevelNameMatchers.h"
#include "Hostside/Frames/Routine.h"
#include "LevelEditor/Plugins/PexlarError.h"

namespace Tarrowby {
class LevelDefinition;
}

namespace LevelEditor {

class PexlarConfigInjector;

// What the game does for the workbench. The main configuration names these functions.
class PexlarProjectHelpers {
public:
    static constexpr std::string_view EDIT_MODE_CONFIG_PATH =
        "Assets/Data/PexlarCustomizer/Configs/PexlarConfiguration.asset";
    static constexpr std::string_view BLOCK_GOAL_PRETZEL = "Pretzel0";

    // What the name of a level says of its place.
    struct LevelContainerInfo {
        // The episode, or "BW_" and the episode of a walk.
        std::string containerName;
        // -1 for levels of a walk, and for names that say nothing.
        int32_t levelIdx = -1;
        // What the name ends with.
        std::string altLevelInfo;
        bool isBiscaneWalk = false;

        bool HasData() const { return !containerName.empty(); }
        bool ValidateData() const { return HasData(); }
    };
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
    static bool AssertValidator(bool condition, const std::string &message, Norvex::InfoType infoType);
    static std::shared_ptr<PexlarError> &VALIDATOR_RESULTS();
    static void SetAssetSearchLabels(Ref<DataAsset> asset);

    // --- Names of levels ---
    // "lv57d" for "levels/057", and the way back; empty for any other name.
    static std::string OtherLevelName(std::string_view name);
    static LevelContainerInfo GetLevelContainer(const Tarrowby::LevelDefinition *level, bool ignoreCase);
    // For the names that designers give, and for those of the delivered files.
    static Tarrowby::LevelUtil::LevelNameMatcherBiscaneWalk &PatternMatcherMasterBW();
    static Tarrowby::LevelUtil::LevelNameMatcherBiscaneWalk &PatternMatcherDistributedBW();
    static Tarrowby::LevelUtil::LevelNameMatcherMainProgression &PatternMatcherMasterMain();
    static Tarrowby::LevelUtil::LevelNameMatcherMainProgression &PatternMatcherDistributedMain();

    // A level is being saved that was changed.
    static Signal<PexlarProjectHelpers> &LevelModified();
    static std::vector<std::string> AllBoardBoosters();

    static void Describe(TypeDescription<PexlarProjectHelpers> type);
};

}
