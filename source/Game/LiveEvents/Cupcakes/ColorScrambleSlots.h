#pragma once

#include "Game/LiveEvents/Cupcakes/ColorScrambleGemData.h"

#include "Engine/Haptics/VibrationService.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

// The cupcakes of the Cupcake Window, and the places in which they stand.
namespace Tarrowby {

// One cupcake: whole, crumbled or in bloom. Its animator changes the look; the clips that do so end with a call of
// OnAnimationComplete.
class ColorScrambleObject final : public Component {
public:
    enum class UIMode : int32_t { Normal = 1, Shattered, Bloomed };
    struct ColorAsset {
        ColorScrambleGemColorId colorId = ColorScrambleGemColorId::none;
        Ref<Sprite> normal, bloomed, shattered;
        // The colour of the crumbs. The petals' colours vary between petalVfxColorPrimary and petalStartColorSecondary.
        Color crumbColor = Color::White;
        Color petalStartColorSecondary = Color::White;
        // The range of indices in `petalFrames` from which the petals' look is drawn, both ends included.
        int32_t petalStartFrameMin = 0;
        int32_t petalStartFrameMax = 0;

        static void Describe(TypeDescription<ColorAsset> type);
    };

    // "none" hides the cupcake. A colour without pictures leaves it as it is.
    void SetColor(ColorScrambleGemColorId id);
    // With instant there is no animation, and no callback.
    void SetMode(UIMode mode, bool instant, Action onComplete = {});
    void PlayMoveToBoxVfx() const { moveToBoxVfx->SetActive(true); }
    void DisableMoveToBoxVfx() const { moveToBoxVfx->SetActive(false); }
    void Cleanup();

    // Called by clips.
    void OnAnimationComplete() { std::exchange(onAnimationComplete, {})(); }
    void PlayShatterVfx() const;

    static void Describe(TypeDescription<ColorScrambleObject> type);

protected:
    void OnCreated() override;

private:
    Sprite *PetalFrame(const ColorAsset &asset);

    Ref<Animator> animator;
    Ref<Image> normal, shatter, bloom;
    Ref<ParticleSystem> shatterVfx;
    Ref<ParticleSystem> petalVfx;
    // Petals as images, which clips can move in place of the particles of petalVfx.
    std::vector<Ref<Image>> petals;
    std::vector<Ref<Sprite>> petalFrames;
    // The effect behind the cupcake on its way into the box.
    Ref<SceneObject> moveToBoxVfx;
    Color petalVfxColorPrimary = Color::White;
    std::vector<ColorAsset> colorAssets;

    std::map<ColorScrambleGemColorId, const ColorAsset *> colorAssetDictionary;
    // A generator of its own, so that effects don't change the game's random numbers.
    RandomGenerator random;
    Action onAnimationComplete;
};

// Holds one cupcake, which can fly in from somewhere else.
class ColorScrambleSlot final : public Component {
public:
    using UIMode = ColorScrambleObject::UIMode;
    using OnSlotClicked = Delegate<void(int32_t slotIndex, int32_t patternIndex, RectTransform *slotTransform)>;

    void SetColor(ColorScrambleGemColorId colorId, int32_t patternIndex = -1);
    void SetEmpty() { SetColor(ColorScrambleGemColorId::none); }
    bool IsEmpty() const { return _colorId == ColorScrambleGemColorId::none; }
    // Does nothing for an empty slot.
    void SetMode(UIMode mode, bool instant, Action onComplete = {});
    void SetSlotIndex(int32_t value) { _slotIndex = value; }
    void SetOnClick(OnSlotClicked onSlotClicked) { _onSlotClicked = std::move(onSlotClicked); }

    // Lets the cupcake fly from startingTransform into this slot.
    void TweenObjectIntoSelf(RectTransform *startingTransform, Action onComplete);
    bool IsInTween() const { return tweenSequence.IsPlaying(); }
    // Moves the cupcake to this place. ResetSlotTransform moves it back into the slot.
    void SetSlotTransform(const RectTransform &newTransform) const;
    void ResetSlotTransform() const { rootTransform->SetLocalPosition(StartingRootLocalPosition); }
    const Vector3 &HomePosition() const { return StartingRootLocalPosition; }
    void PlayMoveToBoxVfx() const { colorScrambleObject->PlayMoveToBoxVfx(); }
    void DisableMoveToBoxVfx() const { colorScrambleObject->DisableMoveToBoxVfx(); }
    Hostside::RectTransform *RectTransform() const { return rootTransform.Get(); }

