#pragma once

#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Drawing/SortingLayerName.h"

namespace Tarrowby {

struct CloseDropDownListSocialPanelEvent;

// A drop-down whose list is drawn in a sorting layer that designers choose.
class OverrideSortingDropdown final : public Dropdown {
public:
    static void Describe(TypeDescription<OverrideSortingDropdown> type);

protected:
    SceneObject *CreateList(const SceneObject &model) override;

private:
    SortingLayerName sortingLayer = "Map_HUD_Main";
    int32_t orderInLayer = 1;
};

// Puts the list of a drop-down in front of the social panel, and closes the list with the panel or when another
// drop-down is touched.
class DropDownFix final : public Component {
public:
    static constexpr std::string_view DROPDOWN_LIST = Dropdown::listName;

    // Called by events that designers connect.
    void OnDropDownClicked();
    void OnPointerDown();
    void RemoveDropDownList();

    static void Describe(TypeDescription<DropDownFix> type);

protected:
    void OnCreated() override;

private:
    void OnHidingSocialPanelEvent() { RemoveDropDownList(); }
    void OnCloseDropDownListSocialPanelEvent(const CloseDropDownListSocialPanelEvent &event);

    SortingLayerName sortingLayer = "Map_HUD_Main";
    int32_t orderInLayer = 1;
};

// Copies the choice of a drop-down into a text field, in which the player may also type.
class DropDownFixInputHelper final : public Component {
public:
    TextField *InputField() const { return inputField.Get(); }
    // By default the drop-down on the same object.
    Hostside::Dropdown *Dropdown() const { return dropdown ? dropdown.Get() : GetComponent<Hostside::Dropdown>(); }

    // Sets the text, and selects the drop-down's option with this text, or none. Does nothing if the text is the same
    // as before, unless forced.
    void SetInputText(const std::string &text, bool forced, bool notify);
    void SetInteractable(bool interactable);

    static void Describe(TypeDescription<DropDownFixInputHelper> type);

protected:
    void OnCreated() override;

private:
    void OnDropDownValueChanged(int);

    Ref<TextField> inputField;
    Ref<Hostside::Dropdown> dropdown;
};

}
