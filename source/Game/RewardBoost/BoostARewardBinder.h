#pragma once

#include "Game/Events/BoosterEvents.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class SequencedTweener;

// The place on a level's screen where the rewards of one boost event arrive.
class BoostARewardBinder final : public Norvex::AbstractBindableComponent {
public:
    // Flies the token from the button to this place, then sends the event `arrival`. Calls onComplete after that or, if
    // there is a tray, when it is hidden again. Returns false if no token can fly.
    bool Receive(const BoostARewardDooberAnimCompleted &arrival, Transform &button, const Action &onComplete);

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<BoostARewardBinder> type);

private:
    void Aim(SequencedTweener &flight, Transform &button) const;
    void OnArrival(BoostARewardDooberAnimCompleted &event);

    std::string timeboxEventType;
    // The token that flies. Like the field `tray` below, it needs a SequencedTweener.
    Ref<SceneObject> doober;
    Ref<Label> dooberText;
    // These may be null.
    Ref<SceneObject> tray;
    Ref<Label> trayText;
    Ref<ClipPlayer> collectionAnimation;
    Norvex::BusHandlers handlers;
};

}
