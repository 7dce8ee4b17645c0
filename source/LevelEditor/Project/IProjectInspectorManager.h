#pragma once

#include "Foundation/Asset.h"

namespace LevelEditor {

// The tabs of the workbench. Operations that change much keep their trees as they are until the end.
class IProjectInspectorManager {
public:
    virtual ~IProjectInspectorManager() = default;
    virtual void DisableHierarchyReload() = 0;
    virtual void EnableHierarchyReload(bool reloadHierarchies) = 0;
    // Says which tab has unsaved changes in the asset's file; empty where none has, or the asset is among its copies.
    virtual std::string ChangedElsewhere(const DataAsset &asset) const = 0;
};

}
