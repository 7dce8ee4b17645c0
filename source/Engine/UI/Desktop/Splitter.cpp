/*
 * Moves the line between two neighbouring areas as the user drags it, and remembers its position
 * between runs. The pointer events keep the hover and drag state, and OnDrag turns the mouse's
 * position into a distance for UpdateTargets, which resizes both areas and adds the distance to
 * the travel. The end of a drag raises OnEndResize, through which PexlarRestoreSplitter writes the
 * travel to the preferences. On start it hands the stored distance back to UpdateTargets, once the
 * canvas has its default layout.
 */
#include "Engine/UI/Desktop/Splitter.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Animation/NameHash.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Window/MouseCursor.h"

#include <algorithm>
#include <cmath>

namespace Norvex {

DESCRIBED_ENUM(SplitterKind, "Norvex.SplitterKind", {"Vertical", SplitterKind::Vertical},
               {"Horizontal", SplitterKind::Horizontal})

void Splitter::Describe(TypeDescription<Splitter> type) {
    type.Base<RectComponent>().Fields<&Splitter::kind, &Splitter::first, &Splitter::second, &Splitter::grip>();
}
DESCRIBED_TYPE(Splitter, "Norvex.Splitter")

void Splitter::OnCreated() {
    const Transform *parent = GetTransform()->Parent();
    const int place = GetTransform()->SiblingIndex();
    // The siblings only fill targets that aren't set yet. A sibling that isn't a RectTransform
    // leaves the target null, and UpdateTargets then does nothing.
    if (!first && parent && place > 0)
        first = dynamic_cast<RectTransform *>(parent->Child(place - 1));
    if (!second && parent && place + 1 < parent->ChildCount())
        second = dynamic_cast<RectTransform *>(parent->Child(place + 1));
}

static void SetLength(RectTransform &target, RectTransform::Axis axis, float length, float share) {
    LayoutElement &element = *target.GetOrAddComponent<LayoutElement>();
    // Starts from the element's own lengths, so that whatever isn't changed below is written back
    // as it was.
    LayoutLength wanted = element.Length(axis);
    // The LayoutElement alone doesn't tell whether the target is flexible, since its content can make it flexible, too.
    if (Layout::LengthOf(target, axis).flexible > 0)
        wanted.flexible = share;
    else
        wanted.preferred = length;
    element.SetLength(axis, wanted);
}

void Splitter::UpdateTargets(const Vector2 &delta) {
    if (!first || !second)
        return;
    const bool isAcross = kind == SplitterKind::Vertical;
    const auto axis = isAcross ? RectTransform::Axis::Horizontal : RectTransform::Axis::Vertical;
    const float before = Along(first->Size(), axis);
    const float behind = Along(second->Size(), axis);
    // Growth is what the first area gains. That area lies above a horizontal line, so a move
    // upwards makes it smaller. For example, with 200 above (minimum 50), 300 below (minimum 100)
    // and a delta.y of 180, growth is clamped from -180 to -150: the areas get 50 and 450, with
    // shares of 0.1 and 0.9.
    const float growth = std::clamp(isAcross ? delta.x : -delta.y, Layout::LengthOf(*first, axis).minimum - before,
                                    std::max(0.f, behind - Layout::LengthOf(*second, axis).minimum));
    // Counts the clamped distance, not the requested one, and turns the sign back so that upwards
    // is positive: 150 in the example above.
    travel += isAcross ? growth : -growth;
    // Avoids a division by zero while neither area has a length.
    const float both = std::max(before + behind, 1.f);
    SetLength(*first, axis, before + growth, (before + growth) / both);
    SetLength(*second, axis, behind - growth, (behind - growth) / both);
    // Gives the areas their new sizes before OnEndResize is raised.
    Layout::RebuildImmediately(first->ParentRect());
}

void Splitter::OnUpdate() {
    // The mouse can leave the line during a drag, so isPointerInside alone isn't enough to keep
    // the cursor.
    if (isDragged || isPointerInside)
        MouseCursor::Show(kind == SplitterKind::Vertical ? CursorShape::ResizeAcross : CursorShape::ResizeUpright);
}

void Splitter::ShowState() const {
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    if (grip)
        grip->SetColor(isDragged ? colors.accent : isPointerInside ? colors.scrollbarHover : colors.line);
}

void Splitter::OnPointerEnter(PointerEvent &) {
    isPointerInside = true;
    ShowState();
}

void Splitter::OnPointerExit(PointerEvent &) {
    isPointerInside = false;
    ShowState();
}

void Splitter::OnPotentialDrag(PointerEvent &event) {
    // The drag begins with the press, not only when the pointer has moved.
    isDragged = event.isDragging = event.button == PointerButton::Left;
    ShowState();
}

void Splitter::OnDrag(PointerEvent &event) {
    const Canvas *canvas = Canvas::Of(*this);
    if (!isDragged || !canvas)
        return;
    // The line follows the mouse's position, not its movement. When an area can't shrink further, the line stops, and
    // waits there until the mouse comes back to it.
    const std::optional<Vector2> point = GetRectTransform()->ScreenToLocal(event.position, event.PressCamera());
    if (point)
        UpdateTargets(*point - GetRectTransform()->Rect().Center());
}

void Splitter::OnEndDrag(PointerEvent &) {
    // A press with another button leaves isDragged false, so its drag ends here without an event.
    if (!std::exchange(isDragged, false))
        return;
    ShowState();
    OnEndResize.Raise(*this);
}

// --- Stored positions ---

namespace {

// The distances of all splitters by key. They share one preference entry, so each save writes the
// whole map, including the distances of splitters that aren't in the scene.
struct SplitterSizes {
    SplitterSizes() {
        const std::string stored = Preferences::Current().GetText(PexlarRestoreSplitter::PLAYERPREFS_KEY());
        if (stored.empty())
            return;
        Guarded([&] {
            const Value read = Json::Parse(stored);
            for (const auto &[key, distance] : read.AsDictionary())
                SplitterSizeDictionary[std::string(key)] = Convert<float>(distance);
        });
    }

