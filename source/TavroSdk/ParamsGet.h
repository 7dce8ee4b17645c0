#pragma once

#include "Foundation/Uri.h"
#include "TavroSdk/Records/ServiceDocuments.h"

namespace Kelvane::TavroSdk {

// What is asked of the service, and how much of it. An empty text is none.
struct ParamsGet {
    // Modifications as testers see them.
    bool isQA = false;
    // Only what was last changed with this client's key. Before the key's identity is known it has no effect.
    bool selfOnly = false;
    // For lists a filter in the service's language, for a single resource its id.
    std::string query;
    std::string order;
    int32_t offset = 0;
    int32_t limit = 10;
    // In milliseconds. Less than one stands for that of the settings.
    int32_t timeout = -1;

    // Adds the parameters of a list.
    void BuildQuery(UriBuilder &address, const TavroMe *me) const;

    // The filter for resources with one of these values, such as "id IN ('m1','o''hara')"; without any it is empty.
    static std::string ToSqlQueryFindByColumn(const std::vector<std::string> &itemsToFind,
                                              std::string_view columnName = COLUMN_ID);
    static std::string ToSqlQueryFindByState(const std::vector<std::string> &states);
    // In single quotes, so that the text can't end them.
    static std::string ToSqlLiteral(std::string_view text);

private:
    static constexpr std::string_view COLUMN_ID = "id";
    static constexpr std::string_view COLUMN_STATE = "state";
};

}
