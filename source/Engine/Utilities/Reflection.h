#pragma once

#include "Foundation/FieldType.h"

#include <string_view>
#include <vector>

namespace Norvex {

// Lists the classes that derive from a base, ordered by full name. To find one class by its name, use Type::Find.
class Reflection {
public:
    // All classes that derive from the base or implement it and can be instantiated, including the base itself.
    static std::vector<const Type *> GetConcreteTypes(const Type &baseType) {
        std::vector<const Type *> types = Type::AllDerivedFrom(baseType);
        std::erase_if(types, [](const Type *type) { return type->IsAbstract(); });
        return types;
    }
};

// Gets and sets members of an object by a path such as "wallet.boosters[2].count": fields and properties, list elements
// by index, and map elements by key.
class ReflectionExtensions {
public:
    // Returns null if the path doesn't exist.
    static Value GetObject(Instance declarer, std::string_view path);
    // Converts the value to the member's type. Returns false if the path doesn't exist or the value can't be converted.
    static bool TrySetValue(Instance declarer, std::string_view path, const Value &value);
};

}
