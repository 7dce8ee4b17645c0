/*
 * Checks that the helpers of gs::data fail with gs::APIError, while those of the common namespace
 * throw the APIError of their own.
 */
#include "GameServices/data/Data.h"

#include <gtest/gtest.h>

namespace gs::data {

TEST(GameServicesData, FailsWithTheErrorsOfItsClient) {
    const Dictionary tree{{"name", "robin"}};
    EXPECT_THROW(Data::Get<int>(tree, "name"), gs::APIError);
    EXPECT_THROW(Data::SetPath(List(), 1, "a.b"), gs::APIError);
    EXPECT_THROW(OverlayUtils::ConstructOverlay(nullptr, tree), gs::APIError);
    EXPECT_THROW(Kelvane::CommonSdk::Data::Get<int>(tree, "name"), Kelvane::CommonSdk::APIError);
}

}
