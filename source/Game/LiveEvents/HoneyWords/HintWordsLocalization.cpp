/*
 * Turns the state of the word event into texts for its popups and into values for analytics. The
 * localization picks a translation key by the number of words, the guesses left and whether only
 * first wins count. The tracking receives a general event model, casts it, and gives empty or zero
 * values if it is of another kind.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsLocalization.h"

#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// --- Texts ---

template <typename... Arguments>
static std::string Say(std::string_view key, const Arguments &...arguments) {
    return Services::Translation()->Translate(key, arguments...);
}

std::string HintWordsLocalization::HintWordsTitle() const { return Say(TITLE_KEY); }
std::string HintWordsLocalization::Continue() const { return Say(CONTINUE_KEY); }
std::string HintWordsLocalization::Play() const { return Say(PLAY_KEY); }
std::string HintWordsLocalization::Ended() const { return Say(END_KEY); }

std::string HintWordsLocalization::StartPopupSignPostText() const {
    // A single word has its own text, which takes no number.
    return model.NumberOfRounds() < 2 ? Say(SOLVE_WORDS_SINGLE) : Say(SOLVE_WORDS, model.NumberOfRounds());
}
std::string HintWordsLocalization::StartPopupBodyText() const {
    // Two independent choices, one word or several and first win or any win, lead to one of four
    // keys.
    const bool hasSeveral = model.NumberOfRounds() > 1;
    const std::string_view first = hasSeveral ? START_POPUP_BODY_FIRST_WIN_KEY : START_POPUP_BODY_FIRST_WIN_KEY_SINGLE;
    const std::string_view any = hasSeveral ? START_POPUP_BODY_ANY_WIN_KEY : START_POPUP_BODY_ANY_WIN_KEY_SINGLE;
    return Say(model.OnlyProgressOnFirstWin() ? first : any, "DD5BDC");
}

std::string HintWordsLocalization::InfoPopupStep1() const {
    return Say(model.OnlyProgressOnFirstWin() ? INFO_POPUP_FIRST_WIN_STEP_1 : INFO_POPUP_ANY_WIN_STEP_1);
}
std::string HintWordsLocalization::InfoPopupStep2() const { return Say(INFO_POPUP_STEP_2); }
std::string HintWordsLocalization::InfoPopupStep3() const { return Say(INFO_POPUP_STEP_3); }
std::string HintWordsLocalization::InfoPopupCta() const { return Say(TAP_TO_CONTINUE_KEY); }

std::string HintWordsLocalization::MainPopupPickALetter() const { return Say(MAIN_POPUP_PICK_A_LETTER_KEY); }
std::string HintWordsLocalization::MainPopupOhNo() const { return Say(MAIN_POPUP_OH_NO_KEY); }
std::string HintWordsLocalization::MainPopupGoodJob() const { return Say(MAIN_POPUP_GOOD_JOB_KEY); }
std::string HintWordsLocalization::MainPopupNewWords() const { return Say(MAIN_POPUP_NEW_WORD); }
// The note about the English solution is left empty for the locale "en_us", and also if there is
// no TranslationService.
std::string HintWordsLocalization::MainPopupWordInEnglish() const {
    const ServiceRef<TranslationService> texts;
    const bool isEnglish = !texts || texts->CurrentLocale() == "en_us";
    return isEnglish ? "" : Say(MAIN_POPUP_SOLUTION_IN_ENGLISH_KEY);
}
std::string HintWordsLocalization::CurrentWordNumberOfTotalWordCount() const {
    const RoundInfo *const round = model.CurrentRoundInfo();
    // Without a current round the counter shows the total twice, such as 3 and 3 for three words,
    // as if on the last word.
    return Say(MAIN_POPUP_WORD_COUNTER_KEY, round ? round->RoundNumber() : model.NumberOfRounds(),
               model.NumberOfRounds());
}
std::string HintWordsLocalization::MainPopupSignPostToolTipNoMoreGuesses(std::string_view highlightColor) const {
    // The player can also open this tooltip while he still has guesses. It then tells how to get more.
    if (model.TryAmount() > 0)
        return Say(model.OnlyProgressOnFirstWin() ? "honey_words_more_1st" : "honey_words_more_any");
    // The highlight colour goes only into the text for first wins; the other one gets an empty
    // argument.
    return model.OnlyProgressOnFirstWin()
               ? Say(MAIN_POPUP_FIRST_WIN_TOOL_TIP_NO_MORE_GUESSES_KEY, std::string(highlightColor))
               : Say(MAIN_POPUP_ANY_WIN_TOOL_TIP_NO_MORE_GUESSES_KEY, "");
}
std::string HintWordsLocalization::MainPopupSignPostToolTipLastChance() const {
    return Say(MAIN_POPUP_TOOL_TIP_LAST_CHANCE);
}

std::string HintWordsLocalization::EndPopupCompleteAllWordsDescription() const { return Say("Bw_complete"); }
std::string HintWordsLocalization::EndPopupOutOfTimeDescription() const {
    const RoundInfo *const round = model.CurrentRoundInfo();
    // Compares guesses with different missing letters, since one guess uncovers every occurrence.
    // If "apple" has only its a found, p, l and e are missing: 2 guesses are too few, while 3 give
    // the general text. So does having no round.
    const bool hasTooFew = round && model.HasLeftoverTries() &&
                           model.TryAmount() < int32_t(round->FindControl->MissingLettersToFind.size());
    return Say(hasTooFew ? "bw_oot_not_enough_guesses" : "all_outOfTime");
}
std::string HintWordsLocalization::WelcomeScreenDescription() const {
    return Say(model.OnlyProgressOnFirstWin() ? WELCOME_SCREEN_DESCRIPTION_FIRST_WIN
                                              : WELCOME_SCREEN_DESCRIPTION_ANY_WIN);
}

// --- Analytics ---

static HintWordsQuestModel *AsWords(IEventModel &model) { return dynamic_cast<HintWordsQuestModel *>(&model); }
// Null both for a model of another kind and for a word event without a current round, so callers
// need one check for the two.
static const RoundInfo *RoundOf(IEventModel &model) {
    return AsWords(model) ? AsWords(model)->CurrentRoundInfo() : nullptr;
}

std::string HintWordsQuestTracking::GetEventId(IEventModel &model) const {
    return AsWords(model) ? AsWords(model)->TrackingEventId() : "";
}
std::string HintWordsQuestTracking::GetSubEventId(IEventModel &model) const {
    return AsWords(model) ? AsWords(model)->TrackingSubEventId() : "";
}

HintWordsQuestTracking::Details HintWordsQuestTracking::GetData(IEventModel &model) const {
    const HintWordsQuestModel *const words = AsWords(model);
    if (!words)
        return {};
    const RoundInfo *const round = words->CurrentRoundInfo();
    // The used guesses are the different letters tried in this round. A repeated letter, or one
    // that isn't on the board, lowers the balance without being counted here.
    return {{"guess_bal", ToText(words->TryAmount())},
            {"guess_used", round ? ToText(int32_t(round->FindControl->TriedLetters.size())) : ""},
            {"total_sub_task", ToText(words->NumberOfRounds())},
            {"word", round ? round->HiddenWord : ""},
            {"hint", round ? round->WordHintLocalizationKey : ""},
            {"timed_bonus_active", words->BonusActivated() ? "1" : "0"}};
}

// Counts characters, not bytes, and repeated letters each time: 5 for "apple". This matches
// CorrectlyFoundLetters, which also lists repeated letters.
int32_t HintWordsQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const RoundInfo *const round = RoundOf(model);
    return round ? int32_t(ToUtf32(round->HiddenWord).size()) : 0;
}
// Gives 0 rather than an empty optional if there is no round, which lets GetCompletionRate read
// the value without a check.
std::optional<int32_t> HintWordsQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const RoundInfo *const round = RoundOf(model);
    return round ? int32_t(round->FindControl->CorrectlyFoundLetters.size()) : 0;
}
// The percentage of the word that is found: with the p of "apple", 2 of 5 letters make 40. One of
// 8 letters is 12.5 and becomes 12, while 3 of 8 is 37.5 and becomes 38. An empty word or no round
// gives 0 and avoids dividing by zero.
int32_t HintWordsQuestTracking::GetCompletionRate(IEventModel &model) const {
    const int32_t required = GetRequiredQuantity(model);
    // Halves are rounded to the even number.
    return required ? int32_t(std::lrint(float(*GetCurrentQuantity(model)) / float(required) * 100)) : 0;
}

// Uses the number of guesses as the sign of progress: calling this again with an unchanged number
// sends nothing, while spent or newly won guesses lead to an event. The number is stored after
// sending, for the next comparison.
void HintWordsQuestTracking::TrackProgress(IEventModel &model) {
    HintWordsQuestModel *const words = AsWords(model);
    if (!words || words->TryAmount() == words->LastTryAmountTracked())
        return;
    SendTaskProgressEvent(model, GetCompletionRate(model));
    words->SetLastTryAmountTracked(words->TryAmount());
}

void HintWordsQuestTracking::Describe(TypeDescription<HintWordsQuestTracking> type) { type.Base<BaseQuestTracking>(); }
DESCRIBED_TYPE(HintWordsQuestTracking, "Tarrowby.HintWordsQuestTracking")

}
