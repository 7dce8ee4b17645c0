/*
 * Draws a win streak as a bar with a node for each tier, and animates its growth and its possible
 * loss. Initialize comes first: it stores the coordinator, which the fills and the warning read,
 * and builds the nodes. The active key, taken from the coordinator at that moment, picks the node
 * that lights up after a fill, turns red in the info popup, or heads the loop that warns of a
 * loss. Routines started on the bar end with Cleanup, which Initialize also calls, so a bar can be
 * set up repeatedly.
 */
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

#include <ranges>

namespace Tarrowby {

using BarView = StandardizedMultiplierProgressionBarView;
using StreakNode = StandardizedMultiplierStreakNode;

// --- A tier's node ---

void StreakNode::Initialize(const std::string &newWinStreakKey, int32_t multiplier) {
    winStreakKey = newWinStreakKey;
    multiplierLabel->SetText("x" + ToText(multiplier));
    HideRed();
}

// Either reference may be unset: a missing marker or material is skipped, and the other is still
// applied.
void StreakNode::Mark(const Ref<SceneObject> &marker, bool isShown, const Ref<Material> &textMaterial) const {
    if (marker)
        marker->SetActive(isShown);
    if (textMaterial)
        multiplierLabel->SetSharedMaterial(textMaterial.Get());
}

void StreakNode::AnimateActivate() const {
    streakNodeAnimator->SetTrigger("Activate");
    if (activateTextMat)
        multiplierLabel->SetSharedMaterial(activateTextMat.Get());
}

void StreakNode::AnimateDeactivate() const { streakNodeAnimator->SetTrigger("Default"); }
void StreakNode::DisableAnimator() const { streakNodeAnimator->SetEnabled(false); }

// --- The bar ---

void BarView::Initialize(MultiplierWinStreakProgressCoordinator &coordinator) {
    // Removes the nodes and stops the routines of an earlier setup, so that tiers don't appear
    // twice.
    Cleanup();
    multiplierWinStreakProgressCoordinator = &coordinator;
    // This is the tier the next win leads to, and it stays fixed until the next Initialize, even
    // if the streak changes.
    activeWinStreakKey = ToText(coordinator.GetNextWinStreakKeyOnLevelWin());
    Show();
    const auto *keys = coordinator.GetSortedWinStreakKeyStrings();
    const auto *multipliers = coordinator.GetMultiplierWinStreakDict();
    // Without tiers the bar is still visible and can fill, but ActiveNode finds nothing to light
    // up.
    if (!keys || !multipliers)
        return;
    for (const std::string &key : *keys) {
        SceneObject *node = Instantiate(streakNodeObj.Get(), streakNodeContainerRect.Get());
        node->SetActive(true);
        const auto multiplier = multipliers->find(key);
        auto *view = node->GetComponent<StreakNode>();
        // A key that has no multiplier still gets a node, labelled "x0".
        view->Initialize(key, multiplier == multipliers->end() ? 0 : multiplier->second);
        instantiatedStreakNodes.emplace_back(view);
    }
}

void BarView::Cleanup() {
    StopAllRoutines();
    // The list is emptied before the nodes are destroyed. A node that is already gone is skipped.
    for (const Ref<StreakNode> &node : std::exchange(instantiatedStreakNodes, {}))
        if (node)
            Destroy(node->Host());
}

void BarView::SetAlpha(float alpha) const { canvasGroup->SetAlpha(alpha); }
void BarView::SetSlicedFillImageFillAmount(float amount) const { slicedFillImage->SetFillAmount(amount); }

StreakNode *BarView::ActiveNode() const {
    const auto active = std::ranges::find_if(instantiatedStreakNodes, [this](const Ref<StreakNode> &node) {
        return node && node->WinStreakKey() == activeWinStreakKey;
    });
    return active == instantiatedStreakNodes.end() ? nullptr : active->Get();
}

static Routine FillOnceSeen(Ref<BarView> bar, float startFill) {
    // The wait also ends when the bar is destroyed, so the reference is tested again before it is
    // used.
    co_await WaitUntil([bar] { return !bar || bar->IsActiveAndEnabled(); });
    if (bar)
        bar->AnimateProgressBarFillRoutine(startFill);
}

// Returns the target before the animation is over, so that callers can store it as the start of
// the next fill. Only a rise of at least 0.001 is animated: from 0.2 to 0.6 the bar moves, but
// from 0.6 to 0.2 it jumps and the node is activated at once.
float BarView::AnimateProgressBarFillRoutine(float startFill) {
    Show();
    const float target = multiplierWinStreakProgressCoordinator->GetFillTarget();
    if (target - startFill >= 0.001f && !IsActiveAndEnabled()) {
        // A popup that is opened again is set up before it appears, so the bar fills once it is visible.
        SetSlicedFillImageFillAmount(startFill);
        // Runs on the service, since the bar itself isn't active yet. Once it is, this method is
        // called again and reads the target afresh.
        Norvex::Services::Async()->StartRoutine(FillOnceSeen(this, startFill));
    } else if (target - startFill >= 0.001f) {
        StartRoutine(Fill(startFill, target));
    } else {
        SetSlicedFillImageFillAmount(target);
        if (const StreakNode *node = ActiveNode())
            node->AnimateActivate();
    }
    return target;
}

Routine BarView::Fill(float start, float target) {
    // The time is in proportion to the distance, so the speed is the same for each fill. With the
    // default of 2 seconds for the whole bar, going from 0.25 to 0.5 takes 0.5 seconds.
    const float duration = std::abs(target - start) * totalFillDuration;
    for (float elapsed = 0; elapsed < duration; elapsed += FrameTime::Delta()) {
        SetSlicedFillImageFillAmount(Math::Lerp(start, target, elapsed / duration));
        co_await NextFrame();
    }
    // The loop ends without drawing the last position, so the exact target is set here.
    SetSlicedFillImageFillAmount(target);
    if (const StreakNode *node = ActiveNode())
        node->AnimateActivate();
}

void BarView::InitializeAndAnimateMep(MultiplierWinStreakProgressCoordinator &coordinator) {
    Initialize(coordinator);
    // The main popup has its own last fill, apart from the badge's, so each of them animates from
    // what it showed last.
    coordinator.SetLastMepFill(AnimateProgressBarFillRoutine(coordinator.LastMepFill()));
}

void BarView::InitializeAndAnimateInfo(MultiplierWinStreakProgressCoordinator &coordinator) {
    Initialize(coordinator);
    HighlightNextWinStreakKeyRed();
}

void BarView::HighlightNextWinStreakKeyRed() const {
    SetSlicedFillImageFillAmount(multiplierWinStreakProgressCoordinator->GetFillTarget());
    if (const StreakNode *node = ActiveNode())
        node->ShowRed();
}

// --- The warning of a loss ---

void BarView::AnimatePossibleProgressionLoss() {
    // Otherwise a second call would leave two loops changing the same bar and nodes.
    StopPossibleProgressionLoss();
    possibleProgressionLossRoutine = StartRoutine(WarnOfLoss());
}

void BarView::StopPossibleProgressionLoss() { std::exchange(possibleProgressionLossRoutine, nullptr).Stop(); }

Routine BarView::WarnOfLoss() {
    const float initialFill = multiplierWinStreakProgressCoordinator->GetFillTarget();
    SetSlicedFillImageFillAmount(0);
    // The tiers, from the one that is reached down to the lowest.
    std::vector<Ref<StreakNode>> falling;
    // The nodes were created in the order of the sorted keys, so going backwards starts at the top
    // tier. Tiers above the active one are reset but not collected: with nodes A, B, C, D and C
    // active, the list becomes C, B, A.
    for (const Ref<StreakNode> &node : instantiatedStreakNodes | std::views::reverse) {
        node->DisableAnimator();
        node->HideGreen();
        node->HideRed();
        if (!falling.empty() || node->WinStreakKey() == activeWinStreakKey)
            falling.push_back(node);
    }
    // A fall needs two tiers. With fewer, the bar stays at the 0 set above.
    if (falling.size() < 2)
        co_return;
    const float share = multiplierWinStreakProgressCoordinator->GetTotalFillPerKey();
    // Loops until the routine is stopped. With three tiers, a fill of 0.75 and a share of 0.25,
    // the bar shows 0.75 for 0.6 seconds, 0.5 for 0.1 and 0 for 0.8 at a time scale of 1, then
    // starts over.
    for (size_t i = 0;; i = (i + 1) % falling.size()) {
        const StreakNode &node = *falling[i];
        const bool isLast = i + 1 == falling.size();
        if (i == 0) {
            SetSlicedFillImageFillAmount(initialFill);
            node.ShowGreen();
        } else {
            // The last step goes straight to 0, so the bar ends empty even if the shares don't add
            // up to the initial fill.
            SetSlicedFillImageFillAmount(isLast ? 0 : slicedFillImage->FillAmount() - share);
            node.ShowRed();
        }
        float seconds = 0.1f;
        if (i == 0)
            seconds = 0.6f;
        else if (isLast)
            seconds = 0.8f;
        co_await WaitForSeconds(seconds * FrameTime::Scale());
        if (i == 0)
            node.HideGreen();
        else
            node.HideRed();
    }
}

// winStreakKey isn't among the fields, as Initialize sets it for each node.
void StreakNode::Describe(TypeDescription<StandardizedMultiplierStreakNode> type) {
    type.Base<Component>()
        .Fields<&StreakNode::streakNodeAnimator, &StreakNode::multiplierLabel, &StreakNode::activateTextMat,
                &StreakNode::redTextMat, &StreakNode::defaultTextMat, &StreakNode::redObj, &StreakNode::greenObj>();
}
void BarView::Describe(TypeDescription<StandardizedMultiplierProgressionBarView> type) {
    type.Base<Component>()
        .Fields<&BarView::canvasGroup, &BarView::streakNodeObj, &BarView::streakNodeContainerRect,
                &BarView::slicedFillImage, &BarView::totalFillDuration>();
}
DESCRIBED_TYPE(StandardizedMultiplierStreakNode, "Tarrowby.StandardizedMultiplierStreakNode")
DESCRIBED_TYPE(StandardizedMultiplierProgressionBarView, "Tarrowby.StandardizedMultiplierProgressionBarView")

}
