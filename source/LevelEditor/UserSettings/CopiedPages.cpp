/*
 * Brings a strip's tabs to a wanted number, by cutting surplus ones from the end or adding new
 * ones.
 */
#include "LevelEditor/UserSettings/CopiedPages.h"

#include "Hostside/Scene/Instantiate.h"

namespace LevelEditor {

std::vector<Norvex::DesktopTabs::Tab> TabsWithPages(const Norvex::DesktopTabs &strip, size_t count,
                                                    SceneObject *firstPage) {
    std::vector<Norvex::DesktopTabs::Tab> tabs = strip.TabObjects();
    tabs.resize(std::min(tabs.size(), count));
    while (tabs.size() < count) {
        const auto tab = std::make_shared<Norvex::DesktopTab>();
        // Starting from no tabs, a count of 3 gives firstPage itself and then two copies beside
        // it.
        tab->tabObject = tabs.empty() ? firstPage : Instantiate(firstPage, firstPage->GetTransform()->Parent());
        tabs.push_back(tab);
    }
    return tabs;
}

}
