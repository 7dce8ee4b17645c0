/*
 * Runs an advert from the choice of its placement to the callback. SetPlacement merges the
 * configuration that fits the player and hands it to the placement's handler, which then answers
 * for eligibility and grants the rewards. Play reports the click, the request and the response,
 * and leaves the showing to the subclass or, in debug mode, to a simulated result. Both ways end
 * in Finalize, which forgets the placement before it calls back. The current placement, its
 * handler and the callback are shared by these steps, so OnRewarded has to come before Finalize.
 */
#include "Game/Adverts/AbstractVideoAdService.h"

#include "Game/Events/AdEvents.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

AbstractVideoAdService::AbstractVideoAdService(const Handlers &handlers)
    : typedLogger(Services::GetLogger<AbstractVideoAdService>()) {
    for (const Ref<AbstractVideoAdPropertyHandler> &handler : handlers) {
        if (!handler)
            continue;
        // The authored handler stays unchanged, since Initialize and Reset work on the copy. For a
        // placement that is already there, emplace keeps the first handler and reports false.
        const auto [copy, isNew] = propertyHandlers.emplace(handler->Placement(), CopyOf(*handler));
        if (!isNew)
            throw DuplicateKeyError(handler->Placement());
        // In Reset, some handlers begin to listen to the game's events. They need these even before their placement is
        // first chosen.
        copy->second->Reset();
    }
}

// Separate from the base constructor because Initialize and GetPlatform are virtual: during that
// constructor, a subclass's overrides wouldn't be reached.
void AbstractVideoAdService::Begin() {
    try {
        Initialize();
    } catch (...) {
        CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
    }
}

void AbstractVideoAdService::Initialize() {
    platform = GetPlatform();
    config = Services::Config()->Get<VideoAdsConfigV2>();
}

std::string AbstractVideoAdService::GetPlatform() const {
    if constexpr (Platform::IsIOS)
        return std::string(IOS);
    // Amazon is told apart only within an Android build.
    if constexpr (Platform::IsAndroid)
        return std::string(Platform::IsAmazon ? AMAZON : ANDROID);
    return {};
}

// --- The placement ---

void AbstractVideoAdService::SetPlacement(std::string_view placement, bool refreshProperties) {
    // The old handler and callback go before any check. If the placement is unknown, inactive or
    // not meant for the player, no handler is left and IsUserEligible refuses, though the
    // placement's name stays set.
    currentPlacement = placement;
    currentHandler = nullptr;
    callback = nullptr;
    const VideoAdsConfigV2::Placement *configured = config ? config->TryGetPlacement(placement) : nullptr;
    const std::optional<AdConfig> adConfig =
        configured && configured->Active ? GetAdConfigFromPlacement(*configured) : std::nullopt;
    if (!adConfig)
        return;
    currentHandler = GetHandler(placement);
    if (!currentHandler)
        return;
    // A copy, taken before Initialize overwrites the properties. On the first choice there is
    // nothing to keep, so the configured ones are used even without refreshProperties. The handler
    // is reset and gets the current global limit either way.
    const std::optional<VideoAdsConfigV2::Properties> kept =
        refreshProperties ? std::nullopt : currentHandler->Properties();
    currentHandler->Initialize(kept.value_or(adConfig->Properties),
                               config->TryGetGlobalLimit(currentHandler->VideoType()));
}

// Starts from the default and applies each matching variation to the result so far. Gives nothing
// if there is no default, or if neither it nor a variation matches the player.
std::optional<AbstractVideoAdService::AdConfig>
AbstractVideoAdService::GetAdConfigFromPlacement(const VideoAdsConfigV2::Placement &placement) const {
    if (!placement.Default)
        return std::nullopt;
    std::vector<const AdConfig *> matching;
    for (const auto &[name, variation] : placement.Variations) {
        if (DoesConfigMatchPlayer(variation))
            matching.push_back(&variation);
    }
    AdConfig result = placement.Default->Clone();
    // One matching variation is enough: the default's own targeting counts only when there is
    // none.
    if (matching.empty() && !DoesConfigMatchPlayer(result))
        return std::nullopt;
    // Ascending, so with orders 5 and 1, the variation with 1 is applied first and the one with 5
    // on top of it. Equal orders keep their sequence from Variations.
    std::ranges::stable_sort(matching, {}, &AdConfig::Order);
    for (const AdConfig *variation : matching)
        result = VideoAdsConfigV2::Placement::ApplyVariation(result, *variation);
    return result;
}

AbstractVideoAdPropertyHandler *AbstractVideoAdService::GetHandler(std::string_view placement) {
    // An empty name stands for the current placement. The search covers every handler, chosen or
    // not.
    const auto found = propertyHandlers.find(placement.empty() ? std::string_view(currentPlacement) : placement);
    return found == propertyHandlers.end() ? nullptr : found->second.get();
}

void AbstractVideoAdService::ClearPlacement() {
    currentPlacement.clear();
    currentHandler = nullptr;
}

