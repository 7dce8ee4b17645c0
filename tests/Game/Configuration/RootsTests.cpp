/*
 * Reads JSON into the game's configuration roots and checks defaults, repeated readings and bad
 * input. Two ways lead there: ReadRoot works on a separate copy and needs no running game, while
 * RootsTest changes the live configuration through the cache, so that events, logging and services
 * take part as well. What survives a second reading differs from root to root, and many tests read
 * twice for that reason. Failures show up either as exceptions from ReadRoot or as logged errors
 * that TakeErrors collects.
 */
#include "Game/Accounts/FacebookConfig.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Configuration/ClubsConfig.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LeaguesConfig.h"
#include "Game/Configuration/MiniGameConfig.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Debug/DebugConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/GameFixture.h"
#include "Game/LiveEvents/ChocolateBox/ChocolateBoxConfigs.h"
#include "Game/LiveEvents/HoneyWords/WordProviderConfig.h"
#include "Game/Map/BadgeConfigs.h"
#include "Game/Map/FtueLevelPipConfig.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/OutOfMoves/CoinFlipConfig.h"
#include "Game/Pets/PetsConfig.h"
#include "Game/Player/Segmentation/UserSegmentedData.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/Themes/UIDifficultySkinConfig.h"
#include "Game/Welcome/WelcomeConfig.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/INotificationsConfig.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Device/AppVersion.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using Kelvane::CommonSdk::Data;
using testing::ElementsAre;
using testing::HasSubstr;

// The root is taken by value, so reading on top of an earlier result leaves that result unchanged
// and several readings can start from the same state. Without a root the reading starts from the
// defaults.
template <typename Root>
Root ReadRoot(std::string_view text, Root root = {}) {
    root.FromObject(Json::Parse(text));
    return root;
}

// Lets tests change and read the live configuration of the running game.
class RootsTest : public GameTest {
protected:
    // The text is wrapped under its key and the key is reported as changed, so the update takes
    // the same way through the cache as a real one. A reading that fails is logged there and
    // doesn't throw into the test.
    void Change(const std::string &key, std::string_view text) {
        ServiceRef<ConfigRootCache>()->Update(Data::Obj(key, Json::Parse(text)), {key});
    }
    template <typename Root>
    Root &Live() {
        return *Services::Config()->Get<Root>();
    }
};

TEST_F(RootsTest, EpisodesOpenByTheScheduleOfTheAppsVersionAndNeverClose) {
    int changes = 0;
    Services::Event()->AddEventHandler<MaxEpisodesChanged>([&] { ++changes; });
    const int64_t now = DateTimeUtil::GetUnixTime();
    // Times are given as seconds from now; the doubled braces are how Format writes a literal
    // brace.
    const auto entry = [&](int episode, int offset) {
        return Format(R"({{"episode": {0}, "timestamp": {1}}})", episode, now + offset);
    };
    AppVersion::Set("2.3.1");
    // The app is at 2.3.1, but that version's list is empty, so the schedule of 2.3.0 applies and
    // the common one with episode 9 does not. Of its entries 4, 5 and 6 are due, which makes 6 the
    // limit, and 7 follows in 60 seconds.
    Change(
        "game",
        Format(
            R"({{"maxEpisodes": 3, "maxEpisodesUnlockedTimestamp": 0, "episodeUnlockSchedule": [{0}], "versionedEpisodeUnlockSchedule": {{"2.4": [], "2.3.0": [{1}, {2}, {3}, {4}], "2.3.1": []}}}})",
            entry(9, -50), entry(7, 60), entry(5, 0), entry(6, 0), entry(4, -10)));
    const GameConfig &game = Live<GameConfig>();
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(game.MaxEpisodes(), 6);
    EXPECT_EQ(game.MaxEpisodesUnlockedTimestamp(), now);
    EXPECT_EQ(game.CurrentUnlockEpisodeTimestamp(), now - 10);
    EXPECT_EQ(game.NextUnlockEpisodeTimestamp(), now + 60);

    // The passing of time alone changes nothing; the limit moves to 7 when the world is loaded
    // again.
    clock.Advance(TimeSpan::FromSeconds(60));
    EXPECT_EQ(game.MaxEpisodes(), 6);
    Services::Event()->Dispatch<LoadWorld>();
    EXPECT_EQ(game.MaxEpisodes(), 7);
    Change("game", R"({"versionedEpisodeUnlockSchedule": {}})");
    EXPECT_EQ(game.MaxEpisodes(), 7) << "the common schedule's entry is older";
    // INT32_MAX means that no further episode is scheduled.
    EXPECT_EQ(game.NextUnlockEpisodeTimestamp(), INT32_MAX);

    // "2" is not a complete version, and the reading fails on it. The limit of 20 in the same text
    // therefore has no effect.
    Change("game", R"({"versionedEpisodeUnlockSchedule": {"2": []}, "maxEpisodes": 20})");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no version"), HasSubstr("Affected config key: game")));
    EXPECT_EQ(game.MaxEpisodes(), 7);
    EXPECT_EQ(game.GetAppUrl(), "https://store.example/apps/tarrowby");
}

