/*
 * Darkens the screen during a tutorial and leaves holes at the places that the player should see
 * or touch. TutorialOverlay paints a screen-sized picture on the CPU: its event handlers change
 * the cutouts, and a routine paints them at the end of the frame and then calls back. Its
 * raycaster uses the same cutouts to decide which touches to block, and lockDown blocks the rest
 * until the step's commands have run. Removal is a routine too, which a new show event can cancel.
 * TutorialOverlayV2 paints nothing and passes images to a CutoutScrimBinding instead.
 */
#include "Engine/UI/Tutorials/TutorialOverlay.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Foundation/Describe.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {

// Works by exclusion: reporting the overlay's hits blocks the touch, and reporting none lets it
// reach what lies beneath. An inactive overlay blocks nothing unless lockDown is set.
void TutorialGraphicRaycaster::Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) {
    if (lockDown || (overlay && overlay->IsActive() && !overlay->AllowInput(screen)))
        GraphicRaycaster::Raycast(screen, hits);
}

void TutorialOverlay::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<ShowTutorialOverlay>(this, &TutorialOverlay::OnShow);
    events->AddEventHandler<UpdateTutorialOverlayCutouts>(this, &TutorialOverlay::OnUpdateCutouts);
    events->AddEventHandler<HideTutorialOverlay>(this, &TutorialOverlay::OnHide);
    events->AddEventHandler<ResetTutorialComponents>(this, &TutorialOverlay::OnReset);
    events->AddEventHandler<FinishedTutorialStep>(this, &TutorialOverlay::OnFinishedTutorialStep);
    // The size is only a start, since Paint resizes the texture to the screen.
    currentSnapshot = Texture2D::Create(1, 1, "Tutorial Overlay ScreenShot");
    // The picture is never scaled, so it needs neither smoothing nor mipmaps.
    currentSnapshot->SetFilter(FilterMode::Point);
    raycaster->overlay = this;
    Host()->SetActive(false);
}

// Paints the overlay again after a window was resized, since the tutorial repeats its step only if the aspect ratio has
// changed.
void TutorialOverlay::OnUpdate() {
    // The texture keeps its old size until Paint runs, so without the IsOver check a new routine
    // would start in each frame until then. The callback is empty because no step waits for this
    // painting.
    if (!cutouts.empty() && painting.IsOver() && currentSnapshot->Size() != Screen::Size())
        StartPainting(currentOverlayColor, {});
}

void TutorialOverlay::OnShow(ShowTutorialOverlay &event) {
    raycaster->lockDown = true;
    // A removal that is still pending would otherwise switch off the overlay that is being shown
    // here. Leaving an empty routine behind lets StartRemoval work again later.
    std::exchange(removeOverlay, {}).Stop();
    cutouts = event.cutouts;
    // The overlay is enabled at once, but invisible, so that it blocks touches from now on.
    if (!backgroundImage->Texture())
        backgroundImage->SetColor(invisibleColor);
    backgroundImage->SetEnabled(true);
    Host()->SetActive(true);

    // The event's layer takes precedence over the default. If both are empty, the canvas doesn't
    // override its sorting.
    const std::string &layer = event.sortingLayerName.empty() ? defaultSortingLayer : event.sortingLayerName;
    canvas->SetOverridesSorting(!layer.empty());
    if (!layer.empty())
        canvas->SetSortingLayer(layer);
    StartPainting(event.useCustomOverlayColor ? event.customOverlayColor : overlayColor, event.onComplete);
}

void TutorialOverlay::OnUpdateCutouts(UpdateTutorialOverlayCutouts &event) {
    // There is no overlay to update if it is hidden or about to be. The callback must still run,
    // or the step would wait forever.
    if (!IsActive() || !removeOverlay.IsOver())
        return event.onComplete();
    if (event.ClearOlderCutouts)
        cutouts.clear();
    cutouts.insert(cutouts.end(), event.NewCutouts.begin(), event.NewCutouts.end());
    StartPainting(overlayColor, event.onComplete);
}

// Doesn't wait for the removal, which happens at the end of the frame. Without cutouts, OnUpdate
// can't start another painting meanwhile.
void TutorialOverlay::OnHide(HideTutorialOverlay &event) {
    StartRemoval();
    cutouts.clear();
    event.onComplete();
}

// When the step is about to run again, the overlay stays enabled but invisible and blocks all
// touches until it is shown anew. Otherwise touches are unlocked and the overlay is removed.
void TutorialOverlay::OnReset(ResetTutorialComponents &event) {
    raycaster->lockDown = event.refreshing;
    cutouts.clear();
    // A pending painting would make the picture visible again.
    painting.Stop();
    if (event.refreshing)
        backgroundImage->SetColor(invisibleColor);
    else
        StartRemoval();
}

void TutorialOverlay::StartPainting(Color32 tint, const Action &onComplete) {
    currentOverlayColor = tint;
    painting = Services::Async()->StartRoutine(PaintAfterLayout(onComplete));
}

// Takes the callback by value, because the routine outlives the event that it came from. It paints
// at the end of the frame, when the layout has settled and the cutouts know their places, and
// calls back one frame later.
Routine TutorialOverlay::PaintAfterLayout(Action onComplete) {
    co_await WaitForEndOfFrame();
    Paint();
    co_await NextFrame();
    onComplete();
}

