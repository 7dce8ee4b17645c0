#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string_view>

namespace Norvex {

// Makes payments, such as purchases, prizes, presents and daily treats, and records in the player's state what each has
// brought. Two devices may make the same payment before they hear of each other. When their states are merged, it
// counts only once.
//
//     {"purchase/1f0c…": {"at": 1767052800, "wallet": {"Coins": {"hard": 550}}}}
//
// Pay doesn't ask whether a payment was made before: most callers have marks of their own for that.
struct PaidOnce {
    static constexpr std::string_view STATE_KEY = "paidOnce";
    // This many purchases are kept, and this many other entries; the oldest are dropped. Purchases are counted apart,
    // since they show what the player has paid for.
    static constexpr size_t LIMIT = 200;
    // Keys of an entry: the time in Unix seconds, and the change of the wallet.
    static constexpr std::string_view AT = "at", WALLET = "wallet";
    // Key of an entry: the seconds of unlimited use that were added to each timebox, by its id.
    static constexpr std::string_view TIMES = "times";
    // Key for the id of the event in which a TRADE payment was made.
    static constexpr std::string_view EVENT = "event";
    // Key in the record of an unseen reward. Its value is what MarkOf returns for the payment that brought the reward.
    static constexpr std::string_view MARK = "mark";

    // The kinds of payments. A quest's record of what it has paid may be replaced by another device's. So PayQuest asks
    // HasPaid before each QUEST payment.
    static constexpr std::string_view PURCHASE = "purchase", PRIZE = "prize", RACE = "race", QUEST = "quest",
                                      PRESENT = "present", TREAT = "treat", TRADE = "trade";

    // The id identifies the payment among those of its kind, and is the same on each device. It need not be readable,
    // since only its digest is stored.
    static void Pay(std::string_view kind, std::string_view id, const Action &pay);
    // Makes one of the payments of the quest's current run, unless it was made already. `part` names the payment; it is
    // empty for the prize of the whole quest.
    static void PayQuest(std::string_view questId, std::string_view part, const Action &pay);
    // Buys something in an event. If the purchase is lost because another device's record of the event replaces this
    // device's, the player gets the price back.
    static void Trade(std::string_view questId, const Action &trade);
    // Whether this device, or another one whose state has arrived, has made this payment. Old payments are forgotten.
    static bool HasPaid(std::string_view kind, std::string_view id);
    static std::string MarkOf(std::string_view kind, std::string_view id);
    // The mark of the payment that is being made now; empty if there is none.
    static const std::string &PresentMark();
    static void DropOldest(const Dictionary &all);
};

// The difference between two states of a wallet, for each currency and each of its sources: {"Coins": {"hard": 550,
// "soft": -20}}.
struct WalletChange {
    static Dictionary Between(const Dictionary &before, const Dictionary &after);
    // If one source of a currency would fall below 0, the others make up for it.
    static void AddTo(const Dictionary &wallet, const Dictionary &change);
};

}
