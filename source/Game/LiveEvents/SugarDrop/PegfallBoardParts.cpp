/*
 * Connects the simulated board with the popup that shows it. The board control creates the board,
 * starts it and releases the chip when the popup asks, and hands the first result of each drop
 * back to the popup. The controls for prizes and tickets listen to the popup's dropChipComplete,
 * not to the board itself. In each control Setup() fetches what Bind() uses and so has to run
 * first, and Unbind() removes the listeners that Bind() added. The pegs are drawn separately, as
 * pictures placed after the board's colliders.
 */
#include "Game/LiveEvents/SugarDrop/PegfallBoardParts.h"

#include "Game/LiveEvents/SugarDrop/PegfallDisk.h"
#include "Game/LiveEvents/SugarDrop/PegfallPopup.h"
#include "Game/LiveEvents/SugarDrop/PegfallQuestModels.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundComponents.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// --- The board ---

void PegfallBoardControl::Setup(IBaseQuestModel *const &data) {
    QuestBindableComponent::Setup(data);
    // The board is created once and used again by later calls of Setup().
    if (!pegfallBoard)
        pegfallBoard = Instantiate(pegfallBoardTemplate);
    // Resets the board, since the popup may have been closed while a chip was falling.
    pegfallBoard->Reset();
    if (!portraitDisk || !landscapeDisk) {
        Services::GetLogger<PegfallBoardControl>().Error(
            "Pegfall Board Control does not have the Disk variables set and cannot initialize!");
        return;
    }
    // The simulated disk lies in the board's own scene, so the popup shows it through these two
    // views, which take it as their leader.
    for (const Ref<LocalConstraint> &view : {portraitDisk, landscapeDisk})
        view->leader = pegfallBoard->DiskTransform();
    pegfallDisk = pegfallBoard->DiskTransform()->GetComponent<PegfallDisk>();
    const auto *const task = dynamic_cast<PegfallTaskQuestModel *>(data);
    const auto *const event = task ? task->MainQuestAs<PegfallEventQuestModel>() : nullptr;
    // Without an event, or with an interval of zero or less, the board keeps its own interval.
    if (event && event->ChipMoveInterval() > 0)
        pegfallBoard->MoveInterval = event->ChipMoveInterval();
}

// Destroys the board, too, which lies in a scene of its own.
void PegfallBoardControl::OnDestroyed() {
    QuestBindableComponent::OnDestroyed();
    // The board may not exist if Setup() never ran. Its own OnDestroyed() unloads the scene.
    if (pegfallBoard)
        Destroy(pegfallBoard->Host());
}

void PegfallBoardControl::Bind() {
    // Setup() has left the board in its Reset state, so activating it starts no routine. The disk
    // begins to move when the popup raises startPegfallBoard.
    pegfallBoard->Host()->SetActive(true);
    pegfallPopup->startPegfallBoard.Add(Delegate(this, &PegfallBoardControl::PrepareForDrop));
    pegfallPopup->dropChip.Add(Delegate(this, &PegfallBoardControl::DropChip));
    pegfallBoard->onGameOver.Add(Delegate(this, &PegfallBoardControl::OnGameOver));
    // The disk's listeners only play sounds, so the game works without them.
    if (!pegfallDisk)
        return;
    pegfallDisk->onDiskCollision.Add(Delegate(this, &PegfallBoardControl::OnDiskCollision));
    pegfallDisk->onDiskTrigger.Add(Delegate(this, &PegfallBoardControl::OnDiskTrigger));
}

void PegfallBoardControl::Unbind() {
    pegfallPopup->startPegfallBoard.Remove(Delegate(this, &PegfallBoardControl::PrepareForDrop));
    pegfallPopup->dropChip.Remove(Delegate(this, &PegfallBoardControl::DropChip));
    if (pegfallDisk) {
        pegfallDisk->onDiskCollision.Remove(Delegate(this, &PegfallBoardControl::OnDiskCollision));
        pegfallDisk->onDiskTrigger.Remove(Delegate(this, &PegfallBoardControl::OnDiskTrigger));
    }
    // The board may be gone before the listeners are removed, so it is checked here.
    if (!pegfallBoard)
        return;
    pegfallBoard->onGameOver.Remove(Delegate(this, &PegfallBoardControl::OnGameOver));
    // Deactivating the board also ends its hovering or its watch for a stuck disk.
    pegfallBoard->Host()->SetActive(false);
}

