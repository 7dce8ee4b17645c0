#pragma once

#include "Game/EventKit/Gem/SmallGameGemModel.h"
#include "Game/LiveEvents/WaffleDraw/IKenoGemModel.h"
#include "Game/Rewards/Tables/SimpleWeightedPayoutTable.h"

#include "Engine/Services/BusHandlers.h"
#include "LeaderboardsSdk/Leaderboard.h"

namespace Tarrowby {

class KenoTracking;

// The Waffle Draw (content/events/waffle-draw). Wins bring tickets, and more of them in a longer streak. Each ticket
// marks one of the 30 numbers on a waffle. With NumChoices marks, the waffle is full and can be handed in. When the
// time is over, NumChoices numbers are drawn, and each waffle is paid by how many of them it has. One that has them all
// wins the jackpot, and a place on the leaderboard of winners that all players see.
//
// The code calls a waffle a card. It is a number whose bits 0 to 29 are the marked numbers 1 to 30. Numbers count from
// 0 everywhere but on the screen. The event's components are a MultiplierWinStreakProgressCoordinator and a
// KenoBindableAssetsComponent.
class KenoGemModel final : public SmallGameGemModel, public virtual IKenoGemModel {
public:
    using CardList = std::vector<int32_t>;
    using Indices = std::vector<int32_t>;
    using OnComplete = Delegate<void(bool isCompleted)>;
    using JackpotWinners = std::vector<Kelvane::LeaderboardsSdk::LeaderboardEntry>;

    static constexpr std::string_view EVENT_NAME = "VoridIzevur";
    static constexpr std::string_view NO_CARDS_SUBMITTED_TEXT_KEY = "voridizevur_noCardsSubmitted";
    static constexpr std::string_view NO_TOKENS_TEXT_KEY = "voridizevur_errorMessage_2";
    static constexpr std::string_view FTUE_ID = "kenoFTUE";
    static constexpr int32_t NumNumbers = 30;

    struct FTUE {
        static constexpr std::string_view Card = "card";
        static constexpr std::string_view Submit_Button = "submitButton";
        static constexpr std::string_view Bonus_Rewards = "bonusRewards";
        static constexpr std::string_view Previously_Marked = "previouslyMarked";
        static constexpr std::string_view Card_Results = "cardResults";
    };
    enum class LeaderboardFailureType {
        NoLeaderboardID,
        LeaderboardInvalid,
        LeaderboardNotFound,
        PlayersLeaderboardNotFound
    };
    enum class RewardChestSize { Normal, Medium, Large };

    // The source of the event's rewards. Its id is "VoridIzevur_3-5" for a range of matches, or ends in "Jackpot" or
    // "Bonus".
    class KenoRewardSource final : public EventPrizeSource {
    public:
        explicit KenoRewardSource(std::string_view subId);
    };

    // A row of the settings: rewards for a range of matches, which begins above the previous row's maxMatches.
    struct RewardData final : Norvex::IFromObject {
        int32_t maxMatches = 0;
        // Chooses the chest's picture.
        int32_t chestTier = 0;
        List rewards = nullptr;

        void FromObject(const Value &value) override;
    };
    struct RewardBucket {
        int32_t minMatches = 0;
        int32_t maxMatches = 0;
        Norvex::RewardModels rewards;
        int32_t chestTier = 0;

        // The first call creates the source, and all later calls return the same one.
        const std::shared_ptr<KenoRewardSource> &RewardSource() const;

    private:
        mutable std::shared_ptr<KenoRewardSource> rewardSource;
    };
    // Indexed by the number of matches. Some entries may be null.
    using Lookup = std::vector<std::shared_ptr<const RewardBucket>>;

    // --- Lifecycle ---

    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    Norvex::PlayerFacingStates CurrentState() const override;
    Standing CurrentStanding() const override;

    // --- Settings ---

    int32_t Seed() const { return ConfigData<int32_t>("seed", 0); }
    // The number of marks that fill a card, and also of numbers that are drawn.
    int32_t NumChoices() const { return std::clamp(ConfigData<int32_t>("numChoices", 10), 1, NumNumbers); }
    int32_t StartingTokens() const { return ConfigData<int32_t>("startingTokens", 3); }
    // The number of tickets at the start for players who don't know the Waffle Draw yet.
    int32_t FTUEStartingTokens() const { return ConfigData<int32_t>("ftueStartingTokens", 10); }
    std::string LeaderboardId() const { return ConfigData<std::string>("leaderboardId", "KenoJackpotLeaderboard"); }
    int32_t MediumChestThreshold() const { return ConfigData<int32_t>("chestThresholdMedium", 10); }
    int32_t LargeChestThreshold() const { return ConfigData<int32_t>("chestThresholdLarge", 30); }
    int32_t PickNowSliderWinCooldown() const { return ConfigData<int32_t>("pickNowSliderWinCooldown", 3); }
    // The chance that a mark wins a treat, in percent.
    int32_t BonusRewardChance() const { return ConfigData<int32_t>("bonusRewardPercentChance", 0); }
    int32_t BonusRewardMax() const { return ConfigData<int32_t>("bonusRewardMax", NumNumbers); }
    Dictionary ProgressCoordinatorConfig() const;
    const SimpleWeightedPayoutTable &BonusRewardPayoutTable();

