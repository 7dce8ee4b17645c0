/*
 * Keeps the player's choice under the "enabled" key, where a missing value counts as on, and
 * passes listeners on to Observable.
 */
#pragma once

#include "Game/Notifications/INotificationSettings.h"

#include "Engine/State/PersistableStateHandler.h"

namespace Tarrowby {

// Stored on the device. On until the player switches it off.
class NotificationSettings final : public Norvex::PersistableStateHandler, public INotificationSettings {
public:
    bool Enabled() const override { return GetValue<bool>("enabled", true); }
    void SetEnabled(bool isEnabled) override { SetValue("enabled", isEnabled); }
    // The call must name Observable: unqualified, it would find this override again and never end.
    // The same holds for NotifyListeners.
    Connection AddListener(Listener listener) override { return Observable::AddListener(std::move(listener)); }
    void NotifyListeners() override { Observable::NotifyListeners(); }

    static void Describe(TypeDescription<NotificationSettings> type);
};

}
