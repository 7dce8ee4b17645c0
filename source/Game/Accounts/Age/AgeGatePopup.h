#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/Motion/RisingMessage.h"
#include "Game/UI/PopupConfigs.h"

namespace Hostside {
class Label;
class TextField;
}

namespace Tarrowby {

using AgeGatePopupConfig = PlainPopupConfig<CanvasViewType::AGE_GATE_POPUP>;

// Asks for the player's age on a pad of digits; the keyboard's digits work, too. The popup can't be left without an
// age.
class AgeGatePopup final : public BasePopup<AgeGatePopupConfig> {
public:
    // Adds a digit, or removes the last one for "<". Ignores digits that would make the age begin with 0 or exceed 150.
    void ButtonPress(const std::string &input);
    void Confirm();
    void GreyedOutConfirm();

    static void Describe(TypeDescription<AgeGatePopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    void OnAndroidBackButton() override {}

private:
    void OnUpdate() override;
    void SetConfirmActive(bool active);

    Ref<TextField> ageText;
    Ref<Label> messageText;
    float messageTweenY = 85;
    std::string age_invalid_loc_key = "age_gate_age_invalid";
    Ref<Button> confirmButton;
    Ref<Button> greyedOutConfirmButton;

    RisingMessage message;
};

}
