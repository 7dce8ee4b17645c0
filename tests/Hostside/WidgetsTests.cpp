/*
 * Drives the canvas widgets with pretended touches, keys, text and scrolling, then compares their
 * state, their events and the corners they draw with worked values. Areas are given as x, y, width
 * and height with y going up, and a child's area counts from its parent's corner. Posted input
 * takes effect only with a later Step. Checks within a test often start from the state that
 * earlier ones left behind, so their order matters.
 */
#include "Foundation/Text.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/CanvasFixture.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"

using testing::ElementsAre;

class WidgetsTest : public CanvasTest {
protected:
    // Sets a field by name, as a template does.
    template <typename T>
    static void Set(T *component, std::string_view field, const Value &value) {
        // A failed ASSERT leaves only this helper, without telling the component, and the test
        // that called it runs on.
        ASSERT_TRUE(Instance::Of(*component).Set(field, value)) << field;
        component->OnFieldsChanged();
    }

    // The corners that are drawn in this frame.
    std::vector<Vertex> Drawn() {
        // Each call lets a frame pass, so that changes made just before are drawn.
        Step();
        Batch batch;
        batch.Begin(1);
        Painter::Current().Collect(nullptr, batch);
        return batch.Vertices();
    }
    // Rounded to hundredths.
    Rect DrawnArea() {
        const std::vector<Vertex> corners = Drawn();
        // Starting at a corner and not at zero keeps the origin out of the area. With no corners
        // both ends stay zero, which gives the empty Rect() that some checks expect.
        Vector2 min = corners.empty() ? Vector2() : corners.front().position.XY();
        Vector2 max = min;
        for (const Vertex &corner : corners) {
            min = Math::Min(min, corner.position.XY());
            max = Math::Max(max, corner.position.XY());
        }
        const auto round = [](const Vector2 &point) { return Vector2(Math::RoundToInt(point * 100)) / 100; };
        return Rect::MinMax(round(min), round(max));
    }
};

TEST_F(WidgetsTest, ImagesFillTheirRectangle) {
    auto *image = Add<Image>({100, 100, 200, 100});
    EXPECT_EQ(DrawnArea(), Rect(100, 100, 200, 100));
    image->SetType(ImageType::Filled);
    // A quarter filled horizontally is 200 / 4 = 50 wide, and reversed it starts at 300 - 50 =
    // 250. Radial filling starts at the top and goes clockwise around the centre (200, 150), so a
    // quarter is the upper right one and a reversed half is the left one.
    static const struct {
        FillMethod method;
        bool isReversed;
        float amount;
        Rect area;
    } cases[] = {
        {FillMethod::Horizontal, false, 0.25f, {100, 100, 50, 100}},
        {FillMethod::Horizontal, true, 0.25f, {250, 100, 50, 100}},
        {FillMethod::Vertical, false, 0.5f, {100, 100, 200, 50}},
        {FillMethod::Vertical, false, 1, {100, 100, 200, 100}},
        {FillMethod::Radial, false, 0.25f, {200, 150, 100, 50}},
        {FillMethod::Radial, true, 0.5f, {100, 100, 100, 100}},
        {FillMethod::Horizontal, false, 0, {}},
    };
    for (const auto &test : cases) {
        image->SetFill(test.method, test.isReversed);
        image->SetFillAmount(test.amount);
        EXPECT_EQ(DrawnArea(), test.area) << int(test.method) << " " << test.amount;
    }

    image->SetType(ImageType::Simple);
    image->SetPreservesAspect(true);
    EXPECT_EQ(DrawnArea(), Rect()) << "its picture is still to come";
    image->SetSprite(ContentLoader::Current().Load<Sprite>("pictures/ui/coin").Get());
    // With the pivot in the middle, (200, 150) is the centre of the same area as before. The
    // square coin is limited by the height of 100, so it spans 150 to 250 in x.
    RectOf(image)->SetPivot({0.5f, 0.5f});
    RectOf(image)->SetAnchoredPosition({200, 150});
    EXPECT_EQ(DrawnArea(), Rect(150, 100, 100, 100));
    image->SetNativeSize();
    EXPECT_EQ(RectOf(image)->Size(), Vector2(128, 128));
}