TEST_F(RootsTest, AClockThatIsAheadOpensNoEpisodeForGood) {
    const int64_t now = DateTimeUtil::GetUnixTime();
    // The three entries are due ten seconds ago, in one day and in nine days; 86'400 is the number
    // of seconds in a day.
    const std::string schedule =
        Format(R"({{"maxEpisodes": 3, "episodeUnlockSchedule": [{{"episode": 5, "timestamp": {0}}}, )"
               R"({{"episode": 6, "timestamp": {1}}}, {{"episode": 7, "timestamp": {2}}}]}})",
               now - 10, now + 86'400, now + 9 * 86'400);
    const GameConfig &game = Live<GameConfig>();
    // With the device 30 days ahead all three entries seem due, and without a server's time there
    // is nothing to correct it.
    clock.SetUtcNow(clock.UtcNow().AddDays(30));
    Change("game", schedule);
    EXPECT_EQ(game.MaxEpisodes(), 7) << "a new device knows no better";
    int changes = 0;
    Services::Event()->AddEventHandler<MaxEpisodesChanged>([&] { ++changes; });
    // The server says that two days have passed, so episode 6 is open and episode 7 is not. The
    // limit goes down from 7 to 6, and listeners are told once.
    ServersTime::Hear(DateTime::FromUnixSeconds(now + 2 * 86'400));
    EXPECT_EQ(game.MaxEpisodes(), 6);
    EXPECT_EQ(changes, 1);
}

TEST_F(RootsTest, HeartsAreReadBeforeASwitchThatFails) {
    const SmallFeatureConfig &small = Live<SmallFeatureConfig>();
    EXPECT_EQ(small.heartConfig->maxHearts, 5);
    // "yes" is no valid switch and ends the reading, after the hearts have been taken over and
    // before the pet's scale, which stays at 1. Within the hearts "900" is converted, 2.5 is cut
    // to 2, and the missing maxHearts becomes 0 and doesn't keep its 5.
    Change("smallFeature",
           R"({"petChargeScale":2,"disableWelcomeScreen":"yes","heartConfig":{"heartCooldown":"900","maxRegen":2.5}})");
    EXPECT_EQ(small.heartConfig->heartCooldown, 900);
    EXPECT_EQ(small.heartConfig->maxRegen, 2);
    EXPECT_EQ(small.heartConfig->maxHearts, 0);
    EXPECT_EQ(small.petChargeScale, 1);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Affected config key: smallFeature")));

    Change("smallFeature",
           R"({"storeUtil": {"entryPointToProductType": {"a": "b"}}, "levelTopHudProgressBar": {"enabled": true}})");
    EXPECT_TRUE(small.levelTopHudProgressBarConfig.enabled);
    // The map of entry points survives a text that leaves it out, while the progress bar's switch
    // falls back to false.
    Change("smallFeature", R"({"storeUtil": {}})");
    EXPECT_TRUE(small.storeUtilConfig.entryPointToProductType.contains("a"));
    EXPECT_FALSE(small.levelTopHudProgressBarConfig.enabled);
}

TEST_F(RootsTest, CohortsAreGivenInTheFirstSessionAndTakenInAny) {
    const Dictionary state = Services::Client()->State();
    Change("offlineExperiments", R"({"x": 2, "y": 1})");
    // From here on the player is in the second session, so "late" must not be given a cohort.
    Data::SetPath(state, 2, "sessions", "sessionCount");
    Change("offlineExperiments", R"({"late": 1})");
    Change("offlineExperimentsRemoval", R"({"x": 0, "y": 0, "unknown": 0})");
    // Neither "late" nor "unknown" leaves an entry: a removal changes experiments the player
    // already has and adds none.
    EXPECT_EQ(Json::Stringify(*state.Find("localExperiments")), Json::Stringify(Json::Parse(R"({"x": 0, "y": 1})")));
}

TEST_F(RootsTest, TheEngineGetsItsSettingsAndTheLogNoSecret) {
    // The first "b" keeps its place and the second is dropped with a complaint.
    Change("notifications", R"({"localNotifications": ["b", "a", "b"]})");
    EXPECT_THAT(Live<INotificationsConfig>().LocalNotifications(), ElementsAre("b", "a"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("duplicate b found!")));
    Change("facebook", R"({"connectionReward": {"quantity": 1}, "mobileConnectionReward": {"quantity": 2}})");
    // When both rewards are configured, the mobile one is used.
    EXPECT_EQ(Live<IFacebookConfig>().ConnectionReward()->Quantity, 2);

    Change("debug", R"({"enabled": true, "tavroInfo": {"tavroUserId": "hush"}})");
    EXPECT_TRUE(Live<DebugConfig>().Enabled && Live<DebugConfig>().productionEndpoint);
    // The bad list and the null domain name make these readings fail while the texts hold private
    // values. The check on the log covers everything since the last TakeErrors and demands that
    // none of those values is quoted.
    Change("debug", R"({"blackList": [5], "tavroInfo": {"tavroUserId": "hush"}})");
    Change("helpshift", R"({"domainName": null, "ids": {"ios": {"apiKey": "hush"}}})");
    EXPECT_THAT(TakeErrors(), testing::AllOf(testing::SizeIs(4), testing::Each(testing::Not(HasSubstr("hush")))));
    Change("debug", R"({"tavroInfo": 1})");
    EXPECT_FALSE(Live<DebugConfig>().productionEndpoint);
}

TEST_F(RootsTest, TeamsAreNotForChildren) {
    // Refuses the permission for teams alone and grants the others, so the result can't come from
    // a general refusal.
    struct Child : IAgeGateService {
        bool UnderAge() const override { return true; }
        bool UnderAgePermission(AgePermission permission) const override {
            return permission != AgePermission::ClubsTeams;
        }
    };
    const auto clubs = ReadRoot<ClubsConfig>(
        R"({"enabled": true, "ftueEnable": true, "maxGiftSearchResultLimit": 80, "clubNameList": {"a": {}}})");
    // The requested 80 is capped at 50.
    EXPECT_EQ(clubs.maxGiftSearchResultLimit, 50);
    // A text that is no object empties the list of names.
    EXPECT_TRUE(clubs.ClubNames.contains("a") && ReadRoot("7", clubs).ClubNames.empty());
    EXPECT_TRUE(clubs.Enabled() && clubs.FtueEnable());
    Services::Container().BindInstance<IAgeGateService>(std::make_shared<Child>());
    // The same object was enabled a moment ago and has not been read again, so the age is asked
    // for at the call and not stored while reading.
    EXPECT_FALSE(clubs.Enabled() || clubs.FtueEnable());
}

TEST(Roots, LeagueTiersAreNumbersInTheirOrder) {
    // The key "x" is no tier and is passed over in both maps. The rewards form a list in the order
    // of their numbers, so tier 1 is its second element.
    const auto leagues = ReadRoot<LeaguesConfig>(R"({"tierModifiers": {"x": {}, "2": {"maxHearts": {"value": 3}}},
        "tierRewards": {"0": [], "x": [], "1": [{"key": "Coins", "quantity": 5}]}})");
    EXPECT_EQ(Convert<int32_t>(leagues.GetTierModifier(2, "maxHearts")->value), 3);
    EXPECT_EQ(leagues.GetTierRewards(1)->at(0).Quantity, 5);
    // A tier without an entry gives nothing, and so does an index outside the list on either side.
    EXPECT_FALSE(leagues.GetTierModifier(1, "maxHearts") || leagues.GetTierRewards(2) || leagues.GetTierRewards(-1));
    EXPECT_FALSE(ReadRoot("{}", leagues).GetTierRewards(0));
    // The rewards have to begin at tier 0, as their position in the list is their number. "1" and
    // "01" are the same tier and count as a duplicate.
    EXPECT_THROW(ReadRoot<LeaguesConfig>(R"({"tierRewards": {"1": [], "2": []}})"), OutOfRangeError);
    EXPECT_THROW(ReadRoot<LeaguesConfig>(R"({"tierModifiers": {"1": {}, "01": {}}})"), DuplicateKeyError);
    // The numbers on both sides of a dash are used and the text around them is ignored, including
    // the dash in "top-level". "12-" has no second number and gives no range.
    EXPECT_EQ(LeaguesConfig::GetTupleRangeFromString("top-level 3-12th"), std::pair(3, 12));
    EXPECT_FALSE(LeaguesConfig::GetTupleRangeFromString("12-"));
}

TEST(Roots, ALevelsOwnPetsComeFirst) {
    // The lookup goes from the level's own list to the entry for its name and then to "*". An
    // empty list counts as no entry, so "M" gets "any".
    const auto pets = ReadRoot<PetsConfig>(R"({"overrides": {"*": ["any"], "L": ["named"], "M": []}})");
    const auto level = CreateAsset<LevelDefinition>("M");
    EXPECT_THAT(*pets.GetPetOverrides(level.get()), ElementsAre("any"));
    level->SetName("L");
    EXPECT_THAT(*pets.GetPetOverrides(level.get()), ElementsAre("named"));
    // Without a level there is no answer at all, not even the one for "*".
    EXPECT_FALSE(pets.GetPetOverrides(nullptr) || ReadRoot("{}", pets).GetPetOverrides(level.get()));
    level->modelPrototype.petsOverride = {"own"};
    EXPECT_THAT(*pets.GetPetOverrides(level.get()), ElementsAre("own"));
}

TEST(Roots, SomeListsOutliveAReading) {
    const auto crm = ReadRoot<CRMConfig>(R"({"outOfBoostersTriggerBoosters": ["A"]})");
    // This list is added to and not replaced, so a second reading gives both "A" and "B".
    EXPECT_THAT(ReadRoot(R"({"outOfBoostersTriggerBoosters": ["B"]})", crm).OutOfBoostersTriggerBoosters,
                ElementsAre("A", "B"));
    const auto pool = ReadRoot<ChocolateBoxBonusRewardsConfig>(R"({"rewardItems": [{}, {"amount": 4}]})");
    // With two items, as before, the values are read into the existing ones and the amount of 4
    // remains; an empty list changes nothing either. Three items don't match the old number, so
    // new ones are made and the amount is 0.
    for (const auto &[items, amount] : {std::pair("[{}, {}]", 4), {"[]", 4}, {"[{}, {}, {}]", 0}})
        EXPECT_EQ(ReadRoot(Format(R"({{"rewardItems": {0}}})", items), pool).GetRewardItem(1)->amount, amount) << items;
    EXPECT_FALSE(pool.GetRewardItem(2) || pool.GetRewardItem(-1));
}

TEST(Roots, OtherListsDoNot) {
    const auto flip = ReadRoot<CoinFlipConfig>(R"({"coinDefinitions": [{"id": "gold"}]})");
    // Three roots, three rules. The coins survive a missing list but not a value of the wrong
    // type; the level mapping below is the reverse, as it survives a text that is no object and is
    // lost with "{}".
    EXPECT_EQ(ReadRoot("{}", flip).CoinDefinitions.size(), 1);
    EXPECT_TRUE(ReadRoot(R"({"coinDefinitions": 5})", flip).CoinDefinitions.empty());

    const auto mini = ReadRoot<MiniGameConfig>(R"({"levelMapping": {"dp": {"3": "board"}}})");
    EXPECT_THAT(ReadRoot("7", mini).GetLevelMapping("3"), testing::Pointee(std::string("board")));
    EXPECT_FALSE(ReadRoot("{}", mini).GetLevelMapping("3"));

    // An override needs some content to count: "owl" is empty and "cat" is no object, so "fox" is
    // the one that remains.
    const auto avatars = ReadRoot<PlayerAvatarOverrideConfig>(R"({"fox": {"order": 1}, "owl": {}, "cat": 1})");
    EXPECT_EQ(avatars.DefinitionOverrides.size(), 1);
    EXPECT_TRUE(avatars.DefinitionOverrides.contains("fox") && ReadRoot("7", avatars).DefinitionOverrides.empty());
}

TEST(Roots, TheMapAlwaysHasPagesAndStartsOnOneOfThem) {
    // Page names are matched with their case, so "Home" is dropped and the start page "home" gives
    // way to the first page, "store". A list without a known page brings back the five standard
    // pages, again starting with the first, while a text that is no object starts at "home".
    const std::pair<const char *, const char *> cases[] = {
        {R"({"pages": ["store", "Home", "events"], "startPage": "home"})", "store: store events"},
        {R"({"pages": ["store", "events"], "startPage": "events"})", "events: store events"},
        {R"({"pages": ["nowhere"]})", "profile: profile daily home teams store"},
        {"[]", "home: profile daily home teams store"}};
    IslandCanvasLayoutConfig layout;
    for (const auto &[text, expected] : cases) {
        // The layout is carried from case to case, so the results also show that nothing of the
        // previous pages is left over.
        layout = ReadRoot(text, layout);
        std::string pages = layout.startPage + ":";
        for (const std::string &page : layout.pages)
            pages += " " + page;
        EXPECT_EQ(pages, expected);
    }
}

TEST(Roots, BadgesAndSlidersAreNumberedByTheirLists) {
    // Empty and non-text entries take up no number, which makes "B" the second. The right side
    // goes on counting from the left, so "C" is 3, and an unknown badge is put on the right after
    // all others, at 4.
    const auto badges = ReadRoot<BadgePlacementConfig>(R"({"leftHud": ["A", "", 5, "B"], "rightHud": ["C"]})");
    EXPECT_EQ(badges.GetBadgePlacement("B"), BadgePlacement(HudArea::LEFT, 2));
    EXPECT_EQ(badges.GetBadgePlacement("C"), BadgePlacement(HudArea::RIGHT, 3));
    EXPECT_EQ(badges.GetBadgePlacement("other"), BadgePlacement(HudArea::RIGHT, 4));
    EXPECT_TRUE(badges.BadgePriorityComparer("A", "C") < 0);

    const auto sliders = ReadRoot<BadgeSliderConfig>(R"({"limitPerExecution": 5, "sliderPriority": ["X", 7, "Y"],
        "sliderData": {"W": {"limitPerSession": "many", "pauseSeconds": 1}, "defaultDataValues": {"limitPerSession": 9}}})");
    // Listed ids come first in their order, then those that merely have data. The entry with the
    // default values is no slider and is left out.
    EXPECT_THAT(sliders.GetSortedSliderIdList(), ElementsAre("X", "Y", "W"));
    EXPECT_EQ(sliders.GetSliderPriority("X"), 1);
    // The unreadable limit of "W" is replaced by the default of 9 without losing its pause.
    EXPECT_EQ(sliders.GetSliderConfigEntry("W").PauseSeconds, 1);
    for (const char *id : {"X", "W", "other"})
        EXPECT_EQ(sliders.GetSliderConfigEntry(id).LimitPerSession, 9) << id;
    EXPECT_EQ(ReadRoot("{}", sliders).LimitPerExecution, 3);
}

