#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/EventList.h"

#include <memory>
#include <string>
#include <vector>

namespace Hostside {
class CanvasGroup;
class Label;
}

namespace Norvex {

// A component with work that takes long. Meanwhile its tab goes on, unseen, when another one is selected.
class IWorksUnseen {
public:
    virtual ~IWorksUnseen() = default;
    virtual bool IsAtWork() const = 0;
    // Nobody would miss its end.
    virtual bool MayEndWithItsTab() const { return false; }
    // Whether it shows something that it has found, which would be gone with it.
    virtual bool HasResults() const { return false; }
};

// A tab: what its button says, and the object that is seen while it is selected.
struct DesktopTab {
    std::string name;
    Ref<SceneObject> tabObject;
    bool isBold = false;
    // Not selected, but at work.
    Ref<CanvasGroup> hiddenBy;

    static void Describe(TypeDescription<DesktopTab> type);
};

// The button of a tab. Buttons are copies of one template.
class DesktopTabButton final : public Button {
public:
    void Show(const DesktopTab &tab, bool isSelected);

    static void Describe(TypeDescription<DesktopTabButton> type);

private:
    Ref<Label> text;
    // Seen while it is selected, and while it isn't.
    Ref<Graphic> front;
    Ref<Graphic> back;
};

// A strip of tabs, one of which is selected.
class DesktopTabs final : public Component {
public:
    using Tab = std::shared_ptr<DesktopTab>;

    // Its number, each time that one is selected.
    Signal<DesktopTabs, int32_t> OnTabSelect;

    const std::vector<Tab> &TabObjects() const { return tabs; }
    // The selected one stays so if it is among them, else its neighbour is selected.
    void SetTabObjects(std::vector<Tab> newTabs);

    int32_t SelectedTabIndex() const { return selected; }
    // None where there are no tabs.
    Tab SelectedTab() const { return selected < 0 ? nullptr : tabs[size_t(selected)]; }
    void SelectTab(int32_t index);
    void SelectTab(const Tab &tab);
    // It is called something else now.
    void RefreshTab(const Tab &tab);
    DesktopTabButton *ButtonOf(int32_t index) const { return buttons.at(size_t(index)).Get(); }

    static void Describe(TypeDescription<DesktopTabs> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void ShowTabs();

    // As files give them.
    std::vector<DesktopTab> initialTabs;
    Ref<DesktopTabButton> buttonTemplate;
    EventList onTabSelect;

    std::vector<Tab> tabs;
    std::vector<Ref<DesktopTabButton>> buttons;
    int32_t selected = -1;
};

}
