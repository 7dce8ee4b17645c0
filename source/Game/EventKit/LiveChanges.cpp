#include "Game/EventKit/LiveChanges.h"

#include "Game/EventKit/EventModels.h"

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Data/LayOver.h"
#include "CommonSdk/Data/Members.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Suggestions.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby::LiveChanges {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::FindOtherKinds;
using Kelvane::CommonSdk::SettingSlip;
using Norvex::AbstractConfigRoot;

namespace {

// The configuration root for changes to user events, as in "userEvents.NAME.SETTING".
constexpr std::string_view USER_EVENTS = "userEvents";

// Roots of the configuration in which any name is allowed. ReadRoot skips them: some have no class that could read
// them, and reading the offline experiments would put the player into groups.
constexpr std::string_view FREE_ROOTS[] = {
    "abGroups", "experiments", "logging_filter", "offlineExperiments", "offlineExperimentsRemoval", "__gs", "_gs"};
bool IsFree(const std::string &root) { return std::ranges::count(FREE_ROOTS, root) > 0; }

// Returns the tree with sample values in place of the backend's "@" placeholders.
Value WithoutMarks(const Value &tree) {
    if (tree.IsList()) {
        const List items;
        for (const Value &item : tree.AsList())
            items.Add(WithoutMarks(item));
        return items;
    }
    if (!tree.IsDictionary())
        return tree;
    const Dictionary members;
    for (const auto &[key, value] : tree.AsDictionary()) {
        if (key.starts_with('@'))
            return key == "@bundle" ? Value("0") : value.IsDictionary() ? Value(List{1}) : Value(1);
        members.Set(key, WithoutMarks(value));
    }
    return members;
}

// Returns the game's own tree with the live one laid over it, as in the game.
Dictionary Laid(const Dictionary &own, const Dictionary &live) {
    const Dictionary all = Data::Clone(own);
    Kelvane::CommonSdk::LayOver(all, Data::Clone(live));
    return all;
}

// Null if the calendar has no such entry.
Dictionary OwnSettingsOf(const std::string &userEvent) {
    const std::optional<std::string> entry =
        ContentLoader::Current().LoadText("backend/calendar/" + userEvent + ".json");
    const Dictionary event = entry ? Data::Opt<Dictionary>(Json::Parse(*entry), "userEvent", nullptr) : nullptr;
    return event ? Data::Opt<Dictionary>(event, "data", Dictionary()) : nullptr;
}

// Finds slips in an event's settings. The event keeps its own value for each setting that the live configuration lacks.
std::vector<SettingSlip> FindSlipsInEvent(const Dictionary &own, const Dictionary &live) {
    return EventModels().FindSlips(Data::Opt<std::string>(own, "className", ""), Laid(own, live));
}

Dictionary OwnTreeWith(const std::string &root) {
    return Norvex::ReadBaseConfiguration(ContentLoader::Current(), "roots", {root});
}

// Reads the tree as the game will, into new objects.
std::vector<std::shared_ptr<AbstractConfigRoot>> ReadRoot(const std::string &key, const Value &tree) {
    std::vector<std::shared_ptr<AbstractConfigRoot>> roots;
    if (IsFree(key))
        return roots;
    static const std::vector<const Type *> &types = *new auto(Type::AllDerivedFrom(Type::Of<AbstractConfigRoot>()));
    for (const Type *const type : types)
        if (type->CanCreate() && AbstractConfigRoot::GetDefaultKey(*type) == key)
            roots.emplace_back(type->Create<AbstractConfigRoot>())->FromObject(tree);
    return roots;
}

// Returns the backend's settings for one root, as {root: settings}. Returns an empty tree if the game can't read them;
// another check reports that.
Dictionary LiveTreeWith(const std::string &root, const Dictionary &own) {
    const std::optional<std::string> file = ContentLoader::Current().LoadText("backend/config/" + root + ".json");
    try {
        const Dictionary live = file ? Dictionary{{root, WithoutMarks(Json::Parse(*file))}} : Dictionary();
        const Dictionary all = Laid(own, live);
        if (all.Has(root))
            ReadRoot(root, all[root]);
        return FindOtherKinds(own, live).empty() ? live : Dictionary();
    } catch (const Error &) {
        return {};
    }
}

// Returns the error that would keep everybody from playing with these roots; empty if there is none.
std::string ProblemOf(const std::vector<std::shared_ptr<AbstractConfigRoot>> &roots) {
    try {
        for (const auto &root : roots)
            root->Check();
        return "";
    } catch (const Error &error) {
        return error.Message();
    }
}
std::string ProblemOf(const std::string &root, const Dictionary &configuration) {
    try {
        const Value *const tree = configuration.Find(root);
        return tree ? ProblemOf(ReadRoot(root, *tree)) : "";
    } catch (const Error &error) {
        return error.Message();
    }
}

// Finds settings that nothing in the game reads. Calls AbstractConfigRoot::Check, too, as it reads those that the game
// reads only later.
std::vector<SettingSlip> FindUnread(const std::string &root, const Dictionary &configuration) {
    const Value *const tree = configuration.Find(root);
    if (!tree || IsFree(root))
        return {};
    const Norvex::ConfigKeyWatch watch;
    if (const auto roots = ReadRoot(root, *tree); !roots.empty()) {
        static_cast<void>(ProblemOf(roots));
        return watch.UnaskedKeys(*tree);
    }
    // Only the workbench, which players don't have, reads these settings.
    if (root == "levelPlayerLite")
        return {};
    std::set<std::string> names;
    for (const Type *const type : Type::AllDerivedFrom(Type::Of<AbstractConfigRoot>()))
        names.insert(AbstractConfigRoot::GetDefaultKey(*type).value_or(""));
    return {{{}, Format("No part of the configuration is called \"{0}\"{1}", root, SuggestionFrom(names, root)), true}};
}

// Leaves out the slips whose path leads to nothing in the tree.
std::vector<SettingSlip> Within(const Value &tree, std::vector<SettingSlip> slips) {
    std::erase_if(slips, [&](const SettingSlip &slip) { return !slip.path.empty() && slip.ValueIn(tree).IsNull(); });
    return slips;
}

std::string RootOf(std::string_view path) { return std::string(path.substr(0, path.find_first_of(".["))); }

// Whether the path is the outer one or lies below it, as "game.map.isLong" and "game.map[2]" lie below "game.map".
bool IsWithin(const std::string &path, const std::string &outer) {
    const auto steps = [](const std::string &text) { return Replace(Replace(text, "[", "."), "]", "") + "."; };
    return steps(path).starts_with(steps(outer));
}

// Whether the path leads into a list that the game has, but the live configuration lacks. A live list replaces the
// game's whole list. So a change to one item, or an item added by "<<", would cost players the rest of the list.
bool IsOfMissingList(const std::string &path, const Dictionary &own, const Dictionary &live) {
    for (size_t end = path.find_first_of("[<"); end != path.npos; end = path.find_first_of("[<", end + 1)) {
        const std::string list = path.substr(0, end);
        if (Data::Has<List>(own, list) && !Data::Has<List>(live, list))
            return true;
    }
    return false;
}

class Trial {
public:
    explicit Trial(const List &deltas) : deltas(deltas), paths(Data::GetKeysFromDeltas(deltas)) {}

