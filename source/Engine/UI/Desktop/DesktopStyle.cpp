/*
 * Loads the shared style asset on first use and applies its values to objects. Styled holds names
 * instead of values; Apply looks each one up through ColorNamed or SizeNamed, which search the
 * described fields of the current style. It runs when the component is created and whenever its
 * fields change.
 */
#include "Engine/UI/Desktop/DesktopStyle.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

void DesktopStyle::Colors::Describe(TypeDescription<Colors> type) {
    // Named finds fields through this description, so a new colour has to be listed here before a
    // Styled can use it.
    type.Fields<&Colors::window, &Colors::panel, &Colors::field, &Colors::line, &Colors::text, &Colors::dimText,
                &Colors::accent, &Colors::accentHover, &Colors::accentText, &Colors::hover, &Colors::pressed,
                &Colors::selection, &Colors::idleSelection, &Colors::scrollbar, &Colors::scrollbarHover, &Colors::error,
                &Colors::warning, &Colors::success, &Colors::scrim, &Colors::shadow>();
}
void DesktopStyle::Sizes::Describe(TypeDescription<Sizes> type) {
    type.Fields<&Sizes::text, &Sizes::smallText, &Sizes::title, &Sizes::row, &Sizes::control, &Sizes::tab,
                &Sizes::toolbar, &Sizes::icon, &Sizes::padding, &Sizes::gap, &Sizes::indent, &Sizes::scrollbar,
                &Sizes::splitter>();
}
void DesktopStyle::Describe(TypeDescription<DesktopStyle> type) {
    type.Base<DataAsset>().Fields<&DesktopStyle::colors, &DesktopStyle::sizes>();
}
DESCRIBED_TYPE(DesktopStyle, "Norvex.DesktopStyle")

const DesktopStyle &DesktopStyle::Current() {
    // The style is loaded again if the content has been unloaded.
    static constinit ProcessWide<Ref<DesktopStyle>> current;
    Ref<DesktopStyle> &style = current.Get();
    if (!style)
        style = ContentLoader::Current().Load<DesktopStyle>("ui/desktop/Style");
    return *style;
}

template <typename T, typename Group>
static const T &Named(const Group &group, std::string_view name) {
    const Place place = Instance::Of(const_cast<Group &>(group)).Find(name);
    if (!place)
        throw ArgumentError("The desktop style has no \"" + std::string(name) + "\"");
    // The cast does not check the field's type. It holds because Colors describes nothing but
    // Color fields and Sizes nothing but floats; a field of another type would be misread.
    return *static_cast<const T *>(place.address);
}

const Color &DesktopStyle::ColorNamed(std::string_view name) { return Named<Color>(Current().colors, name); }

float DesktopStyle::SizeNamed(std::string_view name) { return Named<float>(Current().sizes, name); }

// --- Styled objects ---

void Styled::Describe(TypeDescription<Styled> type) {
    type.Base<Component>()
        .Fields<&Styled::color, &Styled::states, &Styled::fontSize, &Styled::width, &Styled::height>();
}
DESCRIBED_TYPE(Styled, "Norvex.Styled")

static void SetLength(const SceneObject &object, RectTransform::Axis axis, const std::string &name) {
    if (name.empty())
        return;
    const float length = DesktopStyle::SizeNamed(name);
    if (const auto rect = dynamic_cast<RectTransform *>(object.GetTransform()))
        rect->SetSize(axis, length);
    // A layout may override the rectangle's size, so the element gets the length as minimum and
    // preferred size too. Its flexible share is kept.
    if (LayoutElement *element = object.GetComponent<LayoutElement>())
        element->SetLength(axis, {length, length, element->Length(axis).flexible});
}

// Clearing a name later does not bring back the former look, since empty names are skipped. An
// unknown name throws, and the steps after it are not carried out.
void Styled::Apply() {
    if (!color.empty()) {
        for (Graphic *graphic : GetComponents<Graphic>())
            graphic->SetColor(DesktopStyle::ColorNamed(color));
    }
    if (Selectable *widget = GetComponent<Selectable>()) {
        // The position in the list is the state: the second name sets the colour under the mouse.
        // A shorter list leaves the remaining states as they are.
        for (size_t i = 0; i < states.size(); ++i) {
            if (!states[i].empty())
                widget->SetStateColor(SelectionState(i), DesktopStyle::ColorNamed(states[i]));
        }
    }
    // This needs no name: a text field beside a Styled gets the accent colour at 30 percent
    // opacity for its selection.
    if (TextField *field = GetComponent<TextField>())
        field->SetSelectionColor(DesktopStyle::Current().colors.accent.WithAlpha(0.3f));
    if (Label *label = GetComponent<Label>(); label && !fontSize.empty())
        label->SetFontSize(DesktopStyle::SizeNamed(fontSize));
    SetLength(*Host(), RectTransform::Axis::Horizontal, width);
    SetLength(*Host(), RectTransform::Axis::Vertical, height);
}

}
