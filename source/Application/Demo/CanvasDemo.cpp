/*
 * Builds an interface from code: an event system, a scaled canvas with its widgets, and a second
 * canvas in the world. AddImage and AddLabel make the basic parts, and the other helpers place
 * them by anchors and offsets. BuildCanvasDemo keeps nothing; what happens later comes from the
 * button's endless tween and its click, which opens a popup. Pictures, materials and the popup's
 * template are loaded by path.
 */
#include "Application/Demo/CanvasDemo.h"

#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Screen.h"

#include <string>

namespace Tarrowby {

static constexpr Color cocoa(0.29f, 0.17f, 0.16f);

// The position counts from the anchors, which callers set afterwards where the default doesn't
// suit them. The size is a delta, so it is the full size only while the anchors coincide.
static Image *AddImage(const Component *parent, const std::string &picture, const Vector2 &position,
                       const Vector2 &size) {
    auto *image = SceneObject::New(picture, parent->GetTransform())->AddComponent<Image>();
    image->SetSprite(ContentLoader::Current().Load<Sprite>("pictures/ui/" + picture).Get());
    image->SetType(ImageType::Sliced);
    image->GetRectTransform()->SetAnchoredPosition(position);
    image->GetRectTransform()->SetSizeDelta(size);
    return image;
}

static Label *AddLabel(const Component *parent, std::string_view text, float size) {
    auto *label = SceneObject::New("Text", parent->GetTransform())->AddComponent<Label>();
    label->GetRectTransform()->Stretch();
    label->SetText(text);
    label->SetFontSize(size);
    label->SetBold(true);
    label->SetColor(cocoa);
    label->SetAlignment(Alignment::MiddleCenter);
    // Leaves the pointer to what lies below, such as the button under its caption.
    label->SetRaycastTarget(false);
    return label;
}

static void AddCounter(const Component *canvas) {
    const Image *plate = AddImage(canvas, "inset", {0, -90}, {640, 104});
    plate->GetRectTransform()->SetAnchorMin({0.5f, 1});
    plate->GetRectTransform()->SetAnchorMax({0.5f, 1});
    AddLabel(plate, "<sprite name=\"coin\"> 1,250  <color=#E8435A><sprite name=\"heart\"> full</color>", 48);
}

static void AddList(const Component *canvas) {
    const Image *card = AddImage(canvas, "card", {0, 330}, {760, 420});
    card->GetRectTransform()->SetAnchorMin({0.5f, 0});
    card->GetRectTransform()->SetAnchorMax({0.5f, 0});
    auto *view = SceneObject::New("List", card->GetTransform())->AddComponent<ScrollView>();
    RectTransform *viewport = view->GetRectTransform();
    viewport->Stretch();
    // Has to follow Stretch, which ties the size to the card's. The negative delta then takes 64
    // off the width and 48 off the height, so 760 x 420 becomes 696 x 372.
    viewport->SetSizeDelta({-64, -48});
    view->AddComponent<RectMask>();
    view->AddComponent<Image>()->SetColor(Color::Clear);

    auto *rows = SceneObject::New("Rows", viewport)->AddComponent<VerticalLayoutGroup>();
    rows->SetSpacing(12);
    // The group sets the width of the rows but leaves them their height of 96, from which the
    // fitter gets the height of the content. Without padding, 30 rows and 29 gaps make 30 * 96 +
    // 29 * 12 = 3228, far more than the 372 of the viewport, so there is something to scroll.
    rows->SetControlsChildren(true, false);
    rows->SetExpandsChildren(true, false);
    rows->AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
    RectTransform *content = rows->GetRectTransform();
    content->SetAnchorMin({0, 1});
    content->SetAnchorMax({1, 1});
    // With the pivot at the top edge the content grows downwards, and the first row stays in place
    // when the fitter changes the height.
    content->SetPivot({0.5f, 1});
    content->SetSizeDelta({0, 0});
    view->SetContent(content);
    view->SetScrollsHorizontally(false);
    for (int level = 1; level <= 30; ++level) {
        const Image *row = AddImage(rows, "inset", {}, {0, 96});
        AddLabel(row, "Level " + std::to_string(level) + "  <sprite name=\"star-on\"><sprite name=\"star-on\">", 40);
    }
}

static void OpenPopup(const Component *canvas) {
    const auto model = ContentLoader::Current().Load<Template>("popups/Message");
    if (!model)
        return;
    SceneObject *popup = Instantiate(model->Root(), canvas->GetTransform());
    // Every button in the popup closes it, whatever its caption says.
    for (Button *button : popup->GetComponentsInChildren<Button>())
        button->Clicked.Add({popup, [popup] { Destroy(popup); }});
    Transform *card = popup->GetTransform()->Find("Card");
    // Starts at half size. OutBack goes a little beyond the full size before it settles there.
    card->SetLocalScale(Vector3::One * 0.5f);
    TweenSequence().Append(TweenStep::Scale(card, Vector3::One, 0.25f).SetEase(EaseKind::OutBack));
}

static void AddButton(const Component *canvas) {
    const Image *image = AddImage(canvas, "button-main", {0, 640}, {480, 156});
    image->GetRectTransform()->SetAnchorMin({0.5f, 0});
    image->GetRectTransform()->SetAnchorMax({0.5f, 0});
    Label *caption = AddLabel(image, "Open", 64);
    caption->GetRectTransform()->SetAnchoredPosition({0, 10});
    caption->SetColor(Color(1, 0.96f, 0.9f));
    caption->SetSharedMaterial(ContentLoader::Current().Load<Material>("fonts/Outlined").Get());
    image->AddComponent<Button>()->Clicked.Add({canvas, [canvas] { OpenPopup(canvas); }});
    // Grows by 5% in 0.8 seconds and shrinks back, without end.
    TweenSequence()
        .Append(TweenStep::Scale(image->GetTransform(), {1.05f, 1.05f, 1}, 0.8f).SetEase(EaseKind::InOutSine))
        .SetLoops(-1, true);
}

static void AddSign() {
    auto *canvas = SceneObject::New("Sign")->AddComponent<Canvas>();
    canvas->SetMode(CanvasMode::World);
    canvas->SetSortingOrder(20);
    canvas->GetTransform()->SetPosition({2, 3, 0});
    // Turns canvas units into world units: 400 x 100 becomes 3.125 x 0.78.
    canvas->GetTransform()->SetLocalScale(Vector3::One / 128);
    canvas->GetTransform()->SetLocalEulerAngles({0, 0, 8});
    canvas->GetRectTransform()->SetSizeDelta({400, 100});
    Label *label = AddLabel(canvas, "In the world", 56);
    label->SetColor(Color::Yellow);
    label->SetSharedMaterial(ContentLoader::Current().Load<Material>("fonts/Outlined").Get());
}

void BuildCanvasDemo() {
    SceneObject::New("Events")->AddComponent<EventSystem>();
    auto *canvas = SceneObject::New("Interface")->AddComponent<Canvas>();
    canvas->AddComponent<GraphicRaycaster>();
    auto *scaler = canvas->AddComponent<CanvasScaler>();
    scaler->SetMatchMode(ScreenMatchMode::Expand);
    // Decided once, when the demo is built. An upright or square screen keeps the scaler's own
    // resolution.
    if (Screen::Width() > Screen::Height())
        scaler->SetReferenceResolution({1920, 1080});
    AddCounter(canvas);
    AddList(canvas);
    AddButton(canvas);
    AddSign();
}

}
