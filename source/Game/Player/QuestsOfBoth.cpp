#include "Game/Player/QuestsOfBoth.h"

#include "Game/Player/AtStake.h"
#include "Game/Player/Records/SeasonPasses.h"
#include "Game/Player/Runs.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/QuestManager.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>

namespace Tarrowby {

using gs::quest::QuestConstants, gs::quest::QuestState;
using Norvex::PaidOnce, Norvex::Versions;
using StateTree::MakeAt, StateTree::NumberIn, StateTree::PartOf;

namespace {

using Ids = std::set<std::string>;

// The quests' ids by event. An event's id is that of its main quest.
std::map<std::string, Ids> IdsByEvent(const BothStates &quests) {
    const auto client = Norvex::Services::Client();
    std::map<std::string, Ids> events;
    for (const Dictionary &each : {quests.present, quests.own, quests.former})
        for (const auto &[key, quest] : each) {
            const std::string id(key);
            const Dictionary definition = client ? client->QuestManager().GetQuestConfig(id) : nullptr;
            events[Lenient<std::string>(definition, QuestConstants::MainQuest).value_or(id)].insert(id);
        }
    return events;
}

// --- Whether quests were played ---

// Values that change while the game is open, even if nobody plays the quest: when its conditions were checked, what the
// player has seen of its progress, and how far the rivals are. A number may follow each name, as in "botState2".
constexpr std::string_view unplayed[] = {QuestConstants::Timestamp,       "botState", "lastCompletionTracked",
                                         "leaderboardUpdatedAtTimestamp", "news",     "seenProgress"};

// Returns those values of the quest that only change by playing. Names that end in BEFORE_LEVEL are left out, as the
// next start of the game may remove them.
Dictionary PlayedIn(const Dictionary &quests, const std::string &id) {
    const Dictionary played;
    for (const auto &[key, value] : PartOf(quests, id)) {
        const Dictionary part;
        for (const auto &[name, entry] : PartOf(PartOf(quests, id), key))
            if (!name.ends_with(AtStake::BEFORE_LEVEL) &&
                std::ranges::count(unplayed, name.substr(0, name.find_last_not_of("0123456789") + 1)) == 0)
                part.Set(name, entry);
        played.Set(key, value.IsDictionary() ? Value(part) : value);
    }
    return played;
}

// --- How far quests have come ---

// Values whose names contain one of these words are compared to find the device on which a quest is further. Other
// values, such as rivals' scores and what was shown, are only compared after a tie.
constexpr std::string_view progress[] = {
    "attempt", "balls", "boxes",     "claimed",       "currentCoins", "currentTier",  "cwsc",
    "index",   "opted", "questItem", "score",         "streak",       "taskProgress", "threshold",
    "ticket",  "tiers", "tries",     "unlockedLevel", "winCount",     "wins",         "won"};

// The counts that are compared first to find the device on which a quest is further. Other values can mislead: a sale,
// for instance, expires when its time is up, but also when it has been bought.
constexpr std::string_view countedFirst[] = {"purchaseCount", "totalHarvests", "neededHarvests", "characterCount"};

int32_t Compare(double a, double b) { return int32_t(a > b) - int32_t(a < b); }

// Returns how many numbers are higher in `a`, minus how many are higher in `b`. Timestamps are ignored. Without
// isAnyMeant, only compares values whose names contain a word of the list `progress`.
int32_t CompareNumbers(const Value &a, const Value &b, bool isAnyMeant) {
    if (a.IsDictionary() || b.IsDictionary()) {
        const Dictionary first = a.IsDictionary() ? a.AsDictionary() : Dictionary(),
                         second = b.IsDictionary() ? b.AsDictionary() : Dictionary();
        std::set<std::string_view> keys;
        for (const Dictionary &record : {first, second})
            for (const auto &[key, value] : record)
                if (isAnyMeant || std::ranges::any_of(progress, std::bind_front(ContainsIgnoringCase, key)))
                    keys.insert(key);
        int32_t lead = 0;
        for (const std::string_view key : keys)
            lead += CompareNumbers(ValueAt(first, key), ValueAt(second, key), true);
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

int32_t CompareProgress(const Dictionary &a, const Dictionary &b, bool isAnyMeant) {
    const auto stepOf = [](const Dictionary &quest) {
        const int64_t state = NumberIn(quest, QuestConstants::State);
        return state == QuestState::Expired ? int64_t(QuestState::Locked) : state;
    };
    for (const std::string_view name : countedFirst) {
        const auto countOf = [name](const Dictionary &quest) {
            return NumberIn(DictionaryAt(quest, QuestConstants::Vars), name);
        };
        if (const int32_t byCount = Compare(countOf(a), countOf(b)); byCount != 0)
            return byCount;
    }
    const int32_t byNumbers = CompareNumbers(ValueAt(a, "data"), ValueAt(b, "data"), isAnyMeant);
    return Compare(byNumbers + Compare(stepOf(a), stepOf(b)), 0);
}

// Returns the start time of the quest's round. An older version of the game doesn't update Round, so StartTime counts
// if it is later.
int64_t RoundOf(const Dictionary &quest) {
    return std::max(NumberIn(quest, QuestConstants::Round),
                    NumberIn(DictionaryAt(quest, QuestConstants::Vars), QuestConstants::StartTime));
}

// The quest's current task. Progress within a task starts again with the next one.
int64_t TaskOf(const Dictionary &quest) {
    const Dictionary data = DictionaryAt(quest, "data");
    return std::max(NumberIn(data, "task"), NumberIn(data, "taskIndex"));
}

bool IsFurtherHere(const BothStates &quests, const std::string &event, const Ids &ids, bool countsRuns) {
    const auto placeOf = [countsRuns](const Dictionary &quest) {
        return std::tuple(RoundOf(quest), countsRuns ? NumberIn(quest, QuestConstants::Run) : 0,
                          RunIn(DictionaryAt(quest, "data")), TaskOf(quest));
    };
    const auto comparePlaces = [&placeOf](const BothStates &quest) {
        return int32_t(placeOf(quest.own) > placeOf(quest.present)) -
               int32_t(placeOf(quest.own) < placeOf(quest.present));
    };
    if (const int32_t lead = comparePlaces(quests.At(event)); lead != 0)
        return lead > 0;
    for (const bool isAnyMeant : {false, true}) {
        int32_t lead = 0;
        for (const std::string &id : ids) {
            const BothStates quest = quests.At(id);
            const int32_t byPlace = comparePlaces(quest);
            lead += byPlace != 0 ? byPlace : CompareProgress(quest.own, quest.present, isAnyMeant);
        }
        if (lead != 0)
            return lead > 0;
    }
    return false;
}

// --- What outlasts discarded quests ---

// Counts the new purchases of passes. They are recognised by having brought nothing into the wallet.
int64_t CountPasses(const Dictionary &paid, const Dictionary &former) {
    return std::count_if(paid.begin(), paid.end(), [&former](const Dictionary::Entry &entry) {
        return entry.key.starts_with(PaidOnce::PURCHASE) && !former.Has(entry.key) && entry.value.IsDictionary() &&
               PartOf(entry.value.AsDictionary(), PaidOnce::WALLET).IsEmpty();
    });
}

// If both devices got a pass for the same purchase and it waits for its season, removes one of the two. A pass that may
// come from another purchase stays.
void KeepOneAhead(const BothStates &ahead, const BothStates &paid, int64_t passesOnBoth) {
    for (const auto &[season, count] : Value(ahead.own).Clone().AsDictionary()) {
        const auto surplusIn = [&, &season = season](const Dictionary &waiting, const Dictionary &payments) {
            const int64_t others = CountPasses(payments, paid.former) - passesOnBoth;
            return NumberIn(waiting, season) - NumberIn(ahead.former, season) - others;
        };
        const int64_t same =
            std::min({passesOnBoth, surplusIn(ahead.own, paid.own), surplusIn(ahead.present, paid.present)});
        if (same > 0)
            ahead.own.Set(season, NumberIn(ahead.own, season) - same);
    }
}

// Returns how many season passes would be lost with the discarded quest, `leaving`: those that neither `staying` nor
// `former` has. 0 or less if there are none.
int64_t PassesLeft(const Dictionary &leaving, const Dictionary &staying, const Dictionary &former) {
    const auto passesIn = [&leaving](const Dictionary &quest) {
        return RoundOf(quest) == RoundOf(leaving) ? NumberIn(DictionaryAt(quest, "data"), SeasonPasses::TOKEN) : 0;
    };
    return passesIn(leaving) - std::max(passesIn(former), passesIn(staying));
}

// Copies what a discarded quest knows of the current round: the number of runs, so that the next run gets a number that
// is new on both devices, and which prizes were claimed.
void KeepMarks(const Dictionary &leaving, const Dictionary &staying) {
    if (const int64_t runs = NumberIn(leaving, QuestConstants::Runs); runs > NumberIn(staying, QuestConstants::Runs))
        staying.Set(QuestConstants::Runs, runs);
    const Dictionary claimed = DictionaryAt(DictionaryAt(leaving, "data"), SeasonPasses::CLAIMED);
    if (claimed && NumberIn(leaving, QuestConstants::Run) == NumberIn(staying, QuestConstants::Run))
        Versions({}).Merge(MakeAt(MakeAt(staying, "data"), SeasonPasses::CLAIMED), claimed, Dictionary());
}

// Moves what the player paid in the discarded quests `ids` from `leaving` to `prices`, so that he gets it back. Leaves
// out payments of past rounds, which are used up, and those that both devices know, which may have been given back
// already.
void TakePrices(const BothStates &paid, const Dictionary &leaving, const Ids &ids, int64_t round,
                const Dictionary &prices) {
    for (const auto &[mark, entry] : Value(leaving).Clone().AsDictionary()) {
        const Dictionary trade = entry.IsDictionary() ? entry.AsDictionary() : nullptr;
        const auto event = Lenient<std::string>(trade, PaidOnce::EVENT);
        const bool isKnown = paid.former.Has(mark) || (paid.own.Has(mark) && paid.present.Has(mark));
        if (!event || !ids.contains(*event) || isKnown || NumberIn(trade, PaidOnce::AT) * 1000 < round)
            continue;
        prices.Set(mark, trade);
        leaving.Remove(mark);
    }
}

}

Dictionary MergeQuests(const BothStates &states, const Dictionary &paidOnBoth, bool countsRuns) {
    const BothStates quests = states.At(QuestConstants::Quests), tracks = states.At("rewardTracksData"),
                     paid = states.At(PaidOnce::STATE_KEY);
    const int64_t passesOnBoth = CountPasses(paidOnBoth, paid.former);
    KeepOneAhead(states.At(SeasonPasses::PAID_AHEAD), paid, passesOnBoth);
    const Dictionary prices;
    for (const auto &[event, ids] : IdsByEvent(quests)) {
        for (const std::string &id : ids) {
            const BothStates quest = quests.At(id);
            // Claimed tiers belong to one round of the quest. If one device is in a newer round, only its claimed tiers
            // count.
            if (const int32_t lead = Compare(RoundOf(quest.own), RoundOf(quest.present)); lead != 0)
                tracks.GiveWay(lead > 0 ? tracks.present : tracks.own, id);
        }
        const auto isPlayed = [&quests, &ids](const Dictionary &state) {
            return std::ranges::any_of(ids, [&](const std::string &id) {
                return !Versions::AreSame(PlayedIn(state, id), PlayedIn(quests.former, id));
            });
        };
        const bool isPlayedHere = isPlayed(quests.own);
        if (!isPlayedHere || !isPlayed(quests.present)) {
            for (const std::string &id : ids)
                quests.GiveWay(isPlayedHere ? quests.present : quests.own, id);
            continue;
        }
        const bool isOwn = IsFurtherHere(quests, event, ids, countsRuns);
        const auto leavingOf = [isOwn](const BothStates &part) { return isOwn ? part.present : part.own; };
        const auto stayingOf = [isOwn](const BothStates &part) { return isOwn ? part.own : part.present; };
        const int64_t round = RoundOf(stayingOf(quests.At(event)));
        for (const std::string &id : ids) {
            const BothStates quest = quests.At(id);
            const Dictionary leaving = leavingOf(quest), staying = stayingOf(quest);
            if (RoundOf(leaving) == RoundOf(staying)) {
                KeepMarks(leaving, staying);
                // Passes that would be lost with the discarded quest are kept for the next season, or for the current
                // one if no pass has opened it yet.
                const int64_t passes = PassesLeft(leaving, passesOnBoth > 0 ? staying : nullptr, quest.former);
                if (const Dictionary waiting = passes > 0 ? MakeAt(states.present, SeasonPasses::PAID_AHEAD) : nullptr)
                    waiting.Set(id, NumberIn(waiting, id) + passes);
            }
            quests.GiveWay(leavingOf(quests), id);
        }
        TakePrices(paid, leavingOf(paid), ids, round, prices);
    }
    return prices;
}

}
