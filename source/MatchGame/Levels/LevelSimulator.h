#pragma once

#include "MatchGame/Levels/LevelDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include <functional>
#include <map>
#include <typeindex>

namespace MatchGame {

// Plays a level without showing it, and goes on to the next board when the goals are met. A move is made like this:
//
//     level.CurrentBoard()->simulator->InjectInput<SwapInput>("Test", move);
//     level.SetCurrentMoveCount(level.GetCurrentMoveCount() - 1);
//     level.Resolve("Test");
//
// The caller counts the moves, and must notice when none are left.
class LevelSimulator : public Target {
public:
    // What a win scores for every move that is left.
    static constexpr int32_t ScorePerMove = 300;

    LevelSimulator(const AbstractLevelDefinition &level, const BoardInit &init);
    ~LevelSimulator() override;

    // Resolves a whole turn, tells onComplete whether it changed anything, and then passes the commands to their
    // handlers. A level without boards throws an InvalidOperationError.
    void Resolve(std::string_view context, const std::function<void(bool)> &onComplete = {},
                 Queue *commandQueue = nullptr);

    const std::vector<BoardSimulatorComponent> &Boards() const { return boards; }
    // Null before a board was selected.
    BoardSimulatorComponent *CurrentBoard() { return BoardAt(currentIndex); }
    BoardSimulatorComponent *PriorBoard() { return BoardAt(priorIndex); }
    int32_t BoardIndex() const { return currentIndex; }
    bool Contiguous() const { return settings.contiguous; }
    // Goes on to the board with this index, and adds the previous board's extra moves to the remaining ones. An index
    // without a board changes nothing.
    bool SelectBoard(int32_t index);

    int32_t GetCurrentMoveCount() const { return movesGoal.Count(); }
    void SetCurrentMoveCount(int32_t value) { movesGoal.SetCount(value); }
    // The score of all boards.
    int32_t GetCurrentScore() const { return scoreGoal.Count(); }

    // There is nothing to see, so a preview is over at once.
    void Preview(const std::function<void()> &onComplete = {});
    bool PreviewCompleted() const { return previewCompleted; }

    // Adds a handler for every command whose class is exactly `T`.
    template <typename T>
    Connection SubscribeToCommand(std::function<void(T &)> handler) {
        return handlers[typeid(T)].Add(
            [handler = std::move(handler)](Command &command) { handler(static_cast<T &>(command)); });
    }
    template <typename T>
    void UnsubscribeFromCommand(Connection subscription) {
        handlers[typeid(T)].Remove(subscription);
    }
    void ExecuteCommand(Command &command);

    Signal<LevelSimulator> onPreviewComplete;
    Signal<LevelSimulator, bool> onResolve;
    Signal<LevelSimulator> onAdvanceNextBoard;
    Signal<LevelSimulator> onCompletedAllGoals;

    // Gives the configured property values to a board.
    static void ApplyPropertyOverrides(Simulator &simulator);

private:
    BoardSimulatorComponent *BoardAt(int32_t index) { return index >= 0 ? &boards[index] : nullptr; }
    void CreateSingleBoard(const AbstractLevelDefinition &level, const BoardInit &init);
    void CreateBoards(const LevelDefinition &level, const BoardInit &init);
    bool HasMetGoals();
    void OnBoardScore(int32_t points, Queue &queue);
    void OnBoardBreakBlock(BreakContext &context, uint32_t delay, Queue &queue);
    void CompleteAllGoals();

    std::vector<BoardSimulatorComponent> boards;
    int32_t currentIndex = -1;
    int32_t priorIndex = -1;
    LevelSettings settings;
    bool previewCompleted = false;
    IntGoal movesGoal;
    IntGoal scoreGoal;
    std::map<std::type_index, Signal<LevelSimulator, Command &>> handlers;
};

}
