/*
 * Records wins and playing time per session in numbered slots of the player's state, used as a
 * ring. The constructor and PlayerReturned start a session, and won levels add to it through
 * currentSessionStats, a view onto the newest slot. That view is empty while nothing is recorded,
 * and must be renewed when the state is replaced. Slot keys are computed from SessionIndex, so the
 * index has to be set before a key is asked for.
 */
#include "Game/Player/Sessions/SessionData.h"

#include "Game/Configuration/SessionsConfig.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/Events/WorldEvents.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

SessionStats::SessionStats(int32_t wins, int32_t durationInSeconds) : AbstractUntypedDictionaryWrapper(Dictionary()) {
    SetWins(wins);
    SetDurationInSeconds(durationInSeconds);
}

void SessionStats::SetStats(const SessionStats &other) const {
    SetWins(other.Wins());
    SetDurationInSeconds(other.DurationInSeconds());
}

void SessionStats::AddStats(int32_t wins, int32_t seconds) const {
    SetWins(Wins() + wins);
    SetDurationInSeconds(DurationInSeconds() + seconds);
}

std::string SessionStats::ToString() const {
    return Format("Wins: {0}, Duration in Seconds: {1}", Wins(), DurationInSeconds());
}

SessionData::SessionData() : StateComponent("sessionData"), countedUntil(FrameTime::UnscaledSinceStart()) {
    StartNewSession();
    Norvex::Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &SessionData::OnLevelPreWin);
    Norvex::Services::Event()->AddEventHandler<MapReady>(this, &SessionData::OnMapReady);
    Norvex::Services::Event()->AddEventHandler<PlayerReturned>(Action(this, [this] {
        // Without this, the player's absence would count as playing time at the next win.
        countedUntil = FrameTime::UnscaledSinceStart();
        StartNewSession();
        isAnnounced = false;
    }));
}

void SessionData::OnLevelPreWin() {
    // Only whole seconds are added, and countedUntil advances by just those, so no fraction is
    // lost: from 10.0 to 75.7 adds 65 and leaves 0.7 for the next win.
    const auto seconds = int32_t(FrameTime::UnscaledSinceStart() - countedUntil);
    countedUntil += float(seconds);
    UpdateActiveSession(1, seconds);
}

void SessionData::OnMapReady() {
    if (!std::exchange(isAnnounced, true))
        Norvex::Services::Event()->Dispatch<NewSessionDataEvent>();
}

void SessionData::UpdateStateDictionary(const Dictionary &state) {
    Bind(state);
    // The old view is dropped in any case, as it refers to the former tree. If there was none, no
    // session is started here.
    if (!std::exchange(currentSessionStats, std::nullopt) || NoOfSessionsToTrack() <= 0)
        return;
    if (SessionIndex() < 0)
        StartNewSession();
    else
        currentSessionStats.emplace(dict, SlotKey(0));
}

int32_t SessionData::NoOfSessionsToTrack() {
    const auto config = Norvex::ServiceRef<Norvex::ConfigRootCache>()->TryGet<SessionDataTrackerConfig>();
    return config ? config->numberOfSessionsToTrack : 0;
}

std::string SessionData::SlotKey(int32_t offset) const {
    const int64_t slots = NoOfSessionsToTrack();
    // A negative sum has a negative remainder in C++, hence the second step: index 0 and offset -1
    // with 5 slots give -1, then 4. Callers make sure that there is at least one slot.
    return ToText(((int64_t(SessionIndex()) + offset) % slots + slots) % slots);
}

void SessionData::StartNewSession() {
    const int32_t slots = NoOfSessionsToTrack();
    if (slots <= 0)
        return;
    SetSessionCount(std::clamp(SessionCount(), 0, slots - 1) + 1);
    // With 5 slots, the initial -1 leads to slot 0, and slot 4 wraps round to 0.
    SetSessionIndex((std::clamp(SessionIndex(), -1, slots) + 1) % slots);
    // The slot may still hold the oldest session, whose numbers must not be added to.
    currentSessionStats.emplace(dict, SlotKey(0)).Clear();
}

void SessionData::AddNewSession(const SessionStats &stats) {
    // Both are copies, because the writes below change the slots that the views refer to. The
    // active numbers move on to the next slot: with 2 wins active and 1 finished, the current slot
    // gets 1 and the new one 2.
    const SessionStats finished = stats.Detached();
    const SessionStats moved = currentSessionStats ? currentSessionStats->Detached() : finished;
    if (currentSessionStats)
        currentSessionStats->SetStats(finished);
    StartNewSession();
    UpdateActiveSession(moved);
}

void SessionData::UpdateActiveSession(int32_t wins, int32_t seconds) const {
    if (currentSessionStats)
        currentSessionStats->AddStats(wins, seconds);
}

void SessionData::UpdateActiveSession(const SessionStats &delta) const {
    UpdateActiveSession(delta.Wins(), delta.DurationInSeconds());
}

std::vector<SessionStats> SessionData::GetSessions(bool includeCurrent, bool returnCloned) const {
    std::vector<SessionStats> sessions;
    if (SessionIndex() < 0)
        return sessions;
    for (int32_t age = includeCurrent ? 0 : 1; age < NoOfSessionsToTrack() && age < SessionCount(); ++age) {
        const std::string key = SlotKey(-age);
        // This looks without creating, as the SessionStats constructor would fill the gap with an
        // empty record.
        if (!GetSubDictionary(key, false))
            break;
        const SessionStats session(returnCloned ? Dictionary{{key, dict[key].Clone()}} : dict, key);
        sessions.push_back(session);
    }
    return sessions;
}

void SessionData::RemoveLastSession() const {
    if (SessionIndex() < 0)
        return;
    // Going forward from the newest slot meets the oldest session first: with 5 slots and sessions
    // in 0 to 2, it passes 3 and 4 and removes 0. The offset stays below the number of slots, so
    // the newest is never reached.
    for (int32_t offset = 1; offset < NoOfSessionsToTrack(); ++offset) {
        const std::string key = SlotKey(offset);
        if (!dict.Has(key))
            continue;
        if (dict[key].IsDictionary())
            dict.Remove(key);
        return;
    }
}

void SessionData::RemoveAllSessions() {
    ClearDictionary();
    // The view would otherwise keep counting into a record that is no longer in the state.
    currentSessionStats.reset();
}

}
