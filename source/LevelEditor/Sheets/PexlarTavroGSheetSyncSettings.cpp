/*
 * Turns the rows of three sheet tabs (actions, modifications and A/B tests) into sync infos and
 * matches them with the resources that exist in Tavro. PreprocessData starts a run: BeginRun
 * resets the shared maps, then the three tabs are prepared side by side, each reading its sheet,
 * looking up the segments and actions it names, and finding the resources it would update. Marks
 * that need the results of all tabs follow at the end. Errors are logged and set hasGivenUp, and
 * the caller's callback still runs. Each kind of info decides in TakeRow what it keeps of a row
 * and in Problem why it can't be sent.
 */
#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Fields/TextChoices.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include <set>

namespace LevelEditor {

using Kelvane::CommonSdk::LogLevel;
using Kelvane::CommonSdk::ObjectEditorProperty;
using PexlarUtils::EnablableGSheetInfo;
using PexlarUtils::GSheetKeyValueInfo;
using SyncSettings = PexlarTavroGSheetSyncSettings;

// --- Rows ---

std::string SyncSettings::CellOf(const Dictionary &row, std::string_view column) {
    // A missing row, a missing column, a null and a value that isn't text all read as empty, so
    // callers needn't tell them apart.
    const Value *const cell = row ? row.Find(column) : nullptr;
    return cell && cell->IsText() ? std::string(cell->AsText()) : "";
}
// Keeps the row's cell instead of an earlier row's. An empty cell is only kept if there is no earlier one.
static void TakeCell(const Dictionary &row, std::string_view column, Dictionary &kept) {
    const Value *const cell = row.Find(column);
    // The last cell with text wins: the cells "", "a", "", "b" leave in turn "", "a", "a", "b".
    // Keeping a first empty cell shows that the column exists, which ModSyncInfo::Problem relies
    // on.
    if (cell && (!kept || !SyncSettings::CellOf(row, column).empty()))
        kept = {{column, *cell}};
}

// The name alone isn't enough, as an action and a modification may share it. GetHashCode must go
// on using the same two parts, or equal infos would get different hashes.
bool SyncSettings::SyncInfo::Equals(const SyncInfo &other) const {
    return tavroResourceName == other.tavroResourceName && ClassName() == other.ClassName();
}
size_t SyncSettings::SyncInfo::GetHashCode() const {
    return CombineHashes(std::hash<std::string>()(tavroResourceName), std::hash<std::string_view>()(ClassName()));
}
// Only containers have a state, so there is none for other resources, nor for an info without an
// existing resource.
std::optional<std::string> SyncSettings::SyncInfo::ResourceState() const {
    const auto *const container = dynamic_cast<const Tavro::ITavroResourceContainer *>(existingTavroResource.get());
    return container ? container->State : std::nullopt;
}

// An empty text means that nothing is wrong. The derived classes add their own checks and return
// the first problem found, so the order of the checks decides what the user reads.
std::string SyncSettings::SyncInfo::Problem() const {
    if (tavroResourceName.empty() || rowData.empty())
        return "no name";
    std::vector<std::string> quoted;
    for (const std::string &name : missingSegments)
        quoted.push_back('"' + name + '"');
    return quoted.empty() ? "" : "no segment " + Join(", ", quoted);
}

std::string SyncSettings::ModSyncInfo::Problem() const {
    // The state comes before the sheet's own problems, since no edit of the row would help while
    // the resource is in such a state.
    const std::string state = ResourceState().value_or("");
    if (std::ranges::find(INVALID_SYNC_STATES, state) != end(INVALID_SYNC_STATES))
        return "it can't be changed in the state " + state;
    if (std::string problem = SyncInfo::Problem(); !problem.empty())
        return problem;
    // cohortData is only unset if no row had the column at all. An empty cohort_names cell was
    // kept by TakeCell and is accepted.
    return priority < 1 ? "no priority from 1 on" : !cohortData ? "no cohort_names" : "";
}
void SyncSettings::ModSyncInfo::TakeRow(const Dictionary &row) {
    TakeCell(row, COL_COHORT_NAMES, cohortData);
    // Text that isn't a number gives 0, as an empty cell does, and Problem refuses that because
    // priorities start at 1.
    priority = TryParse<int64_t>(CellOf(row, COL_PRIORITY)).value_or(0);
}

std::string SyncSettings::ABTestSyncInfo::Problem() const {
    if (std::string problem = ModSyncInfo::Problem(); !problem.empty())
        return problem;
    return salt.empty()              ? "no salt"
           : identifierMod.empty()   ? "no identifier_mod"
           : analyticsTestId.empty() ? "no analytics_test_id"
                                     : "";
}
void SyncSettings::ABTestSyncInfo::TakeRow(const Dictionary &row) {
    // The first row that makes the test complete settles these fields. Later rows of the same test
    // may fill in just a variant and its bucket, and would otherwise wipe the salt and the rest
    // with their empty cells. Such rows still reach rowData, which the caller fills before this.
    if (IsValid())
        return;
    ModSyncInfo::TakeRow(row);
    salt = CellOf(row, COL_SALT);
    identifierMod = CellOf(row, COL_IDENTIFIER_MOD);
    analyticsTestId = CellOf(row, COL_ANALYTICS_TEST_ID);
}

std::string SyncSettings::ActionSyncInfo::Problem() const {
    std::string problem = SyncInfo::Problem();
    // The refusal is returned as it stands, so an empty one means that the action has no problem.
    return !problem.empty() ? problem : templateProcessorType.empty() ? "no sub_type" : refusal;
}
// The sub type and the JSON come from the first row that has them, but the subcohort from the last
// one: rows with "x" and "y" in each column give sub type "x" and subcohort "y".
void SyncSettings::ActionSyncInfo::TakeRow(const Dictionary &row) {
    if (templateProcessorType.empty())
        templateProcessorType = CellOf(row, COL_SUB_TYPE);
    if (jsonData.empty())
        jsonData = CellOf(row, COL_JSON_DATA);
    TakeCell(row, COL_SUBCOHORT_NAME, subcohortData);
}

// --- Tabs ---

static std::vector<std::string> Texts(std::initializer_list<std::string_view> texts) {
    return {texts.begin(), texts.end()};
}

// A tab ties together its title, the setting that holds its sheet, its kind of resource, a maker
// of empty infos and the columns that name other resources. Kind and infos are made by functions,
// so nothing is looked up or created until a run asks. The address of a tab is the key in rowLinks
// and sheetInfos, so refer to these objects and don't copy them.
const SyncSettings::Tab SyncSettings::actionsTab{"Actions",
                                                 &SyncSettings::actionsDataSourceSheetInfo,
                                                 [] { return &ResourceKind::Of<TavroAction>(); },
                                                 [] { return SyncInfoPtr(std::make_shared<ActionSyncInfo>()); },
                                                 {COL_SUBCOHORT_NAME}};
// The cohort column must stay in front: MarkMissingSegments takes the first dependent column as
// the one with the segments.
const SyncSettings::Tab SyncSettings::modsTab{"Mods",
                                              &SyncSettings::modsDataSourceSheetInfo,
                                              [] { return &ResourceKind::Of<TavroModification>(); },
                                              [] { return SyncInfoPtr(std::make_shared<ModSyncInfo>()); },
                                              {COL_COHORT_NAMES, COL_ACTION_NAMES}};
const SyncSettings::Tab SyncSettings::abTestsTab{"AB Tests",
                                                 &SyncSettings::abTestsDataSourceSheetInfo,
                                                 [] { return &ResourceKind::Of<TavroABTest>(); },
                                                 [] { return SyncInfoPtr(std::make_shared<ABTestSyncInfo>()); },
                                                 {COL_COHORT_NAMES, COL_ACTION_NAMES}};

// Empties the map of each type but leaves its entry in place, so all three types are present
// afterwards, also those whose sheet is switched off.
void SyncSettings::ClearDataCache() {
    for (const Tab *const tab : {&actionsTab, &modsTab, &abTestsTab})
        syncInfoTypeMap[tab->makeInfo()->ClassName()].clear();
    tavroResourceDependencyMap.clear();
    rowLinks.clear();
}

// Null if there is no configuration yet or it has no Tavro part; callers must check.
PexlarConfigTavro *SyncSettings::tavroConfig() {
    const PexlarConfig *const config = PexlarConfig::Instance();
    return config ? config->GetConfig<PexlarConfigTavro>() : nullptr;
}

// Keeps a copy of the schema for the run. If it isn't found, the copy of the former run is dropped
// too and false is returned; PreprocessActions uses schemaInfo without a check, so a run must stop
// at that point.
bool SyncSettings::SetupSchema() {
    const PexlarConfigTavro *const config = tavroConfig();
    const PexlarConfigTavro::SchemaInfo *const found = config ? config->FindSchema(schema) : nullptr;
    schemaInfo = found ? std::optional(*found) : std::nullopt;
    if (!found)
        LogMessage("Schema " + schema + " not found in PexlarConfigTavro; Ensure schema is set in PexlarConfigTavro");
    return found;
}

// Fixes the environment for the whole run, so that the manager and the links read by IdInLink
// belong together even if the setting is changed meanwhile.
bool SyncSettings::BeginRun() {
    environment = tavroEnvironment;
    manager = PexlarTavroManager::For(environment);
    hasGivenUp = false;
    ClearDataCache();
    return SetupSchema();
}

// --- Preparation ---

void SyncSettings::PreprocessData(Action completed, LogAction log) {
    SetLogAction(std::move(log));
    // An earlier run that is still waiting for an answer must end first, or it would go on writing
    // into the maps that the new run clears.
    StopAllRoutines();
    StartRoutine(Preprocess(std::move(completed)));
}

// Waits for a part and turns its exception into a log line, so whoever awaits this goes on as if
// the part had ended normally. One failing tab therefore doesn't stop the other two; hasGivenUp is
// what remains of the failure.
Routine SyncSettings::Reported(Routine part) {
    try {
        co_await part;
    } catch (const std::exception &error) {
        LogMessage(error.what());
        hasGivenUp = true;
    }
}

Routine SyncSettings::Preprocess(Action completed) {
    co_await Reported(PreprocessTabs());
    // Called however the tabs ended, also after an error or with no schema, as the caller waits
    // for it to unblock its view.
    completed();
}

Routine SyncSettings::PreprocessTabs() {
    if (!BeginRun())
        co_return;
    // All three are started before the first is awaited, so their lookups overlap instead of
    // following one another.
    const Routine actions = StartRoutine(Reported(PreprocessActions()));
    const Routine mods = StartRoutine(Reported(PreprocessMods()));
    const Routine tests = StartRoutine(Reported(PreprocessABTests()));
    co_await actions;
    co_await mods;
    co_await tests;
    MarkRefusedActions();
    MarkLeftOutGroups();
    // Must wait for all tabs, as it goes through the existing resources that each of them has
    // found.
    co_await MarkWhatIsLive();
}

// Unlike the other two tabs, the layout comes from the schema: it sets the key column, the range
// and the first data row, and a helper may arrange the value columns. Without a helper they are
// the name, the sub type and the usual ones.
Routine SyncSettings::PreprocessActions() {
    const std::vector<std::string> usual =
        Texts({COL_SYNC_TAVRO, COL_URL_STG, COL_URL_PROD, COL_JSON_DATA, COL_SUBCOHORT_NAME});
    std::vector<std::string> columns = Texts({COL_ACTION_NAME, COL_SUB_TYPE});
    if (PexlarUtils::IGSheetColumnHeaderProvider *const helper = actionColumnHelper())
        helper->SetupColumnHeaderNames(usual, columns);
    else
        columns.insert(columns.end(), usual.begin(), usual.end());
    // Works on a clone because InjectGSheetInfo replaces the sheet and adds columns, which mustn't
    // end up in the schema's own layout.
    GSheetKeyValueInfo info = schemaInfo->gSheetInfo.Clone();
    InjectGSheetInfo(actionsDataSourceSheetInfo, info, columns);
    return PreprocessTab(&actionsTab, std::move(info), schemaInfo->actionStartRowNum);
}

// Builds the layout of a tab whose columns are fixed in code. The first column listed is the key,
// so the list mustn't be empty. Names aren't cleaned up, so a header with a stray space doesn't
// match.
static GSheetKeyValueInfo LaidOut(const EnablableGSheetInfo &sheet, std::string_view lastColumn,
                                  std::initializer_list<std::string_view> columns,
                                  std::initializer_list<std::string_view> required) {
    GSheetKeyValueInfo info;
    info.requiredColNames = Texts(required);
    info.keyColName = *columns.begin();
    info.rawColumnStart = "A";
    info.rawColumnEnd = lastColumn;
    info.cleanupColumnName = false;
    InjectGSheetInfo(sheet, info, Texts(columns));
    return info;
}

// Nine names and nine columns, A to I. A new column needs its name in the list and a later last
// letter, as headers beyond that letter aren't looked at. Data starts in row 2, under the header.
Routine SyncSettings::PreprocessMods() {
    return PreprocessTab(&modsTab,
                         LaidOut(modsDataSourceSheetInfo, "I",
                                 {COL_MOD_NAME, COL_SYNC_TAVRO, COL_URL_STG, COL_URL_PROD, COL_STATE_STG,
                                  COL_STATE_PROD, COL_PRIORITY, COL_COHORT_NAMES, COL_ACTION_NAMES},
                                 {COL_COHORT_NAMES, COL_ACTION_NAMES}),
                         2);
}

// Fifteen names for the columns A to O. A test may take several rows with the same name, one for
// each variant.
Routine SyncSettings::PreprocessABTests() {
    return PreprocessTab(
        &abTestsTab,
        LaidOut(abTestsDataSourceSheetInfo, "O",
                {COL_ABTEST_NAME, COL_SYNC_TAVRO, COL_URL_STG, COL_URL_PROD, COL_STATE_STG, COL_STATE_PROD,
                 COL_PRIORITY, COL_COHORT_NAMES, COL_ACTION_NAMES, COL_SALT, COL_IDENTIFIER_MOD, COL_ANALYTICS_TEST_ID,
                 COL_VARIANT_NAME, COL_BUCKET_RANGE, COL_BUCKET_DESCRIPTION},
                {COL_COHORT_NAMES, COL_ACTION_NAMES, COL_VARIANT_NAME, COL_BUCKET_RANGE}),
        2);
}

// Each step needs the one before: the rows give the names to look up, the lookup shows which
// segments are missing, and the last step matches what is left. If the lookup fails, GiveUp
// empties the tab's infos and the later steps find nothing to do. The layout is taken by value
// because the routine outlives the call that made it.
Routine SyncSettings::PreprocessTab(const Tab *tab, GSheetKeyValueInfo info, int32_t firstDataRow) {
    const EnablableGSheetInfo &sheet = this->*tab->sheet;
    if (!sheet.Enabled() || !sheet.IsValid()) {
        LogMessage(std::string(tab->title) + " gSheet info is inactive or invalid", {.logLevel = LogLevel::Debug});
        co_return;
    }
    ProcessSyncInfoGoogleSheet(*tab, info, firstDataRow);
    sheetInfos[tab] = std::move(info);
    co_await CollectDesiredCohortsAndActions(tab);
    MarkMissingSegments(*tab);
    co_await MarkExistingTavroResources(tab);
}

// Gathers the rows by key, so that several rows with one name become a single info. A sheet that
// can't be read sets hasGivenUp; its tab then has no infos.
void SyncSettings::ProcessSyncInfoGoogleSheet(const Tab &tab, const GSheetKeyValueInfo &info, int32_t firstDataRow) {
    const std::string_view className = tab.makeInfo()->ClassName();
    if (!info.IsValid()) {
        LogMessage("Invalid gSheet info for " + std::string(className) + "; will not process gSheet");
        return;
    }
    SyncInfoMap &infos = syncInfoTypeMap[className];
    const std::map<int32_t, std::vector<std::string>> unread = PexlarUtils::ColumnsNobodyReads(info);
    const auto takeRow = [&](const std::string &key, const Dictionary &row, int32_t index) {
        // Comes before the check of the sync column on purpose: RowOf must also know the rows that
        // aren't synced, or a copied row could claim the resource that belongs to one of them.
        rowLinks[&tab].emplace_back(key, IdInLink(CellOf(row, COL_URL_STG), CellOf(row, COL_URL_PROD)));
        if (CellOf(row, COL_SYNC_TAVRO) != PexlarUtils::SHEET_VALUE_TRUE)
            return;
        // The first row marked for sync creates the info and gives it its row number; further rows
        // with the key add to it.
        SyncInfoPtr &sync = infos[key];
        if (!sync) {
            sync = tab.makeInfo();
            sync->tavroResourceName = key;
            sync->gSheetRowIdx = index;
        }
        sync->rowData.push_back(row);
        // Several rows may share an ignored column, so each problem is noted once. These notes are
        // warnings in the preview and don't make the info invalid.
        for (const std::string &column : unread.contains(index) ? unread.at(index) : std::vector<std::string>()) {
            const std::string problem = "nobody reads the column \"" + column + "\"";
            if (std::ranges::find(sync->leftOut, problem) == sync->leftOut.end())
                sync->leftOut.push_back(problem);
        }
        // The first link found is kept for each environment, so later rows may leave theirs empty.
        if (sync->sourceUrlStaging.empty())
            sync->sourceUrlStaging = CellOf(row, COL_URL_STG);
        if (sync->sourceUrlProd.empty())
            sync->sourceUrlProd = CellOf(row, COL_URL_PROD);
        sync->TakeRow(row);
    };
    // The two false arguments keep the case of the column names and leave absent columns out of
    // the row, where CellOf reads them as empty.
    if (const auto [problem, count] = ProcessGSheetKeyValueData(info, takeRow, {}, false, false, firstDataRow);
        problem) {
        LogMessage(std::string(tab.title) + " aren't sent: " + *problem);
        hasGivenUp = true;
    }
}

// --- Dependent resources ---

std::vector<std::string> SyncSettings::GetDependentResourceNamesForDataRow(const Dictionary &row,
                                                                           std::string_view column) {
    // Keeps the order of the cell and drops repeats: " a, b ,a" gives "a" and "b".
    std::vector<std::string> names;
    const std::string cell = Trim(CellOf(row, column));
    for (const std::string &name : cell.empty() ? std::vector<std::string>() : Split(cell, ',')) {
        if (std::string trimmed = Trim(name); std::ranges::find(names, trimmed) == names.end())
            names.push_back(std::move(trimmed));
    }
    return names;
}

// The set removes names that several rows or columns share, so that each is looked up once, and
// returns them sorted.
std::vector<std::string> SyncSettings::GetAllDependentResourceNames(const SyncInfoMap &infos,
                                                                    const std::vector<std::string_view> &columns) {
    std::set<std::string> names;
    for (const auto &[name, info] : infos) {
        for (const Dictionary &row : info->rowData) {
            for (const std::string_view column : columns) {
                for (std::string &dependent : GetDependentResourceNamesForDataRow(row, column))
                    names.insert(std::move(dependent));
            }
        }
    }
    return {names.begin(), names.end()};
}

// Splits the names of a cell into ids of known resources and names without one: for "a, b" with
// only "a" known, ids holds the id of "a" and missing holds "b". It reads what
// CollectDesiredCohortsAndActions has stored, so before that every name counts as missing. The
// container only serves the log message; without one nothing is logged.
SyncSettings::DependentResources SyncSettings::GetValidDependentResourceIds(const ResourceKind &kind,
                                                                            const Dictionary &row,
                                                                            std::string_view column,
                                                                            const TavroResource *container) const {
    DependentResources result;
    const ResourceMap *const known = tavroResourceDependencyMap.Find(kind.name);
    for (std::string &name : GetDependentResourceNamesForDataRow(row, column)) {
        if (const TavroResourcePtr found = known ? known->Find(name) : nullptr)
            result.ids.push_back(found->Id.value_or(""));
        else
            result.missing.push_back(std::move(name));
    }
    if (container && !result.missing.empty())
        LogUnderLine("Desired " + std::string(kind.name) + " not found for " +
                     std::string(ResourceKind::Of(container)->name) + " " + container->Name.value_or("") + ": " +
                     Join(", ", result.missing));
    return result;
}
void SyncSettings::LogUnderLine(std::string_view message) const {
    LogMessage(message, {.logLevel = LogLevel::Warn, .parentingBehavior = Norvex::LogParenting::AttachToParent});
}

// Notes unknown segments on the info, which makes Problem refuse it. Unknown actions aren't noted
// here; the preview just warns about them. The segments are subcohorts on the actions tab and
// cohorts on the other two.
void SyncSettings::MarkMissingSegments(const Tab &tab) {
    const std::string_view column = tab.dependentColumns.front();
    for (const auto &[name, info] : syncInfoTypeMap[tab.makeInfo()->ClassName()]) {
        for (const Dictionary &row : info->rowData) {
            const std::vector<std::string> missing =
                column == COL_SUBCOHORT_NAME ? GetValidDependentResourceIds<TavroSubcohort>(row, column).missing
                                             : GetValidDependentResourceIds<TavroCohort>(row, column).missing;
            for (const std::string &segment : missing) {
                if (std::ranges::find(info->missingSegments, segment) == info->missingSegments.end())
                    info->missingSegments.push_back(segment);
            }
        }
    }
}

// Drops the whole tab, because an info whose resource couldn't be looked up has no existing one
// and would pass for new: the preview would tag it [CREATE] although the resource may be there.
void SyncSettings::GiveUp(const Tab &tab, const PexlarError &result) {
    LogMessage(std::string(tab.title) + ": the present resources can't be listed, so nothing is written. " +
               result.ErrorMessage());
    syncInfoTypeMap[tab.makeInfo()->ClassName()].clear();
    hasGivenUp = true;
}

Routine SyncSettings::CollectDesiredCohortsAndActions(const Tab *tab) {
    const std::vector<std::string> names =
        GetAllDependentResourceNames(syncInfoTypeMap[tab->makeInfo()->ClassName()], tab->dependentColumns);
    if (names.empty())
        co_return;
    using Flags = TavroResourceTypeFlags;
    // Segments and actions are looked up together, as the list of names no longer tells which
    // column each came from. The answer is grouped by kind.
    const SearchOptions byName{.chunkSize = 75};
    const ResultFuture lookup =
        manager->FindAllResources(names, Flags::Actions | Flags::Cohorts | Flags::Subcohorts, byName);
    co_await lookup;
    const PexlarError result = lookup->Value();
    // Points into result, which must therefore live until the loop below is done.
    const auto *const found = result.data.Unbox<ResourcesByKind>();
    if (!found || !result.NoError()) {
        GiveUp(*tab, result);
        co_return;
    }
    // Adds to what the map holds, as the other tabs put their resources there at the same time.
    for (const auto &[kind, resources] : *found)
        tavroResourceDependencyMap[kind].Set(resources);
}

// --- Existing resources ---

std::string SyncSettings::IdInLink(const std::string &stagingUrl, const std::string &productionUrl) const {
    // Takes the first id in the link for the run's environment; no link or no id gives an empty
    // text.
    const std::vector<std::string> ids =
        PexlarUtils::ExtractTavroResourceIds(environment == EnvironmentType::Production ? productionUrl : stagingUrl);
    return ids.empty() ? "" : ids.front();
}

// Finds the row that a resource belongs to: the one with its name or, failing that, the first one
// that links to its id. Only call it for a tab with rows, as at() throws if none were recorded.
std::string SyncSettings::RowOf(const Tab &tab, const TavroResource &resource) const {
    const auto &rows = rowLinks.at(&tab);
    const auto named = std::ranges::find(rows, resource.Name.value_or(""), [](const auto &row) { return row.first; });
    const auto linked = std::ranges::find(rows, resource.Id.value_or(""), [](const auto &row) { return row.second; });
    return named != rows.end() ? named->first : linked != rows.end() ? linked->first : "";
}

Routine SyncSettings::MarkExistingTavroResources(const Tab *tab) {
    // A copy of the map, so that the loops after each wait don't depend on what becomes of the
    // original. The infos themselves are shared, so the marks set here reach it.
    const SyncInfoMap infos = syncInfoTypeMap[tab->makeInfo()->ClassName()];
    if (infos.empty())
        co_return;
    std::vector<std::string> names, ids;
    for (const auto &[name, info] : infos)
        names.push_back(name);
    const ResultFuture byName = manager->FindResources(*tab->resources(), names);
    co_await byName;
    const PexlarError named = byName->Value();
    const auto *const withName = named.data.Unbox<ResourceMap>();
    if (!withName || !named.NoError()) {
        GiveUp(*tab, named);
        co_return;
    }
    for (const auto &[name, info] : infos) {
        const std::string id = RecordedId(*info);
        info->existingTavroResource = withName->Find(name);
        // If the name already led to the resource in the link, there is nothing more to ask. Only
        // the other ids go into the second lookup, each once.
        const bool isKnown = info->existingTavroResource && info->existingTavroResource->Id == id;
        if (!id.empty() && !isKnown && std::ranges::find(ids, id) == ids.end())
            ids.push_back(id);
    }
    if (ids.empty())
        co_return;

    // The id in a row's link wins over the row's name, so that the sheet can rename resources. In a copied row it is
    // ignored, as the link is still that of the original.
    const LookupOptions byId{.limit = int32_t(ids.size()), .useIdAsKey = true};
    const ResultFuture linked =
        manager->GetResources(*tab->resources(), Tavro::ParamsGet::ToSqlQueryFindByColumn(ids, "id"), byId);
    co_await linked;
    const PexlarError result = linked->Value();
    const auto *const withId = result.data.Unbox<ResourceMap>();
    if (!withId || !result.NoError()) {
        GiveUp(*tab, result);
        co_return;
    }
    for (const auto &[name, info] : infos) {
        const TavroResourcePtr found = withId->Find(RecordedId(*info));
        // Say resource 7 is called "old". If the sheet has the rows "old" and "copy", both linking
        // to 7, RowOf returns "old" and "copy" doesn't get it. If the row was renamed to "new" and
        // no "old" is left, RowOf returns "new", which then updates resource 7 under its new name.
        // Otherwise the result of the search by name stands.
        if (found && RowOf(*tab, *found) == name)
            info->existingTavroResource = found;
    }
}

Routine SyncSettings::MarkWhatIsLive() {
    constexpr std::string_view isLive = "state = 'Released' OR state = 'PendingHotfix' OR state = 'PendingRemove'";
    const LookupOptions all{.isComplete = true, .useIdAsKey = true};
    const ResultFuture lookup = manager->GetAllResources(std::string(isLive), TavroResourceTypeFlags::Containers, all);
    co_await lookup;
    const PexlarError result = lookup->Value();
    const auto *const containers = result.data.Unbox<ResourceMap>();
    if (!containers || !result.NoError()) {
        // Logged without giving up the run: the infos stay, but with no word on where they are
        // live.
        LogMessage("The live resources can't be listed. " + result.ErrorMessage());
        co_return;
    }
    std::map<std::string, std::vector<std::string>> namesById;
    for (const auto &[id, container] : *containers) {
        // Holds the container's own id and those of its actions. Being a set, it lists an action
        // that is in two groups once, so the container's name isn't repeated: id 1 with the groups
        // {2, 3} and {3} gives 1, 2 and 3.
        std::set<std::string> parts{id};
        for (const auto &[group, actions] :
             dynamic_cast<const Tavro::ITavroResourceContainer &>(*container).GetActionGroups()) {
            if (actions)
                parts.insert(actions->begin(), actions->end());
        }
        for (const std::string &part : parts)
            namesById[part].push_back(container->Name.value_or(""));
    }
    for (const auto &[className, infos] : syncInfoTypeMap) {
        for (const auto &[name, info] : infos) {
            // A live modification thus names itself, and an action names the live containers that
            // use it. New resources can't be live and are left alone.
            if (info->existingTavroResource)
                info->liveIn = namesById[info->existingTavroResource->Id.value_or("")];
        }
    }
}

// --- The settings ---

static std::vector<std::string> SchemaNames() {
    std::vector<std::string> names;
    // With no configuration the list stays empty and the schema field has nothing to offer.
    const PexlarConfig *const config = PexlarConfig::Instance();
    if (const auto *const tavro = config ? config->GetConfig<PexlarConfigTavro>() : nullptr) {
        for (const PexlarConfigTavro::SchemaInfo &info : tavro->tavroActionProcessingSchemas)
            names.push_back(info.schema);
    }
    return names;
}

// Adds the switch of each tab to the base's hash, so that turning a tab on or off changes the
// result.
size_t SyncSettings::GetHashCode() const {
    size_t hash = PexlarCommonSettings::GetHashCode();
    for (const Tab *const tab : {&actionsTab, &modsTab, &abTestsTab})
        hash = CombineHashes(hash, (this->*tab->sheet).enabled);
    return hash;
}

// The schema field gets the function that lists the names, not a fixed list, so the choices can
// follow the configuration.
void SyncSettings::Describe(TypeDescription<PexlarTavroGSheetSyncSettings> type) {
    type.Base<PexlarCommonSettings>()
        .Field<&SyncSettings::batchSizePerPartition>(
            "batchSizePerPartition",
            ObjectEditorProperty{.Label = "Batch size",
                                 .Tooltip = "Max Number of resources to process in each partitioned batch",
                                 .MinValue = 2,
                                 .MaxValue = 100})
        .Field<&SyncSettings::schema>(
            "schema",
            ObjectEditorProperty{.Tooltip = "Schema's determine how gSheet data is processed; Setup in pexlar/Tavro"},
            TextChoices{&SchemaNames})
        .Field<&SyncSettings::actionsDataSourceSheetInfo>(
            "actionsDataSourceSheetInfo",
            ObjectEditorProperty{.Label = "Actions", .Tooltip = "Setup Google Sheet info for actions"})
        .Field<&SyncSettings::modsDataSourceSheetInfo>(
            "modsDataSourceSheetInfo",
            ObjectEditorProperty{.Label = "Modifications", .Tooltip = "Setup Google Sheet info for mods"})
        .Field<&SyncSettings::abTestsDataSourceSheetInfo>(
            "abTestsDataSourceSheetInfo",
            ObjectEditorProperty{.Label = "A/B tests", .Tooltip = "Setup Google Sheet info for AB Tests"});
}
DESCRIBED_TYPE(PexlarTavroGSheetSyncSettings, "LevelEditor.PexlarTavroGSheetSyncSettings")

}
