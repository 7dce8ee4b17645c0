#pragma once

#include "TavroSdk/Records/TavroResource.h"

#include <unordered_map>

namespace Kelvane::TavroSdk {

// Resources by their names or ids, in the order in which they were added. There may be thousands.
class ResourceMap {
public:
    using Entry = std::pair<std::string, std::shared_ptr<TavroResource>>;

    // If the key exists already, keeps the first resource and returns false.
    bool Add(const std::string &key, std::shared_ptr<TavroResource> resource);
    // Replaces a resource that has the same key.
    void Set(const std::string &key, std::shared_ptr<TavroResource> resource);
    void Set(const ResourceMap &others);

    // Null if there is no such resource, or one of another kind.
    template <std::derived_from<TavroResource> Kind = TavroResource>
    std::shared_ptr<Kind> Find(const std::string &key) const {
        const auto place = places.find(key);
        return place == places.end() ? nullptr : std::dynamic_pointer_cast<Kind>(entries[place->second].second);
    }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }

private:
    std::vector<Entry> entries;
    std::unordered_map<std::string, size_t> places;
};

}
