/*
 * Checks how pets are unlocked, suggested for a level, selected and drawn. Most tests describe
 * their pets as text, let DesignedPets put them in place of the game's manager, and then call its
 * modules directly. Where a level must favour a pet, Powers stands in for the service of powers
 * and the test edits the level's goals or its list of suggested pets. Pets have names of one
 * letter, so an expected string such as "cb" gives both the pets and their order.
 */
#include "BoardPowers/Modules/TargetingModule.h"
#include "BoardPowers/PowerDefinition.h"
#include "BoardPowers/PowerManager.h"
#include "Game/Events/WorldEvents.h"
#include "Game/GameFixture.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/DesignedPets.h"
#include "Game/Pets/PetSelectionBinder.h"
#include "Game/Pets/PetSelector.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Game/ShownParts.h"
#include "MatchGame/Effects/BlockTargetRules.h"
#include "MatchGame/Effects/TargetSelector.h"

#include "Engine/Assets/FeatureService.h"
#include "Hostside/Drawing/Camera.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;

// "a" comes at level 10, "b" and "c" at level 20.
constexpr std::string_view threePets =
    "{avatars: ['#c', '#a', '#b'], nextUnlockMapView: '#Box', "
    "'#Box': {type: 'Template', object: {components: {'Norvex.View': {}}}}, '#a': {type: 'PetDefinition', storageId: "
    "'a', unlockLevel: 10}, "
    "'#b': {type: 'PetDefinition', storageId: 'b', unlockLevel: 20}, "
    "'#c': {type: 'PetDefinition', storageId: 'c', unlockLevel: 20, suggestionWeightBonus: 10}}";

// Joins the names without a separator and in the given order, so the tests compare order and
// duplicates along with the names. An empty list gives an empty string.
std::string NamesOf(const std::vector<Ref<AvatarDefinition>> &avatars) {
    std::string names;
    for (const Ref<AvatarDefinition> &avatar : avatars)
        names += avatar->Name();
    return names;
}

struct PetsTest : GameTest {
    // Gives pets powers, each against one kind of block. A pet's rank in a level is the number of these blocks in the
    // level's goals, times `weight`.
    struct Powers final : IPowerManagerService {
        // Null until the first Add, because only Add creates the manager.
        BoardPowers::IPowerManager *Manager() const override { return manager.get(); }

        // Builds the chain that leads from a pet to a block: the supply ties the pet to a power,
        // the power holds a targeting module, its selector holds one rule, and the rule names the
        // block. The ranking follows this chain to find which goals the pet helps with.
        void Add(PetDefinition &pet, const char *block, float weight) {
            // Moves the asset into `assets` and returns a plain pointer to it. The definitions
            // refer to each other by such pointers, so something has to own the assets for as long
            // as the powers are in use. The vector may grow freely, since that moves the owners
            // and not the assets.
            const auto keep = [&]<typename T>(Owned<T> asset) {
                T *kept = asset.get();
                assets.push_back(std::move(asset));
                return kept;
            };
            auto *rule = keep(CreateAsset<MatchGame::BlockTargetRuleDefinition>());
            rule->targets = {{.block = ContentLoader::Current().Load<MatchGame::BlockDefinition>(block)}};
            auto *selector = keep(CreateAsset<MatchGame::TargetSelectorDefinition>());
            selector->prototype.targetRules = {rule};
            auto *targeting = keep(CreateAsset<BoardPowers::TargetingModuleDefinition>());
            targeting->targetSelector = selector;
            targeting->rankingWeight = weight;
            auto *power = keep(CreateAsset<BoardPowers::PowerDefinition>());
            power->modules = {targeting};
            auto *supply = keep(CreateAsset<AvatarSupplyDefinition>());
            supply->avatar = &pet;
            supply->powerDefinition = power;
            definition->supplyDefinitions.emplace_back(supply);
            // The manager is made anew from the whole definition, so it also knows the pets of
            // earlier calls. It replaces the one that Manager() returned before.
            manager = definition->Create();
        }

