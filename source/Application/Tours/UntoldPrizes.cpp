/*
 * Finds prizes that would go unmentioned if the game ended at a bad moment. During the tour, Look
 * compares the client's list of unseen rewards with that of the last frame, and keeps a moment
 * once a new combination has lasted long enough to be saved. Check later plays on from each
 * moment, while an Audience notes what popups tell and what the game grants. All sides name prizes
 * through PrizeName, so they can be compared as plain text.
 */
#include "Application/Tours/UntoldPrizes.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Rewards/UnseenRewards.h"
#include "GameServices/Client.h"

#include <cstdio>
#include <map>

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// The quantity is part of the name: 5 and 10 of the same key are different prizes.
static std::string PrizeName(std::string_view key, int32_t quantity) { return Format("{0} {1}", quantity, key); }

static std::vector<std::string> NotedPrizes() {
    // Without a client, or without the entry in its state, there are no prizes.
    const auto client = Services::Client();
    const Dictionary state = client ? client->State() : nullptr;
    std::vector<std::string> prizes;
    for (const Value &record : Lenient<List>(state, UnseenRewards::STATE_KEY).value_or(List())) {
        const Dictionary reward = DictionaryAt(record.AsDictionary(), "reward");
        prizes.push_back(PrizeName(reward["key"].AsText(), Convert<int32_t>(reward["quantity"])));
    }
    // Sorting makes the same prizes equal in any order, both for the comparison in Look and in
    // `known`. Duplicates stay, as each must be told.
    std::ranges::sort(prizes);
    return prizes;
}

void UntoldPrizes::Look() {
    // The time after which a granted prize is on the disk.
    constexpr TimeSpan saving = TimeSpan::FromTicks(TimeSpan::TicksPerSecond / 10);
    // Check plays steps of the same tour. A moment added meanwhile would invalidate its loop over
    // `moments`.
    if (isChecking)
        return;
    const TimeSpan now = tour.Time().Monotonic();
    // Any change restarts the wait, so only a list that has stayed the same for a tenth of a
    // second is kept.
    if (std::vector<std::string> noted = NotedPrizes(); noted != prizes) {
        prizes = std::move(noted);
        since = now;
    }
    // The insertion comes last, so a combination that vanishes before it is saved isn't marked as
    // known and can still be kept later.
    if (prizes.empty() || now - since < saving || !known.insert(prizes).second)
        return;
    // The name takes the count before the insertion: the first moment is "untold-0".
    moments.push_back({Format("untold-{0}", moments.size()), tour.Origin(), prizes});
    tour.KeepMoment(moments.back().name);
}

bool UntoldPrizes::Check() {
    isChecking = true;
    bool isFine = true;
    // A mistake doesn't stop the loop, so one run reports all of them.
    for (const Moment &moment : moments)
        for (const int32_t days : {0, 1})
            if (const Objection objection = PlayOn(moment, TimeSpan::FromDays(days)); !objection.empty()) {
                std::fprintf(stderr, "%s\nIf the game ends here, and starts %s: %s\n\n", moment.line.c_str(),
                             days == 0 ? "at once" : "a day later", objection.c_str());
                isFine = false;
            }
    // Both runs of a moment start from its kept files, so these go only after the last run.
    for (const Moment &moment : moments)
        tour.Folder().Forget(moment.name);
    return isFine;
}

namespace {

// Notes the prizes that popups tell of.
class Audience final : public Target {
public:
    Audience() {
        Services::Event()->AddEventHandler<Norvex::PopupDisplayedEvent>(this, &Audience::OnDisplayed);
        Services::Event()->AddEventHandler<Norvex::RewardGrantedEvent>(this, &Audience::OnGranted);
    }
    ~Audience() { EndLife(); }

    size_t CountOf(const std::string &prize) const { return size_t(std::ranges::count(told, prize)); }
    // How often the game has granted this prize since the restart, for example by a chest that was waiting for its
    // event's end. These prizes may come with a popup or without one.
    size_t GrantedSince(const std::string &prize) const { return size_t(std::ranges::count(granted, prize)); }
    // Names timed rewards that have run out too early.
    Objection MissingMinutes() const {
        const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
        Objection missing;
        for (const auto &[key, end] : ends) {
            // Compares seconds: more time left than promised is fine, less is a mistake.
            const int64_t due = end - now, left = ServiceRef<Norvex::ITimeboxService>()->GetEvent(key)->TimeLeft();
            if (left < due)
                missing += Format("Of {0} there are {1} s left, not {2}. ", key, left, due);
        }
        return missing;
    }

private:
    void OnGranted(Norvex::RewardGrantedEvent &event) {
        if (event.Reward)
            granted.push_back(PrizeName(event.Reward->Key, event.Reward->Quantity));
    }
    void OnDisplayed(Norvex::PopupDisplayedEvent &event) {
        const auto *popup = dynamic_cast<const Norvex::UnifiedRewardPopupConfig *>(event.PopupConfig.get());
        // A popup of another kind gives an empty list, so nothing is noted for it.
        for (const auto &entry : popup ? popup->Rewards() : Norvex::UnifiedRewardPopupConfig::RewardList()) {
            const Norvex::RewardModel &reward = *entry->Reward;
            told.push_back(PrizeName(reward.Key, reward.Quantity));
            if (!dynamic_cast<const TimedReward *>(ServiceRef<Norvex::IRewardService>()->GetReward(reward.Key)))
                continue;
            const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
            // The quantity counts minutes. The first popup for a key starts from now and later
            // ones add to it: 5 minutes told at 1000 may end at 1300, and 5 more make it 1600.
            ends.try_emplace(reward.Key, now).first->second += 60 * int64_t(reward.Quantity);
        }
    }

    // One entry for each time, so that repeated prizes can be counted.
    std::vector<std::string> told, granted;
    // The earliest time at which each timed reward may end.
    std::map<std::string, int64_t> ends;
};

}

Objection UntoldPrizes::PlayOn(const Moment &moment, TimeSpan later) {
    // Goes through the vocabulary like a line of a script, so the texts below must fit its
    // patterns.
    const auto play = [this](std::string_view text) {
        const auto step = TourVocabulary::ReadStep(text);
        step.phrase->play(tour, step.arguments);
    };
    try {
        tour.ReturnTo(moment.name, later);
        if (!tour.SwitchesNothingOff())
            play("only UnclaimedRewards comes by itself");
        play("start up to the title");
        // Must exist before the waits below, as it hears only popups displayed from now on.
        const Audience audience;
        // Waits twice, since some prizes come only with an answer of the backend.
        for (int round = 0; round < 2; ++round) {
            play("wait 5s");
            play("go on through at most 99 popups");
        }
        Objection objection = audience.MissingMinutes();
        // The set visits each name once; how often it is due is counted in the full list.
        for (const std::string &prize : std::set(moment.prizes.begin(), moment.prizes.end())) {
            const size_t count = audience.CountOf(prize), due = size_t(std::ranges::count(moment.prizes, prize));
            // With 1 due and 1 granted since the restart, 1 or 2 times are right, while 0 or 3 are
            // a mistake.
            if (count < due || count > due + audience.GrantedSince(prize))
                objection += Format("{0} is told {1} times, not {2}. ", prize, count, due);
        }
        return objection;
    } catch (const Error &failure) {
        // A step that fails counts as an objection too, so Check goes on with the next run.
        return failure.Message();
    }
}

}
