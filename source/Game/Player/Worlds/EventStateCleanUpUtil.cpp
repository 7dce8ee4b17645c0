/*
 * Deletes stale entries from the "quests" and "pvp" dictionaries of the player's state. Execute
 * checks its conditions, sets a process-wide flag and then starts both passes. Quests are judged
 * at once against the definitions in the client's configuration, while competitions wait for the
 * backend's answer and are judged in its callback. Both passes give DeleteEventEntries a
 * predicate, and it removes, logs and saves.
 */
#include "Game/Player/Worlds/EventStateCleanUpUtil.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/pvp/PVPEventManager.h"
#include "GameServices/servertime/ServerTime.h"

namespace Tarrowby {

using namespace Norvex;

static constinit ProcessWide<bool> hasCleanedEventState;

template <typename Predicate>
static void DeleteEventEntries(std::string_view stateKey, Predicate isStale) {
    // A state without this dictionary has nothing to clean, so the function ends before the
    // predicate is called.
    const Dictionary entries = DictionaryAt(Services::Client()->State(), stateKey);
    if (!entries)
        return;
    const List deleted;
    for (const std::string &id : StoredKeysOf(entries)) {
        // An id is noted only if Remove also reports success, so the log names just the entries
        // that are really gone.
        if (isStale(id, DictionaryAt(entries, id)) && entries.Remove(id))
            deleted.Add(id);
    }
    // Without a deletion there is neither a warning nor a save.
    if (deleted.IsEmpty())
        return;
    if (ILogProvider *log = Services::GetLogger<EventStateCleanUpUtil>().Warn())
        log->Log(Format("EventStateCleanUpUtil deleted {0}: {1}", stateKey, Json::Stringify(deleted)));
    EventStateCleanUpUtil::Save();
}

bool EventStateCleanUpUtil::Enabled() {
    return Services::Config()->Get<WendalSmallFeatureConfig>()->cleanUpOldEventState;
}

bool EventStateCleanUpUtil::IsOnline() {
    const ServiceRef<IConnectionService> connection;
    return Services::Client()->ServerTime().IsClockValid() && connection && connection->Connected();
}

bool EventStateCleanUpUtil::AlreadyRun() { return hasCleanedEventState.Get(); }

void EventStateCleanUpUtil::Execute() {
    // The flag is exchanged last, so a call while disabled or offline leaves it false and a later
    // call can try again. It is set before the passes start, so a failed request isn't repeated in
    // this run.
    if (!Enabled() || !IsOnline() || std::exchange(hasCleanedEventState.Get(), true))
        return;
    CleanQuests();
    CleanPVP();
}

void EventStateCleanUpUtil::CleanQuests() {
    // Without any definitions every quest would look undefined, so the pass stops here instead of
    // deleting.
    const Dictionary definitions = DictionaryAt(DictionaryAt(Services::Client()->Config(), "__gs"), "quests");
    if (!definitions)
        return;
    DeleteEventEntries("quests", [&](const std::string &id, const Dictionary &quest) {
        // A missing state reads as Locked and so counts as idle. The end time and the definitions
        // then decide alone.
        const auto state = ReadStored(quest, "state", QuestModelState::Locked, IfMissing::LeaveMissing);
        const bool isIdle = state == QuestModelState::RewardsGranted || state == QuestModelState::Expired ||
                            state == QuestModelState::Locked;
        // A quest without a record would start again and pay again. So the record stays while the quest is defined, and
        // for a week after its end, as the definition may only be missing through a slip.
        const auto end = ReadStored<int64_t>(DictionaryAt(quest, "vars"), "expiresAt", 0, IfMissing::LeaveMissing);
        // `expiresAt` is in milliseconds and the clock in seconds, so the week is subtracted
        // before the factor. At 1700000000 the limit is 1699395200000. A missing end reads as 0
        // and keeps the quest.
        const bool isLongOver = end > 0 && end < (DateTimeUtil::GetUnixTime() - 604800) * 1000;
        return isIdle && isLongOver && !definitions.Has(id);
    });
}

void EventStateCleanUpUtil::CleanPVP() {
    // The error callback does nothing, so all competitions stay when the request fails.
    Services::Client()->Pvp().getEvents([](const Dictionary &answer) { CleanPVP(answer); },
                                        [](const gs::APIError &) {});
}

void EventStateCleanUpUtil::CleanPVP(const Dictionary &answer) {
    const Dictionary running = DictionaryAt(answer, "events");
    DeleteEventEntries("pvp", [&](const std::string &id, const Dictionary &event) {
        const auto start = ReadStored<int64_t>(event, "activateTime", 0, IfMissing::LeaveMissing);
        // `activateTime` is in seconds, so no factor is needed here. A missing start reads as 0
        // and keeps the entry.
        return !(running && running.Has(id)) && start > 0 && start < DateTimeUtil::GetUnixTime() - 4 * 604800;
    });
}

void EventStateCleanUpUtil::Save() { ServiceRef<User>()->ApplyChanges(); }

}
