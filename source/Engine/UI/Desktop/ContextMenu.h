#pragma once

#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Window/KeyRepeat.h"

#include <string>
#include <vector>

namespace Hostside {
class Graphic;
class Image;
class Label;
}

namespace Norvex {

class ContextMenu;

struct MenuItem {
    std::string text;
    Action action;
    Ref<Sprite> icon;
    // The keyboard shortcut for the same command. The menu only shows it.
    std::string shortcut;
    bool isEnabled = true;
    bool isChecked = false;
    // The items of a submenu.
    std::vector<MenuItem> items;

    // A line between other items.
    static MenuItem Separator() { return {}; }
    bool IsSeparator() const { return text.empty(); }
};

class ContextMenuRow final : public RectComponent, public IPointerEnterHandler, public IPointerClickHandler {
public:
    void Show(ContextMenu &owner, const MenuItem &newItem);
    const MenuItem &Item() const { return item; }
    bool MayBeChosen() const { return item.isEnabled && !item.IsSeparator(); }
    void SetCurrent(bool is);

    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<ContextMenuRow> type);

private:
    Ref<Graphic> background;
    Ref<Image> icon;
    Ref<Label> text;
    Ref<Label> shortcut;
    // The marks of a submenu and of a checked item.
    Ref<Graphic> arrow;
    Ref<Graphic> check;
    Ref<Graphic> separator;

    Ref<ContextMenu> menu;
    MenuItem item;
};

// A list of commands at the pointer. The arrow keys move through it, enter chooses, and escape closes it.
class ContextMenu final : public RectComponent {
public:
    static ContextMenu *Open(const std::vector<MenuItem> &items, const ComponentAccess &owner, const Vector2 &screen);
    static ContextMenu *OpenBelow(const std::vector<MenuItem> &items, const RectTransform &button);

    void Choose(ContextMenuRow &row);
    void SetCurrent(ContextMenuRow *row);
    void Close() const;

    static void Describe(TypeDescription<ContextMenu> type);

private:
    static ContextMenu *New(const std::vector<MenuItem> &items, const ComponentAccess &owner);
    void Fill(const std::vector<MenuItem> &items);
    void OnUpdate() override;
    void MoveBy(int step);
    void OpenFurther(ContextMenuRow &row);
    void CloseFurther();

    Ref<ContextMenuRow> rowTemplate;

    std::vector<Ref<ContextMenuRow>> rows;
    Ref<ContextMenuRow> current;
    Ref<ContextMenu> further;
    Ref<ContextMenu> opener;
    KeyRepeat keys;
};

// Raises a signal when its object is clicked with the right button, or a child that doesn't handle clicks itself.
class ContextMenuArea final : public Component, public IPointerClickHandler {
public:
    // Raised with the position on the screen.
    Signal<ContextMenuArea, const Vector2 &> Requested;

    void OnPointerClick(PointerEvent &event) override {
        if (event.button == PointerButton::Right)
            Requested.Raise(event.position);
    }

    static void Describe(TypeDescription<ContextMenuArea> type);
};

}
