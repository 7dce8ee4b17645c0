#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace LevelEditor {

class AbstractInspectorController;
struct AssetTypeInfo;

// What configures the mechanics of the edited board: a tab for each kind of configuration that a board can have.
class BoardEmbeddedConfigs final : public BoardEditorPart {
public:
    void UpdateEmbeddedConfigTabs();
    // Those with a configuration come first.
    void RefreshConfigTabOrder();
    // Their names and titles.
    void RefreshConfigTabs();
    // Others are made when they are to be seen again.
    void CloseConfigInspectors();
    // One of them waits for a click on the board, which means nothing else then.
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

    // The content of each tab has a ConfigInspectorManager.
    Ref<Norvex::DesktopTabs> embeddedConfigsTabs;
};

}
