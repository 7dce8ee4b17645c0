#include "LevelEditor/Files/EditedFile.h"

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
    parts.clear();
    added.clear();
    copies.reset();
    file.reset();
    renamed.clear();
    if (!below || !below->ends_with(".json") || store.Load(*below).empty())
        return;
    const std::string identifier(ContentIndex::IdentifierOf(*below));
    // Changes in place that are still to be saved count too.
    const std::string text = store.IsDirty(identifier)
                                 ? Json::Stringify(loader.Write(identifier, loader.PartsOf(identifier)))
                                 : loader.LoadText(*below).value_or("");
    copies.emplace(loader, identifier, text);
    if (!copies->Problems().empty())
        return copies.reset();
    parts = copies->Parts();
    file.emplace(loader, identifier, parts);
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
    // Before the main asset.
    parts.insert(parts.empty() ? parts.end() : parts.end() - 1, {"#" + std::string(name), part});
    added.push_back(std::move(asset));
    return part;
}

void EditedFile::Remove(const DataAsset &copy) {
    std::erase_if(parts, [&](const Part &part) { return !part.key.empty() && part.asset == &copy; });
}

bool EditedFile::IsFree(std::string_view name) const {
    return !name.empty() && name.find_first_of("#/\"") == std::string_view::npos && !Find(name);
}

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

std::string EditedFile::Text() const {
    return file ? Json::Stringify(AssetStore::Current().Loader().Write(file->Path(), parts)) : "";
}

bool EditedFile::HasChanges() const { return file && file->IsChangedBy(parts); }

AssetFile::Outcome EditedFile::Save(std::optional<ConflictWinner> winner) {
    if (!file)
        return {.problem = "There is no " + path};
    AssetStore &store = AssetStore::Current();
    while (!renamed.empty()) {
        const auto [name, nameInFile] = *renamed.begin();
        const std::string problem = store.RenamePart(file->Path() + "#" + nameInFile, name);
        if (!problem.empty())
            return {.problem = problem};
        file->RenamePart(nameInFile, name);
        renamed.erase(name);
    }
    return store.Save(*file, parts, winner);
}

void EditedFile::Follow(std::string newPath) {
    path = std::move(newPath);
    if (file)
        file->Follow(std::string(ContentIndex::IdentifierOf(*AssetStore::Below(path))));
}

}
