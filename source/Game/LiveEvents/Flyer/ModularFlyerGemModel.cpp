/*
 * Derives a flyer's state from its user event and keeps count of its automatic popups. PopupShown
 * saves the count and the app start, which the popup validator reads before the next automatic
 * opening. GetAnalyticsData gathers what both popup and badge report.
 */
#include "Game/LiveEvents/Flyer/ModularFlyerGemModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Player/User.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

PlayerFacingStates ModularFlyerGemModel::CurrentState() const {
    // InProgress alone is not enough: with no time left, or with the end time reached, the flyer
    // counts as ended.
    const bool isRunning = GemUserEvent()->State == GemUserEventState::InProgress && TimeLeft() > 0 && !IsOver();
    return isRunning ? PlayerFacingStates::PROGRESS : PlayerFacingStates::END;
}

void ModularFlyerGemModel::PopupShown(bool isAutoPopup) {
    if (!isAutoPopup)
        return;
    SetNumAutoPopup(NumAutoPopup() + 1);
    // Without a user the opening still counts towards the limit, but the previous session stays as
    // it was.
    if (const ServiceRef<User> user; user)
        SetPreviousAutoPopupSession(user->Sessions().SessionCount());
}

void ModularFlyerGemModel::OnTimerComplete(const Action &callback) { Client().Complete(*this, callback, callback); }

const std::map<std::string, std::string> &ModularFlyerGemModel::GetAnalyticsData() {
    analyticsData["analytics_id"] = AnalyticsId();
    analyticsData["type"] = EventType();
    // With a link set, the outcome is written anew at each call, as text because the map holds
    // strings.
    if (const std::string link = DeepLinkKey(); !link.empty()) {
        analyticsData["deeplink"] = link;
        analyticsData["deeplinkSuccess"] = DidDeepLink ? "True" : "False";
    }
    return analyticsData;
}

// The names and types have to match those that the class's getters pass to ConfigData.
void ModularFlyerGemModel::Describe(TypeDescription<ModularFlyerGemModel> type) {
    type.Base<AbstractGemModel>().Mark(
        EventSettings()
            .Has<bool>("timerOn")
            .Has<int32_t>("maxAutoPopup", "cooldownSessions")
            .Has<std::string>("analyticsId", "popupTitleText", "popupTitleTextV0", "popupBodyText", "popupBodyTextV0",
                              "popupBodyTextV1", "popupBannerColor", "popupSprite", "popupTokenText",
                              "popupTokenTextV0", "badgeText", "badgeTextV0", "badgeTextBackgroundColor", "badgeSprite",
                              "badgeAnimation", "badgeTokenText", "deepLinkKey"));
}
DESCRIBED_TYPE(ModularFlyerGemModel, "Tarrowby.ModularFlyerGemModel")
DESCRIBED_TYPE(ModularFlyerEventGemModel, "Tarrowby.ModularFlyerEventGemModel")
DESCRIBED_TYPE(ModularFlyerSaleGemModel, "Tarrowby.ModularFlyerSaleGemModel")

}
