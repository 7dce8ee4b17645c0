#include "Application/ContentCheck/CalendarCheck.h"

#include "Application/ContentCheck/TreeWalk.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "Game/EventKit/EventModels.h"
#include "Game/Player/StatsNames.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/system/TimeService.h"
#include "StandIns/Backend/LiveEvents/CalendarParts.h"

#include <bitset>
#include <cmath>
#include <ranges>
#include <span>

namespace Tarrowby {

namespace {

bool IsNameCharacter(char character) { return std::isalnum(uint8_t(character)) != 0 || character == '_'; }

// When an entry of the calendar runs, and its groups: two entries of one group must not run at the same time.
struct Plan {
    static constexpr std::string_view places[] = {"task", "extra", "contest", "game", "season"};
    // The number of days after which the calendar repeats.
    static constexpr int round = 56;
    using Hours = std::bitset<2 * round * 24>;

    explicit Plan(const KnownNames::File &file) : file(file), name(std::filesystem::path(file.name).stem()) {
        try {
            Read(file.Tree().AsDictionary());
        } catch (const Error &) {
            // The backend itself reports an unreadable entry.
        }
    }

    bool IsForPlayersOf(const Plan &other) const { return level < other.until && other.level < until; }
    // Whether the event has one of the places for badges on the map.
    bool HasPlace() const { return std::ranges::find_first_of(groups, places) != groups.end(); }
    // A group that both entries are in, or null.
    const std::string *SharedGroup(const Plan &other) const {
        const auto group = std::ranges::find_first_of(groups, other.groups);
        return group == groups.end() ? nullptr : &*group;
    }
    // Whether a new player would meet both badges at once.
    bool IsNewWith(const Plan &other) const { return level == other.level && HasPlace() && other.HasPlace(); }
    // The first day on which the same players have both events, though these share a group or their first level;
    // nullopt if there is none.
    std::optional<size_t> FirstClash(const Plan &other) const {
        if (name == other.name || !IsForPlayersOf(other) || !(SharedGroup(other) || IsNewWith(other)))
            return std::nullopt;
        const Hours both = hours & other.hours;
        for (size_t hour = 0; hour < both.size() && both.any(); ++hour)
            if (both[hour])
                return hour / 24;
        return std::nullopt;
    }
    bool ClashesWithAny(const std::vector<Plan> &plans) const {
        return std::ranges::any_of(plans, [this](const Plan &other) { return FirstClash(other).has_value(); });
    }
    // Fills in the hours. Times that make no sense give none: the backend itself reports them.
    void Schedule() {
        hours.reset();
        if (start < 0 || length <= 0 || repeat < length)
            return;
        for (double time = start; time < double(hours.size()); time += std::max(1.0, repeat))
            for (auto hour = size_t(std::ceil(time)); hour < hours.size() && double(hour) < time + length; ++hour)
                hours.set(hour);
    }

