/*
 * Draws the cake of the tier challenge from the state of the active run, and shows or hides the
 * prizes beside it. The cake component walks its tiers from the lowest and tells each one to look
 * won or to carry a difficulty badge; the tiers themselves only switch images. A cake update event
 * redraws the cake, while the start of a run clears both cake and prizes. UpdateCake never takes a
 * won tier back, so a fresh start depends on DeActivate.
 */
#include "Game/LiveEvents/TallCake/TierChallengeCake.h"

#include "Game/EventKit/Quests/GameActiveQuestHelper.h"
#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;

// --- A tier ---

static void ShowPart(const Ref<Image> &part, bool isShown = true) { part->Host()->SetActive(isShown); }

// Changes badge colour and outline together, so the two can't disagree about which tier is next.
void TierChallengeCakeTierComponent::Mark(bool isNext) {
    badge->SetColor(isNext ? badgeActiveColor : badgeInactiveColor);
    outline->SetSprite((isNext ? activeOutline : inactiveOutline).Get());
}

void TierChallengeCakeTierComponent::Activate(int32_t stars) {
    Mark(false);
    cakeObject->SetActive(true);
    ShowPart(icing);
    // Decorations add up: one star gives icing alone, two add the glaze, three the topping as
    // well.
    if (stars >= 2)
        ShowPart(glaze);
    if (stars >= 3)
        ShowPart(topping);
}

void TierChallengeCakeTierComponent::SetNextTier() { Mark(true); }

void TierChallengeCakeTierComponent::SetDifficultyBadge(int32_t, Sprite *difficultySprite) {
    // Without a sprite the badge keeps its old picture and is only hidden.
    if (difficultySprite)
        badge->SetSprite(difficultySprite);
    ShowPart(badge, difficultySprite != nullptr);
}

void TierChallengeCakeTierComponent::DeActivate() {
    Mark(false);
    cakeObject->SetActive(false);
    // Activate only switches decorations on, so these must be switched off here; otherwise a later
    // win with one star would still show the old glaze and topping. The badge stays visible, in
    // its inactive colour.
    ShowPart(topping, false);
    ShowPart(glaze, false);
}

// --- The cake ---

static TierChallengeQuestModel *RunOfCake() {
    // Looked up anew on each call instead of being kept, so callers must expect null when no run
    // is active.
    return GameActiveQuestHelper::GetActiveQuestByType<TierChallengeQuestModel>();
}

void TierChallengeCakeComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<TierChallengeQuestActivatedEvent>(this, &TierChallengeCakeComponent::OnRunBegun);
    events->AddEventHandler<TierChallengeCakeUpdateEvent>(this, &TierChallengeCakeComponent::OnCakeUpdate);
    // The events report only later changes, so the present state is drawn once here.
    UpdateCake(false);
}

void TierChallengeCakeComponent::UpdateCake(bool showNext) {
    const TierChallengeQuestModel *run = RunOfCake();
    if (!run)
        return;
    for (size_t i = 0; i < CakeTiers.size(); ++i) {
        // Tiers count from 1, the vector from 0. With UnlockedLevel() at 3, tiers 1 and 2 are won
        // and tier 3 is previewed if showNext is set; with hasBadges, the tiers left over get
        // badges. A run that was completed before shows all its tiers as won.
        const auto tier = int32_t(i) + 1;
        if (tier < run->UnlockedLevel() || run->PreviouslyCompleted())
            CakeTiers[i]->Activate(std::max(1, run->StarsOf(tier)));
        else if (showNext && tier == run->UnlockedLevel())
            CakeTiers[i]->Activate(3);
        else if (hasBadges) {
            const int32_t difficulty = run->GetTierDifficulty(tier);
            CakeTiers[i]->SetDifficultyBadge(difficulty, DifficultySprite(difficulty));
        }
    }
}

Sprite *TierChallengeCakeComponent::DifficultySprite(int32_t difficulty) const {
    Sprite *found = nullptr;
    for (const LevelDifficultySpriteMapping &mapping : difficultyIconMappings) {
        if (mapping.LevelDifficulty == difficulty)
            found = mapping.Sprite.Get();
    }
    return found;
}

