#include "Engine/Native/AdMediation.h"

#include "Engine/Native/FindPlugin.h"
#include "Foundation/ProcessState.h"

namespace Norvex {

static constinit ProcessWide<AdMediation> theAdMediation;

AdMediation &AdMediation::Current() { return theAdMediation.Get(); }

IAdMediationPlugin *AdMediation::Plugin() {
    if (!plugin)
        plugin = FindPlugin<IAdMediationPlugin>();
    return plugin.get();
}

void AdMediation::Announce(const AdCallback &callback) {
    if (callback.kind == AdCallback::Kind::Displayed && callback.info.AdFormat == AdInfo::INTERSTITIAL)
        AnnounceInterstitial();
    OnAdCallback.Raise(callback);
}

}
