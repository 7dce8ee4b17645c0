#include "Game/Accounts/Age/AgeGatePopup.h"

#include "Game/Launch/PrivacyPolicyPopup.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

void AgeGatePopup::OnCreated() {
    BasePopup::OnCreated();
    if (messageText)
        messageTextLocalStartY = messageText->GetTransform()->LocalPosition().y;
    SetConfirmActive(false);
}

// A popup that was kept from an earlier answer must not show it.
bool AgeGatePopup::Setup() {
    if (ageText)
        ageText->SetText("");
    SetConfirmActive(false);
    return true;
}

void AgeGatePopup::SetConfirmActive(bool active) {
    confirmButton->Host()->SetActive(active);
    greyedOutConfirmButton->Host()->SetActive(!active);
}

void AgeGatePopup::ButtonPress(const std::string &input) {
    constexpr size_t mostDigits = 3;
    if (!ageText) {
        if (Norvex::ILogProvider *log = Services::GetLogger<AgeGatePopup>().Error())
            log->Log("AgeGatePopup - missing ageText");
        return;
    }
    std::string digits = ageText->Text();
    if (input == "<")
        digits = digits.substr(0, digits.size() - 1);
    else if (digits.size() < mostDigits && (input != "0" || !digits.empty()))
        digits += input;
    ageText->SetText(digits);
    SetConfirmActive(!digits.empty());
}

void AgeGatePopup::Confirm() {
    constexpr int32_t oldest = 150;
    const std::optional<int32_t> age = TryParse<int32_t>(ageText->Text());
    if (!age)
        return GreyedOutConfirm();
    Kelvane::ComplianceSdk::ComplianceService::Service()->SetAge(std::clamp(*age, 0, oldest));
    PrivacyPolicyPopup::SaveAffirmation();
    Close();
}

void AgeGatePopup::GreyedOutConfirm() { ShowMessage(Services::Translation()->Translate(age_invalid_loc_key), 2.5f); }

void AgeGatePopup::ShowMessage(const std::string &message, float duration) {
    if (!messageText || std::exchange(messageTextAnimating, true))
        return;
    messageText->SetText(message);
    messageText->Host()->SetActive(true);
    Services::Async()->StartRoutine(ProcessMessageAnimations(this, duration));
}

Routine AgeGatePopup::ProcessMessageAnimations(Ref<AgeGatePopup> popup, float duration) {
    for (float remaining = duration; popup && remaining > 0; remaining -= FrameTime::Delta()) {
        const float left = remaining / duration;
        popup->PlaceMessage(popup->messageTweenY * (1 - left * left * left), std::min(2 * left, 1.f));
        co_await NextFrame();
    }
    if (!popup)
        co_return;
    popup->messageText->Host()->SetActive(false);
    popup->PlaceMessage(0, 1);
    popup->messageTextAnimating = false;
}

void AgeGatePopup::PlaceMessage(float risen, float alpha) {
    Transform &transform = *messageText->GetTransform();
    Vector3 position = transform.LocalPosition();
    position.y = messageTextLocalStartY + risen;
    transform.SetLocalPosition(position);
    Color color = messageText->Color();
    color.a = alpha;
    messageText->SetColor(color);
}

void AgeGatePopup::Describe(TypeDescription<AgeGatePopup> type) {
    type.Base<BasePopup>()
        .Field<&AgeGatePopup::ageText>("ageText")
        .Field<&AgeGatePopup::messageText>("messageText")
        .Field<&AgeGatePopup::messageTweenY>("messageTweenY")
        .Field<&AgeGatePopup::age_invalid_loc_key>("age_invalid_loc_key")
        .Field<&AgeGatePopup::confirmButton>("confirmButton")
        .Field<&AgeGatePopup::greyedOutConfirmButton>("greyedOutConfirmButton")
        .Method<&AgeGatePopup::ButtonPress>("ButtonPress")
        .Method<&AgeGatePopup::Confirm>("Confirm")
        .Method<&AgeGatePopup::GreyedOutConfirm>("GreyedOutConfirm");
}
DESCRIBED_TYPE(AgeGatePopupConfig, "Tarrowby.AgeGatePopupConfig")
DESCRIBED_TYPE(AgeGatePopup, "Tarrowby.AgeGatePopup")

}
