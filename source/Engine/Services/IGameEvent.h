#pragma once

namespace Norvex {

// What travels on the event bus: a plain object that its sender makes and fills for one dispatch.
class IGameEvent {
public:
    virtual ~IGameEvent() = default;
    // Back to what a new one holds.
    virtual void Reset() = 0;
};

// The base of events with data:
//
//     struct DeepLinkProcessedEvent : GameEvent<DeepLinkProcessedEvent> {
//         std::string Link;
//     };
template <typename Self>
class GameEvent : public IGameEvent {
public:
    void Reset() override { static_cast<Self &>(*this) = Self(); }
};

// The base of pure signals.
class ContextlessEvent : public IGameEvent {
public:
    void Reset() override {}
};

}
