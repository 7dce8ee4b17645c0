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

// Keeps a model for each quest that is defined, whatever its state: a copy of the template that its "className" names.
// A quest's subquests have theirs before it. Once a quest is completed it grants the rewards.
class QuestModelManager : public AbstractModelManager, public IQuestModelManager, public Target {
public:
    struct Config {
        std::vector<Ref<AbstractQuestModel>> QuestModels;
        // Loaded when the manager is made; their quests wait for them.
        std::vector<WeakReference> WeakQuestModels;
    };
    using Model = std::shared_ptr<AbstractQuestModel>;

    // In the keys of the live configuration that carry quests.
    static constexpr std::string_view FULL_SYNC_CONFIG_PATH = "__gs";
    static constexpr std::string_view DELTA_CONFIG_PATH = "__gs.quests";

    // It begins with the QuestStateController.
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
    // Whether a quest gets a model, and whether it loses it. The definition may be none.
    virtual bool CanCreateInstance(const std::string &key, QuestModelState state, const Dictionary &quest) const;
    virtual bool CanRemoveInstance(const std::string &key, QuestModelState state, const Dictionary &quest) const;
    // The one that there is already, a new one, or none.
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
    // Those whose subquests are being created, the outermost first.
    std::vector<std::string> questsInCreation;
};

}