        // Declared first so that it is destroyed last: the manager and the definition go before
        // the assets that they point to.
        std::vector<Owned<DataAsset>> assets;
        const Owned<BoardPowers::PowerManagerDefinition> definition =
            CreateAsset<BoardPowers::PowerManagerDefinition>();
        std::shared_ptr<BoardPowers::IPowerManager> manager;
    };
};

}

TEST_F(PetsTest, OneComesAlongAndTheSelectionCanBeSaved) {
    const DesignedPets pets(data, threePets);
    SelectionModule &selection = pets.Selection();
    // Only one pet can be selected. "b" takes the place of "a", and selecting "b" again neither
    // adds it twice nor takes it off.
    selection.SelectAvatar(&pets["a"]);
    selection.SelectAvatar(&pets["b"]);
    selection.SelectAvatar(&pets["b"]);
    EXPECT_EQ(NamesOf(selection.Selected()), "b");
    // A different object with the same name. HasSelected goes by the name and accepts it, while
    // DeselectAvatar wants the selected object itself and leaves "b" in place.
    const auto namesake = CreateAsset<AvatarDefinition>("b");
    EXPECT_TRUE(selection.HasSelected(*namesake));
    selection.DeselectAvatar(namesake.get());
    EXPECT_EQ(NamesOf(selection.Selected()), "b");

    selection.PushSelected();
    // Popping does not use up what was pushed, so a second round brings back "b" as well.
    for (int time = 0; time < 2; ++time) {
        selection.DeselectAll();
        selection.PopSelected();
        EXPECT_EQ(NamesOf(selection.Selected()), "b");
    }

    // Being usable and having a balance are separate. The selected pet is usable though the player
    // does not own it, with a balance of 0; once it is owned but no longer selected, the balance
    // is 1 and it is not usable.
    AvatarSupply supply(&pets["b"], nullptr);
    EXPECT_TRUE(supply.IsUsable());
    EXPECT_EQ(supply.Balance(), 0);
    pets.Unlocks().UnlockAvatar(pets["b"], 7);
    selection.DeselectAll();
    EXPECT_FALSE(supply.IsUsable());
    EXPECT_EQ(supply.Balance(), 1);
}

