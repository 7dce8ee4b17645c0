/*
 * Keeps the content folder, the index of its files and the loaded assets in step while files are
 * loaded, saved, copied, renamed, moved or trashed. Paths are relative to the content's root; an
 * identifier is such a path without its extension, followed by "#" and a name for a part. `files`
 * holds what loaded JSON assets are compared with, `dirty` names those changed in place, and
 * `edited` lists the open copies. Changes go to disk first, then into the index and the live
 * assets. Note collects the paths meanwhile, and Tell passes them to the postprocessor once no
 * batch is open.
 */
#include "LevelEditor/Files/AssetStore.h"

#include "Foundation/ContentText.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Template.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/ContentReferences.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/FileTransaction.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"

#include <algorithm>

namespace LevelEditor {

namespace fs = std::filesystem;

static constinit ProcessWide<std::unique_ptr<AssetStore>> currentStore;

AssetStore &AssetStore::Current() {
    std::unique_ptr<AssetStore> &store = currentStore.Get();
    ContentLoader &loader = ContentLoader::Current();
    // The index and the known files belong to one loader and one root, so another loader or root
    // needs a new store. References from earlier calls to Current are invalid after that.
    if (!store || &store->loader != &loader || store->index.Root() != loader.Root())
        store = std::make_unique<AssetStore>(loader);
    return *store;
}

// The workbench's own files lie beside the folder with the player's data, as tests delete that folder.
static fs::path EditorFolder() { return Folders::PersistentData().parent_path(); }

AssetStore::AssetStore(AssetLoader &loader)
    : loader(loader), index(loader.Root(), Folders::Cache() / "content-index.json") {
    // Finishes moves that were interrupted when the last run ended. Assets that are loaded already still have the old
    // content, so they are updated.
    const std::vector<fs::path> finished = FileTransaction::FinishAll(EditorFolder() / "moves");
    // The index may come from its cache, written before these moves were finished, so it is
    // renewed before Adopt looks files up in it.
    if (!finished.empty())
        index.Renew();
    // The transaction reports absolute paths, while Adopt expects them relative to the root. Files
    // that aren't loaded are skipped there.
    for (const fs::path &file : finished)
        Adopt(file.lexically_relative(fs::absolute(index.Root())).string());
}

// --- Paths ---

static std::string_view FileIdentifier(const DataAsset &asset) {
    const std::string_view identifier = asset.Identifier();
    return identifier.substr(0, identifier.find('#'));
}

// The slash must follow the folder directly, so "A/Bc" isn't inside "A/B", nor is "A/B" inside
// itself. An empty folder contains no relative path by this test, which is why Copy checks for the
// root separately.
static bool IsPathInside(std::string_view folder, std::string_view path) {
    return path.starts_with(folder) && path.substr(folder.size()).starts_with('/');
}

// Turns a project path into one relative to the root. The content folder itself gives an empty
// string, a path outside of it nullopt, so callers must tell these two apart.
std::optional<std::string> AssetStore::Below(std::string_view projectPath) {
    if (projectPath.ends_with('/'))
        projectPath.remove_suffix(1);
    if (projectPath == contentName)
        return "";
    if (!IsPathInside(contentName, projectPath))
        return std::nullopt;
    const std::string_view path = projectPath.substr(contentName.size() + 1);
    return AssetLoader::IsIdentifier(path) ? std::optional(std::string(path)) : std::nullopt;
}

// The inverse of Below: an empty path gives the content folder's name without a slash.
std::string AssetStore::ProjectPath(std::string_view path) {
    std::string projectPath(contentName);
    return path.empty() ? projectPath : projectPath.append("/").append(path);
}

// "#" and "/" separate parts and folders in identifiers, so a name containing them would be read
// as a different place.
bool AssetStore::IsPartName(std::string_view name) {
    return !name.empty() && name.find_first_of("#/\"") == name.npos && !Contains(name, "..");
}

// Checks a path at which something is to be made, and returns the problem or an empty string. For
// a name directly in the root, rfind returns npos, which wraps to 0, so the whole path is the
// name.
std::string AssetStore::ProblemWithNew(std::string_view path) const {
    const std::string_view name = path.substr(path.rfind('/') + 1);
    if (!AssetLoader::IsIdentifier(path) || name.starts_with('.') || path.find_first_of("#\"") != path.npos)
        return "\"" + std::string(name) + "\" can't be a name";
    fs::path place = index.Root();
    // Looks at the path step by step, as a link higher up also leads elsewhere. Steps that don't
    // exist yet aren't links and pass. After the loop, `place` is the full path, which the last
    // check needs.
    for (const fs::path &step : fs::path(path)) {
        place /= step;
        std::error_code error;
        if (is_symlink(symlink_status(place, error)))
            return ProjectPath(path) + " leads out of the content";
    }
    return exists(place) ? ProjectPath(path) + " is there already" : "";
}

// Lists the files that must travel with a JSON file: those with the same identifier and a known
// type. "A/Sword.json" thus brings "A/Sword.png" along if the index knows a type for it. A path
// that isn't JSON travels alone.
std::vector<std::string> AssetStore::WithCompanions(const std::string &path) const {
    std::vector<std::string> paths{path};
    if (!path.ends_with(".json"))
        return paths;
    const std::string stem(ContentIndex::IdentifierOf(path));
    // The index is sorted by path, so candidates stand together from "A/Sword." on and the loop
    // can stop at the first other prefix.
    for (auto file = index.All().lower_bound(stem + "."); file != index.All().end(); ++file) {
        if (!file->first.starts_with(stem + "."))
            break;
        if (file->first != path && ContentIndex::IdentifierOf(file->first) == stem && file->second.type)
            paths.push_back(file->first);
    }
    return paths;
}

// --- Loading and saving ---

std::vector<AssetLoader::Part> AssetStore::Load(std::string_view path) {
    const ContentIndex::File *const file = index.Find(path);
    if (!file || !file->type)
        return {};
    const std::string identifier(ContentIndex::IdentifierOf(path));
    const bool isLoaded = !loader.PartsOf(identifier).empty();
    if (file->isDamaged && !isLoaded)
        return {};
    // The changes of an asset that was unloaded no longer count.
    if (!isLoaded)
        files.erase(identifier);
    if (!loader.Load(identifier))
        return {};
    // An entry that exists already stays, as unsaved changes are measured against it.
    if (path.ends_with(".json"))
        files.try_emplace(identifier, loader, identifier);
    return loader.PartsOf(identifier);
}

static bool IsIn(const std::vector<AssetLoader::Part> &parts, const DataAsset &asset) {
    return std::ranges::any_of(parts, [&](const auto &part) { return part.asset == &asset; });
}

// Null for an asset without a JSON file and for an object that isn't the loader's own, such as a
// copy opened for editing. The test compares addresses, since a copy may have the same identifier.
AssetFile *AssetStore::FileOf(const DataAsset &asset) {
    const std::string identifier(FileIdentifier(asset));
    if (!index.Find(identifier + ".json") || !IsIn(loader.PartsOf(identifier), asset))
        return nullptr;
    const auto known = files.find(identifier);
    if (known != files.end())
        return &known->second;
    // The asset was changed before this store had loaded it, so the changes are found by comparing with the file.
    const AssetLoader::Draft draft(loader, identifier, loader.LoadText(identifier + ".json").value_or(""));
    return draft.Parts().empty() ? nullptr
                                 : &files.try_emplace(identifier, loader, identifier, draft.Parts()).first->second;
}

std::vector<Ref<DataAsset>> AssetStore::Unsaved() const {
    std::vector<Ref<DataAsset>> unsaved;
    const auto add = [&](const std::vector<AssetLoader::Part> &parts) {
        for (const AssetLoader::Part &part : parts)
            unsaved.push_back(part.asset);
    };
    for (const EditedFile *file : edited)
        add(file->Parts());
    for (const std::string &identifier : dirty)
        add(loader.PartsOf(identifier));
    return unsaved;
}

// FileOf does more than test: it also creates the entry in `files`, without which SaveInPlace
// would find nothing to save. Assets that it doesn't know are ignored.
void AssetStore::SetDirty(const DataAsset &asset) {
    if (FileOf(asset))
        dirty.emplace(FileIdentifier(asset));
}

// An open copy answers for its own changes. For a live asset the whole file counts, so a part is
// dirty as soon as another part of its file is.
bool AssetStore::IsDirty(const DataAsset &asset) const {
    const EditedFile *const file = EditedWith(asset);
    return file ? file->HasChanges() : IsDirty(FileIdentifier(asset));
}

EditedFile *AssetStore::EditedWith(const DataAsset &asset) const {
    const auto file = std::ranges::find_if(edited, [&](const auto *each) { return IsIn(each->Parts(), asset); });
    return file == edited.end() ? nullptr : *file;
}

// The same file may be open more than once. A copy with changes wins over one without, as it holds
// what the user is working on.
const EditedFile *AssetStore::FindEdited(std::string_view path) const {
    const EditedFile *found = nullptr;
    for (const EditedFile *file : edited) {
        if (Below(file->Path()) == path && !file->Parts().empty() && (!found || file->HasChanges()))
            found = file;
    }
    return found;
}

Ref<DataAsset> AssetStore::AsItStands(DataAsset &asset) const {
    const EditedFile *const file = FindEdited(std::string(FileIdentifier(asset)) + ".json");
    const Ref<DataAsset> copy = file ? file->CopyOf(asset) : nullptr;
    return copy ? copy : &asset;
}

std::vector<AssetLoader::Part> AssetStore::PartsBeside(const DataAsset &asset) {
    const EditedFile *const file = EditedWith(asset);
    return file ? file->Parts() : Load(std::string(FileIdentifier(asset)) + ".json");
}

// Reads the stored pointer and doesn't call Current, which could build a whole new store just to
// remove an entry from it.
void AssetStore::RemoveEdited(EditedFile &file) {
    if (const std::unique_ptr<AssetStore> &store = currentStore.Get())
        store->edited.erase(&file);
}

// The part stays loaded and in its file until the next save, when ContentToSave leaves it out.
// Marking the file dirty makes sure that SaveDirty gets to it.
void AssetStore::RemoveLater(const DataAsset &part) {
    removedParts.insert(part.Identifier());
    SetDirty(part);
}

Dictionary AssetStore::ContentToSave(const AssetFile &file) const {
    const std::vector<AssetLoader::Part> parts = loader.PartsOf(file.Path());
    Dictionary content = file.ContentOf(parts);
    for (const AssetLoader::Part &part : parts) {
        if (!removedParts.contains(part.asset->Identifier()))
            continue;
        // References from the rest of the file are cleared along with the entry, or they would
        // point to a part that is gone. The result goes back into `content`, so several removals
        // add up.
        content = WithoutReferences(content, part.key).AsDictionary();
        content.Remove(part.key);
    }
    return content;
}

// Saves the changes made to the live asset and returns the problem, if there is one. On failure
// the file stays dirty and its removed parts stay noted, so a later call tries again.
std::string AssetStore::SaveInPlace(const std::string &identifier) {
    const auto file = files.find(identifier);
    if (file == files.end())
        return "";
    const std::vector<AssetLoader::Part> parts = loader.PartsOf(identifier);
    // The hook may change the asset, so it must run before the content to save is gathered. The
    // main asset is the last part.
    if (!parts.empty() && file->second.IsChangedBy(parts))
        HaveComputed(*parts.back().asset);
    const Dictionary wanted = ContentToSave(file->second);
    AssetFile::Outcome outcome = Save(file->second, wanted);
    // Nobody can be asked here which version stays, so the others' version does. Otherwise, all later saves would be
    // held up.
    const bool isContested = outcome.isContested;
    if (isContested)
        outcome = Save(file->second, wanted, AssetFile::Version::Theirs);
    if (!outcome.IsSaved())
        return ProjectPath(identifier) + ".json: " + outcome.problem;
    dirty.erase(identifier);
    // With the "#" in the prefix, saving "A/Sword" leaves the removed parts of "A/Sword2" alone.
    std::erase_if(removedParts, [&](const std::string &part) { return part.starts_with(identifier + "#"); });
    if (!isContested)
        return "";
    // Gives the live asset the others' content. This has to follow the erasing from `dirty`, as
    // Adopt skips dirty assets.
    Adopt(identifier + ".json");
    return "Somebody else has changed " + ProjectPath(identifier) + ".json meanwhile: try again";
}

std::vector<std::string> AssetStore::SaveDirty() {
    std::vector<std::string> problems;
    BeginBatch();
    // Goes through a copy of the list, as SaveInPlace erases from `dirty`. One failure doesn't
    // stop the others, and the batch has the postprocessor told once for the whole run.
    for (const std::string &identifier : std::vector<std::string>(dirty.begin(), dirty.end())) {
        const std::string problem = SaveInPlace(identifier);
        if (!problem.empty())
            problems.push_back(problem);
    }
    EndBatch();
    return problems;
}

void AssetStore::HaveComputed(DataAsset &main) {
    const PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const settings = config ? config->MainConfig() : nullptr;
    if (settings && settings->rpcDefs.assetPreSaveRPC.IsValid())
        settings->rpcDefs.assetPreSaveRPC.ExecuteStatic({ToValue(&main)});
}

// Writes the wanted content through the file, then brings the index, the live entry and the
// references of other files up to date. `staying` decides which version wins if somebody else has
// changed the file too; without it, such a conflict comes back as contested.
AssetFile::Outcome AssetStore::Save(AssetFile &file, const Dictionary &wanted,
                                    std::optional<AssetFile::Version> staying) {
    const std::string identifier = file.Path();
    const auto ofLive = files.find(identifier);
    // The live asset's file is recognized by its address in `files`; an AssetFile elsewhere
    // belongs to a copy, even if the path is the same.
    const bool isCopy = ofLive == files.end() || &ofLive->second != &file;
    // Saving a copy has the live asset read the file again, which would undo its own changes. So these are saved first.
    if (isCopy && dirty.contains(identifier)) {
        const std::string problem = SaveInPlace(identifier);
        if (!problem.empty())
            return {.problem = problem};
    }
    const std::string path = identifier + ".json";
    bool isKept = false;
    // Puts the texts of the version that loses into the trash. If the others' version stays,
    // raising Changing is left to Adopt, which does so right before the live asset takes their
    // text.
    const auto keep = [&](const AssetFile::Texts &lost) {
        isKept = !lost.empty();
        if (isKept)
            OpenTrash(path);
        for (const auto &[name, text] : lost)
            WriteFile(lastTrash / name, text);
        if (staying != AssetFile::Version::Theirs)
            Changing.Raise(path);
    };
    AssetFile::Outcome outcome =
        file.Save(wanted, staying, keep, [this](const std::string &part) { return ReferencesTo(part + ".json"); });
    if (PexlarConfig *const config = PexlarConfig::Instance(); config && isKept && outcome.IsSaved())
        config->ShowNotifyAutohide(
            (staying == AssetFile::Version::Theirs ? "Your version of " : "The others' version of ") +
                ProjectPath(path) + " lies in " + lastTrash.string(),
            8);
    // Nothing of the user's went to disk, be it for a conflict, a failure or because the others'
    // version stays, so the index and the notes for the postprocessor aren't touched below.
    if (!outcome.hasWritten) {
        // Updates the live asset to the file's content, which others have changed.
        if (isKept)
            Refresh(path);
        return outcome;
    }
    files.erase(identifier);
    files.try_emplace(identifier, loader, identifier);
    // Keeps the search labels: inspectors update them before they save, so they already fit the new content. If
    // somebody had deleted the file, there are none to keep.
    const ContentIndex::File *const known = index.Find(path);
    // A copy is needed, as renewing the index may replace or drop the entry behind `known`. After
    // that, the pointer serves merely as a sign that there was one.
    const ContentIndex::File before = known ? *known : ContentIndex::File();
    index.Renew(path);
    if (known && before.AreLabelsCurrent())
        index.SetLabels(path, before.labels);
    // KeepReplaced compares this text with the file later, to notice that somebody has overwritten
    // what was saved here.
    savedTexts[path] = loader.LoadText(path).value_or("");
    Note(Changed, path);
    Tell();
    // Entries of gathered lists were written into their own files, so these are read again.
    if (Contains(loader.LoadText(path).value_or(""), "\"gather\""))
        Refresh();
    for (const auto &[name, newName] : outcome.renamedParts) {
        const ContentName part(identifier + "#" + name, ContentName::Kind::Part);
        // This file has the new part name already, so just the references in other files are
        // rewritten. No file moves, hence the empty list and the identity.
        const std::string problem = Rewrite(part, identifier + "#" + newName, {}, std::identity(), true);
        if (problem.empty())
            continue;
        outcome.problem = "Others still know " + name + " by its former name: " + problem;
        // Keeps the renaming, so that the next save tries it again.
        file.RenamePart(name, newName);
    }
    return outcome;
}

// Fills in search labels that are out of date, for the types that the caller means. Without a
// valid hook in the settings it does nothing, and the labels stay marked as outdated.
void AssetStore::RenewLabels(const std::function<bool(const Type *type)> &isMeant) {
    const PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const settings = config ? config->MainConfig() : nullptr;
    if (!settings || !settings->rpcDefs.setAssetSearchLabelRPC.IsValid())
        return;
    // The paths are gathered first, as loading assets and setting labels may change the index,
    // which must not happen while it is being walked.
    std::vector<std::string> paths;
    for (const auto &[path, file] : index.All()) {
        // Leaves out types that the settings don't list: they have no labels, so loading their many files would only
        // waste time.
        if (!file.AreLabelsCurrent() && path.ends_with(".json") && file.type && isMeant(file.type) &&
            settings->GetAssetTypeInfo(file.type->FullName()))
            paths.push_back(path);
    }
    for (const std::string &path : paths) {
        const std::vector<AssetLoader::Part> parts = Load(path);
        // Removes the old labels. Also marks the file as labelled, in case the hook below sets none.
        index.SetLabels(path, {});
        if (!parts.empty())
            settings->rpcDefs.setAssetSearchLabelRPC.ExecuteStatic({ToValue(parts.back().asset.Get())});
    }
}

// --- Changes from outside ---

void AssetStore::Refresh(std::string_view path) { Take(index.Renew(path)); }

// Passes on what the index found changed: warns the user about files he has open, updates live
// assets and notes the paths. Deleted files are noted, but their loaded assets aren't touched
// here.
void AssetStore::Take(const ContentIndex::Changes &changes) {
    // The user isn't told of changes by his own save.
    const bool isNews = std::ranges::none_of(edited, &EditedFile::IsSaving);
    for (const std::string &path : changes.changed) {
        // A text that the open file knows already is no news, hence the comparison with LastText.
        // KeepReplaced runs while the message is built and adds where the user's version lies.
        const EditedFile *const open = isNews ? FindEdited(path) : nullptr;
        if (PexlarConfig *const config = PexlarConfig::Instance();
            config && open && open->file->LastText() != loader.LoadText(path))
            config->ShowNotifyAutohide(ProjectPath(path) + " has been changed elsewhere" + KeepReplaced(path), 8);
        Note(Changed, path);
        Adopt(path);
    }
    for (const std::string &path : changes.deleted)
        Note(Deleted, path);
    Tell();
}

// If somebody else has overwritten the user's file, puts the user's version into his own trash. The other's trash may
// be on another machine.
std::string AssetStore::KeepReplaced(const std::string &path) {
    // extract also removes the entry, so a saved text goes into the trash once at most, until the
    // next save enters a new one.
    const auto own = savedTexts.extract(path);
    if (!own || own.mapped() == loader.LoadText(path))
        return "";
    OpenTrash(path);
    try {
        WriteFile(lastTrash / path, own.mapped());
    } catch (const FileError &error) {
        // A failure to keep the text becomes part of the notice and doesn't stop the update that
        // follows.
        return ". " + error.Message();
    }
    return ". What you had saved lies in " + lastTrash.string();
}

// Updates a loaded asset to its file's present content. The text is first built into a draft, and
// if that has problems, they go to the console and the live asset keeps its old content.
void AssetStore::Adopt(const std::string &path) {
    const std::string identifier(ContentIndex::IdentifierOf(path));
    const ContentIndex::File *const file = index.Find(path);
    // An asset with unsaved changes is updated when it is saved, not now. Templates are never updated, as references to
    // their objects would be lost.
    if (!file || !file->type || loader.PartsOf(identifier).empty() || dirty.contains(identifier) ||
        file->type == &Type::Of<Template>() || file->type == &Type::Of<SceneTemplate>())
        return;
    // A file such as a picture needs no JSON. Its asset is then described by its type alone, which
    // leaves the other fields to their defaults. If there is a JSON file beside it, that one is
    // adopted instead; its path ends with .json, so this recurses once at most.
    std::string text = Json::Stringify(Dictionary{{"type", file->type->FullName()}});
    if (path.ends_with(".json"))
        text = loader.LoadText(path).value_or("");
    else if (index.Find(identifier + ".json"))
        return Adopt(identifier + ".json");
    AssetLoader::Draft draft(loader, identifier, text);
    for (const std::string &problem : draft.Problems())
        Console::ContentError(problem);
    if (!draft.Problems().empty())
        return;
    // Raised before the draft takes effect, so listeners can still see the old state. Nothing may
    // be raised for a draft that was refused above.
    Changing.Raise(path);
    draft.Adopt();
    // Replaces an entry that exists but adds none, as files that weren't tracked get theirs in
    // Load or FileOf.
    if (files.erase(identifier))
        files.try_emplace(identifier, loader, identifier);
}

// Batches nest by counting. The end of the outermost closes the trash folder that its steps
// shared, and Tell, which does nothing inside a batch, then reports everything at once.
void AssetStore::EndBatch() {
    if (--batches == 0)
        isTrashOpen = false;
    Tell();
}

void AssetStore::Tell() {
    if (batches > 0 || std::ranges::all_of(noted, &std::vector<std::string>::empty))
        return;
    // Only these two lists are sorted. Those of moves keep their order, as each new path has the same index as its old
    // path.
    for (const Kind kind : {Changed, Deleted}) {
        std::vector<std::string> &paths = noted[kind];
        std::ranges::sort(paths);
        // unique removes just neighbours, so it depends on the sorting above. A file that was
        // saved twice in a batch is reported once.
        paths.erase(std::ranges::unique(paths).begin(), paths.end());
    }
    // The lists are emptied before the postprocessor runs, so changes that it makes itself are
    // collected in fresh lists and not mixed up with those being told.
    PexlarAssetPostprocessor::Tell(std::exchange(noted, std::vector<std::vector<std::string>>(KindCount)));
}

// --- New files ---

std::string AssetStore::Create(DataAsset &asset, const std::string &path) {
    std::string problem = ProblemWithNew(path);
    if (problem.empty() && !path.ends_with(".json"))
        problem = ProjectPath(path) + " must end with .json";
    if (!problem.empty())
        return problem;
    const std::string identifier(ContentIndex::IdentifierOf(path));
    asset.SetName(identifier.substr(identifier.rfind('/') + 1));
    const std::string text =
        ToContentText(loader.Write(identifier, {{"", &asset}}, AssetLoader::Extent::WithoutDefaults));
    // The text is tried out before it is written, so an asset that couldn't be read back leaves no
    // file behind.
    AssetLoader::Draft draft(loader, identifier, text);
    if (!draft.Problems().empty())
        return draft.Problems().front();
    try {
        WriteFile(index.Root() / path, text);
    } catch (const FileError &error) {
        return error.Message();
    }
    // Follows the writing, so a failure on disk leaves the loader without an asset that has no
    // file.
    draft.Adopt();
    Refresh(path);
    return "";
}

// Adds a part to an existing asset by saving the file with one part more. Returns the problem, or
// an empty string.
std::string AssetStore::AddPart(DataAsset &part, const std::string &path) {
    std::vector<AssetLoader::Part> parts = Load(path);
    const std::string identifier(ContentIndex::IdentifierOf(path)), key = "#" + part.Name();
    if (parts.empty() || !path.ends_with(".json"))
        return "There is no asset " + ProjectPath(path);
    if (!IsPartName(part.Name()))
        return "\"" + part.Name() + "\" can't be a name";
    if (std::ranges::find(parts, key, &AssetLoader::Part::key) != parts.end())
        return "\"" + part.Name() + "\" is there already";
    // The new part goes to the front, because the main asset must stay last: others find it with
    // parts.back().
    parts.insert(parts.begin(), {key, &part});
    // at() can't fail here, as Load creates the entry for each JSON file that it loads.
    AssetFile &file = files.at(identifier);
    return Save(file, file.ContentOf(parts)).problem;
}

std::string AssetStore::CreateFolder(const std::string &path) {
    const std::string problem = ProblemWithNew(path);
    if (!problem.empty())
        return problem;
    std::error_code error;
    // Makes missing parent folders too, so the path may be several steps deep.
    fs::create_directories(index.Root() / path, error);
    if (error)
        return "Cannot make " + ProjectPath(path) + ": " + error.message();
    index.Renew(path);
    Note(Changed, path);
    Tell();
    return "";
}

// Copies a file. References of the file to itself by its full name become references to the copy.
static void CopyContent(const fs::path &from, const fs::path &to, const std::string &identifier,
                        const std::string &newIdentifier) {
    std::string content = ReadFile(from);
    const ContentName name(identifier, ContentName::Kind::Asset);
    // MayBeIn is a quick look at the text that spares parsing files without the name. If nothing
    // is renamed, the text is written as it was read, with its formatting.
    if (from.extension() == ".json" && name.MayBeIn(content)) {
        if (const std::optional<Value> renamed = name.Renamed(Json::Parse(content), newIdentifier))
            content = ToContentText(*renamed);
    }
    WriteFile(to, content);
}

// Copies a file with its companions, or a whole folder, and returns the problem, if there is one.
// If a step fails, what was copied so far is removed again.
std::string AssetStore::Copy(const std::string &from, const std::string &to) {
    const bool isFolder = index.IsFolder(from);
    if (!isFolder && !index.Find(from))
        return "There is no " + ProjectPath(from);
    std::string problem = ProblemWithNew(to);
    if (problem.empty() && (from.empty() || IsPathInside(from, to)))
        problem = ProjectPath(from) + " can't be copied into itself";
    if (!problem.empty())
        return problem;

    // Pairs of source and target, worked out before anything is written. Copying "A/Old" to
    // "A/New" turns "A/Old/x.json" into "A/New" + "/x.json".
    std::vector<std::pair<std::string, std::string>> copies;
    if (isFolder) {
        // Starting from the name with its slash skips neighbours such as "A/Old-2", which sort
        // before it. The files of the folder then follow one another, so the first one outside
        // ends the search.
        for (auto file = index.All().lower_bound(from + "/"); file != index.All().end(); ++file) {
            if (!IsPathInside(from, file->first))
                break;
            copies.emplace_back(file->first, to + file->first.substr(from.size()));
        }
    } else {
        const std::string newStem(ContentIndex::IdentifierOf(to));
        // Companions keep their own extension: with "A/Sword.json" copied to "A/Axe.json",
        // "A/Sword.png" becomes "A/Axe.png".
        for (const std::string &path : WithCompanions(from))
            copies.emplace_back(path, newStem + path.substr(path.rfind('.')));
    }
    std::vector<fs::path> made;
    try {
        if (isFolder)
            fs::create_directories(index.Root() / to);
        for (const auto &[source, target] : copies) {
            // ProblemWithNew has looked at the main target alone, so a companion may still meet an
            // existing file. A target enters `made` after its copy is complete, which keeps the
            // cleanup below away from files that were there before.
            if (exists(index.Root() / target))
                throw FileError(ProjectPath(target) + " is there already");
            CopyContent(index.Root() / source, index.Root() / target, std::string(ContentIndex::IdentifierOf(source)),
                        std::string(ContentIndex::IdentifierOf(target)));
            made.push_back(index.Root() / target);
        }
    } catch (const std::exception &error) {
        // Errors during the cleanup are ignored, so that the first failure is the one reported.
        // Removing the whole target folder is possible because ProblemWithNew found nothing at
        // that place.
        std::error_code ignored;
        for (const fs::path &file : made)
            fs::remove(file, ignored);
        if (isFolder)
            fs::remove_all(index.Root() / to, ignored);
        return error.what();
    }
    BeginBatch();
    if (isFolder)
        Refresh(to);
    for (const auto &[source, target] : copies) {
        Refresh(target);
        // The copy has the same content, so it takes over the labels and needs no loading to
        // compute them.
        if (const ContentIndex::File *original = index.Find(source); original && !original->labels.empty())
            index.SetLabels(target, original->labels);
    }
    EndBatch();
    return "";
}

// --- Moves ---

std::vector<std::string> AssetStore::ReferencesTo(const std::string &path) const {
    const bool isFolder = index.IsFolder(path);
    const ContentName name(isFolder ? path : std::string(ContentIndex::IdentifierOf(path)),
                           isFolder ? ContentName::Kind::Folder : ContentName::Kind::Asset);
    const auto isIn = [&](const std::string &text) {
        try {
            return name.MayBeIn(text) && name.IsIn(Json::Parse(text));
        } catch (const JsonError &) {
            // Damaged JSON is reported when the file is loaded.
            return false;
        }
    };
    std::vector<std::string> found;
    for (const auto &[file, entry] : index.All()) {
        if (!file.ends_with(".json") || file == path || (isFolder && IsPathInside(path, file)))
            continue;
        // An open file may also refer to the name in unsaved changes.
        const EditedFile *const open = FindEdited(file);
        if (isIn(FileMemory::Read(index.Root().native() + "/" + file).value_or("")) || (open && isIn(open->Text())))
            found.push_back(ProjectPath(file));
    }
    return found;
}

// Moves a file with its companions, or a folder, and has references to it rewritten. The checks
// come before anything is saved, so a refused move changes nothing.
std::string AssetStore::Move(const std::string &from, const std::string &to) {
    const bool isFolder = index.IsFolder(from);
    if (from.empty() || (!isFolder && !index.Find(from)))
        return "There is no " + ProjectPath(from);
    std::string problem = ProblemWithNew(to);
    if (problem.empty() && IsPathInside(from, to))
        problem = ProjectPath(from) + " can't be moved into itself";
    // Files keep the extension they have, so with another one in `to`, the file wouldn't land at
    // the path that was asked for.
    if (problem.empty() && !isFolder && fs::path(from).extension() != fs::path(to).extension())
        problem = ProjectPath(to) + " must end like " + ProjectPath(from);
    if (!problem.empty())
        return problem;
    // Saves changes in place first: they would be left behind under the old name.
    const std::vector<std::string> unsaved = SaveDirty();
    if (!unsaved.empty())
        return unsaved.front();

    const std::string oldName = isFolder ? from : std::string(ContentIndex::IdentifierOf(from));
    const std::string newName = isFolder ? to : std::string(ContentIndex::IdentifierOf(to));
    // Says where a path lies after the move; paths that don't take part come back unchanged. For
    // "A/Sword" to "B/Axe", "A/Sword.png" becomes "B/Axe" + ".png". For a folder, the folder's own
    // path is mapped as well as those inside it.
    const auto moved = [&](const std::string &path) {
        return isFolder ? path == from || IsPathInside(from, path) ? to + path.substr(from.size()) : path
               : ContentIndex::IdentifierOf(path) == oldName ? newName + path.substr(oldName.size())
                                                             : path;
    };
    return Rewrite(ContentName(oldName, isFolder ? ContentName::Kind::Folder : ContentName::Kind::Asset), newName,
                   isFolder ? std::vector{from} : WithCompanions(from), moved);
}

// Renames a part within its file and in the references to it. The identifier must contain "#",
// which the equal sizes below disprove.
std::string AssetStore::RenamePart(const std::string &identifier, const std::string &newName) {
    const std::string file = identifier.substr(0, identifier.find('#'));
    if (identifier.size() == file.size() || !index.Find(file + ".json"))
        return "\"" + identifier + "\" is no part of a file";
    if (!IsPartName(newName))
        return "\"" + newName + "\" can't be a name";
    const std::string newIdentifier = file + "#" + newName;
    for (const AssetLoader::Part &other : loader.PartsOf(file)) {
        if (other.asset->Identifier() == newIdentifier)
            return "\"" + newName + "\" is there already";
    }
    // Rewrite works on the texts on disk, and Adopt skips dirty assets, so unsaved changes must be
    // written first.
    const std::vector<std::string> unsaved = SaveDirty();
    if (!unsaved.empty())
        return unsaved.front();
    return Rewrite(ContentName(identifier, ContentName::Kind::Part), newIdentifier, {}, std::identity());
}

// Turns the parser's error into one that names the file, as Rewrite reads many and its caller sees
// nothing but the message.
static Value ParseContent(const std::string &path, const std::string &text) {
    try {
        return Json::Parse(text);
    } catch (const JsonError &error) {
        throw FileError(AssetStore::ProjectPath(path) + " is damaged: " + error.Message());
    }
}

// Gives a file, folder or part a new name everywhere. File moves and rewritten texts are gathered
// into one transaction, which runs after the whole content has been searched; the index, open
// copies and live assets follow. `moved` maps an old path to its new one, and `isPartRenamed` says
// that the part's own file has the new name already.
std::string AssetStore::Rewrite(const ContentName &name, const std::string &newIdentifier,
                                const std::vector<std::string> &moves, const Moved &moved, bool isPartRenamed) {
    // An absolute path, as the next start may finish the moves in another working directory.
    const fs::path root = fs::absolute(index.Root());
    const std::string ownFile = name.Identifier().substr(0, name.Identifier().find('#')) + ".json";
    FileTransaction transaction(EditorFolder() / "moves");
    std::vector<std::string> written;
    std::map<std::string, std::vector<std::string>> labels;
    try {
        for (const std::string &path : moves)
            transaction.Move(root / path, root / moved(path));
        for (const auto &[path, file] : index.All()) {
            // Labels belong to a path and would be lost when the index renews the old and new
            // paths, so they are set aside under the new path.
            if (moved(path) != path && !file.labels.empty())
                labels.emplace(moved(path), file.labels);
            if (!path.ends_with(".json"))
                continue;
            const bool isOwnFile = name.IsPart() && path == ownFile;
            if (isOwnFile && isPartRenamed)
                continue;
            const std::string text = FileMemory::Read(root.native() + "/" + path).value_or("");
            // The part's own file is parsed in any case, as it can name the part by its short key,
            // without the full identifier that MayBeIn looks for.
            if (!isOwnFile && !name.MayBeIn(text))
                continue;
            if (const std::optional<Value> renamed = name.Renamed(ParseContent(path, text), newIdentifier, isOwnFile)) {
                transaction.Write(root / moved(path), ToContentText(*renamed));
                // The part's own file goes first, so that the others find the part by its new name.
                written.insert(isOwnFile ? written.begin() : written.end(), moved(path));
            }
        }
        // An error up to here, such as damaged JSON in a file that may hold the name, returns
        // before the transaction has run.
        transaction.Run();
    } catch (const Error &error) {
        return error.Message();
    }

    BeginBatch();
    // Both lists get their entry in the same round, so an old path and its new path have the same
    // index.
    for (const std::string &path : moves) {
        index.Renew(path);
        index.Renew(moved(path));
        Note(MovedFrom, path);
        Note(MovedTo, moved(path));
    }
    // Has to follow the renewal above, which creates the entries for the new paths.
    for (const auto &[path, texts] : labels)
        index.SetLabels(path, texts);
    // Open copies take on the new path and names, so that their next save doesn't go to the old
    // place. Their paths must lie in the content, as the result of Below is used unchecked.
    for (EditedFile *file : edited)
        file->Follow(ProjectPath(moved(*Below(file->Path()))), name, newIdentifier);
    // Live parts take their new name before the rewritten files are adopted below, so that these
    // texts meet parts with matching names.
    if (name.IsPart() && !isPartRenamed)
        AssetFile::RenameLive(loader, name, newIdentifier);
    for (const std::string &path : written) {
        index.Renew(path);
        Note(Changed, path);
        Adopt(path);
    }
    EndBatch();
    return "";
}

// --- Trash ---

// Moves a file or folder, also to another disk.
static void MoveAway(const fs::path &from, const fs::path &to) {
    fs::create_directories(to.parent_path());
    std::error_code error;
    // Renaming fails between disks, and then the content is copied and the original removed. The
    // copy throws if it fails, so the original isn't deleted without a complete copy.
    fs::rename(from, to, error);
    if (!error)
        return;
    fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::copy_symlinks);
    fs::remove_all(from);
}

