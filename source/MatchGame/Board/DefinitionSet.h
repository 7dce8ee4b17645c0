#pragma once

#include "MatchGame/Board/NameId.h"

#include <vector>

namespace MatchGame {

// The further assets that a level brings for its board, by name: what mechanics are configured with.
class DefinitionSet {
public:
    DefinitionSet() = default;
    // Entries that read as none are left out. A repeated name throws a DuplicateKeyError.
    explicit DefinitionSet(const std::vector<Ref<DataAsset>> &definitions);

    void Add(const Ref<DataAsset> &definition);
    const std::vector<Ref<DataAsset>> &GetList() const { return definitions; }

    // None when there is no such name; one of another kind throws a CastError.
    template <typename T>
    const T *TryGet(std::string_view name) const {
        const DataAsset *found = Find(name);
        const T *cast = dynamic_cast<const T *>(found);
        if (found && !cast)
            throw CastError(Type::Of<T>().FullName());
        return cast;
    }
    // The first of exactly this kind.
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
