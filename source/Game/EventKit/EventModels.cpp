/*
 * Works out which settings each event model in the content may have, and reports where the
 * settings written for an event don't match. The constructor of EventModels goes through the
 * listed assets, reads their JSON files and passes the classes named there to EventModel::Add,
 * which collects the marks of these classes and their bases. EventModel::FindSlips then compares
 * settings with the marks in passes that share one list of slips: names and types first, then
 * rewards, and last a trial construction of the records. Later passes look at what earlier ones
 * found, so their order matters.
 */
#include "Game/EventKit/EventModels.h"

#include "Game/EventKit/EventScores.h"
#include "Game/EventKit/EventSettings.h"

#include "CommonSdk/Data/Members.h"
#include "Engine/LiveEvents/ModelLists.h"
#include "Foundation/Conversion.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Suggestions.h"
#include "Foundation/Text.h"
#include "Hostside/Device/ContentFolder.h"

namespace Tarrowby {

using Kelvane::CommonSdk::NameOfKind;
using Kelvane::CommonSdk::SettingSlip;

// --- One model ---

void EventModel::Add(const Type &type) {
    for (const Type *base = &type; base; base = base->BaseType()) {
        // Two classes of a model may share a base, so a mark is added only if its address isn't in
        // the list yet. Otherwise AddWhatIsMissing, which doesn't look for duplicates, would
        // report the same record twice.
        if (const auto *mark = base->OwnMarks().Find<EventSettings>(); mark && std::ranges::count(marks, mark) == 0)
            marks.push_back(mark);
        if (const auto *mark = base->OwnMarks().Find<EventScores>())
            scores.insert(mark->names.begin(), mark->names.end());
    }
}

// Returns a copy of the settings for checks, with 1 in place of each placeholder, such as "{drawn}". The calendar fills
// in the real numbers later.
static Value WithoutMarks(const Value &settings) {
    // Works on a clone because the lambda overwrites values in place, and the caller's settings
    // must keep their placeholders. A text is replaced as a whole if it starts and ends with a
    // brace: "{drawn}" becomes 1, but "{drawn} wins" stays a text.
    Value filledIn = settings.Clone();
    const auto fill = [](const auto &self, Value &value) -> void {
        if (value.IsDictionary())
            for (const auto &[key, member] : value.AsDictionary())
                self(self, member);
        else if (value.IsList())
            for (Value &item : value.AsList())
                self(self, item);
        else if (value.IsText() && value.AsText().starts_with('{') && value.AsText().ends_with('}'))
            value = 1;
    };
    fill(fill, filledIn);
    return filledIn;
}

std::vector<SettingSlip> EventModel::FindSlips(const Dictionary &written) const {
    const Dictionary settings = WithoutMarks(written).AsDictionary();
    std::vector<SettingSlip> slips = FindSlips(settings, marks, namedByFile);
    std::vector<std::string> path;
    AddSlipsOfRewards(settings, path, slips);
    // Constructs the records only if no slip concerns the event as a whole. A value of the wrong
    // type could make a constructor throw, too, and the same mistake would be told twice. Unknown
    // settings and faulty items don't prevent this step.
    if (std::ranges::all_of(slips, [](const SettingSlip &slip) { return slip.isUnknown || slip.isInItem; }))
        AddWhatIsMissing(settings, slips);
    // Without a mark on the model's own class, the list of known names may be incomplete, so a
    // name that isn't in it proves nothing. This also drops unknown names inside items.
    if (!isDeclared)
        std::erase_if(slips, &SettingSlip::isUnknown);
    return slips;
}

// Compares one level of settings with the marks. "unknown" starts with all keys and shrinks as
// marks and records claim them; "names" collects the known names, for suggestions and to check
// each setting only once. "insides" gathers the nested marks of a key from all classes before
// anything inside is checked, so a nested name that only one of two classes reads still counts as
// known.
std::vector<SettingSlip> EventModel::FindSlips(const Dictionary &settings,
                                               const std::vector<const EventSettings *> &marks,
                                               const std::set<std::string, std::less<>> &alsoKnown) {
    std::vector<SettingSlip> slips;
    std::set<std::string, std::less<>> names, unknown;
    std::map<std::string, std::vector<const EventSettings *>> insides;
    for (const auto &[key, value] : settings)
        unknown.emplace(key);
    for (const EventSettings *mark : marks) {
        for (const EventSettings::Setting &setting : mark->settings) {
            // Another class may read the same setting, and its slip is to be reported only once.
            const bool isNew = names.insert(setting.key).second;
            for (const auto &[key, value] : settings) {
                // "*" takes only keys that nothing has claimed so far, so the order of the marks
                // and of their settings counts. With "maxScaleIncreasePercent" named before "*",
                // the settings { "maxScaleIncreasePercent": 2.5, "1": 30 } leave just "1" to "*".
                if (key != setting.key && (setting.key != "*" || !unknown.contains(key)))
                    continue;
                unknown.erase(std::string(key));
                // Null fits every type, but it has no inside to check: AddSlipsInside would report
                // it as not being a dictionary.
                if (isNew && !setting.fits(value))
                    slips.push_back(
                        {{std::string(key)}, Format("expected {0}, found {1}", setting.expected, NameOfKind(value))});
                else if (setting.inside && !value.IsNull())
                    insides[std::string(key)].push_back(setting.inside.get());
            }
        }
        for (const EventSettings::Record &record : mark->records) {
            if (!record.type)
                continue;
            // With the field names in "names", a later mark that lists the same key by Has doesn't
            // check its value again.
            record.type().ObjectIn(nullptr).Class().ForEachField([&](const Field &field) { names.insert(field.name); });
            std::set<std::string, std::less<>> notInRecord;
            for (const SettingSlip &slip : record.read(settings)) {
                if (slip.isUnknown && slip.path.size() == 1)
                    notInRecord.insert(slip.path[0]);
                else if (std::ranges::count(slips, slip.path, &SettingSlip::path) == 0)
                    slips.push_back(slip);
            }
            // A key stays unknown only if this record doesn't read it either. For example, with
            // the keys a, b and c, a record that reads a leaves b and c, and a second one that
            // reads b leaves only c.
            std::erase_if(unknown, [&](const std::string &key) { return !notInRecord.contains(key); });
        }
    }
    for (const std::string &key : unknown)
        if (!alsoKnown.contains(key))
            slips.push_back({{key}, "", true});
    // Must run before AddSlipsInside. The slips from there already have suggestions made from the
    // names of their own level, and their longer paths would make this loop replace the text with
    // one that has no suggestion.
    for (SettingSlip &slip : slips)
        if (slip.isUnknown)
            slip.problem = Format("There is no setting \"{0}\"{1}", slip.path.back(),
                                  slip.path.size() == 1 ? SuggestionFrom(names, slip.path[0]) : "");
    for (const auto &[key, inside] : insides)
        AddSlipsInside(settings[key], inside, {key}, slips);
    return slips;
}

// Goes through lists of any depth until it reaches dictionaries, and checks each of these as a
// level of its own. The slips come back with paths relative to the dictionary, so the path that
// led here is put in front: "goal" in an item of "tasks" becomes "tasks", the index, "goal".
void EventModel::AddSlipsInside(const Value &value, const std::vector<const EventSettings *> &marks,
                                const std::vector<std::string> &path, std::vector<SettingSlip> &slips) {
    if (value.IsList()) {
        Kelvane::CommonSdk::ForEachMember(value, [&](std::string_view index, const Value &item) {
            std::vector<std::string> place = path;
            place.emplace_back(index);
            AddSlipsInside(item, marks, place, slips);
        });
    } else if (!value.IsDictionary()) {
        slips.push_back({path, Format("expected a dictionary, found {0}", NameOfKind(value)), false, true});
    } else {
        // Passes no further known names, since those that the model's file makes up count only at
        // the top level.
        for (SettingSlip &slip : FindSlips(value.AsDictionary(), marks, {})) {
            slip.path.insert(slip.path.begin(), path.begin(), path.end());
            slip.isInItem = true;
            slips.push_back(std::move(slip));
        }
    }
}

// Accepts either pair of names, but not a mixture: "key" with "amount" isn't taken for a reward.
// The test for a dictionary comes first, so "has" is called only on one.
static bool IsReward(const Value &value) {
    const auto has = [&](std::string_view key) { return value.AsDictionary().Has(key); };
    return value.IsDictionary() && ((has("key") && has("quantity")) || (has("type") && has("amount")));
}

// Searches the whole tree by the names of its keys, whether or not a mark describes the place. All
// calls share "path": each member is pushed before its check and popped after it, so the caller
// gets the path back unchanged.
void EventModel::AddSlipsOfRewards(const Value &tree, std::vector<std::string> &path, std::vector<SettingSlip> &slips) {
    Kelvane::CommonSdk::ForEachMember(tree, [&](std::string_view key, const Value &value) {
        path.emplace_back(key);
        constexpr std::string_view numbers[] = {"quantity", "amount", "weight"};
        const bool isNumber = std::ranges::count(numbers, key) > 0;
        const std::string problem = isNumber && !value.IsNull() && !TryConvert<int32_t>(value)
                                        ? Format("expected a number, found {0}", NameOfKind(value))
                                    : key == "rewards" && IsReward(value) ? "expected several rewards, found one"
                                                                          : "";
        // Keeps a slip that FindSlips has already found here, since its text is more exact.
        const auto told = std::ranges::find(slips, path, &SettingSlip::path);
        if (!problem.empty() && told != slips.end()) {
            // Makes the slip count for the whole event, so that FindSlips doesn't go on to
            // construct the records.
            told->isInItem = false;
        } else if (!problem.empty()) {
            // Removes the slips inside this value, which the new slip replaces.
            std::erase_if(slips, [&](const SettingSlip &slip) {
                // True if the slip's path begins with this path. For the path "rewards", the slip
                // at "rewards", "key" goes, and one at "tasks" stays.
                return std::ranges::mismatch(path, slip.path).in1 == path.end();
            });
            slips.push_back({path, problem});
        } else if (!isNumber) {
            AddSlipsOfRewards(value, path, slips);
        }
        path.pop_back();
    });
}

void EventModel::AddWhatIsMissing(const Dictionary &settings, std::vector<SettingSlip> &slips) const {
    for (const EventSettings *mark : marks) {
        for (const EventSettings::Record &record : mark->records) {
            try {
                // The record is thrown away; only the error matters. It ends the construction, so
                // a record adds at most one slip, and the path is empty because the message is
                // about the settings as a whole.
                record.make(settings);
            } catch (const Error &error) {
                slips.push_back({{}, error.Message()});
            }
        }
    }
}

// --- The content's models ---

static Value ReadTree(const std::string &file) {
    // A file that is absent and one that can't be parsed give the same empty result. Callers then
    // find no dictionary and no texts in it.
    const std::optional<std::string> text = FileMemory::Read(ContentFolder() / file);
    try {
        return text ? Json::Parse(*text) : Value();
    } catch (const Error &) {
        // Ignores the error, which is reported when the game loads the file.
        return {};
    }
}

// Items of a list are visited with the key of the list, so "componentDefinitions": ["a", "b"]
// gives two visits with the key "componentDefinitions".
template <typename Visit>
static void ForEachText(const Value &tree, const Visit &visit, std::string_view key = "") {
    if (tree.IsText())
        visit(key, tree.AsText());
    else if (tree.IsDictionary())
        for (const auto &[name, value] : tree.AsDictionary())
            ForEachText(value, visit, name);
    else if (tree.IsList())
        for (const Value &item : tree.AsList())
            ForEachText(item, visit, key);
}

// Looks only at the part after the last dot, or at the whole name if it has none, and adds every
// class with that name, whatever its namespace.
static void AddClass(EventModel &model, std::string_view name) {
    for (const Type *type : Foundation::Detail::TypesNamed(name.substr(name.rfind('.') + 1)))
        model.Add(*type);
}

EventModels::EventModels() {
    // These come first because Add keeps the first model for a name: an asset in both lists stays
    // marked as one for user events.
    for (const std::string &asset : Norvex::ListedModels("gemModels"))
        Add(asset, true);
    for (const std::string &asset : Norvex::ListedModels())
        Add(asset, false);
}

void EventModels::Add(const std::string &asset, bool isForUserEvents) {
    const size_t hash = asset.find('#');
    // For example, "quests/Race#hard" is read from "quests/Race.json", gets the name "hard", and
    // has its definition under the key "#hard".
    Value tree = ReadTree(asset.substr(0, hash) + ".json");
    const auto model = std::make_shared<EventModel>();
    model->isForUserEvents = isForUserEvents;
    names.insert(asset.substr(asset.find_last_of("/#") + 1));
    // Registers the model before its file is examined, so an asset with an unreadable file is
    // still a known name. It then has no marks, and isDeclared stays false.
    models.try_emplace(asset.substr(asset.find_last_of("/#") + 1), model);
    if (!tree.IsDictionary())
        return;
    const Dictionary file = tree.AsDictionary();
    if (hash != asset.npos)
        tree = file.Has(asset.substr(hash)) ? file[asset.substr(hash)] : Value();
    const Value *const type = tree.IsDictionary() ? tree.AsDictionary().Find("type") : nullptr;
    if (type && type->IsText()) {
        const std::string name(type->AsText().substr(type->AsText().rfind('.') + 1));
        names.insert(name);
        // If several assets have the same class, the class name leads to the first of them. The
        // others are found by their asset names.
        models.try_emplace(name, model);
        for (const Type *known : Foundation::Detail::TypesNamed(name))
            model->isDeclared |= known->OwnMarks().Find<EventSettings>() != nullptr;
    }
    // Collects the classes of the model and its components, and the names of settings that the file mentions. A
    // component may also come from a file that several models share.
    ForEachText(file, [&](std::string_view key, std::string_view text) {
        // Walks the whole file, not only the part after "#", so definitions elsewhere in the same
        // file are covered and a reference that starts with "#" needs no reading. From a shared
        // file only the classes are taken, and its own references aren't followed.
        if (key == "type")
            AddClass(*model, text);
        else if (key.ends_with("ConfigOverride") || key == "configId")
            model->namedByFile.emplace(text);
        else if (key == "componentDefinitions" && !text.starts_with('#'))
            ForEachText(ReadTree(std::string(text.substr(0, text.find('#'))) + ".json"),
                        [&](std::string_view sharedKey, std::string_view shared) {
                            if (sharedKey == "type")
                                AddClass(*model, shared);
                        });
    });
}

// The pointer stays valid as long as this object, since no model is removed or replaced after the
// constructor.
const EventModel *EventModels::Find(std::string_view name) const {
    const auto found = models.find(name);
    return found == models.end() ? nullptr : found->second.get();
}

std::vector<SettingSlip> EventModels::FindSlips(std::string_view model, const Dictionary &settings) const {
    const EventModel *const found = Find(model);
    // An empty result can also mean that the model is unknown; Find tells the two cases apart.
    return found ? found->FindSlips(settings) : std::vector<SettingSlip>();
}

}
