#include "TavroSdk/Records/ResourceMap.h"

namespace Kelvane::TavroSdk {

bool ResourceMap::Add(const std::string &key, std::shared_ptr<TavroResource> resource) {
    const bool isNew = places.emplace(key, entries.size()).second;
    if (isNew)
        entries.emplace_back(key, std::move(resource));
    return isNew;
}

void ResourceMap::Set(const std::string &key, std::shared_ptr<TavroResource> resource) {
    if (const auto place = places.find(key); place != places.end())
        entries[place->second].second = std::move(resource);
    else
        Add(key, std::move(resource));
}

void ResourceMap::Set(const ResourceMap &others) {
    for (const auto &[key, resource] : others)
        Set(key, resource);
}

}
