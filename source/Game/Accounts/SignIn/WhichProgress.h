#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A guest signs in, and the sign-in has a game already. Only one of the two goes on with it: the one that has come
// further. The player reads which that is and what becomes of the other, before anything is changed.
struct WhichProgressPopupConfig : Norvex::PopupConfig {
    WhichProgressPopupConfig();
    // The player's states on this device and with the sign-in.
    WhichProgressPopupConfig(const Dictionary &here, const Dictionary &there);
    static void Describe(TypeDescription<WhichProgressPopupConfig> type);

    // Nobody has to be asked about a game that has hardly begun.
    static bool HasProgress(const Dictionary &state);
    static int32_t LevelIn(const Dictionary &state);

    bool IsThereFurther() const { return LevelThere >= LevelHere; }

    int32_t LevelHere = 1;
    int32_t CoinsHere = 0;
    int32_t LevelThere = 1;
    int32_t CoinsThere = 0;
    bool HasPaidHere = false;
    // He can come back to the game of this device with another sign-in, and finds there what he has paid for.
    bool HasOtherSignIn = false;
};

class WhichProgressPopup final : public BasePopup<WhichProgressPopupConfig> {
public:
    static void Describe(TypeDescription<WhichProgressPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> levelHere;
    Ref<Label> coinsHere;
    Ref<Label> levelThere;
    Ref<Label> coinsThere;
    Ref<Label> outcome;
    Ref<Label> goOn;
    // Only for one who has paid, and whose own game ends.
    Ref<Label> paidGoods;
};

}
