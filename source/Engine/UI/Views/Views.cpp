/*
 * Turns requests to show or hide a view into work on labels, particles, trails and timelines, and
 * reports the end of that work through the OnShown and OnHidden events. Particles and timelines
 * end in their own time, so handlers on their OnStopped events pass the end on; if the component
 * is absent, the particle, trail and timeline views raise the event without it, so that nobody
 * waits in vain. TransientViewHider builds on this by counting the views that still have to
 * report. The progress bar and the sprite animator work differently: they advance in OnUpdate by
 * the time of each frame.
 */
#include "Engine/UI/Views/Views.h"

#include "Engine/Utilities/SceneExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

void TextView::SetCount(int32_t count) {
    if (value)
        value->SetText(std::to_string(count));
}

// OnShown and OnHidden also return the presenter's events when there is one, so these calls must
// go to the same view; otherwise listeners would wait on a view that was never shown or hidden.
void TextView::DoShow() {
    if (presenter)
        presenter->Show();
    else
        View::DoShow();
}

void TextView::DoHide() {
    if (presenter)
        presenter->Hide();
    else
        View::DoHide();
}

void TextView::ShowThenHide() {
    if (presenter)
        return View::ShowThenHide();
    // If the text is still visible, its timer of one second starts again.
    StopAllRoutines();
    Show();
    SceneExtensions::Invoke(*this, 1, Action(this, [this] { Hide(); }));
}

void TextView::Describe(TypeDescription<TextView> type) {
    using Self = TextView;
    type.Base<View>().Interface<IBoundComponent>().Fields<&Self::value, &Self::presenter, &Self::bindingKey>();
}

// Stores the number even without a label, because Increment and Decrement calculate from it.
void CounterView::SetCount(int32_t value) {
    count = value;
    if (countText)
        countText->SetText(std::to_string(value));
}

void CounterView::Describe(TypeDescription<CounterView> type) { type.Base<View>().Fields<&CounterView::countText>(); }

void ProgressImageView::Reset(float newMaxValue) {
    currentValue = currentProgress = 0;
    maxValue = newMaxValue;
    // Sets the bar directly, because OnUpdate only ever moves it forward.
    SetProgressValue(0);
}

// Changes only the target: with a maxValue of 20, adding 5 after a Reset gives a currentProgress
// of 0.25, which OnUpdate then approaches. A negative delta lowers the target but leaves the bar
// where it is.
void ProgressImageView::Increment(float delta) {
    currentValue += delta;
    currentProgress = currentValue / maxValue;
}

float ProgressImageView::ProgressValue() const {
    return image ? (image->FillAmount() - startOffset) / (1 - startOffset - endOffset) : 0;
}

void ProgressImageView::SetProgressValue(float progress) {
    if (image)
        image->SetFillAmount(startOffset + (1 - startOffset - endOffset) * progress);
}

void ProgressImageView::OnCreated() {
    View::OnCreated();
    if (componentBinder)
        componentBinder->Bind(this);
}

void ProgressImageView::OnDestroyed() {
    // Undoes OnCreated in reverse order, so the binding ends before the base class cleans up.
    if (componentBinder)
        componentBinder->UnBind(this);
    View::OnDestroyed();
}

void ProgressImageView::OnUpdate() {
    View::OnUpdate();
    const float shown = ProgressValue();
    if (currentProgress <= shown)
        return;
    const float step = FrameTime::Delta() / lerpDuration;
    // The minimum keeps the last step from overshooting: with a lerpDuration of 2 and a frame of
    // 0.1 seconds the step is 0.05, so a bar at 0.4 with a target of 0.42 stops at 0.42. If
    // lerpDuration is 0, the step is ignored and the bar jumps to the target.
    SetProgressValue(lerpDuration > 0 ? std::min(currentProgress, shown + step) : currentProgress);
}

