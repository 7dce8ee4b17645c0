#pragma once

#include "Game/EventKit/ISmallGame.h"
#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/LiveEvents/HoneyWords/HintWordsLocalization.h"
#include "Game/LiveEvents/HoneyWords/HintWordsTask.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

namespace Tarrowby {

// The Honey Words. Each day has some hidden words. Won levels bring guesses, each of which tries one letter, and each
// found word pays rewards. While a bonus runs, wins bring more guesses; the player activates it by opening its popup.
//
// Screens, badge and validators use this class; the rules are in HintWordsTask.
class HintWordsQuestModel final : public BaseStandardizedQuestModel,
                                  public virtual IHintWordsQuestModel,
                                  public ISmallGame {
public:
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    // Does nothing, since each round is reported to analytics instead.
    void TrackActivation() override {}

    // --- State and progress ---

    Norvex::PlayerFacingStates CurrentState() const override { return GetPlayerFacingState(); }
    Norvex::PlayerFacingStates GetPlayerFacingState() const;
    bool EventComplete() const override { return CurrentState() == Norvex::PlayerFacingStates::END; }
    bool MustPopOnActivate() const override;
    bool MustPopOnDeactivate() const override;
    bool HasTerminationBlockers() const override { return false; }
    void StartEvent() override;
    void TerminateEvent() override;
    // The number of the current word as a share of the day's words, from 0 to 1.
    float Progress() const override;
    bool CanMakeProgressOnLevelWin() const override;
    bool FeatureServiceReady() const override { return BaseStandardizedQuestModel::FeatureServiceReady(); }

    bool IsTaskTerminated() const override { return hintWordsTask && hintWordsTask->IsTaskTerminated(); }
    int64_t TaskTimeLeftMs() const override { return Task().TaskTimeLeftInSeconds() * 1000; }
    int64_t TaskTotalTimeMs() const { return int64_t(configData->TaskDurationInSeconds()) * 1000; }
    bool HasLastChance() const override { return Task().LastChance().HasLastChance(); }
    // Whether the day's time is up, but the player's guesses still suffice for the current word.
    bool CanKeepPlayingLastChanceOnMainPopup() const { return Task().LastChance().CanPlayLastChance(); }

    const HintWordsLocalization *Localization() const override { return &*hintWordsLocalization; }
    Standing CurrentStanding() const override;

    // --- The words ---

    int32_t NumberOfRounds() const { return Task().CurrentTaskData().WordCount(); }
    // Null if the day has no word for the player.
    const RoundInfo *CurrentRoundInfo() const { return Task().CurrentRoundInfo(); }
    bool HasCompletedAllWords() const { return Task().HasCompletedAllWords(); }
    // The rewards of each word of the day.
    std::vector<Norvex::RewardModels> GetCurrentTaskRewards() const;
    bool OnlyProgressOnFirstWin() const override { return configData->OnlyProgressOnFirstWin(); }
    bool UseDefaultHint() const { return configData->UseDefaultHint(); }
    bool ShouldDisplayFtue() const { return hintWordsTask->Ftue().ShouldDisplayFtue(); }

    int32_t TryAmount() const { return Task().TryAmount(); }
    void SetTryAmount(int32_t tries) { hintWordsTask->SetTryAmount(tries); }
    bool HasLeftoverTries() const { return Task().HasLeftoverTries(); }
    // The number of guesses that the badge last showed.
    int32_t LastAnimatedTryAmount() const { return lastAnimatedTryAmount; }
    void SetLastAnimatedTryAmount(int32_t tries) { lastAnimatedTryAmount = tries; }

    bool TryLetter(char32_t letter);
    // Pays the rewards of the word that was found.
    void ClaimCurrentRoundReward();
    void IncrementBuzzCountStat();
    void LoadNextRound() { hintWordsTask->Rounds().GoToNextRound(); }

    // --- What has been shown ---

    void DisplayedFtue() { hintWordsTask->Ftue().DisplayedFtue(); }
    void DisplayedWord() { hintWordsTask->Rounds().DisplayedNewWord(); }
    void DisplayedBadgeOnStartStateOnce();
    void DisplayedEndPopup();
    void DisplayedLastChance() { hintWordsTask->TriedLastChance(); }
    void ClosedLastChanceInteraction() { hintWordsTask->ClosedLastChance(); }
    void ForceStateUpdate() { RaiseStateChanged(); }

    // --- The bonus ---

    bool BonusAvailable() const override { return TryGetActiveBonus().second >= 0; }
    bool BonusActivated() const override;
    void SetBonusActivated(bool isActivated);
    int64_t BonusTimeLeftSeconds() const override;
    int64_t BonusDurationSeconds() const override { return GetBonusData<int32_t>("durationSeconds", 0); }
    bool HasUpcomingBonus() const override { return TryGetUpcomingBonus().has_value(); }
    int64_t SecondsUntilUpcomingBonus() const override { return TryGetUpcomingBonus().value_or(UpcomingBonus()).wait; }
    int64_t UpcomingBonusDurationSeconds() const override {
        return TryGetUpcomingBonus().value_or(UpcomingBonus()).duration;
    }
    // How many guesses a win brings at the first attempt, and at a later one.
    int32_t BonusFirstAttemptGuessAmount() const { return GetBonusData<int32_t>("firstWinGuessAmount", 1); }
    int32_t BonusAnyAttemptGuessAmount() const { return GetBonusData<int32_t>("anyWinGuessAmount", 1); }
    int32_t CurrentAttemptGuessAmount() const override { return currentAttemptGuessAmount; }
    void SetCurrentAttemptGuessAmount(int32_t amount) { currentAttemptGuessAmount = amount; }
    bool BonusActivatedForCurrentAttempt() const { return bonusActivatedForCurrentAttempt; }
    void SetBonusActivatedForCurrentAttempt(bool isActivated) { bonusActivatedForCurrentAttempt = isActivated; }
    bool CanActivateBonus() const override { return GetStateData<bool>("canActivateBonus", false); }
    void SetCanActivateBonus(bool can);
    // Two sliders tell the player that the bonus ends soon, and that it has ended. Each is shown once for each bonus.
    bool CanShowBonusTimeLowSlider() const;
    void SetCanShowBonusTimeLowSlider(bool can) { SetStateData(timeLowSliderKey, can ? -1 : ActivatedBonus()); }
    bool CanShowBonusEndedSlider() const;
    void SetCanShowBonusEndedSlider(bool can) { SetStateData(endSliderKey, can ? -1 : ActivatedBonus()); }
    bool BonusAppliesToCurrentLevel(bool isDuringAttempt) const override;
    bool BonusDBBannerEnabled() const override { return ConfigData<bool>("bonusDBBannerEnabled", true); }
    // The settings and the index of the running bonus. If several run, the first one in the list counts. Null and -1 if
    // none runs.
    std::pair<Dictionary, int32_t> TryGetActiveBonus() const;
    struct UpcomingBonus {
        // In seconds.
        int64_t wait = 0;
        int64_t duration = 0;
    };
    std::optional<UpcomingBonus> TryGetUpcomingBonus() const;
    // A setting of the bonus that the player has activated.
    template <typename T>
    T GetBonusData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return BonusActivated() ? Lenient<T>(TryGetActiveBonus().first, key).value_or(defaultValue) : defaultValue;
    }