TEST_F(WidgetsTest, GroupsFadeWhatLiesBelow) {
    const auto *outer = Add<CanvasGroup>({0, 0, 100, 100});
    auto *inner = Add<CanvasGroup>({0, 0, 100, 100}, outer);
    auto *image = Add<Image>({0, 0, 10, 10}, inner);
    image->SetColor(Color(1, 1, 1, 0.5f));
    const_cast<CanvasGroup *>(outer)->SetAlpha(0.5f);
    // Alphas multiply on the way down: 0.5 * 0.5 * 255 is 63.75, drawn as 64. Without the outer
    // group 127.5 is left, drawn as 128.
    EXPECT_EQ(int(Drawn().front().color.a), 64);
    inner->SetIgnoresParentGroups(true);
    EXPECT_EQ(int(Drawn().front().color.a), 128);
    inner->SetAlpha(0);
    EXPECT_TRUE(Drawn().empty());
}

TEST_F(WidgetsTest, ButtonsShowTheirState) {
    auto *group = Add<CanvasGroup>({0, 0, 200, 200});
    auto *image = Add<Image>({0, 0, 100, 100}, group);
    auto *button = image->AddComponent<Button>();
    int clicks = 0;
    button->Clicked.Add([&clicks] { ++clicks; });
    button->SetStateColor(SelectionState::Pressed, Color::Red);
    button->SetStateColor(SelectionState::Disabled, Color::Gray);

    Touch(TouchPhase::Began, {50, 50});
    // The tint gets a second to settle, while State() further down is read right after the touch.
    StepSeconds(1);
    EXPECT_EQ(image->Tint(), Color::Red);
    Touch(TouchPhase::Ended, {50, 50});
    EXPECT_EQ(clicks, 1);
    // A button that has just been activated again can be pressed at once.
    button->Host()->SetActive(false);
    button->Host()->SetActive(true);
    Touch(TouchPhase::Began, {50, 50});
    EXPECT_EQ(button->State(), SelectionState::Pressed);
    Touch(TouchPhase::Ended, {50, 50});
    EXPECT_EQ(clicks, 2);

    // A group further up can forbid clicks, too.
    group->SetInteractable(false);
    StepSeconds(1);
    EXPECT_EQ(image->Tint(), Color::Gray);
    Tap({50, 50});
    EXPECT_EQ(clicks, 2);
    // The button notices even a change that was made while it was inactive.
    button->Host()->SetActive(false);
    group->SetInteractable(true);
    button->Host()->SetActive(true);
    EXPECT_EQ(button->State(), SelectionState::Normal);
    button->SetInteractable(false);
    EXPECT_EQ(button->State(), SelectionState::Disabled);
    EXPECT_EQ(EventSystem::Current()->SelectedObject(), nullptr);
    Tap({50, 50});
    EXPECT_EQ(clicks, 2);
}

TEST_F(WidgetsTest, OneToggleOfAGroupIsOn) {
    auto *group = Add<ToggleGroup>({0, 0, 1, 1});
    std::vector<Toggle *> toggles;
    std::vector<std::string> seen;
    for (int i = 0; i < 3; ++i) {
        toggles.push_back(Add<Image>({float(i) * 100, 0, 100, 100})->AddComponent<Toggle>());
        toggles.back()->SetGroup(group);
        toggles.back()->ValueChanged.Add(
            [&seen, i](bool on) { seen.push_back(std::to_string(i) + (on ? " on" : " off")); });
    }
    Tap({50, 50});
    Tap({250, 50});
    // The toggle that was on reports off before the new one reports on.
    EXPECT_THAT(std::exchange(seen, {}), ElementsAre("0 on", "0 off", "2 on"));
    EXPECT_EQ(group->Active(), toggles[2]);
    Tap({250, 50});
    EXPECT_TRUE(toggles[2]->IsOn());
    group->SetAllowsSwitchOff(true);
    Tap({250, 50});
    EXPECT_EQ(group->Active(), nullptr);
}

