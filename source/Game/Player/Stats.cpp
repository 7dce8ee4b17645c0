/*
 * Keeps the player's overall counts, and renews what depends on the state when that is replaced.
 * Purchase records are made anew for each use, while the two ad view objects are members and have
 * to be rebuilt.
 */
#include "Game/Player/Stats.h"

#include "Game/Events/StoreEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

void Stats::Initialize() {
    Norvex::Services::Event()->AddEventHandler<CoinBalanceChanged>(this, &Stats::OnCoinsBalanceChanged);
    Purchase().PushGlobalParameters();
}

void Stats::UpdateStateDictionary(const Dictionary &state) {
    Bind(state);
    // Bind must come first, as these are built from the new dict.
    adViews = Tarrowby::AdViews(dict);
    globalAdViews = Tarrowby::GlobalAdViews(dict);
    Purchase().PushGlobalParameters();
}

void Stats::UpdateWinLoseStreak(std::string_view streakType) const {
    const int32_t streak = WinLoseStreak();
    // A change of direction starts again from 0: a win after -3 gives 1, and a loss after 5 gives
    // -1.
    SetWinLoseStreak(streakType == "win" ? std::max(streak, 0) + 1 : std::min(streak, 0) - 1);
}

int32_t Stats::GetGoldMedalCount(int32_t worldType) const {
    // The counts lie in a dictionary of their own, keyed by the world type as text. Even reading
    // creates it and stores the 0.
    return ReadStored<int32_t>(GetSubDictionary("goldMedalCount", true), ToText(worldType), 0, IfMissing::WriteBack);
}

void Stats::SetGoldMedalCount(int32_t value, int32_t worldType) const {
    GetSubDictionary("goldMedalCount", true).Set(ToText(worldType), value);
}

int32_t Stats::GetDiamondStarsCount(int32_t worldType) const {
    return ReadStored<int32_t>(GetSubDictionary("diamondStarsCount", true), ToText(worldType), 0, IfMissing::WriteBack);
}

void Stats::SetDiamondStarsCount(int32_t value, int32_t worldType) const {
    GetSubDictionary("diamondStarsCount", true).Set(ToText(worldType), value);
}

}
