#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"
#include "Hostside/Canvas/RectTransform.h"

#include <array>

namespace Norvex {
class DesktopSlider;
}

namespace LevelEditor {

// Mixes a colour out of red, green, blue and opacity, each from 0 to 255.
class ColorPanel final : public RectComponent {
public:
    Signal<ColorPanel, const Color &> Changed;

    void Show(const Color &color);

    static void Describe(TypeDescription<ColorPanel> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;
    void OnSlider(float);

    std::array<Ref<Norvex::DesktopSlider>, 4> sliders;
    bool isShowing = false;
};

}
