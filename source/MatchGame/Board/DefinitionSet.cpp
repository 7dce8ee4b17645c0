/*
 * Holds definitions in the order they were added and finds them by a linear scan. The constructor
 * and Add share one check that keeps names unique.
 */
#include "MatchGame/Board/DefinitionSet.h"

namespace MatchGame {

DefinitionSet::DefinitionSet(const std::vector<Ref<DataAsset>> &list) {
    for (const Ref<DataAsset> &definition : list) {
        if (definition)
            Add(definition);
    }
}

// The definition must not be null, as its name is read at once. A duplicate throws before the list
// changes.
void DefinitionSet::Add(const Ref<DataAsset> &definition) {
    if (Find(definition->Name()))
        throw DuplicateKeyError("There are two definitions of the name " + definition->Name());
    definitions.push_back(definition);
}

const DataAsset *DefinitionSet::Find(std::string_view name) const {
    for (const Ref<DataAsset> &definition : definitions) {
        if (definition && definition->Name() == name)
            return definition.Get();
    }
    return nullptr;
}

}
