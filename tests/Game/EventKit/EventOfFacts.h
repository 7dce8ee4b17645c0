#pragma once

#include "Game/EventKit/FakeEvents.h"
#include "Game/Facts.h"

#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/Services.h"

// Fake events, whose getters return what a test has set with Facts::Are. The tests of each event derive a class with
// the event's interface.
namespace Tarrowby {

struct FakeRewardSource : Norvex::IRewardSource {
    std::optional<std::string> Id() const override { return "fake"; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string Context() const override { return {}; }
};

struct EventOfFacts : FakeEventModel {
    bool IsActive() const override { return !Facts::Of("Inactive"); }
    Norvex::IRewardSource *RewardSource() override { return &source; }
    FakeRewardSource source;
};

struct QuestOfFacts : EventOfFacts, virtual Norvex::IQuestModel {
    Dictionary ConfigTree() const override { return nullptr; }
    Dictionary Config() const override { return {}; }
    Dictionary StateObject() const override { return {}; }
    std::vector<std::string> SubQuestIds() const override { return {"a", "b"}; }
    FACT(Norvex::QuestModelState, State)
    FACT(float, Progress)
    FACT(bool, PreviouslyCompleted)
    FACT(bool, PreviouslyExpired)
};

template <typename Manager>
struct FakeModels : Manager {
    const Norvex::IModelManager::ModelMap &Models() const override { return models; }
    Norvex::IModelManager::ModelMap models;
};

template <typename Manager>
void ProvideModel(const std::shared_ptr<Norvex::IEventModel> &model) {
    const auto manager = std::make_shared<FakeModels<Manager>>();
    manager->models = {{model->Id(), model}};
    Norvex::Services::Container().BindInstance<Manager>(manager);
}

// Creates an event with the id "event", the only one of the game. All model managers have it.
template <typename Event>
Event &ProvideEvent() {
    const auto events = std::make_shared<FakeEventModelManager>();
    Event &event = events->Add<Event>("event");
    ProvideModel<Norvex::IQuestModelManager>(events->models[0]);
    ProvideModel<IGemModelManager>(events->models[0]);
    Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    return event;
}

}
