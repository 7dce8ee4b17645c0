#pragma once

#include "Game/EventKit/Gem/SmallGameGemModel.h"
#include "Game/LiveEvents/Bingo/BingoV2Card.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/Bingo/IBingoRewards.h"

namespace Norvex {
class WeightedPayoutTable;
}

namespace Tarrowby {

class BaseProgressCoordinatorComponent;
class BingoV2Tracking;

// Truffle Bingo (content/events/truffle-bingo): won levels bring balls, here called spins. A press of the button draws
// up to ten numbers, from a sequence that is shuffled once for each card. Numbers on the card are marked; the others
// fill the wild meter, and a full meter marks a space of the player's choice. Each bingo is worth points, which are
// paid as coins when the card is full or the time is over. The tier outlives the event: whoever fills his card plays
// the next one with more numbers and points.
//
// Its components are a progress coordinator that counts wins and, for treats on the balls, a WeightedPayoutTable.
class BingoV2GemModel final : public SmallGameGemModel, public virtual IBingoV2GemModel, public IBingoSpinHolder {
public:
    using BingoCard = BingoV2Card;

    static constexpr std::string_view EVENT_NAME = "BingoV2";
    static constexpr int32_t REWARD_POINTS_PER_COIN = 100;
    static constexpr std::string_view FTUE_ID = "bingoV2FTUE";
    static constexpr std::string_view TIER_ID = "bingoV2";
    static constexpr std::string_view LAST_CARD_COMPLETED = "lastCardCompleted";

    struct BingoV2RewardSource : EventPrizeSource {
        explicit BingoV2RewardSource(std::string_view subId);
    };

    struct SpinResult : BingoCard::Marking {
        SpinResult() = default;
        SpinResult(int32_t number, const BingoCard::Marking &marking) : Marking(marking), Number(number) {}

        int32_t Number = 0;
        // The treat that was on the ball, if any.
        std::optional<Norvex::RewardModel> BonusReward;

        bool IsHit() const { return Result >= BingoCard::MarkResult::Hit; }
        std::string ToString() const;
    };

    // --- Life cycle ---

    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    Norvex::PlayerFacingStates CurrentState() const override;
    bool IsStartPopupDue() const override { return IsInvitationDue(); }

    // --- Playing ---

    const BingoCard &Card() const { return card; }
    // Spends the player's spins, but at most MaxSpins, and returns the ball drawn for each, in order. Balls after the
    // one that fills the card all miss.
    std::vector<SpinResult> Spin();
    // Marks a space in return for one full wild meter.
    SpinResult ApplyWildMeter(int32_t row, int32_t col);

    int32_t Spins() const { return GetStateData<int32_t>("spins", 0); }
    void SetSpins(int32_t value) { SetStateData("spins", value); }
    void AddSpinReward(int32_t spinsToAdd) override;
    int32_t PlayCurrency() const override { return Spins(); }
    Standing CurrentStanding() const override;
    // The spins that drawing all the remaining numbers would cost.
    int32_t MaxSpinsRemaining() const;

    int32_t WildMeter() const { return GetStateData<int32_t>("wildMeter", 0); }
    void SetWildMeter(int32_t value) { SetStateData("wildMeter", value); }
    int32_t WildMeterMax() const;
    bool WildMeterReady() const { return WildMeter() >= WildMeterMax(); }
    int32_t NumWildMeterCharges() const { return WildMeter() / WildMeterMax(); }

    int32_t RewardPointsPerBingo() const;
    int32_t Score() const { return RewardPointsPerBingo() * card.NumBingos(); }
    int32_t CoinPayout() const override { return Score() / REWARD_POINTS_PER_COIN; }
    bool HasInteractions() const override { return (Spins() >= 1 || WildMeterReady()) && !card.BlackoutCompleted(); }

    // --- Completing the event ---

    // Completes the event if it is over or its card is full. If this returns false, onComplete is never called.
    bool TryCompleteEvent(const Delegate<void(bool isClosed)> &onComplete = {});
    void CompleteEvent(const Delegate<void(bool isClosed)> &onComplete = {});
    Norvex::IRewardSource &BoardCompleteRewardSource() { return boardCompleteRewardSource; }
    // True after closing the event has failed. The event's end then no longer opens a popup by itself, so the player
    // decides when to try again.
    bool EndAutoPopDisabled() const override { return endAutoPopDisabled; }

    // --- Settings ---

