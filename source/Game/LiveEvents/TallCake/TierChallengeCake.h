#pragma once

#include "Game/Levels/LevelDifficultySprites.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

// What grows in the tier challenge: a cake with a tier for each level, and a row with the prize of each.
namespace Tarrowby {

class TierChallengeQuestModel;

// One tier: an outline until its level is won, then a cake with a decoration for each star.
class TierChallengeCakeTierComponent final : public Component {
public:
    // Decorations that are there already stay.
    void Activate(int32_t stars);
    void SetNextTier();
    // Without a picture it has none.
    void SetDifficultyBadge(int32_t difficulty, Sprite *difficultySprite);
    // The icing is not touched: it lies below the cake.
    void DeActivate();

    static void Describe(TypeDescription<TierChallengeCakeTierComponent> type);

private:
    void Mark(bool isNext);

    Ref<SceneObject> cakeObject;
    Ref<Image> icing;
    Ref<Image> glaze;
    Ref<Image> topping;
    Ref<Image> badge;
    Ref<Image> outline;
    Color badgeActiveColor = Color::White;
    Color badgeInactiveColor = Color::White;
    Ref<Sprite> activeOutline;
    Ref<Sprite> inactiveOutline;
};

// It follows the run by itself.
class TierChallengeCakeComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    // Also with the tier that comes next.
    void UpdateCake(bool showNext);
    void ShowNextTier();
    void DeActivate();

    static void Describe(TypeDescription<TierChallengeCakeComponent> type);

protected:
    void OnCreated() override;

private:
    void OnCakeUpdate() { UpdateCake(false); }
    void OnRunBegun();
    // None outside of the configured pictures; of two for one difficulty the later.
    Sprite *DifficultySprite(int32_t difficulty) const;

    // From the lowest.
    std::vector<Ref<TierChallengeCakeTierComponent>> CakeTiers;
    std::vector<LevelDifficultySpriteMapping> difficultyIconMappings;
    // On tiers that are still to be won.
    bool hasBadges = false;
    bool waitsForRun = false;
};

class TierChallengeRewardComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    // It has been earned.
    void Activate();
    // It comes next.
    void ShowNext();
    void DeActivate();
    Image *Reward() const { return reward.Get(); }

    static void Describe(TypeDescription<TierChallengeRewardComponent> type);

protected:
    void OnCreated() override;

private:
    void SetReward(float opacity, float scale) const;

    Ref<Image> reward;
    Ref<Image> filledBacking;
};

}
