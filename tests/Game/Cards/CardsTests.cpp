/*
 * Tests the cards shown around a level: the one before it, the one after a win, the sliders, the
 * banners, the pets and the explanations of pieces. The fixture starts a level, puts its own
 * advert service in place and opens popups directly by type. Popups are pooled, so many tests open
 * and close one first, change its parts or fields, and open the same instance again. Results are
 * read from the parts that are shown, from the layout, and from the events collected in `heard`.
 * Tests for live events add a model manager whose quests decorate the cards.
 */
#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Achievements/ModPieceGameplayFtuePopup.h"
#include "Game/Adverts/NullVideoAdService.h"
#include "Game/Cards/LevelBanner.h"
#include "Game/Cards/PreLevelImageSetter.h"
#include "Game/Cards/PreLevelPopup.h"
#include "Game/Cards/PrePostLevelPopupsBanners.h"
#include "Game/Cards/SliderPopups.h"
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Level/IEventBannerComponentsConfig.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/EventKit/SlotFiller.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/GameFixture.h"
#include "Game/Pets/DesignedPets.h"
#include "Game/Pets/PetSuggester.h"
#include "Game/PieceGuideProperties.h"
#include "Game/RewardBoost/BoostARewardPopup.h"
#include "Game/ShownParts.h"
#include "Game/Store/IOfferViews.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Layout.h"

using namespace Tarrowby;
using Norvex::Services;
using testing::ElementsAre;

namespace {

// Serves as the advert service and as the handler of its own placements. Play only records the
// placement and keeps the callback; the advert lasts until the test calls `finish` with its
// result.
struct CardAdverts final : NullVideoAdService, IPlacementHandler {
    void SetPlacement(std::string_view name, bool) override { placement = name; }
    bool IsUserEligible() override { return true; }
    // Without a placement nothing can play, so a button has to name its own before it asks.
    bool CanPlay() override { return canPlay && !placement.empty(); }
    void Play(Delegate<void(bool)> callback) override {
        played.push_back(placement);
        finish = std::move(callback);
    }
    IPlacementHandler *GetHandler(std::string_view) override { return this; }
    Norvex::RewardModels EarnedRewards() const override { return {}; }
    Norvex::RewardModels TakeRewards() override { return {}; }
    Dictionary PropertiesData() const override {
        Dictionary reward, data;
        reward.Set("key", "RainbowCakeBooster");
        List rewards;
        // The first entry is a number and not a dictionary. Whoever reads the rewards has to get
        // past it to the booster behind it.
        rewards.Add(7);
        rewards.Add(reward);
        data.Set("rewards", rewards);
        return data;
    }

    bool canPlay = true;
    std::string placement;
    std::vector<std::string> played;
    Delegate<void(bool)> finish;
};

// An offer whose visibility is simply whether its object is active. It remembers the location it
// was given and leaves the callback uncalled.
struct CardOffer final : Component, IOfferContainerComponent {
    void Initialize(std::string_view at, Action) override {
        location = at;
        Host()->SetActive(true);
    }
    bool IsShowing() const override { return Host()->IsActiveSelf(); }
    void Cleanup() override { Host()->SetActive(false); }
    // Declares the interface to the type system, because a test assigns this component to a
    // popup's field by name.
    static void Describe(TypeDescription<CardOffer> type) {
        type.Base<Component>().Interface<IOfferContainerComponent>();
    }

    std::string location;
};
DESCRIBED_TYPE(CardOffer, "Tests.CardOffer")

struct CardsTest : GameTest {
    // The level is started first and the adverts are bound afterwards, so the popups that a test
    // opens find this service.
    CardsTest() {
        Play();
        Services::Container().BindInstance<IVideoAdService>(adverts);
    }
    // Displays the popup directly and steps so that it can settle. A test that wants to catch it
    // during its opening passes fewer frames. Fails if no popup of the type is there afterwards.
    Norvex::AbstractPopup &Open(int32_t type, int frames = 30) {
        const auto config = std::make_shared<Norvex::PopupConfig>();
        config->type = type;
        Services::Popup()->DisplayImmediate(config);
        Step(frames);
        return Require(Services::Popup()->GetPopupOfType(type), "popup");
    }
    // The steps let the popup finish hiding, so that the next opening starts from a closed one.
    void Shut(Norvex::AbstractPopup &popup) {
        popup.Close();
        Step(30);
    }
    // Opens and closes the popup, so that a test can change the pooled instance before its next opening.
    Norvex::AbstractPopup &Pooled(int32_t type) {
        Norvex::AbstractPopup &popup = Open(type);
        Shut(popup);
        return popup;
    }
    // Adds the name to `heard` whenever the event comes, so the list shows the order across
    // different events.
    template <typename Event>
    void Listen(const std::string &name) {
        Services::Event()->AddEventHandler<Event>([this, name] { heard.push_back(name); });
    }
    // Both the path and the button have to exist, for the result is dereferenced unchecked.
    static Button &ButtonAt(const Component &popup, const std::string &path) {
        return *PartOf(popup, path).GetComponent<Button>();
    }

