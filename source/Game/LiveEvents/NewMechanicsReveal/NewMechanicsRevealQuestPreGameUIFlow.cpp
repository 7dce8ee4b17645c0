/*
 * Plays the cake drop as a step before a level and passes the flow's completion callback to that
 * effect, or completes at once when there is nothing to show. The event model comes in through
 * SetEventModel, which has to run before Begin for the effect to play.
 */
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows a super rainbow cake dropping into the level, if the open portal gives the player one.
class NewMechanicsRevealQuestPreGameUIFlow final : public AbstractEventPreGameUIFlow, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }

    void Begin(Action onComplete, std::string) override {
        // The cast gives null for a missing model as well as for an event of another type, so both
        // simply complete the step.
        const auto *reveal = dynamic_cast<const INewMechanicsRevealQuestModel *>(eventModel);
        if (reveal && reveal->IsPortalOpen() && reveal->FreeSuperRainbowCakeEnabled())
            Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(WendalCanvasEffectType::MMB_SRC_DROP,
                                                                                  onComplete);
        else if (onComplete)
            onComplete();
    }

    static void Describe(TypeDescription<NewMechanicsRevealQuestPreGameUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    int32_t Priority() const override { return AbstractEventPreGameUIFlowPriorities::NEW_MECHANICS_REVEAL; }

    // Not owned: this class only stores the pointer and never deletes it.
    Norvex::IEventModel *eventModel = nullptr;
};
DESCRIBED_TYPE(NewMechanicsRevealQuestPreGameUIFlow, "Tarrowby.NewMechanicsRevealQuestPreGameUIFlow")

}
