#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

#include "Engine/UI/Desktop/FilteredListView.h"
#include "Hostside/Text/Label.h"
#include "MatchGame/Board/BlockModelFactory.h"

#include <map>

namespace LevelEditor {

class TreeNode;
struct AssetTypeInfo;

// The spawners of the level's file, which its tiles, its colours and other spawners use.
class BoardSpawners final : public BoardEditorPart {
public:
    void Begin() override;
    void SetBMFDataSource();
    void OnBMFSelect(int index);
    void OnShowInfoSpawners();
    void OnAddSpawnerClicked();
    void OnDeleteSpawnerClicked();
    void OnRenameSpawner();
    void OnDuplicateSpawner();

    static void Describe(TypeDescription<BoardSpawners> type);

private:
    using Spawner = MatchGame::BlockModelFactoryDefinition;
    class AddSpawnerDialog;
    Ref<Spawner> SelectedSpawner(std::string_view messageForNone) const;
    std::shared_ptr<TreeNode> NodeOf(Spawner &spawner);
    void AddSpawner(const AssetTypeInfo &type, const DataAsset &model, const std::string &name);
    bool DeleteSpawners(const std::vector<Ref<DataAsset>> &spawners);
    // It waits for a save, and no undo takes it back.
    void ShowChanged();

    Ref<Norvex::ListViewIcons> bmfListView;
    // Who uses the selected one.
    Ref<Label> spawnerReferencersText;
    // Of the file, above those of its spawners.
    std::shared_ptr<TreeNode> mainAssetTreeNode;
    // What was chosen last when a spawner was added: its type, and the template of each type.
    std::string prevNewBMFTypeName;
    std::map<std::string, std::string> prevAssetTemplateTypeLookup;
};

}
