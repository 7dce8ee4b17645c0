#pragma once

#include "Game/LiveEvents/EventPopupConfig.h"
#include "Game/LiveEvents/IEventUIFlows.h"
#include "Game/UI/Sequences/PopupUIFlow.h"

#include "Engine/LiveEvents/EventLayers.h"

#include <map>

namespace Tarrowby {

// The base of flows that belong to one live event and show its popups.
class EventPopupUIFlow : public AbstractQueuedPopupUIFlow, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override;

    static void Describe(TypeDescription<EventPopupUIFlow> type);

protected:
    using PopupTemplate = Ref<ScriptableEventPopupConfig<>>;

    // None where the event is of another kind.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(eventModel);
    }
    // Appends this event's copy of the configuration; nothing where designers have set none.
    void EnqueueCopyOf(const PopupTemplate &popup);
    // In place of the event's own popups.
    void EnqueueServerError() { Enqueue(BasicMessagePopupConfig::Trouble("all_error_server")); }

    // For flows that go by the event's standardized layer. None, after an error in the log, where it has none.
    std::optional<Norvex::PlayerFacingStates> StateOfLayer() const;
    void ReportUnhandled(Norvex::PlayerFacingStates state) const;

private:
    // It owns this flow.
    Norvex::IEventModel *eventModel = nullptr;
    std::map<const ScriptableEventPopupConfig<> *, Config> instancedPopupConfigs;
};

// Shows the one popup that fits the state which the event is in for the player.
class StandardizedPopupUiFlow : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    // END for an event that doesn't say.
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
