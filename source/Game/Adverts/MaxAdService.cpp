/*
 * Plays rewarded adverts and interstitials through the mediation library and turns its callbacks
 * into rewards, analytics events and an end result for the game. Initialize starts the library,
 * OnSdkInitialized asks for the first adverts, PlayVideo shows one, and OnAdCallback brings the
 * rest. A show ends through EndShow or OnAdDisplayFailed, and both go through Finalize. The reward
 * may come before or after the closing, so `shows` keeps each advert until it is over and no
 * longer awaits a reward. One timer, `patience`, limits each wait for the library.
 */
#include "Game/Adverts/MaxAdService.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Events/AdEvents.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Native/CrashReporter.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/IOstrelService.h"
#include "Engine/Social/FacebookSdk.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// The ad units used if the configuration names none.
static constexpr std::string_view usualRewardedUnit = "5c1e7a90b3d2f648";
static constexpr std::string_view usualInterstitialUnit = "9f04b6d8e27a13c5";

MaxAdService::MaxAdService(const Config &config) : WendalVideoAdService(config.propertyHandlers) { Begin(); }

// Needs the plugin. Initialize starts nothing without one, and the methods that load or show an
// advert check `initialized` before they come here.
IAdMediationPlugin &MaxAdService::Sdk() { return Require(AdMediation::Current().Plugin(), "ad mediation"); }

std::string MaxAdService::RewardedVideoAdUnit() const {
    // The usual unit replaces a missing value only. An empty string in the settings is used as it
    // is.
    return config->RewardedVideoAdUnit.Android.value_or(std::string(usualRewardedUnit));
}
std::string MaxAdService::InterstitialAdUnit() const {
    return config->InterstitialAdUnit.Android.value_or(std::string(usualInterstitialUnit));
}
AdTrackingState MaxAdService::AdTracking() const { return User().GetComponent<Stats>()->AdTracking(); }

// --- Initialisation ---

void MaxAdService::Initialize() {
    WendalVideoAdService::Initialize();
    // Comes before the library starts, so that records left by the last run are reported before
    // new adverts write theirs. It runs even if adverts are switched off.
    CheckForAbandonedAds();
    // `config` is tested first because IsBlacklisted reads it. If a condition fails,
    // OnSdkInitialized is never subscribed and `initialized` isn't set.
    if (config && config->enabled && !IsBlacklisted() && !IAgeGateService::IsKnownToBeUnderAge() &&
        AdMediation::Current().Plugin())
        StartSdk();
}

bool MaxAdService::IsBlacklisted() const {
    const std::string model = ToLower(Device::Model());
    // Only the model is turned to lower case, so the entries must be in lower case to match. A
    // part is enough: "ab-1" matches the model "AB-123". An empty entry would match every device.
    return std::ranges::any_of(config->blacklist,
                               [&](const std::string &part) { return model.find(part) != std::string::npos; });
}

void MaxAdService::PassOnPrivacyChoice() {
    namespace Compliance = Kelvane::ComplianceSdk;
    const auto compliance = Compliance::ComplianceService::Service();
    const Compliance::OptionMap choices =
        compliance ? compliance->ComplianceState()->ComplianceStatus() : Compliance::OptionMap();
    const auto sharing = choices.find(Compliance::ComplianceOption::DataSharing);
    // Without the compliance service, or without an answer about data sharing, the choice counts
    // as restricted.
    const bool isRestricted = sharing == choices.end() || sharing->second == Compliance::PermissionValue::Restricted;
    Sdk().setDoNotSell(isRestricted);
    // "LDU" asks Facebook for limited data use. The empty list lifts that again, so a player who
    // changes his mind is covered in both directions.
    AdSettings::SetDataProcessingOptions(isRestricted ? std::vector<std::string>{"LDU"} : std::vector<std::string>());
}

