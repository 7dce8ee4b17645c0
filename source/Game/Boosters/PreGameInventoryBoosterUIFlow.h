#pragma once

#include "Game/Player/Boosters.h"

#include <deque>

namespace MatchGame {
class BoardController;
class MorphBlock;
}

namespace Norvex {
class AnimatorViewParameter;
}

namespace Tarrowby {

// Gives the player what was chosen for the level from the own stock: first the boosters that land on the board, then
// those that play an effect, such as further moves.
class PreGameInventoryBoosterUIFlow final : public Target {
public:
    // With the animation of blocks that appear.
    explicit PreGameInventoryBoosterUIFlow(const Ref<Norvex::AnimatorViewParameter> &boosterSpawnParameter)
        : boosterSpawnParameter(boosterSpawnParameter) {}

    void Begin(const Action &onComplete);

private:
    struct Use {
        TrackableBooster booster;
        int32_t count;
    };

    void ProcessBoosters();
    void Add(IBooster &booster, int32_t count, int32_t price, bool timed);
    void Apply();
    void AddToBoard(Use use);
    void OnBoosterAdded();
    // The block changes when its booster has flown there.
    void ShowBoardBoosterEffect(MatchGame::MorphBlock &command, MatchGame::BoardController &board,
                                const Action &onComplete);
    void PlayCanvasEffects();
    void OnFinished();

    const Ref<Norvex::AnimatorViewParameter> boosterSpawnParameter;
    std::vector<Use> boosterContainer;
    std::deque<Use> canvasEffectsToPlay;
    // Still on their way to the board.
    int32_t numBoosters = 0;
    Action onFlowComplete;
};

}
