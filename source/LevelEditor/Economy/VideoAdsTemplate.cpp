/*
 * Turns the rows of a synced sheet into changes to video ad placements and puts them as JSON into
 * a template. ProcessVideoAdsTemplate walks the rows, VariationOf builds a variation from a row's
 * columns, and ReadRewards passes the filled reward cells to ProcessVideoAdsRewards, which takes
 * them apart with TokensOf and PartsOf. The cells of a row share one dictionary of steps, so
 * several rewards can land in the same step. A malformed reward or a missing placement ends the
 * run before the template is touched.
 */
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "LevelEditor/Economy/PexlarProjectHelpers_Tavro.h"

namespace LevelEditor {

using Helpers = PexlarProjectHelpers_Tavro;
using SyncSettings = PexlarTavroGSheetSyncSettings;

// --- The cells of rewards ---

// Splits a cell at commas and spaces, but keeps each group in brackets or braces whole.
static std::vector<std::string> TokensOf(std::string_view cell) {
    // The cell "80 [3,{5,10}]" gives "80" and "[3,{5,10}]". Tokens are never empty, and a group
    // has at least its two brackets, so callers may use front() and cut off both ends.
    std::vector<std::string> tokens;
    for (size_t at = 0; at < cell.size();) {
        const char first = cell[at];
        const bool isGroup = first == '[' || first == '{';
        // A group ends at the first closing character of its own kind, so braces within brackets
        // stay inside. For plain text, std::min lets the last token run to the end of the cell.
        const size_t end = isGroup ? cell.find(first == '[' ? ']' : '}', at)
                                   : std::min(cell.find_first_of(", \t\r\n\v\f[]{}", at), cell.size());
        // Steps over a separator, a stray closing bracket or an opening one that is never closed.
        // In the last case the text after the bracket is then read as plain tokens.
        if (end == std::string_view::npos || end == at) {
            ++at;
            continue;
        }
        tokens.emplace_back(cell.substr(at, end - at + isGroup));
        at = end + isGroup;
    }
    return tokens;
}
// Splits the group at the commas outside of braces.
static std::vector<std::string> PartsOf(std::string_view group) {
    // Starts with one part, so N commas outside of braces give N + 1 parts, some perhaps empty:
    // "3,{5,10},*" becomes "3", "{5,10}" and "*".
    std::vector<std::string> parts(1);
    bool isBraced = false;
    for (const char character : group) {
        if (character == ',' && !isBraced) {
            parts.emplace_back();
            continue;
        }
        // The braces stay in the part, since AmountOf tells a weighted quantity by them.
        if (character == '{' || character == '}')
            isBraced = character == '{';
        parts.back() += character;
    }
    for (std::string &part : parts)
        part = Trim(part);
    return parts;
}

// Reads a quantity and a weight, such as "{80,10}".
static std::pair<int32_t, int32_t> GetWeightedReward(const std::string &pair) {
    const std::vector<std::string> parts = SplitNonEmpty(Trim(pair, "{}"), ",");
    if (parts.size() != 2)
        throw FormatError("A quantity and a weight are wanted, not " + pair);
    return {Parse<int32_t>(parts[0]), Parse<int32_t>(parts[1])};
}
// A weight of -1 stands for "no weight"; RewardOf turns it into an empty optional. So "80" gives
// (80, -1) and "{80,10}" gives (80, 10).
static std::pair<int32_t, int32_t> AmountOf(const std::string &text) {
    return Contains(text, "{") ? GetWeightedReward(text) : std::pair(Parse<int32_t>(text), -1);
}
static Helpers::GenericRewardModel RewardOf(const std::string &key, std::pair<int32_t, int32_t> amount) {
    return {key, amount.first, amount.second >= 0 ? std::optional(amount.second) : std::nullopt};
}

// Returns the plain quantity of a cell and adds its bracketed steps to the dictionary. "5 [1,10]
// [2,{20,30},*]" returns (5, -1), adds 10 to step 1 and 20 with weight 30 to step 2, and clears
// enableSequence because of the "*". A cell with steps alone returns (0, -1), which ReadRewards
// doesn't count as a reward.
std::pair<int32_t, int32_t> Helpers::ProcessVideoAdsRewards(std::string_view rewardStr, const std::string &rewardKey,
                                                            SequenceRewards &sequenceRewardDictionary,
                                                            bool &enableSequence) {
    enableSequence = true;
    std::optional<std::pair<int32_t, int32_t>> amount;
    for (const std::string &token : TokensOf(rewardStr)) {
        if (token.front() != '[') {
            // Two quantities are an error, as spreadsheets may write 1500 as "1,500".
            if (amount)
                throw FormatError("Reward '" + rewardKey + "' has two quantities: " + std::string(rewardStr));
            amount = AmountOf(token);
            continue;
        }
        const std::vector<std::string> parts = PartsOf(std::string_view(token).substr(1, token.size() - 2));
        // Allows "[step,quantity]" and "[step,quantity,*]". Anything else throws, rather than
        // being read as a different reward.
        if (parts.size() < 2 || parts.size() > 3 || (parts.size() == 3 && parts[2] != "*"))
            throw FormatError("A step and its quantity are wanted, not " + token);
        // Appends instead of assigning, as another column of the row may already have put its
        // reward into this step.
        sequenceRewardDictionary[Parse<int32_t>(parts[0])].push_back(RewardOf(rewardKey, AmountOf(parts[1])));
        if (parts.size() == 3)
            enableSequence = false;
    }
    return amount.value_or(std::pair(0, -1));
}

// --- Rows ---

template <typename T>
static void Read(const Dictionary &row, std::string_view column, std::optional<T> &target) {
    Helpers::GetColumnValueCB<T>(row, column, [&](T value) { target = std::move(value); }, false);
}

// Fills the rewards and the sequence of one row. Either stays unset if no cell provides it.
static void ReadRewards(const Dictionary &row, std::string_view placement, Helpers::VideoAdsDataModel &data) {
    std::vector<Helpers::GenericRewardModel> rewards;
    Helpers::SequenceRewards steps;
    bool isEnabled = true;
    for (const auto &[key, column] : EconomyRewardHelper::RewardFormatter::PopulateRewardColumnData(row)) {
        if (!column.isReward || column.columnValue.empty())
            continue;
        // Each cell reports its own flag, so that a later cell without "*" can't undo an earlier
        // one that has it.
        bool enablesSequence = true;
        const auto amount = Helpers::ProcessVideoAdsRewards(column.columnValue, key, steps, enablesSequence);
        // Drops the 0 of cells that have steps only, along with any plain quantity below 1. The
        // steps of such a cell are kept.
        if (amount.first >= 1)
            rewards.push_back(RewardOf(key, amount));
        // A single "*" in any reward cell switches off the sequence of the whole row; its steps
        // are still written.
        isEnabled = isEnabled && enablesSequence;
    }
    // Where a placement gives just one thing, the first reward in the order of the columns is used
    // and the others are dropped.
    if (!rewards.empty()) {
        // These placements give just one thing.
        if (placement == "OOM" || placement == "EXS" || placement == "RUDO")
            data.reward = rewards.front();
        else
            data.rewards = std::move(rewards);
    }
    if (steps.empty())
        return;
    data.sequence = {.enabled = isEnabled, .steps = std::vector<Helpers::VideoAdsRewardsSequenceModel::StepItem>()};
    // The step numbers aren't copied, only the order in which the dictionary yields them. Steps
    // numbered 1 and 5 therefore end up next to each other in the list.
    for (auto &[number, stepRewards] : steps)
        data.sequence->steps->push_back({std::move(stepRewards)});
}

static Helpers::VideoAdsVariationModel VariationOf(const Dictionary &row, std::string_view firstPlacement) {
    Helpers::VideoAdsVariationModel variation;
    Helpers::GetColumnValueCB<int32_t>(row, "order", [&](int32_t value) { variation.order = value; }, true);

    // Targeting, properties and data are created even if their columns set nothing; only the
    // members inside them can stay empty.
    auto &targeting = variation.targeting.emplace();
    Read(row, "minAge", targeting.minAge);
    Read(row, "maxAge", targeting.maxAge);
    Read(row, "beforeLevel", targeting.beforeLevel);
    Read(row, "afterLevel", targeting.afterLevel);

    auto &properties = variation.properties.emplace();
    Read(row, "active", properties.active);
    Read(row, "probability", properties.probability);
    Read(row, "timeInterval", properties.timeInterval);
    Read(row, "viewsPerInterval", properties.viewsPerInterval);
    Read(row, "allowOnFirstSessionOfTheDay", properties.allowOnFirstSessionOfTheDay);

    auto &data = properties.data.emplace();
    Read(row, "minFails", data.minFails);
    Read(row, "inventoryThreshold", data.inventoryThreshold);
    Read(row, "quantity", data.quantity);
    Read(row, "minGoals", data.minGoals);
    Read(row, "minGoalsRemainingPct", data.minGoalsRemainingPct);
    ReadRewards(row, firstPlacement, data);
    return variation;
}

void Helpers::ProcessVideoAdsTemplate(SyncInfo syncInfo, JsonText json, Settings, Logger) {
    // Logs the problem together with the action. Callers return right after it, so the template
    // keeps its placeholder and the changes gathered so far are discarded.
    const auto fail = [&](std::string_view problem) {
        Norvex::Services::GetLogger<Helpers>().Error("{0} in action {1}", problem, syncInfo->ToString());
    };
    FullDeltaRoot root;
    // Later rows may leave out the placement.
    std::string firstPlacement;
    for (const Dictionary &row : syncInfo->rowData) {
        std::string placement = SyncSettings::CellOf(row, "sub_type");
        // Set once, by the first row that names a placement. Rows with a blank cell fall back on
        // this one, not on the row above them.
        if (firstPlacement.empty())
            firstPlacement = placement;
        if (placement.empty())
            placement = firstPlacement;
        if (placement.empty())
            return fail("Missing sub_type");

        // Optionals keep a blank cell apart from an explicit false, and the decisions below depend
        // on that difference.
        std::optional<bool> isActive, isPlacementActive;
        Read(row, "active", isActive);
        Read(row, "placementActive", isPlacementActive);
        const std::string variation = SyncSettings::CellOf(row, "variation");
        // An active row has to say what it activates. With "placementActive" filled in, the row
        // can be about the placement itself and needs no variation.
        if (variation.empty() && isActive.value_or(false) && !isPlacementActive)
            return fail("Missing active variation");

        const std::string path = "videoAdsV2.placements." + placement;
        // A row without a variation switches its placement off, unless "placementActive" says otherwise.
        if (isPlacementActive || variation.empty())
            root.deltas.emplace_back(path + ".active", LevelEditor::ToJson(isPlacementActive.value_or(false)));
        // With a variation named, "placementActive" decides what is written: blank gives the
        // variation only, true gives the switch and the variation, and false gives the switch
        // alone.
        if (isPlacementActive.value_or(true) && !variation.empty())
            root.deltas.emplace_back(path + ".variations." + variation, VariationOf(row, firstPlacement).ToJson());
    }
    *json = Replace(*json, "%configBlob", root.ToJson());
}

// --- JSON ---

std::string Helpers::VideoAdsTargetingModel::ToJson() const {
    return JsonMembers()
        .Add("minAge", minAge)
        .Add("maxAge", maxAge)
        .Add("beforeLevel", beforeLevel)
        .Add("afterLevel", afterLevel)
        .ToJson();
}
// A step carries no number of its own, so its position in the list is all that identifies it.
std::string Helpers::VideoAdsRewardsSequenceModel::StepItem::ToJson() const {
    return JsonMembers().Add("rewards", rewards).ToJson();
}
std::string Helpers::VideoAdsRewardsSequenceModel::ToJson() const {
    return JsonMembers().Add("enabled", enabled).Add("steps", steps).ToJson();
}
std::string Helpers::VideoAdsDataModel::ToJson() const {
    return JsonMembers()
        .Add("rewards", rewards)
        .Add("reward", reward)
        .Add("sequence", sequence)
        .Add("minFails", minFails)
        .Add("inventoryThreshold", inventoryThreshold)
        .Add("quantity", quantity)
        .Add("minGoals", minGoals)
        .Add("minGoalsRemainingPct", minGoalsRemainingPct)
        .ToJson();
}
std::string Helpers::VideoAdsPropertiesModel::ToJson() const {
    return JsonMembers()
        .Add("data", data)
        .Add("active", active)
        .Add("probability", probability)
        .Add("timeInterval", timeInterval)
        .Add("viewsPerInterval", viewsPerInterval)
        .Add("allowOnFirstSessionOfTheDay", allowOnFirstSessionOfTheDay)
        .ToJson();
}
std::string Helpers::VideoAdsVariationModel::ToJson() const {
    return JsonMembers().Add("order", order).Add("targeting", targeting).Add("properties", properties).ToJson();
}

}
