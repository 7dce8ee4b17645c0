/*
 * Plays the arrival of a boost reward on the level's screen. Bind registers the object with the
 * manager under its event type, which is how the command handler finds it. Receive then starts the
 * token's flight and, if there is one, the tray. The flight's end sends the arrival event, which
 * comes back to OnArrival and updates the tray's number.
 */
#include "Game/RewardBoost/BoostARewardBinder.h"

#include "Game/RewardBoost/IBoostARewardManager.h"
#include "Game/UI/Motion/SequencedTweener.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

static void ShowBoostValue(const Ref<Label> &label, int32_t value) {
    if (label)
        label->SetText(std::to_string(value));
}

void BoostARewardBinder::Bind() {
    if (const Norvex::ServiceRef<IBoostARewardManager> manager; manager)
        manager->RegisterComponent(timeboxEventType, *this);
    handlers.Add<BoostARewardDooberAnimCompleted>(this, &BoostARewardBinder::OnArrival);
}

void BoostARewardBinder::Unbind() {
    if (const Norvex::ServiceRef<IBoostARewardManager> manager; manager)
        manager->UnregisterComponent(timeboxEventType, *this);
    // Ends the subscription made in Bind, so that no arrival reaches this object once it is
    // unbound.
    handlers.Remove();
}

bool BoostARewardBinder::Receive(const BoostARewardDooberAnimCompleted &arrival, Transform &button,
                                 const Action &onComplete) {
    // Checked before anything is changed, so after false the caller can send the event itself. A
    // new flight must wait for the previous one to end, because the callbacks set below replace
    // the earlier ones.
    SequencedTweener *flight = doober ? doober->GetComponent<SequencedTweener>() : nullptr;
    if (!flight || flight->tweens.empty())
        return false;
    doober->SetActive(true);
    ShowBoostValue(dooberText, arrival.Amount);
    Aim(*flight, button);

    SequencedTweener *slide = tray ? tray->GetComponent<SequencedTweener>() : nullptr;
    if (slide) {
        // Shows the tray. Once it has gone again, onComplete lets the board go on.
        tray->SetActive(true);
        // The tray opens with the old balance. OnArrival changes it to the new one when the token
        // lands, for example from 100 to 120.
        ShowBoostValue(trayText, arrival.StartValue);
        slide->onComplete = Action(this, [this, onComplete] {
            tray->SetActive(false);
            onComplete();
        });
        slide->Play();
    }
    // With a tray, `then` is an empty Action, so that onComplete comes from the end of the slide
    // and isn't called twice.
    flight->onComplete = Action(this, [this, arrival, then = slide ? Action() : onComplete] {
        doober->SetActive(false);
        // The captured event is const inside this lambda, but handlers take it by non-const
        // reference, so a copy is sent.
        BoostARewardDooberAnimCompleted event = arrival;
        Norvex::Services::Event()->Dispatch(event);
        then();
    });
    flight->Play();

    // Plays at the button while the token leaves. Nothing waits for its end.
    if (collectionAnimation) {
        collectionAnimation->GetTransform()->SetPosition(button.Position());
        collectionAnimation->Play();
    }
    return true;
}

// Leads the flight from the button to this object. If it has two steps, they meet at the world's origin, unless their
// own transforms give another place.
void BoostARewardBinder::Aim(SequencedTweener &flight, Transform &button) const {
    std::vector<PlaneTweenData> &legs = flight.tweens;
    // There must be at least one step, which Receive has checked.
    legs[0].startTransform = &button;
    if (legs.size() > 1)
        legs[0].endPoint = legs[1].startPoint = Vector3::Zero;
    // The step that ends here is the second one if it exists, otherwise the first.
    legs[legs.size() > 1 ? 1 : 0].endTransform = GetTransform();
}

void BoostARewardBinder::OnArrival(BoostARewardDooberAnimCompleted &event) { ShowBoostValue(trayText, event.EndValue); }

void BoostARewardBinder::Describe(TypeDescription<BoostARewardBinder> type) {
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&BoostARewardBinder::timeboxEventType, &BoostARewardBinder::doober, &BoostARewardBinder::dooberText,
                &BoostARewardBinder::tray, &BoostARewardBinder::trayText, &BoostARewardBinder::collectionAnimation>();
}
DESCRIBED_TYPE(BoostARewardBinder, "Tarrowby.BoostARewardBinder")

}
