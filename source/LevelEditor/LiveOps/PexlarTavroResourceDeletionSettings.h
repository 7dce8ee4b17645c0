#pragma once

#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/LiveOps/ResourceKinds.h"

namespace LevelEditor {

// Which resources are to be deleted: those of a list, those that conditions find, or both.
class PexlarTavroResourceDeletionSettings final : public PexlarCommonURLSettings {
public:
    // Bits.
    enum class SearchMode : int32_t { URL = 1, Query = 2 };

    // The item's id is the condition, in the service's language.
    struct QueryInfo : EnablableItemInfo {
        enum class LogicalOperator : int32_t { AND, OR };

        using EnablableItemInfo::EnablableItemInfo;

        // Before the next condition that counts.
        LogicalOperator nextOperator = LogicalOperator::OR;

        static void Describe(TypeDescription<QueryInfo> type);
    };

    bool Uses(SearchMode mode) const { return (int32_t(searchMode) & int32_t(mode)) != 0; }
    // Of the list; none where it doesn't count.
    std::vector<std::string> ListedIds() const;
    // What the service is asked for; empty where nothing would be.
    std::string Query() const;

    SearchMode searchMode = SearchMode::URL;
    TavroResourceTypeFlags resourceTypes = TavroResourceTypeFlags::AllExceptCohorts;
    int32_t searchLimit = 100;
    std::vector<QueryInfo> searchQueries;

    static void Describe(TypeDescription<PexlarTavroResourceDeletionSettings> type);
};

}
