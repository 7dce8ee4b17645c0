#pragma once

#include "Hostside/Scene/Component.h"

namespace LevelEditor {

// Manages the tabs of the workbench, each with a tree of the project. An operation that changes many files can stop
// these trees from reloading until it is done.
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
