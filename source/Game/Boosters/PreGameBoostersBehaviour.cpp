/*
 * Runs three stages in a fixed order: the inventory boosters, the pre-game flows of the active
 * live events, and the timed boosters. Each stage is handed a delegate that starts the next, so
 * control comes back here between them. The last delegate sets the trigger that lets the flow go
 * on; a stage that did not report back would hold the flow in this state.
 */
#include "Game/Boosters/PreGameInventoryBoosterUIFlow.h"
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Flow/IGameController.h"
#include "MatchGame/Presentation/IBoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Applies the boosters that the player brings into the level: from his stock, from live events, and timed ones. Then
// sets the flow's trigger "FinishedPGBs".
class PreGameBoostersBehaviour final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PreGameBoostersBehaviour> type) {
        type.Base<AbstractStateAction>().Fields<&PreGameBoostersBehaviour::boosterSpawnParameter>();
    }

private:
    // Built here and not in PerformAction, since it listens for the level load from its
    // constructor on. PerformAction dereferences it unchecked, so enabling has to come first.
    void OnEnabled(Animator &) override { preGameInventoryBoosterUIFlow.emplace(boosterSpawnParameter); }

    void PerformAction(Animator &flow) override {
        // Set even if the game is over, or the flow would come back here for ever.
        flow.SetBool(GameControllerState::HANDLED_PGBS, true);
        if (Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->IsGameOver())
            return flow.SetTrigger(GameControllerState::FINISHED_PGBS);
        animator = &flow;
        // Collected before the inventory flow begins, so an event that becomes active while
        // boosters are landing is not included.
        CollectEventFlows();
        preGameInventoryBoosterUIFlow->Begin(Delegate(this, &PreGameBoostersBehaviour::ProcessQueue));
    }
    void CollectEventFlows() {
        eventsToProcess.clear();
        const Norvex::ServiceRef<Norvex::IEventModelManager> events;
        for (const Norvex::IEventModel *model : events ? events->AllEvents() : Norvex::IEventModelManager::Events()) {
            if (auto *flow = model->GetComponent<AbstractEventPreGameUIFlow>(); flow && model->IsActive())
                eventsToProcess.emplace_back(flow);
        }
        // Highest priority first. Equal ones keep the order in which they were listed: 1, 5, 5
        // becomes 5, 5, 1.
        std::ranges::stable_sort(eventsToProcess, std::greater(), [](const auto &flow) { return flow->GetPriority(); });
    }
    void ProcessQueue() {
        // Removes events that have ended meanwhile.
        std::erase(eventsToProcess, nullptr);
        if (eventsToProcess.empty())
            return preGameTimedBoosterUIFlow.Begin(Delegate(this, &PreGameBoostersBehaviour::OnFlowComplete));
        // Taken off the queue before it begins, so that the callback, even if it comes at once,
        // finds the next event in front and not this one again.
        const Ref<AbstractEventPreGameUIFlow> next = eventsToProcess.front();
        eventsToProcess.pop_front();
        next->BeginOrSkip(Delegate(this, &PreGameBoostersBehaviour::ProcessQueue));
    }
    void OnFlowComplete() {
        animator->SetTrigger(GameControllerState::FINISHED_PGBS);
        Norvex::Services::Event()->Dispatch<PreGameBoostersFlowComplete>();
    }

    Ref<Norvex::AnimatorViewParameter> boosterSpawnParameter;

    Ref<Animator> animator;
    std::optional<PreGameInventoryBoosterUIFlow> preGameInventoryBoosterUIFlow;
    std::deque<Ref<AbstractEventPreGameUIFlow>> eventsToProcess;
    PreGameTimedBoostersUIFlow preGameTimedBoosterUIFlow;
};
DESCRIBED_TYPE(PreGameBoostersBehaviour, "Tarrowby.PreGameBoostersBehaviour")

}
