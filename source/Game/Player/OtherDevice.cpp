#include "Game/Player/OtherDevice.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/Records/SeasonPasses.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Engine/State/Versions.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/data/Lenient.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/QuestManager.h"
#include "GameServices/quest/QuestRuns.h"

#include <algorithm>
#include <map>
#include <set>

namespace Tarrowby {

using gs::data::DictionaryAt, gs::data::Lenient, gs::data::ValueAt;
using gs::quest::QuestConstants, gs::quest::QuestRuns, gs::quest::QuestState;
using Norvex::PaidOnce, Norvex::Versions, Norvex::WalletChange;

namespace {

// Here counts what both devices have added and taken.
constexpr std::string_view addedUp[] = {
    "wallet.*.hard",
    "wallet.*.soft",
    "wallet.*.legacy",
    "stats.board.*.*",
    "stats.purchaseStats.lifetimeDollarPurchases",
    "stats.purchaseStats.lifetimeDollarsSpent",
    "stats.purchaseStats.lifetimeCoinsSpent",
    "offerData.teamGifts.*",
    "seasonsPaidAhead.*",
    "leagues.*.w",
    "pvp.*.trophies",
    "pvp.*.score",
    "pvp.*.goldCrowns",
    "pvp.*.silverCrowns",
    "pvp.*.bronzeCrowns",
    "pvp.*.copperCrowns",
};

// Stays as it is there where the player has been taken back to an earlier level.
constexpr std::string_view played[] = {"unlockedLevel",        "levels", LevelStars::KEY, LevelStars::MEDALS_KEY,
                                       LevelStars::SCORES_KEY, "stats"};

Dictionary EmptyForNone(const Dictionary &found) { return found ? found : Dictionary(); }

struct States {
    Dictionary present, own, former;

