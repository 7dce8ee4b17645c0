/*
 * Checks the texts that tiles and featured banners of the welcome screen show for many families of
 * live events. The fakes implement the models with plain properties, and With() makes one and lets
 * a table row set what matters. A test then builds the item from JSON, hands it the event, calls
 * Setup and Bind, and compares the active labels with the row's text. Translations come out as
 * their keys, so the expected texts tell which key was picked and with which values.
 */
#include "Game/Welcome/WelcomeFixture.h"

#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/LiveEvents/AirshipChase/IAirshipChasePVPModel.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsManager.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalQuestItems.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalRewardsViews.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"
#include "Game/LiveEvents/IslandPass/IBattlePassMainQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/LiveEvents/SugarSprint/IVazedUreradV2QuestModel.h"
#include "Game/LiveEvents/TeaTimeQuiz/IVudaveroTaskQuestModel.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/VillageFair/IPrizeShopQuestModel.h"
#include "Game/Player/Records/PvpStates.h"
#include "Game/Welcome/WelcomeEventItem.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Text.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// --- Fake events of each family, as far as the welcome screen asks about them ---

template <typename Interface>
struct ShownQuestOf : ShownEvent, Interface {
    Dictionary ConfigTree() const override { return {}; }
    Dictionary Config() const override { return {}; }
    Dictionary StateObject() const override { return {}; }
    std::vector<std::string> SubQuestIds() const override { return {}; }
    // The value sits in a member with "the" before the property's name, such as theState, which
    // the rows of the tables set directly.
    FAKE_PROPERTY(QuestModelState, State)
    FAKE_PROPERTY(float, Progress)
    FAKE_PROPERTY(bool, PreviouslyCompleted)
    FAKE_PROPERTY(bool, PreviouslyExpired)
};

