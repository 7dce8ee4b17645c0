/*
 * Tests validators, which are assets made from JSON fields that answer yes or no. One test asks
 * those that need no settings in a new player's game. Another runs through the cases that
 * ValidatorCases objects have registered, sets facts for the fakes and builds a fresh validator
 * for each set of facts. The remaining tests take up inbox messages, cooldowns, the sign-in prompt
 * and the combining of validators.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/GameFixture.h"
#include "Game/UI/PopupsFixture.h"
#include "Game/ValidatorCases.h"

#include "Game/Accounts/AccountValidators.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Inbox/InboxMessageModels.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/UI/Sequences/SequencedPopup.h"
#include "Game/UI/Validators/Cooldowns.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Reflection.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

using namespace Norvex;

namespace Tarrowby {

namespace {

// One object plays both services, so the age gate and the player's record cannot disagree about
// the account. UnderAgePermission gives the reverse of theUnderAge, whichever permission is asked
// about.
struct FakeAccount : IAgeGateService, IPlayerInfo {
    std::string PlayerId() const override { return {}; }
    bool UnderAgePermission(AgePermission) const override { return !theUnderAge; }
    FAKE_PROPERTY(bool, UnderAge)
    FAKE_PROPERTY(bool, HasConnectedWithFacebook)
    FAKE_PROPERTY(bool, HasConnectedWithAnyProvider)
};

struct AnnouncedQuest : QuestOfFacts, IComingSoon {
    static void Describe(TypeDescription<AnnouncedQuest>) {}
    FACT(bool, CanShowComingSoon)
};
// questTypeName in the case below finds the quest by this name, so the two texts must stay the
// same.
DESCRIBED_TYPE(AnnouncedQuest, "Tests.AnnouncedQuest")

// Cases for validators that work with every quest. Validators of a single feature are tested with that feature.
const ValidatorCases casesOfAllQuests([] { ProvideEvent<AnnouncedQuest>(); },
                                      {{"SequencedQuestComingSoonPopupValidator", "CanShowComingSoon", "State=1", true,
                                        "", R"({"questTypeName": "Tests.AnnouncedQuest"})"}});

}

// Asks all validators in the game of a new player. Only those that are listed at the end may be valid.
TEST_F(GameTest, ValidatorsOfFeaturesThatAreMissingFail) {
    std::vector<std::string> valid;
    int asked = 0;
    for (const Type *type : Reflection::GetConcreteTypes(Type::Of<AssetValidator>())) {
        // Skips validators that need settings: candidates of sequences, badges of events, and validators of tutorials
        // and expressions.
        const std::string &name = type->FullName();
        const bool needsSettings = type->DerivesFrom(Type::Of<ScriptableSequencedPopup<>>()) ||
                                   name.find("Tutorial") != name.npos || name.ends_with("BadgeConfig") ||
                                   name.ends_with(".ExpressionValidator");
        if (!name.starts_with("Tarrowby.") || needsSettings)
            continue;
        ++asked;
        if (ValidatorOf(*type)->IsValid())
            valid.emplace_back(type->Name());
    }
    // Guards against a search or a filter that lets too few types through, which would leave
    // little to check below.
    EXPECT_GT(asked, 120);
    // The match is exact but for the order: a validator that newly holds for a new player breaks
    // the test until it is listed, and so does a listed one that stops holding.
    EXPECT_THAT(valid,
                testing::UnorderedElementsAre(
                    "AllValidators", "BakingChallengeIsMainQuestActiveValidator", "CurrentLevelValidator",
                    "GoldMedalStateValidator", "LevelDifficultyValidator", "LevelFailsValidator",
                    "LevelTimeboxCooldown", "TimeboxCooldown", "MapIdleValidator", "MapSequencedPopupValidator",
                    "WaitingRoundsCooldown", "RunOncePerMapEntry", "UnaskedOfferTurnValidator", "RunOnceValidator",
                    "MultiUseBoostersEnabledValidator", "NewMechanicsEnabledValidator",
                    "WelcomeFeaturedPetsLockedValidator", "EventFeatureServiceMultiBundleOnlyReadyValidator",
                    "ClubsServiceValidator", "SocialConnectionSequencedPopupValidator", "UnderAgeInboxMessageValidator",
                    "StoreEntryValidator", "DefaultPVPCheckGroupValidator", "TeamworkTreasurePVPCheckGroupValidator"));
}

TEST_F(GameTest, ValidatorsGoByWhatTheirFeaturesSay) {
    Services::Container().BindInstance<IAgeGateService>(std::make_shared<FakeAccount>());
    // The order of sets from different source files is not fixed, so a set must not count on fakes
    // that another one has provided.
    for (const ValidatorCases *feature : ValidatorCases::All()) {
        feature->provide();
        for (const ValidatorCase &given : feature->cases) {
            SCOPED_TRACE(given.validator);
            for (const auto &obstacle : Split(given.failsWith, ' ')) {
                // For the announced quest above, this sets "CanShowComingSoon State=1" and expects
                // a no. Obstacles are tried one at a time, so each has to be enough by itself.
                Facts::Are(Format("{0} {1}", given.holdsWith, obstacle));
                EXPECT_FALSE(ValidatorNamed(given.validator, given.fields)->IsValid()) << obstacle;
            }
            Facts::Are(given.holdsWith);
            // The same object is asked twice below, because a validator may use up its answer with
            // the first yes. Such a case sets holdsAgain to false.
            const auto validator = ValidatorNamed(given.validator, given.fields);
            EXPECT_TRUE(validator->IsValid());
            EXPECT_EQ(validator->IsValid(), given.holdsAgain);
            EXPECT_TRUE(given.deed.empty() || Facts::Of(given.deed));
        }
    }
}

TEST(InboxValidators, JudgeTheMessageOfTheirContext) {
    // The fixed reward key decides the two booster cases: it counts as an in-game booster and not
    // as a pre-game one.
    struct GiftModel : RewardInboxMessageModel {
        std::optional<std::string> GetRewardKey(const Message &) const override { return "SpoonBooster"; }
    } model;
    Message gift;
    gift.fromId = "admin";
    // DataFieldValidator asks whether the field is there, not what it holds: "note" passes in
    // spite of its null, while "other" fails.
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
        const auto validator =
            ValidatorNamed<TypedContextualAssetValidator<const InboxValidatorContext *>>(name, fields);
        EXPECT_EQ(validator->IsDataValid(&context), expected) << name;
        // Without a message and a model the answer is no, not an exception.
        EXPECT_FALSE(validator->IsDataValid(&empty)) << name;
    }
}

TEST_F(GameTest, ACooldownBindsOnTheLevelOfItsLatestReset) {
    const auto cooldown = ValidatorOf<CooldownDefinition>(Type::Of<LevelTimeboxCooldown>(), R"({"duration": 100})");
    // The reset at level 12 does not bind at level 13, so the second round starts valid again
    // until its own reset.
    for (const int32_t level : {12, 13}) {
        ServiceRef<ILevelProgressionManager>()->SetCurrentLevel(level);
        EXPECT_TRUE(cooldown->IsValid()) << level;
        cooldown->Reset();
        EXPECT_FALSE(cooldown->IsValid()) << level;
    }
    // After 99 of the 100 seconds the cooldown still binds; at exactly 100 it is over.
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
    // After three requests the wait has grown from 2 days to 8. The last request is placed one
    // second short of that, and the clock then supplies the missing second.
    Player().Sessions().SetLastSocialConnectRequestDate(DateTimeUtil::GetUnixTime() - 8 * secondsPerDay + 1);
    EXPECT_FALSE(LinkPopupValidator::ShouldPromptSocialConnect());
    clock.Advance(TimeSpan::FromSeconds(1));
    EXPECT_TRUE(LinkPopupValidator::ShouldPromptSocialConnect());
    // Time and count still allow the prompt, so the raised minimum level alone turns it down.
    FindConfig<WendalSmallFeatureConfig>()->FromObject(Json::Parse(R"({"saveProgressMinLevel": 2})"));
    EXPECT_FALSE(LinkPopupValidator::ShouldPromptSocialConnect());
}

TEST_F(PopupsTest, ValidatorsAreCombined) {
    // With no members, AllValidators holds and AnyValidators fails, which gives the cases below a
    // constant yes and a constant no.
    Write("yes", R"({"type": "AllValidators"})");
    Write("no", R"({"type": "AnyValidators"})");
    // Each text goes in right after "type":, so it starts with the class name and may go on with
    // more members. In CombinerValidator, isAnd counts as true when left out, its own validator
    // weighs the same as the others, and without "compare" the answer is no. The two
    // CurrentLevelValidator rows hold for a current level of 0, which is not above 0 but below 1.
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
