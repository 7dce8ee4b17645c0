#pragma once

#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/LiveOps/PexlarConfigTavro.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

#include <unordered_set>

namespace LevelEditor {

// Updates the live configuration from a spreadsheet with a tab each for actions, modifications and A/B tests.
//
// 1. The rows that are marked for the sync are gathered by name.
// 2. The cohorts, subcohorts and actions that they name are looked up.
// 3. Existing resources are looked up, by name or by the link in the sheet.
// 4. New and changed resources are built, actions from templates that functions of the game fill.
// 5. They are sent in batches, and the sheet gets their links and states.
//
// The preview sends nothing. Nothing of a tab is sent if a lookup fails or a column is missing. A resource isn't sent
// if its rows name a cohort or subcohort that doesn't exist: what is meant for a few must not reach everybody.
class PexlarTavroGSheetSyncSettings : public PexlarCommonSettings, private RoutineOwner {
public:
    static constexpr std::string_view COL_SYNC_TAVRO = "Sync Tavro";
    static constexpr std::string_view COL_URL_STG = "Url (STG)";
    static constexpr std::string_view COL_URL_PROD = "Url (PRD)";
    static constexpr std::string_view COL_STATE_STG = "state (STG)";
    static constexpr std::string_view COL_STATE_PROD = "state (PRD)";
    static constexpr std::string_view COL_ACTION_NAME = "action_name";
    static constexpr std::string_view COL_JSON_DATA = "Json Data";
    static constexpr std::string_view COL_SUB_TYPE = "sub_type";
    static constexpr std::string_view COL_SUBCOHORT_NAME = "sub_cohort_name";
    static constexpr std::string_view COL_MOD_NAME = "mod_name";
    static constexpr std::string_view COL_PRIORITY = "priority";
    // Both of these columns hold names with commas between them.
    static constexpr std::string_view COL_COHORT_NAMES = "cohort_names";
    static constexpr std::string_view COL_ACTION_NAMES = "action_names";
    static constexpr std::string_view COL_ABTEST_NAME = "ab_test_name";
    static constexpr std::string_view COL_SALT = "salt";
    static constexpr std::string_view COL_IDENTIFIER_MOD = "identifier_mod";
    static constexpr std::string_view COL_ANALYTICS_TEST_ID = "analytics_test_id";
    static constexpr std::string_view COL_VARIANT_NAME = "variant_name";
    // Holds ranges such as "[0,49],[80,99]".
    static constexpr std::string_view COL_BUCKET_RANGE = "bucket_range";
    static constexpr std::string_view COL_BUCKET_DESCRIPTION = "description";

    // The states in which a modification or test can't be changed any more.
    static constexpr std::string_view INVALID_SYNC_STATES[]{"Released", "Removed", "PendingRemove", "PendingRerelease"};

    // All rows with one name. Two objects with the same name and class are equal, so a selection survives when the
    // sheet is read again.
    struct SyncInfo {
        std::string tavroResourceName;
        // The cells of each row, by the names of their columns.
        std::vector<Dictionary> rowData;
        // Null if the resource is new.
        TavroResourcePtr existingTavroResource;
        // The sheet's links to the pages of this Tavro resource.
        std::string sourceUrlStaging;
        std::string sourceUrlProd;
        // The number of the resource's first row, counted from 1.
        int32_t gSheetRowIdx = -1;
        // Whether the resource's link and state are written into the sheet.
        bool doGSheetUpdate = false;
        // Segments that the rows name and the service doesn't know. Sent without them, the resource would reach
        // everybody.
        std::vector<std::string> missingSegments;
        // The names of live modifications and tests that the resource belongs to.
        std::vector<std::string> liveIn;
        // Problems in the rows. Only what they concern is left out; the rest of the resource is sent.
        std::vector<std::string> leftOut;

        virtual ~SyncInfo() = default;
        virtual std::string_view ClassName() const { return "SyncInfo"; }
        virtual bool Equals(const SyncInfo &other) const;
        virtual size_t GetHashCode() const;
        virtual std::string ToString() const { return std::string(ClassName()); }
        // Why the resource can't be sent; empty if it can.
        virtual std::string Problem() const;
        bool IsValid() const { return Problem().empty(); }
        virtual void TakeRow(const Dictionary &row) {}

        // The state of the existing resource; null for actions and for new resources.
        std::optional<std::string> ResourceState() const;
    };
    struct ModSyncInfo : SyncInfo {
        int64_t priority = 0;
        // Contains only the cell with the names of the cohorts.
        Dictionary cohortData = nullptr;
        std::string state;

