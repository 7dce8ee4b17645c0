#pragma once

#include "MatchGame/Commands/ViewStateCommands.h"

namespace Hostside {
class Sprite;
}

// Commands for the characters that some blocks carry.
namespace MatchGame {

// Sets a parameter of the character's animator, or fires a trigger. Only a trigger's animation can be waited for.
class AnimateCharacter : public SimpleBlock {
public:
    const Norvex::AnimatorViewParameter *param = nullptr;
    AnimatorValue value;
    bool waitForAnimComplete = false;

    AnimateCharacter &Set(const BlockModel &model, uint32_t delay, const Norvex::AnimatorViewParameter *parameter,
                          const AnimatorValue &newValue, bool wait) {
        SimpleBlock::Set(model, delay);
        param = parameter;
        value = newValue;
        waitForAnimComplete = wait;
        return *this;
    }
};

// All characters look at the block.
class LookTarget : public SimpleBlock {};

// Changes the picture of what the block's character holds.
class SetCharacterContainedBlock : public SimpleBlock {
public:
    Hostside::Sprite *subSprite = nullptr;

    SetCharacterContainedBlock &Set(const BlockModel &model, uint32_t delay, Hostside::Sprite *sprite) {
        SimpleBlock::Set(model, delay);
        subSprite = sprite;
        return *this;
    }
};

}
