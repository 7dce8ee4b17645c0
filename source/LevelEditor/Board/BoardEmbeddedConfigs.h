#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

#include "Engine/UI/Desktop/DesktopTabs.h"

namespace LevelEditor {

class AbstractInspectorController;
class FactoriesConfigInspectorController;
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
    // Before the board is saved with a list of spawners that has changed: blocks mean the same ones as before. Whether
    // any block has changed.
    bool RelinkBlocks();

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
    void OnConfigSaved(AbstractInspectorController &config);
    // The spawners that blocks refer to by number, if their list has changed since the last save.
    const FactoriesConfigInspectorController *ChangedFactories() const;
    // The list's own save would leave the file with blocks that mean other spawners.
    bool SaveShiftedFactories();
    void OnConfigClosed();
    void OnConfigAddedDeleted();

    // The content of each tab has a ConfigInspectorManager.
    Ref<Norvex::DesktopTabs> embeddedConfigsTabs;
};

}
