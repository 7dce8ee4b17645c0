#pragma once

#include "Game/Events/FlowEvent.h"

#include <memory>

// What happens to achievements.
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

// These three carry the entry of the configuration.
struct AchievementStartedEvent : AchievementEvent<AchievementStartedEvent> {
    using AchievementEvent::AchievementEvent;
};
// There is a new entry for one that is running.
struct AchievementUpdatedEvent : AchievementEvent<AchievementUpdatedEvent> {
    using AchievementEvent::AchievementEvent;
};
// Also for what was not running.
struct AchievementEndedEvent : AchievementEvent<AchievementEndedEvent> {
    using AchievementEvent::AchievementEvent;
};

// These carry the model that plays it out.
struct AchievementCreatedEvent : AchievementEvent<AchievementCreatedEvent> {
    using AchievementEvent::AchievementEvent;
};
struct AchievementRemovedEvent : AchievementEvent<AchievementRemovedEvent> {
    using AchievementEvent::AchievementEvent;
};
// A request to the model: to look at its state anew.
struct AchievementRefreshEvent : AchievementEvent<AchievementRefreshEvent> {
    using AchievementEvent::AchievementEvent;
};

}
