#include "LevelEditor/Plugins/PexlarFuncRPC.h"

#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Plugins/Invoke.h"

namespace LevelEditor {

PexlarError PexlarFuncRPC::ExecuteStatic(const std::vector<Value> &arguments, std::string_view funcNamespaceKey,
                                         bool suppressMethodNotFound) const {
    const std::string_view key = funcNamespaceKey.empty() ? std::string_view(funcNamespace) : funcNamespaceKey;
    const PexlarConfigMain *const main = PexlarConfig::Instance() ? PexlarConfig::Instance()->MainConfig() : nullptr;
    const auto *const found = main ? main->namespaces.FindNamespace(key) : nullptr;
    if (!found)
        return {PexlarError::ErrorContext::None, PexlarError::ErrorType::Exception,
                "No namespace info defined: " + std::string(key)};
    if (!IsValid())
        return {};
    return PexlarUtils::InvokeStaticMethod(found->FullNamespace(), funcName, arguments, suppressMethodNotFound);
}

PexlarError PexlarFuncRPC::ExecuteMember(const Type &calledType, void *object,
                                         const std::vector<Value> &arguments) const {
    if (!IsValid())
        return {PexlarError::ErrorContext::None, PexlarError::ErrorType::Exception};
    return PexlarUtils::InvokeMemberMethod(calledType, object, funcName, arguments);
}

void PexlarFuncRPC::Describe(TypeDescription<PexlarFuncRPC> type) {
    type.Fields<&PexlarFuncRPC::funcName>().Field<&PexlarFuncRPC::funcNamespace>(
        "funcNamespace", TextChoices{[] { return PexlarConfigMain::AvailableNamespaces(true); }});
}

}
