/*
 * Checks when each kind of reminder is due and what finally lands on the phone. Fakes stand in for
 * the events and features that reminders ask about; their answers come from fields set on the fake
 * or from named facts that a test states as text. A reminder is written to a file, loaded as the
 * game would load it, asked whether it can be queued, and then asked for its time. The last test
 * takes the whole way instead: it pauses the stage and reads the notifications that are then
 * pending.
 */
#include "Game/GameFixture.h"

#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/Facts.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"
#include "Game/LiveEvents/TallCake/FakeInvitation.h"
#include "Game/Notifications/BaseNotification.h"
#include "Game/Pets/DesignedPets.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/Player/Wallet/WendalInventory.h"

#include "Game/RainbowRun/FakeRunTracker.h"
#include "Game/Retention/FakeGifts.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Scene/ContentLoader.h"
#include "StandIns/Phone/NotificationShade.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// --- Fake models for reminders ---

struct RemindingChallenge final : FakeInvitation {
    static void Describe(TypeDescription<RemindingChallenge>) {}
};
// Reminders name their event by this text in the field eventModelType, so it has to match the one
// in the test cases. The type stands outside the unnamed namespace below.
DESCRIBED_TYPE(RemindingChallenge, "Tarrowby.RemindingChallenge")

namespace {

// A climb with two parts that have their own start and end. The reminders are tested on these
// times and on the golden keys; the remaining answers are fixed.
struct RemindingClimb final : FakeEventModel, IBiscaneClimbQuestModel {
    struct Part final : FakeEventModel, IBiscaneClimbSubQuestModel {
        BiscaneClimbSubQuestType SubQuestModelType() const override { return {}; }
        // The parts don't know their climb, so code under test that went from a part to its parent
        // would get null here.
        IBiscaneClimbQuestModel *ParentQuestModel() const override { return nullptr; }
        // A FAKE_PROPERTY is backed by a field with "the" before its name, such as theStartTimeMs,
        // which tests set on each object.
        FAKE_PROPERTY(int64_t, StartTimeMs)
        FAKE_PROPERTY(int64_t, EndTimeMs)
        FAKE_PROPERTY(int64_t, OptInVal)
        void UpdateEventTaskSequencer() override {}
        EventTaskState CurrentModelTaskState() const override { return {}; }
        int32_t CurrentProgressInt() const override { return 0; }
        int32_t LastProgressInt() const override { return 0; }
        bool CanShowRewardsPopup() const override { return false; }
        bool CanShowPostGamePopup() override { return false; }
        int64_t CurrentOptInStartedVal() const override { return 0; }
        int64_t OptInRemindTimeMs() const override { return 0; }
        bool AutoPopupOnTaskStart() const override { return false; }
        bool AutoPopOnStartTaskSeen() const override { return false; }
        bool AutoPopOnStartTaskOptInReminderSeen() const override { return false; }
        void SetAutoPopOnStartTaskSeen() override {}
        void SetAutoPopOnStartTaskOptInReminderSeen() override {}
        void SetPlayedMapPanAnimation() override {}
    };
    // The tiers are the current part whatever the time is. Both parts are mutable because these
    // const getters hand out pointers that aren't const.
    IBiscaneClimbSubQuestModel *TryGetCurrentSubQuestModel() const override { return &tiers; }
    IBiscaneClimbSubQuestModel *TryGetSubQuestModelOfType(BiscaneClimbSubQuestType type) const override {
        // Any type other than Tiers leads to the champion part.
        return type == BiscaneClimbSubQuestType::Tiers ? &tiers : &champion;
    }
    bool SeenInfoPopup() const override { return false; }
    bool SeenChampionPopupFlow() const override { return false; }
    bool Participated() const override { return false; }
    bool ChampionClimbOnlyRunning() const override { return false; }
    int32_t ChampionAdAutoPopOffset() const override { return 0; }
    bool ChampionAdAutoPopSeen() const override { return false; }
    void SetChampionAdAutoPopSeen() override {}
    // The end time belongs to this object, while the facts after it are looked up by name in the
    // text last given to Facts::Are. A bare name there means true, and Name=3 gives a number.
    FAKE_PROPERTY(int64_t, EndTimeMs)
    FACT(bool, GoldenKeysEnabled)
    FACT(bool, ChampionTierCurrencyUnlocked)
    FACT(int32_t, CurrencyRequirement)
    FACT(int32_t, InventoryGoldenKeysQuantity)

