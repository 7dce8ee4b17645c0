/*
 * Runs single tutorial commands, validators and components, outside any tutorial that would call
 * them in turn. Each one is made as an asset whose fields are set by name, and is then executed or
 * asked for its answer. Effects are seen through fakes bound in the service container and through
 * event handlers, which write down what they hear in order. A fake must be bound before the
 * command that is meant to find it runs.
 */
#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Achievements/ModPieceGameplayFtuePopupConfig.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/GameFixture.h"
#include "Game/PieceGuideProperties.h"
#include "Game/Powers/FakePowers.h"
#include "Game/Tutorials/ModelTutorialComponents.h"
#include "Game/Tutorials/TutorialCommands.h"
#include "Game/Tutorials/TutorialValidators.h"

#include "Foundation/SetField.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EngineEvents.h"

namespace Tarrowby {

namespace {

using Heard = std::vector<std::string>;

// Writes its calls down in order as short words, so that a test can compare the whole sequence at
// once.
struct FakePieceGuide final : PieceGuideProperties, Norvex::IHasConfigData {
    std::vector<Value> SurfacingOrderConfig() const override { return {}; }
    // The tree is built anew at each call, so a changed version is seen at once by whoever asks
    // next.
    Dictionary ConfigTree() const override { return {{"VERSION_KEY", version}}; }
    void SetTutorialsShown(const std::string &piece) override { heard.push_back("shown " + piece); }
    void ResetTappableLevelAttempt(const std::string &) override { heard.push_back("reset"); }
    void CheckResurfacing(const std::string &) override { heard.push_back("again"); }
    void CheckInitialSurfacing() override { heard.push_back("first"); }
    void CheckAdvanceToNextFtueMode() override { heard.push_back("advance"); }

    std::string version;
    Heard heard;
};

struct FeatureTutorialTest : GameTest {
    using Fields = std::vector<std::pair<std::string, Value>>;

