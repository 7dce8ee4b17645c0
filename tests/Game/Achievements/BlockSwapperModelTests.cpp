/*
 * Starts the game's own block swapper achievement and checks that the board then turns a bomb into
 * a rainbow block.
 */
#include "Game/GameFixture.h"

#include "Game/Achievements/AchievementsConfig.h"
#include "Game/Achievements/BlockSwapperModel.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "MatchGame/Board/BlockDefinition.h"

#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

struct BlockSwapperModelTest : GameTest {};

TEST_F(BlockSwapperModelTest, MakesBlocksOfAnotherKind) {
    ContentLoader &content = ContentLoader::Current();
    const auto entry = std::make_shared<AchievementModelConfig>();
    entry->FromObject(Dictionary{{"name", "BlockSwapperModel"}, {"isActive", true}});
    entry->SetId("swapper");
    const auto design = content.Load<BlockSwapperModel>("achievements/lists/achievementModels#blockSwapper");
    // Initialize changes the model, so it works on a copy and leaves the loaded asset as it was.
    const auto model = CopyOf(*design);
    // The entry must have its id by now, since the new record is made from it. The model runs
    // before the game starts.
    model->Initialize("swapper", entry, Player().GetComponent<Achievements>()->CreateNew(entry.get()));
    Play();
    const auto bomb = content.Load<MatchGame::BlockDefinition>("board/blocks/bomb/Bomb");
    const MatchGame::BlockDefinition *other = Board().Board().GetBlockDefinitionRemapping(*bomb);
    ASSERT_TRUE(other);
    // Compares addresses, so the board must return the loaded asset itself, not a copy.
    EXPECT_EQ(other, content.Load<MatchGame::BlockDefinition>("board/blocks/rainbow/Rainbow").Get());
}

}
}
