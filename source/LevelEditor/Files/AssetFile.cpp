#include "LevelEditor/Files/AssetFile.h"

#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/GatheredLists.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

#include <algorithm>
#include <set>

namespace LevelEditor {

using Extent = AssetLoader::Extent;

AssetFile::AssetFile(AssetLoader &loader, std::string path) : AssetFile(loader, path, loader.PartsOf(path)) {}

AssetFile::AssetFile(AssetLoader &loader, std::string path, const std::vector<AssetLoader::Part> &parts)
    : loader(loader), path(std::move(path)), written(loader.Write(this->path, parts)) {
    Remember();
}

void AssetFile::Follow(std::string newPath) {
    path = std::move(newPath);
    Remember();
}

void AssetFile::Remember() {
    if (std::optional<std::string> text = loader.LoadText(path + ".json"))
        lastText = *std::move(text);
}

void AssetFile::RenamePart(const std::string &name, const std::string &newName) {
    const ContentName part(path + "#" + name, ContentName::Kind::Part);
    if (const std::optional<Value> renamed = part.Renamed(written, path + "#" + newName, true)) {
        written = renamed->Clone().AsDictionary();
        written["#" + newName].AsDictionary().Set("name", newName);
    }
    Remember();
}

Dictionary AssetFile::WithNewNames(Dictionary content) const {
    for (const auto &[name, newIdentifier] : renamedReferences) {
        // Something else may have got the former name since, and is meant now.
        if (loader.HasAsset(name.Identifier()))
            continue;
        if (const std::optional<Value> renamed = name.Renamed(content, newIdentifier))
            content = renamed->AsDictionary();
    }
    return content;
}

// Blocks know the entries of these lists by their places. Whatever is saved of a file may refer to new ones, which come
// last.
static void AddNewEntries(const Dictionary &file, const Dictionary &now) {
    for (const auto &[key, part] : file) {
        if (!key.starts_with('#') || !now.Has(key))
            continue;
        for (const std::string_view field :
             {"factories", "sequenceList", "goalDetectors", "abstractsBlockerDefinitions"}) {
            const Value *const known = part.AsDictionary().Find(field);
            const Value *const all = now[key].AsDictionary().Find(field);
            while (known && all && known->AsList().Count() < all->AsList().Count())
                known->AsList().Add(all->AsList()[known->AsList().Count()]);
        }
    }
}

Dictionary AssetFile::ContentWith(const std::vector<AssetLoader::Part> &parts, const std::string &key) const {
    const Dictionary content = Value(written).Clone().AsDictionary(), now = ContentOf(parts);
    content.Set(key, now[key]);
    AddNewEntries(content, now);
    return content;
}

Dictionary AssetFile::ContentWithList(const std::vector<AssetLoader::Part> &parts, const std::string &key,
                                      const std::string &field) const {
    const Dictionary now = ContentOf(parts);
    std::vector<std::string> gone;
    for (const auto &[name, value] : written) {
        if (name.starts_with('#') && !now.Has(name))
            gone.emplace_back(name);
    }
    const Dictionary content = Value(ContentWithout(gone)).Clone().AsDictionary();
    for (const auto &[name, value] : now) {
        if (name.starts_with('#') && !content.Has(name))
            content.Set(name, value);
    }
    const auto fieldsIn = [&](const Dictionary &file) { return key.empty() ? file : file[key].AsDictionary(); };
    fieldsIn(content).Set(field, fieldsIn(now)[field]);
    return content;
}

Dictionary AssetFile::ContentWithout(const std::vector<std::string> &keys) const {
    Dictionary content = written;
    for (const std::string &key : keys) {
        content = WithoutReferences(content, key).AsDictionary();
        content.Remove(key);
    }
    return content;
}

bool AssetFile::IsChangedBy(const std::vector<AssetLoader::Part> &parts) const {
    return Value(WithNewNames(ContentOf(parts))) != WithNewNames(written);
}

static void FindGone(const AssetLoader &loader, const Value &value, std::set<std::string> &gone) {
    if (value.IsText()) {
        const std::string name(value.AsText()), file = name.substr(0, name.find('#'));
        if (Contains(file, "/") && !loader.HasAsset(file))
            gone.insert(name);
    } else if (value.IsList()) {
        for (const Value &item : value.AsList())
            FindGone(loader, item, gone);
    } else if (value.IsDictionary()) {
        for (const auto &[key, member] : value.AsDictionary())
            FindGone(loader, member, gone);
    }
}

// The text without the names of assets that are gone, if these are among its problems.
static std::string WithoutGone(const AssetLoader &loader, const std::string &text,
                               const std::vector<std::string> &problems) {
    try {
        Value tree = Json::Parse(text);
        std::set<std::string> gone;
        FindGone(loader, tree, gone);
        // Other texts may look like names of assets.
        std::erase_if(gone, [&](const std::string &name) {
            return std::ranges::none_of(problems, [&](const auto &each) { return Contains(each, '"' + name + '"'); });
        });
        for (const std::string &name : gone)
            tree = WithoutReferences(tree, name);
        return gone.empty() ? text : ToContentText(tree);
    } catch (const Error &) {
        return text;
    }
}

// What is gone keeps its name in the text: it may come back.
std::unique_ptr<AssetLoader::Draft> AssetFile::Read(AssetLoader &loader, const std::string &path,
                                                    const std::string &text) {
    auto draft = std::make_unique<AssetLoader::Draft>(loader, path, text);
    if (draft->Problems().empty())
        return draft;
    return std::make_unique<AssetLoader::Draft>(loader, path, WithoutGone(loader, text, draft->Problems()));
}

static bool HasBoard(const Dictionary &file) {
    return file.Has("boardModel") || std::any_of(file.begin(), file.end(), [](const auto &field) {
               return field.key.starts_with('#') && field.value.IsDictionary() && HasBoard(field.value.AsDictionary());
           });
}

Dictionary AssetFile::WithComputed(const Dictionary &content) const {
    const PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const settings = config ? config->MainConfig() : nullptr;
    if (!settings || !settings->rpcDefs.assetPreSaveRPC.IsValid() || !HasBoard(content))
        return content;
    const std::unique_ptr<AssetLoader::Draft> draft = Read(loader, path, ToContentText(content));
    if (!draft->Problems().empty())
        return content;
    const Dictionary before = loader.Write(path, draft->Parts());
    settings->rpcDefs.assetPreSaveRPC.ExecuteStatic({ToValue(draft->Parts().back().asset.Get())});
    return ApplyChanges(before, loader.Write(path, draft->Parts()), content).AsDictionary();
}

// Colours begin like the names of parts, too.
static bool NamesPart(const Value &value, const Dictionary &file) {
    const auto isName = [&](std::string_view text) { return text.starts_with('#') && file.Has(text); };
    if (value.IsText())
        return isName(value.AsText());
    if (value.IsList())
        return std::ranges::any_of(value.AsList().Items(), [&](const Value &item) { return NamesPart(item, file); });
    const Dictionary fields = value.IsDictionary() ? value.AsDictionary() : Dictionary();
    return std::any_of(fields.begin(), fields.end(),
                       [&](const auto &field) { return isName(field.key) || NamesPart(field.value, file); });
}

// The parts of a file, and the fields that name them in any of its versions. One that is nothing but a board is a part
// as a whole.
static std::set<std::string, std::less<>> PlacesOfParts(const std::vector<Dictionary> &versions) {
    std::set<std::string, std::less<>> places;
    for (const Dictionary &file : versions) {
        // A new part can't mix with anything, as long as nothing names it, and it names no other one.
        const auto isLoose = [&](const std::string &part) {
            return std::ranges::count_if(versions, [&](const Dictionary &each) { return each.Has(part); }) == 1 &&
                   !NamesPart(file[part], file) && WithoutReferences(file, part) == file;
        };
        for (const auto &[key, value] : file) {
            if (file.Has("boardModel") || (key.starts_with('#') ? !isLoose(std::string(key)) : NamesPart(value, file)))
                places.emplace(key);
        }
    }
    return places;
}

// Without a board, parts go together like other fields, unless somebody has taken one away that another may still name.
static bool AreOneValue(const Dictionary &before, const Dictionary &now, const Dictionary &there) {
    return HasBoard(before) || HasBoard(now) || HasBoard(there) ||
           std::any_of(before.begin(), before.end(), [&](const auto &field) {
               return field.key.starts_with('#') && !(now.Has(field.key) && there.Has(field.key));
           });
}

// As designers call them: "the drawing", "the goals", "Supply".
static void NoteChanges(const Dictionary &before, const Dictionary &now, std::vector<std::string> &changes) {
    for (const Dictionary &side : {before, now}) {
        for (const auto &[key, value] : side) {
            const Value *const old = before.Find(key), *const changed = now.Find(key);
            if (old && changed && *old == *changed)
                continue;
            if (old && changed && key.starts_with('#') && HasBoard(value.AsDictionary())) {
                NoteChanges(old->AsDictionary(), changed->AsDictionary(), changes);
                continue;
            }
            const std::string_view name = key.starts_with('#')                                 ? key.substr(1)
                                          : key == "boardModel"                                ? "the drawing"
                                          : key == "blockGoalSet"                              ? "the goals"
                                          : key == "colorFactory" || key == "runtimeColorInfo" ? "the colours"
                                          : HasBoard(now)                                      ? "the rules"
                                                                                               : key;
            if (std::ranges::count(changes, name) == 0)
                changes.emplace_back(name);
        }
    }
}

static ContentConflict ConflictOf(const Dictionary &before, const Dictionary &mine, const Dictionary &theirs) {
    std::vector<std::string> here, there;
    NoteChanges(before, mine, here);
    NoteChanges(before, theirs, there);
    return {.place = Format("Both have changed {0}\nMine: {1}\nTheirs: {2}",
                            HasBoard(before) ? "the board" : "its parts", Join(", ", here), Join(", ", there))};
}

Dictionary AssetFile::Merge(const Dictionary &wanted, const Dictionary &found, std::vector<ContentConflict> &conflicts,
                            std::optional<ConflictWinner> winner) const {
    Dictionary before = WithNewNames(written), now = WithNewNames(wanted), there = found;
    conflicts.clear();
    if (Value(there) != before && AreOneValue(before, now, there)) {
        const auto places = PlacesOfParts({before, now, there});
        const auto select = [&](const Dictionary &file, bool areParts) {
            Dictionary selected;
            for (const auto &[key, value] : file) {
                if (places.contains(key) == areParts)
                    selected.Set(key, value);
            }
            return selected;
        };
        // Nobody is asked about what the game computes from a board.
        const Dictionary first = select(WithComputed(before), true), mine = select(WithComputed(now), true),
                         theirs = select(WithComputed(there), true);
        const bool isChangedHere = Value(mine) != first, isChangedThere = Value(theirs) != first;
        if (isChangedHere && isChangedThere && Value(mine) != theirs)
            conflicts.push_back(ConflictOf(first, mine, theirs));
        const bool isMine = isChangedHere && (!isChangedThere || winner != ConflictWinner::Found);
        for (Dictionary *const side : {&before, &now, &there}) {
            *side = select(*side, false);
            for (const auto &[key, value] : isMine ? mine : theirs)
                side->Set(key, value);
            *side = WithComputed(*side);
        }
    }
    const Value merged = ApplyChanges(before, now, there, &conflicts, winner.value_or(ConflictWinner::Wanted));
    return WithComputed(merged.AsDictionary());
}

std::unique_ptr<AssetLoader::Draft> AssetFile::TryText(const Value &tree, const Dictionary &expected,
                                                       std::string &text) const {
    text = ToContentText(tree);
    auto draft = Read(loader, path, text);
    const bool isRight = draft->Problems().empty() && Value(loader.Write(path, draft->Parts())) == expected;
    return isRight ? std::move(draft) : nullptr;
}

// For fields that have a form of their own in files: the whole value of each that differs.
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

// Entries that other files have brought to a file's lists, and that are to be changed there.
class AssetFile::ChangesInParts {
public:
    ChangesInParts(const AssetLoader &loader, const std::string &path, const Dictionary &tree)
        : loader(loader), path(path) {
        // Only the places are wanted.
        if (Gathers(tree))
            gathered.Gather(Value(tree).Clone().AsDictionary(), loader, [](auto &&...) {});
    }
    ~ChangesInParts() {
        try {
            for (const auto &[file, text] : isKept ? Texts() : former)
                WriteFile(loader.Root() / file, text);
        } catch (const FileError &) {
            // Then it says what was wanted, and its list shows that.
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
    // All is as it was before where this isn't kept. False for none.
    bool Write() {
        for (const auto &[part, tree] : parts) {
            const std::string file = part + ".json", text = ReadFile(loader.Root() / file);
            WriteFile(loader.Root() / file, ToContentText(tree));
            former.emplace(file, text);
        }
        return !parts.empty();
    }
    void Keep() { isKept = true; }
    // What these files said before, and what they say now.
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
    if (!draft)
        return nullptr;
    // Shorter, where that says the same.
    std::string shortText;
    const Value changes = ApplyChanges(loader.Write(path, current->Parts(), Extent::WithoutDefaults),
                                       loader.Write(path, draft->Parts(), Extent::WithoutDefaults), tree);
    if (auto shorter = TryText(changes, expected, shortText)) {
        draft = std::move(shorter);
        text = std::move(shortText);
    }
    return draft;
}

AssetFile::Texts AssetFile::OwnVersion(std::string text, const Dictionary &tree, const Dictionary &wanted,
                                       const Dictionary &found) const {
    std::vector<ContentConflict> conflicts;
    const Dictionary expected = Merge(wanted, found, conflicts, ConflictWinner::Wanted);
    ChangesInParts parts(loader, path, tree);
    if (!Change(text, tree, expected, parts))
        return {{path + ".json", ToContentText(wanted)}};
    Texts texts = parts.Written();
    texts.emplace(path + ".json", text);
    return texts;
}

AssetFile::Outcome AssetFile::Save(const Dictionary &wanted, std::optional<ConflictWinner> winner, const Keep &keep) {
    Outcome outcome;
    if (Value(wanted) == written)
        return outcome;
    try {
        const std::filesystem::path file = loader.Root() / (path + ".json");
        // Somebody may have taken it away. Then it is written anew, as it last stood.
        const bool isThere = exists(file);
        std::string text = isThere ? ReadFile(file) : lastText;
        std::unique_ptr<AssetLoader::Draft> current = Read(loader, path, text);
        if (!isThere && !current->Problems().empty())
            current = Read(loader, path, text = ToContentText(wanted));
        if (!current->Problems().empty()) {
            outcome.problem = current->Problems().front();
            return outcome;
        }
        const Dictionary tree = Json::Parse(text).AsDictionary(), found = loader.Write(path, current->Parts());
        const Dictionary expected = Merge(wanted, found, outcome.conflicts, winner);
        if (!winner && !outcome.conflicts.empty()) {
            outcome.problem = "Somebody else has changed the file meanwhile: save it to choose whose values count";
            return outcome;
        }
        const bool isToBeKept = keep && !outcome.conflicts.empty();
        outcome.conflicts.clear();
        Texts lost{{path + ".json", text}};
        if (isToBeKept && winner == ConflictWinner::Found)
            lost = OwnVersion(text, tree, wanted, found);

        ChangesInParts parts(loader, path, tree);
        const std::unique_ptr<AssetLoader::Draft> draft = Change(text, tree, expected, parts);
        if (!draft) {
            outcome.problem = "The file can't hold these values as they are";
            return outcome;
        }
        if ((status(file).permissions() & std::filesystem::perms::owner_write) == std::filesystem::perms::none)
            throw FileError(file.string() + " is read-only");
        if (isToBeKept) {
            if (winner == ConflictWinner::Wanted)
                lost.insert(parts.Former().begin(), parts.Former().end());
            keep(lost);
        }
        WriteFile(file, text);
        parts.Keep();
        draft->Adopt();
        outcome.hasMerged = Value(expected) != wanted;
        // The next differences are those to these parts, whatever others have added to the file.
        written = wanted;
        lastText = text;
        outcome.hasWritten = true;
    } catch (const Error &error) {
        outcome.problem = error.what();
    }
    return outcome;
}

}
