#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/LiveEvents/AbstractEventModel.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

class GemServiceWrapper;

// The base of all models of user events. An event starts by itself only if one of its components is a
// ScriptableStartGemModelValidator that allows it.
class BaseGemModel : public Norvex::AbstractEventModel, public virtual IGemModel {
public:
    const UserEvent &GemUserEvent() const final { return gemUserEvent; }
    void SetGemUserEvent(UserEvent userEvent) final;
    // Raised when the user event was replaced.
    Signal<BaseGemModel> GemUserEventSet;

    // In milliseconds, never negative. If the user event has no end, that of its definition counts.
    int64_t TimeLeft() const override;
    // The event's whole length in milliseconds; 0 if it has none.
    virtual int64_t Duration() const;
    // The seed for the event's rewards: the same for this player on every device and after a restart.
    int32_t RewardSeed(std::initializer_list<std::string_view> parameters = {}) const;

    // Subclasses call the Initialize of their base class first.
    void Initialize(UserEvent userEvent) override;
    bool ValidateAndStart(StartSucceeded success, StartFailed fail) override;
    void Activate() override {}
    void Refresh() override {}
    void Dispose() override {}

    static void Describe(TypeDescription<BaseGemModel> type);

protected:
    virtual void OnGemUserEventSet() {}
    static GemServiceWrapper &Client();
    // The logger of the model's own class.
    Norvex::TypedLogger &TypedLogger() const;

private:
    UserEvent gemUserEvent;
};

}
