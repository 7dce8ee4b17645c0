/*
 * Takes the player's age from the pad or the keyboard and hands it to the compliance service. Both
 * ways of typing go through ButtonPress, which keeps the text a valid age or empty and switches
 * the confirm button to match. Confirm reads the age back from that text, so the text field is the
 * only place where it is held.
 */
#include "Game/Accounts/Age/AgeGatePopup.h"

#include "Game/Debug/IDebugService.h"
#include "Game/Launch/PrivacyPolicyPopup.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

void AgeGatePopup::OnCreated() {
    BasePopup::OnCreated();
    message.SetUp(messageText);
    SetConfirmActive(false);
    // Closes the popup if the phone tells the player's age meanwhile.
    Kelvane::ComplianceSdk::ComplianceService::Service()->OnAgeGateSelected.Add(
        {this, [this](const Kelvane::ComplianceSdk::StatePtr &) { Close(); }});
}

// Clears the age that was typed last time, since the popup may be reused.
bool AgeGatePopup::Setup() {
    if (ageText)
        ageText->SetText("");
    SetConfirmActive(false);
    return true;
}

// Exactly one of the two buttons is active at a time. The grey one still takes clicks, to explain
// why the age isn't accepted.
void AgeGatePopup::SetConfirmActive(bool active) {
    confirmButton->Host()->SetActive(active);
    greyedOutConfirmButton->Host()->SetActive(!active);
}

void AgeGatePopup::OnUpdate() {
    const ServiceRef<IDebugService> tools;
    // Keys typed into an open debug menu, or while the popup hides, must not change the age.
    if (Hiding() || (tools && tools->IsAnyMenuOpen()))
        return;
    for (const char key : Input::TypedText())
        if (IsDigit(key))
            ButtonPress(std::string(1, key));
    if (Input::WentDown(KeyCode::Backspace))
        ButtonPress("<");
    if (Input::WentDown(KeyCode::Return))
        Confirm();
}

void AgeGatePopup::ButtonPress(const std::string &input) {
    // The limit applies to the number after the new digit: "15" and "0" give 150, which is kept,
    // while "15" and "1" give 151, so the "1" is dropped and "15" stays.
    constexpr int32_t oldest = 150;
    if (!ageText) {
        Services::GetLogger<AgeGatePopup>().Error("AgeGatePopup - missing ageText");
        return;
    }
    std::string digits = ageText->Text();
    // Removing from an empty text is harmless: size() - 1 wraps round to the largest value, and
    // substr cuts it to the length of 0.
    if (input == "<")
        digits = digits.substr(0, digits.size() - 1);
    else if ((input != "0" || !digits.empty()) && TryParse<int32_t>(digits + input).value_or(0) <= oldest)
        digits += input;
    ageText->SetText(digits);
    SetConfirmActive(!digits.empty());
}

void AgeGatePopup::Confirm() {
    // The return key gets here even while the confirm button is hidden. An empty text doesn't
    // parse, so the player sees the message and the popup stays open.
    const std::optional<int32_t> age = TryParse<int32_t>(ageText->Text());
    if (!age)
        return GreyedOutConfirm();
    Kelvane::ComplianceSdk::ComplianceService::Service()->SetAge(*age);
    PrivacyPolicyPopup::SaveAffirmation();
    Close();
}

void AgeGatePopup::GreyedOutConfirm() {
    message.Show(Services::Translation()->Translate(age_invalid_loc_key), messageTweenY, 2.5f);
}

void AgeGatePopup::Describe(TypeDescription<AgeGatePopup> type) {
    type.Base<BasePopup>()
        .Fields<&AgeGatePopup::ageText, &AgeGatePopup::messageText, &AgeGatePopup::messageTweenY,
                &AgeGatePopup::age_invalid_loc_key, &AgeGatePopup::confirmButton,
                &AgeGatePopup::greyedOutConfirmButton>()
        .Methods<&AgeGatePopup::ButtonPress, &AgeGatePopup::Confirm, &AgeGatePopup::GreyedOutConfirm>();
}
DESCRIBED_TYPE(AgeGatePopupConfig, "Tarrowby.AgeGatePopupConfig")
DESCRIBED_TYPE(AgeGatePopup, "Tarrowby.AgeGatePopup")

}
