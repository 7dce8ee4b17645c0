/*
 * Runs a popup sequence as a small state machine driven by updates and popup events. Execute sorts
 * the candidates into a queue; while nothing is displayed, OnUpdate takes candidates from it until
 * one passes Decide and the popup service accepts it. The displayed event then does the counting,
 * and the closed or skipped event clears `displaying`, so that a later update moves on. Once no
 * candidate is left, Finish stores the record for the debug menu and calls the callback.
 * `currentConfig` ties the events to the popup that the run is waiting for.
 */
#include "Game/UI/Sequences/PopupSequencer.h"

#include "Game/Player/SessionDataStorage.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <map>
#include <ranges>

namespace Tarrowby {

using namespace Norvex;

SequencedPopup *PopupSequence::Find(std::string_view name) const {
    const auto found = std::ranges::find(Popups, name, &Candidate::name);
    return found == Popups.end() ? nullptr : found->popup;
}

// --- Running ---

void PopupSequencer::Execute(std::optional<PopupSequence> newSequence, Action whenComplete,
                             SequenceContext newContext) {
    // Removes the handlers and the update receiver of an earlier run, which would otherwise be
    // registered twice, and drops its callback.
    Stop();
    context = std::move(newContext);
    if (!newSequence)
        return whenComplete();
    sequence = std::move(*newSequence);
    onComplete = std::move(whenComplete);
    popupsShown = sequence.ShownBefore;
    tracked.clear();
    CreateQueue();
    handlers.Add<PopupDisplayedEvent>(this, &PopupSequencer::OnPopupDisplayed);
    handlers.Add<PopupClosedEvent>(this, &PopupSequencer::OnPopupClosed);
    handlers.Add<PopupSkippedEvent>(this, &PopupSequencer::OnPopupSkipped);
    Services::Async()->AddUpdateReceiver(*this);
    // Tries the first popup without waiting for an update. This comes last because the handlers
    // must already be listening, and because a sequence with nothing to show finishes here,
    // calling the callback before Execute returns.
    OnUpdate();
}

void PopupSequencer::CreateQueue() {
    // Asks each candidate for its priority only once, since some search all events to find it.
    std::multimap<int32_t, PopupSequence::Candidate> byPriority;
    // The lowest number comes first, and equal priorities keep their order in the sequence: A, B
    // and C with priorities 5, 1 and 5 are queued as B, A, C.
    for (const PopupSequence::Candidate &candidate : sequence.Popups)
        byPriority.emplace(candidate.popup->Priority(), candidate);
    const auto popups = std::views::values(byPriority);
    // Replaces whatever is still queued, so AskAllAgain doesn't leave a candidate in the queue
    // twice.
    queue.assign(popups.begin(), popups.end());
    if (ILogProvider *log = Services::GetLogger<PopupSequencer>().Info()) {
        std::vector<std::string> entries;
        for (const auto &[name, popup] : queue)
            entries.push_back(Format("({0}:{1})", name, popup->Priority()));
        log->Log(Format("[{0}] CreateQueue List sort order: [{1}]", Id, Join(", ", entries)));
    }
}

void PopupSequencer::OnUpdate() {
    if (!displaying && !EnqueueNextPopup())
        Finish();
}

void PopupSequencer::Finish() {
    if (const ServiceRef<ISessionDataStorage> storage; storage && !Id.empty()) {
        const Value *stored = storage->Values().Find(TRACKED_POPUPS);
        const auto earlier = stored ? stored->Unbox<TrackedPopupsPerSequence>() : nullptr;
        // Works on a copy of the stored map and replaces only this sequence's entry, which keeps
        // the records of other sequences.
        TrackedPopupsPerSequence all = earlier ? *earlier : TrackedPopupsPerSequence();
        all[Id] = tracked;
        storage->Set(TRACKED_POPUPS, Value::Box(std::move(all)));
    }
    // Stop clears onComplete, hence the copy. The callback is called last, so it can start a new
    // run on this sequencer without that run being stopped here.
    const Action whenComplete = onComplete;
    Stop();
    whenComplete();
}

// Leaves popupsShown alone, so Shown() still answers after the run. A forced popup also stays, so
// one that is set before Execute opens the new run.
void PopupSequencer::Stop() {
    displaying = false;
    currentConfig = nullptr;
    onComplete = {};
    queue.clear();
    handlers.Remove();
    Services::Async()->RemoveUpdateReceiver(*this);
}

// --- Choosing the next popup ---

bool PopupSequencer::WouldShow(PopupSequence sequence) {
    // The trial has no handlers, updates or context, and displays nothing. It stops at the first
    // candidate that yields a configuration.
    PopupSequencer trial;
    trial.sequence = std::move(sequence);
    trial.CreateQueue();
    return trial.GetNextValidPopup() != nullptr;
}

// Returns false if no popup is left.
bool PopupSequencer::EnqueueNextPopup() {
    while (const Config config = GetNextValidPopup()) {
        config->AnalyticsSource = "sequencer_" + Id;
        // Set before the call, since the popup may close or be skipped during the call.
        currentConfig = config;
        isUnseen = displaying = true;
        // If the service refuses but currentConfig has changed, the popup already ended during the
        // call and GoOnAfter has set the state, so the run continues with a later update. If it is
        // unchanged, the popup was merely refused, and the loop tries the next candidate at once.
        if (Services::Popup()->DisplayImmediate(config) || currentConfig != config)
            return true;
        currentConfig = nullptr;
        displaying = false;
    }
    return false;
}

PopupSequencer::Config PopupSequencer::GetNextValidPopup() {
    if (forcedNextPopup) {
        // With no candidate, OnPopupDisplayed counts the forced popup but starts no cooldowns and
        // repeats nothing.
        current = {};
        return std::exchange(forcedNextPopup, nullptr);
    }
    const SessionAndRound now = SessionAndRound::Now();
    if (const ServiceRef<ISessionDataStorage> storage; storage) {
        storage->Set(TRACKED_SESSION, now.session);
        storage->Set(TRACKED_ROUND, now.round);
    }
    while (!queue.empty()) {
        current = queue.front();
        // Removed before it is asked, so a candidate that throws is logged and passed over instead
        // of being asked forever.
        queue.pop_front();
        try {
            if (const Config config = Decide(current, now))
                return config;
        } catch (...) {
            CaughtExceptionLogger::Error<PopupSequencer>();
        }
    }
    return nullptr;
}

// Blocked candidates aren't asked whether they are valid, since many change their state when they are asked.
PopupSequencer::Config PopupSequencer::Decide(const PopupSequence::Candidate &candidate, SessionAndRound now) {
    SequencedPopup &popup = *candidate.popup;
    if (!popup.enabled || (sequence.ShownOnce && std::ranges::count(*sequence.ShownOnce, candidate.name) > 0))
        return nullptr;
    // The rules of several events at once would be too many popups in a row.
    constexpr int32_t mostWithRules = 3;
    // With a limit of 1 and 3 popups shown, a popup that ignores the limit still passes, unless it
    // explains points: 3 < 3 is false, so it is blocked. With 2 shown, both kinds pass.
    const bool mayExceed = popup.ignoresLimit && (!popup.explainsPoints || popupsShown < mostWithRules);
    const bool isAtLimit = sequence.LimitPerExecution && popupsShown >= sequence.LimitCount && !mayExceed;
    const bool isBlocked = isAtLimit || !popup.IsInWindow(now.session, now.round);
    if (!isBlocked && (!popup.HasRested(context.get()) || !popup.IsDataValid(context.get())))
        return nullptr;
    const Config config = isBlocked ? nullptr : popup.CreatePopupConfig(context);
    // Recorded when the popup is chosen, before the service is asked to display it. Candidates
    // that returned null above, or whose configuration throws, leave no entry.
    tracked.push_back({candidate.name, isBlocked, popup.Priority(), popup.minSession, popup.maxSession, popup.minRound,
                       popup.maxRound, popup.ignoresLimit, popup.ignoredByLimit});
    return config;
}

// --- Popup events ---

void PopupSequencer::OnPopupDisplayed(PopupDisplayedEvent &event) {
    // The flag is cleared only by the awaited popup's own event, so a second displayed event for
    // it doesn't count twice.
    if (!currentConfig || event.PopupConfig != currentConfig || !std::exchange(isUnseen, false))
        return;
    const SequencedPopup *popup = current.popup;
    if (!popup || !popup->ignoredByLimit)
        ++popupsShown;
    if (!popup)
        return;
    popup->BeginCooldowns();
    // Goes to the front, so it is asked again before the rest of the queue, after its cooldowns
    // have begun. It isn't added to ShownOnce, since Decide would then refuse the repetition.
    if (popup->repeatable)
        queue.push_front(current);
    else if (sequence.ShownOnce && !popup->ignoresLimit)
        sequence.ShownOnce->push_back(current.name);
}

void PopupSequencer::OnPopupClosed(PopupClosedEvent &event) { GoOnAfter(event.PopupConfig); }
void PopupSequencer::OnPopupSkipped(PopupSkippedEvent &event) { GoOnAfter(event.PopupConfig); }

void PopupSequencer::GoOnAfter(const Config &ended) {
    // While a popup is awaited, only its own end matters. Afterwards the end of any popup gets
    // through, which a deferring run needs: if an outside popup is still open, `displaying` stays
    // true until that popup's own end leads to a new check.
    if (currentConfig && ended != currentConfig)
        return;
    currentConfig = nullptr;
    displaying = DeferToExternalPopups && Services::Popup()->Showing();
}

}
