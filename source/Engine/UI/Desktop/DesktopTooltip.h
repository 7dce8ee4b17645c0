#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"

#include <string>

namespace Norvex {

// Shows a small text beside its object while the pointer rests on it. Does nothing if the text is empty.
class DesktopTooltip final : public Component, public IPointerEnterHandler, public IPointerExitHandler {
public:
    const std::string &Text() const { return text; }
    // May also be called while the pointer is on the object, to explain the part under it.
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
