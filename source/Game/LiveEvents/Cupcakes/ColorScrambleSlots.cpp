/*
 * Draws the cupcakes, flies them from place to place and lets the player pick them from a row.
 * Colours and modes go down from the selection row through its slots to the cupcake, while clicks
 * go back up through the callback given at Setup, with the slot's index and the pattern index. A
 * selection slot wraps a plain slot and adds a width that opens and closes in the layout. Set a
 * colour before a mode, since an empty slot ignores modes.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleSlots.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using ColorId = ColorScrambleGemColorId;

// --- A cupcake ---

void ColorScrambleObject::OnCreated() {
    // The dictionary points into colorAssets, so that list must not change afterwards. If a colour
    // is listed twice, the later asset wins.
    for (const ColorAsset &asset : colorAssets)
        if (asset.colorId != ColorId::none)
            colorAssetDictionary[asset.colorId] = &asset;
}

void ColorScrambleObject::SetColor(ColorId id) {
    if (id == ColorId::none)
        return Host()->SetActive(false);
    // For a template, OnCreated may not have been called yet.
    if (colorAssetDictionary.empty())
        OnCreated();
    const auto found = colorAssetDictionary.find(id);
    // A colour without an asset changes nothing: the cupcake stays as it was, shown or hidden.
    if (found == colorAssetDictionary.end())
        return;
    const ColorAsset &asset = *found->second;
    Host()->SetActive(true);
    // Tours find the cupcake by its colour.
    Host()->SetName(std::string(NameOf(id)));
    normal->SetSprite(asset.normal.Get());
    bloom->SetSprite(asset.bloomed.Get());
    shatter->SetSprite(asset.shattered.Get());
    if (shatterVfx)
        shatterVfx->Main().color = shatterVfx->Main().otherColor = asset.crumbColor;
    if (petalVfx) {
        petalVfx->Main().color = petalVfxColorPrimary;
        petalVfx->Main().otherColor = asset.petalStartColorSecondary;
        if (Sprite *frame = PetalFrame(asset))
            petalVfx->Main().sprite = frame;
    }
    // Frame and tint are drawn anew for each petal, so that the petals of one cupcake differ.
    for (const Ref<Image> &petal : petals) {
        if (Sprite *frame = PetalFrame(asset))
            petal->SetSprite(frame);
        petal->SetTint(Math::Lerp(petalVfxColorPrimary, asset.petalStartColorSecondary, random.NextFloat()));
    }
}

Sprite *ColorScrambleObject::PetalFrame(const ColorAsset &asset) {
    // The + 1 lets petalStartFrameMax itself be drawn: 2 to 4 can give 2, 3 or 4. A frame outside
    // petalFrames gives null, and the callers then keep the sprite they have.
    const int32_t frame = random.NextInt(asset.petalStartFrameMin, asset.petalStartFrameMax + 1);
    return frame >= 0 && frame < std::ssize(petalFrames) ? petalFrames[size_t(frame)].Get() : nullptr;
}

void ColorScrambleObject::SetMode(UIMode mode, bool instant, Action onComplete) {
    // Replaces a callback that still waits, without calling it. It is set before the animator
    // moves, as the step below may already reach the end of an animation.
    onAnimationComplete = std::move(onComplete);
    animator->SetInteger("Mode", int32_t(mode));
    animator->SetBool("Instant", instant);
    animator->Advance(0.01f);
}

void ColorScrambleObject::PlayShatterVfx() const {
    if (!shatterVfx)
        return;
    // Clears the crumbs of an earlier run, so that the effect starts afresh.
    shatterVfx->Stop(true, ParticleSystem::StopMode::StopEmittingAndClear);
    shatterVfx->Play();
}

void ColorScrambleObject::Cleanup() {
    // An animation that still runs must not call back after this.
    onAnimationComplete = {};
    DisableMoveToBoxVfx();
}

// --- Cupcake slot ---

void ColorScrambleSlot::SetColor(ColorId colorId, int32_t patternIndex) {
    _colorId = colorId;
    _patternIndex = patternIndex;
    colorScrambleObject->SetColor(colorId);
}

void ColorScrambleSlot::SetMode(UIMode mode, bool instant, Action onComplete) {
    // On an empty slot onComplete is dropped, not called, so a caller that waits for it needs a
    // colour in the slot first.
    if (!IsEmpty())
        colorScrambleObject->SetMode(mode, instant, std::move(onComplete));
}

void ColorScrambleSlot::SetSlotTransform(const Hostside::RectTransform &newTransform) const {
    const Vector3 place = newTransform.Position();
    // Takes over x and y but keeps its own z, so the depth of the cupcake doesn't change.
    rootTransform->SetPosition({place.x, place.y, rootTransform->Position().z});
    rootTransform->SetRotation(newTransform.Rotation());
    rootTransform->SetLocalScale(newTransform.LocalScale());
    rootTransform->SetSizeDelta(newTransform.SizeDelta());
}

void ColorScrambleSlot::TweenObjectIntoSelf(Hostside::RectTransform *startingTransform, Action onComplete) {
    // Without a start there is nothing to fly, so the cupcake stays in place and the callback
    // comes at once.
    if (!startingTransform)
        return onComplete();
    // As the last sibling the slot is drawn over its neighbours while its cupcake flies.
    GetTransform()->SetAsLastSibling();
    // Two flights would both move rootTransform, so the old one ends first, and its callback is
    // not called.
    tweenSequence.Kill();
    // Puts the cupcake at the start; the jump below then brings it home to
    // StartingRootLocalPosition.
    SetSlotTransform(*startingTransform);
    tweenSequence = TweenSequence();
    tweenSequence
        .Append(TweenStep::JumpLocal(rootTransform.Get(), StartingRootLocalPosition, jumpPower, 1, tweenDuration))
        .SetEase(EaseKind::OutQuad)
        .LinkTo(Host())
        .OnComplete(std::move(onComplete));
}

void ColorScrambleSlot::OnButtonClicked() {
    // A click with a negative pattern index doesn't vibrate but is still passed on, so the
    // receiver has to check the index.
    if (_patternIndex >= 0 && onClickVibration)
        onClickVibration->Vibrate();
    _onSlotClicked(_slotIndex, _patternIndex, rootTransform.Get());
}

void ColorScrambleSlot::Cleanup() {
    SetEmpty();
    // Ends the flight without a callback.
    tweenSequence.Kill();
    // Comes after the Kill, or the flight could move the cupcake away again.
    ResetSlotTransform();
    _onSlotClicked = {};
    colorScrambleObject->Cleanup();
}

// --- Selection slot ---

void ColorScrambleSelectionRowSlot::OnCreated() {
    // Measured before the width is set to 0, since this is the width that the slot later opens to.
    // The slot starts closed: no width, outside the layout and not clickable.
    fullPreferredWidth = Width();
    SetWidth(0);
    layoutElement->SetIgnoresLayout(true);
    graphic->SetRaycastTarget(false);
}

float ColorScrambleSelectionRowSlot::Width() const {
    return layoutElement->Length(Hostside::RectTransform::Axis::Horizontal).preferred;
}

void ColorScrambleSelectionRowSlot::SetWidth(float width) {
    // Reads the whole length first, so that its other parts stay as they are.
    LayoutLength length = layoutElement->Length(Hostside::RectTransform::Axis::Horizontal);
    length.preferred = width;
    layoutElement->SetLength(Hostside::RectTransform::Axis::Horizontal, length);
}

void ColorScrambleSelectionRowSlot::TweenWidth(float width, bool hidesAtEnd) {
    // The slot must count in the layout while its width changes, or its neighbours wouldn't move
    // along. When it closes, it leaves the layout at the end.
    layoutElement->SetIgnoresLayout(false);
    scaleSequence.Kill();
    scaleSequence = TweenSequence();
    const auto hide = [this] { layoutElement->SetIgnoresLayout(true); };
    // Starts from the present width, so a tween that was cut short goes on without a leap.
    scaleSequence.Append(
        TweenStep::Number(Width(), width, tweenDuration, Delegate(this, &ColorScrambleSelectionRowSlot::SetWidth)));
    scaleSequence.LinkTo(Host());
    if (hidesAtEnd)
        scaleSequence.OnComplete({this, hide});
}

void ColorScrambleSelectionRowSlot::SetEmpty(bool instant, bool clickable, bool hideInLayout) {
    slot->SetEmpty();
    graphic->SetRaycastTarget(clickable);
    // Only closing is animated. An empty slot that stays in the layout gets its full width at
    // once, even if instant is false.
    if (hideInLayout && !instant)
        return TweenWidth(emptyPreferredWidth, true);
    // A tween still running would go on changing the width set here.
    scaleSequence.Kill();
    SetWidth(hideInLayout ? emptyPreferredWidth : fullPreferredWidth);
    layoutElement->SetIgnoresLayout(hideInLayout);
}

void ColorScrambleSelectionRowSlot::SetColor(ColorId colorId, int32_t patternIndex, bool instant) {
    slot->SetColor(colorId, patternIndex);
    // Without a cupcake the layout is left alone; SetEmpty is the way to close the slot.
    if (colorId == ColorId::none || patternIndex < 0)
        return;
    // If not instant, the width is left for TweenObjectIntoSelf to open.
    if (instant) {
        scaleSequence.Kill();
        SetWidth(fullPreferredWidth);
    }
    layoutElement->SetIgnoresLayout(false);
    graphic->SetRaycastTarget(true);
}

void ColorScrambleSelectionRowSlot::TweenObjectIntoSelf(Hostside::RectTransform *startingTransform, Action onComplete) {
    // The gap opens while the cupcake flies. Without a start the flight ends at once and the width
    // stays as it is.
    if (startingTransform)
        TweenWidth(fullPreferredWidth, false);
    slot->TweenObjectIntoSelf(startingTransform, std::move(onComplete));
}

// --- Selection row ---

void ColorScrambleSelectionRow::OnCreated() {
    // With a spacing of 20, a slot that closes between two others shrinks to -20, and 20 - 20 + 20
    // leaves a single gap of 20.
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i]->SetSlotIndex(int32_t(i));
        // Negative, so that a slot that closes also closes the gap before it.
        slots[i]->SetEmptyPreferredWidth(-spacing);
    }
}

bool ColorScrambleSelectionRow::IsSlotIndexInvalid(int32_t slotIndex) const {
    // A null entry counts as invalid too, so callers may use the slot once this is false.
    return slotIndex < 0 || slotIndex >= int32_t(slots.size()) || !slots[size_t(slotIndex)];
}

void ColorScrambleSelectionRow::Setup(const Indices &patternIndices, const Colors &currentPattern,
                                      const ColorScrambleSlot::OnSlotClicked &onSlotClicked, bool invisible) {
    for (size_t i = 0; i < slots.size(); ++i) {
        ColorScrambleSelectionRowSlot &slot = *slots[i];
        slot.SetOnClick(onSlotClicked);
        // -1 stands for no cupcake, also for places beyond the end of either list.
        const int32_t index = i < patternIndices.size() && i < currentPattern.size() ? patternIndices[i] : -1;
        const bool isFilled = index >= 0 && index < int32_t(currentPattern.size());
        if (!isFilled || invisible) {
            // An invisible cupcake keeps its full width, so the row already has its final shape; a
            // place without a cupcake is closed.
            slot.SetEmpty(true, false, !isFilled);
        } else {
            slot.SetColor(currentPattern[size_t(index)], index, true);
            slot.SetMode(ColorScrambleObject::UIMode::Normal, true);
        }
    }
    // Done at once, so that TryGetSlotTransform gives the new places straight away.
    Layout::RebuildImmediately(layoutTransform.Get());
}

void ColorScrambleSelectionRow::SetSlotEmpty(int32_t slotIndex, bool instant) {
    if (!IsSlotIndexInvalid(slotIndex))
        slots[size_t(slotIndex)]->SetEmpty(instant, false, true);
}

void ColorScrambleSelectionRow::SetSlotColor(int32_t slotIndex, int32_t patternIndex, ColorId colorId) {
    if (IsSlotIndexInvalid(slotIndex))
        return;
    slots[size_t(slotIndex)]->SetColor(colorId, patternIndex, true);
    slots[size_t(slotIndex)]->SetMode(ColorScrambleObject::UIMode::Normal, true);
}

void ColorScrambleSelectionRow::TweenObjectIntoSlot(int32_t slotIndex, int32_t patternIndex, ColorId colorId,
                                                    RectTransform *startingTransform, Action onComplete) {
    // Calls back even so, to let a waiting caller go on.
    if (IsSlotIndexInvalid(slotIndex))
        return onComplete();
    ColorScrambleSelectionRowSlot &slot = *slots[size_t(slotIndex)];
    // Not instant, because the flight below opens the width.
    slot.SetColor(colorId, patternIndex, false);
    slot.SetMode(ColorScrambleObject::UIMode::Normal, true);
    slot.TweenObjectIntoSelf(startingTransform, std::move(onComplete));
}

RectTransform *ColorScrambleSelectionRow::TryGetSlotTransform(int32_t slotIndex) const {
    return IsSlotIndexInvalid(slotIndex) ? nullptr : slots[size_t(slotIndex)]->RectTransform();
}

// Skips empty slots, so a position in the result isn't a slot index: with slots 0 and 2 filled,
// the button of slot 2 stands at 1.
std::vector<Button *> ColorScrambleSelectionRow::GetSlotButtons() const {
    std::vector<Button *> buttons;
    for (const Ref<ColorScrambleSelectionRowSlot> &slot : slots)
        if (slot && !slot->IsEmpty())
            buttons.push_back(slot->GetButton());
    return buttons;
}

int32_t ColorScrambleSelectionRow::SlotsInTween() const {
    return int32_t(std::ranges::count_if(slots, [](const auto &slot) { return slot && slot->IsInTween(); }));
}

void ColorScrambleSelectionRow::Cleanup() {
    for (const Ref<ColorScrambleSelectionRowSlot> &slot : slots)
        slot->Cleanup();
}

void ColorScrambleObject::ColorAsset::Describe(TypeDescription<ColorAsset> type) {
    type.Fields<&ColorAsset::colorId, &ColorAsset::normal, &ColorAsset::bloomed, &ColorAsset::shattered,
                &ColorAsset::crumbColor, &ColorAsset::petalStartColorSecondary, &ColorAsset::petalStartFrameMin,
                &ColorAsset::petalStartFrameMax>();
}
// colorAssetDictionary is left out, as OnCreated builds it from colorAssets.
void ColorScrambleObject::Describe(TypeDescription<ColorScrambleObject> type) {
    using Self = ColorScrambleObject;
    type.Base<Component>()
        .Fields<&Self::animator, &Self::normal, &Self::shatter, &Self::bloom, &Self::shatterVfx, &Self::petalVfx,
                &Self::petals, &Self::petalFrames, &Self::moveToBoxVfx, &Self::petalVfxColorPrimary,
                &Self::colorAssets>()
        .Methods<&Self::OnAnimationComplete, &Self::PlayShatterVfx>();
}
void ColorScrambleSlot::Describe(TypeDescription<ColorScrambleSlot> type) {
    using Self = ColorScrambleSlot;
    type.Base<Component>()
        .Fields<&Self::rootTransform, &Self::colorScrambleObject, &Self::tweenDuration, &Self::jumpPower,
                &Self::onClickVibration>()
        .Methods<&Self::OnButtonClicked>();
}
// fullPreferredWidth is left out, as OnCreated measures it.
void ColorScrambleSelectionRowSlot::Describe(TypeDescription<ColorScrambleSelectionRowSlot> type) {
    using Self = ColorScrambleSelectionRowSlot;
    type.Base<Component>()
        .Fields<&Self::slot, &Self::layoutElement, &Self::graphic, &Self::button, &Self::tweenDuration>()
        .Methods<&Self::OnButtonClicked>();
}
void ColorScrambleSelectionRow::Describe(TypeDescription<ColorScrambleSelectionRow> type) {
    using Self = ColorScrambleSelectionRow;
    // spacing is a value of its own and has to match the gap in the layout, or closed slots would
    // leave a gap or an overlap.
    type.Base<Component>().Fields<&Self::slots, &Self::layoutTransform, &Self::spacing>();
}
DESCRIBED_TYPE(ColorScrambleObject, "Tarrowby.ColorScrambleObject")
DESCRIBED_TYPE(ColorScrambleSlot, "Tarrowby.ColorScrambleSlot")
DESCRIBED_TYPE(ColorScrambleSelectionRowSlot, "Tarrowby.ColorScrambleSelectionRowSlot")
DESCRIBED_TYPE(ColorScrambleSelectionRow, "Tarrowby.ColorScrambleSelectionRow")

}
