#include "Game/EventKit/FakeFeatures.h"
#include "Game/GameFixture.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/UI/PopupsFixture.h"

#include "Game/Accounts/AccountValidators.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Inbox/InboxMessageModels.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/Sequences/SequencedPopup.h"
#include "Game/UI/Validators/Cooldowns.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/Quests/QuestEvents.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Reflection.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

using namespace Norvex;

namespace Tarrowby {

namespace {

struct FakeAccount : IAgeGateService, IPlayerInfo {
    std::string PlayerId() const override { return {}; }
    bool UnderAgePermission(AgePermission) const override { return !theUnderAge; }
    FAKE_PROPERTY(bool, UnderAge)
    FAKE_PROPERTY(bool, HasConnectedWithFacebook)
    FAKE_PROPERTY(bool, HasConnectedWithAnyProvider)
};

// Those that ask for exactly their class.
struct BiscaneWalkQuestModel : EventOfAllFamilies {
    static void Describe(TypeDescription<BiscaneWalkQuestModel>) {}
};
DESCRIBED_TYPE(BiscaneWalkQuestModel, "Tests.BiscaneWalkQuestModel")
struct SurfStreakQuestModel : EventOfAllFamilies {};
struct TierChallengeOptInQuestModel : EventOfAllFamilies {};
DESCRIBED_TYPE(EventOfAllFamilies, "Tests.Event")

template <typename T>
Owned<T> ValidatorWith(const Type &type, std::string_view fields = "{}") {
    const Owned<DataAsset> design(type.New<DataAsset>());
    for (const auto &[name, value] : Json::Parse(fields).AsDictionary())
        EXPECT_TRUE(Instance::Of(*design).Set(name, value)) << name;
    return CopyOf(dynamic_cast<T &>(*design));
}

}

// As in the game today: a player at the start, and none of the features that are still to come.
TEST_F(GameTest, ValidatorsOfFeaturesThatAreMissingFail) {
    std::vector<std::string> valid;
    int asked = 0;
    for (const Type *type : Reflection::GetConcreteTypes(Type::Of<AssetValidator>())) {
        // Candidates of sequences, badges of events, validators of tutorials and expressions say nothing without their
        // settings.
        const std::string &name = type->FullName();
        const bool needsSettings = type->DerivesFrom(Type::Of<ScriptableSequencedPopup<>>()) ||
                                   name.find("Tutorial") != name.npos || name.ends_with("BadgeConfig") ||
                                   name.ends_with(".ExpressionValidator");
        if (!name.starts_with("Tarrowby.") || needsSettings)
            continue;
        ++asked;
        if (ValidatorWith<AssetValidator>(*type)->IsValid())
            valid.emplace_back(type->Name());
    }
    EXPECT_GT(asked, 120);
    EXPECT_THAT(valid, testing::UnorderedElementsAre(
                           "AllValidators", "BakingChallengeIsMainQuestActiveValidator", "CurrentLevelValidator",
                           "GoldMedalStateValidator", "LevelDifficultyValidator", "LevelFailsValidator",
                           "LevelTimeboxCooldown", "TimeboxCooldown", "MapIdleValidator", "MapSequencedPopupValidator",
                           "RunOncePerMapEntry", "UnaskedOfferTurnValidator", "RunOnceValidator",
                           "MultiUseBoostersEnabledValidator", "NewMechanicsEnabledValidator",
                           "WelcomeFeaturedPetsLockedValidator", "EventFeatureServiceMultiBundleOnlyReadyValidator",
                           "ClubsServiceValidator", "SocialConnectionSequencedPopupValidator",
                           "UnderAgeInboxMessageValidator", "StoreEntryValidator"));
}

TEST_F(GameTest, ValidatorsGoByWhatTheirFeaturesSay) {
    ProvideFakeFeatures().Add<BiscaneWalkQuestModel>("walk");
    const auto account = std::make_shared<FakeAccount>();
    Services::Container().BindInstance<IAgeGateService>(account);
    struct Case {
        std::string_view validator;
        std::string_view holdsWith;
        // Each of them alone.
        std::string_view failsWith;
        bool holdsAgain = true;
        // What asking has done.
        std::string_view deed = {};
        std::string_view fields = "{}";
    };
    constexpr std::string_view ofEvent = R"({"eventTypeName": "Tests.Event"})";
    const Case cases[] = {
        {"AirshipVaultPopupSequencerValidator", "MaxPopupShown=-1 NumShown=2 IsAirshipAvailable",
         "MaxPopupShown=2 IsAirshipAvailable=0", false},
        {"BattlePassPremiumPurchasePopupValidator",
         "FeatureServiceReady State=2 SafeProgress HasQuestConfig ShouldShowPremiumPurchasePopup",
         "State=4 SafeProgress=0 HasQuestConfig=0", true, "", ofEvent},
        {"BingoV2EventEndSequencedPopupValidator", "CurrentState=2 CoinPayout",
         "Inactive EndAutoPopDisabled CurrentState=1 CoinPayout=0"},
        {"BingoV2StartSequencedPopupValidator", "", "Inactive CurrentState=1", true, "", ofEvent},
        {"BiscaneWalkRunOnceSequencedEventValidator", "State=5 CanShowIntroPopup", "Inactive CanShowIntroPopup=0",
         false, "ResetQuest", R"({"eventTypeName": "Tests.BiscaneWalkQuestModel"})"},
        {"DailySpecialRewardFlowPopupValidator", "UserEventState=4 GetClaimableTaskCount",
         "Inactive UserEventState=3 GetClaimableTaskCount=0", false, "", ofEvent},
        {"DadavUvoriAutoPopDeactivateEventPopupValidator", "MustPopOnActivate", "TaskStarted MustPopOnActivate=0", true,
         "", ofEvent},
        {"ModularFlyerSequencedPopupValidator", "MaxAutoPopup=2 NumAutoPopup PreviousAutoPopupSession=0",
         "NumAutoPopup=2 CooldownSessions", true, "", ofEvent},
        {"NewMechanicsRevealAutoPopOnPortalOpenOrJustClosedValidator",
         "CanAutoPopProgressPopup IsPortalOpen PortalWasOpenOnBeginningOfTheLastLevelPlayed",
         "IsPortalVisuallyOpen IsPortalOpen=0", true, "", R"({"triggerOnOpening": true})"},
        {"TreasureHuntSequencedPopupValidator", "HasWon GetTimeLeftInGoalWindow AutoPopupOnWin",
         "Inactive GetTimeLeftInGoalWindow=0"},
        {"TreasureHuntV2SequencedPopupValidator", "ShowClaimPopup", "Inactive ShowClaimPopup=0", true, "", ofEvent},
        {"SequencedQuestComingSoonPopupValidator", "CanShowComingSoon", "State=1", true, "",
         R"({"questTypeName": "Tests.Event"})"},
        {"ChefOfTheIslandValidator", "StartingEpisode=1", "StartingEpisode=2", false},
        {"IncentivizedUpdatePopupSequencedValidator", "IsUpdated", "IsUpdated=0", false, "GrantRewards"},
        {"LapsedUserSequencedPopupValidator", "SuppressPopup IsTimeValid", "Inactive RewardEarnedToday IsTimeValid=0"},
        {"RainbowRunOutroSequencedPopupValidator", "TransitionToDefault ConfigIsActive", "CurrentScore"},
        {"RainbowRunTrackerSequencedPopupValidator", "TransitionToDefault ConfigIsActive CurrentScore",
         "CurrentHighScore"},
        {"PlayerProfileWelcomeMapIdleSequencedPopupValidator", "HasSeenFTUE=0", "HasEditedProfile HasSeenFTUE"}};
    PlayerProfileConfig &profile = *Services::Config()->Get<PlayerProfileConfig>();
    profile.FtueEnabled = true;
    Facts::Are("HasSeenFTUE=0");
    EXPECT_FALSE(
        ValidatorWith<AssetValidator>(*Type::Find("Tarrowby.PlayerProfileWelcomeMapIdleSequencedPopupValidator"))
            ->IsValid())
        << "before its level";
    profile.FtueMinLevel = 1;
    for (const Case &given : cases) {
        SCOPED_TRACE(given.validator);
        const Type &type = Require(Type::Find(Format("Tarrowby.{0}", given.validator)), given.validator);
        for (const auto &obstacle : Split(given.failsWith, ' ')) {
            Facts::Are(Format("{0} {1}", given.holdsWith, obstacle));
            EXPECT_FALSE(ValidatorWith<AssetValidator>(type, given.fields)->IsValid()) << obstacle;
        }
        Facts::Are(given.holdsWith);
        const auto validator = ValidatorWith<AssetValidator>(type, given.fields);
        EXPECT_TRUE(validator->IsValid());
        EXPECT_EQ(validator->IsValid(), given.holdsAgain);
        EXPECT_TRUE(given.deed.empty() || Facts::Of(given.deed));
    }
}

TEST_F(GameTest, ValidatorsOfBannersTellClassesApart) {
    ProvideFakeFeatures();
    SurfStreakQuestModel streak;
    EventOfAllFamilies other;
    Facts::Are("FeatureServiceReady CanLoseProgress CurrentTier");
    const auto banner = ValidatorWith<AbstractEventModelValidator>(
        *Type::Find("Tarrowby.SurfStreakDesperateBuyBannerEnabledValidator"));
    EXPECT_TRUE(banner->IsDataValid(&streak));
    EXPECT_FALSE(banner->IsDataValid(&other));

    const auto baking =
        ValidatorWith<AbstractEventModelValidator>(*Type::Find("Tarrowby.BakingChallengeIsMainQuestActiveValidator"));
    TierChallengeOptInQuestModel optIn;
    EXPECT_TRUE(baking->IsDataValid(&other));
    EXPECT_FALSE(baking->IsDataValid(&optIn));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("no subquests found! Subquests: a,b")));
    FakeEventModel challenge;
    optIn.subQuests = {&challenge};
    EXPECT_FALSE(baking->IsDataValid(&optIn));
    challenge.theIsActive = false;
    EXPECT_TRUE(baking->IsDataValid(&optIn));
}

