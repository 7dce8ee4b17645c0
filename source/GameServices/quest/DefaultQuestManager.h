#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/log/Logger.h"
#include "GameServices/quest/QuestManager.h"
#include "GameServices/quest/recurrence/Duration.h"

#include "Foundation/Time.h"

#include <set>

namespace gs {
namespace async {
class AsyncOpManager;
}
namespace configuration {
class Configuration;
struct ConfigChangedArgs;
}
namespace configurationv2 {
class ConfigurationV2;
}
namespace environment {
class Environment;
}
namespace expr {
class Parser;
}
namespace state {
class StateManager;
}
namespace system {
class SystemServices;
}
}

namespace gs::quest {

// Manages the player's quests, and keeps their records in the player's state. Without a connection, quests go on by the
// last time heard from the servers (LastHeardTime). Until a device has first heard from them, no quest expires, and
// none with a "recurrence" begins.
//
// DefaultQuestManager.cpp has the states of a quest, QuestConfiguration.cpp the definitions and their changes,
// QuestRequirements.cpp the expressions, and QuestRecurrence.cpp the calendar.
class DefaultQuestManager final : public di::Service, public QuestManager, public di::Lifecycle {
public:
    DefaultQuestManager(system::SystemServices &sys, configuration::Configuration &config,
                        configurationv2::ConfigurationV2 &configV2, state::StateManager &stateManager,
                        expr::Parser &parser, async::AsyncOpManager &asyncOpManager,
                        environment::Environment &environment);
    static void Describe(TypeDescription<DefaultQuestManager> type);
    void OnConstructed() override;
    void OnStartup() override;

    bool ActivateQuest(const std::string &id) override;
    void RunChecks() override;
    void RunUnlockRequirementsCheck() override;
    void RunCompletionRequirementsCheck() override;
    void RunExpireRequirementsCheck() override;
    void RunRevertCompletionCheck() override;
    Dictionary GetQuestConfig(const std::string &id) override;
    Dictionary GetQuestState(const std::string &id) override;
    Dictionary GetQuestStates(int32_t state) override;
    Dictionary GetReward(const std::string &id) override;
    Dictionary GetProgress(const std::string &id) override { return progressOf(id, false); }
    bool IsCompleted(const std::string &id) override;
    void ResetQuest(const std::string &id) override;
    bool CompleteManualQuest(const std::string &id) override;
    bool ForceComplete(const std::string &id) override;
    int64_t GetTimeToExpiration(const std::string &id) override;
    void RemoveRecurrenceCacheEntry(const std::string &id) override { questRecurrenceCache.erase(id); }

    // Counts a new run of the quest. Each prize can be paid once in each run. A new start time means a new round, in
    // which the count begins at 1 again. A quest without a start time takes the round of its main quest.
    void CountRun(const std::string &id);

    // Like GetProgress, but with the values themselves, not percentages, and whatever the quest's state.
    Dictionary GetRawProgress(const std::string &id) { return progressOf(id, true); }

    // Whether Update must write the records. Callers who change a record themselves set this, then call Update.
    bool IsDirty() const { return isDirty; }
    void SetIsDirty(bool dirty) { isDirty = dirty; }
    void Update();
    // What requirements can read as "session"; null at first.
    const Dictionary &SessionStore() const { return sessionStore; }
    void SetSessionStore(const Dictionary &store) { sessionStore = store; }

    // Raised with the IdList of the quests that have gone back from RewardsGranted to Completed: their "rewardsVersion"
    // has changed, or their rewards could not be read before.
    Signal<DefaultQuestManager, const QuestEventArgs &> RewardConfigChanged;
    // Raised before a quest's record is removed because its definition is gone; QuestObj is {"id", "quest"}. If the
    // quest had begun, that happens only a week after its end, since the definition may come back.
    Signal<DefaultQuestManager, const QuestEventArgs &> QuestRemoved;

    // --- Requirements ---

    // Replaces the record's "vars", or "xPromoVars", by the numbers that the definition's expressions give now.
    void EvalLocals(const std::string &id, const Dictionary &stateData, bool isXPromo,
                    const Dictionary &localData = nullptr);
    bool CheckUnlockedRequirements(const std::string &id, const Dictionary &stateData);
    bool CheckCompletionRequirements(const std::string &id, const Dictionary &stateData);
    bool CheckExpireRequirements(const std::string &id, const Dictionary &stateData);
    bool IsManualCompletion(const std::string &id);
    // Returns the player's state in the game in which the quest is played. If that is another game, the state is null
    // until it has been fetched.
    Dictionary GetCompletionUState(const std::string &id);

    bool ParseAndEvalReq(const Dictionary &requirement, const Dictionary &globalData, const Dictionary &localData);
    bool EvalReqs(const Dictionary &requirement, expr::ExpressionEvaluator *evaluator, const Dictionary &globalData,
                  const Dictionary &localData);
    // Returns null, and logs a warning, if the text does not compile.
    expr::ExpressionEvaluator *ParseRequirement(const std::optional<std::string> &text);
    // Evaluates the expression with the current time as "ts" in the local data.
    Value EvalValue(expr::ExpressionEvaluator &evaluator, const Dictionary &globalData, const Dictionary &localData);
    // Returns the comparison in the requirement's "eval" as {"value", "compOp", "compVal"}; empty if it compares
    // nothing, null if "eval" is missing.
    static Dictionary ParseComparator(const Dictionary &requirement);

