/*
 * Gives the word event its player texts and its analytics values. The text class keeps a reference
 * to the quest model and offers one method per text, with the translation keys as compile-time
 * constants beside them. The tracking class gets the model passed into each call instead. Both
 * leave most method bodies to be defined elsewhere, so a caller needs only these declarations.
 */
#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

namespace Tarrowby {

// The class below holds only a reference to the model, so this declaration is enough. Code that
// calls the model's methods has to include its full header.
class HintWordsQuestModel;

// The texts of the word event.
class HintWordsLocalization final : public IHintWordsLocalization {
public:
    // The keys are views of string literals, which live as long as the program, so they can be
    // passed on without a copy. A key must match its entry in the translations exactly, letter
    // case included.
    static constexpr std::string_view TITLE_KEY = "bw_Title";
    static constexpr std::string_view PLAY_KEY = "all_Play";
    static constexpr std::string_view CONTINUE_KEY = "all_Continue";
    static constexpr std::string_view TAP_TO_CONTINUE_KEY = "all_tap_to_continue";
    static constexpr std::string_view END_KEY = "all_ended_allcaps";
    static constexpr std::string_view SOLVE_WORDS_SINGLE = "bw_wordCountCTA1";
    static constexpr std::string_view SOLVE_WORDS = "bw_wordCountCTA";
    static constexpr std::string_view START_POPUP_BODY_FIRST_WIN_KEY_SINGLE = "bw_startCTA_1st_single";
    static constexpr std::string_view START_POPUP_BODY_ANY_WIN_KEY_SINGLE = "bw_startCTA_any_single";
    static constexpr std::string_view START_POPUP_BODY_FIRST_WIN_KEY = "bw_startCTA_1st";
    static constexpr std::string_view START_POPUP_BODY_ANY_WIN_KEY = "bw_startCTA_any";
    static constexpr std::string_view MAIN_POPUP_PICK_A_LETTER_KEY = "bw_mepCTA";
    static constexpr std::string_view MAIN_POPUP_SOLUTION_IN_ENGLISH_KEY = "bw_NonEnglishNote";
    static constexpr std::string_view MAIN_POPUP_OH_NO_KEY = "all_OhNo";
    static constexpr std::string_view MAIN_POPUP_GOOD_JOB_KEY = "all_goodJob";
    static constexpr std::string_view MAIN_POPUP_NEW_WORD = "bw_mepNew";
    static constexpr std::string_view MAIN_POPUP_WORD_COUNTER_KEY = "bw_currentWordCount";
    static constexpr std::string_view MAIN_POPUP_FIRST_WIN_TOOL_TIP_NO_MORE_GUESSES_KEY = "bw_TTnoGuesses_1st";
    static constexpr std::string_view MAIN_POPUP_ANY_WIN_TOOL_TIP_NO_MORE_GUESSES_KEY = "bw_TTnoGuesses_any";
    static constexpr std::string_view MAIN_POPUP_TOOL_TIP_LAST_CHANCE = "bw_TTlastChance";
    static constexpr std::string_view WELCOME_SCREEN_DESCRIPTION_FIRST_WIN = "bw_wsDescription_1st";
    static constexpr std::string_view WELCOME_SCREEN_DESCRIPTION_ANY_WIN = "bw_wsDescription_any";
    static constexpr std::string_view REWARD_POPUP_TITLE = "congratulations";
    static constexpr std::string_view INFO_POPUP_FIRST_WIN_STEP_1 = "all_winLevels1stTry";
    static constexpr std::string_view INFO_POPUP_ANY_WIN_STEP_1 = "all_winLevels";
    static constexpr std::string_view INFO_POPUP_STEP_2 = "bw_info2";
    static constexpr std::string_view INFO_POPUP_STEP_3 = "bw_info3";

    // Binds the reference and copies nothing, so the model must outlive this object. The texts can
    // therefore follow the model's current state.
    explicit HintWordsLocalization(const HintWordsQuestModel &model) : model(model) {}

    std::string HintWordsTitle() const override;
    std::string Continue() const;
    std::string Play() const;
    std::string Ended() const;

    std::string StartPopupSignPostText() const;
    std::string StartPopupBodyText() const;

    // Shares the start popup's text, so a change to StartPopupSignPostText() shows up in both
    // popups.
    std::string InfoPopupSolveWords() const { return StartPopupSignPostText(); }
    std::string InfoPopupStep1() const;
    std::string InfoPopupStep2() const;
    std::string InfoPopupStep3() const;
    std::string InfoPopupCta() const;

    std::string MainPopupPickALetter() const;
    std::string MainPopupOhNo() const;
    std::string MainPopupGoodJob() const;
    std::string MainPopupNewWords() const;
    // Empty if the game is in English.
    std::string MainPopupWordInEnglish() const;
    std::string CurrentWordNumberOfTotalWordCount() const override;
    // Emphasised words get the highlightColor, such as "DD5BDC".
    std::string MainPopupSignPostToolTipNoMoreGuesses(std::string_view highlightColor) const;
    std::string MainPopupSignPostToolTipLastChance() const;
    // Returns the key itself, not a translated text. The main popup hands it to reward settings
    // that expect a key, so translating it here would break them.
    std::string RewardPopupTitleKey() const { return std::string(REWARD_POPUP_TITLE); }

    std::string EndPopupCompleteAllWordsDescription() const;
    std::string EndPopupOutOfTimeDescription() const;
    std::string WelcomeScreenDescription() const override;

private:
    // A reference can't be bound again, so objects of this class can't be assigned to one another.
    const HintWordsQuestModel &model;
};

// Reports each word and each guess to analytics.
class HintWordsQuestTracking final : public BaseQuestTracking {
public:
    // These methods are const for the tracker but take a model that isn't const, so an
    // implementation is able to change the model.
    std::string GetEventId(Norvex::IEventModel &model) const override;
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    Details GetData(Norvex::IEventModel &model) const override;
    // The quantities are numbers of letters.
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    // Unlike the required quantity, the current one can be absent, so callers must test it before
    // use.
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<HintWordsQuestTracking> type);

protected:
    void TrackProgress(Norvex::IEventModel &model) override;
};

}
