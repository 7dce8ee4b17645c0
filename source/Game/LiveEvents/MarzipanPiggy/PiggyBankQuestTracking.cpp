/*
 * Describes the piggy bank to analytics. Track stores an action and a sub-action, then sends the
 * progress event, and GetData reads both back as details of that event. They stay stored until
 * another call replaces them, so a direct ForceTrackProgress repeats the last ones. The overrides
 * receive a general event model and return neutral values if it isn't a piggy bank.
 */
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using Norvex::IEventModel;

static const PiggyBankQuestModel *BankOf(IEventModel &model) {
    return dynamic_cast<const PiggyBankQuestModel *>(&model);
}

void PiggyBankQuestTracking::Track(PiggyBankQuestModel &model, std::string newAction, std::string newSubAction) {
    action = std::move(newAction);
    subAction = std::move(newSubAction);
    ForceTrackProgress(model);
}

void PiggyBankQuestTracking::TrackOfferGenerated(PiggyBankQuestModel &model) {
    // GetData leaves out an unset action, so the start event carries neither of the two.
    action = subAction = std::nullopt;
    TrackStart(model);
}

void PiggyBankQuestTracking::TrackCoinsAdded(PiggyBankQuestModel &model, int32_t coinsAdded) {
    if (coinsAdded <= 0)
        return;
    // The coins must already be in the bank when this is called, since the amount before the win
    // is worked out backwards.
    const int32_t before = model.CurrentCoins() - coinsAdded;
    // The first match wins, so a win that passes several marks reports one step. With MinCoins 100
    // and MaxCoins 300, going from 0 to 50 is a start, but going from 0 to 120 is a minimum fill.
    const char *step = model.HasMetMinCoins() && before < model.MinCoins()   ? "PiggyBank_MinFill"
                       : model.HasMetMaxCoins() && before < model.MaxCoins() ? "PiggyBank_Full"
                       : before <= 0                                         ? "PiggyBank_Start"
                                                                             : "";
    Track(model, "coins_added", step);
}

void PiggyBankQuestTracking::TrackLastChanceStart(PiggyBankQuestModel &model) {
    model.SetLastChanceTracked(true);
    Track(model, "PiggyBank_LastChance", "");
}
void PiggyBankQuestTracking::TrackExpiration(PiggyBankQuestModel &model) {
    model.SetExpirationTracked(true);
    Track(model, "PiggyBank_Expired", "");
}

std::string PiggyBankQuestTracking::GetStateString(IEventModel &model) const {
    const auto *bank = BankOf(model);
    return bank && bank->HasMetMaxCoins()   ? "FULL"
           : bank && bank->HasMetMinCoins() ? "MIN_FULL"
                                            : std::string(PiggyBankQuestModel::DefaultAnalyticState);
}
int32_t PiggyBankQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *bank = BankOf(model);
    return bank ? bank->MaxCoins() : 0;
}
std::optional<int32_t> PiggyBankQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *bank = BankOf(model);
    return bank ? bank->CurrentCoins() : 0;
}
int32_t PiggyBankQuestTracking::GetCompletionRate(IEventModel &model) const {
    const auto *bank = BankOf(model);
    // MaxCoins is -1 as long as no offer is saved, which would give a negative rate.
    if (!bank || bank->MaxCoins() < 1)
        return 0;
    // 100.0 keeps the division from dropping the fraction. 1 of 8 coins is 12.5 and becomes 12,
    // the even neighbour.
    return int32_t(RoundHalfEven(100.0 * bank->CurrentCoins() / bank->MaxCoins()));
}
std::optional<int32_t> PiggyBankQuestTracking::GetScore(IEventModel &model) const {
    const auto *bank = BankOf(model);
    return bank ? std::optional(bank->CoinsFromLastWin()) : std::nullopt;
}

BaseQuestTracking::Details PiggyBankQuestTracking::GetData(IEventModel &model) const {
    const auto *bank = BankOf(model);
    if (!bank || bank->MaxCoins() < 1)
        return {};
    Details data{
        {"avg_purchase_price", ToText(bank->AveragePurchasePrice())},
        {"days_since_last_purchase", ToText(bank->DaysSincePurchase())},
        {"multiplier_full", ToText(bank->FullValueMultiplier())},
        {"multiplier", ToText(bank->AnalyticCurrentValueMultiplier())},
        {"sku_price", ToText(bank->AnalyticPrice())},
        {"min_bank_fill_rate", ToText(float(RoundHalfEven(double(bank->MinCoins()) / bank->MaxCoins(), 2)))},
    };
    // Left out before the first win, when the value is -1. With a base of 10, a win of 20 coins
    // gives "1" and one of 10 gives "0".
    if (bank->CoinsFromLastWin() >= 0)
        data["firstWinMultiplier"] = bank->CoinsFromLastWin() > bank->CoinsPerWinBase() ? "1" : "0";
    if (action)
        data["action"] = *action;
    if (subAction)
        data["sub_action"] = *subAction;
    return data;
}

void PiggyBankQuestTracking::Describe(TypeDescription<PiggyBankQuestTracking> type) { type.Base<BaseQuestTracking>(); }
DESCRIBED_TYPE(PiggyBankQuestTracking, "Tarrowby.PiggyBankQuestTracking")

}
