#pragma once

#include "MatchGame/Commands/Command.h"

namespace MatchGame {

// Shows or hides a small picture of the block that this block contains.
class UpdatePreviews : public Commands::Block {
public:
    bool show = false;

    UpdatePreviews &Set(bool isShown, const BlockModel &model, uint32_t delay) {
        Block::Set(model, delay);
        show = isShown;
        return *this;
    }
};

}
