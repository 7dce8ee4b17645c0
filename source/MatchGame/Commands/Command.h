#pragma once

#include "MatchGame/Board/BlockModel.h"
#include "MatchGame/Simulator/SimulatorStateLogger.h"

#include "Foundation/Geometry.h"

#include <memory>
#include <string>
#include <vector>

namespace MatchGame {

class CommandStore;

// One visible consequence of a turn: the rules write it (see Queue::Enqueue), and a handler plays it later. It has its
// own copies of the blocks and breaks that it shows. CommandStore reuses commands, so each Set must fill every field of
// its class.
class Command {
public:
    virtual ~Command() = default;

    // In milliseconds. Only counts for the direct members of a parallel queue.
    uint32_t delay = 0;

    virtual std::string ToString() const;

protected:
    // Returns a copy that lasts as long as the command does.
    BlockModel *CopyOf(const BlockModel *block) const;

private:
    friend class CommandStore;
    CommandStore *store = nullptr;

protected:
    CommandStore &Store() const { return *store; }
};

// A command that remembers where it was written, for error reports while it is played.
class DebuggableCommand : public Command {
public:
    ~DebuggableCommand() override;

    DebuggableCommand &Set(uint32_t delay);
    std::string BuildReport() const { return snapshot.BuildReport(); }

private:
    SimulatorStateLogger snapshot;
};

// The base of commands about one block's view, with the block's state when they were written.
class SimpleBlock : public DebuggableCommand {
public:
    NameId name;
    int32_t key = 0;
    Vector3Int cubeKey;
    Vector2Int gridSize;
    bool hasColor = false;
    int32_t variantIndex = 0;

    SimpleBlock &Set(const BlockModel &block, uint32_t delay);
};

namespace Commands {
// The base of commands that need a copy of the whole block.
class Block : public DebuggableCommand {
public:
    const BlockModel *block = nullptr;

    Block &Set(const BlockModel &model, uint32_t delay);
};
}

class IndexCommand : public Command {
public:
    int32_t index = 0;

    IndexCommand &Set(int32_t index, uint32_t delay);
};

// Shows the new value of a number such as the level's moves or score. `bindingKey` tells which number.
template <typename T>
class ValueCommand : public Command {
public:
    Ref<DataAsset> bindingKey;
    T value{};

    ValueCommand &Set(uint32_t delay, const Ref<DataAsset> &bindingKey, T value) {
        this->delay = delay;
        this->bindingKey = bindingKey;
        this->value = std::move(value);
        return *this;
    }
};

}
