/*
 * Builds a debug menu page for inspecting and changing piggy banks. BindOrGenerateUI adds a choice
 * of banks and a part named widgetDataRoot, which AddChosen fills for the chosen bank, with
 * AddOffer and AddConverters supplying its sections. Rows are tied together by name: an edit lists
 * in refreshes the rows that have to be redrawn. Changes that affect the badge set a flag, and
 * closing the menu then sends one refresh event for all of them.
 */
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/Utilities/WendalQuestUtil.h"
#include "Game/EventKit/Utilities/WidgetUtils.h"
#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

class PiggyBankWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;
    static void Describe(TypeDescription<PiggyBankWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Quest/PiggyBank"});
    }

protected:
    void OnDebugMenuClosed() override {
        // Reads and clears the flag in one step, so closing the menu again without further changes
        // sends nothing.
        if (std::exchange(badgeDisplayModified, false))
            Norvex::Services::Event()->Dispatch<RefreshPiggyBankBadge>();
    }

private:
    using Bank = PiggyBankQuestModel;
    using Rows = DebugFormOf<Bank>;

    static std::vector<Bank *> Banks() { return FindModels<Bank, Norvex::IQuestModelManager>(); }
    // The chosen bank, or the first if that has gone.
    Bank *Chosen() const;
    void AddChosen(const Rows &bank);
    void AddOffer(const Rows &bank);
    static void AddConverters(const Rows &rows);

    // Kept from one visit of the page to the next.
    std::string modelId;
    // Read when the offer button is pressed, not when the page is built, so the switch takes
    // effect without a redraw.
    bool enableFakeInputs = false;
    bool badgeDisplayModified = false;
};
DESCRIBED_TYPE(PiggyBankWidget, "Tarrowby.PiggyBankWidget")

PiggyBankQuestModel *PiggyBankWidget::Chosen() const {
    // Looks the banks up at each call instead of keeping a pointer, since a bank may go while the
    // page is open. The result is null if there are no banks.
    const std::vector<Bank *> banks = Banks();
    const auto found = std::ranges::find(banks, modelId, [](const Bank *bank) { return bank->Id(); });
    return found != banks.end() ? *found : banks.empty() ? nullptr : banks.front();
}

void PiggyBankWidget::BindOrGenerateUI(DebugForm &page) {
    // Passes a function and not a pointer, so that the rows can follow a change of modelId.
    const Rows bank = page.Of<Bank>([this] { return Chosen(); }, "No active PiggyBank config found.");
    bank.Choice(
        "",
        [] {
            std::vector<std::string> ids;
            for (const Bank *each : Banks())
                ids.push_back(each->Id());
            return ids;
        },
        [](const Bank &model) { return model.Id(); }, [this](const std::string &id) { modelId = id; },
        {.name = "model", .refreshes = {"widgetDataRoot"}});
    // The name must match the one in the refreshes of the choice above and of the buttons in
    // AddChosen. Otherwise the part would still show the previous bank after a change.
    bank.Part([this](const Rows &rows) { AddChosen(rows); }, "widgetDataRoot");
}

void PiggyBankWidget::AddChosen(const Rows &bank) {
    if (!bank.Get())
        return void(bank.Text("This Quest model is null."));
    bank.Text("State: {0}", [](const Bank &model) { return WendalQuestUtil::GetQuestStateName(model.State()); });
    bank.Text("Collection ends at: {0}", [](const Bank &model) {
        return Norvex::DateTimeUtil::GetDateTimeOf(model.LastChanceStartAt() / 1000).ToLocal();
    });
    const Rows seen = bank.Row();
    seen.Switch("Has seen FTUE:", &Bank::HasSeenFtue, &Bank::DebugSetHasSeenFtue);
    // Uses a lambda where the row above passes a plain setter, because this change must also be
    // noted for the badge.
    seen.Switch("Has seen event badge:", &Bank::HasSeenBadge, [this](Bank &model, bool has) {
        model.DebugSetHasSeenBadge(has);
        badgeDisplayModified = true;
    });

    // Formatted while the part is being built, so these numbers change only when the part is built
    // again.
    bank.Text(Format("Real Inputs: Avg purchase price: {0}    Days since purchase: {1}",
                     PiggyBankOfferGenerator::GetAveragePurchasePriceNoPiggy(),
                     PurchaseMathUtil::GetDaysSinceLastPurchaseRoundedDown()));
    bank.Switch("Use Fake Inputs", [this] { return enableFakeInputs; }, [this](bool does) { enableFakeInputs = does; });
    const DebugRowOptions input{.from = -1, .to = 1e6, .counts = EditCounts::AtEveryKey};
    // Shared pointers, because the lambdas run after this method has returned and the fields and
    // the button must see the same numbers. Both start from the inputs of the bank's present
    // offer, and rebuilding the part sets them back to those.
    const auto price = std::make_shared<float>(bank.Get()->AveragePurchasePrice());
    const auto days = std::make_shared<float>(float(bank.Get()->DaysSincePurchase()));
    bank.Number(
        "Fake Avg purchase price:", [price] { return *price; }, [price](float typed) { *price = typed; }, input);
    bank.Number("Fake Days since purchase:", [days] { return *days; }, [days](float typed) { *days = typed; }, input);
    // Rebuilds the whole part. Whether the offer section appears at all is decided while building,
    // so redrawing single rows wouldn't be enough.
    const DebugRowOptions anew{.refreshes = {"widgetDataRoot"}};
    bank.Button(
        "Generate new offer",
        [=, this](Bank &model) {
            // The days are typed as a float and cut to a whole number here, so 3.7 becomes 3.
            if (enableFakeInputs)
                model.DebugGenerateFakeOffer(*price, int32_t(*days));
            else
                model.DebugRegenerateCoinOfferData();
        },
        anew);
    bank.Button("Reset Quest", &Bank::DebugResetQuest, anew);

    if (bank.Get()->HasGeneratedValidCoinOffer())
        AddOffer(bank);
    else
        bank.Text(bank.Get()->State() == Norvex::QuestModelState::Locked
                      ? "Cannot generate an offer while quest is Locked."
                      : "No valid offer has been generated.");
    AddConverters(bank.Foldout("Coins for dollars"));
    WidgetUtils::AddQuestRecurrenceDataFoldout(DebugForm(bank, {}), bank.Get());
}

