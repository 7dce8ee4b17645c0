/*
 * Answers the editor's questions about assets and changes them, by project path or GUID, while
 * AssetStore and its ContentIndex do the work. A GUID here is derived from the path below the
 * content folder: a file's is that path without the extension, a folder's ends in "/", and "/"
 * alone is the content folder. The identifier of a part adds "#" and a key to that of its file.
 * Methods turn a project path into one below the content folder before they ask the store. Files
 * that are open for editing have copies in an EditedFile, which changes to their parts must reach
 * first.
 */
#include "LevelEditor/Files/PexlarAssetDatabase.h"

#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/Template.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"

#include <algorithm>
#include <unordered_map>

namespace LevelEditor {

static AssetStore &Store() { return AssetStore::Current(); }

// Returns the path below the content folder, whether or not anything is there. Empty if the path is outside the
// content.
static std::string PathBelow(std::string_view projectPath) { return AssetStore::Below(projectPath).value_or(""); }

// --- Names ---

bool PexlarAssetDatabase::TryGetGUIDAndLocalFileIdentifier(const DataAsset *asset, std::string &guid,
                                                           std::string &localIdentifier) {
    // Cleared before the test, so both are empty when this returns false.
    guid.clear();
    localIdentifier.clear();
    if (GetAssetPath(asset).empty())
        return false;
    const std::string &identifier = asset->Identifier();
    // "levels/one#bees" is split into "levels/one" and "bees". Without a "#", the mark is the
    // length of the text, and the min below keeps substr from starting behind the end, which would
    // throw.
    const size_t mark = std::min(identifier.find('#'), identifier.size());
    guid = identifier.substr(0, mark);
    localIdentifier = identifier.substr(std::min(mark + 1, identifier.size()));
    return true;
}

std::string PexlarAssetDatabase::GUIDToAssetPath(std::string_view guid) {
    // Has to come before the next test, which would cut this down to an empty name.
    if (guid == "/")
        return std::string(AssetStore::contentName);
    if (guid.ends_with('/')) {
        guid.remove_suffix(1);
        // The index knows folders without the slash, so "levels/" is looked up as "levels". A
        // folder that is gone gives an empty path.
        return Store().Index().IsFolder(guid) ? AssetStore::ProjectPath(guid) : "";
    }
    const std::string path = guid.empty() ? "" : Store().Index().PathOf(guid);
    return path.empty() ? "" : AssetStore::ProjectPath(path);
}

// The reverse of GUIDToAssetPath. Gives a GUID only for what the index knows, and an empty text
// for everything else.
std::string PexlarAssetDatabase::AssetPathToGUID(std::string_view path) {
    const std::optional<std::string> below = AssetStore::Below(path);
    if (!below)
        return "";
    const ContentIndex &index = Store().Index();
    // The path of the content folder below itself is empty, so its GUID comes out as "/".
    if (index.IsFolder(*below))
        return *below + "/";
    return index.Find(*below) ? std::string(ContentIndex::IdentifierOf(*below)) : "";
}

std::string PexlarAssetDatabase::GetAssetPath(const DataAsset *asset) {
    if (!asset)
        return "";
    const std::string_view identifier = asset->Identifier();
    // Cuts off the key of a part, so a part has the path of its file. An asset that has no
    // identifier, or whose file isn't in the index, gets an empty path.
    return GUIDToAssetPath(identifier.substr(0, identifier.find('#')));
}

bool PexlarAssetDatabase::IsValidFolder(std::string_view path) {
    // Doesn't use PathBelow, whose empty text could mean the content folder as well as a path
    // outside it.
    const std::optional<std::string> below = AssetStore::Below(path);
    return below && Store().Index().IsFolder(*below);
}

std::string PexlarAssetDatabase::GenerateUniqueAssetPath(std::string_view path) {
    const std::optional<std::string> below = AssetStore::Below(path);
    if (!below || below->empty())
        return "";
    // The number goes between stem and extension. If "a/bee.json" is taken, "a/bee-2.json" is
    // tried, then "a/bee-3.json"; a free path is returned unchanged.
    const std::string stem(ContentIndex::IdentifierOf(*below)), extension = below->substr(stem.size());
    std::string unique = *below;
    // A free path isn't enough: a file that differs only in its extension would have the same
    // GUID. A folder with the name rules it out too.
    for (int number = 2; !Store().Index().PathOf(ContentIndex::IdentifierOf(unique)).empty() ||
                         Store().Index().Find(unique) || Store().Index().IsFolder(unique);
         ++number)
        unique = stem + "-" + ToText(number) + extension;
    return AssetStore::ProjectPath(unique);
}

// --- Loading ---

PexlarAssetDatabase::Assets PexlarAssetDatabase::LoadAllAssetRepresentationsAtPath(std::string_view path) {
    Assets assets;
    for (const AssetLoader::Part &part : Store().Load(PathBelow(path))) {
        // The main asset has an empty key and is left out here.
        if (!part.key.empty())
            assets.push_back(part.asset);
    }
    return assets;
}

PexlarAssetDatabase::Assets PexlarAssetDatabase::LoadAllAssetsAtPath(std::string_view path) {
    Assets assets = LoadAllAssetRepresentationsAtPath(path);
    // Puts the main asset in front, so that LoadAssetAtPath prefers it to a part of the same type.
    if (const Ref<DataAsset> main = LoadMainAssetAtPath(path))
        assets.insert(assets.begin(), main);
    return assets;
}

Ref<DataAsset> PexlarAssetDatabase::LoadMainAssetAtPath(std::string_view path) {
    const std::vector<AssetLoader::Part> parts = Store().Load(PathBelow(path));
    // Relies on Load giving the main asset as the last part.
    return parts.empty() ? nullptr : parts.back().asset;
}

Ref<DataAsset> PexlarAssetDatabase::LoadAssetAtPath(std::string_view path, const Type &wanted) {
    for (const Ref<DataAsset> &asset : LoadAllAssetsAtPath(path)) {
        // A derived type will do as well. The first asset that fits is returned.
        if (Type::OfObject(*asset).DerivesFrom(wanted))
            return asset;
    }
    return nullptr;
}

Ref<DataAsset> PexlarAssetDatabase::GetMainAsset(const DataAsset *asset) {
    return LoadMainAssetAtPath(GetAssetPath(asset));
}

// Not the opposite of IsMainAsset: both are false for null and for an asset whose file isn't in
// the index.
bool PexlarAssetDatabase::IsSubAsset(const DataAsset *asset) {
    return !GetAssetPath(asset).empty() && Contains(asset->Identifier(), "#");
}

bool PexlarAssetDatabase::IsMainAsset(const DataAsset *asset) {
    return !GetAssetPath(asset).empty() && !Contains(asset->Identifier(), "#");
}

namespace {

// Finds deleted files that assets still refer to. What was in them may stay in memory until the next start, so the
// references look intact.
class MissingFiles final : public WriteContext {
public:
    // Writes the fields only so that ReferenceTo is called for the references in them. The written
    // values are dropped.
    void LookIn(const std::vector<AssetLoader::Part> &parts) {
        for (const AssetLoader::Part &part : parts)
            WriteFields(Instance::Of(*part.asset), *this);
    }
    std::set<std::string> names;

private:
    Value ReferenceTo(const Object &object) override {
        const auto *const asset = dynamic_cast<const DataAsset *>(&object);
        // Objects that aren't assets, or have no identifier, give an empty file name and are
        // passed over. For a part, only its file is looked for.
        const std::string identifier = asset ? asset->Identifier() : "",
                          file = identifier.substr(0, identifier.find('#'));
        // A file counts as missing only if neither the index nor the loader knows it.
        if (!file.empty() && Store().Index().PathOf(file).empty() && !Store().Loader().HasAsset(file))
            names.insert(file);
        return {};
    }
};

}

// Builds a separate draft from the text and collects two kinds of problems: those that the draft
// found itself, and references to files that are gone.
std::vector<std::string> PexlarAssetDatabase::FindProblems(std::string_view path) {
    const std::string file = PathBelow(path);
    AssetLoader &loader = Store().Loader();
    // The edited copies of a damaged file are left aside, so that its text on disk is checked.
    const EditedFile *const edited = IsDamaged(path) ? nullptr : Store().FindEdited(file);
    // Unless there are unsaved changes, checks the file's own text: the edited copies have lost their references to
    // missing files.
    const std::optional<std::string> text = edited && edited->HasChanges() ? edited->Text()
                                            : file.ends_with(".json")      ? loader.LoadText(file)
                                                                           : std::nullopt;
    // Also the way out for files that aren't JSON and have no unsaved changes.
    if (!text)
        return {};
    const AssetLoader::Draft draft(loader, ContentIndex::IdentifierOf(file), *text);
    std::vector<std::string> problems = draft.Problems();
    MissingFiles missing;
    missing.LookIn(draft.Parts());
    // Parts may refer to each other within the file. That isn't a missing file, even if the index
    // doesn't list this one.
    missing.names.erase(std::string(ContentIndex::IdentifierOf(file)));
    for (const std::string &name : missing.names)
        problems.push_back("There is no \"" + name + "\"");
    return problems;
}

bool PexlarAssetDatabase::IsDamaged(std::string_view path) {
    const ContentIndex::File *const file = Store().Index().Find(PathBelow(path));
    return file && file->isDamaged;
}

Ref<SceneObject> PexlarAssetDatabase::LoadTemplateContents(std::string_view path) {
    const Ref<Template> loaded = LoadAssetAtPath<Template>(path);
    return loaded ? loaded->Root() : nullptr;
}

// --- Search ---

const Type &PexlarAssetDatabase::FolderType() {
    // An empty type, which only stands for folders.
    struct Folder {};
    return Type::Of<Folder>();
}

namespace {

// A search such as "t:LevelDefinition l:mode=moves$ bees".
class Filter {
public:
    // Labels and words are put in lower case, but types keep theirs, as IsWanted compares them
    // exactly. The example above gives the type "LevelDefinition", the label "mode=moves$" and the
    // word "bees".
    explicit Filter(std::string_view filter) {
        for (const std::string &word : SplitNonEmpty(filter, " ")) {
            if (word.starts_with("t:"))
                types.push_back(word.substr(2));
            else if (word.starts_with("l:"))
                labels.push_back(ToLower(word.substr(2)));
            else
                words.push_back(ToLower(word));
        }
    }

