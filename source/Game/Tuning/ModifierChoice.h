#pragma once

#include "Game/Configuration/Tuning/MoveModifiers.h"

#include <optional>
#include <span>

// ChooseModifier looks up a statistic of the player, such as the wins in a row, in a table. It returns the entry for
// this value, or null if there is none.
namespace Tarrowby {

class User;

// The first entry that the tier reaches.
const WinstreakMoveChange *ChooseModifier(std::span<const WinstreakMoveChange> table, int32_t tier);
// The entry with the highest threshold that is reached. If several have this threshold, the last of them counts for
// wins, and the first for losses.
const AverageWinsModifier *ChooseModifier(std::span<const AverageWinsModifier> table, float averageWins);
const ConsecutiveWinsModifier *ChooseModifier(std::span<const ConsecutiveWinsModifier> table, int32_t wins);
const ConsecutiveLossesModifier *ChooseModifier(std::span<const ConsecutiveLossesModifier> table, int32_t losses);
// The last entry whose minPrice is at most `price`, and whose roundsDuration isn't over. `roundsSince` counts from the
// player's last purchase. The table's prices must rise, starting above 0.
const PurchasesModifier *ChooseModifier(std::span<const PurchasesModifier> table, float price, int32_t roundsSince);
// The entry with the shortest duration that isn't over.
const NewContentModifier *ChooseModifier(std::span<const NewContentModifier> table, double hours);
const NewSessionModifier *ChooseModifier(std::span<const NewSessionModifier> table, int32_t rounds);
// The first entry whose daysDuration isn't over. `days` counts from the player's return.
const LapsedModifier *ChooseModifier(std::span<const LapsedModifier> table, int64_t days);

// What a debug screen puts in place of the player's statistics.
struct StatisticOverrides {
    int32_t AVG_WINS_OVERRIDE = 0;
    int32_t WINS_OVERRIDE = 0;
    float LAST_PURCHASE_PRICE_OVERRIDE = 0;
    int32_t ROUNDS_AFTER_LAST_PURCHASE_OVERRIDE = 0;
    int32_t ROUNDS_PER_SESSION_OVERRIDE = 0;
};

// The statistics by which moves and colours are tuned: the player's, or the overrides.
class TuningStatistics {
public:
    TuningStatistics(User &user, const StatisticOverrides *overrides) : user(user), overrides(overrides) {}

    // The average wins per day played, over the `days` days before today. This call also deletes the stored wins of
    // earlier days.
    float AverageWins(int32_t days) const;
    int32_t ConsecutiveWins() const;
    float LastPurchasePrice() const;
    int32_t RoundsAfterLastPurchase() const;
    int32_t RoundsPerSession() const;
    // From the start of the previous session to the start of the current one.
    double HoursBetweenSessions() const;

private:
    User &user;
    const StatisticOverrides *overrides;
};

// The help for a player who has come back after a break. It stays until the level on which it began has been won.
class NewSessionHelp {
public:
    // A modifier whose change is at least leastChange, up or down, stays until the level has been won. A smaller one is
    // chosen anew at each call of Choose.
    explicit NewSessionHelp(float leastChange) : leastChange(leastChange) {}

    const NewSessionModifier *Choose(const StatisticModifiers &entry, const TuningStatistics &statistics,
                                     int32_t unlockedLevel);

private:
    float leastChange;
    int32_t newSessionCachedLevel = 0;
    std::optional<NewSessionModifier> newSessionCachedResult;
};

// For the tools: the details of the chosen modifiers, each followed by a blank.
template <typename... Modifiers>
std::string DetailsOf(const Modifiers *...chosen) {
    return (... + (chosen ? chosen->GetDetails() + " " : std::string()));
}

}
