#pragma once

#include "Engine/UI/Desktop/GenericAbstractDataEditor.h"
#include "LevelEditor/Fields/EditedType.h"

namespace Hostside {
class Button;
class Graphic;
class TextField;
}

namespace LevelEditor {

// A colour as it looks, and as files write it: "#B4601F", with two more digits where it is transparent. It can be
// typed, or mixed in a panel that a click on it opens.
class GenericDataColor final : public Norvex::GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &dataField, Action dataChangedEvent) override;

    static void Describe(TypeDescription<GenericDataColor> type);

protected:
    void OnCreated() override;

private:
    void ShowValue();
    void OnTyping(const std::string &text);
    void OnEndEdit(const std::string &text);
    void OpenPanel();
    void OnMixed(const Color &color);

    Ref<TextField> input;
    Ref<Graphic> swatch;
    Ref<Button> button;
    Ref<SceneObject> panelTemplate;
};

}
