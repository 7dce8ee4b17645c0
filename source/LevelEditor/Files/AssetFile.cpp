#include "LevelEditor/Files/AssetFile.h"

#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/GatheredLists.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <set>

namespace LevelEditor {

using Extent = AssetLoader::Extent;

AssetFile::AssetFile(AssetLoader &loader, std::string path)
    : loader(loader), path(std::move(path)), written(loader.Write(this->path, loader.PartsOf(this->path))) {}

AssetFile::AssetFile(AssetLoader &loader, std::string path, const std::vector<AssetLoader::Part> &parts)
    : loader(loader), path(std::move(path)), written(loader.Write(this->path, parts)),
      lastText(loader.LoadText(this->path + ".json").value_or("")) {}

static Dictionary WithRenamedPart(const Dictionary &file, const std::string &path, const ContentName &part,
                                  const std::string &newIdentifier) {
    const bool isOwn = part.Identifier().starts_with(path + "#");
    const Dictionary others = Value(file).Clone().AsDictionary();
    // The file may still have an entry with the new name, of a part that was removed in the editor. It is dropped
    // first.
    if (isOwn)
        others.Remove(newIdentifier.substr(path.size()));
    return part.Renamed(others, newIdentifier, isOwn).value_or(others).AsDictionary();
}

void AssetFile::Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier) {
    path = std::move(newPath);
    written.Set("name", path.substr(path.rfind('/') + 1));
    if (!name.IsPart())
        return void(renamedReferences.emplace_back(name, newIdentifier));
    written = WithRenamedPart(written, path, name, newIdentifier);
    const std::string key = newIdentifier.substr(newIdentifier.find('#'));
    if (newIdentifier == path + key && written.Has(key))
        written[key].AsDictionary().Set("name", key.substr(1));
    if (!lastText.empty())
        lastText = ToContentText(WithRenamedPart(Json::Parse(lastText).AsDictionary(), path, name, newIdentifier));
}

void AssetFile::RenameLive(const AssetLoader &loader, const ContentName &part, const std::string &newIdentifier) {
    for (const AssetLoader::Part &live : loader.PartsOf(newIdentifier.substr(0, newIdentifier.find('#')))) {
        // Frees the new name: a loaded part that still has it was removed in the editor.
        if (live.asset->Identifier() == newIdentifier)
            Identify(*live.asset, "");
        else if (live.asset->Identifier() == part.Identifier())
            Identify(*live.asset, newIdentifier);
    }
}

void AssetFile::ForgetNames(std::string name) {
    for (auto each = renamedParts.end(); each != renamedParts.begin();) {
        if ((--each)->second == name) {
            name = each->first;
            each = renamedParts.erase(each);
        }
    }
}

Dictionary AssetFile::WithNewNames(Dictionary content, bool isOlder) const {
    for (const auto &[name, newIdentifier] : renamedReferences) {
        if (!isOlder && loader.HasAsset(name.Identifier()))
            continue;
        if (const std::optional<Value> renamed = name.Renamed(content, newIdentifier))
            content = renamed->AsDictionary();
    }
    return content;
}

bool AssetFile::IsChange(const Dictionary &wanted) const {
    return !renamedParts.empty() || Value(wanted) != WithNewNames(written);
}

static void FindGone(const AssetLoader &loader, const Value &value, std::set<std::string> &gone) {
    if (value.IsText()) {
        const std::string name(value.AsText());
        const size_t mark = std::min(name.find('#'), name.size());
        const std::string file = name.substr(0, mark);
        const auto hasPart = [&] {
            return mark == name.size() ||
                   std::ranges::count(loader.PartsOf(file), name.substr(mark), &AssetLoader::Part::key) > 0;
        };
        if (!Contains(file, "/") || !loader.HasAsset(file) || !hasPart())
            gone.insert(name);
    } else if (value.IsList()) {
        for (const Value &item : value.AsList())
            FindGone(loader, item, gone);
    } else if (value.IsDictionary()) {
        // An object can't be read without its class, so the class is never left out.
        for (const auto &[key, member] : value.AsDictionary())
            if (key != "type" && key != "class")
                FindGone(loader, member, gone);
    }
}

