#pragma once

#include "StandIns/Backend/LiveEvents/Calendar.h"

namespace StandIns {

// The live-event service: each player's copy of the calendar's user events. Requests need no token, only a signature
// while a key is set (see SetKey).
//
// "Offline" events are kept as the device sends them. "Solo" and "Pvp" events are ended by the service when their time
// is over, and it awards their prizes; a device can't undo this. Only the prizes for progress in "Pvp" events are
// awarded by the device.
class UserEvents : public Service {
public:
    explicit UserEvents(Frame &frame);

    // The key in Base64 that requests are signed with. If it is empty, as at the start, requests need no signature.
    void SetKey(std::string_view key);
    // The player's events in the form of an answer, newest last. Makes no new ones.
    List Of(std::string_view player);

private:
    struct Held {
        const Calendar::Entry *entry;
        // The occurrence's start, which identifies it even after the calendar has changed.
        int64_t start;
        std::string player;
        Dictionary definition;
        Dictionary event;
        // The other players of a group by their ids, or null. Their scores are made up, unless a tool has set their
        // "scores".
        Dictionary rivals;

        std::string_view Category() const { return definition["eventCategory"].AsText(); }
    };

    Answer Fetch(const Request &request);
    Answer FetchOfPlayers(const Request &request);
    Answer Read(const Request &request);
    Answer Patch(const Request &request);
    Answer Delete(const Request &request);
    Answer Put(const Request &request);
    Answer PatchGroupMember(const Request &request);
    Answer AddGroupMember(const Request &request);

    void CheckSignature(const Request &request);
    // The event that the request names; an unknown one is refused with 404.
    Held Find(const Request &request);
    Held FindGroup(const Request &request);
    // Returns nullopt if the event's calendar entry no longer runs, or is faulty.
    std::optional<Held> HeldFrom(const Dictionary &row);
    Held HeldFrom(const Dictionary &row, const Calendar::Entry &entry);
    void LayOverData(const Held &held, const Dictionary &settings);
    void Report(const Held &held, const Kelvane::CommonSdk::SettingSlip &slip);
    void Save(const Held &held);

    void MakeMissing(const std::string &player);
    void Make(const std::string &player, const Dictionary &state, const Calendar::Entry &entry, int64_t start);
    static Dictionary DefinitionOf(const Calendar::Entry &entry, int64_t start);
    // Returns the event's settings in the live configuration as it is now, or null.
    Dictionary LiveSettingsOf(const Held &held);
    bool IsStillKnown(const Held &held);
    // Changes the event's state when its start or its end has come.
    void Advance(Held &held);
    void AwardProgress(const Held &held);
    // Whether the player has a group, but no final place in it yet. The place comes with the answer to his device's
    // first update after the event's end, since that update may still report wins from a time offline.
    static bool AwaitsPlace(const Held &held) { return held.rivals && !held.event.Has("finalPosition"); }
    // Whether the player's place can still get better: until he has the prize for it, wins from another of his devices
    // count.
    static bool IsPlaceOpen(const Held &held);
    void AwardFinalPosition(const Held &held);
    // Refuses a device's change if another device has changed the event meanwhile. The answer has the event as it is
    // now, to which the device adds its own wins.
    void RefuseOutdated(const Held &held, const Request &request);
    void TakeFromDevice(const Held &held, const Dictionary &sent);
    void TakeFromPlayer(Held &held, const Dictionary &sent);

    Dictionary GroupOf(const Held &held);
    int32_t PositionIn(const Held &held);
    Dictionary Write(const Held &held, bool withDefinition);

    // The slips of the live configuration that have been reported, so that none is reported twice.
    std::set<std::string> reported;
};

}