    const std::shared_ptr<CardAdverts> adverts = std::make_shared<CardAdverts>();
    std::vector<std::string> heard;
};

TEST_F(CardsTest, BoostersAndTheVideoShareTwoRows) {
    // The video takes a place like a booster. Up to four places fit in the first row; more are
    // split in two, with the odd one in the first. Four boosters and the video make five, so 3 and
    // 2; seven boosters make 4 and 3.
    const struct {
        size_t boosters;
        bool video;
        size_t first, second;
    } cases[] = {{3, true, 4, 0}, {4, true, 3, 2}, {4, false, 4, 0}, {5, false, 3, 2}, {7, false, 4, 3}};
    for (const auto &given : cases) {
        // One name repeated is enough, since only the number of boosters matters here. It is set
        // before the popup opens, which then builds its rows from it.
        Services::Config()->Get<PreLevelPopupConfig>()->PreGameBoosterNames.assign(given.boosters,
                                                                                   "BombBreakerBooster");
        adverts->canPlay = given.video;
        auto &popup = Open(CanvasViewType::PRE_LEVEL);
        EXPECT_EQ(ShownChildren(popup, "Boosters/Row 1").size(), given.first) << given.boosters;
        EXPECT_EQ(ShownChildren(popup, "Boosters/Row 2").size(), given.second) << given.boosters;
        Shut(popup);
    }
}

TEST_F(CardsTest, TheCardBeforeALevelWaitsForItsSequenceAndIsPlayedOnce) {
    Services::Config()->Get<PreLevelPopupConfig>()->PlayShowAnimation = true;
    Listen<Norvex::PopupDisplayedEvent>("displayed");
    Listen<PlayPreLevelInterstitial>("interstitial");
    // Six frames are too few for the opening sequence: the button is still locked, the plate is at
    // scale 0 and no event has come. After 40 more all of this has changed.
    auto &popup = Open(CanvasViewType::PRE_LEVEL, 6);
    EXPECT_FALSE(ButtonAt(popup, "Accept").IsInteractable());
    EXPECT_THAT(heard, testing::IsEmpty());
    EXPECT_EQ(PartOf(popup, "Video/Plate").LocalScale().x, 0);
    Step(40);
    EXPECT_TRUE(ButtonAt(popup, "Accept").IsInteractable());
    EXPECT_EQ(PartOf(popup, "Video/Plate").LocalScale().x, 1);

    // A purchase that begins in the store blocks input on the card as well, which shows in its
    // canvas group.
    Norvex::StartBlockadeEvent purchase;
    purchase.Mask = int(GameSpecificBlockadeType::StoreProductInput);
    Services::Event()->Dispatch(purchase);
    EXPECT_FALSE(popup.GetComponent<CanvasGroup>()->IsInteractable());

    // Called directly, this works in spite of the blockade. The second call stands for a double
    // tap and must not bring a second interstitial.
    popup.Affirmative();
    popup.Affirmative();
    EXPECT_FALSE(popup.IsOpen());
    EXPECT_THAT(heard, ElementsAre("displayed", "interstitial"));
}

TEST_F(CardsTest, AVideoCanBeTriedAgainAndOnceWatchedSparesTheInterstitial) {
    Listen<PlayPreLevelInterstitial>("interstitial");
    auto &popup = Open(CanvasViewType::PRE_LEVEL);
    // The picture comes from the booster in the reward data of the advert service, the entry after
    // the number.
    EXPECT_EQ(PictureAt(popup, "Plate/Reward"), PictureNamed("pictures/pieces/rainbow"));
    // The failed run comes first: it has to leave the button usable for the second one. Only
    // success locks the button and shows the check mark.
    for (const bool success : {false, true}) {
        // Sets the placement that a visit to the store leaves behind. The button has to replace it.
        adverts->placement = "OOL";
        ButtonAt(popup, "Video").Click();
        // An empty placement makes CanPlay refuse, so once the advert has ended the button cannot
        // lean on the placement left from the click.
        adverts->placement.clear();
        adverts->finish(success);
        EXPECT_EQ(ButtonAt(popup, "Video").IsInteractable(), !success);
        EXPECT_EQ(IsShown(popup, "Plate/Check"), success);
    }
    popup.Affirmative();
    // Both adverts ran under the button's own placement and neither under the "OOL" that was set
    // before the click.
    EXPECT_THAT(adverts->played, ElementsAre("EAB", "EAB"));
    EXPECT_THAT(heard, testing::IsEmpty());
}

TEST_F(CardsTest, AnOfferTakesRoomOnlyWhileItIsThere) {
    // The card before a level tells the offer where it is; the card after a win gives an empty
    // location.
    for (const auto &[type, location] :
         {std::pair(CanvasViewType::PRE_LEVEL, "tryAgain"), {CanvasViewType::WIN_LEVEL, ""}}) {
        auto &popup = Pooled(type);
        const auto height = [&] { return PartOf(popup, "Card").GetComponent<RectTransform>()->Height(); };
        // Measured before the offer is added, as the height to compare with.
        const float without = height();
        SceneObject &place = *PartOf(popup, "Content/Offer").Host();
        // Asks for a height of at least 100, so that the growth of the card can be measured. The
        // check below allows one unit less.
        place.AddComponent<LayoutElement>()->SetLength(RectTransform::Axis::Vertical, {.minimum = 100});
        CardOffer *offer = place.AddComponent<CardOffer>();
        // The field is assigned by name while the popup is closed. The next opening uses the same
        // pooled instance and finds the offer in it.
        ASSERT_TRUE(Instance::Of(popup).Set("offerContainerComponent", ToValue(offer)));
        Open(type);
        EXPECT_EQ(offer->location, location);
        EXPECT_GT(height(), without + 99);
        Shut(popup);
        // Closing the card has to clean up the offer, which deactivates its object.
        EXPECT_FALSE(offer->IsShowing());
    }
}

TEST_F(CardsTest, EventsAndPetsHaveTheirPlaces) {
    using enum BindableObjectLocation;
    const auto height = [](const Component &popup) {
        return PartOf(popup, "Card").GetComponent<RectTransform>()->Height();
    };
    // The pooled instance is measured before the event starts. Later openings reuse it, so this
    // reference also serves for the heights that follow.
    auto &popup = Pooled(CanvasViewType::PRE_LEVEL);
    const float empty = height(popup);
    StartEventThatFillsEverySlot();
    EXPECT_THAT(
        FilledSlotsOf(Open(CanvasViewType::PRE_LEVEL)),
        testing::UnorderedElementsAre(PRE_LEVEL_BADGE, PRE_LEVEL_STAMP_CARD, PLAY_BUTTON_ICON, PLAY_BUTTON_DEFAULT));
    const float withEvent = height(popup);
    EXPECT_GT(withEvent, empty);

    SceneObject &pets = *PartOf(popup, "Pets").Host();
    pets.AddComponent<LayoutElement>()->SetLength(RectTransform::Axis::Vertical, {.minimum = 100});
    pets.SetActive(true);
    // The layout needs a moment to take in the pets before the height is read.
    Step(2);
    EXPECT_GT(height(popup), withEvent + 99);
    Shut(popup);
    // The same event fills just one slot on the card after a win.
    EXPECT_THAT(FilledSlotsOf(Open(CanvasViewType::WIN_LEVEL)), ElementsAre(CONTINUE_BUTTON_WIN_LEVEL));
}

TEST_F(CardsTest, AWinGoesOnAfterOneAdvertOrNoneAndItsCrossSkipsTheFlight) {
    Player().SetUnlockedLevel(2);
    Listen<RequestAirShipFlow>("flight");
    Listen<RequestPreLevelPopup>("next");
    Listen<SkipAirShipFlow>("skip");
    // Closing without accepting is what the cross does: only the skip is announced, with no flight
    // and no next level.
    Shut(Open(CanvasViewType::WIN_LEVEL));
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("skip"));