// Returns the text without references to missing assets that the problems name.
static std::string WithoutGone(const AssetLoader &loader, const std::string &text,
                               const std::vector<std::string> &problems) {
    try {
        Value tree = Json::Parse(text);
        std::set<std::string> gone;
        FindGone(loader, tree, gone);
        // Keeps only the names that the problems report as missing. `gone` also holds ordinary texts, which name no
        // asset.
        std::erase_if(gone, [&](const std::string &name) {
            return std::ranges::none_of(problems, [&](const std::string &problem) {
                const size_t quote = problem.find('"', problem.find("There is no "));
                return quote != problem.npos && problem.substr(quote).starts_with('"' + name + '"');
            });
        });
        for (const std::string &name : gone)
            tree = WithoutReferences(tree, name);
        return gone.empty() ? text : ToContentText(tree);
    } catch (const Error &) {
        return text;
    }
}

// Returns a draft without references to assets that are gone. The file itself keeps them, as these assets may come
// back.
std::unique_ptr<AssetLoader::Draft> AssetFile::Read(AssetLoader &loader, const std::string &path,
                                                    const std::string &text) {
    auto draft = std::make_unique<AssetLoader::Draft>(loader, path, text);
    if (draft->Problems().empty())
        return draft;
    return std::make_unique<AssetLoader::Draft>(loader, path, WithoutGone(loader, text, draft->Problems()));
}

std::unique_ptr<AssetLoader::Draft> AssetFile::TryText(const Value &tree, const Dictionary &expected,
                                                       std::string &text) const {
    text = ToContentText(tree);
    auto draft = Read(loader, path, text);
    const bool isRight = draft->Problems().empty() && Value(loader.Write(path, draft->Parts())) == expected;
    return isRight ? std::move(draft) : nullptr;
}

// Returns a copy of `file` with the changes from `before` to `now`. Unlike ApplyChanges, it replaces a changed field as
// a whole. Fields that gather entries from other files aren't replaced.
static Dictionary WithWholeFields(const Dictionary &before, const Dictionary &now, const Dictionary &file) {
    const Dictionary whole = Value(file).Clone().AsDictionary();
    for (const auto &[key, value] : now) {
        const Value *const old = before.Find(key);
        const Value *const inFile = whole.Find(key);
        if ((old && *old == value) || (inFile && Gathers(*inFile)))
            continue;
        if (old && key.starts_with('#') && whole.Has(key))
            whole.Set(key, WithWholeFields(old->AsDictionary(), value.AsDictionary(), whole[key].AsDictionary()));
        else
            whole.Set(key, value);
    }
    for (const auto &[key, value] : before) {
        if (!now.Has(key))
            whole.Remove(key);
    }
    return whole;
}

// Changes of entries that a file's lists gather from other files. They are written into those other files.
class AssetFile::ChangesInParts {
public:
    ChangesInParts(const AssetLoader &loader, const std::string &path, const Dictionary &tree)
        : loader(loader), path(path) {
        // Only finds out from which files the entries come. The gathered content isn't needed.
        if (Gathers(tree))
            gathered.Gather(Value(tree).Clone().AsDictionary(), loader, [](auto &&...) {});
    }
    ~ChangesInParts() {
        try {
            for (const auto &[file, text] : isKept ? Texts() : former)
                WriteFile(loader.Root() / file, text);
        } catch (const FileError &) {
            // A file that can't be restored stays as it was changed.
        }
    }
    ChangesInParts(const ChangesInParts &) = delete;

    void Find(const Value &tree, const Value &before, const Value &now, const std::vector<std::string> &place = {}) {
        const auto inside = [&](std::string_view step) {
            std::vector<std::string> steps = place;
            steps.emplace_back(step);
            return steps;
        };
        if (before == now || !Gathers(tree) || before.IsList() != tree.IsList() || now.IsList() != tree.IsList())
            return;
        if (tree.IsDictionary()) {
            for (const auto &[key, member] : tree.AsDictionary()) {
                const Value *const old = before.AsDictionary().Find(key), *const changed = now.AsDictionary().Find(key);
                if (old && changed)
                    Find(member, *old, *changed, inside(key));
            }
            return;
        }
        const List file = tree.AsList(), from = before.AsList(), to = now.AsList();
        const bool gathersHere = std::ranges::any_of(
            file.Items(), [](const Value &each) { return each.IsDictionary() && each.AsDictionary().Has("gather"); });
        if (from.Count() != to.Count() || (!gathersHere && from.Count() != file.Count()))
            return;
        for (size_t i = 0; i < from.Count(); ++i) {
            if (!gathersHere)
                Find(file[i], from[i], to[i], inside(ToText(i)));
            else if (from[i] != to[i])
                Change(gathered.OriginOf({path, inside(ToText(i))}), from[i], to[i]);
        }
    }
    // Writes the changed files. Without a call of Keep, the destructor restores them. Returns false if there is nothing
    // to write.
    bool Write() {
        for (const auto &[part, tree] : parts) {
            const std::string file = part + ".json", text = ReadFile(loader.Root() / file);
            WriteFile(loader.Root() / file, ToContentText(tree));
            former.emplace(file, text);
        }
        return !parts.empty();
    }
    void Keep() { isKept = true; }
    // The texts of the changed files: Former() has them from before the changes, Written() from after them.
    const Texts &Former() const { return former; }
    Texts Written() const {
        Texts texts;
        for (const auto &[part, tree] : parts)
            texts.emplace(part + ".json", ToContentText(tree));
        return texts;
    }

private:
    void Change(const GatheredLists::Origin &origin, const Value &before, const Value &now) {
        if (origin.file == path)
            return;
        auto part = parts.find(origin.file);
        if (part == parts.end())
            part = parts.emplace(origin.file, Json::Parse(ReadFile(loader.Root() / (origin.file + ".json")))).first;
        const List entries = part->second.AsDictionary()["entries"].AsList();
        Value &entry = entries.Items()[Parse<size_t>(origin.path.back())];
        entry = ApplyChanges(before, now, entry);
    }

