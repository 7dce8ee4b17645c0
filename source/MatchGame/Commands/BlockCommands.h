#pragma once

#include "MatchGame/Board/BreakContext.h"
#include "MatchGame/Commands/Command.h"

#include <array>
#include <optional>

// What happens to a single block's view.
namespace MatchGame {

class BreakBlock : public Commands::Block {
public:
    BreakContext breakContext;
    // If false, the block has only lost a layer.
    bool completelyBroken = false;

    BreakBlock &Set(const BlockModel &model, const BreakContext &context, uint32_t delay, bool isCompletelyBroken);
};

class BreakBlockEffect : public Commands::Block {
public:
    BreakContext breakContext;

    BreakBlockEffect &Set(const BlockModel &model, const BreakContext &context, uint32_t delay);
};

class ShowBreakBlockView : public SimpleBlock {
public:
    BreakContext breakContext;

    ShowBreakBlockView &Set(const BlockModel &model, const BreakContext &context, uint32_t delay);
};

// Shows a new block. Rules write this command with Simulator::ShowCreatedBlock, which also lets the goals count the
// block.
class CreateBlock : public Commands::Block {
public:
    const Norvex::AnimatorViewParameter *animTrigger = nullptr;
    // Where the view starts, in cells from the block's own.
    std::optional<Vector2Int> offset;
    bool waitForAnimComplete = false;
    bool ignoreForStats = false;
    bool fromMatch = false;

    CreateBlock &Set(const BlockModel &model, const std::optional<Vector2Int> &startOffset,
                     const Norvex::AnimatorViewParameter *trigger, uint32_t delay, bool wait, bool ignore,
                     bool isFromMatch);
    // Updates the copy to the block's current state.
    void Refresh(const BlockModel &model) { block = CopyOf(&model); }
    std::string ToString() const override { return "CreateBlock: " + block->name.Text(); }
};

// Shows that a block has changed. newBlock is the block that takes its place, or the same block in its new state.
class MorphBlock : public SimpleBlock {
public:
    struct Options {
        const Norvex::View *effectView = nullptr;
        const Norvex::AnimatorViewParameter *animOut = nullptr;
        const Norvex::AnimatorViewParameter *animIn = nullptr;
        bool waitForAnimComplete = false;
        bool allowPreProcessing = false;
        bool deparentChildrenInAnim = false;
        bool ignoreForStats = false;
    };

    const BlockModel *newBlock = nullptr;
    Options options;
    // The break that caused the change, if any.
    std::optional<BreakContext> breakContext;
    // If viewOrderCheck is true, the command is skipped once the view has shown a change with this viewOrderId or a
    // higher one. Set() resets both fields, so assign them after it.
    bool viewOrderCheck = false;
    uint32_t viewOrderId = 0;

    MorphBlock &Set(const BlockModel &model, const BlockModel &becomes, const Options &how, uint32_t delay,
                    const BreakContext *context = nullptr);
    std::string ToString() const override { return "MorphBlock: " + newBlock->name.Text(); }
};

class DiscardBlockView : public SimpleBlock {};

// Attaches another view to that of a block, or removes it by its identifier.
class AttachViewToBlock : public DebuggableCommand {
public:
    using Identifier = std::array<uint64_t, 2>;

    const Norvex::View *viewPrototype = nullptr;
    int32_t targetKey = -1;
    bool remove = false;
    // If true, the view becomes a child of the block's view; otherwise its sibling.
    bool local = false;
    std::optional<Identifier> guid;

    AttachViewToBlock &Set(const Norvex::View *prototype, int32_t target, uint32_t delay, bool isRemoval, bool isLocal,
                           const std::optional<Identifier> &identifier);
};

class AddBlockScore : public SimpleBlock {
public:
    int32_t score = 0;
    // If true, the score is only shown, and the simulator's score hasn't changed.
    bool visualOnly = false;

    AddBlockScore &Set(const BlockModel &model, int32_t points, bool isVisualOnly, uint32_t delay);
    std::string ToString() const override;
};

}
