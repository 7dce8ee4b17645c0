#pragma once

#include "Game/OutOfMoves/IDesperateBuyViews.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Binding/ModelBindableObject.h"

// The banners with which the out-of-moves popup, and the question whether to leave a level, tell what is at stake.
namespace Tarrowby {

// A banner that looks different on each screen of the popup.
class IDesperateBuyPopupStateBinder {
public:
    virtual ~IDesperateBuyPopupStateBinder() = default;
    virtual void BindPopupState(DesperateBuyPopupState state) = 0;
};

// The banner of an event with a model of the class T.
template <typename T = void>
class DesperateBuyPopupsBanner : public Norvex::AbstractModelBindableObject<T>, public IDesperateBuyPopupStateBinder {
public:
    void BindPopupState(DesperateBuyPopupState state) override { dbPopupState = state; }

protected:
    DesperateBuyPopupState dbPopupState = DesperateBuyPopupState::OutOfMoves;
};
using UntypedDesperateBuyPopupsBanner = DesperateBuyPopupsBanner<>;

// A banner that counts time down while it is shown.
template <typename T>
class TickingDesperateBuyPopupsBanner : public DesperateBuyPopupsBanner<T> {
public:
    void Deactivate() override {
        StopTicking();
        DesperateBuyPopupsBanner<T>::Deactivate();
    }

protected:
    // Called at once, and then every second.
    virtual void OnSecond() = 0;
    void StartTicking() {
        Norvex::SecondTicker::Follow({this, &TickingDesperateBuyPopupsBanner::OnSecond});
        OnSecond();
    }
    void StopTicking() { Norvex::SecondTicker::Leave({this, &TickingDesperateBuyPopupsBanner::OnSecond}); }
};

}
