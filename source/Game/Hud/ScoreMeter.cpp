/*
 * Turns the score of a level into what the player sees: a bar with star marks during a tier
 * challenge, a row of stars after the level, and labels with a number. The bar listens to
 * GameScore from Bind until Unbind, and each change moves the fill and, while a star event is
 * active, announces newly earned stars. Both steps compare with the value kept from the previous
 * change, so Reset has to clear those values before another level is scored. The stars and labels
 * do not follow the score: they read it when they are bound.
 */
#include "Game/Hud/ScoreMeter.h"

#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/LiveEvents/StarBiscuits/IStarBiscaneQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

// Looked up again on each call, so no reference to a module outlives its use. The level manager
// and its GameScore module must exist.
GameScore &Score() { return *Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<GameScore>(); }

ILevelDataPayload &ScoredLevel() { return *Norvex::ServiceRef<ILevelDataPayload>(); }

bool IsTierChallenge() { return Norvex::ServiceRef<ILevelProgressionManager>()->Type() == WorldType::TIER_CHALLENGE; }

// False without a quest manager, without such a quest, or while the quest is not active. Only the
// first quest of this type is asked.
bool AreStarsCollected() {
    const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
    const auto *event = quests ? quests->GetFirst<IStarBiscaneQuestModel>() : nullptr;
    return event && event->IsActive();
}

}

// --- The bar ---

void InLevelScoreMeterUpdater::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Kept in the order of starMarkers, so that one index finds both a marker and its effect.
    for (const Ref<RectTransform> &marker : starMarkers)
        starMarkerParticles.emplace_back(marker->GetComponentInChildren<ParticleSystem>(true));
    // Reset puts the image back here, so the position is taken before anything moves it.
    recipePos = recipeImage->GetTransform()->LocalPosition();
    const auto keep = [this](const Ref<Sprite> &sprite) { recipeBakingChallengeSprites.push_back(sprite); };
    for (const WeakReference &recipe : bakingChallengeRecipeSprites)
        Services::Asset()->Load<Sprite>(recipe)->WithValue({this, keep});
}

void InLevelScoreMeterUpdater::Bind() {
    // Also removes the listener of an earlier Bind, so binding twice in a row does not report each
    // change twice.
    Reset();
    const bool isShown = IsTierChallenge();
    bakeImageOffset->SetActive(isShown);
    starBackground->SetActive(isShown);
    if (!isShown)
        return;
    const LevelDefinition *level = ScoredLevel().GetLevelDefinition();
    // Must be set before UpdateFromTarget, which compares the score with these thresholds. Without
    // a level the list is empty: the bar stays at 0 and no marker is placed.
    thresholds = level ? level->modelPrototype.scores : std::vector<int32_t>();
    Score().AddListener(Delegate(this, &InLevelScoreMeterUpdater::UpdateFromTarget));
    // Shows the present score now instead of waiting for the next change.
    UpdateFromTarget(Score());
    PlaceMarkers();
    ResetMarkers();
}

void InLevelScoreMeterUpdater::Unbind() {
    Reset();
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    if (!IsTierChallenge() || !levels->GetModule<LevelStateManager>()->IsLevelLoaded())
        return;
    // Without a level to give thresholds, all markers wait in the middle of the bar.
    for (size_t i = 0; i < starMarkers.size(); ++i)
        PlaceMarker(i, 0.5f);
    ResetMarkers();
}

void InLevelScoreMeterUpdater::Reset() {
    Score().RemoveListener(Delegate(this, &InLevelScoreMeterUpdater::UpdateFromTarget));
    // With both at 0, a star of the next level counts as newly reached even if the last level had
    // reached it too.
    starsEarned = lastScoreUpdateValue = 0;
    recipeImage->GetTransform()->SetLocalPosition(recipePos);
    recipeImage->GetTransform()->SetLocalScale(Vector3::One);
}

int32_t InLevelScoreMeterUpdater::CalculateStarsEarned(int32_t score) const {
    const LevelDefinition *level = ScoredLevel().GetLevelDefinition();
    return level ? level->modelPrototype.GetStarsWithScore(score) : 0;
}

// The argument is not used, as the score is read from the module. GetUIValue is the score on
// display, while the popup after the level uses GetValue.
void InLevelScoreMeterUpdater::UpdateFromTarget(Norvex::Observable &) {
    UpdateBar(Score().GetUIValue());
    if (AreStarsCollected())
        UpdateStarDisplay(Score().GetUIValue());
}