    // With this placement registered as watched, accepting goes straight on to the flight and the
    // next card, and no advert is played.
    VideoAdPlacementWatchedRegistry::Register("WIN");
    Open(CanvasViewType::WIN_LEVEL).Affirmative();
    Step(30);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("flight", "next"));

    auto &popup = Open(CanvasViewType::WIN_LEVEL);
    // The registration was good for one win only, so this one plays an advert. Two taps still
    // start only one.
    popup.Affirmative();
    popup.Affirmative();
    EXPECT_THAT(adverts->played, ElementsAre("PTG"));
    // The card waits for the advert to end. An advert that was broken off, reported as false, lets
    // the player go on all the same.
    EXPECT_FALSE(popup.Hiding());
    adverts->finish(false);
    EXPECT_THAT(heard, ElementsAre("flight", "next"));
}

// --- Live events dress the cards ---

struct DressingQuest : FakeEventModel, IBaseQuestModel, Norvex::IPriority {
    // Keeps no state: whatever is asked for, the caller's default comes back.
    Value GetStateData(std::string_view, const Value &otherwise) const override { return otherwise; }
    void SetStateData(std::string_view, const Value &) override {}
    FAKE_PROPERTY(int32_t, Priority)
    FAKE_PROPERTY(int32_t, MapBadgePriority)
    FAKE_PROPERTY(int32_t, PopupPriority)
    FAKE_PROPERTY(int32_t, WelcomeScreenPriority)
};