    std::vector<Slip> Run() {
        for (size_t i = 0; i < paths.size(); ++i) {
            applied.Add(deltas[i]);
            const size_t before = slips.size();
            try {
                RootOf(paths[i]) == USER_EVENTS ? TryEvent(i) : TryRoot(i);
            } catch (const Error &error) {
                slips.push_back({i, Format("{0}: {1}", paths[i], error.Message())});
            }
            // A faulty change is left out again, so that later changes aren't blamed for it.
            if (std::any_of(slips.begin() + ptrdiff_t(before), slips.end(),
                            [](const Slip &slip) { return !slip.isIdle; }))
                applied.RemoveAt(applied.Count() - 1);
        }
        CheckRoots();
        return std::move(slips);
    }

private:
    Dictionary WithFirst(size_t count, const Dictionary &live) const {
        const List first = Data::Clone(applied);
        first.Resize(count);
        return Data::ApplyDeltaInPlace(Data::Clone(live), first);
    }
    // Returns what players would get with the changes so far.
    Dictionary Changed(const Dictionary &own, const Dictionary &live) const {
        return Laid(own, WithFirst(applied.Count(), live));
    }
    // Reports a setting that nothing reads, if the change touches it. The slip's path is relative to `place`.
    void AddIdle(size_t change, const std::string &place, const SettingSlip &slip) {
        const std::string unread = slip.path.empty() ? place : place + "." + slip.PathText();
        if (IsWithin(unread, paths[change]) || IsWithin(paths[change], unread))
            slips.push_back({change, Format("{0}: it changes nothing. {1}", unread, slip.problem), true});
    }
    // Reports values that can't be read. Returns whether there are any.
    bool AddUnfit(size_t change, const Dictionary &own, const Dictionary &live, const Dictionary &changed) {
        if (IsOfMissingList(paths[change], own, WithFirst(applied.Count() - 1, live))) {
            slips.push_back({change, Format("{0}: players would get nothing else of this list, which the live "
                                            "configuration doesn't have yet. Set the whole list",
                                            paths[change])});
            return true;
        }
        const std::vector<SettingSlip> found = FindOtherKinds(own, changed);
        for (const SettingSlip &slip : found)
            slips.push_back({change, slip.ToString()});
        return !found.empty();
    }

