#include "Hostside/Canvas/CanvasLoop.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/SceneObject.h"

#include <algorithm>
#include <unordered_set>

namespace Hostside {

static constinit ProcessWide<CanvasLoop> theCanvasLoop;

CanvasLoop &CanvasLoop::Current() { return theCanvasLoop.Get(); }

CanvasLoop::CanvasLoop() { FrameLoop::Current().AddStep(FramePhase::Layout, Delegate(this, &CanvasLoop::Step)); }

void CanvasLoop::MarkLayout(RectTransform &root) {
    if (dirtyLayouts.empty() || dirtyLayouts.back() != &root)
        dirtyLayouts.emplace_back(&root);
}

void CanvasLoop::MarkGraphic(Graphic &graphic) { dirtyGraphics.emplace_back(&graphic); }

// Removes repeated layouts, and keeps the last of each. A long list marks its layout again for each new row.
static void DropRepeated(std::vector<Ref<RectTransform>> &layouts) {
    if (layouts.size() < 2)
        return;
    std::unordered_set<const RectTransform *> seen;
    std::ranges::reverse(layouts);
    std::erase_if(layouts, [&](const Ref<RectTransform> &root) { return !seen.insert(root.Get()).second; });
    std::ranges::reverse(layouts);
}

void CanvasLoop::Step() {
    for (size_t i = 0; i < canvases.size(); ++i)
        canvases[i]->Place();
    presentLayouts.swap(dirtyLayouts);
    DropRepeated(presentLayouts);
    for (const Ref<RectTransform> &root : presentLayouts) {
        if (root && root->Host()->IsActiveInHierarchy())
            Rebuild(*root);
    }
    presentLayouts.clear();
    presentGraphics.swap(dirtyGraphics);
    // A graphic that has changed several times is rebuilt only once.
    for (const Ref<Graphic> &graphic : presentGraphics) {
        if (graphic && graphic->IsActiveAndEnabled() && graphic->IsShapeDirty())
            Guarded([&] { graphic->Rebuild(); });
    }
    presentGraphics.clear();
}

// --- Layouts ---

namespace {

// Goes through the components by index, since the action may add some.
template <typename T, typename F>
void ForEachEnabled(const Transform &transform, F &&action) {
    const auto &components = transform.Host()->Components();
    for (size_t i = 0; i < components.size(); ++i) {
        if (!components[i]->IsActiveAndEnabled())
            continue;
        if (T *wanted = dynamic_cast<T *>(components[i].get()))
            action(*wanted);
    }
}

void ArrangeBy(const Transform &transform, RectTransform::Axis axis, bool controlsItself) {
    ForEachEnabled<ILayoutController>(transform, [=](ILayoutController &controller) {
        if (controller.ControlsItself() == controlsItself)
            controller.ArrangeLayout(axis);
    });
}

// Goes through the children by index, since the action may add and remove some.
template <typename F>
void ForEachActiveChild(const Transform &transform, F &&action) {
    for (size_t i = 0; i < transform.Children().size(); ++i) {
        if (const Transform &child = *transform.Children()[i]; child.Host()->IsActiveSelf())
            action(child);
    }
}

void Measure(const Transform &transform, RectTransform::Axis axis) {
    ForEachActiveChild(transform, [axis](const Transform &child) { Measure(child, axis); });
    ForEachEnabled<ILayoutElement>(transform, [axis](ILayoutElement &element) { element.MeasureLayout(axis); });
    // Lets the object set its own size now, since the group around it must know that size.
    ArrangeBy(transform, axis, true);
}

void Arrange(const Transform &transform, RectTransform::Axis axis) {
    ArrangeBy(transform, axis, true);
    ArrangeBy(transform, axis, false);
    ForEachActiveChild(transform, [axis](const Transform &child) { Arrange(child, axis); });
}

}

void CanvasLoop::Rebuild(RectTransform &root) {
    const bool wasRebuilding = std::exchange(isRebuilding, true);
    for (const RectTransform::Axis axis : {RectTransform::Axis::Horizontal, RectTransform::Axis::Vertical}) {
        Guarded([&] {
            Measure(root, axis);
            Arrange(root, axis);
        });
    }
    isRebuilding = wasRebuilding;
}

}
