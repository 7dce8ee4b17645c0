#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace LevelEditor {

// Returns the given number of tabs for the strip. Existing tabs stay, and each further one gets a copy of the first
// page.
std::vector<Norvex::DesktopTabs::Tab> TabsWithPages(const Norvex::DesktopTabs &strip, size_t count,
                                                    SceneObject *firstPage);

}
