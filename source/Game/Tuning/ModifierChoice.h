#pragma once

#include "Game/Configuration/Tuning/MoveModifiers.h"

#include <optional>
#include <span>

// Which entry of a table of modifiers holds for a statistic. Each answers with none where no entry does.
namespace Tarrowby {

class User;

// The first that the tier reaches.
const WinstreakMoveChange *ChooseModifier(std::span<const WinstreakMoveChange> table, int32_t tier);
// The highest that is reached: of equal ones the later for wins, the earlier for losses.
const AverageWinsModifier *ChooseModifier(std::span<const AverageWinsModifier> table, float averageWins);
const ConsecutiveWinsModifier *ChooseModifier(std::span<const ConsecutiveWinsModifier> table, int32_t wins);
const ConsecutiveLossesModifier *ChooseModifier(std::span<const ConsecutiveLossesModifier> table, int32_t losses);
// Going down the table, each higher price that the purchase reaches takes over, unless its rounds have passed.
const PurchasesModifier *ChooseModifier(std::span<const PurchasesModifier> table, float price, int32_t roundsSince);
// The shortest that still lasts.
const NewContentModifier *ChooseModifier(std::span<const NewContentModifier> table, double hours);
const NewSessionModifier *ChooseModifier(std::span<const NewSessionModifier> table, int32_t rounds);
// The first that still lasts.
const LapsedModifier *ChooseModifier(std::span<const LapsedModifier> table, int64_t days);

// What a debug screen puts in place of the player's statistics.
struct StatisticOverrides {
    int32_t AVG_WINS_OVERRIDE = 0;
    int32_t WINS_OVERRIDE = 0;
    float LAST_PURCHASE_PRICE_OVERRIDE = 0;
    int32_t ROUNDS_AFTER_LAST_PURCHASE_OVERRIDE = 0;
    int32_t ROUNDS_PER_SESSION_OVERRIDE = 0;
};

// The statistics that moves and colours are both tuned by: the player's, or the overrides.
class TuningStatistics {
public:
    TuningStatistics(User &user, const StatisticOverrides *overrides) : user(user), overrides(overrides) {}

    // Asking forgets the days before these.
    float AverageWins(int32_t days) const;
    int32_t ConsecutiveWins() const;
    float LastPurchasePrice() const;
    int32_t RoundsAfterLastPurchase() const;
    int32_t RoundsPerSession() const;
    // From the start of the session before to the start of this one.
    double HoursBetweenSessions() const;

private:
    User &user;
    const StatisticOverrides *overrides;
};

// The help for a player who has come back after a break. It stays until the level on which it began has been won.
class NewSessionHelp {
public:
    // A change that is smaller than the least one counts as none, and doesn't stay.
    explicit NewSessionHelp(float leastChange) : leastChange(leastChange) {}

    const NewSessionModifier *Choose(const StatisticModifiers &entry, const TuningStatistics &statistics,
                                     int32_t unlockedLevel);

private:
    float leastChange;
    int32_t newSessionCachedLevel = 0;
    std::optional<NewSessionModifier> newSessionCachedResult;
};

// For the tools: the details of those that were chosen, each with a blank behind it.
template <typename... Modifiers>
std::string DetailsOf(const Modifiers *...chosen) {
    return (... + (chosen ? chosen->GetDetails() + " " : std::string()));
}

}
