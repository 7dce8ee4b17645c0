/*
 * Turns spreadsheet cells into the pieces of JSON that templates are filled with. Configuration
 * changes become a list of paths and values, where a cell may hold any JSON or plain text. Reward
 * cells are read more strictly, since a cell that can't be understood throws and so stops the
 * whole row; several offer templates get their reward lists this way. Each model writes its own
 * JSON, and optional members without a value are left out.
 */
#include "LevelEditor/Economy/PexlarProjectHelpers_Tavro.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "LevelEditor/Plugins/Hooks.h"

namespace LevelEditor {

using Helpers = PexlarProjectHelpers_Tavro;
using Kelvane::CommonSdk::LogLevel;
using Norvex::LogParenting;
using SyncSettings = PexlarTavroGSheetSyncSettings;

const Norvex::LogOptions Helpers::LogOptionWarningParent{.logLevel = LogLevel::Warn,
                                                         .parentingBehavior = LogParenting::AttachToParent};
const Norvex::LogOptions Helpers::LogOptionErrorParent{.logLevel = LogLevel::Error,
                                                       .parentingBehavior = LogParenting::AttachToParent};

// Reads a cell as JSON, also TRUE and FALSE as spreadsheets write them. Anything else is a plain text.
static Value ValueOfCell(const std::string &cell) {
    const std::string lower = ToLower(cell);
    try {
        // JSON knows only the lower-case words, so just these two are changed. "TRUE" gives true,
        // "5" gives a number, and "Gold" isn't JSON and stays a text with its capitals.
        return Json::Parse(lower == "true" || lower == "false" ? lower : cell);
    } catch (const JsonError &) {
        return cell;
    }
}

void Helpers::ProcessConfigChange(SyncInfo syncInfo, JsonText json, Settings, Logger logger) {
    List deltas;
    for (const Dictionary &row : syncInfo->rowData) {
        const std::string path = SyncSettings::CellOf(row, "path");
        // One row without a path gives up the whole change. The JSON isn't touched by then, so
        // "%deltas" stays in it and no action is made from the other rows.
        if (path.empty()) {
            logger("A row of " + syncInfo->ToString() + " has no path", LogOptionErrorParent);
            return;
        }
        deltas.Add(List{path, ValueOfCell(SyncSettings::CellOf(row, "value"))});
    }
    // Percent signs in values are escaped, so that they aren't taken for placeholders.
    *json = Replace(*json, "%deltas", Replace(Json::Stringify(deltas), "%", "\\u0025"));
}

// --- Spreadsheet cells ---

std::string Helpers::GenericRewardModel::ToJson() const {
    return JsonMembers().Add("key", key).Add("quantity", quantity).Add("weight", weight).ToJson();
}

template <typename T>
void Helpers::GetColumnValueCB(const Dictionary &dataRow, std::string_view colName,
                               const std::function<void(T value)> &callback, bool required) {
    if (!dataRow.Has(colName))
        return;
    const std::string text = SyncSettings::CellOf(dataRow, colName);
    if (text.empty()) {
        // T() is 0, false or an empty text, and 0.0 for a Decimal.
        if (required)
            callback(T());
    } else if constexpr (std::same_as<T, bool>)
        callback(ToLower(text) == "true");
    else if constexpr (std::same_as<T, int32_t>)
        callback(Parse<int32_t>(text));
    else if constexpr (std::same_as<T, Decimal>)
        callback(Decimal::Parse(text));
    else
        callback(text);
}
// The template's body is in this source file, so other files can link only to the types that are
// instantiated here.
template void Helpers::GetColumnValueCB(const Dictionary &, std::string_view, const std::function<void(bool)> &, bool);
template void Helpers::GetColumnValueCB(const Dictionary &, std::string_view, const std::function<void(int32_t)> &,
                                        bool);
template void Helpers::GetColumnValueCB(const Dictionary &, std::string_view, const std::function<void(Decimal)> &,
                                        bool);
template void Helpers::GetColumnValueCB(const Dictionary &, std::string_view, const std::function<void(std::string)> &,
                                        bool);

std::vector<Helpers::GenericRewardModel> Helpers::ProcessGSheetRewardRow(const Dictionary &rowData) {
    std::vector<GenericRewardModel> rewards;
    for (const auto &[key, column] : EconomyRewardHelper::RewardFormatter::PopulateRewardColumnData(rowData)) {
        if (!column.isReward || column.columnValue.empty())
            continue;
        // A plain number below 1 means no reward and is skipped without an error, unlike a 0
        // inside braces, which throws below.
        if (const std::optional<int32_t> quantity = TryParse<int32_t>(column.columnValue)) {
            if (*quantity >= 1)
                rewards.push_back({key, *quantity, std::nullopt});
            continue;
        }
        const std::string text = Trim(column.columnValue);
        const std::vector<std::string> parts = SplitNonEmpty(Trim(text, "{}"), ",");
        // "{3,40}" is split into 3 and 40. The braces are checked as well, because "1,500" also
        // has two parts and would otherwise be read as a quantity of 1 with a weight of 500.
        const bool isPair = parts.size() == 2 && text.starts_with('{') && text.ends_with('}');
        // A part that is no number counts as 0, so the check below rejects it together with real
        // zeros and negative numbers.
        const int32_t quantity = isPair ? TryParse<int32_t>(parts[0]).value_or(0) : 0;
        const int32_t weight = isPair ? TryParse<int32_t>(parts[1]).value_or(0) : 0;
        if (quantity < 1 || weight < 1)
            throw FormatError("Invalid reward format for reward '" + key + "': '" + column.columnValue + "'");
        rewards.push_back({key, quantity, weight});
    }
    return rewards;
}

std::string Helpers::FullDeltaRoot::ToJson() const {
    std::vector<std::string> texts;
    // The value is JSON already and goes in as it is, while the path is plain text and needs
    // quoting: the path a.b with the value 5 gives ["a.b",5].
    for (const auto &[path, value] : deltas)
        texts.push_back("[" + Json::Stringify(path) + "," + value + "]");
    return "{\"deltas\":[" + Join(",", texts) + "]}";
}

void Helpers::Describe(TypeDescription<Helpers> type) {
    // Schemas refer to these functions by name, so a new template function has to be listed here
    // too.
    type.Mark(Hooks<&Helpers::ProcessConfigChange, &Helpers::ProcessVideoAdsTemplate, &Helpers::ProcessCentralRewards,
                    &Helpers::ProcessDifficultyRewardsTemplate, &Helpers::ProcessDBRewardsTemplate,
                    &Helpers::ProcessDualRewardsTemplate, &Helpers::ProcessBuildABundleTemplate,
                    &Helpers::ProcessRiraRewardsTemplate>());
}
DESCRIBED_TYPE(PexlarProjectHelpers_Tavro, "LevelEditor.PexlarProjectHelpers_Tavro")

}
