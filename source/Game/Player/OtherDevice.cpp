#include "Game/Player/OtherDevice.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/LeftPurchases.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/Levels.h"
#include "Game/Player/QuestsOfBoth.h"
#include "Game/Player/Records/InboxV3Data.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Wallet/Hearts.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Device/AppVersion.h"

#include <algorithm>
#include <set>

namespace Tarrowby {

using Norvex::DateTimeUtil, Norvex::PaidOnce, Norvex::Versions, Norvex::WalletChange;
using StateTree::MakeAt, StateTree::NumberIn, StateTree::PartOf;

namespace {

// The paths of numbers to which the changes of both devices are added.
constexpr std::string_view addedUp[] = {
    "wallet.*.hard",
    "wallet.*.soft",
    "wallet.*.legacy",
    "stats.board.*.*",
    "stats.purchaseStats.lifetimeDollarPurchases",
    "stats.purchaseStats.lifetimeDollarsSpent",
    "stats.purchaseStats.lifetimeCoinsSpent",
    "sessions.sessionCount",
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

// Records that start again now and then, besides quests. Two records aren't mixed: the one with the higher "start"
// stays, or if these are equal, the one with the higher "progress". Only high scores are kept from the other.
struct Recurring {
    std::string_view path, start, progress;
    // True if "progress" counts what is left to use up, so that the lower number is further.
    bool isUsedUp = false;
};
constexpr Recurring recurring[] = {
    {"achievements.jars", "joinedRun", "jarsCompleted"},
    {"achievements.rainbowRun", "currentWeekStartTime", "currentScore"},
    {"achievements.returningPlayer", "startTimestampSeconds", "numRewardsEarned"},
    {"achievements.lapsedUser", "startTimestampSeconds", "numRewardsEarned"},
    {"achievements.invites", "currentTier", "fulfilledInvites", true},
    {"achievements.freeMoves", "ftueRewardedCount", "cooldownStartTimestamp"},
    {"boostARewardData", "lastKnownStateEndTimestamp", "wonLevels"},
    {"winsPerDay", "todayTS", "dayIndex"},
};

// The parts of the state that aren't merged if the other device has taken the player back to an earlier level. Then
// those of that device count.
constexpr std::string_view played[] = {
    "unlockedLevel",       "levels", "stats", "quests", "rewardTracksData", LevelStars::KEY, LevelStars::MEDALS_KEY,
    LevelStars::SCORES_KEY};

// --- Rewards that were paid on both devices ---

// Whether the payment is empty, as when an event has closed without a prize on one device.
bool HasBroughtNothing(const Dictionary &payment) {
    return PartOf(payment, PaidOnce::WALLET).IsEmpty() && PartOf(payment, PaidOnce::TIMES).IsEmpty();
}

// Whether `payment` brought more of some currency or timed reward than `other` did.
bool HasBroughtMore(const Dictionary &payment, const Dictionary &other) {
    const Dictionary times = PartOf(payment, PaidOnce::TIMES), otherTimes = PartOf(other, PaidOnce::TIMES);
    for (const auto &[id, seconds] : times)
        if (NumberIn(times, id) > NumberIn(otherTimes, id))
            return true;
    for (const auto &[currency, change] :
         WalletChange::Between(PartOf(other, PaidOnce::WALLET), PartOf(payment, PaidOnce::WALLET)))
        for (const auto &[source, amount] : change.AsDictionary())
            if (Convert<int64_t>(amount) > 0)
                return true;
    return false;
}

// For each reward that both devices have paid, returns the payment that doesn't count. The other device's payment
// counts if it has brought more of anything; otherwise this device's does.
Dictionary PaidOnBoth(const BothStates &paid) {
    const Dictionary both;
    for (const auto &[mark, entry] : paid.own) {
        if (!entry.IsDictionary() || !paid.present.Has(mark) || paid.former.Has(mark))
            continue;
        const Dictionary own = entry.AsDictionary(), there = PartOf(paid.present, mark);
        if (HasBroughtNothing(own) == HasBroughtNothing(there))
            both.Set(mark, Value(HasBroughtMore(there, own) ? own : there).Clone());
    }
    return both;
}

// Subtracts the payments from the merged wallet of both devices. No amount stays below 0: if the player has spent the
// money on both devices, he keeps all that he bought.
void TakeBack(const Dictionary &payments, const Dictionary &wallet) {
    const Dictionary change;
    for (const auto &[currency, record] : wallet)
        change.Set(currency, Dictionary());
    for (const auto &[mark, paid] : payments) {
        const Dictionary brought = PartOf(paid.AsDictionary(), PaidOnce::WALLET);
        for (const auto &[currency, sum] : change)
            for (const auto &[source, amount] : PartOf(brought, currency))
                sum.AsDictionary().Set(source,
                                       NumberIn(sum.AsDictionary(), source) - TryConvert<int64_t>(amount).value_or(0));
    }
    WalletChange::AddTo(wallet, change);
}

// Adds up what is left of the times of unlimited use from both devices. A reward that both have paid counts only once.
void AddUpTimes(const BothStates &states) {
    constexpr std::string_view end = "endTime";
    const BothStates timeboxes = states.At("timebox"), paid = states.At(PaidOnce::STATE_KEY);
    for (const auto &[id, timebox] : timeboxes.own) {
        const BothStates both = timeboxes.At(id);
        const int64_t own = NumberIn(both.own, end), there = NumberIn(both.present, end);
        const bool isOwnSooner = own < there;
        const Dictionary sooner = isOwnSooner ? paid.own : paid.present, later = isOwnSooner ? paid.present : paid.own;
        int64_t brought = 0;
        for (const auto &[mark, entry] : sooner)
            if (HasBroughtNothing(PartOf(later, mark)) && !paid.former.Has(mark))
                brought += NumberIn(PartOf(PartOf(sooner, mark), PaidOnce::TIMES), id);
        const int64_t left = std::min(own, there) - std::max(NumberIn(both.former, end), DateTimeUtil::GetUnixTime());
        if (const int64_t added = std::min(brought, left); added > 0)
            (isOwnSooner ? both.present : both.own).Set(end, std::max(own, there) + added);
    }
}

// Lets the player see a reward only once if both devices have paid it, and not again if one device has shown it.
void TellOnce(const Dictionary &paidOnBoth, const BothStates &states) {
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

// Removes messages whose gift was taken on the other device.
void ForgetTakenPresents(const Dictionary &state, const Dictionary &other) {
    const Dictionary paid = PartOf(other, PaidOnce::STATE_KEY);
    for (const std::string_view key : {"inbox", "inboxV3"}) {
        const Dictionary messages = PartOf(state, key), left;
        for (const auto &[id, message] : messages) {
            const Dictionary record = PartOf(messages, id);
            const std::string present = InboxV3Message::PresentId(
                id, Lenient<std::string>(record, "Sender").value_or(""), DictionaryAt(record, "Data"));
            if (!paid.Has(PaidOnce::MarkOf(PaidOnce::PRESENT, present)) || PartOf(other, key).Has(id))
                left.Set(id, message);
        }
        if (left.Count() < messages.Count())
            state.Set(key, left);
    }
}

// Whether the player's last round was in an old version of the game, and is newer than the state `former`. Old versions
// raise ROUNDS, but not ROUNDS_WITH_RUNS.
bool FindOlderRounds(const Dictionary &state, const Dictionary &former) {
    const auto olderIn = [](const Dictionary &stats) {
        return NumberIn(stats, OtherDevice::ROUNDS) - NumberIn(stats, OtherDevice::ROUNDS_WITH_RUNS);
    };
    const Dictionary stats = PartOf(state, "stats");
    if (olderIn(stats) <= olderIn(PartOf(former, "stats")))
        return false;
    // Makes both counts equal: a difference would tell other devices once more that an older game version has played.
    stats.Set(OtherDevice::ROUNDS_WITH_RUNS, NumberIn(stats, OtherDevice::ROUNDS));
    return true;
}

// Forgets which quests were paid if an older version of the game has played, and returns whether it has. That version
// doesn't count a quest's runs, so the prize of a new run could seem already paid. It is better to pay twice than
// never.
bool ForgetOlderPrizes(const BothStates &states) {
    constexpr std::string_view firstWithRuns = "1.1";
    const auto version = Lenient<std::string>(DictionaryAt(states.present, "sessions"), "lastAppVersion");
    const bool isOlderHere = FindOlderRounds(states.own, states.former),
               isOlderThere = FindOlderRounds(states.present, states.former) ||
                              (version && AppVersion::IsOlder(*version, firstWithRuns));
    if (!isOlderHere && !isOlderThere)
        return false;
    for (const Dictionary &state : {states.present, states.own}) {
        const Dictionary left;
        for (const auto &[mark, paid] : PartOf(state, PaidOnce::STATE_KEY))
            if (!mark.starts_with(PaidOnce::QUEST))
                left.Set(mark, paid);
        state.Set(PaidOnce::STATE_KEY, left);
    }
    return true;
}

// --- Hearts: they also come back by themselves, on each device ---

// Adds to every state the hearts that came back by themselves, so that the merge doesn't count them once for each
// device.
void CatchUpOnHearts(const BothStates &states) {
    constexpr std::string_view key = Store::Currencies::HEARTS;
    const BothStates hearts = states.At(PaidOnce::WALLET).At(key);
    // A record without "soft" hearts, the ones that come back by themselves, has nothing to catch up on. LeftPurchases
    // hands over such records, with bought hearts only.
    if (!hearts.present.Has("soft") || !hearts.own.Has("soft"))
        return;
    const int64_t last = std::min(DateTimeUtil::GetUnixTime(),
                                  std::max(Hearts::LastAwardIn(hearts.present), Hearts::LastAwardIn(hearts.own)));
    // For a new player, `former` has no hearts yet. CatchUp puts his first ones there, too: otherwise the merge would
    // count them twice, once for each device.
    const Dictionary former = MakeAt(MakeAt(states.former, PaidOnce::WALLET), key);
    for (const Dictionary &record : {former, hearts.present, hearts.own})
        Hearts::CatchUp(record, last);
    // Each device may have put off the next heart. These delays are added up, like the changes to the number of hearts.
    const int64_t since = std::min(last, Hearts::LastAwardIn(hearts.present) + Hearts::LastAwardIn(hearts.own) -
                                             Hearts::LastAwardIn(former));
    for (const Dictionary &record : {hearts.present, hearts.own})
        Hearts::SetLastAwardIn(record, since);
}

// --- Races ---

// Keeps a race going that was ended on one device, if trophies or points were won only on the other.
void KeepWonRaces(const BothStates &races) {
    for (const auto &[id, race] : races.own) {
        const BothStates states = races.At(id);
        const auto isWonIn = [&states](const Dictionary &state) {
            return states.IsChanged(state, "trophies") || states.IsChanged(state, "score");
        };
        if (isWonIn(states.present) != isWonIn(states.own))
            (isWonIn(states.own) ? states.present : states.own).Remove("isTerminated");
    }
}

// --- Leagues ---

// Adds the points that were won on this device to the other device's score. The rest of this device's score came from
// the leagues' service, which tells the other device as well.
void AddLeaguePoints(const BothStates &leagues) {
    constexpr std::string_view score = "s", won = "w";
    for (const auto &[id, record] : leagues.own) {
        const BothStates season = leagues.At(id);
        const int64_t total =
            NumberIn(season.present, score) + NumberIn(season.own, won) - NumberIn(season.former, won);
        if (total > NumberIn(season.own, score))
            season.own.Set(score, total);
    }
}

// --- Timer boxes, two of which are known by their index in the list ---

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

// The text under the key has one digit for each level. Keeps the higher digit of the two states.
void KeepHigherDigits(std::string_view key, const Dictionary &present, const Dictionary &own) {
    std::string digits = Lenient<std::string>(present, key).value_or("");
    const std::string mine = Lenient<std::string>(own, key).value_or("");
    digits.resize(std::max(digits.size(), mine.size()), '-');
    std::ranges::transform(mine, digits, digits.begin(), [](char a, char b) { return std::max(a, b); });
    if (!digits.empty())
        present.Set(key, digits);
}

bool HasMedal(const Dictionary &state, int32_t level) {
    constexpr auto earned = int32_t(GoldMedalStateEnum::Success);
    const std::string kept = Lenient<std::string>(state, LevelStars::MEDALS_KEY).value_or("");
    return NumberIn(PartOf(PartOf(state, "levels"), ToText(level)), LevelData::GOLD_MEDAL_STATE) == earned ||
           (level >= 1 && size_t(level) <= kept.size() && kept[size_t(level) - 1] == '0' + earned);
}

// Adds up the stars and medals, because each device may have won some on other levels.
void AddUpStars(const Dictionary &present, const Dictionary &own) {
    constexpr std::string_view count = "goldMedalCount", world = "0";
    std::set<int32_t> levels;
    for (size_t i = 0; i < Lenient<std::string>(own, LevelStars::KEY).value_or("").size(); ++i)
        levels.insert(int32_t(i) + 1);
    for (const auto &[level, record] : PartOf(own, "levels"))
        levels.insert(TryParse<int32_t>(level).value_or(0));
    const Dictionary there = PartOf(present, "stats"), stats = PartOf(own, "stats");
    int64_t stars = NumberIn(there, "stars"), medals = NumberIn(PartOf(there, count), world);
    for (const int32_t level : levels) {
        stars += std::max(0, LevelStars(own).Of(level).value_or(0) - LevelStars(present).Of(level).value_or(0));
        medals += HasMedal(own, level) && !HasMedal(present, level);
    }
    if (stars > NumberIn(stats, "stars"))
        stats.Set("stars", stars);
    if (medals > NumberIn(PartOf(stats, count), world))
        MakeAt(stats, count).Set(world, medals);
}

// --- Records that start again ---

void KeepWhole(const BothStates &states, const Recurring &each) {
    const size_t dot = each.path.find('.');
    const std::string_view key = each.path.substr(dot + 1);
    const BothStates parent = dot == each.path.npos ? states : states.At(each.path.substr(0, dot));
    if (!parent.IsChanged(parent.own, key) || !parent.IsChanged(parent.present, key))
        return;
    const BothStates record = parent.At(key);
    const auto placeOf = [&each](const Dictionary &state) {
        const int64_t progress = NumberIn(state, each.progress);
        return std::pair(NumberIn(state, each.start), each.isUsedUp ? -progress : progress);
    };
    if (placeOf(record.own) == placeOf(record.present))
        return;
    const bool isOwn = placeOf(record.own) > placeOf(record.present);
    const Dictionary &leaving = isOwn ? parent.present : parent.own;
    parent.GiveWay(leaving, key);
    for (const auto &[name, value] : isOwn ? record.present : record.own)
        if (Contains(name, "HighScore"))
            MakeAt(leaving, key).Set(name, value);
}

// --- Invitations ---

// Adds the friends who were invited on one device to the record of the other, so that all of them count, whichever
// record stays.
void CountFriendsOfBoth(const BothStates &invites) {
    static constexpr std::string_view ids = "invitedPlayerIds", count = "fulfilledInvites";
    const auto friendsIn = [](const Dictionary &record) {
        return Value(Lenient<List>(record, ids).value_or(List())).Clone().AsList();
    };
    const List there = friendsIn(invites.present), own = friendsIn(invites.own);
    const auto add = [&](const Dictionary &record, const List &others) {
        const List all = friendsIn(record);
        const size_t before = all.Count();
        for (const Value &id : others)
            if (std::ranges::none_of(all, [&](const Value &known) { return Versions::AreSame(known, id); }))
                all.Add(id);
        if (all.Count() == before)
            return;
        record.Set(ids, all);
        record.Set(count, NumberIn(record, count) + int64_t(all.Count() - before));
    };
    add(invites.present, own);
    add(invites.own, there);
}

// --- Sessions ---

// Makes the start of the earlier session the player's last visit. If the two sessions began on different days, the
// daily counts of the earlier one are dropped.
void KeepLastVisit(const BothStates &sessions) {
    constexpr std::string_view last = "lastStartAt", start = "currentStartAt";
    const int64_t there = NumberIn(sessions.present, start), own = NumberIn(sessions.own, start),
                  earlier = std::min(there, own);
    if (earlier > NumberIn(sessions.own, last))
        sessions.own.Set(last, earlier);
    if (!Sessions::AreTimestampsInSameDay(there, own))
        for (const std::string_view count : {"sessionsPerDay", "roundsToday"})
            sessions.GiveWay(there < own ? sessions.present : sessions.own, count);
}

}

void OtherDevice::LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const {
    if (!former) {
        LeftPurchases::HandOverOwn(own, present);
        return;
    }
    const BothStates states{present, own, former}, boxes = states.At("fomoBox");
    const bool countsRuns = !ForgetOlderPrizes(states);
    const Dictionary paidOnBoth = PaidOnBoth(states.At(PaidOnce::STATE_KEY));
    AddUpTimes(states);
    TellOnce(paidOnBoth, states);
    ForgetTakenPresents(present, own);
    ForgetTakenPresents(own, present);
    KeepWonRaces(states.At("pvp"));
    AddLeaguePoints(states.At("leagues"));
    KeepLastVisit(states.At("sessions"));
    CountFriendsOfBoth(states.At("achievements").At("invites"));
    for (const Recurring &each : recurring)
        KeepWhole(states, each);
    const bool isTakenBack = NumberIn(present, "unlockedLevel") < NumberIn(former, "unlockedLevel");
    Dictionary prices;
    if (!isTakenBack) {
        AddUpStars(present, own);
        prices = MergeQuests(states, paidOnBoth, countsRuns);
    }

    const Value runningThere = BoxAt(boxes.present, "currentBoxIndex"),
                running = runningThere.IsNull() ? BoxAt(boxes.own, "currentBoxIndex") : runningThere,
                guided = BoxAt(boxes.present, "ftueBoxIndex");
    for (const std::string_view key : {"currentBoxStartedAt", "currentBoxEndTracked"})
        boxes.GiveWay(runningThere.IsNull() ? boxes.present : boxes.own, key);
    const auto copyOf = [isTakenBack](const Dictionary &state) {
        const Dictionary copy;
        for (const auto &[key, value] : state)
            if (!isTakenBack || std::ranges::count(played, key) == 0)
                copy.Set(key, key == PaidOnce::WALLET ? value.Clone() : value);
        return copy;
    };
    const Dictionary mine = copyOf(own), before = copyOf(former);
    CatchUpOnHearts({present, mine, before});
    // Leaves negative amounts in the wallet for now: prices that were paid twice are refunded only afterwards.
    Versions(addedUp, Versions::Debts::Kept).Merge(present, mine, before);
    const Dictionary wallet = MakeAt(present, PaidOnce::WALLET);
    // Refunds `prices` in the same call of TakeBack as everything else. A second call would refund too much, since the
    // first one has already raised negative amounts to 0.
    for (const auto &[mark, price] : prices)
        paidOnBoth.Set(mark, price);
    TakeBack(paidOnBoth, wallet);
    PaidOnce::DropOldest(MakeAt(present, PaidOnce::STATE_KEY));
    if (const Dictionary merged = DictionaryAt(present, "fomoBox")) {
        FindBox(merged, "currentBoxIndex", running);
        FindBox(merged, "ftueBoxIndex", guided);
    }
    if (!isTakenBack) {
        KeepHigherDigits(LevelStars::KEY, present, own);
        KeepHigherDigits(LevelStars::MEDALS_KEY, present, own);
    }
}

void OtherDevice::Describe(TypeDescription<OtherDevice> type) { type.Interface<StateMerger>().Constructor<>(); }
DESCRIBED_TYPE(OtherDevice, "Tarrowby.OtherDevice")

}
