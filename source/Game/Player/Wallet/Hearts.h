#pragma once

#include "Game/Player/Currency.h"

namespace Norvex {
struct ApplicationPauseEvent;
}

namespace Tarrowby {

// The player's lives. They come back one by one, by the device's clock, up to a soft cap. Gifts and purchases can go up
// to a hard cap. While "UnlimitedLives" runs, none is taken. Below the soft cap, listeners are called every second.
//
// Hearts that have come back are saved only when the account's state has arrived from the servers, or with the next
// change of the balance. So opening the game overwrites nothing that was done on another device.
//
// The settings are the "heartConfig" of the small features, with the perks of the player's league.
class Hearts final : public BaseCurrency {
public:
    Hearts();
    // Gives a new player his first hearts, and any other player the hearts that came back while the game was closed.
    void Initialize();

    int32_t Quantity() const override { return BaseCurrency::Quantity() + unsaved.hearts; }
    // An amount that would pass the hard cap is refused as a whole.
    void Add(int32_t amount, std::string_view source = {}) override;
    // Takes the amount, but never more hearts than there are. The sign of the amount doesn't matter.
    void Consume(int32_t amount) override;
    std::string_view DefaultCurrencySource() const override;

    // The hard cap. MaxRegen is the soft cap.
    static int32_t MaxHearts();
    // What the player's league adds to MaxHearts and MaxRegen.
    static int32_t MaxHeartsModifiers();
    static int32_t MaxRegen();
    // Negative above the cap.
    int32_t HeartsRemainingUntilHardCap() const { return MaxHearts() - Quantity(); }
    int32_t HeartsRemainingUntilSoftCap() const { return MaxRegen() - Quantity(); }
    bool IsAtMaxCapacity() const { return HeartsRemainingUntilHardCap() < 1; }
    bool IsBelowSoftCap() const { return HeartsRemainingUntilSoftCap() > 0; }

    static int32_t SecondsPerHeart();
    // Both are -1 if the player has as many hearts as the soft cap allows, or more.
    int32_t SecondsUntilNextHeart() const;
    int32_t SecondsUntilFullHearts() const;
    // When the wait for the next heart began, in Unix seconds. A time that is set here is saved with the next change of
    // the balance.
    int64_t LastTimeHeartAwarded() const;
    void SetLastTimeHeartAwarded(int64_t time);
    // Grants the hearts that are due. The wait for the next one then starts again.
    void Replenish();

    // Whether a level takes its heart at the start, not with the first move.
    bool ConsumeHeartOnEnterLevel() const;
    // Whether a purchase of this many hearts may be offered now.
    bool ValidPurchaseOffer(int32_t offer) const;

    // --- In a record of the wallet that another device has saved ---

    static int64_t LastAwardIn(const Dictionary &record);
    static void SetLastAwardIn(const Dictionary &record, int64_t time);
    // Adds the hearts that had come back by this time.
    static void CatchUp(const Dictionary &record, int64_t time);

private:
    void OnStateChange(const gs::state::StateEventArgs &args) override;
    void OnStateRecovered(const gs::state::StateEventArgs &args) override;
    void OnPause(Norvex::ApplicationPauseEvent &event);
    void OnSecond();

    void ReplenishOverTime();
    void ComeBack(int32_t amount);
    void Save();

    // The hearts that have come back and aren't saved yet, and when the last one came.
    struct {
        int32_t hearts = 0;
        int64_t lastAward = 0;
    } unsaved;
};

}
