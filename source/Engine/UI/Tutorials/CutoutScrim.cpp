/*
 * Draws a dark image over the screen and leaves holes in it by means of the stencil. Each hole is
 * a child image of the scrim, tied to its leader by one of two constraints: one for rectangles on
 * a canvas, one for transforms with renderers. The AddCutout and RemoveCutout overloads pick the
 * constraint by the leader's type. The Show overloads come down to a single one that sets the
 * sorting and starts a fade, which OnUpdate advances and which ends with the collected callbacks.
 */
#include "Engine/UI/Tutorials/CutoutScrim.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/Bindings.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

namespace {

const PropertyName scrimColorID("_Color");

// The image of a hole, which is invisible: the scrim's image above uses it as a mask.
class ScrimHole final : public Image {
public:
    // Names the base class to get past the empty override below, which would draw nothing.
    void DrawAsMask(Batch &batch, const Camera *camera) { Image::Draw(batch, camera, 1); }

private:
    // The regular drawing of the canvas ends up here, so a hole leaves no picture of its own.
    void Draw(Batch &, const Camera *, float) override {}
};

// Calls the action with the object that a hole follows, cast to its class. Returns false if the class isn't supported.
template <typename F>
bool WithScrimLeader(Object &leader, const F &action) {
    // Tries the binding first, then the object itself. A binding of the right type counts as
    // supported even if its value is null, so the action must accept null.
    const auto tryAs = [&]<typename T>(std::type_identity<T>) {
        if (const auto binding = dynamic_cast<Binding<T> *>(&leader))
            action(binding->Value());
        else if (const auto itself = dynamic_cast<T *>(&leader))
            action(itself);
        else
            return false;
        return true;
    };
    return tryAs(std::type_identity<Button>()) || tryAs(std::type_identity<Image>()) ||
           tryAs(std::type_identity<RectTransform>()) || tryAs(std::type_identity<SpriteRenderer>());
}

void ReportUnsupportedLeader(LogLevel level, const Object &leader) {
    Services::GetLogger<CutoutScrim>().Log(level, "{0} not supported, this", Type::OfObject(leader).FullName());
}

Image *ImageOfButton(const Button *button) { return button ? dynamic_cast<Image *>(button->TargetGraphic()) : nullptr; }

}

// The holes must be drawn before the image, because their marks decide where it appears. Just the
// direct children are searched, which is why CreateHole puts holes right below the image.
void CutoutScrimImage::Draw(Batch &batch, const Camera *camera, float alpha) {
    const Stencil before = batch.Stencil();
    // Marks left by earlier drawing would otherwise act as holes.
    batch.ClearStencil();
    // Adding lets holes overlap: a pixel covered by two of them stays marked.
    batch.SetStencil({.write = Stencil::Write::Add});
    for (const Transform *child : GetTransform()->Children()) {
        if (const auto hole = child->GetComponent<ScrimHole>())
            hole->DrawAsMask(batch, camera);
    }
    batch.SetStencil({.test = Stencil::Test::Below});
    Image::Draw(batch, camera, alpha);
    // The batch goes on to draw other things, which need the stencil settings they had.
    batch.SetStencil(before);
}

void CutoutScrim::ClickHandler::OnPointerClick(PointerEvent &) {
    if (button)
        button->Click();
    onClick.Invoke();
}

// --- Showing ---

Canvas &CutoutScrim::Canvas() {
    Hostside::Canvas &canvas = *image->Canvas();
    // Remembers the template's sorting on first use, before a Show can overwrite it. Code that
    // changes the sorting must therefore get the canvas through this method.
    if (!defaultSorting)
        defaultSorting = {canvas.SortingLayer(), canvas.SortingOrder()};
    if (!canvas.WorldCamera())
        canvas.SetWorldCamera(ICameraService::Main());
    return canvas;
}

const CutoutScrim::Sorting &CutoutScrim::DefaultSorting() {
    // Called for its side effect: it fills defaultSorting, which is empty until then.
    Canvas();
    return *defaultSorting;
}

void CutoutScrim::Show(Action onComplete) { Show(DefaultSorting().order, std::move(onComplete)); }

void CutoutScrim::Show(const SortingParameters &sorting, Action onComplete) {
    // The order is used as given, so default parameters mean order 0 in the template's layer,
    // whereas Show() without parameters takes the template's order as well.
    Show(sorting.sortingLayerName, sorting.sortingOrder, std::move(onComplete));
}

void CutoutScrim::Show(std::string_view sortingLayerName, Action onComplete) {
    Show(sortingLayerName, DefaultSorting().order, std::move(onComplete));
}

void CutoutScrim::Show(std::string_view sortingLayerName, int32_t sortingOrder, Action onComplete) {
    const int32_t layer = sortingLayerName.empty() ? DefaultSorting().layerID : SortingLayers::Find(sortingLayerName);
    Show(layer, sortingOrder, std::move(onComplete));
}

void CutoutScrim::Show(int32_t sortingOrder, Action onComplete) {
    Show(DefaultSorting().layerID, sortingOrder, std::move(onComplete));
}

