/*
 * Checks what the action that sells a recharge does for each way its popup can end. Offer runs a
 * sequence of that action and two notes, so the notes tell whether the sequence got past the
 * offer. The fake popup service holds the config it was shown until Answer calls its actions. The
 * tests then compare the notes, the pieces still missing and the number of sales.
 */
#include "BoardPowers/PowerFixture.h"

#include "BoardPowers/Modules/ChargedReminderModule.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/PowerEvents.h"
#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Powers/PetPowerActions.h"

#include "Engine/UI/Screens/IPopupService.h"

using namespace Tarrowby;
using namespace BoardPowers;

namespace {

// Shows one popup at a time, or refuses them all.
struct RechargePopups final : Norvex::IPopupService {
    bool Showing() const override { return config != nullptr; }
    // Null even while Showing is true, because the fake keeps only a config and never builds a
    // popup.
    Norvex::AbstractPopup *CurrentPopup() const override { return nullptr; }
    std::shared_ptr<Norvex::PopupConfig> CurrentPopupConfig() const override { return config; }
    bool DisplayImmediate(const std::shared_ptr<Norvex::PopupConfig> &shown) override {
        // A refusal leaves the config as it was and tells the caller by returning false.
        if (!isRefusing)
            config = shown;
        return !isRefusing;
    }
    void SetNextPopup(const std::shared_ptr<Norvex::PopupConfig> &) override {}
    std::shared_ptr<Norvex::PopupConfig> NextPopup() const override { return nullptr; }
    void ClearNextPopup() override {}
    bool HasPopupConfigTypeOnStack(int32_t) const override { return false; }
    Norvex::AbstractPopup *GetPopupOfType(int32_t) const override { return nullptr; }
    void ClearPopups(Action) override {}
    void SetPopupOverrideGroupAndPreWarm(Norvex::PopupOverrideGroup *) override {}

    // Closes the popup as the player does, with or without buying.
    void Answer(bool buys) {
        // The config is taken out before its actions run, so Showing is already false for them,
        // and a popup opened by one of them is not wiped afterwards. The local pointer keeps the
        // config alive meanwhile. A popup must be open when this is called.
        const auto answered = std::exchange(config, nullptr);
        // Buying runs the affirmative actions first and then the close actions; declining runs the
        // close actions alone. Looping over copies keeps the iteration valid if an action changes
        // the config's lists.
        for (const std::vector<Action> &actions :
             {buys ? answered->affirmativeActions : std::vector<Action>(), answered->closeActions}) {
            for (const Action &action : actions)
                action();
        }
    }

    std::shared_ptr<Norvex::PopupConfig> config;
    bool isRefusing = false;
};

// Gives the action something to sell. Reading its data throws, so these tests also show that the
// offer works without it.
struct SomeItem final : Norvex::ScriptablePurchasableItem {
    const Norvex::IPurchasableItem &Data() const override { throw InvalidOperationError("It has no price"); }
    void SetData(const Norvex::IPurchasableItem &) override {}
};

struct PetPowerActionTest : PowerTest {
    PetPowerActionTest() {
        Services::Container().BindInstance<Norvex::IPopupService>(popups);
        Services::Event()->AddEventHandler<PurchaseRechargeSuccess>([this] { ++sold; });
        auto &charging = Make<ChargingModuleDefinition>("Charge");
        charging.count = 5;
        power->modules = {&charging, &Make<ChargedReminderModuleDefinition>("Reminder")};
        purchase.purchaseItem = &Make<SomeItem>("Item");
    }
    std::string Offer() {
        return Run(ListOf<PowerActionSequenceDefinition>({&purchase, &Note("over"), &Note("wait", true)}));
    }
    // Counts down: 5 when nothing is charged, 0 when the power is full.
    int32_t Missing() { return ModuleOfPower<ChargingModule>().Count(); }

    const std::shared_ptr<RechargePopups> popups = std::make_shared<RechargePopups>();
    PetPurchaseRechargeActionDefinition &purchase = Make<PetPurchaseRechargeActionDefinition>("Purchase");
    int sold = 0;
};

TEST_F(PetPowerActionTest, AChargeIsSoldOnceOrNotAtAll) {
    EXPECT_EQ(Offer(), "");
    popups->Answer(false);
    EXPECT_EQ(TakeNotes(), "over wait");
    EXPECT_EQ(std::pair(Missing(), sold), std::pair(5, 0));

    EXPECT_EQ(Offer(), "");
    popups->Answer(true);
    EXPECT_EQ(TakeNotes(), "over wait");
    EXPECT_EQ(std::pair(Missing(), sold), std::pair(0, 1));

    EXPECT_EQ(Offer(), "");
    // Skipping has to release the waiting sequence too, though no action of the config is called.
    Services::Event()->Dispatch(Norvex::PopupSkippedEvent(popups->config));
    EXPECT_EQ(TakeNotes(), "over wait");

    popups->isRefusing = true;
    EXPECT_EQ(Offer(), "over wait");
    // The 0 reached by the purchase above does not carry over: this run has all 5 missing again.
    EXPECT_EQ(Missing(), 5);
    popups->isRefusing = false;

    // The switch outlives the test, so it is set back below. The checks between are EXPECTs, which
    // don't return early and skip that.
    PurchaseRechargeAction::BYPASS_PURCHASE() = true;
    EXPECT_EQ(Offer(), "over wait");
    // The power is filled without a popup and without a sale event, so the count stays at 1.
    EXPECT_EQ(std::pair(Missing(), sold), std::pair(0, 1));
    PurchaseRechargeAction::BYPASS_PURCHASE() = false;
    purchase.purchaseItem = nullptr;
    EXPECT_EQ(Offer(), "over wait") << "There is nothing to sell";
}

}
