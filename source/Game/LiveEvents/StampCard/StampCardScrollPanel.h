#pragma once

#include "Game/LiveEvents/StampCard/StampCardEventLife.h"
#include "Game/LiveEvents/StampCard/StampCardEventScrollObject.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"
#include "Game/UI/Lists/ListView.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class StampCardEventGemModel;
struct LastScrollObjectStatusEvent;

// Implemented by objects that need to know on which screen they are shown.
class IBindableObjectLocationBinder {
public:
    virtual ~IBindableObjectLocationBinder() = default;
    virtual void BindLocation(BindableObjectLocation location) = 0;
};

// A slot in the UI that tells the objects in it on which screen they are shown.
class StampCardPanelBindableManager final : public ModelBindableObjectManager {
public:
    static void Describe(TypeDescription<StampCardPanelBindableManager> type);

protected:
    void BindCustomContextToObject(BindableObject &object) override;
};

// Makes the frame of the card's list as wide as its spots need, up to maxVisibleItems.
class StampCardContainerResizer final : public Component {
public:
    void UpdateSize(int32_t childCount) const;
    // The width that the frame needs around a list of `childCount` spots.
    float GetOffsets(int32_t childCount) const;

    static void Describe(TypeDescription<StampCardContainerResizer> type);

private:
    Ref<RectTransform> outerContainer;
    float elementWidth = 0;
    int32_t maxVisibleItems = 4;
    // The numbers in these names count the grand prize, too, which stands outside the list.
    float TwoSlotsOffsets = 0;
    float ThreeSlotsOffsets = 0;
    float FourSlotsOffSets = 0;
    float FiveSloatsOffsets = 0;
};

// The stamp card: spots, grand prize, hearts and time. Before a level, it shows which heart has broken, and ends the
// card with the last one. After a win, it stamps the spot and pays its reward.
//
// The animator needs the triggers "Stamp", "Lose" and "LoseTimeUp"; for cards with two to four spots, also
// "Lose2Slots", "LoseTimeUp2Slots" and so on. The clip of "Stamp" must call OnMarkSlotCompleted as the stamp lands.
class StampCardScrollPanel final : public Norvex::AbstractModelBindableObject<StampCardEventGemModel>,
                                   public IBindableObjectLocationBinder {
public:
    void BindLocation(BindableObjectLocation location) override { bindableLocation = location; }
    void Activate() override;
    void Deactivate() override;

    // Opens the info popup over everything.
    void ShowInfoScreen();

    // Called by animation clips.
    void OnMarkSlotCompleted();
    void PlayPeekVibration() const;

    static void Describe(TypeDescription<StampCardScrollPanel> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    // The indices of the grand prize's sprites.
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
    void Stop();
    void OnLastScrollObjectStatus(const LastScrollObjectStatusEvent &event);

    Ref<ListView> slots;
    // One for each heart that a card can have.
    std::vector<Ref<StampCardEventLife>> hearts;
    Ref<Label> grandPrice;
    Ref<Label> grandPriceSpotIndex;
    Ref<Image> grandPriceImage;
    std::vector<Ref<Sprite>> grandPriceSprite;
    Ref<Label> timeLeft;
    Ref<Image> timerBg;
    Ref<Animator> animator;
    Ref<Transform> stampObjRec;
    Ref<Button> infoButton;
    Ref<Material> currentSlotFontMaterial;
    Ref<StampCardContainerResizer> resizer;
    // Shown over the end of the list while the last spot is out of sight.
    Ref<Image> shadowImage;
    Ref<Norvex::VibrationDefinition> peekVibrationDefinition;

    BindableObjectLocation bindableLocation = BindableObjectLocation::PRE_LEVEL_STAMP_CARD;
    StampCardSpotNumber grandPriceNumber;
    // The colour of the timer before time runs short.
    Color timerColor;
    Routine scrolling;
    Routine turningOn;
    // Whether a heart has broken since the panel last checked if the card is over. Stop() then checks it, in case the
    // heart's animation was cut short.
    bool terminationAnimationEventSkipped = false;
    // The index of the spot that is being stamped, until the stamp lands.
    std::optional<int32_t> stampingSlot;
    Norvex::BusHandlers handlers;
};

}
