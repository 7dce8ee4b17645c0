/*
 * Scrolls a list to the entry whose title begins with what is typed. OnUpdate gathers the typed
 * text frame by frame, OnTyped looks for a match, and SnapTo brings it into view. The focus moves
 * to the match only on Return or after a pause longer than BUFFER_TIME, and then Forget ends the
 * search. AddTarget must have supplied the entries, and their order decides between several
 * matches.
 */
#include "Game/Debug/KeyboardQuickScroller.h"

#include "Engine/UI/Desktop/Foldouts.h"
#include "Engine/UI/Desktop/KeyboardFocus.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

using Norvex::KeyboardFocus;

void KeyboardQuickScroller::AddTarget(std::string_view description, RectTransform &target) {
    // Descriptions must be unique, because OnTyped finds the target again by the description that
    // FirstMatch returns.
    if (HasTarget(description))
        throw ArgumentError("There is a target with this description: " + std::string(description));
    targets.emplace_back(description, &target);
}

bool KeyboardQuickScroller::HasTarget(std::string_view description) const {
    return std::ranges::any_of(targets, [&](const auto &target) { return target.first == description; });
}

std::string_view KeyboardQuickScroller::FirstMatch(std::string_view input) const {
    const auto found = std::ranges::find_if(targets, [&](const auto &target) {
        // Skips targets that are gone or switched off themselves. A target inside a closed foldout
        // can still match, as its parents are not asked; SnapTo then opens them.
        return target.second && target.second->Host()->IsActiveSelf() && StartsWithIgnoringCase(target.first, input);
    });
    return found == targets.end() ? std::string_view() : found->first;
}

void KeyboardQuickScroller::SnapTo(RectTransform &target) {
    for (Norvex::Foldout *around : target.Host()->GetComponentsInParent<Norvex::Foldout>(true))
        if (around->Host() != target.Host() && !around->IsOpen()) {
            around->Open();
            // Has the next OnUpdate snap once more, after the opened foldouts have changed the
            // layout. By then they are open, so the second pass does not set this again.
            hiddenTarget = &target;
        }
    RectTransform &content = *scrollRect->Content();
    // The positions below are measured right away, so the layout has to be up to date first.
    Layout::RebuildImmediately(&content);
    const Transform &view = *scrollRect->GetTransform();
    const float top = view.InverseTransformPoint(content.Position()).y;
    const float place = view.InverseTransformPoint(target.WorldCorners()[1]).y;
    scrollRect->StopMovement();
    // The offset stays between 0 and the part of the content that does not fit. With content 1000
    // high and a viewport of 400, hidden is 600: a target 350 down gives 350, one 800 down gives
    // 600. Content that fits gives 0, which keeps the clamp's range valid.
    const float hidden = std::max(content.Height() - scrollRect->Viewport()->Height(), 0.0f);
    content.SetAnchoredPosition({content.AnchoredPosition().x, std::clamp(top - place, 0.0f, hidden)});
}

void KeyboardQuickScroller::Forget() {
    stringBuffer.clear();
    found = nullptr;
}

void KeyboardQuickScroller::OnTyped(std::string_view typed) {
    stringBuffer += typed;
    bufferedTime = 0;
    found = nullptr;
    // Deselects the control that has the focus, as a space within the typed title would press it.
    if (EventSystem *events = EventSystem::Current())
        events->SetSelectedObject(nullptr);
    const std::string_view match = FirstMatch(stringBuffer);
    const auto target = std::ranges::find_if(targets, [&](const auto &each) { return each.first == match; });
    if (match.empty() || target == targets.end())
        return;
    SnapTo(*target->second);
    // Without a KeyboardFocus above it the list still scrolls, but found stays null and the focus
    // will not move.
    if (const auto *keys = GetComponentInParent<KeyboardFocus>())
        found = keys->FirstIn(*target->second->Host());
}

void KeyboardQuickScroller::OnUpdate() {
    // Emptied before the call, as SnapTo may set it again.
    if (const Ref<RectTransform> target = std::exchange(hiddenTarget, nullptr))
        SnapTo(*target);
    bufferedTime += FrameTime::UnscaledDelta();
    // Typing belongs to the focused text field, so a search in progress is dropped.
    if (TextField::Focused())
        return Forget();
    // Leaves out spaces before the first letter, as the space key then presses the selected control.
    const std::string typed = stringBuffer.empty() ? TrimStart(Input::TypedText(), " ") : Input::TypedText();
    if (!typed.empty())
        OnTyped(typed);
    // Return is taken only when there is a match to enter; otherwise it is left for others.
    const bool isEntered = found && Input::Take(KeyCode::Return);
    if (stringBuffer.empty() || (!isEntered && bufferedTime <= BUFFER_TIME))
        return;
    // Copied first, because Forget clears found.
    const Ref<SceneObject> widget = found;
    Forget();
    if (!widget || !widget->IsActiveInHierarchy())
        return;
    // Relies on the KeyboardFocus that OnTyped needed in order to set found.
    GetComponentInParent<KeyboardFocus>()->MoveToFound(*widget);
    // A pause only moves the focus; Return also presses the widget.
    if (isEntered)
        KeyboardFocus::Press(*widget);
}

void KeyboardQuickScroller::Describe(TypeDescription<KeyboardQuickScroller> type) {
    type.Base<RectComponent>().Fields<&KeyboardQuickScroller::scrollRect>();
}
DESCRIBED_TYPE(KeyboardQuickScroller, "Tarrowby.KeyboardQuickScroller")

}
