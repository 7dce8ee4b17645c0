/*
 * Follows a coin flip offer from its chance, through the choice of a coin and the counting of
 * attempts, to the popup and the developers' page. The tests put coin definitions into the
 * settings, and the service reads them when it is asked for a chance or an offer. A successful
 * TryGenerateCoinFlip fills the offer and adds to the attempts and awarded moves, so the order of
 * calls within a test matters.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/Events/TaskEvents.h"
#include "Game/OutOfMoves/CoinFlipLiveDebug.h"
#include "Game/OutOfMoves/CoinFlipPopup.h"
#include "Game/OutOfMoves/OffersFixture.h"

#include "Foundation/Random.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class CoinFlipTest : public OffersTest {
protected:
    CoinFlipTest() {
        // Exactly the minLevel below, the lowest level at which a coin is offered.
        Player().SetUnlockedLevel(18);
        Coins(R"({"id": "old", "enabled": true, "headsMoves": 3, "a": 0.1, "b": 0.05})");
    }
    // The second text is pasted right behind the closing bracket of the list, so it must begin
    // with a comma or be empty.
    static void Coins(std::string_view definitions, std::string_view more = "") {
        Configure<CoinFlipConfig>(
            Replace(Replace(R"({"enabled": true, "minLevel": 18, "coinDefinitions": [DEFINITIONS]MORE})", "DEFINITIONS",
                            definitions),
                    "MORE", more));
    }
    Norvex::ServiceRef<CoinFlipService> coins;
    CoinFlipService::CoinFlipOfferData offer;
};

TEST_F(CoinFlipTest, TheChanceGrowsWithTheMovesAndWhatIsLeft) {
    const CoinFlipConfig &config = *Norvex::Services::Config()->Get<CoinFlipConfig>();
    // Reads the coin anew on each call. The second Configure names no coins, so the first
    // definition has to survive it.
    const auto chance = [&](int32_t moves, float left) {
        return coins->CalculateDisplayProbability(config.CoinDefinitions[0], moves, left);
    };
    // Agrees with a * ln(moves * left) + b: 20 * 0.25 is 5, and 0.1 * ln(5) + 0.05 is about 0.211.
    EXPECT_NEAR(chance(20, 0.25f), 0.211f, 0.0005f);
    // The same sum would give about 0.74 here, so the upper limit of 0.35 applies.
    EXPECT_EQ(chance(1000, 1), 0.35f);
    EXPECT_EQ(chance(20, 0), 0);
    Configure<CoinFlipConfig>(R"({"globalProbabilityMultiplier": 0.5, "minimumDisplayProbability": 0.02})");
    EXPECT_NEAR(chance(20, 0.25f), 0.1055f, 0.0005f);
    // With nothing left the chance would be 0, and the minimum lifts it to 0.02.
    EXPECT_EQ(chance(20, 0), 0.02f);
}

TEST_F(CoinFlipTest, TheLastCoinComesFirstAndEachAttemptHasSoMany) {
    std::vector<std::string> told;
    Norvex::Services::Event()->AddEventHandler<GenericTaskStartEvent>([&] { told.push_back("start"); });
    Norvex::Services::Event()->AddEventHandler<GenericTaskUpdateEvent>([&](GenericTaskUpdateEvent &event) {
        told.push_back(event.data->at("coin") + " " + event.data->at("coin_flips") + " " +
                       event.data->at("parameters"));
    });
    // Coins are rolled from the last to the first: "hopeless" fails, "off" is skipped as it is not
    // enabled, and "sure" wins before "never" gets its turn. Heads and tails both bring 4 moves,
    // so the total does not depend on the toss.
    const std::string_view three = R"({"id": "never", "enabled": true, "b": 2},
        {"id": "sure", "enabled": true, "headsMoves": 4, "tailsMoves": 4, "b": 1}, {"id": "off", "b": 1},
        {"id": "hopeless", "enabled": true, "b": 0})";
    Coins(three, R"(, "maximumDisplayProbability": 1)");
    ASSERT_TRUE(coins->TryGenerateCoinFlip(20, 1, offer));
    EXPECT_EQ(offer.CoinDefinition.Id, "sure");
    EXPECT_THAT(offer.RolledCoinChances, ElementsAre("0", "1"));
    // One flip is all that an attempt has until the setting is changed.
    EXPECT_FALSE(coins->TryGenerateCoinFlip(20, 1, offer));
    // Here 0 lifts the limit. The maximum of 1 is not repeated and stays in force, which keeps
    // "sure" certain.
    Coins(three, R"(, "coinFlipsPerLevelAttempt": 0)");
    EXPECT_TRUE(coins->TryGenerateCoinFlip(20, 1, offer));
    // The start is told once, and the number is the count of flips before the current one.
    EXPECT_THAT(told, ElementsAre("start", "hopeless,sure 0 $[a:0, b:1]", "hopeless,sure 1 $[a:0, b:1]"));
    EXPECT_EQ(coins->CoinFlipAttempts(), 2);
    EXPECT_EQ(coins->AwardedCoinFlipMoves(), 8);

    coins->SetDebugInfo("off", false);
    EXPECT_TRUE(coins->TryGenerateCoinFlip(20, 1, offer)) << "developers may have any coin";
    EXPECT_EQ(offer.DisplayProbability, 1);
    // A coin forced by a developer does not count as an attempt.
    EXPECT_EQ(coins->CoinFlipAttempts(), 2);
    coins->SetDebugInfo("unknown", false);
    EXPECT_FALSE(coins->TryGenerateCoinFlip(20, 1, offer));
    coins->ResetAttempt();
    Player().SetUnlockedLevel(18);
    Configure<CoinFlipConfig>(R"({"minLevel": 19})");
    EXPECT_FALSE(coins->TryGenerateCoinFlip(20, 1, offer));
}

TEST_F(CoinFlipTest, TheCoinFliesToTheMovesOrGoesUpInSmoke) {
    Play();
    // Empty means that the popup has not finished, which has to be told apart from a finished toss
    // that brought 0 moves.
    std::optional<int32_t> result;
    for (const int32_t moves : {5, 0}) {
        const auto config = std::make_shared<CoinFlipPopupConfig>();
        config->CoinFlipOfferData.CoinDefinition.HeadsMoves = 5;
        config->CoinFlipOfferData.LandedHeads = moves > 0;
        config->CoinFlipOfferData.AwardedMoves = moves;
        config->PopupComplete = [&](const CoinFlipService::CoinFlipOfferData &data) { result = data.AwardedMoves; };
        Open(config);
        // The label shows what heads would bring, so it reads the same in the losing round.
        EXPECT_EQ(TextOf("Heads"), "+5");
        Step(120);
        EXPECT_FALSE(result) << "the player tosses it";
        Click("Flip", 60);
        EXPECT_FALSE(result);
        Step(180);
        EXPECT_EQ(std::exchange(result, {}), moves);
    }
}

TEST_F(CoinFlipTest, DevelopersSeeTheChances) {
    Play();
    Coins(
        R"({"id": "a", "enabled": true, "headsMoves": 2, "b": 0.5}, {"id": "b", "enabled": true, "tailsMoves": 4, "b": 0.2})",
        R"(, "maximumDisplayProbability": 1, "coinFlipsPerLevelAttempt": -1)");
    // "b" is rolled first at 20%, so "a" is reached in 80% of cases and selected in 0.8 * 50% =
    // 40%. Together that is 60%. With an even toss the moves are 0.2 * 2 + 0.4 * 1 = 0.8.
    const std::string lines = CoinFlipLiveDebug::LinesOf(*coins, 20);
    EXPECT_THAT(lines, HasSubstr("Total Coin Flip Attempts: 0/Unlimited\n"));
    EXPECT_THAT(lines, HasSubstr("b: roll 20%, selected 20%, +0/+4, a=0 b=0.2\na: roll 50%, selected 40%"));
    const DebugPage page("CoinFlipDebugMenuWidget");
    EXPECT_TRUE(page.Has("In-Level Coin Flip Debug"));
    page.root.GetComponentInChildren<Toggle>()->SetOn(true);
    EXPECT_TRUE(coins->LiveDebugIsEnabled());
    EXPECT_THAT(lines,
                HasSubstr("Any Coin Probability: 60%\nNo Coin Probability: 40%\nExpected Moves From Coin Flip: 0.8"));
}

}
}
