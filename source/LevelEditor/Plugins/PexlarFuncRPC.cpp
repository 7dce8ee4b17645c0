/*
 * Turns a configured hook name into a call and reports failures as a PexlarError. A static call
 * first looks up the class for a namespace key in the current configuration and then invokes by
 * name, while a member call needs no configuration, as the caller passes the type and the object.
 */
#include "LevelEditor/Plugins/PexlarFuncRPC.h"

#include "LevelEditor/Configuration/IPexlarConfig.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Plugins/Invoke.h"

namespace LevelEditor {

PexlarError PexlarFuncRPC::ExecuteStatic(const std::vector<Value> &arguments, std::string_view funcNamespaceKey,
                                         bool suppressMethodNotFound) const {
    const std::string_view key = funcNamespaceKey.empty() ? std::string_view(funcNamespace) : funcNamespaceKey;
    const IPexlarConfig *const config = IPexlarConfig::Current();
    const std::optional<std::string> hookClass = config ? config->FindHookClass(key) : std::nullopt;
    if (!hookClass)
        return {PexlarError::ErrorContext::None, PexlarError::ErrorType::Exception,
                "No namespace info defined: " + std::string(key)};
    // An empty hook name counts as success here, but the class lookup comes first, so an unknown
    // key is reported even for an empty name.
    if (!IsValid())
        return {};
    return PexlarUtils::InvokeStaticMethod(*hookClass, funcName, arguments, suppressMethodNotFound);
}

PexlarError PexlarFuncRPC::ExecuteMember(const Type &calledType, void *object,
                                         const std::vector<Value> &arguments) const {
    // Unlike in ExecuteStatic, an empty name is an error here, and it carries no message.
    if (!IsValid())
        return {PexlarError::ErrorContext::None, PexlarError::ErrorType::Exception};
    return PexlarUtils::InvokeMemberMethod(calledType, object, funcName, arguments);
}

static std::vector<std::string> HookClassKeys() {
    const IPexlarConfig *const config = IPexlarConfig::Current();
    return config ? config->HookClassKeys() : std::vector<std::string>();
}

void PexlarFuncRPC::Describe(TypeDescription<PexlarFuncRPC> type) {
    type.Fields<&PexlarFuncRPC::funcName>().Field<&PexlarFuncRPC::funcNamespace>("funcNamespace",
                                                                                 TextChoices{&HookClassKeys});
}

}
