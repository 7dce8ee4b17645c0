#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"
#include "Hostside/Frames/Routine.h"

#include <map>
#include <memory>
#include <vector>

namespace Hostside {
class Transform;
}

namespace MatchGame {
class BoardController;
class ILevelManager;
class MorphBlock;
}

namespace PuzzleGame::Reference {
class BoardController;
}

namespace Norvex {
class SoundDefinition;
class Tween;
class Tweener;
class View;
}

namespace Tarrowby {

class GameMoves;

// Spends the moves that are left after a win: each flies from the moves counter to a piece, which becomes a special,
// and at last all these specials go off. The rules choose the pieces; this class holds each change back until its token
// has landed.
class PostWinBoardMechanics final : public DataAsset {
public:
    // Called once, by the level manager.
    void Initialize(MatchGame::ILevelManager &levels);
    // Spends the moves that are left. The callback comes once: when the board has come to rest, or at once when the
    // player skips this.
    void Execute(const Action &onExecuteComplete);
    // Until the level ends, moves left after a win are spent on this board of the second engine.
    void SetNewEngineBoardController(PuzzleGame::Reference::BoardController *controller);

    static void Describe(TypeDescription<PostWinBoardMechanics> type);

private:
    // A token that is flying.
    struct ConsumerTweenData {
        Ref<Transform> targetTransform;
        std::shared_ptr<Norvex::Tween> tween;
    };

    MatchGame::BoardController &Board() const;
    void ConsumeRemainingMoves();
    void ConsumeOnUsualBoard(int32_t moves);
    // Starts a routine that End() stops.
    void Start(const Routine &routine);
    Routine TickMove(float delay);

    void PreProcessMorphBlockCommand(MatchGame::MorphBlock &command, MatchGame::BoardController &board,
                                     const Action &resumeCommand);
    void Resume(const Action &resumeCommand);
    Routine ResumeAfterLastTick(Action resumeCommand);

    // Lets a token for one move fly to the target. The callback comes when it has landed, or could not fly.
    void ConsumeMove(int32_t key, Transform *target, const Action &onConsumed);
    void Launch(Transform &target, const Action &onConsumed);
    void OnTokenStarted(const Ref<Norvex::View> &token);
    void OnTokenLanded(int32_t number, const Ref<Norvex::View> &token, const Action &onConsumed);
    void OnScreenOrientationChange();

    void OnFinalResolveEnd(bool) { End(); }
    void OnNewEngineConsumeRemainingMovesEnd() { Start(EndAtRest()); }
    Routine EndAtRest();
    // Ends the sequence for a player who doesn't wait, with the moves counter at 0.
    void Skip();
    // Ends what Execute has begun, unless it has ended already. What is still under way has no effect any more.
    void End();
    void OnLevelUnloaded();

    // The token that flies for each move, and its sounds.
    Ref<Norvex::View> consumerPrototype;
    Ref<Norvex::SoundDefinition> pieceFlySoundDefinition;
    Ref<Norvex::SoundDefinition> pieceLandSoundDefinition;
    // Seconds between two ticks of the counter.
    float interval = 0.15f;

    MatchGame::ILevelManager *levelManager = nullptr;
    GameMoves *gameMoves = nullptr;
    Ref<PuzzleGame::Reference::BoardController> newEngineBoardController;

    bool finalResolveEnd = true;
    Action onComplete;
    // activeConsumerCount is the number of moves that the counter still shows, commandCount that of the changes to the
    // board that are held back.
    int32_t activeConsumerCount = 0;
    int32_t commandCount = 0;
    // The callbacks that resume held commands. Kept until the level is left: if one is destroyed, its command counts as
    // played, and the board goes on.
    std::vector<Action> heldCommands;
    // The tokens that are flying, by their numbers. Tokens are numbered in the order of their launch.
    std::map<int32_t, ConsumerTweenData> tweens;
    int32_t launchedTokens = 0;
    std::vector<Routine> routines;
    Norvex::BusHandlers handlers;
};

}
