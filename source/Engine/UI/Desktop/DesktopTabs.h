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

// A component with long work, which goes on invisibly when another tab is selected.
class IWorksUnseen {
public:
    virtual ~IWorksUnseen() = default;
    virtual bool IsAtWork() const = 0;
    // Whether the work may end when the user goes on to another asset. Otherwise he has to end it himself first.
    virtual bool MayBeLeft() const { return false; }
    // Whether closing the tab may end the work without a question to the user.
    virtual bool MayEndWithItsTab() const { return false; }
    // Whether the component shows results that would be lost if it were closed.
    virtual bool HasResults() const { return false; }
};

// Hides an object and shows it again. If long work goes on in the object, it stays active, and only becomes invisible.
class WorkplaceHider {
public:
    void Hide(SceneObject &place);
    void Show(SceneObject &place);

private:
    // Makes the object invisible; null while it is shown or inactive.
    Ref<CanvasGroup> hiddenBy;
};

// A tab: the text of its button, and the object that is visible while the tab is selected.
struct DesktopTab {
    std::string name;
    Ref<SceneObject> tabObject;
    bool isBold = false;
    WorkplaceHider hider;

    static void Describe(TypeDescription<DesktopTab> type);
};

// The button of a tab. Buttons are copies of one template.
class DesktopTabButton final : public Button {
public:
    void Show(const DesktopTab &tab, bool isSelected);

    static void Describe(TypeDescription<DesktopTabButton> type);

private:
    Ref<Label> text;
    // The front is visible while the tab is selected, the back while it isn't.
    Ref<Graphic> front;
    Ref<Graphic> back;
};

// Shows the buttons of all tabs, and the object of the selected one.
class DesktopTabs final : public Component {
public:
    using Tab = std::shared_ptr<DesktopTab>;

    // Raised with the index of the tab, each time that a tab is selected.
    Signal<DesktopTabs, int32_t> OnTabSelect;

    const std::vector<Tab> &TabObjects() const { return tabs; }
    // The selected tab stays selected if it is among the new ones; otherwise its neighbour is selected.
    void SetTabObjects(std::vector<Tab> newTabs);

    int32_t SelectedTabIndex() const { return selected; }
    // Returns null if there are no tabs.
    Tab SelectedTab() const { return selected < 0 ? nullptr : tabs[size_t(selected)]; }
    void SelectTab(int32_t index);
    void SelectTab(const Tab &tab);
    // Must be called when the tab's name has changed.
    void RefreshTab(const Tab &tab);
    DesktopTabButton *ButtonOf(int32_t index) const { return buttons.at(size_t(index)).Get(); }

    static void Describe(TypeDescription<DesktopTabs> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void ShowTabs();

    // The tabs as the template's file defines them.
    std::vector<DesktopTab> initialTabs;
    Ref<DesktopTabButton> buttonTemplate;
    EventList onTabSelect;

    std::vector<Tab> tabs;
    std::vector<Ref<DesktopTabButton>> buttons;
    int32_t selected = -1;
};

}
