/*
 * Checks that a colour survives the trip through its JSON text, and that an animator's pending
 * triggers are logged with the states in which they wait.
 */
#include "Game/UI/Utilities/AnimatorDebugHelper.h"
#include "Game/UI/Utilities/JsonConverterColor.h"

#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

namespace Tarrowby {
namespace {

TEST(JsonConverterColorTest, AColourIsOneText) {
    EXPECT_EQ(JsonConverterColor::WriteJson(Color(1, 0.5f, 0)), Value("1,0.5,0,1"));
    const Color odd(0.1f, 0.2f, 0.3f, 0.7f);
    EXPECT_EQ(JsonConverterColor::ReadJson(JsonConverterColor::WriteJson(odd)), odd);
    // An absent colour reads back as absent, unlike the number 3, which gives white.
    EXPECT_FALSE(JsonConverterColor::ReadJson(JsonConverterColor::WriteJson({})));
    EXPECT_EQ(JsonConverterColor::ReadJson(3), Color::White);
    EXPECT_THROW(JsonConverterColor::ReadJson("1,1,1"), FormatError);
}

using AnimatorDebugHelperTest = StageTest;

TEST_F(AnimatorDebugHelperTest, TheLatestTriggersAreKeptWithTheirFirstAndLatestStates) {
    using Helper = AnimatorDebugHelper;
    Animator *flow = SceneObject::New("Flow")->AddComponent<Animator>();
    flow->SetController(ContentLoader::Current().Load<AnimatorController>("flow/Game").Get());
    flow->SetTrigger("WinLevel");
    for (int state = 1; state <= 7; ++state)
        Helper::RecordPendingTriggers(flow, Format("S {0}", state));
    EXPECT_EQ(Helper::ResetAllPendingTriggers(flow), 1);
    flow->SetTrigger("Negative");
    Helper::RecordPendingTriggers(flow, "Map");
    // Seven records leave six states in the brackets, so S1 survives just as the first state. The
    // reset has not emptied this history, but the next call, for the animator's pending triggers,
    // no longer lists WinLevel.
    EXPECT_EQ(Helper::GetPendingTriggersHistory(), "WinLevel:S1->[S2,S3,S4,S5,S6,S7] | Negative:Map->[Map]");
    EXPECT_EQ(Helper::GetPendingTriggersWithSource(flow), "Negative:Map->[Map]");

    for (const char *trigger : {"Affirmative", "Completed", "ExitGame", "PlayLevel", "ShowPGBs", "FinishedPGBs",
                                "QuickWinLevel", "LoseLevel", "QuitLevel"})
        flow->SetTrigger(trigger);
    Helper::RecordPendingTriggers(flow, "End");
    // With nine new triggers beside Negative, WinLevel, the oldest of eleven, has dropped out.
    EXPECT_THAT(Helper::GetPendingTriggersHistory(), testing::StartsWith("Negative:Map->[Map,End] | Affirmative:End"));
}

}
}