    const AssetLoader &loader;
    const std::string path;
    GatheredLists gathered;
    std::map<std::string, Value> parts;
    Texts former;
    bool isKept = false;
};

std::unique_ptr<AssetLoader::Draft> AssetFile::Change(std::string &text, const Dictionary &tree,
                                                      const Dictionary &expected, ChangesInParts &parts) const {
    std::unique_ptr<AssetLoader::Draft> current = Read(loader, path, text);
    Dictionary found = loader.Write(path, current->Parts());
    parts.Find(tree, found, expected);
    if (parts.Write()) {
        current = Read(loader, path, text);
        found = loader.Write(path, current->Parts());
    }
    auto draft = TryText(ApplyChanges(found, expected, tree), expected, text);
    if (!draft)
        draft = TryText(WithWholeFields(found, expected, tree), expected, text);
    if (!draft && !Gathers(tree))
        draft = TryText(expected, expected, text);
    if (!draft)
        return nullptr;
    // Prefers a shorter text that gives the same content.
    std::string shortText;
    const Value changes = ApplyChanges(loader.Write(path, current->Parts(), Extent::WithoutDefaults),
                                       loader.Write(path, draft->Parts(), Extent::WithoutDefaults), tree);
    if (auto shorter = TryText(changes, expected, shortText)) {
        draft = std::move(shorter);
        text = std::move(shortText);
    }
    return draft;
}

static std::set<std::string> PartsIn(const Dictionary &file) {
    std::set<std::string> parts;
    for (const auto &[key, value] : file) {
        if (key.starts_with('#'))
            parts.emplace(key);
    }
    return parts;
}

Dictionary AssetFile::LastTree() const {
    return WithNewNames(Json::Parse(lastText.empty() ? ToContentText(written) : lastText).AsDictionary(), true);
}

// If a part that others have added is in use, takes over all parts that they have added, as these may refer to each
// other.
Dictionary AssetFile::WithPartsInUse(const Dictionary &mine, const Dictionary &theirs, const UsersOf &usersOf) const {
    std::set<std::string> added = PartsIn(theirs);
    std::erase_if(added, [&](const std::string &part) { return written.Has(part) || mine.Has(part); });
    if (usersOf && std::ranges::any_of(added, [&](const std::string &part) { return !usersOf(path + part).empty(); })) {
        for (const std::string &part : added)
            mine.Set(part, theirs[part]);
    }
    return mine;
}

std::string AssetFile::NeedsOfOthers(const Dictionary &before, const Dictionary &mine, const Dictionary &theirs,
                                     const UsersOf &usersOf) const {
    std::string needs;
    for (const std::string &part : PartsIn(before)) {
        const std::vector<std::string> users =
            usersOf && mine.Has(part) != theirs.Has(part) ? usersOf(path + part) : std::vector<std::string>();
        if (!users.empty())
            needs += Format("\nOnly {0} has {1}, which is used by {2}{3}.", mine.Has(part) ? "yours" : "theirs",
                            part.substr(1), users.front(),
                            users.size() > 1 ? Format(" and {0} more", users.size() - 1) : "");
    }
    return needs;
}

