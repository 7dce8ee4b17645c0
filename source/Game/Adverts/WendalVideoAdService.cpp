/*
 * Decides whether an ad config suits the player, and builds rows of adverts on a base service that
 * plays single ones. Play keeps the caller's callback and puts its own in its place; after the
 * first advert a popup offers the others, which OnPlayNextAd starts, and OnExitAdSequence finally
 * calls the caller. The methods share sequenceStepIndex: 0 for the first advert, one more after
 * each, and -1 once the row has ended. Rewards and analytics read it, so it must not move on
 * before an advert's reward has been handled.
 */
#include "Game/Adverts/WendalVideoAdService.h"

#include "Game/Adverts/PlacementHandlers.h"
#include "Game/Adverts/SequentialAdsPopupConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/AdEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// The targeting and the statistics use the cached user without a check, so this must run before
// them.
void WendalVideoAdService::Initialize() {
    AbstractVideoAdService::Initialize();
    user = ServiceRef<Tarrowby::User>().Get();
}

// --- Targeting ---

struct WendalVideoAdService::Bound {
    std::string_view failure;
    std::optional<int32_t> bound;
    int32_t value;
    bool (*admits)(int32_t value, int32_t bound);

    // A bound that is null or below 1 restricts nobody.
    bool Fails() const { return bound && *bound >= 1 && !admits(value, *bound); }
};

// One table serves both the decision and the failure texts, so the two can't disagree. The level
// bounds exclude the bound itself: with AfterLevel 10, level 10 fails and 11 passes. The others
// include it: with MinAge 3, an age of 3 passes.
std::vector<WendalVideoAdService::Bound> WendalVideoAdService::BoundsOf(const VideoAdsConfigV2::Target &target) const {
    constexpr auto isAbove = [](int32_t value, int32_t bound) { return value > bound; };
    constexpr auto isBelow = [](int32_t value, int32_t bound) { return value < bound; };
    constexpr auto isAtLeast = [](int32_t value, int32_t bound) { return value >= bound; };
    constexpr auto isAtMost = [](int32_t value, int32_t bound) { return value <= bound; };
    const int32_t level = user->UnlockedLevel();
    // Seconds become whole days, with the fraction cut off: 172799 seconds are 1 day, and 172800
    // are 2.
    const auto age = int32_t((DateTimeUtil::GetUnixTime() - user->Sessions().InstallDate()) / 86400);
    const int32_t attempts = CurrentLevelAttempts();
    return {{"Level too low: need >{0}, current={1}", target.AfterLevel, level, isAbove},
            {"Level too high: need <{0}, current={1}", target.BeforeLevel, level, isBelow},
            {"Account too young: need >={0} days, current={1}", target.MinAge, age, isAtLeast},
            {"Account too old: need <={0} days, current={1}", target.MaxAge, age, isAtMost},
            {"Level attempts too low: need >={0}, current={1}", target.MinLevelAttempt, attempts, isAtLeast},
            {"Level attempts too high: need <={0}, current={1}", target.MaxLevelAttempt, attempts, isAtMost}};
}

// Without a progression there are 0 attempts, so any effective MinLevelAttempt fails and any
// MaxLevelAttempt passes.
int32_t WendalVideoAdService::CurrentLevelAttempts() const {
    const auto *progression = user->GetComponent<ILevelProgressionManager>();
    return progression ? progression->Levels()[progression->CurrentLevel()].Attempts() : 0;
}

bool WendalVideoAdService::DoesConfigMatchPlayer(const AdConfig &adConfig) const {
    return std::ranges::none_of(BoundsOf(adConfig.Targeting), &Bound::Fails);
}

std::vector<std::string> WendalVideoAdService::GetTargetingFailureReasons(const AdConfig &adConfig) const {
    std::vector<std::string> reasons;
    for (const Bound &bound : BoundsOf(adConfig.Targeting)) {
        if (bound.Fails())
            reasons.push_back(Format(bound.failure, *bound.bound, bound.value));
    }
    return reasons;
}

// --- Adverts in a row: the first one is played as any other, then a popup offers the next ---

int32_t WendalVideoAdService::GetSequenceStepCount() {
    const auto *handler = GetHandler<BasePlacementHandler>();
    return handler ? handler->GetSequenceStepCount() : 0;
}

