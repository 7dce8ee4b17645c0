#pragma once

#include "Hostside/Scene/Component.h"

namespace Hostside {
class CanvasGroup;
class Selectable;
}

namespace Norvex {

// Makes the widget on the same object, with its children, pale while it is disabled.
class PaleWhenOff final : public Component {
public:
    static void Describe(TypeDescription<PaleWhenOff> type);

private:
    void OnCreated() override;
    // Checks in each frame whether the widget is enabled, as widgets have no signal for it.
    void OnLateUpdate() override;

    Ref<Selectable> widget;
    Ref<CanvasGroup> group;
    bool isPale = false;
};

}
