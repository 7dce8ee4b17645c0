#include "Game/Hud/ScoreMeter.h"

#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

GameScore &Score() { return *Norvex::ServiceRef<MatchGame::ILevelManager>()->GetModule<GameScore>(); }

ILevelDataPayload &ScoredLevel() { return *Norvex::ServiceRef<ILevelDataPayload>(); }

}

// InLevelScoreMeterUpdater

void InLevelScoreMeterUpdater::Bind() {
    Unbind();
    const LevelDefinition *level = ScoredLevel().GetLevelDefinition();
    thresholds = level ? level->modelPrototype.scores : std::vector<int32_t>();
    starsEarned = 0;
    for (const Marker &marker : starMarkers)
        marker.star->SetSprite(starOff.Get());
    PlaceMarkers();
    Score().AddListener(Delegate(this, &InLevelScoreMeterUpdater::OnScoreChanged));
    OnScoreChanged(Score());
}

void InLevelScoreMeterUpdater::Unbind() {
    Score().RemoveListener(Delegate(this, &InLevelScoreMeterUpdater::OnScoreChanged));
}

void InLevelScoreMeterUpdater::OnScoreChanged(Norvex::Observable &) {
    const int32_t score = Score().GetUIValue();
    ShowProgress(score);
    const auto reached = std::upper_bound(thresholds.begin(), thresholds.end(), score) - thresholds.begin();
    const auto stars = static_cast<int32_t>(std::min<size_t>(reached, starMarkers.size()));
    for (int32_t i = stars; i < starsEarned; ++i)
        starMarkers[i].star->SetSprite(starOff.Get());
    for (int32_t i = starsEarned; i < stars; ++i)
        LightUp(i);
    if (stars > starsEarned)
        Announce(stars);
    starsEarned = stars;
}

void InLevelScoreMeterUpdater::PlaceMarkers() const {
    const float width = starMarkerContainer->Width();
    for (size_t i = 0; i < std::min(starMarkers.size(), thresholds.size()); ++i) {
        const bool isLast = i + 1 == thresholds.size();
        RectTransform *place = starMarkers[i].star->GetRectTransform();
        place->SetAnchoredPosition({isLast ? width - thirdStarOffset : width * thresholds[i] / thresholds.back(),
                                    place->AnchoredPosition().y});
    }
}

void InLevelScoreMeterUpdater::ShowProgress(int32_t score) const {
    const float full = progressBarFill->ParentRect()->Width();
    const float part = thresholds.empty() ? 0 : std::min(1.0f, static_cast<float>(score) / thresholds.back());
    // Its round ends need their height.
    progressBarFill->SetSize(RectTransform::Axis::Horizontal,
                             part > 0 ? std::max(progressBarFill->Height(), full * part) : 0);
}

void InLevelScoreMeterUpdater::LightUp(size_t index) const {
    const Marker &marker = starMarkers[index];
    marker.star->SetSprite(starOn.Get());
    TweenSequence().Append(TweenStep::Punch(marker.star->GetTransform(), "scale", Vector3::One * 0.4f, 0.4f, 2, 0.3f));
    marker.effect->Play();
    if (index < starSoundDefinitions.size())
        Services::Sound()->PlaySound(starSoundDefinitions[index].Get());
}

void InLevelScoreMeterUpdater::Announce(int32_t stars) const {
    StarCountChanged event;
    event.OldValue = starsEarned;
    event.NewValue = stars;
    for (const Marker &marker : starMarkers)
        event.Transforms.emplace_back(marker.effect->GetTransform());
    event.Doober = starDoober;
    Services::Event()->Dispatch(event);
}

// PostLevelStarBinder

void PostLevelStarBinder::OnCreated() {
    Unbind();
    AbstractBindableComponent::OnCreated();
}

void PostLevelStarBinder::Bind() {
    ShowStars(ScoredLevel().GetLevelDefinition()->modelPrototype.GetStarsWithScore(Score().GetValue()));
}

void PostLevelStarBinder::ShowStars(int32_t count) {
    soundsToPlay = count;
    for (size_t i = 0; i < stars.size(); ++i)
        stars[i]->SetActive(static_cast<int32_t>(i) < count);
}

void PostLevelStarBinder::PlayDefinition(Norvex::SoundDefinition *definition) {
    if (soundsToPlay < 1)
        return;
    --soundsToPlay;
    Services::Sound()->PlaySound(definition);
}

// Texts

void ScoreTextBinder::OnCreated() {
    defaultText = textMesh->Text();
    AbstractBindableComponent::OnCreated();
}

void ScoreTextBinder::Bind() { textMesh->SetText(Format(defaultText, Score())); }

void BestLevelScoreTextBinder::OnCreated() {
    ScoreTextBinder::OnCreated();
    // The card is made when a level has been won: too late to see whether that was the first time.
    textMesh->SetEnabled(false);
    Services::Event()->AddEventHandler<EnteringLevel>(this, &BestLevelScoreTextBinder::OnEnteringLevel);
}

int32_t BestLevelScoreTextBinder::Score() const {
    const auto progression = Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    return progression->Levels()[ScoredLevel().CurrentLevel()].Score();
}

int32_t CurrentLevelScoreTextBinder::Score() const { return Tarrowby::Score().GetValue(); }

// Descriptions

void InLevelScoreMeterUpdater::Marker::Describe(TypeDescription<Marker> type) {
    type.Field<&Marker::star>("star").Field<&Marker::effect>("effect");
}
void InLevelScoreMeterUpdater::Describe(TypeDescription<InLevelScoreMeterUpdater> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&InLevelScoreMeterUpdater::progressBarFill>("progressBarFill")
        .Field<&InLevelScoreMeterUpdater::starMarkerContainer>("starMarkerContainer")
        .Field<&InLevelScoreMeterUpdater::starMarkers>("starMarkers")
        .Field<&InLevelScoreMeterUpdater::thirdStarOffset>("thirdStarOffset")
        .Field<&InLevelScoreMeterUpdater::starOn>("starOn")
        .Field<&InLevelScoreMeterUpdater::starOff>("starOff")
        .Field<&InLevelScoreMeterUpdater::starSoundDefinitions>("starSoundDefinitions")
        .Field<&InLevelScoreMeterUpdater::starDoober>("starDoober");
}
void PostLevelStarBinder::Describe(TypeDescription<PostLevelStarBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&PostLevelStarBinder::stars>("stars")
        .Method<&PostLevelStarBinder::PlayDefinition>("PlayDefinition");
}
void ScoreTextBinder::Describe(TypeDescription<ScoreTextBinder> type) {
    type.Base<AbstractBindableComponent>().Field<&ScoreTextBinder::textMesh>("textMesh");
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
