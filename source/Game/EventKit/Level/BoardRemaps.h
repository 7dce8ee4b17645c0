#pragma once

#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Utilities/ComponentHolder.h"

namespace Tarrowby {

class LevelBlockGoalRemapDefinition;

// Which kinds of blocks take the place of others. A component of an event or achievement.
class BlockRemappingDefinition final : public DataAsset {
public:
    const MatchGame::BlockRemapGroup &RemapGroup() const { return remapGroup; }
    // On the board of the level that has just been loaded.
    void Apply() const;

    static void Describe(TypeDescription<BlockRemappingDefinition> type);

private:
    MatchGame::BlockRemapGroup remapGroup;
};

// Changes the levels of an event while its portal is open, as its components say: its BlockRemappingDefinition has
// other kinds of blocks made, and its LevelBlockGoalRemapDefinition has goals ask for these. Either may be missing. The
// event owns it, and answers at the start of each level whether that is played through the portal.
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
