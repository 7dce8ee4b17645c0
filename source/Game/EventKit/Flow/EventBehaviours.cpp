#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/SeenProgress.h"
#include "Game/Map/IMapPages.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/Priority.h"
#include "Engine/Utilities/StateActions.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/LeadsOn.h"

#include <deque>

// States of the game's flow in which live events show their popups. Waiting events are remembered by their ids, since
// an event may end while another one shows its popups.
namespace Tarrowby {

using namespace Norvex;

static IEventModelManager::Events EventsInFlow() {
    const ServiceRef<IEventModelManager> events;
    return events ? events->AllEvents() : IEventModelManager::Events();
}

// After a win, lets all events count the level, and then show their progress one after the other. At the end it sets
// the animator's trigger "Affirmative".
class EventProgressBehaviour : public AbstractStateAction {
public:
    static void Describe(TypeDescription<EventProgressBehaviour> type) { type.Base<AbstractStateAction>(); }

protected:
    void PerformAction(Animator &flow) override {
        if (const ServiceRef<IEventTrackingController> tracking; tracking)
            tracking->TrackProgress();
        IEventModelManager::Events models = EventsInFlow();
        std::ranges::stable_sort(models, PriorityComparer(),
                                 [](IEventModel *model) { return dynamic_cast<const IPriority *>(model); });
        Begin(&flow, models);
    }
    virtual IUIFlow *FlowOf(const IEventModel &model) const { return model.GetComponent<ILevelWonEvenUIFlow>(); }
    // Whether to stop now, and leave the events that haven't had their turn for the next time.
    virtual bool IsPutOff() const { return false; }
    virtual void Exit() {
        isUnderWay = false;
        if (animator)
            animator->SetTrigger(GameControllerState::AFFIRMATIVE);
    }

    // Lets these events show their progress in turn, then sets the trigger "Affirmative" on `flow`, which may be null.
    void Begin(Animator *flow, const IEventModelManager::Events &models) {
        animator = flow;
        isUnderWay = true;
        eventsToProcess.clear();
        std::ranges::transform(models, std::back_inserter(eventsToProcess), &IEventModel::Id);
        ProcessQueue();
    }

    Ref<Animator> animator;
    bool isUnderWay = false;

private:
    void ProcessQueue() {
        while (!eventsToProcess.empty() && !IsPutOff()) {
            const IEventModel *model = ServiceRef<IEventModelManager>()->GetEventById(eventsToProcess.front());
            eventsToProcess.pop_front();
            if (IUIFlow *next = model ? FlowOf(*model) : nullptr)
                return next->BeginOrSkip(Delegate(this, &EventProgressBehaviour::ProcessQueue));
        }
        Exit();
    }

    std::deque<std::string> eventsToProcess;
};
DESCRIBED_TYPE(EventProgressBehaviour, "Tarrowby.EventProgressBehaviour")

// Lets the events show their progress on the map, one after the other.
class MapEventProgressBehaviour final : public EventProgressBehaviour, public IGreetingState {
public:
    static void Describe(TypeDescription<MapEventProgressBehaviour> type) { type.Base<EventProgressBehaviour>(); }

private:
    void PerformAction(Animator &flow) override {
        const ServiceRef<Greeting> greeting;
        if (isUnderWay && greeting->IsEntering()) {
            // The events are already showing their popups, which were opened outside of this state. So this state only
            // waits for their end.
            animator = &flow;
            return;
        }
        isTooEarly = !greeting->HasAnswers();
        Begin(&flow, isTooEarly ? IEventModelManager::Events() : EventsInFlow());
    }
    Routine GoOn() override {
        isTooEarly = false;
        Greeting::Open(GameControllerState::MAP_PROGRESS, {this, [this] { Begin(nullptr, EventsInFlow()); }});
        co_return;
    }
    IUIFlow *FlowOf(const IEventModel &model) const override { return model.GetComponent<IMapProgressEventUIFlow>(); }
    bool IsPutOff() const override { return IMapPages::IsOnOtherPage(); }
    void Exit() override {
        const bool isSeen = !IsPutOff() && !isTooEarly;
        // The flow goes on first, so that an event that fails can't stop it.
        EventProgressBehaviour::Exit();
        if (isSeen)
            RefreshLastProgress();
    }

    bool isTooEarly = false;
};
DESCRIBED_TYPE(MapEventProgressBehaviour, "Tarrowby.MapEventProgressBehaviour")

// Shows the end of the competitions that have ended since the flow was last here, except those whose rewards another
// flow shows. Then sets the trigger "PVPEventEndComplete".
class PVPEventEndBehaviour final : public AbstractStateAction, public IGreetingState {
public:
    static void Describe(TypeDescription<PVPEventEndBehaviour> type) { type.Base<AbstractStateAction>(); }

private:
    void OnEnabled(Animator &) override {
        Services::Event()->AddEventHandler<PVPEventShowEndFlow>(this, &PVPEventEndBehaviour::OnEventEnded);
        Services::Event()->AddEventHandler<EventRewardUIFlowAdded>(this, &PVPEventEndBehaviour::OnRewardFlowAdded);
    }
    void OnEventEnded(PVPEventShowEndFlow &event) {
        if (Find(event.EventId))
            eventsToProcess.push_back(event.EventId);
    }
    void OnRewardFlowAdded(EventRewardUIFlowAdded &event) {
        if (const auto first = std::ranges::find(eventsToProcess, event.EventId); first != eventsToProcess.end())
            eventsToProcess.erase(first);
    }

    void PerformAction(Animator &flow) override {
        animator = &flow;
        ProcessQueue();
    }
    Routine GoOn() override {
        if (!eventsToProcess.empty())
            ServiceRef<Greeting>()->Enter(GameControllerState::PVP_END_EVENT_FLOW_STATE);
        co_return;
    }
    void ProcessQueue() {
        // Stops if a popup has led to another page or state, except for a visit to the store.
        while (!eventsToProcess.empty() && !IMapPages::IsOnOtherPage() &&
               LeadsOn(*animator, GameControllerState::PVP_EVENT_END_COMPLETE).value_or(false)) {
            const IComponentHolder *model = Find(eventsToProcess.front());
            eventsToProcess.pop_front();
            if (IUIFlow *next = model ? model->GetComponent<IPvpEndEventUIFlow>() : nullptr)
                return next->BeginOrSkip(Delegate(this, &PVPEventEndBehaviour::ProcessQueue));
        }
        animator->SetTrigger(GameControllerState::PVP_EVENT_END_COMPLETE);
    }
    static const IComponentHolder *Find(std::string_view id) {
        const ServiceRef<IPVPModelManager> competitions;
        return competitions ? competitions->GetById(id) : nullptr;
    }

    Ref<Animator> animator;
    std::deque<std::string> eventsToProcess;
};
DESCRIBED_TYPE(PVPEventEndBehaviour, "Tarrowby.PVPEventEndBehaviour")

}
