#pragma once

#include "MatchGame/Board/NameId.h"

#include <vector>

namespace MatchGame {

// The assets by which a level configures its board's mechanics, by name.
class DefinitionSet {
public:
    DefinitionSet() = default;
    // Leaves out null entries. A repeated name throws a DuplicateKeyError.
    explicit DefinitionSet(const std::vector<Ref<DataAsset>> &definitions);

    void Add(const Ref<DataAsset> &definition);
    const std::vector<Ref<DataAsset>> &GetList() const { return definitions; }

    // Returns null for an unknown name. A definition of another type throws a CastError.
    template <typename T>
    const T *TryGet(std::string_view name) const {
        const DataAsset *found = Find(name);
        const T *cast = dynamic_cast<const T *>(found);
        if (found && !cast)
            throw CastError(Type::Of<T>().FullName());
        return cast;
    }
    // Returns the first definition of exactly this type.
    template <typename T>
    const T *TryGet() const {
        for (const Ref<DataAsset> &definition : definitions) {
            if (definition && typeid(*definition) == typeid(T))
                return static_cast<const T *>(definition.Get());
        }
        return nullptr;
    }

private:
    const DataAsset *Find(std::string_view name) const;

    std::vector<Ref<DataAsset>> definitions;
};

}
