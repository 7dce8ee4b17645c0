#pragma once

#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/LiveOps/ResourceKinds.h"

namespace LevelEditor {

// Which resources are to be deleted: those of a list, those that conditions find, or both.
class PexlarTavroResourceDeletionSettings final : public PexlarCommonURLSettings {
public:
    // Where the resources to delete come from, as bits.
    enum class SearchMode : int32_t { URL = 1, Query = 2 };

    // A search condition: itemId holds its text, in the service's query language.
    struct QueryInfo : EnablableItemInfo {
        enum class LogicalOperator : int32_t { AND, OR };

        using EnablableItemInfo::EnablableItemInfo;

        // Stands between this condition and the next enabled one.
        LogicalOperator nextOperator = LogicalOperator::OR;

        static void Describe(TypeDescription<QueryInfo> type);
    };

    bool Uses(SearchMode mode) const { return (int32_t(searchMode) & int32_t(mode)) != 0; }
    // The ids in the list; empty if searchMode doesn't include the list.
    std::vector<std::string> ListedIds() const;
    // The filter for the service; empty if there is no id or condition to search by.
    std::string Query() const;

    SearchMode searchMode = SearchMode::URL;
    TavroResourceTypeFlags resourceTypes = TavroResourceTypeFlags::AllExceptCohorts;
    int32_t searchLimit = 100;
    std::vector<QueryInfo> searchQueries;

    static void Describe(TypeDescription<PexlarTavroResourceDeletionSettings> type);
};

}
