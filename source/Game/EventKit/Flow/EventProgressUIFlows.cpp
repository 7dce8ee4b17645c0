/*
 * Builds the popup queues that show an event's progress, milestones and rewards. Each CreateQueue
 * reads the event model through optional interfaces, so a model that lacks one just skips that
 * step, and the order of the enqueue calls sets the order of the popups. Flows with rewards gather
 * their sources from the event, its sub-quests and its competition, and announce when they have
 * added a rewards view. One-time popups are guarded by flags on the model, which are cleared while
 * the queue is built.
 */
#include "Game/EventKit/Flow/EventProgressUIFlows.h"

#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Events/LiveEvents.h"
#include "Game/UI/Sequences/UnaskedPopups.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool BaseEventProgressUIFlow::ShouldShowProgress(const IProgressEvent &event) const {
    switch (showProgressType) {
    case ShowProgressType::HasProgressed:
        return ShouldShowHasProgressed(event);
    case ShowProgressType::MilestonReached:
        return ShouldShowMilestoneReached(event);
    }
    // Reached only if the setting holds a value outside the enum's cases; then nothing is shown.
    return false;
}

void BaseEventProgressUIFlow::CreateQueue() {
    if (const auto event = ModelAs<IProgressEvent>(); event && ShouldShowProgress(*event))
        EnqueueCopyOf(infoPopupConfig);
}

// --- Flows with rewards ---

BaseEventProgressWithRewardsUIFlow::~BaseEventProgressWithRewardsUIFlow() = default;

IRewardFlowManager::Sources BaseEventProgressWithRewardsUIFlow::RewardSources() const {
    IRewardFlowManager::Sources sources;
    // Skips events that are null or have no source. A quest with its own source and two
    // sub-quests, of which one has a source, yields two entries.
    const auto add = [&](IEventModel *event) {
        if (IRewardSource *source = event ? event->RewardSource() : nullptr)
            sources.push_back(source);
    };
    add(EventModel());
    const ServiceRef<IQuestModelManager> quests;
    if (const auto quest = ModelAs<IQuestModel>(); quest && quests)
        for (const std::string &id : quest->SubQuestIds())
            add(quests->GetQuestById<IEventModel>(id));
    // The competition appends to the same list itself, so its sources come last and don't pass
    // through the filter above.
    if (const auto competition = ModelAs<IBasicPVPModel>())
        competition->AddCustomRewardSourcesAfterLeaderboard(sources);
    return sources;
}

AbstractRewardUIFlow::RewardConfig BaseEventProgressWithRewardsUIFlow::RewardPopupConfig() {
    // Null turns the reward popup off, and NameRewardsAfterEvent then has nothing to rename.
    return useRewardPopup ? AbstractRewardUIFlow::RewardPopupConfig() : nullptr;
}

bool BaseEventProgressWithRewardsUIFlow::AddRewardsView() {
    // The announcement goes out only if a view was really added. PVPEventEndBehaviour listens for
    // it and drops this event from its queue, so that the end isn't shown by both flows.
    if (!AbstractRewardUIFlow::AddRewardsView())
        return false;
    EventRewardUIFlowAdded added;
    added.EventId = EventModel()->Id();
    Services::Event()->Dispatch(added);
    return true;
}

void BaseEventProgressWithRewardsUIFlow::CreateQueue() {
    const auto event = ModelAs<IProgressEvent>();
    // A milestone is enough by itself. Without one, the info popup needs both the setting and
    // rewards to show; if the setting is off, only the rewards view is added.
    if (event && (event->MilestoneReached() || (alwaysShowInfoPopupWithRewards && HasRewardsToShow())))
        EnqueueInfo();
    AddRewardsView();
}

void BaseEventProgressWithRewardsUIFlow::NameRewardsAfterEvent() {
    const RewardConfig config = RewardPopupConfig();
    if (!config)
        return;
    const IRewardSource *source = EventModel() ? EventModel()->RewardSource() : nullptr;
    // A missing source and a source without a name both give an empty title. Callers run this
    // before AddRewardsView, so the names are in place when the view is added.
    config->title = source ? source->DisplayName().value_or("") : "";
    config->subTitle.clear();
}

void EventRewardsOnlyMapUIFlow::CreateQueue() {
    NameRewardsAfterEvent();
    AddRewardsView();
    if (const auto event = ModelAs<IFinalPopup>(); event && event->CanShowFinalPopup()) {
        // Cleared when the popup is queued, not when it is seen, so building the queue again
        // doesn't repeat it.
        event->SetCanShowFinalPopup(false);
        EnqueueInfo();
    }
}

