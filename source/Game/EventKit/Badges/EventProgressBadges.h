#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/Levels/Badges/ProgressBadges.h"

#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Label;
}

// Base classes of the badges that show a live event's progress on the popups and sliders of a level.
namespace Tarrowby {

class AbstractEventProgressBadge : public AbstractModelProgressBadge<Norvex::IEventModel> {
public:
    const Norvex::ModelKind &ModelType() const override { return EventType; }
    Norvex::IEventModel *EventModel() const { return Model(); }

    static void Describe(TypeDescription<AbstractEventProgressBadge> type);

private:
    Norvex::ModelKind EventType;
};

// The base of progress badges that show their event as soon as they are initialised.
class BaseEventProgressBadge : public AbstractEventProgressBadge {
public:
    using AbstractEventProgressBadge::Initialize;
    void Initialize(Norvex::IEventModel &model, int32_t context) override;

    static void Describe(TypeDescription<BaseEventProgressBadge> type);

protected:
    bool CanShowContextAchievements(Norvex::IEventModel &model) override;
    bool CanShowWinProgress(Norvex::IEventModel &model) override;
    bool CanShowLoseProgress(Norvex::IEventModel &model) override;

    // Whether the offer of more moves may show the event. The event must have a reminder of what is at stake and, if
    // the configuration asks for that, the level must be nearly won.
    static bool IsEligibleForLossAversion(const Norvex::IEventModel &model);

    // The model as a T, or null.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(Model());
    }
    // Hides the icon until its sprite is loaded.
    static void LoadIcon(Hostside::Image &icon, const WeakReference &sprite);

private:
    static bool GoalCompletionPercentReached();
};

// The base of badges that also pass their quest on to the components that show one.
class BaseQuestProgressBadge : public BaseEventProgressBadge, public Norvex::IComponentBinderOf<IBaseQuestModel *> {
public:
    using BaseEventProgressBadge::Initialize;
    void Initialize(Norvex::IEventModel &model, int32_t context) override;
    void BindComponents() override;

    static void Describe(TypeDescription<BaseQuestProgressBadge> type);

protected:
    IBaseQuestModel *QuestModel() const { return dynamic_cast<IBaseQuestModel *>(Model()); }
};

}
