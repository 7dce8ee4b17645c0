/*
 * Passes icon requests to the native side; an empty name means the default icon or no native side.
 */
#include "Engine/Native/IconSwapper.h"

#include "Engine/Native/FindPlugin.h"

namespace Norvex {

std::string IconSwapper::GetEnabledIcon() {
    const auto plugin = FindPlugin<IIconSwapperPlugin>();
    return plugin ? plugin->getEnabledIcon() : "";
}

void IconSwapper::SwapIcon(const std::string &icon) {
    if (const auto plugin = FindPlugin<IIconSwapperPlugin>())
        plugin->swapIcon(icon);
}

}