    const KnownNames::File &file;
    std::string name;
    int32_t level = 1, until = INT32_MAX;
    std::vector<std::string> groups;
    // False for events that are only featured on the welcome screen.
    bool hasBadge = false;
    // In hours. An event without an end has an infinite length, one that comes only once is never repeated.
    double start = 0, length = -1, repeat = INFINITY;
    // The hours in which the entry runs, for two rounds of the calendar, since an entry may run on from one round into
    // the next.
    Hours hours;

private:
    void Read(const Dictionary &tree) {
        for (const Value &group : Lenient<List>(tree, "groups").value_or(List()))
            groups.emplace_back(group.AsText());
        level = Lenient<int32_t>(tree, "level").value_or(level);
        until = Lenient<int32_t>(tree, "until").value_or(until);
        const auto lookAt = [this](const Dictionary &event, int32_t missing = 0) {
            hasBadge |= (Lenient<int32_t>(DictionaryAt(event, "data"), "isFeatured").value_or(missing) & 2) != 0;
        };
        // User events have a badge by default, all others only if they say so.
        if (const Dictionary userEvent = DictionaryAt(tree, "userEvent"))
            lookAt(userEvent, 2);
        lookAt(DictionaryAt(tree, "competition"));
        lookAt(DictionaryAt(tree, "quest"));
        if (const Dictionary steps = DictionaryAt(tree, "subquests"))
            for (const auto &[id, step] : steps)
                lookAt(step.AsDictionary());
        if (Lenient<bool>(tree, "isSample").value_or(false))
            return;
        const auto hoursAt = [&](std::string_view key, double missing) {
            const std::optional<TimeSpan> time = TimeSpan::TryParse(Lenient<std::string>(tree, key).value_or(""));
            return time ? time->TotalHours() : tree.Has(key) ? -1 : missing;
        };
        start = hoursAt("start", start);
        length = hoursAt("length", tree.Has("quest") ? INFINITY : length);
        repeat = hoursAt("repeat", repeat);
        Schedule();
    }
};

// Returns the days on which the entry could start without a clash.
std::vector<int> FreeStarts(Plan plan, const std::vector<Plan> &plans) {
    std::vector<int> free;
    for (int day = 0; day < Plan::round && day * 24 < plan.repeat; ++day) {
        plan.start = day * 24;
        plan.Schedule();
        if (!plan.ClashesWithAny(plans))
            free.push_back(day);
    }
    return free;
}

// Returns such as "0, 4-13".
std::string DaysText(const std::vector<int> &days) {
    std::string text;
    for (size_t first = 0, next = 0; first < days.size(); first = next) {
        for (next = first + 1; next < days.size() && days[next] == days[next - 1] + 1;)
            ++next;
        text += Format(next > first + 1 ? "{0}{1}-{2}" : "{0}{1}", first > 0 ? ", " : "", days[first], days[next - 1]);
    }
    return text;
}

// Returns what is different in the entry, such as `"repeat": 56, "start": 54 in biscuitBingo`; empty if nothing is.
std::string ChangesText(const Plan &before, const Plan &after) {
    std::vector<std::string> changes;
    const auto compare = [&](std::string_view key, double old, double now) {
        if (old != now)
            changes.push_back(Format(R"("{0}": {1})", key, now));
    };
    compare("level", before.level, after.level);
    compare("start", before.start / 24, after.start / 24);
    compare("length", before.length / 24, after.length / 24);
    compare("repeat", before.repeat / 24, after.repeat / 24);
    return changes.empty() ? "" : Format("{0} in {1}", Join(", ", changes), after.name);
}

// Whether one of the entries names the other, and so relies on its days.
bool AreLinked(const Plan &one, const Plan &other) {
    const auto names = [](const Plan &user, const Plan &used) {
        return std::ranges::any_of(user.file.quoted, [&](std::string_view text) {
            return text == used.name || text.starts_with(used.name + "-{");
        });
    };
    return one.name != other.name && (names(one, other) || names(other, one));
}

// Returns the smallest changes that make room for an entry without a free start; empty if no small ones do.
std::string RoomFor(const Plan &plan, const std::vector<Plan> &plans) {
    constexpr double day = 24, round = Plan::round * day;
    Plan own = plan;
    int32_t newLevel = plan.level;
    while (std::ranges::any_of(plans, [&](const Plan &other) {
        return other.name != plan.name && other.HasPlace() && other.level == newLevel;
    }))
        ++newLevel;
    const auto fits = [&](double repeat, const std::vector<Plan> &others) {
        own.repeat = repeat;
        for (const int32_t level : {plan.level, newLevel}) {
            own.level = level;
            const std::vector<int> free = FreeStarts(own, others);
            if (free.empty())
                continue;
            const bool isStartFree = std::ranges::count(free, plan.start / day) > 0;
            own.start = isStartFree ? plan.start : free.front() * day;
            return true;
        }
        return false;
    };
    for (const double repeat : {plan.repeat, round / 2, round})
        if (fits(std::max(plan.repeat, repeat), plans))
            return ChangesText(plan, own);

    std::vector<size_t> inTheWay;
    for (size_t i = 0; i < plans.size(); ++i)
        if (plans[i].name != plan.name && plans[i].SharedGroup(plan) && plans[i].IsForPlayersOf(plan) &&
            std::ranges::none_of(plans, [&](const Plan &other) { return AreLinked(plans[i], other); }))
            inTheWay.push_back(i);
    std::ranges::sort(inTheWay, {}, [&](size_t i) { return std::pair(plans[i].length, plans[i].name); });
    const auto roomBeside = [&](size_t i, double length, double repeat) -> std::string {
        std::vector<Plan> others = plans;
        others[i].length = length;
        others[i].repeat = repeat;
        others[i].Schedule();
        if (length <= 0 || repeat > round || !fits(std::max(plan.repeat, repeat), others))
            return "";
        const std::string change = ChangesText(plan, own), otherChange = ChangesText(plans[i], others[i]);
        return change.empty() ? otherChange : Format("{0}, and {1}", change, otherChange);
    };
    // The shortest entry that can take turns with this one leaves the fewest days empty.
    for (const size_t i : inTheWay)
        if (const std::string room = roomBeside(i, plans[i].length, 2 * plans[i].repeat); !room.empty())
            return room;
    // The longest entry is the one that can best end earlier.
    for (const size_t i : std::views::reverse(inTheWay))
        if (const std::string room =
                roomBeside(i, plans[i].length - std::ceil(plan.length / day) * day, plans[i].repeat);
            !room.empty())
            return room;
    return "";
}

// Tells when else the entry could run.
std::string WayOut(const Plan &plan, const Plan &other, const std::vector<Plan> &plans) {
    if (!plan.SharedGroup(other)) {
        Plan later = plan;
        while (++later.level < std::min(plan.level + 100, plan.until))
            if (!later.ClashesWithAny(plans))
                return Format("next free level: {0}", later.level);
    }
    if (const std::vector<int> free = FreeStarts(plan, plans); !free.empty())
        return "free days for its start: " + DaysText(free);
    const std::string room = RoomFor(plan, plans);
    return room.empty() ? R"(no other day is free, so make it shorter, or take another place or other levels ("until"))"
                        : "no other day is free, but this makes room: " + room;
}

// Reports entries that run at the same time and share a group (too many badges would hide the map) or their first level
// (a new player would meet too much at once).
void CheckClashes(const std::vector<Plan> &plans) {
    // The entries that were reported already: one line is enough for an event that clashes with many.
    std::set<const Plan *> told;
    for (const Plan &plan : plans) {
        // By their days and names.
        std::set<std::tuple<size_t, std::string_view, const Plan *>> clashes;
        for (const Plan &other : std::span(plans.data(), &plan))
            if (const std::optional<size_t> day = plan.FirstClash(other); day && !told.contains(&other))
                clashes.emplace(*day, other.name, &other);
        if (clashes.empty())
            continue;
        const auto [day, name, other] = *clashes.begin();
        const std::string *const group = plan.SharedGroup(*other);
        const std::string clash = group ? Format(R"("{0}")", *group) : Format("new in level {0}", plan.level);
        plan.file.Report(Json::LineOf(plan.file.text, {group ? "start" : "level"}),
                         Format("On day {0} it runs beside {1}, which is {2}, too; {3}", day, name, clash,
                                WayOut(plan, *other, plans)));
        told.insert({&plan, other});
    }
}

class EntryCheck : TreeWalk {
public:
    EntryCheck(const Plan &plan, const std::vector<Plan> &plans, const KnownNames &known, const EventModels &models,
               const NameSet &scores, bool isStart)
        : TreeWalk(plan.file), plan(plan), plans(plans), known(known), models(models), scores(scores),
          isStart(isStart) {
        for (const Plan &entry : plans)
            declared.insert(entry.name);
    }

