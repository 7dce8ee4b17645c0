/*
 * Tests which popups about updates and returning players may show, and that a chosen gift popup
 * makes its grant. The fakes answer from facts, so neither a store nor a real absence is needed.
 */
#include "Game/EventKit/Popups/EventPopupsFixture.h"
#include "Game/Retention/FakeGifts.h"
#include "Game/ValidatorCases.h"

#include "Game/Retention/IIncentivizedUpdateService.h"

namespace Tarrowby {
namespace {

struct FakeUpdate : IIncentivizedUpdateService {
    std::optional<StoreVersion> Version() const override { return std::nullopt; }
    std::string UpdateUrl() const override { return ""; }
    Norvex::RewardModels Rewards() const override { return {}; }
    void ShowPopup() override {}
    bool IsShowing() const override { return false; }
    FACT(bool, IsRequired)
    FACT(bool, IsOptional)
    FACT(bool, IsUpdated)
    DEED(GrantRewards)
};

// The one FakeGifts serves the validator for lapsed users, while FakeUpdate serves the one for
// updates, whose case also names GrantRewards as the deed to expect.
const ValidatorCases cases(
    [] {
        ProvideAchievement<FakeGifts>();
        Norvex::Services::Container().BindInstance<IIncentivizedUpdateService>(std::make_shared<FakeUpdate>());
    },
    {{"IncentivizedUpdatePopupSequencedValidator", "IsUpdated", "IsUpdated=0", false, "GrantRewards"},
     {"LapsedUserSequencedPopupValidator", "SuppressPopup IsTimeValid", "Inactive RewardEarnedToday IsTimeValid=0"}});

TEST_F(EventPopupsTest, AGiftForTheReturnComesInItsChest) {
    ProvideAchievement<FakeGifts>();
    // Names the fact on which FakeGifts returns a grant instead of nothing.
    ExpectGrantWhenChosen("ScriptableSequencedLapsedPlayerV2RewardPopup", "TryGrantReward", "");
}

}
}