struct QuestBanners final : DataAsset, IEventBannerComponentsConfig {
    // Names the same template for every kind of popup, so the context makes no difference in these
    // tests.
    WeakReference GetBannerWeakRefForContext(ParentPopupContext) const override { return WeakReference(banner); }
    std::string banner = "cards/Goal";
};

// Notes the id of its event each time it is bound, which tells a test whose banner is being shown.
struct QuestBanner final : PrePostLevelPopupsEventBanner {
    const Type &EventModelType() const override { return Type::Of<DressingQuest>(); }
    void Bind() override { shown.push_back(EventModel()->Id()); }
    static void Describe(TypeDescription<QuestBanner> type) { type.Base<PrePostLevelPopupsEventBanner>(); }

    std::vector<std::string> shown;
};
DESCRIBED_TYPE(QuestBanner, "Tests.QuestBanner")

struct DressedCardsTest : CardsTest {
    DressedCardsTest() { Services::Container().BindInstance<Norvex::IEventModelManager>(events); }
    // Adds a quest with one component of type T and returns that component, so the caller can fill
    // it in before a card opens. The quest owns it.
    template <typename T>
    T &AddQuestWith(const std::string &id, int32_t priority) {
        auto &quest = events->Add<DressingQuest>(id);
        quest.thePriority = priority;
        return static_cast<T &>(*quest.components.emplace_back(CreateAsset<T>()));
    }

    const std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
};

TEST_F(DressedCardsTest, TheFirstEventHasTheBannerAlsoAfterALoadThatWasNotWaitedFor) {
    auto &popup = Pooled(CanvasViewType::WIN_LEVEL);
    auto &manager = *popup.GetComponentInChildren<PrePostLevelPopupsBannerManager>(true);
    // The quest with the lower number comes first, although it is added second.
    AddQuestWith<QuestBanners>("late", 5);
    AddQuestWith<QuestBanners>("early", 2);
    Open(CanvasViewType::WIN_LEVEL);
    EXPECT_THAT(ShownChildren(popup, "Banner"), ElementsAre("Goals Banner")) << "that template is no banner";

    // Changes the loaded template itself, so every copy made from now on has the banner component.
    // Before this, the card kept its ordinary goals banner.
    QuestBanner *const added = ContentLoader::Current().Load<SceneObject>("cards/Goal")->AddComponent<QuestBanner>();
    manager.Bind();
    // Unbinds before the load can finish. The steps that follow give the load time to arrive, and
    // it must not bring up a banner that nobody wants any more.
    manager.Unbind();
    Step(5);
    EXPECT_THAT(ShownChildren(popup, "Banner"), testing::IsEmpty());
    manager.Bind();
    EXPECT_THAT(manager.GetComponentInChildren<QuestBanner>()->shown, ElementsAre("early"));
    // The hidden goals banner and one quest banner. A third child would mean that the abandoned
    // load had left a copy behind.
    EXPECT_EQ(PartOf(popup, "Banner").ChildCount(), 2);
    // Restores the template, which later tests use, too.
    DestroyImmediate(added);
}

