/*
 * Keeps one pool of commands per type, plus the memory for the copies that they show. Get hands
 * out the next unused command or adds one, and Release rewinds the pools without destroying the
 * commands.
 */
#include "MatchGame/Commands/CommandStore.h"

#include "MatchGame/Board/BreakContext.h"

#include <atomic>

namespace MatchGame {

CommandStore::CommandStore(const SimulatorStateLogger &logger) : logger(logger) {}
CommandStore::~CommandStore() = default;

size_t CommandStore::NextTypeNumber() {
    // The counter is shared by all stores, so a type has the same number in each of them.
    static std::atomic<size_t> next = 0;
    return next++;
}

CommandStore::Pool &CommandStore::PoolOf(size_t type) {
    // With 2 pools, type number 5 makes 6. Growing may move the pools, but not the commands, which
    // are held by pointer.
    if (pools.size() <= type)
        pools.resize(type + 1);
    return pools[type];
}

void CommandStore::Add(Pool &pool, std::unique_ptr<Command> command) {
    command->store = this;
    pool.commands.push_back(std::move(command));
}

void CommandStore::Release() {
    isInUse = false;
    batchManager.Clear();
    for (Pool &pool : pools)
        pool.used = 0;
    if (copies)
        copies->Reset();
}

BoardMemory &CommandStore::Copies() {
    if (!copies)
        copies = BoardMemory::Create();
    return *copies;
}

BlockModel *CommandStore::CopyOf(const BlockModel &block) { return &Copies().CopyBlock(block); }

BreakContext CommandStore::CopyOf(const BreakContext &context, const BlockModel *copyOfTarget) {
    BreakContext copy = context;
    // A copy that is passed in is looked up by its Id, so it must have been made by this store
    // since the last Release.
    if (context.target)
        copy.target = copyOfTarget ? Copies().Find(copyOfTarget->Id()) : CopyOf(*context.target);
    copy.KeepListsIn(Copies());
    return copy;
}

}
