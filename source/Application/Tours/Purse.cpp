/*
 * Measures what the player gains or loses between taps, and gives tours the steps that claim
 * rewards and the condition that checks the gains. Remember stores copies of the player's state in
 * the tour's memory before a tap; ChangesSince later subtracts such a copy from the current state,
 * and Compare holds the result against the goods written in the tour. The claiming steps tap a
 * reward popup away first, then compare, and at last call Remember, so that the next check starts
 * from the new state.
 */
#include "Application/Tours/Purse.h"

#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "GameServices/Client.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

namespace {

using Norvex::Services;

using Goods = std::map<std::string, int64_t>;

// Returns 0 if the branch, the key or the field is missing, so that something the player never had
// counts as none.
int64_t NumberIn(const Dictionary &state, std::string_view branch, const std::string &key, std::string_view field) {
    return Lenient<int64_t>(DictionaryAt(DictionaryAt(state, branch), key), field).value_or(0);
}

// Returns what the player has gained and lost since he had this state.
Goods ChangesSince(const Dictionary &before) {
    const Dictionary state = Services::Client()->State();
    Goods changes;
    if (const Dictionary wallet = DictionaryAt(state, "wallet")) {
        // The soft and the hard amount of a currency are added up under one key, so moving an
        // amount from one to the other is no change.
        for (const auto &[key, record] : wallet)
            for (const std::string_view kind : {"soft", "hard"})
                changes[std::string(key)] += NumberIn(state, "wallet", std::string(key), kind) -
                                             NumberIn(before, "wallet", std::string(key), kind);
    }
    // Timed rewards are compared in whole minutes, since their ends may have moved by some seconds.
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    for (const TimedReward *reward : Norvex::ServiceRef<Norvex::IRewardService>()->GetRewards<TimedReward>()) {
        // An end in the past, or a missing one, counts as now, so time that had run out before
        // isn't taken for a loss or a gain.
        const auto end = [&](const Dictionary &tree) {
            return std::max(NumberIn(tree, "timebox", reward->Key(), "endTime"), now);
        };
        // Adding 30 seconds rounds a gain to the nearest minute: 1795 more seconds give 1825 / 60
        // = 30 minutes.
        changes[reward->Key()] += (end(state) - end(before) + 30) / 60;
    }
    // Compare tests whole maps for equality, so a key with a zero would make "nothing" and other
    // goods differ.
    std::erase_if(changes, [](const auto &change) { return change.second == 0; });
    return changes;
}

// Whether ChangesSince can notice a gain of this reward: it is a currency in the wallet or a timed
// reward.
bool IsInPurse(const std::string &key) {
    const Dictionary wallet = DictionaryAt(Services::Client()->State(), "wallet");
    return (wallet && wallet.Has(key)) ||
           dynamic_cast<const TimedReward *>(Norvex::ServiceRef<Norvex::IRewardService>()->GetReward(key));
}

// Reads "50 Coins, 3 SpoonBooster" into {Coins: 50, SpoonBooster: 3}, and "nothing" into an empty
// map. Counts may be negative for losses.
Goods ReadGoods(std::string_view text) {
    Goods goods;
    for (const std::string &part : text == "nothing" ? std::vector<std::string>() : Split(text, ',')) {
        const std::vector<std::string> words = Split(Trim(part), ' ');
        const std::optional<int64_t> count = TryParse<int64_t>(words[0]);
        if (!count || words.size() != 2)
            throw TourFailure("Goods are written as 50 Coins, not as " + part);
        goods[words[1]] = *count;
    }
    return goods;
}

// Writes goods the way ReadGoods reads them, in the order of their keys, so a failure message can
// be pasted into a tour.
std::string TextOf(const Goods &goods) {
    std::vector<std::string> parts;
    for (const auto &[key, count] : goods)
        parts.push_back(Format("{0} {1}", count, key));
    return parts.empty() ? "nothing" : Join(", ", parts);
}

// Two remembered states of the player: before the last tap and, in case that tap has changed nothing, before the latest
// one that did.
constexpr std::string_view atLastTap = "atLastTap", beforeLastChange = "beforeLastChange";

// The changes must match exactly: a further gain that the tour doesn't name is an objection too.
Objection Compare(const Goods &changes, const TourArguments &with) {
    return Unless(changes == ReadGoods(with[0]), "He has got " + TextOf(changes));
}

Objection HasGot(Tour &tour, const TourArguments &with) {
    return Compare(ChangesSince(tour.Memory("purse")[atLastTap].AsDictionary()), with);
}

// --- The popups of rewards ---

const Norvex::AbstractPopup *RewardPopup() {
    // A reward popup is known by the type of its configuration, which ClaimWhatIsShown relies on
    // when it casts that configuration.
    const Norvex::AbstractPopup *popup = Services::Popup()->CurrentPopup();
    const bool isOne = popup && dynamic_cast<const Norvex::UnifiedRewardPopupConfig *>(popup->Config().get());
    return isOne ? popup : nullptr;
}

// Returns the button that opens or takes the next reward; null once all rewards are taken.
SceneObject *ButtonForNextReward() {
    const Norvex::AbstractPopup *popup = RewardPopup();
    if (!popup || popup->Hiding())
        return nullptr;
    for (const std::string_view name :
         {"UnifiedRewards/Open", "UnifiedRewards/Claim", "MajorRewards/Tap", "GiftRewards/Tap"})
        if (const auto shown = Sight::FindShown(name); !shown.empty())
            return shown.front();
    return nullptr;
}

// Taps one button after another, since a popup may show its rewards in several stages. A button
// that is still covered or moving is waited for.
void TapRewardsAway(Tour &tour) {
    while (ButtonForNextReward()) {
        tour.WaitUntil([] {
            SceneObject *button = ButtonForNextReward();
            return button ? Sight::AimAt(*button).obstacle : Objection();
        });
        // Looks the button up again, since the wait also ends when the button has vanished.
        if (SceneObject *button = ButtonForNextReward())
            Finger(tour).Tap(*Sight::AimAt(*button).point);
    }
    tour.WaitUntil([] { return Unless(!RewardPopup() || ButtonForNextReward(), "The rewards stay"); });
}

// Returns what the last tap has changed. If that is nothing, the tap may only have closed a popup, so returns what an
// earlier one has changed.
Goods LastChanges(Tour &tour) {
    const Dictionary purse = tour.Memory("purse");
    const Goods changes = ChangesSince(purse[atLastTap].AsDictionary());
    return changes.empty() ? ChangesSince(purse[beforeLastChange].AsDictionary()) : changes;
}

void Claim(Tour &tour, const TourArguments &with) {
    tour.WaitUntil([] { return Unless(ButtonForNextReward(), "No rewards are shown"); });
    TapRewardsAway(tour);
    if (const Objection objection = Compare(LastChanges(tour), with); !objection.empty())
        throw TourFailure(objection);
    Purse::Remember(tour);
}

void ClaimWhatIsShown(Tour &tour, const TourArguments &) {
    tour.WaitUntil([] { return Unless(ButtonForNextReward(), "No rewards are shown"); });
    Goods shown;
    // The rewards are read before the first tap, while the popup still exists.
    const auto &config = dynamic_cast<const Norvex::UnifiedRewardPopupConfig &>(*RewardPopup()->Config());
    // Rewards that ChangesSince can't notice are left out, and several entries of one key are
    // added up.
    for (const auto &entry : config.Rewards())
        if (entry->Reward && IsInPurse(entry->Reward->Key))
            shown[entry->Reward->Key] += entry->Reward->Quantity;
    if (shown.empty())
        throw TourFailure("None of this is in his purse: claim nothing, and look at his state");
    TapRewardsAway(tour);
    // Not const, because the lookup by key below adds a zero for goods that haven't changed.
    Goods changes = LastChanges(tour);
    // The player may have got more than was shown, such as from a level.
    if (std::ranges::any_of(shown, [&](const auto &goods) { return changes[goods.first] < goods.second; }))
        throw TourFailure(
            Format("The popup has shown {0}, but the player has got {1}", TextOf(shown), TextOf(changes)));
    Purse::Remember(tour);
}

const TourVocabulary purseWords(
    "What the player gets",
    {{"claim GOODS", "taps the popup of rewards away, and expects that his purse has last changed by just these",
      Claim},
     {"claim what is shown", "the same for prizes that are drawn, or that designers change", ClaimWhatIsShown}},
    {{"he has got GOODS",
      "since the last tap: reward keys, as in \"-900 Coins, 3 SpoonBooster\", or \"nothing\"; of timed ones "
      "the minutes",
      HasGot}});

}