void InLevelScoreMeterUpdater::UpdateBar(int32_t score) {
    const size_t stars = std::min(thresholds.size(), starMarkers.size());
    for (size_t i = 0; i < stars; ++i) {
        // Lets a star through only in the update that crosses its threshold. With thresholds 1000,
        // 2000 and 3000, a step from 900 to 2100 plays the first and second star, and a later step
        // to 2200 plays none.
        if (score < thresholds[i] || lastScoreUpdateValue >= thresholds[i])
            continue;
        // There may be fewer sounds than stars; a star without one still plays its effect.
        if (i < starSoundDefinitions.size())
            Services::Sound()->PlaySound(starSoundDefinitions[i].Get());
        starMarkerParticles[i]->Play();
    }
    const int32_t full = stars > 0 ? thresholds[stars - 1] : 0;
    // The last marked star is the full bar: 2100 of 3000 fills 0.7, and 3500 stays at 1. A
    // threshold of 0 gives an empty bar instead of a division by zero.
    progressBarFill->SetFillAmount(full > 0 ? std::min(1.0f, float(score) / float(full)) : 0);
    lastScoreUpdateValue = score;
}

void InLevelScoreMeterUpdater::UpdateStarDisplay(int32_t score) {
    // A level may grant more stars than there are markers, so the count is capped to them.
    const int32_t stars = std::min(CalculateStarsEarned(score), int32_t(starMarkers.size()));
    const int32_t before = std::exchange(starsEarned, stars);
    if (stars == before)
        return;
    // Only a rise is announced; a fall just redraws the stars. A jump from 1 to 3 stars sends a
    // single event with both counts, and receivers work out the difference.
    if (stars > before) {
        StarCountChanged event;
        event.OldValue = before;
        event.NewValue = stars;
        for (const Ref<ParticleSystem> &effect : starMarkerParticles)
            event.Transforms.emplace_back(effect->GetTransform());
        event.Doober = starDoober;
        Services::Event()->Dispatch(event);
    }
    // Earned stars lose their effect and get the plain picture, while those still to be earned
    // keep playing.
    PlayEffectsFrom(size_t(stars));
    ShowPlainStars(size_t(stars));
}

void InLevelScoreMeterUpdater::PlaceMarkers() const {
    const size_t stars = std::min(thresholds.size(), starMarkers.size());
    // Thresholds of 1000, 2000 and 4000 put the first two markers at 0.25 and 0.5. The divisor is
    // at least 1, so a last threshold of 0 does no harm.
    for (size_t i = 0; i + 1 < stars; ++i)
        PlaceMarker(i, float(thresholds[i]) / float(std::max(1, thresholds.back())));
    if (stars > 0)
        PlaceMarker(stars - 1, 1, thirdStarOffset);
}

// Places a star's marker by its anchors, since a layout may give the bar its width later.
void InLevelScoreMeterUpdater::PlaceMarker(size_t index, float part, float offset) const {
    // Equal left and right anchors pin the marker to a fraction of its parent's width. The
    // vertical values are read back and kept, and a positive offset moves the marker to the left.
    RectTransform &marker = *starMarkers[index];
    marker.SetAnchorMin({part, marker.AnchorMin().y});
    marker.SetAnchorMax({part, marker.AnchorMax().y});
    marker.SetAnchoredPosition({-offset, marker.AnchoredPosition().y});
}

void InLevelScoreMeterUpdater::ResetMarkers() {
    for (const Ref<ParticleSystem> &effect : starMarkerParticles)
        effect->Main().loops = false;
    // Without an event, the index is past the last star, so all effects stop. With one, only the
    // stars not yet earned play.
    PlayEffectsFrom(AreStarsCollected() ? size_t(CalculateStarsEarned(Score().GetUIValue())) : starMarkers.size());
    ShowPlainStars(starMarkerImages.size());
}

void InLevelScoreMeterUpdater::PlayEffectsFrom(size_t first) const {
    for (size_t i = 0; i < starMarkerParticles.size(); ++i) {
        // Asks IsPlaying first, so that an effect which already runs is not started again.
        ParticleSystem &effect = *starMarkerParticles[i];
        if (i < first && effect.IsPlaying())
            effect.Stop();
        else if (i >= first && !effect.IsPlaying())
            effect.Play();
    }
}

void InLevelScoreMeterUpdater::ShowPlainStars(size_t count) {
    const auto show = [this, count](const Ref<Sprite> &star) {
        // Runs when the picture has loaded, with the count of the call that asked for it. If there
        // is no picture, the stars turn black.
        for (size_t i = 0; i < std::min(count, starMarkerImages.size()); ++i)
            starMarkerImages[i]->SetSprite(star ? star.Get() : BlackSprite());
    };
    // The list needs at least two entries, as at() throws otherwise.
    Services::Asset()->Load<Sprite>(starReferenceGuids.at(1))->WithValue({this, show});
}

