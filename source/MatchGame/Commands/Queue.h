#pragma once

#include "MatchGame/Commands/CommandStore.h"

#include <span>

namespace MatchGame {

// How a command joins a queue: it is played after all commands before it, or together with the parallel commands next
// to it.
inline constexpr bool InSeries = false;
inline constexpr bool InParallel = true;

// Commands that are played one after another, or together. This is where the rules write what the player is to see:
//
//     queue.Enqueue<PlayAudio>(InParallel, soundIndex, delay);
//
// Rules always have a queue to write to, but not every queue keeps commands. In a look-ahead it only remembers whether
// anything was written, as some results depend on that. For callers that want no commands, it always seems empty.
class Queue final : public Command, public ICommandBatch {
public:
    enum class Order : int32_t { Series, Parallel };
    enum class Sink : uint8_t { Recording, Counting, None };

    explicit Queue(Sink sink = Sink::Recording) : sink(sink) {}

    // Empties the queue for its next use. `order` applies to its commands, `delay` (in milliseconds) to the queue as a
    // whole.
    Queue &Set(Order order, uint32_t delay);

    // Makes a command of class T, calls its Set with the arguments, and adds it. Returns null if the queue doesn't
    // record.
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
    // Adds a command that already exists, such as another queue.
    void Enqueue(Command &command, bool parallel);

    // Whether commands are kept. If not, work that is only needed for a command can be skipped.
    bool IsRecording() const { return sink == Sink::Recording; }
    // False if the caller wants no commands at all. Few rules need to check this.
    bool IsWanted() const { return sink != Sink::None; }
    // Whether no command is left. A nested queue counts as a command, even if it is empty itself.
    bool IsEmpty() const { return first == commands.size() && !hasCounted; }

    // Marks the queue as a batch that touches these cells (cube hash keys), and adds it to the simulator's batches.
    void MarkAsBatch(CommandBatchManager::BatchType type, std::initializer_list<int32_t> cells = {});
    void MarkAsBatch(CommandBatchManager::BatchType type, const BlockModel &block);

    // Returns the CommandStore that makes the queue's commands. Call this only if the queue is recording.
    using Command::Store;

    // Removes and returns the front command, for playing the queue; null when the queue is empty.
    Command *Dequeue();
    std::span<Command *const> Commands() const { return std::span(commands).subspan(first); }
    void ClearCommands();
    // Lets the next command that is added in parallel start a new group.
    void ClearParallel() { parallelQueue = nullptr; }

    Order order = Order::Series;
    // The group of batches that is played in place of the queue's commands; -1 for none.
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
