#pragma once

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

namespace LevelEditor {

struct AssetTypeInfo;
class SubInspectorContainer;

// The content of a tab that stands for one kind of configuration: it shows the one that the edited board has, makes one
// where there is none yet, and deletes it. Both wait for a save.
class ConfigInspectorManager final : public Component {
public:
    // None where the kind has no inspector.
    Signal<ConfigInspectorManager, AbstractInspectorController *> OnConfigInspectorActivate;
    Signal<ConfigInspectorManager> OnConfigInspectorDeactivate;
    Signal<ConfigInspectorManager> OnConfigAddedDeleted;

    void Initialize(Norvex::DesktopTabs &tabs, const Norvex::DesktopTabs::Tab &tab, DataAsset &ownerAsset);
    // Without a configuration the tab offers to make one of the type.
    void Activate(DataAsset *configAsset, const AssetTypeInfo *assetTypeInfo, bool refreshButtons);
    void CloseInspector();
    void SetTabName(bool doRefresh);
    void Refresh();

    const AssetTypeInfo *AssetType() const { return assetType; }
    bool HasActiveInspector() const;
    AbstractInspectorController *InspectorController() const;
    bool InWorkflow() const;

    void OnCreateConfig();
    // False: what shows the configuration is closed by the deletion alone.
    bool OnDeleteConfig();
    void OnShowInfo();

    static void Describe(TypeDescription<ConfigInspectorManager> type);

private:
    std::string TabLabel() const;
    bool CreateConfig();
    bool DeleteConfig();

    Ref<SubInspectorContainer> inspectorContainer;
    // What is seen while there is no configuration.
    Ref<SceneObject> offer;
    Ref<Label> offerText;

    const AssetTypeInfo *assetType = nullptr;
    Ref<DataAsset> parentAsset;
    Ref<Norvex::DesktopTabs> tabsContainer;
    Norvex::DesktopTabs::Tab curTab;
};

}
