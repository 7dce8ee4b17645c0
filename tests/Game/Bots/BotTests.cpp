/*
 * Tests the fixed list of bots and the sequence that draws bot profiles for the player. The list
 * is loaded first and then read by id. The sequence keeps its position in a state dictionary, from
 * which a second generator resumes. Both run on a started device whose backend can be told to
 * fail.
 */
#include "Game/Accounts/DeviceFixture.h"

#include "Game/Bots/BotProfileProvider.h"
#include "Game/Bots/BotProfileSequenceGenerator.h"
#include "Game/Bots/LowQualityBotProfileProvider.h"

#include <set>

namespace Tarrowby {
namespace {

struct BotTest : DeviceTest {
    BotTest() { Start("phone"); }
};

TEST_F(BotTest, EveryBotOfTheListHasANameAndAPictureOfItsOwn) {
    LowQualityBotProfileProvider &bots = *Norvex::ServiceRef<LowQualityBotProfileProvider>();
    const auto count = bots.GetBotCount();
    StepUntil([&] { return count->HasValue(); });
    // Sets drop duplicates, so a size of 60 means that no name or picture occurs twice.
    std::set<std::string> names;
    std::set<Sprite *> pictures;
    for (int32_t id = 0; id < count->Value(); ++id) {
        const auto info = bots.GetBotInfo(id)->Value().value();
        names.insert(info.BotName);
        pictures.insert(info.Sprite.Get());
    }
    EXPECT_EQ(names.size(), 60u);
    EXPECT_EQ(pictures.size(), 60u);
    EXPECT_FALSE(pictures.contains(nullptr));
    // Ids run from 0 to 59, so 60 is the first one outside. It gives an empty value and one logged
    // error.
    EXPECT_FALSE(bots.GetBotInfo(60)->Value());
    EXPECT_THAT(std::exchange(errors, {}), testing::ElementsAre(testing::HasSubstr("could not find id 60")));
}

TEST_F(BotTest, TheSequenceComesBackFromTheStateAndAPictureComesInAnyCase) {
    const auto idsOf = [](const BotProfileSequenceGenerator &generator) {
        return std::set{generator.GetBotProfile(0)->Id(), generator.GetBotProfile(1)->Id()};
    };
    // Both generators get this dictionary, which is how the second finds the ids of the first.
    const Dictionary state;
    BotProfileSequenceGenerator generator(state);
    generator.Initialize(true);
    generator.CreateBotProfiles(2, true);
    const std::set first = idsOf(generator);
    Step(5, frame);
    // A second batch replaces the first and shares no id with it. Index 2 stays empty, as only two
    // profiles were asked for.
    generator.CreateBotProfiles(2, true);
    EXPECT_FALSE(generator.GetBotProfile(2));
    for (const int32_t id : idsOf(generator))
        EXPECT_FALSE(first.contains(id));

    std::vector<Sprite *> shown;
    const auto show = [&](Sprite *sprite) { shown.push_back(sprite); };
    generator.GetBotProfile(0)->WhenProfileSpriteLoaded(show);
    Step(5, frame);
    BotProfileSequenceGenerator restarted(state);
    restarted.Initialize(false);
    // From here on picture requests fail. Profile 0 still shows the picture loaded earlier, while
    // profile 2, new in this batch, falls back to the default image.
    backend.AddFault("/pictures/", StandIns::Fault::Status(404));
    restarted.CreateBotProfiles(3, false);
    EXPECT_EQ(idsOf(restarted), idsOf(generator));
    restarted.GetBotProfile(0)->WhenProfileSpriteLoaded(show);
    restarted.GetBotProfile(2)->WhenProfileSpriteLoaded(show);
    Step(5, frame);

    Sprite *fallback = Norvex::ServiceRef<BotProfileProvider>()->DefaultImage();
    ASSERT_THAT(shown, testing::Each(testing::NotNull()));
    EXPECT_THAT(shown, testing::ElementsAre(testing::Ne(fallback), shown.at(0), fallback));
}

}
}
