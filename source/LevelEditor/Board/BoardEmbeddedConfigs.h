#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace LevelEditor {

class AbstractInspectorController;
struct AssetTypeInfo;

// The tabs for the mechanics' configurations of the edited board: one for each type of configuration that a board can
// have.
class BoardEmbeddedConfigs final : public BoardEditorPart {
public:
    void UpdateEmbeddedConfigTabs();
    // Sorts the tabs, so that those with a configuration come first.
    void RefreshConfigTabOrder();
    // Updates the names and titles of the tabs.
    void RefreshConfigTabs();
    // Closes the tabs' inspectors. The next visit to the page makes new ones.
    void CloseConfigInspectors();
    // Whether an inspector waits for a click on the board. Such a click does nothing else.
    bool InEmbeddedConfigWorkflow() const;
    AbstractInspectorController *ConfigInspectorFor(const AssetTypeInfo &type) const;

    static void Describe(TypeDescription<BoardEmbeddedConfigs> type);

private:
    struct EmbeddedConfigInfo {
        const AssetTypeInfo *assetTypeInfo;
        Ref<DataAsset> configObj;
    };
    std::vector<EmbeddedConfigInfo> FindEmbeddedConfigs() const;
    std::vector<Norvex::DesktopTabs::Tab> CreateConfigTabs(size_t count);
    void BindConfigTab(const Norvex::DesktopTabs::Tab &tab, const EmbeddedConfigInfo &info);
    void OnConfigActivated(AbstractInspectorController *config);
    void OnConfigSaved(AbstractInspectorController &) { OnConfigClosed(); }
    void OnConfigClosed();
    void OnConfigAddedDeleted();

    // One tab for each type of configuration. The content of each has a ConfigInspectorManager.
    Ref<Norvex::DesktopTabs> embeddedConfigsTabs;
};

}
