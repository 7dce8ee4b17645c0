#pragma once

#include "MatchGame/Commands/CommandBatchManager.h"

namespace MatchGame {

class BreakContext;
class Queue;

// Lends a turn its commands. They are all taken back at once, when the turn has been played, and used again.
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
    // Whoever plays the commands calls this afterwards; none of them may be used from then on, nor their batches.
    void Release();
    bool IsInUse() const { return isInUse; }

    BlockModel *CopyOf(const BlockModel &block);
    // With its own lists and its own target, which may be a copy that was made before.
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
    // Where the copies of blocks and lists lie; made with the first one.
    BoardMemory::Owner copies;
};

}
