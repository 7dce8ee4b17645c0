#pragma once

#include "LevelEditor/Plugins/PexlarError.h"

#include <span>

namespace LevelEditor::PexlarUtils {

// Calls a hook of the class, see Hooks.h. Never throws: errors are in the result, and otherwise its data is what the
// hook returns.
PexlarError InvokeStaticMethod(std::string_view className, std::string_view methodName,
                               std::span<const Value> arguments, bool suppressMethodNotFound = false);
// Calls a described method of an object. Never throws: errors are in the result.
PexlarError InvokeMemberMethod(const Type &calledType, void *object, std::string_view methodName,
                               std::span<const Value> arguments);

}