AssetFile::Outcome AssetFile::Save(const Dictionary &wanted, std::optional<Version> staying, const Keep &keep,
                                   const UsersOf &usersOf) {
    Outcome outcome;
    if (!IsChange(wanted))
        return outcome;
    try {
        const std::filesystem::path file = loader.Root() / (path + ".json");
        // If the file was deleted, its last known text stands in for it. Saving Version::Mine then restores it all.
        const bool isThere = exists(file);
        const std::string textThere = isThere ? ReadFile(file) : lastText;
        std::string text = textThere;
        std::unique_ptr<AssetLoader::Draft> current = Read(loader, path, text);
        if (!current->Problems().empty() && (!isThere || staying == Version::Mine))
            current = Read(loader, path, text = ToContentText(wanted));
        if (!current->Problems().empty()) {
            outcome.problem = current->Problems().front();
            // If only the others' version is damaged, `needs` makes the workbench ask the user which one stays. If his
            // own can't be read either, the mistake is in another file, and the choice wouldn't help.
            if (isThere && !staying && Read(loader, path, ToContentText(LastTree()))->Problems().empty())
                outcome.needs = "\nTheirs is damaged: " + outcome.problem;
            return outcome;
        }
        Dictionary tree = Json::Parse(text).AsDictionary(), found = loader.Write(path, current->Parts()),
                   before = WithNewNames(written);
        // Whether the user and others have made conflicting changes to entries that are gathered from other files.
        // Changes conflict if the order in which they are applied matters; otherwise, both are kept.
        const auto isGatheredFromBoth = [&] {
            return Gathers(tree) && ApplyChanges(before, wanted, found) != ApplyChanges(before, found, wanted);
        };
        const bool isContested = !isThere || text != textThere ||
                                 (Value(found) != WithNewNames(written, true) && Value(found) != wanted &&
                                  (textThere != lastText || isGatheredFromBoth()));
        if (isContested && staying) {
            // Builds the user's own version, without the changes of others. But if another file already uses a part
            // that others have added, all parts that they have added stay.
            tree = WithPartsInUse(LastTree(), tree, usersOf);
            text = ToContentText(tree);
            found = loader.Write(path, Read(loader, path, text)->Parts());
        }
        outcome.renamedParts = renamedParts;
        for (const auto &[name, newName] : renamedParts) {
            if (!tree.Has("#" + name))
                continue;
            for (Dictionary *const each : {&tree, &found, &before})
                *each = WithRenamedPart(*each, path, PartOf(name), path + "#" + newName);
            text = ToContentText(tree);
        }
        if (isContested && !staying) {
            outcome.isContested = true;
            outcome.problem = "Somebody else has changed the file meanwhile";
            outcome.needs = isThere ? NeedsOfOthers(before, wanted, found, usersOf)
                                    : "\nTheirs is gone: deleted, or under another name.";
            return outcome;
        }
        Dictionary expected = ApplyChanges(before, wanted, found).AsDictionary();
        // Parts that others have added may refer to one that was removed here, so these references are removed, too.
        for (const std::string &part : PartsIn(before)) {
            if (!wanted.Has(part))
                expected = WithoutReferences(expected, part).AsDictionary();
        }
        ChangesInParts parts(loader, path, tree);
        const std::unique_ptr<AssetLoader::Draft> draft = Change(text, tree, expected, parts);
        if (staying == Version::Theirs) {
            Texts mine = parts.Written();
            mine.emplace(path + ".json", draft ? text : ToContentText(wanted));
            keep(mine);
            return outcome;
        }
        if (!draft) {
            outcome.problem = "The file can't hold these values as they are";
            return outcome;
        }
        if ((status(file).permissions() & std::filesystem::perms::owner_write) == std::filesystem::perms::none)
            throw FileError(file.string() + " is read-only");
        Texts theirs;
        if (isContested) {
            theirs = parts.Former();
            if (isThere)
                theirs.emplace(path + ".json", textThere);
        }
        if (keep)
            keep(theirs);
        WriteFile(file, text);
        parts.Keep();
        for (const auto &[name, newName] : renamedParts)
            RenameLive(loader, PartOf(name), path + "#" + newName);
        draft->Adopt();
        outcome.hasOtherParts = PartsIn(written) != PartsIn(wanted);
        outcome.hasMore = Value(expected) != wanted;
        written = wanted;
        lastText = text;
        renamedParts.clear();
        outcome.hasWritten = true;
    } catch (const std::exception &error) {
        outcome.problem = error.what();
    }
    return outcome;
}

}