    // Without a type in the search, folders are found along with files. With types, one of them
    // must be "folder", in upper or lower case.
    bool WantsFolders() const {
        // Folders have no labels.
        const auto isFolder = [](const std::string &name) { return EqualsIgnoringCase(name, "folder"); };
        return labels.empty() && (types.empty() || std::ranges::any_of(types, isFolder));
    }
    bool WantsLabels() const { return !labels.empty(); }

    bool HasType(const Type *type) const {
        // A file without a type doesn't pass, even if the search names no type.
        if (!type || types.empty())
            return type;
        const auto [known, isNew] = isTypeWanted.try_emplace(type);
        if (isNew)
            known->second = IsWanted(*type);
        return known->second;
    }
    // Whether the name contains all words of the search. The name must be in lower case.
    bool HasName(std::string_view name) const {
        return std::ranges::all_of(words, [&](const std::string &word) { return Contains(name, word); });
    }
    // Each wanted label needs a match among the given ones, whereas for types a single match is
    // enough.
    bool HasLabels(const std::vector<std::string> &given) const {
        return std::ranges::all_of(labels, [&](std::string_view wanted) {
            return std::ranges::any_of(given, [&](std::string_view label) { return IsLabel(label, wanted); });
        });
    }

private:
    // Goes up through the base types, so a search for a base class also finds the assets of
    // derived ones. The short and the full name both count.
    bool IsWanted(const Type &type) const {
        for (const Type *each = &type; each; each = each->BaseType()) {
            if (std::ranges::any_of(
                    types, [&](const std::string &name) { return each->Name() == name || each->FullName() == name; }))
                return true;
        }
        return false;
    }