TEST_F(GameTest, NewSpecialsAreDueUntilTheMapHasBeenAtRest) {
    ProvideFakeFeatures();
    const auto due =
        ValidatorWith<ContextualAssetValidator>(*Type::Find("Tarrowby.DailySpecialsSequencedPopupValidator"));
    QuestStateActivated activated;
    for (const char *quest : {"another", "event"}) {
        EXPECT_FALSE(due->IsValid());
        activated.Key = quest;
        Services::Event()->Dispatch(activated);
    }
    GenericContext firstRun;
    firstRun.SetObject(MapEntryState::FIRST_RUN);
    EXPECT_FALSE(due->IsDataValid(&firstRun));
    PopupSequenceComplete complete;
    for (const char *sequence : {"PostLevel", "MapIdle"}) {
        EXPECT_TRUE(due->IsValid());
        complete.PopupSequenceId = sequence;
        Services::Event()->Dispatch(complete);
    }
    EXPECT_FALSE(due->IsValid());
}

TEST(InboxValidators, JudgeTheMessageOfTheirContext) {
    struct GiftModel : RewardInboxMessageModel {
        std::optional<std::string> GetRewardKey(const Message &) const override { return "SpoonBooster"; }
    } model;
    Message gift;
    gift.fromId = "admin";
    gift.GenericData = Json::Parse(R"({"note": null})").AsDictionary();
    InboxValidatorContext context, empty;
    context.InboxMessage = &gift;
    context.Model = &model;
    const std::tuple<std::string, std::string_view, bool> cases[] = {
        {"FromAdminValidator", "{}", true},
        {"InGameBoosterValidator", "{}", true},
        {"PreGameBoosterValidator", "{}", false},
        {"DataFieldValidator", R"({"dataKey": "note"})", true},
        {"DataFieldValidator", R"({"dataKey": "other"})", false}};
    for (const auto &[name, fields, expected] : cases) {
        const auto validator = ValidatorWith<TypedContextualAssetValidator<const InboxValidatorContext *>>(
            *Type::Find("Tarrowby." + name), fields);
        EXPECT_EQ(validator->IsDataValid(&context), expected) << name;
        EXPECT_FALSE(validator->IsDataValid(&empty)) << name;
    }
}

