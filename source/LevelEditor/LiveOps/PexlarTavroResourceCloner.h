#pragma once

#include "LevelEditor/LiveOps/PexlarTavroResourceClonerSettings.h"
#include "LevelEditor/LiveOps/ToolInspector.h"

namespace LevelEditor {

// Copies resources in batches, never under their own names. If a resource with the new name exists, it is updated
// instead; the table and the preview show this beforehand.
class PexlarTavroResourceCloner final : public ToolInspector {
public:
    // The clone's name, and its original.
    using PreviewEntry = std::pair<std::string, TavroResourcePtr>;
    using PreviewList = std::vector<PreviewEntry>;

    void OnRefreshTavroResources() override;
    // Previews the clones of the selected rows, or of all if none is selected.
    void OnPreview();

    static void Describe(TypeDescription<PexlarTavroResourceCloner> type);

protected:
    void PrepareView() override;

private:
    using Settings = PexlarTavroResourceClonerSettings;
    // Null if the search has failed: then nothing may be written.
    using NameSearchCompletion = std::function<void(const ResourcesByKind *duplicateNames)>;

    Ref<Settings> CurrentSettings() const { return SettingsAs<Settings>(); }
    void UpdateResourceListView();
    void SearchForNameConflictsAndContinue(const PreviewList &previewList, NameSearchCompletion completion);
    // Plans to clone the housed assets, too: those to which a cloned resource links. Adds the clones' names to `names`.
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
