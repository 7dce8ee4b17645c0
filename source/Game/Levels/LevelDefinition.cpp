/*
 * Turns a designed level into a playable board and checks the design for mistakes. Loading runs
 * the checks first, then prepares the blocks, and only then hands out the level. Making a board
 * fills the gaps in the caller's settings from the level, adds the goals of collections and
 * attaches the views of the goals. Faults found in the checks go to the loader as problems, while
 * settings that are merely suspicious are returned as doubts.
 */
#include "Game/Levels/LevelDefinition.h"

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Achievements/ICollectionModel.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Player/Boosters.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using Kelvane::CommonSdk::ObjectEditorChoices;

// Counts down from the highest star until the score reaches its threshold, and an equal score is
// enough. With scores {100, 200, 300}, 250 fails at 300 and passes at 200, which gives 2 stars; 99
// fails at all three and gives 0.
int32_t LevelModel::GetStarsWithScore(int32_t score) const {
    auto stars = static_cast<int32_t>(scores.size());
    while (stars > 0 && score < scores[stars - 1])
        stars--;
    return stars;
}

// Stars count from 1 and the list from 0, so 2 stars read scores[1]. For 0 stars the index is -1,
// which is outside the list and gives 0.
int32_t LevelModel::GetScoreWithStars(int32_t stars) const {
    return MatchGame::IsInside(stars - 1, static_cast<int>(scores.size())) ? scores[stars - 1] : 0;
}

// Callers get a future of their own instead of the loader's, so they see the level only after it
// has been checked and prepared. A level that fails the check arrives as null, just like a missing
// one.
std::shared_ptr<Norvex::Future<Ref<LevelDefinition>>> LevelDefinition::Load(const std::string &name) {
    const auto checked = std::make_shared<Norvex::Future<Ref<LevelDefinition>>>();
    AssetServiceExtensions::LoadLevelDefinition<LevelDefinition>(name)->WithValue(
        [checked](const Ref<LevelDefinition> &level) {
            if (!level || !level->Check(ContentLoader::Current()))
                return checked->SetValue(nullptr);
            // Has to follow Check(), as it uses the board state and its definition without testing
            // them for null, and has to come before SetValue(), so that whoever waits gets a
            // prepared level.
            level->PostLoad();
            checked->SetValue(level);
        });
    return checked;
}

void LevelDefinition::PostLoad(bool initial) const {
    if (initial)
        ActiveBoardState()->boardDefinition->Prepare(*MatchGame::BoardServices::Current().Configuration());
}

// Gathers goals from two sources: live events that are active and can progress by a won level, and
// the collection goals of achievements, which are taken without such a test. A service that isn't
// there adds nothing.
static std::shared_ptr<MatchGame::QuestGoalSet> GoalsOfCollections() {
    const auto goals = std::make_shared<MatchGame::QuestGoalSet>();
    if (const Norvex::ServiceRef<Norvex::IEventModelManager> events; events) {
        for (ICollectionEvent *event : events->GetEventsByType<ICollectionEvent>()) {
            if (event->IsActive() && event->CanMakeProgressOnLevelWin())
                goals->Goals().emplace_back(event->Id(), event->ObjectType(), event->Variant());
        }
    }
    if (const Norvex::ServiceRef<IAchievementModelManager> achievements; achievements) {
        for (const ICollectionModel *achievement : achievements->GetByType<ICollectionModel>())
            std::ranges::copy(achievement->CollectionGoals(), std::back_inserter(goals->Goals()));
    }
    // Null instead of an empty set, which every copy of the board would have to copy, too.
    return goals->Goals().empty() ? nullptr : goals;
}

static void ShowGoalsOnScreen(MatchGame::BoardController &board) {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    if (!screens)
        return;
    // One set of views is added for each layout, so both show the goals of the same board. Without
    // a user interface service the board simply has no such views.
    for (const ScreenOrientation layout : {ScreenOrientation::Portrait, ScreenOrientation::LandscapeLeft}) {
        board.blockGoalViewSets.push_back(
            screens->ComponentRegistry().Get<MatchGame::BlockGoalViewSet>(layout, UIComponentRegistryKey::GoalViewSet));
    }
}

// The seed and the game mode always replace those in `init`. Moves and quest goals are only filled
// in where `init` has none: with movesLeft at 25, an `init` without moves gets 25, but one that
// asks for 30 keeps 30.
std::shared_ptr<MatchGame::IBoardController> LevelDefinition::CreateBoardController(int32_t seed,
                                                                                    const MatchGame::BoardInit &init) {
    MatchGame::BoardInit complete = init;
    complete.seed = seed;
    complete.gameMode = GameMode();
    // If the level has no moves of its own, the count stays unset. CheckSettings() accepts such a
    // level only if its board state has an initial move count.
    if (!complete.moveCount && MoveCount() > 0)
        complete.moveCount = MoveCount();
    if (!complete.questGoalSet)
        complete.questGoalSet = GoalsOfCollections();
    const auto board = MatchGame::BoardController::Create(*ActiveBoardState(), complete);
    ShowGoalsOnScreen(*board);
    return board;
}

