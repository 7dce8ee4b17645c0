/*
 * Prepares clubs for a search: ShortFormOf cuts a club down, Matches tests this short form against
 * a filter, and Sort orders the forms that are left. Filter and order are dictionaries keyed by
 * attribute, with a nested one under "metadata" for the club's own keys. Apart from the name, both
 * rely on Compare, so they agree on which values are equal.
 */
#include "StandIns/Backend/Clubs/ClubSearch.h"

#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"

namespace StandIns::ClubSearch {

using ClubDocuments::OrEmpty;

namespace {

struct SortKey {
    int32_t priority;
    bool isDescending;
    bool isMetadata;
    std::string key;

    Value Of(const Dictionary &shortForm) const {
        const Dictionary attributes = shortForm["attributes"].AsDictionary();
        return ValueAt(isMetadata ? attributes["metadata"].AsDictionary() : attributes, key);
    }
};

// Returns less than 0 if `a` comes first, and 0 if they are equal. Numbers come before texts.
int Compare(const Value &a, const Value &b) {
    if (a.IsNumber() != b.IsNumber())
        return a.IsNumber() ? -1 : 1;
    if (a.IsNumber())
        return (Convert<double>(a) > Convert<double>(b)) - (Convert<double>(a) < Convert<double>(b));
    return CompareIgnoringCase(TryConvert<std::string>(a).value_or(""), TryConvert<std::string>(b).value_or(""));
}

// Whether the value equals `wanted`, or lies within it if that is a range of numbers.
bool Fits(const Value &value, const Value &wanted) {
    if (!wanted.IsDictionary())
        return !value.IsNull() && Compare(value, wanted) == 0;
    // Both ends belong to the range and either may be missing: with from 5 and no to, 5 and 900
    // fit, but 4 does not.
    const Value from = ValueAt(wanted.AsDictionary(), "from"), to = ValueAt(wanted.AsDictionary(), "to");
    return value.IsNumber() && (from.IsNull() || Compare(from, value) <= 0) && (to.IsNull() || Compare(value, to) <= 0);
}

bool AllFit(const Dictionary &values, const Dictionary &filter) {
    for (const auto &[key, wanted] : filter)
        if (!Fits(ValueAt(values, key), wanted))
            return false;
    return true;
}

void AddKeys(std::vector<SortKey> &keys, const Dictionary &order, bool isMetadata) {
    for (const auto &[key, value] : order) {
        const Dictionary entry = OrEmpty(value);
        // The order for metadata is nested under this key. Inside it, a key that is itself called
        // "metadata" is an ordinary one, so this goes one level deep.
        if (key == "metadata" && !isMetadata)
            AddKeys(keys, entry, true);
        else
            keys.push_back(
                {Convert<int32_t>(entry["priority"]), entry["order"] == "desc", isMetadata, std::string(key)});
    }
}

}

Dictionary ShortFormOf(const Dictionary &club, std::string_view type) {
    // A copy, since the removals below would otherwise reach the club itself. The members are
    // counted before they go.
    const Dictionary attributes = club["attributes"].Clone().AsDictionary();
    attributes.Set("numUsers", int32_t(attributes["users"].AsDictionary().Count()));
    for (const std::string_view key : {"data", "users", "requests", "invites", "banned"})
        attributes.Remove(key);
    return {{"type", type}, {"id", club["id"]}, {"attributes", attributes}};
}

bool Matches(const Dictionary &shortForm, const Dictionary &filter) {
    const Dictionary attributes = shortForm["attributes"].AsDictionary();
    // Name and metadata are compared in their own way below, so they leave a copy of the filter.
    // The caller's stays whole for the next club.
    const Dictionary plain = Value(filter).Clone().AsDictionary();
    plain.Remove("name");
    plain.Remove("metadata");
    const Value name = ValueAt(filter, "name");
    return attributes["visibility"] == "Public" && AllFit(attributes, plain) &&
           AllFit(attributes["metadata"].AsDictionary(), OrEmpty(ValueAt(filter, "metadata"))) &&
           (name.IsNull() || name == "*" || ContainsIgnoringCase(attributes["name"].AsText(), Trim(name.AsText())));
}

void Sort(std::vector<Dictionary> &shortForms, const Dictionary &order) {
    std::vector<SortKey> keys;
    AddKeys(keys, order, false);
    // The key with the lowest priority value decides first; the next ones count only where it
    // finds the clubs equal.
    std::ranges::stable_sort(keys, {}, &SortKey::priority);
    std::ranges::stable_sort(shortForms, [&](const Dictionary &a, const Dictionary &b) {
        for (const SortKey &key : keys)
            if (const int difference = Compare(key.Of(a), key.Of(b)))
                return (difference < 0) != key.isDescending;
        return false;
    });
}

}
