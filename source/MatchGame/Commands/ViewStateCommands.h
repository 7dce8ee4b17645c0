#pragma once

#include "MatchGame/Commands/Command.h"

#include <variant>

namespace Hostside {
class AnimationClip;
}
namespace Norvex {
class TriggerAnimatorViewParameter;
}

// Commands that change the state of existing views.
namespace MatchGame {

class AnimateBlock : public SimpleBlock {
public:
    const Norvex::AnimatorViewParameter *animKey = nullptr;
    bool waitForAnimComplete = false;

    AnimateBlock &Set(const BlockModel &model, uint32_t delay, const Norvex::AnimatorViewParameter *trigger, bool wait);
};

// The value for a parameter of an animator; monostate for a trigger.
using AnimatorValue = std::variant<std::monostate, bool, int32_t, float>;

class AnimatePortal : public SimpleBlock {};

class AnimateTileCommand : public Command {
public:
    Vector2Int tileKey;
    Hostside::AnimationClip *clip = nullptr;

    AnimateTileCommand &Set(const Vector2Int &tile, Hostside::AnimationClip *animation, uint32_t delay);
};

class AnimatorControl : public SimpleBlock {
public:
    bool enable = false;

    AnimatorControl &Set(const BlockModel &model, uint32_t delay, bool isEnabled);
    std::string ToString() const override {
        return "AnimatorControl: " + name.Text() + (enable ? ": True" : ": False");
    }
};

class SetAnimatorParam : public SimpleBlock {
public:
    const Norvex::AnimatorViewParameter *param = nullptr;
    AnimatorValue value;

    SetAnimatorParam &Set(const BlockModel &model, uint32_t delay, const Norvex::AnimatorViewParameter *parameter,
                          const AnimatorValue &newValue);
};

class SetSortingLayer : public SimpleBlock {
public:
    // 0 if the layer is given by its name.
    int32_t sortingLayerId = 0;
    std::string sortingLayer;
    bool cacheSortingLayer = false;
    bool useCachedSortingLayer = false;

    SetSortingLayer &Set(const BlockModel &model, uint32_t delay, int32_t layerId, const std::string &layer, bool cache,
                         bool useCached);
};

class SetSortingOrder : public SimpleBlock {
public:
    int32_t sortingOrder = 0;
    bool cacheSortingOrder = false;
    bool useCachedSortingOrder = false;

    SetSortingOrder &Set(const BlockModel &model, uint32_t delay, int32_t order, bool cache, bool useCached);
};

// Shows `text` on the block. If `text` is empty, changes the number shown there by intFieldChange; a change of 0 resets
// it to the block's intField.
class SetBlockText : public SimpleBlock {
public:
    const BlockModel *blockModel = nullptr;
    std::string text;
    BlockDataField::Key intField = BlockDataField::Key::PortalId;
    int32_t intFieldChange = 0;

    SetBlockText &Set(const BlockModel &model, uint32_t delay, const std::string &shownText, BlockDataField::Key field,
                      int32_t change);
};

class SetBlockViewParameter : public Command {
public:
    // The keys of blocks, each with the trigger for its animation. Add them after Enqueue, which clears the list.
    std::vector<std::pair<int32_t, const Norvex::TriggerAnimatorViewParameter *>> pairs;

    SetBlockViewParameter &Set(uint32_t delay);
};

class ViewVisibility : public SimpleBlock {
public:
    bool visible = false;
    bool waitForAnimComplete = false;

    ViewVisibility &Set(const BlockModel &model, uint32_t delay, bool isVisible, bool wait);
};

class SeekerDetach : public SimpleBlock {
public:
    bool tapped = false;
    std::string variantName;

    SeekerDetach &Set(const BlockModel &model, uint32_t delay, bool wasTapped);
};

}
