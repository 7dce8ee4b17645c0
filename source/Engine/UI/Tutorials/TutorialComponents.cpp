/*
 * Lets tutorial events show and hide parts of the interface, and works out where those parts lie
 * on the screen. Bind registers a component with the manager and for events, and Unbind undoes
 * this. The rectangle is calculated lazily: Invalidate marks it as stale, and the next call that
 * needs it goes through CalculateBoundingBox to the virtual CalculateRect. TutorialComponent
 * extends that calculation for circles, paints the result as a hole and tests touches against the
 * same values.
 */
#include "Engine/UI/Tutorials/TutorialComponents.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

#include <cmath>

namespace Norvex {

// The manager is optional. Without one, the component isn't registered by id, but still reacts to
// events.
void AbstractTutorialComponent::Bind() {
    Invalidate();
    tutorialManager = Services::Container().ResolveOpt<ITutorialManager>();
    if (tutorialManager)
        tutorialManager->AddComponent(*this);
    handlers.Add<ShowTutorialComponent>(this, &AbstractTutorialComponent::OnShowTutorialComponent);
    handlers.Add<HideTutorialComponent>(this, &AbstractTutorialComponent::OnHideTutorialComponent);
    handlers.Add<ResetTutorialComponents>(this, &AbstractTutorialComponent::OnResetTutorialComponents);
    // The part may have moved since the last tutorial without a change of the screen size, which
    // is all that CalculateBoundingBox would notice.
    handlers.Add<TutorialStarted>(this, &AbstractTutorialComponent::Invalidate);
}

void AbstractTutorialComponent::Unbind() {
    Invalidate();
    // Clears the field first, so a later SetSubId only changes the id and doesn't register the
    // unbound component again.
    if (const Ref<ITutorialManager> manager = std::exchange(tutorialManager, nullptr))
        manager->RemoveComponent(*this);
    const auto events = Services::Event();
    if (!events)
        return;
    handlers.Remove();
}

// The manager knows components by id, so the component must be removed while it still has the old
// id and added once it has the new one.
void AbstractTutorialComponent::SetSubId(std::string subId) {
    if (tutorialManager)
        tutorialManager->RemoveComponent(*this);
    id.subId = std::move(subId);
    if (tutorialManager)
        tutorialManager->AddComponent(*this);
}

// The event reaches every bound component, and those with another id ignore it. The object is
// activated before the trigger is applied, so the animator is on an active object by then.
void AbstractTutorialComponent::OnShowTutorialComponent(ShowTutorialComponent &event) {
    if (event.componentId.Id() != Id())
        return;
    Invalidate();
    Host()->SetActive(true);
    if (animator && event.animTrigger)
        event.animTrigger->ApplyTo(*animator);
}

void AbstractTutorialComponent::OnHideTutorialComponent(HideTutorialComponent &event) {
    if (event.componentId.Id() != Id())
        return;
    Invalidate();
    Host()->SetActive(false);
}

// Other resets leave the rectangle as it is; a refresh means that the screen has changed.
void AbstractTutorialComponent::OnResetTutorialComponents(ResetTutorialComponents &event) {
    if (event.refreshing)
        Invalidate();
}

// Also brings the rectangle up to date. The result is null if no transform is set.
RectTransform *AbstractTutorialComponent::RectTransform() {
    CalculateBoundingBox();
    return rectTransform.Get();
}

Rect AbstractTutorialComponent::GetBoundingBox() {
    CalculateBoundingBox();
    return {Vector2(rect.Position()), Vector2(rect.Size())};
}

// Keeps the last result until Invalidate is called or the screen size changes. A part that merely
// moves keeps its old rectangle until then.
void AbstractTutorialComponent::CalculateBoundingBox() {
    if (finalized && screenSize == Screen::Size())
        return;
    finalized = true;
    screenSize = Screen::Size();
    CalculateRect();
}

void AbstractTutorialComponent::CalculateRect() {
    if (!rectTransform)
        return;
    const std::array<Vector3, 4> corners = rectTransform->WorldCorners();
    // Starts as a point at the first corner and grows. Every corner gets the first one's depth, so
    // the box stays flat and its minimum and maximum have the same z.
    Bounds bounds{corners[0], {}};
    for (const Vector3 &corner : corners)
        bounds.Encapsulate({corner.x, corner.y, corners[0].z});
    // Without a camera, as on the title screen, canvases are already in pixels.
    if (const Camera *camera = ICameraService::Main())
        bounds = Bounds::MinMax(camera->WorldToScreenPoint(bounds.Min()), camera->WorldToScreenPoint(bounds.Max()));
    const Vector3 min = bounds.Min();
    const Vector3 size = bounds.Size();
    // The casts cut off fractions: a left edge at 10.9 becomes 10, and a width of 99.6 becomes 99.
    rect = {int32_t(min.x), int32_t(min.y), int32_t(size.x), int32_t(size.y)};
}

// Widens the rectangle to a square around the same centre, so the circle spans the longer side.
// For {100, 200, 80, 50} the side is 80, the rectangle becomes {100, 185, 80, 80}, the radius 40
// and the origin {140, 225}.
void TutorialComponent::CalculateRect() {
    AbstractTutorialComponent::CalculateRect();
    if (type != CutoutType::Circle)
        return;
    const int32_t side = std::max(rect.width, rect.height);
    rect = {rect.x - (side - rect.width) / 2, rect.y - (side - rect.height) / 2, side, side};
    radius = side / 2;
    origin = {rect.x + radius, rect.y + radius};
}

void TutorialComponent::Apply(std::span<Color32> pixels, int32_t width, int32_t height, Color32 color) {
    // Forces a new calculation, so the hole is painted where the part is now. AllowInput then uses
    // the same place.
    Invalidate();
    CalculateBoundingBox();
    if (type == CutoutType::Rectangle)
        return FillPixels(pixels, width, height, rect, color);
    // Paints the circle as rows one pixel high. With radius 5, row 3 has a reach of sqrt(25 - 9) =
    // 4 and is 9 pixels wide, while rows -5 and 5 are a single pixel. FillPixels cuts off what
    // lies outside the picture.
    for (int32_t row = -radius; row <= radius; ++row) {
        const auto reach = int32_t(std::sqrt(radius * radius - row * row));
        FillPixels(pixels, width, height, {origin.x - reach, origin.y + row, 2 * reach + 1, 1}, color);
    }
}

// Calculates nothing, so the answer fits the last calculated place. A point exactly on the
// circle's edge counts as inside.
bool TutorialComponent::AllowInput(const Vector2 &point) const {
    if (type == CutoutType::Circle)
        return Math::Distance(point, Vector2(origin)) <= float(radius);
    return Rect(Vector2(rect.Position()), Vector2(rect.Size())).Contains(point);
}

// Skips empty entries in the list. An image that is both listed and found among the children
// appears twice.
std::vector<Image *> TutorialComponentV2::GetBindableImages() const {
    std::vector<Image *> images;
    for (const Ref<Image> &image : cutoutImageBindings) {
        if (image)
            images.push_back(image.Get());
    }
    if (bindAllCutoutImagesFromChildren)
        std::ranges::copy(GetComponentsInChildren<Image>(), std::back_inserter(images));
    return images;
}

// --- Descriptions ---

void AbstractTutorialComponent::Describe(TypeDescription<AbstractTutorialComponent> type) {
    using Self = AbstractTutorialComponent;
    type.Base<AbstractBindableComponent>().Abstract().Fields<&Self::id, &Self::rectTransform, &Self::animator>();
}
// The origin and radius aren't described, because CalculateRect derives them from the rectangle.
void TutorialComponent::Describe(TypeDescription<TutorialComponent> type) {
    type.Base<AbstractTutorialComponent>().Fields<&TutorialComponent::type>();
}
void TutorialComponentV2::Describe(TypeDescription<TutorialComponentV2> type) {
    type.Base<AbstractTutorialComponent>()
        .Fields<&TutorialComponentV2::cutoutImageBindings, &TutorialComponentV2::bindAllCutoutImagesFromChildren>();
}
DESCRIBED_ENUM(TutorialComponent::CutoutType, "Norvex.TutorialComponent.CutoutType",
               {"Rectangle", TutorialComponent::CutoutType::Rectangle},
               {"Circle", TutorialComponent::CutoutType::Circle})
DESCRIBED_TYPE(AbstractTutorialComponent, "Norvex.AbstractTutorialComponent")
DESCRIBED_TYPE(TutorialComponent, "Norvex.TutorialComponent")
DESCRIBED_TYPE(TutorialComponentV2, "Norvex.TutorialComponentV2")

}
