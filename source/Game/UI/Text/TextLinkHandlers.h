#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Text/Label.h"

// Links within a text, as in <link="privacy_policy">, that open a page in the browser.
namespace Tarrowby {

// The addresses of the legal texts. Players under the age limit get other texts than adults.
struct PrivacyPolicyAndTermsOfServiceLinks {
    static std::string PrivacyPolicyLink();
    static std::string TermsOfServiceLink() { return PrivacyPolicyLink() + "?section=terms-of-service"; }
};

class TextLinkHandler : public Component, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;
    // The address of the link at this point of the screen; empty if there is none.
    std::string AddressAt(const Vector2 &screenPoint) const;

    static void Describe(TypeDescription<TextLinkHandler> type);

protected:
    static constexpr std::string_view PRIVACY_POLICY = "privacy_policy";
    static constexpr std::string_view TERMS_OF_SERVICE = "terms_of_service";

    void OnCreated() override;
    // Returns the address of a link; empty for an unknown link.
    virtual std::string AddressOf(std::string_view linkId) const = 0;

    // The label with the links; if null, the label on the same object.
    Ref<Label> labelText;
};

// Opens the privacy policy or the terms of service, at addresses that designers set. "{server}" in an address is the
// backend.
class AgeGateTextLinkHandler final : public TextLinkHandler {
public:
    static void Describe(TypeDescription<AgeGateTextLinkHandler> type);

protected:
    std::string AddressOf(std::string_view linkId) const override;

private:
    std::string privatePolicyLink;
    std::string termsOfServiceLink;
};

// Opens the privacy policy's section on sharing data.
class CcpaTextLinkHandler final : public TextLinkHandler {
public:
    static void Describe(TypeDescription<CcpaTextLinkHandler> type);

protected:
    std::string AddressOf(std::string_view linkId) const override;
};

class PrivacyPolicyTextLinkHandler final : public TextLinkHandler {
public:
    static void Describe(TypeDescription<PrivacyPolicyTextLinkHandler> type);

protected:
    void OnCreated() override;
    std::string AddressOf(std::string_view linkId) const override;
};

// Opens the terms of service. Its object is only shown if the live configuration says so.
class PurchaseDisclaimerHandler final : public TextLinkHandler {
public:
    static void Describe(TypeDescription<PurchaseDisclaimerHandler> type);

protected:
    void OnCreated() override;
    std::string AddressOf(std::string_view linkId) const override;
};

}
