#pragma once

#include "Game/EventKit/Coordinators/StreakProgressCoordinators.h"

#include <map>
#include <optional>
#include <vector>

namespace Tarrowby {

// A win is worth more the longer the streak is. Its settings say from which streak on, for how many points:
// { "multiplierWinStreakConfig": { "1": 1, "3": 2, "5": 3 } }. It also tells the event's screens how the player stands
// among these tiers, and remembers what they have shown, so that they animate only what is new.
class MultiplierWinStreakProgressCoordinator : public WinStreakProgressCoordinator {
public:
    static constexpr std::string_view MULTIPLIER_WIN_STREAK_CONFIG = "multiplierWinStreakConfig";
    static constexpr std::string_view MIN_WIN_STREAK_KEY_FOR_DESPERATE_BUY = "minWinStreakKeyForDesperateBuy";

    // The tiers. Each is named by the streak that opens it, its key.
    class MultiplierWinStreakData {
    public:
        explicit MultiplierWinStreakData(const Dictionary &points);

        // As they are configured.
        std::map<std::string, int32_t, std::less<>> MultiplierWinStreakDict;
        // Ascending. What is no number is left out.
        std::vector<int32_t> SortedWinStreakKeyInts;
        std::vector<std::string> SortedWinStreakKeyStrings;
        int32_t MaxWinStreakKeyInt = 0;

        // None where there is no such tier.
        std::optional<int32_t> TryGetUnlockedWinStreakKeyInt(int32_t winStreak) const;
        std::optional<int32_t> TryGetNextWinStreakKeyInt(int32_t winStreak) const;
        // The tier on which the player stands after one more win.
        std::optional<int32_t> TryGetNextWinStreakKeyIntOnLevelWin(int32_t winStreak) const;
        // Points above 0 only.
        std::optional<int32_t> TryGetWinStreakMultiplier(int32_t winStreak) const;
        // How many are open.
        int32_t GetMultiplierTier(int32_t winStreak) const;
        // Since the last one opened.
        int32_t GetCurrentWins(int32_t winStreak) const;
        // The wins from that to the next one; 0 at the end.
        int32_t GetTierRequirement(int32_t winStreak) const;
        // From 0 to 1; every tier has an equal share.
        float GetFill(int32_t winStreak) const;
    };

    std::string Id() const override { return std::string(ProgressCoordinatorIds::MULTIPLIER_WIN_STREAK); }
    using WinStreakProgressCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;

    // These go by the streak in play.
    int32_t GetCurrentMultiplierWinSteakScore() const;
    std::string GetMultiplierValue() const { return ToText(GetCurrentMultiplierWinSteakScore()); }
    float GetFillTarget() const;
    // 0 for none.
    int32_t GetNextWinStreakKeyOnLevelWin() const;
    // The offer of more moves warns that a good streak is at stake.
    bool IsValidInDesperateBuyPopupsBanner() const;

    // And these by the stored one, which is 0 during a level. None without tiers in the settings.
    std::optional<std::string> GetMultiplierTier() const;
    std::optional<std::string> GetCurrentWins() const;
    std::optional<std::string> GetTierRequirement() const;
    std::string GetCurrentWinStreakString() const { return ToText(CurrentWinStreak()); }

    // Each tier's share of the bar.
    float GetTotalFillPerKey() const;
    // None without tiers in the settings.
    const MultiplierWinStreakData *GetMultiplierWinStreakData() const { return tiers ? &*tiers : nullptr; }
    const std::map<std::string, int32_t, std::less<>> *GetMultiplierWinStreakDict() const {
        return tiers ? &tiers->MultiplierWinStreakDict : nullptr;
    }
    const std::vector<std::string> *GetSortedWinStreakKeyStrings() const {
        return tiers ? &tiers->SortedWinStreakKeyStrings : nullptr;
    }
    // The streak from which on the warning comes, 0 for none.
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
