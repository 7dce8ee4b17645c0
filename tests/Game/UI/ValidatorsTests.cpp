#include "Game/GameFixture.h"
#include "Game/LiveEvents/FakeEvents.h"
#include "Game/UI/PopupsFixture.h"

#include "Game/Accounts/AccountValidators.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Player/ISessionCounts.h"
#include "Game/Player/LevelProgression.h"
#include "Game/UI/Sequences/SequencedPopup.h"
#include "Game/UI/Validators/Cooldowns.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/Reflection.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

using namespace Norvex;

namespace Tarrowby {

namespace {

struct FakeTimebox : ITimeboxEventModel {
    bool IsActive() const override { return DateTimeUtil::GetUnixTime() < theEndTime; }
    FAKE_PROPERTY(std::string, Id)
    FAKE_PROPERTY(int64_t, EndTime)
    FAKE_PROPERTY(Dictionary, Data)
};

// It has room for one.
struct FakeTimeboxes : ITimeboxService {
    Timebox GetEvent(std::string_view) const override { return timebox; }
    std::vector<Timebox> GetEvents() const override { return {timebox}; }
    void AddEvent(const TimeboxEventConfig &config) override {
        timebox->theEndTime = std::max(timebox->theEndTime, DateTimeUtil::GetUnixTime()) + config.Duration;
        timebox->theData = config.Data;
    }
    void RemoveEvent(std::string_view) override { timebox->theEndTime = 0; }

    std::shared_ptr<FakeTimebox> timebox = std::make_shared<FakeTimebox>();
};

struct FakeAccount : IAgeGateService, IPlayerInfo, ISessionCounts {
    bool UnderAgePermission(AgePermission) const override { return !theUnderAge; }
    FAKE_PROPERTY(bool, UnderAge)
    FAKE_PROPERTY(bool, HasConnectedWithFacebook)
    FAKE_PROPERTY(bool, HasConnectedWithAnyProvider)
    FAKE_PROPERTY(int32_t, SessionsPerDay)
    FAKE_PROPERTY(int32_t, RoundsPerSession)
    FAKE_PROPERTY(int32_t, SocialConnectSurfaceCount)
};

template <typename T>
Owned<T> ValidatorWith(const Type &type, std::string_view fields = "{}") {
    const Owned<DataAsset> design(type.New<DataAsset>());
    for (const auto &[name, value] : Json::Parse(fields).AsDictionary())
        EXPECT_TRUE(Instance::Of(*design).Set(name, value)) << name;
    return CopyOf(dynamic_cast<T &>(*design));
}

}

// As in the game today: a player at the start, and none of the features.
TEST_F(GameTest, ValidatorsOfFeaturesThatAreMissingFail) {
    std::vector<std::string> valid;
    int asked = 0;
    for (const Type *type : Reflection::GetConcreteTypes(Type::Of<AssetValidator>())) {
        // Candidates of sequences, validators of tutorials and expressions say nothing without their settings.
        const std::string &name = type->FullName();
        const bool needsSettings = type->DerivesFrom(Type::Of<ScriptableSequencedPopup<>>()) ||
                                   name.find("Tutorial") != name.npos || name.ends_with(".ExpressionValidator");
        if (!name.starts_with("Tarrowby.") || needsSettings)
            continue;
        ++asked;
        if (ValidatorWith<AssetValidator>(*type)->IsValid())
            valid.emplace_back(type->Name());
    }
    EXPECT_GT(asked, 120);
    EXPECT_THAT(valid, testing::UnorderedElementsAre(
                           "AllValidators", "BakingChallengeIsMainQuestActiveValidator", "CurrentLevelValidator",
                           "LevelDifficultyValidator", "LevelFailsValidator", "LevelTimeboxCooldown", "TimeboxCooldown",
                           "MapIdleValidator", "MapSequencedPopupValidator", "RunOncePerMapEntry", "RunOnceValidator",
                           "MultiUseBoostersEnabledValidator", "NewMechanicsEnabledValidator",
                           "WelcomeFeaturedPetsLockedValidator", "EventFeatureServiceMultiBundleOnlyReadyValidator"));
}

TEST_F(GameTest, ACooldownBindsOnTheLevelOfItsLatestReset) {
    Services::Container().BindInstance<ITimeboxService>(std::make_shared<FakeTimeboxes>());
    const auto cooldown = ValidatorWith<CooldownDefinition>(Type::Of<LevelTimeboxCooldown>(), R"({"duration": 100})");
    for (const int32_t level : {12, 13}) {
        ServiceRef<ILevelProgressionManager>()->SetCurrentLevel(level);
        EXPECT_TRUE(cooldown->IsValid()) << level;
        cooldown->Reset();
        EXPECT_FALSE(cooldown->IsValid()) << level;
    }
    clock.Advance(TimeSpan::FromSeconds(99));
    EXPECT_FALSE(cooldown->IsValid());
    clock.Advance(TimeSpan::FromSeconds(1));
    EXPECT_TRUE(cooldown->IsValid());
}

TEST_F(GameTest, TheRequestToLinkASignInComesEverMoreRarely) {
    const auto account = std::make_shared<FakeAccount>();
    for (const Type *service : {&Type::Of<IAgeGateService>(), &Type::Of<IPlayerInfo>(), &Type::Of<ISessionCounts>()})
        Services::Container().BindInstance(*service, account);
    EXPECT_TRUE(LinkPopupValidator::ShouldPromptSocialConnect());
    account->theSocialConnectSurfaceCount = 3;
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
