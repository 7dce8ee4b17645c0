/*
 * Tests the rules of the hint words quest, where won levels bring guesses and guessed letters
 * uncover the words of the day. Some tests play a small quest of two days that is written out
 * here, others play the real Honey Words from the calendar, and two ask the word provider
 * directly. They drive the model as the screens would, by telling it which popups were shown, and
 * move the clock by hours. A day gives way to the next by the clock, but one that was played waits
 * until its end popup was shown.
 */
#include "Game/EventKit/Quests/CalendarFixture.h"
#include "Game/KeysAsTexts.h"

#include "Game/Events/MapEvents.h"
#include "Game/Events/QuestTrackingEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"
#include "Game/LiveEvents/HoneyWords/WordProvider.h"
#include "Game/Player/Records/Collections.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Foundation/Files.h"
#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using enum PlayerFacingStates;
using testing::ElementsAre;

// Binds the word provider and its configuration, registers the quest's rewards and model, and
// notes each quest update as text in told.
struct HintWordsTest : CalendarEventTest {
    HintWordsTest() {
        Services &services = Services::Container();
        services.Bind<WordProvider>();
        services.Bind<ConfigRootCache>();
        services.BindInstance<ITranslationService>(std::make_shared<KeysAsTexts>());
        // The cache must know the handler of the word provider before SetWords sends the words
        // through it.
        services.Resolve<ConfigRootCache>()->Initialize({}, {roots.get()});
        SetWords(ReadFile("content/events/honey-words/roots/wordProvider.json"));
        rewards.AddNamed("Tarrowby.HintWordGuessReward", "hint_word_guess");
        rewards.Add("Coins");
        // The model goes by two names: the calendar's Honey Words ask for the first, the small
        // quest of BeginWords for the second.
        for (const char *name : {"HoneyWords", "HintWordsQuestModel"})
            Add<HintWordsQuestModel>(name, {tracking.get()});
        Services::Event()->AddEventHandler<QuestUpdateEvent>([this](QuestUpdateEvent &event) {
            told.push_back(Format("{0} {1} {2}", event.EventId, event.SubEventId, *event.CompletionRate));
        });
    }
    static void SetWords(const std::string &root) {
        const Dictionary tree{{"wordProvider", Json::Parse(root)}};
        Services::Container().Resolve<ConfigRootCache>()->Update(tree, {});
    }

    // Two days: two words on the first, one on the second.
    HintWordsQuestModel &BeginWords(const char *settings = "") {
        // The 48 hours are shared by two tasks, so each has 24 and Pass(24.1) ends just inside the
        // second. Doubled braces are plain braces to Format; {0} and {1} are the start and the
        // end, and {2} takes further data settings.
        const int64_t now = clock.UnixMilliseconds();
        StartQuests(Format(
            R"({{words: {{className: "HintWordsQuestModel", unlock: {{eval: "1 == 1"}},
                vars: {{startTime: {{value: {0}}}, expiresAt: {{value: {1}}}}},
                data: {{ {2} tasks: [{{hintWords: [{{word: "letter", rewards: [{{key: "Coins", quantity: 10}}]}},
                                                 {{word: "Pie", rewards: [{{key: "Coins", quantity: 20}}]}}]}},
                                   {{hintWords: [{{word: "jam", rewards: [{{key: "Coins", quantity: 30}}]}}]}}]}}}}}})",
            now, now + 48 * 3'600'000, settings));
        return Words("words");
    }
    static HintWordsQuestModel &Words(const char *id = "honeyWords") { return Quest<HintWordsQuestModel>(id); }
    // Does what coming back to the map does: the world is loaded and then the quests are checked.
    void Return() {
        Services::Event()->Dispatch(LoadWorld());
        Check();
    }
    // Tells only whether the last letter was right, though every letter is tried. With no letters
    // it gives false.
    static bool Try(HintWordsQuestModel &words, std::u32string_view letters) {
        bool isRight = false;
        for (const char32_t letter : letters)
            isRight = words.TryLetter(letter);
        return isRight;
    }
    // Plays without a wrong guess.
    static void Play(HintWordsQuestModel &words) {
        // Each turn takes a letter that is still missing, so every guess counts. A won round has
        // no such letter left and must be claimed and exchanged for the next one before the loop
        // goes on. It stops when the guesses or the words run out.
        while (words.TryAmount() > 0 && !words.HasCompletedAllWords()) {
            words.TryLetter(*words.CurrentRoundInfo()->FindControl->MissingLettersToFind.begin());
            if (words.CurrentRoundInfo()->HasWonRound()) {
                words.ClaimCurrentRoundReward();
                words.LoadNextRound();
            }
        }
    }

    const Owned<ConfigRootHandlerBase> roots{
        Type::Find("Tarrowby.WordProviderConfigHandler")->New<ConfigRootHandlerBase>()};
    const Owned<DataAsset> tracking = CreateAsset<HintWordsQuestTracking>();
    std::vector<std::string> told;
};

