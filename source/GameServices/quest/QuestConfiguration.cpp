/*
 * Feeds the quest manager its definitions from one of two configurations and keeps the player's
 * records in step with them. Startup picks the source, creates the records that are lacking, then
 * listens for changes to both configurations, to the player's state and to the server's time. A
 * change in the source in use leads to reconfigureQuests, which first drops what was derived from
 * the old definitions, then swaps in the new ones and goes over the records. Changes to records
 * set isDirty, and Update runs after them.
 */
#include "Foundation/Lenient.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/data/Data.h"
#include "GameServices/quest/DefaultQuestManager.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/state/StateManager.h"

namespace gs::quest {

using configuration::ConfigChangeType;

namespace {

constexpr std::string_view clientRoot = "__gs";
constexpr std::string_view questsPath = "__gs.quests";

// In a full sync a key such as "__gs.shop" is enough, while a delta must name something under
// "__gs.quests". Other types of change never count.
bool TouchesQuests(ConfigChangeType type, std::string_view key) {
    if (type == ConfigChangeType::FULL_SYNC)
        return key.starts_with(clientRoot);
    // The key may also be the root alone, as an earlier handler of the same change may have shortened it to that.
    return type == ConfigChangeType::DELTA && (key.starts_with(questsPath) || key == clientRoot);
}

}

void DefaultQuestManager::OnStartup() {
    // The definitions must be there before onStateChange, which creates a record for each id
    // defined in them.
    questsConfigData = readUseConfigV2() ? definitionsV2() : definitionsV1();
    onStateChange();
    configV2.ConfigChanged.Add({this, [this](const auto &) { onConfigV2Changed(); }});
    config.OnChange.Add(Delegate(this, &DefaultQuestManager::onConfigV1Change));
    stateManager.OnChange.Add({this, [this](const auto &) { onStateChange(); }});
    // Once the server's time tells which quests are over, removes the records of those that have no definition any
    // more.
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) {
                                        // Without definitions every record would look like one
                                        // whose quest is gone, and those that ended long ago would
                                        // be removed.
                                        if (!questsConfigData)
                                            return;
                                        removeForgottenQuests();
                                        Update();
                                    }});
}

bool DefaultQuestManager::readUseConfigV2() {
    const Dictionary settings = DictionaryAt(configV2.Gs(), QuestConstants::Quests);
    // Also stores the answer in the field, which onConfigV1Change tests later. The startup value
    // applies if the settings give no bool.
    return useConfigV2 = Lenient<bool>(settings, "UseConfigV2").value_or(startupUseConfigV2);
}

Dictionary DefaultQuestManager::definitionsV1() const {
    return DictionaryAt(DictionaryAt(config.Data(), clientRoot), QuestConstants::Quests);
}

Dictionary DefaultQuestManager::definitionsV2() {
    const Dictionary settings = DictionaryAt(configV2.Gs(), QuestConstants::Quests);
    const std::string configRoot = Lenient<std::string>(settings, "ConfigRoot").value_or(startupConfigRoot);
    // The definitions stand beside the settings unless "ConfigRoot" names another place, so
    // "__gs.quests" and an empty root both give the settings dictionary itself.
    return configRoot.empty() || configRoot == questsPath ? settings : configV2.GetConfig(configRoot);
}

// Leaves out settings such as "UseConfigV2", which stand among the definitions.
std::vector<std::string> DefaultQuestManager::definedIds() const {
    std::vector<std::string> ids;
    for (const auto &[id, definition] : questsConfigData ? questsConfigData : Dictionary())
        if (definition.IsDictionary())
            ids.emplace_back(id);
    // The ids are copies, so callers can loop over them while they change states and raise events.
    return ids;
}

void DefaultQuestManager::initQuests() {
    for (const std::string &id : definedIds())
        createRecord(id);
    Update();
}

bool DefaultQuestManager::createRecord(const std::string &id) {
    if (GetQuestState(id))
        return false;
    // In version 1 the records are in the clone that onStateChange makes, so only other versions
    // need a place for them in the player's state.
    if (version != 1 && ValueAt(userState(), QuestConstants::Quests).IsNull())
        userState().Set(QuestConstants::Quests, Dictionary());
    const Dictionary records = questStatesObject();
    if (!records)
        throw APIError("Could not create quest object in user state: Quest: {0} ", id);
    // A new record holds its state alone, which is how IsForgotten recognises a quest that was
    // never begun.
    records.Set(id, Dictionary{{QuestConstants::State, QuestState::Locked}});
    isDirty = true;
    return true;
}

void DefaultQuestManager::onConfigV1Change(const std::shared_ptr<configuration::ConfigChangedArgs> &args) {
    if (!useConfigV2 && args && std::ranges::any_of(args->KeysModified, std::bind_front(TouchesQuests, args->Type)))
        reconfigureQuests(definitionsV1());
}

void DefaultQuestManager::onConfigV2Changed() {
    // The switch is read again first, so a change can move a running game over to these
    // definitions.
    if (readUseConfigV2())
        reconfigureQuests(definitionsV2());
}

