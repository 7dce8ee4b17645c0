#pragma once

#include "LevelEditor/Plugins/PexlarError.h"

#include <span>

namespace LevelEditor::PexlarUtils {

// Calls a hook of the class, see Hooks.h. Nothing that goes wrong in there comes out as an exception: the result says
// it, and what the hook answers is its data.
PexlarError InvokeStaticMethod(std::string_view className, std::string_view methodName,
                               std::span<const Value> arguments, bool suppressMethodNotFound = false);
// The same for a described method of an object.
PexlarError InvokeMemberMethod(const Type &calledType, void *object, std::string_view methodName,
                               std::span<const Value> arguments);

}