void PegfallBoardControl::PrepareForDrop() {
    // Lets OnGameOver() pass on a result again.
    dropComplete = false;
    // Play() resets the board as well, but this call makes sure that the disk is at rest while the
    // popup resets its part.
    pegfallBoard->Reset();
    pegfallPopup->ResetBoard();
    pegfallBoard->Play();
}

void PegfallBoardControl::DropChip(int32_t prizeIndex) {
    // The provider can be null, and then the text is not even built.
    if (ILogProvider *const log = Services::GetLogger<PegfallBoardControl>().Info())
        log->Log("drop target: " + ToText(prizeIndex));
    // The chip may land in the mirrored slot, or in another one if no fitting fall was recorded.
    // The slot that OnGameOver() reports can therefore differ from prizeIndex.
    pegfallBoard->DropDiskTo(prizeIndex);
}

// Passes on only the first result of a drop. A stuck chip ends the drop, but may still get loose and hit a slot.
void PegfallBoardControl::OnGameOver(int32_t slot) {
    // The exchange returns the old value: if -1 is followed by slot 4, the first call finds false
    // and passes on -1, and the second finds true and drops the 4.
    if (!std::exchange(dropComplete, true))
        pegfallPopup->OnChipDropComplete(slot);
}

void PegfallBoardControl::OnDiskCollision(const Contact2D &) {
    // Limits how often the noise is played, since a chip can touch several pegs in quick
    // succession. With a delay of 0.1, hits at 2.00, 2.05 and 2.12 seconds sound at 2.00 and 2.12.
    if (!audioControl || FrameTime::SinceStart() < nextTicSoundTime)
        return;
    nextTicSoundTime = FrameTime::SinceStart() + ticDelay;
    audioControl->PlayDefinition(boardHitNoise);
}

void PegfallBoardControl::OnDiskTrigger(Collider2D &) {
    if (audioControl)
        audioControl->PlayDefinition(goalHitNoise);
}

void PegfallPegs::OnCreated() {
    size_t count = 0;
    for (const CircleCollider2D *peg : board->Host()->GetComponentsInChildren<CircleCollider2D>(true)) {
        // A circle with a body of its own is not treated as a peg, and does not use up a picture.
        if (peg->GetComponent<Body2D>())
            continue;
        // The pictures take turns: with 3 of them, the fourth peg gets the first picture again.
        // The list must not be empty, since its size is the divisor.
        Transform &picture = *Instantiate(pictures[count++ % pictures.size()], GetTransform())->GetTransform();
        // The peg's world position becomes a local one, so this object's transform decides where
        // and how large the pegs appear.
        picture.SetLocalPosition(peg->GetTransform()->Position());
        // Scales by the diameter, which fits a picture one unit wide: a radius of 0.25 gives a
        // scale of 0.5.
        picture.SetLocalScale(Vector3::One * (2 * peg->Radius()));
    }
}

// --- The prizes ---

void PegfallViewControl::Setup(IBaseQuestModel *const &data) {
    QuestComponent::Setup(data);
    pegfallTask = dynamic_cast<PegfallTaskQuestModel *>(data);
    pegfallQuest = pegfallTask ? pegfallTask->MainQuestAs<PegfallEventQuestModel>() : nullptr;
    const auto prizes = pegfallQuest ? pegfallQuest->BoardRewards() : std::nullopt;
    // Without rewards the views and buttons stay as they are.
    if (!prizes)
        return;
    const size_t count = rewardViews.size();
    for (size_t i = 0; i < std::min(prizes->size(), count); ++i) {
        SetRewardView(rewardViews[i], (*prizes)[i]);
        // Each prize is shown at both ends of the row, matching the mirrored slots in DropSet.
        // With 9 views and 5 prizes, prize 0 goes to views 0 and 8, and prize 4 to the middle view
        // twice.
        SetRewardView(rewardViews[count - 1 - i], (*prizes)[i]);
    }
    using enum PegfallPopup::PegfallState;
    const PegfallPopup::PegfallState state = pegfallPopup->UIState();
    // Exactly one of the two buttons is shown: play while there is a chip to drop, otherwise
    // continue.
    const bool hasChips = state == FreeCoin || state == PlayOneCoin || state == PlayTwoCoin;
    SetMainContinueButtonEnabled(!hasChips);
    SetPlayGameButtonEnabled(hasChips);
    SetPegfallChipEnabled(false);
    HideTicketsAndGlow();
}

