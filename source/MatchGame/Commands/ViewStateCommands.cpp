/*
 * Fills in the commands that change how existing views look: animations, sorting, text and
 * visibility. Most build on SimpleBlock, whose Set takes the block and the delay; the two that
 * build directly on Command store the delay themselves. Nothing is applied to a view here, as the
 * values are only kept for playback.
 */
#include "MatchGame/Commands/ViewStateCommands.h"

namespace MatchGame {

AnimateBlock &AnimateBlock::Set(const BlockModel &model, uint32_t milliseconds,
                                const Norvex::AnimatorViewParameter *trigger, bool wait) {
    SimpleBlock::Set(model, milliseconds);
    animKey = trigger;
    waitForAnimComplete = wait;
    return *this;
}

AnimateTileCommand &AnimateTileCommand::Set(const Vector2Int &tile, Hostside::AnimationClip *animation,
                                            uint32_t milliseconds) {
    // Command is the direct base here, and there is no block to pass on, so the delay is assigned
    // directly.
    delay = milliseconds;
    tileKey = tile;
    clip = animation;
    return *this;
}

AnimatorControl &AnimatorControl::Set(const BlockModel &model, uint32_t milliseconds, bool isEnabled) {
    SimpleBlock::Set(model, milliseconds);
    enable = isEnabled;
    return *this;
}

SetAnimatorParam &SetAnimatorParam::Set(const BlockModel &model, uint32_t milliseconds,
                                        const Norvex::AnimatorViewParameter *parameter, const AnimatorValue &newValue) {
    SimpleBlock::Set(model, milliseconds);
    param = parameter;
    // The variant keeps the type along with the value, so true, 1 and 1.0f remain three different
    // values.
    value = newValue;
    return *this;
}

SetSortingLayer &SetSortingLayer::Set(const BlockModel &model, uint32_t milliseconds, int32_t layerId,
                                      const std::string &layer, bool cache, bool useCached) {
    SimpleBlock::Set(model, milliseconds);
    // Id and name are both stored as given; an id of 0 means that the name counts.
    sortingLayerId = layerId;
    sortingLayer = layer;
    cacheSortingLayer = cache;
    useCachedSortingLayer = useCached;
    return *this;
}

SetSortingOrder &SetSortingOrder::Set(const BlockModel &model, uint32_t milliseconds, int32_t order, bool cache,
                                      bool useCached) {
    SimpleBlock::Set(model, milliseconds);
    sortingOrder = order;
    cacheSortingOrder = cache;
    useCachedSortingOrder = useCached;
    return *this;
}

SetBlockText &SetBlockText::Set(const BlockModel &model, uint32_t milliseconds, const std::string &shownText,
                                BlockDataField::Key field, int32_t change) {
    SimpleBlock::Set(model, milliseconds);
    // Kept in addition to the base's data, because a reset of the shown number needs the block's
    // intField.
    blockModel = CopyOf(&model);
    text = shownText;
    intField = field;
    intFieldChange = change;
    return *this;
}

SetBlockViewParameter &SetBlockViewParameter::Set(uint32_t milliseconds) {
    delay = milliseconds;
    // Pairs are added after Enqueue has called Set, so those of an earlier use have to go here, or
    // their blocks would be animated again.
    pairs.clear();
    return *this;
}

ViewVisibility &ViewVisibility::Set(const BlockModel &model, uint32_t milliseconds, bool isVisible, bool wait) {
    SimpleBlock::Set(model, milliseconds);
    visible = isVisible;
    waitForAnimComplete = wait;
    return *this;
}

SeekerDetach &SeekerDetach::Set(const BlockModel &model, uint32_t milliseconds, bool wasTapped) {
    SimpleBlock::Set(model, milliseconds);
    tapped = wasTapped;
    // Only the first variant's name is kept, as text. A block without variants gives an empty
    // name, and the check also keeps variants[0] from being read in an empty list.
    variantName = model.variants.empty() ? "" : model.variants[0].name.Text();
    return *this;
}

}
