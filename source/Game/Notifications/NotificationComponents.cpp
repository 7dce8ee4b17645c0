/*
 * Connects the scene to the notification service: asking for permission at the start or on the
 * map, and switching notifications on or off in the settings. The trigger creates an object whose
 * RegisterNotifications starts the question, and then watches the service until the question is
 * settled. The settings switch writes to INotificationSettings and tells its listeners, among them
 * the switch itself, so a change made elsewhere shows up there too.
 */
#include "Game/Notifications/NotificationComponents.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Notifications/INotificationService.h"
#include "Game/Notifications/INotificationSettings.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Patience.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// --- Asking for permission ---

void RegisterNotifications::OnStart() {
    WhenAppIsInitialized({this, [this] {
                              // The setting is read when the app is initialised and not when this
                              // component starts, so the latest choice counts.
                              if (startImmediately && ServiceRef<INotificationSettings>()->Enabled())
                                  ServiceRef<INotificationService>()->Register(true);
                          }});
}

void RegisterNotificationsTrigger::Execute(Action onComplete) {
    // The base class must have the callback before the early Complete below.
    ScriptableSequencedTrigger::Execute(std::move(onComplete));
    // The instance is kept after the question, so a further Execute of this trigger completes at
    // once instead of asking again.
    if (instance || !ServiceRef<INotificationService>() || PlayersUnlockedLevel() < minimumLevel)
        return Complete();
    instance = Instantiate(registration.Get(), Norvex::RootProjectContext::Instance()->GetTransform());
    Norvex::Services::Async()->StartRoutine(CompleteWhenAnswered());
}

// Waits until the player has answered the phone's question. Otherwise, the next popup would open behind it.
Routine RegisterNotificationsTrigger::CompleteWhenAnswered() {
    // RegisterNotifications asks the player for permission when it starts, which takes a frame.
    co_await NextFrame();
    // Limits the wait. If no answer ever arrived, the sequence would otherwise be stuck here.
    const Patience patience;
    // The service is looked up anew for each test, because it may disappear between two frames.
    // The wait then ends as if the player had answered.
    while (ServiceRef<INotificationService>() && ServiceRef<INotificationService>()->IsAsking() && !patience.IsOver())
        co_await NextFrame();
    Complete();
}

// --- Settings switch ---

// Also hides the switch from children, who are never reminded.
void NotificationSettingsWidget::OnEnabled() {
    // This is decided at each enabling, so a level or an age that has become known since the last
    // time is taken into account.
    toggle->Host()->SetActive(ServiceRef<INotificationSettings>() && PlayersUnlockedLevel() >= minimumLevel &&
                              !IAgeGateService::IsKnownToBeUnderAge());
}

void NotificationSettingsWidget::OnStart() {
    if (const ServiceRef<INotificationSettings> settings; settings) {
        // Setting the first value must not count as the player's choice, so ValueChanged stays
        // silent.
        toggle->SetOnWithoutNotify(settings->Enabled());
        // If the phone's owner refuses the permission, the setting is switched off again, and the toggle follows it.
        settings->AddListener({this, [this](Norvex::Observable &) {
                                   // OnChanged notifies the listeners and so leads back here. If
                                   // this raised ValueChanged, it would call OnChanged again.
                                   toggle->SetOnWithoutNotify(ServiceRef<INotificationSettings>()->Enabled());
                               }});
    }
    toggle->ValueChanged.Add(Delegate(this, &NotificationSettingsWidget::OnChanged));
}

void NotificationSettingsWidget::OnChanged(bool isOn) {
    const ServiceRef<INotificationSettings> settings;
    // The new value must be in place before the listeners are told, since they read it from the
    // settings rather than receive it.
    settings->SetEnabled(isOn);
    settings->NotifyListeners();
    onSettingChanged.Invoke();
    DispatchChange("notifications", isOn);
}

// --- Descriptions ---

void RegisterNotifications::Describe(TypeDescription<RegisterNotifications> type) {
    type.Base<CoreBehaviour>().Fields<&RegisterNotifications::startImmediately>();
}
void RegisterNotificationsTrigger::Describe(TypeDescription<RegisterNotificationsTrigger> type) {
    type.Base<ScriptableSequencedTrigger>()
        .Fields<&RegisterNotificationsTrigger::minimumLevel, &RegisterNotificationsTrigger::registration>();
}
void NotificationSettingsWidget::Describe(TypeDescription<NotificationSettingsWidget> type) {
    type.Base<SettingsWidget>()
        .Fields<&NotificationSettingsWidget::toggle, &NotificationSettingsWidget::minimumLevel>();
}
DESCRIBED_TYPE(RegisterNotifications, "Tarrowby.RegisterNotifications")
DESCRIBED_TYPE(RegisterNotificationsTrigger, "Tarrowby.RegisterNotificationsTrigger")
DESCRIBED_TYPE(NotificationSettingsWidget, "Tarrowby.NotificationSettingsWidget")

}
