#pragma once

#include "Game/EventKit/FakeEvents.h"

#include "Engine/Services/Services.h"
#include "Game/Achievements/IAchievementModel.h"

namespace Tarrowby {

// An achievement without a configuration. To fake a feature's achievement, derive from this and from the feature's
// interfaces.
struct FakeAchievement : virtual IAchievementModel {
    FAKE_PROPERTY(std::string, Id)
    FAKE_PROPERTY(bool, IsActive)
    FAKE_PROPERTY(bool, IsBaseActive)
    FAKE_PROPERTY(bool, CanShowComponents)
    FAKE_PROPERTY(AchievementConfigSource, Source)
    FAKE_PROPERTY(Dictionary, Data)
    FAKE_PROPERTY(std::string, Context)
    Norvex::IRewardSource *theRewardSource = nullptr;
    Norvex::IRewardSource *RewardSource() override { return theRewardSource; }
    void SetSource(AchievementConfigSource source) override { theSource = source; }
    void SetData(const Dictionary &data) override { theData = data; }
    const std::vector<Owned<DataAsset>> &Components() const override { return NoComponents(); }
};

// Knows one achievement.
struct FakeAchievementManager : IAchievementModelManager {
    explicit FakeAchievementManager(std::shared_ptr<IAchievementModel> model) : model(std::move(model)) {}
    const ModelMap &Models() const override {
        models = {{model->Id(), model}};
        return models;
    }

    std::shared_ptr<IAchievementModel> model;
    mutable ModelMap models;
};

// Makes a new T the only achievement of the game, and returns it.
template <std::derived_from<IAchievementModel> T>
T &ProvideAchievement() {
    const auto model = std::make_shared<T>();
    Norvex::Services::Container().BindInstance<IAchievementModelManager>(
        std::make_shared<FakeAchievementManager>(model));
    return *model;
}

}
