#pragma once

#include "Foundation/Uri.h"

#include <optional>
#include <vector>

namespace Kelvane::SocialFrameSdk {

using PathParts = std::vector<std::optional<std::string>>;
// A key without a value is sent alone.
using QueryParameters = std::vector<std::pair<std::string_view, std::optional<std::string>>>;

// Returns the URL of an operation, with everything escaped. Throws an ArgumentError for "." and "..", which would lead
// elsewhere.
Uri AddressBelow(const Uri &endpoint, const PathParts &pathParts, const QueryParameters &query = {});

}
