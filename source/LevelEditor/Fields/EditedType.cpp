/*
 * Finds how to edit a type of value, by collecting the marks of all editor classes into a map on
 * the first call.
 */
#include "LevelEditor/Fields/EditedType.h"

#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"

#include <typeindex>
#include <unordered_map>

namespace LevelEditor {

const EditedType *EditedType::Find(const std::type_info &type) {
    static const auto known = [] {
        std::unordered_map<std::type_index, EditedType> all;
        for (const Type *const editor : Type::AllDerivedFrom(Type::Of<Norvex::GenericAbstractDataEditor>())) {
            if (const auto *const types = editor->OwnMarks().Find<EditedTypes>()) {
                // If two editors list the same type, emplace keeps the first one found.
                for (const EditedType &each : *types)
                    all.emplace(*each.type, each);
            }
        }
        return all;
    }();
    const auto found = known.find(type);
    return found == known.end() ? nullptr : &found->second;
}

}
