#pragma once

#include "CommonSdk/Logging/LogInfo.h"
#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/LiveOps/ResourceKinds.h"

#include <variant>

namespace Norvex {
struct RewardModel;
}
namespace Tarrowby {
class HardStoreItem;
struct RiraConfigBuyAllOffer;
struct RiraConfigBuyOneOffer;
}

namespace LevelEditor {

// The columns in planning sheets and reports that tell what an offer costs and gives.
class EconomyRewardHelper final : public PexlarUtils::IGSheetColumnHeaderProvider {
public:
    // Separates the parts of a row's key, see RewardFormatter.
    static constexpr std::string_view TEST_ACTION_DELIMITER = "$*$*";

    // Formats one row at a time. All rows use the same table, so each has to be read before the next one is formatted.
    class RewardFormatter {
    public:
        static constexpr std::string_view COL_SKU = "SKU";
        static constexpr std::string_view COL_STOREKIT_SKU = "Other SKU Info";
        static constexpr std::string_view COL_IAP_COST = "IAP Cost";

        struct ColumnInfo {
            // The heading and the cell, as people read them.
            std::string columnName;
            std::string columnValue;
            // Whether the column is in planning sheets, too, not only in reports.
            bool doGSheetColumnMapping = true;
            bool isReward = true;
        };
        // The columns by the keys of rewards, in the order in which reports show them.
        using ColumnTable = Tavro::OrderedMap<ColumnInfo>;
        static ColumnTable &rewardColumnData();

        // Fills the cells of rewardColumnData() from the row, and empties all others. The row names columns by their
        // names or by their keys.
        static const ColumnTable &PopulateRewardColumnData(const Dictionary &dataRow);

        // The offer that a row of a report shows. With std::monostate all cells are empty.
        using RewardItem =
            std::variant<std::monostate, const Tarrowby::HardStoreItem *, const Tarrowby::RiraConfigBuyOneOffer *,
                         const Tarrowby::RiraConfigBuyAllOffer *>;
        // Rows by their keys, each with its cells by the keys of their columns. The key of a row is "ACTION$*$*SKU",
        // followed by "$*$*(NOTE)" for store items that have a note.
        using SkuValues = Tavro::OrderedMap<Tavro::OrderedMap<std::string>>;
        using RewardLogger = std::function<void(std::string_view message, Kelvane::CommonSdk::LogLevel level)>;

        // The names of all columns, with tabs between them.
        static const std::string &GetHeader();
        // Returns the row's cells, with a tab before each. The first of additionalParams is the note for a
        // HardStoreItem, the offer's number for a RiraConfigBuyOneOffer, and a boxed std::vector<RewardModel> for a
        // RiraConfigBuyAllOffer. Throws a DuplicateKeyError if the dictionary has the row's key already.
        static std::string GetRewardRow(const RewardItem &rewardItem, SkuValues *skuValueDictionary,
                                        const TavroAction &parentAction, const RewardLogger &logger = nullptr,
                                        const std::vector<Value> &additionalParams = {});

    private:
        static void ResetDataRow();
        static void AddRewardList(std::span<const Norvex::RewardModel *const> rewards, const RewardLogger &logger);
        static std::string ParsePriceFromSku(std::string_view sku);
        static std::string AppendDataRow(SkuValues *skuValueDictionary, const TavroAction &parentAction,
                                         const std::string &note);
    };

    const std::map<std::string, std::string> &physicalColumnNameToLogicalKeyMap() const override { return keysByName; }
    const std::vector<std::string> &defaultColumnNames() const { return defaultNames; }
    void SetupColumnHeaderNames(const std::vector<std::string> &additionalColumns,
                                std::vector<std::string> &valColNames) override;

private:
    std::map<std::string, std::string> keysByName;
    const std::vector<std::string> defaultNames{"action_name", "sub_type"};
};

}
