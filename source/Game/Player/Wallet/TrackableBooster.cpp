/*
 * Carries out one use of a booster: takes it from the player's balance where that applies, and
 * dispatches the events that report it. Use chooses the reports by the context and by whether the
 * booster is free or owned. The names in the reports come from AnalyticsMapping.
 */
#include "Game/Player/Wallet/TrackableBooster.h"

#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/Wallet/AnalyticsMapping.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using Norvex::Services;

void TrackableBooster::Use(bool consume, bool immediate) {
    const bool isPostGame = context == Boosters::POSTGAME_BOOSTERS;
    if (!isPostGame)
        TrackSuggestion();
    // Once set, this stays set for later calls on the same object. TrackImmediate copies it into
    // its event, so it has to be settled first.
    isImmediate = isImmediate || immediate || isTimeModifierActive;
    if (isImmediate)
        TrackImmediate();
    // With an amount of 0 the reports above still go out, but nothing is taken and no PowerUpEvent
    // follows.
    if (amount == 0)
        return;
    // A running timed mode spares the balance only if the amount is negative. A positive amount is
    // taken regardless.
    if (consume && (amount > 0 || !booster->IsTimeModifierActive()))
        booster->Consume(amount);
    if (!isImmediate && !isPostGame)
        TrackStorable();
}

void TrackableBooster::TrackSuggestion() const {
    const Norvex::ServiceRef<ISuggestedBoosterManager> suggestions;
    // Reports only a booster that the manager itself suggests at this moment.
    if (!suggestions || suggestions->GetSuggestedBooster("pgb", {}) != booster->Key())
        return;
    PreGameBoosterUseStartEvent event;
    event.BoosterId = booster->Key();
    event.Quantity = amount;
    Services::Event()->Dispatch(event);
}

void TrackableBooster::TrackImmediate() const {
    static constexpr std::string_view ANY_MOVES = "DbPlusXMovesBooster";
    const std::string &key = booster->Key();
    TBRewardReceivedEvent event;
    event.ItemID = key;
    event.ItemQuantity = 1;
    // All boosters that give moves are one item, counted in moves.
    if (const int32_t moves = Boosters::MovesOf(key); moves > 0 || key == ANY_MOVES) {
        event.ItemID = std::string(*AnalyticsMapping::Prefixes["Desperate Buys"]).append("_").append(ANY_MOVES);
        // A key worth 5 moves is reported as 5 of "kp_DbPlusXMovesBooster". The general key has no
        // number of its own, so the amount is used.
        event.ItemQuantity = moves > 0 ? moves : amount;
    }
    // Looks up the ItemID as changed above, not the booster's key.
    event.LegacyItemID = AnalyticsMapping::Boosters[event.ItemID];
    event.Source = AnalyticsMapping::Sources[context].value_or(context);
    event.Prefix = isTimeModifierActive ? "timed" : "";
    event.IsImmediate = isImmediate;
    event.Duration = 0;
    if (const Norvex::ServiceRef<IDesperateBuyManager> offers; context == "OOMPlacementHandler" && offers) {
        if (const SoftStoreItem *tier = offers->CurrentTier())
            event.BundleID = tier->ProductId;
    }
    Services::Event()->Dispatch(event);
}

void TrackableBooster::TrackStorable() const {
    const std::string &key = booster->Key();
    PowerUpEvent event;
    event.ItemID = key;
    // The table lists this booster with the prefix "pregame". Without it, the key stands for the five moves that are
    // sold when none is left.
    event.LegacyItemID = AnalyticsMapping::Boosters[key == "PlusFiveMovesBooster" ? "pregame" + key : key];
    // The raw context, not translated through Sources as in TrackImmediate.
    event.TypeCD = context;
    event.ItemQuantity = amount;
    Services::Event()->Dispatch(event);
}

}
