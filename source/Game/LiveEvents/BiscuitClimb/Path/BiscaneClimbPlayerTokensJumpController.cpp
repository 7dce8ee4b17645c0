/*
 * Sets the scene of the climb, then plays what has changed. Initialize caches the state and the
 * progress, rebuilds completePath and stands the tokens on the platform to start from. PerformJump
 * runs a routine that works from those cached values, so Initialize must come first. An index into
 * completePath is a number of wins, with the start at 0. Cleanup ends the routine and empties the
 * path, while the tokens stay until OnHideCompleteCleanup.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensJumpController.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"

namespace Tarrowby {

using enum BiscaneClimbVisualState;

// --- Setting up ---

void BiscaneClimbPlayerTokensJumpController::BuildPath(const Transform &parentPath) {
    completePath.clear();
    // The start must go in first, because GiveWay looks for it at the front. A child without a
    // platform component is skipped and takes up no index.
    completePath.emplace_back(mainStepPlatform.Get());
    for (const Transform *child : parentPath.Children()) {
        // The stone's own Initialize ignores its isChamp argument, so its image has to be chosen
        // here.
        if (auto *stone = child->GetComponent<BiscaneClimbStepPlatform>())
            stone->SetChampionStatus(cachedIsChamp);
        if (auto *platform = child->GetComponent<IBiscaneClimbStepPlatform>())
            completePath.emplace_back(platform);
    }
    for (const Ref<IBiscaneClimbStepPlatform> &platform : completePath)
        platform->Initialize(cachedIsChamp);
    bounceBiscanesController->StartBounceBiscanes(completePath);
}

void BiscaneClimbPlayerTokensJumpController::Initialize(IBiscaneClimbSubQuestModel &subQuest,
                                                        const Transform &parentPath,
                                                        BiscaneClimbVisualState visualState, int32_t lastProgressInt,
                                                        int32_t currentProgressInt) {
    // The routine reads these values after several waits, long after the arguments are gone.
    cachedVisualState = visualState;
    cachedLastProgressInt = lastProgressInt;
    cachedCurrentProgressInt = currentProgressInt;
    cachedIsChamp = subQuest.SubQuestModelType() == BiscaneClimbSubQuestType::Champion;
    BuildPath(parentPath);
    // A tween left from an earlier jump would go on moving the token after the reset below, so it
    // is ended first.
    KillTweens(mainPlayerTokenTransform->Host());
    mainPlayerTokenTransform->SetLocalPosition(playerDefaultPosition);
    mainPlayerTokenTransform->SetLocalScale(Vector3::One);
    ResetTokenImageTransform(*mainPlayerToken);

    // A negative last progress counts as 0, the start.
    const int32_t last = std::max(lastProgressInt, 0);
    // Counted now but shown later, when AllTokensJump passes it to the number's tween.
    cachedNumFailInt = subQuest.GetNumCompetitorsWhoHaveStreak(last);
    // Inspect shows where the player is now. The other two states begin where he was last seen, as
    // PerformJump has yet to move him.
    const int32_t reached = visualState == Inspect ? currentProgressInt : last;
    IBiscaneClimbStepPlatform &platform =
        *completePath[size_t(std::clamp(reached, 0, int32_t(completePath.size()) - 1))];
    RectTransform *area = platform.GetSpawnAreaRectTransform();
    if (visualState == Inspect) {
        biscaneClimbPlayerTokensBuilder->SpawnTokens(subQuest, reached, {}, area);
    } else {
        // The start is not a BiscaneClimbStepPlatform, so the cast gives null for it and nothing
        // is set up to crumble. GiveWay makes the same distinction.
        if (auto *stone = dynamic_cast<BiscaneClimbStepPlatform *>(&platform); stone && lastProgressInt > 0)
            biscaneCrumble->SetupBiscaneToCrumble(*stone, subQuest.CurrentTierIndex(), cachedIsChamp);
        // After a failure at 3 wins, the losers are the rivals who stop at 3 and the winners those
        // with 4 or more. After a success from 3 to 5, the winners need at least 5.
        biscaneClimbPlayerTokensBuilder->SpawnWinningAndLosingTokens(
            subQuest, last, visualState == Failure ? last + 1 : currentProgressInt, {}, area);
    }
    PutPlayerOn(platform);
    // BuildPath has just shown the whole path, so what lies behind must be hidden again. With 3
    // wins reached, the start and stones 1 and 2 disappear and stone 3 stays.
    for (int32_t i = 0; i < std::min(reached, int32_t(completePath.size())); ++i)
        completePath[size_t(i)]->ToggleSceneObject(false);
}

void BiscaneClimbPlayerTokensJumpController::PutPlayerOnTopOf(Transform &parent) {
    if (mainPlayerTokenTransform->Parent() != &parent)
        mainPlayerTokenTransform->SetParent(&parent);
    // Moves the token behind its siblings in the child order, even if the parent was already
    // right.
    mainPlayerTokenTransform->SetAsLastSibling();
}

void BiscaneClimbPlayerTokensJumpController::PutPlayerOn(IBiscaneClimbStepPlatform &platform) {
    Transform &area = *platform.GetSpawnAreaRectTransform();
    PutPlayerOnTopOf(area);
    mainPlayerTokenTransform->SetPosition(area.Position());
}

// Undoes what a fall does to the token: JumpSequence tilts the sink target and lowers it.
void BiscaneClimbPlayerTokensJumpController::ResetTokenImageTransform(const BiscaneClimbPlayerToken &token) const {
    if (token.TokenMask())
        token.TokenMask()->SetEnabled(true);
    if (!token.SinkTweenTarget())
        return;
    token.SinkTweenTarget()->SetLocalPosition(Vector3::Zero);
    token.SinkTweenTarget()->SetLocalRotation(Quaternion::Identity);
}

// --- The jumps ---

void BiscaneClimbPlayerTokensJumpController::PerformJump(const Action &onJumpComplete) {
    // The routine uses the front and the back of the path, so it must not run on an empty one.
    if (completePath.empty())
        return onJumpComplete();
    jumping.Stop();
    jumping = StartRoutine(AllTokensJump(onJumpComplete));
}

// Takes the callback by value, since the routine outlives the call to PerformJump and a reference
// could dangle after the first wait.
Routine BiscaneClimbPlayerTokensJumpController::AllTokensJump(Action onJumpComplete) {
    co_await WaitForEndOfFrame();
    const int32_t start = std::max(cachedLastProgressInt, 0);
    const bool hasFailed = cachedVisualState == Failure;
    const auto platformAt = [this](int32_t index) -> IBiscaneClimbStepPlatform & {
        // Progress beyond the path ends on its last platform: with 5 platforms, index 7 gives
        // platform 4.
        return *completePath[std::min(size_t(index), completePath.size() - 1)];
    };
    const Ref<Transform> stone = platformAt(start).GetMainRectTransform();
    // A path of 6 platforms uses fallArea[2]. One of 3 gives -1, hence null, and falls back to
    // generalFallArea.
    const RectTransform *ownZone = RandomChildRectInFallAreaStep(int32_t(completePath.size()) - MINBISCANES);
    const Ref<const RectTransform> fallZone = ownZone ? ownZone : generalFallArea.Get();
    const Ref<Transform> top = completePath.back()->GetSpawnAreaRectTransform();

    bounceBiscanesController->StopBounce(cachedLastProgressInt);
    if (hasFailed) {
        jumpTween->JumpSequence(*mainPlayerToken, FallPoint(*fallZone, *stone), true);
    } else {
        // The token leaves its old platform before that one gives way, and joins the parent that
        // the winners get later.
        PutPlayerOnTopOf(*top);
        jumpTween->JumpSequence(*mainPlayerToken,
                                platformAt(cachedCurrentProgressInt).GetMainRectTransform()->Position(), false);
    }
    co_await WaitForSeconds(timePreFall);
    failNumberTween->TweenFailText(cachedNumFailInt);

    // The landing points are drawn before anyone falls, so that the falls can be put in order.
    std::vector<std::pair<Vector3, Ref<BiscaneClimbPlayerToken>>> losers;
    for (const Ref<BiscaneClimbPlayerToken> &token : biscaneClimbPlayerTokensBuilder->LosingTokensList())
        losers.emplace_back(FallPoint(*fallZone, *stone), token);
    // The lowest landing point goes first: heights of -120, -300 and -250 are played as -300,
    // -250, -120.
    std::ranges::stable_sort(losers, {}, [](const auto &loser) { return loser.first.y; });
    for (size_t i = 0; i < losers.size(); ++i) {
        if (losers[i].second)
            jumpTween->JumpSequence(*losers[i].second, losers[i].first, true);
        // The first loser is followed by a longer pause, 0.55 seconds with the default times, and
        // the others by 0.05. A token that is gone still takes its pause.
        const float pause = timeBetweenJump + (i == 0 ? timePreFall : 0);
        co_await WaitForSeconds(pause);
    }
    // The old platform goes once the losers have jumped, just before the winners leave.
    GiveWay(start);

    // The winners stand on the new platform as they stood on the old one.
    const Ref<Transform> from = platformAt(start).GetSpawnAreaRectTransform();
    // If the player has failed, his progress does not say where the winners go, so they move up
    // one platform.
    const Ref<Transform> to = platformAt(hasFailed ? start + 1 : cachedCurrentProgressInt).GetSpawnAreaRectTransform();
    // Copied, because the loop waits between tokens and the builder's list may change meanwhile.
    const BiscaneClimbPlayerTokensBuilder::Tokens winners = biscaneClimbPlayerTokensBuilder->WinningTokensList();
    for (const Ref<BiscaneClimbPlayerToken> &token : winners) {
        if (!token)
            continue;
        // Keeps the token's offset from the area. If the area moves from (100, 200) to (100, 400),
        // a token at (130, 210) lands at (130, 410).
        Vector3 place = to->Position() + token->GetTransform()->Position() - from->Position();
        place.z = to->Position().z;
        jumpTween->JumpSequence(*token, place, false);
        co_await WaitForSeconds(timeBetweenJump);
        // The token may have gone during the wait, so it is checked again.
        if (!token)
            continue;
        token->GetTransform()->SetParent(top.Get());
        // The new child was added after the player's token, which therefore has to be moved to the
        // end again.
        mainPlayerTokenTransform->SetAsLastSibling();
    }
    onJumpComplete();
}

// Sinks the start if nobody had a win yet. Otherwise it breaks the stone that Initialize handed to
// biscaneCrumble.
void BiscaneClimbPlayerTokensJumpController::GiveWay(int32_t start) {
    if (auto *beginning = dynamic_cast<BiscaneClimbMainStepPlatform *>(completePath.front().Get());
        beginning && start == 0)
        beginning->AnimateMainStepFalling();
    else
        biscaneCrumble->StartToCrumbleAt();
}

// --- Where players fall ---

Vector3 BiscaneClimbPlayerTokensJumpController::FallPoint(const RectTransform &fallZone, const Transform &stone) const {
    // The height of the stone left behind decides, not that of the landing place. Each call draws
    // a new point.
    return RandomPointInArea(stone.Position().y >= limitArea->Position().y ? *generalFallArea : fallZone);
}

// Draws in the area's local space, around its pivot, then converts to world space. An area of 200
// by 80 gives x from -100 to 100 and y from -40 to 40. Without isRandomY, y is a local height.
Vector3 BiscaneClimbPlayerTokensJumpController::RandomPointInArea(const RectTransform &area, bool isRandomY, float y) {
    const Vector2 half = area.Size() / 2;
    RandomGenerator &random = SharedRandom();
    const float x = random.NextFloat(-half.x, half.x);
    return area.TransformPoint({x, isRandomY ? random.NextFloat(-half.y, half.y) : y, 0});
}

const RectTransform *BiscaneClimbPlayerTokensJumpController::RandomChildRectInFallAreaStep(int32_t step) const {
    // The negative case must be ruled out before the cast to size_t. An area without children has
    // nothing to draw from, so it counts as missing.
    if (step < 0 || step > MAXBISCANES - MINBISCANES || size_t(step) >= fallArea.size() || !fallArea[size_t(step)] ||
        fallArea[size_t(step)]->ChildCount() == 0)
        return nullptr;
    const RectTransform &area = *fallArea[size_t(step)];
    // A child that is not a RectTransform also gives null, and the caller then uses
    // generalFallArea.
    return dynamic_cast<const RectTransform *>(area.Child(SharedRandom().NextInt(0, area.ChildCount())));
}

// --- Cleanup ---

void BiscaneClimbPlayerTokensJumpController::Cleanup() {
    failNumberTween->NumberReset();
    bounceBiscanesController->StopBounceBiscanesRoutine();
    biscaneCrumble->StopCrumble();
    // The jump routine must be stopped before the path is cleared, since it still looks up
    // platforms after its waits.
    StopAllRoutines();
    for (const Ref<IBiscaneClimbStepPlatform> &platform : completePath)
        platform->Cleanup();
    completePath.clear();
}

void BiscaneClimbPlayerTokensJumpController::OnHideCompleteCleanup() {
    // Ends the player's tweens too, as his token is not one of the builder's.
    KillTweens(mainPlayerTokenTransform->Host());
    biscaneClimbPlayerTokensBuilder->Cleanup();
}

void BiscaneClimbPlayerTokensJumpController::Describe(TypeDescription<BiscaneClimbPlayerTokensJumpController> type) {
    using Self = BiscaneClimbPlayerTokensJumpController;
    // The cached values and completePath are left out, because Initialize fills them.
    type.Base<Component>()
        .Fields<&Self::mainPlayerTokenTransform, &Self::mainPlayerToken, &Self::fallArea, &Self::generalFallArea,
                &Self::limitArea, &Self::jumpTween, &Self::biscaneCrumble, &Self::bounceBiscanesController,
                &Self::biscaneClimbPlayerTokensBuilder, &Self::failNumberTween, &Self::mainStepPlatform,
                &Self::timeBetweenJump, &Self::timePreFall>();
}
DESCRIBED_TYPE(BiscaneClimbPlayerTokensJumpController, "Tarrowby.BiscaneClimbPlayerTokensJumpController")

}
