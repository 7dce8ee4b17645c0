#pragma once

#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/Hud/TextUpdaters.h"

namespace Tarrowby {

// Hands the model to the components of a competition's popup, and tells them when the popup has really been shown or
// hidden.
class PVPComponentDriver final : public AbstractCanvasComponentDriver<Norvex::IEventModel *> {
public:
    static void Describe(TypeDescription<PVPComponentDriver> type);
};

// A component that shows something of an event's model. It gets the model from any component driver above it.
class PVPComponent : public Norvex::BindableModelComponent<Norvex::IEventModel *> {
public:
    Norvex::IEventModel *EventModel() const { return eventModel.Get(); }
    void Setup(Norvex::IEventModel *const &model) override { eventModel = model; }
    virtual void Clear() {}
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<PVPComponent> type);

protected:
    // Null if the event is of another kind.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(eventModel.Get());
    }

private:
    Ref<Norvex::IEventModel> eventModel;
};

// A component of a popup with a PVPComponentDriver.
class PVPPopupComponent : public PVPComponent, public Norvex::IBindableCanvasComponent {
public:
    void OnShowComplete() override {}
    void OnHideComplete() override { Clear(); }

    static void Describe(TypeDescription<PVPPopupComponent> type);

protected:
    Norvex::IComponentBinder *FindBinder() const override { return GetComponentInParent<PVPComponentDriver>(); }
};

// A component with an animation that PVPAnimationSequence plays when the popup has opened.
class IPVPAnimatingComponent {
public:
    virtual ~IPVPAnimatingComponent() = default;
    // Run by the popup. Calls back once, when the animation is over.
    virtual Routine ProcessAnimations(Action onAnimComplete) = 0;
    // Called when the animations of all components with the same priority are over.
    virtual void AnimationsComplete() = 0;
    // Jumps to the end of the animation.
    virtual void CancelAnimations() = 0;
    // The highest plays first.
    virtual int32_t animPriority() const = 0;
};

// Follows the player's row of a ranking while it counts up what he has won.
class IPVPLeaderboardItemAnimObserver {
public:
    virtual ~IPVPLeaderboardItemAnimObserver() = default;
    virtual int32_t ProgressCount() const = 0;
    virtual void SetProgressCount(int32_t count) = 0;
    virtual void OnProgressAnimStart() = 0;
    virtual void OnProgressAnimEnd() = 0;
};

// Shows a score that counts up: the UI value of a TweenedValueModel.
class PVPProgressUpdater : public LabelTextUpdater {
public:
    static void Describe(TypeDescription<PVPProgressUpdater> type);

protected:
    std::string BuildString(Norvex::Observable &observable) const override;
};

}
