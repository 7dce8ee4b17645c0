/*
 * Tests the quest in which wins at the first attempt uncover the letters of a word. WordTest plays
 * a small quest that is written out here and looks at single levels and their events.
 * IcingLettersTest plays the real event from the calendar and looks at how words, letters and
 * rewards change with the days and the configuration.
 */
#include "Game/EventKit/Quests/CalendarFixture.h"

#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireQuestModels.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// A quest with two words, the first of three letters.
struct WordTest : QuestsTest {
    WordTest() {
        rewards.Add("Coins");
        Add<ZozivAdUvuvireSubQuestModel>();
        // The target of 3 is the number of letters in "ÉTÉ". Its É takes two bytes in UTF-8, so
        // the visible places must be counted in letters and not in bytes.
        StartQuests(R"({word: {className: "ZozivAdUvuvireSubQuestModel", unlock: {eval: "1 == 1"},
            vars: {characterCount: {value: "0"}, recurrenceCount: {value: "1"}},
            completion: {all: {eval: "characterCount", target: 3}},
            rewards: {r: {source: "quests.word.data.rewards", useExpr: true}},
            data: {words: ["ÉTÉ", "PIE"], rewards: [{type: "Coins", amount: 7}, {type: "Coins", amount: 8}]}}})");
    }
    ZozivAdUvuvireSubQuestModel &Word() { return Quest<ZozivAdUvuvireSubQuestModel>("word"); }

    TestRewards rewards;
};

TEST_F(WordTest, EachWinAtTheFirstAttemptUncoversALetter) {
    EXPECT_EQ(Word().Word(), "ÉTÉ");
    EXPECT_FALSE(Word().IsCharacterVisible(0) || Word().IsCharacterVisible(1) || Word().IsCharacterVisible(2));
    // The level is lost and then won, and such a win uncovers nothing.
    PlayNewLevels("lw");
    EXPECT_EQ(Word().CharacterCount(), 0) << "it was the second attempt";

    ChooseNewLevel();
    EXPECT_TRUE(Word().CanMakeProgressOnLevelWin()) << "the card before the level says so";
    Load(ChooseNewLevel());
    EXPECT_FALSE(Word().WillLoseProgressOnLoss()) << "without a move nothing is lost";
    // Only a move that was used puts progress at risk; loading the level alone does not.
    Services::Event()->Dispatch<MatchGame::LevelMoveConsume>();
    EXPECT_TRUE(Word().WillLoseProgressOnLoss());
    // The letter counts as soon as the win is announced, before the level has ended.
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Word().CharacterCount(), 1);
    EXPECT_TRUE(Word().IsCharacterVisible(Word().RevealCharacterIndex()));
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(Word().CharacterCount(), 1) << "a level counts once";

    // One letter is there already, so the second win completes the word and the third is one too
    // many. The reward is still paid only once.
    PlayNewLevels("www");
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 7");
    EXPECT_TRUE(Word().IsActive()) << "it can still be looked at";
    ChooseNewLevel();
    EXPECT_FALSE(Word().CanMakeProgressOnLevelWin());
}

struct IcingLettersTest : CalendarEventTest {
    IcingLettersTest() {
        Add<ZozivAdUvuvireQuestModel>("IcingLetters");
        Add<ZozivAdUvuvireSubQuestModel>("IcingLettersWord");
        Add<ZozivAdUvuvireWatchQuestModel>("IcingLettersWatch");
        State().Set("unlockedLevel", 29);
        Begin("icingLetters");
    }
    ZozivAdUvuvireSubQuestModel &Word() { return Quest<ZozivAdUvuvireSubQuestModel>("icingLettersWord"); }
    ZozivAdUvuvireWatchQuestModel &Watch() { return Quest<ZozivAdUvuvireWatchQuestModel>("icingLettersWatch"); }
    // The word is read from the configuration, so the tests hold when the content changes.
    std::string WordOf(int32_t day) const {
        return gs::data::Data::Get<std::string>(quests, Format("icingLettersWord.data.words[{0}]", day));
    }
};

TEST_F(IcingLettersTest, EachDayOfEachOccurrenceHasItsOwnWord) {
    EXPECT_EQ(Word().Word(), WordOf(0));
    EXPECT_TRUE(Watch().ShouldShowWatchPopup());
    Watch().WatchPopupShown();
    EXPECT_FALSE(Watch().ShouldShowWatchPopup());
    PlayNewLevels("ww");
    // The configuration is read anew in the middle of a word, after two letters. The three wins
    // that follow complete it and pay the first day's reward.
    ConfigureAgain();
    Check();
    EXPECT_EQ(Word().CharacterCount(), 2) << "a change of the configuration keeps the letters";
    PlayNewLevels("www");
    EXPECT_EQ(rewards.TakeGranted(), PromisedAt("icingLettersWord.data.rewards[0]"));

    Pass(24);
    EXPECT_EQ(Word().Word(), WordOf(1));
    EXPECT_EQ(Word().CharacterCount(), 0);
    EXPECT_TRUE(Watch().ShouldShowWatchPopup());
    Pass(24);
    EXPECT_EQ(Word().Word(), WordOf(2)) << "whether the last one was read or not";
    Pass(24);
    EXPECT_FALSE(Word().IsActive());
    // This is 28 days after the beginning. The next occurrence goes on with the fourth word of the
    // list instead of the first.
    Pass(25 * 24);
    EXPECT_EQ(Word().Word(), WordOf(3));
    EXPECT_EQ(rewards.TakeGranted(), "");
}

TEST_F(IcingLettersTest, WhoPlaysOnOverMidnightGetsTheNextWord) {
    Pass(20);
    // The configuration is read again at hour 20, still on the first day. Hour 25 must
    // nevertheless bring the second word and hour 49 the third, so the days count from the event's
    // start and not from this moment.
    ConfigureAgain();
    Pass(5);
    EXPECT_EQ(Word().Word(), WordOf(1));
    PlayNewLevels("wwwww");
    Pass(20);
    Pass(4);
    EXPECT_EQ(Word().Word(), WordOf(2)) << "and no word twice";
}

}
}
