/*
 * Builds the JSON for central rewards from the rows of a sheet and the fallbacks in the settings,
 * and puts it into a template in place of "%configBlob". ProcessCentralRewards first has
 * PreprocessCentralRewardsDataRows collect the tables by name, and only then builds each one,
 * because a table can refer to others that stand further down in the sheet.
 * ProcessCentralRewardsTable joins a table's payouts and assets into one tree. Unknown references,
 * asset keys and table types are logged and left out, while settings of the wrong type or a
 * fallback without a reward throw.
 */
#include "Foundation/Format.h"
#include "LevelEditor/Economy/EconomyAssetSyncSettings.h"
#include "LevelEditor/Economy/PexlarProjectHelpers_Tavro.h"

namespace LevelEditor {

using Helpers = PexlarProjectHelpers_Tavro;
using SyncSettings = PexlarTavroGSheetSyncSettings;
using Norvex::RewardModel;
using Norvex::WeightedRewardModel;

static List GetToInfos(const std::vector<Norvex::ToRewardInfo> &toRewards) {
    List entries;
    for (const auto &[reward, ratio] : toRewards) {
        // Throws instead of skipping the entry, so an incomplete fallback stops the whole export.
        if (!reward)
            throw InvalidOperationError("A fallback names no reward");
        // The ratio as people write it, without the further digits of a float.
        entries.Add(Dictionary{{"tKey", reward->Key()}, {"ratio", Parse<double>(ToText(ratio))}});
    }
    return entries;
}

// Reads fromReward without a check; ProcessCentralRewards calls this just for infos that pass
// IsValid.
static Dictionary FallbackOf(const Norvex::RewardService::FallbackInfo &info) {
    const Dictionary fallback{{"fKey", info.fromReward->Key()}, {"toInfo", GetToInfos(info.defaultToRewards)}};
    // The format allows only one "ctx", so Add throws if there is a second context.
    for (const auto &[context, toRewards] : info.contexts)
        fallback.Add("ctx", Dictionary{{"ctxType", context}, {"toInfo", GetToInfos(toRewards)}});
    return fallback;
}

void Helpers::ProcessCentralRewards(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger) {
    // The cast also gives null if there are no settings at all, so that case throws as well.
    const auto *const rewardSettings = dynamic_cast<const CentralizedRewardsSyncSettings *>(settings.Get());
    if (!rewardSettings)
        throw ArgumentError("Central rewards need CentralizedRewardsSyncSettings");
    List fallbacks, listTables, weightedTables;
    for (const auto &info : rewardSettings->rewardFallbackInfos) {
        if (info.IsValid())
            fallbacks.Add(FallbackOf(info));
    }
    const CentralRewardTables tables = PreprocessCentralRewardsDataRows(syncInfo, logger);
    for (const auto &[name, table] : tables) {
        // The other branch can only be a weighted table, since preprocessing keeps no other types.
        if (table.tableType == CRS_TABLE_TYPE_LIST)
            listTables.Add(ProcessCentralRewardsTable<RewardModel>(table, *rewardSettings, tables, logger));
        else
            weightedTables.Add(ProcessCentralRewardsTable<WeightedRewardModel>(table, *rewardSettings, tables, logger));
    }
    const Dictionary main{
        {CRS_FALLBACKS_KEY, fallbacks}, {CRS_LIST_TABLES_KEY, listTables}, {CRS_WEIGHTED_TABLES_KEY, weightedTables}};
    // The tables become JSON text first, and that text is the value under CRS_MAIN_KEY in the
    // root, whose own JSON then goes into the template.
    const FullDeltaRoot root{{{std::string(CRS_MAIN_KEY), Json::Stringify(main)}}};
    *json = Replace(*json, "%configBlob", root.ToJson());
}

// Maps the plain table names, as references use them, to their type, row and prefixed name. The
// first usable row of a name wins, and later rows with that name are ignored without a warning.
Helpers::CentralRewardTables Helpers::PreprocessCentralRewardsDataRows(const SyncInfo &syncInfo, const Logger &logger) {
    CentralRewardTables tables;
    for (const Dictionary &row : syncInfo->rowData) {
        const std::string name = SyncSettings::CellOf(row, CRS_COL_TABLE_NAME),
                          type = SyncSettings::CellOf(row, CRS_COL_TABLE_TYPE);
        if (name.empty() || tables.contains(name))
            continue;
        // A list table "daily" becomes "PLT_daily", a weighted one "PWT_daily". A row with a bad
        // type is not stored, so a later row with the same name can still define the table.
        if (type == CRS_TABLE_TYPE_LIST || type == CRS_TABLE_TYPE_WEIGHTED)
            tables[name] = {(type == CRS_TABLE_TYPE_LIST ? "PLT_" : "PWT_") + name, type, row};
        else
            logger(Format("Missing or invalid {0} for table {1} in action {2}", CRS_COL_TABLE_TYPE, name,
                          syncInfo->ToString()),
                   LogOptionWarningParent);
    }
    return tables;
}

static Dictionary ToTree(const RewardModel &payout) {
    return {{"key", payout.Key}, {"quantity", payout.Quantity}, {"data", payout.Data}};
}
static Dictionary ToTree(const WeightedRewardModel &payout) {
    // The cast picks the overload for the base type; without it, this function would call itself
    // without end.
    const Dictionary tree = ToTree(static_cast<const RewardModel &>(payout));
    tree.Set("weight", payout.weight);
    tree.Set("repeatable", payout.repeatable);
    return tree;
}

template <typename Payout>
Dictionary Helpers::ProcessCentralRewardsTable(const CentralRewardTableInfo &table,
                                               const CentralizedRewardsSyncSettings &settings,
                                               const CentralRewardTables &tables, const Logger &logger) {
    std::vector<Payout> payouts;
    ProcessCentralRewardsPayouts(table.rowData, payouts, tables, logger);
    List payoutTrees, assets;
    for (const Payout &payout : payouts)
        payoutTrees.Add(ToTree(payout));
    ProcessCentralRewardsTableAssets(table.rowData, assets, settings, logger);
    // "Key" is the prefixed name, the same one that payouts of other tables use to refer to this
    // table.
    return {{"payouts", payoutTrees},
            {"Assets", assets},
            {"Key", table.prefixedTableName},
            {"allowDuplicates", true},
            {"applyQuantityToItem", false}};
}

// Adds the payouts for referenced tables first, then those for the rewards in the row itself.
// Problems are logged, and the rest of the row is still used.
template <typename Payout>
void Helpers::ProcessCentralRewardsPayouts(const Dictionary &row, std::vector<Payout> &payouts,
                                           const CentralRewardTables &tables, const Logger &logger) {
    constexpr bool isWeighted = std::same_as<Payout, WeightedRewardModel>;
    const std::string name = SyncSettings::CellOf(row, CRS_COL_TABLE_NAME);
    const auto warn = [&](const std::string &problem) { logger(problem, LogOptionWarningParent); };
    const auto add = [&](const std::string &key, int32_t quantity, int32_t weight) {
        // The two payout types have different constructors, so the branch is chosen at compile
        // time. A list table drops the weight.
        if constexpr (isWeighted)
            payouts.emplace_back(RewardModel(key, quantity), weight);
        else
            payouts.emplace_back(key, quantity);
    };

    std::vector<std::string> references = SplitNonEmpty(SyncSettings::CellOf(row, CRS_COL_TABLE_REFS), ",");
    // One zero for each reference, so that weights[index] is valid for list tables too, which do
    // not read the weights column.
    std::vector<int32_t> weights(references.size());
    if (isWeighted && !references.empty()) {
        weights.clear();
        for (const std::string &weight : SplitNonEmpty(SyncSettings::CellOf(row, CRS_COL_TABLE_WEIGHTS), ","))
            weights.push_back(Parse<int32_t>(weight));
        // Weights belong to references by position, so "a,b" with "3,1" gives a the weight 3 and b
        // the weight 1. With "3" alone it is unclear which one is meant, so both references are
        // dropped, but not the rewards in the row.
        if (weights.size() != references.size()) {
            warn(Format("Table {0} has {1} references, but {2} weights; its references are left out", name,
                        references.size(), weights.size()));
            references.clear();
        }
    }
    for (size_t index = 0; index < references.size(); ++index) {
        // Trimmed so that "a, b" finds b as well. An unknown reference is passed over together
        // with its weight, so the others keep theirs.
        const std::string reference = Trim(references[index]);
        if (const CentralRewardTableInfo *const table = tables.Find(reference))
            add(table->prefixedTableName, 1, weights[index]);
        else
            warn("Invalid table reference " + reference + " in table " + name);
    }
    for (const GenericRewardModel &reward : ProcessGSheetRewardRow(row)) {
        // Tests whether there is a weight, not its value: a weight of 0 is accepted, a missing one
        // is not. List tables need none.
        if (!isWeighted || reward.weight)
            add(reward.key, reward.quantity, reward.weight.value_or(0));
        else
            warn("Invalid weight in table " + name + " for reward " + reward.key);
    }
}

// Adds the assets that the settings hold under the row's asset key. An empty key means no assets
// and is not logged. An unknown key is logged, and the table is still written, with an empty list.
void Helpers::ProcessCentralRewardsTableAssets(const Dictionary &row, const List &assets,
                                               const CentralizedRewardsSyncSettings &settings, const Logger &logger) {
    const std::string key = SyncSettings::CellOf(row, CRS_COL_TABLE_ASSETS);
    if (key.empty())
        return;
    const auto found = std::ranges::find(settings.rewardTableAssetInfos, key,
                                         &CentralizedRewardsSyncSettings::RewardTableAssetInfo::asset_key);
    if (found == settings.rewardTableAssetInfos.end())
        return logger("Asset key " + key + " not found in settings for action with table " +
                          SyncSettings::CellOf(row, CRS_COL_TABLE_NAME),
                      LogOptionWarningParent);
    for (const auto &[assetKey, asset] : found->assets)
        assets.Add(Dictionary{{"Key", assetKey},
                              {"Value", Dictionary{{"guid", asset.GUID()}, {"subAssetName", asset.SubAssetName()}}}});
}

}
