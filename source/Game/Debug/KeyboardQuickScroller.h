#pragma once

#include "Game/Debug/IKeyboardQuickScroller.h"

#include "Hostside/Canvas/ScrollView.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Tarrowby {

// Scrolls a view to the first target whose description begins with the typed text, and gives it the keyboard's focus
// after a pause. Enter does so at once, and presses it. A space within the text is a letter, and presses nothing.
// Ignores what is typed into a field.
class KeyboardQuickScroller final : public RectComponent, public IKeyboardQuickScroller {
public:
    // The pause in seconds after which the next letter begins a new search.
    static constexpr float BUFFER_TIME = 1;

    // Throws an ArgumentError if there is already a target with this description.
    void AddTarget(std::string_view description, RectTransform &target);
    bool HasTarget(std::string_view description) const;
    // Opens the groups that the target lies in.
    void SnapTo(RectTransform &target);
    // The first description that begins with the input, in any letter case and in the order of adding. Empty if there
    // is none.
    std::string_view FirstMatch(std::string_view input) const;

    static void Describe(TypeDescription<KeyboardQuickScroller> type);

private:
    void OnUpdate() override;
    void OnDisabled() override { Forget(); }
    void OnTyped(std::string_view typed);
    void Forget();

    Ref<ScrollView> scrollRect;

    std::vector<std::pair<std::string, Ref<RectTransform>>> targets;
    std::string stringBuffer;
    float bufferedTime = 0;
    // The target to scroll to in the next frame: its group has just been opened, so it has no place in the list yet.
    Ref<RectTransform> hiddenTarget;
    // The control that gets the keyboard's focus when the typing has ended.
    Ref<SceneObject> found;
};

}
