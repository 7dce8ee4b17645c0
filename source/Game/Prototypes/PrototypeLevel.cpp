/*
 * Runs one level on the second engine through a GamePlayer made from the engine's template, and
 * connects its board with the level view, the mechanics after a win and the powers. Board and
 * simulator are looked up through the player at each use, so the queries answer false or 0 while
 * there is no board. A power's action comes back through a delegate on the PowerInput and is
 * passed to the board's PowerSupportMechanic.
 */
#include "Game/Prototypes/PrototypeLevel.h"

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/PowersMechanic.h"
#include "Game/Levels/LevelView.h"
#include "Game/Levels/PostWinBoardMechanics.h"
#include "Game/Prototypes/NewEngineController.h"
#include "Game/Prototypes/PowerSupport.h"

#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

PrototypeLevel::PrototypeLevel(const NewEngineController &engine)
    : engine(engine), player(Instantiate(engine.GamePlayerTemplate())),
      helper(std::make_shared<PuzzleGame::PuzzleGameHelperObject>()) {
    helper->SetBoardSimulatorGetter(Delegate(this, &PrototypeLevel::Simulator));
}

PrototypeLevel::~PrototypeLevel() {
    // Comes before the check of the player, so that the handlers are removed even if the player is
    // already gone.
    bridge.RemoveEventHandlers();
    if (!player)
        return;
    player->Unload();
    Destroy(player->Host());
}

void PrototypeLevel::Play(PuzzleGame::BoardState &boardState, const Action &onBoardLoaded) {
    player->Play(&boardState, onBoardLoaded, Action(&bridge, &LevelManagerBridge::EnableRenderers));
}

bool PrototypeLevel::HasTileAt(const Vector2Int &cell) const {
    // Looks at layer 0 only.
    return Board() && Board()->TryGetTileView({cell.x, cell.y, 0});
}

int32_t PrototypeLevel::CountBlocks(std::string_view kind) const {
    int32_t count = 0;
    if (const PuzzleGame::BoardSimulator *simulator = Simulator()) {
        for (const PuzzleGame::Block &block : simulator->Blocks())
            count += block.Definition()->Name() == kind;
    }
    return count;
}

void PrototypeLevel::Attach(LevelView &view) {
    bridge.SetLevelView(&view);
    bridge.AddEventHandlers();
}

void PrototypeLevel::LendBoardTo(PostWinBoardMechanics &postWin) { postWin.SetNewEngineBoardController(Board()); }

// Activates the powers, if the configuration has modules by which powers act on these boards.
void PrototypeLevel::ActivatePowers(BoardPowers::IPowerManager &powers) {
    if (engine.CustomModules().empty())
        return;
    const auto communicator = std::make_shared<BoardPowers::LivePuzzleGamePowersBoardCommunicator>();
    communicator->getBoardController = Delegate(this, &PrototypeLevel::BoardForPowers);
    communicator->getBoardSimulator = Delegate(this, &PrototypeLevel::Simulator);
    communicator->SetHelperObject(helper);
    communicator->customModules.Set(engine.CustomModules());
    engine.AddPowerInputs(*communicator);
    // Has to follow AddPowerInputs(), which provides the inputs searched here.
    if (auto *input = communicator->GetInput<BoardPowers::PowerInput>())
        input->SetTriggerAction(Delegate(this, &PrototypeLevel::OnPowerActionApplication));
    // Comes after the getters, modules and trigger are set, so the powers start with a complete
    // communicator.
    powers.ActivateUsablePowers(communicator);
    helper->AddOnBlockBreakToCache();
}

void PrototypeLevel::OnPowerActionApplication(const BoardPowers::PowerActionApplication &application) {
    PuzzleGame::BoardSimulator *simulator = Simulator();
    // Without a simulator or a PowerSupportMechanic on the board, the application is dropped.
    if (auto *support = simulator ? simulator->TryGetSimulatedComponent<PowerSupportMechanic>() : nullptr)
        support->HandlePowerActionApplication(application);
}

}
