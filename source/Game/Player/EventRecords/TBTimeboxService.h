#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Types.h"

namespace Tarrowby {

class BaseUser;
class Timebox;

// Has timeboxes removed when the earliest of them ends. It goes by the device's clock, not by a delay in game time,
// which stands still in the background and runs faster in long turns.
class TimeboxExpirationMonitor final : public Norvex::IUpdateReceiver, public Target {
public:
    explicit TimeboxExpirationMonitor(Norvex::ITimeboxService &service);

private:
    // However many change in one frame, they are gone through once.
    void OnTimeboxChanged() { nextExpirationTime = 0; }
    void OnUpdate() override;
    int64_t FindNextExpirationTime() const;

    Norvex::ITimeboxService &service;
    int64_t nextExpirationTime = 0;
};

// The timeboxes of the player's state. It announces those that run whenever that state has been loaded or changed by
// the backend.
class TBTimeboxService final : public Norvex::ITimeboxService, public Target {
public:
    explicit TBTimeboxService(BaseUser &user);
    static void Describe(TypeDescription<TBTimeboxService> type);

    Timebox GetEvent(std::string_view name) const override;
    std::vector<Timebox> GetEvents() const override;
    void AddEvent(const Norvex::TimeboxEventConfig &config) override;
    void RemoveEvent(std::string_view id) override;
    void RemoveExpiredEvents() override;

private:
    void Initialize();

    const Tarrowby::Timebox &state;
    TimeboxExpirationMonitor timeboxExpirationMonitor{*this};
};

}
