#pragma once

#include "Engine/UI/Views/View.h"
#include "Game/Map/Island/MapProgression.h"
#include "Game/UI/Tooltips/Tooltips.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
}

// How an event whose goal is a level marks it on the map.
namespace Tarrowby {

class IslandDefault;

class IMapPanAnimationModel {
public:
    virtual ~IMapPanAnimationModel() = default;
    virtual int32_t TargetLevelId() const = 0;
    // Whether the player has yet to be shown the way to the level.
    virtual bool ShouldPlayMapPanAnimation() const = 0;
};

// The island that is shown, or null in a world without a page for each episode.
IslandDefault *CurrentEpisodeMap();
bool IsMapPanDisabled();

// The mark on the button of the event's target level. If the map has yet to pan there, the mark is hidden until then.
class PanTargetMapView : public Norvex::View, public IMapProgressView {
public:
    using View::Initialize;
    void Initialize(int32_t levelNumber, Norvex::IComponentHolder &model) override;
    void PlayProgressionEffects() override {}
    bool IsActiveForModel(const IMapPanAnimationModel *model) const { return model && model == eventModel.Get(); }

    virtual void PlayIdleAnimation() = 0;
    // Returns the seconds that the animation takes.
    virtual float PlayShowAnimation() = 0;

    static void Describe(TypeDescription<PanTargetMapView> type);

protected:
    Ref<IMapPanAnimationModel> eventModel;

private:
    static constexpr std::string_view levelTextKey = "all_level_x_exclamation";
    static constexpr std::string_view reachTextKey = "all_reach";

    Ref<Label> levelText;
    Ref<Label> reachText;
};

// Marks the target level on the map with an animated picture, and names it in a tooltip.
class BasicPanTargetMapView : public PanTargetMapView {
public:
    void PlayIdleAnimation() override;
    float PlayShowAnimation() override;
    // Called at the end of showAnimation: goes on with idleAnimation, and opens the tooltip.
    void ShowAnimationComplete();

    static void Describe(TypeDescription<BasicPanTargetMapView> type);

protected:
    void DoHide() override;

private:
    Ref<ClipPlayer> finishLineAnim;
    Ref<AnimationClip> showAnimation;
    Ref<AnimationClip> idleAnimation;
    // Scaled to nothing while the view is hidden.
    std::vector<Ref<Transform>> scaledComponents;
    Ref<ClipPlayer> tooltipAnimation;
    Ref<AnimationClip> tooltipShowAnimation;
    Ref<AnimationClip> tooltipHideAnimation;
};

// A tooltip that says where a goal lies if the map can't pan to it.
class PanToMapViewNextIslandTooltip : public SimpleTooltip {
public:
    virtual void SetupForThisIsland(int32_t target);
    virtual void SetupForFutureIsland(int32_t target, int32_t islandDifference);
    virtual void SetupForRainbowRun(int32_t target);

    static void Describe(TypeDescription<PanToMapViewNextIslandTooltip> type);

private:
    static constexpr std::string_view thisIslandKey = "all_this_island";
    static constexpr std::string_view nextIslandKey = "all_next_island";
    static constexpr std::string_view nextXIslandsKey = "all_next_x_islands";
    static constexpr std::string_view levelXKey = "all_LevelX";
    static constexpr std::string_view rainbowRunKey = "all_rainbow_run";

    void Fill(int32_t target, const std::string &where);

    Ref<Label> nextMapTooltipText;
    Ref<Label> nextMapTooltipLevelText;
};

}
