/*
 * Checks that an age class comes only from a lower bound that the platform shares: 17 gives a
 * child, while an upper bound of 12 alone leaves the age unknown.
 */
#include "Hostside/StageFixture.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "ComplianceSdk/PlatformAgeProvider.h"

namespace Kelvane::ComplianceSdk {

using OwnersAgeTest = StageTest;

TEST_F(OwnersAgeTest, OnlyASharedLowerBoundGivesAClass) {
    using Fake = AndroidFakeAgeSignalsSimulations;
    const std::pair<std::optional<Fake>, AgeClass> cases[] = {
        {std::nullopt, AgeClass::UnknownAge},
        {Fake{}, AgeClass::Adult},
        {Fake{.AgeLower = 17}, AgeClass::Child},
        {Fake{.AgeLower = std::nullopt, .AgeUpper = 12}, AgeClass::UnknownAge},
        {Fake{.AgeSignalsStatus = AgeSignalsAccessResult::StatusVerificationRequired}, AgeClass::UnknownAge},
    };
    const auto executor = CommonSdk::CommonInjector::Create()->Executor().Value();
    for (const auto &[simulations, expected] : cases)
        EXPECT_EQ(GooglePlatformAgeProvider(executor, simulations).GetAgeClass()->Get(0), expected);
}

}
