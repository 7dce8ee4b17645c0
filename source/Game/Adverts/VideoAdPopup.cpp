/*
 * Prepares an advert popup: Setup hides the skip button if there is one, schedules its appearance,
 * and then has the subclass display the advert through DisplayVideoAd.
 */
#include "Game/Adverts/VideoAdPopup.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool VideoAdPopup::Setup() {
    // Setup stops the earlier delay first, so that one left from a previous setup can't show the
    // button too soon.
    timeout.Stop();
    if (skipButton) {
        skipButton->SetActive(false);
        const auto *settings = Services::Config()->Get<IVideoAdsConfig>();
        timeout = Services::Async()->AfterDelay(settings ? float(settings->TimeoutDuration()) : 0,
                                                Delegate(this, &VideoAdPopup::ShowSkipButton));
    }
    DisplayVideoAd();
    return true;
}

void VideoAdPopup::Describe(TypeDescription<VideoAdPopup> type) {
    type.Base<BasePopup>().Abstract().Fields<&VideoAdPopup::skipButton>();
}
void VideoAdPopupConfig::Describe(TypeDescription<VideoAdPopupConfig> type) { type.Base<PopupConfig>(); }
DESCRIBED_TYPE(VideoAdPopup, "Tarrowby.VideoAdPopup")
DESCRIBED_TYPE(VideoAdPopupConfig, "Tarrowby.VideoAdPopupConfig")

}
