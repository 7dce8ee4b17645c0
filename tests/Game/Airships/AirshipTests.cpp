/*
 * Follows airships from the catalogue to the screens: owning and choosing them through
 * IAirshipService, loading models through WendalAirshipFactory, then the profile page, the social
 * panel and rewards. Tests that need an airship for sale call OpenVault, which binds a FakeVault.
 * The vault asks the airship service who owns what and puts its purchases there, so a sale in the
 * panel shows up in the service. Tests call Step where models or views need time before they are
 * read.
 */
#include "Game/Airships/AirshipService.h"
#include "Game/Airships/AirshipSocialPanelCanvasView.h"
#include "Game/Airships/AirshipsViewerComponent.h"
#include "Game/Events/MapEvents.h"
#include "Game/GameFixture.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"
#include "Game/UI/Carousel/Carousel.h"

#include "Engine/Rewards/RewardsFixture.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;
using testing::ElementsAre;

// Offers one airship until End is called or the player has bought it.
struct FakeVault final : IAirshipVaultHelper {
    // Asked of the service each time, so the vault has no ownership of its own that could differ
    // from the player's.
    bool DoesUserOwnVaultAirship() const override { return ServiceRef<IAirshipService>()->DoesUserOwnAirship(key); }
    bool IsAirshipAvailable() const override { return isOpen && !DoesUserOwnVaultAirship(); }
    std::string AirshipKey() const override { return key; }
    int32_t GetFinalCostInCoins() const override { return 400; }
    // The airship is added before onComplete is called, so the callback already finds it owned. No
    // coins are taken, and the purchase succeeds each time.
    void Purchase(const Delegate<void(bool)> &onComplete) override {
        ServiceRef<IAirshipService>()->AddAirshipToUser(key);
        onComplete(true);
    }
    int64_t TimeLeft() const override { return 3600; }
    bool IsOnLowTime() const override { return false; }
    int32_t MaxPopupShown() const override { return -1; }
    int32_t NumShown() const override { return 0; }
    // The flag falls before the event is raised: a listener that asks IsAirshipAvailable in its
    // handler must already get false.
    void End() {
        isOpen = false;
        RaiseAirshipVaultEnded();
    }

    // Has to be a key of the catalogue, as AddAirshipToUser leaves out others and a purchase would
    // then change nothing.
    const std::string key = "airship_croissant";
    bool isOpen = true;
};

struct AirshipsTest : GameTest {
    // Takes the first T on the stage without checking that there is one, so the page that holds it
    // must have been made before.
    template <typename T>
    static T &The() {
        return *Stage::Current().FindComponents<T>().front();
    }
    // Call this before the page is bound or shown. The caller gets the vault back to End the offer
    // later.
    std::shared_ptr<FakeVault> OpenVault() {
        const auto vault = std::make_shared<FakeVault>();
        Services::Container().BindInstance<IAirshipVaultHelper>(vault);
        return vault;
    }
    // The part is a path below the object, such as "New/Price". It must exist and hold a Label,
    // since neither is checked.
    static std::string TextIn(const Component &object, std::string_view part) {
        return object.GetTransform()->Find(part)->GetComponent<Label>()->Text();
    }
    // Looks the entries up anew on each call, so an index counts within the list as it is now, not
    // as it was before the last Bind.
    static std::vector<SelectableAirshipContainer *> Entries() {
        return The<AirshipsViewerComponent>().GetComponentsInChildren<SelectableAirshipContainer>();
    }
    static std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const SelectableAirshipContainer *entry : Entries())
            names.push_back(TextIn(*entry, "Title"));
        return names;
    }
    // Also false if the part itself is active but something above it is hidden.
    static bool Shows(const Component &object, std::string_view part) {
        return object.GetTransform()->Find(part)->Host()->IsActiveInHierarchy();
    }

    const ServiceRef<IAirshipService> airships{};
};

