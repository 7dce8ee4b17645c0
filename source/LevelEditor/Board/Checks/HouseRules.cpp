/*
 * Supplies the rules that the level checks read, and describes their fields to the type system.
 * Current prefers the workbench's configuration and otherwise gives one default object that the
 * whole process shares. The Describe methods name the fields one by one, so a field added to a
 * struct must be added to its list as well, or the description won't include it.
 */
#include "LevelEditor/Board/Checks/HouseRules.h"

#include "LevelEditor/Configuration/PexlarConfig.h"

#include "Foundation/ProcessState.h"

namespace LevelEditor {

// With constinit the object is initialized before any dynamic initialization runs, so Current can
// be called even while other static objects are being set up.
static constinit ProcessWide<HouseRules> usualRules;

// Either the workbench or its rules may be absent, and both cases lead to the defaults. The lookup
// is repeated on each call and returns a reference, not a copy.
const HouseRules &HouseRules::Current() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    const HouseRules *const rules = workbench ? workbench->GetConfig<HouseRules>() : nullptr;
    return rules ? *rules : usualRules.Get();
}

void HouseRules::Names::Describe(TypeDescription<Names> type) {
    type.Fields<&Names::piece, &Names::goalsByVariant, &Names::collectible, &Names::collectibleGoals,
                &Names::growingGoals, &Names::retiredBlocks, &Names::cover, &Names::coveredDepth, &Names::filledBlocks,
                &Names::filledBlock, &Names::portalInlet, &Names::portalOutlet, &Names::longBlocks, &Names::spreadCover,
                &Names::conveyorBelt, &Names::conveyorOverlay, &Names::chocolate, &Names::fruitRoll,
                &Names::configsWithoutBlocks>();
}
void HouseRules::Levels::Describe(TypeDescription<Levels> type) {
    type.Fields<&Levels::fewestMoves, &Levels::needsHash, &Levels::needsDifficulty, &Levels::needsMusic,
                &Levels::needsMechanicsConfig, &Levels::lowestTopScore, &Levels::lowestScore, &Levels::smallestScoreGap,
                &Levels::boosters, &Levels::boostersFromLevel, &Levels::pregameBoosters,
                &Levels::pregameBoostersFromLevel, &Levels::petsFromLevel, &Levels::tagsFromLevel,
                &Levels::taggedSuffix>();
}
void HouseRules::Boards::Describe(TypeDescription<Boards> type) {
    type.Fields<&Boards::fewestAnyColors, &Boards::fewestColors, &Boards::rareColorFromLevel,
                &Boards::checksRuntimeColors>();
}
// Episodes holds a list of these entries, so their type needs a description of its own.
void HouseRules::Episodes::GameModeCount::Describe(TypeDescription<GameModeCount> type) {
    type.Fields<&GameModeCount::gameMode, &GameModeCount::count>();
}
void HouseRules::Episodes::Describe(TypeDescription<Episodes> type) {
    type.Fields<&Episodes::cadence, &Episodes::hardLevels, &Episodes::extremeLevels, &Episodes::gameModes>();
}
void HouseRules::Paths::Describe(TypeDescription<Paths> type) {
    type.Fields<&Paths::levels, &Paths::eventLevels, &Paths::powerManager, &Paths::petManager>();
}
void HouseRules::Flow::Describe(TypeDescription<Flow> type) {
    type.Fields<&Flow::map, &Flow::mapEntry, &Flow::launchPopups, &Flow::winCelebration, &Flow::preLevel,
                &Flow::preLevelAgain>();
}
// Lists only the groups, whose own fields are described by the methods above, and names the base
// class separately.
void HouseRules::Describe(TypeDescription<HouseRules> type) {
    type.Base<PexlarAbstractConfig>()
        .Fields<&HouseRules::names, &HouseRules::levels, &HouseRules::boards, &HouseRules::episodes, &HouseRules::paths,
                &HouseRules::flow>();
}
DESCRIBED_TYPE(HouseRules, "LevelEditor.HouseRules")

}
