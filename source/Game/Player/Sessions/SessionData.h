#pragma once

#include "Game/Player/StateComponent.h"

#include <vector>

namespace Tarrowby {

// What the player did in one session.
class SessionStats final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    // A view onto the dictionary under the key, which is made where it is missing.
    SessionStats(const Dictionary &parent, const std::string &key) : AbstractUntypedDictionaryWrapper(parent, key) {}
    // One that lies in no tree.
    SessionStats(int32_t wins, int32_t durationInSeconds);
    // The same, with these values. A plain copy is another view onto the same dictionary.
    SessionStats Detached() const { return {Wins(), DurationInSeconds()}; }

    STORED_KEY(Wins, "Wins", int32_t, 0, WriteBack);
    STORED_KEY(DurationInSeconds, "DurationInSeconds", int32_t, 0, WriteBack);

    void Clear() const { SetStats({0, 0}); }
    void SetStats(const SessionStats &other) const;
    void AddStats(const SessionStats &other) const { AddStats(other.Wins(), other.DurationInSeconds()); }
    void AddStats(int32_t wins, int32_t seconds) const;
    std::string ToString() const;
};

// The latest sessions, in a ring with as many slots as "sessionDataTracker" says. Without any, nothing is recorded.
// Each start of the game is a new one, and each won level adds itself and the time played until then.
class SessionData final : public StateComponent {
public:
    SessionData();
    // The active session goes on in the newest slot of the new tree, or else in a new one.
    void UpdateStateDictionary(const Dictionary &state) override;

    static int32_t NoOfSessionsToTrack();

    // It takes the place of the oldest, and is the active one until the app ends.
    void StartNewSession();
    // A finished one, just before the active one.
    void AddNewSession(const SessionStats &stats);
    // Both add to the active session, if there is one.
    void UpdateActiveSession(int32_t wins, int32_t seconds) const;
    void UpdateActiveSession(const SessionStats &delta) const;

    // From the newest back, up to the first gap. Clones lie in no tree.
    std::vector<SessionStats> GetSessions(bool includeCurrent, bool returnCloned) const;
    // The oldest, unless it is the only one. That leaves a gap.
    void RemoveLastSession() const;
    void RemoveAllSessions();

private:
    // The slot of the newest, and how many are filled.
    STORED_KEY(SessionIndex, "sessionIndex", int32_t, -1, WriteBack);
    STORED_KEY(SessionCount, "sessionCount", int32_t, 0, WriteBack);
    // The key of the slot so many after the newest.
    std::string SlotKey(int32_t offset) const;
    void OnLevelPreWin();
    // By then all can hear of the new session that go by the former ones.
    void OnMapReady();

    std::optional<SessionStats> currentSessionStats;
    // In seconds since the start of the program.
    float countedUntil;
    bool isAnnounced = false;
};

}