// The fade begins at hiddenColor even if the scrim is already dark.
void CutoutScrim::Show(int32_t sortingLayerID, int32_t sortingOrder, Action onComplete) {
    Host()->SetActive(true);
    Canvas().SetSortingLayer(sortingLayerID);
    Canvas().SetSortingOrder(sortingOrder);
    // Start adds to the list, so callbacks of an unfinished fade would otherwise be called at the
    // end of this one.
    colorInterpolator.onComplete.clear();
    colorInterpolator.Start(colorInterpolator.hiddenColor, colorInterpolator.shownColor, std::move(onComplete));
    // Applied at once, so that the scrim doesn't appear in its former colour until the next
    // update.
    SetColor(colorInterpolator.startColor);
}

void CutoutScrim::Hide(Action onComplete) {
    // An inactive object would never fade, so the callback is called at once.
    if (!Host()->IsActiveInHierarchy())
        return onComplete();
    // The list isn't cleared here, so callbacks of an unfinished Show run first, then this one.
    colorInterpolator.Start(colorInterpolator.shownColor, colorInterpolator.hiddenColor,
                            Action(this, [this, onComplete = std::move(onComplete)] {
                                // An earlier callback may have shown the scrim again, so that it must stay active.
                                if (!colorInterpolator.IsActive)
                                    Host()->SetActive(false);
                                // Comes after the object is switched off, so that a callback which
                                // shows the scrim again isn't undone.
                                onComplete();
                            }));
}

void CutoutScrim::ColorInterpolator::Start(const Foundation::Color &from, const Foundation::Color &to,
                                           Action callback) {
    IsActive = true;
    normalizedTime = 0;
    startColor = from;
    endColor = to;
    onComplete.push_back(std::move(callback));
}

void CutoutScrim::OnUpdate() {
    ColorInterpolator &fade = colorInterpolator;
    if (!fade.IsActive)
        return;
    // Without a positive duration, the fade is over in one update, and nothing is divided by zero.
    // With a duration of 1 and 0.25 seconds per frame, it takes 4 updates.
    fade.normalizedTime += fade.duration > 0 ? FrameTime::Delta() / fade.duration : 1;
    SetColor(Math::Lerp(fade.startColor, fade.endColor, fade.normalizedTime));
    if (fade.normalizedTime < 1)
        return;
    // Cleared before the callbacks run, since the one from Hide reads it to learn whether an
    // earlier callback has begun a new fade.
    fade.IsActive = false;
    // Takes the list out first, because a callback may call Show or Hide, which change
    // fade.onComplete during the loop.
    for (const Action &callback : std::exchange(fade.onComplete, {}))
        callback();
}

Color CutoutScrim::Color() const { return image->Material()->GetColor(scrimColorID); }
void CutoutScrim::SetColor(const Foundation::Color &color) { image->Material()->SetColor(scrimColorID, color); }

// --- Holes ---

Image &CutoutScrim::CreateHole(std::string_view name) const {
    Image &hole = *SceneObject::New<RectTransform>(name, image->GetTransform())->AddComponent<ScrimHole>();
    hole.SetSharedMaterial(cutoutMaterial.Get());
    hole.SetColor(cutoutColor);
    // A plain hole takes no taps. The overload for buttons turns this on again.
    hole.SetRaycastTarget(false);
    return hole;
}

Image *CutoutScrim::CreateFollower(const Image *shape, std::string_view leaderName) const {
    if (!shape)
        return nullptr;
    Image &hole = CreateHole(leaderName);
    // The look and rotation are copied once. If the shape gets another sprite later, the hole
    // keeps the old one until it is added anew.
    hole.SetSprite(shape->Sprite());
    hole.SetType(shape->Type());
    hole.SetPreservesAspect(shape->PreservesAspect());
    hole.SetPixelsPerUnitMultiplier(shape->PixelsPerUnitMultiplier());
    hole.GetTransform()->SetRotation(shape->GetTransform()->Rotation());
    return &hole;
}

Image *CutoutScrim::AddCutout(RectTransform *leader, const Image *shape) {
    if (!leader)
        return nullptr;
    // Removes the earlier hole, which would otherwise stay beside the new one under the same
    // leader.
    RemoveCutout(leader);
    Image *hole = CreateFollower(shape, leader->Name());
    if (hole)
        RectConstraint().Add(hole->GetRectTransform(), leader);
    return hole;
}

Image *CutoutScrim::AddCutout(Image *shape) { return shape ? AddCutout(shape->GetRectTransform(), shape) : nullptr; }

void CutoutScrim::AddCutout(Button *button, const EventList &onClick) {
    const Image *shape = ImageOfButton(button);
    if (!shape)
        return;
    Image *hole = CreateFollower(shape, button->Name());
    // Follows the button's image rather than the button, and RemoveCutout(Button *) looks for the
    // same rectangle. The two must stay in step, or the hole can't be found again.
    RectConstraint().Add(hole->GetRectTransform(), shape->GetRectTransform());
    // The hole has to receive the tap itself, so that its ClickHandler can pass it on to the
    // button.
    hole->SetRaycastTarget(true);
    const auto handler = hole->AddComponent<ClickHandler>();
    handler->button = button;
    handler->onClick = onClick;
}

