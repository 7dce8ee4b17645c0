/*
 * Looks through the calendar's JSON files for misspelt names, unknown keys and broken expressions,
 * and reports each as a content error with its file and line. It first gathers the names that the
 * code and the other content quote, then the names of all entries, and only then checks the
 * entries one by one, since they may refer to each other. An entry's tree is walked from the top,
 * and the key decides how a value is checked. The walk keeps the path to the current value, from
 * which a report finds its line.
 */
#include "Application/CalendarCheck.h"

#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/system/TimeService.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Frames/Console.h"

// A line for each: cmake/quote-names.sh.
extern const char quotedNames[];

namespace Tarrowby {

namespace fs = std::filesystem;

namespace {

using OwnNames = std::set<std::string, std::less<>>;

// The cast matters: a negative char is not a valid argument for isalnum.
bool IsNameCharacter(char character) { return std::isalnum(uint8_t(character)) != 0 || character == '_'; }

// How many letters have to be changed, added or taken away.
size_t Distance(std::string_view from, std::string_view to) {
    // A single row of the usual table is enough. Before each round row[j] is the distance from the
    // first i letters of one name to the first j of the other, so it starts as 0, 1, 2 and so on.
    std::vector<size_t> row(to.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (size_t i = 0; i < from.size(); ++i) {
        // Keeps the value up and to the left, which the row itself has already overwritten by the
        // time it is needed. "tier" to "tiar" ends at 1, for the one letter that differs.
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < to.size(); ++j)
            diagonal = std::exchange(row[j + 1],
                                     std::min({row[j] + 1, row[j + 1] + 1, diagonal + (from[i] == to[j] ? 0 : 1)}));
    }
    return row.back();
}

std::string_view WithoutNumber(std::string_view name) {
    // "tier3" becomes "tier". For digits alone nothing is found, and npos + 1 wraps to 0, which
    // leaves an empty name.
    return name.substr(0, name.find_last_not_of("0123456789") + 1);
}

// "; did you mean ...?", if one of the names can be meant.
template <typename Names>
std::string SuggestionFrom(const Names &names, std::string_view wrong) {
    // Two changes are allowed for short names and a quarter of the length for long ones: 2 for 5
    // letters, 5 for 20.
    const size_t most = std::max<size_t>(2, wrong.size() / 4);
    // By distance, then by length.
    std::tuple<size_t, size_t, std::string_view> nearest(most + 1, 0, "");
    for (const std::string_view name : names) {
        // The distance is never less than the difference in length, so this spares the costly
        // comparison for names that can't be near enough.
        const size_t longer = std::max(name.size(), wrong.size()) - std::min(name.size(), wrong.size());
        if (longer <= most && name.size() > 2)
            nearest = std::min(nearest, std::tuple(Distance(wrong, name), longer, name));
    }
    return std::get<0>(nearest) <= most ? Format("; did you mean \"{0}\"?", std::get<2>(nearest)) : "";
}

// All that the code or the rest of the content quotes, so that a reference can be told from a misspelt one.
class KnownNames {
public:
    static constexpr std::string_view calendarFolder = "backend/calendar";

    KnownNames() {
        const std::string_view code = quotedNames;
        // One name a line. At the last one find gives npos, substr stops at the end of the text,
        // and the loop ends.
        for (size_t start = 0, end = 0; end != code.npos; start = end + 1)
            Add(code.substr(start, (end = code.find('\n', start)) - start));
        for (const fs::directory_entry &entry : fs::recursive_directory_iterator(ContentFolder())) {
            const fs::path path = entry.path().lexically_relative(ContentFolder());
            // Folders and files of other kinds come by here, too, and are known by their path
            // without the extension.
            Add(texts.emplace_back((path.parent_path() / path.stem()).string()));
            // The calendar's own files don't vouch for what they quote, or each misspelt name
            // would prove itself.
            if (path.extension() == ".json" && path.parent_path() != calendarFolder)
                AddQuoted(texts.emplace_back(ReadFile(entry.path())));
            if (path.parent_path().filename() == "lists" && path.stem().string().ends_with("Models"))
                Guarded([&] { AddModels(Json::Parse(texts.back())); });
        }
    }

