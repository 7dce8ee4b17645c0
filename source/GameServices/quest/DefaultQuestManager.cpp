/*
 * Moves each quest's record through its states and starts quests that are played in another game.
 * Almost every change goes through ChangeState, which asks MayMove, raises the event and marks the
 * records dirty; Update then writes them, once for a whole batch. The checks take the quests in
 * one state, test their requirements and move those that qualify, while the public calls start,
 * reset or complete a single quest. A quest of another game starts only when that game's user
 * state has been fetched and stored in xPromoUserStates. Records are looked up only for quests
 * that have a definition.
 */
#include "GameServices/quest/DefaultQuestManager.h"

#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Lenient.h"
#include "GameServices/GSEvent.h"
#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/expr/Parser.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/UpdateQuestsOp.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/system/SystemServices.h"

namespace gs::quest {

// Decides on the state numbers alone; requirements are the caller's business. A forced move to
// Completed is allowed even from Completed, and then counts as another completion.
static bool MayMove(int32_t from, int32_t to, bool force) {
    switch (to) {
    case QuestState::RewardsGranted:
        return force || from == QuestState::Completed;
    case QuestState::Completed:
        return force || from == QuestState::InProgress || from == QuestState::AbleToComplete;
    case QuestState::InProgress:
        return force || from == QuestState::Available || from == QuestState::AbleToComplete;
    default:
        // Other targets can be reached from every state but themselves, and force makes no
        // difference: Locked to Locked is refused even then. The recursions in expire and reset
        // end because of this.
        return from != to;
    }
}

// Members are initialized in the order of their declaration, so useConfigV2 must stay declared
// after startupUseConfigV2, which it copies. Without a "version" setting the version is 0, which
// updateState rejects.
DefaultQuestManager::DefaultQuestManager(system::SystemServices &sys, configuration::Configuration &config,
                                         configurationv2::ConfigurationV2 &configV2, state::StateManager &stateManager,
                                         expr::Parser &parser, async::AsyncOpManager &asyncOpManager,
                                         environment::Environment &environment)
    : sys(sys), config(config), configV2(configV2), stateManager(stateManager), parser(parser),
      asyncOpManager(asyncOpManager), version(data::Data::Opt<int32_t>(environment.StartupInfo(), "version", 0)),
      startupUseConfigV2(data::Data::Opt<bool>(environment.StartupInfo(), "quests.useConfigV2", false)),
      startupConfigRoot(data::Data::Opt<std::string>(environment.StartupInfo(), "quests.configRoot", "")),
      useConfigV2(startupUseConfigV2) {}

void DefaultQuestManager::Describe(TypeDescription<DefaultQuestManager> type) {
    type.Constructor<system::SystemServices &, configuration::Configuration &, configurationv2::ConfigurationV2 &,
                     state::StateManager &, expr::Parser &, async::AsyncOpManager &, environment::Environment &>();
}
DESCRIBED_TYPE(DefaultQuestManager, "gs.quest.DefaultQuestManager")

void DefaultQuestManager::OnConstructed() {
    // Both events fetch the other games' states again, since progress made there is not seen here
    // otherwise.
    for (const std::string_view event : {GSEvent::MAP_READY, GSEvent::PLAY_SCREEN})
        sys.RegisterGSEventHandler(event, {this, [this](const system::GSEventArgs &) { UpdateXpromoUserStates(); }});
}

// --- Records ---

Dictionary DefaultQuestManager::userState() const {
    const Dictionary state = stateManager.UserState();
    // Throwing keeps a state that does not exist yet from looking like a player without quests.
    if (!state)
        throw APIError("state object has not been created yet");
    return state;
}

Dictionary DefaultQuestManager::questStatesObject() const {
    // Version 1 keeps the records in an object of its own. With any other version they are part of
    // the user state, so this throws while there is none.
    return version == 1 ? questStatesObjectV1 : DictionaryAt(userState(), QuestConstants::Quests);
}

int32_t DefaultQuestManager::stateOf(const Dictionary &record) {
    // Locked is also the answer for a record whose state can't be read, so it does not prove that
    // a record exists. ChangeState therefore tests the record first.
    return Lenient<int32_t>(record, QuestConstants::State).value_or(QuestState::Locked);
}

std::vector<std::string> DefaultQuestManager::subquestsOf(const Dictionary &definition) {
    std::vector<std::string> ids;
    for (const Value &id : Lenient<List>(definition, QuestConstants::Subquests).value_or(List()))
        ids.push_back(Convert<std::string>(id));
    return ids;
}

std::optional<std::string> DefaultQuestManager::otherGameOf(const Dictionary &definition) {
    return Lenient<std::string>(definition, QuestConstants::XPromoGameId);
}

// A new "vars" is read back from the record, so that what the caller sets in it becomes part of
// the record.
Dictionary DefaultQuestManager::variablesOf(const Dictionary &record) {
    if (!DictionaryAt(record, QuestConstants::Vars))
        record.Set(QuestConstants::Vars, Dictionary());
    return DictionaryAt(record, QuestConstants::Vars);
}

Dictionary DefaultQuestManager::GetQuestConfig(const std::string &id) {
    if (!questsConfigData)
        logger.Warn("Error in reading quest config data - quest data possibly changed for quest: {0}", id);
    return DictionaryAt(questsConfigData, id);
}

Dictionary DefaultQuestManager::GetQuestState(const std::string &id) {
    // A record whose definition is gone is treated as missing. It stays stored, but no state
    // change can reach it.
    return DictionaryAt(questsConfigData, id) ? DictionaryAt(questStatesObject(), id) : nullptr;
}

Dictionary DefaultQuestManager::GetQuestStates(int32_t state) {
    // The matches are collected in a dictionary of their own, so check can walk through them while
    // the examined quests change state.
    const Dictionary found;
    if (const Dictionary records = questStatesObject())
        for (const auto &[id, record] : records)
            if (record.IsDictionary() && stateOf(record.AsDictionary()) == state && DictionaryAt(questsConfigData, id))
                found.Add(id, record);
    return found;
}

bool DefaultQuestManager::IsCompleted(const std::string &id) {
    const int32_t state = stateOf(GetQuestState(id));
    return state == QuestState::Completed || state == QuestState::RewardsGranted;
}

int64_t DefaultQuestManager::GetTimeToExpiration(const std::string &id) {
    const auto expiresAt =
        Lenient<int64_t>(DictionaryAt(GetQuestState(id), QuestConstants::Vars), QuestConstants::ExpiresAt);
    // -1 means that the quest has no expiry time, not that it is over.
    return expiresAt ? LastHeardTime::MillisecondsLeft(*expiresAt) : -1;
}

void DefaultQuestManager::Update() {
    // The flag is cleared before the write, so a change made during the write stays marked for the
    // next Update. When the manager is no longer alive, the flag is left as it is.
    if (IsAlive() && std::exchange(isDirty, false))
        updateState();
}

void DefaultQuestManager::updateState() {
    if (version == 2)
        stateManager.Update();
    else if (version == 1)
        stateManager.SyncOp(UpdateQuestsOp::Name, questStatesObjectV1);
    else
        throw APIError("Unknown version: {0}", version);
}

// --- State changes ---

bool DefaultQuestManager::ChangeState(const std::string &id, int32_t newState, bool force) {
    const Dictionary record = GetQuestState(id);
    if (!record || !MayMove(stateOf(record), newState, force))
        return false;
    // The count goes up with each move to Completed, forced ones included: none becomes 1, and 2
    // becomes 3. It is set before the event, so handlers already see the new number.
    if (newState == QuestState::Completed) {
        const Dictionary variables = variablesOf(record);
        variables.Set(QuestConstants::RecurrenceCount,
                      Lenient<int32_t>(variables, QuestConstants::RecurrenceCount).value_or(0) + 1);
    }
    record.Set(QuestConstants::State, newState);
    // isDirty is set before the event, in case a handler throws, and again after it: a handler may call Update, which
    // clears it, and the caller may still change the record.
    isDirty = true;
    RaiseStateChanged(id);
    isDirty = true;
    return true;
}

// The order matters. A quest that meets both its completion and its expiry requirements in the
// same run is completed, because the expiry check then no longer finds it in progress. A quest
// that the last check puts back in progress is examined for expiry only in the next run.
void DefaultQuestManager::RunChecks() {
    RunCompletionRequirementsCheck();
    RunExpireRequirementsCheck();
    RunUnlockRequirementsCheck();
    RunRevertCompletionCheck();
}

void DefaultQuestManager::RunUnlockRequirementsCheck() {
    check(QuestState::Locked, [this](const std::string &id) {
        if (CheckUnlockedRequirements(id, userState()))
            ChangeState(id, QuestState::Available);
    });
}

void DefaultQuestManager::RunCompletionRequirementsCheck() {
    check(QuestState::InProgress, [this](const std::string &id) {
        // A manual quest stops at AbleToComplete and waits for CompleteManualQuest; others
        // complete at once.
        if (meetsCompletion(id))
            ChangeState(id, IsManualCompletion(id) ? QuestState::AbleToComplete : QuestState::Completed);
    });
}

// Nothing expires before a server's time was heard, as the device's own clock may be wrong.
void DefaultQuestManager::RunExpireRequirementsCheck() {
    if (!LastHeardTime::Get())
        return;
    check(QuestState::InProgress, [this](const std::string &id) {
        // Unless the definition sets this to false, the expiry expressions see the quest records
        // as their global data, not the whole user state.
        const bool seesQuests = Lenient<bool>(GetQuestConfig(id), QuestConstants::ExpQuestState).value_or(true);
        if (CheckExpireRequirements(id, seesQuests ? questStatesObject() : userState()))
            expire(id);
    });
}

// What a quest asks for can be lost again, for instance when the player spends what he had to
// collect. A manual quest that was ready then returns to InProgress.
void DefaultQuestManager::RunRevertCompletionCheck() {
    check(QuestState::AbleToComplete, [this](const std::string &id) {
        if (IsManualCompletion(id) && !meetsCompletion(id))
            ChangeState(id, QuestState::InProgress);
    });
}

void DefaultQuestManager::check(int32_t state, const std::function<void(const std::string &id)> &examine) {
    for (const auto &[key, record] : GetQuestStates(state)) {
        // The change of an earlier quest may have changed this one, too, so its state is read once more.
        const std::string id(key);
        try {
            if (const Dictionary now = GetQuestState(id); now && stateOf(now) == state)
                examine(id);
        } catch (const Error &error) {
            // The key is the pair of quest and message, so the same quest is logged again if it
            // fails with a different message.
            if (toldFaults.emplace(id, error.Message()).second)
                logger.Error("The quest {0} stands still: {1}", id, error.Message(), std::current_exception());
        }
    }
    // One write covers all changes of this check.
    Update();
}

void DefaultQuestManager::expire(const std::string &id) {
    if (!ChangeState(id, QuestState::Expired))
        return;
    for (const std::string &subquest : subquestsOf(GetQuestConfig(id)))
        if (stateOf(GetQuestState(subquest)) <= QuestState::InProgress)
            expire(subquest);
}

// For a quest of another game, true means only that the start was requested. Its state changes
// when the answer arrives, and stays as it is if the request fails.
bool DefaultQuestManager::ActivateQuest(const std::string &id) {
    const Dictionary definition = GetQuestConfig(id);
    if (!MayMove(stateOf(GetQuestState(id)), QuestState::InProgress, false) || IsWaitingForTime(definition))
        return false;
    // The variables must be evaluated before CountRun, which reads the start time from them, and
    // before the state changes, so that handlers of the event find them ready.
    EvalLocals(id, userState(), false, GetLocalDataForRecurrence(definition, id));
    CountRun(id);
    if (const std::optional<std::string> gameId = otherGameOf(definition)) {
        startInOtherGame(id, *gameId, false);
    } else {
        ChangeState(id, QuestState::InProgress);
        Update();
    }
    return true;
}

void DefaultQuestManager::CountRun(const std::string &id) {
    const Dictionary record = GetQuestState(id), definition = GetQuestConfig(id);
    const std::string mainQuest = Lenient<std::string>(definition, QuestConstants::MainQuest).value_or("");
    int64_t round = Lenient<int64_t>(variablesOf(record), QuestConstants::StartTime).value_or(0);
    // A start time of 0 counts as none. The main quest must have been counted before its
    // subquests, or they take over its previous round.
    if (round == 0)
        round = Lenient<int64_t>(GetQuestState(mainQuest), QuestConstants::Round).value_or(0);
    // With round 1000 and 2 runs stored, another start in round 1000 gives run 3, while a start in
    // round 2000 gives run 1. The records are not marked dirty here; the ChangeState that follows
    // in ActivateQuest does that.
    const bool isNewRound = Lenient<int64_t>(record, QuestConstants::Round).value_or(0) != round;
    const int32_t runs = isNewRound ? 0 : Lenient<int32_t>(record, QuestConstants::Runs).value_or(0);
    record.Set(QuestConstants::Round, round);
    for (const std::string_view key : {QuestConstants::Run, QuestConstants::Runs})
        record.Set(key, runs + 1);
}

bool DefaultQuestManager::IsWaitingForTime(const Dictionary &definition) {
    return !LastHeardTime::Get() && DictionaryAt(definition, QuestConstants::Recurrence);
}

void DefaultQuestManager::ResetQuest(const std::string &id) {
    reset(id);
    Update();
}

void DefaultQuestManager::reset(const std::string &id) {
    const Dictionary definition = GetQuestConfig(id);
    // A quest that is Locked already ends the recursion here, so its variables and subquests are
    // left alone.
    if (!definition || !ChangeState(id, QuestState::Locked, true))
        return;
    EvalLocals(id, userState(), false);
    // This uses the other game's state as last stored and does not fetch it again.
    if (const std::optional<std::string> gameId = otherGameOf(definition))
        EvalLocals(id, DictionaryAt(xPromoUserStates, *gameId), true);
    for (const std::string &subquest : subquestsOf(definition))
        reset(subquest);
}

bool DefaultQuestManager::CompleteManualQuest(const std::string &id) {
    // The requirements are tested again, since the player's state may have changed after the last
    // check. ChangeState comes last, so it runs only if both tests pass.
    const bool hasChanged = IsManualCompletion(id) && meetsCompletion(id) && ChangeState(id, QuestState::Completed);
    Update();
    return hasChanged;
}

bool DefaultQuestManager::ForceComplete(const std::string &id) {
    // This skips the requirements and works from any state, but still needs a record and a
    // definition.
    const bool hasChanged = ChangeState(id, QuestState::Completed, true);
    Update();
    return hasChanged;
}

// --- Quests that are played in another game ---

void DefaultQuestManager::fetchOtherGame(const std::string &gameId, Action whenStored) {
    const auto store = [this, gameId, whenStored](const Dictionary &response) {
        const Dictionary state = DictionaryAt(DictionaryAt(response, "r"), "userState");
        // After a failed or incomplete answer the state stored earlier stays in use, and
        // whenStored is not called.
        if (!state || response.Has("_error"))
            return;
        xPromoUserStates.Set(gameId, state);
        whenStored();
    };
    asyncOpManager.AsyncOp("quests.userState", {{"gid", gameId}}, {this, store});
}

void DefaultQuestManager::startInOtherGame(const std::string &id, const std::string &gameId, bool keepsVariables) {
    fetchOtherGame(gameId, [this, id, gameId, keepsVariables] {
        // An earlier answer may have started the quest, which may even be over by now.
        if (!MayMove(stateOf(GetQuestState(id)), QuestState::InProgress, false) || !GetQuestConfig(id))
            return;
        // With keepsVariables, values already in the record survive unless their definition forces
        // a new one; otherwise all are calculated afresh.
        if (keepsVariables)
            reconfigureVariables(id, DictionaryAt(xPromoUserStates, gameId), true, nullptr);
        else
            EvalLocals(id, DictionaryAt(xPromoUserStates, gameId), true);
        ChangeState(id, QuestState::InProgress);
        Update();
    });
}

void DefaultQuestManager::UpdateXpromoUserStates() {
    try {
        if (questsConfigData && questStatesObject()) {
            const Dictionary needed;
            for (const std::string &id : definedIds()) {
                const std::optional<std::string> gameId = otherGameOf(GetQuestConfig(id));
                if (!gameId || needed.Has(*gameId) || stateOf(GetQuestState(id)) != QuestState::InProgress)
                    continue;
                // The entry marks the game as requested, so two running quests of one game cause
                // one request. It also carries over the last known state until the answer comes.
                needed.Add(*gameId, DictionaryAt(xPromoUserStates, *gameId));
                fetchOtherGame(*gameId);
            }
            // This drops the games in which no quest is in progress. The callbacks write to the
            // member, so later answers land in the new dictionary.
            xPromoUserStates = needed;
        }
        // Says only that the requests went out; their answers may still be pending.
        logger.Info("Successful xpromo user state update");
    } catch (const Error &) {
        logger.Warn("Error ocurred on xpromo user state update: {0}", std::current_exception());
    }
}

}
