/*
 * Connects the controls of the settings with the sound service, the notification settings and the
 * social network. The two sound buttons read their state when they bind, while changes go through
 * SoundSwitch, which stores the value and then tells everyone concerned. The login control works
 * in steps: a click pings the connection, and the answer leads to a logout, a login or a popup
 * about the trouble. Its flag, processing, is set by the click and blocks further clicks until an
 * event or the failed ping clears it.
 */
#include "Game/Settings/SettingsToggles.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Notifications/INotificationSettings.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Sound ---

void MusicToggleButton::Bind() {
    // The state is read once, at binding; nothing here follows later changes of the setting.
    SetToggled(Services::Sound()->Settings().MusicOn());
    ToggleableButton::Bind();
}

void SoundFxToggleButton::Bind() {
    SetToggled(Services::Sound()->Settings().SfxOn());
    ToggleableButton::Bind();
}

void SoundSwitch::SetMusic(bool isOn) {
    // The value must be stored before Tell runs, or the listeners would still read the old one.
    Services::Sound()->Settings().SetMusicOn(isOn);
    Tell("music", isOn);
}

void SoundSwitch::SetSfx(bool isOn) {
    Services::Sound()->Settings().SetSfxOn(isOn);
    Tell("sfx", isOn);
}

// Shared end of both setters: notifies the listeners of the sound settings, then reports the
// change under its name, then runs the wired callbacks.
void SoundSwitch::Tell(const std::string &name, bool isOn) {
    Services::Sound()->Settings().NotifyListeners();
    DispatchChange(name, isOn);
    onSettingChanged.Invoke();
}

// --- Notifications ---

void NotificationsSettingsController::Bind() {
    // Without the service the checkbox keeps the state it had.
    if (const ServiceRef<INotificationSettings> settings; settings)
        checkbox->SetToggleState(settings->Enabled(), true);
}

void NotificationsSettingsController::SetEnabled(bool isEnabled) {
    if (const ServiceRef<INotificationSettings> settings; settings)
        settings->SetEnabled(isEnabled);
}

// --- The social network ---

void FacebookLoginOrLogout::OnCreated() {
    ToggleOnStateChange::OnCreated();
    const auto events = Services::Event();
    // Success and failure share a handler, because either one ends the request and must free the
    // button.
    events->AddEventHandler<LoginCompleteEvent>(this, &FacebookLoginOrLogout::OnLoginEnded);
    events->AddEventHandler<LoginFailureEvent>(this, &FacebookLoginOrLogout::OnLoginEnded);
    events->AddEventHandler<LogoutEvent>(this, &FacebookLoginOrLogout::OnLogout);
}

void FacebookLoginOrLogout::Initialize() { ProcessStateChange(Services::Facebook()->LoggedIn()); }

void FacebookLoginOrLogout::LoginOrLogout(const std::string &socialReferer) {
    const auto *features = Services::Config()->Get<SmallFeatureConfig>();
    // Clicks that are turned away here also send no SocialClickEvent, since that is dispatched
    // only after this test.
    if (processing || !features || !features->facebookConnectEnabled)
        return;
    processing = true;
    SocialClickEvent click;
    click.SocialReferrer = socialReferer;
    Services::Event()->Dispatch(click);
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &FacebookLoginOrLogout::OnPinged));
}

// Chooses by the login state at the time of the answer, not at the time of the click. On the login
// and logout paths processing stays set until the matching event arrives.
void FacebookLoginOrLogout::OnPinged(bool isConnected) {
    IFacebookService &network = *Services::Facebook();
    if (isConnected && network.LoggedIn())
        return network.LogOut();
    if (isConnected)
        return network.LoginWithReadPermissions({this, [this](bool isLoggedIn) { ProcessNewStateChange(isLoggedIn); }});
    const auto message = BasicMessagePopupConfig::Trouble("network_unavailable_body");
    message->hasCloseButton = true;
    Services::Popup()->DisplayImmediate(message);
    // No login or logout was started on this path, so no event of its own would clear the flag,
    // and later clicks would be ignored.
    processing = false;
}

// Hangs on the event rather than on the click, so a logout that was started elsewhere updates the
// control too.
void FacebookLoginOrLogout::OnLogout() {
    processing = false;
    ProcessNewStateChange(false);
}

// --- Descriptions ---

void MusicToggleButton::Describe(TypeDescription<MusicToggleButton> type) { type.Base<ToggleableButton>(); }
void SoundFxToggleButton::Describe(TypeDescription<SoundFxToggleButton> type) { type.Base<ToggleableButton>(); }
void SoundSwitch::Describe(TypeDescription<SoundSwitch> type) {
    type.Base<SettingsWidget>().Methods<&SoundSwitch::SetMusic, &SoundSwitch::SetSfx>();
}
void NotificationsSettingsController::Describe(TypeDescription<NotificationsSettingsController> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&NotificationsSettingsController::checkbox>()
        .Methods<&NotificationsSettingsController::OnCheck, &NotificationsSettingsController::OnUncheck>();
}
void FacebookLoginOrLogout::Describe(TypeDescription<FacebookLoginOrLogout> type) {
    type.Base<ToggleOnStateChange>().Methods<&FacebookLoginOrLogout::LoginOrLogout>();
}
DESCRIBED_TYPE(MusicToggleButton, "Tarrowby.MusicToggleButton")
DESCRIBED_TYPE(SoundFxToggleButton, "Tarrowby.SoundFxToggleButton")
DESCRIBED_TYPE(SoundSwitch, "Tarrowby.SoundSwitch")
DESCRIBED_TYPE(NotificationsSettingsController, "Tarrowby.NotificationsSettingsController")
DESCRIBED_TYPE(FacebookLoginOrLogout, "Tarrowby.FacebookLoginOrLogout")

}
