#pragma once

#include "LevelEditor/Plugins/PexlarError.h"

#include <vector>

namespace LevelEditor {

// A call that designers configure: a hook by its name, and the key of its class in the main configuration. Whatever the
// game has to say to the workbench comes through one.
struct PexlarFuncRPC {
    static constexpr std::string_view NoNamespace = "<None>";

    std::string funcName;
    std::string funcNamespace{NoNamespace};

    bool IsValid() const { return !funcName.empty(); }
    bool HasNamespace() const { return !funcNamespace.empty() && funcNamespace != NoNamespace; }
    bool operator==(const PexlarFuncRPC &) const = default;

    // Never throws: also a missing class or hook is a result. The given key goes before the own one.
    PexlarError ExecuteStatic(const std::vector<Value> &arguments, std::string_view funcNamespaceKey = {},
                              bool suppressMethodNotFound = false) const;
    // A described method of the object, whatever the key is.
    PexlarError ExecuteMember(const Type &calledType, void *object, const std::vector<Value> &arguments) const;

    static void Describe(TypeDescription<PexlarFuncRPC> type);
};

}
