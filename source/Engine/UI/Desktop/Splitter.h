#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/PointerEvent.h"

#include <map>
#include <string>

namespace Norvex {

enum class SplitterKind {
    // A vertical line between two areas side by side.
    Vertical,
    // A horizontal line between two areas, one below the other.
    Horizontal,
};

// A draggable line between two areas in a row or column. After a drag, two flexible areas share the space in the new
// proportion, and an area that isn't flexible keeps its new length.
class Splitter final : public RectComponent,
                       public IPointerEnterHandler,
                       public IPointerExitHandler,
                       public IDragHandler {
public:
    Signal<Splitter, Splitter &> OnEndResize;

    SplitterKind Kind() const { return kind; }
    // The area to the left of the line, or above it. The second target is beyond the line.
    RectTransform *FirstTarget() const { return first.Get(); }
    RectTransform *SecondTarget() const { return second.Get(); }
    // Moves the line by this distance, to the right and upwards. No area gets smaller than its minimum.
    void UpdateTargets(const Vector2 &delta);
    // The distance that UpdateTargets has moved the line, to the right or upwards. Changes of the window's size don't
    // count.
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
    // By default the siblings beside the splitter.
    Ref<RectTransform> first;
    Ref<RectTransform> second;
    // A graphic that changes its colour under the mouse.
    Ref<Graphic> grip;

    float travel = 0;
    bool isPointerInside = false;
    bool isDragged = false;
};

// Remembers on this machine how far the user has moved the Splitter on its own scene object.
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
    // If empty, the key is made from the names of the object and all its parents.
    std::string prefKey;

    Ref<Splitter> splitter;
    std::string _prefKeyInternal;
};

// Does nothing yet: reserved for custom layouts. The workbench has only one layout.
class AutoLayoutChanger {
public:
    static void Initialize() {}
    static void RestoreCachedLayout() {}
    static void TrySwitchLayouts(std::string_view layoutName) {}
};

}
