#include "Foundation/AssetLoader.h"

#include "Foundation/FieldType.h"
#include "Foundation/FileMemory.h"
#include "Foundation/GatheredLists.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/ObjectNames.h"
#include "Foundation/RememberedTexts.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <cstdio>
#include <deque>
#include <ranges>
#include <span>

namespace Foundation {

namespace {

constexpr std::string_view extension = ".json";

std::string WithEnding(std::string_view path, std::string_view ending = extension) {
    return std::string(path).append(ending);
}

std::filesystem::path FileFor(const std::filesystem::path &root, std::string_view path) {
    return root / WithEnding(path);
}

bool LiesIn(std::string_view bundle, std::string_view path) {
    return bundle.empty() || (path.starts_with(bundle) && path.substr(bundle.size()).starts_with('/'));
}

// Returns when the file was last written. Missing files all have the same time.
std::filesystem::file_time_type WriteTime(const std::filesystem::path &file) {
    std::error_code error;
    return std::filesystem::last_write_time(file, error);
}

// Calls the action with the identifiers of the templates and list views that are named in a tree of objects. Components
// are skipped: they only refer to other objects.
template <typename F>
void ForEachTemplate(const Value &object, F &&action) {
    if (!object.IsDictionary())
        return;
    for (const auto &[key, value] : object.AsDictionary()) {
        if ((key == "template" || key == "view") && value.IsText())
            action(value.AsText());
        else if (value.IsList())
            for (const Value &child : value.AsList().Items())
                ForEachTemplate(child, action);
    }
}

// Finds the templates and components that an asset refers to, without loading them. Calls the action with each name.
class Outlook final : public ReadContext {
public:
    explicit Outlook(const std::function<void(std::string_view)> &action) : action(action) {}

    Object *FindReference(const Value &reference, const Type &wanted) override {
        if (reference.IsText() && !wanted.DerivesFrom(Type::Of<DataAsset>()))
            action(reference.AsText());
        return nullptr;
    }
    void Report(const std::string &) override {}

private:
    const std::function<void(std::string_view)> &action;
};

// Splits "path#part" at the "#".
std::pair<std::string_view, std::string_view> Cut(std::string_view identifier) {
    const size_t mark = identifier.find('#');
    if (mark == std::string_view::npos)
        return {identifier, {}};
    return {identifier.substr(0, mark), identifier.substr(mark + 1)};
}

template <typename T>
class Replaced {
public:
    Replaced(T &variable, T value) : variable(variable), before(std::exchange(variable, value)) {}
    ~Replaced() { variable = before; }

private:
    T &variable;
    T before;
};

}

struct AssetLoader::File {
    struct Part {
        // The part's key, such as "#name"; empty for the file's main asset, which is the last part.
        std::string key;
        Owned<DataAsset> asset;
        Dictionary fields;

        // Calls the action with the name of each template and component in the part's lists of paths.
        void ForEachListed(const std::function<void(std::string_view)> &action) const {
            const Dictionary lists;
            const auto isName = [](const Value &item) { return item.IsText() && Contains(item.AsText(), "/"); };
            for (const auto &[name, value] : fields ? fields : Dictionary())
                if (value.IsList() && std::ranges::any_of(value.AsList().Items(), isName))
                    lists.Add(name, value);
            if (lists.IsEmpty())
                return;
            Outlook outlook(action);
            Owned<DataAsset>(Type::OfObject(*asset).New<DataAsset>())->ReadFrom(lists, outlook);
        }
    };

    Part *Find(std::string_view name) {
        for (Part &part : parts)
            if (part.key.empty() ? name.empty() : std::string_view(part.key).substr(1) == name)
                return &part;
        return nullptr;
    }
    std::vector<AssetLoader::Part> Parts() const {
        std::vector<AssetLoader::Part> list;
        for (const Part &part : parts)
            list.push_back({part.key, part.asset.get()});
        return list;
    }
    void Add(std::string_view key, const Type &type, const Dictionary &fields);
    // Reads the part's fields, unless that has been done or begun.
    void Read(Part &part, AssetLoader &loader);
    bool IsBroken() const { return parts.empty(); }

