#pragma once

#include "Game/Achievements/BaseAchievementModel.h"

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

class AchievementService;

// Makes a model for each achievement that starts, and drops it when that ends.
class AchievementModelManager : public IAchievementModelManager, public Norvex::AbstractModelManager, public Target {
public:
    struct Config {
        std::vector<Ref<AbstractAchievementModel>> modelInstanceTemplates;
    };
    using Entry = AbstractAchievementModel::Entry;
    using StateData = AbstractAchievementModel::StateData;

    // Listens for achievements only once the app is initialised. Those that start earlier get no model.
    explicit AchievementModelManager(const Config &config);

    static void Describe(TypeDescription<AchievementModelManager> type);

protected:
    virtual void OnStart(AchievementStartedEvent &event);
    virtual void OnEnd(AchievementEndedEvent &event);
    virtual void CreateAndAddInstance(const Entry &model, const StateData &state);
    virtual void CreateAndAddInstance(const Entry &model);
    // A copy of the first template whose ModelType() is the achievement's name. Without one, logs an error and returns
    // null.
    virtual std::shared_ptr<AbstractAchievementModel> CreateInstance(const Entry &model, const StateData &state);
    virtual void RemoveInstance(const Entry &model);

private:
    void Initialized();

    const std::vector<Ref<AbstractAchievementModel>> modelInstanceTemplates;
};

class AchievementModelManagerInstaller final
    : public Norvex::AbstractServiceInstaller<IAchievementModelManager, AchievementModelManager> {
public:
    static void Describe(TypeDescription<AchievementModelManagerInstaller> type);

private:
    void BindDependencies() override;
    void SetConfigurationObject() override;

    std::vector<Ref<AbstractAchievementModel>> modelTemplates;
};

}
