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
    // Where it stands, as part of the meter.
    float segmentPercent = 0;

    void Bind() override {}
    void Unbind() override { Host()->SetActive(false); }

    // To the right, by that part of the meter's width.
    void Offset(float offsetPercent);
    // After Show: the last one has its icon in a place of its own.
    void SetLastItem();
    // The meter has reached it while the player looks on.
    void PlayFX();

    void Show(bool withLine);
    void ShowGoal(int32_t amount, bool isReached);
    // A plain black square for none.
    void ShowIcon(Sprite *sprite);
    // The same, once the picture has come.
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
    // Only the picture that was asked for last is shown.
    uint32_t iconRequest = 0;
};

// Shows how many pieces have been collected, and the milestones that bring rewards. The bar fills from where the player
// saw it last.
class CollectionProgressEventPopup : public EventPopup {
public:
    void BindComponents() override;
    void OnShowComplete() override;

    static void Describe(TypeDescription<CollectionProgressEventPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;

    virtual void PopulateTexts();
    virtual void UpdateProgressBarAndPointer(float progress);
    virtual void PopulateMeterItems();
    // Where on the meter the milestone stands, which is counted from 1.
    virtual float GetSubQuestMeterOffset(const IQuestForPieces &subQuest, int32_t index, int32_t totalAmountSofar,
                                         int32_t totalAmount) const;
    virtual Routine RunMeterAnimations(bool debugAllowBackward);
    virtual void UpdateQuestTimer();

    // By amounts: for events whose milestones don't stand evenly.
    static float OffsetByAmount(int32_t totalAmountSofar, int32_t totalAmount) {
        return totalAmount > 0 ? float(totalAmountSofar) / float(totalAmount) : 0;
    }

private:
    struct Milestone {
        Ref<BaseQuestModel> quest;
        // The same quest.
        Ref<IQuestForPieces> pieces;
    };

    int32_t Amount() const;
    // Some of the quest's steps may be none, or of another kind: then there is nothing to fill in.
    std::vector<Milestone> FindMilestones() const;
    float MeterPositionOf(size_t index, int32_t soFar, int32_t total, float previous) const;
    void ShowRewardIcon(CollectionProgressMeterItem &item, const BaseQuestModel &quest);
    // Where the bar ends now, or did when the player saw it last.
    float GetProgressForUI(bool current);
    void TakeAmounts();

    void CreateDebugControls();
    int32_t BoardStatistic() const;
    void DebugSetCollected(int32_t value);

    Ref<Label> timerText;
    Ref<CollectionProgressMeterItem> meterItem;
    Ref<PopupQuestPointer> pointer;
    // Also for milestones without rewards.
    bool forceGenericBoxAsRewardIcon = false;
    Ref<Transform> debugPlusButtonTransform;
    Ref<Transform> debugMinusButtonTransform;
    Ref<Transform> debugTextBoxTransform;
    // Milestones keep at least that part of the meter between them; 0 leaves them where they are.
    float debunchingDistance = 0;

    Ref<BaseQuestModel> questModel;
    std::vector<Milestone> milestones;
    // Kept from one opening to the next. The first ones show the milestones.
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
