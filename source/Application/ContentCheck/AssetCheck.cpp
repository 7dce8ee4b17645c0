#include "Application/ContentCheck/AssetCheck.h"

#include "Application/Tours/PlayTours.h"
#include "Foundation/Format.h"
#include "Foundation/GatheredLists.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Template.h"

namespace Tarrowby {

namespace {

// "path#part"
std::pair<std::string_view, std::string_view> Cut(std::string_view identifier) {
    const size_t mark = std::min(identifier.find('#'), identifier.size());
    return {identifier.substr(0, mark), identifier.substr(mark)};
}

// Reads assets as their loader does, but into objects that nobody else sees: what they refer to is not loaded, and
// nothing comes to life.
class AssetCheck {
public:
    explicit AssetCheck(const KnownNames &known) : known(known) {
        for (const KnownNames::File &file : known.Files())
            files[file.name.substr(0, file.name.rfind('.'))].file = &file;
    }

    void Check(const KnownNames::File &file) {
        Files::value_type &entry = *files.find(file.name.substr(0, file.name.rfind('.')));
        for (Part &part : PartsOf(entry)) {
            Read(entry, part);
            if (!models.contains(entry.first + part.key) && !models.contains(part.key))
                part.asset.reset();
        }
    }

private:
    struct Part {
        // "#name"; empty for the asset that the file is named for.
        std::string key;
        const Type *type;
        Dictionary fields;
        std::unique_ptr<DataAsset> asset;
    };
    struct AssetFile {
        const KnownNames::File *file = nullptr;
        GatheredLists gathered;
        std::optional<std::vector<Part>> parts;
        bool isIncomplete = false;
    };
    using Files = std::map<std::string, AssetFile, std::less<>>;
    class Reader;

    std::vector<Part> &PartsOf(Files::value_type &entry);
    void Read(Files::value_type &entry, Part &part);

    const KnownNames &known;
    // Those that others begin with a copy of. All would take some 200 MB.
    const NameSet models = known.NamesBehind("template");
    Files files;
};

class AssetCheck::Reader final : public ReadContext {
public:
    Reader(AssetCheck &check, Files::value_type &entry) : check(check), entry(entry) {}

    Object *FindReference(const Value &reference, const Type &wanted) override {
        if (!reference.IsText())
            return nullptr;
        std::string identifier(reference.AsText());
        if (identifier.starts_with('#'))
            identifier.insert(0, entry.first);
        const auto [path, key] = Cut(identifier);
        const auto file = check.files.find(path);
        std::vector<Part> *const parts = file == check.files.end() ? nullptr : &check.PartsOf(*file);
        // Of a broken file others tell. Without what it brings, this one would look wrong, too.
        if (parts ? parts->empty() : check.known.Paths().contains(path)) {
            entry.second.isIncomplete |= parts != nullptr;
            return nullptr;
        }
        const auto isNamed = [&](const Part &part) { return part.key == key; };
        const auto part = parts ? std::ranges::find_if(*parts, isNamed) : std::vector<Part>::iterator();
        if (!parts || part == parts->end()) {
            Report(Format("There is no {0} \"{1}\"", wanted.Name(), identifier));
            entry.second.isIncomplete |= &wanted == &Type::Of<SceneObject>();
            return nullptr;
        }
        if (wanted.DerivesFrom(Type::Of<DataAsset>()) && !part->type->DerivesFrom(wanted))
            Report(Format("\"{0}\" is a {1}, which this field cannot refer to", identifier, part->type->FullName()));
        // Only a tree as a whole names those that it copies; its components name others further inside.
        const Value place = Path().empty() ? Value() : Path().back();
        if (&wanted != &Type::Of<SceneObject>() || (place != Value("object") && place != Value("objects")))
            return nullptr;
        check.Read(*file, *part);
        entry.second.isIncomplete |= file->second.isIncomplete;
        const auto *const model = dynamic_cast<const Template *>(part->asset.get());
        return model ? model->Root() : nullptr;
    }

