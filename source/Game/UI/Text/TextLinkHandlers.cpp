/*
 * Opens web pages when the player clicks links in a label. A click goes from OnPointerClick to
 * AddressAt, which finds the link under the pointer, and on to AddressOf, where each subclass maps
 * the link's id to an address. An empty address means at every step that nothing is opened.
 * Subclasses that override OnCreated call the base first, because it finds the label.
 */
#include "Game/UI/Text/TextLinkHandlers.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/SmallFeatureConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

using namespace Norvex;

std::string PrivacyPolicyAndTermsOfServiceLinks::PrivacyPolicyLink() {
    // Evaluated at each call, so the address follows the current age state. Without an age gate
    // service, the player counts as not under age.
    const ServiceRef<IAgeGateService> ageGate;
    return ServerRoot::Fill(ageGate && ageGate->UnderAge() ? "{server}/privacytos/" : "{server}/privacyandterms/");
}

void TextLinkHandler::OnCreated() {
    // A label set in the fields takes precedence over the one on the same object.
    if (!labelText)
        labelText = GetComponent<Label>();
}

void TextLinkHandler::OnPointerClick(PointerEvent &event) {
    if (const std::string address = AddressAt(event.position); !address.empty())
        Device::OpenAddress(address);
}

std::string TextLinkHandler::AddressAt(const Vector2 &screenPoint) const {
    const Camera *camera = Require(Canvas::Of(*this), "canvas").WorldCamera();
    // A point outside the label's rectangle never reaches the link search. Both tests need the
    // same camera to read the screen point alike.
    if (!labelText->GetRectTransform()->ContainsScreenPoint(screenPoint, camera))
        return {};
    const int link = labelText->FindLink(screenPoint, camera);
    // A negative index means that there is no link at the point.
    return link < 0 ? "" : AddressOf(labelText->LinkId(link));
}

// Takes both addresses from its own fields instead of PrivacyPolicyAndTermsOfServiceLinks, so the
// age gate doesn't choose between them here. Fill lets the fields contain the server placeholder.
std::string AgeGateTextLinkHandler::AddressOf(std::string_view linkId) const {
    if (linkId == PRIVACY_POLICY)
        return ServerRoot::Fill(privatePolicyLink);
    return linkId == TERMS_OF_SERVICE ? ServerRoot::Fill(termsOfServiceLink) : "";
}

std::string CcpaTextLinkHandler::AddressOf(std::string_view linkId) const {
    const bool isKnown = linkId == "ccpa_privacy_policy";
    // The fragment is added behind the finished address, so it applies to whichever policy page
    // was chosen for the player's age.
    return isKnown ? PrivacyPolicyAndTermsOfServiceLinks::PrivacyPolicyLink() + "#data-sharing" : "";
}

void PrivacyPolicyTextLinkHandler::OnCreated() {
    TextLinkHandler::OnCreated();
    // A label that isn't a raycast target gets no pointer clicks, so its links would do nothing.
    // This has to follow the base's OnCreated, which may only now have set labelText.
    labelText->SetRaycastTarget(true);
}

std::string PrivacyPolicyTextLinkHandler::AddressOf(std::string_view linkId) const {
    return linkId == PRIVACY_POLICY ? PrivacyPolicyAndTermsOfServiceLinks::PrivacyPolicyLink() : "";
}

void PurchaseDisclaimerHandler::OnCreated() {
    TextLinkHandler::OnCreated();
    // Without a configuration the disclaimer counts as switched off. The check runs only on
    // creation, so a later change of the setting doesn't show or hide the object.
    const SmallFeatureConfig *features = Services::Config() ? Services::Config()->Get<SmallFeatureConfig>() : nullptr;
    if (!features || !features->purchaseDisclaimerText)
        Host()->SetActive(false);
}

// Only the terms of service lead anywhere; a link with another id is ignored.
std::string PurchaseDisclaimerHandler::AddressOf(std::string_view linkId) const {
    return linkId == TERMS_OF_SERVICE ? PrivacyPolicyAndTermsOfServiceLinks::TermsOfServiceLink() : "";
}

// labelText may be left unset, as OnCreated then looks for a label on the same object.
void TextLinkHandler::Describe(TypeDescription<TextLinkHandler> type) {
    type.Base<Component>().Fields<&TextLinkHandler::labelText>();
}
void AgeGateTextLinkHandler::Describe(TypeDescription<AgeGateTextLinkHandler> type) {
    type.Base<TextLinkHandler>()
        .Fields<&AgeGateTextLinkHandler::privatePolicyLink, &AgeGateTextLinkHandler::termsOfServiceLink>();
}
void CcpaTextLinkHandler::Describe(TypeDescription<CcpaTextLinkHandler> type) { type.Base<TextLinkHandler>(); }
void PrivacyPolicyTextLinkHandler::Describe(TypeDescription<PrivacyPolicyTextLinkHandler> type) {
    type.Base<TextLinkHandler>();
}
void PurchaseDisclaimerHandler::Describe(TypeDescription<PurchaseDisclaimerHandler> type) {
    type.Base<TextLinkHandler>();
}
DESCRIBED_TYPE(TextLinkHandler, "Tarrowby.TextLinkHandler")
DESCRIBED_TYPE(AgeGateTextLinkHandler, "Tarrowby.AgeGateTextLinkHandler")
DESCRIBED_TYPE(CcpaTextLinkHandler, "Tarrowby.CcpaTextLinkHandler")
DESCRIBED_TYPE(PrivacyPolicyTextLinkHandler, "Tarrowby.PrivacyPolicyTextLinkHandler")
DESCRIBED_TYPE(PurchaseDisclaimerHandler, "Tarrowby.PurchaseDisclaimerHandler")

}
