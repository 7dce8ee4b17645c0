#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <vector>

namespace Norvex {

// Moves the keyboard focus among the widgets below its object: Tab to the next one, Shift+Tab to the previous one.
// Space and Enter press the focused widget. While a dialog is open, only its widgets can be reached.
class KeyboardFocus final : public Component {
public:
    // Moves the focus by this number of widgets; after the last comes the first.
    void MoveBy(int step);
    // Gives the keyboard focus to this widget, which is scrolled into view.
    void MoveTo(SceneObject &widget);
    // Like MoveTo, for a widget that was found by typing. The space key may belong to the typed text, so at first only
    // the enter key presses the widget.
    void MoveToFound(SceneObject &widget);
    // Acts like the space or enter key. Does nothing for a text field.
    static void Press(SceneObject &widget);
    // Returns the first widget on or below the object, or null.
    SceneObject *FirstIn(const SceneObject &object) const;

    static void Describe(TypeDescription<KeyboardFocus> type);

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    std::vector<SceneObject *> Stops() const;
    void PressSelected();
    static void BringIntoView(const SceneObject &object, int step = 0);
    void ShowRing(SceneObject *around);

    // A ring around the widget that has the keyboard focus, if keys have moved it there.
    Ref<SceneObject> ringTemplate;
    Ref<SceneObject> ring;
    Ref<SceneObject> ringed;
    Ref<SceneObject> found;
};

// Widgets below its object can't be reached with the keyboard, such as the rows of a menu.
class NoKeyboardFocus final : public Component {
public:
    static void Describe(TypeDescription<NoKeyboardFocus> type);
};

}
