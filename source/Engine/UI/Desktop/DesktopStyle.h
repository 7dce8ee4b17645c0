#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Scene/Component.h"

#include <string>
#include <vector>

namespace Norvex {

// How the widgets for mouse and keyboard look: all their sizes and colours, which "ui/desktop/Style" sets. Templates
// take them through Styled, code through Current().
class DesktopStyle final : public DataAsset {
public:
    struct Colors {
        // Behind everything, on panels, and where something is typed or listed.
        Color window, panel, field;
        // Thin lines between and around them.
        Color line;
        Color text, dimText;
        // The one colour that draws the eye, the same under the mouse, and the text on it.
        Color accent, accentHover, accentText;
        // Behind what lies under the mouse, is pressed, or is selected in a list with and without the keyboard.
        Color hover, pressed, selection, idleSelection;
        Color scrollbar, scrollbarHover;
        Color error, warning, success;
        // Over what a dialog covers, and below what floats.
        Color scrim, shadow;

        static void Describe(TypeDescription<Colors> type);
    };
    struct Sizes {
        // Fonts.
        float text = 14, smallText = 12, title = 18;
        // Heights of rows, of what can be pressed, of tabs and of bars with tools.
        float row = 24, control = 26, tab = 30, toolbar = 36;
        float icon = 16;
        // Between a rim and what it holds, and between neighbours.
        float padding = 8, gap = 6;
        // From one level of a tree to the next.
        float indent = 16;
        float scrollbar = 10, splitter = 6;

        static void Describe(TypeDescription<Sizes> type);
    };

    static const DesktopStyle &Current();

    // By the names of the fields; an unknown one throws.
    static const Color &ColorNamed(std::string_view name);
    static float SizeNamed(std::string_view name);

    static void Describe(TypeDescription<DesktopStyle> type);

    Colors colors;
    Sizes sizes;
};

// Gives what stands beside it on its object sizes and colours of the style, by their names there. Names that are left
// out change nothing.
class Styled final : public Component {
public:
    static void Describe(TypeDescription<Styled> type);

    void OnFieldsChanged() override { Apply(); }

protected:
    void OnCreated() override { Apply(); }

private:
    void Apply();

    // Of the graphic.
    std::string color;
    // Of a widget, in the order of SelectionState: normal, under the mouse, pressed, selected, switched off. They are
    // multiplied with the graphic's own colour, which is white by default.
    std::vector<std::string> states;
    // Of the label.
    std::string fontSize;
    // Of the rectangle, and of the LayoutElement if there is one: then that is the least and the preferred length.
    std::string width;
    std::string height;
};

}
