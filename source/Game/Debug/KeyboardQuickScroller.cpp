#include "Game/Debug/KeyboardQuickScroller.h"

#include "Engine/UI/Desktop/Foldouts.h"
#include "Engine/UI/Desktop/KeyboardFocus.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

void KeyboardQuickScroller::AddTarget(std::string_view description, RectTransform &target) {
    if (HasTarget(description))
        throw ArgumentError("There is a target with this description: " + std::string(description));
    targets.emplace_back(description, &target);
}

bool KeyboardQuickScroller::HasTarget(std::string_view description) const {
    return std::ranges::any_of(targets, [&](const auto &target) { return target.first == description; });
}

std::string_view KeyboardQuickScroller::FirstMatch(std::string_view input) const {
    const auto found = std::ranges::find_if(targets, [&](const auto &target) {
        return target.second && target.second->Host()->IsActiveSelf() && StartsWithIgnoringCase(target.first, input);
    });
    return found == targets.end() ? std::string_view() : found->first;
}

void KeyboardQuickScroller::SnapTo(RectTransform &target) {
    for (Norvex::Foldout *around : target.Host()->GetComponentsInParent<Norvex::Foldout>(true))
        if (around->Host() != target.Host() && !around->IsOpen()) {
            around->Open();
            hiddenTarget = &target;
        }
    RectTransform &content = *scrollRect->Content();
    Layout::RebuildImmediately(&content);
    const Transform &view = *scrollRect->GetTransform();
    const float top = view.InverseTransformPoint(content.Position()).y;
    const float place = view.InverseTransformPoint(target.WorldCorners()[1]).y;
    scrollRect->StopMovement();
    const float hidden = std::max(content.Height() - scrollRect->Viewport()->Height(), 0.0f);
    content.SetAnchoredPosition({content.AnchoredPosition().x, std::clamp(top - place, 0.0f, hidden)});
}

void KeyboardQuickScroller::GoTo(std::string_view description) {
    const auto found = std::ranges::find_if(targets, [&](const auto &target) { return target.first == description; });
    RectTransform &target = *found->second;
    SnapTo(target);
    auto *keys = GetComponentInParent<Norvex::KeyboardFocus>();
    SceneObject *widget = keys ? keys->FirstIn(*target.Host()) : nullptr;
    field = widget && widget->GetComponent<TextField>() ? widget : nullptr;
    if (widget && !field)
        keys->MoveTo(*widget);
}

void KeyboardQuickScroller::OnUpdate() {
    if (const Ref<RectTransform> target = std::exchange(hiddenTarget, nullptr))
        SnapTo(*target);
    bufferedTime += FrameTime::UnscaledDelta();
    if (TextField::Focused()) {
        stringBuffer.clear();
        return;
    }
    std::string typed = Input::TypedText();
    // The space key presses what has the keyboard.
    if (stringBuffer.empty())
        typed = TrimStart(typed, " ");
    if (!typed.empty()) {
        stringBuffer += typed;
        bufferedTime = 0;
        field = nullptr;
        if (const std::string_view match = FirstMatch(stringBuffer); !match.empty())
            GoTo(match);
    }
    if (bufferedTime <= BUFFER_TIME)
        return;
    stringBuffer.clear();
    if (const Ref<SceneObject> waiting = std::exchange(field, nullptr); waiting && waiting->IsActiveInHierarchy())
        GetComponentInParent<Norvex::KeyboardFocus>()->MoveTo(*waiting);
}

void KeyboardQuickScroller::Describe(TypeDescription<KeyboardQuickScroller> type) {
    type.Base<RectComponent>().Fields<&KeyboardQuickScroller::scrollRect>();
}
DESCRIBED_TYPE(KeyboardQuickScroller, "Tarrowby.KeyboardQuickScroller")

}
