#pragma once

#include "Game/Events/FlowEvent.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class SequencedTweener;

// The token of a boost reward has arrived.
struct BoostARewardDooberAnimCompleted : FlowEvent<BoostARewardDooberAnimCompleted> {
    int32_t StartValue = 0;
    int32_t EndValue = 0;
    int32_t Amount = 0;
};

// Where the rewards of one boost event arrive on the screen of a level.
class BoostARewardBinder final : public Norvex::AbstractBindableComponent {
public:
    // Flies the token here from the button, and tells of its arrival. It is over then, or when the tray has gone again.
    // False when there is no token that could fly.
    bool Receive(const BoostARewardDooberAnimCompleted &arrival, Transform &button, const Action &onComplete);

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<BoostARewardBinder> type);

private:
    void Aim(SequencedTweener &flight, Transform &button) const;
    void OnArrival(BoostARewardDooberAnimCompleted &event);

    std::string timeboxEventType;
    // Token and tray each have a SequencedTweener.
    Ref<SceneObject> doober;
    Ref<Label> dooberText;
    // These may be left out.
    Ref<SceneObject> tray;
    Ref<Label> trayText;
    Ref<ClipPlayer> collectionAnimation;
};

}
