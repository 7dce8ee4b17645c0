#pragma once

#include "Foundation/Uri.h"

#include <vector>

// Add steps and parameters to an address. They may contain any characters:
//
//     UriBuilder address(endpoint);
//     AddQueryParam(AddPathParts(address, {"clubs", clubId}), "limit", "20").Uri()
namespace Kelvane::CommonSdk {

// Adds a step to the path, escaped. nullopt adds nothing.
UriBuilder &AddPathPart(UriBuilder &me, const std::optional<std::string> &part);
UriBuilder &AddPathParts(UriBuilder &me, const std::vector<std::optional<std::string>> &parts);
// Adds "key=value", or the key alone; both are escaped.
UriBuilder &AddQueryParam(UriBuilder &me, std::string_view key, const std::optional<std::string> &value = std::nullopt);

}
