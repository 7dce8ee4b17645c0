#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

namespace LevelEditor {

struct AssetTypeInfo;
class SubInspectorContainer;

// The content of a tab for one type of configuration. Shows the edited board's configuration of this type, and lets the
// user add or delete it. Both changes wait for a save.
class ConfigInspectorManager final : public Component {
public:
    // Raised with the inspector of the configuration that is now shown; null if there is no inspector for its type.
    Signal<ConfigInspectorManager, AbstractInspectorController *> OnConfigInspectorActivate;
    Signal<ConfigInspectorManager> OnConfigInspectorDeactivate;
    Signal<ConfigInspectorManager> OnConfigAddedDeleted;

    void Initialize(Norvex::DesktopTabs &tabs, const Norvex::DesktopTabs::Tab &tab, DataAsset &ownerAsset);
    // Shows the inspector of configAsset. If that is null, the tab offers to add a configuration of the given type.
    void Activate(DataAsset *configAsset, const AssetTypeInfo *assetTypeInfo, bool refreshButtons);
    void CloseInspector();
    void SetTabName(bool doRefresh);
    void Refresh();

    const AssetTypeInfo *AssetType() const { return assetType; }
    bool HasActiveInspector() const;
    AbstractInspectorController *InspectorController() const;
    bool InWorkflow() const;

    void OnCreateConfig();
    // Always returns false, which keeps the inspector open: only the deletion itself closes it.
    bool OnDeleteConfig();
    void OnShowInfo();

    static void Describe(TypeDescription<ConfigInspectorManager> type);

private:
    std::string TabLabel() const;
    bool CreateConfig();
    bool DeleteConfig();

    Ref<SubInspectorContainer> inspectorContainer;
    // Shown while there is no configuration.
    Ref<SceneObject> offer;
    Ref<Label> offerText;

    const AssetTypeInfo *assetType = nullptr;
    Ref<DataAsset> parentAsset;
    Ref<Norvex::DesktopTabs> tabsContainer;
    Norvex::DesktopTabs::Tab curTab;
};

}
