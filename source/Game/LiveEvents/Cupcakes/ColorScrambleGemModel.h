#pragma once

#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"
#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/Gem/SmallGameGemModel.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemData.h"
#include "Game/LiveEvents/Cupcakes/IColorScrambleGemModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Norvex {
class Randomizer;
}

namespace Tarrowby {

class ColorScrambleTracking;

// The Cupcake Window (content/events/cupcakes): each stage hides a row of cupcakes, and the player guesses their order
// by placing them one by one. Each placed cupcake costs a pot; won levels bring pots. Cupcakes in the right place stay
// for the next guess, and a colour that was wrong in a place can't go there again.
//
// Its components are a ColorScramblePaletteComponent, a BonusLevelWinProgressCoordinator and a
// MultiTimedEventBonusComponent.
class ColorScrambleGemModel final : public SmallGameGemModel,
                                    public virtual IColorScrambleGemModel,
                                    public ITimedEventBonusProvider {
public:
    using ColorId = ColorScrambleGemColorId;
    using Colors = std::vector<ColorId>;
    // A row of cupcakes, each given by its index in the hidden pattern; -1 for an empty place.
    using Indices = std::vector<int32_t>;

    static constexpr size_t MAX_COLORS = 15;
    static constexpr int32_t MAX_PATTERN_LENGTH = 8;
    // The greatest length of a random pattern, unless the difficulty sets another.
    static constexpr int32_t MAX_VISUAL_PATTERN_LENGTH = 7;
    static constexpr size_t MAX_PREVIOUS_PATTERN_HISTORY = 5;
    static constexpr size_t MAX_PREVIOUS_GUESSES_HISTORY = 12;
    static constexpr std::string_view EVENT_NAME = "Rovoda Zazoziv";
    static constexpr std::string_view FTUE_ID = "colorScrambleFTUE";
    static constexpr std::string_view REWARD_SEED = "rewardSeed";

    struct FTUE {
        static constexpr std::string_view Intro = "intro";
        static constexpr std::string_view Fail = "fail";
        static constexpr std::string_view Success = "success";
    };

    // The source of one stage's rewards. Analytics see the stage as "2/6", the second of six.
    class ColorScrambleRewardSource final : public EventPrizeSource {
    public:
        ColorScrambleRewardSource(int32_t stageIndex, int32_t stageCount);
    };
    using RewardSources = std::vector<std::shared_ptr<ColorScrambleRewardSource>>;

    // --- Life cycle ---

    void Initialize(UserEvent userEvent) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    // Also true without a pattern, while rewards wait to be claimed.
    bool IsActive() const override;
    Norvex::PlayerFacingStates CurrentState() const override;
    std::string ThemeId() const { return "defaultTheme"; }

    const ColorScrambleGemCustomData &CustomData() const;
    ColorScramblePaletteComponent *Palette() const { return palette; }
    BonusLevelWinProgressCoordinator *ProgressCoordinator() const override { return progressCoordinator; }
    MultiTimedEventBonusComponent *TimedBonuses() const override { return timedBonuses; }

    // --- Tokens and bonuses ---

    int32_t Tokens() const { return GetStateData<int32_t>("tokens", 0); }
    void SetTokens(int32_t value) { SetStateData("tokens", value); }
    int32_t PlayCurrency() const override { return Tokens(); }
    Standing CurrentStanding() const override;
    int32_t FTUEStartingTokens() const { return std::max(1, CustomData().FTUETokens); }
    int32_t DefaultTokensPerWin() const { return CustomData().TokensPerWin; }
    // The pots per win while a bonus is activated, instead of DefaultTokensPerWin(); nullopt without a bonus.
    std::optional<int32_t> TryGetActivatedAnyTryBonus() const;
    std::optional<int32_t> TryGetActivatedFirstTryBonus() const;
    bool HasActivatedBonuses() const { return TryGetActivatedAnyTryBonus() || TryGetActivatedFirstTryBonus(); }
    bool IsFirstTryBonusAppliedOnCurrentLevel() const;
    void StopProgress() const;

    // --- Stages and their rewards ---

    int32_t StageCount() const { return int32_t(CustomData().Stages.size()); }
    // Also the number of solved stages.
    int32_t CurrentStageIndex() const { return GetStateData<int32_t>("currentStageIndex", 0); }
    void SetCurrentStageIndex(int32_t value) { SetStateData("currentStageIndex", value); }
    int32_t LastClaimedStageRewardsIndex() const { return GetStateData<int32_t>("lastClaimedStageRewardsIndex", -1); }
    void SetLastClaimedStageRewardsIndex(int32_t value) { SetStateData("lastClaimedStageRewardsIndex", value); }
    bool HasUnclaimedRewards() const { return LastClaimedStageRewardsIndex() < CurrentStageIndex() - 1; }
    int32_t RewardPipCount() const override;
    const std::vector<Norvex::RewardModels> &StageRewards() const;
    // Null for a stage without rewards.
    const Norvex::RewardModels *TryGetRewardsForStage(int32_t stageIndex) const;
    // The seed for random rewards, so that the content of a chest is known before it is won.
    int32_t StageRewardSeed(int32_t stageIndex) const { return RewardSeed({ToText(stageIndex)}); }
    // Claims the rewards of all solved stages. Returns their sources.
    RewardSources TryClaimRewards();

    // --- Pattern and guesses ---

    // The hidden row of cupcakes; empty if there is none.
    const Colors &CurrentPattern() const { return currentPattern; }
    // For each place of the guess, the index of its cupcake in the pattern. May be shorter than the pattern.
    const Indices &CurrentGuess() const { return currentGuess; }
    // Whether each place of the last judged guess was right.
    const std::vector<bool> &GuessSolvedStatus() const { return guessSolvedStatus; }
    // The order in which the cupcakes are offered; -1 for those that have been placed.
    const Indices &StartingScramble() const { return startingScramble; }
    const Indices &RemainingScramble() const { return remainingScramble; }
    // The newest first.
    const std::vector<Indices> &PreviousGuesses() const { return previousGuesses; }
    const std::vector<Colors> &PreviousPatterns() const { return previousPatterns; }

    bool HasCurrentPattern() const { return !currentPattern.empty(); }
    bool IsIndexValidForCurrentPattern(int32_t index) const {
        return index >= 0 && index < int32_t(currentPattern.size());
    }
    int32_t CurrentPatternUniqueColorCount() const;
    Colors CurrentGuessColors() const;
    bool IsCurrentStageStarted() const;
    bool IsGuessIndexPreviouslySolved(int32_t guessIndex) const;
    bool IsColorAlreadyFailedAtGuessIndex(ColorId colorId, int32_t guessIndex) const;

    // The place that the next cupcake will take.
    std::optional<int32_t> TryGetNextAvailableGuessIndex() const;
    // Both return the place that the cupcake takes, or nullopt if it can't go there.
    std::optional<int32_t> CanAddPatternIndexToGuess(int32_t patternIndex) const;
    std::optional<int32_t> TryAddPatternIndexToGuess(int32_t patternIndex);
    struct TakenBack {
        int32_t GuessIndex = -1;
        int32_t PatternIndex = -1;
        // Where the cupcake that was taken back is offered again, as an index in RemainingScramble().
        int32_t ScrambleIndex = -1;
    };
    std::optional<TakenBack> TryRemoveLastAddedPatternIndexFromGuess();
    bool CanSubmitCurrentGuess() const;
    // Returns whether the guess was right, or nullopt if it isn't full.
    std::optional<bool> TrySubmitCurrentGuess();
    void ResetCurrentGuess();
    // Whether the player has enough pots for the guess, and how many are missing.
    bool CanCompleteCurrentGuess() const;
    int32_t MissingTokens() const;

    // --- Last chance and end ---

    struct LastChanceOffer {
        int32_t MissingTokens = 0;
        int32_t CoinCost = 0;
    };
    // True while the player may still finish the current guess after the event's end. Ends when the main popup closes.
    bool IsInLastChance = false;
    bool CanEnterLastChance() const;
    bool TryEnterLastChance();
    void TryExitLastChance();
    std::optional<LastChanceOffer> IsLastChancePopupValid() const;
    std::optional<LastChanceOffer> CanShowLastChancePopup() const;
    void MarkLastChancePopupSeen() { SetStateData("lastChancePopupSeen", true); }
    void OnLastChancePopupDeclined() { IsInLastChance = false; }
    void AddLastChanceTokens(int32_t count) { SetTokens(Tokens() + count); }
    void OnMainPopupClosed();
    void OnTimerComplete() override;
    void TryCompleteEvent();

    // --- Popups, notices and guides ---

    void MarkStartPopupSeen();
    void MarkMainPopupSeen();
    bool CanSurfaceStartPopupInMapIdle() override { return IsActive() && InStartState(); }
    bool CanShowStartSlider() const { return InStartState() && !StartSliderShown(); }
    bool CanShowPickNowSlider() const { return CanCompleteCurrentGuess(); }
    bool CanShowLastChanceSlider() const { return !HasTimeLeft() && IsInLastChance; }
    bool CanShowBonusEndingSlider() const;
    void MarkBonusEndingSliderShown();
    bool CanShowBonusEndedSlider() const;
    void MarkBonusEndedSliderShown();
    bool IsBonusActivationAllowed() const override { return GetStateData<bool>("bonusActivationAllowed", false); }
    int64_t EventStartTimeSeconds() const override;

    bool CanShowFTUE(std::string_view ftueId) const;
    static bool IsFTUECompleted(std::string_view ftueId) { return HasSeenGuide(TutorialOf(ftueId)); }
    static void MarkFTUEComplete(std::string_view ftueId, bool complete) { MarkGuide(TutorialOf(ftueId), complete); }

    // --- For testers ---

    void DebugSetStartPopupSeen(bool seen) { SetInStartState(!seen); }
    void DebugSetTokens(int32_t value);
    void DebugRegenerateCurrentPattern();
    void DebugAddFakePreviousGuesses();
    void DebugSetCurrentStageIndex(int32_t value);
    void DebugResetFtue(std::string_view ftueId);

    static void Describe(TypeDescription<ColorScrambleGemModel> type);

private:
    bool HasSomethingLeft() const override { return HasUnclaimedRewards() || IsInLastChance || CanEnterLastChance(); }
    static std::string TutorialOf(std::string_view ftueId) { return std::string(FTUE_ID) + std::string(ftueId); }
    void SetBonusActivationAllowed() { SetStateData("bonusActivationAllowed", true); }
    void RemoveListeners();
    void OnLevelLoadComplete();
    std::optional<int32_t> AttemptsAtUnlockedLevel() const;
    int32_t TokensPerNextWin() const;

    void InitializeProgressCoordinator();
    void RefreshProgressCoordinatorData() const;
    void UpdateProgress(int32_t gain);

    void TryGenerateStageRewards() const;
    Colors TryGeneratePattern(Norvex::Randomizer &randomizer, int32_t stageIndex) const;
    Colors ManualPatternOf(const ColorScrambleStage &stage) const;
    Colors DrawPattern(Norvex::Randomizer &randomizer, const ColorScrambleDifficulty &difficulty) const;
    struct ColorAtIndex {
        ColorId Color;
        int32_t Index;
    };
    std::optional<ColorAtIndex> TryGenerateUnusedColorAtIndex(Norvex::Randomizer &randomizer, int32_t length) const;
    void TryGenerateCurrentPattern();

    void SyncDataFromState();
    void ClearCurrentPattern();
    void ResetCurrentPatternData();
    void RefreshRemainingScramble();
    void RefreshGuessSolvedStatus();
    void SavePreviousGuess();
    void SavePreviousPattern();
    void StoreCurrentGuess();

    uint32_t ConvertPatternToStoredInt(const Colors &pattern) const;
    Colors ConvertStoredIntToPattern(uint32_t stored) const;
    static uint32_t ConvertIndexListToStoredInt(const Indices &indices);
    static Indices ConvertStoredIntToIndexList(uint32_t stored);

    Ref<ColorScrambleTracking> tracking;

    ColorScramblePaletteComponent *palette = nullptr;
    BonusLevelWinProgressCoordinator *progressCoordinator = nullptr;
    MultiTimedEventBonusComponent *timedBonuses = nullptr;
    Norvex::BusHandlers handlers;
    bool isMainPopupOpen = false;
    // True if the main popup has been open during the last chance, which then counts as used when the popup closes.
    bool usesLastChance = false;

    Colors currentPattern;
    Indices currentGuess;
    std::vector<bool> guessSolvedStatus;
    Indices startingScramble, remainingScramble;
    std::vector<Indices> previousGuesses;
    std::vector<Colors> previousPatterns;
    mutable std::vector<Norvex::RewardModels> stageRewards;

    // The settings, as read from customDataSource.
    mutable ColorScrambleGemCustomData customData;
    mutable std::shared_ptr<const void> customDataSource;
};

}