void Purse::Remember(Tour &tour) {
    if (!Services::Client() || !Norvex::ServiceRef<Norvex::IRewardService>() || RewardPopup())
        return;
    const Dictionary purse = tour.Memory("purse");
    // Takes a copy of its own, so that later changes in the game can't alter what is remembered.
    const Dictionary now = Value(Services::Client()->State()).Clone().AsDictionary();
    // Example: he has 100 Coins at the first call, and a tap brings 50. The next call moves the
    // 100 to beforeLastChange and stores 150 as atLastTap. If the following tap only closes a
    // popup, nothing differs from 150, and LastChanges still finds the 50 by comparing with 100.
    if (!purse.Has(atLastTap))
        purse.Set(beforeLastChange, now);
    else if (!ChangesSince(purse[atLastTap].AsDictionary()).empty())
        purse.Set(beforeLastChange, purse[atLastTap]);
    purse.Set(atLastTap, now);
}

// Adds the soft and the hard coins. A state without a wallet gives nothing rather than 0, so that
// a caller can tell "not known yet" from "no coins".
std::optional<int64_t> Purse::Coins() {
    const Dictionary state = Services::Client() ? Services::Client()->State() : Dictionary();
    if (!DictionaryAt(state, "wallet"))
        return {};
    return NumberIn(state, "wallet", "Coins", "soft") + NumberIn(state, "wallet", "Coins", "hard");
}

}
