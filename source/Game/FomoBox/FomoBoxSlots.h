#pragma once

#include "Game/Configuration/Economy/FomoBox.h"
#include "Game/FomoBox/FomoBoxService.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

// Slots that show one of the player's boxes, or an empty place.
namespace Tarrowby {

class GenericTooltip;

// The picture of one kind of box.
class FomoBoxObject final : public Component {
public:
    const std::string &AssetKey() const { return assetKey; }
    static void Describe(TypeDescription<FomoBoxObject> type);

private:
    std::string assetKey;
};

class FomoBoxBaseSlot : public Component {
public:
    virtual void Initialize() {}
    // A null box leaves the slot empty. The slot keeps a copy, since boxes move when one is opened.
    virtual void SetupWithBox(const FomoBox *box, int32_t boxIndex);
    virtual void Hide();
    virtual void Cleanup() { Hide(); }
    virtual void OnButtonClicked() {}

    // Shows the same box again after Hide.
    void UnHide();
    const FomoBox *Box() const { return fomoBox.get(); }
    int32_t CurrentBoxIndex() const { return currentBoxIndex; }

    static void Describe(TypeDescription<FomoBoxBaseSlot> type);

protected:
    static Norvex::ServiceRef<FomoBoxService> Boxes() { return {}; }
    const std::shared_ptr<const FomoBox> &SharedBox() const { return fomoBox; }

private:
    Ref<Image> emptySlotImage;
    std::vector<Ref<FomoBoxObject>> fomoBoxObjects;

    std::shared_ptr<const FomoBox> fomoBox;
    int32_t currentBoxIndex = -1;
};

// A slot that counts down while the timer of its box runs.
class FomoBoxBaseSlotWithTimer : public FomoBoxBaseSlot {
public:
    virtual void SetupTimer(const FomoBox *box, int32_t boxIndex);
    virtual void UpdateCurrentBoxTimer();
    void Cleanup() override;

    static void Describe(TypeDescription<FomoBoxBaseSlotWithTimer> type);

protected:
    // The time left, or the full time of a box that isn't running.
    static std::string TimeText(const FomoBox &box, int32_t boxIndex);

private:
    void StopTicking();

    Ref<Label> timerText;
};

// A slot in a row of boxes, in the popup or on the map.
class FomoBoxSmallSlot final : public FomoBoxBaseSlotWithTimer {
public:
    // Raised when the slot is tapped, even if it is empty.
    Signal<FomoBoxSmallSlot> OnSlotSelected;

    // Whether boxes that aren't running also show how long they take.
    bool ShowTimerIfBoxInactive() const { return showTimerIfBoxInactive; }
    void SetShowTimerIfBoxInactive(bool shows) { showTimerIfBoxInactive = shows; }

    void Initialize() override { slotAnimator->Rebind(); }
    void SetupWithBox(const FomoBox *box, int32_t boxIndex) override;
    void Hide() override;
    void Cleanup() override;
    void OnButtonClicked() override;
    void SetupTimer(const FomoBox *box, int32_t boxIndex) override;
    void UpdateCurrentBoxTimer() override;

    void SetSelected();
    void SetDeselected();
    void SetGlowSparkleEnabled(bool on) const;
    // Tell the animator whether the slot's box is the running one, and whether it can be opened.
    void TrySetActive() const;
    void TrySetOpen() const;

    // --- For the guide ---

    SceneObject *FtueLock() const { return lockImage.Get(); }
    SceneObject *FtueNewBanner() const { return newBanner.Get(); }
    SceneObject *FtueTimerBanner() const { return timer.Get(); }
    SceneObject *FtueSlotContainer() const { return ftueContainer.Get(); }
    Button *FtueButton() const { return ftueButton.Get(); }
    Animator *FtueHandAnimator() const { return ftueHandAnimator.Get(); }

    static void Describe(TypeDescription<FomoBoxSmallSlot> type);

private:
    Ref<Animator> slotAnimator;
    Ref<SceneObject> newBanner;
    Ref<SceneObject> glowVfx;
    Ref<SceneObject> sparkleVfx;
    Ref<SceneObject> timer;
    // May be null.
    Ref<SceneObject> lockImage;
    Ref<SceneObject> ftueContainer;
    Ref<Button> ftueButton;
    Ref<Animator> ftueHandAnimator;
    // May be null.
    Ref<GenericTooltip> emptyTooltip;
    Ref<RectTransform> emptyTooltipTarget;

    bool showTimerIfBoxInactive = true;
};

}