    void TryRoot(size_t change) {
        const std::string root = RootOf(paths[change]);
        const Dictionary own = OwnTreeWith(root), live = LiveTreeWith(root, own), changed = Changed(own, live);
        if (!AddUnfit(change, own, live, changed))
            for (const SettingSlip &slip : FindUnread(root, changed))
                AddIdle(change, root, slip);
    }

    void TryEvent(size_t change) {
        const std::vector<std::string> steps = Split(paths[change], '.');
        const std::string name = steps.size() > 1 ? steps[1] : "", place = Format("{0}.{1}", USER_EVENTS, name);
        const Dictionary event = OwnSettingsOf(name);
        if (!event)
            return AddIdle(change, place, {{}, Format("The calendar has no user event \"{0}\"", name), true});
        const Dictionary own{{USER_EVENTS, Dictionary{{name, event}}}},
            live = LiveTreeWith(std::string(USER_EVENTS), own), changed = Changed(own, live);
        const Value *const settings = changed[USER_EVENTS].AsDictionary().Find(name);
        if (AddUnfit(change, own, live, changed) || !settings || !settings->IsDictionary())
            return;
        for (const SettingSlip &slip : FindSlipsInEvent(event, settings->AsDictionary()))
            if (slip.isUnknown)
                AddIdle(change, place, slip);
            else
                slips.push_back({change, place + (slip.path.empty() ? ": " : ".") + slip.ToString()});
    }

    // Checks each root with all changes, since some are only right together.
    void CheckRoots() {
        std::map<std::string, size_t> lastChanges;
        for (size_t i = 0; i < paths.size(); ++i)
            lastChanges[RootOf(paths[i])] = i;
        for (const Slip &slip : slips)
            if (!slip.isIdle)
                lastChanges.erase(RootOf(paths[slip.change]));
        for (const auto &[root, last] : lastChanges) {
            const Dictionary own = OwnTreeWith(root), live = LiveTreeWith(root, own);
            // Reports only problems that the changes have caused.
            if (const std::string problem = ProblemOf(root, Changed(own, live));
                !problem.empty() && problem != ProblemOf(root, Laid(own, live)))
                slips.push_back({last, Format("{0}: {1}", root, problem)});
        }
    }