TEST_F(HintWordsTest, WonLevelsBringGuessesAndAFoundWordPaysOnce) {
    HintWordsQuestModel &words = BeginWords();
    EXPECT_EQ(words.CurrentState(), START);
    // Until the badge was shown, a won level brings no guess. The first win after that moves the
    // quest from START to PROGRESS with one guess.
    WinNewLevel();
    EXPECT_EQ(words.TryAmount(), 0) << "nobody has told him yet";
    words.DisplayedBadgeOnStartStateOnce();
    WinNewLevel();
    EXPECT_EQ(std::pair(words.CurrentState(), words.TryAmount()), std::pair(PROGRESS, 1));
    ASSERT_TRUE(words.ShouldDisplayFtue());
    words.DisplayedFtue();
    EXPECT_EQ(words.TryAmount(), 1) << "only who has none is given one";

    // Each letter tried costs a guess, right or wrong: "te" and the repeated "t" take 7 down to 4,
    // and "lr" takes it to 2. The "p" then costs nothing, because the word is already complete.
    words.SetTryAmount(7);
    EXPECT_EQ(words.CurrentRoundInfo()->AllLettersInDisplaySequence.size(), 14);
    EXPECT_TRUE(Try(words, U"te"));
    EXPECT_EQ(words.CurrentRoundInfo()->WordWithUnderscores(), "_ETTE_");
    // T and E uncover 4 of the 6 letters, which is 67 percent when rounded.
    EXPECT_EQ(told.back(), "words_day1 word1 67");
    EXPECT_FALSE(Try(words, U"t")) << "again";
    EXPECT_EQ(words.TryAmount(), 4);
    EXPECT_TRUE(Try(words, U"lr"));
    EXPECT_FALSE(Try(words, U"p")) << "the next word has not come yet";
    EXPECT_EQ(words.TryAmount(), 2);
    words.ClaimCurrentRoundReward();
    words.LoadNextRound();
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "pie");
    EXPECT_EQ(words.CurrentRoundInfo()->WordHintLocalizationKey, "bw_hint_pie");

    // The player's state is replaced, as after a sign-in.
    Try(words, U"p");
    Services::Event()->Dispatch<FinishUserStateChangeEvent>();
    EXPECT_EQ(words.CurrentRoundInfo()->WordWithUnderscores(), "P__");
    // The "p" left one guess and this win makes it two. It would be three if the rules from before
    // the change of state still heard of wins.
    WinNewLevel();
    EXPECT_EQ(words.TryAmount(), 2) << "only the new rules hear of it";
    Play(words);
    EXPECT_EQ(words.CurrentState(), END);
    EXPECT_FALSE(Try(words, U"a"));
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 10, Coins: 20");

    // The reset makes the rewards payable again. Nine guesses are plenty, as "letter" needs four
    // different letters and "pie" three.
    words.DebugResetForFirstWordOfTheTask();
    words.StartEvent();
    words.SetTryAmount(9);
    Play(words);
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 10, Coins: 20") << "a tester finds them once more";
}

