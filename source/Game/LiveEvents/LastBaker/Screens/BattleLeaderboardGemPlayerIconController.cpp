/*
 * Shows one player's rank and score on an icon with a tooltip, fades and reward animations, and
 * lends such icons out by player id. Initialize fills an icon, and SetupPlayerIconComponent then
 * needs the id stored there. The pool compares its active icons with the ids asked for since
 * BeginFrame, and EndFrame puts the rest aside for reuse. Cleanup has to undo what the animations
 * did to position, size and alpha, as the next player gets the same object.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemPlayerIconController.h"

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/UI/Tooltips/Tooltips.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// --- Setup ---

void BattleLeaderboardGemPlayerIconController::OnCreated() {
    // Taken before an animation moves the object, as Cleanup returns it to these values.
    playerObjectPosition = playerObject->AnchoredPosition();
    playerObjectScale = playerObject->LocalScale();
}

void BattleLeaderboardGemPlayerIconController::Initialize(IBattleLeaderboardGemModel &model,
                                                          const LeaderboardEntry &entry) {
    ActivateFirstPlaceVFX(false);
    Initialize(model, entry.Id, entry.Rank, entry.Score);
}

// Leaves position and alpha alone, so it can be repeated for a new rank or score. Only the local
// player's icon shows a rank, and a rank of 0 reads as 1.
void BattleLeaderboardGemPlayerIconController::Initialize(IBattleLeaderboardGemModel &model, const std::string &id,
                                                          int32_t newRank, int64_t newScore) {
    battleLeaderboardGemModel = &model;
    playerId = id;
    rank = newRank;
    score = newScore;
    isLocalPlayer = playerId == PlayerProfileUtil::LocalPlayerId();
    rankObj->SetActive(IsLocalPlayer());
    if (IsLocalPlayer())
        rankText->SetText(ToText(RankOrdinal()));
    // The tooltip's labels are written only when it is shown, so an open one would go on showing
    // the old values.
    simpleTooltip->HideInstant();
}

void BattleLeaderboardGemPlayerIconController::SetupPlayerIconComponent() const {
    if (!playerId.empty())
        playerIconComponent->SetupWithPlayerId(playerId);
}

void BattleLeaderboardGemPlayerIconController::Cleanup() {
    // If the routine went on, its jump and FadeOut would hit the icon's next player.
    std::exchange(firstPlaceRoutine, {}).Stop();
    playerId.clear();
    rank = 0;
    score = 0;
    isLocalPlayer = false;
    rankObj->SetActive(false);
    ActivateFirstPlaceVFX(false);
    playerIconComponent->CleanupListeners();
    playerIconImage->SetSprite(nullptr);

    // Running tweens have to go first, or they would overwrite the values restored below.
    KillTweens(playerObject.Get());
    KillTweens(canvasGroup.Get());
    playerObject->SetAnchoredPosition(playerObjectPosition);
    playerObject->SetLocalScale(playerObjectScale);
    canvasGroup->SetAlpha(1);
    canvasGroup->SetInteractable(true);
    canvasGroup->SetBlocksRaycasts(true);
}

// --- Tooltip ---

void BattleLeaderboardGemPlayerIconController::ShowInformationTooltip() const {
    tooltipRankLabel->SetText(Services::Translation()->Translate("all_rank", RankOrdinal()));
    tooltipScoreLabel->SetText(ToText(score));
    tooltipDescriptionLabel->SetText(TooltipDescription());
    simpleTooltip->Show(true, false, 1.7f);
}

// Gives a text only to the local player, and only from the threshold on: with a threshold of 10,
// rank 9 gets none and rank 10 does. The comparison uses the rank that counts from 0, not
// RankOrdinal.
std::string BattleLeaderboardGemPlayerIconController::TooltipDescription() const {
    const auto *elimination = battleLeaderboardGemModel
                                  ? battleLeaderboardGemModel->GetComponent<IBattleLeaderboardGemElimination>()
                                  : nullptr;
    int32_t threshold = -1;
    if (!IsLocalPlayer() || !elimination || !elimination->TryGetCurrentEliminationThresholdRank(threshold) ||
        rank < threshold)
        return {};
    if (rank == threshold)
        return Services::Translation()->Translate("battleLeaderboard_tooltip_1");
    return Services::Translation()->Translate("battleLeaderboard_tooltip_x", rank - threshold);
}

// --- Fading, falling and jumping ---

void BattleLeaderboardGemPlayerIconController::Fade(bool isUsable, float endValue) {
    canvasGroup->SetInteractable(isUsable);
    canvasGroup->SetBlocksRaycasts(isUsable);
    DoFade(endValue);
}

void BattleLeaderboardGemPlayerIconController::DoFade(float endValue) const {
    // Ends a fade that is still running, or two would change the alpha at once. The new one starts
    // from the alpha reached so far.
    KillTweens(canvasGroup.Get());
    TweenSequence().Append(TweenStep::Change(canvasGroup.Get(), "alpha", endValue, fadeDuration));
}

void BattleLeaderboardGemPlayerIconController::HideImmediate() const {
    // Without this, a running FadeIn would bring the icon back.
    KillTweens(canvasGroup.Get());
    canvasGroup->SetAlpha(0);
    canvasGroup->SetInteractable(false);
    canvasGroup->SetBlocksRaycasts(false);
}

void BattleLeaderboardGemPlayerIconController::ActivateFirstPlaceVFX(bool isActive) const {
    for (const Ref<SceneObject> &object : {firstPlaceCrown, firstPlaceVfx})
        if (object)
            object->SetActive(isActive);
}

// Shakes, then moves, for 0.25 seconds each by default. The end position is read at the call, so a
// moving target isn't followed. The object stays there until Cleanup.
void BattleLeaderboardGemPlayerIconController::DoFallTween() const {
    const Vector3 strength = Vector3::One * rewardTweenShakeStrength;
    TweenSequence()
        .Append(TweenStep::Shake(playerObject.Get(), "position", strength, rewardTweenTargetDuration,
                                 rewardTweenShakeVibrato, rewardTweenShakeRandomness))
        .Append(TweenStep::Move(playerObject.Get(), playerTweenEndTarget->Position(), rewardTweenTargetDuration)
                    .SetEase(rewardTweenCurve));
}

void BattleLeaderboardGemPlayerIconController::DoRewardTween(RectTransform *target) {
    firstPlaceRoutine.Stop();
    firstPlaceRoutine = StartRoutine(JumpOntoPodium(target));
}

// With the default values the crown appears after 2 seconds, the jump ends at 2.75 and the fade
// begins at 4.25. Without a target the times are the same, and only the jump is left out.
Routine BattleLeaderboardGemPlayerIconController::JumpOntoPodium(Ref<RectTransform> target) {
    co_await WaitForSeconds(firstPlaceHoldDuration);
    ActivateFirstPlaceVFX(true);
    // Tested after the wait, as the target may go away during it.
    if (target)
        TweenSequence()
            .Append(TweenStep::Jump(playerObject.Get(), target->Position(), firstPlaceJumpPower, firstPlaceJumpNumber,
                                    firstPlaceTweenTargetDuration)
                        .SetEase(rewardTweenCurve))
            .Join(TweenStep::Scale(playerObject.Get(), Vector3::One * firstPlaceTweenTargetScale,
                                   firstPlaceTweenTargetDuration));
    // The tween isn't awaited, so its duration has to be counted in here.
    co_await WaitForSeconds(firstPlaceTweenTargetDuration + firstPlaceIconWaitToFadeDuration);
    FadeOut();
}

// --- Icon pool ---

BattleLeaderboardGemPlayerIconController *
BattleLeaderboardGemPlayerIconPool::TryGetActivePlayerIconController(std::string_view playerId) const {
    const auto found = activeByPlayerId.find(playerId);
    return found == activeByPlayerId.end() ? nullptr : found->second.Get();
}

// The icon returned may be new or cleaned up, so the caller has to fill it with Initialize.
BattleLeaderboardGemPlayerIconController *BattleLeaderboardGemPlayerIconPool::GetOrCreate(const std::string &playerId) {
    if (playerId.empty())
        return nullptr;
    // Noted even for an icon already in use, or EndFrame would take it away. A repeated id makes
    // no difference there.
    framePlayerIds.push_back(playerId);
    if (Icon *icon = TryGetActivePlayerIconController(playerId))
        return icon;
    Icon *icon = nullptr;
    // Takes the icon put back last, and drops pooled references that have become null.
    while (!icon && !inactive.empty()) {
        icon = inactive.back().Get();
        inactive.pop_back();
    }
    if (!icon)
        icon = Instantiate(iconTemplate, parent.Get());
    if (!icon)
        return nullptr;
    icon->Host()->SetActive(true);
    activeByPlayerId[playerId] = icon;
    return icon;
}

// With icons for A, B and C and only A and C asked for, B is cleaned up, hidden and kept, and the
// next new player gets it. A frame without requests empties the active list.
void BattleLeaderboardGemPlayerIconPool::EndFrame() {
    std::erase_if(activeByPlayerId, [this](const auto &active) {
        const auto &[playerId, icon] = active;
        if (std::ranges::count(framePlayerIds, playerId) > 0)
            return false;
        if (icon) {
            icon->Cleanup();
            icon->Host()->SetActive(false);
            inactive.push_back(icon);
        }
        return true;
    });
}

// Destroys active and kept icons alike, so pointers from GetOrCreate must not be used afterwards.
// The pool itself can go on, as the template and the parent remain.
void BattleLeaderboardGemPlayerIconPool::ReleaseAllImmediate() {
    for (const auto &[playerId, icon] : activeByPlayerId)
        if (icon)
            Destroy(icon->Host());
    for (const Ref<Icon> &icon : inactive)
        if (icon)
            Destroy(icon->Host());
    activeByPlayerId.clear();
    inactive.clear();
    framePlayerIds.clear();
}

// ShowInformationTooltip is the one method registered by name. What Initialize fills in is left
// out of the fields.
void BattleLeaderboardGemPlayerIconController::Describe(
    TypeDescription<BattleLeaderboardGemPlayerIconController> type) {
    using Self = BattleLeaderboardGemPlayerIconController;
    type.Base<Component>()
        .Fields<&Self::mainRectTransform, &Self::playerIconComponent, &Self::playerIconImage, &Self::firstPlaceCrown,
                &Self::firstPlaceVfx, &Self::rankObj, &Self::rankText, &Self::simpleTooltip, &Self::tooltipRankLabel,
                &Self::tooltipScoreLabel, &Self::tooltipDescriptionLabel, &Self::canvasGroup, &Self::fadeDuration,
                &Self::playerObject, &Self::playerTweenEndTarget, &Self::rewardTweenCurve,
                &Self::rewardTweenTargetDuration, &Self::rewardTweenShakeStrength, &Self::rewardTweenShakeVibrato,
                &Self::rewardTweenShakeRandomness, &Self::firstPlaceTweenTargetDuration,
                &Self::firstPlaceTweenTargetScale, &Self::firstPlaceJumpPower, &Self::firstPlaceJumpNumber,
                &Self::firstPlaceHoldDuration, &Self::firstPlaceIconWaitToFadeDuration>()
        .Methods<&Self::ShowInformationTooltip>();
}
DESCRIBED_TYPE(BattleLeaderboardGemPlayerIconController, "Tarrowby.BattleLeaderboardGemPlayerIconController")

}
