/*
 * Turns the use of a booster into a boost reward and its display. Apply lets the manager grant or
 * announce the reward and queues a command with the result. The handler later plays that command
 * by passing it to the binder registered for the event. A BoostARewardDooberAnimCompleted event
 * ends the display, sent by the binder or, if it can't show anything, by the handler.
 */
#include "Game/RewardBoost/BoostAReward.h"

#include "Game/RewardBoost/BoostARewardBinder.h"
#include "Game/RewardBoost/IBoostARewardManager.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

BoostARewardCommand &BoostARewardCommand::Set(const std::string &booster, const std::string &eventType, int32_t start,
                                              int32_t end, int32_t granted, uint32_t milliseconds) {
    // The parameters have the same order as the arguments that Apply gives to Enqueue. The delay
    // is a field of the base class.
    boosterName = booster;
    timeboxEventType = eventType;
    startValue = start;
    endValue = end;
    amount = granted;
    delay = milliseconds;
    return *this;
}

bool BoostAReward::Apply(MatchGame::Queue &queue) {
    // The manager changes the player's real balance and saves it, so a cloned simulator or a queue
    // that is wanted but not recording must not reach it.
    const bool isLookAhead = simulator->IsClone() || (queue.IsWanted() && !queue.IsRecording());
    const Norvex::ServiceRef<IBoostARewardManager> manager;
    const auto reward = !isLookAhead && manager ? manager->ApplyBoostReward(settings.booster) : nullptr;
    // The values are copied into a queued command of its own, because the manager's command is
    // destroyed when this method returns.
    if (reward)
        queue.Enqueue<BoostARewardCommand>(MatchGame::InSeries, reward->boosterName, reward->timeboxEventType,
                                           reward->startValue, reward->endValue, reward->amount, reward->delay);
    return reward != nullptr;
}

class BoostARewardCommandHandler final : public MatchGame::Handler<BoostARewardCommand> {
public:
    static void Describe(TypeDescription<BoostARewardCommandHandler>) {}

protected:
    void Handle(BoostARewardCommand &command, MatchGame::BoardController &, const Action &onComplete) override {
        BoostARewardDooberAnimCompleted arrival;
        arrival.StartValue = command.startValue;
        arrival.EndValue = command.endValue;
        arrival.Amount = command.amount;

        const Norvex::ServiceRef<IBoostARewardManager> manager;
        const Component *button = manager ? manager->GetBoosterButton(command.boosterName) : nullptr;
        BoostARewardBinder *binder = manager ? manager->GetComponent(command.timeboxEventType) : nullptr;
        // If Receive returns true, the binder has taken over both the event and onComplete. Doing
        // either here as well would announce the reward twice or continue the board too early.
        if (button && binder && binder->Receive(arrival, *button->GetTransform(), onComplete))
            return;
        // Sent even if nothing could be shown, because moves are granted at this event.
        Norvex::Services::Event()->Dispatch(arrival);
        onComplete();
    }
};

void BoostARewardSettings::Describe(TypeDescription<BoostARewardSettings> type) {
    type.Base<MechanicSettings>().Fields<&BoostARewardSettings::booster>();
}
DESCRIBED_TYPE(MatchGame::MechanicDefinitionOf<BoostAReward>, "Tarrowby.BoostARewardDefinition")
DESCRIBED_TYPE(MatchGame::HandlerDefinitionOf<BoostARewardCommandHandler>,
               "Tarrowby.BoostARewardCommandHandlerDefinition")

}