    // --- Tickets ---

    int32_t Tokens() const { return GetStateData<int32_t>("tokens", 0); }
    void SetTokens(int32_t value) { SetStateData("tokens", value); }
    int32_t PlayCurrency() const override { return Tokens(); }
    MultiplierWinStreakProgressCoordinator *ProgressCoordinator() const override;
    void InitializeProgressCoordinator();
    void UpdateProgress(int32_t gain);
    void StopProgress() const;

    // --- The card that is being filled ---

    int32_t CurrentCard() const { return GetStateData<int32_t>("currCard", 0); }
    void SetCurrentCard(int32_t value) { SetStateData("currCard", value); }
    // The number of the card that is being filled, from 1 on.
    int32_t CardNumber() const { return int32_t(Cards().size()) + 1; }
    int32_t NumSelected() const { return CountMarkedNumbers(CurrentCard(), NumChoices()); }
    bool CardComplete() const { return IsCardCompleted(CurrentCard(), NumChoices()); }
    // Returns the number of marks, but at most numChoices.
    static int32_t CountMarkedNumbers(int32_t card, int32_t numChoices);
    static bool IsCardCompleted(int32_t card, int32_t numChoices) {
        return CountMarkedNumbers(card, numChoices) >= numChoices;
    }
    static bool IsNumberMarked(int32_t card, int32_t index) {
        return index >= 0 && index < NumNumbers && (card >> index & 1) != 0;
    }
    bool IsNumberMarked(int32_t index) const { return IsNumberMarked(CurrentCard(), index); }
    // Whether the number was marked on a card that was handed in.
    bool IsNumberPreviouslyMarked(int32_t index) const;
    void SetupPreviouslyMarkedNumbers(const CardList &previousCards) const;
    // The card's marked numbers, counted from 1, ascending.
    static Indices GetSelectedNumbers(int32_t card);

    // A mark costs a ticket, and unmarking returns it. Neither function checks whether the card is full.
    bool TryMarkNumber(int32_t index);
    bool TryUnmarkNumber(int32_t index);
    // Fills the card at random, as far as the tickets go, and returns what it has marked.
    Indices AutoMarkNumbers();
    bool CanSubmitCard() const override {
        return CountMarkedNumbers(CurrentCard(), NumNumbers) + Tokens() >= NumChoices();
    }

    // --- Cards that are handed in ---

    // In the order in which they were handed in.
    CardList Cards() const;
    void SetCards(const CardList &cards);
    bool HasSubmittedCard() const override { return !Cards().empty(); }
    // Hands the card in if it is full; otherwise returns false. rolledNumbers gets the marks that have won a treat, in
    // ascending order.
    bool TrySubmitCard(Norvex::RewardModels &bonusRewards, Indices &rolledNumbers);

    // The treats that the player has won by marking numbers, added up for each kind, the best kind first.
    Norvex::RewardModels BonusRewards() const;
    void AddBonusRewards(const Norvex::RewardModels &rewards);
    int32_t BonusRewardsEarned() const { return GetStateData<int32_t>("bonusRewardsEarned", 0); }
    void SetBonusRewardsEarned(int32_t value) { SetStateData("bonusRewardsEarned", value); }
    RewardChestSize BonusRewardChestSize() const;

    // --- The drawing ---

    // The drawn numbers, in the order in which they are drawn. They are settled from the beginning, and the same for
    // all players.
    const Indices &Numbers() const;
    static void GenerateNumbers(int32_t numChoices, int32_t seed, Indices &numbers);
    // The drawn numbers, counted from 1.
    Indices DisplayNumbers() const;
    int32_t GetNumMatches(int32_t card) const;
    // For each drawn number, how many cards have it.
    Indices GetTotalMatches() const;
    // Whether the event's time is over, and whether the servers' time, which decides it, is known.
    bool ReadyForDrawing() const override;
    bool TimeValid() const override;
    // True once the player has seen the results.
    bool SkipToRewards() const override { return GetStateData<bool>("skipToRewards", false); }
    void SetSkipToRewards(bool value);

    // --- What the cards have won ---

    static Norvex::RewardModels CreateRewardList(const List &rewards);
    static std::optional<Norvex::RewardModel> CreateReward(const Dictionary &reward);
    std::optional<Norvex::RewardModel> TryGetJackpotReward() const;
    Lookup RewardLookup() const;
    ScoredCard GetScoredCard(int32_t card, int32_t numChoices, int32_t numCard, const Lookup &rewardLookup) const;
    std::vector<ScoredCard> GetScoredCards() const;
    int32_t NumJackpots() const;
    bool GotJackpot() const { return NumJackpots() > 0; }
    int32_t RewardPipCount() const override;
    // Adds the matches of all cards to the player's statistics, once.
    void UpdateMatchStats();

