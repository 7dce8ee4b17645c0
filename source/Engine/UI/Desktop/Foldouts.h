#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/EventList.h"

#include <string_view>
#include <vector>

namespace Norvex {

// A part that is folded away and out again by its button.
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
    // Turned by this angle while the part is open.
    Ref<Transform> arrow;
    float openAngle = -90;
    bool isOpen = false;
    EventList onStateChanged;
};

// A foldout at the edge of a view, whose button stays there.
class SideBar final : public Foldout {
public:
    static void Describe(TypeDescription<SideBar> type);
};

// Foldouts below each other, of which one at a time may be open.
class Accordion final : public Component {
public:
    // The number of the one that has been opened or closed.
    Signal<Accordion, int32_t> OnToggleItem;

    // Those below it that belong to no other accordion.
    const std::vector<Ref<Foldout>> &Items() const { return items; }
    // Finds them anew, when some were added or taken away.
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