void MaxAdService::StartSdk() {
    // The privacy choice has to reach the library before it is initialised. The subscription below
    // repeats the step on each later change.
    PassOnPrivacyChoice();
    if (const auto compliance = Kelvane::ComplianceSdk::ComplianceService::Service())
        compliance->OnComplianceStateChanged.Add({this, [this](const auto &) { PassOnPrivacyChoice(); }});
    if (const ServiceRef<IOstrelService> device; device)
        Sdk().setUserId(device->GetOstrel());
    Sdk().setExtraParameter("disable_b2b_ad_unit_ids", InterstitialAdUnit());
    // Both subscriptions come before initializeSdk, so that not even an immediate answer is
    // missed.
    AdMediation::Current().OnAdCallback.Add(Delegate(this, &MaxAdService::OnAdCallback));
    AdMediation::Current().OnSdkInitialized.Add(Delegate(this, &MaxAdService::OnSdkInitialized));
    DispatchGameAdsEvent("SDKInitializing", EventDetails());
    // The handlers change `shows` and the other fields without a lock, so they rely on being
    // called on the main thread.
    Sdk().setInvokeEventsOnMainThread(true);
    Sdk().initializeSdk();
}

void MaxAdService::OnSdkInitialized(const AdSdkConfiguration &configuration) {
    // After a failure this is false, and LoadInterstitial returns without asking for anything. The
    // event is sent in both cases.
    initialized = configuration.IsSuccessfullyInitialized;
    DispatchGameAdsEvent("SDKInitialized", {.sdkConfiguration = &configuration});
    LoadInterstitial();
}

// Reports the adverts during which the program has ended.
void MaxAdService::CheckForAbandonedAds() {
    const AdTrackingState tracking = AdTracking();
    if (!tracking.HasPendingAd())
        return;
    const int64_t now = DateTimeUtil::GetUnixTime();
    for (const std::string &adUnit : tracking.GetAllPendingAdUnits()) {
        // Read before Clear, which drops the record. The record is cleared even if it holds no
        // data, so the unit doesn't turn up again at the next start.
        const std::optional<AdTrackingState::AdData> ad = tracking.GetAdData(adUnit);
        tracking.Clear(adUnit);
        if (!ad)
            continue;
        GameAdsEvent event;
        event.AdEvent = "AdAbandoned";
        event.AdType = ad->AdType.value_or("");
        event.AdProvider = ad->AdNetwork.value_or("");
        event.AdPlacement = ad->AdPlacement.value_or("");
        event.DspName = ad->AdDspName.value_or("");
        event.AdId = adUnit;
        // The gap counts from the display, or from the loading if no display time was stored.
        // Displayed at 1000 and found at 1600, it is 600. With only a load time of 900, it is 700
        // and display_timestamp is 0.
        event.AdValue = Dictionary{{"creative_identifier", ad->AdCreativeId.value_or("")},
                                   {"load_timestamp", ad->LoadTimestamp},
                                   {"display_timestamp", ad->DisplayTimestamp.value_or(0)},
                                   {"abandoned_timestamp", now},
                                   {"session_gap", now - ad->DisplayTimestamp.value_or(ad->LoadTimestamp)},
                                   {"sequence_step_index", ad->SequenceStepIndex},
                                   {"sequence_step_count", ad->SequenceStepCount}};
        if (const std::string id = ad->UniqueAdId.value_or(""); !id.empty())
            event.AdValue.Set("unique_ad_id", id);
        Services::Event()->Dispatch(event);
    }
    // One call after the loop covers all the records that were cleared.
    User().ApplyChanges();
}

// --- Availability ---

bool MaxAdService::IsUserEligible() {
    // Checks the age each time: after a sign-in as somebody else, the player may be a child.
    return currentHandler && initialized && !IAgeGateService::IsKnownToBeUnderAge() &&
           WendalVideoAdService::IsUserEligible();
}

bool MaxAdService::IsAdAvailable() {
    if (!currentHandler || !initialized)
        return false;
    // The setting holds back interstitials only; a rewarded advert just has to be ready.
    return IsInterstitial() ? config->adsInterstitialsEnabled && Sdk().isInterstitialReady(InterstitialAdUnit())
                            : Sdk().isRewardedAdReady(RewardedVideoAdUnit());
}

// Asks for both kinds of advert, in spite of its name. The two request flags keep a repeated call
// from asking twice. They stay set after a successful load, until Finalize or a failed load clears
// them.
void MaxAdService::LoadInterstitial() {
    if (!initialized)
        return;
    if (!interstitialLoadRequested && !Sdk().isInterstitialReady(InterstitialAdUnit())) {
        interstitialLoadRequested = true;
        Sdk().loadInterstitial(InterstitialAdUnit());
    }
    if (!rewardedAdLoadRequested && !Sdk().isRewardedAdReady(RewardedVideoAdUnit())) {
        // The second flag tells whether an answer is still due. Unlike the first, it is cleared as
        // soon as the advert has loaded, and OnAdLoadFailed uses it to spot a failure that nobody
        // asked for.
        rewardedAdLoadRequested = rewardedAdLoadInProgress = true;
        Sdk().loadRewardedAd(RewardedVideoAdUnit());
    }
}