struct Race : ShownEventOf<IAirshipChasePVPModel> {
    FAKE_PROPERTY(AirshipChaseRunType, RunType)
};
struct Pass : ShownQuestOf<IBattlePassMainQuestModel> {
    FAKE_PROPERTY(bool, FeatureServiceReady)
    FAKE_PROPERTY(int32_t, SafeProgress)
    FAKE_PROPERTY(bool, HasQuestConfig)
    bool ShouldShowPremiumPurchasePopup() override { return false; }
    bool IsQuestValid() const override { return true; }
    FAKE_PROPERTY(bool, IsCompleted)
    FAKE_PROPERTY(bool, PassUnlocked)
    FAKE_PROPERTY(bool, HasUnclaimedReward)
};
struct Bingo : ShownQuestOf<IBingoChallengeQuestModel> {
    bool CanShowProgress() override { return true; }
    FAKE_PROPERTY(bool, OptedIn)
    FAKE_PROPERTY(int32_t, BallsEarnedOnWin)
    FAKE_PROPERTY(int32_t, BallsCap)
    FAKE_PROPERTY(int32_t, BallsOnBoard)
    FAKE_PROPERTY(int32_t, BallsInventory)
    FAKE_PROPERTY(int32_t, PreLevelBallCount)
};
// Event and localisation are one object, so Localization() gives the event itself and is not null.
// The word count is a ready text, so "2 of 5" on an item is passed on, not computed.
struct Words : ShownEventOf<IHintWordsQuestModel>, IHintWordsLocalization {
    FAKE_PROPERTY(PlayerFacingStates, CurrentState)
    FAKE_PROPERTY(bool, CanMakeProgressOnLevelWin)
    FAKE_PROPERTY(bool, IsTaskTerminated)
    FAKE_PROPERTY(bool, OnlyProgressOnFirstWin)
    FAKE_PROPERTY(bool, CanActivateBonus)
    FAKE_PROPERTY(bool, BonusAvailable)
    FAKE_PROPERTY(bool, BonusActivated)
    bool BonusAppliesToCurrentLevel(bool) const override { return false; }
    FAKE_PROPERTY(bool, BonusDBBannerEnabled)
    FAKE_PROPERTY(bool, HasLastChance)
    FAKE_PROPERTY(int64_t, TaskTimeLeftMs)
    const IHintWordsLocalization *Localization() const override { return this; }
    std::string HintWordsTitle() const override { return "words"; }
    std::string WelcomeScreenDescription() const override { return "guess"; }
    std::string CurrentWordNumberOfTotalWordCount() const override { return "2 of 5"; }
};
struct Tier : ShownEventOf<IBiscaneClimbSubQuestModel> {
    FAKE_PROPERTY(BiscaneClimbSubQuestType, SubQuestModelType)
    FAKE_PROPERTY(IBiscaneClimbQuestModel *, ParentQuestModel)
    FAKE_PROPERTY(int64_t, StartTimeMs)
    void UpdateEventTaskSequencer() override {}
    FAKE_PROPERTY(EventTaskState, CurrentModelTaskState)
    FAKE_PROPERTY(int32_t, CurrentProgressInt)
    FAKE_PROPERTY(int32_t, LastProgressInt)
    FAKE_PROPERTY(int32_t, WinStreakGoal)
    FAKE_PROPERTY(int32_t, CurrentWinStreakCount)
    FAKE_PROPERTY(bool, CanShowRewardsPopup)
    bool CanShowPostGamePopup() override { return false; }
    FAKE_PROPERTY(int64_t, OptInVal)
    FAKE_PROPERTY(int64_t, CurrentOptInStartedVal)
    FAKE_PROPERTY(int64_t, OptInRemindTimeMs)
    FAKE_PROPERTY(int64_t, TaskVal)
    FAKE_PROPERTY(int64_t, CurrentTaskStartedVal)
    FAKE_PROPERTY(bool, AutoPopupOnTaskStart)
    FAKE_PROPERTY(bool, AutoPopOnStartTaskSeen)
    FAKE_PROPERTY(bool, AutoPopOnStartTaskOptInReminderSeen)
    void SetAutoPopOnStartTaskSeen() override {}
    void SetAutoPopOnStartTaskOptInReminderSeen() override {}
    void SetPlayedMapPanAnimation() override {}
};
struct Climb : ShownEventOf<IBiscaneClimbQuestModel> {
    IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const override { return tier.get(); }
    IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType) const override { return nullptr; }
    FAKE_PROPERTY(bool, SeenInfoPopup)
    FAKE_PROPERTY(bool, SeenChampionPopupFlow)
    FAKE_PROPERTY(bool, Participated)
    FAKE_PROPERTY(bool, ChampionClimbOnlyRunning)
    FAKE_PROPERTY(int32_t, ChampionAdAutoPopOffset)
    FAKE_PROPERTY(bool, ChampionAdAutoPopSeen)
    void SetChampionAdAutoPopSeen() override {}
    std::string GetHumanReadableChampionClimbArrivesInTime() const override { return "2d"; }
    std::shared_ptr<Tier> tier = std::make_shared<Tier>();
};
// "kind" is the name for which SpecialsManager has a definition, so the two texts must change
// together.
struct Special : ShownQuestOf<IDailySpecialsSubQuestModel> {
    FAKE_PROPERTY(int32_t, TargetValue)
    std::string Type() const override { return "kind"; }
};
struct Specials : ShownQuestOf<IDailySpecialsQuestModel> {
    // locked comes first and no row sets its state. A tile that simply took the first quest would
    // therefore miss the values that the rows give to open.
    std::vector<IDailySpecialsSubQuestModel *> SubQuests() const override { return {locked.get(), open.get()}; }
    std::shared_ptr<Special> locked = std::make_shared<Special>(), open = std::make_shared<Special>();
};
// Manager and definition are one object, and a target of 7 comes out as "do 7".
struct SpecialsManager : IDailySpecialsManager, IDailySpecialsDefinition {
    IDailySpecialsDefinition *GetDefinition(std::string_view name) const override {
        // The lookup is const but hands out a mutable definition, which here is the manager
        // itself, so the const has to be cast away. The language allows this because the fixture
        // creates the manager as a non-const object. Names other than "kind" give null.
        return name == "kind" ? const_cast<SpecialsManager *>(this) : nullptr;
    }
    std::string GetDescription(int32_t targetValue, const Value &) const override {
        return "do " + ToText(targetValue);
    }
};
// There is no current task until a row sets one. The tile then falls back on LastCompletedGoal.
struct Daily : ShownQuestOf<IDailySpecialsV2MainQuestModel> {
    FAKE_PROPERTY(bool, IsValid)
    const ISeasonalQuestItems *SeasonalQuestModel() const override { return nullptr; }
    FAKE_PROPERTY(bool, SeasonVisible)
    IQuestModel *CurrentTask() const override { return task.get(); }
    FAKE_PROPERTY(int32_t, CurrentTaskWins)
    FAKE_PROPERTY(int32_t, CurrentTaskWinsRequired)
    FAKE_PROPERTY(int32_t, LastCompletedGoal)
    std::shared_ptr<ShownQuestOf<IQuestModel>> task;
};
struct Season : ShownQuestOf<ISeasonalRewardsMainQuestModel> {
    IDailySpecialsV2MainQuestModel *DailyQuestModel() const override { return daily.get(); }
    FAKE_PROPERTY(int32_t, SeasonalQuestItems)
    int32_t MaxProgress() const override { return 30; }
    int32_t MaxPossibleTier() const override { return 3; }
    // The tiers need 10, 20 and 30 items. There is no fourth tier.
    int32_t GetTierFromProgress(int32_t progress) const override { return progress / 10; }
    // Tier 0 leads to 10 and tier 2 to 30. The clamp keeps tier 3 and above at 30, and tier -1
    // gives 0, which serves as the goal before the first tier. With 14 items the tier is 1 and its
    // goal 20, while the goal before it is 10: 4 of the 10 items between them are there, as the
    // tile says with "4/10".
    int32_t GetGoalFromTier(int32_t tier) const override { return std::clamp(tier + 1, 0, 3) * 10; }
    std::shared_ptr<Daily> daily = std::make_shared<Daily>();
};
// The theme callback runs at once with null, so the tile has to manage without a theme. Title and
// timer are ready texts.
struct StreakRace : ShownEventOf<IDadavUvoriQuestModel> {
    FAKE_PROPERTY(bool, TaskStarted)
    FAKE_PROPERTY(bool, Started)
    FAKE_PROPERTY(int32_t, TaskIndex)
    FAKE_PROPERTY(bool, DonutDuelEnabled)
    FAKE_PROPERTY(bool, HasUnseenResult)
    void BindThemeData(const Delegate<void(DadavUvoriThemeData *)> &callback) override { callback(nullptr); }
    std::string TitleText() const override { return "race 2"; }
    std::string TimerText() const override { return "3m"; }
};
// The banner shows EventTimeLeftText even when no row has set EventTimeLeft, while the tile then
// calls the event expired.
struct QuizEvent : ShownEventOf<IVudaveroTaskQuestModel> {
    std::string EventTimeLeftText() const override { return "5 days"; }
    FAKE_PROPERTY(int64_t, EventTimeLeft)
    FAKE_PROPERTY(bool, IsMainFTUESnoozed)
    FAKE_PROPERTY(bool, IsMainFTUEComplete)
};
struct Portal : ShownEventOf<INewMechanicsRevealQuestModel> {
    FAKE_PROPERTY(bool, IsPortalOpen)
    FAKE_PROPERTY(bool, IsPortalVisuallyOpen)
    FAKE_PROPERTY(bool, PortalWasOpenOnBeginningOfTheLastLevelPlayed)
    FAKE_PROPERTY(std::string, OpenPortalBehaviorKey)
    FAKE_PROPERTY(bool, WillLoseProgressOnLoss)
    FAKE_PROPERTY(bool, CanAutoPopProgressPopup)
    FAKE_PROPERTY(bool, IsPreWarmed)
    FAKE_PROPERTY(bool, AllowInSideContent)
    FAKE_PROPERTY(bool, IsEvergreen)
    FAKE_PROPERTY(int32_t, WinRequireLevels)
    FAKE_PROPERTY(int32_t, CurrentWinCount)
    const NewMechanicsAssets &Assets() const override { return assets; }
    const NewMechanicsLocalizationKeys *Localization() const override { return &texts; }
    NewMechanicsAssets assets;
    // The colours differ so that the expected texts tell which one was taken: an open portal gives
    // "open(FF0000)" with a blue subtitle, and a closed one gives a green subtitle. The singular
    // and plural bodies differ for the same reason.
    NewMechanicsLocalizationKeys texts{.eventTitleKey = "portal",
                                       .eventSubTitleKey = "sub",
                                       .closedPortalFeaturedWelcomeScreenSingularBodyKey = "one",
                                       .closedPortalFeaturedWelcomeScreenPluralBodyKey = "many",
                                       .openPortalFeaturedWelcomeScreenBodyKey = "open",
                                       .openPortalFeaturedWelcomeScreenBodyColorParameter = Color::Red,
                                       .closedPortalFeaturedWelcomeScreenSubtitleColor = Color::Green,
                                       .openPortalFeaturedWelcomeScreenSubtitleColor = Color::Blue};
};
struct ShopEvent : ShownEventOf<IPrizeShopQuestModel> {
    FAKE_PROPERTY(bool, CanShowProgressPopup)
    DateTime GetEndDate() const override { return DateTime(2027, 3, 4); }
};
struct Sprint : ShownEventOf<IVazedUreradV2QuestModel> {
    FAKE_PROPERTY(bool, ShowUnlockPopup)
    FAKE_PROPERTY(bool, ShowFullRaceEndAnimation)
    FAKE_PROPERTY(bool, IsTaskSequenceCompleted)
    FAKE_PROPERTY(EventTaskState, TaskState)
    FAKE_PROPERTY(int32_t, LevelsLeft)
    std::string TimerText() const override { return "9m"; }
};
struct Hunt : ShownEventOf<ITreasureHuntV2GemModel> {
    FAKE_PROPERTY(PlayerFacingStates, CurrentState)
    FAKE_PROPERTY(bool, ShowClaimPopup)
    FAKE_PROPERTY(bool, EventWasStarted)
    FAKE_PROPERTY(int32_t, CurrentTaskIndex)
    int32_t ChestIndexFromTaskIndex(int32_t taskIndex) const override { return taskIndex; }
    FAKE_PROPERTY(int32_t, LevelsLeft)
    FAKE_PROPERTY(EventTaskState, TaskState)
    FAKE_PROPERTY(int64_t, GoalWindowTimeLeft)
    std::string TaskTimerText() const override { return "task"; }
    std::string TimerText() const override { return "event"; }
    FAKE_PROPERTY(bool, IsGoalCompletable)
    FAKE_PROPERTY(bool, CanCompleteGoalInLevelAfterExpiration)
    FAKE_PROPERTY(bool, InLevelTimerEnabled)
    FAKE_PROPERTY(int32_t, InLevelTimerMaxLevelsLeft)
    FAKE_PROPERTY(int32_t, InLevelTimerMinTier)
    FAKE_PROPERTY(int64_t, InLevelTimerMaxTimeLeftMs)
    FAKE_PROPERTY(bool, DbBannerEnabled)
};
// Neither of the two rows belongs to the local player until a test marks one. The list is handed
// out by reference, so it lives as long as the event.
struct Competition : ShownEventOf<IBasicPVPModel> {
    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &) const override { return nullptr; }
    const std::vector<ItemData> &GetLeaderboardList() override { return rows; }
    FAKE_PROPERTY(bool, DisplayRankOnFeaturedBanner)
    std::vector<ItemData> rows{2};
};

