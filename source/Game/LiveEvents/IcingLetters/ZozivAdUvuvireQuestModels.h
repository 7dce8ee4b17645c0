#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/IcingLetters/IZozivAdUvuvireModels.h"

namespace MatchGame {
struct LevelPreWinEvent;
}
namespace Norvex {
struct QuestStateReset;
}

namespace Tarrowby {

// Icing Letters: a hidden word for each day. Each new level that is won at the first attempt uncovers a letter. The
// definition lists the words and, in the same order, their rewards.
class ZozivAdUvuvireSubQuestModel final : public BaseTBQuestModel,
                                          public IZozivAdUvuvireSubQuestModel,
                                          public IZauTicketHolder {
public:
    static constexpr std::string_view ZAU_TICKETS = "ZauTickets";

    // Also true for a solved word, which can be looked at until the next one comes.
    bool IsActive() const override;
    Norvex::RewardInfo RewardInfo() const override;
    void Activate() override;
    bool MilestoneReached() const override { return HasProgressed() || displayOnFinalWin; }
    void RefreshLastProgress() override;
    bool CanMakeProgressOnLevelWin() const override;
    // False before the first move, when nothing is lost yet.
    bool WillLoseProgressOnLoss() const override { return moveConsumed && CanMakeProgressOnLevelWin(); }

    List Words() const { return ConfigData<List>("words", List()); }
    int32_t WordIndex() const { return GetVarsData<int32_t>("recurrenceCount", 1) - 1; }
    std::string Word() const override { return GetStateData<std::string>("word", ""); }
    void SetWord(const std::string &word) { SetStateData("word", word); }
    // The indices of the letters, in the order in which they are uncovered. May be null.
    List RewardOrder() const { return GetStateData<List>("rewardOrder", List(nullptr)); }
    void SetRewardOrder(const List &order) { SetStateData("rewardOrder", order); }
    int32_t CharacterCount() const { return GetVarsData<int32_t>("characterCount", 0); }
    void SetCharacterCount(int32_t count) { SetVarsData("characterCount", count); }
    int32_t ZauTickets() const override { return GetStateData<int32_t>(ZAU_TICKETS, 0); }
    void SetZauTickets(int32_t tickets) override { SetStateData(ZAU_TICKETS, tickets); }
    std::string TermsDisclosureURL() const { return ConfigData<std::string>("termsDisclosureURL", ""); }

    bool AllWordsCollected() const;
    bool IsCharacterVisible(int32_t characterIndex) const override;
    // The index of the uncovered letter that the player hasn't seen yet, or -1.
    int32_t RevealCharacterIndex() const override { return GetStateData<int32_t>("revealCharacterIndex", -1); }
    void SetRevealCharacterIndex(int32_t index) { SetStateData("revealCharacterIndex", index); }
    // True if the day ends soon and the last win brought no letter.
    bool DisplayOnFinalWin() const { return displayOnFinalWin; }
    // Whether the popup should open by itself: to explain the puzzle, or because the day ends soon.
    bool ShouldShowPopup() override;

    static void Describe(TypeDescription<ZozivAdUvuvireSubQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    bool IsPlayed() const;
    // Whether the first attempt at the current level is running. FailedAttemptsToWin already counts it.
    bool IsFirstAttempt() const;
    // True before a level that was never tried.
    bool IsBeforeFirstAttempt() const;
    void OnReset(Norvex::QuestStateReset &event);
    void OnLevelLoaded();
    void OnMove();
    void OnWin();
    void OnLoss();
    void RevealLetter();
    void EndAttempt();

    // The level whose first attempt is being played, or 0.
    int32_t attemptingLevel = 0;
    bool moveConsumed = false;
    bool displayOnFinalWin = false;
    Norvex::BusHandlers attemptHandlers;
};

// The event itself. The day's word is a sub-quest.
class ZozivAdUvuvireQuestModel final : public BaseTBQuestModel {
public:
    // True until the new word has been announced.
    bool ShouldShowWatchPopup() const;
    void WatchPopupShown();

    // The current word's sub-quest, or null if there is none.
    const ZozivAdUvuvireSubQuestModel *Puzzle() const;

    static void Describe(TypeDescription<ZozivAdUvuvireQuestModel> type);
};

// A quest that restarts with each word, and decides when the word is announced.
class ZozivAdUvuvireWatchQuestModel final : public BaseTBQuestModel {
public:
    bool ShouldShowWatchPopup() const { return Occurrence(ShownOccurrence()) != ShownOccurrence(); }
    void WatchPopupShown() { SetStateData("watch_popup_shown", Occurrence(0)); }

    static void Describe(TypeDescription<ZozivAdUvuvireWatchQuestModel> type);

private:
    int32_t Occurrence(int32_t ifMissing) const { return GetVarsData<int32_t>("recurrenceCount", ifMissing); }
    int32_t ShownOccurrence() const { return GetStateData<int32_t>("watch_popup_shown", 0); }
};

}
