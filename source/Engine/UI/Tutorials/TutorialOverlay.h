#pragma once

#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/SortingLayerName.h"

// The two kinds of overlay that darken the screen for a tutorial. Both handle HideTutorialOverlay, so a game may use
// only one of them.
namespace Norvex {

class CutoutScrimBinding;
class TutorialOverlay;

// Blocks all touches outside the holes of its overlay.
class TutorialGraphicRaycaster final : public GraphicRaycaster {
public:
    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    Ref<TutorialOverlay> overlay;
    // Blocks touches in the holes too.
    bool lockDown = false;

    static void Describe(TypeDescription<TutorialGraphicRaycaster> type);
};

// A screen-sized picture into which the cutouts paint their holes. The holes let touches through once the step's
// commands have run.
class TutorialOverlay final : public Component {
public:
    bool IsActive() const { return Host()->IsActiveInHierarchy(); }
    bool AllowInput(const Vector2 &point) const { return AnyAllowsInput(cutouts, point); }
    // Paints the picture now, with the cutouts at their current places.
    void Paint();

    static void Describe(TypeDescription<TutorialOverlay> type);

private:
    void OnCreated() override;
    void OnUpdate() override;

    void OnShow(ShowTutorialOverlay &event);
    void OnUpdateCutouts(UpdateTutorialOverlayCutouts &event);
    void OnHide(HideTutorialOverlay &event);
    void OnReset(ResetTutorialComponents &event);
    void OnFinishedTutorialStep() { raycaster->lockDown = false; }

    void StartPainting(Color32 tint, const Action &onComplete);
    Routine PaintAfterLayout(Action onComplete);
    void StartRemoval();
    Routine Remove();

    Ref<Canvas> canvas;
    Ref<RawImage> backgroundImage;
    Ref<TutorialGraphicRaycaster> raycaster;
    SortingLayerName defaultSortingLayer;
    Color32 cutoutColor;

    static constexpr Color32 overlayColor{0, 0, 0, 220};
    static constexpr Color32 invisibleColor{};
    Owned<Texture2D> currentSnapshot;
    // The colour that tints the picture.
    Color32 currentOverlayColor;
    std::vector<Ref<ITutorialCutout>> cutouts;
    Routine painting;
    Routine removeOverlay;
};

// Shows the scrim that several screens share, with holes in the shapes of images.
class TutorialOverlayV2 final : public Component {
public:
    static void Describe(TypeDescription<TutorialOverlayV2> type);

private:
    void OnCreated() override;

    void OnShow(ShowTutorialOverlayV2 &event);
    void OnUpdateCutouts(UpdateTutorialOverlayV2Cutouts &event);
    void OnHide(HideTutorialOverlay &event) { Hide(event.onComplete); }
    void OnReset() { Hide({}); }
    void Add(const std::vector<Ref<ITutorialCutoutV2>> &cutouts) const;
    void Hide(const Action &onComplete) const;

    Ref<CutoutScrimBinding> cutoutScrimBinding;
    SortingLayerName defaultSortingLayer;
};

}
