/*
 * Checks that the tracking service answers without a dialog where tracking is unsupported, and
 * that the age gate decides who can consent.
 */
#include "AuthSdk/AccountFixture.h"

#include "AttributionConsentSdk/AppleAdNetworkService.h"
#include "ComplianceSdk/ComplianceService.h"

namespace Kelvane::AttributionConsentSdk {

using AttributionConsentTest = AccountTest;

TEST_F(AttributionConsentTest, AnswersAtOnceThatThereIsNoTracking) {
    Start();
    // Before Init there is no service to return, so this must come first.
    EXPECT_THROW(AppleAdNetworkService::Service(), InvalidOperationError);
    const auto settings = AppleAdNetworkSettingsBuilder::Create("tarrowby").Build();
    AppleAdNetworkService::Init(settings);
    // A wait of 0 passes only if the answer is already there.
    EXPECT_EQ(AppleAdNetworkService::Service()->ShowTrackingConsentDialog()->Get(0), TrackingStatus::Unsupported);
    EXPECT_FALSE(AppleAdNetworkService::Service()->IsTrackingAuthorized()->Get(0));
    EXPECT_THAT(settings->Endpoint().AbsoluteUri(), testing::StartsWith(backend.Address()));
}

TEST_F(AttributionConsentTest, OnlyAdultsCanConsentUnlessTheGateIsOff) {
    // Age, whether the gate is on, and the expected consent. With the gate on, 30 passes and 16
    // does not, so the limit lies above 16 and at most at 30. Without it, 16 passes too.
    const std::tuple<int32_t, bool, bool> cases[] = {{30, true, true}, {16, true, false}, {16, false, true}};
    for (const auto &[age, hasGate, canConsent] : cases) {
        Start();
        ComplianceSdk::ComplianceService::Service()->SetAge(age);
        auto settings = AppleAdNetworkSettingsBuilder::Create("tarrowby");
        if (!hasGate)
            settings.DisableAgeGate();
        EXPECT_EQ(AppleAdNetworkInjector::Create(settings.Build())->AgeGate->CanConsent(), canConsent) << age;
    }
}

}
