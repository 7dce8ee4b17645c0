#pragma once

#include "Game/LiveEvents/StampCard/StampCardEventLife.h"
#include "Game/LiveEvents/StampCard/StampCardEventScrollObject.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class StampCardEventGemModel;
struct LastScrollObjectStatusEvent;

// For objects that want to know in which slot they stand.
class IBindableObjectLocationBinder {
public:
    virtual ~IBindableObjectLocationBinder() = default;
    virtual void BindLocation(BindableObjectLocation location) = 0;
};

// A slot that tells them.
class StampCardPanelBindableManager final : public ModelBindableObjectManager {
public:
    static void Describe(TypeDescription<StampCardPanelBindableManager> type);

protected:
    void BindCustomContextToObject(BindableObject &object) override;
};

// Makes the frame of the card's list as wide as its spots need, up to so many.
class StampCardContainerResizer final : public Component {
public:
    void UpdateSize(int32_t childCount) const;
    // What the frame needs besides.
    float GetOffsets(int32_t childCount) const;

    static void Describe(TypeDescription<StampCardContainerResizer> type);

private:
    Ref<RectTransform> outerContainer;
    float elementWidth = 0;
    int32_t maxVisibleItems = 4;
    // By the spots of the card: the grand prize stands outside the list.
    float TwoSlotsOffsets = 0;
    float ThreeSlotsOffsets = 0;
    float FourSlotsOffSets = 0;
    float FiveSloatsOffsets = 0;
};

// The stamp card: its spots in a list, the grand prize beside them, its hearts and its time. Before a level it shows
// which heart has broken, and ends the card with the last one; after a win it stamps the spot and pays what that
// carries. The animator knows the trigger "Stamp", whose clip calls OnMarkSlotCompleted as the stamp lands, and for a
// card that is lost "Lose" and "LoseTimeUp", with "2Slots", "3Slots" or "4Slots" behind for short ones.
class StampCardScrollPanel final : public Norvex::AbstractModelBindableObject<StampCardEventGemModel>,
                                   public IBindableObjectLocationBinder {
public:
    void BindLocation(BindableObjectLocation location) override { bindableLocation = location; }
    void Activate() override;
    void Deactivate() override;

    // How it works, over everything.
    void ShowInfoScreen();

    // For its clips.
    void OnMarkSlotCompleted();
    void PlayPeekVibration() const;

    static void Describe(TypeDescription<StampCardScrollPanel> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // Also the places of the grand prize's sprites.
    static constexpr size_t FUTURE_SLOT_SPRITE_INDEX = 0;
    static constexpr size_t CURRENT_SLOT_SPRITE_INDEX = 1;
    static constexpr size_t STAMPED_SLOT_SPRITE_INDEX = 2;
    static constexpr int64_t FIFTEEN_MINUTES = 900'000;

    void UpdateLives();
    void RefreshTasksPanel();
    void UpdateGrandPriceSlotSprite();
    void SetGrandPriceSprite(size_t index);
    void SetupTextField();
    void TellThatItShows() const;

    void TryPlayStampAnimation();
    void MoveStampTo(int32_t listPosition);
    void ClaimStampedSpot(bool isSeen);
    void TurnOnCurrentSlot();
    StampCardEventScrollObject *Slot(int32_t listPosition) const;

    void UpdateTimeRemaining();
    void CheckIfEndCurrentStampGame(bool isTimeUp);
    std::string GetScrollAnimationTrigger(bool isTimeUp) const;
    void StopTicking();
    void Stop();
    void OnLastScrollObjectStatus(const LastScrollObjectStatusEvent &event);

    Ref<ListView> slots;
    // As many as a card can have.
    std::vector<Ref<StampCardEventLife>> hearts;
    Ref<Label> grandPrice;
    Ref<Label> grandPriceSpotIndex;
    Ref<Image> grandPriceImage;
    std::vector<Ref<Sprite>> grandPriceSprite;
    Ref<Label> timeLeft;
    Ref<Image> timerBg;
    Ref<Animator> animator;
    // The stamp.
    Ref<Transform> stampObjRec;
    Ref<Button> infoButton;
    Ref<Material> currentSlotFontMaterial;
    Ref<StampCardContainerResizer> resizer;
    // Over the end of the list, where it goes on.
    Ref<Image> shadowImage;
    Ref<Norvex::VibrationDefinition> peekVibrationDefinition;

    Norvex::ServiceRef<Norvex::SecondTicker> secondTicker;
    BindableObjectLocation bindableLocation = BindableObjectLocation::PRE_LEVEL_STAMP_CARD;
    StampCardSpotNumber grandPriceNumber;
    // While there is time.
    Color timerColor;
    Routine scrolling;
    Routine turningOn;
    // A heart breaks, and its clip has not led to the end check yet.
    bool terminationAnimationEventSkipped = false;
    // Where the stamp lands, while it is on its way.
    std::optional<int32_t> stampingSlot;
    Norvex::BusHandlers handlers;
};

}
