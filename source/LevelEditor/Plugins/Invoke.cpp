/*
 * Calls functions by their names and reports failed lookups and standard exceptions in the result.
 * Hooks are found through the marks of a class, member methods through the description of the
 * object's type. If the call succeeds, the result's data is what the function returned.
 */
#include "LevelEditor/Plugins/Invoke.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "LevelEditor/Plugins/Hooks.h"

namespace LevelEditor {

const Hook *HookList::Find(std::string_view name) const {
    for (const Hook &hook : hooks) {
        if (hook.name == name)
            return &hook;
    }
    return nullptr;
}

std::string_view Detail::HookNameIn(std::string_view signature) {
    // The signature ends with "[with auto member = LevelEditor::LevelHooks::Validate]". Some compilers add a
    // parenthesis.
    signature = signature.substr(0, signature.find_last_not_of("])") + 1);
    // In the example this leaves "Validate". The result is a view into the signature and lives
    // only as long as that text.
    return signature.substr(signature.rfind(':') + 1);
}

static std::string MessageOf(const std::exception &error) {
    const auto *const known = dynamic_cast<const Error *>(&error);
    return known ? known->Message() + "; Stack: " + known->StackText() : error.what();
}

PexlarError PexlarUtils::InvokeStaticMethod(std::string_view className, std::string_view methodName,
                                            std::span<const Value> arguments, bool suppressMethodNotFound) {
    PexlarError result(PexlarError::ErrorContext::InvokeFunction);
    const Type *const type = Type::Find(className);
    const HookList *const hooks = type ? type->OwnMarks().Find<HookList>() : nullptr;
    const Hook *const hook = hooks ? hooks->Find(methodName) : nullptr;
    // The hook is also null if the class is unknown or has no hooks, so all these cases give a
    // result without error or data.
    if (!hook && suppressMethodNotFound)
        return result;
    // The number of arguments has to be checked before the call, because the hook's wrapper reads
    // them from the span by index without a check.
    std::string problem;
    if (!type)
        problem = Format("There is no class {0}", className);
    else if (!hook)
        problem = Format("{0} has no hook {1}", className, methodName);
    else if (hook->parameterCount != arguments.size())
        problem = Format("{0}.{1} takes {2} arguments, not {3}", className, methodName, hook->parameterCount,
                         arguments.size());
    else {
        try {
            result.data = hook->call(arguments);
        } catch (const std::exception &error) {
            problem = MessageOf(error);
        }
    }
    if (!problem.empty()) {
        result.SetException(problem);
        Norvex::Services::GetLogger<PexlarError>().Error("RPC error: {0}", problem);
    }
    return result;
}

PexlarError PexlarUtils::InvokeMemberMethod(const Type &calledType, void *object, std::string_view methodName,
                                            std::span<const Value> arguments) {
    PexlarError result(PexlarError::ErrorContext::InvokeFunction);
    const Method *const method = calledType.FindMethod(methodName);
    if (!method) {
        result.SetException("method not found: " + std::string(methodName));
        return result;
    }
    try {
        // The method may be declared in a base class, whose part of the object can have another
        // address, so the pointer is converted first.
        result.data = method->call(calledType.Cast(object, *method->declarer), arguments);
    } catch (const std::exception &error) {
        result.SetException(error.what());
    }
    return result;
}

}
