#pragma once

#include "Game/EventKit/Coordinators/StreakProgressCoordinators.h"

#include <map>
#include <optional>
#include <vector>

namespace Tarrowby {

// Counts wins, which are worth more the longer the streak is. The settings have the points for a win, by the length of
// the streak from which they apply: { "multiplierWinStreakConfig": { "1": 1, "3": 2, "5": 3 } }. The coordinator also
// remembers what the event's screens have shown, so that they animate only what is new.
class MultiplierWinStreakProgressCoordinator : public WinStreakProgressCoordinator {
public:
    static constexpr std::string_view MULTIPLIER_WIN_STREAK_CONFIG = "multiplierWinStreakConfig";
    static constexpr std::string_view MIN_WIN_STREAK_KEY_FOR_DESPERATE_BUY = "minWinStreakKeyForDesperateBuy";

    // The tiers of the streak. The key of a tier is the length of the streak that opens it.
    class MultiplierWinStreakData {
    public:
        explicit MultiplierWinStreakData(const Dictionary &points);

        // The points of each tier, by its key.
        std::map<std::string, int32_t, std::less<>> MultiplierWinStreakDict;
        // The tiers' keys, ascending. Keys that are no numbers are left out.
        std::vector<int32_t> SortedWinStreakKeyInts;
        std::vector<std::string> SortedWinStreakKeyStrings;
        int32_t MaxWinStreakKeyInt = 0;

        // The key of the last tier that this streak has opened. The next function returns the key of the tier after it.
        // nullopt if there is no such tier.
        std::optional<int32_t> TryGetUnlockedWinStreakKeyInt(int32_t winStreak) const;
        std::optional<int32_t> TryGetNextWinStreakKeyInt(int32_t winStreak) const;
        // The key of the player's tier after one more win.
        std::optional<int32_t> TryGetNextWinStreakKeyIntOnLevelWin(int32_t winStreak) const;
        // The points for a win that makes the streak this long, always above 0; nullopt if the settings give none.
        std::optional<int32_t> TryGetWinStreakMultiplier(int32_t winStreak) const;
        // How many tiers are open.
        int32_t GetMultiplierTier(int32_t winStreak) const;
        // The wins since the last tier opened; 0 before the first one.
        int32_t GetCurrentWins(int32_t winStreak) const;
        // The wins that it takes from the last open tier to the next one; 0 on the last tier.
        int32_t GetTierRequirement(int32_t winStreak) const;
        // The filled part of the bar, from 0 to 1. Every tier has an equal share.
        float GetFill(int32_t winStreak) const;
    };

    std::string Id() const override { return std::string(ProgressCoordinatorIds::MULTIPLIER_WIN_STREAK); }
    using WinStreakProgressCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;

    // The functions below use the streak that the coordinator has in memory, since the stored one is 0 during a level.
    int32_t GetCurrentMultiplierWinSteakScore() const;
    std::string GetMultiplierValue() const { return ToText(GetCurrentMultiplierWinSteakScore()); }
    float GetFillTarget() const;
    // The key of the player's tier after one more win; 0 for none. Also 0 if that win would open the first tier, unless
    // its key is 1.
    int32_t GetNextWinStreakKeyOnLevelWin() const;
    // Whether the offer of more moves warns that a good streak is at stake.
    bool IsValidInDesperateBuyPopupsBanner() const;

    // The functions below use the stored streak, which is 0 during a level. nullopt if the settings have no tiers.
    std::optional<std::string> GetMultiplierTier() const;
    std::optional<std::string> GetCurrentWins() const;
    std::optional<std::string> GetTierRequirement() const;
    std::string GetCurrentWinStreakString() const { return ToText(CurrentWinStreak()); }

    // Each tier's share of the bar.
    float GetTotalFillPerKey() const;
    const MultiplierWinStreakData *GetMultiplierWinStreakData() const { return tiers ? &*tiers : nullptr; }
    const std::map<std::string, int32_t, std::less<>> *GetMultiplierWinStreakDict() const {
        return tiers ? &tiers->MultiplierWinStreakDict : nullptr;
    }
    const std::vector<std::string> *GetSortedWinStreakKeyStrings() const {
        return tiers ? &tiers->SortedWinStreakKeyStrings : nullptr;
    }
    // The offer of more moves warns if a win would make the streak at least this long; 0 for never.
    int32_t MinWinStreakForDesperateBuy() const { return minWinStreakForDesperateBuy; }

    // What the badge on the map and the event's main popup have shown last.
    int32_t LastBadgeWinStreakKeyIntAnimated() const { return lastBadgeWinStreakKeyIntAnimated; }
    void SetLastBadgeWinStreakKeyIntAnimated(int32_t value) { lastBadgeWinStreakKeyIntAnimated = value; }
    float LastBadgeFill() const { return lastBadgeFill; }
    void SetLastBadgeFill(float value) { lastBadgeFill = value; }
    float LastMepFill() const { return lastMepFill; }
    void SetLastMepFill(float value) { lastMepFill = value; }

    static void Describe(TypeDescription<MultiplierWinStreakProgressCoordinator> type);

protected:
    void HandleOnLevelWon() override;
    void HandleLevelLost() override;

private:
    std::optional<MultiplierWinStreakData> tiers;
    int32_t minWinStreakForDesperateBuy = 0;
    bool hasInitializedFills = false;
    int32_t lastBadgeWinStreakKeyIntAnimated = 0;
    float lastBadgeFill = 0;
    float lastMepFill = 0;
};

}
