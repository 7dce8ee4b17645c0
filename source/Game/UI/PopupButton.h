#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Gives a button named states. Each has a caption, a look for the enabled and one for the disabled button, and the
// calls that a click makes. The button's own click is wired to HandleClick.
class PopupButton final : public Component {
public:
    struct State {
        struct InteractableAppearanceState {
            static void Describe(TypeDescription<InteractableAppearanceState> type);

            Ref<Sprite> Background;
            // May be null.
            Ref<Sprite> Icon;
        };

        static void Describe(TypeDescription<State> type);

        std::string Name;
        // The caption: a translation key if Translate is set, otherwise a format for the arguments of SetState.
        std::string Text;
        bool Translate = false;
        InteractableAppearanceState InteractableAppearance;
        InteractableAppearanceState NonInteractableAppearance;
        EventList OnClick;
        // The translated text, kept so that the key is translated only once.
        std::string FinalText;
    };
    using Arguments = std::vector<std::string>;

    Label *TextComponent() const { return m_TextComponent.Get(); }
    Image *BackgroundImageComponent() const { return m_BackgroundImageComponent.Get(); }
    Image *IconImageComponent() const { return m_IconImageComponent.Get(); }
    RectTransform *TextPositionReferenceWithIcon() const { return m_TextPositionReferenceWithIcon.Get(); }
    RectTransform *TextPositionReferenceTransformNoIcon() const { return m_TextPositionReferenceWithoutIcon.Get(); }
    std::vector<State> &States() { return m_States; }

    const std::string &CurrentStateName() const { return m_CurrentStateName; }
    void SetCurrentStateName(std::string name) { m_CurrentStateName = std::move(name); }
    bool Interactable() const { return m_Interactable; }
    void SetInteractable(bool is);

    // Changes to the first state of this name.
    void SetState(std::string_view stateName, const Arguments &stringFormatArgs = {});
    void SetState(State &state, const Arguments &stringFormatArgs = {});
    void HandleClick();

    // The calls that a click makes in the current state.
    EventList ClickEvent;

    static void Describe(TypeDescription<PopupButton> type);

private:
    void ShowText(State &state, const Arguments &stringFormatArgs);
    void SetStateByName(std::string_view stateName) { SetState(stateName); }

    Ref<Label> m_TextComponent;
    Ref<Image> m_BackgroundImageComponent;
    Ref<Image> m_IconImageComponent;
    // The caption takes its lower left anchor from one of these, depending on whether the button shows an icon.
    Ref<RectTransform> m_TextPositionReferenceWithIcon;
    Ref<RectTransform> m_TextPositionReferenceWithoutIcon;
    bool m_Interactable = false;
    std::vector<State> m_States;
    std::string m_CurrentStateName;
};

}
