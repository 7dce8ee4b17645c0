#pragma once

#include "MatchGame/Commands/CommandStore.h"

#include <span>

namespace MatchGame {

// How a command joins a queue: behind all that was written before, or together with its neighbours that are added
// like this.
inline constexpr bool InSeries = false;
inline constexpr bool InParallel = true;

// Commands that are played one after another, or together. This is where the rules write what the player is to see:
//
//     queue.Enqueue<PlayAudio>(InParallel, soundIndex, delay);
//
// A queue is always there to write to, but it may only count, as in look-ahead: then no command is made, and all that
// is known afterwards is whether anything was written. Some results depend on that. Or the caller wants nothing at
// all; then the queue stays empty.
class Queue final : public Command, public ICommandBatch {
public:
    enum class Order : int32_t { Series, Parallel };
    enum class Sink : uint8_t { Recording, Counting, None };

    explicit Queue(Sink sink = Sink::Recording) : sink(sink) {}

    // Fresh for use.
    Queue &Set(Order order, uint32_t delay);

    // Makes a command of the class with its Set, and adds it. None comes back from a queue that doesn't record.
    template <typename T, typename... Arguments>
    T *Enqueue(bool parallel, Arguments &&...arguments) {
        if (sink != Sink::Recording) {
            hasCounted |= sink == Sink::Counting;
            return nullptr;
        }
        T &command = Store().template Get<T>();
        command.Set(std::forward<Arguments>(arguments)...);
        Enqueue(command, parallel);
        return &command;
    }
    // Adds another queue, or a command that was made before.
    void Enqueue(Command &command, bool parallel);

    // Whether commands are kept. Ask this only before work that serves nothing but a command.
    bool IsRecording() const { return sink == Sink::Recording; }
    // False for a caller that wants no commands at all. Few rules care.
    bool IsWanted() const { return sink != Sink::None; }
    // An empty queue that was added counts as a command too.
    bool IsEmpty() const { return first == commands.size() && !hasCounted; }

    // Marks the queue as a batch that touches these cells (cube hash keys), and registers it with the simulator's
    // batches.
    void MarkAsBatch(CommandBatchManager::BatchType type, std::initializer_list<int32_t> cells = {});
    void MarkAsBatch(CommandBatchManager::BatchType type, const BlockModel &block);

    // Where its commands come from. Only recording queues have one.
    using Command::Store;

    // For players of the queue: the front command, removed; none when there is none left.
    Command *Dequeue();
    std::span<Command *const> Commands() const { return std::span(commands).subspan(first); }
    void ClearCommands();
    // The next command that is added in parallel starts a new group.
    void ClearParallel() { parallelQueue = nullptr; }

    Order order = Order::Series;
    // The group whose batches are played in place of the members; -1 for none.
    int32_t commandBatchGroup = -1;

    std::string GetItemInfo() const;
    std::string ToString() const override { return ToString(1); }
    std::string ToString(int indent) const;

private:
    Sink sink;
    bool hasCounted = false;
    size_t first = 0;
    std::vector<Command *> commands;
    Queue *parallelQueue = nullptr;
};

}
