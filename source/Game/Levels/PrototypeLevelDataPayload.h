#pragma once

#include "Game/Levels/LevelDataPayload.h"
#include "SecondEngine/Games/BlockGoals.h"

namespace Tarrowby {

// The payload that the game uses. Levels of the second puzzle engine also have a board and goals for that.
class PrototypeLevelDataPayload final : public LevelDataPayload {
public:
    using LevelDataPayload::LevelDataPayload;
    static void Describe(TypeDescription<PrototypeLevelDataPayload> type);

    bool HasMatch3BoardState() const { return bool(match3BoardState); }
    // None unless the level is a prototype, and has a state of this class.
    template <typename T>
    T *GetMatch3BoardState() const {
        return dynamic_cast<T *>(match3BoardState.Get());
    }
    // What is no such state leaves the one that is held.
    template <typename T>
    void SetMatch3BoardState(T *state) {
        if (auto *newState = dynamic_cast<PuzzleGame::Match3BoardState *>(state))
            match3BoardState = newState;
    }
    // The usual board is played, with its own goals.
    void ForgetMatch3BoardState();

    // Those of the prototype, as the usual boards tell them, made anew each time. Goals without such a form are left
    // out.
    std::shared_ptr<const MatchGame::BlockGoalSet> GetBlockGoalSet() const override;
    void Reset() override;

private:
    Ref<PuzzleGame::Match3BoardState> match3BoardState;
};

}
