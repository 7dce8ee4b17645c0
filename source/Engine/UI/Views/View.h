#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/UI/Binding/ComponentSet.h"
#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"

namespace Norvex {

// The interface of View: an object that can be placed, shown and hidden.
class IPresenter {
public:
    virtual ~IPresenter() = default;

    virtual void SetLocalPosition(const Vector3 &position) = 0;
    virtual OneShotAction<> &OnShown() = 0;
    virtual OneShotAction<> &OnHidden() = 0;
    virtual void Show(Action whenShown = {}) = 0;
    virtual void Hide(Action whenHidden = {}) = 0;
    virtual void ShowThenHide() = 0;
    virtual void Discard() = 0;
};

// A visible object, such as a piece, an effect or a counter. OnShown is called when the show animation has ended, and
// OnHidden when the view has disappeared. Both actions are cleared when called, so a caller passes in what comes next:
//
//     View *burst = Instantiate(prototype, parent);
//     burst->Show(Delegate(burst, &View::Discard));
//
// Animated views override DoShow and DoHide, and invoke the two actions at the end.
class View : public ComponentBehavior, public IPresenter, public IUpdater {
public:
    ~View() override;

    OneShotAction<> &OnShown() override { return onShown; }
    OneShotAction<> &OnHidden() override { return onHidden; }

    // A new callback replaces one that hasn't been called yet.
    void Show(Action whenShown = {}) final;
    void Hide(Action whenHidden = {}) final;
    void ShowThenHide() override;
    // Shows the view, such as a short effect, and then discards it.
    void ShowOnce(const Action &whenShown = {});
    // Called when the view is no longer needed. By default destroys the scene object.
    void Discard() override { Dispose(); }
    virtual void Dispose();

    void SetLocalPosition(const Vector3 &position) final;

    // The callbacks are called every frame while the view is enabled.
    void Subscribe(const Callback &callback) override { onUpdate.Add(callback); }
    void Unsubscribe(const Callback &callback) override { onUpdate.Remove(callback); }

    static void Describe(TypeDescription<View> type);

protected:
    virtual void DoShow();
    virtual void DoHide();

    // Overrides must call this.
    void OnUpdate() override;

private:
    void HideAfterShowing() { Hide(); }

    OneShotAction<> onShown;
    OneShotAction<> onHidden;
    Signal<View, float> onUpdate;
};

}
