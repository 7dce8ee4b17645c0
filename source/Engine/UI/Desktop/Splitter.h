#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/PointerEvent.h"

#include <map>
#include <string>

namespace Norvex {

enum class SplitterKind {
    // An upright line between what stands side by side.
    Vertical,
    // A line across, between what stands one below the other.
    Horizontal,
};

// The line between two neighbours in a row or column, which the user drags. Both have a LayoutElement: one without a
// flexible length gets what it is dragged to, and two flexible ones share the room anew.
class Splitter final : public RectComponent,
                       public IPointerEnterHandler,
                       public IPointerExitHandler,
                       public IDragHandler {
public:
    Signal<Splitter, Splitter &> OnEndResize;

    SplitterKind Kind() const { return kind; }
    // To the left of the line or above it, and beyond it.
    RectTransform *FirstTarget() const { return first.Get(); }
    RectTransform *SecondTarget() const { return second.Get(); }
    // As if the line had been dragged as far, to the right and upwards. Neither gets less than its minimum.
    void UpdateTargets(const Vector2 &delta);
    // How far the line has come by that, to the right or upwards. Its neighbours also grow with the window.
    float Travel() const { return travel; }

    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;
    void OnPotentialDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<Splitter> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;
    void ShowState() const;

    SplitterKind kind = SplitterKind::Vertical;
    // By default its neighbours.
    Ref<RectTransform> first;
    Ref<RectTransform> second;
    // Darker under the mouse.
    Ref<Graphic> grip;

    float travel = 0;
    bool isPointerInside = false;
    bool isDragged = false;
};

// Beside a splitter: remembers for this machine how far the user has moved it.
class PexlarRestoreSplitter final : public Component {
public:
    static constexpr int32_t VERSION = 1;
    static std::string PLAYERPREFS_KEY();

    void GenerateInternalPrefKey();
    void OnSplitterResize(Splitter &resized);

    static void Describe(TypeDescription<PexlarRestoreSplitter> type);

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    // Without one it follows from the names of the object and of all above it.
    std::string prefKey;

    Ref<Splitter> splitter;
    std::string _prefKeyInternal;
};

// For layouts of one's own to come: the workbench has one.
class AutoLayoutChanger {
public:
    static void Initialize() {}
    static void RestoreCachedLayout() {}
    static void TrySwitchLayouts(std::string_view layoutName) {}
};

}
