/*
 * Turns a quest's progress into whole tokens and plays them into a bar one at a time. Init works
 * out the count last seen and the tokens still to add, AwardTokensRoutine moves them from one to
 * the other, and OnUpdate lets the drawn number follow the count. The routines wait for that
 * number to catch up, so they need the updates to go on. The group prepares its cards first and
 * then plays them in turn.
 */
#include "Game/Pets/Costumes/PetsTokenCard.h"

#include "Game/Pets/Costumes/CardClips.h"
#include "Game/Pets/Costumes/CostumeLookup.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

// With a capacity of 20, a last progress of 0.75, a completed quest and a new progress of 0.1, the
// card starts at 15 and adds 22 - 15 = 7 tokens: five fill the old bar and two begin the next.
void PetsTokenCard::Init(IPetsTokenSubQuestModel &quest) {
    tokenCapacity = quest.Amount();
    const auto tokens = [&](float progress) { return Math::RoundToInt(progress * float(tokenCapacity)); };
    currentTokenCount = tokens(quest.LastProgress());
    // If the quest was completed since the player last saw it, it has begun again: the new tokens first fill the old
    // bar, then the next one.
    tokenCountToAdd = tokens((quest.PreviouslyCompleted() ? 1.0f : 0.0f) + quest.Progress()) - currentTokenCount;
    ShowReward(quest);
    smoothSliderTokenCount = float(currentTokenCount);
    DrawBar();
    CardClips::ShowStart(*m_CardAnimation, m_CardMoveInClip.Get());
    Host()->SetActive(true);
}

void PetsTokenCard::ShowReward(IPetsTokenSubQuestModel &quest) {
    const Norvex::ServiceRef<Norvex::IRewardFlowManager> flow;
    Norvex::IRewardSource *source = quest.RewardSource();
    // Without the service or a source the list is empty, which leads to the surprise. The list has
    // to outlive the plain pointer that is taken from it below.
    const auto rewards = flow && source ? flow->GetRewards({source}) : Norvex::IRewardFlowManager::RewardList();
    const Norvex::RewardModel *reward = rewards.empty() ? nullptr : rewards.front()->Reward.get();
    // Remembers the template's picture, which stands for a surprise. Rewards replace it, and the popup is used again
    // and again.
    if (!surprise)
        surprise = m_CostumeImage->Sprite();
    // Puts the template's picture back first, so that the picture of an earlier quest's reward
    // does not stay.
    m_CostumeImage->SetSprite(surprise.Get());
    costumeSprite.Load(m_CostumeImage.Get(), reward ? CostumeLookup::PictureOf(*reward) : WeakReference());
    amount->SetText(reward ? CostumeLookup::AmountOf(*reward) : "");
}

void PetsTokenCard::DrawBar() const {
    // A capacity of 0 draws an empty bar instead of dividing by zero. With the default ends, 5 of
    // 20 tokens put the pivot at 0.15 + 0.85 * 0.25 = 0.3625.
    const float filled = tokenCapacity > 0 ? smoothSliderTokenCount / float(tokenCapacity) : 0;
    m_SliderFillTransform->SetPivot({m_SliderMin + (m_SliderMax - m_SliderMin) * filled, 0.5f});
}

void PetsTokenCard::OnUpdate() {
    // The minimum also works downwards: once LevelUp has lowered the count, the bar drops to it at
    // the next update instead of sliding back.
    smoothSliderTokenCount =
        std::min(smoothSliderTokenCount + FrameTime::Delta() * m_SmoothSliderTokensPerSecond, float(currentTokenCount));
    DrawBar();
}

void PetsTokenCard::ShowParticles(bool areShown) const {
    if (tokenParticles)
        tokenParticles->SetActive(areShown);
}

Routine PetsTokenCard::AwardTokensRoutine() {
    // A card without new tokens stays hidden, as the group left it.
    if (tokenCountToAdd == 0)
        co_return;
    Host()->SetActive(true);
    co_await CardClips::PlayToEnd(m_CardAnimation, m_CardMoveInClip);
    while (tokenCountToAdd >= 1) {
        ShowParticles(true);
        co_await CardClips::PlayToEnd(m_TokenEarnAnimation);
        ++currentTokenCount;
        --tokenCountToAdd;
        // Checked after each token, so that the tokens left over go on into the emptied bar.
        if (currentTokenCount >= tokenCapacity)
            co_await LevelUp();
    }
    // The drawn number lags behind the count. Without this wait the card would leave before its
    // last tokens are in the bar.
    co_await WaitWhile([this] { return IsAnimatingSlider(); });
    ShowParticles(false);
    co_await CardClips::PlayToEnd(m_CardAnimation, m_CardMoveOutClip);
    Host()->SetActive(false);
}

Routine PetsTokenCard::LevelUp() {
    // The count still stands at the capacity here, so the wait ends with a bar that is drawn full.
    co_await WaitWhile([this] { return IsAnimatingSlider(); });
    co_await CardClips::PlayToEnd(m_CardAnimation, m_CardLevelClip);
    LevelAwarded.Raise();
    // Comes after the signal, so that listeners still read the full count.
    currentTokenCount -= tokenCapacity;
}

void PetsTokenCard::Describe(TypeDescription<PetsTokenCard> type) {
    using Self = PetsTokenCard;
    type.Base<Component>()
        .Fields<&Self::m_CardAnimation, &Self::m_CardMoveInClip, &Self::m_CardMoveOutClip, &Self::m_CardLevelClip,
                &Self::m_TokenEarnAnimation, &Self::m_CostumeImage, &Self::amount, &Self::tokenType,
                &Self::m_SliderFillTransform, &Self::tokenParticles, &Self::m_SliderMin, &Self::m_SliderMax,
                &Self::m_SmoothSliderTokensPerSecond>();
}
DESCRIBED_TYPE(PetsTokenCard, "Tarrowby.PetsTokenCard")

// --- The group of cards ---

void PetsTokenCardGroup::Init(const std::vector<IPetsTokenSubQuestModel *> &quests) {
    // Cards or quests beyond the shorter list are left out. The pointers must not be null.
    for (size_t i = 0; i < std::min(m_Cards.size(), quests.size()); ++i)
        m_Cards[i]->Init(*quests[i]);
}

Routine PetsTokenCardGroup::AnimateCardsRoutine() {
    // Init leaves its card active, so all of them are hidden before the first one plays.
    for (const Ref<PetsTokenCard> &card : m_Cards)
        card->Host()->SetActive(false);
    for (size_t i = 0; i < m_Cards.size(); ++i)
        co_await m_Cards[i]->AwardTokensRoutine();
}

void PetsTokenCardGroup::Describe(TypeDescription<PetsTokenCardGroup> type) {
    type.Base<CanvasView>().Fields<&PetsTokenCardGroup::m_Cards>();
}
DESCRIBED_TYPE(PetsTokenCardGroup, "Tarrowby.PetsTokenCardGroup")

}
