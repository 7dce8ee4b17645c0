/*
 * Collects search conditions and sort orders, and writes them into the query of a URL. A search
 * for clubs sends its page, filter and sort order as JSON texts in one parameter each, while a
 * search for gift requests uses a plain parameter for each condition. Conditions that aren't set
 * are left out.
 */
#include "ClubsSdk/Operations/SearchArguments.h"

#include "ClubsSdk/Operations/MissingArgument.h"
#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Json.h"

namespace Kelvane::ClubsSdk {

using CommonSdk::AddQueryParam;

// From 5 and to 20 gives both bounds; from 5 and to 0 gives only "from".
static Dictionary RangeOf(int32_t from, int32_t to) {
    return to > 0 ? Dictionary{{"from", from}, {"to", to}} : Dictionary{{"from", from}};
}

static Value TextOrNull(const std::optional<std::string> &text) { return text ? Value(*text) : Value(); }

SearchArgsBuilder &SearchArgsBuilder::NumUsers(const RangeFilter &rangeFilter) {
    // The upper bound counts only if ToCalled is set, as RangeFilterBuilder::To() does. A
    // RangeFilter filled by hand with just To = 20 yields no "to".
    return With(record.NumUsers, RangeOf(rangeFilter.From, rangeFilter.ToCalled ? rangeFilter.To : 0));
}

SearchArgsBuilder &SearchArgsBuilder::Metadata(std::string_view key, Value value) {
    // The dictionary starts as null, so the first entry has to create it.
    if (!record.Metadata)
        record.Metadata = Dictionary();
    record.Metadata.Add(key, std::move(value));
    return *this;
}

SearchArgsBuilder &SearchArgsBuilder::Metadata(std::string_view key, const RangeFilter &rangeFilter) {
    // Wrapping the range in a Value selects the overload above, so its rule on duplicate keys
    // holds for ranges too.
    return Metadata(key, Value(RangeOf(rangeFilter.From, rangeFilter.To)));
}

SortArgs SortArgsBuilder::Build() const {
    // Metadata orders are kept apart until now and go under one key. Set() lets Build() be called
    // again, where adding the key twice would throw.
    if (!metadata.IsEmpty())
        record.SortParameters.Set("metadata", metadata);
    return record;
}

SortArgsBuilder &SortArgsBuilder::Add(const Dictionary &entries, std::string_view key, bool descending) {
    // Both dictionaries share the one counter, so the order of the calls holds across them:
    // Name(false), then the metadata key "level" descending, gives "name" priority "1" with "asc"
    // and "level" priority "2" with "desc". Repeating a key replaces its entry and gives it a
    // later priority.
    entries.Set(key, Dictionary{{"priority", std::to_string(priority++)}, {"order", descending ? "desc" : "asc"}});
    return *this;
}

static Dictionary FilterOf(const SearchArgs &search) {
    const std::pair<std::string_view, Value> members[] = {
        {"name", TextOrNull(search.Name)},
        {"region", TextOrNull(search.Region)},
        {"joinPermission", TextOrNull(search.JoinPermission)},
        {"language", TextOrNull(search.Language)},
        {"country", TextOrNull(search.Country)},
        {"numUsers", search.NumUsers},
        {"metadata", search.Metadata && !search.Metadata.IsEmpty() ? Value(search.Metadata) : Value()},
    };
    const Dictionary filter;
    for (const auto &[key, value] : members)
        if (!value.IsNull())
            filter.Add(key, value);
    return filter;
}

Uri WithQuery(const Uri &address, const SearchArgs &search, const SortArgs &sort, const PaginationArgs &page) {
    const Dictionary filter = FilterOf(search);
    // A page or sort order alone isn't enough; the filter needs a condition.
    if (filter.IsEmpty())
        throw MissingArgument("filterDict", "SearchArgs must have at least one argument.");
    UriBuilder builder(address);
    AddQueryParam(builder, "page",
                  Json::Stringify(Dictionary{{"offset", TextOrNull(page.Offset)}, {"limit", TextOrNull(page.Limit)}}));
    AddQueryParam(builder, "filter", Json::Stringify(filter));
    if (!sort.SortParameters.IsEmpty())
        AddQueryParam(builder, "sort", Json::Stringify(sort.SortParameters));
    return builder.Uri();
}

Uri WithQuery(const Uri &address, const SearchGiftRequestArgs &search, const PaginationArgs &page) {
    UriBuilder builder(address);
    AddQueryParam(AddQueryParam(builder, "limit", page.Limit), "offset", page.Offset);
    for (const auto &[key, text] : {std::pair("state", search.State), std::pair("createdBy", search.CreatedBy),
                                    std::pair("requestType", search.RequestType)})
        if (text)
            AddQueryParam(builder, key, text);
    // A negative time is left out as well as 0.
    if (search.CreatedAfterMs > 0)
        AddQueryParam(builder, "createdAfter", std::to_string(search.CreatedAfterMs));
    return builder.Uri();
}

}