void ProgressImageView::Describe(TypeDescription<ProgressImageView> type) {
    type.Base<View>()
        .Fields<&ProgressImageView::componentBinder, &ProgressImageView::image, &ProgressImageView::lerpDuration,
                &ProgressImageView::startOffset, &ProgressImageView::endOffset, &ProgressImageView::maxValue>();
}

void ParticleBurstView::OnCreated() {
    View::OnCreated();
    if (!rootParticleSystem)
        rootParticleSystem = GetComponentInChildren<ParticleSystem>(true);
    if (rootParticleSystem)
        rootParticleSystem->OnStopped.Add(Delegate(this, &ParticleBurstView::OnStopped));
}

void ParticleBurstView::DoShow() {
    Host()->SetActive(true);
    if (rootParticleSystem)
        rootParticleSystem->Play();
    else
        OnStopped();
}

void ParticleBurstView::OnStopped() {
    OnShown().Invoke();
    OnHidden().Invoke();
    // Must stay last, since both events are reached through this view.
    Dispose();
}

void ParticleBurstView::Describe(TypeDescription<ParticleBurstView> type) {
    type.Base<View>().Fields<&ParticleBurstView::rootParticleSystem>();
}

// Looks the particle system up on first use and keeps it. The handler is added only in the branch
// that fills the reference, so repeated calls don't subscribe twice. If nothing is found, the next
// call searches again.
ParticleSystem *ParticleSystemView::Particles() {
    if (!rootParticleSystem) {
        rootParticleSystem = GetComponentInChildren<ParticleSystem>(true);
        if (rootParticleSystem)
            rootParticleSystem->OnStopped.Add(Delegate(this, &ParticleSystemView::OnStopped));
    }
    return rootParticleSystem.Get();
}

void ParticleSystemView::DoShow() {
    Host()->SetActive(true);
    if (ParticleSystem *particles = Particles())
        particles->Play();
    OnShown().Invoke();
}

void ParticleSystemView::DoHide() {
    ParticleSystem *particles = Particles();
    // Particles that have already stopped won't raise OnStopped again, so OnHidden is invoked
    // here. Otherwise it follows from OnStopped, once the particle system has finished.
    if (!particles || particles->IsStopped())
        OnHidden().Invoke();
    else
        particles->Stop();
}

void ParticleSystemView::Describe(TypeDescription<ParticleSystemView> type) { type.Base<View>(); }

void TrailRendererView::DoShow() {
    if (TrailRenderer *trail = Trail()) {
        // The width follows the object's size in the world: a scale of (1, 1, 1) has a magnitude
        // of about 1.73, which gives a multiplier of about 0.87.
        trail->SetWidthMultiplier(0.5f * GetTransform()->LossyScale().Magnitude());
        trail->SetEmitting(true);
    }
    Host()->SetActive(true);
    OnShown().Invoke();
}

void TrailRendererView::DoHide() {
    // An inactive or disabled view skips the routine and its wait, and reports at once.
    if (IsActiveAndEnabled())
        StartRoutine(CoHide());
    else
        OnHidden().Invoke();
}

Routine TrailRendererView::CoHide() {
    const Ref<TrailRenderer> trail = Trail();
    if (trail) {
        co_await WaitForSeconds(trail->Time());
        // Checked again because the trail may have been destroyed during the wait. OnHidden is
        // invoked below in either case.
        if (trail) {
            trail->SetEmitting(false);
            trail->Clear();
        }
        co_await NextFrame();
    }
    OnHidden().Invoke();
}

void TrailRendererView::Describe(TypeDescription<TrailRendererView> type) { type.Base<View>(); }

void PlayableView::OnCreated() {
    View::OnCreated();
    // The end of the timeline, not its start, raises OnShown; DoShow raises it itself only if
    // there is no director.
    if (director)
        director->OnStopped.Add({this, [this](TimelineDirector *) { OnShown().Invoke(); }});
}

void PlayableView::DoShow() {
    Host()->SetActive(true);
    if (director)
        director->Play();
    else
        OnShown().Invoke();
}

void PlayableView::Describe(TypeDescription<PlayableView> type) { type.Base<View>().Fields<&PlayableView::director>(); }

