/*
 * Links four sliders to one colour. Show sets them from a colour, and moving one raises Changed
 * with the colour mixed from all four. Slider order is red, green, blue, opacity in both
 * directions.
 */
#include "LevelEditor/Fields/Color/ColorPanel.h"

#include "Engine/UI/Desktop/DesktopPopup.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace LevelEditor {

using Hostside::Input;

void ColorPanel::OnCreated() {
    for (const Ref<Norvex::DesktopSlider> &slider : sliders)
        slider->ValueChanged.Add(Delegate(this, &ColorPanel::OnSlider));
}

void ColorPanel::OnUpdate() {
    auto *const popup = GetComponentInParent<Norvex::DesktopPopup>();
    // Escape is taken only if there is a popup to close.
    if (popup && Input::Take(KeyCode::Escape))
        popup->Close();
}

void ColorPanel::Show(const Color &color) {
    const std::array<float, 4> parts{color.r, color.g, color.b, color.a};
    // Keeps OnSlider from raising Changed with a half-updated colour while the sliders are being
    // set.
    isShowing = true;
    for (size_t i = 0; i < parts.size(); ++i)
        sliders[i]->SetValue(std::round(parts[i] * 255));
    isShowing = false;
}

void ColorPanel::OnSlider(float) {
    if (isShowing)
        return;
    std::array<float, 4> parts;
    for (size_t i = 0; i < parts.size(); ++i)
        parts[i] = sliders[i]->Value() / 255;
    Changed.Raise(Color(parts[0], parts[1], parts[2], parts[3]));
}

void ColorPanel::Describe(TypeDescription<ColorPanel> type) {
    type.Base<RectComponent>().Fields<&ColorPanel::sliders>();
}
DESCRIBED_TYPE(ColorPanel, "LevelEditor.ColorPanel")

}