TEST_F(AirshipsTest, OnlyAirshipsOfTheCatalogueCanBeOwned) {
    int news = 0;
    Services::Event()->AddEventHandler<NewAirshipAddedEvent>([&] { ++news; });
    EXPECT_EQ(airships->UserAirshipKey(), "airship_default");
    // The empty key counts as owned, though it names no airship.
    EXPECT_TRUE(airships->DoesUserOwnAirship(""));
    airships->AddAirshipToUser("airship_mon");
    EXPECT_FALSE(airships->DoesUserOwnAirship("airship_mon"));
    EXPECT_EQ(news, 0);
    airships->AddAirshipToUser("airship_moon");
    airships->AddAirshipToUser("airship_moon");
    EXPECT_TRUE(airships->DoesUserOwnAirship("airship_moon"));
    // The second addition is announced as well, although the airship was owned by then: listeners
    // hear of each valid call, not of each new airship.
    EXPECT_EQ(news, 2);
    airships->SetUserAirshipKey("airship_moon");
    airships->RemoveAirshipFromUser("airship_moon");
    EXPECT_FALSE(airships->DoesUserOwnAirship("airship_moon"));
    // Taking an airship away doesn't touch the choice, so the chosen key can name one that is no
    // longer owned.
    EXPECT_EQ(airships->UserAirshipKey(), "airship_moon");
}

TEST_F(AirshipsTest, AModelThatIsMissingGivesWayToTheDefaultOne) {
    const auto make = [](const char *key, const char *model) {
        auto definition = CreateAsset<WendalAirshipDefinition>(key);
        SetField(definition.get(), "m_AirshipKey", key);
        SetField(definition.get(), "m_AirshipTemplateWeakReference", model);
        return definition;
    };
    const auto standard = make("airship_default", "airships/Default");
    const auto broken = make("broken", "airships/Nowhere");
    // Shares its key with the definition before it. Both are listed, but a search by key finds the
    // first.
    const auto again = make("broken", "airships/Moon");
    const auto factory = CreateAsset<WendalAirshipFactory>();
    FieldOf<std::vector<Ref<WendalAirshipDefinition>>>(factory.get(), "m_AirshipDefinitions") = {
        standard.get(), broken.get(), again.get()};
    factory->Initialize();
    EXPECT_THAT(factory->AllAirshipKeys(), ElementsAre("airship_default", "broken", "broken"));
    EXPECT_EQ(factory->FindAirshipDefinition("broken"), broken.get());
    EXPECT_FALSE(factory->HasAirshipDefinition("unknown"));
    // An unknown key gives the default definition instead of null, so only HasAirshipDefinition
    // tells whether a key exists.
    EXPECT_EQ(factory->FindAirshipDefinition("unknown"), standard.get());

    SceneObject *model = nullptr;
    factory->GetAirshipTemplate("broken", [&](SceneObject *loaded) { model = loaded; });
    Step(10);
    ASSERT_TRUE(model);
    // The callback gets the default's model, while the broken definition's own Template stays
    // empty.
    EXPECT_EQ(model, standard->Template.Get());
    EXPECT_FALSE(broken->Template);

    SceneObject *parent = SceneObject::New("Gone");
    int instances = 0;
    factory->InstantiateAirship(
        "unknown", [&](const std::string &, SceneObject &) { ++instances; }, *parent->GetTransform());
    // No Step is needed here: the default template came with the request above, so the callback
    // has run before InstantiateAirship returns. The instance bears the key "airship_default", not
    // the one that was asked for.
    EXPECT_EQ(instances, 1) << "It has been loaded by now";
    EXPECT_EQ(parent->GetComponentInChildren<AirshipBehaviour>()->AirshipKey(), "airship_default");
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Airship key \"unknown\" not found")));
}

