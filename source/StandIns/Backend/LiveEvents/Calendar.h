#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// What runs when: an entry for each event, from the seed's calendar/. Its README tells how one is written.
class Calendar : public Service {
public:
    // Of a subquest: it comes anew on each day of its event.
    static constexpr std::string_view DAILY = "daily";

    enum class Kind { UserEvent, Quest, Competition, Leaderboard };

    struct Occurrence {
        // From 1.
        int64_t number = 1;
        DateTime start;
        DateTime end;
    };

    struct Entry {
        std::string name;
        Kind kind;
        // The first one that has it, and the first that no longer does.
        int32_t level;
        std::optional<int32_t> until;
        DateTime start;
        // Never over without one.
        std::optional<TimeSpan> length;
        std::optional<TimeSpan> repetition;
        // How long an occurrence is known before it starts and after its end.
        TimeSpan ahead, after;
        // A sample does only where somebody has chosen it.
        bool runs;
        // Each occurrence is a quest of its own.
        bool isNumbered;
        Dictionary tree;

        // A copy of what stands under the kind.
        Dictionary Definition() const;
        // Its place on the map, and others of which never two run side by side.
        std::vector<std::string> Groups() const;
        Occurrence At(int64_t number) const;
        // Those that touch the time, with both of its ends.
        std::vector<Occurrence> Between(DateTime from, DateTime to) const;
        // The one that runs at that time, else the next one, else the last.
        Occurrence CurrentAt(DateTime now) const;
        // Those that are known at that time.
        std::vector<Occurrence> KnownAt(DateTime now) const { return Between(now - after, now + ahead); }
        // Such as "race-2", for clients that know each occurrence by an id of its own.
        std::string IdOf(const Occurrence &occurrence) const;
        // An entry for that occurrence alone, by the name of its id. "{id}" in its definition is the id, "{n}" the
        // number and "{next}" the one after it.
        Entry Single(const Occurrence &occurrence) const;
        // A copy of a part of the entry, for the occurrence that begins then: "{drawn}" is a number that each
        // occurrence has for all players, and "{start+1.12:00}" a time after its start, in Unix seconds.
        Value FilledIn(const Value &part, DateTime occurrenceStart) const;
        // So that a player may get what begins now. Whoever has begun plays on.
        bool IsFor(int32_t playersLevel) const { return playersLevel >= level && (!until || playersLevel < *until); }
    };

    // So long is an occurrence known after its end, unless its entry says otherwise.
    static TimeSpan UsuallyAfter() { return TimeSpan::FromDays(3); }

    explicit Calendar(Frame &frame);

    // Of those that run.
    std::vector<const Entry *> Entries(Kind kind);
    const Entry *Find(Kind kind, std::string_view name);
    // By the id of an occurrence.
    const Entry *Find(Kind kind, std::string_view id, Occurrence &occurrence);

    // Whether they run or not.
    std::vector<Entry> AllEntries() const { return entries; }
    // What is done for one entry among others, as in the seed's Try.
    bool Try(const Entry &entry, const std::function<void()> &action);
    // Tours and tests let only some entries run. These begin at once, whatever their day, and have no last level. None
    // stands for all but the samples, each on its days. It outlasts a wipe.
    void Choose(const std::optional<std::vector<std::string>> &names);

private:
    static constexpr std::string_view CHOICE_KEY = "chosenEvents";

    Entry EntryFrom(const std::string &name, const Value &file);
    void LeaveOutCopies();
    // Of the settings of the definition that stands there.
    void LeaveOutUnreadable(const Entry &entry, std::vector<std::string> path);
    void ApplyChoice();

    std::vector<Entry> seeded;
    // As they run now.
    std::vector<Entry> entries;
};

}
