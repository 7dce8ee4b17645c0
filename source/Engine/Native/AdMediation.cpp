/*
 * Connects the native advert library with the game. The native side reports through Announce,
 * which passes each callback on to listeners as a signal, and the game reaches the library through
 * Plugin.
 */
#include "Engine/Native/AdMediation.h"

#include "Engine/Native/FindPlugin.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"

namespace Norvex {

static constinit ProcessWide<AdMediation> theAdMediation;

AdMediation &AdMediation::Current() { return theAdMediation.Get(); }

IAdMediationPlugin *AdMediation::Plugin() {
    // While no plugin is found, each call searches again; once found, it is kept.
    if (!plugin)
        plugin = FindPlugin<IAdMediationPlugin>();
    return plugin.get();
}

std::string_view AdCallback::Name() const {
    // Indexed by Kind, so the order must match the enum's.
    static constexpr std::string_view names[] = {
        "Loaded",  "LoadFailed",    "Displayed",      "DisplayFailed",     "Hidden",
        "Clicked", "AdRevenuePaid", "ReceivedReward", "ExpiredAdReloaded", "AdReviewCreativeIdGenerated"};
    return names[size_t(kind)];
}

std::string AdCallback::Details() const {
    if (kind == Kind::LoadFailed || kind == Kind::DisplayFailed)
        return error;
    if (kind == Kind::ReceivedReward)
        return Format("{0} {1}", rewardAmount, rewardLabel);
    return Format("{0} of {1}, creative {2}, placement {3}, ${4}", info.AdFormat, info.NetworkName,
                  info.CreativeIdentifier, info.Placement, info.Revenue);
}

void AdMediation::Announce(const AdCallback &callback) {
    // Listeners for interstitials are told before those for general callbacks. Rewarded adverts
    // raise only the general signal.
    if (callback.kind == AdCallback::Kind::Displayed && callback.info.AdFormat == AdInfo::INTERSTITIAL)
        AnnounceInterstitial();
    OnAdCallback.Raise(callback);
}

}