void MapProgressEventUIFlow::CreateQueue() {
    NameRewardsAfterEvent();
    // If enough popups have opened by themselves on this return to the map, a milestone waits for the next return.
    if (const auto progressed = ModelAs<IProgressEvent>()) {
        // Rewards ignore the limit on unasked popups. With no rewards and a milestone reached,
        // Left() at 1 makes the popup due, while Left() at 0 makes it wait.
        const bool isDue = HasRewardsToShow() || (progressed->MilestoneReached() && UnaskedPopups::Left() > 0);
        const auto popups = FindService<UnaskedPopups>();
        // The id is kept only while a milestone is really waiting. In all other cases it is
        // erased, so an entry from an earlier return to the map can't linger. Without the service
        // only this bookkeeping is skipped.
        if (popups && !isDue && progressed->MilestoneReached())
            popups->waitingMilestones.insert(EventModel()->Id());
        else if (popups)
            popups->waitingMilestones.erase(EventModel()->Id());
        if (isDue)
            EnqueueInfo();
    }
    if (const auto event = ModelAs<IFinalPopup>(); event && event->CanShowFinalPopup()) {
        event->SetCanShowFinalPopup(false);
        EnqueueCopyOf(finalPopupConfig);
    }
    // Comes after the info and final popups, and before the popup that follows the rewards.
    AddRewardsView();
    const auto event = ModelAs<IAfterRewardsPopup>();
    // The config is tested before the flag is cleared, so an event whose flow has no such popup
    // keeps its flag.
    if (event && event->CanShowAfterRewardsPopup() && postRewardPopupConfig) {
        event->SetCanShowAfterRewardsPopup(false);
        EnqueueCopyOf(postRewardPopupConfig);
    }
}

void AbstractQuestStateBasedMapProgressEventUIFlow::CreateQueue() {
    const auto quest = ModelAs<IQuestModel>();
    if (!quest)
        return;
    // Each state has its own hook for subclasses to fill the queue. A state that isn't listed
    // queues nothing.
    switch (quest->State()) {
    case QuestModelState::Locked:
        return CreateLockedStateQueue();
    case QuestModelState::Available:
        return CreateAvailableStateQueue();
    case QuestModelState::InProgress:
        return CreateInProgressStateQueue();
    case QuestModelState::AbleToComplete:
        return CreateAbleToCompleteStateQueue();
    case QuestModelState::Completed:
        return CreateCompletedStateQueue();
    case QuestModelState::RewardsGranted:
        return CreateRewardsGrantedStateQueue();
    case QuestModelState::Expired:
        return CreateExpiredStateQueue();
    }
}

void BaseEventProgressUIFlow::Describe(TypeDescription<BaseEventProgressUIFlow> type) {
    type.Base<EventPopupUIFlow>()
        .Fields<&BaseEventProgressUIFlow::infoPopupConfig, &BaseEventProgressUIFlow::showProgressType>();
}
void BasicEventProgressUIFlow::Describe(TypeDescription<BasicEventProgressUIFlow> type) {
    type.Base<BaseEventProgressUIFlow>();
}
void BaseEventProgressWithRewardsUIFlow::Describe(TypeDescription<BaseEventProgressWithRewardsUIFlow> type) {
    using Self = BaseEventProgressWithRewardsUIFlow;
    // These settings also apply to the subclasses, which name this type as their base;
    // MapProgressEventUIFlow adds two configs to these three fields.
    type.Base<AbstractRewardUIFlow>()
        .Fields<&Self::useRewardPopup, &Self::infoPopupConfig, &Self::alwaysShowInfoPopupWithRewards>();
}
void DefaultEventProgressUIFlow::Describe(TypeDescription<DefaultEventProgressUIFlow> type) {
    type.Base<BaseEventProgressWithRewardsUIFlow>();
}
void EventRewardsOnlyMapUIFlow::Describe(TypeDescription<EventRewardsOnlyMapUIFlow> type) {
    type.Base<BaseEventProgressWithRewardsUIFlow>();
}
void MapProgressEventUIFlow::Describe(TypeDescription<MapProgressEventUIFlow> type) {
    type.Base<BaseEventProgressWithRewardsUIFlow>()
        .Fields<&MapProgressEventUIFlow::finalPopupConfig, &MapProgressEventUIFlow::postRewardPopupConfig>();
}
void AbstractQuestStateBasedMapProgressEventUIFlow::Describe(
    TypeDescription<AbstractQuestStateBasedMapProgressEventUIFlow> type) {
    // Derives straight from EventPopupUIFlow, so it has none of the reward settings above.
    type.Base<EventPopupUIFlow>();
}
DESCRIBED_TYPE(BaseEventProgressUIFlow, "Tarrowby.BaseEventProgressUIFlow")
DESCRIBED_TYPE(BasicEventProgressUIFlow, "Tarrowby.BasicEventProgressUIFlow")
DESCRIBED_TYPE(BaseEventProgressWithRewardsUIFlow, "Tarrowby.BaseEventProgressWithRewardsUIFlow")
DESCRIBED_TYPE(DefaultEventProgressUIFlow, "Tarrowby.DefaultEventProgressUIFlow")
DESCRIBED_TYPE(EventRewardsOnlyMapUIFlow, "Tarrowby.EventRewardsOnlyMapUIFlow")
DESCRIBED_TYPE(MapProgressEventUIFlow, "Tarrowby.MapProgressEventUIFlow")
DESCRIBED_TYPE(AbstractQuestStateBasedMapProgressEventUIFlow, "Tarrowby.AbstractQuestStateBasedMapProgressEventUIFlow")
DESCRIBED_ENUM(BaseEventProgressUIFlow::ShowProgressType, "Tarrowby.ShowProgressType",
               {"HasProgressed", BaseEventProgressUIFlow::ShowProgressType::HasProgressed},
               {"MilestonReached", BaseEventProgressUIFlow::ShowProgressType::MilestonReached})

}
