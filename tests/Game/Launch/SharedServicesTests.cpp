#include "Game/GameFixture.h"

#include "Game/Accounts/RestoreProgressService.h"
#include "Game/Boosters/BoardBoosterController.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/HeartsController.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "Game/Flow/Speed/TapToSkipController.h"
#include "Game/Launch/GenericServiceInstaller.h"
#include "Game/Launch/ResourceWarnings.h"
#include "Game/Launch/SoftReset.h"
#include "Game/Levels/BoardStatsCollector.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/OutOfMoves/CoinFlipService.h"
#include "Game/Player/Days/CountPerDayRecord.h"
#include "Game/Player/Days/WinsPerDay.h"
#include "Game/Player/Sessions/GameSettings.h"
#include "Game/Rewards/Stars/PostLevelStarsManager.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/UI/Motion/TweenerBinders.h"
#include "Game/UI/Sprites/SpriteService.h"
#include "MatchGame/Levels/LevelTuning.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Store/IPendingPurchases.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/store/Store.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Frames/FrameTime.h"
#include "StandIns/Phone/Phone.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

struct SharedServicesTest : GameTest {
    // Expands into one IterateServices call per type, so the counts come in the order of the
    // template arguments. The counts tell something about the launch only as long as iterating
    // does not itself create a service.
    template <typename... Service>
    std::vector<size_t> CountBuilt() const {
        return {services.IterateServices<Service>().size()...};
    }

    Services &services = Services::Container();
};

// MissingClasses finds classes in the services' table that were renamed or are no longer described. Their rows would be
// skipped silently.
TEST_F(SharedServicesTest, AllAreBoundButThoseStillToCome) {
    EXPECT_THAT(GenericServiceInstaller::MissingClasses(), testing::IsEmpty());

    EXPECT_EQ(services.IterateServices<WinsPerDayTracker>().size(), 1u);
    EXPECT_THAT(services.IterateServices<CoinFlipService>(), testing::IsEmpty());
    EXPECT_TRUE(services.Resolve<IFlexibleSideContentTransitionFlowService>());
    EXPECT_FALSE(services.HasService<HeartsController>());
    // Compares addresses, not contents: the container must hand out the very injector that
    // Create() returns, since a second instance would keep state of its own.
    EXPECT_EQ(services.Resolve<Kelvane::CommonSdk::ICommonInjector>(),
              Kelvane::CommonSdk::CommonInjector::Create().get());
}

// These services listen to events long before anybody asks for them, so the launch has to create them.
TEST_F(SharedServicesTest, ThoseThatWorkUnaskedAreThereAtTheTitle) {
    const auto counts =
        CountBuilt<RestoreProgressService, IPendingPurchases, IUnclaimedRewardsService, MatchGame::LevelTuningManager,
                   BoardStatsCollector, BoardBoosterController, InputControllerService, AnimationSpeedController>();
    EXPECT_THAT(counts, testing::Each(1u));
}

TEST_F(SharedServicesTest, TheChosenSpeedIsLimitedAndOverriddenAndComesBackAfterAFastForward) {
    auto &config = *Services::Config()->Get<WendalSmallFeatureConfig>();
    config.FromObject(Json::Parse(R"({"tapToSkipLevelWinFlow": false, "animationSpeed": {"optionsOverride": [
        {"configSpeed": 2, "actualSpeed": 1.5}, {"configSpeed": 3, "actualSpeed": 8}]}})"));
    // The stored 7 has no entry in optionsOverride, so nothing replaces it and the upper limit of
    // 5 applies once ReApply has read it.
    Player().GetComponent<GameSettings>()->Set("selectedAnimationSpeed", 7);
    AnimationSpeedController &speed = *ServiceRef<AnimationSpeedController>();
    speed.ReApply();
    EXPECT_EQ(FrameTime::Scale(), 5);
    // Each row holds the speed asked for, the speed kept and the resulting scale. 0.5 is raised to
    // 1. 3 is kept as 3, but its override of 8 is cut to 5, so the limit applies after the
    // override. 2 gives 1.5, and it has to come last, because the checks after the loop expect to
    // return to that scale.
    for (const auto [chosen, kept, scale] : {std::array{0.5f, 1.f, 1.f}, {3, 3, 5}, {2, 2, 1.5f}}) {
        speed.SetCurrentSpeed(chosen);
        EXPECT_EQ(speed.CurrentSpeed(), kept);
        EXPECT_EQ(FrameTime::Scale(), scale);
    }

    int skips = 0;
    Services::Event()->AddEventHandler<SkipLevelWinFlow>([&] { ++skips; });
    // With tapToSkipLevelWinFlow off, a tap speeds time up to 5 and sends no SkipLevelWinFlow. The
    // end of the level's unloading then brings back the 1.5 of the chosen speed, not a plain 1.
    Services::Event()->Dispatch<TapToSkip>();
    EXPECT_EQ(FrameTime::Scale(), 5);
    Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
    EXPECT_EQ(FrameTime::Scale(), 1.5f);
    EXPECT_EQ(skips, 0);

    // Changed on the live config object without any ReApply, so the setting has to be read at the
    // moment of the tap. Now the tap sends SkipLevelWinFlow and leaves the scale alone.
    config.tapToSkipLevelWinFlow = true;
    Services::Event()->Dispatch<TapToSkip>();
    EXPECT_EQ(FrameTime::Scale(), 1.5f);
    EXPECT_EQ(skips, 1);
}

