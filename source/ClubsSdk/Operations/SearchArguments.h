#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "ClubsSdk/Operations/RecordBuilder.h"
#include "Foundation/Uri.h"

// Which clubs or gift requests are looked for, in which order, and which page of them.
namespace Kelvane::ClubsSdk {

// An upper bound of 0 or less means no bound.
struct RangeFilter {
    int32_t From = 0;
    int32_t To = 0;
    bool ToCalled = false;
};

class RangeFilterBuilder : public RecordBuilder<RangeFilterBuilder, RangeFilter> {
public:
    auto &From(int32_t from) { return With(record.From, from); }
    auto &To(int32_t to) { return With(record.To, to).With(record.ToCalled, true); }
    auto &Equals(int32_t equals) { return From(equals).To(equals); }
};

// The page of a search: how many results it has, and how many come before it. The numbers are sent as texts.
struct PaginationArgs {
    std::optional<std::string> Limit = "10";
    std::optional<std::string> Offset = "0";
};

class PaginationArgsBuilder : public RecordBuilder<PaginationArgsBuilder, PaginationArgs> {
public:
    auto &Limit(int32_t limit) { return With(record.Limit, std::to_string(limit)); }
    auto &Offset(int32_t offset) { return With(record.Offset, std::to_string(offset)); }
};

struct SearchArgs {
    std::optional<std::string> Name;
    std::optional<std::string> Region;
    std::optional<std::string> JoinPermission;
    std::optional<std::string> Language;
    std::optional<std::string> Country;
    // A range with "from", and perhaps "to".
    Dictionary NumUsers = nullptr;
    // For each key a value, or a range with "from", and perhaps "to".
    Dictionary Metadata = nullptr;
};

class SearchArgsBuilder : public RecordBuilder<SearchArgsBuilder, SearchArgs> {
public:
    auto &Name(std::string name) { return With(record.Name, std::move(name)); }
    auto &Region(ClubsSdk::Region region) { return With(record.Region, NameOf(region)); }
    auto &JoinPermission(JoinPermissionType joinPermission) {
        return With(record.JoinPermission, NameOf(joinPermission));
    }
    auto &Language(std::string language) { return With(record.Language, std::move(language)); }
    auto &Country(std::string country) { return With(record.Country, std::move(country)); }
    SearchArgsBuilder &NumUsers(const RangeFilter &rangeFilter);
    // Giving the same key twice throws a DuplicateKeyError.
    SearchArgsBuilder &Metadata(std::string_view key, Value value);
    SearchArgsBuilder &Metadata(std::string_view key, const RangeFilter &rangeFilter);
};

struct SortArgs {
    Dictionary SortParameters;
};

// The parameter that is added first counts most.
class SortArgsBuilder {
public:
    static SortArgsBuilder Create() { return {}; }
    SortArgs Build() const;

    SortArgsBuilder &AddSortParameter(std::string_view parameter, bool descending) {
        return Add(record.SortParameters, parameter, descending);
    }
    SortArgsBuilder &AddSortMetadataParameter(std::string_view key, bool descending) {
        return Add(metadata, key, descending);
    }

    SortArgsBuilder &Name(bool descending) { return AddSortParameter("name", descending); }
    SortArgsBuilder &Region(bool descending) { return AddSortParameter("region", descending); }
    SortArgsBuilder &JoinPermission(bool descending) { return AddSortParameter("joinPermission", descending); }
    SortArgsBuilder &Language(bool descending) { return AddSortParameter("language", descending); }
    SortArgsBuilder &Country(bool descending) { return AddSortParameter("country", descending); }
    SortArgsBuilder &NumUsers(bool descending) { return AddSortParameter("numUsers", descending); }

private:
    SortArgsBuilder &Add(const Dictionary &entries, std::string_view key, bool descending);

    SortArgs record;
    Dictionary metadata;
    int32_t priority = 1;
};

struct SearchGiftRequestArgs {
    std::optional<std::string> State;
    std::optional<std::string> CreatedBy;
    std::optional<std::string> RequestType;
    // 0 means no bound.
    int64_t CreatedAfterMs = 0;
};

class SearchGiftRequestArgsBuilder : public RecordBuilder<SearchGiftRequestArgsBuilder, SearchGiftRequestArgs> {
public:
    auto &State(std::string state) { return With(record.State, std::move(state)); }
    auto &CreatedBy(std::string createdBy) { return With(record.CreatedBy, std::move(createdBy)); }
    auto &RequestType(std::string requestType) { return With(record.RequestType, std::move(requestType)); }
    auto &CreatedAfterMs(int64_t createdAfterMs) { return With(record.CreatedAfterMs, createdAfterMs); }
};

// Returns the URL with the query of a search. Throws an ArgumentMissingError if nothing is set in the SearchArgs.
Uri WithQuery(const Uri &address, const SearchArgs &search, const SortArgs &sort, const PaginationArgs &page);
Uri WithQuery(const Uri &address, const SearchGiftRequestArgs &search, const PaginationArgs &page);

}