TEST_F(PetsTest, TheStateKeepsWhoCameWhenAndWhatHeWears) {
    const DesignedPets pets(data, threePets);
    auto &unlocks = *Player().GetModule<AvatarUnlockStorage>();
    auto &outfits = *Player().GetModule<AvatarOutfitStorage>();
    const auto slot = CreateAsset<Norvex::DataId>("Head"), hat = CreateAsset<Norvex::DataId>("Hat");
    EXPECT_EQ(unlocks.GetAvatarUnlockLevel(pets["a"]), 0);
    unlocks.UnlockAvatar(pets["a"], 1'700'000'000, 7);
    // A time of 0 means that the pet has not been unlocked, whatever the level says, so "b" is
    // missing from the player's pets.
    unlocks.UnlockAvatar(pets["b"], 0, 7);
    EXPECT_EQ(pets.Unlocked(), "a");
    EXPECT_FALSE(unlocks.HasAvatar(nullptr));

    EXPECT_EQ(outfits.GetOutfitSlot(pets["a"], *slot), std::nullopt);
    outfits.SetOutfitSlot(pets["a"], *slot, hat.get());
    EXPECT_EQ(outfits.GetOutfitSlot(pets["a"], *slot), "Hat");
    // Taking the hat off does not remove the slot from the state. The slot stays with the marker
    // "__empty__", which differs from a slot that was never set and reads as nullopt.
    outfits.SetOutfitSlot(pets["a"], *slot, nullptr);
    EXPECT_EQ(Json::Stringify(Player().StateData()["pets"].AsDictionary()["unlocked"].AsDictionary()["a"]),
              R"({"unlock":{"timestamp":1700000000,"level":7},"outfit":{"slots":{"Head":"__empty__"}}})");
}

TEST_F(PetsTest, TheNextPetWaitsAtItsLevelOrAtTheNextOneThatSuitsIt) {
    const DesignedPets pets(data, threePets);
    PetUnlockModule &unlocks = pets.Unlocks();
    // Gives the pet's name followed by its level, so "a10" is pet "a" at level 10, or "none" if no
    // unlock lies ahead.
    const auto next = [&](int32_t unlockedLevel) {
        const auto data = unlocks.NextPetUnlock(unlockedLevel, false);
        return data.IsValid() ? data.pet->Name() + ToText(data.level) : "none";
    };
    EXPECT_EQ(next(3), "a10");
    // Level 9 is one short of the 10 that "a" needs, so nothing is unlocked until the next call.
    unlocks.UnlockPet(9);
    EXPECT_EQ(pets.Unlocked(), "");
    unlocks.UnlockPet(10);
    EXPECT_EQ(pets.Unlocked(), "a");
    EXPECT_EQ(unlocks.LastUnlockedPet, &pets["a"]);
    EXPECT_EQ(next(3), "b20") << "Of two at one level the later one";

    // The pet "b" is now unlocked at level 2, which the player has already passed.
    pets.Config().UnlockLevel["b"] = 2;
    // The answer for level 3 is remembered from the call before the change of config. Asking about
    // level 4 works it out again, and then the 2 has its effect.
    EXPECT_EQ(next(3), "b20") << "The answer is kept";
    EXPECT_EQ(next(4), "none") << "No level suits it";
    const auto powers = std::make_shared<Powers>();
    // With a weight of 0 the level's goals add nothing to the pet's rank, so only the designer's
    // list below can make a level suit "b".
    powers->Add(pets["b"], "board/blocks/piece/Piece", 0);
    Services::Container().BindInstance<IPowerManagerService>(powers);
    Play();
    LevelModel &level = ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype;
    level.suggestedPets.suggested = {{.levelSuggestionScore = 1, .definition = &pets["b"]}};
    // The pet's own level 2 has passed, so it is offered at 5, the first level after 4, now that a
    // suggestion favours it.
    EXPECT_EQ(next(4), "b5");

    pets.Config().Available["b"] = false;
    // A pet that is not available is passed over, and "c" at the same level 20 comes next. The
    // remembered "b20" is no longer given.
    EXPECT_EQ(next(3), "c20");
    EXPECT_FALSE(unlocks.IsAllPetUnlocked());
    // The result is the number of pets newly unlocked. A limit of 19 stops short of "c" at level
    // 20, while -1 sets no limit. Only "c" is then added: "a" is already owned, and "b" is not
    // available and does not keep IsAllPetUnlocked from being true.
    EXPECT_EQ(unlocks.UnlockAllPets(true, 19), 0);
    EXPECT_EQ(unlocks.UnlockAllPets(true, -1), 1);
    EXPECT_EQ(unlocks.UnlockAllPets(true, -1), 0);
    EXPECT_TRUE(unlocks.IsAllPetUnlocked());
}

TEST_F(PetsTest, TheTokenBoosterComesSixLevelsAfterAPet) {
    const DesignedPets pets(data, threePets);
    // At level 15 the booster is locked both without a pet and with one unlocked at level 10. It
    // comes at 10 + 6 = 16.
    Player().SetUnlockedLevel(15);
    EXPECT_FALSE(pets.Unlocks().EpicPetTokenBoosterUnlocked());
    pets.Unlocks().UnlockAvatar(pets["a"], 10);
    EXPECT_FALSE(pets.Unlocks().EpicPetTokenBoosterUnlocked());
    Player().SetUnlockedLevel(16);
    EXPECT_TRUE(pets.Unlocks().EpicPetTokenBoosterUnlocked());
}

TEST_F(PetsTest, ALevelSuggestsWhatItsDesignerListsOrWhatHelpsWithItsGoals) {
    const DesignedPets pets(data, threePets);
    const auto powers = std::make_shared<Powers>();
    powers->Add(pets["b"], "board/blocks/sugar/Sugar", 1);
    powers->Add(pets["c"], "board/blocks/crate/Crate", 2);
    Services::Container().BindInstance<IPowerManagerService>(powers);
    Play();
    const ServiceRef<ILevelDataPayload> payload;
    LevelDefinition &level = *payload->GetLevelDefinition();
    std::vector<MatchGame::BlockGoal> &goals = level.ActiveBoardState()->blockGoalSet.Goals();
    // The level's own goals are removed so that the rankings below follow from the two counts set
    // here: 12 crates and 30 sugars.
    goals.clear();
    for (const auto &[goal, count] :
         {std::pair("board/blocks/crate/goals/Crate", 12), {"board/blocks/sugar/goals/Sugar", 30}})
        goals.emplace_back(ContentLoader::Current().Load<MatchGame::BlockDetector>(goal), count);

    auto &suggestions = *pets->GetModule<PetLevelSuggestionModule>();
    // With `unlocked` set, only pets that the player owns are considered.
    const auto suggested = [&](bool unlocked) {
        std::vector<Ref<AvatarDefinition>> avatars;
        suggestions.GetSuggested(avatars, *payload, 1, unlocked);
        return NamesOf(avatars);
    };
    EXPECT_EQ(suggestions.GetLevelRanking(*payload, pets["a"], 1), 0) << "It has no power";
    // "b" gets 30 sugars * 1 = 30. "c" gets 12 crates * 2 = 24, and its suggestionWeightBonus of
    // 10 makes 34.
    EXPECT_EQ(suggestions.GetLevelRanking(*payload, pets["b"], 1), 30);
    EXPECT_EQ(suggestions.GetLevelRanking(*payload, pets["c"], 1), 34);
    // The higher rank comes first, 34 before 30, and "a" with a rank of 0 is left out. The first
    // one is remembered as the most recent suggestion.
    EXPECT_EQ(suggested(false), "cb");
    EXPECT_EQ(suggestions.MostRecentSuggested, "c");
    EXPECT_EQ(suggested(true), "");

    // A score on the designer's list replaces the rank from the goals, so "b" falls from 30 to 0
    // yet is still listed.
    level.modelPrototype.suggestedPets.suggested = {{.levelSuggestionScore = 0, .definition = &pets["b"]}};
    EXPECT_EQ(suggestions.GetLevelRanking(*payload, pets["b"], 1), 0);
    pets.Unlocks().UnlockAvatar(pets["c"], 1);
    // A listed pet counts only if the player owns it. Until then the goals decide among the owned
    // pets, which gives "c"; once "b" is owned, the list alone decides.
    EXPECT_EQ(suggested(true), "c") << "The player lacks the one that is listed";
    pets.Unlocks().UnlockAvatar(pets["b"], 1);
    EXPECT_EQ(suggested(true), "b");

    std::vector<PetLevelSuggestionModule::Ranking> all;
    // This works from the goals and the powers alone, without the level's list, so "b" is ranked
    // again. "a" has no power and is not in the result, and "c" comes first although its power was
    // added last.
    PetLevelSuggestionModule::GetAllSuggested(all, {}, level.ActiveBoardState()->blockGoalSet, *powers->definition);
    ASSERT_EQ(all.size(), 2);
    EXPECT_EQ(all.front().pet, &pets["c"]);
    EXPECT_EQ(all.front().score, 34);
}

TEST_F(PetsTest, PetsSideBySideAreChosenEachWithItsButton) {
    const DesignedPets pets(
        data, "{avatars: ['#a', '#b', '#c'], '#View': {type: 'Template', object: {components: "
              "{AvatarView: {}}}}, '#Lesson': {type: 'TutorialDefinition'}, "
              "'#a': {type: 'PetDefinition', storageId: 'a', uiView: '#View'}, "
              "'#b': {type: 'PetDefinition', storageId: 'b', uiView: '#View', unlockLevel: 90, tutorial: '#Lesson'}, "
              "'#c': {type: 'PetDefinition', storageId: 'c', uiView: '#View'}}");
    Play();
    LevelModel &level = ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype;
    // The override puts "c" in front, though the suggestions below are added in the order a, b, c.
    level.petsOverride = {"c"};
    for (const char *name : {"a", "b", "c"}) {
        level.suggestedPets.suggested.push_back({.definition = &pets[name]});
        pets.Unlocks().AwardPetForLevel(100, pets[name]);
    }
    auto &binder = *Instantiate(ContentLoader::Current().Load<SceneObject>("demos/pet-choice/Pets"))
                        ->GetComponent<PetSelectionBinder>();
    // Binds again, then presses each button that can be pressed and notes who is selected after
    // it. The letters therefore show which pet stands at which place, from left to right, and a
    // place that cannot be pressed adds nothing.
    const auto choices = [&] {
        binder.Bind();
        std::string names;
        for (const char *place : {"1/Take", "2/Take", "3/Take"}) {
            auto &button = *PartOf(binder, place).GetComponent<Button>();
            if (!button.IsInteractable())
                continue;
            button.Click();
            names += NamesOf(pets.Selection().Selected());
        }
        return names;
    };
    EXPECT_EQ(choices(), "cab");
    // Until now the pets were won at level 100, which is not the level in play. Winning "b" at the
    // current level leaves its button as the only one that can be pressed.
    pets.Unlocks().AwardPetForLevel(ServiceRef<ILevelDataPayload>()->CurrentLevel(), pets["b"]);
    EXPECT_EQ(choices(), "b") << "It is new in this level";
    Step();
    // Two bindings have been made, yet there is one view for each place: binding again replaces
    // the earlier views and does not add to them.
    EXPECT_EQ(binder.GetComponentsInChildren<AvatarView>().size(), 3);
    binder.Unbind();
    Step();
    EXPECT_EQ(binder.GetComponentsInChildren<AvatarView>(true).size(), 0);
}

TEST_F(PetsTest, ACardDrawsOnePetAndNoneOnceItHasClosed) {
    const DesignedPets pets(data, "{avatars: ['#a', '#b'], '#View': {type: 'Template', object: {components: "
                                  "{AvatarView: {}}}}, '#a': {type: 'PetDefinition', storageId: 'a', uiView: '#View'}, "
                                  "'#b': {type: 'PetDefinition', storageId: 'b', uiView: '#View'}}");
    DesignedPets::Config().AllowSelection = true;
    // Opens the level's card once and declines it, so that the level is loaded and its suggestions
    // can be changed before the card is opened again below.
    ChooseToPlay();
    Answer(CanvasViewType::PRE_LEVEL, false);
    StepToMap();
    LevelModel &level = ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype;
    for (const char *name : {"a", "b"}) {
        level.suggestedPets.suggested.push_back({.definition = &pets[name]});
        pets.Unlocks().UnlockAvatar(pets[name], 100);
    }
    // Counts the cameras that draw into a texture and not onto the screen. The pet on the card is
    // drawn by such a camera, so the count tells how many pets are being drawn.
    const auto drawn = [] {
        return std::ranges::count_if(Camera::All(), [](const Camera *camera) { return bool(camera->TargetTexture()); });
    };
    // Other cameras may draw into textures too, so the checks compare with this count and not with
    // zero.
    const auto before = drawn();
    for (int time = 0; time < 2; ++time) {
        Norvex::ServiceRef<GameController>()->PlayLevel(Player().UnlockedLevel());
        auto &picker = *Await(CanvasViewType::PRE_LEVEL)->GetComponentInChildren<PetSelector>();
        EXPECT_EQ(drawn(), before + 1);
        EXPECT_EQ(NamesOf(pets.Selection().Selected()), "a");
        picker.CycleToNextPet();
        // Still one more than before: the camera of "a" has gone when that of "b" is there.
        EXPECT_EQ(drawn(), before + 1);
        EXPECT_EQ(NamesOf(pets.Selection().Selected()), "b");
        picker.CycleToNextPet();
        Answer(CanvasViewType::PRE_LEVEL, false);
        StepToMap();
        EXPECT_EQ(drawn(), before);
    }
}

TEST_F(PetsTest, ANewerModelTakesThePlaceOfTheOldOneOnceItHasCome) {
    // The list of avatars is empty because these pets are loaded by name as assets and are not
    // asked for through the manager. '#new' points to a model that exists, '#lost' to one that
    // does not.
    const DesignedPets pets(
        data,
        "{avatars: [], '#Old': {type: 'Template', object: {components: {AvatarView: {}}}}, "
        "'#new': {type: 'PetDefinition', uiView: '#Old', newModelTemplate: 'pets/owl/View'}, "
        "'#lost': {type: 'PetDefinition', uiView: '#Old', newModelTemplate: 'pets/nobody/View'}, "
        "'#Stage': {type: 'Template', object: {children: [{name: 'Old', components: {AvatarView: {}}}], components: "
        "{PetModelWrapper: {legacyModelAvatarView: 'Old', newModelAvatarParent: '.', newModelAvatarTemplate: "
        "'pets/owl/View'}}}}}");
    Norvex::FeatureService::Config features;
    features.OnStartEvent = &Type::Of<MapReady>();
    // FomoBox is only here because the map asks for it.
    features.BundleOnlyFeatures = {{.FeatureName = NewPetModelModule::FEATURE_NAME, .AssetBundle = "pets"},
                                   {.FeatureName = "FomoBox"}};
    Services::Container().BindInstance(std::make_shared<Norvex::FeatureService>(features));
    Step(2);

    // The described template has no avatar and so counts as "old", while the owl's view brings its
    // own name. It also checks that AnimatorReference finds the view's animator, or null for no
    // view.
    const auto modelOf = [](AvatarView *view) {
        EXPECT_EQ(Norvex::AnimatorReference(view).Animator(), view ? view->Animator() : nullptr);
        return view && view->Avatar() ? view->Avatar()->Name() : "old";
    };
    // The view arrives through a callback, perhaps some frames later when the model has to be
    // loaded first, so this steps for up to 60 frames until it is there.
    const auto made = [&](const char *pet) {
        Ref<AvatarView> view;
        const SceneObject &place = *Instantiate(pets.Load<SceneObject>("Old"));
        pets[pet].InstantiateTemplateAndGetAvatarView(*place.GetTransform(),
                                                      [&](AvatarView *created) { view = created; });
        for (int frame = 0; frame < 60 && !view; ++frame)
            Step();
        EXPECT_TRUE(view);
        return modelOf(view.Get());
    };
    // The stage starts with the old model as a child and knows the template of the new one. After
    // loading, exactly one of them may be shown, never both.
    const auto staged = [&] {
        const SceneObject &stage = *Instantiate(pets.Load<SceneObject>("Stage"));
        Step(10);
        const std::vector<AvatarView *> shown = stage.GetComponentsInChildren<AvatarView>();
        EXPECT_EQ(shown.size(), 1);
        return modelOf(shown.front());
    };
    EXPECT_EQ(made("new"), "old") << "It is switched off";
    EXPECT_EQ(staged(), "old");
    DesignedPets::Config().UseNewPetModel = true;
    EXPECT_EQ(made("new"), "Owl");
    EXPECT_EQ(staged(), "Owl");
    // If the new model cannot be loaded, the pet still gets a view, made from its old template,
    // and the error names the path.
    EXPECT_EQ(made("lost"), "old");
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("pets/nobody/View")));
}

}