    // Names that differ by their number are one name: "tier3" is known where "tier1" is.
    bool Has(std::string_view name) const { return names.contains(name) || names.contains(WithoutNumber(name)); }
    std::string Suggestion(std::string_view wrong) const { return SuggestionFrom(names, wrong); }
    const OwnNames &EventModels() const { return models; }

private:
    // Keeps views only, so the text has to outlive the set. "icons/tier3" adds itself,
    // "icons/tier" and "tier3".
    void Add(std::string_view name) {
        names.insert(name);
        if (!name.empty() && std::isdigit(uint8_t(name.back())) != 0)
            names.insert(WithoutNumber(name));
        if (const size_t separator = name.find_last_of("/#"); separator != name.npos)
            names.insert(name.substr(separator + 1));
    }
    void AddQuoted(std::string_view text) {
        // Takes whatever stands between quotes, keys as well as values, without parsing, so a file
        // that is not valid JSON still adds its names.
        for (size_t start = text.find('"'); start != text.npos; start = text.find('"', start)) {
            size_t end = text.find('"', ++start);
            // An escaped quote does not end the text.
            while (end != text.npos && text[end - 1] == '\\')
                end = text.find('"', end + 1);
            if (end == text.npos)
                return;
            Add(text.substr(start, end - start));
            // Steps over the closing quote, which would otherwise open the next text.
            start = end + 1;
        }
    }

    // The calendar names a model by its asset or by its class.
    void AddModels(const Value &value) {
        // Searches lists and dictionaries to any depth; a text with a slash in it is taken for an
        // asset.
        if (value.IsList()) {
            for (const Value &item : value.AsList())
                AddModels(item);
        } else if (value.IsDictionary()) {
            for (const auto &[key, member] : value.AsDictionary())
                AddModels(member);
        } else if (value.IsText() && Contains(value.AsText(), "/")) {
            const std::string asset(value.AsText());
            // For "events/Race#Big" this adds "Big", and the file read next is "events/Race.json".
            // If that has the type "Game.RaceModel", "RaceModel" is added as well.
            models.insert(asset.substr(asset.find_last_of("/#") + 1));
            const Value tree = Json::Parse(ReadFile(ContentFolder() / (asset.substr(0, asset.find('#')) + ".json")));
            if (const Value *type = tree.AsDictionary().Find("type"))
                models.insert(Split(type->AsText(), '.').back());
        }
    }

    // What the names lie in.
    std::deque<std::string> texts;
    // Views into the texts above, which lie in a deque because its strings stay where they are as
    // more are added. A copy of this object would still point into the first one, so it is handed
    // on by reference.
    std::unordered_set<std::string_view> names;
    OwnNames models;
};

// One entry, from its whole tree down. The path leads to the value that is being looked at.
class EntryCheck {
public:
    EntryCheck(const KnownNames &known, const OwnNames &entries, const fs::path &file)
        : known(known), declared(entries), name(file.filename().string()), text(ReadFile(file)) {}

    void Run() {
        const Dictionary tree = Json::Parse(text).AsDictionary();
        // The names of the subquests are passed along with the main quest, which may refer to
        // them. Each subquest is then checked by itself and does not see the variables of the main
        // one. Of the remaining keys only those that hold a dictionary are looked into.
        Each(tree, [&](std::string_view key, const Value &value) {
            if (key == "quest")
                CheckQuest(value, TreeIn(tree, "subquests"));
            else if (key == "subquests")
                Each(value, [&](auto, const Value &quest) { CheckQuest(quest, nullptr); });
            else if (key == "userEvent")
                CheckUserEvent(value);
            else if (key == "once")
                Each(value, [&](std::string_view item, const Value &place) {
                    CheckName(item);
                    CheckExpression(place);
                });
            else if (value.IsDictionary())
                CheckSettings(value);
        });
    }

private:
    // What the parts of a quest's definition may hold.
    static constexpr std::string_view questKeys[] = {
        "unlock",       "recurrence",      "vars",    "completion",     "manualcomplete",
        "expiration",   "expQuestState",   "rewards", "rewardsVersion", "subquests",
        "xPromoGameId", "className",       "data",    "mainQuest",      "std",
        "resettable",   "stateChangeRules"};
    static constexpr std::string_view requirementKeys[] = {"eval", "target", "progress", "label", "contains"};
    static constexpr std::string_view variableKeys[] = {"value", "forceReconfig"};
    static constexpr std::string_view rewardKeys[] = {"type", "amount", "data", "source", "useExpr"};
    // Their texts are free: they only have to differ from those of others.
    static constexpr std::string_view freeTexts[] = {"analyticsId", "ConfigID", "eventType", "label", "timeZone"};

    static Dictionary TreeIn(const Dictionary &tree, std::string_view key) {
        // A null tree and a missing key both give a null dictionary, so callers can ask for one
        // key after another and test only the end.
        const Value *value = tree ? tree.Find(key) : nullptr;
        return value ? value->AsDictionary() : nullptr;
    }

    void Report(const std::string &problem) {
        // The line comes from the current path, so this has to be called while Each is still at
        // the value in question.
        Console::ContentError(
            Format("{0}/{1}:{2}: {3}", KnownNames::calendarFolder, name, Json::LineOf(text, path), problem));
    }