TransientViewHider::TransientViewHider(SceneObject &root) {
    for (ParticleSystem *particles : root.GetComponentsInChildren<ParticleSystem>())
        views.push_back(particles->GetOrAddComponent<ParticleSystemView>());
    for (TrailRenderer *trail : root.GetComponentsInChildren<TrailRenderer>())
        views.push_back(trail->GetOrAddComponent<TrailRendererView>());
}

void TransientViewHider::Hide() {
    if (activeViewCount > 0)
        return;
    // Starts at 1, so that onHidden can't be invoked before all views are counted.
    activeViewCount = 1;
    for (const Ref<View> &view : views) {
        if (!view)
            continue;
        ++activeViewCount;
        view->Hide(Delegate(this, &TransientViewHider::OnTransientViewHidden));
    }
    // Takes back the initial 1. With two views of which the first hides at once, the count goes 1,
    // 2, 1, 2 in the loop and 1 here, and the second view's callback brings it to 0. Without views
    // it reaches 0 right here.
    OnTransientViewHidden();
}

void TransientViewHider::OnTransientViewHidden() {
    if (--activeViewCount == 0)
        onHidden.Invoke();
}

void SpriteAnimator::OnCreated() {
    if (!playing)
        Stop();
}

void SpriteAnimator::Play() {
    if (animationComponent)
        animationComponent->Play();
    // Rewinds to the first sprite. Stop also clears the playing flag, so the flag has to be set
    // afterwards.
    Stop();
    playing = true;
}

void SpriteAnimator::Stop() {
    delta = 0;
    index = 0;
    playing = false;
    ShowSprite();
}

void SpriteAnimator::OnUpdate() {
    // Besides skipping idle frames, this prevents a division by a frameRate of 0 and a remainder
    // by an empty list's size below.
    if (!playing || sprites.empty() || frameRate <= 0)
        return;
    delta += FrameTime::Delta();
    const float frameTime = 1.0f / frameRate;
    if (delta < frameTime)
        return;
    // A slow frame can skip sprites. At a frameRate of 20 a sprite lasts 0.05 seconds, so a delta
    // of 0.12 advances by 2 and keeps 0.02 for the next update; with 5 sprites, index 4 becomes 1.
    const auto frames = static_cast<size_t>(delta / frameTime);
    delta -= frames * frameTime;
    index = (index + frames) % sprites.size();
    ShowSprite();
}

void SpriteAnimator::ShowSprite() {
    // Also covers an empty list, for which index 0 is already out of range.
    if (index < sprites.size())
        SetFlipBookSprite(sprites[index].Get());
}

void SpriteAnimator::SetFlipBookSprite(Sprite *sprite) {
    if (spriteRenderer)
        spriteRenderer->SetSprite(sprite);
}

void SpriteAnimator::Describe(TypeDescription<SpriteAnimator> type) {
    type.Base<Component>()
        .Fields<&SpriteAnimator::sprites, &SpriteAnimator::frameRate, &SpriteAnimator::playing,
                &SpriteAnimator::spriteRenderer, &SpriteAnimator::animationComponent>();
}

void TimeMachine::Describe(TypeDescription<TimeMachine> type) { type.Base<Component>(); }

DESCRIBED_TYPE(TimeMachine, "Norvex.TimeMachine")
DESCRIBED_TYPE(TextView, "Norvex.TextView")
DESCRIBED_TYPE(CounterView, "Norvex.CounterView")
DESCRIBED_TYPE(ProgressImageView, "Norvex.ProgressImageView")
DESCRIBED_TYPE(ParticleBurstView, "Norvex.ParticleBurstView")
DESCRIBED_TYPE(ParticleSystemView, "Norvex.ParticleSystemView")
DESCRIBED_TYPE(TrailRendererView, "Norvex.TrailRendererView")
DESCRIBED_TYPE(PlayableView, "Norvex.PlayableView")
DESCRIBED_TYPE(SpriteAnimator, "Norvex.SpriteAnimator")

}
