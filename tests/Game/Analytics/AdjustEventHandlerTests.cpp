/*
 * Sends level, purchase, login, offer and advert events over a new event bus and compares the
 * tokens that StandIns::Attribution has recorded. The reporting object is instantiated after the
 * bus is bound, so that it listens there, and gets a step to start before the first event.
 */
#include "Game/Events/AdEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/GameFixture.h"

#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "StandIns/Phone/Attribution.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;

TEST_F(GameTest, AttributionHearsOfMilestonesOnce) {
    const StandIns::Attribution &told = StandIns::Attribution::Current();
    ASSERT_TRUE(told.config);
    EXPECT_EQ(told.config->appToken, "tarrowby-android");
    EXPECT_FALSE(told.config->firstSessionDelay) << "The age is known";
    EXPECT_FALSE(told.parameters.at("ostrel").empty());

    // Uses a new event bus: whoever listens on the usual one would expect a level that is being played.
    Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
    Instantiate(ContentLoader::Current().Load<Template>("analytics/Attribution")->Root());
    Step();
    // Four wins give just two tokens, "level10" and "tutorial". The second win of level 10 has
    // isLevelingUp false and must not add another "level10".
    for (const auto &[level, isFirst] : {std::pair(10, true), {10, false}, {11, true}, {19, true}}) {
        MatchGame::LevelPreWinEvent won;
        won.levelNumber = level;
        won.isLevelingUp = isFirst;
        Services::Event()->Dispatch(won);
    }
    // A price of 0 is still told as a sale, but without revenue: "sale" instead of "sale 4.99EUR".
    for (const double price : {4.99, 0.0}) {
        Norvex::PurchaseSuccessEvent bought;
        bought.price = price;
        bought.currency = "EUR";
        Services::Event()->Dispatch(bought);
    }
    Services::Event()->Dispatch<Norvex::FirstTimeLoginEvent>();
    Services::Event()->Dispatch<DesperateBuyKeepPlaying>();
    Services::Event()->Dispatch<AdRewardedEvent>();
    std::vector<std::string> tokens;
    for (const Norvex::AttributionEvent &event : told.events)
        tokens.push_back(event.token + (event.revenue ? " " + ToText(*event.revenue) + event.currency : ""));
    EXPECT_THAT(tokens, ElementsAre("level10", "tutorial", "sale 4.99EUR", "sale", "social", "moves", "advert"));
}

}
}