    mutable Part tiers, champion;
};

// Answers almost wholly from facts, so a case can switch the bonus between upcoming, available and
// activated without building another model.
struct RemindingWords final : FakeEventModel, IHintWordsQuestModel {
    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(bool, CanMakeProgressOnLevelWin)
    FACT(bool, IsTaskTerminated)
    FACT(bool, OnlyProgressOnFirstWin)
    FACT(bool, CanActivateBonus)
    FACT(bool, BonusAvailable)
    FACT(bool, BonusActivated)
    FACT(int64_t, BonusTimeLeftSeconds)
    FACT(bool, HasUpcomingBonus)
    FACT(int64_t, SecondsUntilUpcomingBonus)
    FACT(bool, BonusDBBannerEnabled)
    FACT(bool, HasLastChance)
    bool BonusAppliesToCurrentLevel(bool) const override { return false; }
};

// One achievement serves both the gift and the run reminders, since the lapsed player's times and
// the scores are facts too.
struct RemindingAchievement final : FakeGifts, FakeRunTracker {};

struct RemindingBank final : FakeEventModel, IPiggyBankQuestModel {
    bool CanSurfaceOnMapEntry() override { return false; }
    int32_t CoinsForCurrentLevel() const override { return 0; }
    // This fact alone decides whether the reminder of a full bank can be queued; the bank itself
    // holds no coins.
    FACT(bool, HasMetMaxCoins)
};

// One object stands in for three services. The flags and delays that the reminders read are facts;
// the rest are constants that keep the features enabled and otherwise idle.
struct RemindingFeatures final : IFomoBoxService, IDailySpinnerV2Manager, IHappyHourHelper {
    bool Enabled() const override { return true; }
    std::vector<const FomoBox *> OwnedBoxes() const override { return {}; }
    const FomoBox *CurrentBox() const override { return nullptr; }
    int32_t CurrentBoxIndex() const override { return -1; }
    bool CanFitNewBoxInInventory() const override { return true; }
    const FomoBox *PotentialBox() const override { return nullptr; }
    bool PotentialBoxObtained() const override { return false; }
    int32_t PotentialBoxMinBrokenPieces() const override { return 0; }
    void OnInLevelFillShown() override {}
    bool CanShowInLevelFTUE() const override { return false; }
    void OnInLevelFTUEStarted() override {}
    void OnInLevelFTUECompleted() override {}
    void OnInLevelFTUEQuit() override {}
    bool CanSurfaceMainPopupPostLose() override { return false; }
    bool CanSurfaceMainPopupPostWin() override { return false; }
    bool CanSurfaceStartPopupInMapIdle() override { return false; }
    Dictionary GetRoundEndTrackingData() const override { return {}; }
    FACT(double, ChooseNotificationDelay)
    // Returns true only once.
    bool CanQueueChooseNotification() override { return std::exchange(Facts::Of("ChooseBox"), 0); }
    FACT(double, ReadyNotificationDelay)
    FACT(bool, CanQueueReadyNotification)

    bool ConfigEnabled() const override { return true; }
    int32_t UnlockLevel() const override { return 1; }
    FACT(bool, FreeSpinAvailable)
    FACT(int64_t, SecondsUntilNextFreeSpin)
    bool CanShowFTUE() const override { return false; }
    bool RespinLimitHit() const override { return false; }

    FACT(bool, IsHappyHourActive)
    const std::vector<std::string> &SaleProductIds() const override { return products; }
    bool IsBoosterItemOnSale(std::string_view) const override { return false; }
    bool DoesPurchasableContainHappyHourItems(const Norvex::IPurchasableItem &) const override { return false; }
    std::vector<std::string> products;
};
class NotificationKindsTest : public GameTest {
protected:
    NotificationKindsTest() {
        // Facts are shared by all fakes and not tied to a fixture, so each test begins by clearing
        // what an earlier one has stated.
        Facts::Are("");
        Norvex::Services &container = Services::Container();
        // The same object is bound under each of its interfaces, and is shared with the fixture's
        // own pointer.
        container.BindInstance<IFomoBoxService>(features);
        container.BindInstance<IDailySpinnerV2Manager>(features);
        container.BindInstance<IHappyHourHelper>(features);
    }

