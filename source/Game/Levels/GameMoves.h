#pragma once

#include "Engine/UI/Text/TextWidgets.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Levels/IGameMoves.h"

namespace Tarrowby {

// The moves left as the player sees them. The board keeps the true number.
class GameMoves final : public Norvex::TweenedValueModel, public IGameMoves {
public:
    static constexpr int32_t BLINK_AT_VALUE = 5;

    GameMoves();

    // Binds the number of moves to a new board.
    void Bind(Delegate<int32_t()> getter, Delegate<void(int32_t)> setter);
    // 0 without a board.
    int32_t GetValue() const { return getCurrentMoves ? getCurrentMoves() : 0; }
    void SetValue(int32_t moves);
    // New moves that the board gets only when the counter has finished counting up to them.
    int32_t MovesToAdd() const { return movesToAdd; }
    void Add(int32_t moves, bool animate = false) override;
    // Subtracts a move that the board has not counted itself.
    void DecrementMoves();
    // Called when the board has counted a move.
    void ConsumeMove();
    // Changes only the number that is shown.
    void DecrementUIMoves() { SetUIValue(GetUIValue() - 1); }
    // Forgets the board and its number of moves.
    void Reset();

protected:
    Routine TweenUIValue() override;

private:
    void OnAddMoves(AddMoves &event);
    void OnPreWin() { canTriggerLastFiveMovesEffect = false; }

    Delegate<int32_t()> getCurrentMoves;
    Delegate<void(int32_t)> setCurrentMoves;
    // Moves that are shown or being counted up, but not on the board yet.
    int32_t movesToAdd = 0;
    bool canTriggerLastFiveMovesEffect = true;
};

class GameScore final : public Norvex::TweenedValueModel {};

}
