#pragma once

#include "LevelEditor/Board/BoardEditorPart.h"

#include "Engine/UI/Desktop/FilteredListView.h"
#include "Hostside/Text/Label.h"
#include "MatchGame/Board/BlockModelFactory.h"

#include <map>

namespace LevelEditor {

class TreeNode;
struct AssetTypeInfo;

// Lets the user add, rename, duplicate and delete the board's spawners, which make its blocks.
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
    // Shows the spawners after a change, and marks the board as unsaved. The change can't be undone.
    void ShowChanged();

    Ref<Norvex::ListViewIcons> bmfListView;
    // Names the assets that use the selected spawner.
    Ref<Label> spawnerReferencersText;
    // The tree node of the level's file, and parent of the spawners' nodes.
    std::shared_ptr<TreeNode> mainAssetTreeNode;
    // The last choices for a new spawner: its type, and the template of each type.
    std::string prevNewBMFTypeName;
    std::map<std::string, std::string> prevAssetTemplateTypeLookup;
};

}
