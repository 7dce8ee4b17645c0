#include "Game/Player/OtherDevice.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Records/SeasonPasses.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/data/Data.h"
#include "GameServices/data/Lenient.h"

#include <algorithm>
#include <set>

namespace Tarrowby {

using gs::data::Data, gs::data::DictionaryAt, gs::data::Lenient, gs::data::ValueAt;
using Norvex::PaidOnce, Norvex::WalletChange;

namespace TwoStates {

namespace {

// --- The table ---

constexpr std::string_view TRADED = "traded", UNSEEN = "unseenRewards", RACES = "pvp", RAINBOW_RUN = "rainbowRun";

// How a number that both devices have changed counts. What was added or used up here always does.
enum class Numbers { AsThere, Higher, Sum };

struct Row {
    std::string_view path;
    Numbers numbers = Numbers::AsThere;
};

constexpr Row laidOver[] = {
    // What he owns besides his wallet.
    {"pets"},
    {"airships", Numbers::Higher},
    {"userIcon.purchasedAvatars"},
    {"userIcon.purchasedFrames"},
    {"fomoBox.ownedBoxes"},
    {"fomoBox.lifetimeOwnedBoxes", Numbers::Sum},
    // What he has bought.
    {"hasPaid", Numbers::Higher},
    {"purchaseHistory.history"},
    {"pricePointHistory"},
    {"offerData.purchaseStatsData", Numbers::Higher},
    {"offerData.starterPackData.p", Numbers::Higher},
    {"stats.purchaseStats.lastPurchaseAt", Numbers::Higher},
    {"stats.purchaseStats.largestDollarAmountSpent", Numbers::Higher},
    {"stats.purchaseStats.largestCoinAmountPurchased", Numbers::Higher},
    {"stats.purchaseStats.lifetimeDollarPurchases", Numbers::Sum},
    {"stats.purchaseStats.lifetimeDollarsSpent", Numbers::Sum},
    {"stats.purchaseStats.lifetimeCoinsSpent", Numbers::Sum},
    {TRADED, Numbers::Sum},
    // The marks of what was paid.
    {"grantedPurchases"},
    {"grantedPrizes"},
    {"grantedPvpRewards"},
    {"stats.tournaments", Numbers::Higher},
    {"tutorials"},
    {"hasConnectedFacebook"},
    {"sessions.installRewardDue"},
    // What is owed to him, or waits to be taken.
    {"owedPrizes"},
    {UNSEEN},
    {SeasonPasses::PAID_AHEAD, Numbers::Sum},
    {"offerData.paidEvents"},
    {"offerData.teamGifts", Numbers::Sum},
    {"teams.takenGifts"},
    {"inbox"},
    {"inboxTakenOver"},
    {"inboxV3"},
    {"inboxV3Deleted"},
    {"inboxV3GiftsToSend"},
};

// Of these the one counts in which he was paid last; this device's, too, if no other one has changed it since.
constexpr std::pair<std::string_view, std::string_view> paidByTime[] = {
    {"biscaneCalendar", "lastBiscaneCalendarReward"},
    {"dailySpinnerV2", "lastFreeSpinTimestamp"},
    {"achievements.returningPlayer", "lastRewardTimestampSeconds"},
    // The number of what was paid tells that as well.
    {"achievements.invites", "currentTier"},
    {"achievements.freeMoves", "ftueRewardedCount"},
};

// What a race counts. It ranks the players by one of these, or by what boards have brought, and its score never falls:
// so each win is added, wherever that was.
constexpr std::string_view countedInRaces[] = {"trophies",     "score",        "goldCrowns",
                                               "silverCrowns", "bronzeCrowns", "copperCrowns"};

// What playing writes, besides the stats.
constexpr std::string_view played[] = {
    "levels",
    LevelStars::KEY,
    LevelStars::MEDALS_KEY,
    LevelStars::SCORES_KEY,
    "quests",
    "rewardTracksData",
    "persistentTiers",
    RACES,
    RAINBOW_RUN,
    "achievements.jars",
    "achievements.rainbowRun",
    "achievements.freeMoves",
    "superRainbowCake",
    "boostARewardData",
    "playStats",
    "winsPerDay",
    "wpd",
    "ls",
    "flo",
};
constexpr std::string_view playedCurrencies[] = {Store::Currencies::HEARTS, Store::Currencies::PRIZE_SHOP_TICKETS,
                                                 Store::Currencies::BISCANE_CLIMB_GOLDEN_KEYS};
// Of the stats, what the table has.
constexpr std::string_view notPlayed[] = {"tournaments", "purchaseStats"};

// --- Trees ---

// By value, whatever kinds of numbers a file or an answer has made of them.
bool AreSame(const Value &a, const Value &b) {
    return Data::GetDelta(Dictionary{{"value", a}}, Dictionary{{"value", b}}).IsEmpty();
}

Dictionary MakeAt(const Dictionary &tree, std::string_view key) {
    if (!DictionaryAt(tree, key))
        tree.Set(key, Dictionary());
    return DictionaryAt(tree, key);
}

// The dictionary that holds the last key of the path, which then is that key; none where it is missing.
Dictionary ParentIn(Dictionary tree, std::string_view &path, bool isMade = false) {
    for (size_t end = path.find('.'); end != path.npos; end = path.find('.')) {
        tree = isMade ? MakeAt(tree, path.substr(0, end)) : DictionaryAt(tree, path.substr(0, end));
        path.remove_prefix(end + 1);
    }
    return tree;
}

Value At(const Dictionary &tree, std::string_view path) {
    const Dictionary parent = ParentIn(tree, path);
    return ValueAt(parent, path);
}

template <typename T>
T NumberAt(const Dictionary &tree, std::string_view path) {
    const Dictionary parent = ParentIn(tree, path);
    return Lenient<T>(parent, path).value_or(0);
}

// What is missing counts as 0.
Value Add(const Value &there, const Value &own, const Value &former) {
    const auto sum = [&]<typename T>(T) {
        const auto amount = [](const Value &number) { return number.IsNumber() ? Convert<T>(number) : T(0); };
        return amount(there) + amount(own) - amount(former);
    };
    const auto isWhole = [](const Value &number) { return number.IsInteger() || !number.IsNumber(); };
    return isWhole(there) && isWhole(own) && isWhole(former) ? Value(sum(int64_t(0))) : Value(sum(0.));
}

// --- Entries ---

// Of a timer box, however a version of the game has written that down.
std::optional<std::string> InstanceOf(const Value &item) {
    return item.IsDictionary() ? Lenient<std::string>(item.AsDictionary(), "instanceId") : std::nullopt;
}

std::vector<Value>::const_iterator FindIn(const std::vector<Value> &items, const Value &item) {
    const std::optional<std::string> instance = InstanceOf(item);
    return std::ranges::find_if(
        items, [&](const Value &each) { return instance ? instance == InstanceOf(each) : AreSame(each, item); });
}

bool TakeFrom(std::vector<Value> &items, const Value &item) {
    const auto found = FindIn(items, item);
    if (found == items.end())
        return false;
    items.erase(found);
    return true;
}

std::vector<Value> ItemsOf(const Value &list) {
    const List items = list.IsList() ? list.AsList() : List();
    return {items.begin(), items.end()};
}

// What is new here stands where this device has put it: before the others or behind them.
List LaidOver(const List &present, const List &own, const Value &former) {
    std::vector<Value> known = ItemsOf(former), items = ItemsOf(present);
    const bool hasSome = !known.empty();
    bool isNewestFirst = false;
    std::vector<Value> added;
    for (size_t i = 0; i < own.Count(); ++i) {
        if (TakeFrom(known, own[i]))
            continue;
        isNewestFirst |= i == 0 && hasSome;
        const bool isThereOnce = own[i].IsText() || InstanceOf(own[i]);
        if (!isThereOnce || FindIn(items, own[i]) == items.end())
            added.push_back(own[i].Clone());
    }
    for (const Value &usedUp : known)
        TakeFrom(items, usedUp);
    items.insert(isNewestFirst ? items.begin() : items.end(), added.begin(), added.end());
    const List all;
    for (const Value &item : items)
        all.Add(item);
    return all;
}

void LayOverEntry(const Dictionary &present, std::string_view key, const Value &own, const Value &former,
                  Numbers numbers) {
    if (AreSame(own, former))
        return;
    const Value there = ValueAt(present, key);
    if (numbers == Numbers::Sum && (own.IsNumber() || former.IsNumber())) {
        // One device may have used up all there was, and the other one got more.
        const Value sum = Add(there, own, former);
        if ((own.IsNull() || there.IsNull()) && Convert<double>(sum) <= 0)
            present.Remove(key);
        else
            present.Set(key, sum);
    } else if (own.IsNull()) {
        present.Remove(key);
    } else if (there.IsNull() && !former.IsNull()) {
        // It was used up there.
    } else if (own.IsDictionary()) {
        const Dictionary entries = MakeAt(present, key),
                         before = former.IsDictionary() ? former.AsDictionary() : Dictionary();
        for (const auto &[name, value] : own.AsDictionary())
            LayOverEntry(entries, name, value, ValueAt(before, name), numbers);
        for (const auto &[name, value] : before)
            if (!own.AsDictionary().Has(name))
                LayOverEntry(entries, name, nullptr, value, numbers);
    } else if (own.IsList()) {
        present.Set(key, LaidOver(there.IsList() ? there.AsList() : List(), own.AsList(), former));
    } else if (there.IsNull() || own.Is<bool>()) {
        present.Set(key, own);
    } else if (own.IsNumber() && there.IsNumber() && numbers == Numbers::Higher) {
        present.Set(key, Convert<double>(own) > Convert<double>(there) ? own : there);
    }
}

void LayOverRow(const Row &row, const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    const Value mine = At(own, row.path), before = At(former, row.path);
    if (AreSame(mine, before))
        return;
    std::string_view key = row.path;
    const Dictionary parent = ParentIn(present, key, true);
    LayOverEntry(parent, key, mine, before, row.numbers);
}

// --- What has rules of its own ---

// As a whole, if it has come further by that number, or no other device has changed it.
void LayOverFurther(std::string_view path, std::string_view number, const Dictionary &present, const Dictionary &own,
                    const Dictionary &former) {
    const Value mine = At(own, path), there = At(present, path);
    const auto numberIn = [number](const Value &record) {
        return record.IsDictionary() ? Lenient<int64_t>(record.AsDictionary(), number).value_or(0) : 0;
    };
    if (numberIn(mine) > numberIn(there) || (!mine.IsNull() && AreSame(there, At(former, path))))
        ParentIn(present, path, true).Set(path, mine);
}

void LayOverTimes(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    constexpr std::string_view timebox = "timebox", end = "endTime";
    const Dictionary all = MakeAt(present, timebox);
    for (const auto &[id, record] : DictionaryAt(own, timebox) ? DictionaryAt(own, timebox) : Dictionary()) {
        const auto endIn = [id = id, end](const Dictionary &timeboxes) {
            return Lenient<int64_t>(DictionaryAt(timeboxes, id), end).value_or(0);
        };
        const int64_t mine = endIn(DictionaryAt(own, timebox));
        if (mine > endIn(all) && mine != endIn(DictionaryAt(former, timebox)))
            all.Set(id, record);
    }
}

// Two boxes are known by their place in the list: the one whose timer runs, and the one that a guide opens for nothing.
constexpr std::string_view RUNNING_BOX = "currentBoxIndex", GUIDED_BOX = "ftueBoxIndex";

void KeepBox(const Dictionary &present, std::string_view index, const Value &known) {
    const Dictionary boxes = DictionaryAt(present, "fomoBox");
    if (!boxes || known.IsNull())
        return;
    const std::vector<Value> owned = ItemsOf(ValueAt(boxes, "ownedBoxes"));
    const auto found = FindIn(owned, known);
    boxes.Set(index, found == owned.end() ? -1 : int32_t(found - owned.begin()));
}

Value BoxAt(const Dictionary &state, std::string_view index) {
    const std::vector<Value> owned = ItemsOf(At(state, "fomoBox.ownedBoxes"));
    const auto place = Lenient<size_t>(DictionaryAt(state, "fomoBox"), index);
    return place && *place < owned.size() ? owned[*place] : Value();
}

int32_t UnlockedLevelIn(const Dictionary &state) { return NumberAt<int32_t>(state, "unlockedLevel"); }

// As it is, or made from what has outlasted it.
Dictionary RecordOfLevel(const Dictionary &state, int32_t level) {
    if (const Dictionary record = DictionaryAt(DictionaryAt(state, "levels"), ToText(level)))
        return Value(record).Clone().AsDictionary();
    const Dictionary record;
    LevelStars(state).Restore(level, LevelData(record));
    return record;
}

// Those that may have stars, whatever number the state names as its last one.
std::set<int32_t> LevelsIn(const Dictionary &state) {
    std::set<int32_t> all;
    for (size_t i = 0; i < Lenient<std::string>(state, LevelStars::KEY).value_or("").size(); ++i)
        all.insert(int32_t(i) + 1);
    const Dictionary records = DictionaryAt(state, "levels");
    for (const auto &[key, record] : records ? records : Dictionary())
        if (const std::optional<int32_t> level = TryParse<int32_t>(key))
            all.insert(*level);
    std::erase_if(all, [&](int32_t level) { return level > UnlockedLevelIn(state); });
    return all;
}

void LayOverLevels(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    for (const std::string_view key : {"unlockedLevel", "unlockedEpisodeTimestamp"})
        LayOverEntry(present, key, ValueAt(own, key), ValueAt(former, key), Numbers::Higher);
    LayOverFurther(RAINBOW_RUN, "unlockedLevel", present, own, former);
    const Dictionary levels = MakeAt(present, "levels"), stats = MakeAt(present, "stats");
    for (const int32_t level : LevelsIn(own)) {
        const std::optional<int32_t> mine = LevelStars(own).Of(level), there = LevelStars(present).Of(level);
        if (!mine || mine == LevelStars(former).Of(level) || (there && *there >= *mine))
            continue;
        const Dictionary record = RecordOfLevel(present, level), best = RecordOfLevel(own, level);
        for (const auto &[key, value] : best) {
            const bool isBest =
                key == LevelData::STARS || key == LevelData::SCORE || key == LevelData::GOLD_MEDAL_STATE;
            if (!record.Has(key) || (isBest && Lenient<int64_t>(best, key) > Lenient<int64_t>(record, key)))
                record.Set(key, value);
        }
        levels.Set(ToText(level), record);
        stats.Set("stars", NumberAt<int32_t>(stats, "stars") + *mine - there.value_or(0));
        if (!there)
            stats.Set("beatenLevels", NumberAt<int32_t>(stats, "beatenLevels") + 1);
    }
}

// What was paid since the former state.
Dictionary PaidSince(const Dictionary &state, const Dictionary &former) {
    const Dictionary known = DictionaryAt(former, PaidOnce::STATE_KEY), all = DictionaryAt(state, PaidOnce::STATE_KEY);
    const Dictionary paid;
    for (const auto &[mark, value] : all ? all : Dictionary())
        if (value.IsDictionary() && !(known && known.Has(mark)))
            paid.Set(mark, value);
    return paid;
}

void LayOverWallet(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    // In one sum: on the way to it he may seem to owe something.
    const Dictionary change = WalletChange::Between(DictionaryAt(former, PaidOnce::WALLET),
                                                    DictionaryAt(own, PaidOnce::WALLET)),
                     paidThere = PaidSince(present, former);
    for (const auto &[mark, paid] : PaidSince(own, former)) {
        const Dictionary both = paidThere.Has(mark) ? DictionaryAt(paid.AsDictionary(), PaidOnce::WALLET) : nullptr;
        for (const auto &[currency, amounts] : both ? both : Dictionary()) {
            const Dictionary sum = MakeAt(change, currency), entry = DictionaryAt(both, currency);
            for (const auto &[source, amount] : entry ? entry : Dictionary())
                sum.Set(source, Add(ValueAt(sum, source), nullptr, amount));
        }
    }
    for (const std::string_view currency : playedCurrencies)
        change.Remove(currency);
    WalletChange::AddTo(MakeAt(present, PaidOnce::WALLET), change);
}

// To the score that the other device knows comes what was won here.
void LayOverLeagues(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    constexpr std::string_view leagues = "leagues", score = "s", won = "w";
    const Dictionary all = MakeAt(present, leagues), mine = DictionaryAt(own, leagues);
    for (const auto &[id, value] : mine ? mine : Dictionary()) {
        const Dictionary season = DictionaryAt(mine, id), known = DictionaryAt(DictionaryAt(former, leagues), id);
        if (season && !known && !all.Has(id)) {
            all.Set(id, season);
            continue;
        }
        const Dictionary there = DictionaryAt(all, id);
        if (!season || !there)
            continue;
        const Value total = Add(ValueAt(there, score), ValueAt(season, won), ValueAt(known, won));
        for (const auto &[key, entry] : season)
            LayOverEntry(there, key, entry, ValueAt(known, key), key == won ? Numbers::Sum : Numbers::Higher);
        if (season.Has(won))
            there.Set(score, total);
    }
}

std::vector<Value> TakeUntold(const Dictionary &state, std::string_view mark) {
    std::vector<Value> taken;
    const List untold;
    for (const Value &record : ItemsOf(ValueAt(state, UNSEEN)))
        if (record.IsDictionary() && Lenient<std::string>(record.AsDictionary(), PaidOnce::MARK) == mark)
            taken.push_back(record);
        else
            untold.Add(record);
    if (!taken.empty())
        state.Set(UNSEEN, untold);
    return taken;
}

// Of what both were paid for he is told once, and never again if one of them has told him. What lasts for a time began
// with the later one, whose end counts.
void TellOnce(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    const auto lastBegin = [](const std::vector<Value> &records) {
        int64_t last = 0;
        for (const Value &record : records)
            last = std::max(last, NumberAt<int64_t>(record.AsDictionary(), "time.begins"));
        return last;
    };
    const Dictionary paidThere = PaidSince(present, former);
    for (const auto &[mark, paid] : PaidSince(own, former)) {
        if (!paidThere.Has(mark))
            continue;
        const std::vector<Value> mine = TakeUntold(own, mark), there = TakeUntold(present, mark);
        if (mine.empty() || there.empty())
            continue;
        const List untold = ValueAt(present, UNSEEN).AsList();
        for (const Value &record : lastBegin(mine) > lastBegin(there) ? mine : there)
            untold.Add(record);
    }
}

// Of messages that have come to both devices: what was taken on one is not there any more.
void ForgetTakenPresents(const Dictionary &state, const Dictionary &other) {
    const Dictionary paid = DictionaryAt(other, PaidOnce::STATE_KEY);
    for (const std::string_view key : {"inbox", "inboxV3"}) {
        const Dictionary messages = DictionaryAt(state, key), others = DictionaryAt(other, key);
        std::vector<std::string> taken;
        for (const auto &[id, message] : messages ? messages : Dictionary())
            if (paid && paid.Has(PaidOnce::MarkOf(PaidOnce::PRESENT, id)) && !(others && others.Has(id)))
                taken.emplace_back(id);
        for (const std::string &id : taken)
            messages.Remove(id);
    }
}

// --- What gives way as a whole ---

// Each season has the record of the one before.
int32_t PassesIn(const Dictionary &quest, const Value &season) {
    const bool isSame = AreSame(At(quest, "vars.recurrenceCount"), season);
    return isSame ? Lenient<int32_t>(DictionaryAt(quest, "data"), SeasonPasses::TOKEN).value_or(0) : 0;
}

// Both devices have settled one and the same purchase that leaves nothing in the wallet, as a pass does.
bool HaveSettledSamePass(const Dictionary &a, const Dictionary &b, const Dictionary &former) {
    const Dictionary others = PaidSince(b, former);
    for (const auto &[mark, paid] : PaidSince(a, former)) {
        const Dictionary brought = DictionaryAt(paid.AsDictionary(), PaidOnce::WALLET);
        if (mark.starts_with(PaidOnce::PURCHASE) && others.Has(mark) && (!brought || brought.IsEmpty()))
            return true;
    }
    return false;
}

// Passes that were paid in quests that give way wait for the next season that they can open, which may be the present
// one. Prizes that those quests have paid are claimed in the others, too, or are paid there with nothing.
void SettleQuests(const Dictionary &leaving, const Dictionary &staying, const Dictionary &former,
                  const Dictionary &present) {
    const Dictionary quests = DictionaryAt(leaving, "quests"), before = DictionaryAt(former, "quests");
    const bool isPassSame = HaveSettledSamePass(leaving, staying, former);
    for (const auto &[id, value] : quests ? quests : Dictionary()) {
        const Dictionary quest = DictionaryAt(quests, id);
        const Value season = At(quest, "vars.recurrenceCount");
        const Dictionary other = DictionaryAt(DictionaryAt(staying, "quests"), id);
        const int32_t known = isPassSame ? PassesIn(other, season) : 0;
        const int32_t paid = PassesIn(quest, season) - std::max(known, PassesIn(DictionaryAt(before, id), season));
        if (const Dictionary waiting = paid > 0 ? MakeAt(present, SeasonPasses::PAID_AHEAD) : nullptr)
            waiting.Set(id, Lenient<int32_t>(waiting, id).value_or(0) + paid);
        if (const Dictionary claimed = DictionaryAt(DictionaryAt(quest, "data"), SeasonPasses::CLAIMED);
            claimed && other && AreSame(At(other, "vars.recurrenceCount"), season))
            LayOverEntry(MakeAt(other, "data"), SeasonPasses::CLAIMED, claimed, nullptr, Numbers::AsThere);
    }
    const Dictionary known = MakeAt(staying, PaidOnce::STATE_KEY);
    for (const auto &[mark, paid] : PaidSince(leaving, former)) {
        if (!mark.starts_with(PaidOnce::QUEST) || known.Has(mark))
            continue;
        paid.AsDictionary().Set(PaidOnce::IS_SETTLED, true);
        MakeAt(present, PaidOnce::STATE_KEY).Set(mark, paid);
    }
}

void AddTraded(const Dictionary &state, const Dictionary &changes) {
    for (const std::string_view currency : playedCurrencies) {
        const Dictionary change = DictionaryAt(changes, currency);
        if (!change)
            continue;
        const Dictionary traded = MakeAt(MakeAt(state, TRADED), currency);
        for (const auto &[source, amount] : change)
            traded.Set(source, Add(ValueAt(traded, source), amount, nullptr));
    }
}

// Also what he was paid, unless the other device was paid the same. The goods of a guest who signs in have no former
// state: his wallet has what is left of them.
Dictionary TradedSince(const Dictionary &state, const Dictionary &former, const Dictionary &other) {
    const Dictionary sums{{TRADED, Dictionary()}};
    if (!DictionaryAt(former, PaidOnce::WALLET)) {
        AddTraded(sums, WalletChange::Between(nullptr, DictionaryAt(state, PaidOnce::WALLET)));
        return DictionaryAt(sums, TRADED);
    }
    AddTraded(sums, WalletChange::Between(DictionaryAt(former, TRADED), DictionaryAt(state, TRADED)));
    const Dictionary paidThere = PaidSince(other, former);
    for (const auto &[mark, paid] : PaidSince(state, former))
        if (!paidThere.Has(mark))
            AddTraded(sums, DictionaryAt(paid.AsDictionary(), PaidOnce::WALLET));
    return DictionaryAt(sums, TRADED);
}

void KeepPlayedCurrencies(const Dictionary &present, const Dictionary &own, const Dictionary &former,
                          const Dictionary &tradedThere) {
    const Dictionary mine = DictionaryAt(own, PaidOnce::WALLET), before = DictionaryAt(former, PaidOnce::WALLET),
                     wallet = MakeAt(present, PaidOnce::WALLET);
    for (const std::string_view currency : playedCurrencies) {
        const Value record = ValueAt(mine, currency);
        if (AreSame(record, ValueAt(before, currency)))
            continue;
        wallet.Set(currency, record);
        if (const Dictionary traded = DictionaryAt(tradedThere, currency))
            WalletChange::AddTo(wallet, Dictionary{{currency, traded}});
    }
}

void LayOverRaces(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    LayOverRow({"stats.board", Numbers::Sum}, present, own, former);
    const Dictionary races = MakeAt(present, RACES), mine = DictionaryAt(own, RACES),
                     before = DictionaryAt(former, RACES);
    for (const auto &[id, value] : mine ? mine : Dictionary()) {
        const Dictionary race = DictionaryAt(mine, id), known = DictionaryAt(before, id);
        if (!race || (known && !races.Has(id)))
            continue;
        const Dictionary there = MakeAt(races, id);
        for (const auto &[key, count] : race) {
            const bool isCounted = std::ranges::count(countedInRaces, key) > 0;
            LayOverEntry(there, key, count, ValueAt(known, key), isCounted ? Numbers::Sum : Numbers::Higher);
        }
    }
}

void KeepPlayed(const Dictionary &present, const Dictionary &own) {
    for (std::string_view key : played) {
        const Value mine = At(own, key);
        const Dictionary parent = ParentIn(present, key, true);
        if (mine.IsNull())
            parent.Remove(key);
        else
            parent.Set(key, mine);
    }
    const Dictionary stats = MakeAt(present, "stats"), ownStats = DictionaryAt(own, "stats");
    for (const std::string_view key : notPlayed)
        if (const Dictionary kept = DictionaryAt(stats, key))
            ownStats.Set(key, kept);
    present.Set("stats", ownStats);
}

void Merge(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    constexpr std::string_view rounds = "stats.totalRoundsPlayed";
    const int32_t roundsBefore = NumberAt<int32_t>(former, rounds);
    const bool isAnew = UnlockedLevelIn(present) < UnlockedLevelIn(former);
    // A round counts from its beginning. One that had begun before may have been won since.
    const auto hasWon = [&former](const Dictionary &state) {
        constexpr std::string_view streak = "stats.currentWinStreak";
        return NumberAt<int32_t>(state, streak) > NumberAt<int32_t>(former, streak);
    };
    const bool isPlayedThere = isAnew || NumberAt<int32_t>(present, rounds) != roundsBefore || hasWon(present);
    const bool isPlayedHereAlone = !isPlayedThere && (NumberAt<int32_t>(own, rounds) > roundsBefore || hasWon(own));

    ForgetTakenPresents(present, own);
    ForgetTakenPresents(own, present);
    TellOnce(present, own, former);
    const Dictionary tradedThere = TradedSince(present, former, own);
    const bool isTimerHere = BoxAt(present, RUNNING_BOX).IsNull() && !BoxAt(own, RUNNING_BOX).IsNull();
    const Value running = BoxAt(isTimerHere ? own : present, RUNNING_BOX), guided = BoxAt(present, GUIDED_BOX);
    for (const Row &row : laidOver)
        LayOverRow(row, present, own, former);
    KeepBox(present, RUNNING_BOX, running);
    KeepBox(present, GUIDED_BOX, guided);
    if (constexpr std::string_view start = "currentBoxStartedAt"; isTimerHere)
        MakeAt(present, "fomoBox").Set(start, ValueAt(DictionaryAt(own, "fomoBox"), start));
    for (const auto &[path, time] : paidByTime)
        LayOverFurther(path, time, present, own, former);
    LayOverTimes(present, own, former);
    LayOverLeagues(present, own, former);
    if (!isAnew)
        LayOverLevels(present, own, former);
    LayOverWallet(present, own, former);
    if (isPlayedThere)
        WalletChange::AddTo(MakeAt(present, PaidOnce::WALLET), TradedSince(own, former, present));
    else
        KeepPlayedCurrencies(present, own, former, tradedThere);

    SettleQuests(isPlayedHereAlone ? present : own, isPlayedHereAlone ? own : present, former, present);
    const Dictionary paid = MakeAt(present, PaidOnce::STATE_KEY);
    for (const auto &[mark, value] : PaidSince(own, former))
        if (!paid.Has(mark))
            paid.Set(mark, value);
    PaidOnce::DropOldest(paid);
    if (!isPlayedHereAlone)
        return LayOverRaces(present, own, former);
    const Dictionary there;
    for (const auto &[key, value] : present)
        there.Set(key, value);
    KeepPlayed(present, own);
    // Another device may have added wins to a state in which its rounds gave way.
    LayOverLevels(present, there, former);
    LayOverRaces(present, there, former);
}

}

}

void OtherDevice::LayOver(const Dictionary &present, const Dictionary &own, const Dictionary &former) const {
    TwoStates::Merge(present, own, former);
}

void OtherDevice::NoteTrade(const Action &trade) {
    const Dictionary state = Norvex::Services::Client()->State();
    const Dictionary before = Value(DictionaryAt(state, PaidOnce::WALLET)).Clone().AsDictionary();
    trade();
    TwoStates::AddTraded(state, WalletChange::Between(before, DictionaryAt(state, PaidOnce::WALLET)));
}

void OtherDevice::Describe(TypeDescription<OtherDevice> type) { type.Interface<StateMerger>().Constructor<>(); }
DESCRIBED_TYPE(OtherDevice, "Tarrowby.OtherDevice")

}
