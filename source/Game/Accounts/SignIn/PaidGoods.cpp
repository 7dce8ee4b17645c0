/*
 * Carries bought goods from one saved game to another through a JSON record in the machine's
 * preferences, with the guest who had them, the player they are meant for and up to two sets of
 * goods. Keep writes the record, KeepAnew brings it up to date before the switch, and HandOver
 * adds the goods to the new state and drops the record once that state is written.
 */
#include "Game/Accounts/SignIn/PaidGoods.h"

#include "Game/Events/PlayerEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LeftPurchases.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/currency/Wallet.h"

namespace Tarrowby {

namespace {

constexpr std::string_view preference = "PaidGoods", guest = "guest", owner = "player", goods = "goods",
                           goodsOfLost = "goodsOfLost";

void KeepText(std::string_view text) {
    Preferences &machine = Preferences::Current();
    if (text.empty())
        machine.Delete(preference);
    else
        machine.SetText(preference, text);
    // Flushes at once, since the record has to outlast a sudden end of the program. A failed write
    // is logged and the caller goes on.
    try {
        machine.Flush();
    } catch (const FileError &) {
        Norvex::CaughtExceptionLogger::Warning<User>();
    }
}

// Returns the record; null if there is none, or if it is damaged, which must not keep anybody from signing in.
Dictionary Kept() {
    const std::string text = Preferences::Current().GetText(preference);
    try {
        return text.empty() ? nullptr : Json::Parse(text).AsDictionary();
    } catch (const Error &) {
        Norvex::CaughtExceptionLogger::Warning<User>();
        return nullptr;
    }
}

}

void PaidGoods::Keep(std::string_view guestId, std::string_view playerId, const Dictionary &state,
                     const Dictionary &lost) {
    const Dictionary kept{{guest, guestId}, {owner, playerId}, {goods, LeftPurchases::PartsOf(state)}};
    if (lost)
        kept.Set(goodsOfLost, LeftPurchases::PartsOf(lost));
    KeepText(Json::Stringify(kept));
}

void PaidGoods::KeepAnew(std::string_view guestId, std::string_view playerId, const Dictionary &state) {
    const Dictionary kept = Kept();
    // Only this guest's own record is renewed. An open one becomes bound: with an empty owner, a
    // switch to "p7" leaves "p7" as owner. The goods of the lost game are copied over, because
    // Keep writes the whole record anew.
    if (Lenient<std::string>(kept, guest) == guestId && AreKeptFor(playerId))
        Keep(guestId, playerId, state, DictionaryAt(kept, goodsOfLost));
}

void PaidGoods::Drop() {
    if (Preferences::Current().Has(preference))
        KeepText("");
}

void PaidGoods::DropThoseOf(std::string_view guestId) {
    if (!guestId.empty() && Lenient<std::string>(Kept(), guest) == guestId)
        Drop();
}

bool PaidGoods::AreKeptFor(std::string_view playerId) {
    const auto player = Lenient<std::string>(Kept(), owner);
    // An empty owner fits any player with an id; owner "p7" fits "p7" alone.
    return !playerId.empty() && player && (player->empty() || player == playerId);
}

void PaidGoods::HandOver(gs::Client &client) {
    const Dictionary kept = Kept(), state = client.State();
    // Adds the goods of both saved games before the change is announced, since the state may be saved at any
    // announcement.
    bool isChanged = false;
    // The |= calls HandOver for both sets even if the first has changed the state, which || would
    // not.
    for (const std::string_view game : {goods, goodsOfLost})
        isChanged |= LeftPurchases::HandOver(DictionaryAt(kept, game), state);
    if (isChanged) {
        client.Wallet().Refresh();
        UserStateRecovered changed;
        changed.StateReplaced = true;
        Norvex::Services::Event()->Dispatch(changed);
        client.Update();
        const auto *inventory = Norvex::ServiceRef<User>()->GetComponent<Inventory>();
        for (const auto &[key, amount] : DictionaryAt(state, Norvex::PaidOnce::WALLET))
            if (ICurrency *const currency = inventory->GetCurrency(key))
                currency->NotifyListeners();
    }
    // Also reached when nothing was added, so a record without goods goes too. If writing fails,
    // it stays for a later call.
    if (Norvex::WritePlayerState())
        Drop();
}

}