// Callers must name T, since it cannot be deduced from a lambda. The change runs last, so a row
// can replace the time left that is set here.
template <typename T>
std::shared_ptr<T> With(const std::function<void(T &)> &change) {
    const auto event = std::make_shared<T>();
    // 90,000,000 ms are 25 hours. Depending on the family this reads as "25 hours_left", as
    // "25:00:00" or as one day and one hour.
    event->theTimeLeft = 90'000'000;
    change(*event);
    return event;
}

struct WelcomeItemsTest : WelcomeTest {
    WelcomeItemsTest() {
        services.BindInstance<IDailySpecialsManager>(std::make_shared<SpecialsManager>());
        services.BindInstance<IPVPModelManager>(races);
        ServersTime::Hear(DateTime::UtcNow());
    }
    // The texts of the active labels, as "Title|Timer|More".
    std::string Shown(const Component &item) {
        std::vector<std::string> texts;
        // A label that is switched off leaves no part, whereas an active label without text leaves
        // an empty one. "title|25 hours_left|" therefore means three active labels with More
        // empty, and "title|" means that the timer is off.
        for (const Label *label : item.GetComponentsInChildren<Label>())
            texts.push_back(label->Text());
        return Join("|", texts);
    }
    // Makes a template with one item and returns an instance of it. className becomes the
    // component and fields its members, which refer to the children by name. The order of the
    // children is the order of the texts in Shown, and Fill adds none because it is an image.
    // Doubled braces are what Format needs to write single ones.
    SceneObject &Instance(const char *className, std::string_view fields) {
        return *Instantiate(&Make<SceneObject>(Format(
            R"({{"type": "Template", "object": {{"components": {{"{0}": {{ {1} }} }}, "children": [
                {{"name": "Title", "components": {{"Label": {{}}}}}}, {{"name": "Timer", "components": {{"Label": {{}}}}}},
                {{"name": "More", "components": {{"Label": {{}}}}}}, {{"name": "Fill", "components": {{"Image": {{}}}}}}]}}}})",
            className, fields)));
    }

    struct Races : IPVPModelManager {
        const ModelMap &Models() const override { return models; }
        ModelMap models;
    };
    // The container shares this object, so a test can still fill its models after the constructor
    // has bound it.
    const std::shared_ptr<Races> races = std::make_shared<Races>();
};

