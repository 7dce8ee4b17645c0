#pragma once

#include "Hostside/Canvas/TextField.h"

namespace Norvex {

// A text field for searches and commands: it gets the keyboard focus when it appears, and keeps it when the text is
// submitted. The escape key clears the field.
class PexlarInputField final : public TextField {
public:
    void OnUpdateSelected() override;
    // Despite its name, replaces the whole text.
    void Append(std::string_view input);

    static void Describe(TypeDescription<PexlarInputField> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnSubmit(const std::string &) { selectAllEndOfFrame = true; }

    // Whether the field takes the keyboard focus when it appears. A field that is always visible would take all keys
    // from others.
    bool takesKeyboard = true;

    bool selectAllEndOfFrame = false;
    // The frames until the field gets the keyboard focus; 0 if it isn't waiting for that.
    int counter = 0;
};

// Adds a button that clears the text field on the same object. The button is only visible while there is a text.
class InputFieldHelper final : public Component {
public:
    void ClearTextField();
    void OnTextValueChanged(const std::string &value);

    static void Describe(TypeDescription<InputFieldHelper> type);

protected:
    void OnCreated() override;

private:
    Ref<Button> clearButton;
};

}
