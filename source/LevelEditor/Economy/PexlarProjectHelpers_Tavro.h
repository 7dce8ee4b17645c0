#pragma once

#include "Engine/Rewards/WeightedRewardModel.h"
#include "LevelEditor/Economy/EconomyRewardHelper.h"
#include "LevelEditor/Economy/JsonText.h"
#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"

namespace LevelEditor {

class CentralizedRewardsSyncSettings;

// Fills the templates of the live configuration's actions, such as sales, from a sheet's rows. The schemas in the
// workbench's configuration name these functions. If one throws, or leaves a placeholder, no action is made.
class PexlarProjectHelpers_Tavro {
public:
    using SyncInfo = std::shared_ptr<PexlarTavroGSheetSyncSettings::ActionSyncInfo>;
    using JsonText = std::shared_ptr<std::string>;
    using Settings = Ref<PexlarTavroGSheetSyncSettings>;
    using Logger = PexlarTavroGSheetSyncSettings::LogAction;

    static const Norvex::LogOptions LogOptionWarningParent;
    static const Norvex::LogOptions LogOptionErrorParent;

    // Replaces "%deltas" in the JSON by a list with [path, value] for each spreadsheet row in syncInfo.
    static void ProcessConfigChange(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);

    // --- Spreadsheet cells ---

    struct GenericRewardModel {
        std::string key;
        int32_t quantity = 0;
        std::optional<int32_t> weight;

        std::string ToJson() const;
    };

    // Calls back with the cell as a bool ("TRUE"), int32_t, Decimal or text. Skips missing columns, and empty cells
    // unless they are required: then they read as 0, false or "". Throws if a number is expected and the cell holds
    // other text.
    template <typename T>
    static void GetColumnValueCB(const Dictionary &dataRow, std::string_view colName,
                                 const std::function<void(T value)> &callback, bool required);
    // Reads the row's cells for rewards. Each has a quantity, or a quantity and a weight: "500" or "{3,40}". Anything
    // else throws, such as "1,500": players pay for what stands there.
    static std::vector<GenericRewardModel> ProcessGSheetRewardRow(const Dictionary &rowData);

    // --- Configuration changes ---

    // Values to set in the configuration, as pairs of a path and the value's JSON.
    struct FullDeltaRoot {
        std::vector<std::pair<std::string, std::string>> deltas;

        std::string ToJson() const;
    };

    // --- Video adverts ---

    struct VideoAdsTargetingModel {
        std::optional<int32_t> minAge, maxAge, beforeLevel, afterLevel;

        std::string ToJson() const;
    };
    struct VideoAdsRewardsSequenceModel {
        struct StepItem {
            std::vector<GenericRewardModel> rewards;

            std::string ToJson() const;
        };

        bool enabled = false;
        std::optional<std::vector<StepItem>> steps;

        std::string ToJson() const;
    };
    struct VideoAdsDataModel {
        std::optional<std::vector<GenericRewardModel>> rewards;
        std::optional<GenericRewardModel> reward;
        std::optional<VideoAdsRewardsSequenceModel> sequence;
        std::optional<int32_t> minFails, inventoryThreshold, quantity, minGoals;
        std::optional<Decimal> minGoalsRemainingPct;

        std::string ToJson() const;
    };
    struct VideoAdsPropertiesModel {
        std::optional<VideoAdsDataModel> data;
        std::optional<bool> active;
        std::optional<Decimal> probability;
        std::optional<int32_t> timeInterval, viewsPerInterval, allowOnFirstSessionOfTheDay;

        std::string ToJson() const;
    };
    struct VideoAdsVariationModel {
        int32_t order = -1;
        std::optional<VideoAdsTargetingModel> targeting;
        std::optional<VideoAdsPropertiesModel> properties;

        std::string ToJson() const;
    };
    // The rewards of a sequence's steps, by their numbers.
    using SequenceRewards = std::map<int32_t, std::vector<GenericRewardModel>>;

    // Replaces "%configBlob" in the JSON by changes to the placements of video ads. Each spreadsheet row in syncInfo
    // sets a variation of one placement, switches that placement on or off, or both.
    static void ProcessVideoAdsTemplate(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);
    // Reads a quantity and the steps of a sequence: "100,[1,50],[2,{80,10}]" is a quantity of 100, 50 in step 1, and 80
    // with a weight of 10 in step 2. Returns the quantity and its weight, which is -1 if there is none. A star, as in
    // "[1,50,*]", switches the whole sequence off. Throws a FormatError for two quantities: "1,500" may mean 1500.
    static std::pair<int32_t, int32_t> ProcessVideoAdsRewards(std::string_view rewardStr, const std::string &rewardKey,
                                                              SequenceRewards &sequenceRewardDictionary,
                                                              bool &enableSequence);

    // --- Central rewards ---

