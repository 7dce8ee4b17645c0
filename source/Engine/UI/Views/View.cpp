/*
 * Runs the show and hide cycle of views. Show and Hide store the caller's callback and leave the
 * rest to DoShow and DoHide, which here switch the object on or off and invoke the callback
 * immediately.
 */
#include "Engine/UI/Views/View.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

View::~View() = default;

void View::Show(Action whenShown) {
    // Stored before DoShow, which may invoke it before returning. An empty callback leaves an
    // earlier one in place.
    if (whenShown)
        OnShown().Set(std::move(whenShown));
    DoShow();
}

void View::Hide(Action whenHidden) {
    if (whenHidden)
        OnHidden().Set(std::move(whenHidden));
    DoHide();
}

void View::ShowThenHide() {
    // Needed because overrides of DoShow, such as AnimatorView's, don't necessarily activate the
    // object.
    Host()->SetActive(true);
    Show(Delegate(this, &View::HideAfterShowing));
}

void View::ShowOnce(const Action &whenShown) {
    // Captures whenShown by value, since an animated show can end long after the caller's
    // reference is gone.
    Show(Action(this, [this, whenShown] {
        whenShown();
        Discard();
    }));
}

void View::DoShow() {
    Host()->SetActive(true);
    OnShown().Invoke();
}

void View::DoHide() {
    Host()->SetActive(false);
    OnHidden().Invoke();
}

void View::Dispose() { Destroy(Host()); }

void View::SetLocalPosition(const Vector3 &position) { GetTransform()->SetLocalPosition(position); }

void View::OnUpdate() { onUpdate.Raise(FrameTime::Delta()); }

void View::Describe(TypeDescription<View> type) { type.Base<ComponentBehavior>().Interface<IPresenter>(); }
DESCRIBED_TYPE(View, "Norvex.View")

}