    // Writes a reminder of this type to a file, and loads it.
    BaseNotification &Make(std::string_view type, std::string_view fields = "") {
        // Each reminder gets a name of its own. With a repeated name the file would be
        // overwritten, and the loader might hand out the reminder it has loaded before.
        const std::string name = "reminder" + ToText(made++);
        // Fields may be written loosely, with bare keys and single quotes. "delayInSeconds: 5"
        // becomes "{delayInSeconds: 5, type: '...'}" and is then made strict; the comma is left
        // out when there are no fields.
        WriteFile(data / "reminders" / (name + ".json"),
                  Json::ToStrict("{" + std::string(fields) + (fields.empty() ? "" : ", ") + "type: '" +
                                 std::string(type) + "'}"));
        return *own.Load<BaseNotification>(name);
    }
    // The seconds from now, or nullopt if the reminder can't be queued.
    static std::optional<int64_t> Due(BaseNotification &notification) {
        // One reading of the clock serves as argument and as the base of the difference, so the
        // result doesn't depend on how long the calls take.
        const DateTime now = DateTime::Now();
        // CanQueue is asked first and just once, because for some kinds asking uses up the chance.
        if (!notification.CanQueue())
            return std::nullopt;
        // The cast cuts off fractions, so a delay of 1.5 seconds is reported as 1. A time in the
        // past comes out negative.
        return int64_t((notification.GetInitialQueueTime(now) - now).TotalSeconds());
    }

    const std::shared_ptr<RemindingFeatures> features = std::make_shared<RemindingFeatures>();
    ContentLoader own{data / "reminders"};
    int made = 0;
};

}

