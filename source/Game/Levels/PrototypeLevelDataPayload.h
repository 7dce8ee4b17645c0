#pragma once

#include "Game/Levels/LevelDataPayload.h"
#include "SecondEngine/Games/BlockGoals.h"

namespace Tarrowby {

// The payload that the game uses. Levels of the second puzzle engine also have a board and goals for that engine.
class PrototypeLevelDataPayload final : public LevelDataPayload {
public:
    using LevelDataPayload::LevelDataPayload;
    static void Describe(TypeDescription<PrototypeLevelDataPayload> type);

    bool HasMatch3BoardState() const { return bool(match3BoardState); }
    // Null unless the level is a prototype, and has a state of this class.
    template <typename T>
    T *GetMatch3BoardState() const {
        return dynamic_cast<T *>(match3BoardState.Get());
    }
    // Does nothing for a state that isn't a PuzzleGame::Match3BoardState.
    template <typename T>
    void SetMatch3BoardState(T *state) {
        if (auto *newState = dynamic_cast<PuzzleGame::Match3BoardState *>(state))
            match3BoardState = newState;
    }
    // Drops the second engine's board, so that the level is played on the usual one, with its own goals.
    void ForgetMatch3BoardState();

    // The goals of the prototype in the form of the usual boards, made at each call. Goals without such a form are left
    // out.
    std::shared_ptr<const MatchGame::BlockGoalSet> GetBlockGoalSet() const override;
    void Reset() override;

private:
    Ref<PuzzleGame::Match3BoardState> match3BoardState;
};

}
