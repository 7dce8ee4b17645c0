/*
 * Shows one player's row in a competition's ranking and animates its score. Initialize fills the
 * row with the score and place from before the update, prevData. ProcessProgressAnimation then
 * counts up to the score in curData, and SetStanding changes the place. Place, prize picture and
 * help button depend on each other through currentRank and IsEligible. The optional observer is
 * told of the gain and of the start and end of the counting.
 */
#include "Game/EventKit/Contests/PVPLeaderboardItem.h"

#include "Game/Debug/IDebugService.h"
#include "Game/Profile/IPlayerWidgets.h"

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

using namespace Norvex;

// An index outside the list hides the image's whole object. With three sprites, rank 3 (index 2)
// shows the last one, while rank 4 and the unknown rank 0 (index -1) show none.
static void ShowSprite(const Ref<Image> &image, const std::vector<Ref<Sprite>> &sprites, int32_t index) {
    if (!image)
        return;
    const bool isThere = index >= 0 && size_t(index) < sprites.size();
    image->Host()->SetActive(isThere);
    if (isThere)
        image->SetSprite(sprites[size_t(index)].Get());
}
static void Switch(const Ref<SceneObject> &object, bool isOn) {
    if (object)
        object->SetActive(isOn);
}

void PVPLeaderboardItem::Initialize(const IBasicPVPModel::ItemData &row, Sprite *goal, bool disablesGoalAnim,
                                    IPVPLeaderboardItemAnimObserver *observer) {
    // A count still running for the former row compares with itemData, which is replaced next, so
    // it has to stop first.
    counting.Stop();
    itemData = row;
    disableItemGoalAnim = disablesGoalAnim;
    animObserver = observer;
    progressModel = std::make_shared<TweenedValueModel>(row.curData.progress, 1.f);
    // Sets the shown score back to the old one. For a row that went from 40 to 55, the label
    // starts at 40 and the observer is told a gain of 15.
    progressModel->SetUIValue(row.prevData.progress);
    progressUpdater->SetTarget(progressModel.get());
    if (observer)
        observer->SetProgressCount(row.curData.progress - row.prevData.progress);
    AssignGoalSprite(goal);
    if (happyHourImage)
        happyHourImage->Host()->SetActive(false);
    if (backgroundImage)
        backgroundImage->SetSprite((IsLocalPlayer() ? localPlayerBackground : otherPlayerBackground).Get());
    if (progressBackgroundImage)
        progressBackgroundImage->SetColor(IsLocalPlayer() ? localPlayerProgressBGColor : otherPlayerProgressBGColor);
    const ServiceRef<IDebugService> debug;
    Switch(botText, row.curData.isBot && debug && debug->Enabled());
    // The row starts at its old place; the new one appears only when SetStanding is called with
    // it.
    SetStanding(row.prevData.position, row.prevData.rank);
    ShowEligibility();
    // A failure while showing the player is logged, and the row falls back to an empty player
    // without a name, so it doesn't stop the caller from filling the rest of the list.
    try {
        ShowPlayer();
    } catch (...) {
        CaughtExceptionLogger::Error<PVPLeaderboardItem>();
        playerIcon->SetupWithEmptyPlayer();
        playerName->SetupWithText("");
    }
}

void PVPLeaderboardItem::AssignGoalSprite(Sprite *sprite) const {
    // Without a sprite, the images keep the picture they have.
    for (const Ref<Image> &image : {goalImage, goalImageAnim})
        if (image && sprite)
            image->SetSprite(sprite);
}

void PVPLeaderboardItem::ShowPlayer() const {
    if (IsLocalPlayer()) {
        playerIcon->SetupWithLocalPlayer();
        playerName->SetupWithLocalPlayer();
    } else if (itemData.curData.playerId.empty()) {
        // A player without an id can't be looked up, so the name comes from the row's own data.
        playerIcon->SetupWithEmptyPlayer();
        playerName->SetupWithText(itemData.curData.Name());
    } else {
        playerIcon->SetupWithPlayerId(itemData.curData.playerId);
        playerName->SetupWithPlayerId(itemData.curData.playerId);
    }
}

void PVPLeaderboardItem::ShowEligibility() const {
    const int32_t eligibleAmount = itemData.curData.rewardEligibleAmount;
    const bool isEligible = IsEligible();
    Switch(eligibilityHelpButton, !isEligible);
    // The bubble starts closed for each new row, even if it was left open before; ToggleHelpBubble
    // opens it.
    Switch(eligibilityHelpBubble, false);
    if (prizeImage)
        prizeImage->SetColor(isEligible ? Color::White : notElibiblePrizeTint);
    if (eligibilityHelpText && !eligibilityHelpString.empty())
        eligibilityHelpText->SetText(Services::Translation()->Translate(eligibilityHelpString, eligibleAmount));
}

void PVPLeaderboardItem::ToggleHelpBubble() {
    Switch(eligibilityHelpBubble, eligibilityHelpBubble && !eligibilityHelpBubble->IsActiveSelf());
}

// --- Place ---

void PVPLeaderboardItem::SetStanding(int32_t position, int32_t rank) {
    currentPosition = position;
    currentRank = rank;
    SetupRankElements();
}

