#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Dropdown;
class Label;
class TextField;
class Toggle;
}

namespace Tarrowby {

// On the class of a widget: the page of the developers' menu that has it. The names of pages within pages are joined
// by "/"; without any it is the first page.
struct DebugMenuWidgetAttribute {
    std::string_view Section;
};

// A tool of the developers' menu.
class AbstractDebugMenuWidget : public DataAsset {
public:
    // Puts its controls into the object, whenever its page is built.
    virtual void BindOrGenerateUI(SceneObject &root) = 0;
    virtual void OnDebugMenuClosed() {}

    static void Describe(TypeDescription<AbstractDebugMenuWidget> type);

protected:
    // --- Its controls: pieces of the kit, each below the last one ---

    // For others, with a title.
    static SceneObject &AddChildBox(SceneObject &root, std::string_view title);
    static Label &AddLabel(SceneObject &root, std::string_view text);
    static void AddButton(SceneObject &root, std::string_view text, const Action &clicked);
    static Toggle &AddToggle(SceneObject &root, std::string_view text, bool isOn);
    static Dropdown &AddDropdown(SceneObject &root, const std::vector<std::string> &entries, std::string_view chosen);
    // The value can only be read.
    static TextField &AddField(SceneObject &root, std::string_view label, std::string_view value);
    // It tells of a new number once that is typed. Other text goes back to the last one.
    template <typename Number>
    static TextField &AddNumberField(SceneObject &root, std::string_view label, Number value,
                                     const Delegate<void(Number)> &changed);
};

}
