/*
 * Keeps results in a map under the first four hex digits of an MD5 hash, with the full text of the
 * call beside each to tell colliding calls apart.
 */
#include "GameServices/async/ResponseCache.h"

#include "GameServices/data/Data.h"

namespace gs::async {

ResponseCache::Call::Call(std::string_view name, const Dictionary &params)
    : text(std::string(name) + data::JSON::Stringify(params)), key(ToHex(Md5(text)).substr(0, 4)) {}

Dictionary ResponseCache::Find(const Call &call, int64_t now, int32_t maxAge) const {
    const auto found = entries.find(call.key);
    // Ages are cut to whole seconds: with maxAge 1, a result 999 ms old has the age 0 and is
    // found, but at 1000 ms it isn't.
    if (maxAge < 1 || found == entries.end() || found->second.call != call.text || found->second.Age(now) >= maxAge)
        return nullptr;
    return found->second.result.Clone().AsDictionary();
}

void ResponseCache::Store(const Call &call, const Dictionary &result, int64_t now, int32_t life) {
    if (life >= 1)
        entries[call.key] = {call.text, Value(result).Clone(), now, life};
}

void ResponseCache::Clean(int64_t now) {
    std::erase_if(entries, [now](const auto &entry) { return entry.second.Age(now) > entry.second.life; });
}

}