    void Run() {
        const Dictionary tree = file.Tree().AsDictionary();
        // The steps of a quest may refer to each other's ids.
        if (const Dictionary subquests = DictionaryAt(tree, "subquests"))
            for (const auto &[id, quest] : subquests)
                declared.emplace(id);
        CheckNumbers(tree);
        Each(tree, [&](std::string_view key, const Value &value) {
            if (key == "level" && TryConvert<double>(value).value_or(1) < 1)
                Report("The first level is 1");
            if ((key == "ahead" || key == "after") && Convert<std::string>(value).starts_with('-'))
                Report("A time can't be negative");
            if (key == "quest")
                CheckQuest(value);
            else if (key == "subquests")
                Each(value, [&](auto, const Value &quest) { CheckQuest(quest); });
            else if (key == "userEvent")
                CheckUserEvent(value);
            else if (key == "once")
                Each(value, [&](std::string_view item, const Value &place) {
                    CheckName(item);
                    CheckExpression(place);
                });
            else if (key == "groups")
                Each(value, [&](auto, const Value &group) { CheckGroup(group.AsText()); });
            else if (key == "competition")
                CheckCompetition(value);
            else if (value.IsDictionary()) {
                CheckData(value.AsDictionary());
                CheckSettings(value);
            }
        });
        CheckSide();
        if (plan.hours.any())
            CheckPlace();
    }

private:
    // The keys whose values aren't checked as names. "groupSize" is among them since the backend itself checks it.
    static constexpr std::string_view freeTexts[] = {"analyticsId",   "ConfigID", "eventType",
                                                     "groupSize",     "label",    "rewardTableId",
                                                     "rewardTrackId", "timeZone", "words"};