    template <typename Check>
    void Each(const Value &value, Check check) {
        // The path is one step longer just during the check. Items of a list go by their index,
        // "0", "1" and so on; a value that is neither list nor dictionary has nothing to visit. If
        // a check throws, the path is left as it is, but then the whole entry is given up.
        const auto visit = [&](const std::string &key, const Value &item) {
            path.push_back(key);
            check(std::string_view(key), item);
            path.pop_back();
        };
        if (value.IsDictionary()) {
            for (const auto &[key, item] : value.AsDictionary())
                visit(std::string(key), item);
        } else if (value.IsList()) {
            size_t index = 0;
            for (const Value &item : value.AsList())
                visit(std::to_string(index++), item);
        }
    }

    // --- Quests ---

    void CheckQuest(const Value &quest, const Dictionary &subquests) {
        // What a quest names holds only inside it, so the set is put back at the end. All
        // variables and subquests are declared before the first expression is checked, as an
        // expression may stand before them in the file.
        OwnNames outside = declared;
        for (const Dictionary &names : {TreeIn(quest.AsDictionary(), "vars"), subquests})
            for (const auto &[key, value] : names ? names : Dictionary())
                declared.emplace(key);
        CheckKeys("A quest", questKeys, quest, [&](std::string_view key, const Value &value) {
            if (key == "unlock" || key == "expiration")
                CheckRequirement(value);
            else if (key == "completion")
                Each(value, [&](auto, const Value &requirement) { CheckRequirement(requirement); });
            else if (key == "vars")
                Each(value, [&](auto, const Value &variable) {
                    CheckKeys("A variable", variableKeys, variable,
                              [&](std::string_view part, const Value &expression) {
                                  if (part == "value")
                                      CheckExpression(expression);
                              });
                });
            else if (key == "rewards")
                Each(value, [&](auto, const Value &reward) {
                    CheckKeys("A reward", rewardKeys, reward,
                              [&](std::string_view part, const Value &setting) { CheckSetting(part, setting); });
                });
            else
                CheckSetting(key, value);
        });
        declared = std::move(outside);
    }

    void CheckRequirement(const Value &requirement) {
        CheckKeys("A requirement", requirementKeys, requirement, [&](std::string_view key, const Value &value) {
            // "installed" is a fixed word here and not an expression. The other permitted keys are
            // accepted without a look at their values.
            if ((key == "eval" && value != Value("installed")) || key == "progress")
                CheckExpression(value);
        });
    }

    template <typename Check>
    void CheckKeys(std::string_view owner, std::span<const std::string_view> keys, const Value &value, Check check) {
        // An unknown key is reported and its value skipped, as nothing tells how to check it.
        // Suggestions come from the permitted keys alone.
        Each(value, [&](std::string_view key, const Value &member) {
            if (std::ranges::count(keys, key) > 0)
                return check(key, member);
            Report(Format("{0} has no key \"{1}\"{2}", owner, key, SuggestionFrom(keys, key)));
        });
    }

    void CheckExpression(const Value &value) {
        if (!value.IsText())
            return Report("This has to be an expression");
        std::string expression(value.AsText());
        // Placeholders are filled in so that the text can be parsed: "race{id}" becomes "race1",
        // which is known wherever "race" is.
        for (const std::string_view mark : {"{id}", "{next}", "{n}"})
            expression = Replace(expression, mark, "1");
        // Parts errors of parsing and loading, which are all reported, from those of the run. A
        // reported expression is left at once, without a check of its names.
        bool isRunning = false;
        try {
            // A missing operand shows only when it runs; without any data all else is null.
            static const gs::system::DefaultTimeService time;
            gs::expr::Engine engine(time);
            engine.load(gs::expr::EngineParser().parse(expression));
            isRunning = true;
            engine.evaluate(Dictionary(), Dictionary(), false);
        } catch (const Error &error) {
            // What null can't do says nothing.
            if (!isRunning || Contains(error.Message(), "Stack underflow"))
                return Report(Format("\"{0}\" is no expression: {1}", expression, error.Message()));
        }
        // Goes through the words outside quotes. In has("gold", tier2) these are "has" and
        // "tier2", so names of functions have to be known as well; what starts with a digit is a
        // number.
        bool isQuoted = false;
        for (size_t at = 0; at < expression.size(); ++at) {
            isQuoted ^= expression[at] == '"';
            size_t end = at;
            while (end < expression.size() && IsNameCharacter(expression[end]))
                ++end;
            if (end == at)
                continue;
            if (!isQuoted && std::isdigit(uint8_t(expression[at])) == 0)
                CheckName(std::string_view(expression).substr(at, end - at));
            // The loop adds one, so it goes on right behind the word and doesn't miss a quote that
            // stands there.
            at = end - 1;
        }
    }

