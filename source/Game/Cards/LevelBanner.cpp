/*
 * Fills a level's banner with event badges and goals, and sets a sprite for two smaller
 * components. Binding the banner clears what an earlier binding made, hides the containers, and
 * then lets the badges and the goals switch on the container they need. Both put their objects
 * into one shared list, and unbinding destroys what is in it. The goals come from the board being
 * played if that is asked for and there is one, otherwise from the level's definition. Of the
 * other two components, one receives its sprite through a callback and the other looks it up by
 * difficulty.
 */
#include "Game/Cards/LevelBanner.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Map/Island/BaseIsland.h"
#include "MatchGame/Board/BoardDefinition.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// May be called again without Unbind in between, since it starts with that itself. The containers
// begin hidden, so a banner without badges and goals shows neither of them.
void LevelBanner::Bind() {
    Unbind();
    nonScrollableContainer->Host()->SetActive(false);
    if (scrollRect)
        scrollRect->Host()->SetActive(false);
    SetupNewBadges();
    SetupNewGoals();
}

// The list is emptied before the first object is destroyed, so a second call finds nothing left to
// do.
void LevelBanner::Unbind() {
    for (const Ref<SceneObject> &object : std::exchange(created, {}))
        Destroy(object.Get());
}

// The flags stay set, so a later plain Bind shows the same choice again.
void LevelBanner::DisplayCustom(bool badges, bool goals, bool remainingGoals) {
    displayBadges = badges;
    displayGoals = goals;
    displayRemainingGoals = remainingGoals;
    Bind();
}

void LevelBanner::SetupNewBadges() {
    // Asks only for the number at first, because the container has to be known before
    // GenerateBadges puts the badges into it. Without a manager the number is 0.
    const size_t count = displayBadges && badgeManager ? badgeManager->GetBadgesToShow(badgeContext).size() : 0;
    if (count == 0)
        return;
    // Four badges stay in the fixed container and five go into the strip. If one of the strip's
    // references is null, five stay in the fixed container too.
    const bool scrolls = scrollRect && scrollableContent && count > MAX_NON_SCROLLABLE_COUNT;
    // The scroll view is not made anew with the badges, so without this it could still stand where
    // it was left.
    if (scrolls)
        scrollRect->SetNormalizedPosition(RectTransform::Axis::Horizontal, 0);
    (scrolls ? scrollRect->Host() : nonScrollableContainer->Host())->SetActive(true);
    Transform &container = scrolls ? *scrollableContent : *nonScrollableContainer;
    for (const Ref<AbstractProgressBadge> &badge : badgeManager->GenerateBadges(container, badgeContext))
        created.emplace_back(badge->Host());
}

// Goals go into the fixed container even when the badges scroll, and then both containers are
// visible. It is switched on inside the loop, so an empty list doesn't show it.
void LevelBanner::SetupNewGoals() {
    if (!displayGoals)
        return;
    for (const MatchGame::BlockGoal *goal : GetBlockGoals()) {
        nonScrollableContainer->Host()->SetActive(true);
        LevelBannerGoal *view = Instantiate(levelBannerGoalTemplate, nonScrollableContainer.Get());
        view->Initialize(*goal);
        created.emplace_back(view->Host());
    }
}

// If a board is running but its goals are all met, the result is empty and does not fall back to
// the level's definition. The pointers lead into the goal set, which has to outlive their use.
BannerGoals LevelBanner::GetBlockGoals() const {
    if (const BannerGoals running = RunningGoals(); displayRemainingGoals && !running.empty())
        return OnlyRemaining(running);
    const LevelDefinition *level = ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
    return GoalsOf(level && level->ActiveBoardState() ? &level->ActiveBoardState()->blockGoalSet : nullptr);
}

void LevelBannerBiscaneWalk::Bind() {
    BaseIsland::LoadPreLevelSprite(Delegate(this, &LevelBannerBiscaneWalk::OnPreLevelSpriteLoaded));
}

// A null sprite leaves the image as it was.
void LevelBannerBiscaneWalk::OnPreLevelSpriteLoaded(const Ref<Sprite> &sprite) {
    if (sprite)
        bwBgOverrideImage->SetSprite(sprite.Get());
}

void LevelDifficultySpriteBinder::Bind() {
    // The first entry with the same difficulty wins. Without one the image is switched off, so it
    // can't go on showing the picture of an earlier level.
    const auto mapping =
        std::ranges::find(levelDifficultySpriteMappings, ServiceRef<ILevelDataPayload>()->DifficultyIndicator(),
                          &LevelDifficultySpriteMapping::LevelDifficulty);
    image->SetEnabled(mapping != levelDifficultySpriteMappings.end());
    if (mapping != levelDifficultySpriteMappings.end())
        image->SetSprite(mapping->Sprite.Get());
}

// The list named created is not described, since it is filled at run time.
void LevelBanner::Describe(TypeDescription<LevelBanner> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&LevelBanner::badgeManager, &LevelBanner::badgeContext, &LevelBanner::displayBadges,
                &LevelBanner::levelBannerGoalTemplate, &LevelBanner::displayGoals, &LevelBanner::displayRemainingGoals,
                &LevelBanner::scrollRect, &LevelBanner::scrollableContent, &LevelBanner::nonScrollableContainer>();
}
void LevelBannerBiscaneWalk::Describe(TypeDescription<LevelBannerBiscaneWalk> type) {
    type.Base<AbstractBindableComponent>().Fields<&LevelBannerBiscaneWalk::bwBgOverrideImage>();
}
void LevelDifficultySpriteBinder::LevelDifficultySpriteMapping::Describe(
    TypeDescription<LevelDifficultySpriteMapping> type) {
    type.Fields<&LevelDifficultySpriteMapping::LevelDifficulty, &LevelDifficultySpriteMapping::Sprite>();
}
void LevelDifficultySpriteBinder::Describe(TypeDescription<LevelDifficultySpriteBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&LevelDifficultySpriteBinder::image, &LevelDifficultySpriteBinder::levelDifficultySpriteMappings>();
}
DESCRIBED_TYPE(LevelBanner, "Tarrowby.UI.Components.LevelBanner")
DESCRIBED_TYPE(LevelBannerBiscaneWalk, "Tarrowby.UI.Components.LevelBannerBiscaneWalk")
DESCRIBED_TYPE(LevelDifficultySpriteBinder, "Tarrowby.UI.Components.LevelDifficultySpriteBinder")

}
