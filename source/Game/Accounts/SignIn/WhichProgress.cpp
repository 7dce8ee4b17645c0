/*
 * Reduces the states of two games to a few numbers and flags, then fills the popup's labels from
 * them. The constructor reads the states, so Setup needs only the config and no Dictionary.
 * IsThereFurther, which compares nothing but the levels, decides the outcome text, the level on
 * the button and whether the note about purchases may show.
 */
#include "Game/Accounts/SignIn/WhichProgress.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/LeftPurchases.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/currency/Wallet.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static int32_t CoinsIn(const Dictionary &state) {
    const Dictionary coins = DictionaryAt(DictionaryAt(state, "wallet"), Store::Currencies::COINS);
    int32_t all = 0;
    using gs::currency::CurrencySource;
    // A source without a readable number adds 0, so 5 legacy and 20 soft coins with no hard entry
    // make 25.
    for (const std::string_view source : {CurrencySource::LEGACY, CurrencySource::SOFT, CurrencySource::HARD})
        all += Lenient<int32_t>(coins, source).value_or(0);
    return all;
}

static bool HasPaid(const Dictionary &state) {
    return !Lenient<List>(state, "grantedPurchases").value_or(List()).IsEmpty();
}

// Without a readable level a game counts as level 1, so an empty state has no progress.
int32_t WhichProgressPopupConfig::LevelIn(const Dictionary &state) {
    return Lenient<int32_t>(state, "unlockedLevel").value_or(1);
}

// One granted purchase is enough, even at level 1.
bool WhichProgressPopupConfig::HasProgress(const Dictionary &state) { return LevelIn(state) > 1 || HasPaid(state); }

WhichProgressPopupConfig::WhichProgressPopupConfig() { type = CanvasViewType::RESTORE_PROGRESS_BASIC_MESSAGE; }

WhichProgressPopupConfig::WhichProgressPopupConfig(const Dictionary &here, const Dictionary &there)
    : WhichProgressPopupConfig() {
    LevelHere = LevelIn(here);
    CoinsHere = CoinsIn(here);
    LevelThere = LevelIn(there);
    CoinsThere = CoinsIn(there);
    HasPaidHere = LeftPurchases::AreIn(here);
    // Neither state tells this. It is asked while the config is built, so the popup shows the
    // answer of that moment.
    HasOtherSignIn = PlayerInfoHelper::HasConnectedWithAnyProvider();
}

bool WhichProgressPopup::Setup() {
    const WhichProgressPopupConfig &games = Config();
    const auto texts = Norvex::Services::Translation();
    levelHere->SetText(texts->Translate("level_title_v0", games.LevelHere));
    coinsHere->SetText(ToText(games.CoinsHere));
    levelThere->SetText(texts->Translate("level_title_v0", games.LevelThere));
    coinsThere->SetText(ToText(games.CoinsThere));
    // At equal levels the account's game goes on, whatever the coins: level 7 with 900 coins here
    // gives way to level 7 with 10 coins there.
    const bool isThere = games.IsThereFurther();
    outcome->SetText(texts->Translate(!isThere               ? "which_progress_here_goes_on"
                                      : games.HasOtherSignIn ? "which_progress_there_goes_on_both_stay"
                                                             : "which_progress_there_goes_on"));
    goOn->SetText(texts->Translate("which_progress_go_on", isThere ? games.LevelThere : games.LevelHere));
    // With another sign-in the player can return to this game, so his purchases stay with it and
    // the note is hidden.
    paidGoods->Host()->SetActive(isThere && games.HasPaidHere && !games.HasOtherSignIn);
    return true;
}

void WhichProgressPopupConfig::Describe(TypeDescription<WhichProgressPopupConfig> type) {
    using Self = WhichProgressPopupConfig;
    type.Base<PopupConfig>()
        .Fields<&Self::LevelHere, &Self::CoinsHere, &Self::LevelThere, &Self::CoinsThere, &Self::HasPaidHere,
                &Self::HasOtherSignIn>();
}
void WhichProgressPopup::Describe(TypeDescription<WhichProgressPopup> type) {
    using Self = WhichProgressPopup;
    type.Base<BasePopup>()
        .Fields<&Self::levelHere, &Self::coinsHere, &Self::levelThere, &Self::coinsThere, &Self::outcome, &Self::goOn,
                &Self::paidGoods>();
}
DESCRIBED_TYPE(WhichProgressPopupConfig, "Tarrowby.WhichProgressPopupConfig")
DESCRIBED_TYPE(WhichProgressPopup, "Tarrowby.WhichProgressPopup")

}
