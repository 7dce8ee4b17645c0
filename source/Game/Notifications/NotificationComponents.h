#pragma once

#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/UI/Text/TextWidgets.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Asks the player for permission as soon as this component is in the scene, unless he has switched notifications off.
class RegisterNotifications final : public Norvex::CoreBehaviour {
public:
    static void Describe(TypeDescription<RegisterNotifications> type);

protected:
    void OnStart() override;

private:
    bool startImmediately = true;
};

// Asks the player on the map, once in each run, for permission to send notifications, if he has reached minimumLevel.
class RegisterNotificationsTrigger final : public ScriptableSequencedTrigger {
public:
    void Execute(Action onComplete) override;

    static void Describe(TypeDescription<RegisterNotificationsTrigger> type);

private:
    Routine CompleteWhenAnswered();

    int32_t minimumLevel = 0;
    // The template to copy, which has a RegisterNotifications.
    Ref<SceneObject> registration;
    Ref<SceneObject> instance;
};

// Controls the settings popup's switch for notifications, which is hidden below minimumLevel. Put this component on the
// popup, not on the switch.
class NotificationSettingsWidget final : public Norvex::SettingsWidget {
public:
    static void Describe(TypeDescription<NotificationSettingsWidget> type);

protected:
    void OnEnabled() override;
    void OnStart() override;

private:
    void OnChanged(bool isOn);

    Ref<Toggle> toggle;
    int32_t minimumLevel = 0;
};

}