TEST_F(HintWordsTest, WhoHasEnoughGuessesPlaysOnWhenTheTimeIsOver) {
    HintWordsQuestModel &words = BeginWords();
    words.StartEvent();
    words.SetTryAmount(4);
    Try(words, U"te");
    Pass(24.1);
    // L and R are still missing, so two guesses are enough for a last chance and one is not. The
    // text about too few guesses is only for a player who has some; with none left it simply says
    // that the time is over.
    for (const auto &[tries, hasLastChance, text] :
         {std::tuple(2, true, "all_outOfTime"), {1, false, "bw_oot_not_enough_guesses"}, {0, false, "all_outOfTime"}}) {
        words.SetTryAmount(tries);
        EXPECT_EQ(words.HasLastChance(), hasLastChance) << tries;
        EXPECT_EQ(words.CurrentState(), hasLastChance ? PROGRESS : END) << tries;
        EXPECT_EQ(words.Localization()->EndPopupOutOfTimeDescription(), text) << tries;
    }
    words.SetTryAmount(5);
    words.DisplayedLastChance();
    EXPECT_EQ(words.TrackingSubEventId(), "FTUE") << "he has not seen the guide";
    // The last chance was accepted above, so it is not offered again even when the state is
    // replaced.
    Services::Event()->Dispatch<FinishUserStateChangeEvent>();
    EXPECT_FALSE(words.HasLastChance()) << "it is still in use";
    Return();
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "letter") << "its end was not shown yet";
    // Finding L and R leaves 3 of the 5 guesses, just enough for the three letters of "pie", so
    // the last chance goes on into the next word.
    Try(words, U"lr");
    words.LoadNextRound();
    EXPECT_TRUE(words.CanKeepPlayingLastChanceOnMainPopup());
    // Once the end was shown, the return brings the second day, which starts afresh: the guesses
    // that were left are not carried over.
    words.DisplayedEndPopup();
    Return();
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "jam");
    EXPECT_EQ(std::pair(words.CurrentState(), words.TryAmount()), std::pair(START, 0));
    words.StartEvent();
    // Three guesses are just enough for "jam".
    words.SetTryAmount(3);
    Play(words);
    words.DisplayedEndPopup();
    Services::Event()->Dispatch<FinishUserStateChangeEvent>();
    EXPECT_FALSE(words.IsActive()) << "the last day is over";
}

TEST_F(HintWordsTest, ADayGivesWayByTheClockOnceItsEndWasTold) {
    HintWordsQuestModel &words = BeginWords();
    words.StartEvent();
    // One guess is too few for the four different letters of "letter", so there is no last chance,
    // yet the day stays until its end popup was shown. After that the clock alone brings the next
    // day, without a return to the map.
    words.SetTryAmount(1);
    Pass(24.1);
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "letter");
    words.DisplayedEndPopup();
    Pass(0.1);
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "jam");
    EXPECT_EQ(words.CurrentState(), START);
}

TEST_F(HintWordsTest, ADayThatNobodyHasBegunGivesWayByTheClock) {
    const HintWordsQuestModel &words = BeginWords();
    // 23.9 hours is still the first day, and 0.2 more is the second. As the event was never
    // started, no end popup has to be shown first.
    Pass(23.9);
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "letter");
    Pass(0.2);
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "jam");
    EXPECT_EQ(words.CurrentState(), START);
}

TEST_F(HintWordsTest, ATaskThatHasLostThePresentWordIsOver) {
    HintWordsQuestModel &words = BeginWords();
    words.StartEvent();
    // An index beyond the last word is brought back to the last one, here "pie".
    words.DebugSetRoundIndex(99);
    EXPECT_EQ(words.CurrentRoundInfo()->HiddenWord, "pie");
    const Dictionary task = words.DebugConfigData().TaskDataObject(0);
    // Only "letter" stays in the task, while the player's state still points to the second word.
    // The change goes into the quest's own data, because the dictionary is a handle to it and not
    // a copy.
    task.Set("hintWords", List{task["hintWords"].AsList()[0]});
    Services::Event()->Dispatch<FinishUserStateChangeEvent>();
    // Even with guesses in hand the task counts as over: the letter is refused and costs nothing.
    words.SetTryAmount(3);
    EXPECT_EQ(std::pair(words.CurrentState(), Try(words, U"p")), std::pair(END, false));
    EXPECT_EQ(words.TryAmount(), 3);
}

