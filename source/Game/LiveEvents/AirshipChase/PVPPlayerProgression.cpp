/*
 * Shows one competitor's progress, as an airship between two points or as a sprinter's bar with
 * chest and prize; pvpStyle picks the branch. CalculateNewTargetLocation turns targetLevelsWon
 * into a position or a fill amount, so it has to run before TweenPosition or HardSetPosition,
 * which read the result. Animations over several frames run in the one routine held in moving,
 * which is stopped before a new one starts or a state is set at once. A sprinter's rank comes from
 * its manager through SetPlayerPlacement.
 */
#include "Game/LiveEvents/AirshipChase/PVPPlayerProgression.h"

#include "Game/LiveEvents/AirshipChase/PVPPlayerManager.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using namespace Norvex;

// The names of the clips for a competitor's chest, bar and prize.
static constexpr std::string_view CHEST_UPDATE = "VazedUrerad_Ani_RewardUpdate";
static constexpr std::string_view CHEST_RESET = "VazedUrerad_Ani_OpponentWIn_ChestTab_Reset";
static constexpr std::string_view BAR_RESET = "VazedUrerad_Ani_ProgBar_Reset";
static constexpr std::string_view BAR_SET_LEADER = "VazedUrerad_Ani_ProgBar_SetLeader";
static constexpr std::string_view BAR_LEADER_REVEAL = "VazedUrerad_Ani_ProgBar_LeaderReveal";
static constexpr std::string_view PRIZE_RESET = "VazedUrerad_Ani_RewardScreen_Reset";
static constexpr std::string_view PRIZE_FIRST = "VazedUrerad_Ani_RewardScreen_1st";
static constexpr std::string_view PRIZE_OTHER = "VazedUrerad_Ani_RewardScreen_Other";

// Parts may be left unset. This helper and the ones below then do nothing.
static void ShowPart(const Ref<SceneObject> &part, bool isShown) {
    if (part)
        part->SetActive(isShown);
}
static void PlayPart(const Ref<ClipPlayer> &clips, std::string_view name) {
    if (clips)
        clips->Play(name);
}
static void PlayDefaultClip(const Ref<ClipPlayer> &clips) {
    if (clips)
        clips->Play();
}
static void ShowNumber(const Ref<Label> &label, int32_t number) {
    if (label)
        label->SetText(ToText(number));
}
// The share of the track covered, from 0 to 1: 3 of 5 wins give 0.6, and 7 of 5 give 1. A track of
// length 0 gives 0 instead of a division by zero.
static float PartOf(int32_t levels, int32_t maxLevels) {
    return maxLevels > 0 ? Math::Clamp01(float(levels) / float(maxLevels)) : 0;
}

// The manager that is null matters too: HasReachedGoal is false without a sprint manager, so an
// airship never counts as finished.
void PVPPlayerProgression::JoinTrack(PVPPlayerManager *airships, SugSprint_PlayerManager *sprint) {
    playerManager = airships;
    sugSprintPlyrManager = sprint;
}

void PVPPlayerProgression::OnStart() {
    if (auto *own = GetComponent<ClipPlayer>())
        chestAnimation = own;
}

// --- Wins ---

void PVPPlayerProgression::SetCurLevelsWon(int32_t levels) {
    // TweenLevelsWon calls this every frame, so the trigger and the label react only when the
    // rounded number changes.
    if (levels != curLevelsWon) {
        if (playerAnimator)
            playerAnimator->SetTrigger("IncreaseScore");
        ShowNumber(text_debugPlayerLevelsWon, levels);
    }
    curLevelsWon = levels;
}

void PVPPlayerProgression::SetLevelsWonDebugText() const { ShowNumber(text_debugLevelsWon, targetLevelsWon); }
// Writes the rank to the same label in which SetCurLevelsWon shows the wins.
void PVPPlayerProgression::SetPlayerPlacementDebugText() const {
    ShowNumber(text_debugPlayerLevelsWon, playerPlacement);
}

