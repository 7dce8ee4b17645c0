#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// Composes a link that leads into the app, or to its page in the phone's store, and that shows a preview where it is
// posted. The game's own parameters ride on the address inside it.
struct DeepLinkBuilder {
    std::string baseUrl;
    std::string linkUrl;
    std::string androidPackage;
    std::string iosBundleId;
    std::string iosAppStoreId;
    // These may be empty.
    std::string desktopUrl = {};
    std::string socialMediaTitle = {};
    std::string socialMediaDescription = {};
    std::string socialMediaImageUrl = {};

    static DeepLinkBuilder TarrowbyInvite(std::string socialMediaTitle);

    // The parameters are texts. It adds an "id" to them, made of the time.
    std::string Build(const Dictionary &queryParams) const;
    // Only the values are escaped.
    static std::string EscapeQueryParams(const Dictionary &queryParams);
};

}