void WendalVideoAdService::Play(Delegate<void(bool success)> newCallback) {
    const auto *handler = dynamic_cast<const BasePlacementHandler *>(currentHandler.Get());
    if (handler && handler->IsSequenceEnabled() && GetSequenceStepCount() > 0) {
        sequenceStepIndex = 0;
        // Held until the row ends, so that the caller hears once about the whole row, not about
        // its first advert.
        onExitAdSequence = std::move(newCallback);
        newCallback = Delegate(this, &WendalVideoAdService::OnFirstSequenceAdWatchComplete);
    }
    if (!HasEarnedReward())
        return AbstractVideoAdService::Play(std::move(newCallback));
    // An earlier reward still waits for the player, so no advert is played, and this step counts as rewarded.
    RewardedSequenceSteps.insert(sequenceStepIndex);
    // Finalize calls OnRewarded for a success in a sequence. The step inserted above makes that
    // call return at once, so the reward isn't granted a second time.
    callback = std::move(newCallback);
    Finalize(true);
}

// The index moves on first, so it already names the step that the popup offers: 1 after the first
// advert. A forgiven failure ends the row here without a popup, though the caller is told of a
// success.
void WendalVideoAdService::OnFirstSequenceAdWatchComplete(bool success) {
    ++sequenceStepIndex;
    if (!success || WasWatchFailureIgnored || GetSequenceStepCount() < 2)
        return OnExitAdSequence(success);
    const auto popup = std::make_shared<SequentialAdsPopupConfig>();
    popup->OnPlayNextAd = Delegate(this, &WendalVideoAdService::OnPlayNextAd);
    // Closing and confirming the popup both end the row as a success, since its first advert has
    // been watched.
    popup->closeActions = popup->affirmativeActions = {Delegate(this, &WendalVideoAdService::OnExitAdSequenceSuccess)};
    // The watched advert counts, even if no further one can be offered.
    if (!Services::Popup()->DisplayImmediate(popup))
        OnExitAdSequenceSuccess();
}

void WendalVideoAdService::OnPlayNextAd(const OnAdUnavailable &onAdUnavailable,
                                        const OnAdWatchComplete &onAdWatchComplete) {
    if (!IsAdAvailable()) {
        LoadInterstitial();
        return onAdUnavailable();
    }
    // Calls the base directly, because this class's Play would set the index back to 0 and
    // overwrite the caller's stored callback. The lambda copies onAdWatchComplete, since the
    // reference may be gone when the advert ends. A forgiven failure is reported to the popup as a
    // failure.
    AbstractVideoAdService::Play({this, [this, onAdWatchComplete](bool success) {
                                      ++sequenceStepIndex;
                                      onAdWatchComplete(success && !WasWatchFailureIgnored);
                                  }});
}

void WendalVideoAdService::OnExitAdSequence(bool success) {
    // The index must be reset before ClearPlacement, which does nothing during a sequence.
    sequenceStepIndex = -1;
    ClearPlacement();
    RewardedSequenceSteps.clear();
    // Empties the member before the call, so that the callback can start a new row and its stored
    // callback isn't lost.
    std::exchange(onExitAdSequence, {})(success);
}

// Between the adverts of a row the placement has to stay, as the next advert and its rewards still
// need the handler.
void WendalVideoAdService::ClearPlacement() {
    if (!IsInSequence())
        AbstractVideoAdService::ClearPlacement();
}

// --- The end of an advert ---