// --- Showing an advert ---

void MaxAdService::PlayVideo() {
    if (!initialized)
        return;
    // Started again by EndShow or OnAdDisplayFailed, whichever ends this show.
    Services::Sound()->StopMusic();
    Services::Client()->Analytics().NotifyAdStarted();
    adStartTime = DateTimeUtil::GetUnixTime();
    adLength.reset();
    const bool isInterstitial = IsInterstitial();
    const std::string adUnit = isInterstitial ? InterstitialAdUnit() : RewardedVideoAdUnit();
    // The show keeps its own copy, since another placement may be chosen before the reward
    // arrives.
    const std::string placement = currentPlacement;
    // Written before the advert appears: if the program ends during the advert, the record stays
    // and CheckForAbandonedAds reports it at the next start.
    RecordDisplay(adUnit);
    // The entry and the timer are in place before the library is called, so a callback that comes
    // at once finds them. The last value says that a reward is awaited, which holds for rewarded
    // adverts alone.
    shows.push_back({adUnit, placement, !isInterstitial});
    Await(APPEARANCE_LIMIT, &MaxAdService::GiveUp);
    if (isInterstitial)
        Sdk().showInterstitial(adUnit, GetPlacementZone(placement), placement);
    else
        Sdk().showRewardedAd(adUnit, GetPlacementZone(placement), placement);
}

void MaxAdService::RecordDisplay(const std::string &adUnit) {
    const auto loaded = lastLoadedAds.find(adUnit);
    // Without details of the loaded advert there is nothing to record, and the advert is shown all
    // the same.
    if (loaded == lastLoadedAds.end())
        return;
    const AdInfo &info = loaded->second.AdInfo;
    AdTrackingState::AdData ad;
    ad.AdType = info.AdFormat;
    ad.AdNetwork = info.NetworkName;
    ad.AdCreativeId = info.CreativeIdentifier;
    ad.AdDspName = info.DspName;
    ad.AdPlacement = currentPlacement;
    ad.LoadTimestamp = loaded->second.LoadTimestamp;
    ad.SequenceStepIndex = GetSequenceStepIndex();
    ad.SequenceStepCount = GetSequenceStepCount();
    ad.UniqueAdId = loaded->second.UniqueAdId;
    AdTracking().RecordAdDisplay(adUnit, ad);
    User().ApplyChanges();
    DispatchGameAdsEvent("AdToBeDisplayed", {.info = &info, .uniqueAdId = loaded->second.UniqueAdId});
    // Flushed now because the program may end while the advert is on the screen.
    Services::Client()->Analytics().Flush();
}

// Goes on after the limit if the library says nothing: the game must not wait for ever.
void MaxAdService::Await(float limit, void (MaxAdService::*goOn)()) {
    // There is one timer for all waits, so a new wait replaces the one before.
    patience.Stop();
    patience = Patience::CallAfter(limit, {this, goOn});
}

void MaxAdService::GiveUp() {
    // A copy, because the handlers below lead to Finalize, which may erase the show that holds the
    // string while they still use their reference to it.
    const std::string adUnit = Shown()->adUnit;
    // An advert that has appeared is treated as closed, so it can still get its reward. One that
    // hasn't is treated as failed.
    if (Shown()->hasAppeared)
        OnAdHidden(adUnit, {});
    else
        OnAdDisplayFailed(adUnit, {});
}

void MaxAdService::Finalize(bool success) {
    interstitialLoadRequested = rewardedAdLoadRequested = false;
    // Noted first, since Shown() no longer finds the show once it is marked as over.
    const bool wasShown = Shown();
    if (wasShown)
        shows.back().isOver = true;
    // GiveUp expects a show on the screen, so its timer must not outlive the show.
    patience.Stop();
    // Gives back the taps that AwaitReward took. The reference is emptied at the same time, so
    // they are switched on once, and on the same event system that was switched off.
    if (const Ref<EventSystem> stopped = std::exchange(taps, {}))
        stopped->SetEnabled(true);
    if (success || wasClosedEarly)
        LoadInterstitial();
    WendalVideoAdService::Finalize(success);
    // If the failure to watch was ignored, this show stops waiting, so a reward that comes late
    // isn't paid for it.
    if (wasShown && WasWatchFailureIgnored)
        shows.back().awaitsReward = false;
    ForgetPaid();
    adStartTime.reset();
    adLength.reset();
}

