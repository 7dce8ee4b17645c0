#pragma once

#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Utilities/Validators.h"

#include <map>
#include <set>

namespace Norvex {

// Designers' conditions for a quest's next state. They stand in its definition:
//   "stateChangeRules": {"InProgress": {"CONDITION": DATA FOR THE CONDITION}}
class QuestStateChangeRules {
public:
    static constexpr std::string_view RESETTABLE = "resettable";
    // The key of the milliseconds between the quest's expiry and its reset, so that the player can see how it has
    // ended.
    static constexpr std::string_view RESETTABLE_AFTER = "resettableAfter";
    static constexpr std::string_view STATE_CHANGE_RULES = "stateChangeRules";

    // Adds a condition under this name, unless the name has one already.
    void RegisterRequirement(const std::string &name, Ref<ContextualAssetValidator> newReq);

    // These functions take a quest's definition, which may be null.
    bool CanActivate(const std::string &key, const Dictionary &quest);
    bool CanComplete(const std::string &key, const Dictionary &quest);
    static bool CanReset(const std::string &key, const Dictionary &quest);
    bool StateRequirementsMet(QuestModelState state, const Dictionary &quest);

    static std::string_view QuestStateToString(QuestModelState state);
    static void Describe(TypeDescription<QuestStateChangeRules> type);

private:
    std::map<std::string, Ref<ContextualAssetValidator>, std::less<>> questStateChangeRequirements;
    GenericContext context;
};

struct QuestStateControllerConfig {
    bool Enabled = false;
};

// Begins the backend's quests, claims their rewards, and resets those that may be played again. Sends events about all
// of this (QuestEvents.h).
class QuestStateController : public Target {
public:
    explicit QuestStateController(const QuestStateControllerConfig &config);

    bool Enabled() const { return enabled; }
    void SetEnabled(bool value) { enabled = value; }

    // Advances all quests until none changes any more. Must be called after a change of anything that quests depend on.
    virtual void Check();

    static void Describe(TypeDescription<QuestStateController> type);

protected:
    virtual void RunLockedChecks();
    virtual void RunActivationChecks();
    // Activates the quest if its conditions are met and it hasn't been activated since Check() last began.
    virtual void Activate(const std::string &key);
    virtual void RunCompletionChecks();
    virtual void GrantRewards(const std::string &key);
    virtual void RunResetChecks();

private:
    void Initialized();
    void OnQuestActivate(QuestActivate &event);
    void OnQuestComplete(QuestComplete &event);
    // Returns false if the step has thrown; the error is logged.
    static bool Try(const std::function<void()> &step);
    void TryReset(const std::string &key, QuestModelState state);

    bool enabled;
    bool recheck = false;
    std::set<std::string> alreadyActivated;
};

class QuestStateControllerInstaller : public AbstractServiceInstaller<QuestStateController> {
public:
    static void Describe(TypeDescription<QuestStateControllerInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    bool enabled = false;
};

}
