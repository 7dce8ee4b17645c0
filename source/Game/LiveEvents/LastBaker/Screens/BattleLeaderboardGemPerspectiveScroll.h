#pragma once

#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPlayerIconController.h"

#include "Foundation/Curve.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Drawing/Material.h"

namespace Tarrowby {

// Where the player's own icon is, relative to the visible part of the leaderboard.
enum class BattleLeaderboardGemLocalPlayerIconState : int32_t {
    Unknown = -1,
    VisibleInViewport,
    AboveViewport,
    BelowViewport
};

// Gives depth to the rainbow on which the event shows its players: icons further up the view are smaller, and those
// further down spread sideways. It also tells the rainbow's material how far it is scrolled, and where the elimination
// zone is.
class BattleLeaderboardGemPerspectiveScroll final : public Component {
public:
    using Icon = BattleLeaderboardGemPlayerIconController;
    using IconState = BattleLeaderboardGemLocalPlayerIconState;

    static constexpr float SparkleStartScale = 5;

    // Raised whenever the icons are resized, as while scrolling, even if the state is the same.
    Signal<BattleLeaderboardGemPerspectiveScroll, IconState> LocalPlayerIconControllerUpdated;

    // The rank counts from 1, and is 0 while it isn't known.
    void Initialize(IBattleLeaderboardGemModel *model, int32_t localPlayerOrdinalRank,
                    bool hasValidEliminationThresholdRank);
    // With forceResizeAll it also searches for the children again: needed after adding, removing or placing any.
    void ResizeAllImmediately(bool forceResizeAll);
    void ForceResizeAllImmediately() { ResizeAllImmediately(true); }

    std::vector<Icon *> GetAllChildrenInViewport() const { return IconsInRange(Extent(*scrollRect->Viewport())); }
    // The icons of the eliminated players: those in view below the elimination zone. Before the call, scroll the zone
    // to the middle of the view.
    std::vector<Icon *> GetAllChildrenInEliminationZone() const;
    float MaxScale() const { return maxScale; }

    static void Describe(TypeDescription<BattleLeaderboardGemPerspectiveScroll> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    // A vertical range in world coordinates.
    struct Range {
        float low;
        float high;
    };
    struct Child {
        Ref<RectTransform> rect;
        // Null for the elimination zone and the sparkles.
        Ref<Icon> icon;
        float initialX;
        // The x position that this component last gave the child.
        float spreadX;
    };
    // What was found out about the children while they were resized.
    struct Seen {
        Icon *localIcon = nullptr;
        bool isLocalIconVisible = false;
        int32_t lowestOrdinal = INT32_MAX;
        int32_t highestOrdinal = INT32_MIN;
        // How far down the view the elimination zone is, from 0 to 1.
        std::optional<float> zoneDepth;
    };

    static Range Extent(const RectTransform &rect);
    static bool IsInRange(const RectTransform &child, const Range &range);
    std::vector<Icon *> IconsInRange(const Range &range) const;
    void OnScrolled(const Vector2 &) { ResizeAllImmediately(false); }

    void FindChildren();
    float DepthOf(const RectTransform &child) const;
    float ScaleAt(float depth) const { return minScale + depth * (maxScale - minScale); }
    void Resize(Child &child, const Range &view, Seen &seen);
    void ResizeSparkles(const RectTransform &sparkles, const Range &view) const;
    IconState CalculateLocalPlayerIconState(const Seen &seen, const Range &view) const;
    void SetEliminationMaterialValues(const Seen &seen, const Range &view) const;
    void SetRainbowTextureMaterialValue() const;

    Ref<ScrollView> scrollRect;
    Ref<RectTransform> content;
    // The scale of the icons: minScale at the top of the view, maxScale at the bottom.
    float minScale = 0.75f;
    float maxScale = 1;
    Ref<Material> rainbowPathMaterialTemplate;
    Ref<SceneObject> rainbowPathContainer;
    float xTexureTiling = 2;
    float yTexureTiling = 1;
    Ref<RectTransform> eliminationZoneRect;
    Ref<RectTransform> sparklePfxParentRect;
    AnimationCurve horizontalCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    int32_t localPlayerOrdinalRank = 0;
    bool hasValidEliminationThresholdRank = false;
    // Null until the elimination zone has been in view.
    Ref<RectTransform> eliminationZoneRectTransform;
    std::vector<Child> children;
    Owned<Material> runtimeRainbowPathMaterial;
};

}
