#pragma once

#include "Game/Accounts/Age/CcpaButton.h"
#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

class OverlayMessageComponent;
class ToggleCheckBox;

// Has the player say whether his data may be shared: a checked box allows it. Children can't check it.
class CcpaPopup final : public BasePopup<CCPAPopupConfig> {
public:
    static constexpr std::string_view OFFLINE = "ccpa_offline";
    static constexpr std::string_view SERVER = "ccpa_server_error";
    static constexpr std::string_view UNDERAGE = "ccpa_underage";

    // If the player is known to be under age, unchecks the box again and shows why.
    void OnToggeledOn();
    // The popup stays open until the backend has taken the choice.
    void OnConfirm();

    static void Describe(TypeDescription<CcpaPopup> type);

protected:
    bool Setup() override;

private:
    void OnFailed(const std::exception_ptr &error);
    void ShowMessage(std::string_view key);

    Ref<Label> bodyText;
    Ref<ToggleCheckBox> checkbox;
    Ref<OverlayMessageComponent> overlayMessage;
    // The button that confirms.
    Ref<Button> button;
};

}
