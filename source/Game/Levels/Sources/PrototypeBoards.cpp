/*
 * Loads the second engine's board for a level that the configuration maps to one, and then what
 * the engine needs to play it. LoadPrototypeBoard hands out a future at once, which
 * LoadBoardAndEngine fills later. If there is nothing to load, the future gets null straight away,
 * so that a waiting caller can go on.
 */
#include "Game/Levels/Sources/PrototypeBoards.h"

#include "Game/Configuration/MiniGameConfig.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/Sources/INewEngineController.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/AsyncService.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Board = Norvex::AssetService::Loaded<PuzzleGame::Match3BoardState>;

// Takes its arguments by value, since references could dangle once the routine has waited.
static Routine LoadBoardAndEngine(std::string name, Board loaded) {
    const auto board = AssetServiceExtensions::LoadLevelBoardState<PuzzleGame::Match3BoardState>(name);
    co_await board;
    // Without a board the engine's parts aren't loaded, but the future is still set, to null.
    if (board->Value()) {
        const Norvex::ServiceRef<INewEngineController> engine;
        co_await engine->LoadBlockGoalSetMapping();
        co_await engine->LoadCustomModules();
        co_await engine->LoadPowerInputDefinitions();
        co_await engine->LoadGamePlayerTemplate();
    }
    // Set last, so whoever receives the board can rely on the engine's four routines having ended.
    loaded->SetValue(board->Value());
}

Board LoadPrototypeBoard(int32_t level) {
    const auto loaded = std::make_shared<Norvex::Future<Ref<PuzzleGame::Match3BoardState>>>();
    const auto *prototypes = FindConfig<MiniGameConfig>();
    const std::string *name = prototypes && prototypes->Enabled ? prototypes->GetLevelMapping(ToText(level)) : nullptr;
    if (name && Norvex::ServiceRef<INewEngineController>())
        Norvex::Services::Async()->StartRoutine(LoadBoardAndEngine(*name, loaded));
    else
        loaded->SetValue(nullptr);
    return loaded;
}

}