// Adds records of quests if the new state lacks them, as it may belong to another player.
void DefaultQuestManager::onStateChange() {
    if (version == 1) {
        const Dictionary records = DictionaryAt(userState(), QuestConstants::Quests);
        // Works on a clone, so changes to these records don't reach the player's state by
        // themselves. Without stored records it starts from an empty dictionary, as createRecord
        // needs one to add to.
        questStatesObjectV1 = records ? data::Data::Clone(records) : Dictionary();
    }
    initQuests();
}

void DefaultQuestManager::reconfigureQuests(const Dictionary &definitions) {
    // The cached dates are found by quest id alone, so those of an old rule would otherwise be
    // used for the new one.
    questRecurrenceCache.clear();
    compiledExpressions.clear();
    toldFaults.clear();
    questsConfigData = definitions;
    removeForgottenQuests();

    std::vector<std::string> reopened;
    for (const std::string &id : definedIds()) {
        createRecord(id);
        // A broken definition is logged and skipped, so it can't keep the quests after it from
        // being reconfigured.
        try {
            if (reconfigureQuest(id))
                reopened.push_back(id);
        } catch (const Error &error) {
            logger.Error("{0}", error.Message(), std::current_exception());
        }
    }
    // Raised once, after the loop, so that listeners find the other quests reconfigured too.
    if (!reopened.empty())
        RewardConfigChanged.Raise({.IdList = reopened});
    isDirty = true;
    Update();
}

// The result tells whether a quest whose rewards were taken is open for them again. Such a quest
// returns early, without the check of its subquests.
bool DefaultQuestManager::reconfigureQuest(const std::string &id) {
    const int32_t state = stateOf(GetQuestState(id));
    if (state == QuestState::RewardsGranted && canBePaidNow(id))
        return ChangeState(id, QuestState::Completed, true);
    if (state == QuestState::InProgress)
        reconfigureRunningQuest(id);
    for (const std::string &subquest : subquestsOf(GetQuestConfig(id)))
        if (!GetQuestConfig(subquest))
            throw APIError("Error. Subquest {0} was not defined in the quest config.", subquest);
    return false;
}

// Whether the record can be removed. A definition may be missing by mistake, and come back, so a record with something
// that the player has earned or paid is kept for a while.
static bool IsForgotten(const Dictionary &record) {
    // A quest that was never begun can be removed at once.
    if (Lenient<int32_t>(record, QuestConstants::State) == QuestState::Locked &&
        record.Count() == 1u + record.Has(QuestConstants::Vars))
        return true;
    // The wait counts from the quest's end, and a begun quest without "expiresAt" is kept. The
    // limit is -604800000 ms: a quest that ended 8 days ago has -691200000 left and can go, one
    // that ended 6 days ago stays.
    const TimeSpan wait = TimeSpan::FromDays(7);
    const auto end = Lenient<int64_t>(DictionaryAt(record, QuestConstants::Vars), QuestConstants::ExpiresAt);
    return end && MillisecondsLeft(*end) < -int64_t(wait.TotalMilliseconds());
}

void DefaultQuestManager::removeForgottenQuests() {
    // The records are collected first, as removing them inside the loop would change the
    // dictionary being walked.
    const Dictionary removed, records = questStatesObject();
    for (const auto &[id, record] : records ? records : Dictionary())
        if (!DictionaryAt(questsConfigData, id) && record.IsDictionary() && IsForgotten(record.AsDictionary()))
            removed.Add(id, record);
    // Listeners are told before the removal, while the record is still in place.
    for (const auto &[id, record] : removed)
        QuestRemoved.Raise({.QuestObj = {{"id", id}, {"quest", record}}});
    for (const auto &[id, record] : removed)
        records.Remove(id);
    isDirty = true;
}

void DefaultQuestManager::reconfigureRunningQuest(const std::string &id) {
    const Dictionary definition = GetQuestConfig(id);
    if (const std::optional<std::string> gameId = otherGameOf(definition)) {
        ChangeState(id, QuestState::Available, true);
        startInOtherGame(id, *gameId, true);
    }
    reconfigureVariables(id, userState(), false, GetLocalDataForRecurrence(definition, id));
}

void DefaultQuestManager::reconfigureVariables(const std::string &id, const Dictionary &stateData, bool isXPromo,
                                               const Dictionary &localData) {
    const std::string_view key = isXPromo ? QuestConstants::XPromoVars : QuestConstants::Vars;
    // This stays intact through EvalLocals, which puts a new dictionary under the key instead of
    // changing this one.
    const Dictionary old = DictionaryAt(GetQuestState(id), key);
    EvalLocals(id, stateData, isXPromo, localData);
    const Dictionary configured = DictionaryAt(GetQuestConfig(id), QuestConstants::Vars);
    if (!old || !configured)
        return;
    // Values of the current run win over fresh ones unless "forceReconfig" is set. With an old a =
    // 5 and a and b now configured, a stays 5 and b gets its new value; a variable no longer
    // configured is gone.
    for (const auto &[name, variable] : configured)
        if (old.Has(name) && !Lenient<bool>(data::Data::As(variable), "forceReconfig").value_or(false))
            DictionaryAt(GetQuestState(id), key).Set(name, old[name]);
}

}
