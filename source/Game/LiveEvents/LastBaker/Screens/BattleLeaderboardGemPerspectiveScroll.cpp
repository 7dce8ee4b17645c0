/*
 * Scales and spreads the children of a scrolled list by their depth in the view, and passes the
 * scroll and zone positions to a material. Enabling, scrolling and outside calls lead to
 * ResizeAllImmediately, which runs Resize on the children. Resize fills a fresh Seen record, from
 * which the state of the local player's icon and the mask values are then worked out. The list of
 * children is kept between passes and rebuilt only when it is empty or on request.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPerspectiveScroll.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Drawing/Renderer.h"

namespace Tarrowby {

static constexpr float MASK_POSITION_MIN = -1, MASK_POSITION_MAX = 0.22f;
static constexpr float OVERLAY_MASK_POSITION_MIN = -0.1f, OVERLAY_MASK_POSITION_MAX = 0.01f;
static constexpr float TEXTURE_OFFSET_MAX = 1.5f;
static const PropertyName rainbowMaskName("_MaskPosition");
static const PropertyName rainbowOverlayMaskName("_OverlayTexMaskPosition");
static const PropertyName rainbowTextureName("_MainTex_ST");

void BattleLeaderboardGemPerspectiveScroll::OnCreated() {
    if (!rainbowPathMaterialTemplate || !rainbowPathContainer)
        return;
    // The copy keeps later changes away from the template. After the early return above it stays
    // null, and both material setters then do nothing.
    runtimeRainbowPathMaterial = CopyOf(*rainbowPathMaterialTemplate);
    for (auto *renderer : rainbowPathContainer->GetComponentsInChildren<Renderer>(true))
        renderer->SetSharedMaterial(runtimeRainbowPathMaterial.get());
    for (auto *graphic : rainbowPathContainer->GetComponentsInChildren<Graphic>(true))
        graphic->SetSharedMaterial(runtimeRainbowPathMaterial.get());
}

void BattleLeaderboardGemPerspectiveScroll::OnEnabled() {
    scrollRect->ValueChanged.Add(Delegate(this, &BattleLeaderboardGemPerspectiveScroll::OnScrolled));
    ResizeAllImmediately(false);
}
void BattleLeaderboardGemPerspectiveScroll::OnDisabled() {
    if (scrollRect)
        scrollRect->ValueChanged.Remove(Delegate(this, &BattleLeaderboardGemPerspectiveScroll::OnScrolled));
}

void BattleLeaderboardGemPerspectiveScroll::Initialize(IBattleLeaderboardGemModel *model, int32_t ordinalRank,
                                                       bool hasValidThreshold) {
    battleLeaderboardGemModel = model;
    localPlayerOrdinalRank = ordinalRank;
    hasValidEliminationThresholdRank = hasValidThreshold;
}

// --- What is in view ---

BattleLeaderboardGemPerspectiveScroll::Range BattleLeaderboardGemPerspectiveScroll::Extent(const RectTransform &rect) {
    const std::array<Vector3, 4> corners = rect.WorldCorners();
    return {corners[0].y, corners[1].y};
}

// Touching edges count as in range: a child from 10 to 12 is in a range from 0 to 10. An inactive
// child never is.
bool BattleLeaderboardGemPerspectiveScroll::IsInRange(const RectTransform &child, const Range &range) {
    const Range extent = Extent(child);
    return child.Host()->IsActiveInHierarchy() && range.high >= extent.low && range.low <= extent.high;
}

std::vector<BattleLeaderboardGemPlayerIconController *>
BattleLeaderboardGemPerspectiveScroll::IconsInRange(const Range &range) const {
    std::vector<Icon *> icons;
    for (const Child &child : children)
        if (child.rect && child.icon && IsInRange(*child.rect, range))
            icons.push_back(child.icon.Get());
    return icons;
}

std::vector<BattleLeaderboardGemPlayerIconController *>
BattleLeaderboardGemPerspectiveScroll::GetAllChildrenInEliminationZone() const {
    Range view = Extent(*scrollRect->Viewport());
    // Resize sets this reference once the zone is in view; until then, or while the zone is
    // inactive, the whole view is searched. With a view from 0 to 1000 and a zone 100 high, the
    // upper limit becomes 500 - 100 = 400.
    if (eliminationZoneRectTransform && eliminationZoneRectTransform->Host()->IsActiveInHierarchy()) {
        const Range zone = Extent(*eliminationZoneRectTransform);
        view.high = view.high * 0.5f - (zone.high - zone.low);
    }
    return IconsInRange(view);
}

// --- Depth ---

void BattleLeaderboardGemPerspectiveScroll::FindChildren() {
    std::vector<Child> before;
    before.swap(children);
    for (Transform *transform : content->Children()) {
        auto *rect = dynamic_cast<RectTransform *>(transform);
        if (!rect || !rect->Host()->IsActiveInHierarchy())
            continue;
        const float x = rect->AnchoredPosition().x;
        // The present x counts as unshifted unless the check below finds otherwise. A child moved
        // from 100 to 150 keeps 100 while it is still at 150, but starts from 120 if it has been
        // put there.
        children.push_back({rect, rect->GetComponent<Icon>(), x, x});
        // A child that is still where Resize has moved it keeps its initialX, or the shifts would add up.
        const auto known = std::ranges::find(before, rect, [](const Child &child) { return child.rect.Get(); });
        if (known != before.end() && known->spreadX == x)
            children.back().initialX = known->initialX;
    }
}

// A child whose centre is 200 below the top of a view 800 high has depth 0.25, which ScaleAt turns
// into 0.75 + 0.25 * 0.25 = 0.8125 by default. Centres beyond an edge are clamped to 0 or 1.
float BattleLeaderboardGemPerspectiveScroll::DepthOf(const RectTransform &child) const {
    const RectTransform &view = *scrollRect->Viewport();
    if (view.Height() == 0)
        return 0;
    const Vector2 center = child.Rect().Center();
    const float y = view.InverseTransformPoint(child.TransformPoint({center.x, center.y, 0})).y;
    return std::clamp((view.Rect().Max().y - y) / view.Height(), 0.0f, 1.0f);
}

void BattleLeaderboardGemPerspectiveScroll::ResizeAllImmediately(bool forceResizeAll) {
    if (children.empty() || forceResizeAll)
        FindChildren();
    const Range view = Extent(*scrollRect->Viewport());
    Seen seen;
    for (Child &child : children)
        if (child.rect)
            Resize(child, view, seen);
    // Must follow the loop: before its end, the lowest and highest visible ranks are incomplete,
    // and eliminationZoneRectTransform may not be set yet.
    LocalPlayerIconControllerUpdated.Raise(CalculateLocalPlayerIconState(seen, view));
    SetEliminationMaterialValues(seen, view);
    SetRainbowTextureMaterialValue();
}

void BattleLeaderboardGemPerspectiveScroll::Resize(Child &child, const Range &view, Seen &seen) {
    RectTransform &rect = *child.rect;
    if (&rect == sparklePfxParentRect.Get())
        return ResizeSparkles(rect, view);
    Icon *icon = child.icon.Get();
    const bool isVisible = IsInRange(rect, view);
    // Noted before the return below, as the position of an icon out of view is needed to tell
    // above from below.
    if (icon && icon->IsLocalPlayer()) {
        seen.localIcon = icon;
        seen.isLocalIconVisible = isVisible;
    }
    if (!isVisible)
        return;

    const float depth = DepthOf(rect);
    const float scale = ScaleAt(depth);
    if (&rect == eliminationZoneRect.Get()) {
        // Kept beyond this pass, so that the mask can still be set from the zone's position once
        // it has left the view.
        eliminationZoneRectTransform = &rect;
        seen.zoneDepth = depth;
        rect.SetLocalScale({scale, scale, 1});
    } else if (icon) {
        rect.SetLocalScale({scale, scale, 1});
        // Icons move away from x = 0 on either side: with the curve at 0.5, an initialX of -100
        // becomes -150 and 100 becomes 150.
        child.spreadX = child.initialX * (1 + horizontalCurve.Evaluate(depth));
        rect.SetAnchoredPosition({child.spreadX, rect.AnchoredPosition().y});
        seen.lowestOrdinal = std::min(seen.lowestOrdinal, icon->RankOrdinal());
        seen.highestOrdinal = std::max(seen.highestOrdinal, icon->RankOrdinal());
    }
}

// The scale is set from the constant each time, so passes don't multiply. At depth 0.5 the default
// is 5 * 0.875 = 4.375.
void BattleLeaderboardGemPerspectiveScroll::ResizeSparkles(const RectTransform &sparkles, const Range &view) const {
    for (Transform *transform : sparkles.Children()) {
        auto *sparkle = dynamic_cast<RectTransform *>(transform);
        if (sparkle && IsInRange(*sparkle, view))
            sparkle->SetLocalScale(Vector3::One * (SparkleStartScale * ScaleAt(DepthOf(*sparkle))));
    }
}

BattleLeaderboardGemLocalPlayerIconState
BattleLeaderboardGemPerspectiveScroll::CalculateLocalPlayerIconState(const Seen &seen, const Range &view) const {
    // Comes before the visibility test, so an eliminated player gets Unknown even with his icon in
    // view.
    if (localPlayerOrdinalRank <= 0 || !battleLeaderboardGemModel || battleLeaderboardGemModel->Eliminated())
        return IconState::Unknown;
    if (seen.isLocalIconVisible)
        return IconState::VisibleInViewport;
    // An active icon is judged by its place. If there is none, or its main rectangle still
    // overlaps the view, the ranks below decide.
    if (seen.localIcon && seen.localIcon->Host()->IsActiveInHierarchy()) {
        const Range icon = Extent(*seen.localIcon->MainRectTransform());
        if (icon.low >= view.high)
            return IconState::AboveViewport;
        if (icon.high <= view.low)
            return IconState::BelowViewport;
    }
    // Relies on better ranks being higher up. With ranks 4 to 9 in view, rank 2 is above, rank 12
    // below, and rank 6 gives Unknown.
    if (localPlayerOrdinalRank < seen.lowestOrdinal)
        return IconState::AboveViewport;
    return localPlayerOrdinalRank > seen.highestOrdinal ? IconState::BelowViewport : IconState::Unknown;
}

// --- Rainbow material ---

void BattleLeaderboardGemPerspectiveScroll::SetEliminationMaterialValues(const Seen &seen, const Range &view) const {
    if (!runtimeRainbowPathMaterial)
        return;
    const auto set = [this](float mask, float overlay) {
        runtimeRainbowPathMaterial->SetFloat(rainbowMaskName, mask);
        runtimeRainbowPathMaterial->SetFloat(rainbowOverlayMaskName, overlay);
    };
    // A zone in view takes precedence over the threshold flag. From the top to the bottom of the
    // view, the mask goes from 0.2 to -0.2 and the overlay from 0.01 to -0.1.
    if (seen.zoneDepth)
        return set(0.2f - 0.4f * *seen.zoneDepth, 0.01f - 0.11f * *seen.zoneDepth);
    if (!hasValidEliminationThresholdRank)
        return set(MASK_POSITION_MIN, OVERLAY_MASK_POSITION_MIN);
    // The zone has not been in view yet or is inactive, so the material keeps its last values.
    if (!eliminationZoneRectTransform || !eliminationZoneRectTransform->Host()->IsActiveInHierarchy())
        return;
    const Range zone = Extent(*eliminationZoneRectTransform);
    if (view.high <= zone.low)
        set(MASK_POSITION_MAX, OVERLAY_MASK_POSITION_MAX);
    else if (view.low >= zone.high)
        set(MASK_POSITION_MIN, OVERLAY_MASK_POSITION_MIN);
}

void BattleLeaderboardGemPerspectiveScroll::SetRainbowTextureMaterialValue() const {
    if (!runtimeRainbowPathMaterial)
        return;
    const float height = content->Height();
    // With a height of 1000, a y of -500 gives 0, 0 gives 0.5 and 500 gives 1, so the offset below
    // goes from 0 through 0.75 to 1.5. A height of 0 must not be divided by.
    const float part =
        height > 0 ? std::clamp((height / 2 + scrollRect->Content()->AnchoredPosition().y) / height, 0.0f, 1.0f) : 0;
    runtimeRainbowPathMaterial->SetVector(rainbowTextureName,
                                          {xTexureTiling, yTexureTiling, TEXTURE_OFFSET_MAX * part, 0});
}

// eliminationZoneRect is listed as a setting, whereas eliminationZoneRectTransform is set by
// Resize and left out, like the other running state.
void BattleLeaderboardGemPerspectiveScroll::Describe(TypeDescription<BattleLeaderboardGemPerspectiveScroll> type) {
    using Self = BattleLeaderboardGemPerspectiveScroll;
    type.Base<Component>()
        .Fields<&Self::scrollRect, &Self::content, &Self::minScale, &Self::maxScale, &Self::rainbowPathMaterialTemplate,
                &Self::rainbowPathContainer, &Self::xTexureTiling, &Self::yTexureTiling, &Self::eliminationZoneRect,
                &Self::sparklePfxParentRect, &Self::horizontalCurve>();
}
DESCRIBED_TYPE(BattleLeaderboardGemPerspectiveScroll, "Tarrowby.BattleLeaderboardGemPerspectiveScroll")

}
