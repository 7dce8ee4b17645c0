#pragma once

#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class IPetsTokenSubQuestModel;
// Shows how tokens of one kind fly into their bar after a level. A full bar brings a reward, and starts again. Hidden
// until it is the card's turn.
class PetsTokenCard final : public Component {
public:
    // Raised when a token has filled the bar.
    Signal<PetsTokenCard> LevelAwarded;

    // Prepares the card to show the quest's tokens that the player has not seen yet.
    void Init(IPetsTokenSubQuestModel &quest);
    Routine AwardTokensRoutine();

    int32_t TokenCapacity() const { return tokenCapacity; }
    int32_t CurrentTokenCount() const { return currentTokenCount; }
    int32_t TokenCountToAdd() const { return tokenCountToAdd; }
    // The number that the bar shows, which follows the count smoothly.
    float SmoothSliderTokenCount() const { return smoothSliderTokenCount; }
    bool IsAnimatingSlider() const { return smoothSliderTokenCount < float(currentTokenCount); }

    static void Describe(TypeDescription<PetsTokenCard> type);

protected:
    void OnUpdate() override;

private:
    // Shows the reward that the full bar brings, or the picture of a surprise while there is no reward.
    void ShowReward(IPetsTokenSubQuestModel &quest);
    void DrawBar() const;
    void ShowParticles(bool areShown) const;
    Routine LevelUp();

    Ref<ClipPlayer> m_CardAnimation;
    Ref<AnimationClip> m_CardMoveInClip;
    Ref<AnimationClip> m_CardMoveOutClip;
    Ref<AnimationClip> m_CardLevelClip;
    Ref<ClipPlayer> m_TokenEarnAnimation;
    Ref<Image> m_CostumeImage;
    // Shown for rewards that aren't clothes.
    Ref<Label> amount;
    // A note for designers, unused by the code.
    Ref<DataAsset> tokenType;
    Ref<RectTransform> m_SliderFillTransform;
    // May be null.
    Ref<SceneObject> tokenParticles;
    // Where the fill's pivot stands at an empty and at a full bar.
    float m_SliderMin = 0.15f;
    float m_SliderMax = 1;
    float m_SmoothSliderTokensPerSecond = 4.5f;

    int32_t tokenCapacity = 0;
    int32_t currentTokenCount = 0;
    int32_t tokenCountToAdd = 0;
    float smoothSliderTokenCount = 0;
    Ref<Sprite> surprise;
    LatestSprite costumeSprite;
};

// The cards of the popup's portrait or landscape layout.
class PetsTokenCardGroup final : public Norvex::CanvasView {
public:
    const std::vector<Ref<PetsTokenCard>> &Cards() const { return m_Cards; }

    // Gives each card the quest at its index. Cards without a quest stay as they are.
    void Init(const std::vector<IPetsTokenSubQuestModel *> &quests);
    // Plays the cards one after the other.
    Routine AnimateCardsRoutine();

    static void Describe(TypeDescription<PetsTokenCardGroup> type);

private:
    std::vector<Ref<PetsTokenCard>> m_Cards;
};

}