    void OnButtonClicked();
    void Cleanup();

    static void Describe(TypeDescription<ColorScrambleSlot> type);

protected:
    void OnCreated() override { StartingRootLocalPosition = rootTransform->LocalPosition(); }

private:
    Ref<Hostside::RectTransform> rootTransform;
    Ref<ColorScrambleObject> colorScrambleObject;
    // The cupcake's jump into this slot: its duration in seconds, and its height.
    float tweenDuration = 1;
    float jumpPower = 0.1f;
    Ref<Norvex::VibrationDefinition> onClickVibration;

    Vector3 StartingRootLocalPosition;
    TweenSequence tweenSequence;
    int32_t _slotIndex = 0;
    int32_t _patternIndex = -1;
    ColorScrambleGemColorId _colorId = ColorScrambleGemColorId::none;
    OnSlotClicked _onSlotClicked;
};

// A place of the row from which the player takes cupcakes. Once it is emptied, it shrinks, and the others close the
// gap.
class ColorScrambleSelectionRowSlot final : public Component {
public:
    using UIMode = ColorScrambleObject::UIMode;

    void SetEmpty(bool instant, bool clickable, bool hideInLayout);
    void SetColor(ColorScrambleGemColorId colorId, int32_t patternIndex, bool instant);
    void SetMode(UIMode mode, bool instant) { slot->SetMode(mode, instant); }
    void TweenObjectIntoSelf(Hostside::RectTransform *startingTransform, Action onComplete);
    void SetSlotIndex(int32_t value) { slot->SetSlotIndex(value); }
    void SetOnClick(ColorScrambleSlot::OnSlotClicked onSlotClicked) { slot->SetOnClick(std::move(onSlotClicked)); }
    void SetEmptyPreferredWidth(float value) { emptyPreferredWidth = value; }

    bool IsInTween() const { return slot->IsInTween(); }
    bool IsEmpty() const { return slot->IsEmpty(); }
    Hostside::RectTransform *RectTransform() const { return slot->RectTransform(); }
    Button *GetButton() const { return button.Get(); }
    void OnButtonClicked() { slot->OnButtonClicked(); }
    void Cleanup() { slot->Cleanup(); }

    static void Describe(TypeDescription<ColorScrambleSelectionRowSlot> type);

protected:
    void OnCreated() override;

private:
    float Width() const;
    void SetWidth(float width);
    void TweenWidth(float width, bool hidesAtEnd);

    Ref<ColorScrambleSlot> slot;
    Ref<LayoutElement> layoutElement;
    // Receives the taps.
    Ref<Graphic> graphic;
    Ref<Button> button;
    float tweenDuration = 1;

    float fullPreferredWidth = 0;
    float emptyPreferredWidth = 0;
    TweenSequence scaleSequence;
};

class ColorScrambleSelectionRow final : public Component {
public:
    using Indices = std::vector<int32_t>;
    using Colors = std::vector<ColorScrambleGemColorId>;

    // Fills the row with cupcakes of the pattern. If invisible, only keeps their places free, for cupcakes that fly in.
    void Setup(const Indices &patternIndices, const Colors &currentPattern,
               const ColorScrambleSlot::OnSlotClicked &onSlotClicked, bool invisible);
    void SetSlotEmpty(int32_t slotIndex, bool instant);
    void SetSlotColor(int32_t slotIndex, int32_t patternIndex, ColorScrambleGemColorId colorId);
    void TweenObjectIntoSlot(int32_t slotIndex, int32_t patternIndex, ColorScrambleGemColorId colorId,
                             RectTransform *startingTransform, Action onComplete);
    RectTransform *TryGetSlotTransform(int32_t slotIndex) const;
    bool IsSlotIndexInvalid(int32_t slotIndex) const;
    std::vector<Button *> GetSlotButtons() const;
    int32_t SlotsInTween() const;
    void Cleanup();

    static void Describe(TypeDescription<ColorScrambleSelectionRow> type);

protected:
    void OnCreated() override;

private:
    std::vector<Ref<ColorScrambleSelectionRowSlot>> slots;
    Ref<RectTransform> layoutTransform;
    // The spacing of the layout group, repeated here so that an emptied slot also closes the gap beside it.
    float spacing = 0;
};

}
