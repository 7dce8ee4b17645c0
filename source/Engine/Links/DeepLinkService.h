#pragma once

#include <map>
#include <string>

namespace Norvex {

// The links that open the app.
class DeepLinkService {
public:
    // Of a whole link, or of its query alone. Of two values for a key the later one counts.
    static std::map<std::string, std::string> ParseQueryString(std::string_view query);
};

}
