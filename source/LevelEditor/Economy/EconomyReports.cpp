/*
 * Builds three kinds of report as tab-separated lines in _sb, from containers, cohorts and actions
 * that already lie in the caches. The tree report and the flat report walk the same containers and
 * groups, but each has its own overload of AppendActions. The comparison runs the flat report once
 * per container and planned group, not for its text but for the side effect: it fills
 * _tavroEconomyData and _actionNameToResourceContainer, which CompareEconomyData then checks
 * against the rows of ReadPlan. Both sides must build their row keys in the same way, or nothing
 * matches.
 */
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "LevelEditor/Economy/EconomyTesterSettings.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "LevelEditor/Workbench/Sequences.h"

#include <regex>

// The three reports of the economy tester.
namespace LevelEditor {

using Tester = EconomyTesterSettings;
using Formatter = EconomyRewardHelper::RewardFormatter;
using Kelvane::CommonSdk::LogLevel;

// Adds no line end, so a result can itself be a cell of a longer row. Empty cells still get their
// tab, which keeps later cells in their columns.
static std::string Cells(std::initializer_list<std::string_view> cells) { return Join("\t", cells); }

// Returns the group's name, followed in an A/B test by its buckets: "VARIANT ([0, 49])".
static std::string GroupText(const TavroResource &container, const std::string &group) {
    // The cast gives null for a container that isn't an A/B test. Such a container, or a group
    // without results, yields the name with a space after it.
    const auto *const test = dynamic_cast<const TavroABTest *>(&container);
    const auto *const found = test && test->Groups ? test->Groups->Find(group) : nullptr;
    return group + " " + (found && found->ModulusResults ? found->ModulusResults->ToString() : "");
}

// --- Tree report ---

void Tester::_GenerateTavroReportFormatA(const Containers &containers) {
    // Assigns instead of appending, so whatever an earlier step left in _sb is gone.
    _sb = Cells({"Resource Container", "Sub Resource Type", "Sub Resource Name/Priority", "Updated Time", "Updated By",
                 "URL", "Socially Connected", "Is Payer", "Expressions", "App Versions", "Custom Cohort Expressions"}) +
          "\n";
    for (const Container &container : containers) {
        const TavroResource &resource = *container.resource;
        // Fills the first six of the eleven columns; the others apply to cohorts only.
        _sb += Cells({container.name, "", ToText(container.content->Priority),
                      PexlarUtils::FormatEpochMilliseconds(resource.UpdatedAt), resource.UpdatedBy.value_or(""),
                      container.url}) +
               "\n";
        AppendCohorts(container);
        for (const auto &[group, actionIds] : container.content->GetActionGroups()) {
            // GenerateReport stores the keys of this set in lower case, so the group's name has to
            // be lowered before the lookup.
            if (!_validTestGroupSet.contains(ToLower(group)))
                continue;
            _sb += Cells({"", "Group/Variant", GroupText(resource, group)}) + "\n";
            AppendActions(Tavro::OrEmpty(actionIds));
        }
    }
}

// Writes one row per cohort, directly below its container. Cohorts that aren't in the cache are
// logged by FindCohort and left out.
void Tester::AppendCohorts(const Container &container) {
    for (const std::string &id : Tavro::OrEmpty(container.content->Cohorts)) {
        const std::shared_ptr<TavroCohort> cohort = FindCohort(id);
        if (!cohort)
            continue;
        std::vector<std::string> cells{"",
                                       "Cohort",
                                       cohort->Name.value_or(""),
                                       PexlarUtils::FormatEpochMilliseconds(cohort->UpdatedAt),
                                       cohort->UpdatedBy.value_or(""),
                                       UrlOf(*cohort),
                                       ToText(cohort->SociallyConnected),
                                       ToText(cohort->IsPayer),
                                       PexlarUtils::ListToString(cohort->Expressions.get()),
                                       cohort->AppVersions ? cohort->AppVersions->ToString() : ""};
        // Ten cells are filled so far. The first custom property becomes the eleventh, below
        // "Custom Cohort Expressions", and further ones run on to the right of the last heading.
        // Without any, an empty cell is added so that the row still has eleven.
        const size_t count = cells.size();
        for (const auto &[name, property] : Tavro::OrEmpty(cohort->CustomCohortProperties))
            cells.push_back(name + "=" + property.ToString());
        if (cells.size() == count)
            cells.emplace_back();
        _sb += Join("\t", cells) + "\n";
    }
}

// The tree's version: each action brings its own line with the headings of the rewards, followed
// by the rows of its offers.
void Tester::AppendActions(const std::vector<std::string> &actionIds) {
    for (const std::string &id : actionIds) {
        const auto action = _resourcesCache.Find<TavroAction>(id);
        if (!action) {
            LogMessage("Action with ID '" + id + "' not found in the cache. Try increasing actionSizeLimit.");
            continue;
        }
        // Seven cells stand before the reward headings. The rows below reach the same column with
        // 6 tabs of indent plus the tab with which each row of GetRewardRow begins, so a change to
        // the number of cells here needs a change to the indent.
        _sb += Cells({"", "Action (" + action->Type.value_or("") + ")", action->Name.value_or(""),
                      PexlarUtils::FormatEpochMilliseconds(action->UpdatedAt), action->UpdatedBy.value_or(""),
                      UrlOf(*action), "", Formatter::GetHeader()}) +
               "\n";
        // Indents the rewards by 6 tab characters, so that they stand below the names of their columns.
        ParseActionRewards(*action, 6, _sb);
    }
}

// --- Flat table report ---

void Tester::_GenerateTavroReportFormatB(const Containers &containers, const std::string *testGroup) {
    // The first nine headings match what is put together in three places: name, URL and
    // segmentation here, the group's text, and the action's three cells in AppendActions.
    _sb = Cells({"Container Name", "URL", "Days Since Last Transaction", "Avg Transaction Cents", "Segment",
                 "Test Group", "Action", "ActionURL", "Store Type", Formatter::GetHeader()}) +
          "\n";
    // Cleared on each call, so that afterwards it holds the offers of just these containers. The
    // comparison relies on this.
    _tavroEconomyData.clear();
    for (const Container &container : containers) {
        const std::string base = container.name + "\t" + container.url + "\t" + GetCohortSegmentationInfo(container);
        for (const auto &[group, actionIds] : container.content->GetActionGroups()) {
            const std::string key = ToLower(group);
            // With testGroup only that group is taken, and it must be in lower case already;
            // without it, every enabled group is.
            if (testGroup ? key == *testGroup : _validTestGroupSet.contains(key))
                AppendActions(Tavro::OrEmpty(actionIds), base + GroupText(*container.resource, group) + "\t",
                              container);
        }
    }
}

// Tells which players the cohorts choose: by how many days ago they last bought something, and by how much they spend.
std::string Tester::GetCohortSegmentationInfo(const Container &container) {
    // Finds a comparison sign followed by digits. Only the first such pair of an expression is
    // used, and a fraction is cut: "> 2.5" gives "> " and "2".
    static const std::regex comparison(R"(\s*(==|!=|<=|>=|<|>)\s*(\d+))");
    std::string days, cents;
    for (const std::string &id : Tavro::OrEmpty(container.content->Cohorts)) {
        const std::shared_ptr<TavroCohort> cohort = FindCohort(id);
        if (!cohort)
            continue;
        for (const std::string &expression : Tavro::OrEmpty(cohort->Expressions)) {
            std::smatch match;
            if (!std::regex_search(expression, match, comparison))
                continue;
            const std::string sign = match[1].str() + " ", number = match[2].str();
            // The limit for purchases is in milliseconds and is shown in days: 604800000 /
            // 86400000 = 7. The limit for cents is shown as it stands. Expressions about anything
            // else are ignored.
            if (Contains(expression, "purchasedAt"))
                days += sign + ToText(Parse<double>(number) / TimeSpan::FromDays(1).TotalMilliseconds()) + " ";
            else if (Contains(expression, "avgCentSpent"))
                cents += sign + number + " ";
        }
    }
    // Comparisons of all cohorts are gathered in the same two texts, each with a space after it,
    // hence the trimming. A text without any comparison becomes "Non-Payer".
    for (std::string *const text : {&days, &cents})
        *text = text->empty() ? "Non-Payer" : TrimEnd(*text);
    // With "> 7" and "> 500" the segment is "> 7d, > 500". The empty last cell leaves a tab at the
    // end, to which the caller appends the group directly.
    return Cells({days, cents, days + "d, " + cents, ""});
}

// Empty for an unknown type of store.
static std::string StoreTypeOf(const std::string &action) {
    // "db_" counts anywhere in the name and is tested first, so "hard_db_1" is a "Desperate Buy".
    // The other types need their prefix at the very start.
    return Contains(action, "db_")          ? "Desperate Buy"
           : action.starts_with("hard_")    ? "hard_level"
           : action.starts_with("extreme_") ? "extreme_level"
           : action.starts_with("rira_")    ? "Rira"
                                            : "";
}

// The flat version: repeats groupBase and the action's cells before each offer, so that every line
// can be read and sorted by itself. In a comparison it also collects the offers' cells by key.
void Tester::AppendActions(const std::vector<std::string> &actionIds, const std::string &groupBase,
                           const Container &container) {
    bool hasRira = false;
    for (const std::string &id : actionIds) {
        const auto action = _resourcesCache.Find<TavroAction>(id);
        if (!action)
            continue;
        const std::string name = action->Name.value_or(""), storeType = StoreTypeOf(name);
        // A later container with an action of the same name takes over the entry. The comparison
        // handles one container at a time, so there the entry belongs to the container being
        // compared.
        _actionNameToResourceContainer[name] = container;
        // The first "Rira" action sets the flag and passes; later ones in the same group are
        // skipped if repeats are filtered. The order of the conditions matters, since the exchange
        // may run only for this type.
        if (storeType == "Rira" && std::exchange(hasRira, true) && filterOutRepeatData)
            continue;
        const std::string base = groupBase + Cells({name, UrlOf(*action), storeType.empty() ? "???" : storeType});
        if (storeType.empty()) {
            LogMessage("Store type not recognized for action: " + name + "; in AB test " + container.name);
            _sb += base + "\n";
            continue;
        }
        std::string rewards;
        SkuValues values;
        const bool isCompared = reportType == ReportType::CompareTavroToPmData;
        ParseActionRewards(*action, 0, rewards, filterOutRepeatData, isCompared ? &values : nullptr);
        // Each row begins with a tab, which separates it from the store type. Empty lines are
        // dropped, and an action without offers leaves no line at all.
        for (const std::string &line : SplitNonEmpty(rewards, "\n"))
            _sb += base + line + "\n";
        // GetRewardRow rejects equal keys within one action; this finds them across actions, such
        // as two of the same name that sell the same SKU. Overwriting would silently drop an offer
        // from the comparison.
        for (auto &[key, cells] : values) {
            if (_tavroEconomyData.contains(key))
                throw DuplicateKeyError("There are two offers for " + key);
            _tavroEconomyData[key] = std::move(cells);
        }
    }
}

// --- Comparison with the plan ---

void Tester::_GenerateComparisonReport(const Containers &containers) {
    // AppendActions reads this member. With the filter on, store items after the first would be
    // missing from the comparison.
    filterOutRepeatData = false;
    std::string report;
    try {
        for (const auto &[group, sheet] : _validTestGroupSet) {
            _sb.clear();
            const SkuValues plan = ReadPlan(sheet);
            // The message goes into the fourth column of the report as well as the log, and the
            // other groups are still compared.
            if (plan.empty()) {
                const std::string message = "No PM Economy data found for sheet tab'" + sheet.tabName +
                                            "'; Check tab name; skipping comparison for this group (" + group + ")";
                LogMessage(message);
                report += "\t\t\t" + message + "\n";
                continue;
            }
            // Containers may share actions, whose data would collide, so each container is compared by itself.
            for (const Container &container : containers) {
                // Called for the data it collects; its text is thrown away by the next line, as
                // CompareEconomyData appends to _sb.
                _GenerateTavroReportFormatB({container}, &group);
                _sb.clear();
                CompareEconomyData(_tavroEconomyData, plan, group);
                report += _sb;
            }
        }
    } catch (const std::exception &error) {
        // An error in one group discards the findings of all groups. The empty _sb tells
        // WriteReport to copy nothing.
        LogMessage(std::string("Error while generating comparison report: ") + error.what());
        _sb.clear();
        return;
    }
    // The heading is added only at the end, so that an empty report can be recognised here. The
    // message then takes the report's place and reaches the clipboard like one.
    if (report.empty()) {
        _sb = "No data to compare; Please ensure that the AB Test URLs and Test Group names are correct in PM data";
        LogMessage(_sb, {.logLevel = LogLevel::Warn});
    } else
        _sb = Cells({"Container Name", "Test Group", "Action Name", "Action URL", "SKU", "Key With Diff", "Tavro Value",
                     "PM Value"}) +
              "\n" + report;
}

// Reads one group's planning sheet into the same form as the offers from Tavro: cells by logical
// key, rows by action, SKU and position.
Tester::SkuValues Tester::ReadPlan(const PexlarUtils::GSheetKeyValueInfo &sheet) {
    SkuValues plan;
    // Counts the rows of each action from 0, as ParseActionRewards counts store items. The keys
    // match only if the sheet lists an action's items in the order of its deltas.
    std::map<std::string, int32_t> storeCounters;
    const auto take = [&](const std::string &action, const Dictionary &row, int32_t) {
        Tavro::OrderedMap<std::string> cells;
        // Takes just the columns known to _rewardHelper, so SetupColumnHeaderNames must have run.
        // Cells that are missing or not text are left out, which the comparison treats as equal.
        for (const auto &[column, key] : _rewardHelper.physicalColumnNameToLogicalKeyMap()) {
            if (const Value *const cell = row.Find(column); cell && cell->IsText())
                cells[key] = std::string(cell->AsText());
        }
        const std::string delimiter(TEST_ACTION_DELIMITER);
        const std::string key = action + delimiter + cells[Formatter::COL_SKU];
        // Keys of store items end with their position, those of quest offers don't. The sheet doesn't tell which one a
        // row is, so it gets both keys.
        plan[key + delimiter + "(" + ToText(storeCounters[action]++) + ")"] = cells;
        // The first row of "db_a" with SKU "s1" is stored as "db_a$*$*s1$*$*(0)" and "db_a$*$*s1".
        // A later row with the same SKU replaces the second entry, but gets its own numbered one.
        // The move has to come last, as the line before copies the cells.
        plan[key] = std::move(cells);
    };
    // A problem is only logged. The plan keeps whatever rows were taken, and if there are none the
    // caller skips the group.
    if (const auto [problem, count] = ProcessGSheetKeyValueData(sheet, take); problem)
        LogMessage(*problem);
    return plan;
}

// Walks the offers from Tavro, so a planned row without a counterpart there leaves no line. Each
// offer gets one line per differing cell, or a single line if it has no match or no difference.
void Tester::CompareEconomyData(const SkuValues &tavroData, const SkuValues &plannedData,
                                const std::string &testGroup) {
    // Row keys hold the action's name, not its id, so the URLs are gathered by name. The cache
    // holds cohorts too, which the cast sorts out.
    std::map<std::string, std::string> urls;
    for (const auto &[id, resource] : _resourcesCache) {
        if (std::dynamic_pointer_cast<TavroAction>(resource))
            urls[resource->Name.value_or("")] = UrlOf(*resource);
    }
    for (const auto &[rowKey, cells] : tavroData) {
        // "db_a$*$*s1$*$*(0)" splits into "db_a", "s1" and "(0)". The position isn't used by
        // itself, only as part of the key for the lookup.
        const std::vector<std::string> parts = Split(rowKey, TEST_ACTION_DELIMITER);
        const std::string &action = parts.at(0), &sku = parts.at(1), &url = urls[action];
        const Container &container = _actionNameToResourceContainer.at(action);
        const bool isMod = dynamic_cast<const TavroModification *>(container.resource.get()) != nullptr;
        const std::string base = Cells({container.name, isMod ? "N/A" : testGroup, action});
        const auto *const planned = plannedData.Find(rowKey);
        if (!planned) {
            const std::string message = "No matching PM entry found for Tavro data: " + rowKey;
            LogMessage(message);
            _sb += Cells({base, url, sku, message}) + "\n";
            continue;
        }
        bool isDifferent = false;
        for (const auto &[key, value] : cells) {
            const std::string *const cell = planned->Find(key);
            // Cells are compared as text. A planned "$4.99" loses its sign and equals "4.99", but
            // "$5" differs from "5.00", so the sheet has to give prices with two decimals. A
            // column that the plan lacks counts as equal, for example "Other SKU Info", which
            // isn't mapped to sheets.
            const std::string wanted = !cell ? value : key == Formatter::COL_IAP_COST ? Trim(*cell, "$") : *cell;
            if (wanted == value)
                continue;
            isDifferent = true;
            _sb += Cells({base, url, sku, key, value, wanted}) + "\n";
        }
        if (!isDifferent)
            _sb += Cells({base, "", sku, "No Diffs Found"}) + "\n";
    }
}

}