void PegfallViewControl::SetRewardView(RewardView &view, const RewardModel &prize) {
    view.Image->Host()->SetActive(true);
    view.Text->Host()->SetActive(true);
    view.Text->SetText(RewardFormatter::GetRewardAmount(prize, true, false));
    // For a key without a strategy the amount is still shown, but no icon is loaded.
    if (const IRewardStrategy *const strategy = FindRewardStrategy(prize.Key))
        view.icon.Load(view.Image.Get(), strategy->GetAsset(RewardAssetKeys::ICON));
}

void PegfallViewControl::SetMainContinueButtonEnabled(bool isEnabled) { continueButton->Host()->SetActive(isEnabled); }
void PegfallViewControl::SetPlayGameButtonEnabled(bool isEnabled) { playGameButton->SetActive(isEnabled); }
void PegfallViewControl::SetPegfallChipEnabled(bool isEnabled) { pegfallChip->SetActive(isEnabled); }

void PegfallViewControl::HideTicketsAndGlow() {
    for (const Ref<Transform> &mark : {ticketRoot, glowRoot})
        if (mark)
            mark->Host()->SetActive(false);
}

void PegfallViewControl::Bind() {
    HideTicketsAndGlow();
    pegfallPopup->startPegfallBoard.Add(Delegate(this, &PegfallViewControl::PrepareForDrop));
    pegfallPopup->dropChipComplete.Add(Delegate(this, &PegfallViewControl::SetTicketLocation));
    continueButton->Clicked.Add(Delegate(this, &PegfallViewControl::ClosePopup));
    // Both amounts begin equal. A win raises only the goal, and the shown number follows in
    // RatchetTicketCount().
    cachedTicketStartAmount = cachedTicketGoalAmount = pegfallQuest ? pegfallQuest->PegfallTickets() : 0;
    ticketCount->SetText(ToText(cachedTicketStartAmount));
}

void PegfallViewControl::Unbind() {
    pegfallPopup->startPegfallBoard.Remove(Delegate(this, &PegfallViewControl::PrepareForDrop));
    pegfallPopup->dropChipComplete.Remove(Delegate(this, &PegfallViewControl::SetTicketLocation));
    continueButton->Clicked.Remove(Delegate(this, &PegfallViewControl::ClosePopup));
}

void PegfallViewControl::PrepareForDrop() {
    SetPegfallChipEnabled(true);
    HideTicketsAndGlow();
}

void PegfallViewControl::SetTicketLocation(int32_t slot, const RewardModel &prize) {
    HideTicketsAndGlow();
    // With 20 tickets and a prize of 5, the goal becomes 25 while the text still shows 20.
    if (prize.Key == PegfallEventQuestModel::ticketReward && prize.Quantity > 0)
        cachedTicketGoalAmount = cachedTicketStartAmount + prize.Quantity;
    // Stored even for a stuck chip: -1 keeps RewardGlow() from playing the animation of an earlier
    // slot.
    cachedUIRewardIndex = slot;
    // A stuck chip has hit no prize.
    if (!ticketRoot || slot < 0 || size_t(slot) >= rewardViews.size())
        return;
    RewardView &hit = rewardViews[size_t(slot)];
    // The marks are only moved to the prize here, and stay hidden.
    for (const Ref<Transform> &mark : {ticketRoot, glowRoot})
        if (mark)
            mark->SetPosition(hit.Image->GetTransform()->Position());
    // Only prepares the clip, which RewardGlow() plays later.
    hit.Animation->AddClip(imageGlow.Get());
    hit.Animation->SetDefaultClip(imageGlow.Get());
}

