#pragma once

#include "Game/OutOfMoves/IDesperateBuyViews.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The slot for these banners. While the popup makes its offer, or asks whether the player is sure, the running events
// with the lowest priority value have it; else its default one does.
class DesperateBuyPopupsBannerManager final : public ModelBindableObjectManager,
                                              public IDesperateBuyPopupsBannerManager {
public:
    DesperateBuyPopupState PopupState() const { return popupState; }
    // It shows at the next refresh.
    void SetPopupState(DesperateBuyPopupState state) { popupState = state; }
    // The popup makes its offer, also for the first time. It neither asks whether the player is sure nor tells what he
    // would lose.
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
    // Empty for an event that has none now.
    WeakReference BannerOf(const Norvex::IEventModel &model) const;

    DesperateBuyPopupState popupState = DesperateBuyPopupState::OutOfMoves;
};

}
