#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <map>
#include <optional>
#include <string>

namespace Norvex {

// The links that open the app. The last one is kept in the player's state until the game has made use of it, and each
// is told by a DeepLinkProcessedEvent.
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

    // For testers: as if the link had come.
    void DebugReceiveDeepLink(const std::string &link) { OnDeepLinkReceived(link); }

    // Of a whole link, or of its query alone. Of two values for a key the later one counts.
    static std::map<std::string, std::string> ParseQueryString(std::string_view query);

private:
    static constexpr std::string_view URL = "url";

    void OnDeepLinkReceived(const std::string &link);
    static Dictionary Record();

    // In this run.
    bool hasReceived = false;
};

}
