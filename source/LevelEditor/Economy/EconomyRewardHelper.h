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

// The columns in which planners write what an offer costs and gives. Sheets are read with them, and reports written.
class EconomyRewardHelper final : public PexlarUtils::IGSheetColumnHeaderProvider {
public:
    // Between the parts of a row's key, see RewardFormatter.
    static constexpr std::string_view TEST_ACTION_DELIMITER = "$*$*";

    // One table for the whole process: it holds one row at a time, which is read before the next one comes.
    class RewardFormatter {
    public:
        static constexpr std::string_view COL_SKU = "SKU";
        static constexpr std::string_view COL_STOREKIT_SKU = "Other SKU Info";
        static constexpr std::string_view COL_IAP_COST = "IAP Cost";

        struct ColumnInfo {
            // What people read.
            std::string columnName;
            std::string columnValue;
            // Sheets have it too.
            bool doGSheetColumnMapping = true;
            bool isReward = true;
        };
        // By the keys of rewards, in the order of all reports.
        using ColumnTable = Tavro::OrderedMap<ColumnInfo>;
        static ColumnTable &rewardColumnData();

        // The table with the values of this row alone. It names columns by their names or by their keys.
        static const ColumnTable &PopulateRewardColumnData(const Dictionary &dataRow);

        // What a row of a report is about; without one all its cells are empty.
        using RewardItem =
            std::variant<std::monostate, const Tarrowby::HardStoreItem *, const Tarrowby::RiraConfigBuyOneOffer *,
                         const Tarrowby::RiraConfigBuyAllOffer *>;
        // The cells of rows by the keys of their columns: "ACTION$*$*SKU", and behind that "$*$*(NOTE)" for store items
        // that have a note.
        using SkuValues = Tavro::OrderedMap<Tavro::OrderedMap<std::string>>;
        using RewardLogger = std::function<void(std::string_view message, Kelvane::CommonSdk::LogLevel level)>;

        // The names of all columns, with tabs between them.
        static const std::string &GetHeader();
        // A tab before each cell. The first of the further values is the note of a store item, the number of a single
        // offer, or a boxed std::vector<RewardModel> for the offer of everything. A row whose key is there already is a
        // DuplicateKeyError.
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