    // Changes of what is missing are lost.
    States At(std::string_view key) const {
        return {EmptyForNone(DictionaryAt(present, key)), EmptyForNone(DictionaryAt(own, key)),
                EmptyForNone(DictionaryAt(former, key))};
    }
};

// --- What both were paid for ---

Dictionary PaidOnBoth(const States &paid) {
    const Dictionary both;
    for (const auto &[mark, entry] : paid.own)
        if (entry.IsDictionary() && paid.present.Has(mark) && !paid.former.Has(mark))
            both.Set(mark, entry);
    return both;
}

// When the amounts of both have been added up. He owes nothing for what he has spent twice: the goods of both are his.
void CountOnce(const Dictionary &paidOnBoth, const Dictionary &wallet) {
    const Dictionary change;
    for (const auto &[currency, record] : wallet)
        change.Set(currency, Dictionary());
    for (const auto &[mark, paid] : paidOnBoth) {
        const Dictionary brought = EmptyForNone(DictionaryAt(paid.AsDictionary(), PaidOnce::WALLET));
        for (const auto &[currency, sum] : change)
            for (const auto &[source, amount] : EmptyForNone(DictionaryAt(brought, currency)))
                sum.AsDictionary().Set(source, Lenient<int64_t>(sum.AsDictionary(), source).value_or(0) -
                                                   TryConvert<int64_t>(amount).value_or(0));
    }
    WalletChange::AddTo(wallet, change);
}

// He is told of it once, and never again if one of them has told him.
void TellOnce(const Dictionary &paidOnBoth, const States &states) {
    const auto take = [&paidOnBoth](const Dictionary &state, const std::set<std::string> &kept) {
        constexpr std::string_view unseen = "unseenRewards";
        std::set<std::string> taken;
        const List left;
        for (const Value &record : Lenient<List>(state, unseen).value_or(List())) {
            const Dictionary reward = record.IsDictionary() ? record.AsDictionary() : nullptr;
            const std::string mark = Lenient<std::string>(reward, PaidOnce::MARK).value_or("");
            if (paidOnBoth.Has(mark) && !kept.contains(mark))
                taken.insert(mark);
            else
                left.Add(record);
        }
        if (!taken.empty())
            state.Set(unseen, left);
        return taken;
    };
    take(states.present, take(states.own, {}));
}

// Of messages that have come to both devices: what was taken on one is not there any more.
void ForgetTakenPresents(const Dictionary &state, const Dictionary &other) {
    const Dictionary paid = EmptyForNone(DictionaryAt(other, PaidOnce::STATE_KEY));
    for (const std::string_view key : {"inbox", "inboxV3"}) {
        const Dictionary messages = EmptyForNone(DictionaryAt(state, key)), left;
        for (const auto &[id, message] : messages)
            if (!paid.Has(PaidOnce::MarkOf(PaidOnce::PRESENT, id)) || EmptyForNone(DictionaryAt(other, key)).Has(id))
                left.Set(id, message);
        if (left.Count() < messages.Count())
            state.Set(key, left);
    }
}

// Who has heard of no win has ended the race for himself alone.
void KeepWonRaces(const States &races) {
    const auto isWonIn = [](const Dictionary &race, const Dictionary &former) {
        return !Versions::AreSame(ValueAt(race, "trophies"), ValueAt(former, "trophies"));
    };
    for (const auto &[id, race] : races.own) {
        const auto [there, own, former] = races.At(id);
        if (isWonIn(there, former) != isWonIn(own, former))
            (isWonIn(own, former) ? there : own).Remove("isTerminated");
    }
}

// --- Timer boxes, two of which are known by their place in the list ---

Value BoxAt(const Dictionary &boxes, std::string_view index) {
    const List owned = Lenient<List>(boxes, "ownedBoxes").value_or(List());
    const auto place = Lenient<size_t>(boxes, index);
    return place && *place < owned.Count() ? owned[*place] : Value();
}

void FindBox(const Dictionary &boxes, std::string_view index, const Value &known) {
    const List owned = Lenient<List>(boxes, "ownedBoxes").value_or(List());
    const auto found = std::ranges::find_if(
        owned.Items(), [&](const Value &box) { return !known.IsNull() && Versions::AreSameThing(box, known); });
    if (boxes.Has(index))
        boxes.Set(index, found == owned.Items().end() ? -1 : int32_t(found - owned.Items().begin()));
}

// --- Levels ---

// There is one for each level.
void KeepHigherDigits(std::string_view key, const Dictionary &present, const Dictionary &own) {
    std::string digits = Lenient<std::string>(present, key).value_or("");
    const std::string mine = Lenient<std::string>(own, key).value_or("");
    digits.resize(std::max(digits.size(), mine.size()), '-');
    std::ranges::transform(mine, digits, digits.begin(), [](char a, char b) { return std::max(a, b); });
    if (!digits.empty())
        present.Set(key, digits);
}

// --- Quests ---

// The one that it is a step of, or itself.
std::string EventOf(std::string_view questId) {
    const auto client = Norvex::Services::Client();
    const std::string id(questId);
    return Lenient<std::string>(client ? client->QuestManager().GetQuestConfig(id) : nullptr, "mainQuest").value_or(id);
}

int32_t Compare(double a, double b) { return int32_t(a > b) - int32_t(a < b); }

// Which of two records has more of its numbers higher, whatever they count: above 0 the first. Times tell nothing.
int32_t CompareNumbers(const Value &a, const Value &b) {
    if (a.IsDictionary() || b.IsDictionary()) {
        const Dictionary first = EmptyForNone(a.IsDictionary() ? a.AsDictionary() : nullptr),
                         second = EmptyForNone(b.IsDictionary() ? b.AsDictionary() : nullptr);
        int32_t lead = 0;
        for (const auto &[key, value] : first)
            lead += CompareNumbers(value, ValueAt(second, key));
        for (const auto &[key, value] : second)
            lead += first.Has(key) ? 0 : CompareNumbers(nullptr, value);
        return lead;
    }
    const auto amountIn = [](const Value &value) {
        constexpr double firstTime = 1e9;
        const double amount = value.IsList()     ? double(value.AsList().Count())
                              : value.Is<bool>() ? double(value.Get<bool>())
                              : value.IsNumber() ? Convert<double>(value)
                                                 : 0;
        return amount < firstTime ? amount : 0;
    };
    return Compare(amountIn(a), amountIn(b));
}

// Which one has come further: by its runs, or else within the same run.
int32_t CompareQuests(const Dictionary &a, const Dictionary &b) {
    const auto run = [](const Dictionary &quest) { return Lenient<int32_t>(quest, QuestRuns::Run).value_or(0); };
    const auto step = [](const Dictionary &quest) {
        const auto state = Lenient<int32_t>(quest, QuestConstants::State).value_or(QuestState::Locked);
        return state == QuestState::Expired ? QuestState::Locked : state;
    };
    return run(a) != run(b)
               ? Compare(run(a), run(b))
               : Compare(CompareNumbers(ValueAt(a, "data"), ValueAt(b, "data")) + Compare(step(a), step(b)), 0);
}

int64_t RoundOf(const Dictionary &quest) {
    return Lenient<int64_t>(DictionaryAt(quest, QuestConstants::Vars), QuestRuns::StartTime).value_or(0);
}

// A newer round first, then where more of the event's quests have come further.
bool IsFurtherHere(const States &quests, const std::string &event, const std::set<std::string> &ids) {
    const States main = quests.At(event);
    if (RoundOf(main.own) != RoundOf(main.present))
        return RoundOf(main.own) > RoundOf(main.present);
    int32_t lead = 0;
    for (const std::string &id : ids)
        lead += CompareQuests(quests.At(id).own, quests.At(id).present);
    return (lead != 0 ? lead : CompareQuests(main.own, main.present)) > 0;
}

// Both were paid the same purchase that leaves nothing in the wallet.
bool HasPass(const Dictionary &paidOnBoth) {
    return std::any_of(paidOnBoth.begin(), paidOnBoth.end(), [](const Dictionary::Entry &paid) {
        return paid.key.starts_with(PaidOnce::PURCHASE) &&
               EmptyForNone(DictionaryAt(paid.value.AsDictionary(), PaidOnce::WALLET)).IsEmpty();
    });
}

// Those that were paid in a quest that gives way.
int32_t PassesLeft(const Dictionary &leaving, const Dictionary &staying, const Dictionary &former) {
    const auto passesIn = [&leaving](const Dictionary &quest) {
        const bool isSameSeason = RoundOf(quest) == RoundOf(leaving);
        return isSameSeason ? Lenient<int32_t>(DictionaryAt(quest, "data"), SeasonPasses::TOKEN).value_or(0) : 0;
    };
    return passesIn(leaving) - std::max(passesIn(former), passesIn(staying));
}

void MergeQuests(const States &quests, const Dictionary &paidAhead, bool isPassSame) {
    std::map<std::string, std::set<std::string>> events;
    for (const Dictionary &each : {quests.present, quests.own, quests.former})
        for (const auto &[id, quest] : each)
            events[EventOf(id)].emplace(id);
    for (const auto &[event, ids] : events) {
        const auto isChanged = [&](const Dictionary &state) {
            return std::ranges::any_of(ids, [&](const std::string &id) {
                return !Versions::AreSame(ValueAt(state, id), ValueAt(quests.former, id));
            });
        };
        if (!isChanged(quests.own))
            continue;
        const bool isOwn = !isChanged(quests.present) || IsFurtherHere(quests, event, ids);
        for (const std::string &id : ids) {
            const auto [there, mine, former] = quests.At(id);
            // They wait for the next season that they can open, which may be the present one.
            const Dictionary &leaving = isOwn ? there : mine, &staying = isOwn ? mine : there;
            if (const int32_t passes = PassesLeft(leaving, isPassSame ? staying : nullptr, former); passes > 0)
                paidAhead.Set(id, Lenient<int32_t>(paidAhead, id).value_or(0) + passes);
            const auto runsIn = [](const Dictionary &quest) {
                return Lenient<int32_t>(quest, QuestRuns::Runs).value_or(0);
            };
            const int32_t runs = std::max(runsIn(there), runsIn(mine));
            if (isOwn && quests.own.Has(id))
                quests.present.Set(id, mine);
            else if (isOwn)
                quests.present.Remove(id);
            if (quests.present.Has(id) && runs > 0)
                DictionaryAt(quests.present, id).Set(QuestRuns::Runs, runs);
        }
    }
}

Dictionary MakeAt(const Dictionary &state, std::string_view key) {
    if (!DictionaryAt(state, key))
        state.Set(key, Dictionary());
    return DictionaryAt(state, key);
}

}

void OtherDevice::LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const {
    const States states{present, own, former}, boxes = states.At("fomoBox");
    const Dictionary paidOnBoth = PaidOnBoth(states.At(PaidOnce::STATE_KEY));
    TellOnce(paidOnBoth, states);
    ForgetTakenPresents(present, own);
    ForgetTakenPresents(own, present);
    KeepWonRaces(states.At("pvp"));

    const auto levelIn = [](const Dictionary &state) { return Lenient<int32_t>(state, "unlockedLevel").value_or(0); };
    const bool isTakenBack = levelIn(present) < levelIn(former);
    const auto copyOf = [&](const Dictionary &state) {
        const Dictionary copy;
        for (const auto &[key, value] : state)
            if (key != QuestConstants::Quests && !(isTakenBack && std::ranges::count(played, key) > 0))
                copy.Set(key, value);
        return copy;
    };
    const auto heartsIn = [](const Dictionary &wallet) {
        return Lenient<int32_t>(DictionaryAt(wallet, Store::Currencies::HEARTS), "soft").value_or(0);
    };
    const States wallets = states.At(PaidOnce::WALLET);
    const int32_t mostHearts = std::max(heartsIn(wallets.present), heartsIn(wallets.own));
    const Value running = BoxAt(boxes.present, "currentBoxIndex"), guided = BoxAt(boxes.present, "ftueBoxIndex");
    // Until what both were paid counts once.
    Versions(addedUp, Versions::Debts::Kept).Merge(present, copyOf(own), copyOf(former));
    CountOnce(paidOnBoth, MakeAt(present, PaidOnce::WALLET));
    // They also come back by themselves, on each device.
    if (const Dictionary wallet = DictionaryAt(present, PaidOnce::WALLET); heartsIn(wallet) > mostHearts)
        DictionaryAt(wallet, Store::Currencies::HEARTS).Set("soft", mostHearts);
    PaidOnce::DropOldest(MakeAt(present, PaidOnce::STATE_KEY));
    if (const Dictionary merged = DictionaryAt(present, "fomoBox")) {
        FindBox(merged, "currentBoxIndex", running.IsNull() ? BoxAt(boxes.own, "currentBoxIndex") : running);
        FindBox(merged, "ftueBoxIndex", guided);
    }
    if (isTakenBack)
        return;
    KeepHigherDigits(LevelStars::KEY, present, own);
    KeepHigherDigits(LevelStars::MEDALS_KEY, present, own);
    MakeAt(present, QuestConstants::Quests);
    MergeQuests(states.At(QuestConstants::Quests), MakeAt(present, SeasonPasses::PAID_AHEAD), HasPass(paidOnBoth));
}

void OtherDevice::Describe(TypeDescription<OtherDevice> type) { type.Interface<StateMerger>().Constructor<>(); }
DESCRIBED_TYPE(OtherDevice, "Tarrowby.OtherDevice")

}
