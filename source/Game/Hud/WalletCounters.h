#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class Looks;
class Observable;
}

// What the player has, on the screens between levels.
namespace Tarrowby {

class ICurrency;
class TextNumberTween;

// Follows one currency of the inventory while it is shown.
class CurrencyDisplay : public Norvex::CoreBehaviour {
public:
    static void Describe(TypeDescription<CurrencyDisplay> type);

protected:
    virtual void Show(const ICurrency &currency) = 0;

    void OnEnabled() override;
    void OnDisabled() override;

    std::string currencyKey;

private:
    void Listen();
    void OnChange(Norvex::Observable &) { Show(*followed); }

    Ref<ICurrency> followed;
};

// Its quantity, which counts to a new one.
class CurrencyCounter final : public CurrencyDisplay {
public:
    static void Describe(TypeDescription<CurrencyCounter> type);

private:
    void Show(const ICurrency &currency) override;
    void OnDisabled() override;

    Ref<TextNumberTween> number;
    std::optional<int32_t> shown;
};

// The hearts, and the time until the next one or until they are no longer unlimited. Its looks are "full", "waiting",
// "empty" and "unlimited".
class HeartsCounter final : public CurrencyDisplay {
public:
    HeartsCounter();
    static void Describe(TypeDescription<HeartsCounter> type);

private:
    void Show(const ICurrency &currency) override;

    Ref<Norvex::Looks> looks;
    Ref<Label> number;
    Ref<Label> time;
};

}
