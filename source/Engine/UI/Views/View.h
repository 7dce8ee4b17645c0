#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/UI/Binding/ComponentSet.h"
#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"

namespace Norvex {

// What can be placed, shown and hidden: see View.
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

// One visible thing: a piece, an effect, a counter. It is shown and hidden always in the same way, however long that
// takes: OnShown is called when the showing is over, and OnHidden when it has gone. Both are called once and then
// forgotten, so a caller hands in what comes next:
//
//     View *burst = Instantiate(prototype, parent);
//     burst->Show(Delegate(burst, &View::Discard));
//
// A view that takes its time overrides DoShow and DoHide, and invokes the two when it is done.
class View : public ComponentBehavior, public IPresenter, public IUpdater {
public:
    ~View() override;

    OneShotAction<> &OnShown() override { return onShown; }
    OneShotAction<> &OnHidden() override { return onHidden; }

    // A callback takes the place of one that still waits.
    void Show(Action whenShown = {}) final;
    void Hide(Action whenHidden = {}) final;
    void ShowThenHide() override;
    // For effects that nobody keeps: discarded as soon as they were shown.
    void ShowOnce(const Action &whenShown = {});
    // Its user is done with it. Usually that ends the scene object.
    void Discard() override { Dispose(); }
    virtual void Dispose();

    void SetLocalPosition(const Vector3 &position) final;

    // Called every frame while the view is enabled.
    void Subscribe(const Callback &callback) override { onUpdate.Add(callback); }
    void Unsubscribe(const Callback &callback) override { onUpdate.Remove(callback); }

    static void Describe(TypeDescription<View> type);

protected:
    virtual void DoShow();
    virtual void DoHide();

    // Who overrides this calls it.
    void OnUpdate() override;

private:
    void HideAfterShowing() { Hide(); }

    OneShotAction<> onShown;
    OneShotAction<> onHidden;
    Signal<View, float> onUpdate;
};

}
