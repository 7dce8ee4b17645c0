/*
 * Implements the base classes that the other commands build on. The Set methods of SimpleBlock and
 * Commands::Block pass through DebuggableCommand::Set, which reaches the logger through the store,
 * so such a command must come from CommandStore::Get before Set is called.
 */
#include "MatchGame/Commands/CommandStore.h"

#include "Foundation/Types.h"

namespace MatchGame {

namespace {

std::string NameOfCommand(const Command &command) { return std::string(Type::OfObject(command).Name()); }

}

std::string Command::ToString() const { return NameOfCommand(*this); }

// Null stays null, so callers can pass an optional block without a test.
BlockModel *Command::CopyOf(const BlockModel *block) const { return block ? store->CopyOf(*block) : nullptr; }

DebuggableCommand::~DebuggableCommand() = default;

DebuggableCommand &DebuggableCommand::Set(uint32_t milliseconds) {
    delay = milliseconds;
    Store().Logger().GetSnapshot(snapshot, NameOfCommand(*this));
    return *this;
}

SimpleBlock &SimpleBlock::Set(const BlockModel &block, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    // These are plain values, so they still describe the block as it was when it later changes or
    // disappears.
    name = block.name;
    key = block.key;
    cubeKey = block.cubeKey;
    gridSize = block.GridSize();
    hasColor = block.HasColor();
    variantIndex = block.VariantIndex();
    return *this;
}

Commands::Block &Commands::Block::Set(const BlockModel &model, uint32_t milliseconds) {
    DebuggableCommand::Set(milliseconds);
    block = CopyOf(&model);
    return *this;
}

IndexCommand &IndexCommand::Set(int32_t newIndex, uint32_t milliseconds) {
    index = newIndex;
    // IndexCommand derives directly from Command, so it sets the delay itself and takes no
    // snapshot.
    delay = milliseconds;
    return *this;
}

}
