#pragma once

#include "Game/Player/StateComponent.h"

#include <vector>

namespace Tarrowby {

// What the player did in one session.
class SessionStats final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    // A view onto the dictionary under the key, which is made where it is missing.
    SessionStats(const Dictionary &parent, const std::string &key) : AbstractUntypedDictionaryWrapper(parent, key) {}
    // Makes a record with a dictionary of its own, outside the player's state.
    SessionStats(int32_t wins, int32_t durationInSeconds);
    // A copy outside the state's tree. A plain copy is another view onto the same dictionary.
    SessionStats Detached() const { return {Wins(), DurationInSeconds()}; }

    STORED_KEY(Wins, "Wins", int32_t, 0, WriteBack);
    STORED_KEY(DurationInSeconds, "DurationInSeconds", int32_t, 0, WriteBack);

    void Clear() const { SetStats({0, 0}); }
    void SetStats(const SessionStats &other) const;
    void AddStats(const SessionStats &other) const { AddStats(other.Wins(), other.DurationInSeconds()); }
    void AddStats(int32_t wins, int32_t seconds) const;
    std::string ToString() const;
};

// The latest sessions, in a circular buffer. "sessionDataTracker" sets its size; with 0 nothing is recorded. Each start
// of the game begins a session. Its wins and playing time are updated at each won level.
class SessionData final : public StateComponent {
public:
    SessionData();
    // Replaces an active session with the newest one in `state`, or with a new one if `state` has none.
    void UpdateStateDictionary(const Dictionary &state) override;

    static int32_t NoOfSessionsToTrack();

    // The new session replaces the oldest one, and is active until the next one starts.
    void StartNewSession();
    // Adds a finished session just before the active one.
    void AddNewSession(const SessionStats &stats);
    // Both add to the active session, if there is one.
    void UpdateActiveSession(int32_t wins, int32_t seconds) const;
    void UpdateActiveSession(const SessionStats &delta) const;

    // The sessions from the newest to the oldest, up to the first empty slot. With returnCloned they are copies outside
    // the state's tree.
    std::vector<SessionStats> GetSessions(bool includeCurrent, bool returnCloned) const;
    // Removes the oldest session, unless it is the only one. Its slot stays empty.
    void RemoveLastSession() const;
    void RemoveAllSessions();

private:
    // The slot of the newest session, and the number of filled slots.
    STORED_KEY(SessionIndex, "sessionIndex", int32_t, -1, WriteBack);
    STORED_KEY(SessionCount, "sessionCount", int32_t, 0, WriteBack);
    // Returns the key of a slot: 0 is the newest session's, -1 that of the session before it, and 1 the one to be
    // filled next.
    std::string SlotKey(int32_t offset) const;
    void OnLevelPreWin();
    // Announces the new session. This waits for the map, as only then everything that uses past sessions can hear it.
    void OnMapReady();

    std::optional<SessionStats> currentSessionStats;
    // Up to when the time played has been added to the session, in seconds since the start of the program.
    float countedUntil;
    bool isAnnounced = false;
};

}