void WendalVideoAdService::Finalize(bool success) {
    WasWatchFailureIgnored = false;
    auto *outOfMoves = dynamic_cast<OOMPlacementHandler *>(currentHandler.Get());
    const auto *settings = Services::Config()->Get<WendalSmallFeatureConfig>();
    // An advert that was closed early isn't a failure: it brings neither a message nor
    // forgiveness. The flag is read and cleared only if there was no success.
    const bool isFailure = !success && !std::exchange(wasClosedEarly, false);
    // Forgiveness needs all of these: a real failure, the out-of-moves handler, a reward video,
    // and the setting that allows it.
    const bool isForgiven = isFailure && outOfMoves && outOfMoves->VideoType() == VideoAdsType::REWARD && settings &&
                            settings->grantRewardsForOOMAdWatchFail;
    // A player who taps for a video and gets none is told so, and may try again.
    const bool isAskedFor = !currentHandler || currentHandler->VideoType() == VideoAdsType::REWARD;
    if (isFailure && !isForgiven && isAskedFor) {
        LoadInterstitial();
        // The daily wheel shows a message of its own instead.
        if (currentPlacement != WendalVideoAdsPlacements::EXS2)
            Services::Event()->Dispatch<NoVideoEvent>();
    }
    // The advert network may not have reported the reward, so it is granted here. In a sequence, OnRewarded does
    // nothing if this advert's reward has been granted already.
    if (isForgiven || (success && IsInSequence()))
        OnRewarded();
    if (isForgiven)
        outOfMoves->SetRewardsGrantedOnAdWatchFail(true);
    // Set before control passes to the base, since the callbacks of a sequence read it to tell a
    // forgiven failure from a true success.
    WasWatchFailureIgnored = isForgiven;
    AbstractVideoAdService::Finalize(success || isForgiven);
}

// In a sequence each step is rewarded once, whichever of the network's report and Finalize comes
// first. Outside a sequence the set isn't consulted.
void WendalVideoAdService::OnRewarded() {
    if (IsInSequence() && RewardedSequenceSteps.contains(sequenceStepIndex))
        return;
    AbstractVideoAdService::OnRewarded();
    RewardedSequenceSteps.insert(sequenceStepIndex);
}

// In a sequence the step's own rewards take the place of the base's handling. The index still
// names the advert just watched, so 1 grants those of the second step.
void WendalVideoAdService::GrantAndProcessReward() {
    if (!IsInSequence())
        return AbstractVideoAdService::GrantAndProcessReward();
    if (auto *handler = dynamic_cast<BasePlacementHandler *>(currentHandler.Get()))
        handler->GrantSequenceStepRewards(sequenceStepIndex);
}

// One view goes into two tallies: by placement, and by kind of advert if there is a handler to
// tell the kind.
void WendalVideoAdService::RecordVideoPlayed() {
    const Stats &stats = *user->GetComponent<Stats>();
    stats.AdViews().RecordAdView(currentPlacement, DateTimeUtil::GetUnixTime(), 1);
    if (currentHandler)
        stats.GlobalAdViews().RecordAdView(currentHandler->VideoType(), DateTimeUtil::GetUnixTime(), 1);
}

// --- Analytics ---

template <typename Event>
Event WendalVideoAdService::SequenceEvent() {
    // The index counts from 0 but the limit is a count, so the second advert of three reports 1
    // and 3. Without a suitable handler the rewards keep the event's default.
    Event event;
    event.itemID = AnalyticsId();
    event.SequenceStepIndex = sequenceStepIndex;
    event.SequenceStepLimit = GetSequenceStepCount();
    if (const auto *handler = dynamic_cast<const BasePlacementHandler *>(currentHandler.Get()))
        event.CurrentSequenceStepRewards = handler->GetSequenceStepRewards(sequenceStepIndex);
    return event;
}

void WendalVideoAdService::DispatchAdRequestEvent() { Services::Event()->Dispatch(SequenceEvent<TBAdRequestEvent>()); }

void WendalVideoAdService::DispatchAdResponseEvent(bool available) {
    auto event = SequenceEvent<TBAdResponseEvent>();
    event.Success = available;
    Services::Event()->Dispatch(event);
}

// Without a configuration there is no badge; with one, both the switch and a player who counts as
// a non-payer are needed.
bool AdsInterstitialsHelper::CanShowInterstitialsBadge() {
    const auto *config = Services::Config()->Get<VideoAdsConfigV2>();
    return config && config->adsInterstitialsEnabled &&
           ServiceRef<User>()->GetComponent<Stats>()->Purchase().AdsPayerType() == PayerType::NonPayer;
}

void WendalVideoAdService::Describe(TypeDescription<WendalVideoAdService> type) {
    type.Base<AbstractVideoAdService>().Abstract();
}
DESCRIBED_TYPE(WendalVideoAdService, "Tarrowby.WendalVideoAdService")

}