void PVPLeaderboardItem::SetupRankElements() const {
    rankText->SetText(ToText(currentRank));
    ShowSprite(rankImage, rankImages, currentRank - 1);
    ShowSprite(frameImage, frameImages, currentRank - 1);
    const auto *competition = dynamic_cast<const IPVPModel *>(itemData.eventModel);
    const IPVPEvent *event = competition ? competition->PvpEvent() : nullptr;
    if (!event)
        return;
    const std::vector<FinalRewardInfo> &prizes = event->FinalRewards();
    // Covers takes places counted from 0, so rank 1 asks for place 0.
    const auto own = std::ranges::find_if(prizes, [this](const auto &prize) { return prize.Covers(currentRank - 1); });
    // The help button, which tells how many points a prize needs, lies on the prize's picture. So players with too few
    // points have a picture even at a place without a prize.
    const bool showsPrize = own != prizes.end() || !IsEligible();
    const auto last = int32_t(prizeImages.size()) - 1;
    // The prize's index picks its picture, and prizes beyond the last picture share that one. With
    // three pictures, the fifth prize (index 4) shows picture 2. When no prize fits but the help
    // button needs a picture, the index equals the number of prizes and is limited in the same
    // way.
    ShowSprite(prizeImage, prizeImages, showsPrize ? std::min(int32_t(own - prizes.begin()), last) : -1);
}

void PVPLeaderboardItem::PlayRankUpParticles() const {
    if (rankUpParticles)
        rankUpParticles->Play();
}

// --- Score ---

void PVPLeaderboardItem::ProcessProgressAnimation(bool animate, Action onComplete) {
    // Only a gain is counted up. An unchanged or lower score is set at once, and onComplete is
    // then called within this call.
    const int32_t gain = itemData.curData.progress - itemData.prevData.progress;
    if (animate && gain > 0) {
        progressModel->AddUIValue(gain);
        counting = StartRoutine(CountUp(std::move(onComplete)));
        return;
    }
    // The observer hears of the end even without a gain, and here without a start before it, so it
    // can't rely on the two coming in pairs.
    if (animate && animObserver)
        animObserver->OnProgressAnimEnd();
    progressModel->SetUIValue(itemData.curData.progress);
    onComplete();
}

Routine PVPLeaderboardItem::CountUp(Action onComplete) {
    if (animObserver)
        animObserver->OnProgressAnimStart();
    const bool movesGoal = !disableItemGoalAnim;
    if (movesGoal && goalCollectionAnim) {
        goalCollectionAnim->SetWrap(ClipWrap::Loop);
        goalCollectionAnim->Play();
    }
    // Waits until the shown score equals the new one exactly, which the gain added in
    // ProcessProgressAnimation leads to.
    while (progressModel->GetUIValue() != itemData.curData.progress)
        co_await NextFrame();
    // Told as soon as the number stands still. The goal's clips may still run after this, and
    // onComplete waits for them.
    if (animObserver)
        animObserver->OnProgressAnimEnd();
    if (movesGoal) {
        // Lets the clip play to its end.
        if (goalCollectionAnim)
            goalCollectionAnim->SetWrap(ClipWrap::Once);
        // The end clip and the particles follow only after the looping clip has run out, so that
        // the two clips don't overlap.
        while (goalCollectionAnim && goalCollectionAnim->IsPlaying())
            co_await NextFrame();
        if (collectionParticles)
            collectionParticles->Play();
        if (goalCollectionEndAnim)
            goalCollectionEndAnim->Play();
        while (goalCollectionEndAnim && goalCollectionEndAnim->IsPlaying())
            co_await NextFrame();
    }
    onComplete();
}

void PVPLeaderboardItem::CancelAnimations() {
    // Stops the routine before the score jumps to its final value; otherwise the routine would see
    // the score reached and go on to the closing clips.
    counting.Stop();
    // The model is null until the first Initialize, and cancelling is allowed before that.
    if (progressModel)
        progressModel->SetUIValue(itemData.curData.progress);
    for (const Ref<ParticleSystem> &particles : {collectionParticles, rankUpParticles})
        if (particles)
            particles->Stop();
}

void PVPLeaderboardItem::Describe(TypeDescription<PVPLeaderboardItem> type) {
    using Self = PVPLeaderboardItem;
    type.Base<RectComponent>()
        .Fields<&Self::playerIcon, &Self::playerName, &Self::rankText, &Self::botText, &Self::progressUpdater,
                &Self::rankImage, &Self::goalImage, &Self::goalImageAnim, &Self::prizeImage, &Self::happyHourImage,
                &Self::backgroundImage, &Self::progressBackgroundImage, &Self::frameImage, &Self::rankImages,
                &Self::frameImages, &Self::prizeImages, &Self::localPlayerBackground, &Self::otherPlayerBackground,
                &Self::localPlayerProgressBGColor, &Self::otherPlayerProgressBGColor, &Self::goalCollectionAnim,
                &Self::goalCollectionEndAnim, &Self::collectionParticles, &Self::rankUpParticles,
                &Self::eligibilityHelpButton, &Self::eligibilityHelpBubble, &Self::eligibilityHelpText,
                &Self::eligibilityHelpString, &Self::notElibiblePrizeTint>()
        .Methods<&Self::PlayRankUpParticles, &Self::ToggleHelpBubble>();
}
DESCRIBED_TYPE(PVPLeaderboardItem, "Tarrowby.PVPLeaderboardItem")

}