    // --- Groups and places ---

    // Reports a group without any other entry, which is of no use and probably misspelt.
    void CheckGroup(std::string_view group) const {
        NameSet groups;
        for (const Plan &other : plans)
            if (&other != &plan)
                groups.insert(other.groups.begin(), other.groups.end());
        if (!groups.contains(group))
            Report(Format("No other entry is in the group \"{0}\"{1}", group, SuggestionFrom(groups, group)));
    }

    void CheckPlace() const {
        // In a file with other slips, a missing place isn't reported: a misspelt group may have been meant as the
        // place.
        if (plan.hasBadge && !plan.HasPlace() && !file.HasSlips())
            Report(Format("Its badge needs a place on the map: one of the \"groups\" {0}", Join(", ", Plan::places)));
        if (plan.level <= 30 && std::ranges::count(plan.groups, "season") > 0)
            Report("Up to level 30 there is no place \"season\"", {"groups"});
    }

    // Reports a quest's badge on the side of the map that another place has. The list is in the folder of its model.
    void CheckSide() const {
        const Dictionary quest = DictionaryAt(file.Tree().AsDictionary(), "quest");
        const Value *const model = quest ? quest.Find("className") : nullptr;
        if (!model || !plan.HasPlace())
            return;
        constexpr std::string_view onTheRight[] = {"extra", "game"};
        const bool isRight = std::ranges::find_first_of(plan.groups, onTheRight) != plan.groups.end();
        const std::string_view right = isRight ? "rightBadges" : "leftBadges";
        const std::string_view wrong = isRight ? "leftBadges" : "rightBadges";
        const std::string asset = Format("/{0}.json", model->AsText());
        for (const KnownNames::File &other : known.Files())
            if (const std::string lists = other.name.substr(0, other.name.rfind('/')) + "/lists/";
                other.name.ends_with(asset) && known.Find(Format("{0}{1}.json", lists, wrong)))
                Report(Format("For this place, {0}{1}.json has to be called {2}.json", lists, wrong, right),
                       {"groups"});
    }

    // --- Impossible numbers ---

    void CheckNumbers(const Value &value) {
        Each(value, [&](std::string_view key, const Value &member) {
            if (!member.IsNumber())
                CheckNumbers(member);
            else if (value.IsDictionary())
                CheckNumber(value.AsDictionary(), key, Convert<double>(member));
        });
    }

    void CheckNumber(const Dictionary &around, std::string_view key, double number) {
        if (number < 0 && Contains(ToLower(key), "duration"))
            Report("A duration can't be negative");
        CheckRange(around, "startTime", "endTime", key, number);
        CheckRange(around, "from", "to", key, number);
        // "maxPosition" is inclusive, unlike the other ends of ranges.
        CheckRange(around, "minPosition", "maxPosition", key, number + 1);
    }

    void CheckRange(const Dictionary &around, std::string_view first, std::string_view last, std::string_view key,
                    double end) const {
        const Value *const start = key == last ? around.Find(first) : nullptr;
        if (start && start->IsNumber() && end <= Convert<double>(*start))
            Report(Format("Nothing lies between \"{0}\" and \"{1}\"", first, last));
    }

    // --- Quests ---

    void CheckQuest(const Value &quest) {
        if (quest.IsDictionary())
            CheckData(quest.AsDictionary());
        // A quest in another game uses that game's names, which aren't known here.
        isOfThisGame = !quest.IsDictionary() || !quest.AsDictionary().Has("xPromoGameId");
        NameSet outside = declared;
        if (quest.IsDictionary())
            if (const Dictionary variables = DictionaryAt(quest.AsDictionary(), "vars"))
                for (const auto &[key, value] : variables)
                    declared.emplace(key);
        CheckPart("A quest", "quest", quest, [&](std::string_view key, const Value &value) {
            if (key == "unlock" || key == "expiration")
                CheckRequirement(value);
            else if (key == "completion")
                EachIn("\"completion\"", value, [&](auto, const Value &requirement) { CheckRequirement(requirement); });
            else if (key == "vars")
                EachIn("\"vars\"", value, [&](auto, const Value &variable) {
                    CheckPart("A variable", "quest/vars/*", variable,
                              [&](std::string_view part, const Value &expression) {
                                  if (part == "value")
                                      CheckExpression(expression);
                              });
                });
            else if (key == "rewards")
                EachIn("\"rewards\"", value, [&](auto, const Value &reward) {
                    CheckPart("A reward", "quest/rewards/*", reward, [&](std::string_view part, const Value &setting) {
                        if (part == "source")
                            CheckExpression(setting);
                        else
                            CheckSetting(part, setting);
                    });
                });
            else
                CheckSetting(key, value);
        });
        declared = std::move(outside);
        isOfThisGame = true;
    }

