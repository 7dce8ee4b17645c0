/*
 * Hands each request to a native help desk found by FindPlugin; without one, DeleteAccount returns
 * without ever calling unlink.
 */
#include "Engine/Native/HelpDesk.h"

#include "Engine/Native/FindPlugin.h"

namespace Norvex {

void HelpDesk::ShowFAQs(const Dictionary &config) {
    if (const auto plugin = FindPlugin<IHelpDeskPlugin>())
        plugin->showFAQs(config);
}

void HelpDesk::DeleteAccount(const std::string &appName, const IHelpDeskPlugin::Unlink &unlink) {
    if (const auto plugin = FindPlugin<IHelpDeskPlugin>())
        plugin->deleteAccount(appName, unlink);
}

}
