#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace LevelEditor {

// So many tabs for the strip. Those that it has stay, and each further one gets a copy of the first page.
std::vector<Norvex::DesktopTabs::Tab> TabsWithPages(const Norvex::DesktopTabs &strip, size_t count,
                                                    SceneObject *firstPage);

}
