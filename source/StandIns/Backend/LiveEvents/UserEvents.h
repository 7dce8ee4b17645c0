#pragma once

#include "StandIns/Backend/LiveEvents/Calendar.h"

namespace StandIns {

// The live-event service: each player's copy of the calendar's user events. Its requests carry no token. The path names
// the player, and with a key they must be signed.
//
// What is played offline is the device's: of an "Offline" event it keeps what it is sent. In "Solo" and "Pvp" events
// states only advance, and awards and claims stay; it pays and ends those itself.
class UserEvents : public Service {
public:
    explicit UserEvents(Frame &frame);

    // In Base64. Empty for requests without a signature, which is how it starts.
    void SetKey(std::string_view key);
    // As in an answer, newest last. They are not made here.
    List Of(std::string_view player);

private:
    struct Held {
        const Calendar::Entry *entry;
        // Of the occurrence, which stays known by it when the calendar changes.
        int64_t start;
        std::string player;
        Dictionary definition;
        Dictionary event;
        // The others of a group by their ids, or none. "scores" of theirs stay where a tool has set them.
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
    // The one that the request names; else it is refused with 404.
    Held Find(const Request &request);
    Held FindGroup(const Request &request);
    // None where its entry no longer runs, or is wrong.
    std::optional<Held> HeldFrom(const Dictionary &row);
    Held HeldFrom(const Dictionary &row, const Calendar::Entry &entry);
    void LayOverData(const Held &held, const Dictionary &settings);
    void Report(const Held &held, const Kelvane::CommonSdk::SettingSlip &slip);
    void Save(const Held &held);

    void MakeMissing(const std::string &player);
    void Make(const std::string &player, const Dictionary &state, const Calendar::Entry &entry, int64_t start);
    static Dictionary DefinitionOf(const Calendar::Entry &entry, int64_t start);
    // What the live configuration says of it now; none where it doesn't.
    Dictionary LiveSettingsOf(const Held &held);
    bool IsStillKnown(const Held &held);
    // What time alone brings about.
    void Advance(Held &held);
    void AwardProgress(const Held &held);
    // A device that was without a connection still has wins to tell. So the place in a group is settled only when it
    // has sent the event after its end, and that is answered with it.
    static bool AwaitsPlace(const Held &held) { return held.rivals && !held.event.Has("finalPosition"); }
    // Until he has the prize for it, wins from another device of his can better it.
    static bool IsPlaceOpen(const Held &held);
    void AwardFinalPosition(const Held &held);
    // A device tells what it has last had confirmed. Where another one has changed the event since, nothing is taken,
    // and it hears what there is now: it adds to that what was won on it.
    void RefuseOutdated(const Held &held, const Request &request);
    void TakeFromDevice(const Held &held, const Dictionary &sent);
    void TakeFromPlayer(Held &held, const Dictionary &sent);

    Dictionary GroupOf(const Held &held);
    int32_t PositionIn(const Held &held);
    Dictionary Write(const Held &held, bool withDefinition);

    // What is left out of the live configuration.
    std::set<std::string> reported;
};

}
