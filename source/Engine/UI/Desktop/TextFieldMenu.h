#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Adds a context menu with cut, copy and paste to the text field on the same object.
class TextFieldMenu final : public Component, public IPointerClickHandler {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<TextFieldMenu> type);
};

}
