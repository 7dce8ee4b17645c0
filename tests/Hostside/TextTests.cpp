/*
 * Tests text from markup to pixels. Describe() turns parsed runs into short strings to compare
 * with. The layout tests give a text and options to a TextLayout, arrange it in an area and look
 * at its lines and glyphs, while the label tests let frames or LaidOut() bring a label up to date.
 * The last fixture shares one offscreen window between its tests and measures what was drawn.
 */
#include "Foundation/Text.h"
#include "Hostside/CanvasFixture.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Window.h"

#include <fstream>
#include <sstream>

using testing::ElementsAre;
using testing::IsEmpty;

// Returns the text of each run followed by its style, such as "sugar b".
static std::vector<std::string> Describe(const StyledText &styled) {
    std::vector<std::string> runs;
    // A run knows where it begins but not where it ends: that is where the next one begins, or the
    // end of the text.
    for (size_t i = 0; i < styled.runs.size(); ++i) {
        const auto &[begin, style, sprite] = styled.runs[i];
        const size_t end = i + 1 < styled.runs.size() ? styled.runs[i + 1].begin : styled.text.size();
        // Runs without text are left out, so the cases don't depend on whether the parser makes
        // them.
        if (begin == end)
            continue;
        std::string run = styled.text.substr(begin, end - begin);
        // A sprite takes up text of its own in the run, which its name and index replace here.
        if (sprite >= 0)
            run =
                "sprite " + styled.sprites[size_t(sprite)].name + std::to_string(styled.sprites[size_t(sprite)].index);
        run += style.isBold ? " b" : "";
        run += style.isItalic ? " i" : "";
        run += style.color ? " " + ToText(Color(*style.color)) : "";
        run += style.size > 0 ? " size" + std::to_string(int(style.size)) : "";
        run += style.sizeFactor != 1 ? " times" + std::to_string(style.sizeFactor).substr(0, 3) : "";
        run += style.fixedAdvance > 0 ? " fixed" : "";
        run += style.link >= 0 ? " ->" + styled.links[size_t(style.link)] : "";
        runs.push_back(run);
    }
    return runs;
}

// Tags may overlap: in the third case, the end of b leaves the i that began inside it, so d is
// only italic. Ending a colour brings back the one around it.
TEST(RichTextTest, TagsBecomeStyles) {
    const struct {
        std::string_view source;
        std::vector<std::string> runs;
    } cases[] = {
        {"plain", {"plain"}},
        {"", {}},
        {"a<b>b<i>c</b>d</i>e", {"a", "b b", "c b i", "d i", "e"}},
        {"<color=#FF0000>a<color=blue>b</color>c</color>", {"a #FF0000", "b #0000FF", "c #FF0000"}},
        {"<size=48>a</size><size=150%>b</size>", {"a size48", "b times1.5"}},
        {"<mspace=0.75em>1:07</mspace>", {"1:07 fixed"}},
        {"<link=\"terms\">a</link> <link=b>c</link>", {"a ->terms", " ", "c ->b"}},
        {" <sprite name=\"coin\">250<sprite index=5>", {" ", "sprite coin0", "250", "sprite 5"}},
        // Text that isn't a tag stays.
        {"1 < 2 <3 <x> </b> <size=x> <color=nothing> <b", {"1 < 2 <3 <x> </b> <size=x> <color=nothing> <b"}},
    };
    for (const auto &test : cases)
        EXPECT_EQ(Describe(ParseRichText(test.source)), test.runs) << test.source;
}

class TextTest : public CanvasTest {
protected:
    static std::vector<std::string> Lines(const TextLayout &layout) {
        std::vector<std::string> lines;
        for (const TextLine &line : layout.Lines())
            lines.push_back(Trim(layout.Text().substr(line.begin, line.end - line.begin)));
        return lines;
    }
    static std::string ReadFont(std::string_view name) {
        std::ostringstream content;
        content << std::ifstream("content/fonts/" + std::string(name), std::ios::binary).rdbuf();
        return content.str();
    }
};

