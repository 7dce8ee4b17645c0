/*
 * Plays the climb's popup flows on a fake quest and checks which sprite the biscuit wears under a
 * seasonal theme. In the first test the flows read the fake properties and record what has been
 * seen, so its steps depend on their order and on the clock. The second puts a fake theme service
 * into the container and binds the biscuit again after the tier has changed.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"
#include "Game/LiveEvents/BiscuitClimb/ClimbTier.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbUiFlows.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct Climb : FakeEventModel, IBiscaneClimbQuestModel {
    // The requested type is ignored, as the champions' tier is the one a test hands out here.
    IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType) const override { return champion; }
    // Stores the mark in the property the flow reads back, which is why the ad comes just once
    // below.
    void SetChampionAdAutoPopSeen() override { theChampionAdAutoPopSeen = true; }
    FAKE_PROPERTY(IBiscaneClimbSubQuestModel *, TryGetCurrentSubQuestModel)
    FAKE_PROPERTY(IBiscaneClimbSubQuestModel *, TryGetPreviouslyWonSubQuestModel)
    FAKE_PROPERTY(bool, SeenInfoPopup)
    FAKE_PROPERTY(bool, SeenChampionPopupFlow)
    FAKE_PROPERTY(bool, Participated)
    FAKE_PROPERTY(bool, ChampionClimbOnlyRunning)
    FAKE_PROPERTY(int32_t, ChampionAdAutoPopOffset)
    FAKE_PROPERTY(bool, ChampionAdAutoPopSeen)
    IBiscaneClimbSubQuestModel *champion = nullptr;
};

TEST_F(EventPopupsTest, TheClimbUsesUpItsReasonsForPopups) {
    auto &climb = events.Add<Climb>("climb");
    ClimbTier tier, champion;
    climb.theTryGetCurrentSubQuestModel = &tier;
    climb.champion = &champion;
    tier.theParentQuestModel = &climb;
    tier.theCurrentModelTaskState = EventTaskState::NotStarted;
    tier.theAutoPopupOnTaskStart = true;
    tier.theOptInRemindTimeMs = 1;
    tier.theOptInVal = 100'000;
    champion.theSubQuestModelType = BiscaneClimbSubQuestType::Champion;
    // The start lies 550 seconds ahead. At that distance an offset of 4 gives no ad yet, while 5
    // does.
    champion.theStartTimeMs = DateTimeUtil::GetUnixTimeInMilliseconds() + 550'000;
    climb.theChampionAdAutoPopOffset = 4;
    auto &onMap = Flow("MapProgressEventBiscaneClimbUiFlow", climb, {"start", "championAd"});
    // Two reasons are used up here, the start of the task and the reminder to opt in, one popup
    // for each.
    for (const char *expected : {"start", "start", ""})
        EXPECT_EQ(Play(onMap), expected);
    climb.theParticipated = true;
    // Clearing the flag renews the first reason, so the silence that follows is due to having
    // joined.
    tier.theAutoPopOnStartTaskSeen = false;
    EXPECT_EQ(Play(onMap), "") << "who has joined needs no invitation to the next window";
    climb.theChampionAdAutoPopOffset = 5;
    // A champions' climb that has begun isn't announced.
    const int64_t start = std::exchange(champion.theStartTimeMs, DateTimeUtil::GetUnixTimeInMilliseconds() - 1);
    EXPECT_EQ(Play(onMap), "");
    champion.theStartTimeMs = start;
    for (const char *expected : {"championAd", ""})
        EXPECT_EQ(Play(onMap), expected);

    tier.theCurrentModelTaskState = EventTaskState::Won;
    auto &onTap = Flow("BadgeBiscaneClimbUiFlow", climb, {"main", "claimRewards", "end", "championLocked"});
    EXPECT_EQ(Play(onTap), "main,claimRewards,end");
    EXPECT_EQ(Play(Flow("LevelWonBiscaneClimbUiFlow", climb, {"main", "claimRewards", "end"})), "main");
    // With no valid task state a tap on the badge explains that the champions' climb is locked; a
    // tier won earlier turns this into the end popup.
    tier.theCurrentModelTaskState = EventTaskState::Invalid;
    EXPECT_EQ(Play(onTap), "championLocked");
    tier.theUnlocked = true;
    climb.theTryGetPreviouslyWonSubQuestModel = &tier;
    EXPECT_EQ(Play(onTap), "end") << "until the next tier opens";

    auto &banner = Make<AbstractEventModelValidator>(R"({"type": "BiscaneClimbChampionAdBannerValidator"})");
    EXPECT_TRUE(banner.IsDataValid(&tier));
    // After 600 seconds the champions' climb has begun, so its banner is out of date.
    StepSeconds(600);
    EXPECT_FALSE(banner.IsDataValid(&tier));
}

TEST_F(EventPopupsTest, AmongTheChampionsTheBiscuitDoesntWearTheSeasons) {
    struct Season : IThemeService {
        FAKE_PROPERTY(bool, IsThemeActive)
        FAKE_PROPERTY(bool, IsThemeDataReady)
        FAKE_PROPERTY(int32_t, ThemeStartTime)
        FAKE_PROPERTY(int32_t, ThemeEndTime)
        FAKE_PROPERTY(std::string, ThemeName)
        bool ThemeDataMappingExists(const std::string &) const override { return true; }
        void UpdateTheme() override {}
        const std::map<std::string, bool> &CurrentThemeBundleStatus() const override { return status; }
        // Answers at once with the same theme data for any type, so the sprite is already there
        // when Bind returns.
        void LoadContainer(const Type &, const ContainerCallback &callback, Priority) override { callback(look.get()); }
        std::map<std::string, bool> status;
        Owned<BiscaneClimbThemeData> look = CreateAsset<BiscaneClimbThemeData>();
    };
    const auto season = std::make_shared<Season>();
    season->theIsThemeActive = true;
    const Owned<Sprite> usual = CreateAsset<Sprite>(), seasonal = CreateAsset<Sprite>();
    season->look->originalBiscaneSprite = usual.get();
    season->look->seasonalBiscaneSprite = seasonal.get();
    // The service has to be in the container before the biscuit is bound for the first time.
    Services::Container().BindInstance<IThemeService>(season);
    auto &climb = events.Add<Climb>("climb");
    // Takes the last model of the list, so it must directly follow the Add of the climb.
    ProvideModel<IQuestModelManager>(events.models.back());
    ClimbTier tier;
    climb.theTryGetCurrentSubQuestModel = &tier;

    SceneObject *biscuit = Instantiate(&Make<SceneObject>(R"({"type": "Template", "object": {"components": {
        "SpriteRenderer": {}, "BiscaneClimbBiscaneThemeBinder": {"spriteRenderer": "."}}}})"));
    // The sprite is chosen while binding, so a change of the tier shows only after another Bind.
    const auto dressed = [&] {
        biscuit->GetComponent<AbstractBindableComponent>()->Bind();
        return biscuit->GetComponent<SpriteRenderer>()->Sprite();
    };
    EXPECT_EQ(dressed(), seasonal.get());
    // The season is still active, so the tier's type alone brings the usual sprite back.
    tier.theSubQuestModelType = BiscaneClimbSubQuestType::Champion;
    EXPECT_EQ(dressed(), usual.get());
}

}
}
