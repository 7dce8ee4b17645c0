#pragma once

#include "Foundation/Asset.h"

#include <map>

namespace Norvex {

// A designer's definition of something that is shown by copying a template, and the key that it is asked for by.
template <typename KeyType>
class ISceneObjectDefinition {
public:
    virtual ~ISceneObjectDefinition() = default;
    virtual KeyType Type() const = 0;
    virtual const WeakReference &Template() const = 0;
};

// The definitions of a list by their keys.
template <typename KeyType, typename DefinitionType = ISceneObjectDefinition<KeyType>>
class DefinitionLookup {
public:
    // Missing ones are left out. A key that occurs twice is a DuplicateKeyError.
    template <typename Definitions>
    explicit DefinitionLookup(const Definitions &definitions) {
        for (const auto &definition : definitions)
            if (definition && !table.try_emplace(definition->Type(), definition).second)
                throw DuplicateKeyError("Two definitions have the key of \"" + definition->Name() + "\"");
    }

    // None where no definition has the key.
    DefinitionType *Find(const KeyType &key) const {
        const auto found = table.find(key);
        return found == table.end() ? nullptr : found->second.Get();
    }

private:
    std::map<KeyType, Ref<DefinitionType>> table;
};

}
