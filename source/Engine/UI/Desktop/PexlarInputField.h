#pragma once

#include "Hostside/Canvas/TextField.h"

namespace Norvex {

// For searches and commands: takes the keyboard when it appears, and keeps it when the text is submitted. The escape
// key empties it.
class PexlarInputField final : public TextField {
public:
    void OnUpdateSelected() override;
    // Takes the place of the whole text.
    void Append(std::string_view input);

    static void Describe(TypeDescription<PexlarInputField> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnSubmit(const std::string &) { selectAllEndOfFrame = true; }

    // When it appears. One that is always there would keep all keys from the rest.
    bool takesKeyboard = true;

    bool selectAllEndOfFrame = false;
    // Frames until it takes the keyboard; 0 while it waits for none.
    int counter = 0;
};

// Beside a text field: its button, which empties the field, is only there while there is something to empty.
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
