/*
 * Shows currencies of the inventory for as long as the component is enabled. CurrencyDisplay finds
 * the currency by its key once the app is initialized, listens to it and passes it to Show, first
 * directly and then on each change. The derived classes decide how it looks: a number that counts
 * to its new value, or hearts with a look and a time.
 */
#include "Game/Hud/WalletCounters.h"

#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/UI/Text/TextNumberTween.h"

#include "Engine/UI/Controls/Looks.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void CurrencyDisplay::OnEnabled() { WhenAppIsInitialized(Delegate(this, &CurrencyDisplay::Listen)); }

void CurrencyDisplay::Listen() {
    // The app may become initialized long after OnEnabled. By then this can be disabled again, or
    // already be listening after a second OnEnabled.
    if (followed || !IsActiveAndEnabled())
        return;
    followed = &Require(Norvex::ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(currencyKey), currencyKey);
    followed->AddListener(Delegate(this, &CurrencyDisplay::OnChange));
    // The listener reports later changes, so the present state is shown here.
    Show(*followed);
}

void CurrencyDisplay::OnDisabled() {
    if (followed)
        followed->RemoveListener(Norvex::Observable::Listener(this, &CurrencyDisplay::OnChange));
    // Lets Listen start afresh when this is enabled again.
    followed = nullptr;
}

void CurrencyCounter::Show(const ICurrency &currency) {
    const int32_t quantity = currency.Quantity();
    // The first quantity is set without counting. Later ones count from the quantity before: from
    // 100 to 150 after a gain of 50. An equal one starts no tween.
    const std::optional<int32_t> before = std::exchange(shown, quantity);
    if (!before)
        number->SetValues(quantity, quantity);
    else if (before != quantity)
        number->TweenInt(*before, quantity);
}

void CurrencyCounter::OnDisabled() {
    CurrencyDisplay::OnDisabled();
    // What changed while this was hidden is then set directly, not counted, when it is shown
    // again.
    shown.reset();
}

static std::string LookOf(const Hearts &hearts) {
    // The order matters: unlimited hearts hide the quantity, and 0 hearts must give "empty" before
    // the soft cap is looked at.
    if (hearts.IsTimeModifierActive())
        return "unlimited";
    if (hearts.Quantity() < 1)
        return "empty";
    return hearts.IsBelowSoftCap() ? "waiting" : "full";
}

// The key is fixed here and not among the described fields, since Show casts the currency to
// Hearts without a check.
HeartsCounter::HeartsCounter() { currencyKey = Store::Currencies::HEARTS; }

void HeartsCounter::Show(const ICurrency &currency) {
    const auto &hearts = static_cast<const Hearts &>(currency);
    const bool isUnlimited = hearts.IsTimeModifierActive();
    looks->Show(LookOf(hearts));
    if (number)
        number->SetText(std::to_string(hearts.Quantity()));
    const int64_t seconds = isUnlimited ? hearts.ModifierTimeLeft() : hearts.SecondsUntilNextHeart();
    // A negative time, as when no heart is awaited, is written as 0.
    time->SetText(Norvex::TimeFormat::FromTimeSpan(TimeSpan::FromSeconds(std::clamp<int64_t>(seconds, 0, INT32_MAX))));
}

void CurrencyDisplay::Describe(TypeDescription<CurrencyDisplay> type) { type.Base<Component>(); }

void CurrencyCounter::Describe(TypeDescription<CurrencyCounter> type) {
    type.Base<CurrencyDisplay>()
        .Field<&CurrencyCounter::currencyKey>("currencyKey")
        .Field<&CurrencyCounter::number>("number");
}
DESCRIBED_TYPE(CurrencyCounter, "Tarrowby.CurrencyCounter")

void HeartsCounter::Describe(TypeDescription<HeartsCounter> type) {
    type.Base<CurrencyDisplay>()
        .Field<&HeartsCounter::looks>("looks")
        .Field<&HeartsCounter::number>("number")
        .Field<&HeartsCounter::time>("time");
}
DESCRIBED_TYPE(HeartsCounter, "Tarrowby.HeartsCounter")

}