TEST_F(DressedCardsTest, TheQuestWithTheHighestPictureDressesTheCard) {
    // Quests pile up from call to call, so each result is that of all quests added so far. The
    // quests themselves have equal priority; what differs is the priority in the setter's
    // configuration.
    const auto shownAfterAdding = [&](int32_t priority, const std::string &picture) {
        auto &config = AddQuestWith<PreLevelImageSetterConfig>(picture, 0);
        config.priority = priority;
        config.preLevelSpriteRef = WeakReference(picture);
        config.removeRuloImage = true;
        auto &popup = Open(CanvasViewType::PRE_LEVEL);
        const std::pair shown(PictureAt(popup, "Goals Banner"), IsShown(popup, "Goals Banner/Chef"));
        Shut(popup);
        return shown;
    };
    // A priority of -1 does not win even without a rival: the card keeps its own scene and the
    // chef.
    EXPECT_EQ(shownAfterAdding(-1, "pictures/ui/coin"), std::pair(PictureNamed("cards/pictures/scene"), true));
    EXPECT_EQ(shownAfterAdding(7, "pictures/ui/heart"), std::pair(PictureNamed("pictures/ui/heart"), false));
    // 3 loses against the 7 already there, so the heart stays. In the next line a second 7 wins
    // over the first: between equals the later quest dresses the card.
    EXPECT_EQ(shownAfterAdding(3, "pictures/ui/lock").first, PictureNamed("pictures/ui/heart"));
    EXPECT_EQ(shownAfterAdding(7, "pictures/ui/gear").first, PictureNamed("pictures/ui/gear"));
}

// --- Badges ---

struct CardBadge : AbstractProgressBadge {
    const Norvex::ModelKind &ModelType() const override { return kind; }
    void Initialize(Norvex::IComponentHolder &, int32_t) override {}
    bool CanShow(Norvex::IComponentHolder &, int32_t) override { return true; }

    Norvex::ModelKind kind;
};

struct ShopBadge final : CardBadge, IPrizeShopProgressBadge {
    int32_t GetTicketCount() const override { return 3; }
};

struct VideoBadge final : CardBadge, IPostLevelVideoAdRewardBadge {
    std::string RewardKey() const override { return "PrizeShopTickets"; }
    int32_t GetQuantityIncrease() const override { return 4; }
    void SetQuantityIncreaseText(const std::string &newText) override { text = newText; }
    bool HasFinishedAnimating() const override { return true; }
    std::string text;
};

// Makes a badge for each letter of `kinds`: "s" for the shop, "v" for a video. A badge counts as finished in the state
// "Wait"; these have no such state, so they play for ever.
struct LetteredBadges final : EventProgressBadgeManager {
    std::vector<Norvex::IComponentHolder *> GetBadgesToShow(int32_t) override {
        // Only the number of entries counts, so they are null. The badges below never look at
        // their holder.
        return std::vector<Norvex::IComponentHolder *>(kinds.size());
    }
    Badges GenerateBadges(Transform &container, int32_t) override {
        Badges badges;
        for (const char kind : kinds) {
            SceneObject &badge =
                *Instantiate(ContentLoader::Current().Load<SceneObject>("ui/kit/buttons/Small"), &container);
            // The cast gives both branches a common pointer type, which two unrelated badge
            // classes would not have. Each badge sits on a button copy inside the container, so
            // the container's children can be counted as badges.
            badges.emplace_back(kind == 's' ? static_cast<AbstractProgressBadge *>(badge.AddComponent<ShopBadge>())
                                            : badge.AddComponent<VideoBadge>());
        }
        return badges;
    }
    std::string kinds;
};