TEST_F(NotificationKindsTest, EachKindKnowsWhenItIsDue) {
    ProvideAchievement<RemindingAchievement>();
    const auto events = std::make_shared<FakeEventModelManager>();
    // Time left is in milliseconds: two hours, or 7200 seconds.
    events->Add<RemindingBank>("bank").theTimeLeft = 7'200'000;
    events->Add<RemindingChallenge>("challenge").theTimeLeft = 7'200'000;
    Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    const auto words = std::make_shared<RemindingWords>();
    words->theId = "words";
    ProvideModel<Norvex::IQuestModelManager>(words);
    const auto timer = [](std::string_view id, int64_t duration) {
        // Timers count in seconds, unlike the event models above.
        ServiceRef<Norvex::ITimeboxService>()->AddEvent({.Id = std::string(id), .Duration = duration});
    };
    timer("HappyHour", 3600);
    timer("DailySpinnerCooldown", 500);
    Player().SetUnlockedLevel(4);

    // Some delays are added: the cooldown of 500 and a delay of 10 give 510. Others count back
    // from an end: the happy hour has 3600 left, so 600 before its end is 3000 from now, and 3600
    // before it leaves nothing to queue. The event with 7200 left behaves alike: 3600 gives 3600,
    // and 7200 gives none. The run reminder comes when the score is at most the threshold below
    // the record: 95 of 100 is 5 away and due now, 89 is 11 away, and at 100 there is nothing left
    // to beat.
    struct Case {
        std::string_view type, fields, facts;
        // Empty means that the reminder can't be queued, which differs from 0, due at once.
        std::optional<int64_t> due;
    } const cases[] = {
        {"FomoBoxReadyNotification", "", "CanQueueReadyNotification ReadyNotificationDelay=2700", 2700},
        {"FomoBoxReadyNotification", "", "ReadyNotificationDelay=2700", {}},
        {"FomoBoxChooseNotification", "", "ChooseBox ChooseNotificationDelay=60", 60},
        {"FomoBoxChooseNotification", "", "ChooseNotificationDelay=60", {}},
        {"DailySpinnerAvailableNotification", "delayInSeconds: 10", "", 510},
        {"DailySpinnerForgotNotification", "", "", {}},
        {"DailySpinnerV2AvailableNotification", "delayInSeconds: 5", "SecondsUntilNextFreeSpin=90", 95},
        {"DailySpinnerV2AvailableNotification", "", "FreeSpinAvailable", {}},
        {"DailySpinnerV2ForgotNotification", "delayInSeconds: 5", "FreeSpinAvailable", 5},
        {"HappyHourNotification", "delayInSeconds: 60", "IsHappyHourActive", 60},
        {"HappyHourNotification", "delayInSeconds: 3600", "IsHappyHourActive", {}},
        {"TimeboxBeforeEndNotification", "timeInSeconds: 600, timeboxEventType: 'HappyHour'", "", 3000},
        {"TimeboxBeforeEndNotification", "timeInSeconds: 3600, timeboxEventType: 'HappyHour'", "", {}},
        {"TimeboxBeforeEndNotification", "timeboxEventType: 'Sale'", "", {}},
        {"LapsedPlayerV2EventReadyNotification", "", "Inactive TimeUntilNextSequenceEligibleSeconds=9", 9},
        {"LapsedPlayerV2EventReadyNotification", "", "TimeUntilNextSequenceEligibleSeconds=9", {}},
        {"LapsedPlayerV2GiftReadyNotification", "", "TimeUntilNextGiftSeconds=8", 8},
        {"RainbowRunTrackerNotification", "", "NotifThreshold=10 CurrentHighScore=100 CurrentScore=95", 0},
        {"RainbowRunTrackerNotification", "", "NotifThreshold=10 CurrentHighScore=100 CurrentScore=89", {}},
        {"RainbowRunTrackerNotification", "", "NotifThreshold=10 CurrentHighScore=100 CurrentScore=100", {}},
        {"RainbowRunTrackerNotification", "", "NotifThreshold=10 CurrentScore=95", {}},
        {"NuxFirstPetUnlockNotification", "delayInSeconds: 7", "", 7},
        {"NuxCollectionReminderNotification", "delayInSeconds: 7", "", 7},
        {"NuxIntradayReminderNotification", "", "", 0},
        {"NuxNextDayReminderNotification", "", "", 0},
        {"NuxTwoDaysReminderNotification", "", "", 0},
        {"HintWordsBonusStartNotification", "", "HasUpcomingBonus SecondsUntilUpcomingBonus=30", 30},
        {"HintWordsBonusStartNotification", "", "BonusAvailable HasUpcomingBonus", {}},
        {"HintWordsBonusEndNotification", "", "BonusActivated BonusTimeLeftSeconds=40", 40},
        {"ColorScrambleBonusStartNotification", "", "", {}},
        {"ColorScrambleBonusEndNotification", "", "", {}},
        {"KenoDrawingNotification", "", "", {}},
        {"PiggyBankFullNotification", "timeInSeconds: 60, eventModelType: 'Tarrowby.RemindingChallenge'",
         "HasMetMaxCoins", 60},
        {"PiggyBankFullNotification", "timeInSeconds: 60, eventModelType: 'Tarrowby.RemindingChallenge'", "", {}},
        {"EventBeforeEndNotification", "timeInSeconds: 3600, eventModelType: 'Tarrowby.RemindingChallenge'", "", 3600},
        {"EventBeforeEndNotification", "timeInSeconds: 7200, eventModelType: 'Tarrowby.RemindingChallenge'", "", {}},
        {"EventBeforeEndNotification", "", "", {}},
        {"TimeboxModelBeforeEndNotification", "eventModelType: 'Tarrowby.RemindingChallenge'", "", {}},
        {"BakingChallengeStartNoOptInNotification", "eventModelType: 'Tarrowby.RemindingChallenge'", "OptedIn", {}},
        {"DelayedNotification", "secondsToDelay: 1.5", "", 1},
        {"SinceInstallNotification", "secondsToDelay: -5", "", {}},
    };
    for (const Case &each : cases) {
        // Replaces the facts of the case before, so nothing carries over. The facts come before
        // the reminder is asked, as the fakes read them at that moment.
        Facts::Are(each.facts);
        EXPECT_EQ(Due(Make(each.type, each.fields)), each.due) << each.type << " with " << each.facts;
    }

    // Unlike in the table, one reminder is kept and asked twice. The table loads a new one for
    // each case, so a kind that queues once would look fresh there.
    BaseNotification &once =
        Make("BakingChallengeStartNoOptInNotification", "eventModelType: 'Tarrowby.RemindingChallenge'");
    Facts::Are("");
    EXPECT_EQ(Due(once), 0);
    EXPECT_EQ(Due(once), std::nullopt) << "It has been queued once";
    // The same kind could be queued at level 4 in the table; at level 23 it is too late for it.
    Player().SetUnlockedLevel(23);
    EXPECT_EQ(Due(Make("NuxCollectionReminderNotification")), std::nullopt);
}

