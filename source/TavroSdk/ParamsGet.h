#pragma once

#include "Foundation/Uri.h"
#include "TavroSdk/Records/ServiceDocuments.h"

namespace Kelvane::TavroSdk {

// The parameters of a query. Empty texts are not sent.
struct ParamsGet {
    // Whether to get modifications as testers see them.
    bool isQA = false;
    // Whether to get only resources that were last changed with this client's API key. Ignored while the owner of that
    // key is unknown.
    bool selfOnly = false;
    // For lists a filter in the service's language, for a single resource its id.
    std::string query;
    std::string order;
    int32_t offset = 0;
    int32_t limit = 10;
    // In milliseconds. Less than one means the time-out of the settings.
    int32_t timeout = -1;

    // Adds the offset, limit, filter and order to the address of a list.
    void BuildQuery(UriBuilder &address, const TavroMe *me) const;

    // The filter for resources with one of these values, such as "id IN ('m1','o''hara')"; without any it is empty.
    static std::string ToSqlQueryFindByColumn(const std::vector<std::string> &itemsToFind,
                                              std::string_view columnName = COLUMN_ID);
    static std::string ToSqlQueryFindByState(const std::vector<std::string> &states);
    // Returns the text in single quotes, with those in the text escaped.
    static std::string ToSqlLiteral(std::string_view text);

private:
    static constexpr std::string_view COLUMN_ID = "id";
    static constexpr std::string_view COLUMN_STATE = "state";
};

}
