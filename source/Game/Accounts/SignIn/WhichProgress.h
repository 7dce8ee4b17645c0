#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Asks whether to sign in with an account that already has a saved game. The game that has come further goes on, be it
// the account's or this device's. The popup says which, and what becomes of the other. Nothing changes before the
// player agrees.
struct WhichProgressPopupConfig : Norvex::PopupConfig {
    WhichProgressPopupConfig();
    // The states of the game on this device and of the one in the account.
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
    // Whether this device's game has a sign-in of its own, with which the player can come back to it. If he leaves a
    // game without one, his purchases move to the other game.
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
