#pragma once

#include "Game/Events/FlowEvent.h"

#include <memory>

namespace Tarrowby {

class IAchievementModel;

struct AbstractAchievementEvent : FlowEvent<AbstractAchievementEvent> {
    explicit AbstractAchievementEvent(std::shared_ptr<IAchievementModel> model = nullptr) : Model(std::move(model)) {}

    std::shared_ptr<IAchievementModel> Model;
};
template <typename Self>
struct AchievementEvent : FlowEvent<Self, AbstractAchievementEvent> {
    explicit AchievementEvent(std::shared_ptr<IAchievementModel> model = nullptr) { this->Model = std::move(model); }
};

// An achievement has started. Here and in the next two events, Model is its entry in the configuration.
struct AchievementStartedEvent : AchievementEvent<AchievementStartedEvent> {
    using AchievementEvent::AchievementEvent;
};
// A running achievement has a new entry in the configuration.
struct AchievementUpdatedEvent : AchievementEvent<AchievementUpdatedEvent> {
    using AchievementEvent::AchievementEvent;
};
// An achievement has ended, or was removed without having run.
struct AchievementEndedEvent : AchievementEvent<AchievementEndedEvent> {
    using AchievementEvent::AchievementEvent;
};

// An achievement's model was created. Here and in the next event, Model is that model, not the entry in the
// configuration.
struct AchievementCreatedEvent : AchievementEvent<AchievementCreatedEvent> {
    using AchievementEvent::AchievementEvent;
};
struct AchievementRemovedEvent : AchievementEvent<AchievementRemovedEvent> {
    using AchievementEvent::AchievementEvent;
};
// Asks the model to look at its state anew.
struct AchievementRefreshEvent : AchievementEvent<AchievementRefreshEvent> {
    using AchievementEvent::AchievementEvent;
};

}