// Made on first use and then kept. The texture is declared before the sprite, so it is destroyed
// after the sprite that draws from it.
Sprite *InLevelScoreMeterUpdater::BlackSprite() {
    if (!blackSprite) {
        blackTexture = Texture2D::Create(1, 1);
        blackTexture->SetPixel(0, 0, Color::Black);
        blackTexture->Apply();
        blackSprite = Sprite::Create(blackTexture.get(), {0, 0, 1, 1});
    }
    return blackSprite.get();
}

// --- The stars ---

void PostLevelStarBinder::OnCreated() {
    // Hides the stars and clears the sound count, so that nothing shows before the first Bind.
    Unbind();
    AbstractBindableComponent::OnCreated();
}

void PostLevelStarBinder::Bind() {
    // The level definition must be present here, as it is used without a check.
    ShowStars(ScoredLevel().GetLevelDefinition()->modelPrototype.GetStarsWithScore(Score().GetValue()));
}

void PostLevelStarBinder::ShowStars(int32_t count) {
    // Refilled on each Bind. With 2 stars earned, the first two calls of PlayDefinition are heard
    // and a third is dropped.
    soundsToPlay = count;
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i]->SetActive(static_cast<int32_t>(i) < count);
}

void PostLevelStarBinder::PlayDefinition(Norvex::SoundDefinition *definition) {
    if (soundsToPlay < 1)
        return;
    --soundsToPlay;
    Norvex::PlaySoundEvent event;
    event.Definition = definition;
    Services::Event()->Dispatch(event);
}

// --- Texts ---

void ScoreTextBinder::OnCreated() {
    // Taken before the first Bind replaces the text: the pattern with its placeholder would be
    // lost, and later scores could not be filled in.
    defaultText = textMesh->Text();
    AbstractBindableComponent::OnCreated();
}

// Score() is the virtual method here, not the free function above, so each subclass chooses its
// number.
void ScoreTextBinder::Bind() { textMesh->SetText(Format(defaultText, Score())); }

void BestLevelScoreTextBinder::OnCreated() {
    ScoreTextBinder::OnCreated();
    // Hidden until a level is entered, as only then can it be told whether that level was won before.
    textMesh->SetEnabled(false);
    Services::Event()->AddEventHandler<EnteringLevel>(this, &BestLevelScoreTextBinder::OnEnteringLevel);
}

int32_t BestLevelScoreTextBinder::Score() const {
    const auto progression = Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    return progression->Levels()[ScoredLevel().CurrentLevel()].Score();
}

// The qualified name is needed, as a plain Score() would call this method again without end.
int32_t CurrentLevelScoreTextBinder::Score() const { return Tarrowby::Score().GetValue(); }

// --- Descriptions ---

void InLevelScoreMeterUpdater::Describe(TypeDescription<InLevelScoreMeterUpdater> type) {
    using Self = InLevelScoreMeterUpdater;
    // Lists only the members that are set from outside; effects, thresholds and counts are filled
    // in at run time.
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::progressBarFill, &Self::starMarkers, &Self::starMarkerImages, &Self::starReferenceGuids,
                &Self::thirdStarOffset, &Self::starSoundDefinitions, &Self::starDoober, &Self::starBackground,
                &Self::bakeImageOffset, &Self::recipeImage, &Self::bakingChallengeRecipeSprites>();
}
void PostLevelStarBinder::Describe(TypeDescription<PostLevelStarBinder> type) {
    using Self = PostLevelStarBinder;
    // PlayDefinition is listed because its caller is the animation.
    type.Base<AbstractBindableComponent>().Fields<&Self::stars>().Methods<&Self::PlayDefinition>();
}
void ScoreTextBinder::Describe(TypeDescription<ScoreTextBinder> type) {
    type.Base<AbstractBindableComponent>().Fields<&ScoreTextBinder::textMesh>();
}
void BestLevelScoreTextBinder::Describe(TypeDescription<BestLevelScoreTextBinder> type) {
    type.Base<ScoreTextBinder>();
}
void CurrentLevelScoreTextBinder::Describe(TypeDescription<CurrentLevelScoreTextBinder> type) {
    type.Base<ScoreTextBinder>();
}
DESCRIBED_TYPE(InLevelScoreMeterUpdater, "Tarrowby.UI.Components.InLevelScoreMeterUpdater")
DESCRIBED_TYPE(PostLevelStarBinder, "Tarrowby.UI.Components.PostLevelStarBinder")
DESCRIBED_TYPE(ScoreTextBinder, "Tarrowby.UI.Components.ScoreTextBinder")
DESCRIBED_TYPE(BestLevelScoreTextBinder, "Tarrowby.UI.Components.BestLevelScoreTextBinder")
DESCRIBED_TYPE(CurrentLevelScoreTextBinder, "Tarrowby.UI.Components.CurrentLevelScoreTextBinder")

}
