/*
 * Builds the debug page of the hint words quest, with rows that show its data and controls that
 * change it. HintWordsWidget attaches the page to the quest, and AddWords then calls one Add
 * function per section. Rows are given readers, often member pointers run through std::invoke, so
 * they fetch values from the event when they are read and not when they are added. The only data
 * kept here is the text of the word list, a string shared by the button that fills it and the row
 * that shows it.
 */
#include "Game/EventKit/Quests/AttachableQuest.h"
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"
#include "Game/LiveEvents/HoneyWords/WordProvider.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Words = HintWordsQuestModel;
using Rows = DebugFormOf<Words>;

// Converts each letter to UTF-8 on its own and puts commas between them, so the letters a, b and c
// give "a, b, c".
template <std::ranges::input_range Letters>
static std::string TextOf(const Letters &letters) {
    std::vector<std::string> texts;
    // The view made from a letter points at the loop's own copy, so it must not be kept beyond the
    // current pass.
    for (const char32_t letter : letters)
        texts.push_back(ToUtf8(std::u32string_view(&letter, 1)));
    return Join(", ", texts);
}

// --- The event's state ---

template <typename T>
static T ValueOf(const ConfigSimpleValue<T> &remembered) {
    return remembered.Value();
}
// Lets AddState read plain booleans in the same way as remembered values. A plain number would
// also convert to bool here and show as true or false, so a field of that kind needs its own
// overload.
static bool ValueOf(bool value) { return value; }

static void AddState(const Rows &words) {
    using State = HintWordsQuestModelStateData;
    // The name serves twice: "TaskIndex" gives the title "State - TaskIndex" and the element name
    // "StateTaskIndex". The reader copies the member pointer, because it outlives this function,
    // while words is captured by reference only for the calls below.
    const auto row = [&words](const std::string &name, auto value) {
        words.Text("State - " + name + ": {0}",
                   [value](Words &event) { return ValueOf(std::invoke(value, event.DebugStateData())); },
                   {.name = "State" + name});
    };
    row("HasBuiltFtue", &State::HasBuiltFtue);
    row("TaskIndex", &State::TaskIndex);
    row("TaskPendingStart", &State::TaskPendingStart);
    row("TaskPendingDisplayFtue", &State::TaskPendingDisplayFtue);
    row("TaskPendingEndDisplay", &State::TaskPendingEndDisplay);
    row("TaskTriedLastChance", &State::TaskTriedLastChance);
    row("TaskTriesAmount", &State::TaskTriesAmount);
    row("TaskHasRoundData", &State::TaskHasRoundData);
    row("TaskAllWordsCompletedTimeStamp", &State::TaskCompletedAllWordsTimeStampInSeconds);
    row("TaskDisplayedBadgeOnStartStateOnce", &State::TaskDisplayedBadgeOnStartStateOnce);
    row("RoundIndex", &State::RoundIndex);
    row("IsFtueRound", &State::IsFtueRound);
    row("RoundAllLettersInDisplaySequence", &State::AllLettersInDisplaySequenceSerialized);
    row("RoundTriedLetters", &State::TriedLettersSerialized);
    row("RoundPendingDisplayNewWordUnlocked", &State::PendingDisplayNewWordUnlocked);
}

static void AddConfiguration(const Rows &words) {
    using Config = HintWordsQuestModelConfigData;
    // Unlike in the other sections, the element name gets no prefix here. The caller must pass it
    // in full, which is why only the first row's name begins with "Config".
    const auto row = [&words](const std::string &name, const std::string &title, auto value) {
        words.Text("Config - " + title + ": {0}",
                   [value](const Words &event) { return std::invoke(value, event.DebugConfigData()); }, {.name = name});
    };
    row("ConfigOnlyProgressOnFirstWin", "OnlyProgressOnFirstWin", &Config::OnlyProgressOnFirstWin);
    row("TaskDurationInSeconds", "TaskDurationInSeconds", &Config::TaskDurationInSeconds);
    row("NumberOfTasks", "NumberOfTasks", &Config::NumberOfTasks);
}

// Two rewards give a text such as "[id:a, #5], [id:b, #2]". The "empty_list" tells a round without
// rewards from the case in which there is no round to read.
static std::string FormatRewards(const RoundInfo &round) {
    std::vector<std::string> texts;
    for (const Norvex::RewardModel &reward : round.Rewards)
        texts.push_back(Format("[id:{0}, #{1}]", reward.Key, reward.Quantity));
    return texts.empty() ? "empty_list" : Join(", ", texts);
}

