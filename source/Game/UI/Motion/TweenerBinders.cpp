/*
 * Starts an object's flight and reports its end to the owner through a callback. One binder hands
 * the work to a SequencedTweener and ignores the given data; the other looks up a definition by
 * tweenType, flies from origin to destination and adds particles at both ends. The type that flew
 * last is remembered, as SkipToEnd needs it to find the tweener again.
 */
#include "Game/UI/Motion/TweenerBinders.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

void SequencedTweenerBinder::Animate(const std::optional<TweenData> &, Action onAnimComplete) {
    // Must be set before Play, which passes the callback on at once if there is only one step.
    tweener->onComplete = std::move(onAnimComplete);
    tweener->Play();
}

std::shared_ptr<ITweenerDef> AbstractSequencedPlaneTweenerBinder::GetTweenerDef(const std::string &type) const {
    // Searches from the back, so a definition added later overrides an earlier one of the same
    // type.
    const auto found = std::find_if(tweenerDefList.rbegin(), tweenerDefList.rend(),
                                    [&](const auto &def) { return def->TweenerType() == type; });
    return found == tweenerDefList.rend() ? std::make_shared<TweenerDef>() : *found;
}

void AbstractSequencedPlaneTweenerBinder::Animate(const std::optional<TweenData> &data, Action onAnimComplete) {
    if (!data)
        return onAnimComplete();
    const std::shared_ptr<ITweenerDef> def = GetTweenerDef(data->tweenType);
    // Has to come before the test for a missing tweener: the empty definition for unknown types
    // has no tweener either, and would otherwise report a finished flight.
    if (def->TweenerType() == DefaultTweenerType::TWEEN_NULL)
        return;
    if (!def->PlaneTweener())
        return onAnimComplete();

    currentTweener = data->tweenType;
    currentTweenerDuration = def->PlaneTweener()->tweenPrototype.duration;
    // Both callbacks hold def, which keeps the definition alive until the flight is over.
    const auto depart = [this, def] { PlayParticles(def->OnStartTweenParticles()); };
    const auto arrive = [this, def, onAnimComplete] {
        // The particles are added before the owner hears of the arrival.
        PlayParticles(def->OnCompleteTweenParticles());
        onAnimComplete();
    };
    def->PlaneTweener()->Activate(*this, data->origin, data->destination,
                                  {.onStart = {this, depart}, .onComplete = {this, arrive}});
}

void AbstractSequencedPlaneTweenerBinder::PlayParticles(const std::vector<Ref<Transform>> &transforms) {
    for (auto model = transforms.rbegin(); model != transforms.rend(); ++model) {
        if (*model)
            Instantiate(*model, GetTransform());
    }
}

void AbstractSequencedPlaneTweenerBinder::SkipToEnd() {
    if (Norvex::PlaneTweener *tweener = GetTweenerDef(currentTweener)->PlaneTweener())
        tweener->CompleteAll();
    // Comes after CompleteAll, so an override of CleanUp runs once the tweener has been told to
    // finish.
    CleanUp(currentTweener);
}

void AbstractTweenerBinder::Describe(TypeDescription<AbstractTweenerBinder> type) {
    type.Base<Component>().Methods<&AbstractTweenerBinder::SkipToEnd>();
}
void SequencedTweenerBinder::Describe(TypeDescription<SequencedTweenerBinder> type) {
    type.Base<AbstractTweenerBinder>().Fields<&SequencedTweenerBinder::tweener>();
}
void TweenerDef::Describe(TypeDescription<TweenerDef> type) {
    type.Fields<&TweenerDef::planeTweener, &TweenerDef::onStartTweenParticles, &TweenerDef::onCompleteTweenParticles>();
}

DESCRIBED_TYPE(AbstractTweenerBinder, "Tarrowby.AbstractTweenerBinder")
DESCRIBED_TYPE(SequencedTweenerBinder, "Tarrowby.SequencedTweenerBinder")

}
