#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Conversion.h"
#include "Foundation/FieldKinds.h"

#include <map>
#include <optional>

namespace Norvex {

// A designer's definition of something that is shown by copying a template, and the key that it is asked for by.
template <typename KeyType>
class ISceneObjectDefinition {
public:
    virtual ~ISceneObjectDefinition() = default;
    virtual KeyType Type() const = 0;
    virtual const WeakReference &Template() const = 0;
};

// The definitions of one list or several by their keys.
template <typename KeyType, typename DefinitionType = ISceneObjectDefinition<KeyType>>
class DefinitionLookup {
public:
    // Missing ones are left out. A key that occurs twice is a DuplicateKeyError.
    template <typename... Lists>
    explicit DefinitionLookup(const Lists &...lists) {
        (Add(lists), ...);
    }

    // None where no definition has the key.
    DefinitionType *Find(const KeyType &key) const {
        const auto found = table.find(key);
        return found == table.end() ? nullptr : found->second.Get();
    }
    // A key that no definition has is a MissingKeyError.
    DefinitionType &Get(const KeyType &key) const {
        if (DefinitionType *definition = Find(key))
            return *definition;
        throw MissingKeyError("No definition has the key " + Convert<std::string>(key));
    }

private:
    template <typename Definitions>
    void Add(const Definitions &definitions) {
        for (const auto &definition : definitions)
            if (definition && !table.try_emplace(definition->Type(), definition).second)
                throw DuplicateKeyError("Two definitions have the key of \"" + definition->Name() + "\"");
    }

    std::map<KeyType, Ref<DefinitionType>> table;
};

// A designers' list of definitions, found by their keys.
template <typename KeyType, typename DefinitionType>
class DefinitionDictionary : public DataAsset {
public:
    bool ContainsDefinition(const KeyType &key) { return Lookup().Find(key) != nullptr; }
    // A key that no definition has is a MissingKeyError.
    DefinitionType &LookupDefinition(const KeyType &key) { return Lookup().Get(key); }

    static void Describe(TypeDescription<DefinitionDictionary> type) {
        type.template Base<DataAsset>().template Field<&DefinitionDictionary::templateDefinitions>(
            "templateDefinitions");
    }

private:
    const DefinitionLookup<KeyType, DefinitionType> &Lookup() {
        if (!lookup)
            lookup.emplace(templateDefinitions);
        return *lookup;
    }

    std::vector<Ref<DefinitionType>> templateDefinitions;
    std::optional<DefinitionLookup<KeyType, DefinitionType>> lookup;
};

}
