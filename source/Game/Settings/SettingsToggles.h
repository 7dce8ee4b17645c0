#pragma once

#include "Game/UI/Controls/ToggleableButton.h"

#include "Engine/UI/Binding/ToggleOnStateChange.h"
#include "Engine/UI/Text/TextWidgets.h"

// Controls of the settings for music, sound effects, notifications and the login to the social network.
namespace Tarrowby {

// When the screen opens, shows whether music is on. To change that, wire the button to a SoundSwitch.
class MusicToggleButton final : public ToggleableButton {
public:
    void Bind() override;
    static void Describe(TypeDescription<MusicToggleButton> type);
};
class SoundFxToggleButton final : public ToggleableButton {
public:
    void Bind() override;
    static void Describe(TypeDescription<SoundFxToggleButton> type);
};

class SoundSwitch final : public Norvex::SettingsWidget {
public:
    void SetMusic(bool isOn);
    void SetSfx(bool isOn);

    static void Describe(TypeDescription<SoundSwitch> type);

private:
    void Tell(const std::string &name, bool isOn);
};

// Switches the game's notifications on and off. Does nothing without the service for them.
class NotificationsSettingsController final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}
    void OnCheck() { SetEnabled(true); }
    void OnUncheck() { SetEnabled(false); }

    static void Describe(TypeDescription<NotificationsSettingsController> type);

private:
    static void SetEnabled(bool isEnabled);

    Ref<ToggleCheckBox> checkbox;
};

// Logs in to the social network or out of it, without linking the account. The callbacks that are wired to it run when
// the login changes.
class FacebookLoginOrLogout final : public Norvex::ToggleOnStateChange {
public:
    // Does nothing while a request is under way, or if the network isn't offered. socialReferer is for analytics.
    void LoginOrLogout(const std::string &socialReferer);

    static void Describe(TypeDescription<FacebookLoginOrLogout> type);

protected:
    void OnCreated() override;
    void Initialize() override;

private:
    void OnPinged(bool isConnected);
    void OnLoginEnded() { processing = false; }
    void OnLogout();

    bool processing = false;
};

}
