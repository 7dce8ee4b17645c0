#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

// The tabs of the workbench. Operations that change much keep their trees as they are until the end.
class IProjectInspectorManager {
public:
    virtual ~IProjectInspectorManager() = default;
    virtual void DisableHierarchyReload() = 0;
    virtual void EnableHierarchyReload(bool reloadHierarchies) = 0;
    // The name of the one that shows it, or "another window".
    virtual std::string TabOf(const Component &part) const = 0;
    virtual void SelectTabOf(const Component &part) = 0;
};

}
