#pragma once

#include "Game/Debug/IDebugService.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Label;
class TextField;
}

// Controls for testers that stand on the game's own screens. IDebugService makes them; they go and come with its gate.
namespace Tarrowby {

class GenericDebugButton final : public Component {
public:
    std::string Text() const;
    void SetText(std::string_view text);
    // May be none.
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
    // Empty where it has no place for one.
    std::string PlaceHolderText() const;
    void SetPlaceHolderText(std::string_view text);
    // Gets the text once it has been typed. May be none.
    Delegate<void(const std::string &)> TextEditedAction;
    void OnTextEdited();

    static void Describe(TypeDescription<GenericDebugInputText> type);

private:
    Ref<TextField> inputField;
    Ref<Label> placeHolder;
};

// On a screen: such a button with wired calls, from the first time that it is shown with an open gate.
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
