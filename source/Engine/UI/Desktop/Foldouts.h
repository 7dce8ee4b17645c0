#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/EventList.h"

#include <string_view>
#include <vector>

namespace Norvex {

// A part of a screen that is opened and closed by its button.
class Foldout : public Component {
public:
    Signal<Foldout, bool> StateChanged;

    bool IsOpen() const { return isOpen; }
    void SetOpen(bool open);
    void Toggle() { SetOpen(!isOpen); }
    void Open() { SetOpen(true); }
    void Close() { SetOpen(false); }

    SceneObject *Content() const { return content.Get(); }
    Button *Handle() const { return button.Get(); }

    static void Describe(TypeDescription<Foldout> type);

protected:
    void OnCreated() override;

private:
    void ShowState();

    Ref<SceneObject> content;
    Ref<Button> button;
    // Rotated by openAngle while the part is open.
    Ref<Transform> arrow;
    float openAngle = -90;
    bool isOpen = false;
    EventList onStateChanged;
};

// A foldout at the edge of a view. Its button stays visible.
class SideBar final : public Foldout {
public:
    static void Describe(TypeDescription<SideBar> type);
};

// Several foldouts below each other, of which only one may be open at a time.
class Accordion final : public Component {
public:
    // Raised with the index of the foldout that was opened or closed.
    Signal<Accordion, int32_t> OnToggleItem;

    // The foldouts below its object that belong to no other accordion.
    const std::vector<Ref<Foldout>> &Items() const { return items; }
    // Must be called when foldouts were added or removed.
    void Refresh();
    void SetOnlyOneOpen(bool only) { onlyOneOpen = only; }

    static void Describe(TypeDescription<Accordion> type);

protected:
    void OnCreated() override { Refresh(); }

private:
    void OnToggled(Foldout &item);

    bool onlyOneOpen = true;
    std::vector<Ref<Foldout>> items;
};

}
