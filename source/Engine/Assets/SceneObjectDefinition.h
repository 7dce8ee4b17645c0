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

// The later one has no say, and is reported with the places of both.
void ReportTakenKey(const DataAsset *later, const DataAsset *first, const std::string &key);

// The definitions of one list or several by their keys.
template <typename KeyType, typename DefinitionType = ISceneObjectDefinition<KeyType>>
class DefinitionLookup {
public:
    // Missing ones are left out. Of two with one key the first counts.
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
        for (const auto &definition : definitions) {
            if (!definition)
                continue;
            const auto [known, isNew] = table.try_emplace(definition->Type(), definition);
            if (!isNew)
                ReportTakenKey(dynamic_cast<const DataAsset *>(definition.Get()),
                               dynamic_cast<const DataAsset *>(known->second.Get()),
                               Convert<std::string>(definition->Type()));
        }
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
