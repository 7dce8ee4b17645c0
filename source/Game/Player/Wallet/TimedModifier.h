#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Norvex {
struct AbstractTimeboxEventEvent;
class Observable;
}

namespace Tarrowby {

class Timebox;

// A mode in which a currency is for a time, such as unlimited use.
class ITimedModifier {
public:
    virtual ~ITimedModifier() = default;
    virtual bool Active() const = 0;
    // In seconds.
    virtual int64_t TimeLeft() const = 0;
};

// The mode lasts as long as the timebox of its type. Its target's listeners are told when that begins and ends, and
// once a second in between, so that countdowns move.
class DefaultTimedModifier final : public ITimedModifier, public Target {
public:
    // In the timebox's data.
    static constexpr std::string_view HISTORY = "history";

    DefaultTimedModifier(std::string_view eventType, Norvex::Observable &target);
    static void Describe(TypeDescription<DefaultTimedModifier> type);

    bool Active() const override { return TimeLeft() > 0; }
    int64_t TimeLeft() const override;
    // Who granted it last.
    const std::optional<std::string> &ActivationHistory() const { return activationHistory; }

    // Takes up its record: at the start, and in a state that the backend has changed.
    void Bind(const Timebox &timeboxes);

private:
    void Follow(const Norvex::ITimeboxService::Timebox &model);
    void SetTicking(bool ticks);
    void OnEventStartedOrUpdated(Norvex::AbstractTimeboxEventEvent &event);
    void OnEventFinished(Norvex::AbstractTimeboxEventEvent &event);
    void OnSecond();

    const std::string eventType;
    Norvex::Observable &target;
    Norvex::ITimeboxService::Timebox currentEvent;
    std::optional<std::string> activationHistory;
    bool isTicking = false;
};

}
