/*
 * Turns offers into report rows by way of one static table of columns, whose order fixes the order
 * of the headings, of the sheet's columns and of the cells. GetRewardRow empties the table, fills
 * in the offer's data and rewards, and has AppendDataRow read the cells out again, both as text
 * and, on request, as a keyed entry for the comparison. PopulateRewardColumnData writes a sheet's
 * row into the same table, so its result lasts only until the next row is handled.
 */
#include "LevelEditor/Economy/EconomyRewardHelper.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/LiveEvents/Lemonade/RiraQuestModel.h"

namespace LevelEditor {

using Formatter = EconomyRewardHelper::RewardFormatter;
using Kelvane::CommonSdk::LogLevel;
using Norvex::RewardModel;

// --- Columns ---

Formatter::ColumnTable &Formatter::rewardColumnData() {
    // Built on the first call and kept for the whole run. Later calls change the cells, while the
    // columns and their order stay.
    static ColumnTable table = [] {
        ColumnTable columns;
        // The two flags are doGSheetColumnMapping and isReward. These three columns aren't
        // rewards, and the second one appears in reports only.
        columns[COL_SKU] = ColumnInfo{std::string(COL_SKU), "", true, false};
        columns[COL_STOREKIT_SKU] = ColumnInfo{std::string(COL_STOREKIT_SKU), "", false, false};
        columns[COL_IAP_COST] = ColumnInfo{std::string(COL_IAP_COST), "", true, false};
        // The first text is matched against RewardModel::Key, the second is the heading in sheets
        // and reports. A reward without an entry here gets no cell, just a warning. A new entry
        // adds a column to both the reports and the expected sheets.
        static constexpr std::pair<const char *, const char *> rewards[]{
            {"Coins", "Coins"},
            {"DailySpins", "DailySpins"},
            {"baking_challenge_opt_in", "baking_challenge_opt_in"},
            {"BombBreakerBooster", "Bomb"},
            {"PlusFiveMovesBooster", "Plus 5 Moves"},
            {"RainbowCakeBooster", "Rainbow Cake"},
            {"RowBreakerBooster", "Row Breaker"},
            {"ColumnBreakerBooster", "Column Breaker"},
            {"CrossBreakerBooster", "X Breaker"},
            {"DbPlusXMovesBooster", "DbPlusXMovesBooster"},
            {"SpoonBooster", "Wooden Spoon"},
            {"RollingPinBooster", "Rolling Pin"},
            {"PastryBagBooster", "Pastry Bag"},
            {"OvenMittBooster", "Oven Mitt"},
            {"UnlimitedLives", "Unlimited Lives (min)"},
            {"UnlimitedCross", "Unlimited X-Breaker (min)"},
            {"UnlimitedBomb", "Unlimited Bomb (min)"},
            {"UnlimitedColumn", "Unlimited Column Breaker (min)"},
            {"UnlimitedRow", "Unlimited Row Breaker (min)"},
            {"UnlimitedRainbow", "Unlimited Rainbow (min)"},
            {"BingoV2SpinTokenReward", "Bingo Token"},
            {"hint_word_guess", "Buzz Token"},
        };
        for (const auto &[key, name] : rewards)
            columns[key] = ColumnInfo{name};
        return columns;
    }();
    return table;
}

// Gives the headings to read from a sheet: the default names, then the additional ones, then those
// of the table. Both results are rebuilt from scratch, so repeated calls don't pile up names.
void EconomyRewardHelper::SetupColumnHeaderNames(const std::vector<std::string> &additionalColumns,
                                                 std::vector<std::string> &valColNames) {
    keysByName.clear();
    valColNames = defaultNames;
    valColNames.insert(valColNames.end(), additionalColumns.begin(), additionalColumns.end());
    for (const auto &[key, column] : Formatter::rewardColumnData()) {
        if (!column.doGSheetColumnMapping)
            continue;
        valColNames.push_back(column.columnName);
        // Leads from the heading back to the key, for example from "Bomb" to "BombBreakerBooster".
        // Default and additional names get no entry, so readers of this map pass over them.
        keysByName[column.columnName] = key;
    }
}

void Formatter::ResetDataRow() {
    // Empties the cells but keeps the columns, since AppendDataRow writes a cell for every column,
    // filled or not.
    for (auto &[key, column] : rewardColumnData())
        column.columnValue.clear();
}

const Formatter::ColumnTable &Formatter::PopulateRewardColumnData(const Dictionary &dataRow) {
    ResetDataRow();
    ColumnTable &table = rewardColumnData();
    for (const auto &[name, cell] : dataRow) {
        const std::string text(cell.IsText() ? cell.AsText() : "");
        // Tries the name as a key first and then as a heading: "BombBreakerBooster" and "Bomb"
        // fill the same cell. If a row has both, the later one stays. Names that match neither way
        // are ignored.
        if (ColumnInfo *const column = table.Find(name))
            column->columnValue = text;
        const auto named =
            std::ranges::find_if(table, [&](const auto &entry) { return entry.second.columnName == name; });
        if (named != table.end())
            named->second.columnValue = text;
    }
    return table;
}

// --- Reports ---

const std::string &Formatter::GetHeader() {
    // Can be cached because the headings don't change once the table exists. Unlike the rows, this
    // text has no tab at its start.
    static const std::string cachedHeader = [] {
        std::vector<std::string> names;
        for (const auto &[key, column] : rewardColumnData())
            names.push_back(column.columnName);
        return Join("\t", names);
    }();
    return cachedHeader;
}

// Lets AddRewardList take rewards from different kinds of containers. The pointers lead into the
// given container, so they must be used while it lives and is unchanged.
template <typename Rewards>
static std::vector<const RewardModel *> PointersTo(const Rewards &rewards) {
    std::vector<const RewardModel *> pointers;
    for (const RewardModel &reward : rewards)
        pointers.push_back(&reward);
    return pointers;
}

std::string Formatter::GetRewardRow(const RewardItem &rewardItem, SkuValues *skuValueDictionary,
                                    const TavroAction &parentAction, const RewardLogger &logger,
                                    const std::vector<Value> &additionalParams) {
    // The table still holds the previous row. Without this, rewards that the new offer lacks would
    // show the old amounts.
    ResetDataRow();
    const auto fill = [&](const std::string &sku, const std::string &info, const std::string &price,
                          const auto &rewards) {
        ColumnTable &table = rewardColumnData();
        table[COL_SKU].columnValue = sku;
        table[COL_STOREKIT_SKU].columnValue = info;
        table[COL_IAP_COST].columnValue = price;
        AddRewardList(PointersTo(rewards), logger);
    };
    // An empty value stands in if the caller gives no parameters.
    const Value first = additionalParams.empty() ? Value() : additionalParams.front();
    std::string note;
    if (const auto *const item = std::get_if<const Tarrowby::HardStoreItem *>(&rewardItem)) {
        // The note becomes part of the row's key and tells apart store items of one action that
        // share a SKU. Quest offers leave it empty.
        if (!additionalParams.empty())
            note = Convert<std::string>(first);
        // Store items carry their price, whereas the quest offers below have theirs read from the
        // SKU.
        fill((*item)->storekitSku, (*item)->ProductId, ToText((*item)->price, "F2"), (*item)->Rewards);
    } else if (const auto *const one = std::get_if<const Tarrowby::RiraConfigBuyOneOffer *>(&rewardItem)) {
        fill((*one)->sku, "BuyOneOffer_" + Convert<std::string>(first), ParsePriceFromSku((*one)->sku),
             (*one)->rewards);
    } else if (const auto *const all = std::get_if<const Tarrowby::RiraConfigBuyAllOffer *>(&rewardItem)) {
        // The offer itself brings no rewards to this row; the caller passes the sum of the single
        // offers. If the value holds something else, the reward cells stay empty.
        const auto *const rewards = first.Unbox<std::vector<RewardModel>>();
        fill((*all)->sku, "BuyAllOffer", ParsePriceFromSku((*all)->sku),
             rewards ? *rewards : std::vector<RewardModel>());
    }
    return AppendDataRow(skuValueDictionary, parentAction, note);
}

// Sets each cell rather than adding to it, so of two rewards with the same key the last one shows.
// Sums have to be formed beforehand, as ParseQuestReward does.
void Formatter::AddRewardList(std::span<const RewardModel *const> rewards, const RewardLogger &logger) {
    for (const RewardModel *const reward : rewards) {
        if (ColumnInfo *const column = rewardColumnData().Find(reward->Key))
            column->columnValue = ToText(reward->Quantity);
        else if (logger)
            logger("Reward column '" + reward->Key + "' not found in rewardColumnData.", LogLevel::Warn);
    }
}

// Reads the price from the name of a product: "shop.bundle.4_99" costs 4.99.
std::string Formatter::ParsePriceFromSku(std::string_view sku) {
    // Only the part after the last dot counts. A name without a dot gives "-1.00", and one whose
    // last part is no number, such as "shop.bundle", gives "0.00".
    const size_t dot = sku.rfind('.');
    const std::string price = dot == std::string_view::npos ? "-1" : Replace(sku.substr(dot + 1), "_", ".");
    return ToText(TryParse<double>(price).value_or(0), "F2");
}

std::string Formatter::AppendDataRow(SkuValues *skuValueDictionary, const TavroAction &parentAction,
                                     const std::string &note) {
    std::string text;
    Tavro::OrderedMap<std::string> cells;
    // Follows the order of the table, as GetHeader does, so cells and headings line up. Empty
    // cells are written too.
    for (const auto &[key, column] : rewardColumnData()) {
        cells[key] = column.columnValue;
        text += "\t" + column.columnValue;
    }
    if (skuValueDictionary) {
        const std::string delimiter(TEST_ACTION_DELIMITER);
        // ReadPlan builds its keys in the same way, for example "db_a$*$*s1$*$*(0)" for the note
        // "0". A change here has to be made there as well.
        std::string key = parentAction.Name.value_or("") + delimiter + cells[COL_SKU];
        if (!note.empty())
            key += delimiter + "(" + note + ")";
        // Two quest offers of one action with the same SKU end up here, as they have no note.
        // Throwing keeps the second from replacing the first unnoticed.
        if (skuValueDictionary->contains(key))
            throw DuplicateKeyError("There are two rows for " + key);
        (*skuValueDictionary)[key] = std::move(cells);
    }
    return text;
}

}
