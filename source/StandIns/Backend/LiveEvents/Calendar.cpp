/*
 * Reads the seed's calendar entries, checks them, and works out by arithmetic when each event
 * occurs. The constructor passes each file through EntryFrom, drops copied quests from `seeded`,
 * and then builds `entries`, which is what the lookups search. Occurrences are not stored: they
 * are calculated from an entry's start, length and repetition, and those formulas rely on the
 * limits that EntryFrom enforces. Choose keeps a selection in the frame and rebuilds `entries`
 * from `seeded`, so pointers from Entries or Find must not be used after a call to it.
 */
#include "StandIns/Backend/LiveEvents/Calendar.h"

#include "StandIns/Backend/LiveEvents/CalendarParts.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "StandIns/Backend/Http/Exchange.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include <algorithm>
#include <ranges>

namespace StandIns {

using Kelvane::CommonSdk::NameOfKind;
using Kelvane::CommonSdk::SettingSlip;
using Path = std::vector<std::string>;

namespace {

// The order has to match Calendar::Kind, since an index here is cast to a Kind and back. Each name
// is also the key under which an entry's tree holds its definition.
constexpr std::string_view CALENDAR_KINDS[] = {"userEvent", "quest", "competition", "leaderboard"};

// Returns the key's time span, if it has one: 3 means three days, "0:20" twenty minutes.
std::optional<TimeSpan> TimeIn(const Dictionary &tree, std::string_view key) {
    // A missing key and an explicit null both give nullopt, which leaves the default to the
    // caller.
    const Value time = ValueAt(tree, key);
    if (time.IsNull())
        return std::nullopt;
    // The value is turned into text first, so that the number 7 and the text "1.12:00" go through
    // the same parser.
    const std::optional<TimeSpan> parsed = TimeSpan::TryParse(TryConvert<std::string>(time).value_or(""));
    if (!parsed)
        throw Seed::Fault(Format("\"{0}\" has to be a time in days{1}, such as 7, or \"1.12:00\"", key,
                                 key == "start" ? " after the first start" : ""),
                          key);
    return parsed;
}

// Tells the kind from which definition key is present. The loop goes on after a match, because an
// entry with both "quest" and "competition" has to be refused and not taken for the first of them.
Calendar::Kind KindOfEntry(const Dictionary &tree) {
    std::optional<Calendar::Kind> kind;
    for (size_t i = 0; i < std::size(CALENDAR_KINDS); ++i) {
        if (!tree.Has(CALENDAR_KINDS[i]))
            continue;
        if (kind)
            throw FormatError("It has two definitions, of different kinds");
        kind = Calendar::Kind(i);
    }
    if (!kind)
        throw FormatError("It has no definition");
    return *kind;
}

// EntryFrom uses this to decide whether the stricter rule for lengths and repetitions applies. One
// daily subquest is enough, and an entry without subquests gives false.
bool HasDailyStep(const Dictionary &tree) {
    if (const Dictionary subquests = ValueAt(tree, "subquests").AsDictionary())
        for (const auto &[id, subquest] : subquests)
            if (Data::Opt<bool>(subquest.AsDictionary(), Calendar::DAILY, false))
                return true;
    return false;
}

// The parts of a definition that the services and the game read. A part of a wrong type would make the requests of all
// players fail.
constexpr Seed::Part KINDS_OF_PARTS[] = {
    {"level", "anything"},
    {"until", "anything"},
    {"start", "anything"},
    {"length", "anything"},
    {"repeat", "anything"},
    {"ahead", "anything"},
    {"after", "anything"},
    {"isSample", "anything"},
    {"numbered", "anything"},
    {"userEvent", "a dictionary"},
    {"userEvent/eventCategory", "Offline, Solo, Pvp"},
    {"userEvent/eventType", "a text"},
    {"userEvent/scoring", "a dictionary"},
    {"userEvent/scoring/types", "a list"},
    {"userEvent/scoring/types/*", "a text"},
    {"userEvent/rewards", "a dictionary"},
    {"userEvent/rewards/*", "a dictionary"},
    {"userEvent/rewards/*/type", "Progress, Final"},
    {"userEvent/rewards/*/target", "Individual, Group"},
    {"userEvent/rewards/*/atScores", "a dictionary"},
    {"userEvent/rewards/*/atScores/*", "a number"},
    {"userEvent/rewards/*/items", "a dictionary"},
    {"userEvent/rewards/*/items/*", "a number"},
    {"userEvent/rewards/*/data", "a dictionary"},
    {"userEvent/pvp", "a dictionary"},
    {"userEvent/pvp/groupSize", "a number"},
    {"userEvent/pvp/rankDownTies", "true or false"},
    {"userEvent/data", "a dictionary"},
    {"competition", "a dictionary"},
    {"competition/className", "a text", true},
    {"competition/clientExpr", "a text"},
    {"competition/groupSize", "a number"},
    {"competition/finalRewards", "a list"},
    {"competition/finalRewards/*", "a dictionary"},
    {"competition/finalRewards/*/from", "a number"},
    {"competition/finalRewards/*/to", "a number"},
    {"competition/finalRewards/*/rewards", "a list"},
    {"competition/finalRewards/*/rewards/*", "a dictionary"},
    {"competition/finalRewards/*/rewards/*/type", "a text"},
    {"competition/finalRewards/*/rewards/*/amount", "a number"},
    {"competition/intermediateRewards", "a list"},
    {"competition/intermediateRewards/*", "a dictionary"},
    {"competition/intermediateRewards/*/score", "a number"},
    {"competition/intermediateRewards/*/rewards", "a list"},
    {"competition/intermediateRewards/*/rewards/*", "a dictionary"},
    {"competition/intermediateRewards/*/rewards/*/type", "a text"},
    {"competition/intermediateRewards/*/rewards/*/amount", "a number"},
    {"competition/data", "a dictionary"},
    {"leaderboard", "a dictionary"},
    {"quest", "a dictionary"},
    {"quest/unlock", "a dictionary"},
    {"quest/unlock/eval", "a text"},
    {"quest/recurrence", "a dictionary"},
    {"quest/vars", "a dictionary"},
    {"quest/vars/*", "a dictionary"},
    {"quest/vars/*/value", "a text"},
    {"quest/vars/*/forceReconfig", "anything"},
    {"quest/completion", "a dictionary"},
    {"quest/completion/*", "a dictionary"},
    // The parts that every requirement for completion may have.
    {"quest/completion/*/eval", "anything"},
    {"quest/completion/*/target", "anything"},
    {"quest/completion/*/progress", "anything"},
    {"quest/completion/*/label", "anything"},
    {"quest/completion/*/contains", "anything"},
    {"quest/manualcomplete", "anything"},
    {"quest/expiration", "a dictionary"},
    {"quest/expQuestState", "anything"},
    {"quest/rewards", "a dictionary"},
    {"quest/rewards/*", "a dictionary"},
    {"quest/rewards/*/type", "anything"},
    {"quest/rewards/*/amount", "a number"},
    // Older rewards have the amount here.
    {"quest/rewards/*/value", "a number"},
    {"quest/rewards/*/data", "anything"},
    {"quest/rewards/*/source", "anything"},
    {"quest/rewards/*/useExpr", "anything"},
    {"quest/rewardsVersion", "anything"},
    {"quest/subquests", "anything"},
    {"quest/xPromoGameId", "anything"},
    {"quest/className", "anything"},
    {"quest/data", "a dictionary"},
    {"quest/mainQuest", "anything"},
    {"quest/std", "anything"},
    {"quest/resettable", "anything"},
    {"quest/resettableAfter", "anything"},
    {"quest/stateChangeRules", "anything"},
    {"quest/daily", "anything"},
    {"subquests", "a dictionary"},
    {"subquests/*", "a dictionary"},
    {"once", "a dictionary"},
    {"once/*", "a text"},
    {"groups", "a list"},
    {"groups/*", "a text"},
    {"rivalScore", "a number"},
    {"rivals", "a number"},
    {"winners", "a list"},
    {"winners/*", "a number"},
    {"survivors", "a list"},
    {"survivors/*", "a number"},
};

// Expects a tree whose marks are already filled in, since "{start}" is a text where the table may
// ask for a number.
void CheckKinds(const Dictionary &tree) {
    Seed::Check(tree, KINDS_OF_PARTS);
    // Subquests have the same parts as quests.
    for (const Seed::Part &part : KINDS_OF_PARTS)
        if (part.path.starts_with("quest/")) {
            const std::string path = "subquests/*/" + std::string(part.path.substr(6));
            const Seed::Part ofSubquest[] = {{path, part.kind}};
            Seed::Check(tree, ofSubquest);
        }
}

// Returns the time that a mark such as "{start}" or "{start+1.12:00}" stands for.
DateTime TimeOfMark(std::string_view mark, DateTime start) {
    // Takes what stands between "{start" (six characters) and the closing brace: "{start+1.12:00}"
    // has 15 characters, which leaves the eight of "+1.12:00", and "{start}" leaves nothing. The
    // mark must have both ends, or the subtraction would wrap around; FilledIn tests for them
    // before it calls.
    const std::string_view later = mark.substr(6, mark.size() - 7);
    if (!later.empty() && later[0] != '+')
        throw FormatError(Format("There is no time {0}", mark));
    return later.empty() ? start : start + TimeSpan::Parse(later.substr(1));
}

bool IsWhole(TimeSpan time, TimeSpan unit) { return time.Ticks() % unit.Ticks() == 0; }

}

std::vector<std::string_view> KeysOfPart(std::string_view part) { return Seed::KeysIn(part, KINDS_OF_PARTS); }

// The copy lets callers change the definition without touching the entry's tree, which other calls
// go on reading.
Dictionary Calendar::Entry::Definition() const { return tree[CALENDAR_KINDS[size_t(kind)]].Clone().AsDictionary(); }

std::vector<std::string> Calendar::Entry::Groups() const {
    std::vector<std::string> groups;
    if (const List named = ValueAt(tree, "groups").AsList())
        for (const Value &group : named)
            groups.emplace_back(group.AsText());
    return groups;
}

// Numbers begin at 1, so with a repetition of 7 days number 3 starts 14 days after the entry's
// start. Without a repetition every number gives the same start, so callers have to stop at 1
// themselves.
Calendar::Occurrence Calendar::Entry::At(int64_t number) const {
    const DateTime begin = start + TimeSpan::FromTicks(repetition.value_or(TimeSpan()).Ticks() * (number - 1));
    return {number, begin, length ? begin + *length : DateTime::MaxValue()};
}

std::vector<Calendar::Occurrence> Calendar::Entry::Between(DateTime from, DateTime to) const {
    std::vector<Occurrence> found;
    // Jumps close to the first match instead of counting up from 1. With a length of 2 days, a
    // repetition of 7 and `from` on day 16, (16 - 2) / 7 + 1 is 3, which runs from day 14 to 16
    // and just touches. A repeated entry must have a length here, which EntryFrom makes sure of.
    const int64_t first =
        repetition ? std::max<int64_t>(1, (from - start - *length).Ticks() / repetition->Ticks() + 1) : 1;
    for (int64_t number = first; At(number).start <= to; ++number) {
        // The division rounds down, so the first number may be one too early: for `from` on day 17
        // in the same example it is still 3, which ended on day 16 and is skipped here.
        if (At(number).end >= from)
            found.push_back(At(number));
        // At() gives an unrepeated entry the same start for each number, so the loop would not end
        // without this.
        if (!repetition)
            break;
    }
    return found;
}

Calendar::Occurrence Calendar::Entry::CurrentAt(DateTime now) const {
    if (!repetition || now < start)
        return At(1);
    // The number of the latest occurrence that has begun. With a length of 2 days and a repetition
    // of 7, day 8 gives number 2, which runs until day 9. On day 10 that one is over, so the
    // result is number 3. An occurrence that ends exactly now counts as over, although Between()
    // would still include it.
    const int64_t number = (now - start).Ticks() / repetition->Ticks() + 1;
    return At(At(number).end > now ? number : number + 1);
}

std::string Calendar::Entry::IdOf(const Occurrence &occurrence) const {
    return Format("{0}-{1}", name, occurrence.number);
}

Calendar::Entry Calendar::Entry::Single(const Occurrence &occurrence) const {
    Entry single = *this;
    single.name = IdOf(occurrence);
    single.start = occurrence.start;
    // The copy stands for one occurrence, so its own number 1 has to be this start and nothing may
    // follow it.
    single.repetition.reset();
    // Replacing in the JSON text reaches keys as well as values, so ids of subquests, which are
    // keys, can differ between occurrences. For number 2 of "race", "{id}" becomes "race-2", "{n}"
    // becomes 2 and "{next}" becomes 3.
    std::string text = Json::Stringify(tree);
    for (const auto &[mark, value] : {std::pair("{id}", single.name), std::pair("{n}", ToText(occurrence.number)),
                                      std::pair("{next}", ToText(occurrence.number + 1))})
        text = Replace(text, mark, value);
    // This calls FilledIn on the original entry and not on `single`, so "{drawn}" is derived from
    // the name without the number, just as when a caller fills in a part of the original for the
    // same start.
    single.tree = FilledIn(Json::Parse(text), occurrence.start).AsDictionary();
    return single;
}

Value Calendar::Entry::FilledIn(const Value &part, DateTime occurrenceStart) const {
    Value filled = part.Clone();
    // Depends on the entry's name and the occurrence's start, and on nothing about the player.
    const Value drawn = VersionOf(List{name, occurrenceStart.UnixSeconds()});
    // Receives itself as an argument, since a lambda can't call itself by name. It replaces a mark
    // only where it is the whole value: "{start}" becomes a number, but "From {start}" stays a
    // text. Keys are left alone.
    const auto fill = [&](const auto &self, Value &value) -> void {
        if (value.IsDictionary())
            for (const auto &[key, child] : value.AsDictionary())
                self(self, child);
        else if (value.IsList())
            for (Value &item : value.AsList())
                self(self, item);
        else if (value == Value("{drawn}"))
            value = drawn;
        else if (value.IsText() && value.AsText().starts_with("{start") && value.AsText().ends_with('}'))
            value = TimeOfMark(value.AsText(), occurrenceStart).UnixSeconds();
    };
    fill(fill, filled);
    return filled;
}

// Copies have to go before ApplyChoice duplicates `seeded`, so that a copy can't be chosen either.
// A choice kept from earlier takes effect here.
Calendar::Calendar(Frame &frame) : Service(frame) {
    for (auto &[name, entry] : frame.Seed().ReadFolder("calendar", std::bind_front(&Calendar::EntryFrom, this)))
        seeded.push_back(std::move(entry));
    LeaveOutCopies();
    ApplyChoice();
}

// Returns the ids of the entry's quest and subquests. If each occurrence is a quest of its own, returns those of the
// first.
static std::vector<std::string> QuestIdsOf(const Calendar::Entry &entry) {
    std::vector<std::string> ids;
    // An entry marked as a sample yields no ids, so it neither claims a quest nor is left out as a
    // copy.
    if (entry.kind == Calendar::Kind::Quest && entry.runs) {
        const Calendar::Entry first = entry.isNumbered ? entry.Single(entry.At(1)) : entry;
        ids.push_back(first.name);
        if (const Dictionary subquests = ValueAt(first.tree, "subquests").AsDictionary())
            for (const auto &[id, subquest] : subquests)
                ids.emplace_back(id);
    }
    return ids;
}

// Leaves out a copied event that has kept the ids of its steps, since it would take these steps away from the original.
// An id belongs to the entry with whose name it begins, whichever of the two is older.
void Calendar::LeaveOutCopies() {
    // Holds pointers into `seeded`, which therefore must not change before the last line of this
    // method. Until then the copies are only noted by name.
    std::map<std::string, std::vector<const Entry *>> holders;
    for (const Entry &entry : seeded)
        for (const std::string &id : QuestIdsOf(entry))
            holders[id].push_back(&entry);
    // An id belongs to the entry with the longest name that it begins with: "winter1" to "winter". An entry that is
    // itself named "winter1" comes last, since it may be a copy of "winter".
    const auto lengthOfName = [](std::string_view id, const Entry *entry) -> size_t {
        // Ranks an entry's claim to an id. For "winter1", an entry "winter" gets 6, one named
        // "winter1" gets 1 and "autumn" gets 0, which means no claim.
        return !id.starts_with(entry->name) ? 0 : id == entry->name ? 1 : entry->name.size();
    };
    std::set<std::string> copies;
    const auto isLeftOut = [&](const Entry *entry) { return copies.contains(entry->name); };
    // The first pass finds the entries that are copies. The second reports each id that several of the remaining
    // entries share.
    for (const bool isCopy : {true, false}) {
        for (auto &[id, entries] : holders) {
            // An entry found to be a copy under an earlier id must not own or share a later one.
            std::erase_if(entries, isLeftOut);
            if (entries.empty())
                continue;
            // Among equal ranks the first entry wins. That matters in the second pass, where
            // nobody's name fits the id and all ranks are 0.
            const Entry *const owner = std::ranges::max(entries, {}, std::bind_front(lengthOfName, id));
            if (isCopy != (lengthOfName(id, owner) > 0))
                continue;
            for (const Entry *entry : entries) {
                // An entry is listed twice under an id if one of its subquests has the entry's own
                // name. The second test keeps it from being reported twice.
                if (entry == owner || isLeftOut(entry))
                    continue;
                frame.Seed().Report(
                    "calendar/" + entry->name,
                    Seed::Fault(Format(isCopy ? "The quest \"{0}\" belongs to {1}"
                                              : "{1} has a quest \"{0}\", too, and only one of them runs",
                                       id, owner->name),
                                {"subquests", id}));
                if (isCopy)
                    copies.insert(entry->name);
            }
        }
    }
    std::erase_if(seeded, [&](const Entry &entry) { return copies.contains(entry.name); });
}

void Calendar::ApplyChoice() {
    // Starting afresh from `seeded` undoes the changes of an earlier choice, so that a null choice
    // brings back the usual calendar.
    entries = seeded;
    const Dictionary choice = frame.Kept(CHOICE_KEY).AsDictionary();
    if (!choice)
        return;
    for (Entry &entry : entries) {
        // The choice decides alone: an entry that usually runs is turned off if it isn't named,
        // and a sample that is named is turned on.
        entry.runs = std::ranges::count(choice["names"].AsList(), Value(entry.name)) > 0;
        // The kept time is that of the call to Choose, so the events don't begin anew each time
        // the calendar is constructed.
        entry.start = DateTime::FromUnixSeconds(Convert<int64_t>(choice["since"]));
        entry.until.reset();
    }
}

Calendar::Entry Calendar::EntryFrom(const std::string &name, const Value &file) {
    const Dictionary tree = Seed::Check(file);
    // Unknown keys are passed on to the seed to be named, but they don't make the entry fail.
    for (const auto &[key, value] : tree)
        if (const std::vector<std::string_view> known = KeysOfPart(""); std::ranges::count(known, key) == 0)
            frame.Seed().NameOtherKey(key, known, {});
    // Whole seconds, which is as exact as the times of quests.
    const DateTime firstStart = DateTime::FromUnixSeconds(frame.FirstStart().UnixSeconds());
    // Times in the file are relative to the first start, so "start": 3 begins three days after it.
    // Without a setting, an entry is for level 1 and up and is known one day ahead.
    const Entry entry{.name = name,
                      .kind = KindOfEntry(tree),
                      .level = Data::Opt<int32_t>(tree, "level", 1),
                      .until = tree.Has("until") ? std::optional(Data::Get<int32_t>(tree, "until")) : std::nullopt,
                      .start = firstStart + TimeIn(tree, "start").value_or(TimeSpan()),
                      .length = TimeIn(tree, "length"),
                      .repetition = TimeIn(tree, "repeat"),
                      .ahead = TimeIn(tree, "ahead").value_or(TimeSpan::FromDays(1)),
                      .after = TimeIn(tree, "after").value_or(UsuallyAfter()),
                      .runs = !Data::Opt<bool>(tree, "isSample", false),
                      .isNumbered = Data::Opt<bool>(tree, "numbered", false),
                      .tree = tree};
    // Checks the entry with a 1 in place of "{n}", which may stand where a number is expected.
    const Value numbered = entry.isNumbered ? Json::Parse(Replace(Json::Stringify(tree), "\"{n}\"", "1")) : tree;
    // Checks a filled-in copy, since marks may stand where the table asks for a number. The entry
    // itself keeps its marks, which are filled in for each occurrence later.
    CheckKinds(entry.FilledIn(numbered, entry.start).AsDictionary());
    // Only a quest that isn't repeated may go without a length. The checks and calculations below
    // read the length of a repeated entry without testing for it, so this has to come first.
    if (!entry.length && (entry.kind != Kind::Quest || entry.repetition))
        throw FormatError("It needs \"length\"");
    // Together with the next check this keeps a repetition at one second or more, so that
    // Between() and CurrentAt() never divide by zero.
    if (entry.length && *entry.length < TimeSpan::FromSeconds(1))
        throw Seed::Fault("Its length is too short", "length");
    // Occurrences may follow each other without a gap but not overlap, which is why CurrentAt()
    // has to look at just one that has begun.
    if (entry.repetition && *entry.repetition < *entry.length)
        throw Seed::Fault("It is repeated before it is over", "repeat");
    // "until" is exclusive: level 5 with until 6 admits level 5 alone, and until 5 would admit
    // nobody.
    if (entry.until && *entry.until <= entry.level)
        throw Seed::Fault("\"until\" must be above \"level\"", "until");
    const TimeSpan day = TimeSpan::FromDays(1), week = TimeSpan::FromDays(7);
    // Within seven days no weekday comes twice, and a repetition of whole weeks puts each
    // occurrence on the same weekdays. A length of 7 days repeated after 14 passes, one repeated
    // after 10 doesn't.
    if (HasDailyStep(tree) && !(entry.length && *entry.length <= week && IsWhole(*entry.length, day) &&
                                (!entry.repetition || IsWhole(*entry.repetition, week))))
        throw FormatError("With a daily step it lasts whole days, at most seven, and is repeated after whole weeks");
    LeaveOutUnreadable(entry, {std::string(CALENDAR_KINDS[size_t(entry.kind)])});
    if (const Dictionary subquests = ValueAt(tree, "subquests").AsDictionary())
        for (const auto &[id, subquest] : subquests)
            LeaveOutUnreadable(entry, {"subquests", std::string(id)});
    // Calculates occurrences once, so that times beyond the calendar's years throw here and not in the requests of all
    // players.
    entry.CurrentAt(frame.Now());
    entry.KnownAt(frame.Now());
    return entry;
}

// Leaves out the settings that the game can't read, so that the event goes on with the defaults. Throws if its model
// can't do without such a setting.
void Calendar::LeaveOutUnreadable(const Entry &entry, Path path) {
    // Refers to the same data as the entry's tree, so what is removed below is gone from the tree
    // too, although the entry is const.
    Value definition = entry.tree;
    for (const std::string &step : path)
        definition = ValueAt(definition.AsDictionary(), step);
    // The slips' paths begin inside "data", so a report needs this step to name the full place in
    // the file.
    path.emplace_back("data");
    const auto faultOf = [&](const SettingSlip &slip) {
        Path place = path;
        place.insert(place.end(), slip.path.begin(), slip.path.end());
        return Seed::Fault(slip.ToString(), place);
    };
    const std::vector<SettingSlip> slips = frame.UnreadableSettings(definition.AsDictionary());
    // Goes from the last slip to the first, so that the indices of earlier list items stay right.
    for (const SettingSlip &slip : slips | std::views::reverse)
        if (slip.TakeFrom(definition.AsDictionary()["data"].AsDictionary()))
            frame.Seed().Report("calendar/" + entry.name, faultOf(slip));
    // Reads the definition again without the settings that were removed. If something is still
    // unreadable, the first such slip is thrown and the entry fails as a whole.
    if (!slips.empty())
        for (const SettingSlip &slip : frame.UnreadableSettings(definition.AsDictionary()))
            throw faultOf(slip);
}

bool Calendar::Try(const Entry &entry, const std::function<void()> &action) {
    return frame.Seed().Try(database, "calendar/" + entry.name, action);
}

std::vector<const Calendar::Entry *> Calendar::Entries(Kind kind) {
    std::vector<const Entry *> found;
    for (const Entry &entry : entries)
        if (entry.kind == kind && entry.runs)
            found.push_back(&entry);
    return found;
}

// Finds entries that run, so a sample or an entry that wasn't chosen gives null, just as an
// unknown name does.
const Calendar::Entry *Calendar::Find(Kind kind, std::string_view name) {
    const std::vector<const Entry *> running = Entries(kind);
    const auto found = std::ranges::find(running, name, &Entry::name);
    return found == running.end() ? nullptr : *found;
}

const Calendar::Entry *Calendar::Find(Kind kind, std::string_view id, Occurrence &occurrence) {
    // Splits at the last dash, since names may have dashes themselves: "winter-race-2" is number 2
    // of "winter-race".
    const size_t dash = id.rfind('-');
    const Entry *entry = dash == id.npos ? nullptr : Find(kind, id.substr(0, dash));
    const std::optional<int32_t> number = entry ? TryParse<int32_t>(id.substr(dash + 1)) : std::nullopt;
    // Refuses "race-0", and "race-2" if the race isn't repeated. `occurrence` is left untouched
    // then. A valid number is accepted whether or not that occurrence is near, so callers have to
    // compare its times.
    if (!number || *number < 1 || (*number > 1 && !entry->repetition))
        return nullptr;
    occurrence = entry->At(*number);
    return entry;
}

void Calendar::Choose(const std::optional<std::vector<std::string>> &names) {
    const List chosen;
    for (const std::string &name : names.value_or(std::vector<std::string>())) {
        // Looks through entries that don't run as well, so samples can be chosen. An unknown name
        // throws before anything is kept, which leaves the current choice in force.
        if (std::ranges::count(entries, name, &Entry::name) == 0)
            throw ArgumentError(Format("The calendar has no entry {0}", name));
        chosen.Add(name);
    }
    // An empty list and nullopt differ: the list is kept as a choice under which nothing runs,
    // while nullopt keeps a null that ApplyChoice takes for no choice.
    frame.Keep(CHOICE_KEY,
               names ? Dictionary{{"names", chosen}, {"since", frame.Now().UnixSeconds()}} : Dictionary(nullptr));
    ApplyChoice();
}

BACKEND_SERVICE(Calendar)

}