    template <typename T>
    static Owned<T> Make(const Fields &fields) {
        Owned<T> asset = CreateAsset<T>();
        for (const auto &[name, value] : fields)
            SetField(asset.get(), name, value);
        return asset;
    }
    template <typename Command>
    void Run(const Fields &fields = {}) {
        // The command is a temporary that ends with its statement, and the count is read right
        // after it. This suits only commands that complete before Execute returns. Completing once
        // is required even of a command that finds nothing to do.
        int completions = 0;
        Make<Command>(fields)->Execute(Norvex::ServiceRef<Norvex::ITutorialManager>().Get(),
                                       Norvex::Services::Event().Get(), ScreenOrientation::Portrait,
                                       [&] { ++completions; });
        EXPECT_EQ(completions, 1);
    }
    template <typename Service, typename Fake>
    Fake &Provide() {
        // The local pointer ends with this call, so the reference is valid only while the
        // container holds the binding.
        const auto fake = std::make_shared<Fake>();
        Norvex::Services::Container().BindInstance<Service>(fake);
        return *fake;
    }
};

TEST_F(FeatureTutorialTest, OnlyThePetThatIsOnTheBoardIsCharged) {
    const auto otter = CreateAsset<DataAsset>("Otter"), owl = CreateAsset<DataAsset>("Owl");
    const auto runAll = [&](DataAsset *pet) {
        const std::pair<std::string, Value> named{"petDefinition", ToValue(pet)};
        // The two ways of charging run one after the other, so the count that stays is that of the
        // share. Its value is left unset, which makes the share 0.
        Run<SetPetChargingModuleTutorialCommand>({named, {"value", 2.9}});
        Run<SetPetChargingModuleTutorialCommand>({named, {"usePercent", true}});
        return Make<ActiveAvatarPowersTutorialValidator>({named})->IsValid();
    };
    // The fake power manager is not bound yet. The validator must say no, and the commands must
    // still complete, which Run checks.
    EXPECT_FALSE(runAll(otter.get()));
    Run<BlockPowerInputTutorialCommand>();
    Run<ShowPetPopupTutorialCommand>({{"petDefinition", ToValue(otter.get())}});

    auto &powers = Provide<IPowerManagerService, FakePowers>();
    // The power carries the name of the otter's asset; that is how the pet is found to be on the
    // board.
    const BoardPowers::ChargingModule &charging = powers.AddPower("Otter");
    const auto state = std::make_shared<BoardPowers::GameStateModule>("State");
    powers.AttachModule(state);
    // The owl has no power here, and null is no pet at all. The second call is reached only
    // because the first returns false.
    EXPECT_FALSE(runAll(owl.get()) || runAll(nullptr));
    EXPECT_TRUE(runAll(otter.get()));
    EXPECT_EQ(charging.Count(), 20) << "A share of 0";
    // The amount is cut, not rounded: 2.9 gives 2.
    Run<SetPetChargingModuleTutorialCommand>({{"petDefinition", ToValue(otter.get())}, {"value", 2.9}});
    EXPECT_EQ(charging.Count(), 2);
    Run<BlockPowerInputTutorialCommand>({{"block", true}});
    EXPECT_TRUE(state->BlockAllInput());
}

TEST_F(FeatureTutorialTest, OnlyKnownBoostersAreGiven) {
    const Norvex::ServiceRef<Norvex::IRewardFlowManager> flow;
    // The flow may already hold rewards when the game has started, so the size is compared with
    // this one and not with zero.
    const size_t waitingToBeShown = flow->Rewards().size();
    Heard heard;
    Norvex::Services::Event()->AddEventHandler<Norvex::RewardGrantedEvent>([&](Norvex::RewardGrantedEvent &event) {
        heard.push_back(event.Reward->ToString() + " " + event.Source->Context());
    });
    Norvex::Services::Event()->AddEventHandler<AddBoostersFromTutorial>(
        [&](AddBoostersFromTutorial &event) { heard.push_back(event.BoosterName); });
    for (const char *name : {"SpoonBooster", "ForkBooster"})
        Run<AddBoostersTutorialCommand>({{"boosterName", name}, {"amount", 3}});
    // The known booster is heard twice, first as a reward and then by its name. The other one
    // leaves no entry, though its command completes as well.
    EXPECT_EQ(heard, (Heard{"SpoonBooster: 3 Free", "SpoonBooster"}));
    EXPECT_EQ(flow->Rewards().size(), waitingToBeShown);

    // While the tutorial repeats its step because the screen has changed, the gift is given only once.
    heard.clear();
    const auto gift = Make<AddBoostersTutorialCommand>({{"boosterName", "SpoonBooster"}, {"amount", 3}});
    const Norvex::ServiceRef<Norvex::ITutorialManager> tutorials;
    // One asset is executed three times, so it can remember its gift. The first run adds two
    // entries, the second is a repeat and adds none, and the third is no repeat and adds two more,
    // which makes four.
    for (const bool isRefreshing : {true, true, false}) {
        tutorials->SetRefreshing(isRefreshing);
        gift->Execute(tutorials.Get(), Norvex::Services::Event().Get(), ScreenOrientation::Portrait, [] {});
    }
    EXPECT_EQ(heard.size(), 2u * 2) << "the last one is another tutorial";
}

TEST_F(FeatureTutorialTest, ThePieceWhoseTurnItIsGetsItsPopup) {
    auto &guide = ProvideAchievement<FakePieceGuide>();
    // Showing is allowed, but no piece has its turn yet, so nothing may be marked or reset.
    guide.theCanShowComponents = guide.theCanShowFtuePopup = true;
    Run<ShowModPieceGameplayPopupTutorialCommand>();
    EXPECT_EQ(guide.heard, Heard());

    std::shared_ptr<Norvex::PopupConfig> shown;
    Norvex::Services::Event()->AddEventHandler<Norvex::PopupDisplayedEvent>(
        [&](Norvex::PopupDisplayedEvent &event) { shown = event.PopupConfig; });
    guide.theGetNextFtueForSurfacing = "Bee";
    Run<ShowModPieceGameplayPopupTutorialCommand>();
    // The popup is given a few frames to be displayed before its config is looked at.
    Step(5);
    // The order counts too: the piece is marked as shown before the next surfacing is checked, and
    // the mode advances last.
    EXPECT_EQ(guide.heard, (Heard{"shown Bee", "reset", "again", "first", "advance"}));
    ASSERT_TRUE(shown);
    EXPECT_EQ(dynamic_cast<ModPieceGameplayFtuePopupConfig &>(*shown).ftueType, "Bee");
}

TEST_F(FeatureTutorialTest, EventsAreNamedByIdOrWhenAllMustRunByClass) {
    Provide<Norvex::IEventModelManager, FakeEventModelManager>().Add<FakeEventModel>("sale");
    auto &guide = ProvideAchievement<FakePieceGuide>();
    guide.theId = "sale";
    guide.theIsBaseActive = true;
    // With one running event enough, the event validator takes "sale" as an id; when all must run,
    // it wants the class name instead. The achievement validator accepts "sale" only in the second
    // mode. An empty list holds when all must run, since none is lacking, and fails when one is
    // enough.
    const struct {
        List names;
        bool all, event, achievement;
    } cases[] = {{List{"gone", "sale"}, false, true, false},
                 {List{"sale"}, true, false, true},
                 {List{"FakeEventModel"}, true, true, false},
                 {List(), true, true, true},
                 {List(), false, false, false}};
    for (const auto &[names, all, event, achievement] : cases) {
        const std::pair<std::string, Value> mode{"allEventsMustBeRunning", all};
        EXPECT_EQ(Make<TimeboxEventIsRunningValidator>({{"timeboxEventID", names}, mode})->IsValid(), event);
        EXPECT_EQ(Make<AchievementEventIsRunningValidator>({{"achievementEventID", names}, mode})->IsValid(),
                  achievement);
    }
}

TEST_F(FeatureTutorialTest, ANewVersionOfAModelIsTaughtAgain) {
    // Declared before the component that is given its address, so that it is destroyed after it.
    FakePieceGuide guide;
    guide.theStateDataName = "Guide";
    guide.version = "2";
    const auto component = CreateAsset<TutorialAchievementComponent>();
    component->SetModel(&guide);
    component->MarkCompleted();
    // The completion is saved under the name and the version joined by an underscore. With version
    // 3 the key becomes "Guide_3", which nobody has completed.
    EXPECT_TRUE(Player().Tutorials().HasCompleted("Guide_2"));
    guide.version = "3";
    EXPECT_FALSE(component->HasCompletedTutorial());

    // Without a name there is no id to look up. The tutorial then counts as completed, so it is
    // not shown, and an error is logged.
    FakeEventModel nameless;
    const auto other = CreateAsset<TutorialEventComponent>();
    other->SetEventModel(&nameless);
    EXPECT_TRUE(other->HasCompletedTutorial());
    EXPECT_THAT(TakeErrors(),
                testing::Contains(testing::HasSubstr("HasCompletedTutorial. Empty or null tutorial ID.")));
}

}

}
