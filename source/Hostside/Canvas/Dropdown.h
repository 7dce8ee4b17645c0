#pragma once

#include "Hostside/Canvas/Selectable.h"

#include <string>
#include <vector>

namespace Hostside {

class Label;
class Toggle;

struct DropdownOption {
    std::string text;
    Ref<Sprite> image;

    static void Describe(TypeDescription<DropdownOption> type);
};

// One choice out of a list that opens on a click.
//
// The list is a copy of an inactive object below the drop-down. Its first toggle is the model of all entries: the first
// label in it shows the text, the image named "Icon" the picture.
class Dropdown : public Selectable, public IPointerClickHandler {
public:
    // The name of the open list's object.
    static constexpr std::string_view listName = "Dropdown List";

    // Raised with the index of the option that was chosen.
    Signal<Dropdown, int> ValueChanged;

    const std::vector<DropdownOption> &Options() const { return options; }
    void SetOptions(std::vector<DropdownOption> newOptions);
    void AddOptions(const std::vector<std::string> &texts);
    void ClearOptions() { SetOptions({}); }

    // -1 means that nothing is chosen.
    int Value() const { return value; }
    void SetValue(int index) { Set(index, true); }
    void SetValueWithoutNotify(int index) { Set(index, false); }
    // Empty if there are no options.
    const std::string &ChosenText() const;

    void Open();
    void Close();
    bool IsOpen() const { return bool(list); }
    // Gives the open list another place in the order of drawing.
    void SetListSorting(std::string_view layer, int order);

    void OnPointerClick(PointerEvent &event) override;
    void OnFieldsChanged() override;

    static void Describe(TypeDescription<Dropdown> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Makes the list, with a canvas of its own that lies over everything else.
    virtual SceneObject *CreateList(const SceneObject &model);

private:
    void Set(int index, bool notifies);
    void ShowChoice();
    void AddEntries(const Toggle &model);
    void AddBlocker(const class Canvas &above);

    std::vector<DropdownOption> options;
    int value = 0;
    Ref<Label> caption;
    Ref<Image> captionImage;
    Ref<SceneObject> listModel;
    EventList onValueChanged;

    Ref<SceneObject> list;
    // Receives the touches outside the list, which close the list.
    Ref<SceneObject> blocker;
};

}

using namespace Hostside;