TEST_F(WidgetsTest, SlidersFollowThePointer) {
    auto *slider = Add<Image>({100, 0, 200, 50})->AddComponent<Slider>();
    const auto *handle = Add<Image>({0, 0, 20, 50}, slider);
    RectOf(handle)->SetPivot({0.5f, 0});
    Set(slider, "handle", ToValue(RectOf(handle)));
    slider->SetRange(0, 10);
    // The track runs from 100 to 300, so 200 is halfway, and half of 10 is 5.
    Tap({200, 25});
    EXPECT_EQ(slider->Value(), 5);
    // If the handle is taken at its edge, it does not jump.
    Drag({205, 25}, {245, 25});
    // The handle's centre is at 200 and keeps its distance of 5 from the finger, so it ends at
    // 240: 140 / 200 * 10 = 7. Jumping to the finger would give 7.25.
    EXPECT_NEAR(slider->Value(), 7, 0.001f);
    slider->SetWholeNumbers(true);
    slider->SetDirection(SliderDirection::RightToLeft);
    // Counted from the right, (300 - 113) / 200 * 10 is 9.35, which whole numbers turn into 9.
    Tap({113, 25});
    EXPECT_EQ(slider->Value(), 9);
    slider->SetValue(100);
    EXPECT_EQ(slider->Value(), 10);
}

TEST_F(WidgetsTest, ScrollViewsMoveTheirContent) {
    auto *view = Add<Image>({0, 0, 100, 100})->AddComponent<ScrollView>();
    // The content is 400 high in a view of 100, so 300 are hidden. Its top meets the top of the
    // view at y = -300, position 1, and its bottom is reached at y = 0, position 0, so 0.5 lies at
    // -150.
    const auto *content = Add<Image>({0, -300, 100, 400}, view);
    view->SetContent(RectOf(content));
    view->SetScrollsHorizontally(false);
    int moves = 0;
    view->ValueChanged.Add([&moves](const Vector2 &) { ++moves; });
    Step();
    EXPECT_EQ(view->VerticalNormalizedPosition(), 1);
    view->SetNormalizedPosition(RectTransform::Axis::Vertical, 0.5f);
    EXPECT_EQ(AreaOf(content).y, -150);
    EXPECT_EQ(view->VerticalNormalizedPosition(), 0.5f);

    // The content keeps moving when the finger lets go, then slows down and stops.
    moves = 0;
    Drag({50, 30}, {50, 70});
    const float released = AreaOf(content).y;
    EXPECT_NEAR(released, -110, 20);
    EXPECT_GT(view->Velocity().y, 100);
    Step(20);
    EXPECT_GT(AreaOf(content).y, released + 10);
    EXPECT_GT(moves, 15);
    Touch(TouchPhase::Began, {50, 50});
    EXPECT_EQ(view->Velocity().y, 0);
    Touch(TouchPhase::Ended, {50, 50});

    // A tap that stops it presses nothing.
    int clicks = 0;
    content->AddComponent<Button>()->Clicked.Add([&clicks] { ++clicks; });
    Drag({50, 70}, {50, 30});
    Tap({50, 50});
    EXPECT_EQ(clicks, 0);
    Tap({50, 50});
    EXPECT_EQ(clicks, 1);

    // The content can be dragged beyond its end, but less far than the finger moves, and returns when it is released.
    view->SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
    // From the upper end the finger pulls down by 80. Following it fully would give -380, and the
    // content must stay short of that.
    Touch(TouchPhase::Began, {50, 90});
    Touch(TouchPhase::Moved, {50, 10});
    EXPECT_LT(AreaOf(content).y, -310);
    EXPECT_GT(AreaOf(content).y, -380);
    Touch(TouchPhase::Ended, {50, 10});
    Step(60);
    EXPECT_EQ(AreaOf(content).y, -300);

    view->SetMovement(ScrollMovement::Clamped);
    // A wheel step of 1 moves the content by 100. Nine more would take it from -200 to 700, but
    // Clamped stops it at 0.
    Input::PostScroll({0, -1});
    Step();
    EXPECT_EQ(AreaOf(content).y, -200);
    Input::PostScroll({0, -9});
    Step();
    EXPECT_EQ(AreaOf(content).y, 0);
}

