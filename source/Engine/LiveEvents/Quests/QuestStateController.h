#pragma once

#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Utilities/Validators.h"

#include <map>
#include <set>

namespace Norvex {

// Designers' conditions for a quest's next state. A quest's definition has them under "stateChangeRules", by the name
// of the state: {"InProgress": {"CONDITION": WHAT IT JUDGES}}.
class QuestStateChangeRules {
public:
    static constexpr std::string_view RESETTABLE = "resettable";
    // In milliseconds since it expired. Until then it stays as it has ended, so that the player can see that.
    static constexpr std::string_view RESETTABLE_AFTER = "resettableAfter";
    static constexpr std::string_view STATE_CHANGE_RULES = "stateChangeRules";

    // A name that is taken keeps its condition.
    void RegisterRequirement(const std::string &name, Ref<ContextualAssetValidator> newReq);

    // All of them take a quest's definition, which may be none.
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

// Moves the backend's quests on: it begins those that can begin, claims the rewards of those that are completed, and
// starts those anew that may come again. What it does is told on the bus (QuestEvents.h).
class QuestStateController : public Target {
public:
    explicit QuestStateController(const QuestStateControllerConfig &config);

    bool Enabled() const { return enabled; }
    void SetEnabled(bool value) { enabled = value; }

    // Until nothing changes any more. Whoever has changed what quests depend on calls this.
    virtual void Check();

    static void Describe(TypeDescription<QuestStateController> type);

protected:
    virtual void RunLockedChecks();
    virtual void RunActivationChecks();
    // Once in each check.
    virtual void Activate(const std::string &key);
    virtual void RunCompletionChecks();
    virtual void GrantRewards(const std::string &key);
    virtual void RunResetChecks();

private:
    void Initialized();
    void OnQuestActivate(QuestActivate &event);
    void OnQuestComplete(QuestComplete &event);
    // What it throws is logged; then the answer is false.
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