TEST_F(CardsTest, ASliderMergesTicketsScrollsToItsLastBadgeAndIsCutShortByATap) {
    auto &popup = Pooled(CanvasViewType::ACHIEVEMENT_SLIDER);
    const auto badges = CreateAsset<LetteredBadges>();
    // Replaces the manager in the pooled instance. The letters can then be changed before each
    // opening.
    ASSERT_TRUE(Instance::Of(popup).Set("badgeManager", ToValue(badges.get())));
    auto &strip = *PartOf(popup, "Badges").GetComponent<RectTransform>();

    // Two shop badges with 3 tickets each and a video for 4 more become a single badge, which
    // shows 3 + 3 + 4 = 10.
    badges->kinds = "ssv";
    Open(CanvasViewType::ACHIEVEMENT_SLIDER);
    EXPECT_EQ(TextAt(popup, "Headline"), "Every bake counts!");
    EXPECT_EQ(strip.ChildCount(), 1);
    EXPECT_EQ(popup.GetComponentInChildren<VideoBadge>()->text, "10");
    Shut(popup);

    // Only a template whose badges stand in a single row needs a window to scroll them in.
    auto &window = *PartOf(popup, "Card").AddComponent<ScrollView>();
    window.SetEnabled(false);
    ASSERT_TRUE(Instance::Of(popup).Set("scrollRect", ToValue(&window)));
    // The strip is made this much wider than its window, so it has to travel exactly this far to
    // bring the last badge into view.
    const float hidden = 900;
    strip.SetSize(RectTransform::Axis::Horizontal, window.Viewport()->Width() + hidden);
    badges->kinds = "ssssss";
    Open(CanvasViewType::ACHIEVEMENT_SLIDER, 60);
    const float begin = strip.LocalPosition().x;
    // Rect().x is the left edge as seen from the pivot, so at this position the strip's left edge
    // lies at its parent's origin, the start of the scroll.
    EXPECT_EQ(begin, -strip.Rect().x);
    Step(180);
    EXPECT_NEAR(strip.LocalPosition().x, begin - hidden, 0.1f);
    PointerEvent tap;
    // These badges never finish by themselves, so it is the tap on the overlay that closes the
    // slider. Closing also removes the badges.
    Norvex::ServiceRef<Norvex::CanvasOverlay>()->OnPointerClick(tap);
    Step(30);
    EXPECT_FALSE(popup.IsOpen());
    EXPECT_EQ(strip.ChildCount(), 0);
}

TEST_F(CardsTest, TheWishOfLuckLeavesByItself) {
    auto &popup = Open(CanvasViewType::PRE_GAME_SLIDER);
    EXPECT_TRUE(IsShown(popup, "Cheer"));
    // Nobody touches the popup: it is shown after the 30 steps of Open and has gone after 90 more.
    Step(90);
    EXPECT_FALSE(popup.IsOpen());
}

TEST_F(CardsTest, GoalsFillTwoRowsEvenlyAndMetOnesCanBeLeftOut) {
    auto &row = *Instantiate(ContentLoader::Current().Load<SceneObject>("cards/Goals"))
                     ->GetComponent<LevelGoalsBannerComponent>();
    // The layout is switched on by field name before SetupView reads it.
    Instance::Of(row).Set("useTwoRowLayout", true);
    auto &goals = Board().GetSimulator().GetBlockGoalSet()->Goals();
    // Fills the set up to five with copies of the first goal, so the level has to have at least
    // one.
    goals.resize(5, goals.front());
    const auto rows = [&] {
        // Lays out the goals anew on each call, so the change of the counts below shows at the
        // next one.
        row.SetupView(true);
        return std::pair(ShownChildren(row, "Row 1").size(), ShownChildren(row, "Row 2").size());
    };
    EXPECT_EQ(rows(), (std::pair<size_t, size_t>(3, 2)));
    // A count of 0 means that the goal is met. Two of five drop out, and the three that are left
    // fit in the first row alone.
    goals[0].count = goals[1].count = 0;
    EXPECT_EQ(rows(), (std::pair<size_t, size_t>(3, 0)));
}

// --- Pets, and the explanations that come before a level ---

struct CardPetSelector final : IPetSelector {
    // Writes down the offer as text: the names of the pets in their order, after "new " if they
    // are presented as new.
    void InitializePetSelector(SelectionModule &, const std::vector<Ref<PetDefinition>> &offered, bool isNew) override {
        told = isNew ? "new " : "";
        for (const Ref<PetDefinition> &pet : offered)
            told += pet->Name();
    }
    void Reset() override {}

    std::string told;
};

