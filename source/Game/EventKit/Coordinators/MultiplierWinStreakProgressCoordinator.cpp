/*
 * Sorts the settings' streak lengths into tiers and uses them to score wins and fill the progress
 * bar. SetData builds the tiers; until it has found some, wins score the default points and the
 * fill is 0. A win first lengthens the streak in memory and then looks up its points, while a loss
 * also resets what the screens remember having shown. All tier questions come down to
 * GetMultiplierTier, whose result also serves as an index into the sorted keys.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using MultiplierWinStreakData = MultiplierWinStreakProgressCoordinator::MultiplierWinStreakData;

// --- Tiers of the streak ---

MultiplierWinStreakData::MultiplierWinStreakData(const Dictionary &points) {
    for (const auto &[key, value] : points) {
        // Points that can't be read as a number become 0, which TryGetWinStreakMultiplier treats
        // as none. An entry whose key is no number stays in this map but never becomes a tier.
        MultiplierWinStreakDict[std::string(key)] = TryConvert<int32_t>(value).value_or(0);
        if (const auto number = TryConvert<int32_t>(key))
            SortedWinStreakKeyInts.push_back(*number);
    }
    std::ranges::sort(SortedWinStreakKeyInts);
    // The texts are made from the sorted numbers because sorting the texts themselves would put
    // "10" before "3".
    for (const int32_t key : SortedWinStreakKeyInts)
        SortedWinStreakKeyStrings.push_back(ToText(key));
    if (!SortedWinStreakKeyInts.empty())
        MaxWinStreakKeyInt = SortedWinStreakKeyInts.back();
}

int32_t MultiplierWinStreakData::GetMultiplierTier(int32_t winStreak) const {
    // Finds the first key above the streak; its index equals the number of keys reached. With keys
    // 1, 3 and 5, a streak of 3 gives 2 and a streak of 0 gives 0.
    return int32_t(std::ranges::upper_bound(SortedWinStreakKeyInts, winStreak) - SortedWinStreakKeyInts.begin());
}

std::optional<int32_t> MultiplierWinStreakData::TryGetUnlockedWinStreakKeyInt(int32_t winStreak) const {
    const int32_t tier = GetMultiplierTier(winStreak);
    // The tier is a count, so the last open key is one place before it, and the next key, used
    // below, is at the count itself.
    return tier > 0 ? std::optional(SortedWinStreakKeyInts[tier - 1]) : std::nullopt;
}

std::optional<int32_t> MultiplierWinStreakData::TryGetNextWinStreakKeyInt(int32_t winStreak) const {
    const size_t tier = GetMultiplierTier(winStreak);
    return tier < SortedWinStreakKeyInts.size() ? std::optional(SortedWinStreakKeyInts[tier]) : std::nullopt;
}

int32_t MultiplierWinStreakData::GetCurrentWins(int32_t winStreak) const {
    // Before the first tier the streak is subtracted from itself, which gives 0. With keys 1, 3
    // and 5, a streak of 4 gives 4 - 3 = 1.
    return winStreak - TryGetUnlockedWinStreakKeyInt(winStreak).value_or(winStreak);
}

int32_t MultiplierWinStreakData::GetTierRequirement(int32_t winStreak) const {
    const auto next = TryGetNextWinStreakKeyInt(winStreak);
    // Before the first tier the distance is measured from 0. With keys 1, 3 and 5, a streak of 4
    // gives 5 - 3 = 2.
    return next ? *next - TryGetUnlockedWinStreakKeyInt(winStreak).value_or(0) : 0;
}

std::optional<int32_t> MultiplierWinStreakData::TryGetWinStreakMultiplier(int32_t winStreak) const {
    const auto key = TryGetUnlockedWinStreakKeyInt(winStreak);
    const auto points = key ? MultiplierWinStreakDict.find(ToText(*key)) : MultiplierWinStreakDict.end();
    return points != MultiplierWinStreakDict.end() && points->second > 0 ? std::optional(points->second) : std::nullopt;
}

std::optional<int32_t> MultiplierWinStreakData::TryGetNextWinStreakKeyIntOnLevelWin(int32_t winStreak) const {
    // With keys 1, 3 and 5, a streak of 4 has 2 - 1 = 1 win to go, so the result is 5; a streak of
    // 3 has 2 to go and stays at 3. On the last tier the requirement is 0, so the difference is
    // never 1.
    const bool isLastWin = GetTierRequirement(winStreak) - GetCurrentWins(winStreak) == 1;
    const auto next = isLastWin ? TryGetNextWinStreakKeyInt(winStreak) : std::nullopt;
    return next ? next : TryGetUnlockedWinStreakKeyInt(winStreak);
}

float MultiplierWinStreakData::GetFill(int32_t winStreak) const {
    if (SortedWinStreakKeyInts.empty())
        return 0;
    // Must come before the division below, since the last tier has a requirement of 0. Past this
    // point a next key exists.
    if (winStreak >= MaxWinStreakKeyInt)
        return 1;
    const float share = 1.f / float(SortedWinStreakKeyInts.size());
    const float inTier = share / float(GetTierRequirement(winStreak)) * float(GetCurrentWins(winStreak));
    // With keys 1, 3 and 5, a streak of 4 has two full shares, 2/3, plus half of the third, 1/6,
    // so the bar is at 5/6.
    return share * float(GetMultiplierTier(winStreak)) + inTier;
}

// --- The coordinator ---

void MultiplierWinStreakProgressCoordinator::SetData(const BaseProgressCoordinatorDataContext &context) {
    WinStreakProgressCoordinator::SetData(context);
    const Dictionary points = GetData<Dictionary>(MULTIPLIER_WIN_STREAK_CONFIG, nullptr);
    tiers = points ? std::optional<MultiplierWinStreakData>(points) : std::nullopt;

    const std::string warningKey = GetData<std::string>(MIN_WIN_STREAK_KEY_FOR_DESPERATE_BUY, "");
    // The warning length must be one of the configured keys; otherwise the previous value stays.
    if (tiers && tiers->MultiplierWinStreakDict.contains(warningKey))
        minWinStreakForDesperateBuy = TryConvert<int32_t>(warningKey).value_or(minWinStreakForDesperateBuy);

    // Only the first call does this, so the screens start at the current fill without animating
    // it. Later calls leave the remembered fills alone, and the tiers must already be set here.
    if (!std::exchange(hasInitializedFills, true))
        lastBadgeFill = lastMepFill = GetFillTarget();
}

int32_t MultiplierWinStreakProgressCoordinator::GetCurrentMultiplierWinSteakScore() const {
    const auto points = tiers ? tiers->TryGetWinStreakMultiplier(CachedStreak()) : std::nullopt;
    // The default points apply without tiers, before the first tier opens, and for a tier whose
    // points are 0 or less.
    return points.value_or(DefaultScoreDelta());
}

float MultiplierWinStreakProgressCoordinator::GetFillTarget() const {
    return tiers ? tiers->GetFill(CachedStreak()) : 0;
}

int32_t MultiplierWinStreakProgressCoordinator::GetNextWinStreakKeyOnLevelWin() const {
    return tiers ? tiers->TryGetNextWinStreakKeyIntOnLevelWin(CachedStreak()).value_or(0) : 0;
}

bool MultiplierWinStreakProgressCoordinator::IsValidInDesperateBuyPopupsBanner() const {
    // Compares with one less because the win at stake would add 1: with a minimum of 3, the
    // warning starts at a streak of 2.
    return minWinStreakForDesperateBuy >= 1 && CachedStreak() >= minWinStreakForDesperateBuy - 1;
}

std::optional<std::string> MultiplierWinStreakProgressCoordinator::GetMultiplierTier() const {
    return tiers ? std::optional(ToText(tiers->GetMultiplierTier(CurrentWinStreak()))) : std::nullopt;
}
std::optional<std::string> MultiplierWinStreakProgressCoordinator::GetCurrentWins() const {
    return tiers ? std::optional(ToText(tiers->GetCurrentWins(CurrentWinStreak()))) : std::nullopt;
}
std::optional<std::string> MultiplierWinStreakProgressCoordinator::GetTierRequirement() const {
    return tiers ? std::optional(ToText(tiers->GetTierRequirement(CurrentWinStreak()))) : std::nullopt;
}

float MultiplierWinStreakProgressCoordinator::GetTotalFillPerKey() const {
    const size_t count = tiers ? tiers->SortedWinStreakKeyInts.size() : 0;
    return count > 0 ? 1.f / float(count) : 0;
}

void MultiplierWinStreakProgressCoordinator::HandleOnLevelWon() {
    // With { "1": 1, "3": 2 }, a win at a streak of 2 makes it 3 and scores 2; looking up the
    // points first would give 1.
    SetStreak(CachedStreak() + 1);
    // Scores the points of the new streak, which already includes this win.
    AddAndReport(GetCurrentMultiplierWinSteakScore());
}

void MultiplierWinStreakProgressCoordinator::HandleLevelLost() {
    WinStreakProgressCoordinator::HandleLevelLost();
    // The next fill then animates from an empty bar, and tiers opened again count as not yet
    // shown.
    lastMepFill = lastBadgeFill = 0;
    lastBadgeWinStreakKeyIntAnimated = 0;
}

void MultiplierWinStreakProgressCoordinator::Describe(TypeDescription<MultiplierWinStreakProgressCoordinator> type) {
    type.Base<WinStreakProgressCoordinator>();
}
DESCRIBED_TYPE(MultiplierWinStreakProgressCoordinator, "Tarrowby.MultiplierWinStreakProgressCoordinator")

}