TEST(Roots, ALevelHasOnePip) {
    // The number and the entry without a level are passed over. "Feature" with a capital is not
    // recognised and becomes BOOSTER.
    auto pips = ReadRoot<FtueLevelPipConfig>(
        R"({"pips": [7, {"pipType": "feature"}, {"level": 2, "pipType": "feature"}, {"level": 3, "pipType": "Feature"}]})");
    // A null list leaves the earlier pips in place, but a missing one is an error, as is a level
    // that occurs twice.
    EXPECT_EQ(ReadRoot(R"({"pips": null})", pips).TryGetPipData(2)->pipType, FtuePipType::FEATURE);
    EXPECT_EQ(pips.TryGetPipData(3)->pipType, FtuePipType::BOOSTER);
    EXPECT_FALSE(pips.TryGetPipData(0));
    EXPECT_THROW(ReadRoot("{}", pips), MissingKeyError);
    EXPECT_THROW(ReadRoot(R"({"pips": [{"level": 1}, {"level": 1}]})", pips), DuplicateKeyError);
}

TEST(Roots, WordsAreFiledByTheirDifferentLetters) {
    const auto words = ReadRoot<WordProviderConfig>(R"({"maxUsedWordOverrides": {"4": 2, "x": 1},
        "wordList": [{"word": "Apple"}, {"word": "Kiwi"}, {"word": "\u00c9p\u00e9e"}, {"word": "Pear"}]})");
    const auto is = [](const char *word) { return testing::Field(&WordProviderConfig::Word::word, word); };
    // Apple has the four letters a, p, l and e, like Pear. Kiwi has three, and so has the accented
    // word, because case is ignored and é is a different letter from e.
    EXPECT_THAT(*words.WordListDict.Find(4), ElementsAre(is("Apple"), is("Pear")));
    EXPECT_EQ(words.WordListDict.Find(3)->size(), 2);
    EXPECT_EQ(words.MaxUsedWordOverrides.size(), 1);
    EXPECT_EQ(*words.MaxUsedWordOverrides.Find(4), 2);
    EXPECT_THROW(ReadRoot(R"({"wordList": ["Fig"]})", words), CastError);
}