    // --- Recurrence ---

    // The start of the occurrence that is running, in UTC. All dates are calculated from the rule once a day, and then
    // kept.
    std::optional<DateTime> CheckRecurrence(const std::string &id, const Dictionary &rule);
    // Returns the start of the running occurrence as {"recurrenceStart": Unix milliseconds}, or null if none is
    // running.
    Dictionary GetLocalDataForRecurrence(const Dictionary &definition, const std::string &id);
    // Returns the offset from UTC at this date, in minutes: "baseMin", and one hour more in summer if "DST" is "US".
    static int32_t ParseTimezoneOffset(const Dictionary &timeZoneOffset, const DateTime &date);
    static DateTime GetNthDayOfMonth(int year, int month, DayOfWeek weekday, int n);

private:
    struct Occurrences {
        std::vector<DateTime> dates;
        std::optional<Duration> duration;
        int64_t cachedAt;
    };

    Dictionary userState() const;
    // Null while the state has no quests.
    Dictionary questStatesObject() const;
    static int32_t stateOf(const Dictionary &record);
    static std::vector<std::string> subquestsOf(const Dictionary &definition);
    static std::optional<std::string> otherGameOf(const Dictionary &definition);
    // Returns the record's "vars", and adds them if they are missing.
    static Dictionary variablesOf(const Dictionary &record);

    // The only function that changes a quest's state. Returns false if the change is not allowed.
    bool ChangeState(const std::string &id, int32_t newState, bool force = false);
    // Examines the quests in this state. An error is logged once, and stops only that quest.
    void check(int32_t state, const std::function<void(const std::string &id)> &examine);
    bool meetsCompletion(const std::string &id) { return CheckCompletionRequirements(id, GetCompletionUState(id)); }
    void expire(const std::string &id);
    // Whether the quest can't begin yet because it recurs and the time isn't known, so nothing tells which occurrence
    // is running.
    static bool IsWaitingForTime(const Dictionary &definition);
    void reset(const std::string &id);
    void updateState();

    // The callback is not called after a failure.
    void fetchOtherGame(const std::string &gameId, Action whenStored = {});
    void startInOtherGame(const std::string &id, const std::string &gameId, bool keepsVariables);
    void UpdateXpromoUserStates();

    // Updates useConfigV2 from the configuration, and returns it.
    bool readUseConfigV2();
    Dictionary definitionsV1() const;
    Dictionary definitionsV2();
    std::vector<std::string> definedIds() const;
    void initQuests();
    // Returns false if the record exists already.
    bool createRecord(const std::string &id);
    void onConfigV1Change(const std::shared_ptr<configuration::ConfigChangedArgs> &args);
    void onConfigV2Changed();
    void onStateChange();
    void reconfigureQuests(const Dictionary &definitions);
    // Applies the quest's new definition. Returns true if the quest's rewards can be taken again.
    bool reconfigureQuest(const std::string &id);
    void removeForgottenQuests();
    void reconfigureRunningQuest(const std::string &id);
    // Evaluates the variables again, but restores the old values of those without "forceReconfig".
    void reconfigureVariables(const std::string &id, const Dictionary &stateData, bool isXPromo,
                              const Dictionary &localData);

    // Compiled expressions are kept until the definitions change, since each check needs all of them.
    expr::ExpressionEvaluator &compiled(std::string_view text);
    Dictionary progressOf(const std::string &id, bool isRaw);
    // Returns nullopt if the requirement has nothing to show.
    std::optional<Value> progressValue(const std::string &id, const Dictionary &requirement, bool isRaw);
    // Whether a rewarded quest pays again, since its rewards have a new version or can only now be read.
    bool canBePaidNow(const std::string &id);
    Dictionary rewardsFrom(const Dictionary &definition);
    Dictionary rewardFrom(const Dictionary &reward, const Dictionary &definition);
    Dictionary rewardFromSource(const Dictionary &reward, const Dictionary &definition);

    system::SystemServices &sys;
    configuration::Configuration &config;
    configurationv2::ConfigurationV2 &configV2;
    state::StateManager &stateManager;
    expr::Parser &parser;
    async::AsyncOpManager &asyncOpManager;
    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.quest.DefaultQuestManager");

    // From the settings with which the client was started.
    const int32_t version;
    const bool startupUseConfigV2;
    const std::string startupConfigRoot;

    bool useConfigV2;
    Dictionary questsConfigData = nullptr;
    Dictionary questStatesObjectV1 = nullptr;
    Dictionary xPromoUserStates;
    std::map<std::string, Occurrences> questRecurrenceCache;
    std::map<std::string, expr::ExpressionEvaluator, std::less<>> compiledExpressions;
    // The errors that were logged for each quest, so that none is logged twice. Cleared when the definitions change.
    std::set<std::pair<std::string, std::string>> toldFaults;
    Dictionary sessionStore = nullptr;
    bool isDirty = false;
};

}