TEST_F(SharedServicesTest, TheMarkerOfASoftResetCountsOnceAndOnlyKeptRootsOutliveIt) {
    const std::filesystem::path marker = Folders::PersistentData() / "last_soft_reset.txt";
    WriteFile(marker, std::string("1"));
    // Asking consumes the marker: the answer is true, the file is deleted, and the answer is
    // logged among the errors, which is why the test has to take that error out.
    EXPECT_TRUE(AppUpdate::SoftReset::LastLaunchWasSoftReset());
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("LastLaunchWasSoftReset: True"));
    EXPECT_FALSE(exists(marker));

    // Both objects are told to survive scene loads and differ just in their names, so what decides
    // between them at the reset is the name and not the flag.
    const Ref<SceneObject> kept = SceneObject::New("ScriptErrorDebugWidget"), other = SceneObject::New("Other");
    kept->SurviveSceneLoads();
    other->SurviveSceneLoads();
    const Ref<User> before = &Player();
    Player().SetUnlockedLevel(4);
    // Applied before the reset, because the User object does not outlive it. The unlocked level 4
    // read at the end comes from a new User.
    Player().ApplyChanges();
    // Leaves a win flow being fast-forwarded when the reset comes, so the normal scale of 1
    // checked afterwards has to be restored by the reset.
    TapToSkipController::FastForwardWinLevelFlow();
    AppUpdate::SoftReset::PerformSoftReset();
    // The marker is there as soon as PerformSoftReset returns. The frames stepped next let the
    // game launch again, and that launch uses the marker up.
    EXPECT_TRUE(exists(marker));
    Step(70);
    // A Ref turns false once its object is destroyed, so this line tells the surviving root from
    // the destroyed one and from the old User.
    EXPECT_TRUE(kept && !other && !before);
    EXPECT_EQ(FrameTime::Scale(), 1);
    EXPECT_EQ(Player().UnlockedLevel(), 4);
    EXPECT_FALSE(exists(marker));
}

TEST_F(SharedServicesTest, LowMemoryIsLoggedAtMostEveryThreeMinutes) {
    services.Resolve<LoggingService>()->SetLevel(Services::GetLogger<LowMemoryEventHandler>().Name(), LogLevel::Info);
    struct Warnings : Kelvane::CommonSdk::ILogWriter {
        Action Write(const Kelvane::CommonSdk::LogInfo &record) override {
            // Adds the bool as 0 or 1, so records of other loggers that reach this writer do not
            // disturb the count.
            lines += record.MessageText().starts_with("Low memory warning: ");
            return {};
        }
        int lines = 0;
    };
    const auto log = std::make_shared<Warnings>();
    Kelvane::CommonSdk::LoggerManager::Instance().AddWriter("test", log);
    Kelvane::CommonSdk::LoggerManager::Instance().SetDefaultLogLevel(LogLevel::Info);
    const auto early = CreateAsset<LowMemoryEventHandler>();
    // The waits add up. The first warning is logged at 0 seconds, the one at exactly 180 is still
    // held back, and the one at 181 is logged, so more than three minutes have to pass.
    for (const auto &[seconds, all] : {std::pair(0, 1), {180, 1}, {1, 2}}) {
        clock.Advance(TimeSpan::FromSeconds(seconds));
        StandIns::Phone::RunLowOnMemory();
        EXPECT_EQ(log->lines, all);
    }
    // This handler was created before the warnings but is initialized just now. It adds a third
    // line although no time has passed since the second, so the three-minute limit does not hold
    // that line back.
    early->Initialize();
    EXPECT_EQ(log->lines, 3);
}

TEST_F(SharedServicesTest, ThePlayerIsToldOnceOfEachShortageOfStorage) {
    // Is never instantiated. It exists to make the inherited Raise callable from the test, which
    // then raises events of the real store.
    struct Disk : gs::store::Store {
        using Store::Raise;
    };
    auto &store = gs::GS::GetInjector()->GetService<gs::store::Store>();
    // Two low signals in a row must lead to one message: after the answer no popup may be left.
    // Storage becoming available ends the shortage, and without that the second round would have
    // no message to answer.
    for (int shortage = 0; shortage < 2; ++shortage) {
        Disk::Raise(store.OnStorageLow);
        Disk::Raise(store.OnStorageLow);
        Answer(CanvasViewType::BASIC_MESSAGE);
        Step(30);
        EXPECT_FALSE(Services::Popup()->CurrentPopup());
        Disk::Raise(store.OnStorageAvailable);
    }
}

TEST_F(SharedServicesTest, ThePhonesAdvertsAreCounted) {
    StandIns::Phone::DisplayInterstitial();
    EXPECT_EQ(Player().GetComponent<InterstitialAdWatchHistory>()->TodayCount(), 1);
}

