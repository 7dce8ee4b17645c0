#include "LevelEditor/Files/EditedFile.h"

#include "Foundation/FieldType.h"
#include "Foundation/Json.h"
#include "LevelEditor/Files/AssetStore.h"

#include <algorithm>

namespace LevelEditor {

EditedFile::EditedFile(std::string path) : path(std::move(path)) {
    AssetStore::Current().AddEdited(*this);
    Revert();
}

EditedFile::~EditedFile() { AssetStore::RemoveEdited(*this); }

void EditedFile::Revert() {
    AssetStore &store = AssetStore::Current();
    AssetLoader &loader = store.Loader();
    const std::optional<std::string> below = AssetStore::Below(path);
    if (!below || !below->ends_with(".json") || store.Load(*below).empty())
        return;
    const std::string identifier(ContentIndex::IdentifierOf(*below));
    // Changes in place that are still to be saved count too.
    const std::string text = store.IsDirty(identifier)
                                 ? Json::Stringify(loader.Write(identifier, loader.PartsOf(identifier)))
                                 : loader.LoadText(*below).value_or("");
    std::unique_ptr<AssetLoader::Draft> draft = AssetFile::Read(loader, identifier, text);
    if (!draft->Problems().empty())
        return;
    if (copies)
        Adopt(draft->Parts());
    else
        parts = (copies = std::move(draft))->Parts();
    isOutdated = isUnwritten = false;
    file.emplace(loader, identifier, parts);
}

void EditedFile::SetOutdated() {
    isOutdated = true;
    if (file)
        file->Remember();
}

// Only the loader gives these names, but a copy must have that of its file.
static void Identify(DataAsset &copy, std::string identifier) {
    const_cast<std::string &>(copy.Identifier()) = std::move(identifier);
}

void EditedFile::Adopt(const std::vector<Part> &found) {
    for (Part &part : parts) {
        if (const auto own = renamed.find(part.key.substr(!part.key.empty())); own != renamed.end())
            part.key = "#" + own->second;
    }
    renamed.clear();
    std::vector<Part> gone = std::exchange(parts, {});
    CopyContext context;
    for (const auto &[key, asset] : found) {
        const Type &type = Type::OfObject(*asset);
        const auto same = std::ranges::find_if(
            gone, [&](const Part &part) { return part.key == key && &Type::OfObject(*part.asset) == &type; });
        if (same != gone.end()) {
            parts.push_back(*same);
            gone.erase(same);
        } else {
            parts.push_back({key, added.emplace_back(type.New<DataAsset>()).get()});
        }
        Identify(*parts.back().asset, asset->Identifier());
        parts.back().asset->SetName(asset->Name());
        context.Add(*asset, *parts.back().asset);
    }
    for (size_t i = 0; i < parts.size(); ++i)
        CopyFields(Instance::Of(*parts[i].asset), Instance::Of(*found[i].asset), context);
    for (const Part &part : gone)
        part.asset->End();
}

Ref<DataAsset> EditedFile::Find(std::string_view name) const {
    for (const Part &part : parts) {
        if (part.key.empty() ? name.empty() : part.key.substr(1) == name)
            return part.asset;
    }
    return nullptr;
}

Ref<DataAsset> EditedFile::CopyOf(const DataAsset &live) const {
    const std::string &identifier = live.Identifier();
    const std::string_view own = file ? std::string_view(file->Path()) : "";
    if (own.empty() || !identifier.starts_with(own))
        return nullptr;
    const std::string_view key = std::string_view(identifier).substr(own.size());
    return key.empty() || key.starts_with('#') ? Find(key.substr(key.empty() ? 0 : 1)) : nullptr;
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

void EditedFile::Insert(std::string_view name, DataAsset &asset) {
    // Before the main asset.
    parts.insert(parts.empty() ? parts.end() : parts.end() - 1, {"#" + std::string(name), &asset});
}

void EditedFile::Remove(const DataAsset &copy) {
    const auto part =
        std::ranges::find_if(parts, [&](const Part &each) { return !each.key.empty() && each.asset == &copy; });
    if (part == parts.end())
        return;
    const Ref<DataAsset> asset = part->asset;
    parts.erase(part);
    asset->End();
}

void EditedFile::Withdraw(const DataAsset &copy) {
    std::erase_if(parts, [&](const Part &part) { return !part.key.empty() && part.asset == &copy; });
}

void EditedFile::PutBack(const DataAsset &copy) {
    const auto known = std::ranges::find(added, &copy, &Owned<DataAsset>::get);
    if (known != added.end() && IsFree(copy.Name()))
        Insert(copy.Name(), **known);
}

bool EditedFile::IsFree(std::string_view name) const { return AssetStore::IsPartName(name) && !Find(name); }

bool EditedFile::Rename(const DataAsset &copy, std::string_view newName) {
    const auto part = std::ranges::find_if(parts, [&](const Part &each) { return each.asset == &copy; });
    if (part == parts.end() || part->key.empty() || !IsFree(newName))
        return false;
    // The first name is what the file knows.
    const auto known = renamed.extract(part->key.substr(1));
    const std::string firstName = known ? known.mapped() : part->key.substr(1);
    if (firstName != newName)
        renamed.emplace(newName, firstName);
    part->key = "#" + std::string(newName);
    part->asset->SetName(std::string(newName));
    return true;
}

std::string EditedFile::Text() const { return file ? Json::Stringify(file->ContentOf(parts)) : ""; }

Value EditedFile::ContentOf(const DataAsset &copy) const {
    const auto part = std::ranges::find_if(parts, [&](const Part &each) { return each.asset == &copy; });
    return file && part != parts.end() && !part->key.empty() ? file->ContentOf(parts)[part->key] : Value();
}

bool EditedFile::HasChanges() const { return file && file->IsChangedBy(parts); }

AssetFile::Outcome EditedFile::Write(const Dictionary &wanted, std::optional<ConflictWinner> winner) {
    isSaving = true;
    const AssetFile::Outcome outcome = AssetStore::Current().Save(*file, wanted, winner);
    isSaving = false;
    isOutdated |= outcome.hasMerged;
    isUnwritten |= !outcome.IsSaved();
    return outcome;
}

AssetFile::Outcome EditedFile::Save(std::optional<ConflictWinner> winner) {
    const std::string problem = SaveNames();
    if (!problem.empty())
        return {.problem = problem};
    const bool wasUnwritten = isUnwritten;
    const AssetFile::Outcome outcome = Write(file->ContentOf(parts), winner);
    isUnwritten = wasUnwritten && !outcome.IsSaved();
    return outcome;
}

AssetFile::Outcome EditedFile::SavePart(const DataAsset &copy) {
    const std::string problem = SaveNames();
    const auto part = std::ranges::find_if(parts, [&](const Part &each) { return each.asset == &copy; });
    if (!problem.empty() || part == parts.end())
        return {.problem = problem.empty() ? "\"" + copy.Name() + "\" is no part of " + path : problem};
    return Write(part->key.empty() ? file->ContentOf(parts) : file->ContentWith(parts, part->key));
}

std::string EditedFile::SaveList(const DataAsset &copy, const std::string &field) {
    const std::string problem = SaveNames();
    const auto part = std::ranges::find_if(parts, [&](const Part &each) { return each.asset == &copy; });
    if (!problem.empty() || part == parts.end())
        return problem.empty() ? "\"" + copy.Name() + "\" is no part of " + path : problem;
    return Write(file->ContentWithList(parts, part->key, field)).problem;
}

bool EditedFile::IsInFile(std::string_view name) const {
    const std::vector<Part> live = AssetStore::Current().Loader().PartsOf(file->Path());
    return std::ranges::count(live, "#" + std::string(name), &Part::key) > 0;
}

Ref<DataAsset> EditedFile::AddToFile(Owned<DataAsset> asset, std::string_view name, std::string &problem) {
    // Somebody else may have added one of that name.
    const Ref<DataAsset> part = file && IsInFile(name) ? nullptr : Add(std::move(asset), name);
    if (!part) {
        problem = "\"" + std::string(name) + "\" can't be a name here, or is taken";
        return nullptr;
    }
    const bool wasUnwritten = isUnwritten;
    problem = SavePart(*part).problem;
    if (problem.empty())
        return part;
    Remove(*part);
    isUnwritten = wasUnwritten;
    return nullptr;
}

std::string EditedFile::SaveNames() {
    if (!file)
        return "There is no " + path;
    isSaving = true;
    std::string problem;
    while (problem.empty() && !renamed.empty()) {
        const auto [name, nameInFile] = *renamed.begin();
        // Somebody else may have renamed or deleted it, too.
        if (IsInFile(nameInFile))
            problem = AssetStore::Current().RenamePart(file->Path() + "#" + nameInFile, name);
        if (!problem.empty())
            break;
        file->RenamePart(nameInFile, name);
        renamed.erase(name);
    }
    isSaving = false;
    isUnwritten |= !problem.empty();
    return problem;
}

std::string EditedFile::RemoveFromFile(const std::vector<Ref<DataAsset>> &toRemove) {
    const std::string problem = SaveNames();
    if (!problem.empty())
        return problem;
    std::vector<std::string> keys;
    for (const Part &part : parts) {
        if (!part.key.empty() && std::ranges::find(toRemove, part.asset) != toRemove.end())
            keys.push_back(part.key);
    }
    const AssetFile::Outcome outcome = Write(file->ContentWithout(keys));
    for (const Ref<DataAsset> &copy : outcome.IsSaved() ? toRemove : std::vector<Ref<DataAsset>>()) {
        if (copy)
            Remove(*copy);
    }
    return outcome.problem;
}

void EditedFile::Follow(std::string newPath) {
    path = std::move(newPath);
    if (!file)
        return;
    const std::string former = file->Path();
    file->Follow(std::string(ContentIndex::IdentifierOf(*AssetStore::Below(path))));
    if (file->Path() == former)
        return;
    for (const Part &part : parts) {
        // New ones get theirs when the file is read again.
        if (const std::string &identifier = part.asset->Identifier(); !identifier.empty())
            Identify(*part.asset, file->Path() + identifier.substr(former.size()));
        if (part.key.empty())
            part.asset->SetName(file->Path().substr(file->Path().rfind('/') + 1));
    }
}

void EditedFile::FollowPart(const std::string &identifier, const std::string &newIdentifier) {
    if (isSaving || !file || !identifier.starts_with(file->Path() + "#"))
        return;
    const std::string name = identifier.substr(file->Path().size() + 1),
                      newName = newIdentifier.substr(file->Path().size() + 1);
    file->RenamePart(name, newName);
    // Who has given his copy a name of its own keeps that.
    const auto own = std::ranges::find(renamed, name, &std::pair<const std::string, std::string>::second);
    if (own != renamed.end()) {
        if (own->first == newName)
            renamed.erase(own);
        else
            own->second = newName;
        return;
    }
    for (Part &part : parts) {
        if (part.key == "#" + name && !Find(newName)) {
            part.key = "#" + newName;
            part.asset->SetName(newName);
        }
    }
}

}
