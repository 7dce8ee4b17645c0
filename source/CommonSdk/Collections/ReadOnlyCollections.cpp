/*
 * Turns values into text for messages, and copies the keys and values out of a view of a
 * Dictionary.
 */
#include "CommonSdk/Collections/ReadOnlyCollections.h"

#include "Foundation/Json.h"

namespace Kelvane::CommonSdk {

// Null goes through Json like the trees. A plain string comes out without quotes, unlike one
// inside a list.
std::string Detail::ItemText(const Value &item) {
    const bool hasText = !item.IsNull() && !item.IsList() && !item.IsDictionary() && !item.IsObject();
    return hasText ? Convert<std::string>(item) : Json::Stringify(item);
}

std::vector<std::string> ReadOnlyDictionary<>::Keys() const {
    std::vector<std::string> keys;
    for (const auto &[key, value] : dict)
        keys.emplace_back(key);
    return keys;
}

std::vector<Value> ReadOnlyDictionary<>::Values() const {
    std::vector<Value> values;
    for (const auto &[key, value] : dict)
        values.push_back(value);
    return values;
}

}
