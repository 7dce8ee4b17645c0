#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Gives a button named states, each with a caption, a look for when it can be used and one for when not, and what a
// click does. The button's own click is wired to HandleClick.
class PopupButton final : public Component {
public:
    struct State {
        struct InteractableAppearanceState {
            static void Describe(TypeDescription<InteractableAppearanceState> type);

            Ref<Sprite> Background;
            // May be none.
            Ref<Sprite> Icon;
        };

        static void Describe(TypeDescription<State> type);

        std::string Name;
        // A key of the translation, or else a format.
        std::string Text;
        bool Translate = false;
        InteractableAppearanceState InteractableAppearance;
        InteractableAppearanceState NonInteractableAppearance;
        EventList OnClick;
        // A key is translated only once.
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

    // The first state of this name.
    void SetState(std::string_view stateName, const Arguments &stringFormatArgs = {});
    void SetState(State &state, const Arguments &stringFormatArgs = {});
    void HandleClick();

    // That of the present state.
    EventList ClickEvent;

    static void Describe(TypeDescription<PopupButton> type);

private:
    void ShowText(State &state, const Arguments &stringFormatArgs);
    void SetStateByName(std::string_view stateName) { SetState(stateName); }

    Ref<Label> m_TextComponent;
    Ref<Image> m_BackgroundImageComponent;
    Ref<Image> m_IconImageComponent;
    // The caption takes the lower left anchor of one of these.
    Ref<RectTransform> m_TextPositionReferenceWithIcon;
    Ref<RectTransform> m_TextPositionReferenceWithoutIcon;
    bool m_Interactable = false;
    std::vector<State> m_States;
    std::string m_CurrentStateName;
};

}
