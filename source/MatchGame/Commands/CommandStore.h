#pragma once

#include "MatchGame/Commands/CommandBatchManager.h"

namespace MatchGame {

class BreakContext;
class Queue;

// Provides the commands of a turn. When the turn has been played, all of them are taken back at once and reused.
class CommandStore {
public:
    explicit CommandStore(const SimulatorStateLogger &logger);
    ~CommandStore();

    template <typename T>
    T &Get() {
        isInUse = true;
        Pool &pool = PoolOf(TypeNumber<T>());
        if (pool.used == pool.commands.size())
            Add(pool, std::make_unique<T>());
        return static_cast<T &>(*pool.commands[pool.used++]);
    }
    // Frees all commands for reuse when they have been played. Don't use them or their batches afterwards.
    void Release();
    bool IsInUse() const { return isInUse; }

    BlockModel *CopyOf(const BlockModel &block);
    // Copies the context with its lists and its target. If the target has been copied already, pass the copy.
    BreakContext CopyOf(const BreakContext &context, const BlockModel *copyOfTarget = nullptr);
    const SimulatorStateLogger &Logger() const { return logger; }

    CommandBatchManager batchManager;

private:
    struct Pool {
        std::vector<std::unique_ptr<Command>> commands;
        size_t used = 0;
    };

    template <typename T>
    static size_t TypeNumber() {
        static const size_t number = NextTypeNumber();
        return number;
    }
    static size_t NextTypeNumber();
    Pool &PoolOf(size_t type);
    void Add(Pool &pool, std::unique_ptr<Command> command);
    BoardMemory &Copies();

    const SimulatorStateLogger &logger;
    bool isInUse = false;
    std::vector<Pool> pools;
    // The memory for copies of blocks and lists; null until the first copy is made.
    BoardMemory::Owner copies;
};

}
