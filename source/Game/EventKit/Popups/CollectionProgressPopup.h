#pragma once

#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Popups/QuestPopupParts.h"
#include "Game/EventKit/Quests/IQuestForPieces.h"

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

class BaseQuestModel;

// A milestone on the meter.
class CollectionProgressMeterItem final : public Norvex::AbstractBindableComponent {
public:
    // Where the milestone stands on the meter, from 0 to 1.
    float segmentPercent = 0;

    void Bind() override {}
    void Unbind() override { Host()->SetActive(false); }

    // Moves the milestone to the right by a part of the meter's width, from 0 to 1.
    void Offset(float offsetPercent);
    // Moves the icon to its place at the last milestone, which differs from the others. To be called after Show.
    void SetLastItem();
    // Called when the meter reaches the milestone.
    void PlayFX();

    void Show(bool withLine);
    void ShowGoal(int32_t amount, bool isReached);
    // Null shows a plain black square.
    void ShowIcon(Sprite *sprite);
    // Shows the icon once its picture is loaded.
    void LoadIcon(const WeakReference &picture);
    void HideIcon();

    static void Describe(TypeDescription<CollectionProgressMeterItem> type);

protected:
    void OnCreated() override;

private:
    Routine ShowCheckmark();

    Ref<SceneObject> IconContainer;
    Ref<Image> Icon;
    Ref<Image> hashLine;
    Ref<Image> Checkmark;
    Ref<ParticleSystem> particles;
    Ref<Label> Amount;
    Ref<RectTransform> parentTransform;
    Ref<ClipPlayer> checkmarkAnimationComponent;
    Ref<ClipPlayer> iconAnimationComponent;
    Ref<Norvex::SoundDefinition> soundDefinition;
    Ref<SceneObject> iconAndCheckmarkContainer;
    Vector3 lastItemPosition;

    Vector3 iconPosition;
    // The number of the last request for an icon. Pictures of earlier requests aren't shown.
    uint32_t iconRequest = 0;
};

// Shows how many pieces have been collected, and the milestones that bring rewards. The bar fills from where the player
// saw it last.
class CollectionProgressEventPopup : public EventPopup {
public:
    void BindComponents() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<CollectionProgressEventPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;

    virtual void PopulateTexts();
    virtual void UpdateProgressBarAndPointer(float progress);
    virtual void PopulateMeterItems();
    // The place of a milestone on the meter, from 0 to 1. The index counts from 1.
    virtual float GetSubQuestMeterOffset(const IQuestForPieces &subQuest, int32_t index, int32_t totalAmountSofar,
                                         int32_t totalAmount) const;
    virtual Routine RunMeterAnimations(bool debugAllowBackward);
    virtual void UpdateQuestTimer();

    // The place of a milestone by its amount, for events whose milestones aren't spaced evenly.
    static float OffsetByAmount(int32_t totalAmountSofar, int32_t totalAmount) {
        return totalAmount > 0 ? float(totalAmountSofar) / float(totalAmount) : 0;
    }

private:
    struct Milestone {
        Ref<BaseQuestModel> quest;
        // The same quest as an IQuestForPieces.
        Ref<IQuestForPieces> pieces;
    };

    int32_t Amount() const;
    // Returns an empty list if one of the quest's steps is missing, or is of another class.
    std::vector<Milestone> FindMilestones() const;
    float MeterPositionOf(size_t index, int32_t soFar, int32_t total, float previous) const;
    void ShowRewardIcon(CollectionProgressMeterItem &item, const BaseQuestModel &quest);
    // The filled part of the bar: the current one, or the one that the player saw last.
    float GetProgressForUI(bool current);
    void TakeAmounts();

    void CreateDebugControls();
    int32_t BoardStatistic() const;
    void DebugSetCollected(int32_t value);

    Ref<Label> timerText;
    Ref<CollectionProgressMeterItem> meterItem;
    Ref<PopupQuestPointer> pointer;
    // Whether milestones without rewards show a box, too.
    bool forceGenericBoxAsRewardIcon = false;
    Ref<Transform> debugPlusButtonTransform;
    Ref<Transform> debugMinusButtonTransform;
    Ref<Transform> debugTextBoxTransform;
    // The least distance between two milestones, as a part of the meter's width; 0 leaves them where they are.
    float debunchingDistance = 0;

    Ref<BaseQuestModel> questModel;
    std::vector<Milestone> milestones;
    // The markers of the milestones. They are reused at the next opening, so there may be more markers than milestones.
    std::vector<Ref<CollectionProgressMeterItem>> meterItems;
    float animateProgressFrom = 0;
    float animateProgressTo = 0;
    int32_t lastProgressAmount = 0;
    int32_t currentProgressAmount = 0;
    int32_t debugQuestStartAmount = 0;
};

template <std::derived_from<EventPopupConfig> TConfig>
using CollectionProgressPopup = BasePopup<TConfig, CollectionProgressEventPopup>;

}
