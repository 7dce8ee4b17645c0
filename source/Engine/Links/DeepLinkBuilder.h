#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// Composes a link that opens the app, or the app's page in the phone's store. Posts of the link show a preview. The
// game's own parameters are appended to linkUrl and desktopUrl.
struct DeepLinkBuilder {
    std::string baseUrl;
    std::string linkUrl;
    std::string androidPackage;
    std::string iosBundleId;
    std::string iosAppStoreId;
    // The following texts may be empty.
    std::string desktopUrl = {};
    std::string socialMediaTitle = {};
    std::string socialMediaDescription = {};
    std::string socialMediaImageUrl = {};

    static DeepLinkBuilder TarrowbyInvite(std::string socialMediaTitle);

    // Returns the link with these parameters, which must be texts, and with an "id" made from the time.
    std::string Build(const Dictionary &queryParams) const;
    // Escapes the values, but not the keys.
    static std::string EscapeQueryParams(const Dictionary &queryParams);
};

}
