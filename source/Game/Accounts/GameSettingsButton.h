#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/Popup.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Tarrowby {

class ConditionalVisibilityController;
struct RequestSocialPanelOpenEvent;

// Opens the settings, but only while the map waits for input. Its pip reminds a player who should link an account.
class GameSettingsButton final : public Norvex::AbstractBindableComponent, public IPointerClickHandler {
public:
    GameSettingsButton();

    void Bind() override;
    void Unbind() override;
    void OnPointerClick(PointerEvent &event) override;
    bool ShouldShowPip() const;
    void RefreshNotificationPipState();

    static void Describe(TypeDescription<GameSettingsButton> type);

private:
    void OnPopupClosed(Norvex::PopupClosedEvent &event);
    void OnRequestSocialPanelOpenEvent(RequestSocialPanelOpenEvent &event);
    void OpenSettings() const;

    // May be null.
    Ref<ConditionalVisibilityController> pipController;

    const std::shared_ptr<Norvex::GenericPopupConfig> settingsPopupConfig =
        std::make_shared<Norvex::GenericPopupConfig>();
    Norvex::BusHandlers handlers;
};

}