// Drops the shows that are over and await nothing. A rewarded advert that was closed without its
// reward stays in the list, so that a late reward still finds its placement.
void MaxAdService::ForgetPaid() {
    std::erase_if(shows, [](const Show &show) { return show.isOver && !show.awaitsReward; });
}

void MaxAdService::PlayTestAd(std::string_view placement) {
    const std::string name(placement);
    const bool isRewardedReady = initialized && Sdk().isRewardedAdReady(RewardedVideoAdUnit());
    const bool isInterstitialReady = initialized && Sdk().isInterstitialReady(InterstitialAdUnit());
    // Reports whether either kind is ready. If both are, the rewarded advert is played.
    DispatchAdResponseEvent(isRewardedReady || isInterstitialReady);
    if (isRewardedReady || isInterstitialReady)
        shows.push_back(
            {isRewardedReady ? RewardedVideoAdUnit() : InterstitialAdUnit(), currentPlacement, isRewardedReady});
    if (isRewardedReady)
        Sdk().showRewardedAd(RewardedVideoAdUnit(), name, "");
    else if (isInterstitialReady)
        Sdk().showInterstitial(InterstitialAdUnit(), name, "");
    else
        Finalize(false);
}

// --- Callbacks of the library ---

void MaxAdService::OnAdCallback(const AdCallback &callback) {
    const std::string &adUnit = callback.adUnit;
    switch (callback.kind) {
    case AdCallback::Kind::Loaded:
        return OnAdLoaded(adUnit, callback.info);
    case AdCallback::Kind::LoadFailed:
        return OnAdLoadFailed(adUnit, callback.error);
    case AdCallback::Kind::Displayed:
        return OnAdDisplayed(adUnit, callback.info);
    case AdCallback::Kind::DisplayFailed:
        return OnAdDisplayFailed(adUnit, callback.info);
    case AdCallback::Kind::Hidden:
        return OnAdHidden(adUnit, callback.info);
    case AdCallback::Kind::Clicked:
        return DispatchGameAdsEvent("AdClicked", adUnit, callback.info);
    case AdCallback::Kind::RevenuePaid:
        return OnAdRevenuePaid(adUnit, callback.info);
    case AdCallback::Kind::ReceivedReward:
        return OnAdReceivedReward(callback);
    // These two change nothing in the service; the debug page can still log them.
    case AdCallback::Kind::ExpiredAdReloaded:
    case AdCallback::Kind::AdReviewCreativeIdGenerated:
        return;
    }
}

void MaxAdService::OnAdLoaded(const std::string &adUnit, const AdInfo &info) {
    if (adUnit == RewardedVideoAdUnit())
        rewardedAdLoadInProgress = false;
    LogAdEvent("on_ad_ready", info);
    // The 16 random bytes become 32 hex digits, which tell apart two loads of one unit within the
    // same second.
    std::array<uint8_t, 16> random;
    FillRandom(random);
    const int64_t now = DateTimeUtil::GetUnixTime();
    const std::string uniqueAdId = Format("{0}_{1}_{2}", adUnit, now, ToHex(random));
    // The id is passed along because `lastLoadedAds` still holds the unit's previous advert at
    // this point.
    DispatchGameAdsEvent("AdLoaded", {.info = &info, .uniqueAdId = uniqueAdId});
    lastLoadedAdNetwork = info.NetworkName;
    lastLoadedAdCreative = info.CreativeIdentifier;
    lastLoadedAds[adUnit] = {info, uniqueAdId, now};
}