TEST_F(HintWordsTest, AllPlayersGetTheSameWordsAndOthersNextTime) {
    SetWords(R"({"wordList": [{"word": "tea"}, {"word": "pie"}, {"word": "jam"}, {"word": "nut"}, {"word": "pan"},
        {"word": "ice"}, {"word": "bun"}, {"word": "cake"}]})");
    // The places with a 3 are 0, 1, 3, 4, 6 and 7, so one occurrence uses six of the seven words
    // with three letters, and all six must differ.
    const std::vector<int32_t> lengths{3, 3, 4, 3, 3, 4, 3, 3, 4};
    const ServiceRef<WordProvider> provider;
    const auto wordAt = [&](int32_t place, int32_t occurrence) {
        return provider->GetGlobalWord(lengths, place, 46, occurrence).word;
    };
    const std::vector<std::string> shuffled{wordAt(0, 1), wordAt(1, 1), wordAt(3, 1),
                                            wordAt(4, 1), wordAt(6, 1), wordAt(7, 1)};
    EXPECT_EQ(std::set(shuffled.begin(), shuffled.end()).size(), 6);
    // Place 4 is the fourth with three letters, so its index is 3. In the second occurrence the
    // count goes on to 6 + 3 = 9, and 9 modulo the 7 words is 2. In the third it is 12 + 3 = 15,
    // which gives 1.
    EXPECT_EQ(wordAt(4, 2), shuffled[2]);
    EXPECT_EQ(wordAt(4, 3), shuffled[1]);
    // "cake" is the only word with four letters, so it comes in every occurrence. A length without
    // words gives "error".
    EXPECT_EQ(wordAt(8, 5), "cake");
    EXPECT_EQ(provider->GetGlobalWord(std::vector{9}, 0, 46, 1).word, "error");
}

TEST_F(HintWordsTest, APlayersOwnWordsComeAgainWhenAllWereUsed) {
    // Each row holds a setting, the word that must be picked and the used words afterwards. A and
    // C are used, so only B can come. With room for just 2 used words the oldest, A, drops out.
    for (const auto &[root, used, left] : {std::tuple(R"("maxUsedWordPerLength": 10)", "B", "A,C,B"),
                                           {R"("maxUsedWordPerLength": 2)", "B", "C,B"},
                                           {R"("usedWordsReturnPercentage": 0)", "B", "A,C,B"}}) {
        SetWords(Format(R"({{{0}, "wordList": [{{"word": "A"}}, {{"word": "B"}}, {{"word": "C"}}]}})", root));
        const ServiceRef<WordProvider> provider;
        // The list is a handle to the player's state, so the word that GetWord adds can be read
        // from it below.
        const List list = provider->State().GetUsedWordList(1);
        list.Clear();
        list.Add("A");
        list.Add("C");
        EXPECT_EQ(provider->GetWord(1).word, used);
        std::string all;
        for (const Value &word : list.Items())
            all.append(all.empty() ? "" : ",").append(word.AsText());
        EXPECT_EQ(all, left);
    }
    const List all{"A", "B", "C"};
    // The setting of the last row, 0 percent, still holds here.
    EXPECT_EQ(ServiceRef<WordProvider>()->GetAvailableWords({{"A"}, {"B"}, {"C"}}, all).size(), 1)
        << "of 0 percent one comes back at least";
}