TEST_F(TextTest, LinesAreBrokenAndAligned) {
    TextOptions options;
    TextLayout layout;
    layout.SetText("aa aa-aa 漢字漢字 aaaaaaaaaaaa\n\nend ", options);
    layout.Arrange({0, 0, 140, 1000});
    // Lines may break after a space or a hyphen. The twelve letters offer no such place and are
    // split where the width ends, and two line feeds in a row leave an empty line.
    EXPECT_THAT(Lines(layout), ElementsAre("aa aa-", "aa 漢字漢字", "aaaaaa", "aaaaaa", "", "end"));
    for (const TextLine &line : layout.Lines())
        EXPECT_LE(line.area.width, 140);
    // A width of 0 means no wrapping: the line feeds alone make three lines, and the width of 140
    // makes six.
    EXPECT_EQ(layout.Measure(140).y, layout.Measure(0).y * 2);

    options.alignment = Alignment::LowerRight;
    options.wraps = false;
    options.lineSpacing = 1.5f;
    layout.SetText("a\naaa", options);
    layout.Arrange({100, 100, 300, 300});
    ASSERT_EQ(layout.Lines().size(), 2u);
    for (const TextLine &line : layout.Lines())
        EXPECT_NEAR(line.area.XMax(), 400, 0.01f);
    // y grows upwards, so the last line rests on the lower edge at 100 and the first baseline has
    // the larger value.
    EXPECT_NEAR(layout.Lines()[1].area.y, 100, 0.01f);
    EXPECT_NEAR(layout.Lines()[0].baseline - layout.Lines()[1].baseline, 36 * 1.25f * 1.25f, 0.01f);
}

TEST_F(TextTest, TextFitsItsArea) {
    TextOptions options;
    options.overflow = TextOverflow::Ellipsis;
    TextLayout layout;
    const std::string text = "one two three four five six";
    layout.SetText(text, options);
    const Vector2 line = layout.Measure(0);
    // The text doesn't fit into two lines of a third of its width, so its end gives way to an
    // ellipsis.
    layout.Arrange({0, 0, line.x / 3, line.y * 2});
    ASSERT_EQ(layout.Lines().size(), 2u);
    EXPECT_LE(layout.Lines()[1].area.width, line.x / 3 + 0.1f);
    // The shortened text has to end in the glyph of an ellipsis.
    TextLayout sign;
    sign.SetText("…", options);
    sign.Arrange({0, 0, 100, 100});
    EXPECT_EQ(layout.Glyphs().back().number, sign.Glyphs().front().number);
    // The layout has to start from the whole text again, not from the shortened one.
    layout.Arrange({0, 0, line.x, line.y});
    EXPECT_THAT(Lines(layout), ElementsAre(text));

    options.overflow = TextOverflow::Overflow;
    options.hasBestFit = true;
    layout.SetText(text, options);
    layout.Arrange({0, 0, line.x / 2, line.y});
    EXPECT_NEAR(layout.FontSize(), 22, 4);
    EXPECT_LE(layout.Lines()[0].area.width, line.x / 2);
    // No size fits here, and the font stops at its smallest.
    layout.Arrange({0, 0, 1, 1});
    EXPECT_EQ(layout.FontSize(), 10);
}

TEST_F(TextTest, ALabelFitsTheRectangleThatItGotWhileSwitchedOff) {
    auto *label = Add<Label>({0, 0, 600, 60});
    label->SetText("Windmill Meadow");
    label->SetBestFit(true, 5);
    Step();
    const float size = label->LaidOut().FontSize();
    label->Host()->SetActive(false);
    // The size changes while the label is off, so the label has to take it up when it comes back.
    label->GetRectTransform()->SetSize({60, 60});
    label->Host()->SetActive(true);
    Step();
    EXPECT_LT(label->LaidOut().FontSize(), size);
}

TEST_F(TextTest, AFontWithoutAFileShowsNothing) {
    const Owned<Font> font = CreateAsset<Font>("Missing");
    auto *label = Add<Label>({0, 0, 100, 100});
    label->SetFont(font.get());
    label->SetText("two words\nand more");
    EXPECT_EQ(label->PreferredSize(), Vector2());
}

TEST_F(TextTest, OtherFontsStandInForMissingCharacters) {
    // Without its tables of characters and glyph names, the font can't show any character.
    std::string file = ReadFont("Quicksand-Medium.ttf");
    // Renaming the tables hides them from the reader of the font. The new name has four letters
    // too, so everything behind it keeps its place.
    for (const std::string_view table : {"cmap", "post"})
        file.replace(file.find(table), 4, "none");
    const Owned<Font> empty = Font::Create(file);
    EXPECT_FALSE(empty->CanShow('a'));
    auto *label = Add<Label>({0, 0, 300, 50});
    label->SetFont(empty.get());
    label->SetText("ab");
    const FontFace *before = label->LaidOut().Glyphs().front().face;

    const Owned<Font> full = Font::Create(ReadFont("Quicksand-Bold.ttf"));
    // The two fonts stand in for each other. A search that followed them without end would hang at
    // the character that both lack.
    full->SetFallbacks({empty.get()});
    empty->SetFallbacks({full.get()});
    EXPECT_TRUE(empty->CanShow('a'));
    EXPECT_FALSE(empty->CanShow(U'漢'));
    // Nothing was set on the label since: the new fallbacks of its font alone must lead to a new
    // layout.
    EXPECT_NE(label->LaidOut().Glyphs().front().face, before);
    EXPECT_THROW(Font::Create("no font"), FormatError);
}

