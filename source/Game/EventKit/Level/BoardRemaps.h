#pragma once

#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Utilities/ComponentHolder.h"

namespace Tarrowby {

class LevelBlockGoalRemapDefinition;

// A component of an event or achievement: tells which kinds of blocks replace which others on the board.
class BlockRemappingDefinition final : public DataAsset {
public:
    const MatchGame::BlockRemapGroup &RemapGroup() const { return remapGroup; }
    // Changes the board of the level that has just been loaded.
    void Apply() const;

    static void Describe(TypeDescription<BlockRemappingDefinition> type);

private:
    MatchGame::BlockRemapGroup remapGroup;
};

// Changes the levels that are played through the open portal of an event. The event's BlockRemappingDefinition replaces
// kinds of blocks, and its LevelBlockGoalRemapDefinition has the goals ask for the new kinds; either component may be
// missing. The event owns this object, which asks it at the start of each level whether the portal is open.
class BoardRemaps final : public Target {
public:
    BoardRemaps(const Norvex::IComponentHolder &event, Delegate<bool()> isPortalOpen);
    ~BoardRemaps() override;

private:
    void OnLevelDefinitionSet();
    void OnLevelLoad() const;

    const Delegate<bool()> isPortalOpen;
    const Ref<BlockRemappingDefinition> blocks;
    const Ref<LevelBlockGoalRemapDefinition> goals;
    Norvex::BusHandlers handlers;
};

}