// The helpers read at different depths: row takes a value from the event, ofRound from its current
// round, letters from that round's FindControl, and ofTask from the event's task.
static void AddEvent(const Rows &words) {
    const auto row = [&words](const std::string &name, auto read, const std::string &title = {}) {
        words.Text("Event - " + (title.empty() ? name : title) + ": {0}", read, {.name = "Event" + name});
    };
    // Adds a row about the current round, if there is one.
    const auto ofRound = [&row](const std::string &name, auto value, const std::string &title = {}) {
        row(
            name,
            [value](const Words &event) {
                // Fetched anew on each read, because the current round can change while the page
                // is open, for instance through "Set Round Index".
                const RoundInfo *const round = event.CurrentRoundInfo();
                // The optional holds a copy of the value and gives both branches one type, so a
                // missing round yields nullopt and the null pointer is never followed.
                return round ? std::optional(std::invoke(value, *round)) : std::nullopt;
            },
            title);
    };
    const auto letters = [&ofRound](const std::string &name, auto some) {
        ofRound(name, [some](const RoundInfo &round) {
            // A round can exist without a FindControl, in which case the text is empty.
            return round.FindControl ? TextOf(std::invoke(some, *round.FindControl)) : std::string();
        });
    };
    const auto ofTask = [&row](const std::string &name, auto value, const std::string &title = {}) {
        row(name, [value](Words &event) { return std::invoke(value, event.DebugHintWordsTask()); }, title);
    };
    ofRound("CurrentRoundNumber", &RoundInfo::RoundNumber);
    ofRound("HiddenWord", &RoundInfo::HiddenWord);
    ofRound("HiddenWordHintLocalizationKey", &RoundInfo::WordHintLocalizationKey);
    // FormatRewards is a free function that takes the round, and std::invoke calls it just as it
    // reads a member pointer.
    ofRound("CurrentRewards", &FormatRewards, "Rewards");
    ofRound("HasWonRound", &RoundInfo::HasWonRound);
    row("NumberOfRounds", &Words::NumberOfRounds);
    letters("AllLettersOnDisplay", &FindControl::AllLettersOnDisplay);
    letters("MissingLettersToFind", &FindControl::MissingLettersToFind);
    letters("TriedLetters", &FindControl::TriedLetters);
    letters("CorrectlyFoundLetters", &FindControl::CorrectlyFoundLetters);
    // Name and title differ here: the element is named "EventLastChance", while the row reads
    // "Event - HasLastChance".
    row("LastChance", &Words::HasLastChance, "HasLastChance");
    ofTask("HasCompleteAllTaskWords", &HintWordsTask::HasCompletedAllWords);
    ofTask("IsTaskOver", &HintWordsTask::IsTaskOver);
    ofTask("IsLastTask", &HintWordsTask::IsLastTask);
    ofTask("IsTaskTerminated", &HintWordsTask::IsTaskTerminated);
    ofTask("AreAllTasksTerminated", &HintWordsTask::AreAllTasksTerminated, "EventAreAllTasksTerminated");
    ofRound("PendingDisplayNewWordUnlocked", &RoundInfo::PendingDisplayNewWordUnlocked);
}

// --- Times, updated each second ---

static void AddTimes(const Rows &words) {
    const auto row = [&words](const std::string &name, const std::string &title, auto value) {
        words.Text("Task - " + title + ": {0}", [value](Words &event) { return value(event.DebugHintWordsTask()); },
                   {.name = "Task" + name, .reads = ReadAgain::EverySecond});
    };
    // Ignores the task and shows the cached clock, the same one from which "Time Left" is worked
    // out.
    row("NowTime", "Now Time",
        [](const HintWordsTask &) { return FormatDateTimeSeconds(Norvex::TimeFormat::NowCached()); });
    row("StartTime", "Start Time",
        [](const HintWordsTask &task) { return FormatDateTimeSeconds(task.CurrentTaskStartTimeInSeconds()); });
    row("EndTime", "End Time",
        [](const HintWordsTask &task) { return FormatDateTimeSeconds(task.CurrentTaskEndTimeInSeconds()); });
    // An end at 1000 with the clock at 940 leaves 60 seconds. After the end the difference is
    // negative.
    row("TimeLeft", "Time Left", [](const HintWordsTask &task) {
        return FormatRunningTimeSeconds(task.CurrentTaskEndTimeInSeconds() - Norvex::TimeFormat::NowCached());
    });
}

