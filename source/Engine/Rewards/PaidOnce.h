#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string_view>

namespace Norvex {

// What exists once, and is paid by whichever of the player's devices comes to it: a purchase, an event's prize, a
// present, a day's treat. Two of them may pay it before they hear of each other, so the player's state keeps what each
// has brought, and what both were paid for counts once when their states come together.
//
//     {"purchase/1f0c…": {"at": 1767052800, "wallet": {"Coins": {"hard": 550}}}}
//
// That is no mark by which anything would not be paid again: those have their own, in their own form.
struct PaidOnce {
    static constexpr std::string_view STATE_KEY = "paidOnce";
    // Of purchases, which tell what a player has paid for, and of all else together. The oldest go first.
    static constexpr size_t LIMIT = 200;
    // In an entry: when, in Unix seconds, and what it has brought.
    static constexpr std::string_view AT = "at", WALLET = "wallet";
    // In an entry: how many seconds of what is unlimited for a time, by the ids of the timeboxes.
    static constexpr std::string_view TIMES = "times";
    // In the entry of a TRADE: the event that has what was bought.
    static constexpr std::string_view EVENT = "event";
    // In whatever else notes a part of what it has brought: its key here.
    static constexpr std::string_view MARK = "mark";

    // A QUEST's prizes may be noted in a record that gives way to another device's. So they ask HasPaid first.
    static constexpr std::string_view PURCHASE = "purchase", PRIZE = "prize", RACE = "race", QUEST = "quest",
                                      PRESENT = "present", TREAT = "treat", TRADE = "trade";

    // The id tells it from all others of its kind, and is the same on each device. It need not be readable: only its
    // digest is stored.
    static void Pay(std::string_view kind, std::string_view id, const Action &pay);
    // A part of the present run of a quest; without a name the whole.
    static void PayQuest(std::string_view questId, std::string_view part, const Action &pay);
    // Buys something in an event. If that is in the quest's record alone, and gives way to another device's, the price
    // comes back.
    static void Trade(std::string_view questId, const Action &trade);
    // Also by another device, once this one has heard of it. Old ones are forgotten.
    static bool HasPaid(std::string_view kind, std::string_view id);
    static std::string MarkOf(std::string_view kind, std::string_view id);
    // Of what is being paid now; empty otherwise.
    static const std::string &PresentMark();
    static void DropOldest(const Dictionary &all);
};

// What has come and gone in a wallet, for each currency and each of its sources: {"Coins": {"hard": 550, "soft": -20}}.
struct WalletChange {
    static Dictionary Between(const Dictionary &before, const Dictionary &after);
    // What one source lacks the others give; nothing falls below 0.
    static void AddTo(const Dictionary &wallet, const Dictionary &change);
};

}
