#pragma once

#include "Game/Debug/IDebugService.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Label;
class TextField;
}

// Controls for testers that stand on the game's own screens. IDebugService makes them, and shows them only while the
// debug tools are enabled.
namespace Tarrowby {

class GenericDebugButton final : public Component {
public:
    std::string Text() const;
    void SetText(std::string_view text);
    // What a click does. Null, as at first, does nothing.
    Action OnClickAction;
    void OnClick() { OnClickAction(); }

    static void Describe(TypeDescription<GenericDebugButton> type);

private:
    Ref<Label> debugText;
};

class GenericDebugInputText final : public Component {
public:
    std::string Text() const;
    void SetText(std::string_view text);
    std::string PlaceHolderText() const;
    void SetPlaceHolderText(std::string_view text);
    // Gets the text once it has been typed. May be null.
    Delegate<void(const std::string &)> TextEditedAction;
    void OnTextEdited();

    static void Describe(TypeDescription<GenericDebugInputText> type);

private:
    Ref<TextField> inputField;
    Ref<Label> placeHolder;
};

// Adds a debug button to a screen, the first time that the screen is shown while the debug tools are enabled. Designers
// choose what the button calls.
class DebugButtonBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<DebugButtonBinder> type);

private:
    Ref<Transform> buttonTransform;
    std::string buttonText;
    EventList buttonAction;
    bool buttonCreated = false;
};

}
