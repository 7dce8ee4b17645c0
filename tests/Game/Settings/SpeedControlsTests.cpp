/*
 * Opens the settings popup, steps its game speed option and checks both the speed that the
 * AnimationSpeedController then has and the text on the option's labels.
 */
#include "Game/GameFixture.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "Game/Settings/SpeedControls.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

struct SpeedControlsTest : GameTest {
    ~SpeedControlsTest() override { Speed().SetCurrentSpeed(1); }
    static AnimationSpeedController &Speed() { return *Norvex::ServiceRef<AnimationSpeedController>(); }
};

TEST_F(SpeedControlsTest, TheNextSpeedFollowsInTheListAndAnUnknownOneLeadsToTheSecond) {
    auto config = std::make_shared<Norvex::GenericPopupConfig>();
    config->type = CanvasViewType::SETTINGS;
    Norvex::Services::Popup()->DisplayImmediate(config);
    Step(30);
    auto *option = Norvex::Services::Popup()->CurrentPopup()->GetComponentInChildren<SettingsGameSpeedOption>();
    ASSERT_TRUE(option);
    struct Case {
        float stored, next;
        std::string shown;
    };
    // The list runs 1, 1.5, 2 and wraps from 2 to 1. A speed of 3 is not in it and is treated like
    // the first entry, so the step leads to 1.5.
    for (const auto &[stored, next, shown] :
         {Case{1, 1.5f, "1.5x"}, {1.5f, 2, "2x"}, {2, 1, "1x"}, {3, 1.5f, "1.5x"}}) {
        Speed().SetCurrentSpeed(stored);
        option->Bind();
        option->NextOption();
        EXPECT_EQ(Speed().CurrentSpeed(), next);
        EXPECT_EQ(option->GetComponentInChildren<Label>()->Text() == shown ||
                      option->GetComponentsInChildren<Label>().back()->Text() == shown,
                  true);
    }
    // The last case has left the speed at 1.5. Without a configured list, a step has to leave it
    // there.
    Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->animationSpeed = nullptr;
    option->NextOption();
    EXPECT_EQ(Speed().CurrentSpeed(), 1.5f);
}

}
}
