/*
 * Moves the clock through an event's bonus windows and checks what can be activated and what an
 * activated bonus yields. The fake event supplies the settings, the start time and the permission,
 * and keeps the state in memory. The checks depend on each other, since an activation at one time
 * shapes the answers that follow.
 */
#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"
#include "Game/EventKit/FakeEvents.h"

#include "Foundation/Json.h"
#include "Hostside/StageFixture.h"

namespace Tarrowby {
namespace {

struct EventWithBonuses : FakeEventModel, ITimedEventBonusProvider {
    Dictionary ConfigTree() const override { return settings; }
    Value GetStateData(std::string_view name, const Value &defaultValue) const override {
        const Value *value = state.Find(name);
        return value ? *value : defaultValue;
    }
    void SetStateData(std::string_view name, const Value &value) override { state.Set(name, value); }
    bool IsBonusActivationAllowed() const override { return isAllowed; }
    int64_t EventStartTimeSeconds() const override { return start; }

    Dictionary settings, state;
    int64_t start = 0;
    bool isAllowed = true;
};

using MultiTimedEventBonusTest = StageTest;

TEST_F(MultiTimedEventBonusTest, EachWindowCountsOnceItIsActivated) {
    EventWithBonuses event;
    event.start = clock.UnixMilliseconds() / 1000;
    // The first two entries lack what a window needs. They are skipped but keep their places, and
    // so the first usable window has index 2.
    event.settings = Json::Parse(Json::ToStrict(R"({bonuses: [5, {durationSeconds: 9},
        {startTimeOffsetSeconds: 0, durationSeconds: 1800, tokens: 2},
        {startTimeOffsetSeconds: 3600, durationSeconds: 1800, tokens: "many"}]})"))
                         .AsDictionary();
    const auto bonus = CreateAsset<MultiTimedEventBonusComponent>();
    bonus->SetEventModel(&event);
    // Takes seconds since the event's start, not since the last call.
    const auto at = [&](int64_t second) {
        clock.SetUtcNow(DateTime::FromUnixSeconds(event.start + second));
        Step();
    };

    at(900);
    EXPECT_EQ(bonus->TryGetAvailableBonusIndex(), 2);
    // An open window yields no value until it is activated.
    EXPECT_EQ(bonus->TryGetActivatedBonusValue<int32_t>("tokens"), std::nullopt);
    EXPECT_TRUE(bonus->TryActivateBonuses());
    EXPECT_FALSE(bonus->TryActivateBonuses() || bonus->CanActivateBonuses());
    EXPECT_EQ(bonus->TryGetActivatedBonusValue<int32_t>("tokens"), 2);
    EXPECT_EQ(bonus->TryGetActivatedBonusTimeInfo(), (MultiTimedEventBonusComponent::TimeInfo{1800, 900}));
    // Withdrawn permission hides even a bonus that is already active.
    event.isAllowed = false;
    EXPECT_EQ(bonus->TryGetActivatedBonusTimeInfo(), std::nullopt);
    event.isAllowed = true;

    at(2000);
    EXPECT_EQ(bonus->TryGetAvailableBonusIndex(), std::nullopt);
    // The next window opens at second 3600, which is 1600 away.
    EXPECT_EQ(bonus->TryGetShortestTimeUntilNextBonus(), 1600);
    at(4000);
    EXPECT_TRUE(bonus->TryActivateBonuses());
    // The second window can be activated, but its "many" is no number.
    EXPECT_EQ(bonus->TryGetActivatedBonusValue<int32_t>("tokens"), std::nullopt);

    FakeEventModel plain;
    EXPECT_THROW(bonus->SetEventModel(&plain), CastError);
}

}
}
