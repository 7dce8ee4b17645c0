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

// Simple views for a label, an image, particles or a timeline.
namespace Norvex {

// Shows a number or text in the world.
class TextView final : public View, public IBoundComponent {
public:
    Label *Value() const { return value.Get(); }
    void SetCount(int32_t count);
    Ref<DataAsset> BindingKey() const override { return bindingKey; }

    OneShotAction<> &OnShown() override { return presenter ? presenter->OnShown() : View::OnShown(); }
    OneShotAction<> &OnHidden() override { return presenter ? presenter->OnHidden() : View::OnHidden(); }
    // Without a presenter, the text stays visible for a second.
    void ShowThenHide() override;

    static void Describe(TypeDescription<TextView> type);

protected:
    void DoShow() override;
    void DoHide() override;

private:
    Ref<Label> value;
    // If set, this view is shown and hidden in place of the TextView.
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

// A progress bar. Only Reset makes it shorter.
class ProgressImageView final : public View {
public:
    float MaxValue() const { return maxValue; }
    void Reset(float newMaxValue);
    // Adds to the value; the bar follows over the next frames.
    void Increment(float delta);
    // The displayed progress, from 0 to 1.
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
    // Seconds to fill the whole bar; 0 for no animation.
    float lerpDuration = 1;
    // startOffset is the share of the image that is always full, endOffset the share that is always empty.
    float startOffset = 0;
    float endOffset = 0;
    float maxValue = 1;

    float currentValue = 0;
    float currentProgress = 0;
};

// Particles that are emitted once. After the last one, the view reports that it is shown and hidden, and discards
// itself.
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

// Particles that are emitted until the view is hidden. The remaining ones then finish.
class ParticleSystemView final : public View {
public:
    // Returns the particle system on the view's object or below it.
    ParticleSystem *Particles();
    static void Describe(TypeDescription<ParticleSystemView> type);

protected:
    void DoShow() override;
    void DoHide() override;

private:
    void OnStopped() { OnHidden().Invoke(); }

    Ref<ParticleSystem> rootParticleSystem;
};

// A trail. When hidden, it fades out.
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

// Plays a timeline. Counts as shown when the timeline has ended.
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

    // Called when the last particle or trail has gone, or at once if there are none.
    OneShotAction<> onHidden;
    // Does nothing if hiding is already in progress.
    void Hide();

private:
    void OnTransientViewHidden();

    std::vector<Ref<View>> views;
    int activeViewCount = 0;
};

// Shows its sprites one after another, over and over until it is stopped.
class SpriteAnimator : public Component {
public:
    void Play();
    // Returns to the first sprite.
    void Stop();

    static void Describe(TypeDescription<SpriteAnimator> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;
    // Shows a frame: here on the sprite renderer, in subclasses elsewhere.
    virtual void SetFlipBookSprite(Sprite *sprite);

    std::vector<Ref<Sprite>> sprites;

private:
    void ShowSprite();

    int32_t frameRate = 20;
    bool playing = false;
    Ref<SpriteRenderer> spriteRenderer;
    // An animation clip that starts together with the sprites.
    Ref<ClipPlayer> animationComponent;

    float delta = 0;
    size_t index = 0;
};

// An empty component with which designers can mark objects.
class TimeMachine final : public Component {
public:
    static void Describe(TypeDescription<TimeMachine> type);
};

}
