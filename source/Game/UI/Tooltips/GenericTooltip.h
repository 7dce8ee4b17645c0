#pragma once

#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/BusHandlers.h"

namespace Hostside {
class Image;
class Label;
class Scrollbar;
}

namespace Tarrowby {

// A bubble with an arrow that finds its own position: above a target in the lower half of the view, below a target in
// the upper half, and beside a target at the edge.
class GenericTooltip : public AbstractTooltip {
public:
    enum class ArrowDirection : int32_t { Left, Right, Top, Bottom };

    static constexpr float standardAutoHideTime = 1.7f;

    Norvex::OneShotAction<> StartShowTween;
    // Raised when the bubble has been hidden. All listeners are then removed, except after HideInstant.
    Signal<GenericTooltip> HideTweenComplete;

    // Sets the target at which Show places the bubble. A new target hides the bubble at once, since Show does nothing
    // while the bubble still shrinks after a tap.
    void SetTargetRectPosition(RectTransform *rect);
    void SetTitle(std::string_view text);
    void EnableTitle(bool isEnabled);

    // Shows the bubble. Without a positive delay, it isn't hidden by itself.
    void Show(bool closesOnClick = true, float autoHideAfterDelay = -1);
    // Shows the bubble at a position in the world, even while it is shown elsewhere.
    void ShowInWorldSpace(const Vector3 &position, bool adjustForArrow, std::optional<bool> setCanCloseOnClick = {});
    void HideInstant();

    // Keeps the arrow on this side of the bubble, wherever the target is.
    void KeepArrowDirection(ArrowDirection direction) {
        preserveArrowDirection = true;
        arrowDirection = direction;
    }
    // Points the arrow like that of `other`, so that this bubble can be shown instead.
    void CopyArrowDirection(const GenericTooltip &other);
    void CopyContainerLocalPosition(const GenericTooltip &other);
    Image *CurrentArrow() const { return ArrowOf(arrowDirection).Get(); }

    // --- Positioning ---

    // Whether the bubble stands above a target at this place in the world.
    bool GetDirY(const Vector3 &position) const;
    void SetPosition(const Vector3 &position);
    // The middle of the rectangle, in the local space of tooltipContainerRect. The legacy function clamps it to the
    // range from 0 to the size of tooltipContainerRect.
    Vector3 GetTooltipTargetPos(const RectTransform *rect) const;
    Vector3 GetTooltipTargetPosLegacy(const RectTransform &rect) const;
    // Shows only the arrow of arrowDirection.
    void SetArrowDirection();
    // The lower left and the upper right corner of the view.
    std::array<Vector3, 2> GetScreenWorldCorners() const;
    // How far the rectangle must be moved sideways to be inside the view, in world units.
    Vector3 GetScreenOverlapOffset(const RectTransform &rect) const;
    // Whether this offset would move the bubble too far for its arrow, which must stay on the straight part of the
    // bubble's edge.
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
    // Returns how far the bubble stands above the target; negative for below.
    float ChooseSide(const Vector3 &position);
    void SetPivots(const Vector2 &pivot);
    float ClampSideways(float x) const;
    // Null on an overlay canvas, whose world positions are screen positions.
    const Camera *ViewCamera() const;
    Vector3 ViewCenter() const;
    const Ref<Image> &ArrowOf(ArrowDirection direction) const;
    // Called by events that designers connect.
    void ShowAt(SceneObject &object);
    void ShowUntilTap() { Show(); }

    // The bubble is placed in the local space of this rectangle.
    Ref<RectTransform> tooltipContainerRect;
    // Title and body, with their layout.
    Ref<RectTransform> contents;
    Ref<Label> title;
    // The scrollbar whose length limits how far the bubble can move sideways; null for no limit.
    Ref<Scrollbar> scrollBar;
    Ref<Image> ArrowRight, ArrowLeft, ArrowTop, ArrowBottom;
    Ref<Image> backgroundImage;
    Ref<RectTransform> targetRectPosition;
    // The target's position when the bubble was placed; nullopt if the bubble has a position of its own.
    std::optional<Vector3> placedFor;

    bool keepOnScreen = false;
    // In world units.
    float screenEdgePadding = 0.025f;
    bool preserveArrowDirection = false;
    bool forceDirectionUp = false;
    bool forceDirectionDown = false;
    // Whether the bubble may stand beside a target near the edge of the view, instead of above or below it.
    bool offscreenAdjustable = false;
    float tooltipVerticalOffset = 20;
    bool useLegacyPositionCode = false;

    ArrowDirection arrowDirection = ArrowDirection::Left;
    bool isVanishing = false;
    Norvex::BusHandlers turnHandlers;
};

}
