/*
 * Keeps a table of the files below a content folder, keyed by their path relative to it, with an
 * asset type, a lower-case search name and labels for each. A walk over the folder brings the
 * table in line with the disk and reports which files changed or went away. Between runs the table
 * rests in a JSON file, which is loaded before the first walk. Later walks and new labels just
 * mark the table as unwritten, and the destructor then stores it.
 */
#include "LevelEditor/Files/ContentIndex.h"

#include "Foundation/Asset.h"
#include "Foundation/FieldType.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <sys/stat.h>

namespace LevelEditor {

static constexpr std::string_view extension = ".json";
// The types of assets that no JSON file describes.
static constexpr std::pair<std::string_view, std::string_view> plainKinds[] = {
    {".svg", "Hostside.Sprite"},    {".png", "Hostside.Sprite"},    {".jpg", "Hostside.Sprite"},
    {".wav", "Hostside.AudioClip"}, {".ogg", "Hostside.AudioClip"},
};

namespace {

// Reports no problems: only the class is read here, and whoever loads the file reports what is wrong with it.
class SilentContext : public ReadContext {
public:
    Object *FindReference(const Value &, const Type &) override { return nullptr; }
    void Report(const std::string &) override {}
};

// The type of the file's asset; null if it has none. Throws an error if the file is damaged.
const Type *TypeIn(const std::string &file, std::string_view path) {
    for (const auto &[ending, name] : plainKinds) {
        if (path.ends_with(ending))
            return Type::Find(name);
    }
    if (!path.ends_with(extension))
        return nullptr;
    const Value tree = Json::Parse(FileMemory::Read(file).value_or(""));
    if (!tree.IsDictionary())
        return nullptr;
    const Dictionary content = tree.AsDictionary();
    // Other JSON is no asset, which is no damage: the type is null. But a file that names a class
    // which can't be found counts as damaged.
    if (!content.Has("class") && !content.Has("type"))
        return nullptr;
    SilentContext context;
    const Type *const type = ReadClass(content, Type::Of<DataAsset>(), context);
    return type ? type : throw FormatError("There is no such class");
}

// If reading fails, the assignment doesn't happen, so the file keeps the type it had before the
// damage. A file without a known type counts as a plain DataAsset.
void Identify(ContentIndex::File &file, const std::string &place, std::string_view path) {
    try {
        file.type = TypeIn(place, path);
        file.isDamaged = false;
    } catch (const Error &) {
        file.isDamaged = true;
        if (!file.type)
            file.type = &Type::Of<DataAsset>();
    }
}

std::string SearchNameOf(std::string_view path) {
    const std::string_view identifier = ContentIndex::IdentifierOf(path);
    return ToLower(identifier.substr(identifier.rfind('/') + 1));
}

// The status change time in nanoseconds, so 2 s and 5 ns give 2000000005. It also moves when a
// file is renamed or its permissions change, even if the content stays the same.
int64_t Changed(const struct stat &status) { return status.st_ctim.tv_sec * 1'000'000'000LL + status.st_ctim.tv_nsec; }

}

ContentIndex::ContentIndex(std::filesystem::path root, std::filesystem::path keptIn)
    : root(std::move(root)), keptIn(std::move(keptIn)) {
    // Has to come before Renew, which needs the stored times to compare with. Folders aren't
    // stored, so the walk also fills those in.
    Read();
    Renew();
    if (!isWritten)
        Write();
}

ContentIndex::~ContentIndex() {
    if (!isWritten)
        Write();
}

std::string_view ContentIndex::IdentifierOf(std::string_view path) {
    // For "ui/Star.json" the name starts at 3 and the dot is at 7, which gives "ui/Star". A dot in
    // a folder's name or at the start of the file's name ends nothing, so such a path is returned
    // whole.
    const size_t name = path.rfind('/') + 1, dot = path.rfind('.');
    return dot == std::string_view::npos || dot <= name ? path : path.substr(0, dot);
}

std::string ContentIndex::PathOf(std::string_view identifier) const {
    std::string path(identifier);
    path += extension;
    for (const auto &[ending, name] : plainKinds) {
        // Each round tests the ending set by the round before, starting with ".json", so a JSON
        // file wins over an image of the same name. The last ending is tested after the loop.
        if (files.contains(path))
            return path;
        path.replace(identifier.size(), std::string::npos, ending);
    }
    return files.contains(path) ? path : "";
}

const ContentIndex::File *ContentIndex::Find(std::string_view path) const {
    const auto file = files.find(path);
    return file == files.end() ? nullptr : &file->second;
}

void ContentIndex::SetLabels(std::string_view path, std::vector<std::string> labels) {
    const auto file = files.find(path);
    if (file == files.end())
        return;
    file->second.labels = std::move(labels);
    // Notes which state of the file the labels belong to. They stay when the file changes, but the
    // two times then differ.
    file->second.labelled = file->second.changed;
    isWritten = false;
}

ContentIndex::Changes ContentIndex::Renew(std::string_view path) {
    Changes changes;
    Look(std::string(path), changes);
    isWritten &= changes.IsEmpty();
    return changes;
}

// Looks at the path and all below it; an empty path is the content folder.
void ContentIndex::Look(const std::string &path, Changes &changes) {
    const std::string place = path.empty() ? root.native() : root.native() + "/" + path;
    struct stat status{};
    // The content folder itself may be a symbolic link. Links below it aren't followed: they are
    // neither file nor folder here, and are forgotten like a missing path.
    const bool isThere = (path.empty() ? stat : lstat)(place.c_str(), &status) == 0;
    if (isThere && S_ISREG(status.st_mode)) {
        const auto [known, isNew] = files.try_emplace(path);
        File &file = known->second;
        if (isNew)
            file.searchName = SearchNameOf(path);
        if (std::exchange(file.changed, Changed(status)) != file.changed) {
            Identify(file, place, path);
            changes.changed.push_back(path);
        }
        return;
    }
    const auto folder = isThere && S_ISDIR(status.st_mode) ? FileMemory::List(place) : nullptr;
    if (!folder)
        return Forget(path, changes);
    if (!path.empty())
        folders.insert(path);

    const std::string prefix = path.empty() ? "" : path + "/";
    std::set<std::string, std::less<>> names;
    for (const auto &[name, kind] : folder->entries) {
        names.insert(name);
        Look(prefix + name, changes);
    }
    std::vector<std::string> gone;
    // Compares just the first step below this folder, as deeper ones are handled by their own
    // call. With the prefix "a/", "a/b/c.json" is gone if the folder has no "b".
    const auto addGone = [&](const std::string &known) {
        const std::string_view below = std::string_view(known).substr(prefix.size());
        if (!names.contains(below.substr(0, below.find('/'))))
            gone.push_back(known);
    };
    for (auto file = files.lower_bound(prefix); file != files.end() && file->first.starts_with(prefix); ++file)
        addGone(file->first);
    for (auto known = folders.lower_bound(prefix); known != folders.end() && known->starts_with(prefix); ++known)
        addGone(*known);
    // Forgetting erases from the maps, so it has to wait until the loops over them are done. A
    // path that went with its folder already is simply not found again.
    for (const std::string &known : gone)
        Forget(known, changes);
}

void ContentIndex::Forget(std::string_view path, Changes &changes) {
    const auto isMeant = [&](std::string_view known) {
        // The slash keeps "a/bc" when "a/b" is forgotten. An empty path matches nothing, as keys
        // have no leading slash, so the entries stay if the content folder can't be listed.
        return known == path || (known.starts_with(path) && known.substr(path.size()).starts_with('/'));
    };
    std::erase_if(files, [&](const auto &file) {
        if (!isMeant(file.first))
            return false;
        changes.deleted.push_back(file.first);
        return true;
    });
    std::erase_if(folders, isMeant);
}

// --- The stored index ---

void ContentIndex::Read() {
    if (keptIn.empty())
        return;
    try {
        const Dictionary kept = Json::Parse(ReadFile(keptIn)).AsDictionary();
        // Paths are relative, so an index of another content folder would fit the wrong files.
        if (kept["root"] != Value(ToCanonicalPath(root).native()))
            return;
        for (const auto &[path, value] : kept["files"].AsDictionary()) {
            // An entry holds the change time, the type's name or an empty text, the time of the
            // labels, and then the labels: [7, "", 7, "a", "b"] has two.
            const List entry = value.AsList();
            const std::string_view type = entry[1].AsText();
            File file{.type = type.empty() ? nullptr : Type::Find(type),
                      .searchName = SearchNameOf(path),
                      .changed = entry[0].Get<int64_t>(),
                      .labelled = entry[2].Get<int64_t>()};
            // The class is gone or renamed, so the file has to be read again.
            if (!file.type && !type.empty())
                file.changed = 0;
            for (size_t i = 3; i < entry.Count(); ++i)
                file.labels.emplace_back(entry[i].AsText());
            files.emplace(path, std::move(file));
        }
    } catch (const Error &) {
        // The stored index can't be read, so a new one is built.
        files.clear();
    }
}

void ContentIndex::Write() const {
    if (keptIn.empty())
        return;
    Dictionary kept;
    for (const auto &[path, file] : files) {
        // A damaged file is read again at the next start.
        List entry{file.isDamaged ? 0 : file.changed, file.type ? Value(file.type->FullName()) : "", file.labelled};
        for (const std::string &label : file.labels)
            entry.Add(label);
        kept.Set(path, entry);
    }
    try {
        WriteFile(keptIn, Json::Stringify(Dictionary{{"root", ToCanonicalPath(root).native()}, {"files", kept}}));
    } catch (const FileError &) {
        // The index couldn't be stored, so the next start reads everything again.
    }
}

}