// Called only when the bank has a valid offer. Rows that depend on the current coins have names,
// so that the coin controls below can redraw them.
void PiggyBankWidget::AddOffer(const Rows &bank) {
    const Rows offer = bank.AddChildBox("Offer Data");
    offer.Text([](const Bank &model) {
        return Format("Inputs used:    AvgPurchasePrice: {0}       DaysSincePurchase: {1}",
                      model.AveragePurchasePrice(), model.DaysSincePurchase());
    });
    offer.Text([](const Bank &model) {
        // A missing item and an item without a price end in the same message.
        const HardStoreItem *item = model.HardItem();
        return Format("SKU: {0}        Price: {1}", model.Sku(),
                      item && !item->StorekitPrice.empty() ? item->StorekitPrice : "No matching store item found.");
    });
    offer.Text(
        [](const Bank &model) {
            return Format("Current Value: {0}      Threshold Value: {1}       Full Value: {2}",
                          model.CurrentValueMultiplier(), model.ThresholdValueMultiplier(),
                          model.FullValueMultiplier());
        },
        {.name = "valueInfo"});
    offer.Text(
        [](const Bank &model) {
            return Format("Current PreDiscount Price: {0} Current price discount: {1}", model.PreDiscountPrice(),
                          model.CurrentPriceDiscount());
        },
        {.name = "discountInfo"});
    offer.Text([](const Bank &model) {
        return Format("Coins per win: {0}       First try multiplier: {1}", model.CoinsPerWinBase(),
                      model.FirstAttemptMultiplier());
    });
    offer.Text([](const Bank &model) {
        return Format("Starting Coins: {0}      Coin Threshold: {1}       Max Coins: {2}", model.StartCoins(),
                      model.MinCoins(), model.MaxCoins());
    });

    // The common setter of all four coin controls, so that none of them forgets to note the change
    // for the badge.
    const auto setCoins = [this](Bank &model, int32_t coins) {
        model.DebugSetCurrentCoins(coins);
        badgeDisplayModified = true;
    };
    // For the two buttons, which have to redraw both the field and the slider. Those two use lists
    // of their own that leave out their own name.
    const DebugRowOptions changes{.refreshes = {"valueInfo", "discountInfo", "coinsInput", "coinsSlider"}};
    const Rows coins = offer.Row();
    coins.Text("Current Coins:");
    // The buttons stop at the ends of the offer's range. With 100 starting coins and 100 current
    // ones, max(100, 99) stays at 100, and the plus button stops at MaxCoins in the same way.
    coins.Button(
        "-", [=](Bank &model) { setCoins(model, std::max(model.StartCoins(), model.CurrentCoins() - 1)); }, changes);
    coins.Number("", &Bank::CurrentCoins, setCoins,
                 {.name = "coinsInput",
                  .refreshes = {"valueInfo", "discountInfo", "coinsSlider"},
                  .counts = EditCounts::AtEveryKey});
    coins.Button(
        "+", [=](Bank &model) { setCoins(model, std::min(model.MaxCoins(), model.CurrentCoins() + 1)); }, changes);
    // The ends of the slider are read once, while building. They stay right after a new offer,
    // because that button rebuilds the whole part.
    offer.Slider("Current Coins Slider", &Bank::CurrentCoins, setCoins,
                 {.name = "coinsSlider",
                  .from = double(bank.Get()->StartCoins()),
                  .to = double(bank.Get()->MaxCoins()),
                  .refreshes = {"valueInfo", "discountInfo", "coinsInput"}});
}

// Converts dollars to coins and back, by the event's own prices.
void PiggyBankWidget::AddConverters(const Rows &rows) {
    // Adds one converter row. The type of value decides the type of the field, so 0.0f gives a
    // float for dollars and 0 an integer for coins. The text in format must contain " =", because
    // the search below needs it.
    const auto add = [&rows](const std::string &name, auto value, std::string format, auto convert) {
        // Shared by the field that writes it and the label that reads it, both of which outlive
        // this call.
        const auto typed = std::make_shared<decltype(value)>(value);
        const Rows row = rows.Row();
        row.Number(
            "", [typed] { return *typed; }, [typed](decltype(value) number) { *typed = number; },
            {.name = name + "Input", .refreshes = {name + "Label"}, .counts = EditCounts::AtEveryKey});
        // The label calls the given method of the bank with the typed number. Until then it shows
        // the part of the text from " =" on with a zero, so "dollars = {0} coins" starts as " = 0
        // coins".
        row.Text(format, [=](const Bank &model) { return std::invoke(convert, model, *typed); },
                 {.name = name + "Label"})
            .Show(Format(format.substr(format.find(" =")), 0));
    };
    add("dollars", 0.0f, "dollars = {0} coins", &Bank::DebugGetCoinsForDollars);
    add("coinsConversion", 0, "coins = {0} dollars", &Bank::DebugGetDollarsForCoins);
}

}
