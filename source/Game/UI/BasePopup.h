#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

class AndroidBackButtonListenerTB1;

// What all popups of the game share: their buttons report clicks, the back button closes the topmost popup once it has
// moved in, and tutorials hear when it has. New popups derive from the subclass BasePopup.
class GamePopup : public Norvex::AbstractPopup {
public:
    ~GamePopup() override;

    void OnShowComplete() override;

    static void Describe(TypeDescription<GamePopup> type);

protected:
    void OnCreated() override;
    void OnOpening() override;
    void AttachOnClickListenerToAllButtons() override;
    void OnButtonClickedForTracking(Button &button) override;

    // Called when any popup is displayed, or has closed. Always call the base class's OnPopupClosedEvent. Its
    // OnPopupDisplayedEvent unsubscribes when this popup is displayed, so leave it out to hear of later popups.
    virtual void OnPopupDisplayedEvent(Norvex::PopupDisplayedEvent &event);
    virtual void OnPopupClosedEvent(Norvex::PopupClosedEvent &event);
    virtual void OnCanvasViewShowComplete(Norvex::CanvasViewShowComplete &event);
    virtual void OnCanvasViewHideComplete(Norvex::CanvasViewHideComplete &event);

    // Closes the popup. Popups that have to be answered override this, and do nothing.
    virtual void OnAndroidBackButton();
    virtual void DispatchAndroidBackButtonEvent();

private:
    bool IsCurrent() const;
    void ListenToBackKey();
    void KeepBackKey();

    std::vector<Ref<Button>> doNotTrackTheseButtons;

    Ref<AndroidBackButtonListenerTB1> androidBackButtonListener;
    bool hasMovedIn = false;
    Norvex::BusHandlers handlers;
};

// The base of the game's popups, by the class of the configuration that they are opened with:
//
//     bool WinLevelPopup::Setup() {
//         score->SetText(Format("{0:N0}", Config().score));
//         return true;
//     }
template <std::derived_from<Norvex::PopupConfig> TConfig = Norvex::PopupConfig,
          std::derived_from<GamePopup> TBase = GamePopup>
class BasePopup : public TBase {
public:
    static void Describe(TypeDescription<BasePopup> type) { type.template Base<TBase>(); }

protected:
    TConfig &Config() const { return static_cast<TConfig &>(*Norvex::AbstractPopup::Config()); }

    void OnOpening() override {
        if (!dynamic_cast<TConfig *>(Norvex::AbstractPopup::Config().get()))
            throw CastError(this->Name() + " is opened with a " + Type::Of<TConfig>().FullName());
        TBase::OnOpening();
    }
};

// A popup whose template does everything, so that it needs no code of its own.
class BasicPopup : public BasePopup<> {
public:
    static void Describe(TypeDescription<BasicPopup> type);
};

}
