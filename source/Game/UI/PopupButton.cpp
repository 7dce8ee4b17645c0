/*
 * Switches a button between named states that come as data. SetState finds the state, then applies
 * its caption, sprites and text anchor and copies its click calls into ClickEvent, which
 * HandleClick invokes. SetInteractable takes the same path, because the look depends on both the
 * state and m_Interactable.
 */
#include "Game/UI/PopupButton.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void PopupButton::SetInteractable(bool is) {
    m_Interactable = is;
    // Applies the whole state again, without arguments. An untranslated caption that an earlier
    // SetState formatted stays, since ShowText then leaves the label alone. If no state has the
    // current name, this logs an error and changes no look.
    SetState(m_CurrentStateName);
}

void PopupButton::SetState(std::string_view stateName, const Arguments &stringFormatArgs) {
    if (const auto state = std::ranges::find(m_States, stateName, &State::Name); state != m_States.end())
        SetState(*state, stringFormatArgs);
    else
        Console::Error(Format("Could not find state by name {0}", stateName));
}

void PopupButton::SetState(State &state, const Arguments &stringFormatArgs) {
    m_CurrentStateName = state.Name;
    ShowText(state, stringFormatArgs);
    const auto &look = m_Interactable ? state.InteractableAppearance : state.NonInteractableAppearance;
    m_BackgroundImageComponent->SetSprite(look.Background.Get());
    m_IconImageComponent->SetEnabled(bool(look.Icon));
    m_IconImageComponent->SetSprite(look.Icon.Get());
    const RectTransform &place = look.Icon ? *m_TextPositionReferenceWithIcon : *m_TextPositionReferenceWithoutIcon;
    // Only AnchorMin is taken from the reference; the rest of its rectangle isn't used.
    m_TextComponent->GetRectTransform()->SetAnchorMin(place.AnchorMin());
    // Replaces the whole list, so calls added to ClickEvent directly last until the next SetState
    // or SetInteractable.
    ClickEvent = state.OnClick;
}

// An untranslated caption is formatted anew on each call that brings arguments: Text "{0} left"
// with the argument "3" shows "3 left".
void PopupButton::ShowText(State &state, const Arguments &stringFormatArgs) {
    const std::vector<FormatArgument> arguments(stringFormatArgs.begin(), stringFormatArgs.end());
    if (state.Translate && state.FinalText.empty()) {
        const std::string text = Norvex::Services::Translation()->Translate(state.Text);
        state.FinalText = arguments.empty() ? text : FormatList(text, arguments);
    }
    // Set each time, since the caption may still be that of another state.
    if (!state.FinalText.empty())
        m_TextComponent->SetText(state.FinalText);
    else if (!arguments.empty())
        m_TextComponent->SetText(FormatList(state.Text, arguments));
}

void PopupButton::HandleClick() {
    // Invokes a copy, since one of the calls may replace ClickEvent.
    if (m_Interactable)
        EventList(ClickEvent).Invoke();
}

void PopupButton::State::InteractableAppearanceState::Describe(TypeDescription<InteractableAppearanceState> type) {
    type.Field<&InteractableAppearanceState::Background>("m_Background")
        .Field<&InteractableAppearanceState::Icon>("m_Icon");
}

void PopupButton::State::Describe(TypeDescription<State> type) {
    type.Field<&State::Name>("m_Name")
        .Field<&State::Text>("m_Text")
        .Field<&State::Translate>("m_Translate")
        .Field<&State::InteractableAppearance>("m_InteractableAppearance")
        .Field<&State::NonInteractableAppearance>("m_NonInteractableAppearance")
        .Field<&State::OnClick>("m_OnClick");
}

// SetState is overloaded, so SetStateByName stands in for it here under the same name and takes
// nothing but the state's name.
void PopupButton::Describe(TypeDescription<PopupButton> type) {
    type.Base<Component>()
        .Fields<&PopupButton::m_TextComponent, &PopupButton::m_BackgroundImageComponent,
                &PopupButton::m_IconImageComponent, &PopupButton::m_TextPositionReferenceWithIcon,
                &PopupButton::m_TextPositionReferenceWithoutIcon, &PopupButton::m_Interactable, &PopupButton::m_States,
                &PopupButton::m_CurrentStateName, &PopupButton::ClickEvent>()
        .Method<&PopupButton::SetStateByName>("SetState")
        .Methods<&PopupButton::SetInteractable, &PopupButton::HandleClick>();
}
DESCRIBED_TYPE(PopupButton, "Tarrowby.PopupButton")

}
