/*
 * Chains steps through their callbacks: each step gets Next as its callback, and an empty queue
 * ends the chain. The scriptable variant refills the queue at each Begin, since running empties
 * it.
 */
#include "Game/Flow/Sequences.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BasicSequence::Begin(Action whenComplete) {
    complete = std::move(whenComplete);
    Next();
}

void BasicSequence::Next() {
    if (currentQueue.empty())
        return Exit();
    currentItem = currentQueue.front();
    // Removed before it begins, as a step may complete within Begin and so call Next again at
    // once.
    currentQueue.pop_front();
    currentItem->Begin(Action(&life, [this] { Next(); }));
}

void BasicSequence::Exit() {
    currentItem = nullptr;
    // Calls a copy, as the callback may begin this sequence again, which replaces the original.
    const Action whenComplete = complete;
    whenComplete();
}

void ScriptableComponentSequence::Begin(Action whenComplete) {
    // Calls the base's Add, as this class's own would append to addedComponents during the loop
    // over it.
    const auto enqueue = [this](Object *component) {
        if (auto *step = dynamic_cast<ISequence *>(component))
            BasicSequence::Add(*step);
    };
    for (const Owned<DataAsset> &component : Components())
        enqueue(component.get());
    for (const Ref<Object> &component : addedComponents)
        enqueue(component.Get());
    BasicSequence::Begin(std::move(whenComplete));
}

void ScriptableComponentSequence::Add(ISequence &item) {
    if (auto *object = dynamic_cast<Object *>(&item))
        addedComponents.emplace_back(object);
}

void ScriptableComponentSequence::Describe(TypeDescription<ScriptableComponentSequence> type) {
    type.Base<AssetComponentHolder>();
}
DESCRIBED_TYPE(ScriptableComponentSequence, "Tarrowby.ScriptableComponentSequence")

}
