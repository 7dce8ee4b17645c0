/*
 * Passes texts, clicks and edits between the debug controls and the callbacks that their users
 * set. It also lets a screen ask IDebugService for a button when it is bound.
 */
#include "Game/Debug/GenericDebugControls.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

std::string GenericDebugButton::Text() const { return std::string(debugText->Text()); }
void GenericDebugButton::SetText(std::string_view text) { debugText->SetText(text); }

void GenericDebugButton::Describe(TypeDescription<GenericDebugButton> type) {
    type.Base<Component>().Fields<&GenericDebugButton::debugText>().Methods<&GenericDebugButton::OnClick>();
}
DESCRIBED_TYPE(GenericDebugButton, "Tarrowby.GenericDebugButton")

std::string GenericDebugInputText::Text() const { return inputField->Text(); }
void GenericDebugInputText::SetText(std::string_view text) { inputField->SetText(text); }

// The placeholder label is optional: without one this returns an empty text, and
// SetPlaceHolderText does nothing.
std::string GenericDebugInputText::PlaceHolderText() const {
    return placeHolder ? std::string(placeHolder->Text()) : "";
}

void GenericDebugInputText::SetPlaceHolderText(std::string_view text) {
    if (placeHolder)
        placeHolder->SetText(text);
}

// Copies the text first, so that the field and the action are given the same string.
void GenericDebugInputText::OnTextEdited() {
    const std::string text = Text();
    SetText(text);
    TextEditedAction(text);
}

void GenericDebugInputText::Describe(TypeDescription<GenericDebugInputText> type) {
    type.Base<Component>()
        .Fields<&GenericDebugInputText::inputField, &GenericDebugInputText::placeHolder>()
        .Methods<&GenericDebugInputText::OnTextEdited>();
}
DESCRIBED_TYPE(GenericDebugInputText, "Tarrowby.GenericDebugInputText")

void DebugButtonBinder::Bind() {
    const Norvex::ServiceRef<IDebugService> debug;
    // The flag must be tested last. While the service is missing or disabled, the earlier
    // conditions stop the evaluation, buttonCreated stays false and a later Bind tries again. The
    // first Bind that gets past them sets it to true, so further ones add no second button.
    if (debug && debug->Enabled() && !std::exchange(buttonCreated, true))
        debug->CreateDebugButton(*buttonTransform, buttonAction, buttonText);
}

void DebugButtonBinder::Describe(TypeDescription<DebugButtonBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&DebugButtonBinder::buttonTransform, &DebugButtonBinder::buttonText,
                &DebugButtonBinder::buttonAction>();
}
DESCRIBED_TYPE(DebugButtonBinder, "Tarrowby.DebugButtonBinder")

}
