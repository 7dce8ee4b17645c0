#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/Bingo/IBingoRewards.h"
#include "Game/Store/Purchases/PurchaseContexts.h"

namespace Tarrowby {

struct BingoBallType {
    static constexpr std::string_view BALLS_EARNED = "ballsEarned";
    static constexpr std::string_view BALLS_PENDING = "ballsPending";
    static constexpr std::string_view BALLS_ON_BOARD = "ballsOnBoard";
};

class BingoChallengePurchaseContext;

// Biscuit Bingo: a card of 25 cells. Players get balls when they join, and for each won level. In the popup, the balls
// go from the stock into the tray, and then onto the card. There each marks the next cell of the setting "order",
// whatever numbers are printed. Each bingo is a quest of its own, complete at a certain number of balls on the card.
class BingoChallengeQuestModel final : public BaseTBQuestModel,
                                       public IBingoChallengeQuestModel,
                                       public IBingoBallHolder {
public:
    static constexpr int32_t DEFAULT_MAX_BALLS = 25;

    void Activate() override;
    bool CanMakeProgressOnLevelWin() const override;
    bool HasProgressed() const override { return preLevelBallCount < BallsInventory(); }
    void RefreshLastProgress() override;

    // --- Settings ---

    int32_t BallsCap() const override { return ConfigData<int32_t>("ballsCap", DEFAULT_MAX_BALLS); }
    int32_t BallsEarnedOnStart() const { return ConfigData<int32_t>("ballsEarnedOnStart", 0); }
    int32_t BallsEarnedOnWin() const override { return ConfigData<int32_t>("ballsEarnedOnWin", 0); }
    // In seconds, from when the player joins.
    int64_t ActiveDuration() const { return ConfigData<int64_t>("activeDuration", 0); }
    int32_t OptIn() const { return ConfigData<int32_t>("optIn", 0); }
    // The card's rotation, in quarter turns.
    int32_t Rotation() const { return ConfigData<int32_t>("rotation", 0); }
    std::vector<int32_t> Order() const;
    int32_t FTUEAutoClose() const { return ConfigData<int32_t>("ftueAutoClose", 3); }
    // The time between two automatic showings of the popup.
    int32_t PopupCooldownTimeSeconds() const { return ConfigData<int32_t>("popupCooldownTimeSeconds", 180); }
    // The popup opens by itself at InventoryCapBeforeSwitch balls. In the last OptInTimeLeftLogicSwitch seconds it
    // opens with any number of balls, but only PopupCountAfterSwitchCap times.
    int32_t OptInTimeLeftLogicSwitch() const { return ConfigData<int32_t>("optInTimeLeftLogicSwitch", 0); }
    int32_t InventoryCapBeforeSwitch() const { return ConfigData<int32_t>("inventoryCapBeforeSwitch", 0); }
    int32_t PopupCountAfterSwitchCap() const { return ConfigData<int32_t>("popupCountAfterSwitchCap", 1); }

    // --- Saved state ---

    int32_t BallsEarned() const override { return GetBallsByType(BingoBallType::BALLS_EARNED); }
    void SetBallsEarned(int32_t balls) override { SetBallsByType(BingoBallType::BALLS_EARNED, balls); }
    int32_t BallsPending() const { return GetBallsByType(BingoBallType::BALLS_PENDING); }
    void SetBallsPending(int32_t balls) { SetBallsByType(BingoBallType::BALLS_PENDING, balls); }
    int32_t BallsOnBoard() const override { return GetBallsByType(BingoBallType::BALLS_ON_BOARD); }
    void SetBallsOnBoard(int32_t balls) { SetBallsByType(BingoBallType::BALLS_ON_BOARD, balls); }
    int32_t GetBallsByType(std::string_view type) const { return GetStateData<int32_t>(type, 0); }
    void SetBallsByType(std::string_view type, int32_t value) { SetStateData(type, value); }
    bool OptedIn() const override { return GetStateData<bool>("optedIn", false); }
    void SetOptedIn(bool value) { SetStateData("optedIn", value); }
    // The number that is printed on each cell.
    std::vector<int32_t> Board() const;
    int64_t PopupCooldownStartTimestamp() const { return GetStateData<int64_t>("popupCooldownStartSeconds", 0); }
    void SetPopupCooldownStartTimestamp(int64_t seconds) { SetStateData("popupCooldownStartSeconds", seconds); }
    int32_t PopupCountAfterSwitch() const { return GetStateData<int32_t>("popupCountAfterSwtich", 0); }
    void SetPopupCountAfterSwitch(int32_t count) { SetStateData("popupCountAfterSwtich", count); }

    int32_t BallsInventory() const override { return BallsEarned() + BallsPending(); }
    int32_t PreLevelBallCount() const override { return preLevelBallCount; }
    bool HasMaxedBalls() const { return BallsInventory() + BallsOnBoard() >= BallsCap(); }
    bool IsEventOver() const;

    // --- Playing ---

    // Called when the player joins: starts his time, and gives him the first balls.
    void StartBingo();
    // Move earned balls to the pending ones, and pending balls onto the board. Both return how many were moved.
    int32_t AddBallToPending(int32_t amount);
    int32_t PutBallOnBoard(int32_t amount);
    // Ends the event before its time.
    void Complete();
    // Whether the popup should open by itself now. Returning true may already count as a showing.
    bool CanShowProgress() override;
    void Buy(const std::string &productId);

    static void Describe(TypeDescription<BingoChallengeQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    void OnLevelPreWin();
    // When the player joined, in Unix time.
    int64_t JoinedAt() const;
    void SetJoinedAt(int64_t seconds);
    void SettleStart(TimeSpan ahead);

    int32_t preLevelBallCount = 0;
    // True if the player joined by the device's clock, before the servers had told the time.
    bool isStartEarly = false;
    std::shared_ptr<BingoChallengePurchaseContext> purchase;
};

// A purchase for coins in the bingo's popup. Bought balls go to the challenge.
class BingoChallengePurchaseContext final : public StoredPurchaseContext, public IBingoBallHolder {
public:
    int32_t BallsEarned() const override { return bingo ? bingo->BallsEarned() : 0; }
    void SetBallsEarned(int32_t balls) override {
        if (bingo)
            bingo->SetBallsEarned(balls);
    }

    Ref<BingoChallengeQuestModel> bingo;
};

// The quest of one bingo: of marking certain cells of the card.
class BingoChallengeSubQuestModel final : public BaseTBQuestModel {
public:
    // The cells that make this bingo.
    std::vector<int32_t> WinPositions() const;
    int32_t BingoIndex() const { return ConfigData<int32_t>("bingoIndex", 0); }
    // The picture that shows this bingo's cells, as an index into BingoPatternBinder's patterns.
    int32_t PatternIndex() const { return ConfigData<int32_t>("patternIndex", 0); }
    int32_t Amount() const { return ConfigData<int32_t>("amount", 0); }
    // Empty for the reward's own picture.
    std::string GiftImageOverride() const { return ConfigData<std::string>("giftImageOverride", ""); }

    static void Describe(TypeDescription<BingoChallengeSubQuestModel> type);

protected:
    void OnQuestModelComplete(Norvex::QuestModelCompleted &event) override;
};

}