TEST_F(GameTest, ACooldownBindsOnTheLevelOfItsLatestReset) {
    const auto cooldown = ValidatorWith<CooldownDefinition>(Type::Of<LevelTimeboxCooldown>(), R"({"duration": 100})");
    for (const int32_t level : {12, 13}) {
        ServiceRef<ILevelProgressionManager>()->SetCurrentLevel(level);
        EXPECT_TRUE(cooldown->IsValid()) << level;
        cooldown->Reset();
        EXPECT_FALSE(cooldown->IsValid()) << level;
    }
    clock.Advance(TimeSpan::FromSeconds(99));
    TimeFormat::ClearNow();
    EXPECT_FALSE(cooldown->IsValid());
    clock.Advance(TimeSpan::FromSeconds(1));
    TimeFormat::ClearNow();
    EXPECT_TRUE(cooldown->IsValid());
}

TEST_F(GameTest, TheRequestToLinkASignInComesEverMoreRarely) {
    const auto account = std::make_shared<FakeAccount>();
    for (const Type *service : {&Type::Of<IAgeGateService>(), &Type::Of<IPlayerInfo>()})
        Services::Container().BindInstance(*service, account);
    FindConfig<WendalSmallFeatureConfig>()->FromObject(Json::Parse(R"({"saveProgressMinLevel": 1})"));
    EXPECT_TRUE(LinkPopupValidator::ShouldPromptSocialConnect());
    Player().Sessions().SetSocialConnectSurfaceCount(3);
    EXPECT_FALSE(LinkPopupValidator::ShouldPromptSocialConnect()) << "only once, unless the configuration says more";

    FindConfig<SmallFeatureConfig>()->FromObject(Json::Parse(
        R"({"cooldownConstants": {"signInPopupDays": 2, "signInPopupCooldownMultiplier": 2, "signInPopupMaxSurfaceCount": 4}})"));
    Player().Sessions().SetLastSocialConnectRequestDate(DateTimeUtil::GetUnixTime() - 8 * secondsPerDay + 1);
    EXPECT_FALSE(LinkPopupValidator::ShouldPromptSocialConnect());
    clock.Advance(TimeSpan::FromSeconds(1));
    EXPECT_TRUE(LinkPopupValidator::ShouldPromptSocialConnect());
    FindConfig<WendalSmallFeatureConfig>()->FromObject(Json::Parse(R"({"saveProgressMinLevel": 2})"));
    EXPECT_FALSE(LinkPopupValidator::ShouldPromptSocialConnect());
}