    void Report(const std::string &problem) override {
        // Players have no workbench, and nothing that needs its classes.
        constexpr std::string_view noClass = "There is no class \"";
        if (!PlayTours && problem.starts_with(noClass))
            entry.second.isIncomplete |= check.known.IsInCode(Split(problem, '"')[1]);
        if (entry.second.isIncomplete)
            return;
        std::vector<std::string> path;
        for (const Value &step : Path())
            path.push_back(Convert<std::string>(step));
        const GatheredLists::Origin origin = entry.second.gathered.OriginOf({entry.first, std::move(path)});
        const KnownNames::File &file = *check.files.at(origin.file).file;
        const std::string field = PathText();
        file.Report(Json::LineOf(file.text, origin.path), field.empty() ? problem : field + ": " + problem);
    }

private:
    AssetCheck &check;
    Files::value_type &entry;
};

// None of what can't be read. Others tell of that, at the latest when it is loaded.
std::vector<AssetCheck::Part> &AssetCheck::PartsOf(Files::value_type &entry) {
    auto &[file, gathered, parts, isIncomplete] = entry.second;
    if (parts)
        return *parts;
    parts.emplace();
    Dictionary content(nullptr);
    try {
        content = Json::Parse(file->text).AsDictionary();
    } catch (const Error &) {
        // It stays none.
    }
    if (!content)
        return *parts;
    if (std::ranges::count(file->quoted, "gather") > 0)
        gathered.Gather(content, ContentLoader::Current(),
                        [this](const std::string &part, int line, const std::string &problem) {
                            files.at(part).file->Report(line, problem);
                        });
    Reader reader(*this, entry);
    const Dictionary main;
    for (const auto &[key, value] : content) {
        if (!key.starts_with('#')) {
            main.Add(std::string(key), value);
        } else if (value.IsDictionary()) {
            const ReadContext::Step step(reader, key);
            if (const Type *const type = ReadClass(value.AsDictionary(), Type::Of<DataAsset>(), reader))
                parts->push_back({std::string(key), type, value.AsDictionary(), nullptr});
        }
    }
    // Who gathers a list reads its parts' entries, and some files are only texts for who reads them.
    constexpr std::string_view plainFolders[] = {"roots", "configuration", "kv-settings", "phone"};
    const bool isAsset = content.Has("type") || content.Has("class") ||
                         std::ranges::none_of(plainFolders, [&](auto folder) { return file->IsIn(folder); });
    if (const Type *const type =
            isAsset && !content.Has("entries") ? ReadClass(main, Type::Of<DataAsset>(), reader) : nullptr)
        parts->push_back({"", type, main, nullptr});
    return *parts;
}

void AssetCheck::Read(Files::value_type &entry, Part &part) {
    const Dictionary fields = std::exchange(part.fields, nullptr);
    if (!fields)
        return;
    Reader reader(*this, entry);
    std::optional<ReadContext::Step> step;
    if (!part.key.empty())
        step.emplace(reader, part.key);
    part.asset.reset(part.type->New<DataAsset>());
    ReadFields(Instance::Of(*part.asset), fields, reader);
    const auto *const model = dynamic_cast<const Template *>(part.asset.get());
    if (!model || !model->Root())
        return;
    // An object without a name has that of its asset.
    const Value *const object = fields.Find("object");
    if (object->IsDictionary() && !object->AsDictionary().Has("name"))
        model->Root()->SetName(part.key.empty() ? entry.first.substr(entry.first.rfind('/') + 1) : part.key.substr(1));
}

}

void CheckAssets(const KnownNames &known, const std::function<bool(const KnownNames::File &)> &hasChanged) {
    // As others name them.
    NameSet changed;
    for (const KnownNames::File &file : known.Files())
        if (hasChanged(file)) {
            changed.insert(file.name.substr(0, file.name.rfind('.')));
            if (std::ranges::count(file.quoted, "ListPart") > 0)
                changed.insert(file.ListName());
        }
    const auto isChanged = [&](std::string_view name) { return changed.contains(Cut(name).first); };
    AssetCheck check(known);
    for (const KnownNames::File &file : known.Files())
        if (!file.name.starts_with("backend/") &&
            (isChanged(std::string_view(file.name).substr(0, file.name.rfind('.'))) ||
             std::ranges::any_of(file.quoted, isChanged)))
            try {
                check.Check(file);
            } catch (const std::exception &) {
                // Such as a part of a list that came meanwhile. Whoever loads the file tells what is wrong with it.
            }
}

}
