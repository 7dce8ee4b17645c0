#pragma once

#include "Foundation/Uri.h"

#include <vector>

// The addresses of a service's operations, made of pieces that may hold anything:
//
//     UriBuilder address(endpoint);
//     AddQueryParam(AddPathParts(address, {"clubs", clubId}), "limit", "20").Uri()
namespace Kelvane::CommonSdk {

// One more step of the path, escaped. None adds nothing.
UriBuilder &AddPathPart(UriBuilder &me, const std::optional<std::string> &part);
UriBuilder &AddPathParts(UriBuilder &me, const std::vector<std::optional<std::string>> &parts);
// "key=value", or the key alone; both escaped.
UriBuilder &AddQueryParam(UriBuilder &me, std::string_view key, const std::optional<std::string> &value = std::nullopt);

}