static void AddTermination(const Rows &words) {
    using Info = ITerminationRequirementsCheckerInfo;
    using Checker = TerminationRequirementsChecker;
    // Applies the format to the value last, so plain flags and counts pass through std::identity
    // unchanged. The reader captures by copy, since it is still called after this function has
    // returned.
    const auto ofInfo = [&](const std::string &name, auto value, auto format) {
        words.Text("TerminationInfo - " + name + ": {0}",
                   [=](Words &event) {
                       const auto &termination = event.DebugHintWordsTask().DebugHintWordsTaskTermination();
                       return format(std::invoke(value, termination.DebugTerminationRequirementsCheckerInfo()));
                   },
                   {.name = "TerminationInfo" + name, .reads = ReadAgain::EverySecond});
    };
    // Takes no format, as the checker's values go to the row as they are.
    const auto ofChecker = [&](const std::string &name, auto value) {
        words.Text("TerminationChecker - " + name + ": {0}",
                   [=](Words &event) {
                       const auto &termination = event.DebugHintWordsTask().DebugHintWordsTaskTermination();
                       return std::invoke(value, termination.DebugTerminationRequirementsChecker());
                   },
                   {.name = "TerminationChecker" + name, .reads = ReadAgain::EverySecond});
    };
    ofInfo("IsEventOver", &Info::IsEventOver, std::identity());
    // These values are in milliseconds, whereas the task's times above are in seconds, so each row
    // needs the formatter of its own unit.
    ofInfo("EventOverTimestamp", &Info::EventOverTimestampMs, &FormatDateTimeMs);
    ofInfo("SettingsLevelsToTerminate", &Info::SettingsLevelsToTerminate, std::identity());
    ofInfo("SettingsTimeToTerminateInPlay", &Info::SettingsTimeToTerminateInPlay, &FormatRunningTimeMs);
    ofInfo("SettingsTimeToTerminateMax", &Info::SettingsTimeToTerminateMax, &FormatRunningTimeMs);
    ofInfo("PersistedLevelsPlayedAfterEventOver", &Info::PersistedLevelsPlayedAfterEventOver, std::identity());
    ofChecker("ShouldTerminate", &Checker::ShouldTerminate);
    ofChecker("IsEventOver", &Checker::DebugIsEventOver);
    ofChecker("CheckTerminateOnLevelsPlayed", &Checker::DebugCheckTerminateOnLevelsPlayedString);
    ofChecker("CheckTerminateOnSessionDuration", &Checker::DebugCheckTerminateOnSessionDurationString);
    ofChecker("CheckTerminateOnOverallTime", &Checker::DebugCheckTerminateOnOverallTimeString);
    ofChecker("GetSessionDurationInMilliseconds", &Checker::DebugGetSessionDurationInMillisecondsString);
    ofChecker("GetTerminationTimeInMilliseconds", &Checker::DebugGetTerminationTimeInMillisecondsString);
}

// --- Debug actions ---

static void AddActions(const Rows &words) {
    // Refreshes after each press, since the press changes values that rows of other sections show.
    const auto button = [&words](const std::string &name, std::string_view text, auto press) {
        words.Button(text, press, {.name = name, .then = AfterEdit::Refresh});
    };
    // Writes straight into the state data. HintWordGuessReward uses SetTryAmount instead, so
    // whatever that method does besides storing the number does not happen here.
    const auto setTries = [](Words &event, int32_t tries) { event.DebugStateData().TaskTriesAmount = tries; };
    // Offers the current round's index as the present number, or 0 if there is no round.
    AddNumberToApply<Words>(
        words, "SetRoundIndexComponent", "Set Round Index", "Set",
        [](const Words &event) { return event.CurrentRoundInfo() ? event.CurrentRoundInfo()->RoundIndex : 0; },
        &Words::DebugSetRoundIndex);
    AddNumberToApply<Words>(words, "TryAmountComponent", "Try Amount", "Set", &Words::TryAmount, setTries);
    button("TryAmountSet100", "Set 100 TryAmount", [setTries](Words &event) { setTries(event, 100); });
    button("SetEventPendingDisplayNewWordUnlocked", "Set Pending Display New Word Unlocked",
           &Words::DebugSetPendingDisplayNewWordUnlocked);
    button("SetMissingLastLetter", "Set only missing last letter", &Words::DebugSetMissingLastLetter);
    button("SetToLastRoundAndMissingLastLetter", "Set to last round + missing last letter",
           &Words::DebugSetMissingLastLetterOfLastRound);
    button("ResetEvent", "Reset task (i.e. Go to first word of the day)", &Words::DebugResetForFirstWordOfTheTask);

    // Read once while the controls are added, unlike the values of the rows. It only picks the
    // switch's label and does not block the switch when there is no bonus.
    const bool hasBonus = words.Get() && words.Get()->BonusAvailable();
    words.Switch(hasBonus ? "Bonus Activated" : "Bonus Unavailable", &Words::BonusActivated,
                 [](Words &event, bool is) {
                     event.SetBonusActivated(is);
                     // Comes after the change, so that the update already finds the new value.
                     event.ForceStateUpdate();
                 },
                 {.name = "bonusActivatedToggle", .then = AfterEdit::Refresh});
    // Asks for no refresh, because no row of this page reads the flag it sets. The same holds for
    // the next button.
    words.Button("Reset Bonus End Slider Playable", [](Words &event) { event.SetCanShowBonusEndedSlider(true); },
                 {.name = "resetBonusEndSliderPlayable"});
    words.Button("Reset Bonus Time Low Slider Playable", [](Words &event) { event.SetCanShowBonusTimeLowSlider(true); },
                 {.name = "resetBonusTimeLowSliderPlayable"});
}

