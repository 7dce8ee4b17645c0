#include "Game/UI/PopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// All that the store's screen has to say until there is one.
struct NotEnoughCoinsPopupConfig : BasicMessagePopupConfig {
    NotEnoughCoinsPopupConfig() {
        title = "not_enough_coins_title";
        mainText = "not_enough_coins_body";
        affirmativeText = "ok";
    }
    static void Describe(TypeDescription<NotEnoughCoinsPopupConfig> type) { type.Base<BasicMessagePopupConfig>(); }
};
DESCRIBED_TYPE(NotEnoughCoinsPopupConfig, "Tarrowby.NotEnoughCoinsPopupConfig")

}
