/*
 * Keeps editable copies of one file's assets and brings them back into the file. Revert reads the
 * file into a draft; the first draft's assets become the copies, and Adopt carries later ones over
 * into the existing objects. Edits change `parts`, the list of what the file is to contain, while
 * `copies` and `added` own the objects. Save hands the content of `parts` to the AssetStore and
 * then gives the copies their new identifiers. Follow adapts the path and identifiers when this
 * file, or something it belongs to, is moved or renamed.
 */
#include "LevelEditor/Files/EditedFile.h"

#include "Foundation/FieldType.h"
#include "Foundation/Json.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

#include <algorithm>

namespace LevelEditor {

EditedFile::EditedFile(std::string path) : path(std::move(path)) {
    AssetStore::Current().AddEdited(*this);
    Revert();
}

EditedFile::~EditedFile() { AssetStore::RemoveEdited(*this); }

// If the file can't be loaded or the draft has problems, this returns early: the copies, `file`
// and isOutdated stay as they were.
void EditedFile::Revert() {
    AssetStore &store = AssetStore::Current();
    AssetLoader &loader = store.Loader();
    const std::optional<std::string> below = AssetStore::Below(path);
    if (!below || !below->ends_with(".json") || store.Load(*below).empty())
        return;
    const std::string identifier(ContentIndex::IdentifierOf(*below));
    // Includes changes of the live assets that aren't saved yet.
    const std::string text = store.IsDirty(identifier)
                                 ? Json::Stringify(loader.Write(identifier, loader.PartsOf(identifier)))
                                 : loader.LoadText(*below).value_or("");
    std::unique_ptr<AssetLoader::Draft> draft = AssetFile::Read(loader, identifier, text);
    if (!draft->Problems().empty())
        return;
    // Only the first draft is kept. Later ones are read just for their content and end with this
    // call, so that pointers to the copies remain valid.
    if (copies)
        Adopt(draft->Parts());
    else
        parts = (copies = std::move(draft))->Parts();
    isOutdated = false;
    // Made anew, which also drops the renamed and forgotten names that the former one had
    // collected.
    file.emplace(loader, identifier, parts);
}

// Brings the copies in line with a newly read draft. A copy is reused if its key and type are the
// same; otherwise a new object is made, and copies without a counterpart are ended.
void EditedFile::Adopt(const std::vector<Part> &found) {
    // Renamings that weren't saved are taken back.
    for (Part &part : parts) {
        // The identifier still has the saved name: a copy with the key "#grid" and the identifier
        // "levels/057#board" gets "#board" back, and so finds its counterpart below.
        const std::string &identifier = part.asset->Identifier();
        if (!part.key.empty() && !identifier.empty())
            part.key = identifier.substr(identifier.find('#'));
    }
    std::vector<Part> gone = std::exchange(parts, {});
    CopyContext context;
    for (const auto &[key, asset] : found) {
        const Type &type = Type::OfObject(*asset);
        // The type has to match too, since fields can't be copied into an object of another type
        // under the same name.
        const auto same = std::ranges::find_if(
            gone, [&](const Part &part) { return part.key == key && &Type::OfObject(*part.asset) == &type; });
        if (same != gone.end()) {
            parts.push_back(*same);
            gone.erase(same);
        } else {
            parts.push_back({key, added.emplace_back(type.New<DataAsset>()).get()});
        }
        AssetFile::Identify(*parts.back().asset, asset->Identifier());
        parts.back().asset->SetName(asset->Name());
        context.Add(*asset, *parts.back().asset);
    }
    // Needs a second pass, because fields may refer to any asset of the file, and the context
    // knows all pairs only now. The loop above added one part for each found asset in the same
    // order, so the indices match.
    for (size_t i = 0; i < parts.size(); ++i)
        CopyFields(Instance::Of(*parts[i].asset), Instance::Of(*found[i].asset), context);
    for (const Part &part : gone)
        part.asset->End();
}

Ref<DataAsset> EditedFile::Find(std::string_view name) const {
    for (const Part &part : parts) {
        // The main asset has an empty key; the others have "#" and their name, so "#board" is
        // found as "board".
        if (part.key.empty() ? name.empty() : part.key.substr(1) == name)
            return part.asset;
    }
    return nullptr;
}

Ref<DataAsset> EditedFile::CopyOf(const DataAsset &live) const {
    // Compares identifiers, not names: a copy that has been renamed keeps its old identifier until it is saved.
    const auto copy = std::ranges::find_if(parts, [&](const Part &each) {
        // Added parts have no identifier before the save, so two empty ones must not count as a
        // match.
        return !live.Identifier().empty() && each.asset->Identifier() == live.Identifier();
    });
    return copy == parts.end() ? nullptr : copy->asset;
}

Ref<DataAsset> EditedFile::Add(Owned<DataAsset> asset, std::string_view name) {
    if (!IsFree(name))
        return nullptr;
    asset->SetName(std::string(name));
    const Ref<DataAsset> part = asset.get();
    Insert(name, *part);
    added.push_back(std::move(asset));
    return part;
}

// With the keys "#a" and "" in the list, inserting "b" gives "#a", "#b", "".
void EditedFile::Insert(std::string_view name, DataAsset &asset) {
    // The main asset stays the last one.
    parts.insert(parts.empty() ? parts.end() : parts.end() - 1, {"#" + std::string(name), &asset});
}

void EditedFile::Remove(const DataAsset &copy) {
    // The main asset has an empty key and is never removed.
    const auto part =
        std::ranges::find_if(parts, [&](const Part &each) { return !each.key.empty() && each.asset == &copy; });
    if (part == parts.end())
        return;
    // Taken before the erase, which makes the iterator invalid.
    const Ref<DataAsset> asset = part->asset;
    if (file)
        file->ForgetNames(part->key.substr(1));
    parts.erase(part);
    asset->End();
}

// Unlike Remove, this neither ends the object nor forgets its names.
void EditedFile::Withdraw(const DataAsset &copy) {
    std::erase_if(parts, [&](const Part &part) { return !part.key.empty() && part.asset == &copy; });
}

void EditedFile::PutBack(const DataAsset &copy) {
    const auto known = std::ranges::find(added, &copy, &Owned<DataAsset>::get);
    if (known != added.end() && IsFree(copy.Name()))
        Insert(copy.Name(), **known);
}

bool EditedFile::IsFree(std::string_view name) const { return AssetStore::IsPartName(name) && !Find(name); }

void EditedFile::GiveName(Part &part, const std::string &name) {
    part.key = "#" + name;
    part.asset->SetName(name);
}

// Fails for the main asset, and also for the part's present name, because IsFree finds the part
// itself. RenamePart needs the old key, so it has to come before GiveName.
bool EditedFile::Rename(const DataAsset &copy, std::string_view newName) {
    const auto part = std::ranges::find_if(parts, [&](const Part &each) { return each.asset == &copy; });
    if (part == parts.end() || part->key.empty() || !IsFree(newName))
        return false;
    // Other files can't refer to a new part, which has no identifier yet.
    if (file && !copy.Identifier().empty())
        file->RenamePart(part->key.substr(1), std::string(newName));
    GiveName(*part, std::string(newName));
    return true;
}

std::string EditedFile::Text() const { return file ? Json::Stringify(file->ContentOf(parts)) : ""; }

Value EditedFile::ContentOf(const DataAsset &copy) const {
    const auto part = std::ranges::find_if(parts, [&](const Part &each) { return each.asset == &copy; });
    return file && part != parts.end() && !part->key.empty() ? file->ContentOf(parts)[part->key] : Value();
}

bool EditedFile::HasChanges() const { return file && file->IsChangedBy(parts); }

AssetFile::Outcome EditedFile::Save(std::optional<AssetFile::Version> staying) {
    // The file was never read successfully, so there is nothing to write, only a problem to
    // report.
    if (!file) {
        const std::vector<std::string> problems = PexlarAssetDatabase::FindProblems(path);
        return {.problem = problems.empty() ? "There is no " + path : problems.front()};
    }
    if (HasChanges())
        AssetStore::HaveComputed(*Main());
    AssetStore &store = AssetStore::Current();
    isSaving = true;
    // Delays the calls of listeners until the file's parts have their new identifiers.
    store.BeginBatch();
    const AssetFile::Outcome outcome = store.Save(*file, file->ContentOf(parts), staying);
    if (outcome.hasWritten)
        isOutdated = outcome.hasMore;
    // If nothing was written, the old identifiers stay. Otherwise "levels/057" and the key
    // "#board" make "levels/057#board"; the main asset's empty key leaves the path alone.
    for (const Part &part : outcome.hasWritten ? parts : std::vector<Part>())
        AssetFile::Identify(*part.asset, file->Path() + part.key);
    // The delayed listeners have to run while isSaving is still true, so that they can recognize
    // the change as this object's own.
    store.EndBatch();
    isSaving = false;
    return outcome;
}

void EditedFile::Follow(std::string newPath, const ContentName &name, const std::string &newIdentifier) {
    path = std::move(newPath);
    // During a save, the parts already have their new names: nothing is left to do.
    if (!file || isSaving)
        return;
    // Comes before the loop, which takes the main asset's new name from the file's path.
    file->Follow(std::string(ContentIndex::IdentifierOf(*AssetStore::Below(path))), name, newIdentifier);
    for (Part &part : parts) {
        // New parts have no identifier before the file is read again, so they are skipped.
        const std::optional<Value> renamed = name.Renamed(part.asset->Identifier(), newIdentifier);
        if (!renamed)
            continue;
        AssetFile::Identify(*part.asset, std::string(renamed->AsText()));
        // The last section of the new identifier: "grid" for "levels/057#grid". Only the renaming
        // of a part uses it; if a folder or asset moves, the parts keep their keys. If the name is
        // taken here, the part keeps its key but still gets the new identifier.
        const std::string newName = newIdentifier.substr(newIdentifier.find_last_of("/#") + 1);
        if (part.key.empty())
            part.asset->SetName(file->Path().substr(file->Path().rfind('/') + 1));
        else if (name.IsPart() && IsFree(newName))
            GiveName(part, newName);
    }
}

}