bool PVPPlayerProgression::HasReachedGoal() const {
    return sugSprintPlyrManager && targetLevelsWon >= sugSprintPlyrManager->MaxLevels();
}

// --- Moving ---

void PVPPlayerProgression::CalculateNewTargetLocation() {
    // An airship with 3 wins on a track of 6 gets the point halfway between minTarget and
    // maxTarget.
    if (IsAirship()) {
        const float part = PartOf(targetLevelsWon, playerManager ? playerManager->MaxLevels() : 0);
        newTarget->SetPosition(minTarget->Position() + (maxTarget->Position() - minTarget->Position()) * part);
    } else {
        const int32_t goal = sugSprintPlyrManager ? sugSprintPlyrManager->MaxLevels() : 0;
        // The bar keeps a gap before the finish. With 5 wins to reach and a maxFillAmount of 0.7,
        // 3 wins fill 0.42 and 4 wins 0.56, and the fifth fills it to 1.
        targetFillAmount = HasReachedGoal() ? 1 : maxFillAmount * PartOf(targetLevelsWon, goal);
    }
}

void PVPPlayerProgression::TweenPosition() {
    if (!IsAirship())
        return TweenSprint();
    if (curLevelsWon != targetLevelsWon) {
        if (playerAnimator)
            playerAnimator->SetTrigger("Move");
        // Only a gain is celebrated. A lower target still counts down, but without the effects.
        if (curLevelsWon < targetLevelsWon)
            TriggerProgressionFX();
        moving.Stop();
        moving = StartRoutine(TweenLevelsWon());
    }
    // Played even if the wins are unchanged, since a longer track also shifts the airship's place.
    TweenMotionGroup(MotionGroups::Move);
}

void PVPPlayerProgression::HardSetPosition() {
    // A routine still running would otherwise overwrite the values set here in a later frame.
    moving.Stop();
    if (!IsAirship())
        return HardSetSprint();
    player->SetPosition(newTarget->Position());
    UpdateCurrentLevels();
}

void PVPPlayerProgression::PlayerReset() {
    moving.Stop();
    if (IsAirship()) {
        player->SetPosition(minTarget->Position());
        newTarget->SetPosition(minTarget->Position());
    } else {
        ResetSprint();
    }
    // Set directly, since SetCurLevelsWon would fire the IncreaseScore trigger.
    curLevelsWon = 0;
    targetLevelsWon = 0;
    ShowNumber(text_debugLevelsWon, 0);
    ShowNumber(text_debugPlayerLevelsWon, 0);
}

// An index past the end is ignored, so a controller may have fewer groups than MotionGroups names.
// A negative index becomes a huge size_t and is ignored too.
void PVPPlayerProgression::TweenMotionGroup(int32_t group) const {
    if (motionCtrl && size_t(group) < motionCtrl->motionGroups.size())
        motionCtrl->TweenSingleMotionGroup(group);
}

// The particles serve both styles, but the Progress motion is for airships only.
void PVPPlayerProgression::TriggerProgressionFX() const {
    if (displayParticlesAirshipMove) {
        // Restarts the particles.
        ShowPart(particles_airshipMove, false);
        ShowPart(particles_airshipMove, true);
    }
    if (IsAirship())
        TweenMotionGroup(MotionGroups::Progress);
}

void PVPPlayerProgression::SetDisplayParticlesAirshipMove(bool display) {
    displayParticlesAirshipMove = display;
    if (!display)
        ShowPart(particles_airshipMove, false);
}

