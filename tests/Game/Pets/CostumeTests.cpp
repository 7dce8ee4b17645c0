/*
 * Grants clothes and tokens through the reward service and runs the cards and popups that show or
 * sell them. The fixture listens for granted rewards and collects their names, so a test can
 * compare what one call announced. Fakes for quests, events and the till feed the popups with
 * chosen values, while wardrobe and layouts are the game's own. The token tests follow progress
 * from the player's statistics to the bar on a card and to the popup after a level.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/OutOfMoves/OffersFixture.h"
#include "Game/Pets/Costumes/IPetsTokenSubQuestModel.h"
#include "Game/Pets/Costumes/PetSalePopups.h"
#include "Game/Pets/Costumes/PetsTokenPostGamePopup.h"
#include "Game/Pets/DesignedPets.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"
#include "Game/Player/Stats.h"
#include "Game/Store/FakeTill.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/Services/EngineEvents.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// Tests how clothes are granted and sold, with the game's own wardrobe.
struct CostumeTest : OffersTest {
    CostumeTest() {
        Services::Event()->AddEventHandler<RewardGrantedEvent>([this](RewardGrantedEvent &event) {
            // A piece of clothing is listed by its id. Rewards without one, such as coins, are
            // listed by their key.
            const Value *id = event.Reward->FindData("id");
            granted.push_back(id ? Convert<std::string>(*id) : event.Reward->Key);
        });
    }
    static WardrobeModule &Wardrobe() { return *WardrobeModule::Find(); }
    std::vector<std::string> Granted(const RewardModel &reward) {
        rewards->Apply(reward, &source);
        // The list is emptied with each call, so a result holds only what this reward announced.
        // That works because the events are sent before Apply returns.
        return std::exchange(granted, {});
    }

    const ServiceRef<IRewardService> rewards{};
    std::vector<std::string> granted;
    TestSource source{"gift", "Free"};
};

// Token quest whose values a test sets directly through the fields that begin with "the".
// RefreshLastProgress copies the progress as the real step of marking tokens as seen would, so a
// test can tell from LastProgress whether it was called.
struct FakeTokens : FakeEventModel, IPetsTokenSubQuestModel {
    FAKE_PROPERTY(Dictionary, ConfigTree)
    FAKE_PROPERTY(Dictionary, Config)
    FAKE_PROPERTY(Dictionary, StateObject)
    FAKE_PROPERTY(std::vector<std::string>, SubQuestIds)
    FAKE_PROPERTY(QuestModelState, State)
    FAKE_PROPERTY(float, Progress)
    FAKE_PROPERTY(bool, PreviouslyCompleted)
    FAKE_PROPERTY(bool, PreviouslyExpired)
    FAKE_PROPERTY(bool, CanMakeProgressOnLevelWin)
    FAKE_PROPERTY(int32_t, Amount)
    FAKE_PROPERTY(std::string, ObjectType)
    FAKE_PROPERTY(std::string, Variant)
    FAKE_PROPERTY(float, LastProgress)
    FAKE_PROPERTY(std::string, TrackingKey)
    void RefreshLastProgress() override { theLastProgress = theProgress; }
};

struct FakeTokenEvent final : FakeTokens, IPetsTokenQuestModel {};
// Gives out whatever models a test has put in, under the ids by which the popup looks them up.
struct FakeQuests final : IQuestModelManager {
    const ModelMap &Models() const override { return models; }
    ModelMap models;
};

}

TEST_F(CostumeTest, EachPieceIsAnnouncedUnlessThePlayerHasIt) {
    // A piece can be owned only once, so a quantity of 3 still gives a single announcement.
    EXPECT_THAT(Granted({"AvatarWearable", 3, {{"id", "Crown"}}}), ElementsAre("Crown"));
    EXPECT_THAT(Granted({"AvatarWearable", 1, {{"id", "Crown"}}}), ElementsAre());
    EXPECT_THAT(Granted({"AvatarWearable", 1, {{"id", "Moustache"}}}), ElementsAre());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("unknown avatar wearable: Moustache")));

    // Only the pieces that the player lacks are announced, and with them the collection is
    // complete. Granted once more it has nothing to give, so coins are paid instead.
    EXPECT_THAT(Granted({"AvatarWearableCollection", 1, {{"id", "Royal"}}}), ElementsAre("Pearls", "RoyalCape"));
    EXPECT_TRUE(Wardrobe().Has(*Wardrobe().GetCollection("Royal")));
    EXPECT_THAT(Granted({"AvatarWearableCollection", 2, {{"id", "Royal"}}}), ElementsAre("Coins"));
}

TEST_F(CostumeTest, ACategoryGivesWhatIsMissingAndThenItsFallbackWithinTheCall) {
    for (const Ref<WearableCollectionDefinition> &collection : Wardrobe().GetCategory("Everyday")->collections) {
        for (const Ref<WearableDefinition> &wearable : collection->wearables) {
            // Unlocking goes past the reward service and adds nothing to the granted list. ChefHat
            // stays the one piece missing.
            if (wearable->Name() != "ChefHat")
                Wardrobe().Unlock(*wearable);
        }
    }
    // The first of the three gives the hat. The other two already find the category complete,
    // within the same call, and fall back to coins.
    EXPECT_THAT(Granted({"PetWearableCategoryCommon", 3}), ElementsAre("ChefHat", "Coins", "Coins"));
}

TEST_F(CostumeTest, WithoutAWardrobeAPieceIsPaidAsItsSubstitute) {
    // These pets come without a wardrobe, so Find returns null. Wardrobe() dereferences that
    // pointer and can't be used in this test.
    const DesignedPets undressed(data, "{avatars: ['#ada'], '#ada': {type: 'PetDefinition', storageId: 'ada'}}");
    ASSERT_FALSE(WardrobeModule::Find());
    EXPECT_FALSE(Granted({"AvatarWearable", 1, {{"id", "Crown"}}}).empty());
    EXPECT_THAT(Granted({"AvatarWearableCollection", 1, {{"id", "Royal"}}}), ElementsAre("Coins"));
}

TEST_F(CostumeTest, TokensFromTheBakersCountOnTheCards) {
    const Dictionary event =
        Json::Parse(ReadFile(Folders::Content() / "backend/calendar/petTokens.json")).AsDictionary();
    for (const std::string rarity : {"Common", "Rare", "Epic"}) {
        // The reward names the rarity in lower case, while the quest id in the calendar ends with
        // a capitalised one.
        Granted({"PetTokenProgress", 3, {{"rarityId", ToLower(rarity)}}});
        const Dictionary card =
            event["subquests"].AsDictionary()["petTokens" + rarity].AsDictionary()["data"].AsDictionary();
        // The object type and variant are read from the calendar, and the count is looked up under
        // them. A name changed on one side only would leave the card without progress, and this
        // fails then.
        const Dictionary counts = Player().GetComponent<Stats>()->Board()[card["objectType"].AsText()].AsDictionary();
        EXPECT_EQ(counts[card["variant"].AsText()], Value(3)) << rarity;
    }
}

TEST_F(CostumeTest, TokensFillTheBarWhichBeginsAnewWhenItIsFull) {
    SceneObject *shelf = SceneObject::New<RectTransform>("Shelf");
    shelf->AddComponent<Canvas>();
    PetsTokenCard &card =
        *Instantiate(ContentLoader::Current().Load<Template>("costumes/TokenCard")->Root(), shelf->GetTransform())
             ->GetComponent<PetsTokenCard>();
    // With an amount of 10, going from 0.4 to 0.7 shows 4 tokens and adds 3. From 0.8 to 0.2 with
    // a completion, 2 fill the bar and 2 begin the next, so 4 are added, the bar ends at 2 and one
    // level is awarded. A progress of 0.25 is 2.5 tokens and shows as 2. Progress that falls
    // without a completion gives -2, and the bar stays at 5.
    const struct {
        float lastProgress, progress;
        bool completed;
        int32_t current, toAdd, end, levels;
    } cases[] = {
        {0.4f, 0.7f, false, 4, 3, 7, 0},
        {0.8f, 0.2f, true, 8, 4, 2, 1},
        {0.25f, 0.25f, false, 2, 0, 2, 0},
        {0.5f, 0.3f, false, 5, -2, 5, 0},
    };
    for (const auto &[lastProgress, progress, completed, current, toAdd, end, levels] : cases) {
        FakeTokens tokens;
        tokens.theAmount = 10;
        tokens.theLastProgress = lastProgress;
        tokens.theProgress = progress;
        tokens.thePreviouslyCompleted = completed;
        card.Init(tokens);
        EXPECT_EQ(card.CurrentTokenCount(), current);
        EXPECT_EQ(card.TokenCountToAdd(), toAdd);

        int32_t awarded = 0;
        const Connection counting = card.LevelAwarded.Add([&awarded] { ++awarded; });
        const Routine routine = card.AwardTokensRoutine();
        card.StartRoutine(routine);
        // The limit turns a routine that never finishes into a failure instead of an endless loop.
        for (int frame = 0; frame < 1200 && !routine.IsOver(); ++frame)
            Step();
        // The handler refers to a counter local to this pass, and the card lives on into the next
        // one.
        card.LevelAwarded.Remove(counting);
        EXPECT_TRUE(routine.IsOver());
        EXPECT_EQ(card.CurrentTokenCount(), end);
        EXPECT_EQ(awarded, levels);
    }
}

TEST_F(CostumeTest, NewTokensAreShownOnceAndNotOnATurnedScreen) {
    const auto event = std::make_shared<FakeTokenEvent>();
    const auto common = std::make_shared<FakeTokens>(), rare = std::make_shared<FakeTokens>();
    event->theId = "tokens";
    event->theSubQuestIds = {"common", "rare"};
    common->theAmount = rare->theAmount = 10;
    // Only the rare quest has progress: 0.2 of 10 is 2 new tokens. The common one stays at
    // nothing, so its card has to be hidden.
    rare->theProgress = 0.2f;
    Provide<IQuestModelManager, FakeQuests>().models = {{"tokens", event}, {"common", common}, {"rare", rare}};
    auto &events = Provide<IEventModelManager, FakeEventModelManager>();
    events.models.push_back(event);
    events.Add<FakeEventModel>("other");

    const auto config = std::make_shared<PetsTokenPostGamePopupConfig>();
    config->ID = "tokens";
    Open(config, 60);
    // The popup has marked the tokens as seen, so another opening would find no difference to
    // show.
    EXPECT_EQ(rare->LastProgress(), 0.2f);
    const auto groups = popup->GetComponentsInChildren<PetsTokenCardGroup>();
    // The popup holds several groups of cards, of which the one in use has to be found. Its cards
    // follow the order of the quest ids, common before rare.
    const auto group = std::ranges::find_if(groups, &PetsTokenCardGroup::IsShowing);
    ASSERT_NE(group, groups.end());
    EXPECT_FALSE((*group)->Cards()[0]->Host()->IsActiveSelf()) << "It has got none";
    EXPECT_TRUE((*group)->Cards()[1]->Host()->IsActiveSelf());
    Services::Event()->Dispatch<ScreenOrientationChangeEvent>();
    Step(60);
    // The popup may be destroyed by now and not just closed, so the reference is tested first.
    EXPECT_FALSE(popup && popup->IsOpen());

    config->ID = "other";
    // Open would wait for a popup that never comes, as "other" is an event without a token quest.
    // It is therefore requested directly.
    Services::Popup()->DisplayImmediate(config);
    Step(20);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Pet Token Quest Model is null for quest id other")));
}

TEST_F(CostumeTest, ASaleOffersItsOwnProductUntilItEnds) {
    // No sale is running yet, so the setup refuses and the popup reports it.
    Services::Popup()->DisplayImmediate(std::make_shared<PetCostumeSalePopupConfig>());
    Step(20);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Setup returned false")));

    const auto begin = [](const char *layout) {
        ServiceRef<ITimeboxService>()->AddEvent({"Sale", 7200, Dictionary{{"productLayoutId", layout}}});
    };
    FakeTill &till = Provide<Tarrowby::IPurchaseService, FakeTill>();
    begin("pet_collection_item");
    Open(std::make_shared<PetCostumeSalePopupConfig>());
    auto &collection = *popup->GetComponentInChildren<ProductPetCollection>(true);
    ASSERT_TRUE(collection.Collection());
    EXPECT_EQ(collection.Collection()->Name(), "Royal");
    EXPECT_TRUE(collection.IsPopular());
    EXPECT_EQ(TextOf("Name"), "Royal Ball");
    collection.OnButton();
    ASSERT_EQ(till.asked.size(), 1u);
    // The cast gives null for a purchase of another kind, which the assertion catches before the
    // source is read.
    const auto *purchase = dynamic_cast<const AvatarWearablePurchaseContext *>(till.asked[0]);
    ASSERT_TRUE(purchase);
    EXPECT_EQ(purchase->source, AvatarWearablePurchaseContext::Source::POPUP);
    // The till holds the purchase until it is completed here. Input must be released after a
    // failure too, or the player could press nothing more.
    till.asked[0]->OnComplete(false);
    EXPECT_FALSE(StoreProduct::IsInputBlocked());
    collection.OnButton();
    EXPECT_TRUE(StoreProduct::IsInputBlocked());
    // Too few coins end the second attempt by an event and not through OnComplete, so this way out
    // has to release the input as well.
    Services::Event()->Dispatch<InsufficientFundsEvent>();
    EXPECT_FALSE(StoreProduct::IsInputBlocked());
    popup->Close();
    Step(60);

    begin("pet_collection_bundle_item");
    Open(std::make_shared<PetBundlePopupConfig>());
    std::vector<std::string> shown;
    for (const RewardItem *reward : popup->GetComponentsInChildren<RewardItem>())
        shown.push_back(reward->Key());
    EXPECT_THAT(shown, ElementsAre("Coins", "SpoonBooster", "BombBreakerBooster"));
}

}
