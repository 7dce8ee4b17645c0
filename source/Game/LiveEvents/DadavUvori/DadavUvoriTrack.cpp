/*
 * Shows the race as lanes and a cup. DadavUvoriPlayerManager::Setup reads the scores from the
 * quest model, puts the doughnuts at their previous scores, aims their tweens at the new ones and
 * finds the leader. PlayProgressAnimations then starts the tweens, and the end of one sends the
 * cup to the leader's lane, where a win or lose clip follows if the goal is reached. The model's
 * CurrentCoffeeCupLane carries the cup's lane from one Setup to the next. Setup must come before
 * BindThemeData, which reads the cup's state and the lanes' active flags.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriTrack.h"

#include "Game/LiveEvents/DadavUvori/DadavUvoriPopups.h"
#include "Game/Themes/EventThemeData.h"

#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- A lane ---

void DadavUvoriPlayerProgression::SetAvatarSprite(Sprite *sprite) const {
    if (avatarImage)
        avatarImage->SetSprite(sprite);
}

void DadavUvoriPlayerProgression::BindThemeData(const DadavUvoriQuestModel &model, const DadavUvoriThemeData &themeData,
                                                bool isPlayer) {
    // Only the player's doughnut comes from the theme. A rival gets the shared repaint sprite, and
    // themeData has no part in it.
    if (isPlayer)
        avatarThemedImage.UpdateDefaultAndBind(model.GetDataFromTaskIndex(themeData.donutSprites).Get(), false);
    else
        avatarThemedImage.BindSprite(dadavUvoriSharedAssets->CurrentRepaintDonutSprite(model));
}

// Starts from the previous score and moves tweenDestination to the new one. With 2 before, 5 now
// and a goal of 10, the doughnut stands at 0.2 of the lane, the destination at 0.5, and the label
// says 2 until UpdateScoreText writes 5.
void DadavUvoriPlayerProgression::SetScore(int32_t previousScore, int32_t score, int32_t maxScore) {
    SetScoreImmediate(previousScore, maxScore);
    TweenReady = previousScore != score;
    if (!TweenReady)
        return;
    targetScore = score;
    SetTargetYPosition(*tweenDestination, score, maxScore);
}

void DadavUvoriPlayerProgression::SetScoreImmediate(int32_t score, int32_t maxScore) const {
    scoreText->SetText(ToText(score));
    SetTargetYPosition(*avatarCanvasGroup->GetTransform(), score, maxScore);
}

void DadavUvoriPlayerProgression::SetTargetYPosition(Transform &target, int32_t score, int32_t maxScore) const {
    // A goal below 1 leaves the doughnut at the start and avoids a division by zero. A score past
    // the goal stops at maxPosition: 12 of 10 is clamped from 1.2 to 1.
    const float part = maxScore >= 1 ? Math::Clamp01(float(score) / float(maxScore)) : 0;
    Vector3 position = target.LocalPosition();
    // Only y changes. The heights are local ones, so target, minPosition and maxPosition must
    // share a parent space for them to agree.
    position.y = Math::Lerp(minPosition->LocalPosition().y, maxPosition->LocalPosition().y, part);
    target.SetLocalPosition(position);
}

void DadavUvoriPlayerProgression::PlayTween() {
    // The flag is cleared as it is read, so a second call does not roll the doughnut again until
    // SetScore finds another change.
    if (std::exchange(TweenReady, false))
        tweener->TweenSingleMotionGroup(0);
}

void DadavUvoriPlayerProgression::AddTweenEndCallback(const Action &callback) {
    // Without a motion group there is no tween end to hear, and the callback is dropped.
    if (!tweener || tweener->motionGroups.empty())
        return;
    // The handler is found by its name, so the string must match the one in Describe. It is added
    // once per lane, since a second entry would raise TweenEnded twice for each tween; later
    // callbacks just join the signal.
    if (!std::exchange(hearsTweenEnd, true))
        tweener->motionGroups.front().tweenEvents.tweenEndEvent.emplace_back(this, "OnTweenEnd");
    TweenEnded.Add(callback);
}

// --- The cup ---

void DadavUvoriCoffeeCup::Setup(const DadavUvoriQuestModel &model, const Transform &startingPos,
                                const DadavUvoriPlayerProgression *winner, bool isWinnerPlayer, bool alreadyWon) {
    // World positions are used, so the cup need not share a parent with the lane ends.
    GetTransform()->SetPosition(startingPos.Position());
    const auto &container = dadavUvoriSharedAssets->GetContainerSprites(model);
    giftBoxClosed->SetSprite(container.spriteClosed.Get());
    giftBoxOpen->SetSprite(container.spriteOpen.Get());
    const bool isDuel = model.DonutDuelEnabled();
    coffeeCupFrontImage->SetSprite((isDuel ? donutDuelCoffeeCupFrontSprite : defaultCoffeeCupFrontSprite).Get());
    coffeeCupBackImage->SetSprite((isDuel ? donutDuelCoffeeCupBackSprite : defaultCoffeeCupBackSprite).Get());
    SetGiftBoxOpenState(model.FinalRewardClaimed());
    // Alpha 0 alone would leave an invisible button that still catches taps, so its raycasts are
    // turned off as well.
    claimButtonCanvasGroup->SetAlpha(0);
    claimButtonCanvasGroup->SetBlocksRaycasts(false);

    state = !winner ? State::NoWinner : isWinnerPlayer ? State::PlayerWon : State::CompetitorWon;
    // The cup takes over the sprite that the winner's lane shows, so the lanes must have their
    // sprites before this call.
    if (winner)
        coffeeCupDonut->SetSprite(winner->AvatarSprite());
    // A win that was already seen skips the drop and goes straight to the gift. A competitor's
    // gift has its own clip without a claim; for the player's, the clip depends on whether the
    // reward was claimed.
    if (!alreadyWon)
        PlayCoffeeCupAnimation(coffeeCupIdleAnim);
    else if (state == State::CompetitorWon)
        PlayCoffeeCupAnimation(coffeeCupShowGiftAnimNoClaim);
    else
        PlayCoffeeCupAnimation(model.FinalRewardClaimed() ? coffeeCupShowGiftAnimOpened : coffeeCupShowGiftAnim);
}

void DadavUvoriCoffeeCup::BindThemeData(const DadavUvoriQuestModel &model, const DadavUvoriThemeData &themeData) {
    coffeeCupBackThemedImage.BindSprite(themeData.coffeeCupBackSprite.Get());
    coffeeCupFrontThemedImage.BindSprite(themeData.coffeeCupFrontSprite.Get());
    // Follows the choice made for the lanes, so that the doughnut looks the same in the cup. With
    // no winner the repaint sprite is bound too.
    donutThemedImage.BindSprite(state == State::PlayerWon ? model.GetDataFromTaskIndex(themeData.donutSprites).Get()
                                                          : dadavUvoriSharedAssets->CurrentRepaintDonutSprite(model));
}

void DadavUvoriCoffeeCup::PlayLaneChangeTween(Transform &destination, int32_t direction) {
    // Both directions need a motion group, 0 and 1. With fewer the cup jumps to its place, and the
    // follow-up is called here because no tween will end.
    if (!coffeeCupTweener || coffeeCupTweener->motionGroups.size() < 2) {
        GetTransform()->SetPosition(destination.Position());
        return OnCoffeeCupMoveComplete();
    }
    MotionGroup &group = coffeeCupTweener->motionGroups[size_t(direction)];
    // The destination is set before the two updates that take the group, and the tween starts
    // last.
    group.groupDestination = &destination;
    MotionController::UpdateDestination(group);
    MotionController::UpdateTargets(group);
    coffeeCupTweener->TweenSingleMotionGroup(direction);
}

// Listed in Describe, so content can call it by name; the code calls it directly when the cup has
// no tween to play. Without a winner the current clip goes on.
void DadavUvoriCoffeeCup::OnCoffeeCupMoveComplete() const {
    if (HasWinner())
        PlayCoffeeCupAnimation(state == State::PlayerWon ? coffeeCupWinAnim : coffeeCupLoseAnim);
}

void DadavUvoriCoffeeCup::SetGiftBoxOpenState(bool open) const {
    giftBoxOpen->Host()->SetActive(open);
    giftBoxClosed->Host()->SetActive(!open);
}

void DadavUvoriCoffeeCup::PlayCoffeeCupAnimation(const Ref<AnimationClip> &clip) const {
    if (!coffeeCupAnimation || !clip)
        return;
    coffeeCupAnimation->Stop();
    coffeeCupAnimation->Play(clip->Name());
}

// --- The track ---

void DadavUvoriPlayerManager::OnStart() {
    // All lanes report to the same method, since it is not known which of them will roll or stop
    // first.
    for (const Ref<DadavUvoriPlayerProgression> &lane : players)
        lane->AddTweenEndCallback(Delegate(this, &DadavUvoriPlayerManager::TryPlayCoffeeCupTween));
}

// Switches on the first `count` parts and switches off the rest: with 5 parts and a count of 3,
// indices 0 to 2 are active. objectOf finds a part's scene object, as the lists hold different
// types.
static void ActivateFirst(const auto &parts, size_t count, const auto &objectOf) {
    for (size_t i = 0; i < parts.size(); ++i)
        objectOf(parts[i])->SetActive(i < count);
}
static void LayOut(const Ref<LayoutGroup> &group) {
    if (group)
        Layout::RebuildImmediately(group->GetRectTransform());
}

void DadavUvoriPlayerManager::Setup(DadavUvoriQuestModel *model, DadavUvoriPopup &popup) {
    dadavUvoriModel = model;
    // A null model is stored all the same, which keeps TryPlayCoffeeCupTween idle. Without lanes
    // there is no place for the player.
    if (!model || players.empty())
        return;
    coffeeCupTweenHandled = false;
    LayOut(playerLayoutGroup);
    const Leader leader = SetupLanes();
    targetCoffeeCupLane = leader.lane;
    winner = leader.score >= model->Goal() ? players[size_t(leader.lane)].Get() : nullptr;
    // Equal scores mean the win was shown before. With a goal of 10, going from 8 to 10 is a new
    // win, while 10 to 10 is an old one, so the lane's doughnut is hidden at once.
    const bool alreadyWon = winner && leader.previous == leader.score;
    if (alreadyWon)
        winner->SetPreWinState(false);

    // The extra lane is the player's, who is not among the bots: 4 bots make 5 lanes.
    const size_t lanes = model->LeaderboardBots().size() + 1;
    ActivateFirst(laneDividers, lanes, [](const Ref<SceneObject> &divider) { return divider.Get(); });
    ActivateFirst(laneEndLocations, lanes, [](const Ref<Transform> &end) { return end->Host(); });
    // The active objects have changed since the first layout, so the groups are laid out again
    // before the cup reads the position of its lane's end.
    LayOut(playerLayoutGroup);
    LayOut(laneEndLayoutGroup);

    // The marker stands for a cup not yet placed, which starts at the leader without a move.
    // Otherwise it starts in its last lane, so that the player sees it change.
    if (model->CurrentCoffeeCupLane == DadavUvoriQuestModel::uninitializedUITrackingNumber)
        model->CurrentCoffeeCupLane = targetCoffeeCupLane;
    coffeeCup->Setup(*model, LaneEnd(model->CurrentCoffeeCupLane), winner.Get(), leader.lane == 0, alreadyWon);
    AddOnce(coffeeCup->OnClaim, {&popup, &DadavUvoriPopup::Claim});
}

// Fills the lanes with the players and their scores, and returns the leader. Among equal scores the first lane leads.
DadavUvoriPlayerManager::Leader DadavUvoriPlayerManager::SetupLanes() {
    DadavUvoriPlayerProgression &player = *players.front();
    Leader leader;
    leader.score = dadavUvoriModel->Streak();
    // Previous scores are kept by lane number, and 0 is the player.
    leader.previous = dadavUvoriModel->GetPreviousScore(0, leader.score);
    player.SetScore(leader.previous, leader.score, dadavUvoriModel->Goal());
    player.Icon().SetupWithLocalPlayer();
    player.SetAvatarSprite(dadavUvoriSharedAssets->CurrentDonutSprite(*dadavUvoriModel));
    player.SetPreWinState(true);
    // Runs over lanes without a bot too, so that SetupBotLane can switch them off.
    for (size_t lane = 1; lane < players.size(); ++lane)
        SetupBotLane(lane, leader);
    return leader;
}

void DadavUvoriPlayerManager::SetupBotLane(size_t lane, Leader &leader) const {
    DadavUvoriPlayerProgression &rival = *players[lane];
    const auto &bots = dadavUvoriModel->LeaderboardBots();
    // Lane n belongs to bots[n - 1]. With 3 bots, lanes 1 to 3 are shown, and lane 4 is hidden and
    // left before bots is indexed.
    rival.Host()->SetActive(lane <= bots.size());
    if (lane > bots.size())
        return;
    const DadavUvoriLeaderboardBot &bot = bots[lane - 1];
    rival.Icon().SetupWithBotProfileId(bot.Id);
    // The whole number serves for the position, the label and the lead, so a bot at 9.8 has not
    // reached a goal of 10.
    const int32_t score = bot.CurrentScoreRoundedDown();
    const int32_t previous = dadavUvoriModel->GetPreviousScore(int32_t(lane), score);
    rival.SetScore(previous, score, dadavUvoriModel->Goal());
    if (score > leader.score)
        leader = {int32_t(lane), previous, score};
    // Brings back a doughnut hidden by an earlier win. Setup hides the winner's again afterwards
    // if that win is old.
    rival.SetPreWinState(true);
    rival.SetAvatarSprite(dadavUvoriModel->DonutDuelEnabled()
                              ? plainDonutSprite.Get()
                              : dadavUvoriSharedAssets->CurrentRepaintDonutSprite(*dadavUvoriModel));
}

void DadavUvoriPlayerManager::BindThemeData(const DadavUvoriQuestModel &model,
                                            const DadavUvoriThemeData &themeData) const {
    coffeeCup->BindThemeData(model, themeData);
    for (size_t lane = 0; lane < players.size(); ++lane)
        if (lane == 0 || players[lane]->Host()->IsActiveSelf())
            players[lane]->BindThemeData(model, themeData, lane == 0);
}

void DadavUvoriPlayerManager::PlayProgressAnimations() const {
    for (const Ref<DadavUvoriPlayerProgression> &lane : players)
        lane->PlayTween();
}

Transform &DadavUvoriPlayerManager::LaneEnd(int32_t laneIndex) const {
    // The lane may come from the model and exceed the list: 7 with five ends gives index 4. The
    // list must have at least one end.
    return *laneEndLocations.at(size_t(std::clamp(laneIndex, 0, int32_t(laneEndLocations.size()) - 1)));
}

void DadavUvoriPlayerManager::OnMatchWon() const {
    if (winner)
        winner->SetPreWinState(false);
}

// Called when a player's doughnut has moved along its lane. The first call sends the cup to the leader's lane.
void DadavUvoriPlayerManager::TryPlayCoffeeCupTween() {
    if (coffeeCupTweenHandled || !dadavUvoriModel)
        return;
    // The new lane is stored before the cup arrives, so a later Setup starts there even if the
    // move is cut short.
    const int32_t from = std::exchange(dadavUvoriModel->CurrentCoffeeCupLane, targetCoffeeCupLane);
    // Stays false if the cup neither moves nor has a winner, since nothing was played then.
    // Otherwise the ends of other lanes' tweens must not start the clip or the move again.
    coffeeCupTweenHandled = from != targetCoffeeCupLane || coffeeCup->HasWinner();
    if (from != targetCoffeeCupLane)
        coffeeCup->PlayLaneChangeTween(LaneEnd(targetCoffeeCupLane), targetCoffeeCupLane < from ? 1 : 0);
    else
        coffeeCup->OnCoffeeCupMoveComplete();
}

void DadavUvoriPlayerProgression::Describe(TypeDescription<DadavUvoriPlayerProgression> type) {
    using Self = DadavUvoriPlayerProgression;
    type.Base<Component>()
        .Fields<&Self::scoreText, &Self::PlayerIcon, &Self::avatarImage, &Self::dadavUvoriSharedAssets,
                &Self::minPosition, &Self::maxPosition, &Self::tweener, &Self::tweenDestination,
                &Self::avatarCanvasGroup, &Self::avatarThemedImage>()
        .Methods<&Self::UpdateScoreText, &Self::SetPreWinState>()
        .Method<&Self::OnTweenEnd>("OnTweenEnd");
}
void DadavUvoriCoffeeCup::Describe(TypeDescription<DadavUvoriCoffeeCup> type) {
    using Self = DadavUvoriCoffeeCup;
    type.Base<Component>()
        .Fields<&Self::coffeeCupTweener, &Self::coffeeCupAnimation, &Self::coffeeCupIdleAnim, &Self::coffeeCupLoseAnim,
                &Self::coffeeCupWinAnim, &Self::coffeeCupShowGiftAnim, &Self::coffeeCupShowGiftAnimNoClaim,
                &Self::coffeeCupShowGiftAnimOpened, &Self::coffeeCupDonut, &Self::coffeeCupFrontImage,
                &Self::coffeeCupBackImage, &Self::defaultCoffeeCupFrontSprite, &Self::defaultCoffeeCupBackSprite,
                &Self::donutDuelCoffeeCupFrontSprite, &Self::donutDuelCoffeeCupBackSprite, &Self::giftBoxClosed,
                &Self::giftBoxOpen, &Self::claimButtonCanvasGroup, &Self::dadavUvoriSharedAssets,
                &Self::coffeeCupFrontThemedImage, &Self::coffeeCupBackThemedImage, &Self::donutThemedImage>()
        .Methods<&Self::OnCoffeeCupMoveComplete, &Self::OnClaimButton>();
}
void DadavUvoriPlayerManager::Describe(TypeDescription<DadavUvoriPlayerManager> type) {
    using Self = DadavUvoriPlayerManager;
    type.Base<Component>()
        .Fields<&Self::dadavUvoriSharedAssets, &Self::playerLayoutGroup, &Self::players, &Self::laneDividers,
                &Self::laneEndLayoutGroup, &Self::laneEndLocations, &Self::coffeeCup, &Self::plainDonutSprite>()
        .Methods<&Self::OnMatchWon>();
}
DESCRIBED_TYPE(DadavUvoriPlayerProgression, "Tarrowby.DadavUvoriPlayerProgression")
DESCRIBED_TYPE(DadavUvoriCoffeeCup, "Tarrowby.DadavUvoriCoffeeCup")
DESCRIBED_TYPE(DadavUvoriPlayerManager, "Tarrowby.DadavUvoriPlayerManager")

}