float PVPPlayerProgression::TweenDuration() const {
    // A fill that reaches the goal is shorter the more wins were already shown: with a tweenTime
    // of 1 and 4 of 5 wins shown, it takes 1 - 0.7 * 0.8 = 0.44 seconds. HasReachedGoal has
    // already made sure that the manager is not null.
    if (!IsAirship())
        return HasReachedGoal() ? tweenTime * (1 - 0.7f * PartOf(curLevelsWon, sugSprintPlyrManager->MaxLevels()))
                                : tweenTime;
    // The first group is Move, so an airship's count takes as long as its flight. Without a
    // modifier the duration is 0.
    const bool flies = motionCtrl && !motionCtrl->motionGroups.empty();
    const MotionModifier *flight = flies ? motionCtrl->motionGroups.front().tweenModifer.Get() : nullptr;
    return flight ? flight->ModTime() : 0;
}

// Start and target are copied, so a later change of targetLevelsWon has no effect on a running
// count. From 2 to 5, a third of the time shows 3. A duration of 0 skips the loop and shows the
// target at once.
Routine PVPPlayerProgression::TweenLevelsWon() {
    const float start = float(curLevelsWon);
    const float target = float(targetLevelsWon);
    const float duration = TweenDuration();
    for (float elapsed = 0; elapsed < duration;) {
        co_await NextFrame();
        elapsed += FrameTime::Delta();
        SetCurLevelsWon(Math::RoundToInt(Math::Lerp(start, target, Math::Clamp01(elapsed / duration))));
    }
    SetCurLevelsWon(int32_t(target));
}

// --- A sprinter ---

void PVPPlayerProgression::TweenSprint() {
    ShowPart(particles_CurrentLeader, IsLeader());
    // A completed sprinter keeps its full bar and its chest, so nothing is filled again.
    if (!playerCompleted) {
        PlayPart(chestAnimation, CHEST_UPDATE);
        PlayPart(progBarAnimation, BAR_RESET);
        moving.Stop();
        moving = StartRoutine(TweenFill());
    }
    if (targetLevelsWon > 0)
        TriggerProgressionFX();
    SetPlayerPlacementDebugText();
}

Routine PVPPlayerProgression::TweenFill() {
    const float duration = TweenDuration();
    for (float elapsed = 0; elapsed < duration;) {
        co_await NextFrame();
        elapsed += FrameTime::Delta();
        // The bar fills from empty each time, not from its last amount. With the default curve and
        // a target of 0.42, it shows 0.21 at half time. Clamping cuts off a curve that overshoots.
        const float done = Math::Clamp01(tweenCurve.Evaluate(Math::Clamp01(elapsed / duration)));
        uiFill_Ctrl->SetFillAmount(targetFillAmount * done);
    }
    // Sets the exact amount, whatever the curve's last value was, and also covers a duration of 0.
    uiFill_Ctrl->SetFillAmount(targetFillAmount);
    if (!HasReachedGoal()) {
        if (playerPlacement == 1)
            PlayPart(progBarAnimation, BAR_LEADER_REVEAL);
        co_return;
    }
    // The sprinter counts as completed only once the bar is full. From then on SetPlacements
    // leaves its rank alone.
    FinishSprint();
    if (!isUser)
        co_return;
    // This wait is still part of moving, so PlayerReset during it cancels the reward screen.
    co_await WaitForSeconds(rewardScreenDelay);
    PlayRewardScreenAnim();
}

void PVPPlayerProgression::FinishSprint() {
    playerCompleted = true;
    if (playerPlacement == 1) {
        PlayDefaultClip(chestAnimation);
        PlayPart(progBarAnimation, BAR_LEADER_REVEAL);
    }
    if (particles_FirstPlace)
        ShowPart(playerPlacement == 1 ? particles_FirstPlace : particles_PlayerCompleted, true);
}

void PVPPlayerProgression::HardSetSprint() {
    PlayPart(progBarAnimation, BAR_RESET);
    if (HasReachedGoal()) {
        // The exchange lets the chest's clip play only on the first call after the goal is
        // reached. It also sets playerCompleted before the check below, so that a finisher's chest
        // does not get the update clip.
        if (!std::exchange(playerCompleted, true) && playerPlacement == 1)
            PlayDefaultClip(chestAnimation);
    }
    if (!playerCompleted)
        PlayPart(chestAnimation, CHEST_UPDATE);
    ShowPart(particles_CurrentLeader, IsLeader());
    if (particles_CurrentLeader && IsLeader())
        PlayPart(progBarAnimation, BAR_SET_LEADER);
    uiFill_Ctrl->SetFillAmount(targetFillAmount);
    SetPlayerPlacementDebugText();
    UpdatePrize();
}

