#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Text/Label.h"

// Links within a text, as in <link="privacy_policy">, that open a page in the browser.
namespace Tarrowby {

// Where the legal texts are. Children have their own.
struct PrivacyPolicyAndTermsOfServiceLinks {
    static std::string PrivacyPolicyLink();
    static std::string TermsOfServiceLink() { return PrivacyPolicyLink() + "?section=terms-of-service"; }
};

class TextLinkHandler : public Component, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;
    // What a click on this point of the screen opens; empty for nothing.
    std::string AddressAt(const Vector2 &screenPoint) const;

    static void Describe(TypeDescription<TextLinkHandler> type);

protected:
    static constexpr std::string_view PRIVACY_POLICY = "privacy_policy";
    static constexpr std::string_view TERMS_OF_SERVICE = "terms_of_service";

    void OnCreated() override;
    // Empty for a link that it does not know.
    virtual std::string AddressOf(std::string_view linkId) const = 0;

    // The one beside it, if none is named.
    Ref<Label> labelText;
};

// Both legal texts, at addresses that designers name; "{server}" is the backend.
class AgeGateTextLinkHandler final : public TextLinkHandler {
public:
    static void Describe(TypeDescription<AgeGateTextLinkHandler> type);

protected:
    std::string AddressOf(std::string_view linkId) const override;

private:
    std::string privatePolicyLink;
    std::string termsOfServiceLink;
};

// What the privacy policy says on sharing data.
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

// The terms of service. Its object is only shown where the live configuration asks for it.
class PurchaseDisclaimerHandler final : public TextLinkHandler {
public:
    static void Describe(TypeDescription<PurchaseDisclaimerHandler> type);

protected:
    void OnCreated() override;
    std::string AddressOf(std::string_view linkId) const override;
};

}
