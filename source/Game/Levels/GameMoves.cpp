/*
 * Keeps the displayed move counter in step with the board's count, which it reads and writes
 * through the delegates given to Bind. Animated additions collect in movesToAdd and reach the
 * board when TweenUIValue has finished. Bind has to come before SetValue, which calls the setter.
 */
#include "Game/Levels/GameMoves.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using Norvex::Services;

GameMoves::GameMoves() {
    Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &GameMoves::OnPreWin);
    Services::Event()->AddEventHandler<AddMoves>(this, &GameMoves::OnAddMoves);
}

void GameMoves::Bind(Delegate<int32_t()> getter, Delegate<void(int32_t)> setter) {
    getCurrentMoves = std::move(getter);
    setCurrentMoves = std::move(setter);
    SetUIValue(GetValue());
}

void GameMoves::SetValue(int32_t moves) {
    setCurrentMoves(moves);
    SetUIValue(moves);
}

void GameMoves::Add(int32_t moves, bool animate) {
    if (!animate)
        return SetValue(GetValue() + moves);
    movesToAdd += moves;
    AddUIValue(moves);
}

Routine GameMoves::TweenUIValue() {
    const Routine count = TweenedValueModel::TweenUIValue();
    co_await count;
    // Emptying movesToAdd in the same step keeps moves from being added twice. With 3 moves on the
    // board, additions of 5 and 2 during one count give 10.
    SetValue(GetValue() + std::exchange(movesToAdd, 0));
}

void GameMoves::OnAddMoves(AddMoves &event) { Add(event.Value, event.Context != AddMovesContext::PreGame); }

void GameMoves::DecrementMoves() {
    SetValue(GetValue() - 1);
    ConsumeMove();
}

void GameMoves::ConsumeMove() {
    SetUIValue(GetValue());
    // The flag is used up only when the count is exactly 5, so the effect comes once until Reset.
    if (GetValue() == BLINK_AT_VALUE && std::exchange(canTriggerLastFiveMovesEffect, false))
        Services::Event()->Dispatch<LastFiveMovesTriggered>();
    MatchGame::LevelMoveConsume consumed;
    consumed.value = GetValue();
    Services::Event()->Dispatch(consumed);
}

void GameMoves::Reset() {
    getCurrentMoves = {};
    setCurrentMoves = {};
    movesToAdd = 0;
    canTriggerLastFiveMovesEffect = true;
    TweenedValueModel::Reset();
}

}