void TutorialOverlay::Paint() {
    const Vector2Int size = Screen::Size();
    if (currentSnapshot->Size() != size)
        currentSnapshot->Resize(size.x, size.y);
    // Fills the buffer row by row with the dark colour. A screen of 1920 by 1080 needs 1080 copies
    // of a row of 1920 pixels, 2,073,600 in all, which are reserved beforehand to avoid
    // reallocations.
    const std::vector<Color32> row(size_t(size.x), overlayColor);
    std::vector<Color32> pixels;
    pixels.reserve(row.size() * size_t(size.y));
    for (int32_t y = 0; y < size.y; ++y)
        pixels.insert(pixels.end(), row.begin(), row.end());
    // The cutouts paint into the same buffer in turn, so where they overlap, a later one works on
    // the result of the earlier ones.
    for (const Ref<ITutorialCutout> &cutout : cutouts) {
        if (cutout)
            cutout->Apply(pixels, size.x, size.y, cutoutColor);
    }
    currentSnapshot->SetPixels(std::move(pixels));
    currentSnapshot->Apply();
    backgroundImage->SetTexture(currentSnapshot.get());
    backgroundImage->SetColor(currentOverlayColor);
}

// Does nothing if the overlay is already off or a removal is pending, so a hide and a reset in the
// same frame start a single routine.
void TutorialOverlay::StartRemoval() {
    if (Host()->IsActiveSelf() && removeOverlay.IsOver())
        removeOverlay = Services::Async()->StartRoutine(Remove());
}

// Waits for the end of the frame, so that a show event in the same frame can still cancel it and
// the overlay doesn't flicker. Without a texture, the next OnShow knows that it must start
// invisible.
Routine TutorialOverlay::Remove() {
    co_await WaitForEndOfFrame();
    backgroundImage->SetTexture(nullptr);
    backgroundImage->SetEnabled(false);
    backgroundImage->SetColor(cutoutColor);
    Host()->SetActive(false);
}

void TutorialOverlayV2::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<ShowTutorialOverlayV2>(this, &TutorialOverlayV2::OnShow);
    events->AddEventHandler<UpdateTutorialOverlayV2Cutouts>(this, &TutorialOverlayV2::OnUpdateCutouts);
    events->AddEventHandler<HideTutorialOverlay>(this, &TutorialOverlayV2::OnHide);
    events->AddEventHandler<ResetTutorialComponents>(this, &TutorialOverlayV2::OnReset);
}

// Removes what an earlier user of the shared scrim may have left, and adds the new holes before
// the scrim appears.
void TutorialOverlayV2::OnShow(ShowTutorialOverlayV2 &event) {
    cutoutScrimBinding->RemoveAllCutouts();
    Add(event.cutouts);
    cutoutScrimBinding->Show(event.sortingLayerName.empty() ? defaultSortingLayer : event.sortingLayerName,
                             event.onComplete);
}

// Calls back at once, since there is no painting to wait for.
void TutorialOverlayV2::OnUpdateCutouts(UpdateTutorialOverlayV2Cutouts &event) {
    if (event.ClearOlderCutouts)
        cutoutScrimBinding->RemoveAllCutouts();
    Add(event.NewCutouts);
    event.onComplete();
}

// Skips empty references. One cutout may supply several images, and each becomes a hole.
void TutorialOverlayV2::Add(const std::vector<Ref<ITutorialCutoutV2>> &cutouts) const {
    for (const Ref<ITutorialCutoutV2> &cutout : cutouts) {
        if (!cutout)
            continue;
        for (Image *image : cutout->GetBindableImages())
            cutoutScrimBinding->AddCutout(image);
    }
}

// Serves both the hide event and a reset. A reset passes an empty callback, and hides the scrim
// even if the step is about to run again.
void TutorialOverlayV2::Hide(const Action &onComplete) const {
    cutoutScrimBinding->RemoveAllCutouts();
    cutoutScrimBinding->Hide(onComplete);
}

// --- Descriptions ---

void TutorialGraphicRaycaster::Describe(TypeDescription<TutorialGraphicRaycaster> type) {
    type.Base<GraphicRaycaster>();
}
void TutorialOverlay::Describe(TypeDescription<TutorialOverlay> type) {
    type.Base<Component>()
        .Fields<&TutorialOverlay::canvas, &TutorialOverlay::backgroundImage, &TutorialOverlay::raycaster,
                &TutorialOverlay::defaultSortingLayer, &TutorialOverlay::cutoutColor>();
}
void TutorialOverlayV2::Describe(TypeDescription<TutorialOverlayV2> type) {
    type.Base<Component>().Fields<&TutorialOverlayV2::cutoutScrimBinding, &TutorialOverlayV2::defaultSortingLayer>();
}
DESCRIBED_TYPE(TutorialGraphicRaycaster, "Norvex.TutorialGraphicRaycaster")
DESCRIBED_TYPE(TutorialOverlay, "Norvex.TutorialOverlay")
DESCRIBED_TYPE(TutorialOverlayV2, "Norvex.TutorialOverlayV2")

}
