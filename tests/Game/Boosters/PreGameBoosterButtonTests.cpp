/*
 * Checks one booster button in the popup shown before a level: how taps change the number chosen,
 * when it beckons, and what happens when its booster is locked. Offer sets the stock and then sets
 * the button up anew, so a test can go through several situations with one popup. The player's
 * SelectedBoosters keeps the count of those that aren't free.
 */
#include "Game/Boosters/PreGameBoosterButton.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/GameFixture.h"
#include "Game/Levels/SpriteDictionaries.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SelectedBoosters.h"

#include "Engine/LiveEvents/ITimeboxService.h"

namespace Tarrowby {
namespace {

// The first booster button of the popup before a level. All boosters are unlocked.
struct PreGameBoosterButtonTest : GameTest {
    static constexpr const char *bomb = "BombBreakerBooster";

    PreGameBoosterButtonTest() {
        Player().SetUnlockedLevel(12);
        ChooseToPlay();
        button = Await(CanvasViewType::PRE_LEVEL)->GetComponentInChildren<PreGameBoosterButton>();
        Step(90);
    }
    void Offer(int32_t owned, int32_t maxUses) {
        Stock().SetQuantity(owned);
        button->Setup(bomb, *CreateAsset<BoosterSpriteDictionary>(), maxUses, false);
    }
    IBooster &Stock() { return *Player().GetComponent<Inventory>()->Boosters()[bomb]; }
    SelectedBoosters &Chosen() { return *Player().GetComponent<SelectedBoosters>(); }
    // Gives the animator a few frames to change its state before it is read.
    bool Beckons() {
        Step(3);
        return button->GetComponent<Animator>()->CurrentState().Is("Suggested");
    }

    PreGameBoosterButton *button = nullptr;
};

// The free one is always among those chosen, so the most is the smaller of maxUses and owned + 1:
// with 1 owned and 3 allowed it is 2, with 5 owned it is 3. A tap beyond that goes back to the
// free one alone, not to none.
TEST_F(PreGameBoosterButtonTest, OneThatIsFreeForATimeIsAlwaysTakenAndNeverPaid) {
    Norvex::ServiceRef<Norvex::ITimeboxService>()->AddEvent({"UnlimitedBomb", 600});
    const struct {
        int32_t owned, maxUses;
        // How many boosters are chosen, and how many of these aren't free, at first and after each tap.
        std::vector<std::pair<int32_t, int32_t>> steps;
    } cases[] = {
        {3, 1, {{1, 0}, {1, 0}}},
        {0, 3, {{1, 0}, {1, 0}}},
        {1, 3, {{1, 0}, {2, 1}, {1, 0}}},
        {5, 3, {{1, 0}, {2, 1}, {3, 2}, {1, 0}}},
    };
    for (const auto &[owned, maxUses, steps] : cases) {
        Offer(owned, maxUses);
        // Checked before each tap, so the first step shows the state right after Offer.
        for (const auto &step : steps) {
            EXPECT_EQ(std::pair(button->SelectedTotal(), Chosen().GetCount(bomb)), step) << owned << " " << maxUses;
            button->OnClicked();
        }
    }
}

TEST_F(PreGameBoosterButtonTest, TheSuggestedOneBeckonsUntilItIsChosenOrBought) {
    Offer(1, 1);
    button->TryToSuggest(bomb);
    EXPECT_TRUE(Beckons());
    PurchaseBoosterFromPopup purchase;
    purchase.BoosterName = bomb;
    // Buying chooses the booster at once, so the tap further down takes it away again and the
    // beckoning returns.
    Norvex::Services::Event()->Dispatch(purchase);
    EXPECT_EQ(Chosen().GetCount(bomb), 1);
    EXPECT_FALSE(Beckons());
    button->OnClicked();
    EXPECT_TRUE(Beckons());
}

TEST_F(PreGameBoosterButtonTest, LockingForgetsWhatWasChosenForAnotherLevel) {
    Offer(3, 1);
    button->OnClicked();
    button->ResetUiState();
    button->Cleanup();
    // Closing the popup must keep the choice; otherwise the count of 0 below would prove nothing.
    ASSERT_EQ(Chosen().GetCount(bomb), 1);
    // Takes the booster off the list of the level, so that the next Setup finds it locked though 3
    // are owned.
    std::erase(Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition()->modelPrototype.pregameBoosters, bomb);
    Offer(3, 1);
    EXPECT_FALSE(button->GetComponent<Button>()->IsInteractable());
    EXPECT_EQ(Chosen().GetCount(bomb), 0);
}

}
}