TEST_F(CardsTest, ThePetsThatALevelNamesComeFirst) {
    const DesignedPets pets(data, "{avatars: ['#a', '#b', '#c'], '#a': {type: 'PetDefinition', storageId: 'a'}, "
                                  "'#b': {type: 'PetDefinition', storageId: 'b', tutorial: '#lesson'}, "
                                  "'#c': {type: 'PetDefinition', storageId: 'c'}, "
                                  "'#lesson': {type: 'TutorialDefinition'}}");
    LevelModel &level = Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype;
    // A name that no pet has is passed over, and the names around it still count.
    level.petsOverride = {"c", "nobody", "b"};
    for (const char *name : {"a", "b", "c"}) {
        level.suggestedPets.suggested.push_back({.definition = &pets[name]});
        // All three are unlocked, but for another level than the current one, so none of them
        // counts as new yet.
        pets.Unlocks().AwardPetForLevel(100, pets[name]);
    }
    auto &popup = Open(CanvasViewType::PRE_LEVEL);
    // The card has already selected a pet by itself, the first one that the level names.
    EXPECT_EQ(pets.Selection().Selected(), std::vector<Ref<AvatarDefinition>>{&pets["c"]});

    const auto offered = [&] {
        CardPetSelector selector;
        // Suggest returns whether there is a choice at all. The selector's text means something
        // only if there is.
        const bool chooses = popup.GetComponent<PetSuggester>()->Suggest(&selector);
        return chooses ? selector.told : "nothing";
    };
    pets.Config().AllowSelection = false;
    EXPECT_EQ(offered(), "nothing");
    pets.Config().AllowSelection = true;
    // First the pets named by the level, c and b, then a from the suggestions. The suggested b and
    // c are not offered twice.
    EXPECT_EQ(offered(), "cba");
    // An award for the current level makes b new, and a new pet is offered alone, ahead of the
    // level's own order.
    pets.Unlocks().AwardPetForLevel(Player().GetComponent<ILevelProgressionManager>()->LevelId(), pets["b"]);
    EXPECT_EQ(offered(), "new b");
}

// Gives the order in which pieces are explained; the calls that would record progress do nothing.
struct CardPieceGuide final : PieceGuideProperties {
    std::vector<Value> SurfacingOrderConfig() const override {
        return {"BEE", "BOMB_BREAKER", "RAINBOW_CAKE", "LINE_BREAKER"};
    }
    void SetTutorialsShown(const std::string &) override {}
    void ResetTappableLevelAttempt(const std::string &) override {}
    void CheckResurfacing(const std::string &) override {}
    void CheckInitialSurfacing() override {}
    void CheckAdvanceToNextFtueMode() override {}
};

TEST_F(CardsTest, TheGuideToTappedPiecesGoesThroughThemInTheirOrder) {
    // The guide's model has to be provided before the popup is set up, since the order of the
    // views comes from it.
    ProvideAchievement<CardPieceGuide>();
    auto &guide = *Instantiate(ContentLoader::Current().Load<SceneObject>("achievements/PieceGuide"))
                       ->GetComponent<ModPieceGameplayFtuePopup>();
    const auto config = std::make_shared<ModPieceGameplayFtuePopupConfig>("START_BOOKEND");
    config->mainPopup = true;
    ASSERT_TRUE(static_cast<Norvex::AbstractPopup &>(guide).Setup(config));
    guide.Display();
    // One view at a time, in the configured order. Continue after the fourth finds no further one
    // and hides the popup.
    for (const char *view : {"Bee Main", "Bomb Main", "Rainbow Main", "Line Main"}) {
        Step(30);
        EXPECT_THAT(ShownChildren(guide, "Views"), ElementsAre(view));
        guide.Continue();
    }
    EXPECT_TRUE(guide.Hiding());
}

TEST_F(CardsTest, TheBubbleOfABoostTellsOfTheFirstThatRuns) {
    auto &bubble = *Instantiate(ContentLoader::Current().Load<SceneObject>("reward-boost/Bubble"))
                        ->GetComponent<BoostARewardPopup>();
    // The ticket boost is added first, yet the title expected below speaks of moves, so the order
    // of adding does not decide which is told.
    for (const char *id : {"BoostATicket", "BoostAMove"})
        Norvex::ServiceRef<Norvex::ITimeboxService>()->AddEvent({id, 600});
    bubble.Setup();
    EXPECT_EQ(TextAt(bubble, "Title"), "Boosters bring moves");
    EXPECT_TRUE(IsShown(bubble, "Shield"));
    // The button takes the shield away, which the bubble had put up on its own.
    bubble.OnNextButton();
    EXPECT_FALSE(IsShown(bubble, "Shield"));
}

}
