/*
 * Collects commands for playback and groups neighboring parallel ones. Enqueue appends at the back
 * and Dequeue advances an index at the front, so `first` separates played commands from waiting
 * ones. A queue that doesn't record never touches its store or the batch manager.
 */
#include "MatchGame/Commands/Queue.h"

namespace MatchGame {

Queue &Queue::Set(Order newOrder, uint32_t milliseconds) {
    order = newOrder;
    delay = milliseconds;
    ClearCommands();
    ClearParallel();
    ClearBatch();
    commandBatchGroup = -1;
    return *this;
}

void Queue::Enqueue(Command &command, bool parallel) {
    if (sink != Sink::Recording) {
        hasCounted |= sink == Sink::Counting;
        return;
    }
    if (!parallel) {
        // A command in series closes the open group, so later parallel commands start a new one. A
        // in series, B and C in parallel, then D in series gives A, group(B, C), D.
        if (&command != parallelQueue)
            ClearParallel();
        commands.push_back(&command);
        return;
    }
    if (!parallelQueue) {
        // Parallel commands in a row are put into a queue of their own. If the first of them is a parallel queue
        // itself, it takes in the others.
        auto *queue = dynamic_cast<Queue *>(&command);
        const bool isGroup = queue && queue->order == Order::Parallel;
        parallelQueue = isGroup ? queue : &Store().Get<Queue>().Set(Order::Parallel, 0);
        commands.push_back(parallelQueue);
        if (isGroup)
            return;
    }
    // Keeps a group from being added to itself.
    if (&command != parallelQueue)
        parallelQueue->Enqueue(command, InSeries);
}

void Queue::MarkAsBatch(CommandBatchManager::BatchType type, std::initializer_list<int32_t> cells) {
    if (!IsRecording())
        return;
    commandBatch = true;
    batchType = type;
    dependencyKeys.insert(dependencyKeys.end(), cells);
    // Comes last, so that the manager receives the queue with its type and dependencies filled in.
    Store().batchManager.Add(*this);
}

void Queue::MarkAsBatch(CommandBatchManager::BatchType type, const BlockModel &block) {
    if (!IsRecording())
        return;
    CommandBatchManager::AddDependencyTo(*this, block);
    MarkAsBatch(type);
}

Command *Queue::Dequeue() {
    if (first == commands.size())
        return nullptr;
    Command *command = commands[first++];
    // Once the last command is taken, the list is emptied and `first` returns to 0; until then,
    // taken commands stay in the vector.
    if (first == commands.size())
        ClearCommands();
    return command;
}

void Queue::ClearCommands() {
    commands.clear();
    first = 0;
    hasCounted = false;
}

std::string Queue::GetItemInfo() const {
    // The count covers waiting commands only. The hash is of an address, so it tells queue objects
    // apart, not their contents.
    return std::string("Queue: ") + (order == Order::Series ? "Series" : "Parallel") +
           ", Count:" + std::to_string(Commands().size()) +
           " Hash:" + std::to_string(std::hash<const void *>()(&commands));
}

std::string Queue::ToString(int indent) const {
    const std::string prefix(indent, '\t');
    std::string text = GetItemInfo() + "\n";
    for (const Command *command : Commands()) {
        const auto *queue = dynamic_cast<const Queue *>(command);
        text += prefix + (queue ? queue->ToString(indent + 1) : command->ToString() + "\n");
    }
    return text;
}

}
