#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

// A screen that belongs to one live event. Designers or code give it the event's id, or it learns that from the
// IEventCanvasViewContext. Until an active event is found it stays as its template is.
class EventModelCanvasView : public Norvex::CanvasView {
public:
    // Only until its event has been found.
    void SetEventId(const std::string &eventId);
    static void Describe(TypeDescription<EventModelCanvasView> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStart() override;

    // Derived screens set themselves up here.
    virtual void OnEventModelResolved() {}
    virtual bool Fits(const Norvex::IEventModel &model) const = 0;

    // None again once the event is gone.
    Ref<Norvex::IEventModel> eventModel;

private:
    void InitializeEventModel();
    void HandleEventActivated(const std::string &newEventId);
    void PerformInitialization(const std::string &eventId);
    Norvex::IEventModel *FindModel(const std::string &eventId) const;

    std::string id;
};

// For events of the class T.
template <typename T>
class StandardEventModelCanvasView : public EventModelCanvasView {
public:
    // None until it has been found.
    T *EventModel() const { return dynamic_cast<T *>(eventModel.Get()); }
    bool TryGetEventModel(T *&model) const { return (model = EventModel()) != nullptr; }

private:
    bool Fits(const Norvex::IEventModel &model) const final { return dynamic_cast<const T *>(&model) != nullptr; }
};

}