    const List deltas;
    const std::vector<std::string> paths;
    // The changes up to the one that is being checked, without the faulty ones.
    const List applied;
    std::vector<Slip> slips;
};

}

std::vector<Slip> FindSlips(const List &deltas) { return Trial(deltas).Run(); }

std::vector<SettingSlip> FindSlipsInRoot(const std::string &root, const Value &seeded) {
    const Value live = WithoutMarks(seeded);
    std::vector<SettingSlip> slips;
    if (root == USER_EVENTS && live.IsDictionary()) {
        for (const auto &[name, settings] : live.AsDictionary()) {
            const Dictionary event = OwnSettingsOf(std::string(name));
            if (!event)
                slips.push_back({{std::string(name)}, Format("The calendar has no user event \"{0}\"", name), true});
            if (!event || !settings.IsDictionary())
                continue;
            for (SettingSlip &slip : FindSlipsInEvent(event, settings.AsDictionary())) {
                slip.path.insert(slip.path.begin(), std::string(name));
                slips.push_back(std::move(slip));
            }
        }
        return slips;
    }
    const Dictionary own = OwnTreeWith(root), tree{{root, live}};
    slips = FindOtherKinds(own, tree);
    for (SettingSlip &slip : slips)
        slip.path.erase(slip.path.begin());
    if (!slips.empty())
        return slips;
    const Dictionary all = Laid(own, tree);
    if (const std::string problem = ProblemOf(root, all); !problem.empty() && problem != ProblemOf(root, own))
        return {{{}, problem}};
    return Within(live, FindUnread(root, all));
}

// Returns the path to the innermost value without which the problem is gone.
static std::vector<std::string> PlaceOf(const std::string &problem, const std::string &root, const Dictionary &whole) {
    SettingSlip slip{{root}, problem};
    const auto isToBlame = [&](std::string_view key) {
        SettingSlip inner = slip;
        inner.path.emplace_back(key);
        const Dictionary others = Data::Clone(whole);
        return inner.TakeFrom(others) && ProblemOf(root, others) != problem;
    };
    for (size_t depth = 0; depth != slip.path.size();) {
        depth = slip.path.size();
        Kelvane::CommonSdk::ForEachMember(slip.ValueIn(whole), [&](std::string_view key, const Value &) {
            if (slip.path.size() == depth && isToBlame(key))
                slip.path.emplace_back(key);
        });
    }
    return {slip.path.begin() + 1, slip.path.end()};
}

// Finds settings that no code reads, and values that make play impossible, in a root of the game's own configuration.
static std::vector<SettingSlip> FindSlipsInOwn(const std::string &root) {
    const Dictionary whole = OwnTreeWith(root);
    std::vector<SettingSlip> slips;
    try {
        slips = FindUnread(root, whole);
    } catch (const Error &) {
        // This error is ignored here, since ProblemOf returns it below.
    }
    if (const std::string problem = ProblemOf(root, whole); !problem.empty())
        slips.push_back({PlaceOf(problem, root, whole), problem});
    return slips;
}

std::vector<OwnSlip> FindSlipsInOwnRoots() {
    const ContentLoader &content = ContentLoader::Current();
    std::map<std::string, std::vector<std::string>> files;
    for (const std::string &file : Norvex::BaseConfigurationFiles(content, "roots"))
        files[std::filesystem::path(file).stem()].push_back(file);
    std::vector<OwnSlip> slips;
    for (const auto &[root, parts] : files) {
        try {
            const std::vector<SettingSlip> found = FindSlipsInOwn(root);
            for (const std::string &part : parts)
                for (SettingSlip &slip : Within(Norvex::ReadConfigurationFile(content, part), found))
                    if (!slip.path.empty() || part == parts.back())
                        slips.push_back({part, std::move(slip)});
        } catch (const Error &) {
            // Ignored, since the game itself reports a file that is no JSON.
        }
    }
    return slips;
}

}