void PegfallViewControl::RewardGlow() {
    if (cachedUIRewardIndex >= 0 && size_t(cachedUIRewardIndex) < rewardViews.size())
        rewardViews[size_t(cachedUIRewardIndex)].Animation->Play();
}

void PegfallViewControl::RatchetTicketCount() {
    // Takes over the goal as the new start, so a second call changes nothing and the next win is
    // added to the right number.
    cachedTicketStartAmount = cachedTicketGoalAmount;
    ticketCount->SetText(ToText(cachedTicketStartAmount));
}

void PegfallViewControl::ClosePopup() { pegfallPopup->Close(); }

// --- The number of tickets ---

void PegfallInfoControl::Setup(IBaseQuestModel *const &data) {
    QuestComponent::Setup(data);
    const auto *const task = dynamic_cast<PegfallTaskQuestModel *>(data);
    pegfallQuest = task ? task->MainQuestAs<PegfallEventQuestModel>() : nullptr;
    ShowTickets();
}

void PegfallInfoControl::Bind() {
    pegfallPopup->dropChipComplete.Add(Delegate(this, &PegfallInfoControl::SetTicketLocation));
}
void PegfallInfoControl::Unbind() {
    pegfallPopup->dropChipComplete.Remove(Delegate(this, &PegfallInfoControl::SetTicketLocation));
}

void PegfallInfoControl::ShowTickets() {
    // Reads the number from the quest instead of adding the prize. It therefore shows a win only
    // if the quest has been credited before dropChipComplete is raised.
    if (pegfallQuest)
        ticketText->SetText(ToText(pegfallQuest->MilestoneRewardCurrency()));
}

void PegfallInfoControl::SetTicketLocation(int32_t, const RewardModel &prize) {
    // Other prizes do not change the number of tickets.
    if (prize.Key == PegfallEventQuestModel::ticketReward)
        ShowTickets();
}

void PegfallBoardControl::Describe(TypeDescription<PegfallBoardControl> type) {
    using Self = PegfallBoardControl;
    // The board, its disk and the state of a drop are not described, since they are set while the
    // popup is in use.
    type.Base<QuestBindableComponent>()
        .Fields<&Self::pegfallPopup, &Self::pegfallBoardTemplate, &Self::portraitDisk, &Self::landscapeDisk,
                &Self::ticDelay, &Self::audioControl, &Self::boardHitNoise, &Self::goalHitNoise>();
}
DESCRIBED_TYPE(PegfallBoardControl, "Tarrowby.PegfallBoardControl")

void PegfallPegs::Describe(TypeDescription<PegfallPegs> type) {
    type.Base<Component>().Fields<&PegfallPegs::board, &PegfallPegs::pictures>();
}
DESCRIBED_TYPE(PegfallPegs, "Tarrowby.PegfallPegs")

void PegfallViewControl::RewardView::Describe(TypeDescription<RewardView> type) {
    // The icon is left out, because SetRewardView() loads it from the prize.
    type.Fields<&RewardView::Animation, &RewardView::Image, &RewardView::Text>();
}
void PegfallViewControl::Describe(TypeDescription<PegfallViewControl> type) {
    using Self = PegfallViewControl;
    // The listed methods can be reached through the type description, so a change to their names
    // or parameters affects more than the calls in code.
    type.Base<QuestComponent>()
        .Fields<&Self::continueButton, &Self::playGameButton, &Self::pegfallPopup, &Self::rewardViews,
                &Self::ticketRoot, &Self::glowRoot, &Self::pegfallChip, &Self::imageGlow, &Self::ticketCount>()
        .Methods<&Self::RewardGlow, &Self::RatchetTicketCount, &Self::SetPegfallChipEnabled>();
}
DESCRIBED_TYPE(PegfallViewControl, "Tarrowby.PegfallViewControl")

void PegfallInfoControl::Describe(TypeDescription<PegfallInfoControl> type) {
    type.Base<QuestComponent>().Fields<&PegfallInfoControl::pegfallPopup, &PegfallInfoControl::ticketText>();
}
DESCRIBED_TYPE(PegfallInfoControl, "Tarrowby.PegfallInfoControl")

}