    void CheckRequirement(const Value &requirement) {
        CheckPart("A requirement", "quest/completion/*", requirement, [&](std::string_view key, const Value &value) {
            if ((key == "eval" && value != Value("installed")) || key == "progress")
                CheckExpression(value);
            // A text such as "{n}" is a placeholder, which the backend replaces by a number.
            else if (key == "target" && !TryConvert<int64_t>(value) &&
                     !(value.IsText() && value.AsText().starts_with('{')))
                Report("A target has to be a number");
        });
    }

    template <typename Check>
    void EachIn(std::string_view owner, const Value &value, Check check) {
        if (value.IsDictionary())
            Each(value, check);
        else
            Report(Format("{0} has to be a dictionary", owner));
    }

    template <typename Check>
    void CheckPart(std::string_view owner, std::string_view part, const Value &value, Check check) {
        const std::vector<std::string_view> keys = StandIns::KeysOfPart(part);
        EachIn(owner, value, [&](std::string_view key, const Value &member) {
            if (std::ranges::count(keys, key) > 0)
                return check(key, member);
            Report(Format("{0} has no key \"{1}\"{2}", owner, key, SuggestionFrom(keys, key)));
        });
    }

    void CheckExpression(const Value &value) {
        if (!value.IsText())
            return Report("This has to be an expression");
        std::string expression(value.AsText());
        for (const std::string_view mark : {"{id}", "{next}", "{n}"})
            expression = Replace(expression, mark, "1");
        bool isRunning = false;
        try {
            // Runs the expression, since only that finds missing operands. There is no data, so all its variables are
            // null.
            static const gs::system::DefaultTimeService time;
            gs::expr::Engine engine(time);
            engine.load(gs::expr::EngineParser().parse(expression));
            isRunning = true;
            engine.evaluate(Dictionary(), Dictionary(), false);
        } catch (const Error &error) {
            // Reports errors of the parser, and missing operands. Other errors may only come from the variables, which
            // are all null here.
            if (!isRunning || Contains(error.Message(), "Stack underflow"))
                return Report(Format("\"{0}\" is no expression: {1}", expression, error.Message()));
        }
        bool isQuoted = false;
        std::string_view outer;
        for (size_t at = 0; at < expression.size(); ++at) {
            isQuoted ^= expression[at] == '"';
            size_t end = at;
            while (end < expression.size() && IsNameCharacter(expression[end]))
                ++end;
            if (end == at)
                continue;
            const std::string_view name = std::string_view(expression).substr(at, end - at);
            const bool isInside = at > 0 && expression[at - 1] == '.';
            if (isOfThisGame && !isQuoted && isInside && outer == "stats")
                CheckStat(name);
            else if (!isQuoted && std::isdigit(uint8_t(name[0])) == 0)
                CheckName(name);
            outer = isInside ? "" : name;
            at = end - 1;
        }
    }

    // Reports an unknown name in "stats", with which a requirement would never be met.
    void CheckStat(std::string_view name) const {
        if (std::ranges::count(STATS_NAMES, name) == 0)
            Report(Format("The player's \"stats\" have no \"{0}\"{1}", name, SuggestionFrom(STATS_NAMES, name)));
    }

    // --- User events ---

