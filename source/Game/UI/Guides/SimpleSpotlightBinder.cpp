/*
 * Dims the screen with a scrim and lights elements by sorting them above it. Lift changes the
 * sorting components of an element, or adds them, and records which of the two it did;
 * RemoveAllSpotlights uses these records to undo it. Show and Hide share a single fade routine,
 * which colours the scrim and the darker patches behind bounded elements alike. Call
 * SetSortingLayer before adding spotlights, since their order is computed from its values at that
 * moment. Between steps the added components can be kept and switched off, while Cleanup destroys
 * them.
 */
#include "Game/UI/Guides/SimpleSpotlightBinder.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/UIExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

#include <ranges>

namespace Tarrowby {

static const PropertyName spotlightColorId("_Color");
static constexpr float scrimPlaneDistance = 40;

void SimpleSpotlightBinder::SetSortingLayer(std::string layerName, int32_t order) {
    sortingLayerName = std::move(layerName);
    sortingOrder = order;
    PlaceScrimCanvas();
}

void SimpleSpotlightBinder::PlaceScrimCanvas() const {
    scrimCanvas->SetPlaneDistance(scrimPlaneDistance);
    // Looks the main camera up again at each call, so the canvas doesn't keep an earlier one.
    scrimCanvas->SetWorldCamera(Norvex::ICameraService::Main());
    scrimCanvas->SetOverridesSorting(true);
    scrimCanvas->SetSortingLayer(sortingLayerName);
    scrimCanvas->SetSortingOrder(sortingOrder);
}

// --- Fading ---

void SimpleSpotlightBinder::Show(Action onComplete) {
    scrimImage->Host()->SetActive(true);
    StartFade(hiddenColor, shownColor, std::move(onComplete));
}

void SimpleSpotlightBinder::Hide(Action onComplete) {
    // Starts from shownColor, whatever colour a fade that was still running had reached.
    StartFade(shownColor, hiddenColor, [this, onComplete = std::move(onComplete)] {
        // Comes before the callback, which may start the next guide and show the scrim again. In
        // the other order that scrim would be switched off at once.
        scrimImage->Host()->SetActive(false);
        onComplete();
    });
}

void SimpleSpotlightBinder::QuickHide() {
    // The callback of a stopped fade is never called; a caller that needs its effect must bring it
    // about itself.
    fade.Stop();
    scrimImage->Host()->SetActive(false);
}

void SimpleSpotlightBinder::StartFade(const Color &from, const Color &to, Action onComplete) {
    // Two fades at once would both write the colour, and the older one would still run its
    // callback.
    fade.Stop();
    fade = StartRoutine(Fade(from, to, std::move(onComplete)));
}

Routine SimpleSpotlightBinder::Fade(Color from, Color to, Action onComplete) {
    // Starts one frame below zero, so that the first pass shows exactly the first colour. With
    // frames of 0.02 seconds, elapsed is set to 0, 0.02, 0.04 and so on.
    for (float elapsed = -FrameTime::Delta(); elapsed < fadeDurationSeconds;) {
        elapsed += FrameTime::Delta();
        SetColor(Math::Lerp(from, to, elapsed / fadeDurationSeconds));
        co_await NextFrame();
    }
    // The steps rarely hit the duration exactly, so the final colour is set on its own.
    SetColor(to);
    onComplete();
}

void SimpleSpotlightBinder::SetColor(const Color &color) const {
    scrimImage->Material()->SetColor(spotlightColorId, color);
    // The patches have materials of their own, so they must be coloured along with the scrim.
    for (const ConstrainedBoundingScrim &scrim : boundingScrims) {
        if (scrim.boundingScrimImage)
            scrim.boundingScrimImage->Material()->SetColor(spotlightColorId, color);
    }
}

// --- Spotlights ---

template <typename T>
SimpleSpotlightBinder::Modified<T>::Modified(T &sorted)
    : sorted(&sorted), previousSortingLayer(sorted.SortingLayer()), previousSortingOrder(sorted.SortingOrder()),
      previousEnabled(sorted.IsEnabled()) {
    if constexpr (std::is_same_v<T, Canvas>)
        previousOverrideSorting = sorted.OverridesSorting();
}

template <typename T>
void SimpleSpotlightBinder::Modified<T>::Restore() const {
    // The element may have been destroyed while it was lit.
    if (!sorted)
        return;
    if constexpr (std::is_same_v<T, Canvas>)
        sorted->SetOverridesSorting(previousOverrideSorting);
    sorted->SetSortingLayer(previousSortingLayer);
    sorted->SetSortingOrder(previousSortingOrder);
    sorted->SetEnabled(previousEnabled);
}

template <typename T>
void SimpleSpotlightBinder::Lift(SceneObject &subject, int32_t sortingOffset, std::vector<Modified<T>> &modified,
                                 std::vector<Ref<T>> &added) const {
    // A component that is already there is recorded with its old state, and a new one is recorded
    // for removal. If an element is lit twice, the second call finds the component that the first
    // one added, and records its lit state.
    T *sorted = subject.GetComponent<T>();
    if (sorted)
        modified.emplace_back(*sorted);
    else
        added.emplace_back(sorted = subject.AddComponent<T>());
    if constexpr (std::is_same_v<T, Canvas>)
        sorted->SetOverridesSorting(true);
    sorted->SetSortingLayer(sortingLayerName);
    // The scrim itself has sortingOrder, so the extra 1 keeps even an offset of 0 above it. With
    // an order of 10, offset 0 gives 11 and offset 2 gives 13.
    sorted->SetSortingOrder(sortingOrder + 1 + sortingOffset);
    sorted->SetEnabled(true);
}

void SimpleSpotlightBinder::AddSpotlight(SceneObject *subject, int32_t sortingOffset, bool createBoundingScrim,
                                         float boundingScrimScale) {
    if (!subject)
        return;
    const auto rect = subject->GetComponent<RectTransform>();
    if (!rect) {
        Norvex::Services::GetLogger<SimpleSpotlightBinder>().Error("{0} has no rect transform", subject->Name());
        return;
    }
    Lift(*subject, sortingOffset, modifiedCanvases, addedCanvases);
    if (spriteRenderersSpotlightsEnabled)
        Lift(*subject, sortingOffset, modifiedSortingGroups, addedSortingGroups);
    if (createBoundingScrim)
        CreateBoundingScrim(*rect, boundingScrimScale);
}

void SimpleSpotlightBinder::CreateBoundingScrim(RectTransform &subject, float scale) {
    SceneObject &object = *SceneObject::New<RectTransform>(subject.Name() + "_BoundingScrim", subject.Parent());
    // Takes the subject's place among its siblings.
    object.GetTransform()->SetSiblingIndex(subject.SiblingIndex());
    object.GetTransform()->SetRotation(subject.Rotation());
    // Keeps a layout on the parent from making room for the patch.
    object.AddComponent<LayoutElement>()->SetIgnoresLayout(true);

    Image &image = *object.AddComponent<Image>();
    image.SetColor(scrimImage->Color());
    image.SetSharedMaterial(boundingScrimMaterial.Get());
    // Takes over the current colour, so a patch that is added during a fade matches the scrim from
    // the start.
    image.Material()->SetColor(spotlightColorId, scrimImage->Material()->GetColor(spotlightColorId));

    Canvas &canvas = *object.AddComponent<Canvas>();
    canvas.SetOverridesSorting(true);
    canvas.SetSortingLayer(sortingLayerName);
    // The same order as the scrim, and so below the lit subject, which has at least one more if
    // its offset isn't negative.
    canvas.SetSortingOrder(sortingOrder);
    boundingScrims.push_back({&subject, &image, scale});
}

void SimpleSpotlightBinder::OnLateUpdate() {
    // Repeated in every late update, so that a patch follows a subject that moves or changes size.
    for (const auto &[subject, image, scale] : boundingScrims) {
        if (subject && image)
            Norvex::UIExtensions::Constrain(*image->GetRectTransform(), *subject, scale);
    }
}

void SimpleSpotlightBinder::AddClickableSpotlight(Button *button, Action extraOnClick, int32_t sortingOffset) {
    if (!button)
        return;
    AddSpotlight(button->Host(), sortingOffset);
    // Keeps the handle of the listener, so that only this one is removed later and the button's
    // own listeners stay.
    if (extraOnClick)
        addedButtonListeners.emplace_back(button, button->Clicked.Add(std::move(extraOnClick)));
    if (!button->GetComponent<GraphicRaycaster>())
        addedGraphicRaycasters.emplace_back(button->AddComponent<GraphicRaycaster>());
    // Needed for a raycaster that an earlier step added and RemoveAllSpotlights(false) left
    // disabled.
    button->GetComponent<GraphicRaycaster>()->SetEnabled(true);
}

// Destroys or disables the components that were added to lit elements. They are destroyed at once, because the next
// guide may light the same element in this frame.
template <typename T, typename F>
static void DropAddedComponents(std::vector<Ref<T>> &added, bool destroys, const F &switchOff) {
    for (const Ref<T> &component : added) {
        if (destroys)
            DestroyImmediate(component);
        else if (component)
            switchOff(*component);
    }
    // Components that were only switched off stay in the list, so that a later call can still
    // destroy them.
    if (destroys)
        added.clear();
}

void SimpleSpotlightBinder::RemoveAllSpotlights(bool destroyAddedComponents) {
    // Restores in reverse, so that an element that was lit twice gets its first state back.
    std::ranges::for_each(modifiedCanvases | std::views::reverse, &Modified<Canvas>::Restore);
    // The old states must be restored before the added components are dropped: for an element lit
    // twice, restoring would otherwise turn the sorting of an added canvas on again.
    std::ranges::for_each(modifiedSortingGroups | std::views::reverse, &Modified<SortingGroup>::Restore);
    modifiedCanvases.clear();
    modifiedSortingGroups.clear();

    const auto disable = [](Component &component) { component.SetEnabled(false); };
    DropAddedComponents(addedGraphicRaycasters, destroyAddedComponents, disable);
    DropAddedComponents(addedSortingGroups, destroyAddedComponents, disable);
    DropAddedComponents(addedCanvases, destroyAddedComponents,
                        [](Canvas &canvas) { canvas.SetOverridesSorting(false); });

    // The list is emptied even if some buttons no longer exist.
    for (const auto &[button, listener] : std::exchange(addedButtonListeners, {})) {
        if (button)
            button->Clicked.Remove(listener);
    }
    // Patches are destroyed in either case, since each bounded spotlight creates a new one.
    for (const ConstrainedBoundingScrim &scrim : std::exchange(boundingScrims, {})) {
        if (scrim.boundingScrimImage)
            Destroy(scrim.boundingScrimImage->Host());
    }
}

// --- Tap to continue ---

void SimpleSpotlightBinder::AddTapToContinueListener(Action action) {
    // Without an action the button stays as it is, so it can't cover the screen to no effect.
    if (!action)
        return;
    tapToContinueButton->Host()->SetActive(true);
    // Listeners add up. A guide must remove those of the last step first, or one tap would end two
    // steps.
    tapToContinueButton->Clicked.Add(std::move(action));
    tapToContinueText->SetActive(tapToContinueTextEnabled);
}

void SimpleSpotlightBinder::RemoveAllTapToContinueListeners() {
    tapToContinueButton->Clicked.Clear();
    tapToContinueButton->Host()->SetActive(false);
    tapToContinueText->SetActive(false);
}

void SimpleSpotlightBinder::Cleanup() {
    // Unlike the change between steps, this leaves no added components on the lit elements.
    RemoveAllSpotlights(true);
    RemoveAllTapToContinueListeners();
}

void SimpleSpotlightBinder::Describe(TypeDescription<SimpleSpotlightBinder> type) {
    using Self = SimpleSpotlightBinder;
    // Covers only the set-up; the records of lit elements and the running fade are left out.
    type.Base<Component>()
        .Fields<&Self::scrimImage, &Self::scrimCanvas, &Self::boundingScrimMaterial, &Self::shownColor,
                &Self::hiddenColor, &Self::tapToContinueButton, &Self::tapToContinueText, &Self::sortingLayerName,
                &Self::sortingOrder>();
}
DESCRIBED_TYPE(SimpleSpotlightBinder, "Tarrowby.SimpleSpotlightBinder")

}