TEST(Roots, FeaturedLayoutsBeginWithTheDesignersAtEveryReading) {
    const auto designed = CreateAsset<WelcomeFeaturedGenericItemLayout>();
    designed->featuredLayoutId = "tip";
    designed->titleTextKey = "title";
    const auto handler = CreateAsset<WelcomeConfigHandler>();
    handler->featuredLayouts = {designed.get()};
    handler->Initialize({});
    // Each call is a complete new reading that starts from the designed layouts, so the calls
    // below don't build on each other.
    const auto read = [&](std::string_view entries) {
        handler->UpdateRoot(Data::Obj("welcome", Data::Obj("featuredLayouts", Json::Parse(entries))));
        return handler->Data()->FindLayout("tip");
    };
    EXPECT_FALSE(read(R"([{"featuredLayoutId": "tip", "enabled": false}])"));
    // "tip" was switched off by the reading before and is back here, this time as the type that
    // the entry asks for.
    EXPECT_TRUE(dynamic_cast<WelcomeFeaturedLayoutGroup *>(
        read(R"([{"featuredLayoutId": "tip", "type": "WelcomeFeaturedLayoutGroup"}])")));
    const auto &changed =
        dynamic_cast<WelcomeFeaturedGenericItemLayout &>(*read(R"([7, {"featuredLayoutId": "tip", "priority": 4},
        {"featuredLayoutId": "tip", "type": "Sprite"}, {"featuredLayoutId": "new"}])"));
    // The title comes from the design and the priority from the text. The designed asset still has
    // priority 0, so the reading changed a copy. An unsuitable type is ignored, and a new id
    // without a type becomes a priority item.
    EXPECT_TRUE(changed.priority == 4 && changed.titleTextKey == "title" && designed->priority == 0);
    EXPECT_EQ(Type::OfObject(*handler->Data()->FindLayout("new")).Name(), "WelcomeFeaturedPriorityItemLayout");
}

