/*
 * Builds a debug tool's objects, and rebuilds them in place. Each build makes a new root, puts the
 * row component on it and lets the derived class add its rows through a DebugForm. The tool
 * remembers its root, so that Rebuild can replace it, and that it was built, so that EndVisits
 * tells only visited tools that the menu has closed.
 */
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Game/UI/DebugTools/DebugColumns.h"
#include "Game/UI/DebugTools/DebugFormRows.h"

#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

AbstractDebugMenuWidget::~AbstractDebugMenuWidget() = default;

void AbstractDebugMenuWidget::Describe(TypeDescription<AbstractDebugMenuWidget> type) {
    type.Base<DataAsset>()
        .Abstract()
        .Fields<&AbstractDebugMenuWidget::Section, &AbstractDebugMenuWidget::LayoutAsset>();
}
DESCRIBED_TYPE(AbstractDebugMenuWidget, "Tarrowby.AbstractDebugMenuWidget")

void AbstractCanvasTool::Describe(TypeDescription<AbstractCanvasTool> type) {
    type.Base<AbstractDebugMenuWidget>().Abstract().Fields<&AbstractCanvasTool::groupId>();
}
DESCRIBED_TYPE(AbstractCanvasTool, "Tarrowby.AbstractCanvasTool")

SceneObject &AbstractDebugMenuWidget::GetRootVisualElement(Transform &parent, Action closeAction) {
    // Kept beyond this build, since a rebuild makes new rows but is given no close action.
    closeDebugMenuAction = std::move(closeAction);
    return InstantiateRootElement(parent);
}

// Always builds the tool on a new root: its event handlers are removed only when their root is destroyed.
SceneObject &AbstractDebugMenuWidget::InstantiateRootElement(Transform &parent) {
    // There are three cases: a tool with a template copies it; one without, whose parent has
    // columns, gets a bare object with columns of its own; any other gets a copy of the standard
    // column.
    Ref<SceneObject> model = LayoutAsset;
    const bool isInColumns = parent.GetComponent<DebugColumns>() != nullptr;
    if (!model && !isInColumns)
        model = ContentLoader::Current().Load<SceneObject>("ui/desktop/layout/Column");
    SceneObject &root = model ? *Instantiate(model, &parent) : *SceneObject::New<RectTransform>("Tool", &parent);
    root.SetName(std::string(Type::OfObject(*this).Name()));
    if (!model)
        root.AddComponent<DebugColumns>();
    rootElement = &root;
    wasVisited = true;
    auto *rows = root.AddComponent<DebugFormRows>();
    // Filled in before the rows are added, so that it is there for them from the start.
    rows->tool = {Delegate(this, &AbstractDebugMenuWidget::Rebuild),
                  Delegate(this, &AbstractDebugMenuWidget::CloseDebugMenu), bool(LayoutAsset), IsOnCanvas()};
    DebugForm page(DebugFormBase(root, *rows), {});
    BindOrGenerateUI(page);
    return root;
}

void AbstractDebugMenuWidget::EndVisits() {
    // The flag is cleared before the call, so a second EndVisits without a new build does nothing.
    if (std::exchange(wasVisited, false))
        Guarded([this] { OnDebugMenuClosed(); });
}

// Selects the widget of this name, so that a tester who uses the keyboard goes on there after a rebuild.
static void SelectNamed(const SceneObject &root, std::string_view name) {
    // If several widgets share the name, the first one found is selected. If none has it, the
    // selection isn't touched.
    for (const Selectable *widget : root.GetComponentsInChildren<Selectable>())
        if (widget->Name() == name)
            return EventSystem::Current()->SetSelectedObject(widget->Host());
}

void AbstractDebugMenuWidget::Rebuild() {
    const Ref<SceneObject> former = rootElement;
    if (!former)
        return;
    const SceneObject *selected = EventSystem::Current() ? EventSystem::Current()->SelectedObject() : nullptr;
    // The name is copied because the selected object is destroyed along with the former root. A
    // selection outside this tool gives an empty name, and is left alone.
    const std::string selectedName =
        selected && selected->GetTransform()->IsChildOf(former->GetTransform()) ? selected->Name() : std::string();
    // Parent and place are read while the former root still exists.
    Transform &parent = *former->GetTransform()->Parent();
    const int place = former->GetTransform()->SiblingIndex();
    DestroyImmediate(former);
    SceneObject &root = InstantiateRootElement(parent);
    // The new root was added as the last child. If the tool was at 1 among four children, three
    // remain after the destruction, the new root comes in at 3 and moves back to 1, and its
    // neighbours keep their order.
    root.GetTransform()->SetSiblingIndex(place);
    if (!selectedName.empty())
        SelectNamed(root, selectedName);
}

}
