/*
 * Feeds achievement configurations in JSON to the monitor and checks which models start, change
 * and end, and which events tell of it. The fixture registers one asset of the type "Baking", and
 * entries with that name run as BakingModel, whose state lies in the player's records. Configure
 * applies a configuration, lets a step pass and takes the events heard since the last call. The
 * player's state goes on through a test, so the order of the calls matters: a later configuration
 * meets the models and records of the earlier ones.
 */
#include "Game/Achievements/AchievementConfigMonitor.h"
#include "Game/Achievements/AchievementFtue.h"
#include "Game/Achievements/AchievementModelManager.h"
#include "Game/Achievements/AchievementService.h"
#include "Game/Achievements/BaseAchievementTracking.h"
#include "Game/Achievements/BaseTBAchievementModel.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "Game/Player/PlayerFixture.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"

namespace Tarrowby {

// An achievement that counts loaves in its state.
struct BakingModel : BaseTBAchievementModel {
    static void Describe(TypeDescription<BakingModel> type) { type.Base<BaseTBAchievementModel>(); }
    // Gives 0 for a record without loaves, which is how the tests recognise a new record.
    int32_t Loaves() const { return GetStateData<int32_t>("loaves", 0); }
};
struct BakingTracking : BaseAchievementTracking {
    static void Describe(TypeDescription<BakingTracking> type) { type.Base<BaseAchievementTracking>(); }
    // Three loaves are the whole, so each one counts for a third.
    int32_t GetRequiredQuantity(const IAchievementModel &) const override { return 3; }
    std::optional<int32_t> GetCurrentQuantity(const IAchievementModel &model) const override {
        // The cast to a reference throws std::bad_cast for a model of another kind.
        return dynamic_cast<const BakingModel &>(model).Loaves();
    }
};
DESCRIBED_TYPE(BakingModel, "Tests.BakingModel")
DESCRIBED_TYPE(BakingTracking, "Tests.BakingTracking")

namespace {

using Norvex::Services;
using testing::ElementsAre;
using Texts = std::vector<std::string>;

struct AchievementsTest : PlayerTest {
    AchievementsTest() {
        // Must equal the "name" in the entries, or they find no model.
        SetField<AbstractAchievementModel>(baking.get(), "modelType", "Baking");
        Services::Container().Bind<AchievementService>();
        Services::Container().BindInstance<IAchievementModelManager>(std::make_shared<AchievementModelManager>(
            AchievementModelManager::Config{{Ref<AbstractAchievementModel>(baking.get())}}));
        Listen<AchievementStartedEvent>("started");
        Listen<AchievementUpdatedEvent>("updated");
        Listen<AchievementEndedEvent>("ended");
        Listen<AchievementCreatedEvent>("created");
        Listen<AchievementRemovedEvent>("removed");
    }
    template <typename Event>
    void Listen(const std::string &what) {
        Services::Event()->AddEventHandler<Event>(
            [this, what](Event &event) { heard.push_back(what + " " + event.Model->Id()); });
    }
    // Applies the configuration. Returns the names of the events that it leads to, in any order.
    Texts Configure(const std::string &json, bool updateExisting = true) {
        AchievementsConfig root;
        root.FromObject(Json::Parse(json));
        monitor->UpdateFromConfig(root.modelConfigs, updateExisting);
        // The step comes before the events are taken, so that those sent during it are included.
        Step();
        return std::exchange(heard, {});
    }
    static std::string WithData(const std::string &data) {
        return R"({"a": {"name": "Baking", "isActive": true, "data": )" + data + "}}";
    }
    BakingModel *Model() { return Norvex::ServiceRef<IAchievementModelManager>()->GetFirst<BakingModel>(); }

    const Owned<BakingModel> baking = CreateAsset<BakingModel>();
    const Owned<AchievementConfigMonitor> monitor = CreateAsset<AchievementConfigMonitor>();
    Texts heard;
};

TEST_F(AchievementsTest, TheConfigurationStartsUpdatesAndEndsThem) {
    const auto entry = [](std::string_view id, std::string_view more) {
        // Doubled braces come out as single ones, {0} is the key and {1} the further fields. The
        // events name the key, so the "id" inside the entry has no effect.
        return Format(R"({{"{0}": {{"name": "Baking", "id": "ignored", "isActive": true, {1}}}}})", id, more);
    };
    EXPECT_THAT(Configure(entry("a", R"("source": 1)")), testing::UnorderedElementsAre("started a", "created a"));
    EXPECT_THAT(Configure(entry("a", R"("source": 1, "data": {"priority": 5})")), ElementsAre("updated a"));
    EXPECT_EQ(Model()->Priority(), 5);
    // The data has changed back, but with updateExisting false a running model is left alone and
    // no event is sent.
    EXPECT_THAT(Configure(entry("a", R"("source": 1)"), false), ElementsAre());

    // Stored in the record of "a". The new "b" must not see it, but "a" has to find it again at
    // the end.
    Model()->SetStateData("loaves", 2);
    EXPECT_THAT(Configure(entry("b", R"("source": 0)")),
                testing::UnorderedElementsAre("ended a", "removed a", "started b", "created b"));
    EXPECT_EQ(Model()->Loaves(), 0);
    EXPECT_THAT(Configure("{}"), ElementsAre()) << "Only remote ones go stale";
    // An entry without isActive counts as inactive and ends its model, even though the missing
    // entry just before didn't.
    EXPECT_THAT(Configure(R"({"b": {"name": "Baking"}})"), testing::UnorderedElementsAre("ended b", "removed b"));
    EXPECT_EQ(Model(), nullptr);

    Configure(entry("a", R"("source": 1)"));
    EXPECT_EQ(Model()->Loaves(), 2) << "Its record outlives it";
}

TEST_F(AchievementsTest, ManyChangesAtOnceLeadToOneUpdate) {
    Services::Config()->Get<AchievementsConfig>()->FromObject(
        Json::Parse(R"({"a": {"name": "Baking", "isActive": true}})"));
    monitor->Initialize();
    // Initialize and this event both call for an update within the same frame, yet each event may
    // be heard only once.
    Services::Event()->Dispatch<Norvex::ConfigChangeEvent>();
    Step(2);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("started a", "created a"));
}

TEST_F(AchievementsTest, ADamagedEntryLeavesTheOthersRunning) {
    // Four entries are damaged: an isActive that is no truth value, a text in place of an entry,
    // an empty id and a name without a model. "odd" is still started, as its record doesn't need
    // the model. One error is expected for each of the four.
    const Texts first = Configure(R"({"bad": {"name": "Baking", "isActive": "perhaps"}, "text": "?",
                                      "": {"name": "Baking", "isActive": true},
                                      "odd": {"name": "Knitting", "isActive": true},
                                      "good": {"name": "Baking", "isActive": true}})");
    EXPECT_THAT(first, testing::IsSupersetOf({"started odd", "created good"}));
    EXPECT_EQ(TakeErrors().size(), 4u);