TEST_F(PopupsTest, ValidatorsAreCombined) {
    Write("yes", R"({"type": "AllValidators"})");
    Write("no", R"({"type": "AnyValidators"})");
    const std::pair<std::string_view, bool> cases[] = {
        {R"("AllValidators", "validators": ["yes", "no"])", false},
        {R"("AnyValidators", "validators": ["no", "yes"])", true},
        {R"("CombinerValidator")", false},
        {R"("CombinerValidator", "compare": {"isAnd": false, "others": [{"validator": "no"}, {"validator": "yes"}]})",
         true},
        {R"("CombinerValidator", "compare": {"isAnd": false, "validator": "no", "others": [{"validator": "no"}]})",
         false},
        {R"("CombinerValidator", "compare": {"validator": "yes", "others": [{"validator": "no"}]})", false},
        {R"("CombinerValidator", "compare": {"validator": "no", "others": [{"validator": "yes"}]})", false},
        {R"("CombinerValidator", "compare": {"others": [{"validator": "yes"}, {"validator": "yes"}]})", true},
        {R"("ExpressionValidator", "validators": ["yes", "no"], "evalExpression": "yes && !no")", true},
        {R"("ExpressionValidator", "validators": ["yes", "no"], "evalExpression": "yes && no")", false},
        {R"("CurrentLevelValidator", "op": "GreaterThan", "compareValue": 0)", false},
        {R"("CurrentLevelValidator", "op": "LessThan", "compareValue": 1)", true}};
    for (const auto &[text, expected] : cases)
        EXPECT_EQ(Make<AssetValidator>(Format(R"({{"type": {0} }})", text)).IsValid(), expected) << text;
}

}
