/*
 * Shows in a table what a sheet would change in Tavro, and starts the sync after a confirmation.
 * OnRefresh copies the edited settings and has the copy read the sheets; its callback,
 * OnDataPreprocessed, then fills the table with one row for each sync info. OnSync takes the infos
 * back out of the table rows, previews them in the dialog and sends the valid ones on OK. When the
 * sync is done, Preprocess runs again on the same copy, so that the table shows the new state.
 */
#include "LevelEditor/Sheets/PexlarTavroAssetSyncController.h"

#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include <algorithm>

namespace LevelEditor {

using SyncView = PexlarTavroAssetSyncController;

void SyncView::PrepareView() {
    // One width for each header below, in the same order. OnDataPreprocessed must fill its cells
    // in that order too.
    const std::vector<int> widths{130, 350, 160, 100, 400, 240, 240};
    syncStatusDataTable->SetHeaderLabels({"Sync Type", "Name (sheet)", "Last Synced (GMT)", "State (Tavro)", "URL",
                                          "Missing (Sub)Cohorts", "Missing Actions"},
                                         &widths);
    syncStatusDataTable->rowDoubleClickAction = {this, &SyncView::OnDataTableOpenURL};
}

SyncView::Settings::LogAction SyncView::LogHook() {
    return IfOpen([this](std::string_view message, const LogOptions &logOptions) { LogMessage(message, logOptions); });
}

// Builds the copy from the class that the instance reports and fills it field by field, so the run
// no longer depends on the object being edited.
void SyncView::TakeSettings(const Settings &edited) {
    const Instance now = Instance::Of(const_cast<Settings &>(edited));
    // Only one former copy is held, so this drops the view's hold on the one from the refresh
    // before last.
    formerSettings = std::move(settings);
    settings = std::shared_ptr<Settings>(now.Class().New<Settings>(), EndAndDelete());
    CopyContext context;
    CopyFields(Instance::Of(*settings), now, context);
}

void SyncView::OnRefresh() {
    const auto *const edited = SettingsAs<Settings>();
    if (!edited)
        return;
    TakeSettings(*edited);
    SelectEnvironment();
    Preprocess();
}

// Blocks the view until OnDataPreprocessed unblocks it. That callback also comes when the run
// fails with a logged error, so the view doesn't stay blocked. The old rows go first, as they hold
// the infos of the former run.
void SyncView::Preprocess() {
    SetElementsInteractable(false);
    LogMessage("Refreshing data...", {.logLevel = LogLevel::Debug});
    syncStatusDataTable->DataSource()->Clear();
    settings->PreprocessData({this, &SyncView::OnDataPreprocessed}, LogHook());
}

template <typename Kind>
std::vector<std::string> SyncView::GetMissingDependentAssets(const Settings::SyncInfo &info,
                                                             std::string_view column) const {
    std::vector<std::string> missing;
    for (const Dictionary &row : info.rowData) {
        // The loop binds to a member of the returned temporary, which keeps the whole result alive
        // until the loop ends, so the names can be moved out of it.
        for (std::string &name : settings->GetValidDependentResourceIds<Kind>(row, column).missing)
            missing.push_back(std::move(name));
    }
    return missing;
}

void SyncView::OnDataPreprocessed() {
    const auto listed = [](const std::vector<std::string> &missing) {
        return missing.empty() ? std::string("-") : Join(", ", missing);
    };
    std::vector<Norvex::PexlarDataTableRow> rows;
    for (const auto &[className, infos] : settings->SyncInfos()) {
        for (const auto &[name, info] : infos) {
            const TavroResource *const existing = info->existingTavroResource.get();
            // Actions depend on subcohorts and have no actions of their own, so they get another
            // segment column and N/A in the last cell.
            const bool isAction = dynamic_cast<const Settings::ActionSyncInfo *>(info.get());
            const std::string cells[]{
                className,
                name,
                existing ? PexlarUtils::FormatEpochMilliseconds(existing->UpdatedAt) : "-",
                info->ResourceState().value_or("-"),
                existing ? Manager().GetResourceURL(existing) : "-",
                listed(isAction ? GetMissingDependentAssets<TavroSubcohort>(*info, Settings::COL_SUBCOHORT_NAME)
                                : GetMissingDependentAssets<TavroCohort>(*info, Settings::COL_COHORT_NAMES)),
                isAction ? std::string(NON_APPLICABLE)
                         : listed(GetMissingDependentAssets<TavroAction>(*info, Settings::COL_ACTION_NAMES))};
            const auto row = std::make_shared<Norvex::PexlarDataTableItem>();
            // ChosenInfos gets the info back with any_cast, which needs exactly this type: a tag
            // of another type would make it pass over the row without a word.
            row->dataTag = info;
            for (const std::string &cell : cells) {
                row->fields.push_back(std::make_shared<Norvex::GenericDataField<std::string>>(cell));
                row->fields.back()->Options.MainColor = info->IsValid() ? Color::White : Color::Red;
            }
            rows.push_back(row);
        }
    }
    syncStatusDataTable->DataSource()->Replace(std::move(rows));
    SetElementsInteractable(true);
    LogMessage("Refresh Completed", {.logLevel = LogLevel::Debug});
}

// --- The synchronisation ---

SyncView::SyncInfos SyncView::ChosenInfos() const {
    // No selection means the whole table.
    std::vector<Norvex::PexlarDataTableRow> rows = syncStatusDataTable->SelectedItems();
    if (rows.empty())
        rows = syncStatusDataTable->DataSource()->Items();
    SyncInfos infos;
    for (const Norvex::PexlarDataTableRow &row : rows) {
        if (const auto *const info = std::any_cast<Settings::SyncInfoPtr>(&row->dataTag))
            infos.push_back(*info);
    }
    return infos;
}

void SyncView::OnSync() {
    if (!settings || !IsInteractable())
        return;
    // The list is settled here and copied into the callback, so a change of selection while the
    // dialog is open doesn't alter what gets sent.
    const SyncInfos infos = ChosenInfos();
    // Lists in the dialog all that OK will sync.
    LogPreviewResults(Confirm("Sync Tavro assets from GSheet? Click OK to continue..", "Continue with Sync?",
                              {this, [this, infos] { Sync(infos); }}),
                      infos);
}

void SyncView::LogPreviewResults(Norvex::PexlarConsoleLogger &console, const SyncInfos &infos) const {
    console.NewLine(Format("Previewing {0} resources to sync..", infos.size()));
    for (const Settings::SyncInfoPtr &info : infos) {
        const std::string_view tag = !info->IsValid()              ? "[SKIP]"
                                     : info->existingTavroResource ? "[UPDATE]"
                                                                   : "[CREATE]";
        // The warnings below hang from this line, so each stays with its resource.
        const auto line = console.NewLine(Format("{0}\t({1})\t{2}", tag, info->ClassName(), info->tavroResourceName));
        const auto warn = [&](const std::string &what) { console.NewLine(what, line, Norvex::InfoType::Warning); };
        if (!info->IsValid()) {
            warn(info->Problem());
            continue;
        }
        // The separator brings its own quotes: "A" and "B" come out as live in "A", "B".
        if (!info->liveIn.empty())
            warn(Format("live in \"{0}\": players get this once it is approved again", Join("\", \"", info->liveIn)));
        for (const std::string &problem : info->leftOut)
            warn(problem);
        // Actions that the same sync creates don't count as missing.
        for (const std::string &action : GetMissingDependentAssets<TavroAction>(*info, Settings::COL_ACTION_NAMES)) {
            // An action in the list only counts if it is valid, since Sync drops the others and
            // the name would still be missing afterwards.
            if (std::ranges::none_of(infos, [&](const Settings::SyncInfoPtr &each) {
                    return each->tavroResourceName == action && each->IsValid() &&
                           dynamic_cast<const Settings::ActionSyncInfo *>(each.get());
                }))
                warn(Format("no action \"{0}\": it goes without", action));
        }
    }
}

// Leaves out the infos that the preview tagged [SKIP].
void SyncView::Sync(const SyncInfos &infos) {
    Settings::SyncInfoSet chosen;
    for (const Settings::SyncInfoPtr &info : infos) {
        if (info->IsValid())
            chosen.insert(info);
    }
    settings->SyncTavroAssets(std::move(chosen), {this, &SyncView::Preprocess}, LogHook());
}

void SyncView::Describe(TypeDescription<PexlarTavroAssetSyncController> type) {
    type.Base<ToolInspector>()
        .Fields<&SyncView::syncStatusDataTable>()
        .Methods<&SyncView::OnRefresh, &SyncView::OnSync>();
}
DESCRIBED_TYPE(PexlarTavroAssetSyncController, "LevelEditor.PexlarTavroAssetSyncController")

}