// A failure neither ends the advert on the screen, nor withdraws one that the player is offered.
void MaxAdService::OnAdLoadFailed(const std::string &adUnit, const std::string &error) {
    if (adUnit == RewardedVideoAdUnit()) {
        // If the setting is on, a failure without a running load is dropped here and changes
        // neither flags nor records.
        if (config->ignoreMaxInternalAdLoadFailed && !rewardedAdLoadInProgress) {
            typedLogger.Info("Max: Ignoring unexpected adLoadFailed for {0}", adUnit);
            return;
        }
        rewardedAdLoadInProgress = false;
    }
    DispatchGameAdsEvent("AdLoadFailed", EventDetails());
    lastLoadedAdNetwork.clear();
    lastLoadedAdCreative.clear();
    lastLoadedAds.erase(adUnit);
    typedLogger.Info("Max: OnAdLoadFailed. {0}", error);
    // The record of an advert on the screen stays, so it is still reported if the program ends
    // during it.
    if (!Shown() || Shown()->adUnit != adUnit)
        AdTracking().Clear(adUnit);
    // Lets the next LoadInterstitial ask for both kinds again. No new attempt is made here.
    interstitialLoadRequested = rewardedAdLoadRequested = false;
}

void MaxAdService::OnAdDisplayed(const std::string &adUnit, const AdInfo &info) {
    // Only the first callback for a show counts. A repeated one neither moves the start of the
    // watched time nor extends the wait.
    if (Shown() && !std::exchange(Shown()->hasAppeared, true)) {
        Shown()->appearedAt = FrameTime::UnscaledSinceStart();
        // The wait for the appearance is over; from here the same limit applies to the closing.
        Await(APPEARANCE_LIMIT, &MaxAdService::GiveUp);
    }
    typedLogger.Info("Max: OnVideoOpened.");
    LogAdEvent("on_video_opened", info);
    DispatchGameAdsEvent("AdDisplayed", adUnit, info);
}

void MaxAdService::OnAdHidden(const std::string &adUnit, const AdInfo &info) {
    // The closing may be reported twice, for instance by GiveUp and then by the library. The
    // second report must not end the show again.
    if (!Shown() || Shown()->hasEnded)
        return;
    // Must come before `hasEnded` is set, because NoteTime leaves the time alone after that.
    Shown()->NoteTime();
    Shown()->hasEnded = true;
    // Measured before the event below is sent, which then carries it as ad_length.
    if (adStartTime && !adLength)
        adLength = int32_t(DateTimeUtil::GetUnixTime() - *adStartTime);
    Services::Client()->Analytics().NotifyAdCompleted();
    LogAdEvent("on_video_closed", info);
    DispatchGameAdsEvent("AdHidden", adUnit, info);
    // Cleared after the event, since GetUniqueAdId may need the record to find the advert's id.
    AdTracking().Clear(adUnit);
    // If the reward has already come, or none is due, the show ends at once. Otherwise the library
    // gets a little more time to send it.
    if (Shown()->awaitsReward)
        AwaitReward();
    else
        EndShow();
}

void MaxAdService::AwaitReward() {
    // Blocks taps while the game waits, so that the player can't act on a screen whose result is
    // still open. Finalize switches them on again.
    taps = EventSystem::Current();
    if (taps)
        taps->SetEnabled(false);
    Await(REWARD_LIMIT, &MaxAdService::EndShow);
}

void MaxAdService::EndShow() {
    // Reached after the closing, by the timer or by the reward. If the reward is still awaited by
    // now, the advert counts as closed early and the play as failed.
    wasClosedEarly = Shown()->awaitsReward;
    Finalize(!wasClosedEarly);
    Services::Sound()->RestartMusic();
}

void MaxAdService::OnAdDisplayFailed(const std::string &adUnit, const AdInfo &info) {
    if (!Shown())
        return;
    // Reset before the event is sent, so that it carries no length for an advert that wasn't seen.
    adStartTime.reset();
    adLength.reset();
    DispatchGameAdsEvent("AdDisplayFailed", adUnit, info);
    AdTracking().Clear(adUnit);
    // Balances the NotifyAdStarted of PlayVideo, as OnAdHidden does for an advert that was shown.
    Services::Client()->Analytics().NotifyAdCompleted();
    typedLogger.Error(
        "{0} Max: OnVideoInitFail adNetwork:{1} adUnit:{2} placement:{3} networkPlacement:{4} CreativeIdentifier:{5}",
        GS_AD_LOGGER_PREFIX, info.NetworkName, adUnit, info.Placement, info.NetworkPlacement, info.CreativeIdentifier);
    Services::Sound()->RestartMusic();
    Finalize(false);
}

