#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <map>
#include <optional>
#include <string>

namespace Norvex {

// Receives the links that open the app, and sends a DeepLinkProcessedEvent for each. The last link is kept in the
// player's state until the game has used it.
class DeepLinkService : public Target {
public:
    DeepLinkService();
    static void Describe(TypeDescription<DeepLinkService> type);

    bool HasDeepLink() const { return Record().Has(URL); }
    std::optional<std::string> GetDeepLink() const;
    void MarkDeepLinkUsed();
    std::map<std::string, std::string> GetDeepLinkQueryParams() const {
        return ParseQueryString(GetDeepLink().value_or(""));
    }

    // For testers: acts as if the link had opened the app.
    void DebugReceiveDeepLink(const std::string &link) { OnDeepLinkReceived(link); }

    // Takes a whole link, or its query alone. Of two values for the same key the later one counts.
    static std::map<std::string, std::string> ParseQueryString(std::string_view query);

private:
    static constexpr std::string_view URL = "url";

    void OnDeepLinkReceived(const std::string &link);
    static Dictionary Record();

    // Whether a link has opened the app in this run.
    bool hasReceived = false;
};

}
