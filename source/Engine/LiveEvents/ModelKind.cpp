#include "Engine/LiveEvents/ModelKind.h"

#include "Foundation/FileMemory.h"
#include "Foundation/Json.h"
#include "Foundation/Suggestions.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Norvex {

bool ModelKind::Has(const IComponentHolder &model) const {
    const Type &itsType = Type::OfObject(model);
    if (name.empty())
        return &itsType == type;
    const auto *asset = dynamic_cast<const DataAsset *>(&model);
    return itsType.Name() == name || (asset && asset->Name() == name);
}

ModelKind ModelKind::FromValue(const Value &value) {
    ModelKind kind;
    if (!value.IsText() || Contains(value.AsText(), ".")) {
        FieldType::Of<const Type *>().Set(&kind.type, value);
        return kind;
    }
    kind.name = value.AsText();
    const ContentLoader &loader = ContentLoader::Current();
    if (kind.name.empty() || !Foundation::Detail::TypesNamed(kind.name).empty() ||
        !loader.FoldersWith(kind.name + ".json").empty())
        return kind;
    // The loader doesn't know of files that have come since it began.
    std::vector<std::string> names;
    FileMemory::Walk(loader.Root(), "", [&](auto, const FileMemory::Folder &folder) {
        for (const FileMemory::Folder::Entry &entry : folder.entries)
            names.push_back(entry.name.substr(0, entry.name.rfind('.')));
    });
    if (std::ranges::count(names, kind.name) > 0)
        return kind;
    for (const Type *const known : Foundation::Detail::NamedTypes())
        names.emplace_back(known->Name());
    throw FormatError("There is no model " + Json::Stringify(value) + SuggestionFrom(names, kind.name));
}

Value ModelKind::ToValue() const { return type ? Value(type->FullName()) : Value(name); }

}