// A player who wins five new levels a day while the bonus runs.
TEST_F(HintWordsTest, AnOrdinaryPlayerFindsNearlyAllHoneyWords) {
    State().Set("unlockedLevel", 29);
    Begin("honeyWords");
    std::set<std::string> seen;
    // Plays one day in the order that the screens would: return, start, guide, levels, guesses,
    // end popup. The end popup must come last, or the next return would stay on this day. Only the
    // first word of the day goes into seen.
    const auto playDay = [&] {
        Return();
        HintWordsQuestModel &words = Words();
        EXPECT_EQ(words.CurrentState(), START);
        seen.insert(words.CurrentRoundInfo()->HiddenWord);
        words.StartEvent();
        if (words.ShouldDisplayFtue())
            words.DisplayedFtue();
        // The bonus is switched on before the levels are won, so that it runs during all five
        // wins.
        words.SetBonusActivated(true);
        for (int32_t i = 0; i < 5; ++i)
            WinNewLevel();
        Play(words);
        words.DisplayedEndPopup();
    };
    // He plays 21.5, 45.5 and 69.5 hours after the start, late in each of the three days.
    Pass(21.5);
    for (const int day : {0, 1, 2}) {
        if (day > 0)
            Pass(24);
        playDay();
        // The expected rewards are read from the configuration, so he must find every word of the
        // day, whichever words and amounts the content holds.
        EXPECT_EQ(rewards.TakeGranted(), PromisedAt(Format("honeyWords.data.tasks[{0}]", day)));
    }

    // The app stays open until the Honey Words come again.
    Pass(53.0 * 24);
    // The loop waits up to three more days for the quest to run again, so the test does not depend
    // on the exact day.
    for (int day = 0; day < 3 && Words().State() != QuestModelState::InProgress; ++day)
        Pass(24);
    EXPECT_EQ(Words().DebugConfigData().RecurrenceCount(), 2);
    EXPECT_FALSE(seen.contains(Words().CurrentRoundInfo()->HiddenWord));
}

TEST_F(HintWordsTest, WhoComesLateBeginsWithTheWordsOfThatDay) {
    State().Set("unlockedLevel", 28);
    Begin("honeyWords");
    // 30 hours is inside the second day. At level 28 the quest is still locked and has no round.
    Pass(30);
    EXPECT_FALSE(Words().CurrentRoundInfo()) << "nobody plays yet";
    EXPECT_FALSE(Words().MustPopOnDeactivate());
    State().Set("unlockedLevel", 29);
    Check();
    // Index 1 is the second day: the first one is skipped, not made up for. A beginner's first
    // word is "egg" all the same.
    EXPECT_EQ(Words().DebugHintWordsTask().TaskIndex(), 1);
    EXPECT_EQ(Words().CurrentState(), START);
    EXPECT_EQ(Words().CurrentRoundInfo()->HiddenWord, "egg");
}

TEST_F(HintWordsTest, ADayThatWasLeftOutGivesWayWithoutAWord) {
    HintWordsQuestModel &words = BeginWords();
    // The invitation calls this as soon as it opens, before the player does anything.
    words.StartEvent();
    // The event was started but not a single guess was earned. Unlike a day with a guess left,
    // this one asks for no end popup and gives way at the next return.
    Pass(24.1);
    EXPECT_FALSE(words.MustPopOnDeactivate());
    Return();
    EXPECT_EQ(std::pair(words.CurrentState(), words.DebugHintWordsTask().TaskIndex()), std::pair(START, 1));
    Pass(24);
    EXPECT_FALSE(words.MustPopOnDeactivate());
}

TEST_F(HintWordsTest, WhoKnowsTheGameGetsNoBeginnersWord) {
    State().Set("unlockedLevel", 29);
    // The guide is marked as seen before the quest begins, because the first word is chosen with
    // that in mind.
    ServiceRef<User>()->Tutorials().MarkCompleted(HintWordsQuestModelStateData::TUTORIAL);
    Begin("honeyWords");
    EXPECT_NE(Words().CurrentRoundInfo()->HiddenWord, "egg");
}

// Tapping a tried letter would waste a guess.
TEST(HintWordsLetter, ThatWasTriedCannotBeTapped) {
    const Dictionary file = Json::Parse(ReadFile("content/events/honey-words/Letter.json")).AsDictionary();
    for (const char *clip : {"#inactiveCorrect", "#inactiveIncorrect", "#guessCorrect", "#guessIncorrect"}) {
        // The path leads to the animated button of the letter itself; a value of 0 under the key
        // "0" means that it cannot be tapped.
        const Dictionary letter = file[clip].AsDictionary()["animate"].AsDictionary()["."].AsDictionary();
        EXPECT_EQ(Convert<int32_t>(letter["Button.interactable"].AsDictionary()["0"]), 0) << clip;
    }
}

}
}
