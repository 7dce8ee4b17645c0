/*
 * Turns the backend's quest records into game models and grants the rewards of completed quests.
 * Templates come from the configuration, some at once and others when they have loaded. No model
 * is created until the controller has announced itself, since only then is the quest manager
 * fetched. After that, the controller's events and changes of the configuration start passes that
 * remove models whose quest has lost its definition and create missing ones. New models come from
 * CreateAndAddInstance, which builds the subquests first and then tells the bus.
 */
#include "Engine/LiveEvents/Quests/QuestModelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/QuestManager.h"

namespace Norvex {

using gs::quest::QuestConstants;

// Models that don't implement IQuestModel are left out.
std::vector<IQuestModel *> IQuestModelManager::GetQuestByTypeName(std::string_view typeName) const {
    std::vector<IQuestModel *> quests;
    for (IComponentHolder *model : GetByTypeName(typeName))
        if (auto *quest = dynamic_cast<IQuestModel *>(model))
            quests.push_back(quest);
    return quests;
}

IQuestModel *IQuestModelManager::GetFirstActiveQuest(const Type &type) const {
    for (IComponentHolder *model : GetByType(type))
        if (auto *quest = dynamic_cast<IQuestModel *>(model); quest && quest->IsActive())
            return quest;
    return nullptr;
}

// Templates that load later are appended behind the direct ones. Their arrival creates no models
// by itself: the quests concerned get theirs at the next pass or event that creates them.
QuestModelManager::QuestModelManager(const Config &config) : questInstanceTemplates(config.QuestModels) {
    for (const WeakReference &reference : config.WeakQuestModels)
        Services::Asset()->Load<AbstractQuestModel>(reference)->WithValue(
            {this, [this](const Ref<AbstractQuestModel> &model) {
                 if (model)
                     questInstanceTemplates.push_back(model);
             }});

    EventService &events = *Services::Event();
    events.AddEventHandler<QuestStateLocked>(this, &QuestModelManager::OnQuestLocked);
    events.AddEventHandler<QuestStateActivated>(this, &QuestModelManager::OnQuestActivated);
    events.AddEventHandler<QuestStateCompleted>(this, &QuestModelManager::OnQuestCompleted);
    events.AddEventHandler<QuestStateReset>(this, &QuestModelManager::OnQuestReset);
    events.AddEventHandler<QuestStateControllerInitialized>(this, &QuestModelManager::OnQuestControllerInitialized);
    events.AddEventHandler<QuestStateControllerCheckComplete>(this, &QuestModelManager::OnQuestControllerCheckComplete);
}

// The order matters. The passes return at once while questManager is null, so it is set first. The
// models are created before the controller's first check, so that the events of that check find
// them. The configuration is watched last, because the handler's deferred work uses questManager.
void QuestModelManager::OnQuestControllerInitialized(QuestStateControllerInitialized &event) {
    questManager = &Services::Client()->QuestManager();
    CheckCreateInstances();
    event.QuestStateController->Check();
    Services::Client()->OnConfigChange.Add(Delegate(this, &QuestModelManager::OnConfigChange));
}

void QuestModelManager::OnConfigChange(const std::shared_ptr<gs::configuration::ConfigChangedArgs> &change) {
    // The prefix test accepts the bare root as well as longer keys, such as "__gs.quests".
    const auto carriesQuests = [](std::string_view key) { return key.starts_with(FULL_SYNC_CONFIG_PATH); };
    if (!change || std::ranges::none_of(change->KeysModified, carriesQuests))
        return;
    // Waits until the end of the frame, when the client's quest manager has applied the change, too.
    Services::Async()->AtEndOfFrame({this, [this] {
                                         // The checks come first, so that both passes read the
                                         // quests' records as the checks have left them.
                                         questManager->RunChecks();
                                         CheckRemoveInstances();
                                         CheckCreateInstances();
                                     }});
}

// --- Events of the controller ---

template <typename Event>
void QuestModelManager::CreateAndTell(const BaseQuestStateEvent &event) {
    // The event goes out whether the model is new or was already there. For a new one,
    // QuestModelCreated has been sent before. If no model can be made, nothing is sent.
    if (!questManager || !CanCreateInstance(event.Key, event.State, event.Quest))
        return;
    if (const Model model = CreateAndAddInstance(event.Key, event.Quest))
        Services::Event()->Dispatch(Event(model.get()));
}

void QuestModelManager::OnQuestLocked(QuestStateLocked &event) { CreateAndTell<QuestModelLocked>(event); }
void QuestModelManager::OnQuestActivated(QuestStateActivated &event) { CreateAndTell<QuestModelActivated>(event); }

// The model is created first, so that it can be the source of the rewards. Models are removed
// last, so that handlers of QuestModelCompleted can still look this one up.
void QuestModelManager::OnQuestCompleted(QuestStateCompleted &event) {
    CheckCreateInstances();
    const Model model = Find(event.Key);
    if (event.Reward) {
        RewardInfo rewards;
        // RewardInfo reads a clone, not the dictionary that the event's other handlers receive.
        rewards.FromObject(Value(event.Reward).Clone());
        // The version is part of the payment's id, so that new rewards of the same quest are paid, too.
        const auto version =
            Lenient<std::string>(questManager->GetQuestState(event.Key), QuestConstants::RewardsVersion);
        PaidOnce::PayQuest(event.Key, version.value_or(""),
                           [&] { GrantReward(rewards, model ? model->RewardSource() : nullptr); });
    }
    // The rewards above are granted even without a model; only the event needs one.
    if (!model)
        return;
    Services::Event()->Dispatch(QuestModelCompleted(model.get()));
    CheckRemoveInstances();
}

void QuestModelManager::OnQuestControllerCheckComplete() {
    CheckRemoveInstances();
    CheckCreateInstances();
}

// The source is null if the completed quest has no model. An empty list of rewards doesn't reach
// the reward service.
void QuestModelManager::GrantReward(const RewardInfo &rewardInfo, IRewardSource *source) {
    const auto &rewards = rewardInfo.Rewards();
    if (!rewards.empty())
        ServiceRef<IRewardService>()->ApplyAll(RewardModels(rewards.begin(), rewards.end()), source);
}

// --- Models ---

QuestModelManager::Model QuestModelManager::Find(std::string_view key) const {
    // The result is null for an unknown key, and also for a model that isn't an
    // AbstractQuestModel.
    const auto found = std::ranges::find(Models(), key, &ModelMap::value_type::first);
    return found == Models().end() ? nullptr : std::dynamic_pointer_cast<AbstractQuestModel>(found->second);
}

// Follows questManager without a test, so callers must make sure that it is set.
QuestModelState QuestModelManager::StateOf(const std::string &key) const {
    return QuestModelState(Lenient<int32_t>(questManager->GetQuestState(key), QuestConstants::State).value_or(0));
}

// By default only the definition counts, and this function and CanRemoveInstance give opposite
// answers. Overrides should keep it so: a quest for which both say yes would lose its model and
// get a new one whenever a removal pass is followed by a creation pass.
bool QuestModelManager::CanCreateInstance(const std::string &, QuestModelState, const Dictionary &quest) const {
    return bool(quest);
}
bool QuestModelManager::CanRemoveInstance(const std::string &, QuestModelState, const Dictionary &quest) const {
    return !quest;
}

// Goes through the quests state by state, from Locked to Expired. The pass may be repeated at
// will, because CreateAndAddInstance returns a model that is already present and sends no event
// for it.
void QuestModelManager::CheckCreateInstances() {
    if (!questManager)
        return;
    for (int32_t state = gs::quest::QuestState::Locked; state <= gs::quest::QuestState::Expired; ++state) {
        const Dictionary quests = questManager->GetQuestStates(state);
        if (!quests)
            return;
        for (const auto &[key, record] : quests) {
            const std::string id(key);
            const Dictionary quest = questManager->GetQuestConfig(id);
            if (CanCreateInstance(id, QuestModelState(state), quest))
                CreateAndAddInstance(id, quest);
        }
    }
}

// An exception is logged and becomes null, so that one bad quest doesn't end the pass over the
// others.
QuestModelManager::Model QuestModelManager::CreateAndAddInstance(const std::string &key, const Dictionary &quest) {
    try {
        if (Model present = Find(key))
            return present;
        // If quest A lists B and B lists A, the list holds A and B when A comes up again. The log
        // then shows "A > B > A" and the inner A gets null, which ends the recursion. B and the
        // outer A are still created.
        if (std::ranges::find(questsInCreation, key) != questsInCreation.end()) {
            Services::GetLogger<QuestModelManager>().Error("A quest is its own subquest: {0} > {1}",
                                                           Join(" > ", questsInCreation), key);
            return nullptr;
        }
        questsInCreation.push_back(key);
        try {
            CreateSubquests(quest);
        } catch (...) {
            // The key must go on failure, too. If it stayed, the next attempt to create this quest
            // would be taken for a cycle.
            questsInCreation.pop_back();
            throw;
        }
        questsInCreation.pop_back();

        // The subquests have been handled by now, so the new model can find theirs from Initialize
        // on. A missing className becomes an empty name, for which CreateInstance finds no
        // template.
        Model instance = CreateInstance(key, Lenient<std::string>(quest, "className").value_or(""));
        if (instance) {
            SetModel(key, instance);
            Services::Event()->Dispatch(QuestModelCreated(instance.get()));
        }
        return instance;
    } catch (...) {
        CaughtExceptionLogger::Error<QuestModelManager>();
        return nullptr;
    }
}

// A subquest that gets no model doesn't hold up its parent: the result is ignored, and
// GetSubQuests shows null in its place.
void QuestModelManager::CreateSubquests(const Dictionary &quest) {
    for (const Value &subquest : Lenient<List>(quest, QuestConstants::Subquests).value_or(List())) {
        const std::string id(subquest.AsText());
        if (Find(id))
            continue;
        const Dictionary definition = questManager->GetQuestConfig(id);
        if (CanCreateInstance(id, StateOf(id), definition))
            CreateAndAddInstance(id, definition);
    }
}

QuestModelManager::Model QuestModelManager::CreateInstance(const std::string &key, const std::string &className) {
    for (const Ref<AbstractQuestModel> &model : questInstanceTemplates) {
        // The className may name either the template's class or the template itself. The first
        // match wins, so the order of the templates decides between two that fit.
        if (className.empty() || !model || (Type::OfObject(*model).Name() != className && model->Name() != className))
            continue;
        // The template stays as it is. Each quest gets a copy of its own, which Initialize ties to
        // the quest's key.
        Model instance = CopyOf(*model);
        instance->Initialize(key, *questManager, *this);
        return instance;
    }
    Services::GetLogger<QuestModelManager>().Warn("Class mapping not found for {0}", className);
    return nullptr;
}

void QuestModelManager::CheckRemoveInstances() {
    if (!questManager)
        return;
    // The keys are copied first, because RemoveInstance changes the collection that would be
    // walked.
    std::vector<std::string> keys;
    std::ranges::transform(Models(), std::back_inserter(keys), &ModelMap::value_type::first);
    for (const std::string &key : keys)
        if (CanRemoveInstance(key, StateOf(key), questManager->GetQuestConfig(key)))
            RemoveInstance(key);
}

void QuestModelManager::RemoveInstance(const std::string &key) {
    const Model model = Find(key);
    if (!model)
        return;
    // The model leaves the list before the event is sent, so a handler that looks the quest up no
    // longer finds it. The pointer in the event stays valid, since the local variable still owns
    // the model.
    RemoveModel(key);
    Services::Event()->Dispatch(QuestModelRemoved(model.get()));
    // The model may have caused its own removal, so it lives until the end of the frame.
    Services::Async()->AtEndOfFrame([model] {});
}

void QuestModelManager::Describe(TypeDescription<QuestModelManager> type) {
    type.Interface<IQuestModelManager>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(QuestModelManager, "Norvex.QuestModelManager")

// Installs the QuestModelManager with the templates of models, which are gathered from the features.
class QuestModelManagerInstaller final : public AbstractServiceInstaller<QuestModelManager> {
public:
    static void Describe(TypeDescription<QuestModelManagerInstaller> type) {
        type.Base<AbstractServiceInstaller<QuestModelManager>>()
            .Fields<&QuestModelManagerInstaller::questInstanceTemplates,
                    &QuestModelManagerInstaller::questInstanceWeakRefTemplates>();
    }

private:
    void BindDependencies() override { Services().Bind<IQuestModelManager, QuestModelManager>(); }
    // Passes both lists of templates to the manager's constructor, which takes this Config.
    void SetConfigurationObject() override {
        Services().SetServiceConfigurationObject<QuestModelManager>(std::make_shared<QuestModelManager::Config>(
            QuestModelManager::Config{questInstanceTemplates, questInstanceWeakRefTemplates}));
    }

    std::vector<Ref<AbstractQuestModel>> questInstanceTemplates;
    std::vector<WeakReference> questInstanceWeakRefTemplates;
};
DESCRIBED_TYPE(QuestModelManagerInstaller, "Norvex.QuestModelManagerInstaller")

}
