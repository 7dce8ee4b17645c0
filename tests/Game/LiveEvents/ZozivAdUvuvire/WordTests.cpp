/*
 * Tests a sub-quest in which the player uncovers a word letter by letter by winning levels at the
 * first attempt. The fixture starts one quest from a definition with two words and a reward for
 * each. The test then plays or announces wins and losses and reads back the visible letters, the
 * count and the coins granted.
 */
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/ZozivAdUvuvire/ZozivAdUvuvireQuestModels.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// Two words; the first has three letters.
struct WordTest : QuestsTest {
    WordTest() {
        rewards.Add("Coins");
        Add<ZozivAdUvuvireSubQuestModel>();
        // The target of 3 counts letters. In UTF-8 the first word takes five bytes, so a count of
        // bytes would not fit.
        StartQuests(R"({word: {className: "ZozivAdUvuvireSubQuestModel", unlock: {eval: "1 == 1"},
            vars: {characterCount: {value: "0"}, recurrenceCount: {value: "1"}},
            completion: {all: {eval: "characterCount", target: 3}},
            rewards: {r: {source: "quests.word.data.rewards", useExpr: true}},
            data: {words: ["ÉTÉ", "PIE"], rewards: [{type: "Coins", amount: 7}, {type: "Coins", amount: 8}]}}})");
    }
    ZozivAdUvuvireSubQuestModel &Word() { return Quest<ZozivAdUvuvireSubQuestModel>("word"); }
    int32_t ChooseNewLevel() {
        const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
        ServiceRef<ILevelDataPayload>()->SetCurrentLevel(newest);
        return newest;
    }

    TestRewards rewards;
};

TEST_F(WordTest, EachWinAtTheFirstAttemptUncoversALetter) {
    EXPECT_EQ(Word().Word(), "ÉTÉ");
    EXPECT_FALSE(Word().IsCharacterVisible(0) || Word().IsCharacterVisible(1) || Word().IsCharacterVisible(2));
    // This loss turns the win that follows into a second attempt.
    Lose(ChooseNewLevel());
    Win(ChooseNewLevel(), 1, 100);
    EXPECT_EQ(Word().CharacterCount(), 0) << "it was the second attempt";

    Load(ChooseNewLevel());
    EXPECT_FALSE(Word().WillLoseProgressOnLoss()) << "without a move nothing is lost";
    Services::Event()->Dispatch<MatchGame::LevelMoveConsume>();
    EXPECT_TRUE(Word().WillLoseProgressOnLoss());
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Word().CharacterCount(), 1);
    EXPECT_TRUE(Word().IsCharacterVisible(Word().RevealCharacterIndex()));
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Word().CharacterCount(), 1) << "a level counts once";

    // Two letters are missing from the target, so three wins leave one to spare, and still only
    // the first word's 7 coins are granted.
    for (int i = 0; i < 3; ++i)
        Win(ChooseNewLevel(), 1, 100);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 7");
    EXPECT_TRUE(Word().IsActive()) << "it can still be looked at";
}

}
}