TEST_F(NotificationKindsTest, SomeComeAtATimeOfTheDayOrWeek) {
    const DesignedPets pets(data, "{avatars: ['#old', '#next'], '#old': {type: 'PetDefinition', storageId: 'old'}, "
                                  "'#next': {type: 'PetDefinition', storageId: 'next', unlockLevel: 90}}");
    // 72000 seconds after midnight is 20:00, and 36000 is 10:00.
    BaseNotification &evening = Make("TimeOfDayNotification", "secondsAfterMidnight: 72000");
    BaseNotification &pet = Make("PetAvailableNotification", "dayOfWeek: 'Monday', timeInSeconds: 36000");
    BaseNotification &install = Make("AfterInstallationNotification", "secondsAfterInstallation: 86400");
    // The first moment is a Sunday evening before 20:00, so the evening reminder comes the same
    // day. The second is a Wednesday after 20:00, so it moves to the next day. Both moments get
    // Monday, 4 March for the pet: the week runs from Sunday, and for the Wednesday that Monday is
    // already past.
    struct Case {
        DateTime now, evening, pet;
    } const cases[] = {
        {DateTime(2024, 3, 3, 19, 0), DateTime(2024, 3, 3, 20, 0), DateTime(2024, 3, 4, 10, 0)},
        {DateTime(2024, 3, 6, 21, 0), DateTime(2024, 3, 7, 20, 0), DateTime(2024, 3, 4, 10, 0)},
    };
    for (const Case &each : cases) {
        // The expected value is taken from the pets' own state, since the second round begins with
        // the pets unlocked by the first.
        EXPECT_EQ(pet.CanQueue(), pets.Unlocked() == "old");
        pets.Unlocks().UnlockAllPets(false, 1);
        EXPECT_TRUE(pet.CanQueue());
        EXPECT_EQ(evening.GetInitialQueueTime(each.now), each.evening);
        EXPECT_EQ(pet.GetInitialQueueTime(each.now), each.pet);
    }
    clock.SetZone(*TimeZone::Find("Europe/Berlin"));
    const DateTime installed = DateTime::FromUnixSeconds(Player().Sessions().InstallDate());
    EXPECT_TRUE(install.CanQueue());
    // The install date is kept in UTC, while reminders are set in local time. The 86400 seconds
    // give the day, and Berlin's lead over UTC gives the added hour.
    EXPECT_EQ(install.GetInitialQueueTime(DateTime::Now()), installed.AddDays(1).AddHours(1));
    // Exactly one day after the installation the moment has come, and the reminder can no longer
    // be queued.
    clock.SetUtcNow(installed.AddDays(1));
    EXPECT_FALSE(install.CanQueue());
}

