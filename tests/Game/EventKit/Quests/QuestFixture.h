/*
 * Sets up the game's quest services over the real client for tests of quest models. A test first
 * adds its templates and then starts the quests, which sets the configuration, binds the services
 * and steps them; after that it fetches the live models by id. Templates added after the start
 * don't reach the model manager, as its list is made there. Check has the state controller look at
 * the quests right away, for use after a test has changed the state.
 */
#pragma once

#include "Engine/Rewards/RewardsFixture.h"
#include "Game/EventKit/SetComponents.h"
#include "Game/Player/PlayerFixture.h"

#include "Game/Levels/LevelDataPayload.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "GameServices/GS.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

// Tests the game's quests with the real client. A test makes templates with Add; each quest's model is a copy of one.
struct QuestsTest : PlayerTest {
    // Sets the "quests" of the live configuration from relaxed JSON.
    static void Configure(std::string_view quests) {
        ConfigureTree(Json::Parse(Json::ToStrict(quests)).AsDictionary());
    }
    static void ConfigureTree(const Dictionary &quests) {
        using namespace gs::configuration;
        // RaiseChange can't be called from outside. Naming it through a derived class yields a
        // pointer to Configuration's own member, which can then be called on the real service.
        struct Raising : Configuration {
            using Configuration::RaiseChange;
        };
        // The value has to be in place before the change is raised, for listeners to read the new
        // quests. It replaces everything under "__gs".
        Norvex::Services::Client()->Config().Set("__gs", Dictionary{{"quests", quests}});
        (gs::GS::GetInjector()->GetService<Configuration>().*&Raising::RaiseChange)(
            std::make_shared<ConfigChangedArgs>(ConfigChangedArgs{ConfigChangeType::DELTA, {"__gs"}}));
    }
    template <typename T>
    T &Add(std::string name = {}, std::vector<Ref<DataAsset>> components = {}) {
        templates.push_back(CreateAsset<T>(std::move(name)));
        SetComponents(*templates.back(), std::move(components));
        return static_cast<T &>(*templates.back());
    }
    void StartQuests(std::string_view quests) {
        Configure(quests);
        StartConfigured();
    }
    void StartConfigured() {
        ServersTime::Hear(clock.UtcNow());
        using namespace Norvex;
        Services &services = Services::Container();
        services.BindInstance<ILevelDataPayload>(
            std::make_shared<LevelDataPayload>(LevelDataPayload::Config{}, Player()));
        services.Bind<QuestModelManager>();
        services.Bind<IQuestModelManager, QuestModelManager>();
        QuestModelManager::Config config;
        // The configuration holds plain pointers, so templates must keep the assets alive while
        // the manager runs.
        for (const auto &model : templates)
            config.QuestModels.push_back(model.get());
        services.SetServiceConfigurationObject<QuestModelManager>(std::make_shared<QuestModelManager::Config>(config));
        services.Bind<QuestStateChangeRules>();
        services.Bind<QuestStateController>();
        // This is set before the controller is resolved below, so that it is already enabled when
        // it starts.
        services.GetServiceConfigurationObject<QuestStateController, QuestStateControllerConfig>()->Enabled = true;
        services.Resolve<QuestModelManager>();
        services.Resolve<QuestStateController>();
        Step(2);
    }
    // Chooses the newest level, as the player does on the map.
    int32_t ChooseNewLevel() {
        const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
        Norvex::ServiceRef<ILevelDataPayload>()->SetCurrentLevel(newest);
        return newest;
    }
    void WinNewLevel() { Win(ChooseNewLevel(), 1, 100); }
    // Plays the newest level for each letter: w wins it, every other letter loses it.
    void PlayNewLevels(std::string_view results) {
        for (const char result : results)
            result == 'w' ? WinNewLevel() : Lose(ChooseNewLevel());
    }
    static void Check() { Norvex::ServiceRef<Norvex::QuestStateController>()->Check(); }
    template <typename T>
    static T &Quest(std::string_view id) {
        // The result isn't checked for null: the id must belong to a running quest of type T.
        return *Norvex::ServiceRef<Norvex::IQuestModelManager>()->GetQuestById<T>(id);
    }
    static gs::quest::QuestManager &Client() { return Norvex::Services::Client()->QuestManager(); }

    std::vector<Owned<Norvex::AbstractQuestModel>> templates;
};

}
