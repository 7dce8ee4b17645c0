#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/BindableComponents.h"
#include "Engine/UI/Views/View.h"
#include "Engine/Utilities/Observable.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A bar that fills up to the score of the last star, with a mark where each star begins. As soon as the score that is
// shown reaches one, the star lights up and is announced.
class InLevelScoreMeterUpdater final : public Norvex::AbstractBindableComponent {
public:
    // Begins anew, with the thresholds of the level that is played.
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<InLevelScoreMeterUpdater> type);

private:
    struct Marker {
        Ref<Image> star;
        Ref<ParticleSystem> effect;
        static void Describe(TypeDescription<Marker> type);
    };

    void OnScoreChanged(Norvex::Observable &score);
    void PlaceMarkers() const;
    void ShowProgress(int32_t score) const;
    void LightUp(size_t index) const;
    void Announce(int32_t stars) const;

    // As long as what it lies in when the bar is full.
    Ref<RectTransform> progressBarFill;
    Ref<RectTransform> starMarkerContainer;
    std::vector<Marker> starMarkers;
    // Of the last marker from the end of the bar.
    float thirdStarOffset = 0;
    Ref<Sprite> starOn;
    Ref<Sprite> starOff;
    // One for each star.
    std::vector<Ref<Norvex::SoundDefinition>> starSoundDefinitions;
    // Flies where the level collects stars.
    Ref<Norvex::View> starDoober;

    // In rising order.
    std::vector<int32_t> thresholds;
    int32_t starsEarned = 0;
};

// The stars of the final score, on the card after a level.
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
