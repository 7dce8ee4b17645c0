#pragma once

#include "LevelEditor/Plugins/PexlarError.h"

namespace LevelEditor {

// Which members of a described class to look for, as bits.
enum class BindingFlags : int32_t {
    Default = 0,
    Instance = 4,
    Static = 8,
    Public = 16,
    // A property, not a field.
    GetProperty = 4096
};
constexpr BindingFlags operator|(BindingFlags a, BindingFlags b) { return BindingFlags(int32_t(a) | int32_t(b)); }
constexpr bool operator&(BindingFlags a, BindingFlags b) { return (int32_t(a) & int32_t(b)) != 0; }

namespace PexlarUtils {

// Reads a described constant of a class, which is given by its full name. The data is the value, or "type not found",
// "field not found".
PexlarError RetrieveStaticField(std::string_view namespaceClassName, std::string_view fieldName,
                                BindingFlags additionalFlags = BindingFlags::Default);
PexlarError RetrieveClassField(Instance classInstance, std::string_view namespaceClassName, std::string_view fieldName,
                               BindingFlags flags = BindingFlags::Instance | BindingFlags::Public);
// If the field is found, the data of the result is its `const Member *`.
PexlarError RetrieveClassFieldInfo(std::string_view namespaceClassName, std::string_view fieldName,
                                   BindingFlags flags = BindingFlags::Instance | BindingFlags::Public);

}

}
