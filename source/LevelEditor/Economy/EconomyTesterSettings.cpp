/*
 * Fetches the resources behind the configured URLs and hands them to the chosen report.
 * GenerateReport resets the state and starts a routine that first loads the containers, then the
 * cohorts and actions that these name, and finally calls WriteReport, which passes the text to the
 * clipboard and the caller. The reports share the caches filled here and call back into
 * ParseActionRewards, which turns the config changes of an action into rows of offers. The
 * settings are described for the editor at the end.
 */
#include "LevelEditor/Economy/EconomyTesterSettings.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"
#include "Hostside/Device/Device.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

namespace LevelEditor {

using Tester = EconomyTesterSettings;
using Formatter = EconomyRewardHelper::RewardFormatter;
using Kelvane::CommonSdk::LogLevel;
using Kelvane::CommonSdk::ObjectEditorProperty;

// --- Resources ---

void Tester::ClearDataCache() {
    // Drops what an earlier run loaded, so that changed resources are fetched again.
    // _tavroEconomyData isn't among these, as the flat report clears it itself.
    _resourcesCache = {};
    _resourceContainersCache = {};
    _validTestGroupSet.clear();
    _actionNameToResourceContainer.clear();
}

// Returns before the report exists: the routine started at the end delivers it later through
// resultAction. The log action is set first, so that all messages of this run reach it.
void Tester::GenerateReport(ResultAction resultAction, LogAction logAction) {
    SetLogAction(std::move(logAction));
    SetResultAction(std::move(resultAction));
    LogMessage("Generating Economy Tester Report...", {.logLevel = LogLevel::Info});
    // An earlier run that still waits for answers would write to the same caches and the same _sb,
    // so it is stopped before they are cleared.
    StopAllRoutines();
    _sb.clear();
    ClearDataCache();

    // A pattern with what all planning sheets have in common. Each enabled group gets a copy, to
    // which its own sheet is added.
    PexlarUtils::GSheetKeyValueInfo sheet;
    sheet.keyColName = "action_name";
    sheet.rawColumnStart = "B";
    sheet.rawColumnEnd = "Z";
    sheet.cleanupColumnName = false;
    std::vector<std::string> columns;
    // Also fills the map from headings to keys inside _rewardHelper, without which ReadPlan would
    // find no cells.
    _rewardHelper.SetupColumnHeaderNames({}, columns);
    for (const TestVariantEnablableItemInfo &group : validTestGroups) {
        if (!group.enabled)
            continue;
        // " Variant_A " becomes "variant_a". The reports lower the names of groups before they
        // look them up here.
        const std::string key = Trim(ToLower(group.itemId));
        // The first entry of a group wins, together with its sheet.
        if (_validTestGroupSet.contains(key)) {
            LogMessage("Duplicate test group key '" + key + "' found; skipping duplicate",
                       {.logLevel = LogLevel::Warn});
            continue;
        }
        // The assignment creates the group's entry as a copy of the pattern and passes on that
        // entry, not the pattern.
        InjectGSheetInfo(group.gSheetInfo, _validTestGroupSet[key] = sheet, columns);
    }
    // No callback is needed: later requests wait for the service, and report if it fails.
    PexlarTavroManager::InitializeService({tavroEnvironment}, nullptr, logLevel);
    manager = PexlarTavroManager::For(tavroEnvironment);
    // The manager must be set before this, as the routine asks it for the resources.
    StartRoutine(_GenerateReportGetResources(PexlarUtils::ExtractTavroResourceIds(currentUrls())));
}

// Accepts an answer only if it holds a map of resources and reports no error; data that comes with
// an error isn't used. On false the caller has to end the routine, since the reason has been
// logged already.
bool Tester::TakeResources(const PexlarError &result, ResourceMap &cache) {
    const auto *const found = result.data.Unbox<ResourceMap>();
    if (!found || !result.NoError()) {
        LogMessage("There is no report, since the service doesn't answer: " + result.ErrorMessage());
        return false;
    }
    cache.Set(*found);
    return true;
}

// Takes the ids by value on purpose. The routine goes on after its caller has returned, and a
// reference to the caller's temporary list would be dangling after the first wait.
Routine Tester::_GenerateReportGetResources(std::vector<std::string> containerIds) {
    // Without URLs the run ends quietly, with no report and no further message.
    if (containerIds.empty())
        co_return;
    // Captures nothing, so it stays usable across the waits.
    const auto query = [](const std::vector<std::string> &ids) {
        return Tavro::ParamsGet::ToSqlQueryFindByColumn(ids, "id");
    };
    // With the ids as keys, FindContainers can look up each container by the id from its URL.
    const ResultFuture containersAnswer =
        manager->GetAllResources(query(containerIds), TavroResourceTypeFlags::Containers, {.useIdAsKey = true});
    co_await containersAnswer;
    if (!TakeResources(containersAnswer->Value(), _resourceContainersCache))
        co_return;
    // The service did answer, but knows none of the ids, which is typical of URLs from another
    // environment. This is told apart from a failed request, which TakeResources reports.
    if (_resourceContainersCache.empty()) {
        LogMessage("No AB Tests or Mods found for the provided URLs; Please ensure correct Environment (i.e. "
                   "Production or Staging)");
        co_return;
    }
    const Containers containers = FindContainers(containerIds);

    // Containers may share cohorts and actions; the sets make sure that each is requested once and
    // doesn't use up the limit twice.
    std::set<std::string> cohortIds, actionIds;
    for (const Container &container : containers) {
        for (const std::string &id : Tavro::OrEmpty(container.content->Cohorts))
            cohortIds.insert(id);
        // Takes the actions of all groups, including those that the report leaves out later. Both
        // calls of OrEmpty have to refer to the same list, as the two iterators must belong
        // together.
        for (const auto &[group, ids] : container.content->GetActionGroups())
            actionIds.insert(Tavro::OrEmpty(ids).begin(), Tavro::OrEmpty(ids).end());
    }
    // Both requests are made before the first wait, so the second doesn't have to wait for the
    // first one's answer. A kind without ids isn't requested.
    std::vector<ResultFuture> answers;
    // Cohorts beyond the limit are missing from the cache. The report is written nevertheless, and
    // FindCohort logs each one that it misses.
    if (!cohortIds.empty())
        answers.push_back(manager->GetResources<TavroCohort>(query({cohortIds.begin(), cohortIds.end()}),
                                                             {.limit = cohortSizeLimit, .useIdAsKey = true}));
    if (!actionIds.empty())
        answers.push_back(manager->GetResources<TavroAction>(query({actionIds.begin(), actionIds.end()}),
                                                             {.limit = actionSizeLimit, .useIdAsKey = true}));
    // Cohorts and actions go into the same cache, which is why lookups there name the type they
    // want. If either answer fails, there is no report.
    for (const ResultFuture &answer : answers) {
        co_await answer;
        if (!TakeResources(answer->Value(), _resourcesCache))
            co_return;
    }
    WriteReport(containers);
}

// Keeps the order of the ids, which thereby becomes the order in the reports. Ids that weren't
// found are logged and left out.
Tester::Containers Tester::FindContainers(const std::vector<std::string> &ids) {
    Containers containers;
    for (const std::string &id : ids) {
        const TavroResourcePtr found = _resourceContainersCache.Find(id);
        // Gives null both for a missing resource and for one that isn't a container. The raw
        // pointer refers to the same object as found, and stays valid because the Container stores
        // the two together.
        auto *const content = dynamic_cast<Tavro::ITavroResourceContainer *>(found.get());
        // A test may have no groups yet.
        if (const auto test = std::dynamic_pointer_cast<TavroABTest>(found); test && !test->Groups)
            test->Groups = Tavro::OrderedMap<TavroABTest::ABTestGroup>();
        if (content)
            containers.push_back({found, content, found->Name.value_or(""), UrlOf(*found)});
        else
            LogMessage("Resource container with ID '" + id + "' not found in the cache.");
    }
    return containers;
}

// The last step of a run. It expects full caches and an _sb that only the chosen report writes to.
void Tester::WriteReport(const Containers &containers) {
    // Reports throw, for example, on offers with the same key. _sb may then hold a part of the
    // report, so the function returns before anything is copied.
    try {
        switch (reportType) {
        case ReportType::TavroDataFormatA:
            _GenerateTavroReportFormatA(containers);
            break;
        case ReportType::TavroDataFormatB:
            _GenerateTavroReportFormatB(containers);
            break;
        case ReportType::CompareTavroToPmData:
            _GenerateComparisonReport(containers);
            break;
        }
    } catch (const std::exception &error) {
        LogMessage(std::string("Error while generating the report: ") + error.what());
        return;
    }
    // The report is empty after an error, as a part of it could be taken for the whole.
    if (_sb.empty())
        return;
    Device::SetClipboard(_sb);
    // The callback is optional; the clipboard has the text either way.
    if (resultAction())
        resultAction()(_sb);
    LogMessage("Economy Tester Report generated and copied to clipboard", {.logLevel = LogLevel::None});
}

// Returns null for a missing cohort, which callers skip. The message appears on each lookup, so a
// cohort shared by several containers is reported repeatedly.
std::shared_ptr<TavroCohort> Tester::FindCohort(const std::string &id) const {
    auto cohort = _resourcesCache.Find<TavroCohort>(id);
    if (!cohort)
        LogMessage("Cohort with ID '" + id + "' not found in the cache. Try increasing cohortSizeLimit.");
    return cohort;
}

// --- Offers ---

Formatter::RewardLogger Tester::RowLogger() const {
    // Holds a pointer to these settings, so it mustn't outlive them. Here it is only passed along
    // while a row is formatted.
    return [this](std::string_view message, LogLevel level) { LogMessage(message, {.logLevel = level}); };
}

// Appends one line per offer to text, and the offers' cells to values unless that is null. The
// lines keep the order of the deltas, from which the positions of store items follow.
void Tester::ParseActionRewards(const TavroAction &action, size_t indentLevel, std::string &text,
                                bool addFirstStoreItemOnly, SkuValues *values) {
    // Other kinds of actions have no config changes to read and add no rows.
    if (!action.Template || action.Template->TemplateId != Tavro::Constants::TemplateId::ConfigChange)
        return;
    const std::string indent(indentLevel, '\t');
    int32_t storeCounter = 0;
    for (const Value &delta : Lenient<List>(action.Template->TemplateInputs, "deltas").value_or(List())) {
        // A delta is a list with the path first and the new value last. Entries of another form
        // are skipped. If the path is the only element, it is also the last one, and as it is no
        // dictionary the value counts as empty.
        const List change = delta.IsList() ? delta.AsList() : List();
        if (change.IsEmpty() || !change[0].IsText() || change[0].AsText().empty())
            continue;
        const std::string path(change[0].AsText());
        const Value &last = change[change.Count() - 1];
        const Dictionary value = last.IsDictionary() ? last.AsDictionary() : Dictionary();
        if (path.starts_with(ACTION_REWARD_TYPE_QUEST)) {
            ParseQuestReward(path.substr(ACTION_REWARD_TYPE_QUEST.size()), value, action, indent, text, values);
        } else if (path.starts_with(ACTION_REWARD_TYPE_STORE_1)) {
            // Tested only after the first store prefix has matched, and decides which of the two
            // is cut off to get the key.
            const bool isOwn = path.starts_with(ACTION_REWARD_TYPE_STORE_2);
            const std::string key =
                path.substr((isOwn ? ACTION_REWARD_TYPE_STORE_2 : ACTION_REWARD_TYPE_STORE_1).size());
            // Counts store items from 0, including those without a SKU, but not quests. The second
            // item of an action thus gets "(1)" in its key, as the second row in the plan does.
            ParseStoreReward(key, value, action, storeCounter++, indent, text, values);
            // Ends the whole action, so quests that follow the first store item are left out as
            // well.
            if (addFirstStoreItemOnly)
                return;
        } else if (!path.starts_with(ACTION_PLACE_TYPE))
            LogMessage("Unknown action reward type: " + path);
    }
}

void Tester::ParseStoreReward(const std::string &key, const Dictionary &value, const TavroAction &action,
                              int32_t storeCounter, const std::string &indent, std::string &text, SkuValues *values) {
    std::string row;
    // A value without a SKU is logged and leaves a line with nothing but the indent. The flat
    // report drops that line, since its indent is empty.
    if (value.Has("sku")) {
        Tarrowby::HardStoreItem item;
        item.FromObject(value);
        // The position serves as the note, so an action may sell the same SKU twice without its
        // keys colliding.
        row = Formatter::GetRewardRow(&item, values, action, RowLogger(), {storeCounter});
    } else
        LogMessage("Unknown store reward type: " + key);
    text += indent + row + "\n";
}

// Writes a row for each valid single offer, then one for the offer of everything. Missing single
// offers are logged but don't prevent the last row, which then has no rewards.
void Tester::ParseQuestReward(const std::string &key, const Dictionary &value, const TavroAction &action,
                              const std::string &indent, std::string &text, SkuValues *values) {
    const Value *const data = value.Find("data");
    if (!data || !data->IsDictionary())
        return LogMessage("Unknown quest type: " + key);
    const Value *const oneOffers = data->AsDictionary().Find("buyOneOffers");
    const Value *const allOffer = data->AsDictionary().Find("buyAllOffer");

    // The rewards of all single offers, added up. The offer that sells everything at once gives these.
    Norvex::RewardModels totals;
    if (oneOffers && oneOffers->IsList()) {
        int32_t number = 0;
        for (const Value &definition : oneOffers->AsList()) {
            // Counted before the check, so the number is the offer's place in the configuration:
            // if the second of three is invalid, the rows are "BuyOneOffer_1" and "BuyOneOffer_3".
            ++number;
            Tarrowby::RiraConfigBuyOneOffer offer;
            offer.FromObject(definition);
            if (!offer.IsValid()) {
                LogMessage("Invalid BuyOneOffer configuration for quest: " + key + "; sku: " + offer.sku);
                continue;
            }
            // Amounts with the same key are added up: 100 Coins in one offer and 50 in another
            // make 150. Invalid offers don't get this far, so they don't count.
            for (const Norvex::RewardModel &reward : offer.rewards) {
                const auto total = std::ranges::find(totals, reward.Key, &Norvex::RewardModel::Key);
                if (total == totals.end())
                    totals.emplace_back(reward.Key, reward.Quantity);
                else
                    total->Quantity += reward.Quantity;
            }
            text += indent + Formatter::GetRewardRow(&offer, values, action, RowLogger(), {number}) + "\n";
        }
    } else
        LogMessage("Invalid BuyOneOffers configuration for quest: " + key);

    // The rows of the single offers are in the text by now and stay there, even if this offer is
    // missing or invalid.
    if (!allOffer || !allOffer->IsDictionary())
        return LogMessage("Invalid BuyAllOffer configuration for quest: " + key);
    Tarrowby::RiraConfigBuyAllOffer offer;
    offer.FromObject(*allOffer);
    // The totals are boxed because GetRewardRow takes its parameters as plain values. It unboxes
    // them as a vector of RewardModel, so the type here has to stay the same.
    if (offer.IsValid())
        text += indent + Formatter::GetRewardRow(&offer, values, action, RowLogger(), {Value::Box(totals)}) + "\n";
    else
        LogMessage("Invalid BuyAllOffer configuration for quest: " + key + "; sku: " + offer.sku);
}

// --- The settings ---

using ReportType = Tester::ReportType;
// A further report needs an entry here as well as a case in WriteReport.
DESCRIBED_ENUM(ReportType, "LevelEditor.EconomyTesterSettings.ReportType",
               {"TavroDataFormatA", ReportType::TavroDataFormatA}, {"TavroDataFormatB", ReportType::TavroDataFormatB},
               {"CompareTavroToPmData", ReportType::CompareTavroToPmData})

void Tester::TestVariantEnablableItemInfo::Describe(TypeDescription<TestVariantEnablableItemInfo> type) {
    type.Base<EnablableItemInfo>().Fields<&TestVariantEnablableItemInfo::gSheetInfo>();
}
// Besides the settings of the base, only the five choices that the user makes are described. The
// caches and texts that a run fills aren't. Both limits start at 1, so a request can't be set to
// fetch nothing.
void Tester::Describe(TypeDescription<EconomyTesterSettings> type) {
    type.Base<PexlarCommonURLSettings>()
        .Field<&Tester::reportType>(
            "reportType",
            ObjectEditorProperty{.Label = "Report",
                                 .Tooltip = "A tree, a flat table, or what differs from the planning sheets"})
        .Field<&Tester::filterOutRepeatData>(
            "filterOutRepeatData",
            ObjectEditorProperty{.Label = "Only the first",
                                 .Tooltip = "Only the first store item of each action, and the first sale of drinks"})
        .Field<&Tester::validTestGroups>(
            "validTestGroups",
            ObjectEditorProperty{.Label = "Groups",
                                 .Tooltip = "Groups of A/B tests, or \"mod\" for modifications, each with its plan"})
        .Field<&Tester::cohortSizeLimit>("cohortSizeLimit", ObjectEditorProperty{.Label = "Max cohorts", .MinValue = 1})
        .Field<&Tester::actionSizeLimit>("actionSizeLimit",
                                         ObjectEditorProperty{.Label = "Max actions", .MinValue = 1});
}
DESCRIBED_TYPE(EconomyTesterSettings, "LevelEditor.EconomyTesterSettings")

}
