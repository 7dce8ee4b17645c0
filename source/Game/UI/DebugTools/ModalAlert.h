#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"

#include <string_view>

namespace Tarrowby {

// A dialog over the whole menu of a tool. The button "Close" or a press beside the dialog closes it.
class ModalAlert final : public Component, public IPointerDownHandler {
public:
    // Shows a dialog with a message. More can be added to its Content.
    static ModalAlert &Show(const ComponentAccess &tool, std::string_view title, std::string_view message);
    // Closes the topmost dialog, if it is a ModalAlert.
    static void Hide();
    // Destroys all dialogs over a menu that is being closed.
    static void EndAllOver(const ComponentAccess &menu);

    Transform *Content() const;

    void OnPointerDown(PointerEvent &event) override;

    static void Describe(TypeDescription<ModalAlert> type);
};

}
