#pragma once

#include "Foundation/FieldType.h"

#include <string_view>
#include <vector>

namespace Norvex {

// Classes by the names that designers and the configuration give. A class is found by Type::Find; the lists are ordered
// by full name.
class Reflection {
public:
    // Every class that derives from or implements the base and can have objects, itself included.
    static std::vector<const Type *> GetConcreteTypes(const Type &baseType) {
        std::vector<const Type *> types = Type::AllDerivedFrom(baseType);
        std::erase_if(types, [](const Type *type) { return type->IsAbstract(); });
        return types;
    }
};

// Members of an object by a path such as "wallet.boosters[2].count": fields and properties, elements of lists by index
// and of maps by key.
class ReflectionExtensions {
public:
    // Null where the path leads nowhere.
    static Value GetObject(Instance declarer, std::string_view path);
    // Converts by the general rules. False where the path leads nowhere or the value does not convert.
    static bool TrySetValue(Instance declarer, std::string_view path, const Value &value);
};

}
