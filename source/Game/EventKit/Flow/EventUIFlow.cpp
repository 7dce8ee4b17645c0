/*
 * Gives the flows of one event their own popup configs and picks the popup that fits the event's
 * state. A CreateQueue method hands a designer's template to EnqueueCopyOf, and InstanceOf turns
 * it into a config made for the event's id, which is kept for later calls. SetEventModel must come
 * before the queue is built, because without a model InstanceOf returns null.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

template <std::derived_from<AbstractQueuedPopupUIFlow> TBase>
void PopupFlowOfEvent<TBase>::SetEventModel(IEventModel *model) {
    eventModel = model;
    // The kept configs were made for the previous event's id. If they stayed, the flow would go on
    // showing popups of the old event.
    instancedPopupConfigs.clear();
}

template <std::derived_from<AbstractQueuedPopupUIFlow> TBase>
std::shared_ptr<EventPopupConfig> PopupFlowOfEvent<TBase>::InstanceOf(const PopupTemplate &popup) {
    if (!popup || !eventModel)
        return nullptr;
    // A reference into the map, so that assigning to `copy` also stores the new config. The lookup
    // adds a null entry for a template it hasn't seen; should InstanceFor give null, the entry
    // stays null and the next call tries again.
    std::shared_ptr<EventPopupConfig> &copy = instancedPopupConfigs[popup.Get()];
    if (!copy)
        copy = popup->InstanceFor(eventModel->Id());
    return copy;
}

// The template's members are defined in this source file, so each base class that flows elsewhere
// build on needs its instantiation here. A flow on another base would fail to link.
template class PopupFlowOfEvent<AbstractQueuedPopupUIFlow>;
template class PopupFlowOfEvent<AbstractRewardUIFlow>;

static void ReportFlowError(const Type &flow, std::string_view trouble) {
    Services::GetLogger(flow).Error("{0} {1}", flow.Name(), trouble);
}

std::optional<PlayerFacingStates> EventPopupUIFlow::StateOfLayer() const {
    if (const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(EventModel()))
        return layer->CurrentState();
    ReportFlowError(Type::OfObject(*this), "CreateQueue standardizedEventLayer is null!");
    return std::nullopt;
}

void EventPopupUIFlow::ReportUnhandled(PlayerFacingStates state) const {
    ReportFlowError(Type::OfObject(*this), "cannot handle PlayerFacingState " + NameOf(state));
}

PlayerFacingStates StandardizedPopupUiFlow::PlayerFacingState() const {
    const auto provider = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(EventModel());
    // With END as the fallback, CreateQueue picks endPopupConfig for an event that has no state
    // provider.
    return provider ? provider->CurrentState() : PlayerFacingStates::END;
}

void StandardizedPopupUiFlow::CreateQueue() {
    // There is no default case: a state without a case of its own would queue nothing and log
    // nothing.
    switch (PlayerFacingState()) {
    case PlayerFacingStates::START:
        return EnqueueCopyOf(startPopupConfig);
    case PlayerFacingStates::PROGRESS:
        return EnqueueCopyOf(progressPopupConfig);
    case PlayerFacingStates::CLAIM:
        return EnqueueCopyOf(progressClaimPopupConfig);
    case PlayerFacingStates::END:
        return EnqueueCopyOf(endPopupConfig);
    case PlayerFacingStates::LOCKED:
        return EnqueueCopyOf(lockedPopupConfig);
    }
}

void EventPopupUIFlow::Describe(TypeDescription<EventPopupUIFlow> type) { type.Base<AbstractQueuedPopupUIFlow>(); }
DESCRIBED_TYPE(EventPopupUIFlow, "Tarrowby.EventPopupUIFlow")

void StandardizedPopupUiFlow::Describe(TypeDescription<StandardizedPopupUiFlow> type) {
    type.Base<EventPopupUIFlow>()
        .Fields<&StandardizedPopupUiFlow::startPopupConfig, &StandardizedPopupUiFlow::progressPopupConfig,
                &StandardizedPopupUiFlow::progressClaimPopupConfig, &StandardizedPopupUiFlow::endPopupConfig,
                &StandardizedPopupUiFlow::lockedPopupConfig>();
}
DESCRIBED_TYPE(StandardizedPopupUiFlow, "Tarrowby.StandardizedPopupUiFlow")

// Shows the rewards that the event has granted, if there are any.
class StandardizedClaimedRewardUiFlow final : public PopupFlowOfEvent<AbstractRewardUIFlow>, public IEventUIFlow {
public:
    static void Describe(TypeDescription<StandardizedClaimedRewardUiFlow> type) { type.Base<AbstractRewardUIFlow>(); }

private:
    IRewardFlowManager::Sources RewardSources() const override {
        IRewardSource *source = EventModel() ? EventModel()->RewardSource() : nullptr;
        // Without a model or a source the list is empty, so that it never holds a null pointer.
        return source ? IRewardFlowManager::Sources{source} : IRewardFlowManager::Sources();
    }
};
DESCRIBED_TYPE(StandardizedClaimedRewardUiFlow, "Tarrowby.StandardizedClaimedRewardUiFlow")

}
