#include "SocialFrameSdk/ServiceAddress.h"

#include "CommonSdk/Http/UriBuilderExtensions.h"
#include "Foundation/Errors.h"

namespace Kelvane::SocialFrameSdk {

Uri AddressBelow(const Uri &endpoint, const PathParts &pathParts, const QueryParameters &query) {
    for (const std::optional<std::string> &part : pathParts)
        if (part == "." || part == "..")
            throw ArgumentError("A step of a path must not be \".\" or \"..\"");
    UriBuilder address(endpoint);
    CommonSdk::AddPathParts(address, pathParts);
    for (const auto &[key, value] : query)
        CommonSdk::AddQueryParam(address, key, value);
    return address.Uri();
}

}
