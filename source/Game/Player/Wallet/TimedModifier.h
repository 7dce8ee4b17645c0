#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Norvex {
struct AbstractTimeboxEventEvent;
class Observable;
}

namespace Tarrowby {

class ITimedModifiable;
class Timebox;

// A temporary mode of a currency, such as unlimited use.
class ITimedModifier {
public:
    virtual ~ITimedModifier() = default;
    virtual bool Active() const = 0;
    // In seconds.
    virtual int64_t TimeLeft() const = 0;
};

// A currency's temporary mode, such as unlimited lives, which lasts as long as its timebox. The currency's listeners
// are told when the mode begins and ends, and once a second in between, so that countdowns move.
class DefaultTimedModifier final : public ITimedModifier, public Target {
public:
    // The key in the timebox's data that tells who granted the time.
    static constexpr std::string_view HISTORY = "history";

    DefaultTimedModifier(std::string_view eventType, Norvex::Observable &target);
    static void Describe(TypeDescription<DefaultTimedModifier> type);

    // Whether the level that begins has what this currency's mode gives. The mode may have ended since the player asked
    // for the level, as levels take time to load and to be explained.
    static bool CountsForNewLevel(const ITimedModifiable &currency);

    bool Active() const override { return TimeLeft() > 0; }
    int64_t TimeLeft() const override;
    // Who granted time last.
    const std::optional<std::string> &ActivationHistory() const { return activationHistory; }

    // Takes over the time from the player's saved timeboxes. Called at the start, and after the backend has changed the
    // state.
    void Bind(const Timebox &timeboxes);

private:
    void Follow(const Norvex::ITimeboxService::Timebox &model);
    void SetTicking(bool ticks);
    void OnEventStartedOrUpdated(Norvex::AbstractTimeboxEventEvent &event);
    void OnEventFinished(Norvex::AbstractTimeboxEventEvent &event);
    void OnSecond();
    void OnLevelAskedFor() { ranBeforeLevel = Active(); }

    const std::string eventType;
    Norvex::Observable &target;
    Norvex::ITimeboxService::Timebox currentEvent;
    std::optional<std::string> activationHistory;
    bool isTicking = false;
    bool ranBeforeLevel = false;
};

}
