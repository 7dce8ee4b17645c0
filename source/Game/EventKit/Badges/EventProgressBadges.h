#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/Levels/Badges/ProgressBadges.h"

#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Label;
}

// The bases of the badges with which live events tell, on the cards around a level, how far the player has come.
namespace Tarrowby {

class AbstractEventProgressBadge : public AbstractModelProgressBadge<Norvex::IEventModel> {
public:
    const Norvex::ModelKind &ModelType() const override { return EventType; }
    Norvex::IEventModel *EventModel() const { return Model(); }

    static void Describe(TypeDescription<AbstractEventProgressBadge> type);

private:
    Norvex::ModelKind EventType;
};

// It shows what Refresh draws, from the beginning on.
class BaseEventProgressBadge : public AbstractEventProgressBadge {
public:
    using AbstractEventProgressBadge::Initialize;
    void Initialize(Norvex::IEventModel &model, int32_t context) override;

    static void Describe(TypeDescription<BaseEventProgressBadge> type);

protected:
    bool CanShowContextAchievements(Norvex::IEventModel &model) override;
    bool CanShowWinProgress(Norvex::IEventModel &model) override;
    bool CanShowLoseProgress(Norvex::IEventModel &model) override;

    // For the offer of more moves: the event has a reminder of what is at stake, and the level is nearly won where that
    // is asked for.
    static bool IsEligibleForLossAversion(const Norvex::IEventModel &model);

    // The model, if it is of this family.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(Model());
    }
    // The icon is not seen before its sprite is there.
    static void LoadIcon(Hostside::Image &icon, const WeakReference &sprite);

private:
    static bool GoalCompletionPercentReached();
};

// Also gives its quest to those of its parts that show one.
class BaseQuestProgressBadge : public BaseEventProgressBadge, public Norvex::IComponentBinderOf<IBaseQuestModel *> {
public:
    using BaseEventProgressBadge::Initialize;
    void Initialize(Norvex::IEventModel &model, int32_t context) override;
    void BindComponents() override;

    static void Describe(TypeDescription<BaseQuestProgressBadge> type);

protected:
    // None where the event is no quest.
    IBaseQuestModel *QuestModel() const { return dynamic_cast<IBaseQuestModel *>(Model()); }
};

}
