#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"

#include <string_view>

namespace Tarrowby {

// A dialog over the whole menu of the tool, with the button "Close". A press beside it closes it too.
class ModalAlert final : public Component, public IPointerDownHandler {
public:
    // The title's template has room for more than the message.
    static ModalAlert &Show(const ComponentAccess &tool, std::string_view title, std::string_view message);
    // The topmost one, if there is any.
    static void Hide();
    // What is open over a menu that closes goes with it.
    static void EndAllOver(const ComponentAccess &menu);

    Transform *Content() const;

    void OnPointerDown(PointerEvent &event) override;

    static void Describe(TypeDescription<ModalAlert> type);
};

}