// Pays a reward that arrives after the game has stopped waiting for it. LateVideoRewardEvent tells the window that
// offered the advert, which may still be open.
void MaxAdService::PayLate(const std::string &placement) {
    // Looks up the placement that showed the advert, which needn't be the current one. If it has
    // no handler, the reward is dropped.
    AbstractVideoAdPropertyHandler *handler = GetHandler(placement);
    if (!handler)
        return;
    DispatchAdRewardedEvent();
    handler->GrantRewards();
    LateVideoRewardEvent event;
    event.Placement = placement;
    Services::Event()->Dispatch(event);
}

// The latest advert that still awaits its reward: at `place`, or anywhere if `place` is empty or unknown to the game.
std::vector<MaxAdService::Show>::reverse_iterator MaxAdService::FindUnpaid(const std::string &place) {
    const auto isThere = [&](const Show &show) {
        return show.placement == place || GetPlacementZone(show.placement) == place;
    };
    // A name counts if it has a handler or fits a show in the list; otherwise it is ignored. With
    // an unpaid OOM followed by an unpaid WIN, "OOM" finds the first, while an empty name finds
    // WIN, the later one. A known name without an unpaid show finds nothing.
    const bool isNamed = !place.empty() && (GetHandler(place) || std::ranges::any_of(shows, isThere));
    return std::find_if(shows.rbegin(), shows.rend(),
                        [&](const Show &show) { return show.awaitsReward && (!isNamed || isThere(show)); });
}

void MaxAdService::Show::NoteTime() {
    // The time stands still once the advert has ended, so a late reward doesn't make it look
    // longer watched.
    if (!hasEnded)
        seenFor = FrameTime::UnscaledSinceStart() - appearedAt;
}

// Whether `info` just repeats the last reward, and isn't one for the advert `closed`. The two can look alike, so this
// goes by time: if `closed` was watched for less time than the last paid advert, it has earned nothing.
bool MaxAdService::IsToldAgain(const AdInfo &info, const Show &closed) const {
    // All three conditions must hold. If the last paid advert was watched for 30 seconds, an
    // advert closed after 5 has 5 < 29.5, so the reward is a repeat. One closed after 29.8 isn't
    // below 29.5, so it is paid.
    return FrameTime::UnscaledSinceStart() - lastReward.at < REWARD_LIMIT && info == lastReward.info &&
           closed.seenFor < lastReward.seenFor - 0.5f;
}

void MaxAdService::OnAdReceivedReward(const AdCallback &callback) {
    const auto show = FindUnpaid(callback.info.Placement);
    // The test for a repeat applies only to a show that is over. One that is still running takes
    // the reward as its own.
    if (show == shows.rend() || (show->isOver && IsToldAgain(callback.info, *show)))
        return;
    // Cleared before anything is paid, so a second callback can't find this show again.
    show->awaitsReward = false;
    // Brings the watched time up to date for a show that is still running, because the next line
    // stores it for later comparisons.
    show->NoteTime();
    lastReward = {FrameTime::UnscaledSinceStart(), callback.info, show->seenFor};
    typedLogger.Info("MaxAds: OnRewarded. {0}: {1}: {2}", callback.info.Placement, callback.rewardLabel,
                     callback.rewardAmount);
    DispatchGameAdsEvent("AdReceivedReward", callback.adUnit, callback.info);
    // The usual way needs the show to be running and its placement still to be the chosen one. In
    // any other case the reward goes to the handler of the show's own placement.
    if (!show->isOver && show->placement == currentPlacement)
        OnRewarded();
    else
        PayLate(show->placement);
    User().ApplyChanges();
    // May erase the entry behind `show`, so the iterator must not be used after this.
    ForgetPaid();
    // If the advert closed first, AwaitReward is still waiting, and the reward ends the show as a
    // success. If the reward came first, `hasEnded` is false and OnAdHidden ends the show later.
    if (Shown() && Shown()->hasEnded && !Shown()->awaitsReward)
        EndShow();
}

