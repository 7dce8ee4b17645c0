#pragma once

#include "MatchGame/Commands/Queue.h"
#include "MatchGame/Presentation/Handlers/Handler.h"

#include "Hostside/Frames/Routine.h"

#include <typeindex>
#include <unordered_map>

namespace MatchGame {

class BoardDefinition;
class Completion;

// Plays the rules' commands on the views of one board. A command goes to the handler of its class; a queue plays its
// members one after another or together; the batches of a group play side by side as far as they touch different cells
// (see CommandBatches.h).
//
// A command is over when its handler has called back, or when nobody can any more, because the view is gone or the
// handler has failed. So every turn ends. Calling back twice does no harm.
class Executor final : public Target, private RoutineOwner {
public:
    // Two handlers for one class of commands throw a DuplicateKeyError.
    Executor(BoardController &board, const BoardDefinition &definition);
    // Stops whatever is being played.
    ~Executor() override;

    void Resolve(Command &command, const Action &onComplete = {});
    // Plays the queue, and takes each command out of it. Commands may still be added meanwhile.
    void Resolve(Queue &queue, const Action &onComplete = {});
    // Plays all commands of the queue at once and in their order, without delays. The queue keeps its commands.
    void ResolveAtOnce(const Queue &queue, const Action &onComplete = {});

    // Raised for every command when it has been handed to its handler.
    Signal<Executor, Command &> onResolve;

    // Calls back for commands of exactly this class, before they are shown.
    template <typename T>
    Connection Subscribe(Delegate<void(T &)> listener) {
        return HandlerOf<T>().onHandle.Add(std::move(listener));
    }
    template <typename T>
    void Unsubscribe(const Delegate<void(T &)> &listener) {
        HandlerOf<T>().onHandle.Remove(listener);
    }
    template <typename T>
    void Unsubscribe(Connection listener) {
        HandlerOf<T>().onHandle.Remove(listener);
    }
    // Null removes the pre-processor.
    template <typename T>
    void SetPreProcessor(typename Handler<T>::PreProcessor preProcessor) {
        HandlerOf<T>().preProcessor = std::move(preProcessor);
    }
    // Returns the board's handler of class H; null if the board has none.
    template <typename H>
    H *GetHandler() const {
        for (const auto &[type, handler] : handlers) {
            if (H *found = dynamic_cast<H *>(handler.get()))
                return found;
        }
        return nullptr;
    }

    // The command whose handler is running, for error reports.
    static const DebuggableCommand *CurrentDebuggableCommand() { return currentDebuggableCommand; }

private:
    // How a queue is played. InBatch skips members that are batches themselves, since those are played separately.
    enum class Mode { Plain, InBatch };

    template <typename T>
    Handler<T> &HandlerOf() {
        std::unique_ptr<IHandler> &handler = handlers[typeid(T)];
        if (!handler)
            handler = std::make_unique<DefaultHandler<T>>();
        return static_cast<Handler<T> &>(*handler);
    }

    void Play(Command &command, Mode mode, const Action &onComplete);
    void PlayQueue(Queue &queue, Mode mode, const Action &onComplete);
    void PlayMember(Command &command, Mode mode, const Action &onComplete);
    Routine PlayInSeries(Queue &queue, Mode mode, Action onComplete);
    Routine PlayInParallel(Queue &queue, Mode mode, Action onComplete);
    Routine PlayLater(Command &command, Mode mode, Action onComplete);
    Routine PlayAtOnce(const Queue &queue, Action onComplete);
    Routine PlayGroup(Queue &queue, Action onComplete);
    Routine PlayBatch(Command &batch, std::vector<const Completion *> before, Action onComplete);

    BoardController &board;
    std::unordered_map<std::type_index, std::unique_ptr<IHandler>> handlers;

    static inline const DebuggableCommand *currentDebuggableCommand = nullptr;
};

}
