#pragma once

#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "MatchGame/Levels/AbstractsConfig.h"

namespace LevelEditor {

// The base of the inspectors for what configures a mechanic of one board. Each is registered with the type of its
// configuration, and shows it in a view of its own:
//
//     class LiquidInspector final : public BaseConfigInspectorController<LiquidConfigDefinition, ListViewGenericData> {
//         void SetDataSource() override;          // fills mainListView from assetCopy
//         void SyncDataSourceToModel() override;  // writes the view's items into assetCopy
//     };
//
// It calls OnDataChanged after each change of the view. The edited asset is a copy beside those of its file, and
// follows each change, so that whoever saves the file saves it too.
template <std::derived_from<MatchGame::ConfigDefinition> TConfig, typename TListView>
class BaseConfigInspectorController : public AbstractInspectorController {
public:
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override {
        AbstractInspectorController::Initialize(asset, config, extraParams);
        boardInspectorConfig = config->GetConfig<PexlarConfigBoardInspector>();
        assetCopy = CopyOf(Edited());
        BeginStates();
        SetDataSource();
    }
    void Refresh() override {
        assetCopy = CopyOf(Edited());
        SetDataSource();
    }
    bool OnSave() override { return Dirty() && AbstractInspectorController::OnSave(); }

    static void Describe(TypeDescription<BaseConfigInspectorController> type) {
        type.template Base<AbstractInspectorController>().template Field<&BaseConfigInspectorController::mainListView>(
            "mainListView");
    }

protected:
    // Fills the view from the copy.
    virtual void SetDataSource() {}
    // Writes what the view has into the copy.
    virtual void SyncDataSourceToModel() {}
    // Writes the copy into the edited asset: all its fields, unless an inspector has other wishes.
    virtual void SyncMainAsset(const TConfig &copy) { TakeContent(copy); }
    // The place is that of a field that can be dragged.
    void OnDataChanged(const std::string &place = {}) {
        SyncDataSourceToModel();
        SyncMainAsset(*assetCopy);
        SetDirty(place);
    }

    Snapshot CloneAssetState(Object *) override { return Snapshot(CopyOf(*assetCopy).release(), EndAndDelete()); }
    void RestoreState(const Snapshot &state) override {
        assetCopy = CopyOf(dynamic_cast<const TConfig &>(*state));
        SyncMainAsset(*assetCopy);
        SetDataSource();
    }

    void BeforeSave() override {
        SyncDataSourceToModel();
        SyncMainAsset(*assetCopy);
    }

    TConfig &Edited() const { return dynamic_cast<TConfig &>(*assetToEdit); }

    Ref<TListView> mainListView;
    Owned<TConfig> assetCopy;
    Ref<PexlarConfigBoardInspector> boardInspectorConfig;
};

}
