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

// A competitor on the rainbow. A tap shows his rank and score. When the rainbow crumbles he falls, or jumps onto the
// podium.
class BattleLeaderboardGemPlayerIconController final : public Component {
public:
    using LeaderboardEntry = Kelvane::LeaderboardsSdk::LeaderboardEntry;

    // Makes this the icon of a competitor. The first overload also hides the crown and the effect of the first place.
    void Initialize(IBattleLeaderboardGemModel &model, const LeaderboardEntry &entry);
    void Initialize(IBattleLeaderboardGemModel &model, const std::string &playerId, int32_t rank, int64_t score);
    void SetupPlayerIconComponent() const;
    // Prepares the icon for the next player: resets its position, size and visibility, too.
    void Cleanup();

    const std::string &PlayerId() const { return playerId; }
    // Counts from 0, RankOrdinal from 1.
    int32_t Rank() const { return rank; }
    int32_t RankOrdinal() const { return rank + 1; }
    int64_t Score() const { return score; }
    bool IsLocalPlayer() const { return isLocalPlayer; }
    RectTransform *MainRectTransform() const { return mainRectTransform.Get(); }
    Hostside::CanvasGroup *CanvasGroup() const { return canvasGroup.Get(); }

    void ShowInformationTooltip() const;

    // The icon reacts to taps from the beginning of FadeIn until the beginning of FadeOut.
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

// Hands out icons to players. Between BeginFrame and EndFrame, each update of the ranking asks for all icons that it
// needs. EndFrame hides the others, and keeps them for new players.
class BattleLeaderboardGemPlayerIconPool final {
public:
    using Icon = BattleLeaderboardGemPlayerIconController;

    BattleLeaderboardGemPlayerIconPool(Icon *iconTemplate, RectTransform *parent)
        : iconTemplate(iconTemplate), parent(parent) {}

    void BeginFrame() { framePlayerIds.clear(); }
    // Null for an empty id.
    Icon *GetOrCreate(const std::string &playerId);
    void EndFrame();
    // Null if the player has no icon.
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