TEST_F(AirshipsTest, TheProfilePageHasThePlayersAirshipsAfterTheOneForSale) {
    MakeMapPages();
    airships->AddAirshipToUser("airship_cupcake");
    The<AirshipsViewerComponent>().Bind();
    // Plum Puff is airship_cupcake and Cherry Breeze the default airship, as the clicks below
    // show. The mysterious entry comes last.
    EXPECT_THAT(Names(), ElementsAre("Plum Puff", "Cherry Breeze", "Who goes there?"));

    const auto vault = OpenVault();
    The<AirshipsViewerComponent>().Bind();
    Step(10);
    The<AirshipsViewerComponent>().RefreshViews();
    EXPECT_THAT(Names(), ElementsAre("Golden Crescent", "Plum Puff", "Cherry Breeze", "Who goes there?"));
    const SelectableAirshipContainer &forSale = *Entries()[0];
    EXPECT_EQ(TextIn(forSale, "New/Price"), "Get it for 400");
    EXPECT_TRUE(Shows(forSale, "New"));
    // No Bind follows: the entry that is already shown has to change from its price to its lock
    // when the vault's event arrives.
    vault->End();
    EXPECT_TRUE(Shows(forSale, "Locked"));
    EXPECT_FALSE(Shows(forSale, "New"));
    EXPECT_EQ(TextIn(forSale, "Flavor"), "Flaky, but she has never lost a passenger.");

    // The default airship is still chosen, so adding airship_cupcake didn't select it.
    EXPECT_TRUE(Shows(*Entries()[2], "Chosen"));
    Entries()[1]->OnAirshipClicked();
    EXPECT_EQ(airships->UserAirshipKey(), "airship_cupcake");
    EXPECT_TRUE(Shows(*Entries()[1], "Chosen"));
    EXPECT_FALSE(Shows(*Entries()[2], "Chosen"));
}

TEST_F(AirshipsTest, ThePanelSellsAnAirshipAndChangesToOthers) {
    const auto vault = OpenVault();
    auto &page = The<AirshipSocialPanelCanvasView>();
    page.ShowView();
    Step(10);
    // One for sale, the default one and the mysterious one.
    EXPECT_EQ(page.Carousel()->ItemCount(), 3);
    EXPECT_EQ(page.NameTextObject()->Text(), "Golden Crescent");
    EXPECT_EQ(page.BuyButtonText()->Text(), "Get it for 400");
    EXPECT_TRUE(page.BuyButton()->IsActiveSelf());
    EXPECT_FALSE(page.SelectButton()->IsActiveSelf());
    page.HandleBuyClicked();
    EXPECT_TRUE(airships->DoesUserOwnAirship("airship_croissant"));

    // Showing the page again lets it take in the purchase. The scroll value runs from 0 for the
    // first item to 1 for the last.
    page.HideView();
    page.ShowView();
    Step(10);
    page.Carousel()->SetScrollValue(1);
    EXPECT_EQ(page.NameTextObject()->Text(), "Who goes there?");
    page.HandleSelectClicked();
    EXPECT_EQ(airships->UserAirshipKey(), "airship_default") << "Nobody flies the mysterious one";
    page.Carousel()->SetScrollValue(0);
    EXPECT_EQ(page.NameTextObject()->Text(), "Golden Crescent");
    page.HandleSelectClicked();
    Step(10);
    EXPECT_EQ(airships->UserAirshipKey(), "airship_croissant");
}

TEST_F(AirshipsTest, AnAirshipCanBeWonButNoMisspeltOne) {
    const ServiceRef<Norvex::IRewardService> rewards;
    Norvex::TestSource source{"gift", "Free"};
    // The reward's type is the general "AirshipChallenge"; which airship it brings is in the "id"
    // of its data.
    const auto win = [&](const char *key) {
        rewards->Apply(Norvex::RewardModel("AirshipChallenge", 1, Dictionary{{"id", key}}), &source);
    };
    win("airship_moon");
    EXPECT_TRUE(airships->DoesUserOwnAirship("airship_moon"));
    // Winning an airship also chooses it, unlike AddAirshipToUser.
    EXPECT_EQ(airships->UserAirshipKey(), "airship_moon");
    win("airship_mon");
    EXPECT_EQ(airships->UserAirshipKey(), "airship_moon");
    airships->RemoveAirshipFromUser("airship_moon");
    // Here the reward's type is the airship's key itself, without any data.
    rewards->Apply(Norvex::RewardModel("airship_moon", 1), &source);
    EXPECT_TRUE(airships->DoesUserOwnAirship("airship_moon")) << "Its key is enough";
    // Exactly one error: the misspelt key is logged, the two valid rewards log nothing.
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("isn't in factory")));
}

}
}