    std::map<std::string, float> SplitterSizeDictionary;
    bool PrefsDirty = false;
};

constinit ProcessWide<SplitterSizes> splitterSizes;

}

void PexlarRestoreSplitter::Describe(TypeDescription<PexlarRestoreSplitter> type) {
    type.Base<Component>().Fields<&PexlarRestoreSplitter::prefKey>();
}
DESCRIBED_TYPE(PexlarRestoreSplitter, "Norvex.PexlarRestoreSplitter")

std::string PexlarRestoreSplitter::PLAYERPREFS_KEY() { return "pexlar.ui.v" + std::to_string(VERSION); }

void PexlarRestoreSplitter::GenerateInternalPrefKey() {
    _prefKeyInternal = prefKey;
    if (!prefKey.empty())
        return;
    // Mixes the names from this object up to the top, each with its halves swapped: 0x00011234
    // becomes 0x12340001. Renaming an object on this path, or moving the splitter to another
    // parent, usually gives another key, and the stored position is no longer found. Objects with
    // the same names along their paths share a key.
    int32_t hash = 23;
    for (const Transform *level = GetTransform(); level; level = level->Parent()) {
        const int32_t name = NameHash(level->Name()).value;
        hash ^= (name << 16) | (name >> 16);
    }
    _prefKeyInternal = std::to_string(hash);
}

void PexlarRestoreSplitter::OnStart() {
    splitter = GetComponent<Splitter>();
    GenerateInternalPrefKey();
    if (!splitter || !splitter->FirstTarget())
        return;
    // The line's default position is only known after the layout of the whole canvas.
    if (const Canvas *canvas = Canvas::Of(*this))
        Layout::RebuildImmediately(canvas->Root()->GetRectTransform());
    splitter->OnEndResize.Add(Delegate(this, &PexlarRestoreSplitter::OnSplitterResize));
    const auto &sizes = splitterSizes.Get().SplitterSizeDictionary;
    // UpdateTargets uses only the component across the line, so both can hold the distance. It
    // also adds to the travel, which starts at 0: after restoring 40, a drag by 15 stores 55,
    // still measured from the default position.
    if (const auto stored = sizes.find(_prefKeyInternal); stored != sizes.end())
        splitter->UpdateTargets(Vector2::One * stored->second);
}

void PexlarRestoreSplitter::OnSplitterResize(Splitter &resized) {
    SplitterSizes &sizes = splitterSizes.Get();
    sizes.SplitterSizeDictionary[_prefKeyInternal] = resized.Travel();
    Dictionary stored;
    for (const auto &[key, distance] : sizes.SplitterSizeDictionary)
        stored.Set(key, distance);
    Preferences::Current().SetText(PLAYERPREFS_KEY(), Json::Stringify(stored));
    sizes.PrefsDirty = true;
}

void PexlarRestoreSplitter::OnDestroyed() {
    if (splitter)
        splitter->OnEndResize.Remove(Delegate(this, &PexlarRestoreSplitter::OnSplitterResize));
    // The first of these components to be destroyed after a change flushes for all of them; the
    // others find the flag cleared.
    if (std::exchange(splitterSizes.Get().PrefsDirty, false))
        Guarded([] { Preferences::Current().Flush(); });
}

}
