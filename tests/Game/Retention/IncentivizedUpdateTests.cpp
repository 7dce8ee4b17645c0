/*
 * Tests when the game asks for an update and whether the player can refuse it. Each test writes
 * the wanted versions into the live configuration, then asks the service that the game has bound.
 */
#include "Game/GameFixture.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Retention/IncentivizedUpdate.h"

#include "Hostside/Device/AppVersion.h"

namespace Tarrowby {
namespace {

struct IncentivizedUpdateTest : GameTest {
    static IncentivizedUpdateService &Updates() {
        // The cast to a reference throws if another implementation is bound, so a wrong binding
        // fails the test at once.
        return dynamic_cast<IncentivizedUpdateService &>(*Norvex::ServiceRef<IIncentivizedUpdateService>());
    }
    static void Configure(const std::string &required, const std::string &optional) {
        SmallFeatureConfig::IncentivizedUpdate settings;
        settings.android = {required, optional, ""};
        Norvex::Services::Config()->Get<SmallFeatureConfig>()->incentivizedUpdate = settings;
    }
};

TEST_F(IncentivizedUpdateTest, VersionsAreComparedByTheirNumbers) {
    struct Case {
        std::string app, wanted;
        bool isNewer;
    };
    // Compared as text, 1.2.10 would come before 1.2.9. Parts that are absent count as zero, so
    // 1.2 equals 1.2.0. A wanted version that is empty, has one part, five parts or a letter asks
    // for nothing.
    for (const auto &[app, wanted, isNewer] : {Case{"1.2.10", "1.2.9", false},
                                               {"1.2.9", "1.2.10", true},
                                               {"1.2", "1.2.0", false},
                                               {"1.2", "1.2.0.1", true},
                                               {"1.2", "", false},
                                               {"1.2", "9", false},
                                               {"1.2", "9.x", false},
                                               {"1.2", "9.1.1.1.1", false}}) {
        SCOPED_TRACE(app + " " + wanted);
        AppVersion::Set(app);
        Configure(wanted, "");
        EXPECT_EQ(Updates().IsRequired(), isNewer);
        Configure("", wanted);
        EXPECT_EQ(Updates().IsOptional(), isNewer);
        EXPECT_FALSE(Updates().IsRequired());
    }
}

TEST_F(IncentivizedUpdateTest, OnlyAnUpdateEndsTheRequestForARequiredOne) {
    for (const bool isRequired : {false, true}) {
        SCOPED_TRACE(isRequired);
        // The optional version is set in both rounds, so the second also shows that the required
        // one takes precedence. The optional round comes first because its popup goes away and
        // leaves room for the next.
        Configure(isRequired ? "99.0" : "", "99.0");
        Updates().ShowPopup();
        auto *popup = dynamic_cast<IncentivizedUpdatePopup *>(Await(CanvasViewType::INCENTIVIZED_UPDATE));
        ASSERT_TRUE(popup);
        Step(30);
        EXPECT_EQ(std::ranges::count(popup->GetComponentsInChildren<Button>(), "Close", &Button::Name),
                  isRequired ? 0 : 1);
        popup->OnClick();
        Step(60);
        EXPECT_EQ(Updates().IsShowing(), isRequired);
    }
}

}
}
