#include "Game/Accounts/SignIn/PaidGoods.h"

#include "Game/Events/PlayerEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/OtherDevice.h"
#include "Game/Player/Records/SeasonPasses.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/data/Lenient.h"

#include <algorithm>

namespace Tarrowby {

using gs::data::DictionaryAt, gs::data::Lenient;
using Norvex::PaidOnce, Norvex::WalletChange;

namespace {

constexpr std::string_view preference = "PaidGoods", owner = "player", goods = "goods", currencies = "currencies";

// What no purchase tells the amount of.
constexpr std::string_view wholeBranches[] = {"pets", "grantedPurchases", SeasonPasses::PAID_AHEAD};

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

int64_t SumOf(const Dictionary &amounts) {
    int64_t sum = 0;
    for (const auto &[source, amount] : amounts ? amounts : Dictionary())
        sum += Lenient<int64_t>(amounts, source).value_or(0);
    return sum;
}

// By its purchases that the other one doesn't have.
Dictionary PurchasesOf(const Dictionary &state, const Dictionary &other) {
    const Dictionary all = DictionaryAt(state, PaidOnce::STATE_KEY), known = DictionaryAt(other, PaidOnce::STATE_KEY);
    const Dictionary purchases;
    for (const auto &[mark, paid] : all ? all : Dictionary())
        if (mark.starts_with(PaidOnce::PURCHASE) && paid.IsDictionary() && !(known && known.Has(mark)))
            purchases.Set(mark, paid);
    return purchases;
}

// Passes of seasons that he has opened.
Dictionary OpenedSeasons(const Dictionary &state) {
    const Dictionary quests = DictionaryAt(state, "quests"), seasons;
    for (const auto &[id, value] : quests ? quests : Dictionary())
        if (const auto tokens =
                Lenient<int32_t>(DictionaryAt(DictionaryAt(quests, id), "data"), SeasonPasses::TOKEN).value_or(0);
            tokens > 0)
            seasons.Set(id, Dictionary{{"vars", DictionaryAt(DictionaryAt(quests, id), "vars")},
                                       {"data", Dictionary{{SeasonPasses::TOKEN, tokens}}}});
    return seasons;
}

}

void PaidGoods::Keep(std::string_view playerId, const Dictionary &state, const Dictionary &other) {
    const Dictionary purchases = PurchasesOf(state, other), brought, left;
    if (purchases.IsEmpty())
        return Drop();
    for (const auto &[mark, paid] : purchases)
        WalletChange::AddTo(brought, DictionaryAt(paid.AsDictionary(), PaidOnce::WALLET));
    for (const auto &[currency, amounts] : brought)
        left.Set(currency, std::min(SumOf(amounts.AsDictionary()),
                                    SumOf(DictionaryAt(DictionaryAt(state, PaidOnce::WALLET), currency))));
    const Dictionary branches{{PaidOnce::STATE_KEY, purchases}, {"quests", OpenedSeasons(state)}};
    for (const std::string_view key : wholeBranches)
        if (state.Has(key))
            branches.Set(key, state[key]);
    KeepText(Json::Stringify(Dictionary{{owner, playerId}, {currencies, left}, {goods, branches}}));
}

void PaidGoods::Drop() {
    if (Preferences::Current().Has(preference))
        KeepText("");
}

bool PaidGoods::AreKeptFor(std::string_view playerId) { return Lenient<std::string>(Kept(), owner) == playerId; }

void PaidGoods::HandOver(gs::Client &client) {
    const Dictionary kept = Kept(), branches = kept[goods].AsDictionary(), state = client.State();
    const Dictionary purchases = DictionaryAt(branches, PaidOnce::STATE_KEY),
                     known = DictionaryAt(state, PaidOnce::STATE_KEY);
    const bool isDone =
        known && std::ranges::any_of(purchases, [&](const auto &purchase) { return known.Has(purchase.key); });
    if (!isDone) {
        OtherDevice().LayOver(state, branches, Dictionary());
        UserStateRecovered changed;
        changed.StateReplaced = true;
        Norvex::Services::Event()->Dispatch(changed);
        const Norvex::ServiceRef<User> user;
        for (const auto &[key, amount] : kept[currencies].AsDictionary())
            if (ICurrency *const currency = user->GetComponent<Inventory>()->GetCurrency(key))
                currency->Add(Convert<int32_t>(amount));
        user->ApplyChanges();
    }
    if (Norvex::WritePlayerState())
        Drop();
}

}
