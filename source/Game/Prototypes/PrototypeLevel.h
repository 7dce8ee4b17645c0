/*
 * Declares the level object that hides a second engine board behind the IPrototypeLevel interface.
 * It makes its own player and reaches the board through it, so the private getters are the single
 * place where a missing player or board turns into null.
 */
#pragma once

#include "Game/Levels/Sources/INewEngineController.h"
#include "Game/Prototypes/GamePlayer.h"

namespace BoardPowers {
struct PowerActionApplication;
}

namespace Tarrowby {

class NewEngineController;

// A level that the second engine plays, from its load to its end.
class PrototypeLevel final : public IPrototypeLevel, public Target {
public:
    explicit PrototypeLevel(const NewEngineController &engine);
    ~PrototypeLevel() override;

    void Play(PuzzleGame::BoardState &boardState, const Action &onBoardLoaded) override;
    bool HasBoard() const override { return Board() != nullptr; }
    bool HasTileAt(const Vector2Int &cell) const override;
    int32_t CountBlocks(std::string_view kind) const override;
    void ActivatePowers(BoardPowers::IPowerManager &powers) override;
    void Attach(LevelView &view) override;
    void LendBoardTo(PostWinBoardMechanics &postWin) override;

private:
    PuzzleGame::Reference::BoardController *Board() const { return player ? player->GetBoardController() : nullptr; }
    PuzzleGame::IPuzzleGameBoardController *BoardForPowers() const { return Board(); }
    PuzzleGame::BoardSimulator *Simulator() const { return Board() ? &Board()->Simulator() : nullptr; }

    // Carries out at once what a power asks for.
    void OnPowerActionApplication(const BoardPowers::PowerActionApplication &application);

    // Only borrowed: the controller has to outlive this level, which reads its modules again when
    // powers are activated.
    const NewEngineController &engine;
    LevelManagerBridge bridge;
    Ref<GamePlayer> player;
    // Shared with the communicator that ActivatePowers() creates.
    const std::shared_ptr<PuzzleGame::PuzzleGameHelperObject> helper;
};

}
