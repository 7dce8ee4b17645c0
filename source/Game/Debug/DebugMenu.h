#pragma once

#include "Game/Debug/DebugMenuConfig.h"

#include "Engine/Services/EngineEvents.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

namespace Hostside {
class CanvasGroup;
class Label;
}

namespace Norvex {
class Foldout;
}

namespace Tarrowby {

class KeyboardQuickScroller;

// Names an experiment that this device is in.
class TestSegmentDebugWidget final : public Component {
public:
    void SetText(std::string_view name);

    static void Describe(TypeDescription<TestSegmentDebugWidget> type);

private:
    Ref<Label> testText;
};

// The debug canvas: tools for testers over the running game, in groups that fold away. Its tools are made when it is
// opened for the first time, and stay.
class DebugMenu final : public Component {
public:
    bool Showing() const { return showing; }
    void Show(bool requestShow);
    void OnToggleMenu() { Show(!showing); }
    void OnCloseMenu();

    // Plays the next level, whatever is open. If the popup before the level is open, takes along the first pet that is
    // suggested there.
    void OnDebugPlay();
    // Disables the debug tools until the live configuration enables them again.
    void DisableDebugger();
    // Wins the level that is played.
    void OnQuickWin();

    // The buttons that are always there. An automated player puts his own in their place.
    Transform *MainDebugButtonContainer() const { return mainDebugControlContainer.Get(); }
    void SetMainDebugButtonContainer(Transform *container) { mainDebugControlContainer = container; }
    // With true, OnCloseMenu hides the canvas, or shows it again, instead of closing it. False ends this, and closes
    // the canvas if it is hidden.
    void RequestToggleMakeInvisible(bool value);
    // Shows or hides the canvas, which stays open.
    void EnableCanvas(bool isVisible) const;

    // Typing the beginning of the description scrolls to the target.
    void AddQuickScrollTarget(std::string_view description, Transform &target);

    static void Describe(TypeDescription<DebugMenu> type);

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    using GroupId = int32_t;

    void OnShow();
    void Close();
    Routine LoadWidgetsSerially();
    void Place(AbstractCanvasTool &tool);
    void ShowActiveTests();

    Norvex::Foldout &GetOrCreateByKey(GroupId id);
    void RecoverGroupExpanded(GroupId id);
    void SaveGroupExpanded(GroupId id);

    Ref<DebugMenuConfig> config;
    Ref<SceneObject> activeTestWidget;
    Ref<Transform> widgetContainer;
    Ref<SceneObject> childContainer;
    Ref<Norvex::Foldout> collapsibleWidgetTemplate;
    Ref<KeyboardQuickScroller> keyboardQuickScroller;
    Ref<CanvasGroup> canvasGroup;

    Ref<Transform> mainDebugControlContainer;
    bool showing = false;
    bool toggleShouldMakeInvisible = false;
    std::map<GroupId, Ref<Norvex::Foldout>> widgetGroups;
    // How many of the configuration's tools have been made.
    size_t createdWidgets = 0;
    // Tools that end when the canvas closes.
    std::vector<Ref<SceneObject>> temporaryWidgets;
};

}
