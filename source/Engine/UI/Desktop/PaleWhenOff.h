#pragma once

#include "Hostside/Scene/Component.h"

namespace Hostside {
class CanvasGroup;
class Selectable;
}

namespace Norvex {

// Pales the widget beside it, with all that stands on it, while it can't be used.
class PaleWhenOff final : public Component {
public:
    static void Describe(TypeDescription<PaleWhenOff> type);

private:
    void OnCreated() override;
    // Nobody tells when a widget is switched.
    void OnLateUpdate() override;

    Ref<Selectable> widget;
    Ref<CanvasGroup> group;
    bool isPale = false;
};

}