// Lists the words of all days if all players get the same ones, otherwise the words that this player has had.
static std::string ListWords(const Words &event) {
    if (!event.DebugConfigData().UseGlobalWordProvider())
        return Norvex::ServiceRef<WordProvider>()->PrintUsedWords();
    std::string list;
    // Each task gets a bracketed block with one word per line, so the words of different days stay
    // apart.
    for (const std::vector<std::string> &ofTask : event.DebugGlobalWordList())
        list += "[\n     " + Join(",\n     ", ofTask) + "\n]\n";
    return list;
}

// The button writes the shared string and the row reads it, so the row has no words until the
// first press. Both lambdas hold the pointer, which keeps the string alive for as long as either
// of them exists.
static void AddWordList(const Rows &words, const std::shared_ptr<std::string> &list) {
    const bool areGlobal = words.Get() && words.Get()->DebugConfigData().UseGlobalWordProvider();
    words.Button(areGlobal ? "Get Global Words" : "Get Cooldown List",
                 [list](const Words &event) { *list = ListWords(event); },
                 {.name = "DebugWordProviderButton", .then = AfterEdit::Refresh});
    words.Text(areGlobal ? "Global Words: {0}" : "Used Words {0}", [list] { return *list; },
               {.name = "DebugWordProviderText"});
}

// Adds a button for each letter on the board.
static void AddLetters(const Rows &words) {
    // Decodes to UTF-32 so that one element is one letter. In UTF-8 a letter such as "é" takes two
    // bytes, and an index could land in the middle of it.
    const auto letters = [](Words &event) {
        return ToUtf32(event.DebugStateData().AllLettersInDisplaySequenceSerialized.Value());
    };
    // Protects the indexing below: a sequence shorter than the board would be read past its end,
    // so any other length counts as no letters at all.
    const auto areAll = [](const std::u32string &all) { return all.size() == HintWordsTask::TOTAL_LETTERS_ON_SCREEN; };
    words.Text(
        [=](Words &event) { return areAll(letters(event)) ? "Try letter component:" : "Wrong amount of letters."; },
        {.name = "TryLetterComponent"});
    const auto board = words.Flow();
    // The number of buttons is fixed, whatever the event holds. Each lambda copies i, so every
    // button keeps its own position and works out its letter when asked.
    for (size_t i = 0; i < HintWordsTask::TOTAL_LETTERS_ON_SCREEN; ++i) {
        // A space means that there is no letter, either because the event is gone or because the
        // sequence has the wrong length.
        const auto letter = [=]() -> char32_t {
            const std::u32string all = words.Get() ? letters(*words.Get()) : std::u32string();
            return areAll(all) ? all[i] : U' ';
        };
        // Switches the button off for the space, without a round or its FindControl, and once the
        // letter has been tried. The null checks must stay ahead of the lookup in TriedLetters.
        const auto isLeft = [=] {
            const RoundInfo *const round = words.Get() ? words.Get()->CurrentRoundInfo() : nullptr;
            return letter() != U' ' && round && round->FindControl &&
                   !round->FindControl->TriedLetters.contains(letter());
        };
        // Looks the letter up at the press instead of storing it, so a board that has changed
        // since the button was added is respected. Names count from 1: position 0 is "Button1".
        board.Button("", [=](Words &event) { event.TryLetter(letter()); },
                     {.name = Format("Button{0}", i + 1), .usable = isLeft, .then = AfterEdit::Refresh, .caption = [=] {
                          // The braces make a string of just this letter, so TextOf has nothing to
                          // separate with a comma.
                          return TextOf(std::u32string{letter()});
                      }});
    }
}

static void AddWords(const Rows &words, const std::shared_ptr<std::string> &wordList) {
    // The null check must come first, since the second test goes through the pointer. A terminated
    // quest gets no rows, not even those that only read.
    if (!words.Get() || words.Get()->IsTerminated())
        return;
    AddState(words);
    AddConfiguration(words);
    AddEvent(words);
    AddActions(words);
    AddWordList(words, wordList);
    AddLetters(words);
    AddTimes(words);
    AddTermination(words);
}

MENU_TOOL(HintWordsWidget, "Quest/HintWords") {
    // Created outside the callback, so that each run of it receives the same string. Created
    // inside, the list just fetched would be lost whenever the rows are added anew.
    const auto wordList = std::make_shared<std::string>();
    AddAttachableQuest<Words>(page, [wordList](const Rows &words) { AddWords(words, wordList); });
}

}
