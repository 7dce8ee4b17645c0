#pragma once

#include "Game/Levels/LevelDifficultySprites.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

// The cake of the tier challenge, with a tier for each level, and the row of their prizes.
namespace Tarrowby {

class TierChallengeQuestModel;

// One tier: an outline until its level is won, then a cake with a decoration for each star.
class TierChallengeCakeTierComponent final : public Component {
public:
    // Shows the tier as won. Decorations that are already there stay.
    void Activate(int32_t stars);
    void SetNextTier();
    // Without a sprite the tier has no badge.
    void SetDifficultyBadge(int32_t difficulty, Sprite *difficultySprite);
    // Shows the tier as not won: hides its cake, and the icing with it.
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

// The whole cake, which updates itself when the run changes.
class TierChallengeCakeComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    // With showNext, the tier that comes next looks as if it had been won with three stars.
    void UpdateCake(bool showNext);
    void ShowNextTier();
    void DeActivate();

    static void Describe(TypeDescription<TierChallengeCakeComponent> type);

protected:
    void OnCreated() override;

private:
    void OnCakeUpdate() { UpdateCake(false); }
    void OnRunBegun();
    // Null if no picture is configured for the difficulty. If there are two, the later one counts.
    Sprite *DifficultySprite(int32_t difficulty) const;

    // Ordered from the lowest tier.
    std::vector<Ref<TierChallengeCakeTierComponent>> CakeTiers;
    std::vector<LevelDifficultySpriteMapping> difficultyIconMappings;
    // Whether tiers that are still to be won have difficulty badges.
    bool hasBadges = false;
    bool waitsForRun = false;
};

class TierChallengeRewardComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    // Shows that the prize has been earned.
    void Activate();
    // Shows that the prize comes next.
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
