/*
 * Passes icon changes and the age gate's result to one native launch class, looked up by name on
 * every call.
 */
#include "Engine/Native/LaunchPlugins.h"

#include "Foundation/Types.h"

namespace Norvex {

// Returns null if no such class is registered, so each caller must test the result.
static std::shared_ptr<ILaunchPlugin> FindLaunchPlugin() {
    const Type *plugin = Type::Find(ILaunchPlugin::ClassName);
    return plugin ? plugin->Create<ILaunchPlugin>() : nullptr;
}

std::string IconSwapper::GetEnabledIcon() {
    const auto plugin = FindLaunchPlugin();
    return plugin ? plugin->getEnabledIcon() : "";
}

void IconSwapper::SwapIcon(const std::string &name) {
    if (const auto plugin = FindLaunchPlugin())
        plugin->swapIcon(name);
}

void AdjustInitializer::OnAgeGateComplete(bool underAge) {
    if (const auto plugin = FindLaunchPlugin())
        plugin->onAgeGateComplete(underAge);
}

}
