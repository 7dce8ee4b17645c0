#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/UI/Screens/CanvasView.h"

namespace Tarrowby {

// A screen that belongs to one live event. Designers or code set the event's id, or it comes from the
// IEventCanvasViewContext. Until an active event is found, the screen looks as in its template.
class EventModelCanvasView : public Norvex::CanvasView {
public:
    // Only has an effect until the event has been found.
    void SetEventId(const std::string &eventId);
    static void Describe(TypeDescription<EventModelCanvasView> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStart() override;

    // Called when the event has been found. Subclasses set themselves up here.
    virtual void OnEventModelResolved() {}
    virtual bool Fits(const Norvex::IEventModel &model) const = 0;

    // Null again once the event is gone.
    Ref<Norvex::IEventModel> eventModel;

private:
    void InitializeEventModel();
    void HandleEventActivated(const std::string &newEventId);
    void PerformInitialization(const std::string &eventId);
    Norvex::IEventModel *FindModel(const std::string &eventId) const;

    std::string id;
};

// A screen for events of the class T.
template <typename T>
class StandardEventModelCanvasView : public EventModelCanvasView {
public:
    // Null until the event has been found.
    T *EventModel() const { return dynamic_cast<T *>(eventModel.Get()); }
    bool TryGetEventModel(T *&model) const { return (model = EventModel()) != nullptr; }

private:
    bool Fits(const Norvex::IEventModel &model) const final { return dynamic_cast<const T *>(&model) != nullptr; }
};

}
