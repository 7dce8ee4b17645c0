#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/LiveEvents/AbstractEventModel.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

class GemServiceWrapper;

// The base of all models of user events. It knows their times, and starts an event that its component
// ScriptableStartGemModelValidator lets begin by itself.
class BaseGemModel : public Norvex::AbstractEventModel, public virtual IGemModel {
public:
    const UserEvent &GemUserEvent() const final { return gemUserEvent; }
    void SetGemUserEvent(UserEvent userEvent) final;
    // After each replacement.
    Signal<BaseGemModel> GemUserEventSet;

    // That of the definition stands for an event without an end of its own. Never negative.
    int64_t TimeLeft() const override;
    // How long it runs in all, in milliseconds; 0 where nothing says so.
    virtual int64_t Duration() const;
    // For its rewards: the same for this player on every device and after a restart.
    int32_t RewardSeed(std::initializer_list<std::string_view> parameters = {}) const;

    // Derived classes call their base's first.
    void Initialize(UserEvent userEvent) override;
    bool ValidateAndStart(StartSucceeded success, StartFailed fail) override;
    void Activate() override {}
    void Refresh() override {}
    void Dispose() override {}

    static void Describe(TypeDescription<BaseGemModel> type);

protected:
    virtual void OnGemUserEventSet() {}
    static GemServiceWrapper &Client();
    // That of its own class.
    Norvex::TypedLogger &TypedLogger() const;

private:
    UserEvent gemUserEvent;
};

}
