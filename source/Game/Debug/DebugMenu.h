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

// On the row of an experiment that this device is in.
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

    // Plays the level that is next, through whatever is open: before the level itself with the first pet that it
    // suggests.
    void OnDebugPlay();
    // Closes the gate until the live configuration opens it again.
    void DisableDebugger();
    // Wins the level that is played.
    void OnQuickWin();

    // The buttons that are always there. An automated player puts his own in their place.
    Transform *MainDebugButtonContainer() const { return mainDebugControlContainer.Get(); }
    void SetMainDebugButtonContainer(Transform *container) { mainDebugControlContainer = container; }
    // As long as it is set, closing only hides what is open, or shows it again. What is hidden at the end is closed.
    void RequestToggleMakeInvisible(bool value);
    // It stays as open as it was.
    void EnableCanvas(bool isVisible) const;

    // Typing the beginning of the description leads there.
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
    // So many of the configuration's tools have been made.
    size_t createdWidgets = 0;
    // They end when the canvas closes.
    std::vector<Ref<SceneObject>> temporaryWidgets;
};

}