    void CheckUserEvent(const Value &event) {
        DeclareTables(event);
        const EventModel *const model = CheckModel(event.AsDictionary());
        if (!model || model->isForUserEvents)
            CheckData(event.AsDictionary());
        const List types = Lenient<List>(DictionaryAt(event.AsDictionary(), "scoring"), "types").value_or(List());
        CheckPart("A user event", "userEvent", event, [&](std::string_view key, const Value &value) {
            if (key == "scoring")
                CheckPart("\"scoring\"", "userEvent/scoring", value, [&](auto, const Value &listed) {
                    Each(listed, [&](auto, const Value &type) { CheckScore(type, model); });
                });
            else if (key == "pvp")
                CheckPart("\"pvp\"", "userEvent/pvp", value, [](auto, const Value &) {});
            else if (key == "rewards")
                Each(value, [&](auto, const Value &reward) {
                    CheckPart("A reward", "userEvent/rewards/*", reward,
                              [&](std::string_view part, const Value &setting) { CheckSetting(part, setting); });
                    CheckScores(DictionaryAt(reward.AsDictionary(), "atScores"), types);
                });
            else
                CheckSetting(key, value);
        });
    }

    // Reports a user event without a model of its own, since it would never appear. Returns null if the model's name is
    // unknown, which CheckSetting() reports.
    const EventModel *CheckModel(const Dictionary &event) const {
        const Dictionary data = DictionaryAt(event, "data");
        const Value *const name = data ? data.Find("className") : nullptr;
        if (!name)
            Report("A user event needs a \"className\" in its \"data\", or it never appears",
                   data ? std::vector<std::string>{"data"} : std::vector<std::string>());
        const EventModel *const model = name && name->IsText() ? models.Find(name->AsText()) : nullptr;
        if (model && !model->isForUserEvents)
            Report(Format("\"{0}\" is no model of user events, so this event never appears", name->AsText()),
                   {"data", "className"});
        return model;
    }

    // Reports a type of score that this event never counts, since nobody could win the prizes for it.
    void CheckScore(const Value &type, const EventModel *model) const {
        if (type.IsText() && !scores.contains(type.AsText()) && !(model && model->scores.contains(type.AsText())))
            Report(Format("Nothing counts \"{0}\"{1}", type.AsText(), SuggestionFrom(scores, type.AsText())));
    }

    // --- Competitions ---

    void CheckCompetition(const Value &competition) {
        CheckData(competition.AsDictionary());
        CheckPart("A competition", "competition", competition, [&](std::string_view key, const Value &value) {
            if (key != "finalRewards" && key != "intermediateRewards")
                return CheckSetting(key, value);
            const std::string part = Format("competition/{0}/*", key);
            Each(value, [&](auto, const Value &reward) {
                CheckPart("A prize", part, reward, [&](std::string_view inner, const Value &setting) {
                    if (inner != "rewards")
                        return;
                    Each(setting, [&](auto, const Value &item) {
                        CheckPart("A reward", part + "/rewards/*", item,
                                  [&](std::string_view own, const Value &of) { CheckSetting(own, of); });
                    });
                });
            });
        });
    }

    // Adds the keys in the event's own tables to the names that it may refer to.
    void DeclareTables(const Value &settings) {
        if (IsTable(settings))
            for (const auto &[name, item] : settings.AsDictionary())
                declared.emplace(name);
        Each(settings, [&](auto, const Value &item) { DeclareTables(item); });
    }

    void CheckScores(const Dictionary &scores, const List &types) {
        for (const auto &[type, score] : scores ? scores : Dictionary())
            if (type != "minPosition" && type != "maxPosition" && std::ranges::count(types, Value(type)) == 0)
                Report(Format("\"{0}\" is none of the event's scoring types", type));
    }

    // --- Settings ---

    // Checks "data" with the event model that "className" names. In user events, "className" is inside "data",
    // otherwise beside it.
    void CheckData(const Dictionary &definition) {
        const Dictionary data = DictionaryAt(definition, "data");
        const Value *model = definition.Find("className");
        if (data && !model)
            model = data.Find("className");
        const EventModel *const found = data && model && model->IsText() ? models.Find(model->AsText()) : nullptr;
        if (!found)
            return;
        for (const Kelvane::CommonSdk::SettingSlip &slip : found->FindSlips(data)) {
            std::vector<std::string> place = slip.path;
            place.insert(place.begin(), "data");
            if (slip.isUnknown || slip.isInItem || !isStart)
                Report(slip.ToString(), place);
        }
        if (found->isDeclared)
            dataWithKnownKeys = data;
    }