TEST_F(NotificationKindsTest, TheClimbRemindsOfItsKeysWithEveryThirdWindow) {
    constexpr int64_t hour = 3'600'000;
    clock.SetUtcNow(DateTime(2024, 3, 1));
    const auto climb = std::make_shared<RemindingClimb>();
    climb->theId = "climb";
    const int64_t now = clock.UnixMilliseconds();
    // The clock is set to a fixed date, and all times are offsets from it in hours: the tiers
    // began 40 hours ago and end in 100, with windows of 6 hours.
    climb->theEndTimeMs = climb->tiers.theEndTimeMs = now + 100 * hour;
    climb->tiers.theStartTimeMs = now - 40 * hour;
    climb->tiers.theOptInVal = 6 * hour;
    climb->champion.theStartTimeMs = now + 200 * hour;
    ProvideModel<Norvex::IQuestModelManager>(climb);
    BaseNotification &keys = Make("BiscaneClimbKeysRemainingNotification");
    BaseNotification &champion = Make("BiscaneClimbChampionStartNotification");

    Facts::Are("GoldenKeysEnabled CurrencyRequirement=3 InventoryGoldenKeysQuantity=2");
    // Every third window means every 18 hours from the start: 18, 36, 54. The next one after the
    // 40 hours that have passed is 54, so 14 hours remain.
    EXPECT_EQ(Due(keys), 14 * 3600);
    EXPECT_EQ(Due(champion), std::nullopt);
    // Three keys are needed and two are held, so the text speaks of one more.
    EXPECT_EQ(keys.Message().find("One more golden key lets you join the champions on"), 0u) << keys.Message();
    climb->tiers.theOptInVal = 0;
    // Without a window there is nothing to repeat, and the time is the start itself, 40 hours ago.
    EXPECT_EQ(Due(keys), -40 * 3600);
    // The third window would now come 300 hours after the start, or 260 from now, well beyond the
    // end in 100 hours. The answer is then a date in the far past, not an empty one.
    climb->tiers.theOptInVal = 100 * hour;
    EXPECT_LT(*Due(keys), -1'000'000'000) << "After its end: never";

    // Once the champion tier is unlocked the two reminders change places: the keys no longer
    // matter, and the start of the champion part, 200 hours ahead, does.
    Facts::Are("GoldenKeysEnabled ChampionTierCurrencyUnlocked");
    EXPECT_EQ(Due(keys), std::nullopt);
    EXPECT_EQ(Due(champion), 200 * 3600);
    // One millisecond after the end of the climb is enough to drop the reminder.
    climb->theEndTimeMs = now - 1;
    EXPECT_EQ(Due(champion), std::nullopt);
}

TEST_F(NotificationKindsTest, WhoLeavesInTheEveningIsRemindedOfWhatIsReadyByThen) {
    clock.SetUtcNow(DateTime(2025, 3, 4, 20, 0));
    Hearts &hearts = Player().GetComponent<WendalInventory>()->hearts;
    hearts.Consume(3);
    // Sets the last award so far back that the next heart is 600 seconds away; the others each
    // take their full time after it.
    hearts.SetLastTimeHeartAwarded(clock.UnixMilliseconds() / 1000 - hearts.SecondsPerHeart() + 600);
    // The box can be opened in 45 minutes, and the next free spin comes in twelve hours.
    Facts::Are("CanQueueReadyNotification ReadyNotificationDelay=2700 SecondsUntilNextFreeSpin=43200");
    // The reminder of this event's end is due at 21:45, after the hours for reminders, and would be of no use in the
    // morning.
    ServiceRef<Norvex::ITimeboxService>()->AddEvent({.Id = "HappyHour", .Duration = 7200});
    // Pausing the stage, as when the player leaves the game, is what queues the reminders.
    Stage::Current().SetPaused(true);

    std::map<std::string, std::string> pending;
    for (const auto &entry : StandIns::NotificationShade::Pending())
        pending[entry.title] = ToText(entry.due, "MM-dd HH:mm");
    // 20:00 plus 45 minutes still lies within the hours for reminders, so the time stands. The
    // hearts and the spin, which would be ready at 08:00, are moved to 09:00.
    EXPECT_EQ(pending["Your box is open"], "03-04 20:45");
    EXPECT_EQ(pending["All your hearts are back"], "03-05 09:00");
    EXPECT_EQ(pending["A free spin!"], "03-05 09:00");
    // Uses contains because the index operator would add an entry for the missing title.
    EXPECT_FALSE(pending.contains("The happy hour ends soon"));
    Stage::Current().SetPaused(false);
    // Coming back to the game withdraws whatever is still pending.
    EXPECT_TRUE(StandIns::NotificationShade::Pending().empty());
}

}