        std::string_view ClassName() const override { return "ModSyncInfo"; }
        std::string ToString() const override { return "Mod: " + tavroResourceName; }
        std::string Problem() const override;
        void TakeRow(const Dictionary &row) override;
    };
    struct ABTestSyncInfo final : ModSyncInfo {
        std::string salt;
        std::string identifierMod;
        std::string analyticsTestId;

        std::string_view ClassName() const override { return "ABTestSyncInfo"; }
        std::string ToString() const override { return "ABTest: " + tavroResourceName + " (" + analyticsTestId + ")"; }
        std::string Problem() const override;
        // Reads the data of the test from its first complete row. Further rows only describe variants.
        void TakeRow(const Dictionary &row) override;
    };
    struct ActionSyncInfo final : SyncInfo {
        // The cell "sub_type" of the action's rows. It chooses the processor that fills the action's template.
        std::string templateProcessorType;
        std::string jsonData;
        // A row with just one cell: the name of the action's subcohort.
        Dictionary subcohortData = nullptr;
        // Why no action can be made from the sheet's rows, such as an unknown sub_type.
        std::string refusal;

        std::string_view ClassName() const override { return "ActionSyncInfo"; }
        std::string ToString() const override {
            return "Action: " + tavroResourceName + " (" + templateProcessorType + ")";
        }
        std::string Problem() const override;
        void TakeRow(const Dictionary &row) override;
    };

    using SyncInfoPtr = std::shared_ptr<SyncInfo>;
    using SyncInfoMap = Tavro::OrderedMap<SyncInfoPtr>;
    struct SyncInfoIdentity {
        size_t operator()(const SyncInfoPtr &info) const { return info->GetHashCode(); }
        bool operator()(const SyncInfoPtr &a, const SyncInfoPtr &b) const { return a->Equals(*b); }
    };
    using SyncInfoSet = std::unordered_set<SyncInfoPtr, SyncInfoIdentity, SyncInfoIdentity>;

    PexlarTavroGSheetSyncSettings() { ClearDataCache(); }

    // Hashes the environment, and which tabs are enabled.
    size_t GetHashCode() const override;
    // Adds the game's own columns for actions. Null if it has none.
    virtual PexlarUtils::IGSheetColumnHeaderProvider *actionColumnHelper() { return nullptr; }

    // Reads the sheet and looks up existing resources. A run that is still going on ends.
    void PreprocessData(Action completed, LogAction log);
    // Does all that PreprocessData does, and then sends the chosen resources; with nullopt, all of them.
    void SyncTavroAssets(std::optional<SyncInfoSet> chosen, Action completed, LogAction log);

    // The resources of the sheet, by the names of their classes: actions, modifications, tests.
    const Tavro::OrderedMap<SyncInfoMap> &SyncInfos() const { return syncInfoTypeMap; }
    void ClearDataCache();

    // The row's cell in this column; empty if there is none.
    static std::string CellOf(const Dictionary &row, std::string_view column);

    // The resources that a cell names.
    struct DependentResources {
        std::vector<std::string> ids;
        // Names for which the service has no resource.
        std::vector<std::string> missing;
    };
    template <typename Kind>
    DependentResources GetValidDependentResourceIds(const Dictionary &row, std::string_view column,
                                                    const TavroResource *container = nullptr) const {
        return GetValidDependentResourceIds(ResourceKind::Of<Kind>(), row, column, container);
    }

    int32_t batchSizePerPartition = 30;
    // One of the schemas in the configuration of the workbench.
    std::string schema{PexlarConfigTavro::ISchemaConstantSource::DEFAULT};
    PexlarUtils::EnablableGSheetInfo actionsDataSourceSheetInfo;
    PexlarUtils::EnablableGSheetInfo modsDataSourceSheetInfo;
    PexlarUtils::EnablableGSheetInfo abTestsDataSourceSheetInfo;

    static void Describe(TypeDescription<PexlarTavroGSheetSyncSettings> type);

private:
    // What sets one tab apart from the others.
    struct Tab {
        std::string_view title;
        PexlarUtils::EnablableGSheetInfo PexlarTavroGSheetSyncSettings::*sheet;
        const ResourceKind *(*resources)();
        SyncInfoPtr (*makeInfo)();
        // Columns whose cells name other resources. The first column names player segments: a resource without a
        // segment is for all players.
        std::vector<std::string_view> dependentColumns;
    };
    static const Tab actionsTab, modsTab, abTestsTab;
    // The resource, or null if it can't be built, and whether it is new.
    using Built = std::pair<TavroResourcePtr, bool>;
    using Builder = std::function<Built(const SyncInfoPtr &info)>;
    using Batches = std::vector<std::vector<SyncInfoPtr>>;