TEST_F(WidgetsTest, DropdownsOfferTheirOptions) {
    auto *dropdown = Add<Image>({0, 500, 200, 50})->AddComponent<Dropdown>();
    auto *caption = Add<Label>({0, 0, 200, 50}, dropdown);
    // The list spans 300 to 500 in y, and rows of 50 fill it from the top, so the second is at 400
    // to 450 and a tap at 425 chooses index 1.
    const auto *list = Add<VerticalLayoutGroup>({0, -200, 200, 200}, dropdown);
    auto *entry = Add<Image>({0, 0, 200, 50}, list)->AddComponent<Toggle>();
    Add<Label>({0, 0, 200, 50}, entry);
    list->Host()->SetActive(false);
    Set(dropdown, "caption", ToValue(caption));
    Set(dropdown, "list", ToValue(list->Host()));
    dropdown->AddOptions({"Tart", "Muffin", "Macaron"});
    EXPECT_EQ(caption->Text(), "Tart");

    std::vector<int> chosen;
    // Listening starts after the options are added, so only choices made by tapping are recorded.
    dropdown->ValueChanged.Add([&chosen](int index) { chosen.push_back(index); });
    Tap({100, 525});
    Step();
    ASSERT_TRUE(dropdown->IsOpen());
    // Chooses the second row of the open list, which hangs below the drop-down.
    Tap({100, 425});
    EXPECT_THAT(chosen, ElementsAre(1));
    EXPECT_EQ(caption->Text(), "Muffin");
    EXPECT_FALSE(dropdown->IsOpen());

    Tap({100, 525});
    Tap({900, 900});
    EXPECT_FALSE(dropdown->IsOpen());
    dropdown->ClearOptions();
    EXPECT_EQ(caption->Text(), "");
}

TEST_F(WidgetsTest, TextFieldsTakeTheKeyboard) {
    auto *field = Add<Image>({0, 0, 300, 50})->AddComponent<TextField>();
    auto *label = Add<Label>({0, 0, 300, 50}, field);
    Set(field, "label", ToValue(label));
    std::vector<std::string> ended;
    field->EditEnded.Add([&ended](const std::string &text) { ended.push_back(text); });
    const auto type = [this](std::string_view text) {
        Input::PostText(text);
        Step();
    };
    const auto press = [this](KeyCode key) {
        Input::PostKey(key, true);
        Step();
        Input::PostKey(key, false);
        Step();
    };

    type("nobody hears this");
    Tap({150, 25});
    type("Crème");
    // From the end, two steps left put the caret behind "è", so Backspace removes that letter
    // whole, although it takes two bytes in UTF-8.
    press(KeyCode::LeftArrow);
    press(KeyCode::LeftArrow);
    press(KeyCode::Backspace);
    type("ê");
    EXPECT_EQ(field->Text(), "Crême");
    EXPECT_EQ(label->Text(), "Crême");
    field->SelectAll();
    type("<b>");
    EXPECT_EQ(label->LaidOut().Text(), "<b>");
    // Control is held around the whole key press. Its release is only posted here and is taken
    // with the next Step. The cast relies on letter keys having the codes of their lower-case
    // characters.
    const auto command = [&](char key) {
        Input::PostKey(KeyCode::LeftControl, true);
        press(KeyCode(key));
        Input::PostKey(KeyCode::LeftControl, false);
    };
    command('a');
    command('x');
    EXPECT_EQ(field->Text(), "");
    command('v');
    command('v');
    EXPECT_EQ(field->Text(), "<b><b>");
    field->SetText("<b>");
    press(KeyCode::Return);
    EXPECT_THAT(ended, ElementsAre("<b>"));
    EXPECT_FALSE(field->IsFocused());

    // A limit of 0 means none. An integer takes a minus only in front, so "-1-2a.5" keeps "-", 1,
    // 2 and 5, and a decimal keeps its first point. The limit counts characters, not bytes: "abç"
    // is full at three, so "d" is dropped.
    static const struct {
        TextFieldContent content;
        int limit;
        std::string_view typed;
        std::string_view text;
    } cases[] = {
        {TextFieldContent::Integer, 0, "-1-2a.5", "-125"},
        {TextFieldContent::Decimal, 0, "1.2.5", "1.25"},
        {TextFieldContent::Alphanumeric, 3, "a b_çd", "abç"},
        {TextFieldContent::Standard, 0, "one\ntwo", "onetwo"},
    };
    for (const auto &test : cases) {
        field->SetText("");
        field->SetContentType(test.content);
        field->SetCharacterLimit(test.limit);
        field->Activate();
        type(test.typed);
        EXPECT_EQ(field->Text(), test.text);
    }
    field->SetContentType(TextFieldContent::Password);
    field->SetText("çd");
    EXPECT_EQ(label->Text(), "••");

    // A custom filter takes, replaces or refuses each character.
    field->SetCharacterFilter([](const std::string &text, int32_t index, char32_t added) -> char32_t {
        // Returning 0 refuses the character. "a b!" becomes "a-b", as both letters are added at
        // the end and kept. The "c" then goes in at index 0 of 3 and becomes "C".
        return added == ' ' ? U'-' : added == '!' ? 0 : index == int32_t(text.size()) ? added : ToUpper(added);
    });
    field->SetText("");
    field->Activate();
    type("a b!");
    press(KeyCode::Home);
    type("c");
    EXPECT_EQ(field->Text(), "Ca-b");

    // A long text moves with the caret, and a short one is entirely visible.
    const float atRest = label->GetRectTransform()->AnchoredPosition().x;
    field->SetContentType(TextFieldContent::Standard);
    field->SetText("");
    field->SetCharacterLimit(0);
    field->Activate();
    type(std::string(60, 'W'));
    EXPECT_LT(label->GetRectTransform()->AnchoredPosition().x, atRest - 300);
    field->SelectAll();
    type("short");
    EXPECT_EQ(label->GetRectTransform()->AnchoredPosition().x, atRest);
    field->Deactivate();
}

