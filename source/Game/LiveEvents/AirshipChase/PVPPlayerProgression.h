#pragma once

#include "Game/Rewards/RewardHolderView.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Foundation/Curve.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class Animator;
class ClipPlayer;
}
namespace Norvex {
class SlicedFilledImage;
}

namespace Tarrowby {

class PVPPlayerManager;
class SugSprint_PlayerManager;

enum class PVP_Style : int32_t { AirshipChase, VazedUrerad };

// One competitor on a race's track: an airship that flies from the start to the finish, or a sprinter who fills a bar
// with a chest at its end. Set targetLevelsWon, then have the track's manager move all at once.
class PVPPlayerProgression final : public Component {
public:
    // The indices of an airship's motions in its MotionController.
    struct MotionGroups {
        static constexpr int32_t Move = 0;
        static constexpr int32_t RaceEnd = 1;
        static constexpr int32_t Winner = 2;
        static constexpr int32_t Progress = 3;
        static constexpr int32_t Loser = 4;
    };

    int32_t targetLevelsWon = 0;
    bool IsWinnerPlayer = false;
    Norvex::RewardModels rewards;

    // Called by the track's manager, which passes itself. The other argument is null.
    void JoinTrack(PVPPlayerManager *airships, SugSprint_PlayerManager *sprint);

    // The wins that are shown now.
    int32_t CurLevelsWon() const { return curLevelsWon; }
    void SetCurLevelsWon(int32_t levels);
    void UpdateCurrentLevels() { SetCurLevelsWon(targetLevelsWon); }
    PVPPlayerManager *PlayerManager() const { return playerManager.Get(); }
    Norvex::MotionController *MotionController() const { return motionCtrl.Get(); }

    // --- Moving ---

    void CalculateNewTargetLocation();
    void TweenPosition();
    void HardSetPosition();
    void PlayerReset();
    void TweenMotionGroup(int32_t group) const;
    void TriggerProgressionFX() const;
    // False hides the particles, however the airship moves.
    void SetDisplayParticlesAirshipMove(bool display);

    // --- A sprinter's place and prize ---

    // From 1.
    int32_t PlayerPlacement() const { return playerPlacement; }
    void SetPlayerPlacement(int32_t placement) { playerPlacement = placement; }
    bool PlayerCompleted() const { return playerCompleted; }
    void UpdatePrize() const;
    void PlayRewardScreenAnim() const;

    // --- Labels, and buttons for trying it out ---

    void SetLevelsWonDebugText() const;
    void SetPlayerPlacementDebugText() const;
    void AddDebugLevels() { ++targetLevelsWon; }
    void SubtractDebugLevels() { targetLevelsWon = std::max(0, targetLevelsWon - 1); }

    static void Describe(TypeDescription<PVPPlayerProgression> type);

protected:
    void OnStart() override;

private:
    bool IsAirship() const { return pvpStyle == PVP_Style::AirshipChase; }
    bool HasReachedGoal() const;
    bool IsLeader() const { return playerPlacement == 1 && targetLevelsWon > 0; }
    float TweenDuration() const;
    Routine TweenLevelsWon();
    Routine TweenFill();
    void TweenSprint();
    void HardSetSprint();
    void ResetSprint();
    void FinishSprint();

    PVP_Style pvpStyle = PVP_Style::AirshipChase;
    Ref<Label> text_debugLevelsWon, text_debugPlayerLevelsWon;

    // --- An airship ---

    Ref<SceneObject> particles_airshipMove;
    Ref<Animator> playerAnimator;
    Ref<PVPPlayerManager> playerManager;
    // The airship, the place that it flies to next, and the two ends of the track.
    Ref<Transform> player, newTarget, minTarget, maxTarget;
    Ref<Norvex::MotionController> motionCtrl;

    // --- A sprinter ---

    Ref<SugSprint_PlayerManager> sugSprintPlyrManager;
    Ref<SceneObject> particles_FirstPlace, particles_CurrentLeader, particles_PlayerCompleted;
    AnimationCurve tweenCurve = AnimationCurve::EaseInOut(0, 0, 1, 1);
    // In seconds.
    float tweenTime = 1;
    // How full the bar gets before the finish, from 0 to 1.
    float maxFillAmount = 0.7f;
    Ref<Norvex::SlicedFilledImage> uiFill_Ctrl;
    // chestAnimation is replaced by this object's own ClipPlayer, if it has one.
    Ref<ClipPlayer> progBarAnimation, chestAnimation, rewardAnimation;
    // One for each place in the race.
    std::vector<Ref<SceneObject>> prizes;
    std::vector<Ref<Sprite>> placeSprites;
    Ref<RewardHolderView> singleRewardPrize;
    Ref<Image> placeImage;
    bool isUser = false;
    float rewardScreenDelay = 1.25f;

    int32_t curLevelsWon = 0;
    bool displayParticlesAirshipMove = true;
    int32_t playerPlacement = 1;
    bool playerCompleted = false;
    float targetFillAmount = 0;
    Routine moving;
};

}
