/*
 * Shows a bubble with a text once the pointer has rested on the object. Entering the object, or
 * changing the text under the pointer, starts the routine ShowAfterRest, which waits, shows the
 * bubble and removes it when the user acts. Leaving, disabling or a new text goes through Hide,
 * which ends routine and bubble together.
 */
#include "Engine/UI/Desktop/DesktopTooltip.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Norvex {

void DesktopTooltip::Describe(TypeDescription<DesktopTooltip> type) {
    type.Base<Component>().Fields<&DesktopTooltip::text>().Methods<&DesktopTooltip::SetText>();
}
DESCRIBED_TYPE(DesktopTooltip, "Norvex.DesktopTooltip")

void DesktopTooltip::SetText(std::string newText) {
    if (newText == text)
        return;
    Hide();
    text = std::move(newText);
    if (isPointerInside && !text.empty())
        waiting = StartRoutine(ShowAfterRest());
}

void DesktopTooltip::OnPointerEnter(PointerEvent &) {
    isPointerInside = true;
    if (!text.empty())
        waiting = StartRoutine(ShowAfterRest());
}

void DesktopTooltip::OnPointerExit(PointerEvent &) {
    isPointerInside = false;
    Hide();
}

void DesktopTooltip::OnDisabled() {
    isPointerInside = false;
    Hide();
}

void DesktopTooltip::Hide() {
    waiting.Stop();
    Destroy(bubble);
    bubble = nullptr;
}

// Whether the user is pressing, typing or scrolling: then no tooltip appears.
static bool IsBusy() {
    return Input::AnyWentDown() || !Input::Touches().empty() || Input::ScrollDelta() != Vector2::Zero;
}

// Movement starts the count again: if the pointer moves after 0.3 seconds, it must then rest for
// the full 0.5.
Routine DesktopTooltip::ShowAfterRest() {
    static constexpr float restNeeded = 0.5f;
    Vector2 position = Input::PointerPosition();
    for (float rest = 0; rest < restNeeded;) {
        co_await NextFrame();
        // Input during the wait ends the routine, so the bubble appears only after the pointer has
        // entered again or the text has changed.
        if (IsBusy())
            co_return;
        const bool rests = Input::PointerPosition() == position;
        position = Input::PointerPosition();
        rest = rests ? rest + FrameTime::UnscaledDelta() : 0;
    }
    Show();
    while (!IsBusy())
        co_await NextFrame();
    Destroy(bubble);
    bubble = nullptr;
}

void DesktopTooltip::Show() {
    static constexpr int order = 32000;
    static constexpr float widest = 480;
    const Canvas *nearest = GetComponentInParent<Canvas>();
    if (!nearest)
        return;
    const Ref<SceneObject> model = ContentLoader::Current().Load<SceneObject>("ui/desktop/Tooltip");
    RectTransform &room = *nearest->Root()->GetRectTransform();
    bubble = Instantiate(model, &room);
    auto *label = bubble->GetComponentInChildren<Label>();
    label->SetText(text);
    // Limits the width, so that long texts take several lines.
    label->GetComponent<LayoutElement>()->SetLength(RectTransform::Axis::Horizontal,
                                                    {.preferred = std::min(label->PreferredSize().x, widest)});
    auto *canvas = bubble->GetOrAddComponent<Canvas>();
    canvas->SetOverridesSorting(true);
    // Takes the highest layer of the canvases above that sort themselves, so that the bubble isn't
    // drawn behind them.
    for (const Canvas *above : GetComponentsInParent<Canvas>()) {
        if (above->IsSortedByItself())
            canvas->SetSortingLayer(std::max(canvas->SortingLayer(), above->SortingLayer()));
    }
    canvas->SetSortingOrder(order);

    // Below the pointer, so that the tooltip doesn't hide the element that it explains.
    RectTransform &rect = *canvas->GetRectTransform();
    // The size is read below in the same frame, so the layout must be up to date now.
    Layout::RebuildImmediately(&rect);
    const auto pointer = room.ScreenToLocal(Input::PointerPosition(), nearest->WorldCamera());
    if (!pointer)
        return;
    static constexpr float below = 20, above = 8;
    const Rect inside = room.Rect();
    const Vector2 size = rect.Size();
    // In a room from -960 to 960, a bubble of width 300 with the pointer at 800 starts at 660. One
    // wider than the room starts at the room's left edge.
    const float left = std::max(std::min(pointer->x, inside.XMax() - size.x), inside.x);
    // With the pointer at -500, a height of 60 and the room's bottom at -540, the bubble would
    // reach -580, so it goes above, with its top at -432.
    const bool fits = pointer->y - below - size.y >= inside.y;
    const float top = fits ? pointer->y - below : pointer->y + above + size.y;
    // With centred anchors and the pivot in the top left corner, the position is the offset of
    // that corner from the room's centre.
    rect.SetAnchorMin({0.5f, 0.5f});
    rect.SetAnchorMax({0.5f, 0.5f});
    rect.SetPivot({0, 1});
    rect.SetAnchoredPosition(Vector2(left, top) - inside.Center());
}

}