    AchievementsConfig root;
    root.FromObject(Json::Parse(WithData("{}")));
    // Something that isn't a dictionary is reported and leaves the entries read before in place.
    root.FromObject("damaged");
    EXPECT_EQ(root.modelConfigs.size(), 1u);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(AchievementsTest, AnEndedModelIsInactiveAndAReplacedStateMakesItAnew) {
    Configure(R"({"a": {"name": "Baking", "isActive": true, "source": 1}})");
    Configure(R"({"a": {"name": "Baking", "isActive": true, "source": 1, "data": {"priority": 5}}})");
    // This reference becomes empty once the model is destroyed, which the last line relies on.
    const Ref<BakingModel> former = Model();
    former->SetStateData("loaves", 2);
    // Takes the record out of the player's state, as if a state without it had arrived. The model
    // then has nothing to continue and must be replaced.
    State()["achievements"].AsDictionary().Remove("a");
    Get<Achievements>().UpdateStateDictionary(State());
    // Starts as true, so the test also fails if the removal is never heard.
    bool wasActive = true;
    Services::Event()->AddEventHandler<AchievementRemovedEvent>(
        [&] { Services::Async()->AtEndOfFrame([&] { wasActive = former && former->IsActive(); }); });
    Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>();
    // No step has passed since the event, so the new model must be there at once. The former one
    // may last a little longer, but inactive.
    EXPECT_NE(Model(), former.Get());
    EXPECT_EQ(Model()->Loaves(), 0);
    EXPECT_EQ(Model()->Priority(), 5) << "The newest settings stay";
    Step(2);
    EXPECT_FALSE(wasActive || former);
}

TEST_F(AchievementsTest, PrioritiesFallBackToTheFirst) {
    for (const auto &[data, badge, popup] :
         {std::tuple("{}", 0, 0), {R"({"priority": 5})", 5, 5}, {R"({"priority": 5, "popupPriority": "1"})", 5, 1}}) {
        // Without any priority both are 0. A lone "priority" of 5 serves for both, and
        // "popupPriority" replaces it for the popup only, even when written as the text "1".
        Configure(WithData(data));
        EXPECT_EQ(Model()->MapBadgePriority(), badge) << data;
        EXPECT_EQ(Model()->PopupPriority(), popup) << data;
    }
}

TEST_F(AchievementsTest, TheGuideIsShownAsOftenAsDesignersWant) {
    const Owned<AchievementFtue> guide = CreateAsset<AchievementFtue>();
    // The guide and the id "a" stay the same in both rounds, so showings add up. The first round
    // uses one, and of the three allowed in the second, 3 - 1 = 2 are left.
    for (const auto &[data, count] : {std::pair("{}", 1), {R"({"ftue_show_count": 3})", 2}}) {
        Configure(WithData(data));
        int32_t shown = 0;
        // ShouldShow itself counts a showing when it agrees; otherwise this loop wouldn't end.
        while (guide->ShouldShow(*Model(), true))
            ++shown;
        EXPECT_EQ(shown, count) << data;
    }
}

TEST_F(AchievementsTest, AnalyticsHearOfProgressInWholePercent) {
    const Owned<BakingTracking> tracking = CreateAsset<BakingTracking>();
    Configure(R"({"a": {"name": "Baking", "isActive": true}})");
    std::vector<int32_t> rates;
    Services::Event()->AddEventHandler<AchievementUpdateEvent>(
        [&](AchievementUpdateEvent &event) { rates.push_back(*event.CompletionRate); });
    // No loaves send no event. One of three gives 33 and two give 66, rounded down, and three give
    // 100.
    for (const int32_t loaves : {0, 1, 2, 3}) {
        Model()->SetStateData("loaves", loaves);
        tracking->TrackProgress(*Model());
    }
    EXPECT_THAT(rates, ElementsAre(33, 66, 100));
}

}
}