void TierChallengeCakeComponent::OnRunBegun() {
    DeActivate();
    // Carries out the marking that ShowNextTier had to put off. The flag is reset before the call,
    // because ShowNextTier may set it again.
    if (std::exchange(waitsForRun, false))
        ShowNextTier();
}

void TierChallengeCakeComponent::ShowNextTier() {
    if (const TierChallengeQuestModel *run = RunOfCake()) {
        // The unlocked level can lie beyond the cake: with five tiers, a value of 6 marks nothing
        // instead of reading past the end.
        if (const int32_t next = run->UnlockedLevel(); next >= 1 && size_t(next) <= CakeTiers.size())
            CakeTiers[size_t(next) - 1]->SetNextTier();
        return;
    }
    const ServiceRef<IQuestModelManager> quests;
    const auto *entry = quests ? quests->GetFirstActiveQuest<TierChallengeOptInQuestModel>() : nullptr;
    // If the player has opted in, the challenge begins as soon as the servers have told the time.
    waitsForRun = entry && entry->OptedIn() && !ServersTime::IsKnown();
    // This wait is expected, and OnRunBegun makes up for it when the run starts. In any other case
    // a missing run is logged as an error, with the state of the entry quest.
    if (waitsForRun)
        return;
    Services::GetLogger<TierChallengeCakeComponent>().Error(
        "TierChallengeQuestModel is null when UI is calling for tier update. Opt In model is : {0}, OptedIn: {1}, "
        "timeLeft: {2}",
        entry ? "active" : "null", entry && entry->OptedIn(), entry ? ToText(entry->TimeLeft()) : "");
}

void TierChallengeCakeComponent::DeActivate() {
    for (const Ref<TierChallengeCakeTierComponent> &tier : CakeTiers)
        tier->DeActivate();
}

// --- A prize ---

void TierChallengeRewardComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Prizes are cleared by the same event as the cake, so both start a run empty.
    Services::Event()->AddEventHandler<TierChallengeQuestActivatedEvent>(this,
                                                                         &TierChallengeRewardComponent::DeActivate);
}

void TierChallengeRewardComponent::SetReward(float opacity, float scale) const {
    // Only the alpha of the copied colour is replaced, so the image keeps its tint.
    Color color = reward->Color();
    color.a = opacity;
    reward->SetColor(color);
    reward->GetTransform()->SetLocalScale({scale, scale, 1});
    ShowPart(reward);
}

void TierChallengeRewardComponent::Activate() {
    SetReward(1, 1);
    ShowPart(filledBacking);
}
// Dimmed and smaller than an earned prize. The backing isn't touched, so a prize that was earned
// before needs DeActivate first to lose it.
void TierChallengeRewardComponent::ShowNext() { SetReward(0.45f, 0.7f); }
void TierChallengeRewardComponent::DeActivate() {
    ShowPart(reward, false);
    ShowPart(filledBacking, false);
}

void TierChallengeCakeTierComponent::Describe(TypeDescription<TierChallengeCakeTierComponent> type) {
    using Self = TierChallengeCakeTierComponent;
    type.Base<Component>()
        .Fields<&Self::cakeObject, &Self::icing, &Self::glaze, &Self::topping, &Self::badge, &Self::outline,
                &Self::badgeActiveColor, &Self::badgeInactiveColor, &Self::activeOutline, &Self::inactiveOutline>();
}
void TierChallengeCakeComponent::Describe(TypeDescription<TierChallengeCakeComponent> type) {
    using Self = TierChallengeCakeComponent;
    type.Base<AbstractBindableComponent>().Fields<&Self::CakeTiers, &Self::difficultyIconMappings, &Self::hasBadges>();
}
void TierChallengeRewardComponent::Describe(TypeDescription<TierChallengeRewardComponent> type) {
    using Self = TierChallengeRewardComponent;
    type.Base<AbstractBindableComponent>().Fields<&Self::reward, &Self::filledBacking>();
}
DESCRIBED_TYPE(TierChallengeCakeTierComponent, "Tarrowby.TierChallengeCakeTierComponent")
DESCRIBED_TYPE(TierChallengeCakeComponent, "Tarrowby.TierChallengeCakeComponent")
DESCRIBED_TYPE(TierChallengeRewardComponent, "Tarrowby.TierChallengeRewardComponent")

}