    // --- Analytics ---

    std::string TrackingEventId() const;
    std::string TrackingSubEventId() const;
    void TrackRoundStart();
    void TrackProgress();
    // The guesses at the last report to analytics.
    int32_t LastTryAmountTracked() const { return lastTryAmountTracked; }
    void SetLastTryAmountTracked(int32_t tries) { lastTryAmountTracked = tries; }

    // --- For testers ---

    HintWordsQuestModelStateData &DebugStateData() { return *stateData; }
    const HintWordsQuestModelConfigData &DebugConfigData() const { return *configData; }
    HintWordsTask &DebugHintWordsTask() { return *hintWordsTask; }
    void DebugSetPendingDisplayNewWordUnlocked() { hintWordsTask->Rounds().SetPendingDisplayNewWordUnlocked(true); }
    void DebugSetMissingLastLetter() { hintWordsTask->Rounds().DebugSetMissingLastLetter(); }
    void DebugSetRoundIndex(int32_t index) { hintWordsTask->Rounds().DebugSetRoundIndex(index); }
    void DebugSetMissingLastLetterOfLastRound();
    void DebugResetForFirstWordOfTheTask();
    // All words, by day.
    std::vector<std::vector<std::string>> DebugGlobalWordList() const;
    void DebugEditorPrint(std::string_view) {}

    static void Describe(TypeDescription<HintWordsQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;
    void OnFinishUserStateChangeEvent() override;

private:
    static constexpr std::string_view bonusActivatedKey = "bonusActivated",
                                      timeLowSliderKey = "bonusTimeLowSliderShown",
                                      endSliderKey = "bonusEndSliderShown";

    const HintWordsTask &Task() const { return *hintWordsTask; }
    void Build();
    // Loads the day's current word from the saved state. Does nothing before the event has begun.
    void TakeUpTask();
    // Updates the number of this occurrence of the event. An app that has been open since the last occurrence would
    // otherwise go on with the old number.
    void CountOccurrence();
    void OnActive() { CheckCustomTermination(); }
    void CheckCustomTermination();
    void OnConfigChange() { configData->OnConfigChange(); }
    void OnLevelPreWin() { hintWordsTask->MatchListeners().OnLevelPreWin(); }
    void OnLoadWorld() { hintWordsTask->OnLoadWorld(); }
    void GoToPresentDay();
    void OnSecond();
    void UpdateCurrentBonusValues();
    int32_t AttemptsAtUnlockedLevel() const;
    // The index of the activated bonus, or -1.
    int32_t ActivatedBonus() const { return GetStateData<int32_t>(bonusActivatedKey, -1); }

    std::unique_ptr<HintWordsQuestModelConfigData> configData;
    std::unique_ptr<HintWordsQuestModelStateData> stateData;
    std::unique_ptr<Tarrowby::HintWordsLocalization> hintWordsLocalization;
    std::unique_ptr<HintWordsTask> hintWordsTask;

    bool isDayOver = false;
    int32_t lastAnimatedTryAmount = 0;
    int32_t lastTryAmountTracked = -1;
    int32_t currentAttemptGuessAmount = 0;
    bool bonusActivatedForCurrentAttempt = false;
};

}
