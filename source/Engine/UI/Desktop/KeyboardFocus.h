#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <vector>

namespace Norvex {

// Lets the keyboard go through the widgets below its object, as on any desktop: the tab key goes to the next one, with
// Shift to the one before, and the space and enter keys press what has been reached. While a dialog is shown, they stay
// within it.
class KeyboardFocus final : public Component {
public:
    // By so many widgets, around the ends.
    void MoveBy(int step);
    // To this one, which is scrolled into view.
    void MoveTo(SceneObject &widget);
    // The same for one that typing has found: until a key or the pointer has chosen it, only the enter key presses it.
    void MoveToFound(SceneObject &widget);
    // As the keys do. Does nothing to a text field.
    static void Press(SceneObject &widget);
    // The first widget on or below the object, or none.
    SceneObject *FirstIn(const SceneObject &object) const;

    static void Describe(TypeDescription<KeyboardFocus> type);

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    std::vector<SceneObject *> Stops() const;
    void PressSelected();
    static void BringIntoView(const SceneObject &object, int step = 0);
    void ShowRing(SceneObject *around);

    // Shows where the keyboard is, once it has been moved by keys.
    Ref<SceneObject> ringTemplate;
    Ref<SceneObject> ring;
    Ref<SceneObject> ringed;
    Ref<SceneObject> found;
};

// What lies below its object is reached by the pointer only, such as the rows of a menu.
class NoKeyboardFocus final : public Component {
public:
    static void Describe(TypeDescription<NoKeyboardFocus> type);
};

}
