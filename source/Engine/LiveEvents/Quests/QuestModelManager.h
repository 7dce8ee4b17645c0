#pragma once

#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"
#include "Engine/LiveEvents/Quests/QuestEvents.h"

#include <memory>

namespace gs {
class Client;
namespace configuration {
struct ConfigChangedArgs;
}
}

namespace Norvex {

// Keeps a model for each defined quest, whatever its state: a copy of the template that its "className" names.
// Subquests get their models before their quest. Grants the rewards of completed quests.
class QuestModelManager : public AbstractModelManager, public IQuestModelManager, public Target {
public:
    struct Config {
        std::vector<Ref<AbstractQuestModel>> QuestModels;
        // Templates that the manager loads in the background. Until one is loaded, its quests have no models.
        std::vector<WeakReference> WeakQuestModels;
    };
    using Model = std::shared_ptr<AbstractQuestModel>;

    // The configuration holds the quests at DELTA_CONFIG_PATH. When they change, it may report only the root,
    // FULL_SYNC_CONFIG_PATH, as changed.
    static constexpr std::string_view FULL_SYNC_CONFIG_PATH = "__gs";
    static constexpr std::string_view DELTA_CONFIG_PATH = "__gs.quests";

    // Models are created once the QuestStateController is initialised.
    explicit QuestModelManager(const Config &config);

    static void Describe(TypeDescription<QuestModelManager> type);

protected:
    virtual void OnConfigChange(const std::shared_ptr<gs::configuration::ConfigChangedArgs> &change);
    virtual void OnQuestLocked(QuestStateLocked &event);
    virtual void OnQuestActivated(QuestStateActivated &event);
    virtual void OnQuestCompleted(QuestStateCompleted &event);
    virtual void OnQuestReset() { CheckRemoveInstances(); }
    virtual void OnQuestControllerInitialized(QuestStateControllerInitialized &event);
    virtual void OnQuestControllerCheckComplete();

    virtual void CheckCreateInstances();
    // Decide whether a quest gets a model, and whether it loses the model. `quest` is its definition, and may be null.
    virtual bool CanCreateInstance(const std::string &key, QuestModelState state, const Dictionary &quest) const;
    virtual bool CanRemoveInstance(const std::string &key, QuestModelState state, const Dictionary &quest) const;
    // Returns the existing model of the quest, or a new one. Returns null if none can be made.
    virtual Model CreateAndAddInstance(const std::string &key, const Dictionary &quest);
    virtual Model CreateInstance(const std::string &key, const std::string &className);
    virtual void CheckRemoveInstances();
    virtual void RemoveInstance(const std::string &key);
    virtual void GrantReward(const RewardInfo &rewardInfo, IRewardSource *source);

private:
    Model Find(std::string_view key) const;
    QuestModelState StateOf(const std::string &key) const;
    void CreateSubquests(const Dictionary &quest);
    template <typename Event>
    void CreateAndTell(const BaseQuestStateEvent &event);

    std::vector<Ref<AbstractQuestModel>> questInstanceTemplates;
    gs::quest::QuestManager *questManager = nullptr;
    // The quests whose subquests are being created, the outermost first.
    std::vector<std::string> questsInCreation;
};

}
