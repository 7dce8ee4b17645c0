#include "Game/Player/LeftPurchases.h"

#include "Game/Player/BothStates.h"
#include "Game/Player/EventRecords/Timebox.h"
#include "Game/Player/OtherDevice.h"
#include "Game/Player/Records/SeasonPasses.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/LastHeardTime.h"
#include "GameServices/currency/Wallet.h"

#include <algorithm>
#include <map>

namespace Tarrowby {

using Norvex::PaidOnce, Norvex::Versions;
using StateTree::MakeAt, StateTree::NumberIn, StateTree::PartOf;

namespace {

constexpr std::string_view quests = "quests";

// When purchases move to another player state, these branches move whole: no record tells what in them was bought.
constexpr std::string_view wholeBranches[] = {"pets", "airships", "userIcon", "grantedPurchases"};

// The purchases that the other state doesn't have.
Dictionary PurchasesIn(const Dictionary &state, const Dictionary &other = nullptr) {
    const Dictionary known = PartOf(other, PaidOnce::STATE_KEY), purchases;
    for (const auto &[mark, paid] : PartOf(state, PaidOnce::STATE_KEY))
        if (mark.starts_with(PaidOnce::PURCHASE) && paid.IsDictionary() && !known.Has(mark))
            purchases.Set(mark, paid);
    return purchases;
}

int64_t SumOf(const Value &amounts) {
    if (!amounts.IsDictionary())
        return amounts.IsNumber() ? Convert<int64_t>(amounts) : 0;
    int64_t sum = 0;
    for (const auto &[source, amount] : amounts.AsDictionary())
        sum += SumOf(amount);
    return sum;
}

// Returns what all purchases together have brought: the amount of each currency for the kind PaidOnce::WALLET, or the
// seconds for each timebox for PaidOnce::TIMES.
std::map<std::string, int64_t> SumsOf(const Dictionary &purchases, std::string_view kind) {
    std::map<std::string, int64_t> sums;
    for (const auto &[mark, paid] : purchases)
        for (const auto &[id, amounts] : PartOf(paid.AsDictionary(), kind))
            sums[std::string(id)] += SumOf(amounts);
    return sums;
}

Dictionary LeftInWallet(const Dictionary &purchases, const Dictionary &wallet) {
    const Dictionary left;
    for (const auto &[currency, brought] : SumsOf(purchases, PaidOnce::WALLET))
        if (const int64_t amount = std::min(brought, SumOf(ValueAt(wallet, currency))); amount > 0)
            left.Set(currency, Dictionary{{gs::currency::CurrencySource::HARD, amount}});
    return left;
}

// Returns the bought time that is left, as timeboxes for the player state that receives it. The time left in that
// state's own timeboxes, `others`, is added.
Dictionary LeftTimes(const Dictionary &purchases, const Dictionary &timeboxes, const Dictionary &others) {
    static constexpr std::string_view end = "endTime";
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    const auto endIn = [now](const Dictionary &all, std::string_view id) {
        return std::max(now, NumberIn(DictionaryAt(all, id), end));
    };
    const Dictionary left;
    for (const auto &[id, brought] : SumsOf(purchases, PaidOnce::TIMES)) {
        const Dictionary data = DictionaryAt(DictionaryAt(timeboxes, id), "data");
        const int64_t seconds = std::min(brought, endIn(timeboxes, id) - now);
        // A timebox without a history is skipped: it is a cooldown until something can be bought again.
        if (const bool isUnlimited = data && data.Has(DefaultTimedModifier::HISTORY); isUnlimited && seconds > 0)
            left.Set(id, Dictionary{{end, endIn(others, id) + seconds}, {"data", data}});
    }
    return left;
}

// The passes of seasons that the player has opened and that still run.
Dictionary OpenedSeasons(const Dictionary &all) {
    const Dictionary seasons;
    for (const auto &[id, value] : all) {
        const Dictionary quest = PartOf(all, id), vars = PartOf(quest, "vars");
        const int64_t tokens = NumberIn(DictionaryAt(quest, "data"), SeasonPasses::TOKEN);
        const auto end = Lenient<int64_t>(vars, "expiresAt");
        if (tokens > 0 && (!end || LastHeardTime::MillisecondsLeft(*end) > 0))
            seasons.Set(id, Dictionary{{"vars", vars}, {"data", Dictionary{{SeasonPasses::TOKEN, tokens}}}});
    }
    return seasons;
}

// Returns how many passes the state has for each season, in use or paid ahead. The state that receives them gets all of
// them as paid ahead, and opens the season with them.
std::map<std::string, int64_t> PassesIn(const Dictionary &state) {
    std::map<std::string, int64_t> passes;
    const Dictionary ahead = PartOf(state, SeasonPasses::PAID_AHEAD), opened = OpenedSeasons(PartOf(state, quests));
    for (const auto &[id, count] : ahead)
        passes[std::string(id)] += NumberIn(ahead, id);
    for (const auto &[id, season] : opened)
        passes[std::string(id)] += NumberIn(PartOf(season.AsDictionary(), "data"), SeasonPasses::TOKEN);
    return passes;
}

bool HandOverPurchases(const Dictionary &leaving, const Dictionary &present, std::map<std::string, int64_t> known) {
    const Dictionary purchases = PurchasesIn(leaving, present);
    if (purchases.IsEmpty())
        return false;
    const Dictionary passes;
    for (const auto &[id, count] : PassesIn(leaving))
        if (count > known[id])
            passes.Set(id, count - known[id]);
    const Dictionary left{{PaidOnce::STATE_KEY, purchases},
                          {PaidOnce::WALLET, LeftInWallet(purchases, PartOf(leaving, PaidOnce::WALLET))},
                          {SeasonPasses::PAID_AHEAD, passes}};
    for (const std::string_view key : wholeBranches)
        if (leaving.Has(key))
            left.Set(key, leaving[key]);
    const Dictionary times = LeftTimes(purchases, PartOf(leaving, Timebox::TIMEBOX), PartOf(present, Timebox::TIMEBOX));
    OtherDevice().LayOver(present, left, Dictionary());
    // The times already include the time left in `present`. LayOver would add it once more, so they are merged here
    // instead.
    Versions({}).Merge(MakeAt(present, Timebox::TIMEBOX), times, Dictionary());
    return true;
}

}

bool LeftPurchases::AreIn(const Dictionary &state) { return !PurchasesIn(state).IsEmpty(); }

Dictionary LeftPurchases::PartsOf(const Dictionary &state) {
    const Dictionary parts{{PaidOnce::STATE_KEY, PurchasesIn(state)}, {quests, OpenedSeasons(PartOf(state, quests))}};
    for (const std::string_view key : {PaidOnce::WALLET, Timebox::TIMEBOX, SeasonPasses::PAID_AHEAD})
        parts.Set(key, ValueAt(state, key));
    for (const std::string_view key : wholeBranches)
        if (state.Has(key))
            parts.Set(key, state[key]);
    return parts;
}

bool LeftPurchases::HandOver(const Dictionary &leaving, const Dictionary &present) {
    return HandOverPurchases(leaving, present, {});
}

bool LeftPurchases::HandOverOwn(const Dictionary &leaving, const Dictionary &present) {
    return HandOverPurchases(leaving, present, PassesIn(present));
}

}