// Picks the folder for what is thrown away next. Steps of one batch share a folder, unless it
// holds something at this path already. If the name with the current time is taken, " 2" is added,
// then " 3" and so on.
void AssetStore::OpenTrash(const std::string &path) {
    if (!isTrashOpen || exists(lastTrash / path)) {
        const fs::path now = EditorFolder() / "trash" / ToText(DateTime::Now(), "yyyy-MM-dd HH.mm.ss");
        lastTrash = now;
        for (int next = 2; exists(lastTrash); ++next)
            lastTrash = now.string() + " " + ToText(next);
    }
    // Outside of a batch the folder counts as closed at once, so the next call picks a new one.
    isTrashOpen = batches > 0;
}

// Moves a file with its companions, or a folder, into the trash, where the paths stay the same as
// in the content. If one move fails, those before it are undone.
std::string AssetStore::MoveToTrash(const std::string &path) {
    const bool isFolder = index.IsFolder(path);
    if (path.empty() || (!isFolder && !index.Find(path)))
        return "There is no " + ProjectPath(path);
    OpenTrash(path);
    const std::vector<std::string> paths = isFolder ? std::vector{path} : WithCompanions(path);
    size_t count = 0;
    try {
        for (; count < paths.size(); ++count)
            MoveAway(index.Root() / paths[count], lastTrash / paths[count]);
    } catch (const fs::filesystem_error &failure) {
        // `count` is the number of finished moves. If the second of two fails, it is 1, and the
        // loop moves back paths[0] alone.
        while (count-- > 0) {
            std::error_code ignored;
            fs::rename(lastTrash / paths[count], index.Root() / paths[count], ignored);
        }
        return failure.what();
    }
    for (const std::string &gone : paths) {
        // Forgets unsaved changes of what is gone, or the next SaveDirty would try to save them.
        // For a folder this covers the assets inside it.
        std::erase_if(dirty, [&](const std::string &identifier) {
            return identifier + ".json" == gone || IsPathInside(gone, identifier);
        });
        Refresh(gone);
        // The folder's own path is noted here, in addition to what Refresh finds about its files,
        // and the last Tell passes it on.
        if (isFolder)
            Note(Deleted, gone);
    }
    Tell();
    return "";
}

}