    // --- User events ---

    void CheckUserEvent(const Value &event) {
        const Dictionary scoring = TreeIn(event.AsDictionary(), "scoring");
        const Value *types = scoring ? scoring.Find("types") : nullptr;
        // Without scoring types the scores of the rewards can't be compared and go through the
        // general check only.
        Each(event, [&](std::string_view key, const Value &value) {
            CheckSetting(key, value);
            if (key == "rewards" && types)
                Each(value, [&](auto, const Value &reward) {
                    CheckScores(TreeIn(reward.AsDictionary(), "atScores"), types->AsList());
                });
        });
    }

    void CheckScores(const Dictionary &scores, const List &types) {
        // The two positions are allowed in any event. A problem is reported at the line of the
        // reward, since the path goes no deeper here.
        for (const auto &[type, score] : scores ? scores : Dictionary())
            if (type != "minPosition" && type != "maxPosition" && std::ranges::count(types, Value(type)) == 0)
                Report(Format("\"{0}\" is none of the event's scoring types", type));
    }

    // --- Settings, which only their models know ---

    void CheckSetting(std::string_view key, const Value &value) {
        // The order of the cases matters: a model and an expression are texts, too, and would
        // otherwise be checked as plain names. Numbers end up in CheckSettings, which finds
        // nothing to visit in them.
        if (key == "className") {
            const std::string_view model = value.AsText();
            if (!known.EventModels().contains(model))
                Report(Format("There is no model \"{0}\" in any list of models{1}", model,
                              SuggestionFrom(known.EventModels(), model)));
        } else if (key == "clientExpr") {
            CheckExpression(value);
        } else if (!value.IsText()) {
            CheckSettings(value);
        } else if (std::ranges::count(freeTexts, key) == 0 && LooksLikeName(value.AsText())) {
            CheckName(value.AsText());
        }
    }

    void CheckSettings(const Value &settings) {
        const bool namesAreFree = IsTable(settings);
        Each(settings, [&](std::string_view key, const Value &value) {
            // The keys of a list are mere indexes. Its texts are still checked: in ["gold",
            // "gems"] both have to be known.
            if (settings.IsDictionary() && !namesAreFree)
                CheckName(key);
            CheckSetting(key, value);
        });
    }

    // Whoever writes a table of like things names them as he likes.
    static bool IsTable(const Value &settings) {
        if (!settings.IsDictionary())
            return false;
        // All values have to be of the same kind. In {"easy": {}, "hard": {}} the keys are free;
        // with "amount": 3 beside them all three are checked.
        const auto holds = [&](ValueKind kind) {
            return std::ranges::all_of(settings.AsDictionary(),
                                       [&](const auto &entry) { return entry.value.Kind() == kind; });
        };
        return holds(ValueKind::Dictionary) || holds(ValueKind::List);
    }

    static bool LooksLikeName(std::string_view text) {
        // "gold_bar" is checked, while "Play now", "3days" and "{id}_bar" are not.
        return !text.empty() && std::isalpha(uint8_t(text[0])) != 0 && text.find_first_of(" {") == text.npos;
    }

    void CheckName(std::string_view wanted) {
        // Names from the calendar have to match exactly; only for known ones may the number
        // differ.
        if (!known.Has(wanted) && !declared.contains(wanted))
            Report(Format("Nothing is called \"{0}\"{1}", wanted, known.Suggestion(wanted)));
    }

    const KnownNames &known;
    // The calendar's entries, and what the quest itself names.
    OwnNames declared;
    // The text is kept as it was read, because the parsed tree alone does not give the lines for
    // the reports.
    const std::string name, text;
    std::vector<std::string> path;
};

}

void CheckCalendar() {
    const fs::path folder = ContentFolder() / KnownNames::calendarFolder;
    if (!exists(folder))
        return;
    // Reads the whole content, so it is built once for all entries, and only if there is a
    // calendar.
    const KnownNames known;
    std::vector<fs::path> files;
    OwnNames entries;
    for (const fs::directory_entry &entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() != ".json")
            continue;
        files.push_back(entry.path());
        // Has to be complete before the first check, or an entry could not name one that comes
        // later.
        entries.insert(entry.path().stem());
    }
    // A directory is listed in no particular order; sorted files give their reports in the same
    // order each time.
    std::ranges::sort(files);
    for (const fs::path &file : files) {
        // Caught for each file, so a broken one does not keep the rest from being checked.
        try {
            EntryCheck(known, entries, file).Run();
        } catch (const Error &) {
            // The calendar itself tells what is no entry at all.
        }
    }
}

}
