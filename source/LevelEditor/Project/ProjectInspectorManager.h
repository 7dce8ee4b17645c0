#pragma once

#include "Engine/Assets/TextAsset.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Project/IProjectInspectorManager.h"
#include "LevelEditor/UserSettings/DialogUserSettings.h"

namespace Hostside {
class Button;
class Image;
}

namespace Norvex {
class DesktopTabs;
struct DesktopTab;
}

namespace LevelEditor {

class AbstractInspectorController;
class ProjectInspector;
class TreeNode;

// Manages the workbench's tabs, each with a project tree and an inspector, and tells them all of changes in the
// project. A file can only be changed in one tab at a time.
class ProjectInspectorManager final : public Component, public IProjectInspectorManager {
public:
    void Initialize(PexlarConfig *config);

    void AddProjectInspector(ProjectInspector *inst);
    void RemoveProjectInspector(ProjectInspector *inst);
    // The content of the selected tab.
    ProjectInspector *CurrentProjectInspector() const;

    void AssetUpdated(const PexlarAssetPostprocessor::Paths &updatedObjects);

    void OnTabSelect(int32_t tabIdx);
    void OnAddTab();
    void OnDeleteTab();
    // If the first selected asset is a favourite, removes all selected ones from the favourites. Otherwise adds them.
    void OnToggleFavorites();
    // Saves the changes in all tabs, and tells the user what couldn't be saved.
    void OnForceSaveAssets();
    void OnChangedSelection(const TreeNode *node);

    void ModifyFavorites(const std::vector<std::string> &guidList, bool isAdd);
    void UpdateFavoritesIcon(const TreeNode *node);
    void UpdateFavoritesIcon(const std::string &assetGuid);

    void DisableHierarchyReload() override { HierarchyReloadDisabled = true; }
    void EnableHierarchyReload(bool reloadHierarchies) override;
    std::string TabOf(const Component &part) const override;
    void SelectTabOf(const Component &part) override;
    void ForceReloadProjectHierarchy();

    bool HierarchyReloadDisabled = false;

    static void Describe(TypeDescription<ProjectInspectorManager> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    using Tab = std::shared_ptr<Norvex::DesktopTab>;

    static ProjectInspector *InspectorOf(const Tab &tab);
    void Notify(std::string_view message, Norvex::InfoType logType = Norvex::InfoType::None) const;
    void GreetUser();
    void OnAppliedSettings(const DialogUserSettings::Applied &applied);
    void DeleteTab(const Tab &tab);
    // Returns false while the user still has to decide about unsaved changes, or something is at work.
    bool MayCloseWindow();

    Ref<Norvex::DesktopTabs> projectInspectorTabs;
    Ref<Transform> tabContainer;
    Ref<SceneObject> tabTemplate;
    int32_t maxTabs = 10;
    Ref<Button> favoritesToggleButton;
    Ref<Sprite> favoritesOnSprite;
    Ref<Sprite> favoritesOffSprite;
    Ref<Norvex::TextAsset> releaseNotes;

    std::vector<Ref<ProjectInspector>> projectInspectorInstances;
    int32_t uniqueIdx = 2;
    Ref<PexlarConfig> editorConfig;
};

}
