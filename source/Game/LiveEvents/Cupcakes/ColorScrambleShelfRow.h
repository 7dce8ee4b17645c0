#pragma once

#include "Game/LiveEvents/Cupcakes/ColorScrambleSlots.h"
#include "Game/UI/Lists/ScrollObject.h"

#include "Hostside/Frames/Routine.h"

// The guesses of the Cupcake Window, a shelf for each.
namespace Tarrowby {

class ColorScrambleShelfRowScrollObjectData final : public ScrollObjectData {
public:
    using Colors = std::vector<ColorScrambleGemColorId>;
    using Indices = std::vector<int32_t>;

    // patternIndices is the guess. indexSolvedStatuses tells which places were right in the last guess that was judged.
    ColorScrambleShelfRowScrollObjectData(const Indices &patternIndices, const Colors &currentPattern,
                                          const std::vector<bool> &indexSolvedStatuses, bool isCurrent,
                                          Action onClicked);
    void UpdateData(const Indices &patternIndices, const Colors &currentPattern,
                    const std::vector<bool> &indexSolvedStatuses, bool isCurrent, Action onClicked);

    // The colour in each place; `none` if the place is empty.
    Colors ColorIds;
    // True for places that were right in the last judged guess and still hold that cupcake.
    std::vector<bool> IndexSolvedStatuses;
    Action OnClicked;
    bool IsCurrent = false;
};

// One place on the shelf.
class ColorScrambleShelf final : public Component {
public:
    ColorScrambleSlot *Slot() const { return slot.Get(); }
    void SetCorrect(bool value) const;
    void Cleanup() const;

    static void Describe(TypeDescription<ColorScrambleShelf> type);

private:
    Ref<ColorScrambleSlot> slot;
    Ref<SceneObject> emptyShelf;
    Ref<SceneObject> correctShelf;
};

class ColorScrambleShelfRow final : public Component {
public:
    using Colors = std::vector<ColorScrambleGemColorId>;

    // Shows one slot for each entry of colorIds.
    void Setup(const Colors &colorIds, const std::vector<bool> &indexSolvedStatuses, bool isCurrent, Action onClicked);
    void SetSlotEmpty(int32_t slotIndex) const;
    // Null for an invalid index.
    RectTransform *TryGetSlotTransform(int32_t slotIndex) const;
    void TweenObjectIntoSlot(int32_t slotIndex, ColorScrambleGemColorId colorId, RectTransform *startingTransform,
                             Action onComplete) const;
    int32_t SlotsInTween() const;
    Button *GetRowButton() const { return rowButton.Get(); }
    void OnButtonClicked() const { Action{onButtonClicked}(); }

    void PlaySuccessAnimation(Action onComplete);
    // Lets the wrong cupcakes crumble, one by one.
    void PlayFailAnimation(const Delegate<bool(int32_t slotIndex)> &indexCorrectFunc, Action onComplete);
    // Makes the row smaller, to make way for the next guess.
    void ScaleDown() const;
    void Cleanup();

    static void Describe(TypeDescription<ColorScrambleShelfRow> type);

private:
    ColorScrambleSlot *SlotAt(int32_t slotIndex) const;
    void Pose(std::string_view state, float normalizedTime) const;
    Routine ShowSuccess(Action onComplete);
    Routine ShowFail(std::vector<ColorScrambleSlot *> failed, Action onComplete);

    // The row shows as many of these as it needs: the first ones, and always the very last.
    std::vector<Ref<ColorScrambleShelf>> defaultShelves;
    Ref<RectTransform> layoutTransform;
    Ref<Button> rowButton;
    // Has the states "Normal" and "Scale Down".
    Ref<Animator> animator;
    // In seconds, from one cupcake to the next.
    float successAnimationDelay = 0;
    float failAnimationDelay = 0;
    Ref<Norvex::VibrationDefinition> successVibration;
    Ref<Norvex::VibrationDefinition> failureVibration;

    std::vector<Ref<ColorScrambleShelf>> shelves;
    Action onButtonClicked;
    Routine successRoutine;
    Routine failRoutine;
};

// A row's view in the list.
class ColorScrambleShelfRowScrollObject final : public ScrollObjectV2 {
public:
    ColorScrambleShelfRow *Row() const { return row.Get(); }

    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    void ResetOnGettingPooled() override;
    void CleanupForDestroy() override;

    static void Describe(TypeDescription<ColorScrambleShelfRowScrollObject> type);

private:
    Ref<ColorScrambleShelfRow> row;
};

}
