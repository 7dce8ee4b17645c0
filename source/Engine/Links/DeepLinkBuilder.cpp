/*
 * Puts together a link whose parameters carry a second link, the one with the game's own
 * parameters. Build first makes the inner query with EscapeQueryParams, appends it to linkUrl and
 * desktopUrl, and then escapes these whole as values of the outer link.
 */
#include "Engine/Links/DeepLinkBuilder.h"

#include "Foundation/Format.h"
#include "Foundation/Time.h"
#include "Foundation/Uri.h"
#include "Hostside/Web/ServerRoot.h"

namespace Norvex {

DeepLinkBuilder DeepLinkBuilder::TarrowbyInvite(std::string socialMediaTitle) {
    const std::string page = ServerRoot::Address() + "/invite/";
    return {.baseUrl = page,
            .linkUrl = page,
            .androidPackage = "com.kelvane.tarrowby",
            .iosBundleId = "com.kelvane.tarrowby",
            .iosAppStoreId = "0",
            .desktopUrl = page,
            .socialMediaTitle = std::move(socialMediaTitle),
            .socialMediaImageUrl = page + "logo.svg"};
}

std::string DeepLinkBuilder::Build(const Dictionary &queryParams) const {
    // The id is the number of ticks since the start of 2016 in hexadecimal: 255 ticks would give
    // "ff". It is set in the caller's dictionary and is still there after the call.
    queryParams.Set("id", Format("{0:x}", DateTime::Now().Ticks() - DateTime(2016, 1, 1).Ticks()));
    const std::string query = "?" + EscapeQueryParams(queryParams);
    // The game's values end up escaped twice: a space is %20 in the query and %2520 in the
    // finished link.
    const std::pair<std::string_view, std::string> escapedParts[] = {
        {"st", socialMediaTitle},
        {"sd", socialMediaDescription},
        {"si", socialMediaImageUrl},
        {"link", linkUrl + query},
        {"ofl", desktopUrl.empty() ? "" : desktopUrl + query}};
    // These four go in unescaped, so they must not contain characters such as & or #.
    std::string link = Format("{0}?apn={1}&ibi={2}&isi={3}", baseUrl, androidPackage, iosBundleId, iosAppStoreId);
    for (const auto &[key, value] : escapedParts)
        if (!value.empty())
            link += Format("&{0}={1}", key, Uri::EscapeDataString(value));
    return link;
}

std::string DeepLinkBuilder::EscapeQueryParams(const Dictionary &queryParams) {
    std::string query;
    for (const auto &[key, value] : queryParams)
        query += Format("{0}{1}={2}", query.empty() ? "" : "&", key, Uri::EscapeDataString(value.AsText()));
    return query;
}

}