bool LevelDefinition::IsBoosterAllowedInLevel(const std::string &boosterName) const {
    auto contains = [](const std::vector<std::string> &names, std::string_view name) {
        return std::find(names.begin(), names.end(), name) != names.end();
    };
    // The first booster of each pair may be used if the level lists the second.
    static constexpr std::pair<std::string_view, std::string_view> families[] = {
        {"RowBreakerBooster", "BombBreakerBooster"},   {"ColumnBreakerBooster", "BombBreakerBooster"},
        {"CrossBreakerBooster", "BombBreakerBooster"}, {"BombBreakerBooster", "BombBreakerBooster"},
        {"BeeBooster", "BombBreakerBooster"},          {"PlusTwoMovesBooster", "PlusFiveMovesBooster"},
    };
    // For a booster in the table the second name alone decides, and the function returns at once.
    // "RowBreakerBooster" is thus allowed when pregameBoosters has "BombBreakerBooster"; listing
    // "RowBreakerBooster" itself has no effect, nor does the list of boosters for use in the
    // level.
    for (const auto &[member, head] : families) {
        if (boosterName == member)
            return contains(modelPrototype.pregameBoosters, head);
    }
    // Other boosters may stand in either list. An empty name is refused even if a list has an
    // empty entry.
    return !boosterName.empty() &&
           (contains(modelPrototype.pregameBoosters, boosterName) || contains(modelPrototype.boosters, boosterName));
}

void LevelDefinition::CheckSettings(AssetLoader &loader) const {
    // Reports each unknown name with its index, so that the problem points at the exact entry of
    // the list.
    const auto check = [&](const char *field, const std::vector<std::string> &names, auto isKnown, const char *when) {
        for (int32_t i = 0; i < std::ssize(names); ++i) {
            if (!isKnown(names[i]))
                loader.ReportProblem(*this, {"modelPrototype", field, i},
                                     "There is no booster \"" + names[i] + "\" to use " + when);
        }
    };
    // Moves may come from the level or from its board state, so this is a problem only if neither
    // gives any. This check and the next one are skipped when there is no board state.
    if (MoveCount() <= 0 && boardStateDefinition && boardStateDefinition->initialMoveCount <= 0)
        loader.ReportProblem(*this, {"modelPrototype", "movesLeft"}, "The level needs moves");
    if (boardStateDefinition && boardStateDefinition->blockGoalSet.Goals().empty())
        loader.ReportProblem(*boardStateDefinition, {"blockGoalSet", "goals"}, "The level needs goals");
    check("boosters", modelPrototype.boosters, Boosters::IsInGameBooster, "in a level");
    check("pregameBoosters", modelPrototype.pregameBoosters, Boosters::IsPreGameBooster, "before a level");
}

// Keeps the doubts of the base class and adds its own. For scores {100, 300, 300} the entry at
// index 2 is doubted: 299 points give 1 star and 300 give 3, so nobody could end with 2.
std::vector<MatchGame::LevelDoubt> LevelDefinition::FindDoubts() const {
    std::vector<MatchGame::LevelDoubt> doubts = AbstractLevelDefinition::FindDoubts();
    const std::vector<int32_t> &scores = modelPrototype.scores;
    for (int32_t i = 1; i < std::ssize(scores); ++i) {
        if (scores[i] <= scores[i - 1])
            doubts.push_back({this,
                              {"modelPrototype", "scores", i},
                              Format("This star takes {0} points, the one before it {1}", scores[i], scores[i - 1])});
    }
    const std::vector<SuggestedPet::PetData> &pets = modelPrototype.suggestedPets.suggested;
    const std::vector<std::string> &firstPets = modelPrototype.petsOverride;
    // Names are compared only if the level suggests pets at all; with an empty list, petsOverride
    // raises no doubt. A suggestion without a definition matches no name.
    for (int32_t i = 0; i < std::ssize(firstPets) && !pets.empty(); ++i) {
        if (std::ranges::none_of(
                pets, [&](const auto &pet) { return pet.definition && pet.definition->Name() == firstPets[i]; }))
            doubts.push_back({this,
                              {"modelPrototype", "petsOverride", i},
                              Format("The level's suggestedPets have no \"{0}\"", firstPets[i])});
    }
    return doubts;
}

// The two lists of boosters are described one by one because each has its own set of choices in
// the editor. CheckSettings() tests them by different rules as well.
void LevelModel::Describe(TypeDescription<LevelModel> type) {
    type.Base<AbstractLevelModel>()
        .Fields<&LevelModel::difficultyIndicator, &LevelModel::movesLeft, &LevelModel::scores,
                &LevelModel::superStarsScores>()
        .Field<&LevelModel::boosters>("boosters", ObjectEditorChoices{"InGameBoosters"})
        .Field<&LevelModel::pregameBoosters>("pregameBoosters", ObjectEditorChoices{"PreGameBoosters"})
        .Fields<&LevelModel::pregameBoostersAtMove, &LevelModel::gameMode, &LevelModel::levelRevisionTimestamp,
                &LevelModel::editorVersion, &LevelModel::petsOverride, &LevelModel::suggestedPets>();
}

void LevelDefinition::Describe(TypeDescription<LevelDefinition> type) {
    type.Base<AbstractLevelDefinition>()
        .Fields<&LevelDefinition::tutorialDefinition>()
        .Field<&LevelDefinition::levelTypeTags>("levelTypeTags", ObjectEditorChoices{"AvailableLevelTypeTags"})
        .Fields<&LevelDefinition::boardStateDefinition, &LevelDefinition::modelPrototype>();
}
DESCRIBED_TYPE(LevelDefinition, "Tarrowby.LevelDefinition")

}
