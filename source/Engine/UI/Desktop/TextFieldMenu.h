#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Beside a text field: the right button offers to cut, copy and paste.
class TextFieldMenu final : public Component, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<TextFieldMenu> type);
};

}
