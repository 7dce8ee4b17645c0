#include "Game/Accounts/SignIn/PaidGoods.h"

#include "Game/Events/PlayerEvents.h"
#include "Game/Player/EventRecords/Timebox.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/OtherDevice.h"
#include "Game/Player/Records/SeasonPasses.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/State/ClientStore.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/data/Lenient.h"

#include <algorithm>

namespace Tarrowby {

using gs::data::DictionaryAt, gs::data::Lenient, gs::data::ValueAt;
using Norvex::PaidOnce;

namespace {

constexpr std::string_view preference = "PaidGoods", guest = "guest", owner = "player", goods = "goods",
                           quests = "quests";

// What no purchase tells the amount of.
constexpr std::string_view wholeBranches[] = {"pets", "airships", "userIcon", "grantedPurchases",
                                              SeasonPasses::PAID_AHEAD};

void KeepText(std::string_view text) {
    Preferences &machine = Preferences::Current();
    if (text.empty())
        machine.Delete(preference);
    else
        machine.SetText(preference, text);
    try {
        machine.Flush();
    } catch (const FileError &) {
        Norvex::CaughtExceptionLogger::Warning<User>();
    }
}

// None where it is damaged, which must not keep anybody from signing in.
Dictionary Kept() {
    const std::string text = Preferences::Current().GetText(preference);
    try {
        return text.empty() ? nullptr : Json::Parse(text).AsDictionary();
    } catch (const Error &) {
        Norvex::CaughtExceptionLogger::Warning<User>();
        return nullptr;
    }
}

// Those that the other state doesn't have.
Dictionary PurchasesIn(const Dictionary &state, const Dictionary &other = nullptr) {
    const Dictionary all = DictionaryAt(state, PaidOnce::STATE_KEY), known = DictionaryAt(other, PaidOnce::STATE_KEY);
    const Dictionary purchases;
    for (const auto &[mark, paid] : all ? all : Dictionary())
        if (mark.starts_with(PaidOnce::PURCHASE) && paid.IsDictionary() && !(known && known.Has(mark)))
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

// By the ids of what they have brought.
std::map<std::string, int64_t> SumsOf(const Dictionary &purchases, std::string_view kind) {
    std::map<std::string, int64_t> sums;
    for (const auto &[mark, paid] : purchases) {
        const Dictionary brought = DictionaryAt(paid.AsDictionary(), kind);
        for (const auto &[id, amounts] : brought ? brought : Dictionary())
            sums[std::string(id)] += SumOf(amounts);
    }
    return sums;
}

Dictionary LeftInWallet(const Dictionary &purchases, const Dictionary &wallet) {
    const Dictionary left;
    for (const auto &[currency, brought] : SumsOf(purchases, PaidOnce::WALLET))
        if (const int64_t amount = std::min(brought, SumOf(ValueAt(wallet, currency))); amount > 0)
            left.Set(currency, Dictionary{{gs::currency::CurrencySource::HARD, amount}});
    return left;
}

// Behind the time that the player has himself.
Dictionary LeftTimes(const Dictionary &purchases, const Dictionary &timeboxes, const Dictionary &others) {
    constexpr std::string_view end = "endTime";
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    const auto endIn = [now](const Dictionary &all, std::string_view id) {
        return std::max(now, Lenient<int64_t>(DictionaryAt(all, id), end).value_or(0));
    };
    const Dictionary left;
    for (const auto &[id, brought] : SumsOf(purchases, PaidOnce::TIMES)) {
        const Dictionary data = DictionaryAt(DictionaryAt(timeboxes, id), "data");
        const int64_t seconds = std::min(brought, endIn(timeboxes, id) - now);
        // No pause until something can be bought again.
        if (const bool isUnlimited = data && data.Has(DefaultTimedModifier::HISTORY); isUnlimited && seconds > 0)
            left.Set(id, Dictionary{{end, endIn(others, id) + seconds}, {"data", data}});
    }
    return left;
}

// Passes of seasons that he has opened, and that still run.
Dictionary OpenedSeasons(const Dictionary &all) {
    const Dictionary seasons;
    for (const auto &[id, value] : all ? all : Dictionary()) {
        const Dictionary quest = DictionaryAt(all, id), vars = DictionaryAt(quest, "vars");
        const auto tokens = Lenient<int32_t>(DictionaryAt(quest, "data"), SeasonPasses::TOKEN).value_or(0);
        const auto end = Lenient<int64_t>(vars, "expiresAt");
        if (tokens > 0 && (!end || LastHeardTime::MillisecondsLeft(*end) > 0))
            seasons.Set(id, Dictionary{{"vars", vars}, {"data", Dictionary{{SeasonPasses::TOKEN, tokens}}}});
    }
    return seasons;
}

}

bool PaidGoods::AreIn(const Dictionary &state) { return !PurchasesIn(state).IsEmpty(); }

void PaidGoods::Keep(std::string_view guestId, std::string_view playerId, const Dictionary &state) {
    const Dictionary kept{{PaidOnce::STATE_KEY, PurchasesIn(state)},
                          {quests, OpenedSeasons(DictionaryAt(state, quests))}};
    for (const std::string_view key : {PaidOnce::WALLET, Timebox::TIMEBOX})
        kept.Set(key, ValueAt(state, key));
    for (const std::string_view key : wholeBranches)
        if (state.Has(key))
            kept.Set(key, state[key]);
    KeepText(Json::Stringify(Dictionary{{guest, guestId}, {owner, playerId}, {goods, kept}}));
}

void PaidGoods::KeepAnew(std::string_view guestId, std::string_view playerId, const Dictionary &state) {
    if (const Dictionary kept = Kept();
        Lenient<std::string>(kept, guest) == guestId && Lenient<std::string>(kept, owner) == playerId)
        Keep(guestId, playerId, state);
}

void PaidGoods::Drop() {
    if (Preferences::Current().Has(preference))
        KeepText("");
}

void PaidGoods::DropThoseOf(std::string_view guestId) {
    if (Lenient<std::string>(Kept(), guest) == guestId)
        Drop();
}

bool PaidGoods::AreKeptFor(std::string_view playerId) {
    const auto player = Lenient<std::string>(Kept(), owner);
    return !playerId.empty() && player && (player->empty() || player == playerId);
}

void PaidGoods::HandOver(gs::Client &client) {
    const Dictionary left = DictionaryAt(Kept(), goods), state = client.State();
    if (const Dictionary purchases = PurchasesIn(left, state); !purchases.IsEmpty()) {
        left.Set(PaidOnce::STATE_KEY, purchases);
        left.Set(PaidOnce::WALLET, LeftInWallet(purchases, DictionaryAt(left, PaidOnce::WALLET)));
        left.Set(Timebox::TIMEBOX,
                 LeftTimes(purchases, DictionaryAt(left, Timebox::TIMEBOX), DictionaryAt(state, Timebox::TIMEBOX)));
        // They open the seasons of the account.
        const Dictionary ahead = Lenient<Dictionary>(left, SeasonPasses::PAID_AHEAD).value_or(Dictionary());
        for (const auto &[id, season] : OpenedSeasons(DictionaryAt(left, quests)))
            ahead.Set(
                id, Lenient<int32_t>(ahead, id).value_or(0) +
                        Lenient<int32_t>(DictionaryAt(season.AsDictionary(), "data"), SeasonPasses::TOKEN).value_or(0));
        left.Set(SeasonPasses::PAID_AHEAD, ahead);
        left.Remove(quests);
        // All in one, since any change may be written at once.
        OtherDevice().LayOver(state, left, Dictionary());
        client.Wallet().Refresh();
        UserStateRecovered changed;
        changed.StateReplaced = true;
        Norvex::Services::Event()->Dispatch(changed);
        client.Update();
        const auto *inventory = Norvex::ServiceRef<User>()->GetComponent<Inventory>();
        for (const auto &[key, amount] : DictionaryAt(left, PaidOnce::WALLET))
            if (ICurrency *const currency = inventory->GetCurrency(key))
                currency->NotifyListeners();
    }
    if (Norvex::WritePlayerState())
        Drop();
}

}
