#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <string>
#include <vector>

namespace Norvex {

// The look of the widgets for mouse and keyboard: all their sizes and colours, which "ui/desktop/Style" sets. Templates
// use them through Styled, code through Current().
class DesktopStyle final : public DataAsset {
public:
    struct Colors {
        // Backgrounds of the window, of panels, and of text fields and lists.
        Color window, panel, field;
        // Thin lines between and around panels and fields.
        Color line;
        Color text, dimText;
        // The accent colour, its variant under the mouse, and the colour of text on an accent background.
        Color accent, accentHover, accentText;
        // Backgrounds of what is under the mouse, pressed, or selected in a list with and without the keyboard focus.
        Color hover, pressed, selection, idleSelection;
        Color scrollbar, scrollbarHover;
        Color error, warning, success;
        // The colour over what a dialog covers, and the shadow below floating panels.
        Color scrim, shadow;

        static void Describe(TypeDescription<Colors> type);
    };
    struct Sizes {
        // Font sizes.
        float text = 14, smallText = 12, title = 18;
        // Heights of rows, of buttons and fields, of tabs and of toolbars.
        float row = 24, control = 26, tab = 30, toolbar = 36;
        float icon = 16;
        // The space between a border and its content, and between neighbours.
        float padding = 8, gap = 6;
        // The width by which each level of a tree is indented.
        float indent = 16;
        float scrollbar = 10, splitter = 6;

        static void Describe(TypeDescription<Sizes> type);
    };

    static const DesktopStyle &Current();

    // Find a value by the name of its field; an unknown name throws.
    static const Color &ColorNamed(std::string_view name);
    static float SizeNamed(std::string_view name);

    static void Describe(TypeDescription<DesktopStyle> type);

    Colors colors;
    Sizes sizes;
};

// Applies sizes and colours of the style to the other components of its object. The fields hold the names of these
// sizes and colours; an empty one changes nothing.
class Styled final : public Component {
public:
    static void Describe(TypeDescription<Styled> type);

    void OnFieldsChanged() override { Apply(); }

protected:
    void OnCreated() override { Apply(); }

private:
    void Apply();

    // The colour of the graphic.
    std::string color;
    // The colours of a widget in the order of SelectionState: normal, under the mouse, pressed, selected, disabled.
    // They are multiplied with the graphic's own colour, which is white by default.
    std::vector<std::string> states;
    // The font size of the object's Label, such as "smallText".
    std::string fontSize;
    // The size of the rectangle. If there is a LayoutElement, this is its minimum and preferred size.
    std::string width;
    std::string height;
};

}
