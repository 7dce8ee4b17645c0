#pragma once

#include "LevelEditor/LiveOps/ToolInspector.h"
#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"

namespace Norvex {
class PexlarDataTable;
}

namespace LevelEditor {

// Previews the changes that a sheet makes to the live configuration, and sends them: for the selected rows, or for all.
class PexlarTavroAssetSyncController final : public ToolInspector {
public:
    static constexpr std::string_view NON_APPLICABLE = "N/A";

    void OnRefresh();
    void OnSync();
    void OnRefreshTavroResources() override { OnRefresh(); }

    static void Describe(TypeDescription<PexlarTavroAssetSyncController> type);

protected:
    void PrepareView() override;

private:
    using Settings = PexlarTavroGSheetSyncSettings;
    using SyncInfos = std::vector<Settings::SyncInfoPtr>;

    void TakeSettings(const Settings &edited);
    void Preprocess();
    void OnDataPreprocessed();
    SyncInfos ChosenInfos() const;
    void LogPreviewResults(Norvex::PexlarConsoleLogger &console, const SyncInfos &infos) const;
    void Sync(const SyncInfos &infos);
    // Returns the names in this column for which there is no resource, once for each row that has the name.
    template <typename Kind>
    std::vector<std::string> GetMissingDependentAssets(const Settings::SyncInfo &info, std::string_view column) const;
    Settings::LogAction LogHook();

    Ref<Norvex::PexlarDataTable> syncStatusDataTable;

    // A copy of the edited settings, so that a run goes on whatever becomes of their file. The former copy is kept, as
    // it may be calling back at this moment.
    std::shared_ptr<Settings> settings, formerSettings;
};

}
