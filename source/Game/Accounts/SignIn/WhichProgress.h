#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Asks whether to sign in with an account that already has a saved game. Of that and this device's game, the one that
// has come further goes on. The popup says which that is, and what becomes of the other. Nothing changes before the
// player agrees.
struct WhichProgressPopupConfig : Norvex::PopupConfig {
    WhichProgressPopupConfig();
    // The player's states on this device and with the sign-in.
    WhichProgressPopupConfig(const Dictionary &here, const Dictionary &there);
    static void Describe(TypeDescription<WhichProgressPopupConfig> type);

    // False for a game that has hardly begun: nobody has to be asked about it.
    static bool HasProgress(const Dictionary &state);
    static int32_t LevelIn(const Dictionary &state);

    bool IsThereFurther() const { return LevelThere >= LevelHere; }

    int32_t LevelHere = 1;
    int32_t CoinsHere = 0;
    int32_t LevelThere = 1;
    int32_t CoinsThere = 0;
    bool HasPaidHere = false;
    // Whether the player can come back to this device's game with another sign-in. If so, that game keeps what he has
    // paid for.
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
    // Tells the player that he keeps what he has paid for. Shown if going on would end this device's game, in which he
    // has paid for something.
    Ref<Label> paidGoods;
};

}
