#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/Flyer/IModularFlyerGemModel.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

// A flyer (content/events/flyer): an announcement, whose popup and badge are composed from its settings. Texts are set
// as text keys; the settings that end with "V0" and "V1" are their arguments. Pictures, colours and clips are set as
// keys of ModularFlyerAssets.
class ModularFlyerGemModel : public AbstractGemModel,
                             public IModularFlyerGemModel,
                             public Norvex::IPlayerFacingStateProvider,
                             public Norvex::ILowTimeProvider {
public:
    // Whether the popup's button has led somewhere when it was last tapped.
    bool DidDeepLink = false;

    // --- Settings ---

    std::string AnalyticsId() const { return Text("analyticsId"); }
    std::string PopupTitleText() const { return Text("popupTitleText"); }
    std::string PopupTitleTextV0() const { return Text("popupTitleTextV0"); }
    std::string PopupBodyText() const { return Text("popupBodyText"); }
    std::string PopupBodyTextV0() const { return Text("popupBodyTextV0"); }
    std::string PopupBodyTextV1() const { return Text("popupBodyTextV1"); }
    std::string PopupBannerColor() const { return Text("popupBannerColor"); }
    std::string PopupSprite() const { return Text("popupSprite"); }
    std::string PopupTokenText() const { return Text("popupTokenText"); }
    std::string PopupTokenTextV0() const { return Text("popupTokenTextV0"); }
    bool TimerOn() const { return ConfigData<bool>("timerOn", false); }
    int32_t MaxAutoPopup() const override { return ConfigData<int32_t>("maxAutoPopup", -1); }
    int32_t CooldownSessions() const override { return ConfigData<int32_t>("cooldownSessions", 0); }
    std::string BadgeText() const { return Text("badgeText"); }
    std::string BadgeTextV0() const { return Text("badgeTextV0"); }
    std::string BadgeTextBackgroundColor() const { return Text("badgeTextBackgroundColor"); }
    std::string BadgeSprite() const { return Text("badgeSprite"); }
    std::string BadgeAnimation() const { return Text("badgeAnimation"); }
    std::string BadgeTokenText() const { return Text("badgeTokenText"); }
    // Where the popup's button leads: see IDeepLinkManager.
    std::string DeepLinkKey() const { return Text("deepLinkKey"); }

    // --- Saved state ---

    int32_t NumAutoPopup() const override { return GetStateData<int32_t>(NUM_AUTO_POPUP, 0); }
    void SetNumAutoPopup(int32_t value) { SetStateData(NUM_AUTO_POPUP, value); }
    int32_t PreviousAutoPopupSession() const override { return GetStateData<int32_t>(PREVIOUS_AUTO_POPUP_SESSION, -1); }
    void SetPreviousAutoPopupSession(int32_t value) { SetStateData(PREVIOUS_AUTO_POPUP_SESSION, value); }
    bool BadgeClicked() const { return GetStateData<bool>(BADGE_CLICKED, false); }
    void SetBadgeClicked(bool value) { SetStateData(BADGE_CLICKED, value); }

    // --- The event ---

    virtual std::string EventType() const { return "Global"; }
    void Initialize(UserEvent userEvent) override {
        AbstractGemModel::Initialize(std::move(userEvent));
        cameTooLate = IsOver();
    }
    // Inactive if the game was started after the flyer's end.
    bool IsActive() const override { return AbstractGemModel::IsActive() && !(cameTooLate && IsOver()); }
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    Norvex::PlayerFacingStates CurrentState() const override;
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), Duration()); }

    // If the popup has opened by itself, counts it towards the limit, MaxAutoPopup.
    void PopupShown(bool isAutoPopup);
    // Completes the event. The callback runs whether that works or not.
    void OnTimerComplete(const Action &callback);
    // Returns the flyer's data for analytics. A deep link stays in it, even if it is later removed from the flyer's
    // settings.
    const std::map<std::string, std::string> &GetAnalyticsData();

    static void Describe(TypeDescription<ModularFlyerGemModel> type);

private:
    static constexpr std::string_view NUM_AUTO_POPUP = "numAutoPopup";
    static constexpr std::string_view PREVIOUS_AUTO_POPUP_SESSION = "previousAutoPopupSession";
    static constexpr std::string_view BADGE_CLICKED = "badgeClicked";

    std::string Text(std::string_view name) const { return ConfigData<std::string>(name, ""); }
    // Also true before the servers have told the time, so that nothing outdated is announced.
    bool IsOver() const {
        const auto &end = GemUserEvent()->EndsAt;
        return end && end->UnixMilliseconds() <= ServersTime::Now().UnixMilliseconds();
    }

    bool cameTooLate = false;
    std::map<std::string, std::string> analyticsData;
};

class ModularFlyerEventGemModel final : public ModularFlyerGemModel {
public:
    std::string EventType() const override { return "Event"; }
    static void Describe(TypeDescription<ModularFlyerEventGemModel> type) { type.Base<ModularFlyerGemModel>(); }
};
class ModularFlyerSaleGemModel final : public ModularFlyerGemModel {
public:
    std::string EventType() const override { return "Sale"; }
    static void Describe(TypeDescription<ModularFlyerSaleGemModel> type) { type.Base<ModularFlyerGemModel>(); }
};

}
