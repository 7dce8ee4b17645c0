#pragma once

#include "Game/OutOfMoves/IDesperateBuyViews.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The slot for live events' banners on the out-of-moves popup. Shows only the default banner while the moves are free,
// and none while the popup tells what the player would lose.
class DesperateBuyPopupsBannerManager final : public ModelBindableObjectManager,
                                              public IDesperateBuyPopupsBannerManager {
public:
    DesperateBuyPopupState PopupState() const { return popupState; }
    // Takes effect at the next refresh.
    void SetPopupState(DesperateBuyPopupState state) { popupState = state; }
    // Whether the popup makes its offer, be it the first one or a later one. False while it asks whether the player is
    // sure, or tells what he would lose.
    bool IsOffering() const {
        return popupState == DesperateBuyPopupState::OutOfMoves ||
               popupState == DesperateBuyPopupState::OutOfMoves_FTUE;
    }
    void SetupPopupStateOfBanner(DesperateBuyPopupState state) override;

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<DesperateBuyPopupsBannerManager> type);

protected:
    void AddActiveModels(BindableModels &models) override;
    void AddActiveEventModels(BindableModels &models) override;
    bool CanGenerateObjectLayout() const override { return popupState != DesperateBuyPopupState::LossAversion; }
    void BindCustomContextToObject(BindableObject &object) override;

private:
    // The event's banner; empty if it has none now.
    WeakReference BannerOf(const Norvex::IEventModel &model) const;

    DesperateBuyPopupState popupState = DesperateBuyPopupState::OutOfMoves;
};

}