TEST_F(RootsTest, ADifficultyWearsTheNearestSkin) {
    using Options = UIDifficultyColorOptions;
    UIDifficultySkinConfig &live = Live<UIDifficultySkinConfig>();
    Options *normal = live.GetColorOptions(0, 0), *extreme = live.GetColorOptions(0, 2);
    EXPECT_TRUE(extreme->TryGetColor(Options::ColorUI::DifficultyHeaderFrame) &&
                !extreme->TryGetColor(Options::ColorUI::Default));

    UIDifficultySkinConfig skins;
    // Difficulty 1 is equally far from 0 and 2, so the order of this list decides, and the extreme
    // options stand first on purpose.
    skins.InitializeWorldTypeDifficultyColors({{0, {extreme, normal}}});
    EXPECT_EQ(skins.GetColorOptions(0, 1), extreme) << "of two, the first";
    EXPECT_EQ(skins.GetColorOptions(0, -5), normal);
    // A world type without designed colours gets none, even when the text names it.
    EXPECT_FALSE(
        ReadRoot(R"({"worldTypeColors": {"7": {"1": 0}, "0": {"0": 2, "x": 0}}})", skins).GetColorOptions(7, 1));
}

TEST_F(RootsTest, APlayerIsInTheFirstGroupWhoseLimitsHeMeets) {
    // The first three groups are refused, for the reserved name, the missing id and the missing
    // data, with one complaint each. The rest are tried in their order.
    const auto prizes = ReadRoot<UserSegmentedNewData<RewardModel>>(R"({"groups": [
        {"id": "None", "data": {}}, {"data": {}}, {"id": "empty", "data": null},
        {"id": "payer", "minLifetimeDollarsSpent": 1, "maxLifetimeDollarsSpent": 4.6, "data": {"quantity": 7}},
        {"id": "new", "maxAgeDays": 1, "data": {}}, {"id": "early", "maxUnlockedLevel": 2, "data": {}}]})");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("reserved"), HasSubstr("invalid ID"), HasSubstr("invalid ID")));
    EXPECT_EQ(prizes.TryGetGroup("payer")->Data->Quantity, 7);
    EXPECT_FALSE(prizes.TryGetGroup("None"));

    // The limits are inclusive, and 4.6 dollars act as 5, so 5 is still "payer" and 5.5 is not. An
    // age of 86400 seconds is exactly one day and still "new". The first row would suit all three
    // groups and shows that the first one wins.
    const struct {
        float dollars;
        int64_t age;
        int32_t level;
        std::string_view group;
    } cases[] = {
        {1, 0, 1, "payer"}, {5, 0, 1, "payer"}, {5.5, 86400, 1, "new"}, {0, 86401, 2, "early"}, {0, 86401, 3, ""}};
    for (const auto &[dollars, age, level, group] : cases) {
        Data::SetPath(Services::Client()->State(), dollars, "stats", "purchaseStats", "lifetimeDollarsSpent");
        // The clock is moved by the difference to the wanted age, so each row has its exact age
        // whatever the rows before it did.
        clock.Advance(TimeSpan::FromSeconds(Player().Sessions().InstallDate() + age - DateTimeUtil::GetUnixTime()));
        Step();
        Player().SetUnlockedLevel(level);
        const auto *found = prizes.TryGetGroup(Player());
        EXPECT_EQ(found ? found->Id : "", group);
    }
    // Only the last row meets no group's limits, and that is reported.
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("did not fall into any valid group")));
}

}
}
