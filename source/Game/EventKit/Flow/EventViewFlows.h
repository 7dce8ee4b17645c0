#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// Something that an event still has to show on its own screen.
struct ViewEvent {
    virtual ~ViewEvent() = default;
};

// A component that lists what an event still has to show, the oldest first. Each ViewEvent stays until it is removed.
class BasicViewUIFlow : public DataAsset {
public:
    void Initialize(Norvex::IEventModel *model) { eventModel = model; }
    Norvex::IEventModel *EventModel() const { return eventModel.Get(); }
    void SetEventModel(Norvex::IEventModel *model) { eventModel = model; }

    void AddViewEvent(std::shared_ptr<ViewEvent> event) { viewEvent.push_back(std::move(event)); }
    std::shared_ptr<ViewEvent> PeekEvent() const { return viewEvent.empty() ? nullptr : viewEvent.front(); }
    void RemoveViewEvent(const std::shared_ptr<ViewEvent> &event) { std::erase(viewEvent, event); }
    void ClearAllViewEvents() { viewEvent.clear(); }
    // The oldest ViewEvent that is a T, or null.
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
