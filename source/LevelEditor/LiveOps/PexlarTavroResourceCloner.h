#pragma once

#include "LevelEditor/LiveOps/PexlarTavroResourceClonerSettings.h"
#include "LevelEditor/LiveOps/ToolInspector.h"

namespace LevelEditor {

// Copies resources under new names, batch by batch. A clone whose name is taken updates that resource instead, and the
// table and the preview tell so before. None takes the name of its original.
class PexlarTavroResourceCloner final : public ToolInspector {
public:
    // The clone's name, and its original.
    using PreviewEntry = std::pair<std::string, TavroResourcePtr>;
    using PreviewList = std::vector<PreviewEntry>;

    void OnRefreshTavroResources() override;
    // Of the selected rows, or of all.
    void OnPreview();

    static void Describe(TypeDescription<PexlarTavroResourceCloner> type);

protected:
    void PrepareView() override;

private:
    using Settings = PexlarTavroResourceClonerSettings;
    // None: nobody knows what there is, so nothing may be written.
    using NameSearchCompletion = std::function<void(const ResourcesByKind *duplicateNames)>;

    Ref<Settings> CurrentSettings() const { return SettingsAs<Settings>(); }
    void UpdateResourceListView();
    void SearchForNameConflictsAndContinue(const PreviewList &previewList, NameSearchCompletion completion);
    // Those that have a new name get into the names too.
    void TakeHousedAssets(const ResourceMap &housed, std::vector<std::string> &names);
    void KeepHousedAssetsApart(const PreviewList &previewList);
    void FindNames(const std::vector<std::string> &names, const NameSearchCompletion &completion);
    void CreatePreview(const PreviewList &previewList);
    void LogPreviewResults(Norvex::PexlarConsoleLogger &console, const PreviewList &previewList,
                           const ResourcesByKind &duplicateNames) const;
    Routine ExecuteCloneOps(PreviewList previewList, ResourcesByKind duplicateNames);
    Routine CloneBatches(PreviewList previewList, ResourcesByKind duplicateNames);
    void UpdateClonedURLInDataRow(const TavroResource &resource);
    void LogFailure(std::string_view what, const PexlarError &result);

    Ref<Norvex::PexlarDataTable> dataTable;

    ResourceMap tavroResourcesDB;
    Settings::ColumnHeaderInfo dataTableHeaderInfo;
    Settings::HousedAssets housedAssetsPerResource;
};

}