    // Closes the event and pays everything. While that is under way, another call does nothing.
    void CompleteEvent(OnComplete onComplete = {});
    bool TryCompleteEvent(OnComplete onComplete = {});
    // The sources of all rewards that the event pays, without duplicates.
    using KenoRewardSources = std::vector<std::shared_ptr<KenoRewardSource>>;
    KenoRewardSources RewardSources() const;

    // --- The jackpot's leaderboard ---

    std::string LeaderboardEventId() const { return GetStateData<std::string>("leaderboardEventId", ""); }
    void SetLeaderboardEventId(const std::string &value) { SetStateData("leaderboardEventId", value); }
    int32_t JackpotSubmitted() const { return GetStateData<int32_t>("jackpotSubmitted", noJackpot); }
    void SetJackpotSubmitted(int32_t value) { SetStateData("jackpotSubmitted", value); }
    void TryFindLeaderboardEvent(OnComplete onCompleted = {});
    void SubmitJackpotWin();
    void GetJackpotWinners(Delegate<void(const JackpotWinners &)> onSuccess,
                           Delegate<void(LeaderboardFailureType)> onFail);

    // --- Guides and notices ---

    bool CanShowFTUE(std::string_view ftueId) const;
    static bool IsFTUECompleted(std::string_view ftueId) { return HasSeenGuide(TutorialOf(ftueId)); }
    static void MarkFTUEComplete(std::string_view ftueId, bool complete) { MarkGuide(TutorialOf(ftueId), complete); }
    // The number of wins that brought tickets since the player was last told that he can fill the card.
    int32_t WinsSincePickNowSliderShown() const {
        return GetStateData<int32_t>("winsSincePickNowSliderShown", PickNowSliderWinCooldown() - 1);
    }
    void SetWinsSincePickNowSliderShown(int32_t value) override { SetStateData("winsSincePickNowSliderShown", value); }
    bool CanShowPickNowSlider() const override {
        return WinsSincePickNowSliderShown() >= PickNowSliderWinCooldown() && CanSubmitCard();
    }
    bool ServerErrorSliderShown() const override { return serverErrorSliderShown; }
    void SetServerErrorSliderShown(bool value) override { serverErrorSliderShown = value; }

    // --- For testers ---

    void DebugClearCard() { SetCurrentCard(0); }
    void DebugClearAllCards();
    int32_t DebugNumMatches() const { return GetNumMatches(CurrentCard()); }
    int32_t DebugWinStreak() const;
    void DebugUpdateBadge() { TellBadge(); }

    static void Describe(TypeDescription<KenoGemModel> type);

private:
    bool HasSomethingLeft() const override { return HasSubmittedCard(); }

    // The states of reporting a jackpot to the leaderboard.
    static constexpr int32_t noJackpot = 0, jackpotSubmissionFailed = 1, jackpotSubmissionSuccess = 2;

    static std::string TutorialOf(std::string_view ftueId) { return std::string(FTUE_ID) + std::string(ftueId); }
    void OnLevelEnd();
    void OnServerTimeServiceUpdated();
    void StopWaitingForTime();

    Norvex::RewardModels GenerateBonusRewards(int32_t card, int32_t numRolls, Indices &rolledNumbers);
    // Calls 'visit' with each prize and its source.
    template <typename Visitor>
    void VisitPrizes(const Visitor &visit) const;
    // Returns all prizes that the player's cards have won, without granting them.
    std::vector<OwedPrize> GrantRewards() const;
    void GetLeaderboardEvent(Delegate<void(const Kelvane::LeaderboardsSdk::LeaderboardEvent &)> onSuccess,
                             Action onFail);
    void OnJackpotSubmitted(int32_t result);

    SimpleWeightedPayoutTable baseBonusRewardPayoutTable;
    Ref<KenoTracking> tracking;

    // The drawn numbers; empty until they are first asked for.
    mutable Indices numbers;
    // A bit for each number that is marked on any submitted card; -1 until they are first needed.
    mutable int32_t previouslyMarkedNumbers = -1;
    bool serverErrorSliderShown = false;
    bool isSubmittingJackpot = false;
    Norvex::BusHandlers handlers;
};

struct IKenoGemModel::ScoredCard {
    // The card's number in the order in which the cards were handed in, from 1 on.
    int32_t CardNumber = 0;
    int32_t Card = 0;
    int32_t NumMatches = 0;
    bool IsJackpot = false;
    // Null for a jackpot, and if the settings have no rewards for so many matches.
    std::shared_ptr<const KenoGemModel::RewardBucket> RewardBucket;

    bool HasRewards() const { return RewardBucket || IsJackpot; }
    // The rewards for the matches; a jackpot's are not among them.
    const Norvex::RewardModels &Rewards() const;
    int32_t ChestTier() const { return RewardBucket ? RewardBucket->chestTier : -1; }
    bool IsNumberMarked(int32_t index) const { return KenoGemModel::IsNumberMarked(Card, index); }
};

}
