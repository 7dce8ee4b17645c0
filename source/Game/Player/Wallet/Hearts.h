#pragma once

#include "Game/Player/Currency.h"

namespace Norvex {
struct ApplicationPauseEvent;
}

namespace Tarrowby {

// The player's lives. They come back one by one, by the device's clock, up to a soft cap; gifts and purchases can go on
// to a hard cap. While "UnlimitedLives" runs none is taken. Listeners are also told every second of a countdown.
//
// Those that come back before the account's state has come are saved once it has, or with the next change of the
// balance. So opening the game on one device changes nothing that he has done on another one.
//
// The settings are the "heartConfig" of the small features, with the perks of the player's league.
class Hearts final : public BaseCurrency {
public:
    Hearts();
    // Gives a new player his hearts, and any other those that came while the game was closed.
    void Initialize();

    int32_t Quantity() const override { return BaseCurrency::Quantity() + unsaved.hearts; }
    // What would pass the hard cap is refused whole.
    void Add(int32_t amount, std::string_view source = {}) override;
    // As many as there are, whatever the sign.
    void Consume(int32_t amount) override;
    std::string_view DefaultCurrencySource() const override;

    // The hard cap and the soft one.
    static int32_t MaxHearts();
    // What the player's league adds to it.
    static int32_t MaxHeartsModifiers();
    static int32_t MaxRegen();
    // Negative above the cap.
    int32_t HeartsRemainingUntilHardCap() const { return MaxHearts() - Quantity(); }
    int32_t HeartsRemainingUntilSoftCap() const { return MaxRegen() - Quantity(); }
    bool IsAtMaxCapacity() const { return HeartsRemainingUntilHardCap() < 1; }
    bool IsBelowSoftCap() const { return HeartsRemainingUntilSoftCap() > 0; }

    static int32_t SecondsPerHeart();
    // Both are -1 from the soft cap on.
    int32_t SecondsUntilNextHeart() const;
    int32_t SecondsUntilFullHearts() const;
    // When the wait for the next heart began, in Unix seconds. It is saved with the next change of the balance.
    int64_t LastTimeHeartAwarded() const;
    void SetLastTimeHeartAwarded(int64_t time);
    // Grants those that are due. The wait for the next one then begins anew.
    void Replenish();

    // Else a level takes its heart with the first move.
    bool ConsumeHeartOnEnterLevel() const;
    // Whether a purchase of so many may be offered now.
    bool ValidPurchaseOffer(int32_t offer) const;

    // --- In a record of the wallet that another device has saved ---

    static int64_t LastAwardIn(const Dictionary &record);
    static void SetLastAwardIn(const Dictionary &record, int64_t time);
    // Adds those that had come back by then.
    static void CatchUp(const Dictionary &record, int64_t time);

private:
    void OnStateChange(const gs::state::StateEventArgs &args) override;
    void OnStateRecovered(const gs::state::StateEventArgs &args) override;
    void OnPause(Norvex::ApplicationPauseEvent &event);
    void OnSecond();

    void ReplenishOverTime();
    void ComeBack(int32_t amount);
    void Save();

    // Those that have come back, and when the last one did.
    struct {
        int32_t hearts = 0;
        int64_t lastAward = 0;
    } unsaved;
    bool replenishing = false;
};

}
