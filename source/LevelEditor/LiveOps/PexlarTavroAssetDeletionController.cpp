/*
 * Builds a search from URLs and typed conditions, shows the matches in a table, and deletes those
 * that the user picks. OnRefreshTavroResources sends the settings' query and locks the controls;
 * ShowFound keeps the answer in tavroResourcesDB, fills the table from it and unlocks them. OnSync
 * reads the resources back from the table's rows, asks the user, and hands them to DoDeletions,
 * which searches anew after the last answer. The descriptions at the end make the settings known
 * to the editor.
 */
#include "LevelEditor/LiveOps/PexlarTavroAssetDeletionController.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

namespace LevelEditor {

using Controller = PexlarTavroAssetDeletionController;
using DeletionSettings = PexlarTavroResourceDeletionSettings;

// --- Search query ---

std::vector<std::string> DeletionSettings::ListedIds() const {
    // Empty unless the mode includes URLs, so that URLs still in the settings don't take part in a
    // search by conditions alone.
    return Uses(SearchMode::URL) ? PexlarUtils::ExtractTavroResourceIds(currentUrls()) : std::vector<std::string>();
}

// With ids from URLs and the conditions A (AND) and B, the result is "((ids) or (A) and (B))". SQL
// binds "and" tighter than "or", so this finds the listed ids as well as whatever meets both A and
// B.
std::string DeletionSettings::Query() const {
    std::string query;
    if (const std::vector<std::string> ids = ListedIds(); !ids.empty())
        query = "(" + Tavro::ParamsGet::ToSqlQueryFindByColumn(ids, "id") + ")";
    // The first condition is joined to the ids by "or", so that a resource listed by its URL is
    // found even if it doesn't meet the condition.
    std::string joiner = "or";
    for (const QueryInfo &condition : Uses(SearchMode::Query) ? searchQueries : std::vector<QueryInfo>()) {
        // A skipped condition doesn't touch the joiner, so its operator is dropped with it: A
        // (AND), a disabled B (OR) and C give "(A) and (C)".
        if (!condition.enabled || condition.itemId.empty())
            continue;
        if (!query.empty())
            query += " " + joiner + " ";
        // The parentheses keep an "or" inside a condition from mixing with the joiners around it.
        query += "(" + condition.itemId + ")";
        joiner = condition.nextOperator == QueryInfo::LogicalOperator::AND ? "and" : "or";
    }
    // An empty text, without parentheses, tells OnRefreshTavroResources that there is nothing to
    // search for.
    return query.empty() ? "" : "(" + query + ")";
}

// --- Resource list ---

void Controller::PrepareView() {
    // The labels, the widths and the fields that UpdateResourceListView adds to a row are matched
    // by position. A new column needs an entry at the same place in all three.
    static const std::vector<std::string> labels{"id",         "Resource Type", "name",        "state", "created_at",
                                                 "updated_at", "updated_by",    "description", "URL"};
    static const std::vector<int32_t> widths{80, 140, 300, 100, 100, 100, 100, 300, 300};
    syncStatusDataTable->SetHeaderLabels(labels, &widths);
    syncStatusDataTable->rowDoubleClickAction = {this, &Controller::OnDataTableOpenURL};
}

void Controller::OnRefreshTavroResources() {
    const auto *const settings = SettingsAs<DeletionSettings>();
    // The controls are locked while a search runs, so a second one can't start and mix its answer
    // with the first.
    if (!settings || !IsInteractable())
        return;
    const std::string query = settings->Query();
    PexlarTavroManager &manager = SelectEnvironment();
    // Cleared before the request, so that a failed search leaves an empty table instead of the
    // former matches.
    tavroResourcesDB = {};
    if (query.empty()) {
        UpdateResourceListView();
        LogMessage("No valid resource IDs parsed from URLs and no other search queries enabled. Please provide valid "
                   "URLs or enable search queries.",
                   {.logLevel = LogLevel::Warn});
        return;
    }
    SetElementsInteractable(false);
    LogMessage(Format("Querying [{0}]: {1}", NameOf(settings->resourceTypes), query), {.logLevel = LogLevel::Trace});
    // Ids must be the keys, as ShowFound looks up the listed ids in the map, and resources with
    // the same name would otherwise hide one another. The ids are captured now, because the
    // settings may have changed by the time the answer comes.
    manager.GetAllResources(query, settings->resourceTypes, {.limit = settings->searchLimit, .useIdAsKey = true})
        ->Then(IfOpen([this, ids = settings->ListedIds()](const PexlarError &result) { ShowFound(result, ids); }));
}

void Controller::ShowFound(const PexlarError &result, const std::vector<std::string> &listedIds) {
    // After a failure the data is a text instead of a map, so the pointer is null.
    const auto *const found = result.data.Unbox<ResourceMap>();
    if (!found || !result.NoError()) {
        LogMessage("The resources can't be listed: " + result.ErrorMessage(true));
    } else {
        tavroResourcesDB = *found;
        LogMessage(Format("Found {0} resources matching the search criteria.", found->size()),
                   {.logLevel = LogLevel::Info, .success = !found->empty()});
        // Only ids from URLs are checked one by one, since conditions don't say which resources
        // they expect.
        for (const std::string &id : listedIds) {
            if (!found->Find(id))
                LogMessage("No resource found for ID: " + id + "; Ensure Resource Types is set correctly",
                           {.logLevel = LogLevel::Warn});
        }
    }
    // Runs after a failure, too: the table must lose its old rows, and the controls must be
    // unlocked for another try.
    UpdateResourceListView();
    SetElementsInteractable(true);
}

// Tells two cases apart: a resource of a kind that has no state gives "N/A", while one whose state
// isn't set gives an empty text.
std::string Controller::GetResourceState(const TavroResource &resource) {
    const auto *const container = dynamic_cast<const Tavro::ITavroResourceContainer *>(&resource);
    return container ? container->State.value_or("") : std::string(NON_APPLICABLE);
}

void Controller::UpdateResourceListView() {
    std::vector<Norvex::PexlarDataTableRow> rows;
    for (const auto &[id, resource] : tavroResourcesDB) {
        const auto row = std::make_shared<Norvex::PexlarDataTableItem>();
        // The row carries the resource itself, so that OnSync needs no lookup by the displayed
        // texts.
        row->dataTag = resource;
        for (const std::string &text :
             {id, ResourceKind::ClassOf(*resource), resource->Name.value_or(""), GetResourceState(*resource),
              PexlarUtils::FormatEpochMilliseconds(resource->CreatedAt),
              PexlarUtils::FormatEpochMilliseconds(resource->UpdatedAt), resource->UpdatedBy.value_or(""),
              resource->Description.value_or(""), Manager().GetResourceURL(resource.get())})
            row->fields.push_back(std::make_shared<Norvex::GenericDataField<std::string>>(text));
        rows.push_back(row);
    }
    syncStatusDataTable->DataSource()->Replace(std::move(rows));
}

// --- Deleting ---

void Controller::OnSync() {
    if (!IsInteractable())
        return;
    std::vector<Norvex::PexlarDataTableRow> rows = syncStatusDataTable->SelectedItems();
    // Without a selection, everything in the table is meant, not nothing. The confirmation
    // therefore lists what will go.
    if (rows.empty())
        rows = syncStatusDataTable->DataSource()->Items();
    Resources resources;
    // The cast throws unless the tag holds exactly a TavroResourcePtr, so the type stored by
    // UpdateResourceListView must stay the same.
    for (const Norvex::PexlarDataTableRow &row : rows)
        resources.push_back(std::any_cast<TavroResourcePtr>(row->dataTag));
    // DoDeletions relies on this check: it finishes in the callback of its last request, and
    // without requests there would be none.
    if (resources.empty()) {
        LogMessage("There is nothing to delete.", {.logLevel = LogLevel::Info});
        return;
    }
    // The list is captured by value, so what gets deleted is what the preview shows, even if the
    // selection changes before the user confirms.
    LogPreviewResults(Confirm("Deleting resources", "They can't be brought back. Delete them?",
                              {this, [this, resources] { DoDeletions(resources); }}),
                      resources);
}

void Controller::LogPreviewResults(Norvex::PexlarConsoleLogger &console, const Resources &resources) {
    console.NewLine(Format("Previewing {0} resources to delete..", resources.size()));
    using States = PexlarTavroManager::TavroResourceStates;
    for (const TavroResourcePtr &resource : resources) {
        const auto line =
            console.NewLine("Deleting\t(" + ResourceKind::ClassOf(*resource) + ")\t" + resource->Name.value_or(""));
        const std::string state = GetResourceState(*resource);
        // In these states the resource is taken to be in use on devices. "N/A" and an empty state
        // match none of them and give no warning.
        if (state == States::RELEASED || state == States::PENDING_HOTFIX || state == States::PENDING_REMOVE)
            console.NewLine("live: whoever has it loses it at once, without an approval", line,
                            Norvex::InfoType::Warning);
    }
}

void Controller::DoDeletions(const Resources &resources) {
    // Shared by the callbacks, which run after this method has returned. The requests are all sent
    // without waiting for one another, so any of them may be the last to be answered.
    const auto outstanding = std::make_shared<size_t>(resources.size());
    for (const TavroResourcePtr &resource : resources) {
        Manager().DeleteResource(resource)->Then(IfOpen([this, resource, outstanding](const PexlarError &result) {
            if (result.NoError())
                LogMessage("Successfully deleted " + resource->Name.value_or("") + " (" + resource->Id.value_or("") +
                               ")",
                           Success());
            else
                LogMessage(result.ErrorMessage(true));
            // Failures count as well, or a single one would keep the list from being refreshed.
            // With three resources the counter goes 2, 1, 0, and only the third answer gets past
            // this line.
            if (--*outstanding > 0)
                return;
            // Must come before the refresh, which does nothing while the controls are locked.
            SetElementsInteractable(true);
            OnRefreshTavroResources();
        }));
    }
}

void Controller::Describe(TypeDescription<PexlarTavroAssetDeletionController> type) {
    type.Base<ToolInspector>().Fields<&Controller::syncStatusDataTable>().Methods<&Controller::OnSync>();
}
DESCRIBED_TYPE(Controller, "LevelEditor.PexlarTavroAssetDeletionController")

using Kelvane::CommonSdk::ObjectEditorProperty;

// The operator is stored with the condition before it. Query puts it in only when another usable
// condition follows.
void DeletionSettings::QueryInfo::Describe(TypeDescription<QueryInfo> type) {
    type.Base<EnablableItemInfo>().Field<&QueryInfo::nextOperator>(
        "nextOperator",
        ObjectEditorProperty{.Tooltip = "operator to use with the next query in the list; ignored for the last query"});
}
DESCRIBED_TYPE(DeletionSettings::QueryInfo, "LevelEditor.PexlarTavroResourceDeletionSettings.QueryInfo")

using LogicalOperator = DeletionSettings::QueryInfo::LogicalOperator;
DESCRIBED_ENUM(LogicalOperator, "LevelEditor.PexlarTavroResourceDeletionSettings.QueryInfo.LogicalOperator",
               {"AND", LogicalOperator::AND}, {"OR", LogicalOperator::OR})

using SearchMode = DeletionSettings::SearchMode;
DESCRIBED_ENUM(SearchMode, "LevelEditor.PexlarTavroResourceDeletionSettings.SearchMode", {"URL", SearchMode::URL},
               {"Query", SearchMode::Query}, {"URLAndQuery", SearchMode(3)})

void DeletionSettings::Describe(TypeDescription<PexlarTavroResourceDeletionSettings> type) {
    type.Base<PexlarCommonURLSettings>()
        .Fields<&DeletionSettings::searchMode>()
        .Field<&DeletionSettings::resourceTypes>(
            "resourceTypes", ObjectEditorProperty{.Tooltip = "query valid for only the specified resource types"})
        .Field<&DeletionSettings::searchLimit>(
            "searchLimit",
            ObjectEditorProperty{.Tooltip = "Limit count per resource type; set to -1 for no limit (use with caution)"})
        .Field<&DeletionSettings::searchQueries>(
            "searchQueries",
            ObjectEditorProperty{.Tooltip = "Conditions such as: state IN ('Setup','QA') · name ILIKE 'test%' · "
                                            "created_at < 1767225600000 · updated_at > 1767225600000"});
}
DESCRIBED_TYPE(DeletionSettings, "LevelEditor.PexlarTavroResourceDeletionSettings")

}