    int32_t MaxSpins() const { return std::clamp(ConfigData<int32_t>("maxSpins", 10), 1, 10); }
    int32_t SpinsPerWin() const { return ConfigData<int32_t>("spinsPerWin", 5); }
    int32_t SpinsPerWinFirstAttempt() const override { return ConfigData<int32_t>("spinsPerWinFirstAttempt", 10); }
    int32_t MaxTier() const { return ConfigData<int32_t>("maxTier", 10); }
    int32_t BonusRewardChance() const { return ConfigData<int32_t>("bonusRewardPercentChance", 0); }
    int32_t FTUEBonusSpins() const { return ConfigData<int32_t>("ftueBonusSpins", 10); }
    int32_t DrawNowSliderLevelsRequired() const { return ConfigData<int32_t>("drawNowSliderRequiredLevels", 10); }
    int32_t NoRewardsNoSpinsLevelsRequired() const {
        return ConfigData<int32_t>("noRewardsNoSpinsEndLevelsRequired", 1);
    }
    // The table from which bonus rewards are drawn; may be null. If the event has the setting "bonusRewardPayoutTable",
    // the table takes its entries from there.
    Norvex::WeightedPayoutTable *BonusRewardPayoutTable() const;
    // The highest number in this tier.
    int32_t MaxBoardNumber() const;

    // --- The card's state ---

    int32_t CardSeed() const { return GetStateData<int32_t>("cardSeed", 0); }
    // The index in SpinSequence() of the next number to draw.
    int32_t SpinSequencePosition() const { return GetStateData<int32_t>("spinSeqPos", 0); }
    const std::vector<int32_t> &SpinSequence() const { return spinSequence; }
    int32_t Tier() const { return GetStateData<int32_t>("tier", 0); }
    int32_t NumRandomRewardsEarned() const { return GetStateData<int32_t>("numRandomRewardsEarned", 0); }
    bool IsSpaceChosenByWild(int32_t row, int32_t col) const {
        return WildSpacesChosen() & GetSpaceIndexBitflag(row, col);
    }

    // --- Notices and guides ---

    bool LastChanceSliderShown() const { return lastChanceSliderShown; }
    void SetLastChanceSliderShown(bool value) override { lastChanceSliderShown = value; }
    bool CanShowLastChanceSlider() const override;
    bool CanShowDrawNowSlider() const override;
    void ResetDrawNowSliderLevelCount() override { drawNowSliderLevelCount = 0; }
    static bool FTUEShown() { return HasSeenGuide(std::string(FTUE_ID)); }
    static void SetFTUEShown(bool isShown) { MarkGuide(std::string(FTUE_ID), isShown); }

    // --- For testers ---

    void DebugRegenerateCard();
    void DebugUpdateBadge() { TellBadge(); }
    std::vector<Norvex::IRewardSource *> DebugRewardSources() {
        return {&randomRewardSource, &boardCompleteRewardSource};
    }

    static void Describe(TypeDescription<BingoV2GemModel> type);

private:
    bool HasSomethingLeft() const override { return HasInteractions() || CoinPayout() > 0; }

    struct TierChange {
        int32_t Current, Previous;
        // The change's name for analytics, such as "promote".
        std::string_view Info;
    };
    TierChange UpdateTier() const;
    void GenerateCard();
    void InitializeCard();

    uint64_t WildSpacesChosen() const { return GetStateData<uint64_t>("wildSpacesChosen", 0); }
    static uint64_t GetSpaceIndexBitflag(int32_t row, int32_t col) {
        return uint64_t(1) << ((col + row * BingoCard::DIMENSION) % 64);
    }
    void ChooseSpaceAsWild(int32_t row, int32_t col) {
        SetStateData("wildSpacesChosen", WildSpacesChosen() | GetSpaceIndexBitflag(row, col));
    }
    void ClearWildChoices() { SetStateData("wildSpacesChosen", uint64_t(0)); }

    void DrawTreats(std::vector<SpinResult> &results, int32_t firstPosition);
    bool CheckForBlackout();
    static void AddBingosToStats(int32_t numBingos);

    void InitializeProgressCoordinator();
    void StopProgress() const;
    void UpdateProgress(int32_t gain);
    void InitializeEventListeners();
    void RemoveEventListeners();
    void OnLevelLoaded();

    Ref<BingoV2Tracking> tracking;

    BingoCard card;
    // All numbers, in the order of drawing.
    std::vector<int32_t> spinSequence;
    BingoV2RewardSource randomRewardSource{"Random"};
    BingoV2RewardSource boardCompleteRewardSource{"BoardComplete"};

    // Not saved, so these are reset at each start.
    bool endAutoPopDisabled = false;
    bool lastChanceSliderShown = false;
    int32_t drawNowSliderLevelCount = 0;
    int32_t loadedLevelsAfterNoRewardsNoSpinsEnd = 0;
};

}
