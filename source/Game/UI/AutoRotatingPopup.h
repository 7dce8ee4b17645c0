#pragma once

#include "Game/UI/BasePopup.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EngineEvents.h"
#include "Hostside/Animation/AnimatorController.h"

namespace Tarrowby {

// A popup with one view for portrait and one for landscape. Only the view that fits the screen is shown and bound.
// Turning the screen swaps them at once. Derive from AutoRotatingPopup.
class TwoLayoutPopup : public GamePopup {
public:
    ~TwoLayoutPopup() override;

    void BindComponents() override;
    void UnbindComponents() override;
    void ShowView() override;
    void HideView() override;
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<TwoLayoutPopup> type);

protected:
    void OnCreated() override;
    void OnOpening() override;

    virtual void OnScreenOrientationChange(Norvex::ScreenOrientationChangeEvent &event);
    // An orientation that is neither portrait nor landscape changes nothing.
    virtual void SetActiveCanvas(ScreenOrientation orientation);
    virtual void SwapView();

    Ref<CanvasView> portraitCanvasView;
    Ref<CanvasView> landscapeCanvasView;
    Ref<CanvasView> activeCanvas;
    Ref<CanvasView> inactiveCanvas;

private:
    void Choose(CanvasView &active, CanvasView &inactive, AnimatorController *controller);

    // If null, the animator keeps the controller that it has.
    Ref<AnimatorController> portraitOverrideController;
    Ref<AnimatorController> landscapeOverrideController;
    Norvex::BusHandlers handlers;
};

// The base of popups with two layouts. TConfig is the class of the configuration, TView that of both views.
template <std::derived_from<Norvex::PopupConfig> TConfig = Norvex::PopupConfig,
          std::derived_from<Norvex::CanvasView> TView = Norvex::CanvasView,
          std::derived_from<TwoLayoutPopup> TBase = TwoLayoutPopup>
class AutoRotatingPopup : public BasePopup<TConfig, TBase> {
public:
    TView &PortraitCanvas() const { return dynamic_cast<TView &>(*this->portraitCanvasView); }
    TView &LandscapeCanvas() const { return dynamic_cast<TView &>(*this->landscapeCanvasView); }

    static void Describe(TypeDescription<AutoRotatingPopup> type) { type.template Base<BasePopup<TConfig, TBase>>(); }

protected:
    TView &ActiveCanvas() const { return dynamic_cast<TView &>(*this->activeCanvas); }
    TView &InactiveCanvas() const { return dynamic_cast<TView &>(*this->inactiveCanvas); }
};

}
