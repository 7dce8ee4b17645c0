/*
 * Turns the calendar's quest entries into quest definitions under "__gs" and "quests" in the live
 * configuration. The constructor registers two callbacks: one lists the state on which the quests
 * depend, the other adds the quests. AddTo gathers an entry's quests apart through Add, where
 * FillIn puts in the level condition and, if the entry has a length, the recurrence and expiry.
 * Values that a definition brings itself win over the derived ones, but its unlock condition is
 * joined with that of the level.
 */
#include "StandIns/Backend/LiveEvents/CalendarQuests.h"

#include "Foundation/Format.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

namespace {

void SetIfMissing(const Dictionary &tree, std::string_view key, const Value &value) {
    if (!tree.Has(key))
        tree.Set(key, value);
}

Dictionary ChildOf(const Dictionary &tree, std::string_view key) {
    SetIfMissing(tree, key, Dictionary());
    return tree[key].AsDictionary();
}

// Returns the rule by which the entry recurs. A rule whose steps are longer than a week gets an end: in an endless one,
// the client looks only a week ahead.
Dictionary RecurrenceOf(const Calendar::Entry &entry) {
    constexpr int32_t many = 1000, endless = -1;
    // A single event has no repetition, so its length stands in as the interval, and the count of
    // 1 ends the rule. Three days repeated every 14 give interval 1209600, count 1000 and duration
    // "259200".
    const TimeSpan step = entry.repetition.value_or(*entry.length);
    return {{"start", ToText(entry.start, "yyyy/MM/dd HH:mm:ss")},
            {"freq", "SECONDLY"},
            {"interval", int32_t(step.TotalSeconds())},
            {"count", !entry.repetition              ? 1
                      : step > TimeSpan::FromDays(7) ? many
                                                     : endless},
            {"duration", ToText(int64_t(entry.length->TotalSeconds()))},
            {"timeZone", "UTC"}};
}

// Returns the rule for a quest that begins anew on each day of its event. The rule must not be endless: the client
// would then count each past event as one occurrence, not one for each of its days.
Dictionary DailyRecurrenceOf(const Calendar::Entry &entry) {
    constexpr std::string_view names[] = {"SU", "MO", "TU", "WE", "TH", "FR", "SA"};
    constexpr int32_t many = 100;
    const auto days = int32_t(entry.length->TotalDays());
    const List weekDays;
    // With "FR" at index 5, an event of 3 days from a Friday gives (5 + 0) % 7 = 5, then 6, then
    // 0: "FR", "SA", "SU".
    for (int32_t day = 0; day < days; ++day)
        weekDays.Add(names[(int32_t(entry.start.DayOfWeek()) + day) % 7]);
    // The week begins on the event's first day, so that its days aren't split between two weeks
    // when the interval skips some. Three days every 14 give interval 2 and count 300.
    return {{"start", ToText(entry.start, "yyyy/MM/dd HH:mm:ss")},
            {"freq", "WEEKLY"},
            {"interval", entry.repetition ? int32_t(entry.repetition->TotalDays()) / 7 : 1},
            {"byDay", weekDays},
            {"wkst", weekDays[0]},
            {"count", entry.repetition ? many * days : days},
            {"duration", "86400"},
            {"timeZone", "UTC"}};
}

void FillIn(const Dictionary &quest, const Calendar::Entry &entry) {
    const Dictionary unlock = ChildOf(quest, "unlock");
    std::string level = Format("unlockedLevel >= {0}", entry.level);
    if (entry.until)
        level += Format(" && unlockedLevel < {0}", *entry.until);
    // The parentheses keep an "||" in the quest's own condition from taking in the added part.
    // Level 10 until 20 adds "unlockedLevel >= 10 && unlockedLevel < 20".
    unlock.Set("eval", unlock.Has("eval") ? Format("({0}) && {1}", unlock["eval"].AsText(), level) : level);
    if (!entry.length)
        return;
    const bool isDaily = Data::Opt<bool>(quest, Calendar::DAILY, false);
    quest.Remove(Calendar::DAILY);
    const TimeSpan length = isDaily ? TimeSpan::FromDays(1) : *entry.length;
    SetIfMissing(quest, "recurrence", isDaily ? DailyRecurrenceOf(entry) : RecurrenceOf(entry));
    const Dictionary variables = ChildOf(quest, "vars");
    SetIfMissing(variables, "startTime", Dictionary{{"value", "0 + recurrenceStart"}});
    // Counts in milliseconds, unlike the rule's duration in seconds: a daily quest gets 86400000
    // here and "86400" there.
    SetIfMissing(variables, "expiresAt",
                 Dictionary{{"value", Format("recurrenceStart + {0}", int64_t(length.TotalMilliseconds()))}});
    SetIfMissing(quest, "expiration", Dictionary{{"eval", "ts >= expiresAt"}});
    if (entry.repetition || isDaily)
        SetIfMissing(quest, "resettable", true);
    if (entry.repetition && entry.tree.Has("after"))
        SetIfMissing(quest, "resettableAfter", int64_t(entry.after.TotalMilliseconds()));
}

}

