#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/BindableComponents.h"
#include "Engine/UI/Views/View.h"
#include "Engine/Utilities/Observable.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class FillSlicedImageWithOffsets;

// In the tier challenge only: a bar that fills up to the score of the third star, with a mark where each star begins.
// While an event collects stars, each is announced as soon as the score that is shown reaches it.
class InLevelScoreMeterUpdater final : public Norvex::AbstractBindableComponent {
public:
    // Starts again, with the thresholds of the current level.
    void Bind() override;
    void Unbind() override;
    int32_t CalculateStarsEarned(int32_t score) const;

    static void Describe(TypeDescription<InLevelScoreMeterUpdater> type);

protected:
    void OnCreated() override;

private:
    void Reset();
    void UpdateFromTarget(Norvex::Observable &score);
    void UpdateBar(int32_t score);
    void UpdateStarDisplay(int32_t score);
    void PlaceMarkers() const;
    void PlaceMarker(size_t index, float part, float offset = 0) const;
    void ResetMarkers();
    // Plays the effects of the star with the index `first` and of all after it. Stops those before it.
    void PlayEffectsFrom(size_t first) const;
    void ShowPlainStars(size_t count);
    Sprite *BlackSprite();

    Ref<FillSlicedImageWithOffsets> progressBarFill;
    // One for each star, with an effect in it. They are spread over the width of their parent.
    std::vector<Ref<RectTransform>> starMarkers;
    std::vector<Ref<Image>> starMarkerImages;
    // Only the second entry is used: the picture of a plain star.
    std::vector<WeakReference> starReferenceGuids;
    // How far the last marker is from the end of the bar.
    float thirdStarOffset = 0;
    std::vector<Ref<Norvex::SoundDefinition>> starSoundDefinitions;
    // The picture of a star that flies to the counter of a live event.
    Ref<Norvex::View> starDoober;
    // Both are seen only in the tier challenge.
    Ref<SceneObject> starBackground;
    Ref<SceneObject> bakeImageOffset;
    Ref<Image> recipeImage;
    // The pictures of the recipes, which are loaded when the meter is created.
    std::vector<WeakReference> bakingChallengeRecipeSprites;

    std::vector<Ref<ParticleSystem>> starMarkerParticles;
    std::vector<Ref<Sprite>> recipeBakingChallengeSprites;
    Vector3 recipePos;
    Owned<Texture2D> blackTexture;
    Owned<Sprite> blackSprite;
    // In rising order.
    std::vector<int32_t> thresholds;
    int32_t starsEarned = 0;
    int32_t lastScoreUpdateValue = 0;
};

// The stars of the final score, in the popup after a level.
class PostLevelStarBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override { ShowStars(0); }
    // The animation asks for one sound for each star that it may show; only those that were earned are heard.
    void PlayDefinition(Norvex::SoundDefinition *definition);

    static void Describe(TypeDescription<PostLevelStarBinder> type);

protected:
    void OnCreated() override;

private:
    void ShowStars(int32_t count);

    std::vector<Ref<SceneObject>> stars;
    int32_t soundsToPlay = 0;
};

// A label whose text has a place for a number: "Best: {0}".
class ScoreTextBinder : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override { textMesh->SetText(defaultText); }

    static void Describe(TypeDescription<ScoreTextBinder> type);

protected:
    void OnCreated() override;
    virtual int32_t Score() const = 0;

    Ref<Label> textMesh;

private:
    std::string defaultText;
};

// Hidden in a level that was never won.
class BestLevelScoreTextBinder final : public ScoreTextBinder {
public:
    static void Describe(TypeDescription<BestLevelScoreTextBinder> type);

protected:
    void OnCreated() override;
    int32_t Score() const override;

private:
    void OnEnteringLevel() { textMesh->SetEnabled(Score() > 0); }
};

class CurrentLevelScoreTextBinder final : public ScoreTextBinder {
public:
    static void Describe(TypeDescription<CurrentLevelScoreTextBinder> type);

protected:
    int32_t Score() const override;
};

}
