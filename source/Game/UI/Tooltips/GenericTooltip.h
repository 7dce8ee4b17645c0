#pragma once

#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/BusHandlers.h"

namespace Hostside {
class Image;
class Label;
class Scrollbar;
}

namespace Tarrowby {

// A bubble with an arrow that finds its own place: above a target in the lower half of the view, below one in the upper
// half, and beside one at the edge.
class GenericTooltip : public AbstractTooltip {
public:
    enum class ArrowDirection : int32_t { Left, Right, Top, Bottom };

    static constexpr float standardAutoHideTime = 1.7f;

    Norvex::OneShotAction<> StartShowTween;
    // Its listeners are dropped after it has shrunk, and stay after HideInstant.
    Signal<GenericTooltip> HideTweenComplete;

    // The tap that asks for it at another target has just begun to hide it: it is gone from there at once.
    void SetTargetRectPosition(RectTransform *rect);
    void SetTitle(std::string_view text);
    void EnableTitle(bool isEnabled);

    // Without a delay it stays.
    void Show(bool closesOnClick = true, float autoHideAfterDelay = -1);
    // Also while it is shown elsewhere.
    void ShowInWorldSpace(const Vector3 &position, bool adjustForArrow, std::optional<bool> setCanCloseOnClick = {});
    void HideInstant();

    // It stays on this side of its targets, wherever they are.
    void KeepArrowDirection(ArrowDirection direction) {
        preserveArrowDirection = true;
        arrowDirection = direction;
    }
    // For a second bubble that mirrors a shared one.
    void CopyArrowDirection(const GenericTooltip &other);
    void CopyContainerLocalPosition(const GenericTooltip &other);
    Image *CurrentArrow() const { return ArrowOf(arrowDirection).Get(); }

    // --- The steps of finding its place ---

    // Whether it stands above something at this place in the world.
    bool GetDirY(const Vector3 &position) const;
    void SetPosition(const Vector3 &position);
    // The middle of the rectangle, in the space of the bubble. The legacy one keeps within that space's size.
    Vector3 GetTooltipTargetPos(const RectTransform *rect) const;
    Vector3 GetTooltipTargetPosLegacy(const RectTransform &rect) const;
    // Shows that arrow alone.
    void SetArrowDirection();
    // The lower left and the upper right one.
    std::array<Vector3, 2> GetScreenWorldCorners() const;
    // How far the rectangle has to move sideways, in the world.
    Vector3 GetScreenOverlapOffset(const RectTransform &rect) const;
    // Whether moving so far would take the arrow off the straight part of the bubble.
    bool ShouldOffscreenAdjust(const Vector3 &position, const Vector3 &offset) const;
    void KeepOnScreen();

    static void Describe(TypeDescription<GenericTooltip> type);

protected:
    void OnDisabled() override;
    void OnHidden() override;

private:
    void OnLateUpdate() override;
    Routine ShowRoutine(float autoHideAfterDelay);
    void OnScreenTurned();
    Routine FollowTarget();
    // Gives the way from the target to the bubble, upwards.
    float ChooseSide(const Vector3 &position);
    void SetPivots(const Vector2 &pivot);
    float ClampSideways(float x) const;
    // None on an overlay, whose world is the screen.
    const Camera *ViewCamera() const;
    Vector3 ViewCenter() const;
    const Ref<Image> &ArrowOf(ArrowDirection direction) const;
    // For designers' calls.
    void ShowAt(SceneObject &object);
    void ShowUntilTap() { Show(); }

    // The space in which the container is placed.
    Ref<RectTransform> tooltipContainerRect;
    // Title and body, with their layout.
    Ref<RectTransform> contents;
    Ref<Label> title;
    // The bubble goes no further sideways than its handle, if there is one.
    Ref<Scrollbar> scrollBar;
    Ref<Image> ArrowRight, ArrowLeft, ArrowTop, ArrowBottom;
    Ref<Image> backgroundImage;
    Ref<RectTransform> targetRectPosition;
    // Where that was when the bubble got its place; none for a place of its own.
    std::optional<Vector3> placedFor;

    bool keepOnScreen = false;
    // In the world.
    float screenEdgePadding = 0.025f;
    bool preserveArrowDirection = false;
    bool forceDirectionUp = false;
    bool forceDirectionDown = false;
    // It may go beside its target.
    bool offscreenAdjustable = false;
    float tooltipVerticalOffset = 20;
    bool useLegacyPositionCode = false;

    ArrowDirection arrowDirection = ArrowDirection::Left;
    bool isVanishing = false;
    Norvex::BusHandlers turnHandlers;
};

}