TEST_F(WidgetsTest, TextIsEditedByWordsAndChangesAreUndone) {
    auto *field = Add<Image>({0, 0, 600, 50})->AddComponent<TextField>();
    auto *label = Add<Label>({0, 0, 600, 50}, field);
    Set(field, "label", ToValue(label));
    Set(field, "revertsOnEscape", true);
    const auto press = [this](KeyCode key, KeyCode held) {
        Input::PostKey(held, true);
        Input::PostKey(key, true);
        Input::PostKey(key, false);
        Input::PostKey(held, false);
        Step(4);
    };
    // Each step goes on from the one before. The caret starts behind "rush": removing that word
    // leaves two spaces and the caret at 6, undo restores text and caret, and redo removes the
    // word again. The next word ends at 11. Selecting back to 0 and deleting leaves nothing, until
    // undo returns the text.
    static const struct {
        KeyCode key;
        KeyCode held;
        std::string_view text;
        size_t caret;
    } steps[] = {
        {KeyCode::Backspace, KeyCode::LeftControl, "sugar  cake", 6},
        {KeyCode('z'), KeyCode::LeftControl, "sugar rush cake", 10},
        {KeyCode('y'), KeyCode::LeftControl, "sugar  cake", 6},
        {KeyCode::RightArrow, KeyCode::LeftControl, "sugar  cake", 11},
        {KeyCode::Home, KeyCode::LeftShift, "sugar  cake", 0},
        {KeyCode::Delete, KeyCode::LeftAlt, "", 0},
        {KeyCode('z'), KeyCode::LeftControl, "sugar  cake", 0},
    };
    field->SetText("sugar rush cake");
    field->Activate();
    field->Select(10, 10);
    for (const auto &step : steps) {
        press(step.key, step.held);
        EXPECT_EQ(field->Text(), step.text) << int(step.key);
        EXPECT_EQ(field->CaretPosition(), step.caret) << int(step.key);
    }

    // A double click selects the word under the pointer, a third click the whole text.
    const Vector2 place = AreaOf(label).Min() + Vector2(30, 40);
    field->SetText("sugar rush");
    // The place lies within "sugar", so the second tap selects 0 to 5 and the third 0 to 10.
    Tap(place);
    Tap(place);
    EXPECT_EQ(field->SelectionAnchor(), 0u);
    EXPECT_EQ(field->CaretPosition(), 5u);
    Tap(place);
    EXPECT_EQ(field->CaretPosition(), 10u);
    Input::PostText("other");
    Step();
    // Escape drops the typed word and brings back the text last set by code, not "sugar rush
    // cake", which the field held when it was activated.
    press(KeyCode::Escape, KeyCode::LeftAlt);
    EXPECT_FALSE(field->IsFocused());
    EXPECT_EQ(field->Text(), "sugar rush");
}
