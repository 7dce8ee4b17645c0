/*
 * Moves the backend's quests through their states: begins available ones, claims the rewards of
 * completed ones and resets those that are over, with events on the bus about these steps. Check
 * repeats the three passes until none asks for another round, then reports the locked quests and
 * its own end. QuestStateChangeRules judges the conditions in a quest's definition. Events can
 * also ask for a single quest to be begun or completed, and take the same path as the passes. All
 * this waits until the app's initialization no longer blocks it.
 */
#include "Engine/LiveEvents/Quests/QuestStateController.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Lenient.h"
#include "Foundation/Time.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/QuestManager.h"

namespace Norvex {

// --- Conditions ---

std::string_view QuestStateChangeRules::QuestStateToString(QuestModelState state) {
    // The state is the index, so the names must stand in the order of the enum's values. They are
    // also the keys under which a quest lists its conditions.
    static constexpr std::string_view stateStrings[] = {"Locked",    "Available",      "InProgress", "AbleToComplete",
                                                        "Completed", "RewardsGranted", "Expired"};
    return stateStrings[size_t(state)];
}

// The first validator registered under a name stays; later ones with that name are ignored.
void QuestStateChangeRules::RegisterRequirement(const std::string &name, Ref<ContextualAssetValidator> newReq) {
    questStateChangeRequirements.try_emplace(name, std::move(newReq));
}

// All listed conditions must hold, and the first that fails ends the search. A null quest fails,
// while a quest without conditions for the state passes. A name without a validator is logged and
// otherwise skipped.
bool QuestStateChangeRules::StateRequirementsMet(QuestModelState state, const Dictionary &quest) {
    if (!quest)
        return false;
    const Dictionary requirements = DictionaryAt(DictionaryAt(quest, STATE_CHANGE_RULES), QuestStateToString(state));
    if (!requirements)
        return true;
    for (const auto &[name, judged] : requirements) {
        // One context serves all conditions, so it must carry this condition's data before its
        // validator is asked.
        context.SetObject(judged);
        const auto found = questStateChangeRequirements.find(name);
        if (found != questStateChangeRequirements.end() && found->second) {
            if (!found->second->IsDataValid(&context))
                return false;
        } else {
            Services::GetLogger<QuestStateChangeRules>().Warn(
                "The quest's specified requirement could not be found.  Name: {0}", name);
        }
    }
    return true;
}

// The mere presence of the key counts, whatever its value. Such quests are neither begun nor
// claimed by the controller.
static bool IsStandardized(const Dictionary &quest) { return quest.Has(StandardizedEventsConstants::STANDARDIZED); }

// StateRequirementsMet must stand first: it rejects a null quest before IsStandardized looks into
// it.
bool QuestStateChangeRules::CanActivate(const std::string &, const Dictionary &quest) {
    return StateRequirementsMet(QuestModelState::InProgress, quest) && !IsStandardized(quest);
}
bool QuestStateChangeRules::CanComplete(const std::string &, const Dictionary &quest) {
    return StateRequirementsMet(QuestModelState::Completed, quest) && !IsStandardized(quest);
}
bool QuestStateChangeRules::CanReset(const std::string &, const Dictionary &quest) {
    return Lenient<bool>(quest, RESETTABLE).value_or(false);
}

void QuestStateChangeRules::Describe(TypeDescription<QuestStateChangeRules>) {}
DESCRIBED_TYPE(QuestStateChangeRules, "Norvex.QuestStateChangeRules")

// --- The controller ---

static gs::quest::QuestManager &Quests() { return Services::Client()->QuestManager(); }

static QuestModelState StateNow(const std::string &key) {
    return QuestModelState(Lenient<int32_t>(Quests().GetQuestState(key), gs::quest::QuestConstants::State).value_or(0));
}

// Returns copies of the quests' keys, since the records may change while the quests are handled.
static std::vector<std::string> QuestsIn(QuestModelState state) {
    std::vector<std::string> keys;
    if (const Dictionary quests = Quests().GetQuestStates(int32_t(state)))
        for (const auto &[key, record] : quests)
            keys.emplace_back(key);
    return keys;
}

template <typename Event, typename... Further>
static void Announce(const Dictionary &quest, const std::string &key, const Further &...further) {
    // The state is read at the time of sending, so an event after a step carries the state that
    // the step has led to.
    Services::Event()->Dispatch(Event(quest, key, StateNow(key), further...));
}

// Waits for the next frame, so that no handler is given a controller whose constructor is still
// running.
QuestStateController::QuestStateController(const QuestStateControllerConfig &config) : enabled(config.Enabled) {
    Services::Async()->OnNextFrame(Delegate(this, &QuestStateController::Initialized));
}

void QuestStateController::Initialized() {
    Services::Blockade()->WhenNotBlocked(
        BlockadeType::AppInitialized,
        {this, [this] {
             QuestStateControllerInitialized initialized;
             initialized.QuestStateController = this;
             // QuestModelManager answers this event by creating its models and calling Check,
             // which makes the first check.
             Services::Event()->Dispatch(initialized);
             // Once the servers' time is known, Check runs after all other handlers of this signal.
             ServersTime::BecameKnown().Add(
                 {this,
                  [this](TimeSpan) { Services::Async()->AtEndOfFrame(Delegate(this, &QuestStateController::Check)); }});
             Services::Event()->AddEventHandler<QuestActivate>(this, &QuestStateController::OnQuestActivate);
             Services::Event()->AddEventHandler<QuestComplete>(this, &QuestStateController::OnQuestComplete);
         }});
}

// Logs an exception and lets the caller go on. The callers here ignore the result and read
// variables that the step sets, so these must hold the value for failure beforehand.
bool QuestStateController::Try(const std::function<void()> &step) {
    try {
        step();
        return true;
    } catch (...) {
        CaughtExceptionLogger::Error<QuestStateController>();
        return false;
    }
}

void QuestStateController::Check() {
    if (!enabled)
        return;
    // A quest is begun at most once in a check. Otherwise one that is reset and available again in
    // each round could keep the loop running forever.
    alreadyActivated.clear();
    do {
        // Cleared before the passes, since they set it. If the first round begins a quest and the
        // second changes nothing, the loop ends after two rounds.
        recheck = false;
        Try([] { Quests().RunChecks(); });
        RunActivationChecks();
        RunCompletionChecks();
        RunResetChecks();
    } while (recheck);
    RunLockedChecks();
    Services::Event()->Dispatch<QuestStateControllerCheckComplete>();
}

void QuestStateController::RunActivationChecks() {
    for (const std::string &key : QuestsIn(QuestModelState::Available))
        Activate(key);
}

// The set of begun quests is cleared only by the next check, so a request by event for a quest
// begun since the last one is dropped, too.
void QuestStateController::Activate(const std::string &key) {
    if (alreadyActivated.contains(key))
        return;
    const Dictionary quest = Quests().GetQuestConfig(key);
    bool mayBegin = false, hasBegun = false;
    // If judging the conditions throws, the quest isn't begun.
    Try([&] { mayBegin = ServiceRef<QuestStateChangeRules>()->CanActivate(key, quest); });
    if (!mayBegin)
        return;
    Try([&] {
        // Both calls share a step: an exception that leaves the announcement also skips the
        // request to the backend.
        Announce<QuestStateBeforeActivated>(quest, key);
        hasBegun = Quests().ActivateQuest(key);
    });
    if (!hasBegun)
        return;
    // This matters only within a check. After a request by event it has no effect, because each
    // round clears the flag first.
    recheck = true;
    alreadyActivated.insert(key);
    Announce<QuestStateActivated>(quest, key);
}

void QuestStateController::RunCompletionChecks() {
    for (const std::string &key : QuestsIn(QuestModelState::Completed))
        GrantRewards(key);
}

void QuestStateController::GrantRewards(const std::string &key) {
    const Dictionary quest = Quests().GetQuestConfig(key);
    bool mayComplete = false;
    Try([&] { mayComplete = ServiceRef<QuestStateChangeRules>()->CanComplete(key, quest); });
    if (!mayComplete)
        return;
    Dictionary claimed = nullptr;
    Try([&] {
        claimed = Quests().GetReward(key);
        // Set only if the claim didn't throw. Otherwise a claim that fails each time would repeat
        // the rounds without end.
        recheck = true;
    });
    Dictionary reward = nullptr;
    if (claimed) {
        // The backend's answer is keyed by name, but the event carries a list, so the names are
        // dropped: {"a": X, "b": Y} becomes {"rewards": [X, Y]}.
        const List entries;
        for (const auto &[name, entry] : claimed)
            entries.Add(entry);
        reward = {{"rewards", entries}};
    }
    // After a failed claim the reward is null, and QuestModelManager then grants nothing.
    Announce<QuestStateCompleted>(quest, key, reward);
}

// Each quest has a step of its own, so that an exception for one doesn't keep the others from
// being reset.
void QuestStateController::RunResetChecks() {
    for (const QuestModelState state : {QuestModelState::RewardsGranted, QuestModelState::Expired})
        for (const std::string &key : QuestsIn(state))
            Try([&] { TryReset(key, state); });
}

void QuestStateController::TryReset(const std::string &key, QuestModelState state) {
    const Dictionary quest = Quests().GetQuestConfig(key);
    // Negated, the remaining time tells how long ago the quest expired: -50 becomes 50. With 50
    // left it is -50, and a quest whose rewards are granted isn't over yet. The -1 of a quest that
    // doesn't expire becomes 1, so that quest is over once its rewards are granted.
    const int64_t sinceExpiration = -Quests().GetTimeToExpiration(key);
    const bool isOver = state == QuestModelState::Expired || sinceExpiration > 0;
    // Without any time from the servers, the device can't judge whether a recurring quest is over.
    const bool isDated = bool(DictionaryAt(quest, gs::quest::QuestConstants::Recurrence));
    if (!isOver || !QuestStateChangeRules::CanReset(key, quest) || (isDated && !LastHeardTime::Get()))
        return;
    // With a delay of 100, a quest that expired 60 ago has to wait, and one that expired 100 ago
    // is reset. Without a readable delay there is no wait.
    if (const auto delay = Lenient<int64_t>(quest, QuestStateChangeRules::RESETTABLE_AFTER);
        delay && sinceExpiration < *delay)
        return;
    Quests().ResetQuest(key);
    recheck = true;
    Announce<QuestStateReset>(quest, key);
}

void QuestStateController::RunLockedChecks() {
    for (const std::string &key : QuestsIn(QuestModelState::Locked))
        Announce<QuestStateLocked>(Quests().GetQuestConfig(key), key);
}

// The quest's state isn't tested here: the result of ActivateQuest decides whether it has begun.
void QuestStateController::OnQuestActivate(QuestActivate &event) {
    if (!event.eventId.empty())
        Activate(event.eventId);
}

void QuestStateController::OnQuestComplete(QuestComplete &event) {
    // The state must be tested here, because GrantRewards claims without looking at it.
    if (!event.eventId.empty() && StateNow(event.eventId) == QuestModelState::Completed)
        GrantRewards(event.eventId);
}

void QuestStateController::Describe(TypeDescription<QuestStateController> type) {
    type.Constructor<const QuestStateControllerConfig &>().Mark(
        ServiceConfigurationAttribute::Of<QuestStateControllerConfig>());
}
DESCRIBED_TYPE(QuestStateController, "Norvex.QuestStateController")

void QuestStateControllerInstaller::BindDependencies() { Services().Bind<QuestStateChangeRules>(); }
void QuestStateControllerInstaller::SetConfigurationObject() {
    // Switched off, the controller makes no checks, but it still answers events that ask for a
    // single quest.
    Services().GetServiceConfigurationObject<QuestStateController, QuestStateControllerConfig>()->Enabled = enabled;
}
void QuestStateControllerInstaller::Describe(TypeDescription<QuestStateControllerInstaller> type) {
    type.Base<AbstractServiceInstaller<QuestStateController>>().Fields<&QuestStateControllerInstaller::enabled>();
}
DESCRIBED_TYPE(QuestStateControllerInstaller, "Norvex.QuestStateControllerInstaller")

}