    // A "$" at the end asks for the whole label: "mode=moves$" fits "mode=moves" but not
    // "mode=moves2", while "mode=moves" fits both. A "$" at the end of the asset's own label is
    // ignored.
    static bool IsLabel(std::string_view label, std::string_view wanted) {
        const bool isWhole = wanted.ends_with('$');
        if (isWhole)
            wanted.remove_suffix(1);
        if (label.ends_with('$'))
            label.remove_suffix(1);
        return isWhole ? EqualsIgnoringCase(label, wanted) : StartsWithIgnoringCase(label, wanted);
    }

    std::vector<std::string> types, labels, words;
    // Cached, as there are few classes and many files.
    mutable std::unordered_map<const Type *, bool> isTypeWanted;
};

}

std::vector<std::string> PexlarAssetDatabase::FindAssets(std::string_view filterText,
                                                         const std::vector<std::string> &folders) {
    const Filter filter(filterText);
    const ContentIndex &index = Store().Index();
    // Must run before the search below reads the labels. It is left out if the search has none,
    // and limited to the types that can match.
    if (filter.WantsLabels())
        Store().RenewLabels([&](const Type *type) { return filter.HasType(type); });
    // A set, as folders may overlap, such as "levels" and "levels/old". It also sorts the result.
    std::set<std::string> found;
    const auto search = [&](const std::string &folder) {
        // The slash keeps "levels" from matching "levels2/a.json". It also leaves out the folder
        // itself, so only what is below it is found.
        const std::string prefix = folder.empty() ? "" : folder + "/";
        if (filter.WantsFolders()) {
            // The paths are sorted, so those with the same prefix are neighbours. The loop starts
            // at the first and stops at the first that differs.
            for (auto each = index.Folders().lower_bound(prefix); each != index.Folders().end(); ++each) {
                if (!each->starts_with(prefix))
                    break;
                // Only the last part of the path is compared. Without a slash, rfind gives npos,
                // and npos + 1 is 0, which takes the whole name.
                if (filter.HasName(ToLower(each->substr(each->rfind('/') + 1))))
                    found.insert(*each + "/");
            }
        }
        for (auto each = index.All().lower_bound(prefix); each != index.All().end(); ++each) {
            const auto &[path, file] = *each;
            if (!path.starts_with(prefix))
                break;
            if (filter.HasType(file.type) && filter.HasName(file.searchName) && filter.HasLabels(file.labels))
                found.emplace(ContentIndex::IdentifierOf(path));
        }
    };
    // No folders means the whole content. If folders are given but all lie outside the content,
    // nothing is found.
    if (folders.empty())
        search("");
    for (const std::string &folder : folders) {
        if (const auto below = AssetStore::Below(folder))
            search(*below);
    }
    return {found.begin(), found.end()};
}

const Type *PexlarAssetDatabase::GetMainAssetTypeFromGUID(std::string_view guid) {
    const std::string path = GUIDToAssetPath(guid);
    if (path.empty())
        return nullptr;
    // GUIDToAssetPath has just taken this path from the index, which is why Find's result is used
    // without a test. The type itself can be null.
    return guid.ends_with('/') ? &FolderType() : Store().Index().Find(PathBelow(path))->type;
}

std::vector<std::string> PexlarAssetDatabase::GetAssetPathsFromAssetBundle(std::string_view bundle) {
    std::vector<std::string> paths;
    const ContentIndex &index = Store().Index();
    // A bundle is simply a folder below the content. The slash keeps "bees" from taking in
    // "bees2/a.json".
    const std::string prefix = std::string(bundle) + "/";
    for (auto file = index.All().lower_bound(prefix); file != index.All().end(); ++file) {
        if (!file->first.starts_with(prefix))
            break;
        if (file->second.type)
            paths.push_back(AssetStore::ProjectPath(file->first));
    }
    return paths;
}

std::vector<std::string> PexlarAssetDatabase::GetLabels(const DataAsset *asset) {
    // Labels belong to the file, so a part gives those of its file. They are read as the index has
    // them, without the renewal that FindAssets asks for.
    const ContentIndex::File *file = Store().Index().Find(PathBelow(GetAssetPath(asset)));
    return file ? file->labels : std::vector<std::string>();
}

void PexlarAssetDatabase::SetLabels(const DataAsset *asset, std::vector<std::string> labels) {
    Store().Index().SetLabels(PathBelow(GetAssetPath(asset)), std::move(labels));
}

Ref<Sprite> PexlarAssetDatabase::GetCachedIcon(std::string_view path) {
    const ContentIndex::File *file = Store().Index().Find(PathBelow(path));
    // Compares the type in the index exactly, so a file of another type isn't loaded just to find
    // out that it has no icon.
    return file && file->type == &Type::Of<Sprite>() ? LoadAssetAtPath<Sprite>(path) : nullptr;
}

std::vector<std::string> PexlarAssetDatabase::GetReferencingPaths(std::string_view path) {
    const std::optional<std::string> below = AssetStore::Below(path);
    return below && !below->empty() ? Store().ReferencesTo(*below) : std::vector<std::string>();
}

std::vector<std::string> PexlarAssetDatabase::GetReferencingPaths(const DataAsset &part) {
    // Keeps the "#" and the key, so the search is for this part: "levels/one#bees" is passed on as
    // "levels/one#bees.json".
    return part.Identifier().empty() ? std::vector<std::string>() : Store().ReferencesTo(part.Identifier() + ".json");
}

// --- Changing the project ---

// Calls the action with both paths made relative to the content folder. Returns an error if one isn't inside that
// folder.
template <typename F>
static std::string WithPaths(std::string_view from, std::string_view to, F &&action) {
    const std::string source = PathBelow(from), target = PathBelow(to);
    // The content folder itself has an empty path too, so it can be neither moved nor copied.
    if (source.empty() || target.empty())
        return "\"" + std::string(source.empty() ? from : to) + "\" is no path in the content";
    return action(source, target);
}

// Returns the GUID of the new folder, with the slash at its end, or an empty text on failure.
// "new" in "levels" gives "levels/new/".
std::string PexlarAssetDatabase::CreateFolder(std::string_view parentFolder, std::string_view newFolderName) {
    const std::optional<std::string> parent = AssetStore::Below(parentFolder);
    if (!parent || !Store().Index().IsFolder(*parent) || newFolderName.empty() || Contains(newFolderName, "/"))
        return "";
    // Directly in the content folder, the path must not begin with a slash.
    const std::string path = (parent->empty() ? "" : *parent + "/") + std::string(newFolderName);
    return Store().CreateFolder(path).empty() ? path + "/" : "";
}

std::string PexlarAssetDatabase::MoveAsset(std::string_view oldPath, std::string_view newPath) {
    return WithPaths(oldPath, newPath, [](const auto &from, const auto &to) { return Store().Move(from, to); });
}

std::string PexlarAssetDatabase::RenameAsset(std::string_view path, std::string_view newName) {
    const std::string below = PathBelow(path);
    // A slash in the name would turn the renaming into a move to another folder.
    if (newName.empty() || Contains(newName, "/"))
        return "\"" + std::string(newName) + "\" can't be a name";
    // A file keeps its extension: "a/bee.json" renamed to "wasp" becomes "a/wasp.json". A folder
    // has none, even if there is a dot in its name.
    const std::string extension =
        Store().Index().IsFolder(below) ? "" : below.substr(ContentIndex::IdentifierOf(below).size());
    const std::string folder = below.substr(0, below.rfind('/') + 1);
    // MoveAsset also refuses a path outside the content, which hasn't been tested up to here.
    return MoveAsset(path, AssetStore::ProjectPath(folder + std::string(newName) + extension));
}

bool PexlarAssetDatabase::CopyAsset(std::string_view path, std::string_view newPath) {
    return WithPaths(path, newPath, [](const auto &from, const auto &to) { return Store().Copy(from, to); }).empty();
}

bool PexlarAssetDatabase::MoveAssetToTrash(std::string_view path) {
    return Store().MoveToTrash(PathBelow(path)).empty();
}

std::string PexlarAssetDatabase::CreateAsset(DataAsset &asset, std::string_view path) {
    const std::string below = PathBelow(path);
    return below.empty() ? "\"" + std::string(path) + "\" is no path in the content" : Store().Create(asset, below);
}

std::string PexlarAssetDatabase::AddObjectToAsset(DataAsset &object, const DataAsset &toAsset) {
    // An edited file gets a copy of the object, so later changes to the object that was passed in
    // don't reach the file.
    if (EditedFile *const copies = Store().EditedWith(toAsset))
        return copies->Add(CopyOf(object), object.Name()) ? "" : "\"" + object.Name() + "\" is there already";
    return Store().AddPart(object, PathBelow(GetAssetPath(&toAsset)));
}

std::string PexlarAssetDatabase::RemoveObjectFromAsset(const DataAsset *object, bool doSaveRefresh) {
    // Edited files are checked first: a part added to one has no path until it is saved, so IsSubAsset would be false.
    if (EditedFile *const copies = object ? Store().EditedWith(*object) : nullptr; copies && copies->Main() != object) {
        // Changes only the edited copies, so doSaveRefresh has no effect on this branch.
        copies->Remove(*object);
        return "";
    }
    // The main asset ends up here too, as it can't be removed from its own file.
    if (!IsSubAsset(object))
        return "There is no such part of a file";
    // Only noted for now. Without doSaveRefresh, the part stays in the file until the next save.
    Store().RemoveLater(*object);
    // Saves everything that has changed, so the problem returned may be about another file.
    const std::vector<std::string> problems = doSaveRefresh ? SaveAssets() : std::vector<std::string>();
    return problems.empty() ? "" : problems.front();
}

std::string PexlarAssetDatabase::RenameObject(const DataAsset &object, std::string_view newName) {
    // Edited copies are renamed in memory; otherwise the store looks the part up by its
    // identifier.
    if (EditedFile *const copies = Store().EditedWith(object))
        return copies->Rename(object, newName) ? "" : "\"" + std::string(newName) + "\" can't be a name here";
    return Store().RenamePart(object.Identifier(), std::string(newName));
}

// --- Saving ---

void PexlarAssetDatabase::SetAssetDirty(const DataAsset *asset) {
    if (asset)
        Store().SetDirty(*asset);
}

bool PexlarAssetDatabase::IsAssetDirty(const DataAsset *asset) { return asset && Store().IsDirty(*asset); }

std::vector<std::string> PexlarAssetDatabase::SaveAssets() { return Store().SaveDirty(); }
void PexlarAssetDatabase::Refresh() { Store().Refresh(); }

void PexlarAssetDatabase::ImportAsset(std::string_view path) {
    // Refreshes only this path, and does nothing if it lies outside the content.
    if (const auto below = AssetStore::Below(path))
        Store().Refresh(*below);
}

void PexlarAssetDatabase::StartAssetEditing() { Store().BeginBatch(); }
void PexlarAssetDatabase::StopAssetEditing() { Store().EndBatch(); }

// Empty while no progress is shown. DisplayProgressBar only stores the values; whoever draws the
// bar gets them from CurrentProgress.
static constinit ProcessWide<std::optional<PexlarAssetDatabase::Progress>> currentProgress;

void PexlarAssetDatabase::DisplayProgressBar(std::string title, std::string info, float part) {
    currentProgress.Get() = Progress{std::move(title), std::move(info), part};
}
void PexlarAssetDatabase::ClearProgressBar() { currentProgress.Get().reset(); }
// Refers to the shared value itself, so the next call to DisplayProgressBar or ClearProgressBar
// changes what the caller sees. Copy what has to last longer.
const std::optional<PexlarAssetDatabase::Progress> &PexlarAssetDatabase::CurrentProgress() {
    return currentProgress.Get();
}

// Deletes the files but keeps the directory and its subfolders, which are only emptied. The names
// to ignore hold at every depth. Errors are passed over, so a file that can't be deleted doesn't
// keep the others from being removed, and a missing directory does nothing.
void PexlarAssetDatabase::EmptyDirectory(const std::filesystem::path &directory,
                                         const std::set<std::string> &ignoreFiles) {
    std::error_code error;
    const std::filesystem::directory_iterator entries(directory, error);
    for (const std::filesystem::directory_entry &entry : entries) {
        if (ignoreFiles.contains(entry.path().filename().string()))
            continue;
        // Links aren't followed, as their targets are elsewhere.
        if (entry.is_directory(error) && !entry.is_symlink(error))
            EmptyDirectory(entry, ignoreFiles);
        else
            std::filesystem::remove(entry, error);
    }
}

}
