#include "Game/EventKit/LiveChanges.h"

#include "Game/EventKit/EventModels.h"

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Data/LayOver.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby::LiveChanges {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::FindOtherKinds;
using Kelvane::CommonSdk::SettingSlip;
using Norvex::AbstractConfigRoot;

namespace {

// Under this root stand the settings of the calendar's entries, by their names.
constexpr std::string_view USER_EVENTS = "userEvents";

// None where there is no such entry.
Dictionary OwnSettingsOf(const std::string &userEvent) {
    const std::optional<std::string> entry =
        ContentLoader::Current().LoadText("backend/calendar/" + userEvent + ".json");
    const Dictionary event = entry ? Data::Opt<Dictionary>(Json::Parse(*entry), "userEvent", nullptr) : nullptr;
    return event ? Data::Opt<Dictionary>(event, "data", Dictionary()) : nullptr;
}

// What isn't set stays the event's own.
std::vector<SettingSlip> FindSlipsInEvent(const Dictionary &own, const Dictionary &live) {
    const Dictionary all = Data::Clone(own);
    Kelvane::CommonSdk::LayOver(all, Data::Clone(live));
    return EventModels().FindSlips(Data::Opt<std::string>(own, "className", ""), all);
}

Dictionary OwnTreeWith(const std::string &root) {
    return Norvex::ReadBaseConfiguration(ContentLoader::Current(), "roots", {root});
}

// As the game will read them, in new objects.
std::vector<std::shared_ptr<AbstractConfigRoot>> ReadRoot(const std::string &key, const Value &tree) {
    std::vector<std::shared_ptr<AbstractConfigRoot>> roots;
    for (const Type *const type : Type::AllDerivedFrom(Type::Of<AbstractConfigRoot>()))
        if (type->CanCreate() && AbstractConfigRoot::GetDefaultKey(*type) == key)
            roots.emplace_back(type->Create<AbstractConfigRoot>())->FromObject(tree);
    return roots;
}

// Why nobody could get on with the root; empty if there is no reason.
std::string ProblemOf(const std::string &root, const Dictionary &configuration) {
    try {
        if (const Value *const tree = configuration.Find(root))
            for (const auto &read : ReadRoot(root, *tree))
                read->Check();
        return "";
    } catch (const Error &error) {
        return error.Message();
    }
}

std::string RootOf(std::string_view path) { return std::string(path.substr(0, path.find_first_of(".["))); }

// "game.map" holds "game.map.isLong" and "game.map[2]".
bool IsWithin(std::string_view path, std::string_view outer) {
    return path.starts_with(outer) &&
           (path.size() == outer.size() || path[outer.size()] == '.' || path[outer.size()] == '[');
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
            // The others aren't to blame for it.
            if (std::any_of(slips.begin() + ptrdiff_t(before), slips.end(),
                            [](const Slip &slip) { return !slip.isIdle; }))
                applied.RemoveAt(applied.Count() - 1);
        }
        CheckRoots();
        return std::move(slips);
    }

private:
    Dictionary Changed(const Dictionary &own) const {
        return Data::ApplyDeltaInPlace(Data::Clone(own), Data::Clone(applied));
    }
    void AddIdle(size_t change, std::string reason) {
        slips.push_back({change, std::move(reason) + ": it changes nothing", true});
    }
    bool AddOtherKinds(size_t change, const Dictionary &own, const Dictionary &changed) {
        const std::vector<SettingSlip> found = FindOtherKinds(own, changed);
        for (const SettingSlip &slip : found)
            slips.push_back({change, slip.ToString()});
        return !found.empty();
    }

    void TryRoot(size_t change) {
        const std::string &path = paths[change], root = RootOf(path);
        const Dictionary own = OwnTreeWith(root), changed = Changed(own);
        const Value *const tree = changed.Find(root);
        if (AddOtherKinds(change, own, changed) || !tree)
            return;
        const Norvex::ConfigKeyWatch watch;
        if (ReadRoot(root, *tree).empty())
            return AddIdle(change, Format("no part of the configuration is called \"{0}\"", root));
        for (const std::string &unasked : watch.UnaskedKeys(*tree, root))
            if (IsWithin(unasked, path) || IsWithin(path, unasked))
                AddIdle(change, Format("nothing reads \"{0}\"", unasked));
    }

    void TryEvent(size_t change) {
        const std::string &path = paths[change];
        const std::vector<std::string> steps = Split(path, '.');
        const std::string name = steps.size() > 1 ? steps[1] : "", place = Format("{0}.{1}", USER_EVENTS, name);
        const Dictionary event = OwnSettingsOf(name);
        if (!event)
            return AddIdle(change, Format("no event \"{0}\" in the calendar", name));
        const Dictionary own{{USER_EVENTS, Dictionary{{name, event}}}}, changed = Changed(own);
        const Value *const live = changed[USER_EVENTS].AsDictionary().Find(name);
        if (AddOtherKinds(change, own, changed) || !live || !live->IsDictionary())
            return;
        for (const SettingSlip &slip : FindSlipsInEvent(event, live->AsDictionary())) {
            const std::string unread = place + "." + slip.PathText();
            if (!slip.isUnknown)
                slips.push_back({change, place + (slip.path.empty() ? ": " : ".") + slip.ToString()});
            else if (IsWithin(unread, path) || IsWithin(path, unread))
                AddIdle(change, Format("nothing reads \"{0}\"", unread));
        }
    }

    // With all changes, since some are only right together.
    void CheckRoots() {
        std::map<std::string, size_t> lastChanges;
        for (size_t i = 0; i < paths.size(); ++i)
            lastChanges[RootOf(paths[i])] = i;
        for (const Slip &slip : slips)
            if (!slip.isIdle)
                lastChanges.erase(RootOf(paths[slip.change]));
        for (const auto &[root, last] : lastChanges) {
            const Dictionary own = OwnTreeWith(root);
            // What was so before isn't the fault of these.
            if (const std::string problem = ProblemOf(root, Changed(own));
                !problem.empty() && problem != ProblemOf(root, own))
                slips.push_back({last, Format("{0}: {1}", root, problem)});
        }
    }

    const List deltas;
    const std::vector<std::string> paths;
    // Those that can be read, up to the one that is looked at.
    const List applied;
    std::vector<Slip> slips;
};

}

std::vector<Slip> FindSlips(const List &deltas) { return Trial(deltas).Run(); }

std::vector<SettingSlip> FindSlipsInRoot(const std::string &root, const Value &live) {
    std::vector<SettingSlip> slips;
    if (root == USER_EVENTS && live.IsDictionary()) {
        for (const auto &[name, settings] : live.AsDictionary()) {
            const Dictionary event = OwnSettingsOf(std::string(name));
            if (!event || !settings.IsDictionary())
                continue;
            for (SettingSlip &slip : FindSlipsInEvent(event, settings.AsDictionary())) {
                slip.path.insert(slip.path.begin(), std::string(name));
                slips.push_back(std::move(slip));
            }
        }
        return slips;
    }
    const Dictionary own = OwnTreeWith(root), changed = Data::Clone(own);
    slips = FindOtherKinds(own, Dictionary{{root, live}});
    for (SettingSlip &slip : slips)
        slip.path.erase(slip.path.begin());
    if (!slips.empty())
        return slips;
    Kelvane::CommonSdk::LayOver(changed, Dictionary{{root, live.Clone()}});
    if (const std::string problem = ProblemOf(root, changed); !problem.empty() && problem != ProblemOf(root, own))
        slips.push_back({{}, problem});
    return slips;
}

}
