#pragma once

#include "Game/EventKit/Flow/IEventUIFlows.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Rewards/AbstractRewardUIFlow.h"

#include "Engine/LiveEvents/EventLayers.h"

#include <map>

namespace Tarrowby {

// A flow that belongs to one live event and shows its popups.
template <std::derived_from<AbstractQueuedPopupUIFlow> TBase>
class PopupFlowOfEvent : public TBase, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override;

    static void Describe(TypeDescription<PopupFlowOfEvent> type) { type.template Base<TBase>(); }

protected:
    using PopupTemplate = Ref<ScriptableEventPopupConfig<>>;

    // Null if the event is of another kind.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(eventModel);
    }
    // Returns this event's own copy of the popup's config, the same each time; null if designers have set no popup.
    std::shared_ptr<EventPopupConfig> InstanceOf(const PopupTemplate &popup);
    void EnqueueCopyOf(const PopupTemplate &popup) { this->Enqueue(InstanceOf(popup)); }

private:
    // The event that owns this flow.
    Norvex::IEventModel *eventModel = nullptr;
    std::map<const ScriptableEventPopupConfig<> *, std::shared_ptr<EventPopupConfig>> instancedPopupConfigs;
};

class EventPopupUIFlow : public PopupFlowOfEvent<AbstractQueuedPopupUIFlow> {
public:
    static void Describe(TypeDescription<EventPopupUIFlow> type);

protected:
    // Shows a message about a server error in place of the event's own popups.
    void EnqueueServerError() { Enqueue(BasicMessagePopupConfig::Trouble("all_error_server")); }

    // The state that the event's IStandardizedEventLayer reports; nullopt, after an error in the log, if it has no such
    // layer.
    std::optional<Norvex::PlayerFacingStates> StateOfLayer() const;
    void ReportUnhandled(Norvex::PlayerFacingStates state) const;
};

// Shows the popup for the event's current phase, such as its start, progress or end.
class StandardizedPopupUiFlow : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // The event's player-facing state, or END if it has none.
    Norvex::PlayerFacingStates PlayerFacingState() const;
    void AddProgressPopupConfigOnCurrentUiFlow() { EnqueueCopyOf(progressPopupConfig); }

    static void Describe(TypeDescription<StandardizedPopupUiFlow> type);

protected:
    void CreateQueue() override;

private:
    PopupTemplate startPopupConfig;
    PopupTemplate progressPopupConfig;
    PopupTemplate progressClaimPopupConfig;
    PopupTemplate endPopupConfig;
    PopupTemplate lockedPopupConfig;
};

}
