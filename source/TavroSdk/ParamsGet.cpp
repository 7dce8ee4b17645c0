#include "TavroSdk/ParamsGet.h"

#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Text.h"

namespace Kelvane::TavroSdk {

void ParamsGet::BuildQuery(UriBuilder &address, const TavroMe *me) const {
    using CommonSdk::AddQueryParam;
    AddQueryParam(address, "offset", ToText(offset));
    AddQueryParam(address, "limit", ToText(limit));
    std::string filter = selfOnly && me ? "updated_by=" + ToSqlLiteral("apiKey:" + me->Id.value_or("")) : "";
    if (!query.empty())
        // The service expects escaped spaces around the AND.
        filter += (filter.empty() ? "" : "%20AND%20") + query;
    if (!filter.empty())
        AddQueryParam(address, "query", filter);
    if (!order.empty())
        AddQueryParam(address, "order", order);
}

std::string ParamsGet::ToSqlQueryFindByColumn(const std::vector<std::string> &itemsToFind,
                                              std::string_view columnName) {
    if (itemsToFind.empty())
        return "";
    std::vector<std::string> literals;
    std::ranges::transform(itemsToFind, std::back_inserter(literals), ToSqlLiteral);
    return std::string(columnName) + " IN (" + Join(",", literals) + ")";
}

std::string ParamsGet::ToSqlQueryFindByState(const std::vector<std::string> &states) {
    return ToSqlQueryFindByColumn(states, COLUMN_STATE);
}

std::string ParamsGet::ToSqlLiteral(std::string_view text) { return "'" + Replace(text, "'", "''") + "'"; }

}
