/*
 * Plays levels through the game fixture and checks the number of hearts afterwards: when one is
 * taken, when a win returns it, and how a time of unlimited hearts changes both.
 */
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/GameFixture.h"
#include "Game/Player/Wallet/WendalInventory.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Configuration/ConfigService.h"

namespace Tarrowby {
namespace {

using Norvex::Services;

struct HeartsControllerTest : GameTest {
    DefaultRewardSource giver{"gift"};
    Tarrowby::Hearts &Hearts() { return Player().GetComponent<WendalInventory>()->hearts; }
    void GrantUnlimited(int32_t minutes) {
        Norvex::ServiceRef<Norvex::IRewardService>()->Apply("UnlimitedLives", minutes, &giver);
    }
    // Reports a turn as the level manager does.
    void Move() { Levels().OnMoveComplete(false); }
    void Win() {
        Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
        Answer(CanvasViewType::WIN_LEVEL, false);
        Step(5);
    }
};

// The move after the entry takes no second heart, and the win raises 3 back to 4.
TEST_F(HeartsControllerTest, AHeartCanBeTakenAtTheEntry) {
    Services::Config()->Get<SmallFeatureConfig>()->heartConfig->consumeHeartOnEnterLevel = true;
    Play();
    Move();
    Leave();
    EXPECT_EQ(Hearts().Quantity(), 4);
    Play();
    EXPECT_EQ(Hearts().Quantity(), 3);
    Win();
    EXPECT_EQ(Hearts().Quantity(), 4);
}

// The unlimited time begins before the first move, so the move takes nothing and the win must
// leave the 2 as it is.
TEST_F(HeartsControllerTest, AWinGivesBackOnlyWhatWasTaken) {
    Hearts().SetQuantity(2);
    Play();
    GrantUnlimited(1);
    Move();
    Win();
    EXPECT_EQ(Hearts().Quantity(), 2);
}

// The grants add up: 30 minutes from 0 and 15 more at 600 seconds end at 1800 + 900 = 2700. So the
// time still runs at 2699 and is over at 2700.
TEST_F(HeartsControllerTest, UnlimitedHeartsLetOnePlayUntilTheyEndByThemselves) {
    ServersTime::Hear(clock.UtcNow());
    Services::Config()->Get<SmallFeatureConfig>()->heartConfig->heartCooldown = 9000;
    Hearts().SetQuantity(0);
    int32_t finishes = 0;
    Services::Event()->AddEventHandler<Norvex::TimeboxEventFinishedEvent>([&] { ++finishes; });
    // Steps to a second counted from the start, so the time that Play and Leave use up doesn't
    // shift the later checks.
    const auto stepTo = [&, start = DateTime::UtcNow()](int32_t seconds) {
        Step(1, start + TimeSpan::FromSeconds(seconds) - DateTime::UtcNow());
    };
    GrantUnlimited(30);
    stepTo(600);
    GrantUnlimited(15);
    Play();
    Leave();
    Hearts().Add(1);
    Play();
    Move();
    Leave();
    stepTo(2699);
    EXPECT_EQ(Hearts().Quantity(), 1);
    Hearts().Add(1);
    EXPECT_EQ(Flow().StateAnimator().GetInteger("Hearts"), 1);
    EXPECT_EQ(finishes, 0);
    stepTo(2700);
    EXPECT_EQ(finishes, 1);
    EXPECT_EQ(Flow().StateAnimator().GetInteger("Hearts"), 2);
}

}
}
