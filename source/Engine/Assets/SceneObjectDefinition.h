#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Conversion.h"
#include "Foundation/FieldKinds.h"

#include <map>
#include <optional>

namespace Norvex {

// A designer's definition of a scene object: its key, and the template that is copied to show it.
template <typename KeyType>
class ISceneObjectDefinition {
public:
    virtual ~ISceneObjectDefinition() = default;
    virtual KeyType Type() const = 0;
    virtual const WeakReference &Template() const = 0;
};

// Reports two definitions that have the same key, with their places in the content. The later one is ignored.
void ReportTakenKey(const DataAsset *later, const DataAsset *first, const std::string &key);

// The definitions of one or several lists, by their keys.
template <typename KeyType, typename DefinitionType = ISceneObjectDefinition<KeyType>>
class DefinitionLookup {
public:
    // Skips null entries. Of two definitions with the same key the first counts.
    template <typename... Lists>
    explicit DefinitionLookup(const Lists &...lists) {
        (Add(lists), ...);
    }

    // Returns null if no definition has the key.
    DefinitionType *Find(const KeyType &key) const {
        const auto found = table.find(key);
        return found == table.end() ? nullptr : found->second.Get();
    }
    // Throws a MissingKeyError if no definition has the key.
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
    // Throws a MissingKeyError if no definition has the key.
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