TEST_F(TextTest, LinksAndCaretsAreFoundByTheirPlace) {
    auto *label = Add<Label>({100, 100, 300, 50});
    label->SetText("see <link=\"terms\">here</link>");
    const TextLayout &layout = label->LaidOut();
    const Vector2 origin = AreaOf(label).Position();
    const auto at = [&](size_t glyph) { return origin + layout.Glyphs()[glyph].Foot() + Vector2(0, 5); };
    EXPECT_EQ(label->FindLink(at(0), nullptr), -1);
    // The shown text is "see here", so glyph 5 is the first e of the link. -1 means that there is
    // no link at a point.
    ASSERT_EQ(label->FindLink(at(5), nullptr), 0);
    EXPECT_EQ(label->LinkId(0), "terms");
    EXPECT_EQ(label->FindLink({0, 0}, nullptr), -1);

    // Going from a place to its caret and back has to give the same place, also at 8, behind the
    // last character.
    for (const size_t place : {0u, 3u, 8u})
        EXPECT_EQ(layout.PlaceAt(layout.CaretAt(place).Center()), place);
}

TEST_F(TextTest, AnUnchangedLabelIsNotLaidOutAgain) {
    auto *label = Add<Label>({0, 0, 300, 50});
    int layouts = 0;
    label->LayoutChanged.Add([&layouts] { ++layouts; });
    label->SetText("12");
    Step(2);
    EXPECT_EQ(layouts, 1);
    label->SetText("12");
    // 36 is the size that the label already has, and moving it leaves its extent alone, so no call
    // here may cost a layout.
    label->SetFontSize(36);
    RectOf(label)->SetAnchoredPosition({50, 50});
    Step();
    EXPECT_EQ(layouts, 1);
    label->SetText("13");
    Step();
    EXPECT_EQ(layouts, 2);
}

// Has a window, for tests that look at pixels.
class TextPictureTest : public CanvasTest {
protected:
    static void SetUpTestSuite() {
        window = std::make_unique<Window>(Window::Options{.size = {200, 100}, .isOffscreen = true});
    }
    static void TearDownTestSuite() { window = nullptr; }

    // The area of all pixels that are not black. `soft` receives the number of those that are neither black nor white.
    Rect FindInk(int *soft = nullptr) {
        Step(3);
        const Owned<Texture2D> screen = Texture2D::OfScreen();
        // Both start at the opposite corner, so that the first pixel with ink sets them. A screen
        // without ink gives an area turned inside out.
        Vector2Int min = screen->Size();
        Vector2Int max;
        for (int y = 0; y < screen->Height(); ++y) {
            for (int x = 0; x < screen->Width(); ++x) {
                const Color color = screen->GetPixel(x, y);
                if (color.r + color.g + color.b < 0.1f)
                    continue;
                min = Math::Min(min, {x, y});
                // The upper bounds lie one behind the last pixel: ink from 10 to 19 is 10 wide.
                max = Math::Max(max, {x + 1, y + 1});
                // Only red is compared, so a red outline counts as sharp, like white. The count
                // adds to what the caller passed in.
                if (soft && color.r < 0.95f)
                    ++*soft;
            }
        }
        return Rect::MinMax(min, max);
    }

    static inline std::unique_ptr<Window> window;
};

TEST_F(TextPictureTest, LettersStandOnPixelsWithTheirOutline) {
    Screen::SetSize({200, 100});
    auto *label = Add<Label>({50.3f, 20.4f, 100, 60});
    label->SetText("H");
    label->SetFontSize(50);
    label->SetAlignment(Alignment::MiddleCenter);
    int soft = 0;
    const Rect plain = FindInk(&soft);
    // Capitals are 0.7 times as high as the font.
    EXPECT_NEAR(plain.height, 35, 1);
    EXPECT_NEAR(plain.Center().x, 100.3f, 1);
    EXPECT_NEAR(plain.Center().y, 50.4f, 3);
    // The edges are sharp: hardly any pixel is grey.
    EXPECT_LT(soft, 220);

    label->SetOutlineWidth(4);
    label->SetOutlineColor(Color::Red);
    const Rect outlined = FindInk();
    EXPECT_NEAR(outlined.width, plain.width + 8, 1);
    EXPECT_NEAR(outlined.height, plain.height + 8, 1);
    // Two pixels from the left edge is still inside the outline of 4, before the letter begins.
    EXPECT_EQ(Texture2D::OfScreen()->GetPixel(int(outlined.x) + 2, int(outlined.Center().y)), Color::Red);
}
