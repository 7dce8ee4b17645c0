#pragma once

namespace LevelEditor {

// The trees of the project, for operations that change much: in between, they only become dirty.
class IProjectInspectorManager {
public:
    virtual ~IProjectInspectorManager() = default;
    virtual void DisableHierarchyReload() = 0;
    virtual void EnableHierarchyReload(bool reloadHierarchies) = 0;
};

}
