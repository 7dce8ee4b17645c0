/*
 * Shows a guess as a row of cupcakes on shelves and plays the animations for right and wrong
 * guesses. The data object turns pattern indices into colours; the scroll object hands these to
 * the row with the solved flags and the click action. Setup chooses which shelves are in use, and
 * the slot methods and animations work on that choice, so it has to run before them. Cleanup stops
 * the animations and empties the choice, so that a pooled row keeps nothing of its last guess.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleShelfRow.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using UIMode = ColorScrambleObject::UIMode;

// --- Data of a guess ---

ColorScrambleShelfRowScrollObjectData::ColorScrambleShelfRowScrollObjectData(
    const Indices &patternIndices, const Colors &currentPattern, const std::vector<bool> &indexSolvedStatuses,
    bool isCurrent, Action onClicked)
    : ScrollObjectData(ScrollObjectTypeEnum::ColorScrambleShelfRow) {
    // Shares UpdateData, so that new and updated data follow the same rules.
    UpdateData(patternIndices, currentPattern, indexSolvedStatuses, isCurrent, std::move(onClicked));
}

void ColorScrambleShelfRowScrollObjectData::UpdateData(const Indices &patternIndices, const Colors &currentPattern,
                                                       const std::vector<bool> &indexSolvedStatuses, bool isCurrent,
                                                       Action onClicked) {
    // Every place starts as `none` and stays so where the guess has no entry or an index outside
    // the pattern. The statuses are cut to the number of places, which keeps the last loop within
    // both lists.
    ColorIds.assign(currentPattern.size(), ColorScrambleGemColorId::none);
    IndexSolvedStatuses.assign(std::min(indexSolvedStatuses.size(), ColorIds.size()), false);
    // With a pattern of colours A, B, C and the indices 2, -1, 0, the places get C, none, A.
    for (size_t place = 0; place < std::min(ColorIds.size(), patternIndices.size()); ++place)
        if (const int32_t index = patternIndices[place]; index >= 0 && index < int32_t(currentPattern.size()))
            ColorIds[place] = currentPattern[size_t(index)];
    // Drops a status once the place holds another colour. It compares colours, not indices, so if
    // the pattern has a colour twice, either of the two cupcakes counts as right.
    for (size_t place = 0; place < IndexSolvedStatuses.size(); ++place)
        IndexSolvedStatuses[place] = indexSolvedStatuses[place] && ColorIds[place] == currentPattern[place];
    OnClicked = std::move(onClicked);
    IsCurrent = isCurrent;
}

// --- Place on a shelf ---

void ColorScrambleShelf::SetCorrect(bool value) const {
    correctShelf->SetActive(value);
    emptyShelf->SetActive(!value);
}

void ColorScrambleShelf::Cleanup() const {
    slot->Cleanup();
    SetCorrect(false);
}

// --- The shelf ---

void ColorScrambleShelfRow::Pose(std::string_view state, float normalizedTime) const {
    animator->Play(state, 0, normalizedTime);
    // A small step by hand applies the state now, not with the animator's next update.
    animator->Advance(0.01f);
}

void ColorScrambleShelfRow::ScaleDown() const { Pose("Scale Down", 0); }

void ColorScrambleShelfRow::Setup(const Colors &colorIds, const std::vector<bool> &indexSolvedStatuses, bool isCurrent,
                                  Action onClicked) {
    onButtonClicked = std::move(onClicked);
    // A past guess begins at the end of "Scale Down", time 1, and so is small at once; ScaleDown
    // plays the same state from 0 to show the change.
    Pose(isCurrent ? "Normal" : "Scale Down", isCurrent ? 0 : 1);
    shelves.clear();
    for (size_t i = 0; i < defaultShelves.size(); ++i) {
        const Ref<ColorScrambleShelf> &shelf = defaultShelves[i];
        if (!shelf)
            continue;
        // With 6 default shelves and 4 colours, the shelves 0, 1, 2 and 5 are used. Without
        // colours all are hidden.
        const bool isUsed = !colorIds.empty() && (i + 1 < colorIds.size() || i + 1 == defaultShelves.size());
        shelf->Host()->SetActive(isUsed);
        shelf->Slot()->Host()->SetActive(isUsed);
        if (isUsed)
            shelves.push_back(shelf);
    }
    // Places count the shelves in use, not the default ones: in the example above, place 3 is
    // default shelf 5.
    for (size_t place = 0; place < shelves.size(); ++place) {
        const bool isSolved = place < indexSolvedStatuses.size() && indexSolvedStatuses[place];
        shelves[place]->SetCorrect(isSolved);
        ColorScrambleSlot &slot = *shelves[place]->Slot();
        slot.SetColor(place < colorIds.size() ? colorIds[place] : ColorScrambleGemColorId::none);
        // In a past guess the wrong cupcakes lie shattered and the right ones stay whole. The mode
        // comes after the colour, since a slot ignores it while empty.
        slot.SetMode(isCurrent || isSolved ? UIMode::Normal : UIMode::Shattered, true);
    }
    // Done at once, so that slot transforms are right for a caller that reads them next.
    Layout::RebuildImmediately(layoutTransform.Get());
}

// Takes an index among the shelves in use and gives null outside them, also before Setup and after
// Cleanup.
ColorScrambleSlot *ColorScrambleShelfRow::SlotAt(int32_t slotIndex) const {
    const bool isThere = slotIndex >= 0 && slotIndex < int32_t(shelves.size()) && shelves[size_t(slotIndex)];
    return isThere ? shelves[size_t(slotIndex)]->Slot() : nullptr;
}

void ColorScrambleShelfRow::SetSlotEmpty(int32_t slotIndex) const {
    if (ColorScrambleSlot *slot = SlotAt(slotIndex))
        slot->SetEmpty();
}

RectTransform *ColorScrambleShelfRow::TryGetSlotTransform(int32_t slotIndex) const {
    const ColorScrambleSlot *slot = SlotAt(slotIndex);
    return slot ? slot->RectTransform() : nullptr;
}

void ColorScrambleShelfRow::TweenObjectIntoSlot(int32_t slotIndex, ColorScrambleGemColorId colorId,
                                                RectTransform *startingTransform, Action onComplete) const {
    ColorScrambleSlot *slot = SlotAt(slotIndex);
    // Still calls back, so that a caller waiting for the flight can go on.
    if (!slot)
        return onComplete();
    // The target slot's own cupcake makes the flight: it takes the colour here, is put at
    // startingTransform and then jumps home.
    slot->SetColor(colorId);
    slot->SetMode(UIMode::Normal, true);
    slot->TweenObjectIntoSelf(startingTransform, std::move(onComplete));
}

int32_t ColorScrambleShelfRow::SlotsInTween() const {
    return int32_t(std::ranges::count_if(
        shelves, [](const auto &shelf) { return shelf && shelf->Slot() && shelf->Slot()->IsInTween(); }));
}

// --- Right and wrong guesses ---

void ColorScrambleShelfRow::PlaySuccessAnimation(Action onComplete) {
    if (successVibration)
        successVibration->Vibrate();
    // Ends a run that is still going, so that two never work on the same shelves.
    successRoutine.Stop();
    successRoutine = StartRoutine(ShowSuccess(std::move(onComplete)));
}

// Takes onComplete by value, since the coroutine goes on after its caller has returned and a
// reference would dangle by then.
Routine ColorScrambleShelfRow::ShowSuccess(Action onComplete) {
    for (size_t place = 0; place < shelves.size(); ++place) {
        shelves[place]->SetCorrect(true);
        // The last cupcake carries the callback, so it comes with the end of that animation and
        // not with the end of this loop.
        const bool isLast = place + 1 == shelves.size();
        shelves[place]->Slot()->SetMode(UIMode::Bloomed, false, isLast ? onComplete : Action());
        co_await WaitForSeconds(successAnimationDelay);
    }
}

void ColorScrambleShelfRow::PlayFailAnimation(const Delegate<bool(int32_t slotIndex)> &indexCorrectFunc,
                                              Action onComplete) {
    if (failureVibration)
        failureVibration->Vibrate();
    // Collected before the routine starts, because indexCorrectFunc is a reference that need not
    // outlive this call.
    std::vector<ColorScrambleSlot *> failed;
    for (int32_t place = 0; place < int32_t(shelves.size()); ++place)
        if (ColorScrambleSlot *slot = SlotAt(place); slot && !indexCorrectFunc(place))
            failed.push_back(slot);
    failRoutine.Stop();
    failRoutine = StartRoutine(ShowFail(std::move(failed), std::move(onComplete)));
}

Routine ColorScrambleShelfRow::ShowFail(std::vector<ColorScrambleSlot *> failed, Action onComplete) {
    // With nothing to shatter, no slot would call back later, so it happens here.
    if (failed.empty())
        onComplete();
    for (size_t i = 0; i < failed.size(); ++i) {
        failed[i]->SetMode(UIMode::Shattered, false, i + 1 == failed.size() ? onComplete : Action());
        co_await WaitForSeconds(failAnimationDelay);
    }
}

void ColorScrambleShelfRow::Cleanup() {
    // The routines go before the shelves, as ShowSuccess still walks through that list between its
    // waits.
    successRoutine.Stop();
    failRoutine.Stop();
    shelves.clear();
    for (const Ref<ColorScrambleShelf> &shelf : defaultShelves) {
        shelf->Cleanup();
        shelf->Host()->SetActive(false);
    }
}

// --- View in the list ---

void ColorScrambleShelfRowScrollObject::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    // Data of another type gives null and leaves the row untouched.
    if (const auto *guess = dynamic_cast<const ColorScrambleShelfRowScrollObjectData *>(item.get()))
        row->Setup(guess->ColorIds, guess->IndexSolvedStatuses, guess->IsCurrent, guess->OnClicked);
}

void ColorScrambleShelfRowScrollObject::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    // The view may show another guess next, so the old routines, colours and slot callbacks have
    // to go.
    row->Cleanup();
}

void ColorScrambleShelfRowScrollObject::CleanupForDestroy() {
    ScrollObjectV2::CleanupForDestroy();
    row->Cleanup();
}

void ColorScrambleShelf::Describe(TypeDescription<ColorScrambleShelf> type) {
    using Self = ColorScrambleShelf;
    type.Base<Component>().Fields<&Self::slot, &Self::emptyShelf, &Self::correctShelf>();
}
// The shelves in use, the click action and the routines are left out, as they are set while the
// row runs.
void ColorScrambleShelfRow::Describe(TypeDescription<ColorScrambleShelfRow> type) {
    using Self = ColorScrambleShelfRow;
    type.Base<Component>()
        .Fields<&Self::defaultShelves, &Self::layoutTransform, &Self::rowButton, &Self::animator,
                &Self::successAnimationDelay, &Self::failAnimationDelay, &Self::successVibration,
                &Self::failureVibration>()
        .Methods<&Self::OnButtonClicked>();
}
void ColorScrambleShelfRowScrollObject::Describe(TypeDescription<ColorScrambleShelfRowScrollObject> type) {
    type.Base<ScrollObjectV2>().Fields<&ColorScrambleShelfRowScrollObject::row>();
}
DESCRIBED_TYPE(ColorScrambleShelf, "Tarrowby.ColorScrambleShelf")
DESCRIBED_TYPE(ColorScrambleShelfRow, "Tarrowby.ColorScrambleShelfRow")
DESCRIBED_TYPE(ColorScrambleShelfRowScrollObject, "Tarrowby.ColorScrambleShelfRowScrollObject")

}
