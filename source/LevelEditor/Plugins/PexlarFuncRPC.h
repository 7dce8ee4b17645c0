#pragma once

#include "LevelEditor/Plugins/PexlarError.h"

#include <vector>

namespace LevelEditor {

// A call that designers configure: a hook by its name, and the key of its class in the main configuration. The
// workbench calls the game's own functions only in this way.
struct PexlarFuncRPC {
    static constexpr std::string_view NoNamespace = "<None>";

    std::string funcName;
    std::string funcNamespace{NoNamespace};

    bool IsValid() const { return !funcName.empty(); }
    bool HasNamespace() const { return !funcNamespace.empty() && funcNamespace != NoNamespace; }
    bool operator==(const PexlarFuncRPC &) const = default;

    // Never throws: a missing class or hook is reported in the result. A given key replaces funcNamespace.
    PexlarError ExecuteStatic(const std::vector<Value> &arguments, std::string_view funcNamespaceKey = {},
                              bool suppressMethodNotFound = false) const;
    // Calls the object's method funcName, and ignores funcNamespace.
    PexlarError ExecuteMember(const Type &calledType, void *object, const std::vector<Value> &arguments) const;

    static void Describe(TypeDescription<PexlarFuncRPC> type);
};

}
