/*
 * Converts between a model kind and the value that names it in a file, and tests models against
 * it. A kind holds a type, or else just a name, which may be that of a class or an asset. Plain
 * names are checked while reading, so a misspelt one fails there instead of silently matching
 * nothing.
 */
#include "Engine/LiveEvents/ModelKind.h"

#include "Engine/LiveEvents/ModelLists.h"
#include "Foundation/FieldType.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Suggestions.h"
#include "Foundation/Text.h"

namespace Norvex {

// The names of models and classes, read again whenever an unknown name is asked for.
static constinit ProcessWide<std::vector<std::string>> knownNames;

bool ModelKind::Has(const IComponentHolder &model) const {
    const Type &itsType = Type::OfObject(model);
    // An empty kind has a null type, which equals no model's type, so it matches nothing.
    if (type || name.empty())
        return &itsType == type;
    const auto *asset = dynamic_cast<const DataAsset *>(&model);
    return itsType.Name() == name || (asset && asset->Name() == name);
}

ModelKind ModelKind::FromValue(const Value &value) {
    ModelKind kind;
    // Only a text without a dot is a plain name; everything else is read as a type.
    if (!value.IsText() || Contains(value.AsText(), ".")) {
        FieldType::Of<const Type *>().Set(&kind.type, value);
        kind.name = kind.type ? kind.type->Name() : "";
        return kind;
    }
    kind.name = value.AsText();
    std::vector<std::string> &names = knownNames.Get();
    const auto isKnown = [&] { return kind.name.empty() || std::ranges::count(names, kind.name) > 0; };
    // The names are collected again only on a miss, since that reads the content's lists.
    if (!isKnown()) {
        names = ListedModels();
        // Keeps what follows the last separator: "offers/lists/timeboxModels#starterPack" becomes
        // "starterPack". Without a separator, npos + 1 wraps to 0 and nothing is erased.
        for (std::string &name : names)
            name.erase(0, name.find_last_of("/#") + 1);
        for (const Type *const known : Foundation::Detail::NamedTypes())
            names.emplace_back(known->Name());
    }
    if (!isKnown())
        throw FormatError("There is no model " + Json::Stringify(value) + SuggestionFrom(names, kind.name));
    return kind;
}

Value ModelKind::ToValue() const { return type ? Value(type->FullName()) : Value(name); }

}