CalendarQuests::CalendarQuests(Frame &frame) : Service(frame) {
    frame.Get<LiveConfiguration>().AddContributor(
        {std::bind_front(&CalendarQuests::Occurrences, this), std::bind_front(&CalendarQuests::AddTo, this)});
}

List CalendarQuests::Occurrences() {
    const List state;
    const DateTime now = frame.Now();
    for (const Calendar::Entry *entry : frame.Get<Calendar>().Entries(Calendar::Kind::Quest)) {
        state.Add(entry->name);
        state.Add(entry->start.Ticks());
        state.Add(entry->until.value_or(0));
        // A new occurrence changes the list by its start or, for a numbered entry, by its number.
        if (!entry->isNumbered)
            state.Add(entry->CurrentAt(now).start.Ticks());
        else
            for (const Calendar::Occurrence &occurrence : entry->KnownAt(now))
                state.Add(occurrence.number);
    }
    return state;
}

void CalendarQuests::AddTo(const Dictionary &configuration) {
    for (const Calendar::Entry *entry : frame.Get<Calendar>().Entries(Calendar::Kind::Quest)) {
        const Dictionary quests = ChildOf(ChildOf(configuration, "__gs"), "quests"), added;
        const bool isSound = frame.Get<Calendar>().Try(*entry, [&] {
            if (!entry->isNumbered)
                Add(added, *entry);
            else
                for (const Calendar::Occurrence &occurrence : entry->KnownAt(frame.Now()))
                    Add(added, entry->Single(occurrence));
        });
        // What was gathered is dropped with `added`, so an entry that fails halfway leaves none of
        // its quests in the configuration.
        if (!isSound)
            continue;
        for (const auto &[id, quest] : added)
            quests.Set(id, quest);
    }
}

void CalendarQuests::Add(const Dictionary &quests, const Calendar::Entry &entry) {
    const DateTime start = entry.CurrentAt(frame.Now()).start;
    const Dictionary quest = entry.FilledIn(entry.Definition(), start).AsDictionary();
    FillIn(quest, entry);
    // The entry holds the subquests' definitions by id. They go out as quests of their own, and
    // the main quest keeps just the list of their ids.
    if (const Value subquests = ValueAt(entry.tree, "subquests"); !subquests.IsNull()) {
        const List ids;
        for (const auto &[id, definition] : entry.FilledIn(subquests, start).AsDictionary()) {
            const Dictionary subquest = definition.AsDictionary();
            FillIn(subquest, entry);
            SetIfMissing(subquest, "mainQuest", entry.name);
            quests.Set(id, subquest);
            ids.Add(id);
        }
        quest.Set("subquests", ids);
    }
    quests.Set(entry.name, quest);
}

BACKEND_SERVICE(CalendarQuests)

}
