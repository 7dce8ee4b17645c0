#pragma once

#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "MatchGame/Levels/AbstractsConfig.h"

namespace LevelEditor {

// The base class of inspectors for the configuration of one mechanic on one board. Each is registered for the type of
// its configuration, and shows it in a view of its own. A derived class overrides SetDataSource and
// SyncDataSourceToModel, and calls OnDataChanged after each change in the view. OnDataChanged also updates the edited
// asset, so that any save of its file includes the change.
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
    // Fills the view from assetCopy.
    virtual void SetDataSource() {}
    // Writes the view's items into assetCopy.
    virtual void SyncDataSourceToModel() {}
    // Writes all fields of the copy into the edited asset.
    virtual void SyncMainAsset(const TConfig &copy) { TakeContent(copy); }
    // Stores a change that the user has made in the view. While a field is being dragged, place names it, and all
    // changes of the drag are undone together.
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
