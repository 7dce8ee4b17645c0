/*
 * Plays commands through the handler registered for their type, and queues by playing their
 * members in series, in parallel or as a group of batches. Each kind of queue has a routine that
 * gives every member a Completion, waits for them and then calls its own onComplete, so the end of
 * a nested queue is passed up to the outer one. Mode::InBatch is handed down from PlayGroup to
 * everything inside a batch.
 */
#include "MatchGame/Presentation/Executor.h"

#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/CommandBatches.h"
#include "MatchGame/Presentation/Completion.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

#include <deque>

namespace MatchGame {

void HandlerDefinition::Describe(TypeDescription<HandlerDefinition> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(HandlerDefinition, "MatchGame.HandlerDefinition")

namespace {

// Calls the functions that rules have put between the commands.
class ExecuteActionHandler final : public Handler<ExecuteAction> {
protected:
    void Handle(ExecuteAction &command, BoardController &, const Action &onComplete) override {
        // A copy: the action may end the level, and destroy the command with it.
        const Action action = command.action;
        action();
        onComplete();
    }
};

}

Executor::Executor(BoardController &board, const BoardDefinition &definition) : board(board) {
    for (const Ref<HandlerDefinition> &handlerDefinition : definition.commandHandlerDefinitions) {
        if (!handlerDefinition)
            continue;
        std::unique_ptr<IHandler> handler = handlerDefinition->CreateHandler();
        const std::type_info &type = handler->CommandType();
        // The type_info outlives the handler, so it can still name the type after the handler has
        // been moved.
        if (!handlers.emplace(type, std::move(handler)).second)
            throw DuplicateKeyError("Two handlers for " + std::string(Type::Of(type).Name()));
    }
    // Comes after the loop and doesn't replace anything: a definition that handles ExecuteAction
    // takes precedence over this one.
    handlers.try_emplace(typeid(ExecuteAction), std::make_unique<ExecuteActionHandler>());
}

Executor::~Executor() {
    EndLife();
    StopAllRoutines();
}

void Executor::Resolve(Command &command, const Action &onComplete) { Play(command, Mode::Plain, onComplete); }
void Executor::Resolve(Queue &queue, const Action &onComplete) { PlayQueue(queue, Mode::Plain, onComplete); }

void Executor::ResolveAtOnce(const Queue &queue, const Action &onComplete) {
    StartRoutine(PlayAtOnce(queue, onComplete));
}

void Executor::Play(Command &command, Mode mode, const Action &onComplete) {
    // Queues have no handler, and onResolve isn't raised for them, only for the commands inside.
    if (auto *queue = dynamic_cast<Queue *>(&command))
        return PlayQueue(*queue, mode, onComplete);
    const LifeMark life(*this);
    const auto handler = handlers.find(typeid(command));
    if (handler == handlers.end()) {
        // A command that nobody handles completes at once, or the queue around it would wait for
        // ever.
        onComplete();
    } else {
        // The outer value is put back afterwards, because a handler may play further commands
        // before it returns.
        const auto *outer = std::exchange(currentDebuggableCommand, dynamic_cast<const DebuggableCommand *>(&command));
        Guarded([&] { handler->second->Play(command, board, onComplete); });
        currentDebuggableCommand = outer;
    }
    // Raised when the handler has returned, which can be long before the command calls onComplete.
    if (life.IsAlive())
        onResolve.Raise(command);
}

void Executor::PlayQueue(Queue &queue, Mode mode, const Action &onComplete) {
    // A group is opened only in plain mode. Its batches come back here with Mode::InBatch and must
    // play their own members instead of opening the group again.
    if (mode == Mode::Plain && queue.commandBatchGroup >= 0)
        StartRoutine(PlayGroup(queue, onComplete));
    else if (queue.order == Queue::Order::Series)
        StartRoutine(PlayInSeries(queue, mode, onComplete));
    else
        StartRoutine(PlayInParallel(queue, mode, onComplete));
}

void Executor::PlayMember(Command &command, Mode mode, const Action &onComplete) {
    const auto *batch = mode == Mode::InBatch ? dynamic_cast<const ICommandBatch *>(&command) : nullptr;
    // PlayGroup starts the batches of a group itself. One that is met inside another batch is
    // passed over, as it would otherwise be played twice.
    if (batch && batch->commandBatch)
        onComplete();
    else
        Play(command, mode, onComplete);
}

Routine Executor::PlayInSeries(Queue &queue, Mode mode, Action onComplete) {
    // The queue is asked anew after each command, so commands added to it in the meantime are
    // played as well.
    while (Command *command = queue.Dequeue()) {
        // A new one for each command, since it ends only once. A handler that drops its callback
        // uncalled ends it too, and the queue goes on.
        Completion played;
        PlayMember(*command, mode, played.Callback());
        co_await played;
    }
    onComplete();
}

Routine Executor::PlayInParallel(Queue &queue, Mode mode, Action onComplete) {
    // A deque, because the callbacks and waits keep the addresses of its elements. A vector would
    // have to move them as it grows, which Completion doesn't allow.
    std::deque<Completion> members;
    while (Command *command = queue.Dequeue()) {
        Completion &played = members.emplace_back();
        // Delays count only here: series and PlayAtOnce don't look at them.
        if (command->delay > 0)
            StartRoutine(PlayLater(*command, mode, played.Callback()));
        else
            PlayMember(*command, mode, played.Callback());
    }
    // All members are under way by now, so waiting for them one by one takes only as long as the
    // slowest.
    for (const Completion &played : members)
        co_await played;
    onComplete();
}

Routine Executor::PlayLater(Command &command, Mode mode, Action onComplete) {
    // The delay is in milliseconds: 250 waits for a quarter of a second.
    co_await WaitForSeconds(command.delay / 1000.0f);
    PlayMember(command, mode, onComplete);
}

Routine Executor::PlayAtOnce(const Queue &queue, Action onComplete) {
    std::deque<Completion> members;
    // Goes through a copy, as a command may change the queue while it plays. The commands aren't
    // dequeued.
    for (Command *command : std::vector(queue.Commands().begin(), queue.Commands().end())) {
        Completion &played = members.emplace_back();
        // Play would send a nested queue to PlayQueue, which heeds its order, delays and batch
        // group. This call ignores them at every depth.
        if (const auto *nested = dynamic_cast<const Queue *>(command))
            ResolveAtOnce(*nested, played.Callback());
        else
            Play(*command, Mode::Plain, played.Callback());
    }
    for (const Completion &played : members)
        co_await played;
    onComplete();
}

Routine Executor::PlayGroup(Queue &queue, Action onComplete) {
    const std::vector<Command *> batches = queue.Store().batchManager.GetOrderedCommandBatches(queue.commandBatchGroup);
    const std::vector<std::vector<size_t>> dependencies = FindBatchDependencies(batches);
    // Has its full size from the start, so the addresses given to PlayBatch stay valid. This
    // routine keeps it until the last batch is over.
    std::deque<Completion> members(batches.size());
    for (size_t i = 0; i < batches.size(); i++) {
        std::vector<const Completion *> before;
        for (size_t dependency : dependencies[i])
            before.push_back(&members[dependency]);
        StartRoutine(PlayBatch(*batches[i], std::move(before), members[i].Callback()));
    }
    for (const Completion &played : members)
        co_await played;
    onComplete();
}

Routine Executor::PlayBatch(Command &batch, std::vector<const Completion *> before, Action onComplete) {
    // Dependencies that are already over don't hold the batch up, and one without any starts at
    // once.
    for (const Completion *played : before)
        co_await *played;
    Play(batch, Mode::InBatch, onComplete);
}

}
