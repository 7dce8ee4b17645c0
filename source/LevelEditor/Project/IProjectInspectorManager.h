#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

// The tabs of the workbench. Operations that change many files disable reloading of the project's trees until they are
// done.
class IProjectInspectorManager {
public:
    virtual ~IProjectInspectorManager() = default;
    virtual void DisableHierarchyReload() = 0;
    virtual void EnableHierarchyReload(bool reloadHierarchies) = 0;
    // The name of the tab that contains the component, or "another window".
    virtual std::string TabOf(const Component &part) const = 0;
    virtual void SelectTabOf(const Component &part) = 0;
};

}