    bool BeginRun();
    bool SetupSchema();
    Routine Preprocess(Action completed);
    Routine Sync(Action completed);
    // Runs a part and logs its error, so that the run goes on in any case.
    Routine Reported(Routine part);
    Routine PreprocessTabs();
    Routine SyncTabs();

    Routine PreprocessActions();
    Routine PreprocessMods();
    Routine PreprocessABTests();
    // The info says how the tab is laid out, and which columns are wanted.
    Routine PreprocessTab(const Tab *tab, PexlarUtils::GSheetKeyValueInfo info, int32_t firstDataRow);
    void ProcessSyncInfoGoogleSheet(const Tab &tab, const PexlarUtils::GSheetKeyValueInfo &info, int32_t firstDataRow);
    static std::vector<std::string> GetDependentResourceNamesForDataRow(const Dictionary &row, std::string_view column);
    static std::vector<std::string> GetAllDependentResourceNames(const SyncInfoMap &infos,
                                                                 const std::vector<std::string_view> &columns);
    DependentResources GetValidDependentResourceIds(const ResourceKind &kind, const Dictionary &row,
                                                    std::string_view column, const TavroResource *container) const;
    Routine CollectDesiredCohortsAndActions(const Tab *tab);
    void MarkMissingSegments(const Tab &tab);
    Routine MarkExistingTavroResources(const Tab *tab);
    // The name of the row that a resource belongs to: the row with its name, or else the first that links to it.
    std::string RowOf(const Tab &tab, const TavroResource &resource) const;
    Routine MarkWhatIsLive();
    // Called when a lookup has failed, so that nothing of this tab is written.
    void GiveUp(const Tab &tab, const PexlarError &result);
    std::string IdInLink(const std::string &stagingUrl, const std::string &productionUrl) const;
    std::string RecordedId(const SyncInfo &info) const { return IdInLink(info.sourceUrlStaging, info.sourceUrlProd); }

    Routine SyncTavroActions();
    Routine SyncTavroMods();
    Routine SyncTavroABTests();
    // Why a chosen resource has to wait for the next sync; empty if it can be sent.
    std::string ReasonToWait(const SyncInfoPtr &info) const;
    Routine DoSyncTavroResources(const Tab *tab, Builder build);
    Routine SyncTavroResourcePartitions(const Tab *tab, Batches batches, Builder build);
    void DoGSheetUpdate(const Tab &tab);

    Built CreateOrUpdateTavroABTest(const ABTestSyncInfo &info);
    using Warn = std::function<void(const std::string &problem)>;
    // Warns of wrong variants and ranges, and leaves them out.
    Tavro::OrderedMap<TavroABTest::ABTestGroup> GroupsOf(const ABTestSyncInfo &info, const TavroABTest *test,
                                                         const Warn &warn) const;
    Built CreateOrUpdateTavroMod(const ModSyncInfo &info);
    Built CreateOrUpdateTavroAction(const SyncInfoPtr &info);
    using ActionProcessor = PexlarConfigTavro::TavroActionTemplateProcessingInfo;
    Tavro::Shared<Tavro::Template> CreateActionTemplateData(const std::shared_ptr<ActionSyncInfo> &info,
                                                            const ActionProcessor &processor,
                                                            const std::string &templateId, const LogAction &log);
    // Null if the action can't be built. Errors go to the log.
    Tavro::Shared<Tavro::Template> TemplateOf(const std::shared_ptr<ActionSyncInfo> &info, const LogAction &log);
    // Builds all actions, so that the preview shows which ones can't be sent.
    void MarkRefusedActions();
    void MarkLeftOutGroups();
    // Logs a warning, as a line below that of the current step.
    void LogUnderLine(std::string_view message) const;

    static PexlarConfigTavro *tavroConfig();

    Tavro::OrderedMap<SyncInfoMap> syncInfoTypeMap;
    // The resources that the rows of all tabs name.
    ResourcesByKind tavroResourceDependencyMap;
    // The columns that were read from each tab.
    std::map<const Tab *, PexlarUtils::GSheetKeyValueInfo> sheetInfos;
    // For each tab, the name of every row, synced or not, and the id in the row's link.
    std::map<const Tab *, std::vector<std::pair<std::string, std::string>>> rowLinks;
    std::optional<SyncInfoSet> validSyncInfos;

    // The settings of the current run. They stay the same until it ends, whatever the user changes.
    std::optional<PexlarConfigTavro::SchemaInfo> schemaInfo;
    EnvironmentType environment = EnvironmentType::Staging;
    std::shared_ptr<PexlarTavroManager> manager;
    bool hasGivenUp = false;
};

}
