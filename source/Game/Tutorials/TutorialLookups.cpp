/*
 * Looks up the played level, its current board, a tile or the powers through the services, anew
 * with every call. The lookups build on each other, and a null from one is passed on as null, or
 * as an empty list, by the next.
 */
#include "Game/Tutorials/TutorialLookups.h"

#include "BoardPowers/Supply.h"
#include "Game/Powers/IPowerManagerService.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

MatchGame::IBoardController *PlayedLevel() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    return levels ? levels->GetBoardController() : nullptr;
}

MatchGame::BoardController *PlayedBoard() {
    MatchGame::IBoardController *level = PlayedLevel();
    return level ? level->CurrentBoard() : nullptr;
}

MatchGame::TileView *PlayedTile(const Vector2Int &gridKey) {
    MatchGame::BoardController *board = PlayedBoard();
    if (!board)
        return nullptr;
    // Only x and y count here. The check comes before GetTileView, so that a position such as (-1,
    // 0) gives null without a lookup.
    const Vector3Int &size = board->View().Dimensions();
    const bool isOnBoard = RectInt(0, 0, size.x, size.y).Contains(gridKey);
    return isOnBoard ? board->Part<MatchGame::TileSetController>().GetTileView(gridKey) : nullptr;
}

BoardPowers::IPowerManager *PlayedPowers() {
    const Norvex::ServiceRef<IPowerManagerService> service;
    return service ? service->Manager() : nullptr;
}

std::vector<BoardPowers::IActionablePower *> ActivePowersOfPet(const DataAsset *petDefinition) {
    const BoardPowers::IPowerManager *manager = petDefinition ? PlayedPowers() : nullptr;
    if (!manager)
        return {};
    // This is a copy, so erasing from it leaves the manager's own list alone. Supply and pet are
    // matched by name, and powers without a supply drop out.
    std::vector<BoardPowers::IActionablePower *> powers = manager->ActivePowers();
    std::erase_if(powers, [&](const BoardPowers::IActionablePower *power) {
        // The key of a power's supply has the name of the pet.
        return !power->Supply() || power->Supply()->Key()->Name() != petDefinition->Name();
    });
    return powers;
}

}
