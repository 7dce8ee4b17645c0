#pragma once

#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

namespace MatchGame {

// Plays along with the player of a game without a screen, such as a pet.
class IGameCompanion {
public:
    enum class Outcome { None, Fired, Active };

    virtual ~IGameCompanion() = default;
    // The game has come to this board.
    virtual void Enter(Simulator &board) = 0;
    // Before a move, with the name of what was used. Whatever that does is over when this returns.
    virtual Outcome TryUse(std::string &name) = 0;
    // A move is over, and perhaps the game.
    virtual void OnMoveComplete(bool isWon) = 0;
    // Of all that may be used.
    virtual std::vector<std::string> Names() const { return {}; }
};
// One for each game, on its thread.
using GameCompanions = std::function<std::unique_ptr<IGameCompanion>()>;

// Hears how a game goes, to take it down.
class GameListener {
public:
    struct Turn {
        // The board on which it began.
        int32_t board;
        // None where there was nothing to do; then the game is lost.
        std::optional<MatchMaker::Move> move;
        bool hasChangedBoard;
    };

    virtual ~GameListener() = default;
    // Before anything happens there.
    virtual void OnEnter(Simulator &) {}
    // The player or a companion is about to act.
    virtual void OnTurnBegin() {}
    virtual void OnPower(const std::string &) {}
    virtual void OnMove(const Turn &) {}
    virtual void OnExtraMoves() {}
    // Once, after the level's own. There may be extra moves by now.
    virtual void OnMovesUsedUp() {}
};

// Everything that a game without a screen needs. It's gathered on the main thread; then the game can be played on any.
struct BlindGameInit {
    const AbstractLevelDefinition *level = nullptr;
    // None for the current ones.
    const BoardServices *services = nullptr;
    int32_t seed = 0;
    std::string gameMode;
    TuningDataList tuningData;
    BlockRemapGroup blockRemapping;

    // Before the first move.
    std::function<void(Simulator &board)> addPreGameBoosters;
    GameCompanions companions;
    bool autoFirePowers = true;

    // It is lost when it lasts longer, and before that when the moves are used up, unless it goes on until it is won.
    int32_t maxMoves = std::numeric_limits<int32_t>::max();
    bool isUntilWon = false;
    // Granted once, when the level's own are used up.
    int32_t extraMoves = 0;
    // What the moves bring that are left at a win, by their number. Without it that's what the game gives for them.
    std::vector<int32_t> movesLeftScores;
};

// One game by the rules alone:
//
//     BlindGame game(init, player);
//     game.Start();
//     while (!game.IsOver())
//         game.MakeTurn();
//     game.Celebrate();
class BlindGame final : public Target {
public:
    enum class State { Playing, Won, Lost, Stopped, Failed };
    using MayGoOn = std::function<bool()>;

    // A power that is still active after so many tries will never end.
    static constexpr int32_t MAX_POWERS_IN_A_ROW = 100;
    // Of a turn that shuffles the board when more moves were granted.
    static constexpr std::string_view INCREMENT_MOVES_MADE_CONTEXT = "LevelPlayer.IncrementMovesMade()";
    static std::string TellOfEndless(const std::string &power) { return "The power " + power + " does not end"; }

    // All of these must outlast it. The definitions are ready once PrepareDefinitions was called on the main thread,
    // for this level and configuration.
    BlindGame(const BlindGameInit &init, IGamePlayer &player, GameListener *listener = nullptr);
    ~BlindGame() override;
    static std::unique_ptr<LevelSimulator> PrepareDefinitions(const BlindGameInit &init);

    void Start();
    // A move, or a power that is used before it.
    void MakeTurn();
    // All turns, for as long as it may go on, which is asked before each.
    void PlayOn(const MayGoOn &mayGoOn);
    // Whatever was reached.
    void End(State result) { state = result; }
    // The end of a won level: the moves that are left become specials, which go off with all the others.
    void Celebrate();

    State GetState() const { return state; }
    bool IsOver() const { return state != State::Playing; }
    // Why it has failed.
    const std::string &Error() const { return error; }
    int32_t MovesMade() const { return movesMade; }
    Simulator &Board() { return *level.CurrentBoard()->simulator; }
    LevelSimulator &Level() { return level; }
    // None where nobody plays along, or before the start.
    const IGameCompanion *Companion() const { return companion.get(); }

private:
    void EnterBoard();
    // Whether it was its turn.
    bool LetCompanionAct();
    void MakeMove();
    void GrantExtraMoves();
    bool HasMetGoals();

    const BlindGameInit &init;
    IGamePlayer &player;
    GameListener &listener;
    LevelSimulator level;
    std::unique_ptr<IGameCompanion> companion;
    State state = State::Playing;
    std::string error;
    int32_t enteredBoard = -1;
    int32_t movesMade = 0;
    bool areMovesUsedUp = false;
    int32_t powersInARow = 0;
};

}
