#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The calendar of events: an entry for each event, from the seed's calendar/. The README there tells how an entry is
// written.
class Calendar : public Service {
public:
    // Marks a subquest that comes anew on each day of its event.
    static constexpr std::string_view DAILY = "daily";

    enum class Kind { UserEvent, Quest, Competition, Leaderboard };

    struct Occurrence {
        // 1 for the event's first occurrence.
        int64_t number = 1;
        DateTime start;
        DateTime end;
    };

    struct Entry {
        std::string name;
        Kind kind;
        // Players get the event from `level` on, but no longer from `until` on.
        int32_t level;
        std::optional<int32_t> until;
        DateTime start;
        // Without a length the event is never over.
        std::optional<TimeSpan> length;
        std::optional<TimeSpan> repetition;
        // How long an occurrence is known before it starts and after its end.
        TimeSpan ahead, after;
        // False for an entry that is marked as a sample, unless Choose() has named it.
        bool runs;
        // Whether each occurrence is a quest of its own, with a number in its id.
        bool isNumbered;
        Dictionary tree;

        // Returns a copy of the event's definition, which `tree` holds under the name of the entry's kind, such as
        // "quest".
        Dictionary Definition() const;
        // The groups that the event belongs to, such as a place on the map. Two events of the same group never run at
        // once.
        std::vector<std::string> Groups() const;
        Occurrence At(int64_t number) const;
        // The occurrences that overlap this span of time, both ends included.
        std::vector<Occurrence> Between(DateTime from, DateTime to) const;
        // The occurrence that runs at that time, else the next one, else the last.
        Occurrence CurrentAt(DateTime now) const;
        // The occurrences that run at that time, start within `ahead`, or have ended within `after`.
        std::vector<Occurrence> KnownAt(DateTime now) const { return Between(now - after, now + ahead); }
        // Such as "race-2", for clients that know each occurrence by an id of its own.
        std::string IdOf(const Occurrence &occurrence) const;
        // An entry for that occurrence alone, named by its id. In its tree, "{id}" is replaced by the id, "{n}" by the
        // occurrence's number and "{next}" by the number after it.
        Entry Single(const Occurrence &occurrence) const;
        // A copy of the part, filled in for the occurrence with this start: "{drawn}" becomes a random number, the same
        // for all players, and "{start+1.12:00}" the time 36 hours after the start, in Unix seconds.
        Value FilledIn(const Value &part, DateTime occurrenceStart) const;
        // Whether a player of this level may get an event that begins now. Players who have begun an event keep it at
        // any level.
        bool IsFor(int32_t playersLevel) const { return playersLevel >= level && (!until || playersLevel < *until); }
    };

    // How long an occurrence is known after its end, unless its entry says otherwise.
    static TimeSpan UsuallyAfter() { return TimeSpan::FromDays(3); }

    explicit Calendar(Frame &frame);

    // The entries that run.
    std::vector<const Entry *> Entries(Kind kind);
    const Entry *Find(Kind kind, std::string_view name);
    // Finds an entry by the id of one of its occurrences.
    const Entry *Find(Kind kind, std::string_view id, Occurrence &occurrence);

    // All entries, whether they run or not.
    std::vector<Entry> AllEntries() const { return entries; }
    // Runs the action. If it throws, undoes its changes, reports the entry as wrong and returns false.
    bool Try(const Entry &entry, const std::function<void()> &action);
    // Lets only these entries run, for tours and tests. They begin at once, with no upper limit to the player's level.
    // Nullopt restores the usual calendar. The choice outlasts Backend::Wipe.
    void Choose(const std::optional<std::vector<std::string>> &names);

private:
    static constexpr std::string_view CHOICE_KEY = "chosenEvents";

    Entry EntryFrom(const std::string &name, const Value &file);
    void LeaveOutCopies();
    // Removes unreadable settings from the entry's definition at this path.
    void LeaveOutUnreadable(const Entry &entry, std::vector<std::string> path);
    void ApplyChoice();

    std::vector<Entry> seeded;
    // A copy of `seeded`, with the changes that Choose() makes.
    std::vector<Entry> entries;
};

}