void CutoutScrim::AddCutout(SpriteRenderer *sprite) {
    if (!sprite)
        return;
    RemoveCutout(sprite);
    Image &hole = CreateHole(sprite->Name());
    hole.SetSprite(sprite->Sprite());
    // The leader is the sprite's transform, so this hole is also found by RemoveCutout(Transform
    // *).
    MeshConstraint().Add(hole.GetRectTransform(), sprite->GetTransform());
}

void CutoutScrim::AddCutout(Transform *leader, const Image *shape, std::vector<Ref<Renderer>> leaderRenderers) {
    // Unlike the overloads that replace a hole, this one keeps the existing hole and ignores the
    // new shape and renderers.
    if (!leader || MeshConstraint().GetPairFromLeader(leader))
        return;
    if (const Image *hole = CreateFollower(shape, leader->Name()))
        MeshConstraint().Add(hole->GetRectTransform(), leader, std::move(leaderRenderers));
}

void CutoutScrim::AddCutout(Object *leader, const EventList &onClick) {
    // The type is known at compile time, so each case calls a different overload. onClick matters
    // for buttons alone. A null from an empty binding adds nothing and isn't reported, as the
    // overloads check for it.
    const auto add = [&]<typename T>(T *known) {
        if constexpr (std::is_same_v<T, Button>)
            AddCutout(known, onClick);
        else if constexpr (std::is_same_v<T, RectTransform>)
            AddCutout(known, nullptr);
        else
            AddCutout(known);
    };
    if (leader && !WithScrimLeader(*leader, add))
        ReportUnsupportedLeader(LogLevel::Error, *leader);
}

// The pointer's static type picks the constraint: a rectangle passed as a Transform * is looked up
// among the mesh holes, not here.
void CutoutScrim::RemoveCutout(RectTransform *leader) { RectConstraint().DestroyAndRemove(leader); }
void CutoutScrim::RemoveCutout(Transform *leader) { MeshConstraint().DestroyAndRemove(leader); }
void CutoutScrim::RemoveCutout(Image *shape) { RemoveCutout(shape ? shape->GetRectTransform() : nullptr); }
void CutoutScrim::RemoveCutout(SpriteRenderer *sprite) { RemoveCutout(sprite ? sprite->GetTransform() : nullptr); }
void CutoutScrim::RemoveCutout(Button *button) { RemoveCutout(ImageOfButton(button)); }

void CutoutScrim::RemoveCutout(Object *leader) {
    // Logged as Info, whereas adding for such a leader logs an Error: there can't be a hole to
    // remove.
    if (leader && !WithScrimLeader(*leader, [this](auto *known) { RemoveCutout(known); }))
        ReportUnsupportedLeader(LogLevel::Info, *leader);
}

// Reaches holes through the constraints, so one made with CreateFollower and not yet added to
// either is left alone.
void CutoutScrim::RemoveAllCutouts() {
    RectConstraint().DestroyAndRemoveAll();
    MeshConstraint().DestroyAndRemoveAll();
}

// --- Descriptions ---

CutoutScrim::SortingParameters CutoutScrim::SortingParameters::FromValue(const Value &value) {
    // A missing field keeps its default. With just a sortingOrder of 5, the layer name stays
    // empty, and Show then takes the template's layer.
    const Dictionary fields = value.AsDictionary();
    SortingParameters sorting;
    if (const Value *layer = fields.Find("sortingLayerName"))
        sorting.sortingLayerName = Convert<std::string>(*layer);
    if (const Value *order = fields.Find("sortingOrder"))
        sorting.sortingOrder = Convert<int32_t>(*order);
    return sorting;
}

Value CutoutScrim::SortingParameters::ToValue() const {
    Dictionary fields;
    // The names must match those that FromValue looks up, or the values are lost on the way.
    fields.Set("sortingLayerName", sortingLayerName);
    fields.Set("sortingOrder", sortingOrder);
    return fields;
}

void CutoutScrimImage::Describe(TypeDescription<CutoutScrimImage> type) { type.Base<Image>(); }
void CutoutScrim::ColorInterpolator::Describe(TypeDescription<ColorInterpolator> type) {
    // Lists the settings of the fade but not its running state, such as normalizedTime and the
    // callbacks.
    type.Fields<&ColorInterpolator::duration, &ColorInterpolator::shownColor, &ColorInterpolator::hiddenColor>();
}
void CutoutScrim::Describe(TypeDescription<CutoutScrim> type) {
    using Self = CutoutScrim;
    // defaultSorting is left out, since Canvas() reads it from the canvas on first use.
    type.Base<Component>().Fields<&Self::image, &Self::colorInterpolator, &Self::cutoutMaterial, &Self::cutoutColor>();
}
DESCRIBED_TYPE(CutoutScrimImage, "Norvex.CutoutScrimImage")
DESCRIBED_TYPE(CutoutScrim, "Norvex.CutoutScrim")

}