    static constexpr std::string_view CRS_MAIN_KEY = "centralizedRewards";
    static constexpr std::string_view CRS_FALLBACKS_KEY = "fallbacks";
    static constexpr std::string_view CRS_LIST_TABLES_KEY = "payoutListTables";
    static constexpr std::string_view CRS_WEIGHTED_TABLES_KEY = "payoutTables";
    static constexpr std::string_view CRS_TABLE_TYPE_LIST = "List";
    static constexpr std::string_view CRS_TABLE_TYPE_WEIGHTED = "Weighted";
    static constexpr std::string_view CRS_COL_TABLE_NAME = "table_name";
    static constexpr std::string_view CRS_COL_TABLE_TYPE = "table_type";
    static constexpr std::string_view CRS_COL_TABLE_REFS = "table_references";
    static constexpr std::string_view CRS_COL_TABLE_WEIGHTS = "weights";
    static constexpr std::string_view CRS_COL_TABLE_ASSETS = "asset_key";

    struct CentralRewardTableInfo {
        // "PLT_NAME" for a list, and "PWT_NAME" for a weighted table.
        std::string prefixedTableName;
        std::string tableType;
        Dictionary rowData;
    };
    using CentralRewardTables = Tavro::OrderedMap<CentralRewardTableInfo>;

    // Replaces "%configBlob" by the settings' fallback rewards and the payout tables, one from each row of the sheet.
    // The settings must be a CentralizedRewardsSyncSettings. A table may refer to others.
    static void ProcessCentralRewards(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);
    // Returns the tables, one from each of the sheet's rows, with their names as keys. If valid rows have the same
    // name, only the first one is used.
    static CentralRewardTables PreprocessCentralRewardsDataRows(const SyncInfo &syncInfo, const Logger &logger);
    // Returns the table as the live configuration holds it. Payout is RewardModel for a list, and WeightedRewardModel
    // for a weighted table.
    template <typename Payout>
    static Dictionary ProcessCentralRewardsTable(const CentralRewardTableInfo &table,
                                                 const CentralizedRewardsSyncSettings &settings,
                                                 const CentralRewardTables &tables, const Logger &logger);
    template <typename Payout>
    static void ProcessCentralRewardsPayouts(const Dictionary &row, std::vector<Payout> &payouts,
                                             const CentralRewardTables &tables, const Logger &logger);
    static void ProcessCentralRewardsTableAssets(const Dictionary &row, const List &assets,
                                                 const CentralizedRewardsSyncSettings &settings, const Logger &logger);

    // --- Offers ---

    // The column that tells the offers of one action apart, such as "left" and "right".
    static constexpr std::string_view COL_OFFER_NUM = "offernum";

    struct StoreRewardModel {
        std::string key;
        Dictionary data;
        int32_t quantity = 0;

        std::string ToJson() const;
    };
    // What the sheet's column "Json Data" holds for this template.
    struct DualRewardsTemplateData {
        std::string value_times_left, value_times_right, theme_key, showAreYouSure, maxPopupCoolDownMs;
        std::string freq, until, dtstart, interval, duration;

        static void Describe(TypeDescription<DualRewardsTemplateData> type);
    };
    struct BuildABundleTemplateData {
        std::string id, StaticRewardKey;
        int32_t duration = 0;
        int64_t starttime_unix = 0;
        std::string starttime;
        std::vector<std::string> reward_order;

        static void Describe(TypeDescription<BuildABundleTemplateData> type);
    };
    struct RiraTemplateData {
        std::string id, showAreYouSure, percentageOffBadgeValue, originalDisplayPriceValue, valueMultiplierBadgeValue;
        std::string unlockTimeMS, recurrenceStart, recurrenceDays, count;

        static void Describe(TypeDescription<RiraTemplateData> type);
    };

    // These two fill a template for three offers. All three get their data from the first row in syncInfo.
    static void ProcessDifficultyRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);
    static void ProcessDBRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);
    // Fills the template for two offers side by side, with a row for each.
    static void ProcessDualRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);
    // Fills the template for a bundle that has one fixed reward, and others that the buyer chooses from a shelf.
    static void ProcessBuildABundleTemplate(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);
    // Fills a quest's template from the sheet's rows: one for each offer, and "Buy All" for all offers together.
    static void ProcessRiraRewardsTemplate(SyncInfo syncInfo, JsonText json, Settings settings, Logger logger);

    static void Describe(TypeDescription<PexlarProjectHelpers_Tavro> type);

private:
    using DataPair = std::pair<std::string_view, Value>;
    // Gives each reward the data that dataByKey has for its key, or else defaultData.
    static void _ProcessStoreRewardsTemplate(const SyncInfo &syncInfo, std::string &json, const DataPair &defaultData,
                                             const std::map<std::string_view, DataPair> &dataByKey = {});
};

}
