/*
 * Fills the commands about a single block with what a handler needs to play them later. Each Set
 * calls its base's Set first, which stores the delay and the log snapshot, and then overwrites the
 * command's own fields, since a reused object still holds the values of its last use. Blocks and
 * break contexts go through the store's copying, so the simulation can go on changing its blocks
 * before the command is played.
 */
#include "MatchGame/Commands/BlockCommands.h"

#include "MatchGame/Commands/CommandStore.h"

namespace MatchGame {

BreakBlock &BreakBlock::Set(const BlockModel &model, const BreakContext &context, uint32_t milliseconds,
                            bool isCompletelyBroken) {
    Block::Set(model, milliseconds);
    // If the block itself is the break's target, the copy that Block::Set has just made is passed
    // on, so breakContext.target and block are one copy. Block::Set must therefore run first. The
    // test compares addresses, so another object with the same key counts as a different block.
    breakContext = Store().CopyOf(context, context.target == &model ? block : nullptr);
    completelyBroken = isCompletelyBroken;
    return *this;
}

BreakBlockEffect &BreakBlockEffect::Set(const BlockModel &model, const BreakContext &context, uint32_t milliseconds) {
    Block::Set(model, milliseconds);
    breakContext = Store().CopyOf(context, context.target == &model ? block : nullptr);
    return *this;
}

ShowBreakBlockView &ShowBreakBlockView::Set(const BlockModel &model, const BreakContext &context,
                                            uint32_t milliseconds) {
    SimpleBlock::Set(model, milliseconds);
    // SimpleBlock keeps only single values of the block, so there is no copy to pass on and the
    // context's target is copied here.
    breakContext = Store().CopyOf(context);
    return *this;
}

CreateBlock &CreateBlock::Set(const BlockModel &model, const std::optional<Vector2Int> &startOffset,
                              const Norvex::AnimatorViewParameter *trigger, uint32_t milliseconds, bool wait,
                              bool ignore, bool isFromMatch) {
    Block::Set(model, milliseconds);
    offset = startOffset;
    animTrigger = trigger;
    waitForAnimComplete = wait;
    ignoreForStats = ignore;
    fromMatch = isFromMatch;
    return *this;
}

MorphBlock &MorphBlock::Set(const BlockModel &model, const BlockModel &becomes, const Options &how,
                            uint32_t milliseconds, const BreakContext *context) {
    SimpleBlock::Set(model, milliseconds);
    newBlock = CopyOf(&becomes);
    options = how;
    // Without a context the field is emptied, or a reused command would still show the break of an
    // earlier change.
    breakContext = context ? std::optional(Store().CopyOf(*context)) : std::nullopt;
    viewOrderCheck = false;
    viewOrderId = 0;
    return *this;
}

AttachViewToBlock &AttachViewToBlock::Set(const Norvex::View *prototype, int32_t target, uint32_t milliseconds,
                                          bool isRemoval, bool isLocal, const std::optional<Identifier> &identifier) {
    DebuggableCommand::Set(milliseconds);
    viewPrototype = prototype;
    // Only the key is kept, so the handler has to find the block's view by it when the command is
    // played.
    targetKey = target;
    remove = isRemoval;
    local = isLocal;
    guid = identifier;
    return *this;
}

AddBlockScore &AddBlockScore::Set(const BlockModel &model, int32_t points, bool isVisualOnly, uint32_t milliseconds) {
    SimpleBlock::Set(model, milliseconds);
    score = points;
    visualOnly = isVisualOnly;
    return *this;
}

std::string AddBlockScore::ToString() const {
    // A block with key 12 that earns 300 points gives "AddBlockScore: 12 300".
    return "AddBlockScore: " + std::to_string(key) + " " + std::to_string(score);
}

}