    // Whether a folder that names this model has a slip in its list of models. That slip is reported already, and may
    // be why the model is unknown.
    bool IsLostInItsList(std::string_view model) const {
        return std::ranges::any_of(known.Files(), [&](const KnownNames::File &list) {
            const std::string folder = list.name.substr(0, list.name.rfind("lists/"));
            return list.name.ends_with("Models.json") && list.HasSlips() &&
                   std::ranges::any_of(known.Files(), [&](const KnownNames::File &file) {
                       return file.name.starts_with(folder) && file.Quotes({model});
                   });
        });
    }

    void CheckSetting(std::string_view key, const Value &value) {
        if (key == "className") {
            const std::string_view model = value.AsText();
            if (!models.Names().contains(model) && !IsLostInItsList(model))
                Report(Format("There is no model \"{0}\" in any list of models{1}", model,
                              SuggestionFrom(models.Names(), model)));
        } else if (key == "clientExpr") {
            CheckExpression(value);
        } else if (key == "deepLinkKey") {
            const NameSet links = known.NamesBehind(key, "lists/deepLinks.json");
            if (!links.contains(value.AsText()))
                Report(Format("No link is called \"{0}\"{1}", value.AsText(), SuggestionFrom(links, value.AsText())));
        } else if (key == "id" && value.IsText() && known.Has(std::string(value.AsText()) + "_question")) {
            // Nothing to check: this is the id of a question, with which the keys of its texts begin.
        } else if (std::ranges::count(freeTexts, key) > 0) {
            // Any text is allowed.
        } else if (!value.IsText()) {
            CheckSettings(value);
        } else if (LooksLikeName(value.AsText())) {
            CheckName(value.AsText());
        }
    }

    void CheckSettings(const Value &settings) {
        const bool namesAreFree =
            IsTable(settings) || (settings.IsDictionary() && settings.AsDictionary() == dataWithKnownKeys);
        Each(settings, [&](std::string_view key, const Value &value) {
            if (settings.IsDictionary() && !namesAreFree)
                CheckName(key);
            CheckSetting(key, value);
        });
    }

    static bool LooksLikeName(std::string_view text) {
        return !text.empty() && std::isalpha(uint8_t(text[0])) != 0 && text.find_first_of(" {") == text.npos;
    }

    void CheckName(std::string_view wanted) {
        if (!known.Has(wanted) && !declared.contains(wanted))
            Report(Format("Nothing is called \"{0}\"{1}", wanted, known.Suggestion(wanted)));
    }

    const Plan &plan;
    const std::vector<Plan> &plans;
    const KnownNames &known;
    const EventModels &models;
    // The names of the scores that any user event can use.
    const NameSet &scores;
    const bool isStart;
    // False within a quest in another game, whose names aren't known here.
    bool isOfThisGame = true;
    // The settings of the event that is being checked, if its model declares all of their keys.
    Dictionary dataWithKnownKeys = nullptr;
    // Names that are allowed besides the known ones: those of the calendar's entries, and those that the checked entry
    // itself declares.
    NameSet declared;
};

// Returns the names of all scores: those in the code, and those in designers' files, many of them named after a block,
// a blocker or a booster.
NameSet ScoresOfCoordinators(const KnownNames &known) {
    constexpr std::string_view keys[] = {"id", "attemptCoordinatorId", "blockName", "blockerName", "boosterId"};
    NameSet scores(std::begin(ProgressCoordinatorIds::ALL), std::end(ProgressCoordinatorIds::ALL));
    for (const KnownNames::File &file : known.Files()) {
        if (std::ranges::none_of(file.quoted, [](auto text) { return text.ends_with("ProgressCoordinator"); }))
            continue;
        for (size_t i = 1; i < file.quoted.size(); ++i) {
            if (std::ranges::count(keys, file.quoted[i - 1]) > 0)
                scores.emplace(file.quoted[i]);
            else if (i > 1 && file.quoted[i - 1] == "variantName")
                scores.insert(std::string(file.quoted[i - 2]).append(file.quoted[i]));
        }
    }
    return scores;
}

}

void CheckCalendar(const KnownNames &known, bool isStart) {
    const EventModels models;
    const NameSet scores = ScoresOfCoordinators(known);
    std::vector<Plan> plans;
    for (const KnownNames::File *const file : known.FilesByAge())
        if (file->IsIn("backend/calendar"))
            plans.emplace_back(*file);
    CheckClashes(plans);
    for (const Plan &plan : plans) {
        try {
            EntryCheck(plan, plans, known, models, scores, isStart).Run();
        } catch (const Error &) {
            // The backend itself reports an invalid entry.
        }
    }
}

}