void PVPPlayerProgression::ResetSprint() {
    uiFill_Ctrl->SetFillAmount(0);
    PlayPart(chestAnimation, CHEST_RESET);
    PlayPart(progBarAnimation, BAR_RESET);
    if (isUser)
        PlayPart(rewardAnimation, PRIZE_RESET);
    ShowPart(particles_CurrentLeader, false);
    // Lets SetPlacements rank this sprinter again. The place has to be back at 1 before
    // UpdatePrize, which reads it.
    playerCompleted = false;
    playerPlacement = 1;
    UpdatePrize();
}

void PVPPlayerProgression::UpdatePrize() const {
    // Everything is hidden first, because an earlier place may have shown another prize.
    for (const Ref<SceneObject> &prize : prizes)
        ShowPart(prize, false);
    if (singleRewardPrize)
        singleRewardPrize->Dismiss();
    // Counts from 0. Third place gives 2 and shows prizes[2] whatever the rewards are. Fifth place
    // gives 4: a single reward shows as an icon, and two show prizes[4] if there is one.
    const size_t place = size_t(playerPlacement - 1);
    if (placeImage)
        placeImage->SetSprite(place < placeSprites.size() ? placeSprites[place].Get() : nullptr);
    // From the fourth place on, shows nothing for no reward, an icon for a single one, and prizes[place] for several.
    if (place >= 3 && rewards.empty())
        return;
    if (place >= 3 && rewards.size() == 1) {
        if (singleRewardPrize) {
            singleRewardPrize->UpdateViewData(&rewards.front(), true);
            singleRewardPrize->Display();
        }
        return;
    }
    if (place < prizes.size())
        ShowPart(prizes[place], true);
}

void PVPPlayerProgression::PlayRewardScreenAnim() const {
    PlayPart(rewardAnimation, playerPlacement == 1 ? PRIZE_FIRST : PRIZE_OTHER);
}

// State that changes during a race, such as curLevelsWon, playerPlacement and targetFillAmount, is
// not listed.
void PVPPlayerProgression::Describe(TypeDescription<PVPPlayerProgression> type) {
    using Self = PVPPlayerProgression;
    type.Base<Component>()
        .Fields<&Self::pvpStyle, &Self::text_debugLevelsWon, &Self::text_debugPlayerLevelsWon,
                &Self::particles_airshipMove, &Self::playerAnimator, &Self::player, &Self::newTarget, &Self::minTarget,
                &Self::maxTarget, &Self::motionCtrl>()
        .Fields<&Self::particles_FirstPlace, &Self::particles_CurrentLeader, &Self::particles_PlayerCompleted,
                &Self::tweenCurve, &Self::tweenTime, &Self::maxFillAmount, &Self::uiFill_Ctrl, &Self::progBarAnimation,
                &Self::chestAnimation, &Self::rewardAnimation, &Self::prizes, &Self::placeSprites,
                &Self::singleRewardPrize, &Self::placeImage, &Self::isUser, &Self::rewardScreenDelay>()
        .Methods<&Self::UpdateCurrentLevels, &Self::AddDebugLevels, &Self::SubtractDebugLevels>();
}
DESCRIBED_ENUM(PVP_Style, "Tarrowby.PVPPlayerProgression.PVP_Style", {"AirshipChase", PVP_Style::AirshipChase},
               {"VazedUrerad", PVP_Style::VazedUrerad})
DESCRIBED_TYPE(PVPPlayerProgression, "Tarrowby.PVPPlayerProgression")

}
