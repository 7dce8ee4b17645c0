#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/EventKit/StandardizedRecord.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

// A component that makes a quest a standardized event. The event's settings, data and state come from the quest.
// Without a quest, the event is LOCKED, and nothing is stored.
class BaseQuestStandardizedEventLayer : public DataAsset,
                                        public Norvex::IEventModelHolder,
                                        public StandardizedRecord<BaseQuestStandardizedEventLayer>,
                                        public virtual Norvex::IStandardizedEventLayer {
public:
    Norvex::IEventModel *EventModel() const override { return questModel; }
    // A model that isn't a BaseTBQuestModel is treated like null.
    void SetEventModel(Norvex::IEventModel *model) override;

    template <typename T>
    T ConfigData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return questModel ? questModel->ConfigData<T>(name, defaultValue) : defaultValue;
    }
    template <typename T>
    T GetStateData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return questModel ? questModel->GetStateData<T>(name, defaultValue) : defaultValue;
    }
    void SetStateData(std::string_view name, const Value &value) {
        if (questModel)
            questModel->SetStateData(name, value);
    }

    Norvex::PlayerFacingStates CurrentState() const override;
    // The state that was announced last.
    Norvex::PlayerFacingStates PreviousState() const { return previousState; }
    void SetPreviousState(Norvex::PlayerFacingStates state) { previousState = state; }

    bool IsOnLowTime() const override;
    void StartEvent() override { SetEventWasStarted(true); }
    void TerminateEvent() override;
    bool HasTerminationBlockers() const override { return false; }
    bool MustPopOnActivate() const override { return questModel && questModel->IsActive() && AutoPopupOnActivate(); }
    bool MustPopOnDeactivate() const override {
        return questModel && questModel->IsActive() && AutoPopupOnDeactivate();
    }

    static void Describe(TypeDescription<BaseQuestStandardizedEventLayer> type);

protected:
    virtual void Initialize();
    virtual void OnQuestStateChanged(const gs::quest::QuestEventArgs &event);

private:
    BaseTBQuestModel *questModel = nullptr;
    Norvex::PlayerFacingStates previousState = Norvex::PlayerFacingStates::START;
};

}
