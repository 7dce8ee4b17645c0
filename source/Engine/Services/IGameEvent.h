#pragma once

namespace Norvex {

// The base class of events on the bus: plain objects that the sender creates and fills for one dispatch.
class IGameEvent {
public:
    virtual ~IGameEvent() = default;
    // Sets all fields back to the values of a new event.
    virtual void Reset() = 0;
};

// The base class of events with data:
//
//     struct DeepLinkProcessedEvent : GameEvent<DeepLinkProcessedEvent> {
//         std::string Link;
//     };
template <typename Self>
class GameEvent : public IGameEvent {
public:
    void Reset() override { static_cast<Self &>(*this) = Self(); }
};

// The base class of events without data.
class ContextlessEvent : public IGameEvent {
public:
    void Reset() override {}
};

}