TEST_F(SharedServicesTest, CachedSpritesAreSharedUntilTheyAreRemoved) {
    const WeakReference picture("pictures/ui/vibration-off");
    const auto keys = CreateAsset<SpriteDictionary>();
    // The key "off" occurs twice on purpose. The first entry wins, as shown below when asking by
    // picture returns the same load as asking by "off".
    keys->spriteData = {{"off", picture}, {"off", WeakReference("pictures/ui/coin")}};
    SpriteService sprites({keys.get()}, *Services::Asset());

    // Both calls have to yield nothing, or the second would not even run. An empty key is passed
    // over silently, while the unknown key "on" logs the one error expected next.
    EXPECT_FALSE(sprites.TryLoadSprite("", true) || sprites.TryLoadSprite("on", true));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("sprite key: on.")));
    // The uncached request comes first and leaves no entry behind, so the second one starts a load
    // of its own.
    const auto uncached = sprites.TryLoadSprite("off", false), load = sprites.TryLoadSprite("off", true);
    EXPECT_NE(uncached, load);
    // Key and reference lead to the same cache entry, and passing false does not bypass an entry
    // that already exists.
    EXPECT_EQ(sprites.TryLoadSprite(picture, false), load);
    // The GUID is already cached as a sprite, so asking for it as an atlas yields nothing.
    EXPECT_FALSE(sprites.LoadAndCacheAsset<SpriteAtlas>(picture.GUID(), true));
    Step(5);
    // With false the entry is forgotten but the sprite stays loaded, as load still has its value
    // two lines on. The second removal finds no entry and returns false.
    EXPECT_TRUE(sprites.TryRemoveSpriteFromCache("off", false));
    EXPECT_FALSE(sprites.TryRemoveSpriteFromCache("off", true));
    ASSERT_TRUE(load->Value());

    // A sprite that is deleted while it loads is unloaded when it comes.
    sprites.TryLoadSprite("off", true)->WithValue([](const Ref<Sprite> &) { ADD_FAILURE(); });
    EXPECT_TRUE(sprites.TryRemoveSpriteFromCache(picture, true));
    Step(5);
    // The earlier load refers to the same picture, so unloading the late arrival empties its value
    // as well.
    EXPECT_FALSE(load->Value());
}

TEST_F(SharedServicesTest, TheFirstAtlasOfANameAnswersEarlierAndLaterRequests) {
    SpriteService::InitializeAtlasTracking();
    SpriteAtlasManager &manager = SpriteAtlasManager::Current();
    std::vector<SpriteAtlas *> answers;
    const Connection listening = manager.AtlasRegistered.Add([&](SpriteAtlas *atlas) { answers.push_back(atlas); });
    const auto first = CreateAsset<SpriteAtlas>("autumn"), second = CreateAsset<SpriteAtlas>("autumn");
    // Two requests made before any atlas exists are settled by a single answer when the first
    // atlas is registered. The third request comes after both registrations and is again answered
    // with the first, which makes two answers in all.
    manager.Request("autumn");
    manager.Request("autumn");
    ServiceRef<ISpriteService>()->RegisterSpriteAtlas(*first);
    ServiceRef<ISpriteService>()->RegisterSpriteAtlas(*second);
    manager.Request("autumn");
    EXPECT_THAT(answers, testing::ElementsAre(first.get(), first.get()));
    // The handler refers to the local vector, so it has to be removed before the test returns.
    manager.AtlasRegistered.Remove(listening);
}

TEST_F(SharedServicesTest, NoMoreStarsAreEarnedThanTheScreenHas) {
    IPostLevelStarsManager &stars = *ServiceRef<IPostLevelStarsManager>();
    EXPECT_EQ(stars.NumStars(), 3);
    std::vector<SpriteRenderer *> renderers;
    for (int i = 0; i < 4; ++i) {
        SceneObject *star = SceneObject::New("Star");
        renderers.push_back(star->AddComponent<SpriteRenderer>());
        stars.TweenerStars().emplace_back(star->AddComponent<SequencedTweenerBinder>());
    }
    // Destroys a star that is still in the list. It keeps its place in the count: showing 2 stars
    // enables index 1 and disables index 2.
    DestroyImmediate(renderers[0]->Host());
    stars.ShowPostLevelStars(2);
    EXPECT_TRUE(renderers[1]->IsEnabled() && !renderers[2]->IsEnabled());

    std::vector<int32_t> heard;
    const Action listener = [&] { heard.push_back(stars.EarnedStars()); };
    stars.AddListener(listener);
    // With four stars in the list, 5 is cut to 4 and -1 is raised to 0. The final 0 changes
    // nothing, yet the listener hears it too.
    for (const int32_t earned : {5, -1, 0})
        stars.SetEarnedStars(earned);
    stars.RemoveListener(listener);
    stars.SetEarnedStars(1);
    EXPECT_THAT(heard, testing::ElementsAre(4, 0, 0));
}

}

}
