#pragma once

#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/Levels/Badges/ProgressBadges.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// Shows the badges of the live events that a level counts for, and its goals, side by side. They are made anew for each
// showing.
class LevelBanner final : public Norvex::AbstractBindableComponent {
public:
    // If there are more badges, they go into the strip that scrolls.
    static constexpr size_t MAX_NON_SCROLLABLE_COUNT = 4;

    void Bind() override;
    void Unbind() override;
    void DisplayCustom(bool badges, bool goals, bool remainingGoals);

    static void Describe(TypeDescription<LevelBanner> type);

private:
    void SetupNewBadges();
    void SetupNewGoals();
    BannerGoals GetBlockGoals() const;

    Ref<EventProgressBadgeManager> badgeManager;
    int32_t badgeContext = ProgressBadgeContext::ACHIEVEMENTS;
    bool displayBadges = false;
    Ref<LevelBannerGoal> levelBannerGoalTemplate;
    bool displayGoals = false;
    // Shows only the goals that are still open, if a board is being played.
    bool displayRemainingGoals = false;
    // scrollRect and scrollableContent may be null.
    Ref<ScrollView> scrollRect;
    Ref<Transform> scrollableContent;
    Ref<Transform> nonScrollableContainer;

    // The created badges and goals.
    std::vector<Ref<SceneObject>> created;
};

// Shows the picture that the player's island has for the popups before and after a level, if it has one.
class LevelBannerBiscaneWalk final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelBannerBiscaneWalk> type);

private:
    void OnPreLevelSpriteLoaded(const Ref<Sprite> &sprite);

    Ref<Image> bwBgOverrideImage;
};

// Shows a picture for the level's difficulty, or none.
class LevelDifficultySpriteBinder final : public Norvex::AbstractBindableComponent {
public:
    struct LevelDifficultySpriteMapping {
        static void Describe(TypeDescription<LevelDifficultySpriteMapping> type);

        int32_t LevelDifficulty = 0;
        Ref<Hostside::Sprite> Sprite;
    };

    void Bind() override;
    void Unbind() override { image->SetEnabled(false); }

    static void Describe(TypeDescription<LevelDifficultySpriteBinder> type);

private:
    Ref<Image> image;
    std::vector<LevelDifficultySpriteMapping> levelDifficultySpriteMappings;
};

}
