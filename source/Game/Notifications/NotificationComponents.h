#pragma once

#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/UI/Text/TextWidgets.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Asks the player for his leave as soon as it is on the scene, unless he has switched notifications off.
class RegisterNotifications final : public Norvex::CoreBehaviour {
public:
    static void Describe(TypeDescription<RegisterNotifications> type);

protected:
    void OnStart() override;

private:
    bool startImmediately = true;
};

// Has the player asked on the map, once in each run, when he has come to the level.
class RegisterNotificationsTrigger final : public ScriptableSequencedTrigger {
public:
    void Execute(Action onComplete) override;

    static void Describe(TypeDescription<RegisterNotificationsTrigger> type);

private:
    Routine CompleteWhenAnswered();

    int32_t minimumLevel = 0;
    // With a RegisterNotifications.
    Ref<SceneObject> registration;
    Ref<SceneObject> instance;
};

// The player's switch, which is only there from a level on. It belongs on the popup itself.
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
