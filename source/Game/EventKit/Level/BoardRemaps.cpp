/*
 * Brings an event's remaps into a level in two steps: the goals' definition goes to the level
 * manager when the level's definition is set, and the blocks' remaps go to the board once the
 * level has loaded. Each step asks anew whether the portal is open, and is skipped if the event
 * lacks the component for it.
 */
#include "Game/EventKit/Level/BoardRemaps.h"

#include "Game/Levels/LevelManager.h"
#include "Game/Levels/Sources/LevelBlockGoalRemapDefinition.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The level manager; null if it is of another class.
static LevelManager *GameLevelManager() {
    return dynamic_cast<LevelManager *>(Services::Container().ResolveOpt<MatchGame::ILevelManager>());
}

// Needs a level whose board exists, as it registers the group with the current board.
void BlockRemappingDefinition::Apply() const {
    RemapGroup().Register(ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->CurrentBoard()->Board());
}

BoardRemaps::BoardRemaps(const IComponentHolder &event, Delegate<bool()> isPortalOpen)
    : isPortalOpen(std::move(isPortalOpen)), blocks(event.GetComponent<BlockRemappingDefinition>()),
      goals(event.GetComponent<LevelBlockGoalRemapDefinition>()) {
    handlers.Add<MatchGame::LevelDefinitionSetEvent>(this, &BoardRemaps::OnLevelDefinitionSet);
    handlers.Add<MatchGame::LevelLoadComplete>(this, &BoardRemaps::OnLevelLoad);
}

BoardRemaps::~BoardRemaps() {
    EndLife();
    // Takes back what the last level may have added, so that the goals of later levels aren't
    // remapped for an event that is gone.
    if (LevelManager *levels = goals ? GameLevelManager() : nullptr)
        levels->RemoveLevelBlockGoalSetRemapDefinitions(*goals);
}

// Called before the level's goals are made, so that they can still be remapped.
void BoardRemaps::OnLevelDefinitionSet() {
    LevelManager *levels = goals ? GameLevelManager() : nullptr;
    if (!levels)
        return;
    // Removed whether or not the portal is open: a level started again doesn't add the definition
    // twice, and one that starts after the portal has closed is rid of the definition from the
    // level before.
    levels->RemoveLevelBlockGoalSetRemapDefinitions(*goals);
    if (isPortalOpen())
        levels->AddLevelBlockGoalSetRemapDefinition(*goals);
}

void BoardRemaps::OnLevelLoad() const {
    if (blocks && isPortalOpen())
        blocks->Apply();
}

void BlockRemappingDefinition::Describe(TypeDescription<BlockRemappingDefinition> type) {
    type.Base<DataAsset>().Fields<&BlockRemappingDefinition::remapGroup>();
}
DESCRIBED_TYPE(BlockRemappingDefinition, "Tarrowby.BlockRemappingDefinition")

}