    // A file is complete once it is enabled, and so are all files that it refers to, directly or through others.
    enum class State : uint8_t { Opened, Reading, Read, Enabled, Complete };

    std::string identifier;
    std::vector<Part> parts;
    // The file's content; empty once the fields have been read.
    std::string text;
    GatheredLists gathered;
    // When the file was last written; only set if it is broken.
    std::filesystem::file_time_type written;
    // The files that this file refers to. Cleared when the file is complete.
    std::vector<std::shared_ptr<File>> references;
    // Parts that an editor has removed. They stay in memory, since other code, such as a running game, may still use
    // them.
    std::vector<Owned<DataAsset>> removed;
    State state = State::Opened;
    bool hasProblems = false;
    // Whether parts are missing because their classes couldn't be created.
    bool lacksParts = false;
    // Whether the file has gathered lists that are still to be searched for the names of templates.
    bool hasNewLists = false;

    // The problems of a draft are collected here instead of being reported.
    bool isDraft = false;
    std::vector<std::string> problems;
};

class AssetLoader::Reader : public ReadContext {
public:
    Reader(AssetLoader &loader, File &file) : loader(loader), file(file) {}

    Object *FindReference(const Value &reference, const Type &wanted) override {
        std::string identifier;
        try {
            identifier = WeakReference::FromValue(reference).Identifier();
        } catch (const Error &) {
        }
        if (identifier.empty()) {
            Report("Expected the name of a " + std::string(wanted.Name()) +
                   ", such as \"#main\" for a part of the file, not " + Json::Stringify(reference));
            return nullptr;
        }
        if (identifier.starts_with('#'))
            identifier.insert(0, file.identifier);
        Object *object = loader.FindReference(identifier, wanted);
        // A draft reports every missing object. Otherwise the draft could be saved, and the reference would be lost.
        if (!object && (file.isDraft || !loader.IsBroken(identifier)))
            Report("There is no " + std::string(wanted.Name()) + " \"" + identifier + "\"");
        file.hasProblems |= !object;
        return object;
    }

    void Report(const std::string &problem) override {
        std::vector<std::string> path;
        for (const Value &step : Path())
            path.push_back(Convert<std::string>(step));
        const std::string field = PathText();
        const GatheredLists::Origin origin = file.gathered.OriginOf({file.identifier, std::move(path)});
        const bool hasText = origin.file == file.identifier && !file.text.empty();
        const std::string text = hasText ? file.text : loader.ReadSource(origin.file).value_or("");
        ReportAt(origin.file, Json::LineOf(text, origin.path), field.empty() ? problem : field + ": " + problem);
    }
    void ReportAt(const std::string &identifier, int line, const std::string &problem) {
        loader.Tell(file, identifier + std::string(extension) + ":" + ToText(line) + ": " + problem);
    }

private:
    AssetLoader &loader;
    File &file;
};

class AssetLoader::Writer : public WriteContext {
public:
    Writer(AssetLoader &loader, std::string_view path, std::span<const Part> parts = {}, Extent extent = Extent::Full)
        : loader(loader), path(path), parts(parts), extent(extent) {}

    Value ReferenceTo(const Object &object) override {
        for (const Part &part : parts) {
            if (part.asset.Get() == &object)
                return part.key.empty() ? std::string(path) : part.key;
        }
        const std::string identifier = loader.IdentifierOf(object);
        if (identifier.empty()) {
            loader.Report(std::string(path) + ": A file cannot name \"" + object.Name() + "\", a " +
                          Type::OfObject(object).FullName());
            return {};
        }
        const auto [file, part] = Cut(identifier);
        return file == path && !part.empty() ? Value("#" + std::string(part)) : Value(identifier);
    }