void MaxAdService::OnAdRevenuePaid(const std::string &adUnit, const AdInfo &info) {
    typedLogger.Info("Max: OnAdRevenuePaid impressionData = {0} {1} {2}", info.NetworkName, adUnit, info.Revenue);
    FirebaseCrashlytics::LogEvent("ad_impression", {{"ad_platform", "max"},
                                                    {"ad_source", info.NetworkName},
                                                    {"ad_unit_name", adUnit},
                                                    {"ad_format", info.AdFormat},
                                                    {"currency", "USD"},
                                                    {"value", info.Revenue}});
    DispatchGameAdsEvent("AdRevenuePaid", adUnit, info);
}

// --- Analytics ---

void MaxAdService::LogAdEvent(std::string_view name, const AdInfo &info) const {
    FirebaseCrashlytics::LogEvent(name, {{"ad_platform", "max"},
                                         {"ad_source", info.NetworkName},
                                         {"ad_unit_name", info.AdUnitIdentifier},
                                         {"ad_format", info.AdFormat},
                                         {"ad_creative", info.CreativeIdentifier},
                                         {"ad_placement", info.Placement}});
}

std::string MaxAdService::GetUniqueAdId(const std::string &adUnit) const {
    const auto loaded = lastLoadedAds.find(adUnit);
    // The last load comes first. A failed load removes that entry even while an advert of the unit
    // is on the screen, and then the tracked record still knows the id.
    if (loaded != lastLoadedAds.end() && !loaded->second.UniqueAdId.empty())
        return loaded->second.UniqueAdId;
    const auto tracked = AdTracking().GetAdData(adUnit);
    return tracked ? tracked->UniqueAdId.value_or("") : "";
}

void MaxAdService::DispatchGameAdsEvent(std::string_view name, const std::string &adUnit, const AdInfo &info) {
    DispatchGameAdsEvent(name, {.info = &info, .uniqueAdId = GetUniqueAdId(adUnit)});
}

void MaxAdService::DispatchGameAdsEvent(std::string_view name, const EventDetails &details) {
    // Without details an empty AdInfo stands in, so the fields below need no check.
    const AdInfo info = details.info ? *details.info : AdInfo();
    GameAdsEvent event;
    event.AdEvent = name;
    event.AdType = info.AdFormat;
    event.AdProvider = info.NetworkName;
    event.AdPlacement = currentPlacement;
    event.AdId = info.AdUnitIdentifier;
    event.DspName = info.DspName;
    // `applies` decides whether the key is set, but the value is worked out in either case. That
    // is why adLength is read with a fallback.
    const auto add = [&](std::string_view key, bool applies, const Value &value) {
        if (applies)
            event.AdValue.Set(key, value);
    };
    // Events such as "SDKInitializing", which have no details, leave AdValue unset unless the
    // length of an advert is known.
    if (details.info || details.sdkConfiguration || adLength || !details.uniqueAdId.empty()) {
        event.AdValue = Dictionary();
        add("revenue", info.Revenue > 0, info.Revenue);
        add("creative_identifier", !info.CreativeIdentifier.empty(), info.CreativeIdentifier);
        add("ad_length", adLength.has_value(), adLength.value_or(0));
        add("unique_ad_id", !details.uniqueAdId.empty(), details.uniqueAdId);
        if (const AdSdkConfiguration *sdk = details.sdkConfiguration) {
            // Indexed by the number of the geography, so the order must match that enum.
            static constexpr std::string_view geographies[] = {"Unknown", "Gdpr", "Other"};
            add("country_code", !sdk->CountryCode.empty(), sdk->CountryCode);
            add("consent_flow_user_geography", true, geographies[size_t(sdk->ConsentFlowUserGeography)]);
        }
    }
    Services::Event()->Dispatch(event);
}

void MaxAdService::Describe(TypeDescription<MaxAdService> type) {
    type.Base<WendalVideoAdService>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
void MaxServiceInstaller::SetConfigurationObject() {
    // Hands the installer's property handlers on in the Config that the constructor of
    // MaxAdService takes.
    Services().SetServiceConfigurationObject<IVideoAdService>(
        std::make_shared<MaxAdService::Config>(MaxAdService::Config{propertyHandlers}));
}
void MaxServiceInstaller::Describe(TypeDescription<MaxServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IVideoAdService, MaxAdService>>()
        .Fields<&MaxServiceInstaller::propertyHandlers>();
}
DESCRIBED_TYPE(MaxAdService, "Tarrowby.MaxAdService")
DESCRIBED_TYPE(MaxServiceInstaller, "Tarrowby.MaxServiceInstaller")

}