TEST_F(WelcomeItemsTest, EachFamilysTileSaysHowItsEventStands) {
    const auto now = [] { return DateTimeUtil::GetUnixTimeInMilliseconds(); };
    struct Row {
        const char *item;
        // The fields that the item's template has besides title and timer, as members of a JSON object.
        const char *fields;
        // The row owns its event. The item gets a mere reference in Setup, so the table has to
        // outlive the binding.
        std::shared_ptr<ShownEvent> event;
        const char *shown;
    };
    using enum EventTaskState;
    const char *const more = R"("levelsLeftText": "More")";
    const char *const daily = R"("progressText": "More", "progressFill": "Fill")";
    // The first rows show the limits of the common timer: no time left reads as expired, while the
    // largest 32-bit number of seconds, written in milliseconds, and the largest 64-bit number
    // switch the timer off. The others set what their family adds. A bingo player who has opted in
    // sees "25:00:00" in place of "25 hours_left", and an airship race takes its title for first
    // wins unless the row sets the run to Night.
    const Row rows[] = {
        {"WelcomeEventItem", "", With<ShownEvent>([](auto &) {}), "title|25 hours_left|"},
        {"WelcomeEventItem", "", With<ShownEvent>([](auto &e) { e.theTimeLeft = 0; }),
         "title|multiple_events_expired|"},
        {"WelcomeEventItem", "", With<ShownEvent>([](auto &e) { e.theTimeLeft = 2'147'483'647'000; }), "title|"},
        {"WelcomeEventItem", "", With<ShownEvent>([](auto &e) { e.theTimeLeft = INT64_MAX; }), "title|"},
        {"AirshipChaseWelcomeEventItem", R"("titleAnyWinKey": "any", "titleFirstWinKey": "first")",
         With<Race>([](Race &e) { e.theRunType = AirshipChaseRunType::Night; }),
         "any|1dayAbbreviationES 1hourAbbreviationES|"},
        {"AirshipChaseWelcomeEventItem", R"("titleAnyWinKey": "any", "titleFirstWinKey": "first")",
         With<Race>([](Race &) {}), "first|1dayAbbreviationES 1hourAbbreviationES|"},
        {"BattlePassWelcomeEventItem", "", With<Pass>([](Pass &) {}), "title|25 hours_left|"},
        {"BingoChallengeEventItem", "", With<Bingo>([](Bingo &) {}), "title|25 hours_left|"},
        {"BingoChallengeEventItem", "", With<Bingo>([](Bingo &e) { e.theOptedIn = true; }), "title|25:00:00|"},
        {"HintWordsWelcomeEventItem", R"("wordText": "More")",
         With<Words>([](Words &e) { e.theTaskTimeLeftMs = 60'000; }), "words|1minAbbreviationES|2 of 5"},
        {"BiscaneClimbWelcomeItem", R"("bannerText": "More")", With<Climb>([&](Climb &e) {
             // A goal of 3 with 2 wins leaves one level, which takes the singular key. The task
             // starts now and lasts 120,000 ms, so the timer says two minutes.
             e.tier->theWinStreakGoal = 3;
             e.tier->theCurrentWinStreakCount = 2;
             e.tier->theCurrentModelTaskState = InProgress;
             e.tier->theCurrentTaskStartedVal = now();
             e.tier->theTaskVal = 120'000;
         }),
         "bclimb_regTitle|2minAbbreviationES|all_1_level_to_go"},
        {"BiscaneClimbWelcomeItem", R"("bannerText": "More")", With<Climb>([](Climb &e) {
             // The champion type changes the title to that of tier 4. The task is won and no
             // longer running, so the timer is off and the text has just two parts. No win is
             // counted yet, which leaves both levels to go.
             e.tier->theSubQuestModelType = BiscaneClimbSubQuestType::Champion;
             e.tier->theWinStreakGoal = 2;
             e.tier->theCurrentModelTaskState = Won;
         }),
         "bclimb_tier4Title|all_x_levels_to_go(2)"},
        {"DailySpecialEventItem", R"("progressPercentage": "More")", With<Specials>([](Specials &e) {
             e.open->theState = QuestModelState::InProgress;
             // 0.125 is 12.5 percent and is shown as "12%", without a fraction.
             e.open->theProgress = 0.125f;
         }),
         "title|25 hours_left|12%"},
        {"DailySpecialEventItem", R"("progressText": "More")", With<Specials>([](Specials &e) {
             e.open->theState = QuestModelState::InProgress;
             e.open->theTargetValue = 7;
         }),
         "title|25 hours_left|do 7"},
        {"DailySpecialsV2EventItem", daily, With<Daily>([](Daily &e) { e.theLastCompletedGoal = 4; }),
         "daily_specials_v2_title_daily|25 hours_left|4/4"},
        {"DailySpecialsV2EventItem", daily, With<Daily>([](Daily &e) {
             // With a task, its wins count and give "1/3", where the row before showed the last
             // completed goal as "4/4". The visible season changes the title.
             e.task = std::make_shared<ShownQuestOf<IQuestModel>>();
             e.theSeasonVisible = true;
             e.theCurrentTaskWins = 1;
             e.theCurrentTaskWinsRequired = 3;
         }),
         "daily_specials_v2_title_seasonal|25 hours_left|1/3"},
        {"SeasonalRewardEventItem", daily, With<Season>([](Season &e) { e.theSeasonalQuestItems = 14; }),
         "title|25 hours_left|4/10"},
        {"SeasonalRewardEventItem", daily, With<Season>([](Season &e) { e.theSeasonalQuestItems = 99; }),
         "title|25 hours_left|"},
        {"DadavUvoriWelcomeEventItem", "", With<StreakRace>([](StreakRace &) {}), "race 2|3m|"},
        {"VudaveroEventItem", "", With<QuizEvent>([](QuizEvent &e) { e.theEventTimeLeft = 5; }), "title|5 days|"},
        {"VudaveroEventItem", "", With<QuizEvent>([](QuizEvent &) {}), "title|multiple_events_expired|"},
        {"NewMechanicsRevealWelcomeEventItem", "", With<Portal>([](Portal &e) {
             // 3 required wins less 1 leave 2, so the plural key gets the number 2. For this
             // evergreen event the levels stand where others show their time.
             e.theIsEvergreen = true;
             e.theWinRequireLevels = 3;
             e.theCurrentWinCount = 1;
         }),
         "title|all_x_levels_to_go(2)|"},
        {"PrizeShopEventItem", "", With<ShopEvent>([](ShopEvent &) {}), "title|25 hours_left|"},
        {"VazedUreradV2WelcomeEventItem", more, With<Sprint>([](Sprint &e) {
             // The count of levels needs a task in progress. The next row leaves the state unset,
             // and there the timer still says "9m" but More stays empty.
             e.theTaskState = InProgress;
             e.theLevelsLeft = 1;
         }),
         "title|9m|all_1_level_to_go"},
        {"VazedUreradV2WelcomeEventItem", more, With<Sprint>([](Sprint &) {}), "title|9m|"},
        {"TierChallengeEventItem", "", With<ShownEvent>([](auto &) {}), "title|25 hours_left|"},
        {"TreasureHuntV2WelcomeEventItem", more, With<Hunt>([](Hunt &e) {
             // A hunt in progress shows the timer of its task, not that of the event, and the
             // levels left. In the next row, at CLAIM, the timer's place says that the reward is
             // ready, and no levels are shown.
             e.theTaskState = InProgress;
             e.theLevelsLeft = 2;
             e.theCurrentState = PlayerFacingStates::PROGRESS;
         }),
         "title|task|all_x_levels_to_go(2)"},
        {"TreasureHuntV2WelcomeEventItem", more,
         With<Hunt>([](Hunt &e) { e.theCurrentState = PlayerFacingStates::CLAIM; }), "title|all_ready_to_claim|"},
        {"HappyHourEventItem", "", With<ShownEvent>([](auto &) {}), "title|25 hours_left|"},
    };
    for (const Row &row : rows) {
        // Gives the event a title key, "title". Families with titles of their own, such as "words"
        // or "race 2", show those instead.
        row.event->WithTile("T", "title");
        // The comma is written only if the row has fields, as it would otherwise dangle at the end
        // of the object and spoil the JSON.
        const SceneObject &object = Instance(row.item, Format(R"("eventTitle": "Title", "eventTimer": "Timer" {0} {1})",
                                                              *row.fields ? "," : "", row.fields));
        auto *item = object.GetComponent<WelcomeEventItem>();
        // ASSERT ends the test if the template has no such item; EXPECT would go on and use the
        // null pointer.
        ASSERT_TRUE(item) << row.item;
        item->Setup(*row.event);
        item->Bind();
        EXPECT_EQ(Shown(*item), row.shown) << row.item;
        item->Unbind();
    }
}

TEST_F(WelcomeItemsTest, EachFamilysBannerSaysHowItsEventStands) {
    struct Row {
        const char *item;
        const char *fields;
        std::shared_ptr<ShownEvent> event;
        const char *shown;
    };
    // The battle pass rows cover the choice among three texts. Completed but not unlocked gives
    // the premium text. Completed and unlocked gives the finished text, unless a reward is
    // unclaimed, which brings back the default. Unlocked but not completed gives the default too.
    // A closed portal with one level left takes the singular body, "one(1)". The climb banner
    // passes the number along even with its singular key, which its tile does not.
    const Row rows[] = {
        {"WelcomeFeaturedEvent", "", With<ShownEvent>([](auto &) {}), "title|text|"},
        {"WelcomeFeaturedBattlePass", "", With<Pass>([](Pass &e) { e.thePassUnlocked = true; }),
         "title|battle_pass_welcome_featured_default|"},
        {"WelcomeFeaturedBattlePass", "", With<Pass>([](Pass &e) { e.theIsCompleted = true; }),
         "title|battle_pass_welcome_featured_premium|"},
        {"WelcomeFeaturedBattlePass", "",
         With<Pass>([](Pass &e) { e.theIsCompleted = e.thePassUnlocked = e.theHasUnclaimedReward = true; }),
         "title|battle_pass_welcome_featured_default|"},
        {"WelcomeFeaturedBattlePass", "", With<Pass>([](Pass &e) { e.theIsCompleted = e.thePassUnlocked = true; }),
         "title|battle_pass_welcome_featured_finished|"},
        {"WelcomeFeaturedHintWords", R"("wordNumberText": "More")", With<Words>([](Words &) {}), "title|guess|2 of 5"},
        {"BiscaneClimbWelcomeFeaturedEventItem", "", With<Climb>([](Climb &e) { e.tier->theWinStreakGoal = 1; }),
         "bclimb_regTitle|all_1_level_to_go(1)|"},
        {"NewMechanicsRevealFeaturedEventItem", R"("eventSubtitle": "More")",
         With<Portal>([](Portal &e) { e.theIsPortalOpen = true; }), "portal|open(FF0000)|<color=#0000FF>sub</color>"},
        {"NewMechanicsRevealFeaturedEventItem", R"("eventSubtitle": "More")",
         With<Portal>([](Portal &e) { e.theWinRequireLevels = 1; }), "portal|one(1)|<color=#00FF00>sub</color>"},
        {"WelcomeFeaturedPrizeShopEvent", "", With<ShopEvent>([](ShopEvent &) {}), "title|text(3)|"},
        {"WelcomeFeaturedPvpEvent", R"("rankText": "More", "rankParent": "More")",
         With<Competition>([](Competition &e) {
             // The rank comes from the row marked as the local player's, here 7 in the second row,
             // and not from the place in the list. The next table row leaves this flag unset. As
             // rankParent and rankText name the same part there, switching off the parent removes
             // the label from the text.
             e.theDisplayRankOnFeaturedBanner = true;
             e.rows[1].curData.rank = 7;
             e.rows[1].curData.isLocalPlayer = true;
         }),
         "title|text|leaderboard_place(leaderboard_ordinal_n(7))"},
        {"WelcomeFeaturedPvpEvent", R"("rankText": "More", "rankParent": "More")",
         With<Competition>([](Competition &e) { e.rows[0].curData.isLocalPlayer = true; }), "title|text"},
        {"WelcomeFeaturedVudavero", R"("timer": "More")", With<QuizEvent>([](QuizEvent &) {}), "title|text|5 days"},
        {"WelcomeFeaturedSeasonalRewards", "", With<ShownEvent>([](auto &) {}), "title|text|"},
        {"WelcomeFeaturedZozivAdUvuvire", "", With<ShownEvent>([](auto &) {}), "title|text|"},
        {"WelcomeFeaturedBakingChallenge", "", With<ShownEvent>([](auto &) {}), "title|text|"},
    };
    auto layout = CreateAsset<WelcomeFeaturedEventItemLayout>();
    for (const Row &row : rows) {
        const bool bringsTexts = std::string_view(row.item) == "NewMechanicsRevealFeaturedEventItem";
        // One layout serves the whole table, so both keys are set anew for each row. The portal
        // banner takes its texts from the model, and empty keys make sure that "portal" and "open"
        // cannot have come from the layout.
        layout->titleTextKey = bringsTexts ? "" : "title";
        layout->descriptionTextKey = bringsTexts ? "" : "text";
        const SceneObject &object =
            Instance(row.item, Format(R"("eventTitle": "Title", "eventDescription": "Timer" {0} {1})",
                                      *row.fields ? "," : "", row.fields));
        auto *item = object.GetComponent<WelcomeFeaturedEvent>();
        ASSERT_TRUE(item) << row.item;
        // The event has to be there before Setup, which checks its class, as the end of this test
        // shows.
        item->SetEventModel(row.event.get());
        item->Setup(*layout);
        item->Bind();
        // Lets a little more than a second pass, so that work done once a second has had its turn
        // before the texts are read.
        StepSeconds(1.1);
        EXPECT_EQ(Shown(*item), row.shown) << row.item;
        item->Unbind();
    }
    auto *item = Instance("WelcomeFeaturedPvpEvent", "").GetComponent<WelcomeFeaturedEvent>();
    // The first row holds a plain ShownEvent, which implements no PVP model. The layout is the one
    // that worked for the rows above, so the CastError comes from the event.
    item->SetEventModel(rows[0].event.get());
    EXPECT_THROW(item->Setup(*layout), CastError);
}

TEST_F(WelcomeItemsTest, TheRacesBannerGoesByTheRunThatThereIs) {
    const auto race = With<Race>([](Race &e) { e.theRunType = AirshipChaseRunType::Night; });
    // This banner gets no SetEventModel. It finds the race among the manager's models, which are
    // therefore filled before Setup.
    races->models = {{"race", race}};
    auto *item = Instance("AirshipChaseWelcomeFeaturedEvent",
                          R"("eventTitle": "Title", "eventDescription": "Timer", "titleAnyWinKey": "any",
                             "descriptionAnyWinKey": "each win counts")")
                     .GetComponent<WelcomeFeaturedEvent>();
    // The layout is left without keys, so both texts come from the item's own fields. The Night
    // run selects those for any win.
    auto layout = CreateAsset<WelcomeFeaturedEventItemLayout>();
    item->Setup(*layout);
    item->Bind();
    EXPECT_EQ(Shown(*item), "any|each win counts|");
}

}
}
