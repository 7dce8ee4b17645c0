/*
 * Tests the event badges on the map from placement to removal, along with the notices that slide
 * out of them, the height of their columns, the progress badges around a level and the choice of a
 * banner. The map tests put a fake event manager behind the real BadgeManager, add events that
 * carry a badge config, start a badge pass and step frames while the templates load. They then
 * read the ids from the scene in the order in which the badges stand. The tests after them need no
 * map and build their badges and configs by hand.
 */
#include "Game/Map/Badges/BadgeManager.h"

#include "Game/Achievements/AchievementProgressBadge.h"
#include "Game/Achievements/FakeAchievements.h"
#include "Game/Benchmarks/RunningGame.h"
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Components/EventComponentConfigs.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/GameFixture.h"
#include "Game/Map/Badges/BadgeAreaManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"
#include "Game/Player/Inventory.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Describe.h"
#include "Foundation/SetField.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {
namespace {

using Norvex::PlayerFacingStates;
using Norvex::Services;
using testing::ElementsAre;
using testing::IsEmpty;

struct StallEvent : FakeStandardizedEvent, Target, IFeaturedEvent {
    using FakeStandardizedEvent::RaiseStateChanged;
    FeaturedEventType IsFeatured() const override { return featured; }
    // With this value an event gets a badge on the map; with WelcomeScreen it gets none.
    FeaturedEventType featured = FeaturedEventType(6);
};
// All priorities are equal, so the order of the badges in these tests cannot come from them.
struct RankedStallEvent : StallEvent, Norvex::IPriority {
    int32_t Priority() const override { return 0; }
    int32_t MapBadgePriority() const override { return 0; }
    int32_t PopupPriority() const override { return 0; }
    int32_t WelcomeScreenPriority() const override { return 0; }
};

struct RefusingValidator final : AbstractEventModelValidator {
    bool IsDataValid(Norvex::IEventModel *const &) override { return false; }
};

// The map at rest, and events with a badge each.
struct BadgeManagerTest : GameTest {
    // The members are initialized before this body runs, so the map's BadgeManager has already
    // been found when the fake event manager is bound. The 7 in the left list is not an id; the
    // ids after it must still keep their order.
    BadgeManagerTest() {
        Services::Config()->Get<BadgePlacementConfig>()->FromObject(
            Dictionary{{"leftHud", List{7, "second", "first"}}, {"rightHud", List{"third"}}});
        Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    }

    // The config's badgeModel is the event's own name, which ties the badge to this event and
    // serves as its id in the tests. The config is moved into the event's components, so a test
    // can still reach it there and change it, for instance to add a validator.
    template <typename T = RankedStallEvent>
    T &Add(const std::string &name, PlayerFacingStates state = PlayerFacingStates::PROGRESS,
           const std::string &badge = "events/shared/badges/Event") {
        T &event = events->Add<T>(name);
        event.theCurrentState = state;
        event.theTimeLeft = 3'600'000;
        Owned<EventBadgeConfig> config = CreateAsset<EventBadgeConfig>();
        FieldOf<WeakReference>(config.get(), "badgeTemplate") = WeakReference(badge);
        FieldOf<std::string>(config.get(), "badgeModel") = name;
        event.components.push_back(std::move(config));
        return event;
    }
    // Has the badges checked, and waits for their templates to load.
    void Check(int frames = 20) {
        Services::Event()->Dispatch<CheckMapBadges>();
        Step(frames);
    }
    // The ids of the badges in the column, without that of campaigns, which is always there.
    std::vector<std::string> IdsIn(const std::string &column) const {
        // Walks the children of the column in scene order, and finds the id of each by comparing
        // it with the manager's active instances. The result therefore has the order seen on the
        // screen, not that of the manager's map, and leaves out badges that are switched off.
        std::vector<std::string> ids;
        const Transform &badges = *SceneObject::Find(column)->GetTransform()->Find("Area/View/Badges");
        for (int i = 0; i < badges.ChildCount(); ++i) {
            const auto badge = badges.Child(i)->GetComponent<IWendalMapBadge>();
            for (const auto &[id, shown] : manager.ActiveBadgeInstances())
                if (shown.Get() == badge && badge->Transform()->Host()->IsActiveSelf() && id != "crmMapReadyAction")
                    ids.push_back(id);
        }
        return ids;
    }

