#pragma once

#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Levels/SimplePlayer.h"
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

namespace MatchGame {

// Uses powers, such as those of pets, in a game that is played without a screen.
class IGameCompanion {
public:
    enum class Outcome { None, Fired, Active };

    virtual ~IGameCompanion() = default;
    // Called when the game has come to a board.
    virtual void Enter(Simulator &board) = 0;
    // Called before a move. May use a power, whose name it returns in `name`. All that the power does is over when this
    // returns.
    virtual Outcome TryUse(std::string &name) = 0;
    // Called after a move, which may have ended the game.
    virtual void OnMoveComplete(bool isWon) = 0;
    // The names of all powers that may be used.
    virtual std::vector<std::string> Names() const { return {}; }
};
// Creates the companion of each game, on its thread.
using GameCompanions = std::function<std::unique_ptr<IGameCompanion>()>;

// Listens to how a game goes, to record it.
class GameListener {
public:
    struct Turn {
        // The index of the board on which the turn began.
        int32_t board;
        // Empty if there was no possible move; then the game is lost.
        std::optional<MatchMaker::Move> move;
        bool hasChangedBoard;
    };

    virtual ~GameListener() = default;
    // Called before anything happens on the board.
    virtual void OnEnter(Simulator &) {}
    // Called before the player or a companion acts.
    virtual void OnTurnBegin() {}
    virtual void OnPower(const std::string &) {}
    virtual void OnMove(const Turn &) {}
    virtual void OnExtraMoves() {}
    // Called once, when the level's own moves are used up. There may be extra moves by then.
    virtual void OnMovesUsedUp() {}
};

// Everything that a game without a screen needs. It's gathered on the main thread; then the game can be played on any.
struct BlindGameInit {
    const AbstractLevelDefinition *level = nullptr;
    // If null, the current services are used.
    const BoardServices *services = nullptr;
    int32_t seed = 0;
    std::string gameMode;
    TuningDataList tuningData;
    BlockRemapGroup blockRemapping;

    // Called before the first move.
    std::function<void(Simulator &board)> addPreGameBoosters;
    GameCompanions companions;
    bool autoFirePowers = true;

    // The game is lost after more moves than this. It is also lost when the level's moves are used up, unless
    // isUntilWon is set.
    int32_t maxMoves = std::numeric_limits<int32_t>::max();
    bool isUntilWon = false;
    // Granted once, when the level's own moves are used up.
    int32_t extraMoves = 0;
    // The score that is added for N moves left after a win, at index N. If empty, each of these moves adds the game's
    // usual score.
    std::vector<int32_t> movesLeftScores;
};

// Plays one game by the rules alone:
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

    // How many powers the companion may use without a move in between. With more, the game fails, since it would
    // otherwise go on for ever.
    static constexpr int32_t MAX_POWERS_IN_A_ROW = 100;
    // The name under which the log shows the shuffling of the board after extra moves were granted.
    static constexpr std::string_view INCREMENT_MOVES_MADE_CONTEXT = "LevelPlayer.IncrementMovesMade()";
    static std::string TellOfEndless(const std::string &power) { return "The power " + power + " does not end"; }

    // The arguments must outlast the game. Call PrepareDefinitions before, on the main thread, for the same level and
    // configuration.
    BlindGame(const BlindGameInit &init, IGamePlayer &player, GameListener *listener = nullptr);
    ~BlindGame() override;
    static std::unique_ptr<LevelSimulator> PrepareDefinitions(const BlindGameInit &init);

    void Start();
    // Lets the companion use a power, or makes a move if it uses none.
    void MakeTurn();
    // Makes turns until the game is over, or until mayGoOn returns false, which is asked before each.
    void PlayOn(const MayGoOn &mayGoOn);
    // Ends the game, whatever was reached.
    void End(State result) { state = result; }
    // Plays the end of a won level: the moves that are left become specials, which go off with all the others.
    void Celebrate();

    State GetState() const { return state; }
    bool IsOver() const { return state != State::Playing; }
    // Why the game has failed.
    const std::string &Error() const { return error; }
    int32_t MovesMade() const { return movesMade; }
    Simulator &Board() { return *level.CurrentBoard()->simulator; }
    LevelSimulator &Level() { return level; }
    // Null if the game has no companion, and before the start.
    const IGameCompanion *Companion() const { return companion.get(); }

private:
    void EnterBoard();
    // Lets the companion use a power, and returns whether it did.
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
