#pragma once

#include "Engine/UI/Binding/Bindings.h"
#include "Engine/UI/Views/View.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Animation/TimelineDirector.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Text/Label.h"

// The views that need nothing but a label, a picture, particles or a timeline.
namespace Norvex {

// A number or text in the world.
class TextView final : public View, public IBoundComponent {
public:
    Label *Value() const { return value.Get(); }
    void SetCount(int32_t count);
    Ref<DataAsset> BindingKey() const override { return bindingKey; }

    OneShotAction<> &OnShown() override { return presenter ? presenter->OnShown() : View::OnShown(); }
    OneShotAction<> &OnHidden() override { return presenter ? presenter->OnHidden() : View::OnHidden(); }
    // Without a presenter it stays for a second.
    void ShowThenHide() override;

    static void Describe(TypeDescription<TextView> type);

protected:
    void DoShow() override;
    void DoHide() override;

private:
    Ref<Label> value;
    // Shows and hides in its place.
    Ref<View> presenter;
    Ref<DataAsset> bindingKey;
};

class CounterView final : public View {
public:
    int32_t Count() const { return count; }
    void SetCount(int32_t value);
    void Increment() { SetCount(count + 1); }
    void Decrement() { SetCount(count - 1); }
    void Reset() { SetCount(0); }

    static void Describe(TypeDescription<CounterView> type);

private:
    Ref<Label> countText;
    int32_t count = 0;
};

// A bar that fills up. It never goes back but by Reset.
class ProgressImageView final : public View {
public:
    float MaxValue() const { return maxValue; }
    void Reset(float newMaxValue);
    // The bar catches up over the next frames.
    void Increment(float delta);
    // What is shown, 0 to 1.
    float ProgressValue() const;
    void SetProgressValue(float progress);

    static void Describe(TypeDescription<ProgressImageView> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnUpdate() override;

private:
    Ref<ComponentSetBinding> componentBinder;
    Ref<Image> image;
    // Seconds for the whole bar; 0 jumps.
    float lerpDuration = 1;
    // The parts of the image that are always full, and always empty.
    float startOffset = 0;
    float endOffset = 0;
    float maxValue = 1;

    float currentValue = 0;
    float currentProgress = 0;
};

// Particles that come once: shown when the last one has gone, and then it discards itself.
class ParticleBurstView final : public View {
public:
    static void Describe(TypeDescription<ParticleBurstView> type);

protected:
    void OnCreated() override;
    void DoShow() override;

private:
    void OnStopped();

    Ref<ParticleSystem> rootParticleSystem;
};

// Particles for as long as they are wanted. Hiding lets the living ones finish.
class ParticleSystemView final : public View {
public:
    // On its object or below.
    ParticleSystem *Particles();
    static void Describe(TypeDescription<ParticleSystemView> type);

protected:
    void DoShow() override;
    void DoHide() override;

private:
    void OnStopped() { OnHidden().Invoke(); }

    Ref<ParticleSystem> rootParticleSystem;
};

// Hiding lets the trail fade.
class TrailRendererView final : public View {
public:
    TrailRenderer *Trail() const { return GetComponentInChildren<TrailRenderer>(true); }
    static void Describe(TypeDescription<TrailRendererView> type);

protected:
    void DoShow() override;
    void DoHide() override;

private:
    Routine CoHide();
};

// Shown when its timeline has come to its end.
class PlayableView final : public View {
public:
    static void Describe(TypeDescription<PlayableView> type);

protected:
    void OnCreated() override;
    void DoShow() override;

private:
    Ref<TimelineDirector> director;
};

// Hides all particles and trails of an object.
class TransientViewHider final : public Target {
public:
    explicit TransientViewHider(SceneObject &root);

    // When the last one has gone; at once when there are none.
    OneShotAction<> onHidden;
    // Does nothing while it is still at it.
    void Hide();

private:
    void OnTransientViewHidden();

    std::vector<Ref<View>> views;
    int activeViewCount = 0;
};

// A film of sprites.
class SpriteAnimator : public Component {
public:
    void Play();
    // Back to the first one.
    void Stop();

    static void Describe(TypeDescription<SpriteAnimator> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;
    // Shows one; here on the sprite renderer.
    virtual void SetFlipBookSprite(Sprite *sprite);

    std::vector<Ref<Sprite>> sprites;

private:
    void ShowSprite();

    int32_t frameRate = 20;
    bool playing = false;
    Ref<SpriteRenderer> spriteRenderer;
    // Plays beside it.
    Ref<ClipPlayer> animationComponent;

    float delta = 0;
    size_t index = 0;
};

// Only marks its object.
class TimeMachine final : public Component {
public:
    static void Describe(TypeDescription<TimeMachine> type);
};

}