std::string AbstractVideoAdService::GetPlacementZone(std::string_view placement) const {
    // Without a configuration, this is a placeholder iterator. The next test checks config first,
    // so the placeholder is never compared.
    const auto zone = config ? config->Zones.find(platform) : decltype(config->Zones.end())();
    if (!config || zone == config->Zones.end())
        return {};
    const auto name = zone->second.find(placement);
    return name == zone->second.end() ? "" : name->second;
}

// --- Playing an advert ---

void AbstractVideoAdService::Play(Delegate<void(bool success)> newCallback) {
    callback = std::move(newCallback);
    DispatchAdButtonClicked();
    DispatchAdRequestEvent();
    // In debug mode the reported availability is the result to be simulated, and the subclass
    // isn't asked.
    const bool isAvailable = debugSkipAdEnabled ? debugSkipAdSucceed : IsAdAvailable();
    DispatchAdResponseEvent(isAvailable);
    // A simulated failure goes on to DebugSkipVideo, which passes it to Finalize.
    if (!isAvailable && !debugSkipAdEnabled)
        return Finalize(false);
    // Done while the placement is still chosen: DebugSkipVideo clears it through Finalize.
    if (ShouldRecordVideoPlayed())
        RecordVideoPlayed();
    if (debugSkipAdEnabled)
        DebugSkipVideo(debugSkipAdSucceed);
    else
        PlayVideo();
}

void AbstractVideoAdService::DebugSkipVideo(bool success) {
    // Only adverts of the reward type grant anything. This has to precede Finalize, after which
    // there is no handler to grant the rewards.
    if (success && currentHandler && currentHandler->VideoType() == VideoAdsType::REWARD)
        OnRewarded();
    Finalize(success);
}

void AbstractVideoAdService::OnRewarded() {
    DispatchAdRewardedEvent();
    GrantAndProcessReward();
    Services::Sound()->RestartMusic();
}

void AbstractVideoAdService::GrantAndProcessReward() {
    if (currentHandler)
        currentHandler->GrantRewards();
}

void AbstractVideoAdService::Finalize(bool success) {
    // Clearing first lets the callback choose another placement without losing it again. The
    // exchange moves the callback out of the member before the call, so a SetPlacement inside it,
    // which resets the member, doesn't destroy the delegate that is running.
    ClearPlacement();
    std::exchange(callback, {})(success);
}

// --- Analytics ---

void AbstractVideoAdService::DispatchAdButtonClicked() {
    AppItemClickedEvent event;
    event.itemID = AnalyticsId();
    event.Identifier = currentPlacement + AnalyticsSuffix();
    Services::Event()->Dispatch(event);
}

void AbstractVideoAdService::DispatchAdButtonShowed() {
    AppItemShowedEvent event;
    // Here the item is the placement itself. In the click event, the item is the provider and the
    // placement goes into Identifier.
    event.itemID = currentPlacement + AnalyticsSuffix();
    Services::Event()->Dispatch(event);
}

void AbstractVideoAdService::DispatchAdRequestEvent() {
    AdRequestEvent event;
    event.itemID = AnalyticsId();
    Services::Event()->Dispatch(event);
}

void AbstractVideoAdService::DispatchAdResponseEvent(bool available) {
    AdResponseEvent event;
    event.itemID = AnalyticsId();
    event.Success = available;
    Services::Event()->Dispatch(event);
}

void AbstractVideoAdService::DispatchAdRewardedEvent() { Services::Event()->Dispatch<AdRewardedEvent>(); }

// --- For developers ---

std::vector<std::string> AbstractVideoAdService::GetTargetingFailureReasons(const AdConfig &) const {
    return {"Override this method in derived class to provide detailed reasons"};
}

AbstractVideoAdService::TargetingDebugInfo
AbstractVideoAdService::GetTargetingDebugInfo(std::string_view placement) const {
    TargetingDebugInfo info;
    const VideoAdsConfigV2::Placement *configured = config ? config->TryGetPlacement(placement) : nullptr;
    // Without a default, the info stays empty with DefaultMatches false, just as
    // GetAdConfigFromPlacement gives no configuration then.
    if (!configured || !configured->Default)
        return info;
    // Active isn't looked at, so a placement can match here and still get no handler from
    // SetPlacement.
    info.DefaultMatches = DoesConfigMatchPlayer(*configured->Default);
    if (!info.DefaultMatches)
        info.Reasons["default"] = GetTargetingFailureReasons(*configured->Default);
    for (const auto &[key, variation] : configured->Variations) {
        const std::string name = key.empty() ? "unnamed" : key;
        const bool matches = DoesConfigMatchPlayer(variation);
        (matches ? info.Matching : info.Failing).push_back(name);
        if (!matches)
            info.Reasons[name] = GetTargetingFailureReasons(variation);
    }
    return info;
}

void AbstractVideoAdService::Describe(TypeDescription<AbstractVideoAdService> type) {
    type.Interface<IVideoAdService>().Abstract();
}
DESCRIBED_TYPE(AbstractVideoAdService, "Tarrowby.AbstractVideoAdService")

}
