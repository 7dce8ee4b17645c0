#pragma once

#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Foundation/Curve.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Text/Label.h"
#include "LeaderboardsSdk/Leaderboard.h"

#include <map>

namespace Tarrowby {

class PlayerIconComponent;
class SimpleTooltip;

// A competitor on the rainbow. A tap tells his place and score. When the rainbow crumbles he falls, or jumps onto the
// podium.
class BattleLeaderboardGemPlayerIconController final : public Component {
public:
    using LeaderboardEntry = Kelvane::LeaderboardsSdk::LeaderboardEntry;

    // The second keeps the crown.
    void Initialize(IBattleLeaderboardGemModel &model, const LeaderboardEntry &entry);
    void Initialize(IBattleLeaderboardGemModel &model, const std::string &playerId, int32_t rank, int64_t score);
    void SetupPlayerIconComponent() const;
    // For the next player: also back in its place, in its size and visible.
    void Cleanup();

    const std::string &PlayerId() const { return playerId; }
    // From 0.
    int32_t Rank() const { return rank; }
    int32_t RankOrdinal() const { return rank + 1; }
    int64_t Score() const { return score; }
    bool IsLocalPlayer() const { return isLocalPlayer; }
    RectTransform *MainRectTransform() const { return mainRectTransform.Get(); }
    Hostside::CanvasGroup *CanvasGroup() const { return canvasGroup.Get(); }

    void ShowInformationTooltip() const;

    // It can be touched, or not, at once.
    void FadeIn() { Fade(true, 1); }
    void FadeOut() { Fade(false, 0); }
    void DoFade(float endValue) const;
    void HideImmediate() const;

    void ActivateFirstPlaceVFX(bool isActive) const;
    void DoFallTween() const;
    void DoRewardTween(RectTransform *target);

    static void Describe(TypeDescription<BattleLeaderboardGemPlayerIconController> type);

protected:
    void OnCreated() override;

private:
    void Fade(bool isUsable, float endValue);
    std::string TooltipDescription() const;
    Routine JumpOntoPodium(Ref<RectTransform> target);

    Ref<RectTransform> mainRectTransform;
    Ref<PlayerIconComponent> playerIconComponent;
    Ref<Image> playerIconImage;
    // Either may be missing.
    Ref<SceneObject> firstPlaceCrown, firstPlaceVfx;
    Ref<SceneObject> rankObj;
    Ref<Label> rankText;

    Ref<SimpleTooltip> simpleTooltip;
    Ref<Label> tooltipRankLabel, tooltipScoreLabel, tooltipDescriptionLabel;

    Ref<Hostside::CanvasGroup> canvasGroup;
    // All durations are in seconds.
    float fadeDuration = 0.5f;

    // The part that falls and jumps, and where a fall ends.
    Ref<RectTransform> playerObject;
    Ref<Transform> playerTweenEndTarget;
    AnimationCurve rewardTweenCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);
    float rewardTweenTargetDuration = 0.25f;
    float rewardTweenShakeStrength = 0.25f;
    int32_t rewardTweenShakeVibrato = 10;
    float rewardTweenShakeRandomness = 0.25f;
    float firstPlaceTweenTargetDuration = 0.75f;
    float firstPlaceTweenTargetScale = 1.47f;
    float firstPlaceJumpPower = 1;
    int32_t firstPlaceJumpNumber = 1;
    float firstPlaceHoldDuration = 2;
    float firstPlaceIconWaitToFadeDuration = 1.5f;

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    std::string playerId;
    int32_t rank = 0;
    int64_t score = 0;
    bool isLocalPlayer = false;
    Vector2 playerObjectPosition;
    Vector3 playerObjectScale = Vector3::One;
    Routine firstPlaceRoutine;
};

// Hands out icons by their players. Each drawing of the ranking is a frame: who is asked for in it keeps his icon, and
// the icons of all others wait for new players.
class BattleLeaderboardGemPlayerIconPool final {
public:
    using Icon = BattleLeaderboardGemPlayerIconController;

    BattleLeaderboardGemPlayerIconPool(Icon *iconTemplate, RectTransform *parent)
        : iconTemplate(iconTemplate), parent(parent) {}

    void BeginFrame() { framePlayerIds.clear(); }
    // None without an id.
    Icon *GetOrCreate(const std::string &playerId);
    void EndFrame();
    // None for a player without one.
    Icon *TryGetActivePlayerIconController(std::string_view playerId) const;
    void ReleaseAllImmediate();

private:
    Ref<Icon> iconTemplate;
    Ref<RectTransform> parent;
    std::map<std::string, Ref<Icon>, std::less<>> activeByPlayerId;
    std::vector<Ref<Icon>> inactive;
    std::vector<std::string> framePlayerIds;
};

}