    bool Includes(const Field &field, const Value &value) const override {
        return extent == Extent::Full || !field.declarer->CanCreate() || DefaultOf(field) != value;
    }

private:
    // The field's value in a new object.
    Value DefaultOf(const Field &field) const {
        Dictionary &fields = defaults.try_emplace(field.declarer, nullptr).first->second;
        if (!fields) {
            Writer full(loader, path);
            const std::shared_ptr<void> object = field.declarer->Create();
            fields = WriteFields({object.get(), *field.declarer}, full);
        }
        return fields[field.name];
    }

    AssetLoader &loader;
    const std::string_view path;
    const std::span<const Part> parts;
    const Extent extent;
    mutable std::map<const Type *, Dictionary> defaults;
};

AssetLoader::AssetLoader(std::filesystem::path root) : root(std::move(root)) {}

AssetLoader::~AssetLoader() {
    TextMemory::Begin();
    // Calls OnDestroyed on all assets before any is freed, since they refer to each other.
    Unload("");
}

bool AssetLoader::IsIdentifier(std::string_view path) {
    const auto isName = [](const auto &part) {
        const std::string_view name(part.begin(), part.end());
        return !name.empty() && name != "." && name != ".." &&
               std::ranges::none_of(name, [](unsigned char c) { return c < ' ' || c == '\\'; });
    };
    return !path.empty() && std::ranges::all_of(std::views::split(path, '/'), isName);
}

Object *AssetLoader::LoadAs(std::string_view identifier, const Type &wanted) {
    Loading loading(*this, identifier, wanted);
    while (loading.Step()) {
    }
    return loading.Result();
}

AssetLoader::Loading::Loading(AssetLoader &loader, std::string_view identifier, const Type &wanted) : loader(loader) {
    // Stands in for a file that refers to the asset. FindReference adds the asset's file to its references, which Step
    // then reads.
    const auto caller = std::make_shared<File>();
    caller->state = File::State::Read;
    const Replaced<File *> reading(loader.reading, caller.get());
    loader.ForgetMended(identifier);
    Object *object = loader.FindReference(std::string(identifier), wanted);
    if (!object && !loader.IsBroken(identifier) && loader.missing.emplace(identifier).second)
        loader.Report("There is no " + std::string(wanted.Name()) + " \"" + std::string(identifier) + "\"");
    if (object && !Type::OfObject(*object).DerivesFrom(wanted)) {
        loader.Report("\"" + std::string(identifier) + "\" is a " + Type::OfObject(*object).FullName() + ", not a " +
                      wanted.FullName());
        object = nullptr;
    }
    result = object;
    if (object)
        visits.push_back({caller});
}

AssetLoader::Loading::~Loading() = default;

bool AssetLoader::Loading::Step() {
    while (!visits.empty()) {
        auto &[file, nextReference] = visits.back();
        if (file->state == File::State::Opened) {
            // Templates that the file uses get steps of their own: otherwise they would all be read in this step.
            std::vector<Visit> templates;
            const auto add = [&](std::string_view identifier) {
                const std::shared_ptr<File> model = loader.Open(Cut(identifier).first);
                if (model && model->state == File::State::Opened && seen.insert(model).second)
                    templates.push_back({model});
            };
            for (const File::Part &part : file->parts)
                if (const Value *object = part.fields ? part.fields.Find("object") : nullptr)
                    ForEachTemplate(*object, add);
            // Adds the templates that gathered lists name, too.
            if (std::exchange(file->hasNewLists, false))
                for (const File::Part &part : file->parts)
                    part.ForEachListed(add);
            if (templates.empty()) {
                loader.ReadParts(*file);
                return true;
            }
            visits.insert(visits.end(), templates.begin(), templates.end());
            continue;
        }
        if (nextReference < file->references.size()) {
            const std::shared_ptr<File> reference = file->references[nextReference++];
            if (reference->state == File::State::Reading)
                leadsToHalfRead = true;
            else if (reference->state != File::State::Complete && seen.insert(reference).second)
                visits.push_back({reference});
            continue;
        }
        // The assets that this file refers to are enabled by now, unless they refer back to it. So its own can be
        // enabled.
        const std::shared_ptr<File> finished = std::move(file);
        visits.pop_back();
        loader.EnableParts(*finished);
    }
    // The files become complete together, since they may refer to each other in circles. This has to wait while one of
    // them refers to a file that is still being read.
    if (leadsToHalfRead)
        return false;
    for (const std::shared_ptr<File> &file : seen) {
        file->state = File::State::Complete;
        file->references.clear();
    }
    return false;
}

std::shared_ptr<AssetLoader::File> AssetLoader::Open(std::string_view path) {
    if (const auto known = files.find(path); known != files.end() && !path.starts_with(".."))
        return known->second;
    if (!IsIdentifier(path))
        return nullptr;
    const auto file = std::make_shared<File>();
    file->identifier = path;
    std::optional<std::string> text = ReadSource(path);
    if (!text && !HasFile(WithEnding(path)))
        return nullptr;
    files.emplace(path, file);
    if (text) {
        file->text = std::move(*text);
        CreateParts(*file);
    } else {
        Reader(*this, *file).ReportAt(file->identifier, 1, "It can't be read");
    }
    if (file->IsBroken())
        file->written = WriteTime(FileFor(root, path));
    return file;
}

// --- Files ---

std::optional<std::string> AssetLoader::ReadSource(std::string_view path) const {
    if (std::optional<std::string> text = LoadText(WithEnding(path)))
        return text;
    // Listing the folder once is cheaper than trying the extension of each kind.
    const size_t slash = path.rfind('/');
    const std::string_view parent = slash == path.npos ? "" : path.substr(0, slash), name = path.substr(slash + 1);
    const bool isInArchive = ArchiveOf(path).first;
    const auto folder = isInArchive ? nullptr : FileMemory::List(root.native() + "/" + std::string(parent));
    const auto isThere = [&](std::string_view ending) {
        return isInArchive || (folder && std::ranges::any_of(folder->entries, [&](const auto &entry) {
                                   return entry.name.size() == name.size() + ending.size() &&
                                          entry.name.starts_with(name) && entry.name.ends_with(ending);
                               }));
    };
    for (const PlainAssets *kind = PlainAssets::newest; kind; kind = kind->next) {
        if (isThere(kind->extension) && HasFile(WithEnding(path, kind->extension)))
            return Json::Stringify(Dictionary{{"type", kind->className}});
    }
    return std::nullopt;
}

void AssetLoader::CreateParts(File &file) {
    Reader reader(*this, file);
    struct KnownPart {
        std::string key;
        const Type *type;
        Dictionary fields;
    };
    static auto &remembered = *new RememberedTexts<std::vector<KnownPart>>;
    if (const std::vector<KnownPart> *known = remembered.Find(file.identifier, file.text)) {
        file.parts.reserve(known->size());
        for (const auto &[key, type, fields] : *known)
            file.Add(key, *type, fields);
        return;
    }
    Dictionary content(nullptr);
    try {
        content = Json::Parse(file.text).AsDictionary();
    } catch (const JsonError &error) {
        reader.ReportAt(file.identifier, error.Line(), error.Problem());
        return;
    } catch (const CastError &) {
    }
    if (!content) {
        reader.Report("Expected an object");
        return;
    }
    file.hasNewLists = Contains(file.text, "\"gather\"");
    if (file.hasNewLists)
        file.gathered.Gather(content, *this, std::bind_front(&Reader::ReportAt, &reader));

    std::vector<std::string> partKeys;
    for (const auto &[key, value] : content) {
        if (!key.starts_with('#'))
            continue;
        partKeys.emplace_back(key);
        const ReadContext::Step step(reader, key);
        if (value.IsDictionary())
            file.lacksParts |= !CreatePart(file, key, value.AsDictionary(), reader);
        else
            reader.Report("Expected an object");
    }
    for (const std::string &key : partKeys)
        content.Remove(key);
    if (!CreatePart(file, "", content, reader))
        file.parts.clear();
    if (file.hasProblems || file.hasNewLists)
        return;
    std::vector<KnownPart> all;
    for (const File::Part &part : file.parts)
        all.push_back({part.key, &Type::OfObject(*part.asset), part.fields});
    remembered.Add(file.identifier, file.text, std::move(all));
}

bool AssetLoader::CreatePart(File &file, std::string_view key, const Dictionary &fields, ReadContext &context) {
    const Type *type = ReadClass(fields, Type::Of<DataAsset>(), context);
    if (type)
        file.Add(key, *type, fields);
    return type;
}

void AssetLoader::File::Add(std::string_view key, const Type &type, const Dictionary &fields) {
    Owned<DataAsset> asset(type.New<DataAsset>());
    asset->identifier.reserve(identifier.size() + key.size());
    asset->identifier.append(identifier).append(key);
    asset->SetName(asset->identifier.substr(asset->identifier.find_last_of("/#") + 1));
    parts.push_back({std::string(key), std::move(asset), fields});
}

void AssetLoader::ReadParts(File &file) {
    file.state = File::State::Reading;
    for (File::Part &part : file.parts)
        file.Read(part, *this);
    file.text.clear();
    file.gathered = {};
    file.state = File::State::Read;
}

void AssetLoader::File::Read(Part &part, AssetLoader &loader) {
    const Dictionary fields = std::exchange(part.fields, nullptr);
    if (!fields)
        return;
    const Replaced<File *> current(loader.reading, this);
    Reader reader(loader, *this);
    std::optional<ReadContext::Step> step;
    if (!part.key.empty())
        step.emplace(reader, part.key);
    part.asset->ReadFrom(fields, reader);
}

void AssetLoader::EnableParts(File &file) {
    if (file.state >= File::State::Enabled)
        return;
    file.state = File::State::Enabled;
    // By index, since OnLoaded and OnEnabled may unload the file.
    for (size_t i = 0; i < file.parts.size(); ++i) {
        DataAsset &asset = *file.parts[i].asset;
        try {
            asset.OnLoaded();
            if (!file.isDraft)
                asset.OnEnabled();
        } catch (...) {
            Tell(file, asset.identifier + ": " + Foundation::Describe(std::current_exception()));
        }
    }
}

void AssetLoader::Tell(File &file, const std::string &problem) {
    file.hasProblems = true;
    if (file.isDraft)
        file.problems.push_back(problem);
    else
        Report(problem);
}

// Whether the asset can't be found because of a problem that was already reported.
bool AssetLoader::IsBroken(std::string_view identifier) const {
    const auto [path, name] = Cut(identifier);
    const auto found = files.find(path);
    if (found == files.end())
        return false;
    File &file = *found->second;
    return file.IsBroken() || (file.hasProblems && (&file != reading || file.lacksParts || file.Find(name)));
}

void AssetLoader::ForgetMended(std::string_view identifier) {
    const auto file = files.find(Cut(identifier).first);
    if (file != files.end() && file->second->IsBroken() &&
        WriteTime(FileFor(root, file->first)) != file->second->written)
        files.erase(file);
}

Object *AssetLoader::FindReference(const std::string &identifier, const Type &) {
    const auto [path, name] = Cut(identifier);
    // References in a draft lead to the draft's own parts, those in other files to the live assets.
    const std::shared_ptr<File> file =
        draft && reading == draft.get() && path == draft->identifier ? draft : Open(path);
    if (!file)
        return nullptr;
    if (reading && reading != file.get() && file->state != File::State::Complete)
        reading->references.push_back(file);
    File::Part *part = file->Find(name);
    if (!part)
        return nullptr;
    // If the file is still being read, the part may come later in it. Then the part is read at once, since the caller
    // may need its content.
    if (file->state == File::State::Reading)
        file->Read(*part, *this);
    return part->asset.get();
}

std::string AssetLoader::IdentifierOf(const Object &object) const {
    const auto *asset = dynamic_cast<const DataAsset *>(&object);
    return asset ? asset->Identifier() : ObjectNames::Of(object);
}

void AssetLoader::Report(const std::string &problem) { std::fprintf(stderr, "%s\n", problem.c_str()); }

std::optional<std::string> AssetLoader::LoadText(std::string_view path) const {
    if (!IsIdentifier(path))
        return std::nullopt;
    const auto [archive, within] = ArchiveOf(path);
    if (!archive) {
        // The first run of the game keeps only small files in memory. Later runs in the same program, as in tests, keep
        // all files, since further runs will need them.
        constexpr size_t small = 1024;
        return FileMemory::Read(root.native() + "/" + std::string(path), TextMemory::HasBegun() ? SIZE_MAX : small);
    }
    const auto file = archive->find(within);
    return file != archive->end() ? std::optional(file->second) : std::nullopt;
}

bool AssetLoader::HasFile(std::string_view path) const {
    const auto [archive, within] = ArchiveOf(path);
    return archive ? archive->contains(within) : FileMemory::IsFile(root.native() + "/" + std::string(path));
}

std::pair<const AssetLoader::Archive *, std::string_view> AssetLoader::ArchiveOf(std::string_view path) const {
    // Searched backwards to find the innermost archive, which is sorted after the outer ones.
    for (auto mounted = archives.rbegin(); mounted != archives.rend(); ++mounted)
        if (LiesIn(mounted->first, path))
            return {&mounted->second, path.substr(mounted->first.size() + 1)};
    return {};
}

void AssetLoader::Mount(const std::string &bundle, Archive archive) {
    SetAside(bundle);
    archives.insert_or_assign(bundle, std::move(archive));
}

void AssetLoader::Unmount(const std::string &bundle) {
    if (archives.erase(bundle))
        SetAside(bundle);
}

// Gives the bundle's loaded files names that can't be identifiers. So nobody finds these files any more, but their
// assets live on.
void AssetLoader::SetAside(std::string_view bundle) {
    for (auto file = files.begin(); file != files.end();) {
        const auto current = file++;
        if (!LiesIn(bundle, current->first))
            continue;
        auto entry = files.extract(current);
        entry.key() = "../" + ToText(++setAsideCount);
        files.insert(std::move(entry));
    }
}

bool AssetLoader::HasBundle(std::string_view bundle) const {
    return IsIdentifier(bundle) && (archives.contains(bundle) || std::filesystem::is_directory(root / bundle));
}

const AssetLoader::Listing &AssetLoader::Listed() const {
    if (listing)
        return *listing;
    listing.emplace();
    FileMemory::Walk(root, "", [&](std::string_view prefix, const FileMemory::Folder &folder) {
        if (!prefix.empty())
            listing->folders.emplace_back(prefix.substr(0, prefix.size() - 1));
        for (const auto &[name, kind] : folder.entries)
            if (kind != FileMemory::Folder::Kind::Folder)
                listing->files.emplace(name, std::string(prefix) + name);
    });
    std::ranges::sort(listing->folders);
    return *listing;
}

std::vector<std::string> AssetLoader::FoldersWith(std::string_view file) const {
    std::vector<std::string> found;
    const auto add = [&](std::string_view path) {
        if (!path.ends_with(file))
            return;
        path.remove_suffix(file.size());
        if (path.ends_with('/'))
            found.emplace_back(path.substr(0, path.size() - 1));
    };
    const auto [first, last] = Listed().files.equal_range(file.substr(file.rfind('/') + 1));
    std::for_each(first, last, [&](const auto &named) { add(named.second); });
    for (const auto &[bundle, archive] : archives)
        for (const auto &[path, content] : archive)
            add(bundle + "/" + path);
    std::ranges::sort(found);
    found.erase(std::ranges::unique(found).begin(), found.end());
    return found;
}

bool AssetLoader::HasAsset(std::string_view identifier) const {
    const std::string_view path = Cut(identifier).first;
    return IsIdentifier(path) && ReadSource(path);
}

bool AssetLoader::HasProblems(const DataAsset &asset) const {
    const auto file = files.find(Cut(asset.Identifier()).first);
    return file != files.end() && file->second->hasProblems;
}

void AssetLoader::ReportProblem(const DataAsset &asset, const std::vector<Value> &path, const std::string &problem) {
    const auto [name, part] = Cut(asset.Identifier());
    const auto file = files.find(name);
    if (file == files.end())
        return Report(asset.Name() + ": " + problem);
    Reader reader(*this, *file->second);
    std::deque<ReadContext::Step> steps;
    if (!part.empty())
        steps.emplace_back(reader, "#" + std::string(part));
    for (const Value &step : path)
        steps.emplace_back(reader, step);
    reader.Report(problem);
}

std::vector<std::string> AssetLoader::Identifiers(std::string_view bundle) const {
    std::vector<std::string> identifiers;
    if (!bundle.empty() && !IsIdentifier(bundle))
        return identifiers;
    const auto add = [&](std::string_view path, const Archive *source) {
        const PlainAssets *kind = PlainAssets::newest;
        // Skips the kind with an empty extension. It fits every file, so files of unknown types would be listed, too.
        while (kind && (kind->extension.empty() || !path.ends_with(kind->extension)))
            kind = kind->next;
        if ((kind || path.ends_with(extension)) && LiesIn(bundle, path) && ArchiveOf(path).first == source)
            identifiers.emplace_back(path.substr(0, path.rfind('.')));
    };
    // Without a bundle, the list of all files is used: it exists already, or will soon be needed anyway.
    if (bundle.empty()) {
        std::ranges::for_each(Listed().files, [&](const auto &named) { add(named.second, nullptr); });
    } else {
        FileMemory::Walk(root, bundle, [&](std::string_view prefix, const FileMemory::Folder &folder) {
            for (const FileMemory::Folder::Entry &entry : folder.entries)
                add(std::string(prefix) + entry.name, nullptr);
        });
    }
    for (const auto &[name, archive] : archives)
        for (const auto &[path, content] : archive)
            add(name + "/" + path, &archive);
    std::ranges::sort(identifiers);
    const auto doubles = std::ranges::unique(identifiers);
    identifiers.erase(doubles.begin(), doubles.end());
    return identifiers;
}

std::vector<std::string> AssetLoader::FindAll(std::string_view bundle, const Type &wanted) {
    if (bundle.empty())
        return {};
    std::vector<std::string> identifiers = Identifiers(bundle);

    // Opens each file to learn its class, and forgets it again if that isn't the wanted one. Meanwhile `reading` is
    // null, so that FindReference records no references.
    const Replaced<File *> nobody(reading, nullptr);
    std::erase_if(identifiers, [&](const std::string &identifier) {
        const bool wasOpen = files.contains(identifier);
        const std::shared_ptr<File> file = Open(identifier);
        if (!file || file->IsBroken())
            return true;
        const bool isWanted = Type::OfObject(*file->Find("")->asset).DerivesFrom(wanted);
        if (!isWanted && !wasOpen)
            files.erase(identifier);
        return !isWanted;
    });
    return identifiers;
}

void AssetLoader::Unload(std::string_view identifierOrBundle) {
    const auto isMeant = [&](const std::string &identifier) {
        return identifier == identifierOrBundle || LiesIn(identifierOrBundle, identifier);
    };
    const size_t before = unloaded.size();
    for (auto file = files.begin(); file != files.end();) {
        if (!isMeant(file->first)) {
            ++file;
            continue;
        }
        file->second->references.clear();
        for (File::Part &part : file->second->parts)
            unloaded.push_back(std::move(part.asset));
        // Code that still holds the file must not find parts without their assets.
        file->second->parts.clear();
        file = files.erase(file);
    }
    // By index, since OnDestroyed may load and unload other assets.
    for (size_t i = before, end = unloaded.size(); i < end; ++i)
        unloaded[i]->End();
}

// --- Editing ---

std::vector<AssetLoader::Part> AssetLoader::PartsOf(std::string_view path) const {
    const auto file = files.find(path);
    return file == files.end() ? std::vector<Part>() : file->second->Parts();
}

Dictionary AssetLoader::Write(std::string_view path, const std::vector<Part> &parts, Extent extent) {
    Writer writer(*this, path, parts, extent);
    Dictionary content;
    const auto write = [&](const Part &part) {
        part.asset->OnSaving();
        const Dictionary fields = WriteWithClass(Instance::Of(*part.asset), writer);
        const std::string_view usualName =
            part.key.empty() ? path.substr(path.rfind('/') + 1) : std::string_view(part.key).substr(1);
        if (extent == Extent::WithoutDefaults && part.asset->Name() == usualName)
            fields.Remove("name");
        return fields;
    };
    for (const Part &part : parts) {
        if (part.key.empty())
            content = write(part);
    }
    for (const Part &part : parts) {
        if (!part.key.empty())
            content.Set(part.key, write(part));
    }
    return content;
}

AssetLoader::Draft::Draft(AssetLoader &loader, std::string_view path, std::string text)
    : loader(loader), file(std::make_shared<File>()) {
    file->identifier = path;
    file->text = std::move(text);
    file->isDraft = true;
    const Replaced<std::shared_ptr<File>> current(loader.draft, file);
    loader.CreateParts(*file);
    Loading loading(loader, file);
    while (loading.Step()) {
    }
}

AssetLoader::Draft::~Draft() {
    for (const File::Part &part : file->parts)
        part.asset->End();
}

const std::vector<std::string> &AssetLoader::Draft::Problems() const { return file->problems; }

std::vector<AssetLoader::Part> AssetLoader::Draft::Parts() const { return file->Parts(); }

void AssetLoader::Draft::Adopt() {
    const std::shared_ptr<File> live = loader.Open(file->identifier);
    if (!live || !file->problems.empty())
        throw InvalidOperationError("\"" + file->identifier + "\" can't take over a draft");
    CopyContext context;
    std::vector<File::Part> parts;
    std::vector<DataAsset *> added;
    for (const File::Part &drafted : file->parts) {
        const Type &type = Type::OfObject(*drafted.asset);
        // The parts are matched by their identifiers, since an editor may have changed the keys.
        const auto known = std::ranges::find_if(live->parts, [&](const File::Part &each) {
            return each.asset && each.asset->identifier == drafted.asset->identifier;
        });
        File::Part &part = parts.emplace_back(File::Part{drafted.key, nullptr, nullptr});
        if (known != live->parts.end() && &Type::OfObject(*known->asset) == &type) {
            part.asset = std::move(known->asset);
        } else {
            part.asset.reset(type.New<DataAsset>());
            part.asset->identifier = drafted.asset->identifier;
            part.asset->SetName(drafted.asset->Name());
            added.push_back(part.asset.get());
        }
        context.Add(*drafted.asset, *part.asset);
    }
    std::swap(live->parts, parts);
    live->hasProblems = false;
    for (size_t i = 0; i < live->parts.size(); ++i)
        CopyFields(Instance::Of(*live->parts[i].asset), Instance::Of(*file->parts[i].asset), context);
    for (const File::Part &part : live->parts)
        part.asset->OnLoaded();
    for (DataAsset *asset : added)
        asset->OnEnabled();
    for (File::Part &gone : parts) {
        if (!gone.asset)
            continue;
        gone.asset->End();
        live->removed.push_back(std::move(gone.asset));
    }
}

Dictionary AssetLoader::Write(DataAsset &asset) {
    const std::string_view path = Cut(asset.Identifier()).first;
    const std::vector<Part> parts = PartsOf(path);
    if (!parts.empty() && parts.back().asset.Get() == &asset)
        return Write(path, parts);
    Writer writer(*this, path);
    asset.OnSaving();
    return WriteWithClass(Instance::Of(asset), writer);
}

}
