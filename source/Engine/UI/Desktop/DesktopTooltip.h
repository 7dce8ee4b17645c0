#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"

#include <string>

namespace Norvex {

// Explains its object: while the pointer rests on it, a small text appears beside it. Without a text nothing does.
class DesktopTooltip final : public Component, public IPointerEnterHandler, public IPointerExitHandler {
public:
    const std::string &Text() const { return text; }
    // Also while the pointer is there, for what lies under it now.
    void SetText(std::string newText);

    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;

    static void Describe(TypeDescription<DesktopTooltip> type);

protected:
    void OnDisabled() override;

private:
    Routine ShowAfterRest();
    void Show();
    void Hide();

    std::string text;

    bool isPointerInside = false;
    Routine waiting;
    Ref<SceneObject> bubble;
};

}
