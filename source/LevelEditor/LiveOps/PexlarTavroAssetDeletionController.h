#pragma once

#include "LevelEditor/LiveOps/PexlarTavroResourceDeletionSettings.h"
#include "LevelEditor/LiveOps/ToolInspector.h"

namespace LevelEditor {

// Finds resources, lists them with data that shows whether they are still needed, and deletes them once the user has
// confirmed the list.
class PexlarTavroAssetDeletionController final : public ToolInspector {
public:
    static constexpr std::string_view NON_APPLICABLE = "N/A";

    void OnRefreshTavroResources() override;
    // Deletes the selected resources, or all if none is selected.
    void OnSync();
    // "N/A" for a kind of resource that isn't released.
    static std::string GetResourceState(const TavroResource &resource);

    static void Describe(TypeDescription<PexlarTavroAssetDeletionController> type);

protected:
    void PrepareView() override;

private:
    using Settings = PexlarTavroResourceDeletionSettings;
    using Resources = std::vector<TavroResourcePtr>;

    void ShowFound(const PexlarError &result, const std::vector<std::string> &listedIds);
    void UpdateResourceListView();
    static void LogPreviewResults(Norvex::PexlarConsoleLogger &console, const Resources &resources);
    void DoDeletions(const Resources &resources);

    Ref<Norvex::PexlarDataTable> syncStatusDataTable;

    ResourceMap tavroResourcesDB;
};

}
