#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Something that an event has still to show on its own screen.
struct ViewEvent {
    virtual ~ViewEvent() = default;
};

// A component of an event with what it has still to show, the oldest first. It lasts until somebody takes it out.
class BasicViewUIFlow : public DataAsset {
public:
    void Initialize(Norvex::IEventModel *model) { eventModel = model; }
    Norvex::IEventModel *EventModel() const { return eventModel.Get(); }
    void SetEventModel(Norvex::IEventModel *model) { eventModel = model; }

    void AddViewEvent(std::shared_ptr<ViewEvent> event) { viewEvent.push_back(std::move(event)); }
    // The first, or none.
    std::shared_ptr<ViewEvent> PeekEvent() const { return viewEvent.empty() ? nullptr : viewEvent.front(); }
    void RemoveViewEvent(const std::shared_ptr<ViewEvent> &event) { std::erase(viewEvent, event); }
    void ClearAllViewEvents() { viewEvent.clear(); }
    // The first of its kind, or none.
    template <std::derived_from<ViewEvent> T>
    std::shared_ptr<T> FindEvent() const {
        for (const auto &event : viewEvent)
            if (const auto typed = std::dynamic_pointer_cast<T>(event))
                return typed;
        return nullptr;
    }

    static void Describe(TypeDescription<BasicViewUIFlow> type);

private:
    std::vector<std::shared_ptr<ViewEvent>> viewEvent;
    Ref<Norvex::IEventModel> eventModel;
};

}