    const std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
    BadgeManager &manager = *SceneObject::Find("Home")->GetComponent<BadgeManager>();
};

TEST_F(BadgeManagerTest, EachEventThatWantsABadgeHasOneInItsPlace) {
    RankedStallEvent &first = Add("first");
    Add("unlisted");
    Add("third");
    Add("second");
    // This event and those below get no badge, each for another reason: it is featured elsewhere,
    // is over, is refused by its validator, or has no priority.
    Add("welcomeOnly").featured = FeaturedEventType::WelcomeScreen;
    Add("over").theIsActive = false;
    const Owned<RefusingValidator> refuses = CreateAsset<RefusingValidator>();
    FieldOf<std::vector<Ref<AbstractEventModelValidator>>>(Add("refused").GetComponent<EventBadgeConfig>(),
                                                           "dataValidators") = {refuses.get()};
    Add<StallEvent>("unranked");
    Check();
    EXPECT_THAT(IdsIn("Left"), ElementsAre("second", "first"));
    // An event that neither list names still gets a badge, here behind the configured one on the
    // right.
    EXPECT_THAT(IdsIn("Right"), ElementsAre("third", "unlisted"));
    EXPECT_THAT(TakeErrors(), testing::Each(testing::HasSubstr("unranked is not IPriority")));
    // Takes away the unranked event, the last one added, so that it does not raise its error again
    // in the passes below.
    events->models.pop_back();

    first.theIsActive = false;
    Check();
    EXPECT_THAT(IdsIn("Left"), ElementsAre("second"));
    EXPECT_FLOAT_EQ(manager.PlayMapAnimations(), 1.7f);
    EXPECT_EQ(manager.TryGetBadgeModelForBadge("third"), "third");
    EXPECT_EQ(manager.TryGetBadgeModelForBadge("first"), std::nullopt);
    // Without a new badge the call returns false and must not run its callback.
    EXPECT_FALSE(manager.TryUpdateBadgeLayout([] { FAIL() << "There was nothing new"; }));
}

// Compares the processor time per frame, averaged over a second. The cheapest of eight seconds counts.
TEST_F(BadgeManagerTest, ACrowdedMapAtRestCostsHardlyMoreThanAQuietOne) {
    const auto costOfFrame = [this] {
        double cheapest = 1e9;
        // Other work on the machine can only add to the time, so the lowest of the averages is the
        // one least disturbed.
        for (int second = 0; second < 8; ++second) {
            const double start = ThreadMilliseconds();
            Step(60);
            cheapest = std::min(cheapest, (ThreadMilliseconds() - start) / 60);
        }
        return cheapest;
    };
    // Lets the map come to rest first, so that its opening animations do not count as part of the
    // quiet cost.
    Step(300);
    const double quiet = costOfFrame();
    for (int event = 0; event < 40; ++event) {
        RankedStallEvent &stall = Add("event" + std::to_string(event));
        // Events 0 to 11 keep their badge config and the other 28 lose it, so the manager has 40
        // models to look at but only 12 of them with a badge.
        if (event >= 12)
            stall.components.clear();
    }
    Check();
    Step(300);
    // At least 12 and not exactly 12, as the map can have badges of its own, such as that of
    // campaigns.
    EXPECT_GE(manager.ActiveBadgeInstances().size(), 12u);
    const double crowded = costOfFrame();
    // Taking the difference removes the cost of the map itself; what is left, in milliseconds per
    // frame, belongs to the 40 events.
    EXPECT_LT(crowded - quiet, 0.2);
}

TEST_F(BadgeManagerTest, APassThatIsCutShortLeavesNoBadgeBehind) {
    int layouts = 0;
    Add("first");
    EXPECT_TRUE(manager.TryUpdateBadgeLayout([&] { ++layouts; }));
    Add("second");
    // No frame passes between the two calls, so the second pass begins while the badge of the
    // first is still loading. Both callbacks must run all the same, and neither badge may appear
    // twice.
    EXPECT_TRUE(manager.TryUpdateBadgeLayout([&] { ++layouts; }));
    Step(20);
    EXPECT_THAT(IdsIn("Left"), ElementsAre("second", "first"));
    EXPECT_EQ(layouts, 2);

    // The map is left while a badge is on its way.
    Add("third");
    manager.TryUpdateBadgeLayout();
    manager.Unbind();
    Step(20);
    EXPECT_THAT(IdsIn("Right"), IsEmpty());
    // No step follows Bind, so the badge has to stand in its column as soon as the call returns.
    manager.Bind();
    EXPECT_THAT(IdsIn("Right"), ElementsAre("third"));
}

TEST_F(BadgeManagerTest, AnEventThatEndsWhileItsBadgeLoadsHasNone) {
    RankedStallEvent &first = Add("first");
    manager.TryUpdateBadgeLayout();
    // The event ends between the start of the loading and its completion, so the finished badge
    // must be dropped. The second half shows that this does not keep the event from getting a
    // badge later.
    first.theIsActive = false;
    Step(20);
    EXPECT_FALSE(manager.ActiveBadgeInstances().contains("first"));
    first.theIsActive = true;
    Check();
    EXPECT_THAT(IdsIn("Left"), ElementsAre("first"));
}

TEST_F(BadgeManagerTest, ABadgeLeavesAMomentAfterTheEndOfItsEvent) {
    RankedStallEvent &first = Add("first", PlayerFacingStates::PROGRESS, "events/honey-race/Badge");
    Check();
    first.theIsActive = false;
    // No check is dispatched after the end of the event, so the badge has to notice it without
    // one. It is still there after 80 frames and gone after 160.
    Step(80);
    EXPECT_THAT(IdsIn("Left"), ElementsAre("first"));
    Step(80);
    EXPECT_THAT(IdsIn("Left"), IsEmpty());
}

TEST_F(BadgeManagerTest, TimedRewardsHaveABadgeAsLongAsTheyRun) {
    EXPECT_THAT(IdsIn("Left"), IsEmpty());
    // Neither an event model nor a check is involved here: the timebox service alone brings the
    // badge and takes it away, within two frames each time.
    Norvex::ServiceRef<Norvex::ITimeboxService>()->AddEvent({"UnlimitedLives", 60});
    Step(2);
    EXPECT_THAT(IdsIn("Left"), ElementsAre("timedEvents"));
    Norvex::ServiceRef<Norvex::ITimeboxService>()->RemoveEvent("UnlimitedLives");
    Step(2);
    EXPECT_THAT(IdsIn("Left"), IsEmpty());
}

TEST_F(BadgeManagerTest, NoticesSlideOutAsOftenAsTheConfigurationSays) {
    // Waits until the greeting on the map is over, as it makes notices slide out, too.
    Step(300);
    for (const std::string name : {"first", "second", "third", "unlisted"})
        Add(name, PlayerFacingStates::START);
    Check();
    BadgeSliderManager &sliders = manager.SliderManager();
    // The priority runs against the order of the names below, so the counts show which of the two
    // decides. With a limit of 3, one of the four notices has to wait in the first round.
    Services::Config()->Get<BadgeSliderConfig>()->FromObject(
        Dictionary{{"sliderPriority", List{"unlisted.started", "third.started", "second.started", "first.started"}},
                   {"limitPerExecution", 3},
                   {"staggerDelay", 0}});
    // Plays one round, waits at most 600 frames for its callback, and returns how often each
    // notice has been shown so far, in the order first, second, third, unlisted.
    const auto play = [&] {
        bool isDone = false;
        sliders.PlaySliders([&] { isDone = true; });
        for (int frame = 0; frame < 600 && !isDone; ++frame)
            Step();
        EXPECT_TRUE(isDone);
        std::vector<int32_t> counts;
        for (const std::string name : {"first", "second", "third", "unlisted"})
            counts.push_back(sliders.GetSliderDisplayCount(name + ".started"));
        return counts;
    };
    EXPECT_TRUE(sliders.IsSliderAvailable("first.claim"));
    // The three with the highest priority take up the limit, and "first" comes away with nothing.
    EXPECT_THAT(play(), ElementsAre(0, 1, 1, 1));
    EXPECT_EQ(sliders.GetSliderCooldownLeft("second.started"), 4);
    // The other three are on cooldown now, so only "first" is shown, although the limit would
    // allow more.
    EXPECT_THAT(play(), ElementsAre(1, 1, 1, 1));
    for (int i = 0; i < 4; ++i)
        sliders.OnMapRefresh();
    // Four refreshes have used up the cooldown of 4, so the top three win again over "first".
    EXPECT_THAT(play(), ElementsAre(1, 2, 2, 2));
    for (int i = 0; i < 4; ++i)
        sliders.OnMapRefresh();
    // The cooldown is over once more, but the top three stay at two displays and leave the round
    // to "first".
    EXPECT_THAT(play(), ElementsAre(2, 2, 2, 2));
}

TEST_F(BadgeManagerTest, TheColumnsMakeRoomInBothOrientations) {
    const auto column = SceneObject::Find("Left")->GetTransform()->Find("Area")->GetComponent<RectTransform>();
    BadgeAreaManager &area = *manager.GetComponent<BadgeAreaManager>();
    // The size of the screen, and the heights that UpdateBadgeAreaMax and UpdateBadgeAreaMin take away from a column.
    const std::tuple<Vector2Int, float, float> cases[] = {{{1080, 1920}, 150, 0}, {{1920, 1080}, 0, 156}};
    for (const auto &[size, ofBar, ofTracker] : cases) {
        area.UpdateBadgeAreaMax(true);
        Screen::SetSize(size);
        Step(3);
        // The bar's share is taken away at this point, so adding it back gives the full height
        // against which the steps below are measured.
        const float height = column->Height() + ofBar;
        area.UpdateBadgeAreaMax(false);
        EXPECT_FLOAT_EQ(column->Height(), height);
        area.UpdateBadgeAreaMax(true);
        EXPECT_FLOAT_EQ(column->Height(), height - ofBar);
        area.UpdateBadgeAreaMin(true);
        // Both shares add up: in portrait the column loses 150 + 0, in landscape 0 + 156.
        EXPECT_FLOAT_EQ(column->Height(), height - ofBar - ofTracker);
        area.UpdateBadgeAreaMax(false);
        area.UpdateBadgeAreaMin(false);
        EXPECT_FLOAT_EQ(column->Height(), height);
    }
}

// --- The badges on the cards around a level ---

struct RunningAchievement : FakeAchievement, IProgressModel, ICanProgressOnLoss {
    // A test sets each property through a field with "the" before its name, such as
    // theHasProgressed.
    FAKE_PROPERTY(bool, HasProgressed)
    FAKE_PROPERTY(bool, CanMakeProgressOnLevelWin)
    FAKE_PROPERTY(bool, CanProgressOnLoss)
};
struct RunningRace : FakeEventModel, IProgressEvent, ICanProgressOnLoss {
    FAKE_PROPERTY(bool, HasProgressed)
    FAKE_PROPERTY(bool, CanMakeProgressOnLevelWin)
    FAKE_PROPERTY(bool, WillLoseProgressOnLoss)
    FAKE_PROPERTY(bool, CanProgressOnLoss)
};

// Returns the initials of the contexts in which the badge is shown, such as "AQ" for ACHIEVEMENTS and QUIT_LEVEL.
template <typename Badge, typename Model>
std::string ContextsOf(Model &model) {
    const Ref<SceneObject> object = SceneObject::New("Badge");
    Badge &badge = *object->AddComponent<Badge>();
    std::string contexts;
    // The numbers of the contexts serve as indexes into the five letters, so the letters must stay
    // in the order of the enum.
    for (int32_t context = 0; context < 5; ++context)
        if (badge.CanShow(static_cast<Norvex::IComponentHolder &>(model), context))
            contexts += "ADQCP"[context];
    return contexts;
}

TEST(ProgressBadgesTest, BadgesShowWhatIsGainedAndWhatIsAtStake) {
    RunningRace race;
    race.theWillLoseProgressOnLoss = true;
    EXPECT_EQ(ContextsOf<BaseEventProgressBadge>(race), "DQ");
    race.theHasProgressed = true;
    race.theCanProgressOnLoss = true;
    // What a loss cannot take away is not at stake, so D and Q vanish even though
    // theWillLoseProgressOnLoss is still set. The progress made brings A instead.
    EXPECT_EQ(ContextsOf<BaseEventProgressBadge>(race), "A");

    RunningAchievement achievement;
    achievement.theIsActive = true;
    achievement.theCanMakeProgressOnLevelWin = true;
    EXPECT_EQ(ContextsOf<BaseAchievementProgressBadge>(achievement), "DQ");
    achievement.theCanProgressOnLoss = true;
    EXPECT_EQ(ContextsOf<BaseAchievementProgressBadge>(achievement), "");
    // ContextsOf hands over a mere IComponentHolder, so the wrong kind of model compiles and is
    // only found out by the cast at run time.
    EXPECT_THROW(ContextsOf<BaseEventProgressBadge>(achievement), CastError);
}

// This type and the next differ only in their described names, by which the EventType of a
// template picks its events.
struct SackRace final : RunningRace, Target {
    static void Describe(TypeDescription<SackRace>) {}
};
struct EggRace final : RunningRace, Target {
    static void Describe(TypeDescription<EggRace>) {}
};
DESCRIBED_TYPE(SackRace, "Tests.SackRace")
DESCRIBED_TYPE(EggRace, "Tests.EggRace")

TEST(ProgressBadgesTest, BadgesComeInTheOrderOfTheirTemplates) {
    std::vector<Ref<AbstractProgressBadge>> looks;
    for (const std::string_view model : {"", "Tests.EggRace", "Tests.SackRace"}) {
        auto *look = SceneObject::New("Look")->AddComponent<BaseEventProgressBadge>();
        SetField<AbstractEventProgressBadge>(look, "EventType", Value(model));
        looks.emplace_back(look);
    }
    const auto manager = CreateAsset<EventProgressBadgeManager>();
    FieldOf<std::vector<Ref<AbstractProgressBadge>>>(manager.get(), "ProgressBadges") = looks;
    SackRace sack, idleSack;
    EggRace egg;
    RunningRace other;
    sack.theHasProgressed = egg.theHasProgressed = other.theHasProgressed = true;
    // The models stand in another order than the templates, so the result shows which one counts.
    // The idle sack race has no progress and "other" has neither of the two described types, so of
    // four models two get a badge.
    EventProgressBadgeManager::Models models{&sack, &idleSack, &other, &egg};
    SceneObject &row = *SceneObject::New("Row");
    std::vector<const Norvex::IEventModel *> shown;
    for (const auto &badge : manager->GenerateBadges(*row.GetTransform(), models, ProgressBadgeContext::ACHIEVEMENTS))
        shown.push_back(dynamic_cast<BaseEventProgressBadge &>(*badge).EventModel());
    EXPECT_THAT(shown, ElementsAre(&egg, &sack));
    EXPECT_EQ(row.GetTransform()->ChildCount(), 2);
}

TEST(EventComponentConfigsTest, TheFirstBannerThatFitsIsShown) {
    FakeEventModel model;
    const Owned<EventBannerComponentsConfig> config = CreateAsset<EventBannerComponentsConfig>();
    const Owned<RefusingValidator> refuses = CreateAsset<RefusingValidator>();
    using Banner = EventBannerComponentsConfig::EventBannerConfig;
    const auto before = ParentPopupContext::PrePostLevelPopups, offer = ParentPopupContext::DesperateBuyPopups;
    FieldOf<std::vector<Banner>>(config.get(), "bannerConfigs") = {{offer, nullptr, WeakReference("a")},
                                                                   {before, refuses.get(), WeakReference("b")},
                                                                   {before, nullptr, WeakReference("c")},
                                                                   {before, nullptr, WeakReference("d")}};
    // Without an event model no banner is chosen, whatever the context.
    EXPECT_TRUE(config->GetBannerWeakRefForContext(before).IsEmpty());
    config->SetEventModel(&model);
    // "a" belongs to the other context and "b" is refused by its validator. "c" has no validator
    // and fits, so "d" is never chosen, although it would fit as well.
    EXPECT_EQ(config->GetBannerWeakRefForContext(before).GUID(), "c");
    EXPECT_EQ(config->GetBannerWeakRefForContext(offer).GUID(), "a");
}

}
}
