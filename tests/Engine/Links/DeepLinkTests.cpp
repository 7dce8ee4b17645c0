/*
 * Checks both directions of deep links: splitting a query into its parameters, and building a link
 * that carries parameters inside its encoded inner links.
 */
#include "Engine/Links/DeepLinkBuilder.h"
#include "Engine/Links/DeepLinkService.h"

#include <gmock/gmock.h>

namespace Norvex {
namespace {

TEST(DeepLinkTest, AQueryIsSplitAtItsFirstMarks) {
    // Text up to the first "?" is dropped, and a later "?" belongs to the value. Of a repeated
    // name the last value counts, and a trailing "&" adds an empty name.
    const std::pair<const char *, std::map<std::string, std::string>> cases[] = {
        {"", {}},
        {"a=1&b=&c", {{"a", "1"}, {"b", ""}, {"c", ""}}},
        {"x?y=1?z=2", {{"y", "1?z=2"}}},
        {"a=1&a=%20%26&", {{"a", " &"}, {"", ""}}},
    };
    for (const auto &[query, parameters] : cases)
        EXPECT_EQ(DeepLinkService::ParseQueryString(query), parameters) << query;
}

TEST(DeepLinkTest, TheParametersRideOnTheInnerLinks) {
    const DeepLinkBuilder builder{"http://l/", "http://game/", "p", "b", "1", "http://desk/", "Two words"};
    const Dictionary parameters{{"invid", "a&b"}};
    const std::string link = builder.Build(parameters);
    // Build has added the "id" to the dictionary passed in. The "&" in the value is encoded twice,
    // first to %26 for the inner link and then to %2526 for the outer one.
    const std::string query = "%3Finvid%3Da%2526b%26id%3D" + std::string(parameters["id"].AsText());
    EXPECT_EQ(link, "http://l/?apn=p&ibi=b&isi=1&st=Two%20words&link=http%3A%2F%2Fgame%2F" + query +
                        "&ofl=http%3A%2F%2Fdesk%2F" + query);
    EXPECT_THAT(link, testing::ContainsRegex("id%3D[0-9a-f]{12,}$"));
}

}
}
